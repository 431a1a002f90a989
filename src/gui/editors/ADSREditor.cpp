/*
 * Edits an envelope either by lengths and shapes of its stages or by a drawn attack and release.
 * Two panels are built once and Actualise shows the one that CustomShape asks for, refreshes the
 * controls and gives the graph its envelope. Changes from the controls, the graph and the caption
 * button meet in OnEdit, which updates the envelope, tells its listeners, refreshes the editor and
 * then notifies the owner.
 */
#include "gui/editors/ADSREditor.h"

#include "core/Format.h"
#include "gui/CaptionButton.h"
#include "gui/controls/Selector.h"
#include "gui/controls/ValueRows.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "shapes/ADSR.h"
#include "values/UnitValues.h"
#include "values/ValueScale.h"

namespace {
constexpr char AttackHelp[] = "<name>Attack</name> defines how long the way to the maximum takes.";
constexpr char ReleaseHelp[] =
    "<name>Release</name> defines how long the way back to zero takes after the end of a note.";
constexpr char ShapeHelp[] = "<name>Shape</name> bends the stage at the left; 0% is a straight line.";
constexpr char ShapeBelowHelp[] = "<name>Shape</name> bends the stage above; 0% is a straight line.";

// Most of the way of a control is for short times.
OxValue* MakeTime(OxRelaxed<double>& time, double defaultValue)
{
    auto* value = new OxValueTimeMS(&time, 0, OxADSR::Longest);
    value->defaultValue = defaultValue;
    return new OxValueScalePower<4>(value);
}

OxValue* MakePercents(OxRelaxed<double>& number, double minimum)
{
    // The number is a fraction: a minimum of -1 gives a range of -100% to 100% for shapes, and 0
    // gives 0% to 100% for the smoothing.
    auto* value = new OxValuePercents(&number, minimum, 1);
    value->defaultValue = 0;
    return value;
}
} // namespace

OxADSREditor::OxADSREditor(OxControl* parent, const OxString& id, OxADSR& adsr, int kind,
                           const OxADSREditorOptions& options)
    : OxPanel(parent, id), adsr(adsr), kind(kind), options(options)
{
    // The button is bound to CustomShape itself, so OnCustomShape has no state to set and goes
    // straight to OnEdit.
    new OxCaptionButton(
        options.captionOwner ? *options.captionOwner : *this, "CustomShape",
        OxContentDataRef::FromStdIcon(OxStdIcon::Pencil),
        OxTranslate("<name><img icon=pencil> button</name> enables custom shape mode, which lets you draw "
                    "your own attack and release stages using the envelope system. Both parts are then "
                    "automatically connected to form the resulting envelope."),
        this, &OxADSREditor::OnCustomShape, &adsr.CustomShape);

    auto* strip = new OxLayoutSide(this, options.graphBeside ? OxLayoutSide::Left : OxLayoutSide::Top);
    strip->Add(stages = new OxContainer(this, "EditorNormal"));
    strip->Add(customShape = new OxContainer(this, "EditorCustom"));
    AddStages(*stages);
    AddCustomShape(*customShape);
    if (options.graphBeside)
        customShape->minimalClientSize.x = 150;
    // Must start hidden, as stages is shown. If both were visible, Actualise would find
    // customShape as it should be for a custom envelope and leave stages up beside it.
    customShape->SetVisible(false);

    editor = new OxGraphEditor(this, "envelope");
    editor->AddGraph(&graph);
    editor->SetZoomable(false);
    editor->SetHelp(OxTranslate("<name>Envelope graph</name> shows the envelope. With a custom shape, it "
                                "edits the part that is selected above."));
    editor->axisX.hasLabels = editor->axisY.hasLabels = editor->hasAxisLines = false;
    editor->SetControlType(OxControlType::NoBackground);
    editor->minimalClientSize.x = 250;
    SetClientControl(editor);
    graph.OnChange.AddHandler(this, &OxADSREditor::OnEdit);
    // Comes last, since it uses the selector, the graph and both panels.
    Actualise();
}

