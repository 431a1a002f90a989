/*
 * Builds two pages of controls over a single generator, one for a mixed shape and one for
 * harmonics, and keeps them in step with it. Clicks, menu choices and loaded documents alter the
 * generator under its lock in Change, while controls bound to a variable write it themselves and
 * report through OnEdit. Both ways end in Changed, which marks an update as pending, has Actualise
 * apply it and refresh the controls, and then tells the listeners. Further settings open in one
 * window at a time, whose notifications join the same path.
 */
#include "gui/editors/SignalGeneratorEditor.h"

#include "core/Format.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/ControlHelp.h"
#include "gui/Panel.h"
#include "gui/controls/Tracker.h"
#include "gui/controls/ValueRows.h"
#include "gui/editors/SignalGeneratorEditorAdvanced.h"
#include "gui/editors/SignalGeneratorEditorHarmonicsGenerator.h"
#include "gui/editors/SignalGeneratorViewer.h"
#include "gui/graphs/BarGraph.h"
#include "gui/graphs/EnvelopeEditor.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/layouts/LayoutSwitch.h"
#include "gui/lists/Menu.h"
#include "gui/presets/PresetBar.h"
#include "gui/presets/PresetWindow.h"
#include "gui/styles/Style.h"
#include "values/Formatters.h"
#include "values/UnitValues.h"
#include "values/ValueStep.h"

#include <cmath>
#include <numbers>

namespace {
constexpr OxColorOp Blend = OxColorOp::Alphablend;

// Shape items use their index as id, from 0 to GetCount() - 1. OnShapeMenuClosed can tell them
// from the commands as long as there are at most 100 shapes.
enum MenuCommand { ShowPresets = 100, RandomPreset }; // behind the shapes

// On a grid, so that the pure shapes are easily found again.
class ShapeValue : public OxValueStepDouble {
public:
    // Shapes are numbered from 0, hence the upper end of GetCount() - 1. Whole values are pure
    // shapes; 2.25 lies a quarter of the way from shape 2 to shape 3.
    explicit ShapeValue(OxRelaxed<double>& shape)
        : OxValueStepDouble(&shape, 0.01, 0, OxSignalShape::GetCount() - 1)
    {
        defaultValue = OxSignalShape::Sine;
    }

protected:
    OxString FormatNumber(double shape) const override { return FormatSignalGeneratorShape(shape); }
};

// The variable holds a share from 0 to 1. With 0 as the default, resetting the control takes its
// effect out of the wave.
OxValue* MakePercents(OxRelaxed<double>& share)
{
    auto* value = new OxValuePercents(&share, 0, 1);
    value->defaultValue = 0;
    return value;
}

// Pictures of the two modes, in the middle of their buttons

void DrawWave(const OxContentData&, OxDrawer& drawer, const OxRectangle& rectangle)
{
    OxColor color = drawer.GetColor(OxStdColor::Text).GetFaded(drawer.GetStateMetric());
    int radius = drawer.ScaleX(9), height = drawer.ScaleY(5);
    double x = (rectangle.x1 + rectangle.x2) / 2.0, y = (rectangle.y1 + rectangle.y2) / 2.0;
    for (double offset : {-0.5, 0.0, 0.5}) { // a thick line
        OxList<OxDrawer::SmoothPoint> line;
        // One period of a sine: i / radius runs from -1 to 1, so the angle runs from -pi to pi. Y
        // grows downwards, so the left half, where the sine is negative, is the hill and the right
        // half the valley.
        for (int i = -radius; i <= radius; i++)
            line.Add({x + i, y + offset + height * std::sin(i * std::numbers::pi / radius)});
        drawer.PolyLineAntialiased(line, color, Blend);
    }
}

void DrawHarmonics(const OxContentData&, OxDrawer& drawer, const OxRectangle& rectangle)
{
    constexpr int Heights[] = {14, 9, 6, 3}, Distance = 4;
    OxColor color = drawer.GetColor(OxStdColor::Text).GetFaded(drawer.GetStateMetric());
    // Four bars at a distance of 4 take 16 units, so the row starts 8 to the left of the middle.
    // The tallest bar has 14, so the common bottom lies 7 below the middle.
    int x = (rectangle.x1 + rectangle.x2) / 2 - drawer.ScaleX(8);
    int bottom = (rectangle.y1 + rectangle.y2) / 2 + drawer.ScaleY(7);
    for (int height : Heights) {
        // Rectangles include both of their edges, hence the + 1 and - 1. Unscaled, the first bar
        // covers the rows from bottom - 13 to bottom, which are 14, and the columns x and x + 1,
        // half the distance.
        drawer.FillRectangle(
            {x, bottom - drawer.ScaleY(height) + 1, x + drawer.ScaleX(Distance) / 2 - 1, bottom}, color,
            Blend);
        x += drawer.ScaleX(Distance);
    }
}

// A ready shape, for the menu
OxBitmap* DrawShape(int shape, OxColor color, int width, int height)
{
    auto* picture = new OxBitmap(width, height, true);
    picture->Fill(color.WithAlpha(0));
    const float* wave = OxShapeLibrary::Get().Shapes[shape];
    OxDrawerToOxBitmap drawer(picture);
    OxList<OxDrawer::SmoothPoint> line;
    int middle = height / 2;
    for (int x = 0; x < width; x++) {
        // The column picks a table entry in proportion; as x is below width, the index stays below
        // TableSize. With a height of 25 the middle is 12, so a wave value of 1 gives y = 0, a
        // value of 0 gives 12 and -1 gives 24.
        double y = middle * (1 - wave[x * OxShapeLibrary::TableSize / width]);
        // Fills the column between the wave and the middle line. The wave may be on either side of
        // it, so min and max put the ends in order.
        drawer.FillRectangle({x, std::min((int)y, middle), x, std::max((int)y, middle)}, color.GetFaded(80),
                             OxColorOp::Overlay);
        line.Add({(double)x, y});
    }
    drawer.PolyLineAntialiased(line, color.WithAlpha(255), OxColorOp::Overlay);
    return picture;
}
} // namespace

