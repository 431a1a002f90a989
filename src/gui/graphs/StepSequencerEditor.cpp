/*
 * Edits a sequence of steps in a window, either as a copy of its own or together with a signal
 * generator. The controls and the graph write into steps, then Changed passes this to the
 * generator through Exchange, renews the axes and notifies listeners. Two more copies go with
 * steps: known tells the user's changes from the generator's, and before holds what cancelling
 * restores. Random steps, presets and drawing call Exchange before they write as well, so that
 * before is up to date.
 */
#include "gui/graphs/StepSequencerEditor.h"

#include "core/Rounding.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/CaptionButton.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/Tracker.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/presets/PresetBar.h"
#include "gui/styles/Style.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr OxColorOp Blend = OxColorOp::Alphablend;
constexpr int PictureSize = 32;

OxStepSequencerEditor::Steps ReadSteps(const OxSignalGenerator& generator)
{
    OxStepSequencerEditor::Steps steps;
    steps.count = generator.StepItemCount;
    steps.baseIsLowest = generator.StepBaseLowest;
    // Steps past the count are copied too, so their values are there when the user raises it.
    for (int i = 0; i < OxStepSequencerEditor::MaxSteps; i++) {
        steps.values[i] = generator.StepValues[i];
        steps.types[i] = generator.StepTypes[i];
    }
    return steps;
}

// A curve value of 1 lands on the top row and 0 on the bottom one. With a size of 32, column 8
// reads the curve a quarter of the way along.
OxBitmap* DrawStepCurve(int type, OxColor color, int size)
{
    auto* picture = new OxBitmap(size, size, true);
    picture->Fill(color.WithAlpha(0));
    const float* curve = OxShapeLibrary::Get().StepCurves[type];
    OxDrawerToOxBitmap drawer(picture);
    OxList<OxDrawer::SmoothPoint> line;
    for (int x = 0; x < size; x++) {
        double y = (size - 1) * (1 - curve[x * OxShapeLibrary::StepCurveSize / size]);
        drawer.FillRectangle({x, (int)y, x, size - 1}, color.GetFaded(80), OxColorOp::Overlay);
        line.Add({(double)x, y});
    }
    drawer.PolyLineAntialiased(line, color.WithAlpha(255), OxColorOp::Overlay);
    return picture;
}
} // namespace

// Bars, or for a generator the curve that it makes of them.
class OxStepSequencerEditor::Graph : public OxBarGraph {
public:
    explicit Graph(OxStepSequencerEditor& owner) : owner(owner) {}

    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override
    {
        // A plain sequence has no generator to render a curve.
        if (!owner.generator) {
            OxBarGraph::Paint(editor, drawer);
            return;
        }
        float table[OxShapeLibrary::TableSize];
        // The generator renders its own steps, not the window's, so a change shows here once
        // Exchange has passed it on.
        owner.generator->RenderSteps(table, 1);
        const OxRectangle& plot = editor.GetPlot();
        OxClipRestorer clip(drawer, plot);
        OxGraphScale y = GetScaleY(editor);
        OxColor color = GetColor(drawer), faded = color.GetFaded(100);
        int base = (int)y.ToPixel(baseValue);
        OxList<OxDrawer::SmoothPoint> line;
        for (int x = plot.x1; x <= plot.x2; x++) {
            // Spreads the table over the plot: at a width of 400 pixels, column 100 reads the
            // entry a quarter of the way in. The product is taken in 64 bits so that it can't
            // overflow an int.
            float value = table[(int64_t)(x - plot.x1) * OxShapeLibrary::TableSize / plot.GetWidth()];
            double top = y.ToPixel(std::clamp(value, -1.0f, 1.0f));
            // The curve may run above or below the base, so the two ends are put in order.
            drawer.FillRectangle({x, std::min((int)top, base), x, std::max((int)top, base)}, faded, Blend);
            line.Add({(double)x, top});
        }
        drawer.PolyLineAntialiased(line, color, Blend);
    }

