/*
 * Builds the gallery sheet of controls, one column for each group. FillControls gives AddColumns a
 * title and a function for each column; the last two functions, FillTexts and FillDialogs, are
 * defined outside this source. The functions create controls as children of their panel and place
 * them through labelled rows, AddRow or layouts. The variables at the top are shared: values and
 * meters hold their addresses, so controls on several pages work on the same numbers.
 */
#include "Sheets.h"

#include "gui/Panel.h"
#include "gui/controls/BarMeter.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/ColorButton.h"
#include "gui/controls/KeyboardControl.h"
#include "gui/controls/PanelGradient.h"
#include "gui/controls/ProgressBar.h"
#include "gui/controls/Rotator.h"
#include "gui/controls/Scroller.h"
#include "gui/controls/Selector.h"
#include "gui/controls/Splitter.h"
#include "gui/controls/StaticAxis.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/TabSet.h"
#include "gui/controls/Tracker.h"
#include "gui/controls/ValueRows.h"
#include "gui/controls/Vector2DEditor.h"
#include "gui/controls/Zoomer.h"
#include "gui/graphs/AxisRenderer.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/styles/Style.h"
#include "values/UnitValues.h"
#include "values/ValueEnum.h"

namespace {
// These stay at file level because the controls keep pointers to them after the functions that
// create the controls have returned.
double frequency = 440, resonance = 0.3, gain = 0.5, level = 0.8, peak = 0.95;
int mode = OxEditorMode::Knobs;

OxContentDataRef Text(const char* text)
{
    return OxContentDataRef::FromLabel(text);
}

OxValue* NewMode()
{
    // Each call makes a new value object, so that every control gets its own, but all of them edit
    // the one mode.
    return new OxValueEnum<OxEditorMode>(&mode);
}

// Returns the control with its own type, so that callers can go on to set members that a plain
// control lacks. Each call makes a new layout and thus a new row.
template <class T>
T* AddRow(OxPanel& panel, T* control) // below the others
{
    (new OxLayoutTop(&panel))->Add(control);
    return control;
}

void AddValues(OxPanel& panel, int kind)
{
    // Knobs stand in a grid of 4, which the four values added below fill once; the other kinds do
    // without it.
    if (kind == OxEditorMode::Knobs)
        new OxLayoutGrid(&panel, 4);
    OxAddValueControl(panel, kind, Text("Frequency"), "frequency",
                      new OxValueFrequency(&frequency, 20, 20000), true);
    OxAddValueControl(panel, kind, Text("Resonance"), "resonance", new OxValuePercents(&resonance, 0, 1),
                      true);
    OxAddValueControl(panel, kind, Text("Gain"), "gain", new OxValueVolume(&gain, 0, 4), true);
    // Made from a number instead of an address, so this value is tied to none of the shared
    // variables.
    OxAddValueControl(panel, kind, Text("Disabled"), "disabled", new OxValuePercents(0.7, 0, 1), true)
        ->SetEnabled(false);
}

void FillSliders(OxPanel& panel)
{
    AddValues(panel, OxEditorMode::Sliders);
    // The tracker takes two values here, 0.3 and 0.7, as the two ends of a range.
    panel.AddLabeledControl(Text("Range"), new OxTracker(&panel, "range", new OxValuePercents(0.3, 0, 1),
                                                         true, new OxValuePercents(0.7, 0, 1), true));
    panel.AddLabeledControl(Text("Switcher"), new OxSwitcher(&panel, "switcher", NewMode(), true));
    panel.AddLabeledControl(Text("Notes"),
                            new OxSwitcher(&panel, "notes", new OxValueMIDINote(60, 0, 127), true));
    auto* icons = new OxSwitcher(&panel, "icons", new OxValueEnum<OxStdIcon>, true);
    icons->StepIndex(-1); // from the first to the last
    panel.AddLabeledControl(Text("Icons"), icons);
    panel.AddLabeledControl(Text("Selector"), new OxSelector(&panel, "selector", NewMode(), true));
    auto* raised = new OxSelector(&panel, "raised", NewMode(), true);
    raised->raised = true;
    panel.AddLabeledControl(Text("Raised"), raised);
    auto* progress = new OxProgressBar(&panel, "progress");
    progress->SetValue(0.42);
    panel.AddLabeledControl(Text("Progress"), progress);
}

void FillKnobs(OxPanel& panel)
{
    AddValues(panel, OxEditorMode::Knobs);
    AddRow(panel, new OxRotator(&panel, "rotator", new OxValuePercents(&resonance, 0, 1), true));
    // The vector has length 1, as 0.36 + 0.64 = 1.
    AddRow(panel, new OxVector2DEditor(&panel, "vector", OxVector2DEditor::Vector{0.6, -0.8}));
    auto* digits = AddRow(panel, new OxEdit(&panel, "digits", "Digits"));
    // The keys need the edit field as their receiver, so the field is created first.
    AddRow(panel, new OxKeyboardControl(&panel, "keys", {.filter = &OxCharFilter::IntegerFilter}))->receiver =
        digits;
}

void FillButtons(OxPanel& panel)
{
    // Static, because the radio buttons need their group for as long as they are shown, not just
    // while this function runs.
    static OxCheckBoxGroup group;
    AddValues(panel, OxEditorMode::Buttons);
    AddRow(panel, new OxCheckBox(&panel, "off", Text("Check box")));
    AddRow(panel, new OxCheckBox(&panel, "on", Text("Check box that is on"), true));
    for (const char* name : {"Radio button", "Another one"})
        group.Add(AddRow(panel, new OxCheckBox(&panel, name, Text(name), !group.GetSelected())));
    auto* pictures = AddRow(panel, new OxCheckBox(&panel, "pictures", Text("Pictures of its own"), true));
    pictures->threeState = true;
    // Off and On share this one image and differ just in the 60 that is given for Off. The third
    // state gets no picture here.
    const OxBitmap* image = panel.GetStyle().GetIcon(OxStdIcon::Enable, pictures, 0);
    pictures->SetStateImage(OxCheckBoxState::Off, {image, 60});
    pictures->SetStateImage(OxCheckBoxState::On, {image});
    AddRow(panel, new OxCheckBoxWithInfo(&panel, "info", "Check box", "with a line of explanation", true));
    AddRow(panel,
           new OxButtonWithInfo(&panel, "load", "Button", "with a line of explanation", OxStdIcon::Load));
    // One layout for all four buttons puts them side by side, where AddRow would give each a row
    // of its own.
    auto* row = new OxLayoutTop(&panel);
    auto* switched = new OxButton(&panel, "switched", Text("Switched"));
    switched->switchable = true;
    switched->SetSwitched(true);
    auto* disabled = new OxButton(&panel, "disabled", Text("Disabled"));
    disabled->SetEnabled(false);
    // The casts give the list a single element type; from different pointer types the loop could
    // not deduce one.
    for (OxControl* button : {(OxControl*)new OxButton(&panel, "process", OxButton::Process),
                              (OxControl*)switched, (OxControl*)disabled,
                              (OxControl*)new OxColorButton(&panel, "color", OxColor::FromRGB(200, 80, 40))})
        row->Add(button);
}

void AddTabSets(OxPanel& panel)
{
    // Returns the tab set, so that a caller can change how its buttons are laid out after the tabs
    // have been added.
    auto add = [&](const char* id, std::initializer_list<const char*> names) {
        auto* tabs = AddRow(panel, new OxTabSet(&panel, id));
        for (const char* name : names)
            tabs->AddTab(Text(name));
        return tabs;
    };
    // Eight tabs, the last ones saying that they do not fit: this is the one set that is not told
    // to fit all its buttons.
    add("tabs", {"Normal", "Follower", "Envelope", "Random", "Pitch", "More", "Than", "Fit"});
    add("alltabs", {"A", "B", "C"})->SetFitAllButtons(true);
    auto* flat = add("flat", {"A", "wider tab", "needs more"});
    flat->controlType = OxControlType::NoBackground;
    flat->equalWidths = false;
    flat->SetFitAllButtons(true);
}

OxBarMeter* NewMeter(OxPanel& panel, const char* id)
{
    auto* meter = new OxBarMeter(&panel, id);
    meter->ranges.Add({0, &level, OxStdColor::Shape, OxStdColor::Red, 0.7});
    // This range starts and ends at peak, so it has no length and marks a single level, while the
    // one before reaches from 0 to level.
    meter->ranges.Add({&peak, &peak, OxStdColor::Shape, OxStdColor::Red, 0.9});
    meter->minimalClientSize = {20, 10};
    return meter;
}

void AddShadedMeters(OxPanel& panel)
{
    OxBarMeter* row = AddRow(panel, NewMeter(panel, "row"));
    row->pitch = 8;
    // The indexes follow the order in which NewMeter adds the ranges: 0 is the level, 1 the peak.
    row->ranges[0].ownColor = OxColor::FromRGB(80, 200, 80);
    row->ranges[1].enabled = false;
    row->AddCaption(OxLayoutSide::Right, 40, OxStdFont::Bold)->SetContent(Text("Green"));
    OxBarMeter* column = NewMeter(panel, "column");
    column->pitch = 4;
    column->AddCaption(OxLayoutSide::Bottom, 16)->SetContent(Text("L"));
    (new OxLayoutRight(&panel))->Add(column);
}

void FillRooms(OxPanel& panel)
{
    // Static, because the axis is given its address and uses it after this function has returned.
    static OxAxisRendererVolumedB decibels;
    AddTabSets(panel);
    AddRow(panel, new OxZoomer(&panel, "zoomer", OxOrientation::Horizontal))->SetPage(0.4);
    AddShadedMeters(panel);

    auto* meters = new OxLayoutRight(&panel);
    OxBarMeter* meter = NewMeter(panel, "meter");
    auto* axis = new OxStaticAxis(&panel, "axis", &decibels);
    axis->minimalClientSize.x = 40;
    meters->Add(meter);
    (new OxLayoutRight(&panel))->Add(axis);

    auto* banners = new OxLayoutTop(&panel);
    banners->Add(new OxPanelGradientBlack(&panel, "black", Text("Black banner"), true));
    banners->Add(new OxPanelGradientRed(&panel, "red", Text("Red banner")));
    auto* splitter = new OxSplitter(&panel, "splitter");
    // Two columns and one row, so the cells below are (0, 0) and (1, 0). What goes into them has
    // the splitter as its parent, not the panel.
    splitter->SetGrid(2, 1);
    OxString text;
    // 20 times 60 characters make 1200, which gives the viewer something to wrap and to scroll.
    for (int i = 0; i < 20; i++)
        text += "A long text wraps at the width of its room and is scrolled. ";
    splitter->SetCell(0, 0, new OxViewer(splitter, "viewer", OxContentDataRef::FromText(text), false));
    splitter->SetCell(1, 0, new OxPanel(splitter, "empty"));
    splitter->minimalClientSize = {240, 120};
    // The splitter becomes the client control, which takes the room that the layouts at the top
    // and right leave over.
    panel.SetClientControl(splitter);
}
} // namespace

void FillControls(OxPanel& sheet)
{
    AddColumns(sheet, {{"Sliders", FillSliders},
                       {"Knobs and keys", FillKnobs},
                       {"Buttons", FillButtons},
                       {"Rooms", FillRooms},
                       {"Texts", FillTexts},
                       {"Dialogs", FillDialogs}});
}