// Levels or phases of the harmonics that count
class OxSignalGeneratorEditor::HarmonicsGraph : public OxBarGraph {
public:
    // Count and values are parts of the generator, not copies, so a new count shows at the next
    // paint. The graphs must not outlive the generator; in the editor it is declared before them
    // and is therefore destroyed after them.
    HarmonicsGraph(const OxRelaxed<int>& count, float* values) : count(count), values(values) {}

protected:
    int GetCount() const override { return count; }
    double GetValue(int index) const override { return OxValueBinding<float>(values + index).Get(); }
    void SetValue(int index, double value) override
    {
        OxValueBinding<float>(values + index).Set((float)value);
    }

private:
    const OxRelaxed<int>& count;
    float* values;
};

// The flag beside the pointer makes the editor own the generator just when the caller gave none.
// The order of the calls matters: the panels must exist before CreateShapePanel and
// CreateHarmonicsPanel fill them, and Actualise needs the convert button, the pages and the list
// of values.
OxSignalGeneratorEditor::OxSignalGeneratorEditor(OxControl* parent, const OxString& id,
                                                 OxSignalGenerator* newGenerator, int kind,
                                                 std::optional<bool> isWide)
    : OxControl(parent, id), generator(newGenerator ? newGenerator : new OxSignalGenerator, !newGenerator),
      kind(kind)
{
    Set(OxControlFlag::TabStop, false);
    OxCreateRandomPresetButton(*this, generator->Presets);
    OxCreatePresetBar(*this, generator->Presets);
    // A loaded preset is treated like an edit by the user, so it is applied, shown and passed on
    // through Changed.
    generator->Presets.presetLoaded.AddHandler(this, &OxSignalGeneratorEditor::OnEdit);
    CreateModeButtons();
    pages = new OxLayoutSwitch(this);
    // The indices must equal the values of OxSignalGeneratorMode, because the panels are looked up
    // by mode later on.
    for (auto& [index, panelId] : {std::pair{0, "ModeNormal"}, {1, "ModeHarmonics"}}) {
        panels[index] = new OxContainer(this, panelId);
        pages->Add(panels[index]);
    }
    // Here !isWide asks whether the optional is empty, not whether it holds false. Left empty with
    // value buttons, the panel is wide and tight; an explicit true makes it wide but not tight,
    // and an explicit false neither.
    CreateShapePanel(isWide.value_or(kind == OxEditorMode::Buttons), !isWide);
    CreateHarmonicsPanel();
    Actualise();
}