    // A stroke is one edit.
    bool ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse) override
    {
        bool draws = OxBarGraph::ProcessEvent(editor, event, mouse);
        // A stroke can also end without a button release, when the mouse leaves or the graph is
        // hidden.
        bool ends = event.type == OxSystemEvent::LeftButtonUp || event.type == OxSystemEvent::RightButtonUp ||
                    event.type == OxSystemEvent::MouseLeave || event.type == OxSystemEvent::Hidden;
        if (owner.generator && draws)
            owner.generator->Edited.Begin();
        else if (owner.generator && ends)
            owner.generator->Edited.End();
        return draws;
    }

protected:
    int GetCount() const override { return owner.steps.count; }
    double GetValue(int index) const override { return owner.steps.values[index]; }
    void SetValue(int index, double value) override
    {
        // Takes in the generator's latest values before the step is overwritten; OnStepChange
        // sends the new one out afterwards.
        owner.Exchange();
        owner.steps.values[index] = (float)value;
        // With no curve chosen, the step keeps the form it has.
        if (owner.drawnType != NoType)
            owner.steps.types[index] = (uint8_t)owner.drawnType;
    }

private:
    OxStepSequencerEditor& owner;
};

OxStepSequencerEditor::OxStepSequencerEditor(OxControl* owner, const OxString& id, const Steps& steps,
                                             double lowest, double highest, double baseValue)
    : OxStepSequencerEditor(owner, id, steps, nullptr)
{
    // Replaces the range that the shared constructor has set up. ShowAxes leaves it alone when
    // there is no generator. A range from -0.5 to 1 gets labels from -50 to 100.
    graph->minimum = lowest;
    graph->maximum = highest;
    graph->baseValue = baseValue;
    percents.SetRange((int)OxRoundHalfUp(lowest * 100), (int)OxRoundHalfUp(highest * 100));
}

// All three copies of the steps start out equal to the generator's, so nothing counts as changed
// by the user yet.
OxStepSequencerEditor::OxStepSequencerEditor(OxControl* owner, const OxString& id,
                                             OxSignalGenerator& generator)
    : OxStepSequencerEditor(owner, id, ReadSteps(generator), &generator)
{
}

OxStepSequencerEditor::OxStepSequencerEditor(OxControl* owner, const OxString& id, const Steps& steps,
                                             OxSignalGenerator* generator)
    : OxWindow(owner, id, OxTranslate("Step sequencer")), generator(generator), steps(steps), known(steps),
      before(steps), graph(new Graph(*this))
{
    OnClose.AddHandler(this, &OxStepSequencerEditor::OnClosed);
    OxDialogButtons::CreateOkCancel(*this);
    OxCreateRandomPresetButton(*this, presets);
    OxCreatePresetBar(*this, presets);
    if (generator)
        AddStepTypes();

    new OxLayoutTop(this);
    // The tracker works on the member itself, hence this->, as the constructor's parameter has the
    // same name. OnCountChange then passes the new count on.
    countControl =
        new OxTracker(this, "Count", new OxValueNumber<int>(&this->steps.count, MinSteps, MaxSteps), true);
    countControl->SetHelp(
        OxTranslate("<name>Number of steps</name> defines into how many steps a cycle is divided."));
    countControl->OnNotify.AddHandler(this, &OxStepSequencerEditor::OnCountChange);
    AddLabeledControl(OxLabel("Number of steps"), countControl);

    graph->minimum = -1;
    graph->OnItem.AddHandler(this, &OxStepSequencerEditor::OnStepChange);
    editor = new OxGraphEditor(this, "graph");
    editor->AddGraph(graph.Get());
    editor->SetZoomable(false);
    editor->SetHelp(OxTranslate(
        generator
            ? "<name>Steps</name> are drawn with the left mouse button; the right one sets them back. Choose "
              "a curve at the left to draw steps of that form."
            : "<name>Steps</name> are drawn with the left mouse button; the right one sets them back."));
    editor->minimalClientSize = {300, 200};
    editor->axisX.renderer = &stepNumbers;
    editor->axisY.renderer = &percents;
    SetClientControl(editor);
    ShowAxes();
}

