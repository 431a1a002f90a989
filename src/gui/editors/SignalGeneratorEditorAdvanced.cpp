/*
 * Fills a window with further settings whose controls are bound directly to the variables of the
 * generator it was given, which therefore has to outlive it. The sliders mark the begin and end of
 * a drag on the generator's Edited, so that a drag counts as one edit. The window doesn't apply
 * changes to the wave: the editor that opened it listens to its OnNotify and does that in Changed.
 * Loading a sample goes through a separate handler, which notifies in the same way.
 */
#include "gui/editors/SignalGeneratorEditorAdvanced.h"

#include "core/Format.h"
#include "gui/Panel.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/EnableButton.h"
#include "gui/controls/Tracker.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/editors/SampleDialog.h"
#include "gui/graphs/EnvelopeEditor.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "shapes/SignalGenerator.h"
#include "values/UnitValues.h"

namespace {
// The template argument picks the unit in which the number is shown. The upper end is 1; the lower
// one is -1 for settings that work in two directions and 0 for the others. The default of 0 is the
// neutral position.
template <class Value>
OxValue* MakeValue(OxRelaxed<double>& variable, double minimum)
{
    auto* value = new Value(&variable, minimum, 1);
    value->defaultValue = 0;
    return value;
}
} // namespace

// The sample, shape and harmonics panels are stacked in a container at the top, in the order of
// these calls. AddTransformations puts its graphs into the window itself, so it follows once the
// container has its place.
OxSignalGeneratorEditorAdvanced::OxSignalGeneratorEditorAdvanced(OxControl* owner,
                                                                 OxSignalGenerator& generator)
    : OxWindow(owner, "AdvancedShapeEditor", OxTranslate("Advanced settings")), generator(generator)
{
    minimalClientSize.x = 300;
    OxDialogButtons::CreateOkCancel(*this, false);
    auto* panels = new OxContainer(this, "Container");
    (new OxLayoutTop(this))->Add(panels);
    AddSample(*panels);
    AddShape(*panels);
    AddHarmonics(*panels);
    AddTransformations();
}

// A further top layout is made for each panel, so panels of one parent lie below each other in the
// order in which they were added.
OxControl* OxSignalGeneratorEditorAdvanced::AddPanel(OxControl& parent, const char* panelId,
                                                     const char* caption, const char* panelHelp)
{
    auto* panel = new OxPanel(&parent, panelId, caption, OxCaptionType::Normal, panelHelp);
    (new OxLayoutTop(&parent))->Add(panel);
    return panel;
}

void OxSignalGeneratorEditorAdvanced::AddValue(OxControl& panel, const OxString& valueId, const char* label,
                                               const char* valueHelp, OxValue* value)
{
    auto* tracker = new OxTracker(&panel, valueId, value, true);
    tracker->SetHelp(OxTranslate(valueHelp));
    tracker->OnEditBegin.AddHandler(this, &OxSignalGeneratorEditorAdvanced::OnEditBegin);
    tracker->OnNotify.AddHandler(this, &OxSignalGeneratorEditorAdvanced::OnEdit);
    tracker->OnEditEnd.AddHandler(this, &OxSignalGeneratorEditorAdvanced::OnEditEnd);
    // Without a label the tracker goes into the newest layout of the panel, right behind the
    // control before it. This needs a layout to be there already, which is why AddHarmonics
    // creates its grid first.
    if (label)
        panel.AddLabeledControl(OxLabel(label), tracker);
    else
        panel.layouts.GetLast()->AddFromXml(tracker);
}

void OxSignalGeneratorEditorAdvanced::AddSample(OxControl& parent)
{
    samplePanel = AddPanel(parent, "CustomSample", "Custom sample",
                           "<name>Custom sample panel</name> contains parameters of the custom sample you "
                           "can load and mix with the other sources.");
    new OxCaptionButton(
        *samplePanel, "Load", OxLabel("Load sample"),
        OxTranslate(
            "<name>Load sample button</name> loads a sound, all of which becomes one cycle of the shape."),
        this, &OxSignalGeneratorEditorAdvanced::OnLoadSample);
    // Depth has no effect without a sample, so the contents stay disabled until there is one.
    // OnLoadSample enables them later, for which the panel is kept in a member.
    samplePanel->Set(OxControlFlag::ChildrenEnabled, generator.CustomSampleEnabled);
    AddValue(*samplePanel, "Depth", "Depth", "<name>Depth</name> defines how much of the sample is mixed in.",
             MakeValue<OxValuePercents>(generator.CustomSampleDepth, 0));
}