// Ends an edit that may still be running, for instance when the editor goes away in the middle of
// a drag and OnEditEnd can no longer arrive. The generator is still there, as members are
// destroyed after this body.
OxSignalGeneratorEditor::~OxSignalGeneratorEditor()
{
    generator->Edited.End();
}

void OxSignalGeneratorEditor::CreateModeButtons()
{
    auto* column = new OxLayoutLeft(this);
    auto addMode = [&](int value, auto* draw, const char* help) {
        OxContentDataRef picture;
        picture.Change().draw = draw;
        auto* button = new OxButton(this, OxSignalGeneratorMode::Identifiers[value], picture, this,
                                    &OxSignalGeneratorEditor::OnMode);
        button->switchable = true;
        button->switchedValue = value;
        // Both buttons share the member mode. A click puts the button's switchedValue there, from
        // where OnMode copies it to the generator; in the other direction Actualise sets mode,
        // which decides the button that looks pressed.
        button->SetGroupValue(&mode);
        button->minimalClientSize = {24, 24};
        button->SetHelp(OxTranslate(help));
        column->Add(button);
    };
    addMode(OxSignalGeneratorMode::Normal, DrawWave,
            "<name>Shape button</name> lets you edit shape of the oscillator. This is especially "
            "advantageous for low-frequency oscillators, where the shape matters although it doesn't have "
            "any physical meaning.");
    convert = new OxButton(this, "Convert", OxContentDataRef::FromStdIcon(OxStdIcon::Down), this,
                           &OxSignalGeneratorEditor::OnConvert);
    convert->layoutRatio.y = 0;
    convert->SetHelp(OxTranslate("<name><img icon=down> button</name> converts current shape into "
                                 "harmonic-based representation. Note that since the number of harmonics is "
                                 "limited, the result will not perfectly resemble the original shape."));
    // Added between the two modes, so that the arrow points from the wave to the harmonics it is
    // turned into.
    column->Add(convert);
    addMode(OxSignalGeneratorMode::Harmonics, DrawHarmonics,
            "<name>Harmonics button</name> lets you edit levels and phases of individual harmonics. This is "
            "especially advantageous for high-frequency oscillators, hence sound generators.");
}

// Makes a labeled control in the style given by kind. Connect joins the notifications of one drag
// into one edit. The entry in values lets Actualise refresh the control; without it, the control
// would go on showing the old number after a preset or a menu choice. The control is returned so
// that the caller can set its span or width.
OxControl* OxSignalGeneratorEditor::AddValue(OxControl& panel, const char* valueId, const char* label,
                                             const char* valueHelp, OxValue* value)
{
    OxControlValue* control = OxAddLabeledValueControl(panel, kind, OxLabel(label), valueId, value, true);
    control->SetHelp(OxTranslate(valueHelp));
    control->entryEnabled = false;
    control->Set(OxControlFlag::ValueBox, false);
    Connect(*control);
    values.Add(control);
    return control;
}

// The button goes into the newest layout of the panel, in the next free cell. So the grid must
// exist, and the call has to follow directly after the value that the button belongs to.
void OxSignalGeneratorEditor::AddEditButton(OxControl& panel, const char* buttonHelp,
                                            void (OxSignalGeneratorEditor::*onClick)(OxOnClickParams*))
{
    auto* button = new OxButton(&panel, "edit", OxLabel("Edit"), this, onClick);
    button->SetHelp(OxTranslate(buttonHelp));
    button->layoutRatio.x = 0;
    panel.layouts.GetLast()->AddFromXml(button);
}