// Stands here because deleting the graph needs its full class, which the header only declares.
OxStepSequencerEditor::~OxStepSequencerEditor() = default;

void OxStepSequencerEditor::AddStepTypes()
{
    // The button works on the window's own flag; OnBaseChange then hands it to the generator and
    // moves the base line.
    new OxCaptionButton(
        *this, "StepBaseLowest", OxLabel("Base on 0%"),
        OxTranslate("<name>Base on 0% button</name> lets the curves of the steps rise from the "
                    "lowest value instead of the middle."),
        this, &OxStepSequencerEditor::OnBaseChange, &steps.baseIsLowest);

    auto* types = new OxContainer(this, "Types");
    (new OxLayoutLeft(this))->Add(types);
    OxColor color = GetStyle().GetColor(OxStdColor::Shape, this, StateEnabled);
    OxLayout *first = new OxLayoutTop(types), *others = new OxLayoutGrid(types, 4);
    for (int i = 0; i < OxShapeLibrary::StepCurveCount; i++) {
        OxContentDataRef content;
        content.Change().TakeImage(DrawStepCurve(i, color, ScaleX(PictureSize)));
        auto* button = new OxButton(types, "Type" + OxString::FromInt64(i), content, this,
                                    &OxStepSequencerEditor::OnTypeClick);
        // The button of the chosen curve can be switched off again, which puts drawnType back to
        // NoType, so that drawing changes the levels alone.
        button->switchable = button->unswitchable = true;
        button->switchedValue = i;
        button->unswitchedValue = NoType;
        button->SetGroupValue(&drawnType);
        button->SetHelp(OxShapeLibrary::StepCurveNames[i]);
        (i == 0 ? first : others)->AddFromXml(button);
    }

    auto* row = new OxLayoutBottom(this);
    auto addRandom = [&](const char* buttonId, const char* text, const char* buttonHelp,
                         void (OxStepSequencerEditor::*onClick)(OxOnClickParams*)) {
        auto* button = new OxButton(this, buttonId, OxLabel(text), this, onClick);
        button->SetHelp(OxTranslate(buttonHelp));
        row->Add(button);
    };
    addRandom("RandomValues", "Random values",
              "<name>Random values button</name> draws new levels for all steps.",
              &OxStepSequencerEditor::OnRandomValues);
    addRandom("RandomShapes", "Random shapes",
              "<name>Random shapes button</name> draws new curves for all steps.",
              &OxStepSequencerEditor::OnRandomShapes);
}

void OxStepSequencerEditor::ShowAxes()
{
    // There is one mark more than steps, as both ends get one: 4 steps give marks 0 to 4 at 0,
    // 0.25, 0.5, 0.75 and 1.
    stepNumbers.Clear();
    for (int i = 0; i <= steps.count; i++)
        stepNumbers.AddMark((double)i / steps.count, OxString::FromInt64(i));
    if (generator) {
        // The values themselves run from -1 to 1 either way; the labels alone change. With the
        // base at the lowest, -1 reads 0% and 0 reads 50%.
        graph->baseValue = steps.baseIsLowest ? -1 : 0;
        percents.SetRange(steps.baseIsLowest ? 0 : -100, 100);
    }
    editor->Invalidate();
}