OxADSREditor::~OxADSREditor()
{
    // Closes an edit that is still open when the editor goes before OnEditEnd has come.
    adsr.Edited.End();
}

OxControl* OxADSREditor::AddValue(OxControl& panel, const char* valueId, const char* label,
                                  const char* valueHelp, OxValue* value)
{
    int shownKind = kind == OxEditorMode::Knobs ? OxEditorMode::Buttons : kind;
    OxControlValue* control = OxAddValueControl(panel, shownKind, OxLabel(label), valueId, value, true);
    control->SetHelp(OxTranslate(valueHelp));
    control->OnEditBegin.AddHandler(this, &OxADSREditor::OnEditBegin);
    control->OnNotify.AddHandler(this, &OxADSREditor::OnEdit);
    control->OnEditEnd.AddHandler(this, &OxADSREditor::OnEditEnd);
    // Actualise refreshes the controls in this list, so one that is missing here would go on
    // showing an old value after a change from elsewhere.
    values.Add(control);
    return control;
}

void OxADSREditor::AddStages(OxControl& panel)
{
    bool onePerRow = options.onePerRow;
    // A value takes two cells, its label and its control. Four columns put a stage and its shape
    // in one row; with two columns the shape gets the row below.
    auto* grid = new OxLayoutGrid(&panel, onePerRow ? 2 : 4);
    // Adds the control of a stage and, if it has one, that of its shape. The control of the stage
    // is returned so that its label can be made bold at the end.
    auto addStage = [&](const char* valueId, const char* valueHelp, OxValue* value,
                        const char* shapeId = nullptr, const char* shapeLabel = nullptr,
                        OxRelaxed<double>* shape = nullptr) {
        OxControl* control = AddValue(panel, valueId, valueId, valueHelp, value);
        // Beside its stage the plain label "Shape" is enough. In a row of its own it needs the
        // full label, and its help speaks of the stage above, not at the left.
        if (shape)
            AddValue(panel, shapeId, onePerRow ? shapeLabel : "Shape", onePerRow ? ShapeBelowHelp : ShapeHelp,
                     MakePercents(*shape, -1));
        else if (!onePerRow)
            grid->AdvanceCells(2);
        return control;
    };
    auto* sustain = new OxValueVolume(&adsr.Sustain, 0, 1);
    sustain->defaultValue = 0.5;
    addStage("Delay", "<name>Delay</name> defines how long the envelope waits after the start of a note.",
             MakeTime(adsr.Delay, 0));
    OxControl* attack = addStage("Attack", AttackHelp, MakeTime(adsr.Attack, 0.01), "AttackShape",
                                 "Attack shape", &adsr.AttackShape);
    addStage("Hold", "<name>Hold</name> defines how long the maximum lasts before the decay.",
             MakeTime(adsr.Hold, 0));
    OxControl* decay = addStage(
        "Decay", "<name>Decay</name> defines how long the way from the maximum to the sustain level takes.",
        MakeTime(adsr.Decay, 0.01), "DecayShape", "Decay shape", &adsr.DecayShape);
    OxControl* level = addStage(
        "Sustain", "<name>Sustain</name> defines the level that lasts while the note is held.", sustain);
    OxControl* release = addStage("Release", ReleaseHelp, MakeTime(adsr.Release, 0.05), "ReleaseShape",
                                  "Release shape", &adsr.ReleaseShape);
    addStage("Smoothing", "<name>Smoothing</name> rounds the corners between the stages.",
             MakePercents(adsr.Smoothing, 0));
    for (OxControl* control : {attack, decay, level, release}) // those that give the envelope its name
        control->linkedControl->SetFont(OxStdFont::Bold);
}