void OxSignalGeneratorEditor::CreateShapePanel(bool isWide, bool isTight)
{
    OxControl& panel = *panels[OxSignalGeneratorMode::Normal];
    auto* rows = new OxContainer(&panel, "Trackers");
    (new OxLayoutTop(&panel))->Add(rows);
    // The button's layout is created before the grid for two reasons: the button gets the right
    // edge and the grid the remaining width, and the grid stays the last layout, which
    // AddEditButton relies on.
    auto* advanced =
        new OxButton(rows, "Advanced", OxLabel("Advanced"), this, &OxSignalGeneratorEditor::OnAdvanced);
    advanced->SetHelp(
        OxTranslate("<name>Advanced button</name> opens further transformations of the shape."));
    (new OxLayoutRight(rows))->Add(advanced);
    // A label, its control and an Edit button take one cell each. A wide row has 2 + 3 = 5 cells:
    // a value without Edit, then one with it. A narrow row has 3, so there a value without Edit
    // spans two cells to fill the row.
    auto* grid = new OxLayoutGrid(rows, isWide ? 5 : 3);

    // These functions create their controls when they are called further down, not here. The order
    // of those calls is the order of the cells, and it differs between the two layouts.
    auto addShape = [&] {
        return AddValue(
            *rows, "Shape", "Main shape",
            "<name>Main shape</name> selects the wave of the oscillator. Values between two shapes mix them. "
            "A click on the picture with the right mouse button shows all shapes.",
            new ShapeValue(generator->Shape));
    };
    auto addCustomShape = [&] {
        OxControl* control = AddValue(
            *rows, "EnvelopeDepth", "Custom shape",
            "<name>Custom shape</name> mixes in a shape that you draw with <reference>Edit</reference>; "
            "100% uses only that one.",
            MakePercents(generator->EnvelopeDepth));
        AddEditButton(*rows, "<name>Edit button</name> opens the custom shape.",
                      &OxSignalGeneratorEditor::OnEditShape);
        return control;
    };
    auto addSteps = [&] {
        OxControl* control = AddValue(
            *rows, "StepDepth", "Step sequencer",
            "<name>Step sequencer</name> mixes in a row of steps, which <reference>Edit</reference> opens.",
            MakePercents(generator->StepDepth));
        AddEditButton(*rows, "<name>Edit button</name> opens the steps.",
                      &OxSignalGeneratorEditor::OnEditSteps);
        return control;
    };
    auto addSmoothness = [&] {
        return AddValue(*rows, "Smoothness", "Smoothness",
                        "<name>Smoothness</name> rounds edges, so that jumps don't click.",
                        MakePercents(generator->Smoothness));
    };
    if (isWide) {
        // Declarators are initialized from left to right, so the main shape gets its cells before
        // the custom shape. Smoothness and steps then form the second row.
        OxControl *shape = addShape(), *customShape = addCustomShape();
        addSmoothness();
        OxControl* steps = addSteps();
        if (isTight) { // names of two shapes need most of the room
            shape->minimalClientSize.x = 235;
            customShape->layoutRatio.x = steps->layoutRatio.x = 25;
        }
    } else {
        grid->SetSpan(addShape(), 2);
        addCustomShape();
        addSteps();
        grid->SetSpan(addSmoothness(), 2);
    }

    auto* viewer = new OxSignalGeneratorViewer(&panel, "Viewer", *generator);
    // This is the variable that Phase in the advanced window edits too, so a drag of the picture
    // and that slider move the same thing.
    viewer->phase = &generator->Operations.Phase;
    viewer->SetHelp(
        OxTranslate("<name>Picture of the shape</name> shows one cycle. Drag it to the left or right to move "
                    "its phase; a double-click moves it back. The right mouse button shows all shapes."));
    Connect(*viewer);
    viewer->OnRightClick.AddHandler(this, &OxSignalGeneratorEditor::OnShapeMenu);
    panel.SetClientControl(viewer);
    // The picture is refreshed along with the numbers, since a change of any of them can alter the
    // wave.
    values.Add(viewer);
}