// The generator gets what the user has changed since the last time, and the window all else, which the host
// may have moved. It goes before a change as well, else a step couldn't go back to where it was then.
void OxStepSequencerEditor::Exchange()
{
    if (!generator)
        return;
    // Say an item is 0 in every copy, the host moves it to 0.2 and the user to 0.5. Then former
    // becomes 0.2, the generator gets 0.5 and last becomes 0.5. At the next change former differs
    // from last, so it stays 0.2 for cancelling. Had the user done nothing, item, last and former
    // would all be 0.2 now. The test of former has to come first, as it needs the old last. An
    // item set back to its former value counts as unchanged again.
    auto exchange = [](auto& item, auto& last, auto& former, auto& theirs) {
        if (former == last) // the user hasn't changed it yet
            former = theirs;
        if (item == last)
            item = theirs;
        else
            theirs = item;
        last = item;
    };
    // Held over the whole exchange, so that no other holder of the lock sees half of the steps
    // changed.
    OxLocker locker(generator->Lock);
    exchange(steps.count, known.count, before.count, generator->StepItemCount);
    exchange(steps.baseIsLowest, known.baseIsLowest, before.baseIsLowest, generator->StepBaseLowest);
    for (int i = 0; i < MaxSteps; i++) {
        exchange(steps.values[i], known.values[i], before.values[i], generator->StepValues[i]);
        exchange(steps.types[i], known.types[i], before.types[i], generator->StepTypes[i]);
    }
}

void OxStepSequencerEditor::Changed()
{
    // The exchange comes first: the axes need a count and base that the host may have moved, the
    // graph paints from the generator, and listeners may read the steps.
    Exchange();
    ShowAxes();
    PostNotify();
}

void OxStepSequencerEditor::OnRandomValues(OxOnClickParams*)
{
    Exchange();
    // The 15 random bits give 0 to 32767, less 16383 this is -16383 to 16384, so the levels run
    // from just above -1 up to 1 itself. Steps past the count keep theirs.
    for (int i = 0; i < steps.count; i++)
        steps.values[i] = ((int)(OxGetRandom().Next() & 0x7FFF) - 0x3FFF) / 16384.0f;
    Changed();
}

void OxStepSequencerEditor::OnRandomShapes(OxOnClickParams*)
{
    Exchange();
    // The remainder picks one of the library's curves; the levels stay.
    for (int i = 0; i < steps.count; i++)
        steps.types[i] = (uint8_t)(OxGetRandom().Next() % OxShapeLibrary::StepCurveCount);
    Changed();
}

void OxStepSequencerEditor::OnClosed(OxOnNotifyParams*)
{
    // Closing in any way but with OK cancels. What the user has changed now differs from known, so
    // Changed writes the former values to the generator; the rest equals known and follows the
    // generator. Without a generator the steps are again those the window was opened with.
    if (modalResult == OxModalValue::OK)
        return;
    steps = before;
    Changed();
}

// Presets

void OxStepSequencerEditor::StoreSteps(const OxStoreContext& context)
{
    // Serves both directions: the context says whether the preset is written or read. The count is
    // limited right after it is read, because the types below are stored for that many steps.
    context.StoreAlways("Count", steps.count);
    steps.count = std::clamp(steps.count, MinSteps, MaxSteps);
    context.StoreArray32(steps.values, "Item", 0);
    if (generator)
        context.StoreFlagBlock(steps.types, steps.count, "Types", 0, false);
}

bool OxStepSequencerEditor::StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent,
                                               bool keepName)
{
    // When this fails, the preset stays untouched.
    if (!OxAskNewPresetName(preset, presetCount, parent, keepName))
        return false;
    StoreSteps({true, preset});
    return true;
}

bool OxStepSequencerEditor::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    // Loading counts as a change by the user, so the generator's latest steps must be taken in
    // first for cancelling to restore them.
    Exchange();
    StoreSteps({false, preset});
    // A preset may come from a window with another range: where the lowest value is 0, a step of
    // -0.5 becomes 0.
    for (float& value : steps.values)
        value = (float)std::clamp<double>(value, graph->minimum, graph->maximum);
    // The type is an index into the step curves, so a number past the end becomes the last curve.
    for (uint8_t& type : steps.types)
        type = std::min<uint8_t>(type, OxShapeLibrary::StepCurveCount - 1);
    // The count has changed behind the tracker's back.
    countControl->Actualise();
    Changed();
    return true;
}