void OxADSREditor::AddCustomShape(OxControl& panel)
{
    new OxLayoutGrid(&panel, options.graphBeside ? 2 : 4);
    // Attack and Release have controls in both panels, bound to the same fields. Both sets are in
    // values, so a change in one panel shows in the other.
    AddValue(panel, "Attack", "Attack", AttackHelp, MakeTime(adsr.Attack, 0.01));
    AddValue(panel, "Release", "Release", ReleaseHelp, MakeTime(adsr.Release, 0.05));
    part = new OxSelector(&panel, "Selector");
    part->vertical = options.graphBeside;
    // The order must match CustomPart, since ShowEnvelope compares the selected index with
    // Preview, Attack and Release.
    for (const char* name : {"Preview", "Attack", "Release"})
        part->AddItem(OxLabel(name));
    part->SetHelp(OxTranslate(
        "<name>Selector</name> lets you select current part of the custom envelope. <value>Preview</value> "
        "displays the resulting envelope. <value>Attack</value> lets you edit attack part of the envelope "
        "and <value>Release</value> lets you edit the release part."));
    part->OnNotify.AddHandler(this, &OxADSREditor::OnPart);
    (new OxLayoutTop(&panel))->Add(part);
}

void OxADSREditor::Actualise()
{
    // Runs on each edit, so the panels are switched and laid out again only when the mode has
    // really changed.
    if (customShape->Is(OxControlFlag::Visible) != adsr.CustomShape) {
        {
            LayoutPause pause(*this); // laid out together, they would grow to the same height
            stages->SetVisible(!adsr.CustomShape);
            customShape->SetVisible(adsr.CustomShape);
        }
        UpdateLayout();
    }
    ActualiseControls(values);
    ShowEnvelope();
    Invalidate();
    // The caption button may sit on another control, which the Invalidate above does not reach.
    if (options.captionOwner)
        options.captionOwner->Invalidate();
}

void OxADSREditor::ShowEnvelope()
{
    // The graph can be edited only while it shows a drawn part; the preview is calculated and
    // would lose changes at the next refresh.
    graph.isEnabled = adsr.CustomShape && part->GetSelected() != Preview;
    if (graph.isEnabled) {
        OxEnvelope& drawn = part->GetSelected() == Attack ? adsr.EnvelopeAttack : adsr.EnvelopeRelease;
        // Envelopes are compared by address, not content: the question is whether the graph
        // already works on this very object.
        if (&graph.GetEnvelope() != &drawn) // else it may be in the middle of a drag
            graph.SetEnvelope(&drawn, adsr.Lock);
        return;
    }
    {
        // The lock is held just for taking the shape; the scaling below works on the editor's own
        // copy.
        OxLocker locker(adsr.Lock);
        preview = adsr.GetShape();
    }
    // Brings the envelope to a width of 1: with a MaxX of 2.5 the scale is 0.4, and a point at 1
    // moves to 0.4. An envelope without length keeps a scale of 1, which avoids dividing by zero.
    double scale = preview.MaxX > 0 ? 1 / preview.MaxX : 1;
    preview.MinX *= scale;
    preview.MaxX *= scale;
    for (OxEnvelopePoint& point : preview.Points)
        point.x *= scale;
    // The preview is a member because the graph goes on referring to it after this call.
    graph.SetEnvelope(&preview);
}

void OxADSREditor::OnEdit(OxOnNotifyParams*)
{
    // The envelope is brought up to date first, so that listeners and the redrawn graph see the
    // result of the edit. The parameter is not used, which lets OnCustomShape pass null.
    adsr.Update();
    adsr.Edited.Call({});
    Actualise();
    PostNotify();
}

void OxADSREditor::OnEditBegin(OxOnNotifyParams*)
{
    // Begin and End enclose the changes of one gesture on a control; OnEdit reports each step in
    // between.
    adsr.Edited.Begin();
}

void OxADSREditor::OnEditEnd(OxOnNotifyParams*)
{
    adsr.Edited.End();
}