void OxSignalGeneratorEditor::CreateHarmonicsPanel()
{
    OxControl& panel = *panels[OxSignalGeneratorMode::Harmonics];
    OxSignalGenerator::HarmonicsData& data = generator->Harmonics;
    auto* count = new OxValueNumber<int>(&data.Count, 1, OxSignalGenerator::MaxHarmonics);
    // Taken from a fresh HarmonicsData, so that resetting the control gives the count a new
    // generator starts with, even if that is changed some day.
    count->defaultValue = OxSignalGenerator::HarmonicsData().Count;
    count->inc = 1;
    count->maxInc = 10;
    auto* tracker = new OxTracker(&panel, "Count", count, true);
    tracker->SetHelp(OxTranslate("<name>Count</name> defines how many harmonics there are."));
    tracker->OnNotify.AddHandler(this, &OxSignalGeneratorEditor::OnEdit);
    panel.AddLabeledControl(OxLabel("Count"), tracker);
    values.Add(tracker);

    auto* buttons = new OxLayoutLeft(&panel);
    auto* harmonicsGenerator =
        new OxButton(&panel, "Generator", OxContentDataRef::FromStdIcon(OxStdIcon::Process), this,
                     &OxSignalGeneratorEditor::OnHarmonicsGenerator);
    harmonicsGenerator->minimalClientSize.x = 32;
    harmonicsGenerator->SetHelp(
        OxTranslate("<name><img icon=process> button</name> shows the harmonics generator, which creates "
                    "timbres and can take the harmonics of a sample."));
    buttons->Add(harmonicsGenerator);
    auto* random = new OxButton(&panel, "Random", OxLabel("Randomize"), this,
                                &OxSignalGeneratorEditor::OnRandomHarmonics);
    random->SetHelp(
        OxTranslate("<name>Randomize button</name> selects random parameters for the harmonics generator, so "
                    "you can use it to instantly get a random sound character. Hold <control>Ctrl</control> "
                    "to slightly modify existing generator settings instead of completely changing them."));
    buttons->Add(random);

    OxLayoutVertical& graphs = *new OxLayoutVertical(&panel);
    // Serves both graphs, which differ in their array but share the count. The member passed as
    // graph owns the new object; the graph editor gets a plain pointer to it.
    auto addGraph = [&](OxOwnedPointer<HarmonicsGraph>& graph, const char* graphId, const char* help,
                        float* numbers) {
        graph.Set(new HarmonicsGraph(data.Count, numbers));
        graph->OnItem.AddHandler(this, &OxSignalGeneratorEditor::OnHarmonic);
        auto* editor = new OxGraphEditor(&panel, graphId);
        editor->AddGraph(graph.Get());
        editor->SetZoomable(false);
        // Both graph editors use the same renderer, so a single SetRange in Actualise renumbers
        // the two of them.
        editor->axisX.renderer = &harmonicNumbers;
        editor->axisX.hasLabels = false;
        editor->SetControlType(OxControlType::NoBackground);
        editor->SetHelp(OxTranslate(help));
        graphs.Add(editor);
        values.Add(editor);
    };
    addGraph(magnitudes, "Magnitudes",
             "<name>Magnitudes graph</name> contains levels of the individual harmonics.", data.Magnitudes);
    addGraph(phases, "Phases", "<name>Phases graph</name> contains phases of the individual harmonics.",
             data.Phases);
}

// Changes