void OxSignalGeneratorEditorAdvanced::AddShape(OxControl& parent)
{
    OxControl* panel =
        AddPanel(parent, "Shape", "Shape",
                 "<name>Shape panel</name> contains parameters modifying shape of the signal.");
    // The four values below run from -1 to 1; 0 leaves the shape as it is, and the sign gives the
    // direction.
    OxSignalGenerator::OperationsRecord& operations = generator.Operations;
    AddValue(*panel, "Phase", "Phase", "<name>Phase</name> moves the shape in time.",
             MakeValue<OxValueDegreesFrom01>(operations.Phase, -1));
    AddValue(*panel, "Skew", "Skew",
             "<name>Skew</name> stretches the middle of the shape at the expense of its ends. Negative "
             "values do the opposite.",
             MakeValue<OxValuePercents>(operations.Skew, -1));
    AddValue(*panel, "FullSkew", "Full skew",
             "<name>Full skew</name> stretches the beginning of the shape at the expense of the rest. "
             "Negative values stretch its end.",
             MakeValue<OxValuePercents>(operations.FullSkew, -1));
    AddValue(*panel, "Halve", "Halve",
             "<name>Halve</name> makes the first half of the shape longer and the second one shorter. "
             "Negative values do the opposite.",
             MakeValue<OxValuePercents>(operations.Halve, -1));
}

void OxSignalGeneratorEditorAdvanced::AddHarmonics(OxControl& parent)
{
    constexpr const char* Names[] = {"2", "3", "4", "5", "6", "7", "8"};
    OxControl* panel =
        AddPanel(parent, "Harmonics", "Harmonics",
                 "<name>Harmonics panel</name> lets you add separate harmonics of the original signal.");
    // Three cells make a row for one harmonic: its label, its level and its phase, which has no
    // label. The seven names give seven rows.
    new OxLayoutGrid(panel, 3);
    // The shape itself is the first harmonic, so the added ones begin with 2. The number rises
    // along with the names, so "2" edits index 2 and "8" index 8, and both arrays need at least
    // nine elements.
    int harmonic = 2;
    for (const char* name : Names) {
        AddValue(*panel, name, name, "<name>Level</name> defines how much of the harmonic is added.",
                 MakeValue<OxValuePercents>(generator.Operations.HarmonicLevel[harmonic], -1));
        AddValue(*panel, OxString(name) + "phase", nullptr,
                 "<name>Phase</name> moves the harmonic beside it in time.",
                 MakeValue<OxValueDegreesFrom01>(generator.Operations.HarmonicPhase[harmonic], 0));
        harmonic++;
    }
}

void OxSignalGeneratorEditorAdvanced::AddTransformations()
{
    auto* graphs = new OxLayoutHorizontal(this);
    auto add = [&](const char* graphId, const char* caption, const char* graphHelp, OxEnvelope& envelope,
                   bool& enabled) {
        // The control edits the envelope in place, so it is given the generator's lock too.
        auto* graph = new OxEnvelopeEditorControl(this, graphId, &envelope, generator.Lock);
        graph->SetControlType(OxControlType::Panel);
        graph->SetCaption(OxTranslate(caption), OxCaptionType::Small);
        graph->SetHelp(OxTranslate(graphHelp));
        graph->OnNotify.AddHandler(this, &OxSignalGeneratorEditorAdvanced::OnEdit);
        // The button switches the flag inside the generator through this pointer, so a
        // transformation can be turned off without losing its curve.
        new OxEnableButton(*graph, &enabled);
        graphs->Add(graph);
    };
    OxSignalGenerator::OperationsRecord& operations = generator.Operations;
    // A point at X = 0.25 and Y = 0.5 puts the middle of the source at the first quarter of the
    // result. A straight diagonal changes nothing.
    add("Transform", "Shape transformation",
        "<name>Shape transformation graph</name> bends the shape in time. The X axis is the place in the "
        "result, the Y axis the place in the source that is heard there.",
        operations.Transform, operations.TransformEnable);
    add("AmplitudeTransform", "Amplitude transformation",
        "<name>Amplitude transformation graph</name> changes the values of the shape. The X axis is the "
        "value before, the Y axis the one after.",
        operations.AmplitudeTransform, operations.AmplitudeTransformEnable);
}

void OxSignalGeneratorEditorAdvanced::OnLoadSample(OxOnItemParams<OxCaptionButton*>*)
{
    // The file is read into a local sample first, so a cancel or a failed read leaves the
    // generator's present sample in place.
    OxAudioSample sample;
    if (!OxLoadSample(sample, "Load custom sample", *this))
        return;
    // Taking over the sample can fail as well; the user is told, and depth and panel stay as they
    // were.
    if (!OxReportErrors(this, [&] { generator.SetCustomSample(sample); }))
        return;
    if (generator.CustomSampleDepth == 0) // else nothing would be seen or heard of it
        generator.CustomSampleDepth = 1;
    samplePanel->Set(OxControlFlag::ChildrenEnabled, true);
    // Depth may just have been set from 0 to 1 by code, which its tracker doesn't notice by
    // itself.
    ActualiseControls(samplePanel->GetChildren());
    samplePanel->Invalidate();
    // Reaches Changed in the editor that opened the window, which applies the sample and redraws
    // the wave.
    PostNotify();
}

// Uses the same Edited as the main editor, so a drag in this window is grouped in the same way as
// one over there.
void OxSignalGeneratorEditorAdvanced::OnEditBegin(OxOnNotifyParams*)
{
    generator.Edited.Begin();
}

void OxSignalGeneratorEditorAdvanced::OnEditEnd(OxOnNotifyParams*)
{
    generator.Edited.End();
}