// The wave that is shown follows at once, also while nobody plays it.
void OxSignalGeneratorEditor::Actualise()
{
    {
        // The lock covers the applying of changes and is released before windows and controls are
        // dealt with, so that another thread waiting for the generator isn't held up by the user
        // interface.
        OxLocker locker(*generator->Lock);
        generator->ApplyChanges();
    }
    // A count other than the one noted by ShowWindow means that the generator's contents were
    // replaced while the window was open, for example by a preset. The window then edits something
    // that is gone and has to close.
    if (window && windowReplaceCount != generator->ReplaceCount)
        window->EndModal(OxModalValue::OK); // cancelling would bring back what it knows
    // The modes are 0 and 1, so !Mode is the other one. With Mode 1, a visible panels[0] shows
    // that the page hasn't been switched yet. When the mode stays the same, switching and
    // repainting are skipped.
    if (panels[!generator->Mode]->Is(OxControlFlag::Visible)) {
        pages->SetActiveControl(panels[generator->Mode]);
        Invalidate();
    }
    // The generator has the last word, as its mode may have come from a preset or a document
    // instead of a click.
    mode = generator->Mode;
    convert->SetEnabled(mode == OxSignalGeneratorMode::Normal);
    // harmonicCount remembers the count for which the axis was last set up. It starts at 0, below
    // the smallest count of 1 that the tracker allows, so the first call sets the range.
    if (harmonicCount != generator->Harmonics.Count)
        harmonicNumbers.SetRange(0, harmonicCount = generator->Harmonics.Count, 1);
    ActualiseControls(values);
}

// The order matters: the pending flag has to be set before Actualise applies the changes, and
// Edited and OnNotify come last, so that their listeners find the generator up to date. Call it
// without holding the lock, which Actualise takes itself.
void OxSignalGeneratorEditor::Changed()
{
    generator->UpdatePending = true;
    Actualise();
    generator->Edited.Call({});
    PostNotify();
}

// Runs the given function with the generator locked. The inner block ends before Changed, because
// Actualise locks again. If the function throws, the lock is released and Changed isn't reached.
template <class Function>
void OxSignalGeneratorEditor::Change(Function change)
{
    {
        OxLocker locker(*generator->Lock);
        change();
    }
    Changed();
}

void OxSignalGeneratorEditor::OnMode(OxOnClickParams*)
{
    Change([this] { generator->Mode = mode; });
}

// One cycle is rendered into a local buffer, and the harmonics are computed from that. Both steps
// share one lock, so the shape can't change between them.
void OxSignalGeneratorEditor::OnConvert(OxOnClickParams*)
{
    Change([this] {
        float cycle[OxShapeLibrary::TableSize];
        generator->GetCycle(cycle, OxShapeLibrary::TableSize);
        generator->SetHarmonicsFromCycle(cycle);
    });
}

void OxSignalGeneratorEditor::OnRandomHarmonics(OxOnClickParams*)
{
    constexpr double SmallChange = 0.1;
    Change([this] {
        // Amount 1 chooses new settings altogether, while 0.1 with Ctrl moves the present ones a
        // little. Randomize deals with the settings of the harmonics generator, so
        // GenerateHarmonics has to follow to turn them into levels and phases.
        generator->Randomize(GetKeyState() & OxSystemEvent::Ctrl ? SmallChange : 1);
        generator->GenerateHarmonics();
    });
}

// A window that is still open is closed before its successor replaces it in the member, which
// keeps the new one alive after ShowModalAsync returns. The count is noted and the handler
// attached before the window is shown, so that Actualise can recognize a replaced generator and
// edits in the window reach Changed.
void OxSignalGeneratorEditor::ShowWindow(OxControl* newWindow)
{
    if (window)
        window->CloseWindow();
    window.Set(newWindow);
    windowReplaceCount = generator->ReplaceCount;
    window->OnNotify.AddHandler(this, &OxSignalGeneratorEditor::OnEdit);
    window->ShowModalAsync(this);
}

void OxSignalGeneratorEditor::OnEditShape(OxOnClickParams*)
{
    // The envelope editor gets the lock along with the envelope, because it edits the points
    // itself and not by way of Change.
    ShowWindow(new OxEnvelopeEditor(this, "signalenvelopeeditor", OxTranslate("Edit signal shape"),
                                    generator->Envelope, generator->Lock));
}

void OxSignalGeneratorEditor::OnEditSteps(OxOnClickParams*)
{
    ShowWindow(new OxStepSequencerEditor(this, "StepSequencerEditor", *generator));
}

void OxSignalGeneratorEditor::OnAdvanced(OxOnClickParams*)
{
    ShowWindow(new OxSignalGeneratorEditorAdvanced(this, *generator));
}

void OxSignalGeneratorEditor::OnHarmonicsGenerator(OxOnClickParams*)
{
    ShowWindow(new OxSignalGeneratorEditorHarmonicsGenerator(this, *generator, kind));
}

void OxSignalGeneratorEditor::OnShapeMenu(OxOnClickParams*)
{
    constexpr int Width = 54, Height = 25;
    // Kept in a member because the menu is shown asynchronously: it has to outlive this method,
    // and OnShapeMenuClosed reads the choice from it.
    menu.Set(new OxMenu);
    menu->SetColumnCount(2);
    OxColor color = GetStyle().GetColor(OxStdColor::Shape, this, StateEnabled);
    for (int shape = 0; shape < OxSignalShape::GetCount(); shape++) {
        OxContentDataRef content = OxLabel(OxSignalShape::Identifiers[shape]);
        content.Change().TakeImage(DrawShape(shape, color, ScaleX(Width), ScaleY(Height)));
        menu->AddItem(new OxMenuItem(content, shape));
    }
    menu->AddSeparator();
    menu->AddSeparator(); // of both columns
    menu->AddItem(new OxMenuItem(OxTranslate("Presets"), OxTranslate("Shows preset manager window."),
                                 OxStdIcon::Process, ShowPresets));
    menu->AddItem(new OxMenuItem(OxTranslate("Randomize"),
                                 OxTranslate("Generates random settings using presets."), OxStdIcon::Process,
                                 RandomPreset));
    // Marks the nearest pure shape: a value of 2.4 selects shape 2, and 2.5 selects shape 3.
    menu->SetSelected((int)std::floor(generator->Shape + 0.5));
    menu->OnClose.AddHandler(this, &OxSignalGeneratorEditor::OnShapeMenuClosed);
    menu->ShowModalAsync(this);
}

void OxSignalGeneratorEditor::OnShapeMenuClosed(OxOnNotifyParams*)
{
    // The commands are tested first; any other id except NothingChosen is the index of a shape.
    // Assigning it gives a whole number, so a mix of two neighbors is replaced by a pure shape.
    if (menu->chosenId == ShowPresets)
        OxPresetWindow::Open(generator->Presets, *this);
    else if (menu->chosenId == RandomPreset)
        OxRandomizeFromPresets(generator->Presets, *this);
    else if (menu->chosenId != OxMenu::NothingChosen)
        Change([this] { generator->Shape = menu->chosenId; });
}

// Documents and help

void OxSignalGeneratorEditor::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    const OxString* type = element.FindAttribute("type");
    // The type is optional; without it the generator keeps its shape.
    if (!type)
        return;
    int shape = 0;
    while (shape < OxSignalShape::GetCount() && !type->EqualsNoCase(OxSignalShape::Identifiers[shape]))
        shape++;
    // The search runs to GetCount() when no identifier fits. Throwing here, before Change, leaves
    // the generator as it was.
    if (shape == OxSignalShape::GetCount())
        OxThrow(OxException::General, "Invalid shape identifier ({0}).", *type);
    Change([&] { generator->Shape = shape; });
}

bool OxSignalGeneratorEditor::SaveState(OxXMLItem& element)
{
    OxControl::SaveState(element);
    // The generator is stored under "value", the name that LoadState looks for, so the two must
    // agree.
    generator->Save(element.AddSubItem("value"));
    return true;
}

void OxSignalGeneratorEditor::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    // A state without this item leaves the generator alone. Otherwise loading passes through
    // Change, so the controls follow and the listeners are told.
    if (OxXMLItem* value = element.FindSubItem("value"))
        Change([&] { generator->Load(*value); });
}

void OxSignalGeneratorEditor::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    OxDescribeControl(
        item, "Signal-generator editor",
        "Choose a ready shape, or mix two neighbors with <reference>Main shape</reference>. Add a drawn "
        "shape and steps, smooth the result, and transform it under <reference>Advanced</reference>.");
}
