/*
 * Fills the pages of the modulator window, one for each mode, with controls that edit the fields
 * of the modulator directly. A few building blocks create panels, grids and rows, and each page
 * method calls them from top to bottom. They place things by the last layout of the page or panel,
 * so the order of the calls decides where a control lands. As a side effect they collect the
 * controls in lists that all pages share, through which the window later refreshes them and
 * enables or disables some. A caller that wants to adjust a control takes it from the end of the
 * list right after adding it.
 */
#include "core/Format.h"
#include "gui/Panel.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/EnableButton.h"
#include "gui/controls/Selector.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/Tracker.h"
#include "gui/controls/ValueRows.h"
#include "gui/editors/ADSREditor.h"
#include "gui/editors/SignalGeneratorEditor.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/editors/LFOEditor.h"
#include "plugin/editors/DynamicsProcessorAdvancedSettings.h"
#include "plugin/editors/MIDIResetProcessorEditor.h"
#include "plugin/editors/ParameterBinding.h"
#include "plugin/editors/ParameterControl.h"
#include "plugin/editors/SynchronizationPanel.h"
#include "values/ValueEnum.h"
#include "values/ValueScale.h"

// One row of a page. The value is that of the parameter unless there is one.
struct OxLFOEditor::Setting {
    const char *id, *label;
    // Already translated, unlike the label, because some help texts are put together from parts
    // first.
    OxString help;
    // Needed even when the row has its own value, since the binding to the host goes through it.
    OxParameterInfo& info;
    OxValue* value = nullptr;
    bool isReported = true; // to the host
};

namespace {
constexpr int Gap = 12; // between panels

constexpr char OscillatorHelp[] =
    "<name>LFO modulation</name> controls how much of the oscillator is mixed to the {0}. With 0% there is "
    "only the {0}, with 100% the modulator works as in <reference>Normal mode</reference>, where the "
    "settings of the oscillator are.";

// The template is translated first and filled in afterwards, so one translation serves all
// sources. With "follower" it speaks of what is mixed to the follower.
OxString MakeOscillatorHelp(const char* source)
{
    return OxFormat(OxTranslate(OscillatorHelp)).Arg(source);
}
} // namespace

// Building blocks

OxControl* OxLFOEditor::AddPanel(OxControl& page, const char* panelId, const char* caption,
                                 const char* panelHelp)
{
    auto* panel = new OxPanel(&page, panelId, caption, OxCaptionType::Small, panelHelp);
    // The panel takes its place on the page while still empty. The caller then fills it, starting
    // with a layout of its own.
    AddBelow(page, *panel);
    return panel;
}

void OxLFOEditor::AddBelow(OxControl& page, OxControl& panel)
{
    // The gap separates a panel from what is above it, so the first one on a page gets none. On
    // the normal page the shape starts at the top edge, and the frequency panel below it is set
    // off by 12.
    if (!page.layouts.IsEmpty())
        new OxLayoutOccupyBorder(&page, 0, Gap);
    // The panel keeps its own height instead of sharing in the free space.
    panel.layoutRatio.y = 0;
    (new OxLayoutTop(&page))->Add(&panel);
}

// Columns are counted in pairs of label and control, and each pair takes two cells: 3 columns make
// a grid of 6. Sliders need the width, so for them each pair gets a line of its own whatever the
// number is.
void OxLFOEditor::AddGrid(OxControl& panel, int columns)
{
    new OxLayoutGrid(&panel, kind == OxEditorMode::Sliders ? 2 : 2 * columns);
}

// The rows come out in the order of the list and are appended to values in that order. The panel
// should have its layout before this is called.
void OxLFOEditor::AddSettings(OxControl& panel, std::initializer_list<Setting> settings)
{
    for (const Setting& setting : settings) {
        // A value of its own replaces the one that would be made from the parameter, for instance
        // to give it another scale or range.
        OxValue* value = setting.value ? setting.value : OxCreateParameterValue(setting.info);
        OxControlValue* control =
            OxAddValueControl(panel, kind, OxLabel(setting.label), setting.id, value, true);
        control->SetHelp(setting.help);
        // Without the binding the control still changes the modulator, but the edit isn't passed
        // on as one of the parameter.
        if (setting.isReported)
            OxBindControlToParameter(*control, setting.info.CustomParameter);
        values.Add(control);
    }
}

void OxLFOEditor::AddCheckBox(OxControl& panel, const char* boxId, const char* text, const char* boxHelp,
                              const OxBoolRef& state)
{
    auto* box = new OxCheckBox(&panel, boxId, OxLabel(text), state);
    box->SetHelp(OxTranslate(boxHelp));
    // The box joins the layout that was added to the panel last, so there must be one. To have the
    // box elsewhere, make a new layout just before the call.
    panel.layouts.GetLast()->AddFromXml(box);
    // The box isn't bound to a parameter here, because the state alone doesn't tell which one it
    // is. A caller that has one binds it afterwards.
    values.Add(box);
}

void OxLFOEditor::AddEnableButton(OxControl& panel, OxRelaxed<bool>& state, const char* buttonHelp)
{
    // Enable buttons have a list of their own, which Actualise goes through separately from
    // values.
    switches.Add(new OxEnableButton(panel, &state, OxTranslate(buttonHelp)));
}

void OxLFOEditor::AddProjection(OxControl& page, OxLFOProjection& projection, const char* source)
{
    constexpr char Help[] = "<name>Project panel</name> takes the value of the {0} as a place on the shape "
                            "of the oscillator, which opens the way to creative effects.";
    // Created without help, since the text has a placeholder that must first be filled with the
    // name of the source.
    OxControl* panel = AddPanel(page, "Project", "Project onto the LFO shape", "");
    panel->SetHelp(OxFormat(OxTranslate(Help)).Arg(source));
    AddEnableButton(*panel, projection.Project,
                    "<name><img icon=enable> button</name> enables or disables the projection onto the LFO "
                    "oscillator shape.");
    AddGrid(*panel, 2);
    // The defaults named in the help fit together: starting at 75% and covering 50% ends at 125%,
    // which is 25% of the next period. A sine thus rises once from its minimum to its maximum as
    // the source goes from 0% to 100%.
    AddSettings(*panel, {{"Phase", "Phase",
                          OxTranslate("<name>Phase</name> defines where on the shape zero lies. By default "
                                      "it is 75%, because there common shapes, such as sine and triangle, "
                                      "have their minimum, from which they grow to the maximum at 25%."),
                          projection.Phase},
                         {"Interval", "Interval",
                          OxTranslate("<name>Interval</name> defines how much of the shape is used from "
                                      "<reference>Phase</reference> on. By default it is 50%, because a sine "
                                      "rises from its minimum to its maximum in half of the period."),
                          projection.IntervalSize}});
}

void OxLFOEditor::AddSideChain(OxControl& page)
{
    // With fewer than two input groups there is no side-chain to choose, and the page gets no
    // check box at all.
    if (modulator.Adapter.GetEffect()->parameters.InputGroupNames < 2)
        return;
    // AddCheckBox uses the last layout, so this one puts the box on a line of its own instead of
    // into a cell of the grid. From here on the grid is no longer the last layout of the page, so
    // its rows have to be added before this call.
    new OxLayoutTop(&page);
    AddCheckBox(page, "SideChain", "Use side-chain",
                "<name>Use side-chain</name> makes any detection in follower or envelope modes use the "
                "side-chain instead of the regular input.",
                &modulator.SideChain.Switch.Value);
    // The box that was just added is the last of the values.
    OxBindControlToParameter(*values.GetLast(), modulator.SideChain.CustomParameter);
}

// Normal

void OxLFOEditor::AddNormalPage(OxControl& page)
{
    // Where there is no room, false rules the pairs out. Otherwise the empty optional leaves the
    // matter to the shape editor.
    auto* shape = new OxSignalGeneratorEditor(&page, "SignalGenerator", &modulator.Generator, kind,
                                              hasPairs ? std::optional<bool>() : false);
    shape->SetCaption(OxTranslate("Modulator shape"), OxCaptionType::Normal);
    shape->SetControlType(OxControlType::Panel);
    shape->SetHelp(OxTranslate("<name>Signal generator</name> defines modulation LFO shape."));
    AddBelow(page, *shape);
    AddFrequency(page);
    auto* sync = new OxSynchronizationPanel(&page, modulator.HostSync);
    // Switching the synchronization decides whether the frequency controls can be used, so the
    // whole window is refreshed and not just this panel.
    sync->OnNotify.AddHandler(this, &OxLFOEditor::OnChange);
    AddBelow(page, *sync);
    auto* reset = new OxMIDIResetProcessorEditor(&page, modulator, kind);
    AddBelow(page, *reset);
    // These editors are created directly and not by the building blocks, so they have to be added
    // to the list here.
    values.Add(shape);
    values.Add(sync);
    values.Add(reset);
}

void OxLFOEditor::AddFrequency(OxControl& page)
{
    OxControl* panel = AddPanel(page, "Frequency", "Frequency",
                                "<name>Frequency panel</name> controls the LFO frequency and is available "
                                "only when the to-host synchronization is off.");
    // Three cells in every arrangement: the first line holds the label, the frequency and the
    // check box, the second one the label of the sync group and its selector, which spans two.
    new OxLayoutGrid(panel, 3);
    OxParameterInfo& info = modulator.Frequency;
    // Since the row brings its own value, limits and default have to be copied from the parameter,
    // so that the control and the parameter agree on them.
    auto* frequency = new OxValueFrequency(&info.Float.Value, info.Float.Min, info.Float.Max);
    frequency->defaultValue = info.Float.Default;
    AddSettings(*panel, {{"Frequency", "Frequency",
                          OxTranslate("<name>Frequency</name> defines modulation speed."), info, frequency}});
    // Refers to the frequency, so it must stay directly after the row and before the check box is
    // added.
    freeRunning.Add(values.GetLast());
    values.GetLast()->minimalClientSize.x = 250;
    AddCheckBox(*panel, "High-speed", "High-speed",
                "<name>High-speed</name> checkbox makes the modulator 10x faster.", &modulator.HiSpeed);
    // The check box takes only the width it needs, which leaves the rest of the line to the
    // frequency.
    values.GetLast()->layoutRatio.x = 0;
    freeRunning.Add(values.GetLast());

    auto* group = new OxSelector(panel, "PhaseSyncGroup");
    // The position in the list is the number of the group: "Disabled" is at 0, and "1" to "4" are
    // at the positions of the same number. An item put in front would shift the meaning of stored
    // settings.
    for (const char* name : {"Disabled", "1", "2", "3", "4"})
        group->AddItem(OxLabel(name));
    // Comes after the items, so a stored group finds its entry.
    group->SetSelected(&modulator.PhaseSyncGroup);
    group->SetHelp(
        OxTranslate("<name>Sync group</name> synchronizes modulators with each other, and possibly with "
                    "other parts of the plug-in, while they don't follow the host. Choose the same group for "
                    "all modulators that are to stay in sync; the first one of a group leads the others."));
    panel->AddLabeledControl(OxLabel("Sync group"), group);
    // Relies on the grid being the first layout of the panel. The cast isn't checked, so adding
    // another kind of layout before it would break this.
    static_cast<OxLayoutGrid*>(panel->layouts[0])->SetSpan(group, 2);
    // The group is in two lists: freeRunning makes it unavailable while the modulator follows the
    // host, and values keeps its shown state up to date.
    freeRunning.Add(group);
    values.Add(group);
}

// Follower

void OxLFOEditor::AddFollowerPage(OxControl& page)
{
    OxLFOFollower& follower = modulator.Follower;
    // The first layout of the page. The rows and the button below count on it being the last one
    // until the side-chain box is added.
    AddGrid(page, 2);
    // Hosts know a tenth of the range, and would send that back.
    auto* length = new OxValueTimeMS(&follower.RMSLength.Float.Value, 0, OxLFOFollower::LongestWindow);
    length->defaultValue = 0.01;
    AddSettings(
        page,
        {{"Attack", "Attack",
          OxTranslate(
              "<name>Attack</name> defines level follower attack time, thus how quickly the level can rise."),
          follower.Attack},
         {"Release", "Release",
          OxTranslate("<name>Release</name> defines level follower release time, thus how quickly the level "
                      "can fall."),
          follower.Release},
         {"Hold", "Hold",
          OxTranslate("<name>Hold</name> defines how slowly the maximum level sinks: by 4 dB in this time, "
                      "and so on."),
          follower.Hold},
         {"RMSLength", "RMS length",
          OxTranslate(
              "<name>RMS length</name> defines the length of the window that smooths peaks and transients."),
          follower.RMSLength, new OxValueScaleSqr(length), false},
         {"LevelMin", "Level min",
          OxTranslate("<name>Level min</name> defines the input level that gives 0%. With -50 dB here and "
                      "-20 dB as the maximum, -50 dB and less give 0%, and -20 dB and more give 100%."),
          follower.LevelMin},
         {"LevelMax", "Level max",
          OxTranslate("<name>Level max</name> defines the input level that gives 100%."),
          follower.LevelMax}});
    auto* button = new OxButton(&page, "Advanced", OxLabel("Advanced detector settings"), this,
                                &OxLFOEditor::OnAdvanced);
    button->SetHelp(OxTranslate("<name>Advanced detector settings button</name> opens the shapes of attack "
                                "and release, an equalizer and other settings of the detection."));
    // Takes the grid made at the top of this method, by a cast that isn't checked. It has to
    // happen before AddSideChain, which adds a layout of another kind.
    auto* grid = static_cast<OxLayoutGrid*>(page.layouts.GetLast());
    grid->AddFromXml(button);
    // The button is as wide as a pair of label and control. Six settings in lines of two pairs
    // fill three lines, and the button shares the fourth with the LFO modulation that comes next.
    // With sliders, the grid has two cells and the button fills a whole line.
    grid->SetSpan(button, 2);
    AddSettings(page, {{"LFOAmount", "LFO modulation", MakeOscillatorHelp("follower"),
                        follower.Projection.LFOModulation}});
    // From here on everything goes below the grid, so further rows for it belong above this call.
    AddSideChain(page);
    AddFollowerMode(page);
    AddProjection(page, follower.Projection, "follower");

    OxControl* band = AddPanel(page, "BandPass", "Bandpass",
                               "<name>Bandpass panel</name> contains a band-pass filter in front of the "
                               "follower, so that it detects the level of a part of the spectrum. From 20 Hz "
                               "to 100 Hz it reacts mostly to the bass drum, for example.");
    // The three settings share one line, or take three lines as sliders.
    AddGrid(*band, 3);
    AddSettings(*band,
                {{"Minimum", "Minimum",
                  OxTranslate("<name>Minimum</name> defines the frequency of the high-pass filter. The "
                              "filters are off when the limits are 20 Hz and 20 kHz."),
                  follower.BandpassMin},
                 {"Maximum", "Maximum",
                  OxTranslate("<name>Maximum</name> defines the frequency of the low-pass filter. The "
                              "filters are off when the limits are 20 Hz and 20 kHz."),
                  follower.BandpassMax},
                 {"Q", "Q",
                  OxTranslate("<name>Q</name> defines the bandwidth for the high-pass and low-pass filters."),
                  follower.BandpassQ}});
}

void OxLFOEditor::AddFollowerMode(OxControl& page)
{
    OxLFOFollower& follower = modulator.Follower;
    OxControl* panel =
        AddPanel(page, "Advanced", "Advanced",
                 "<name>Advanced panel</name> contains some more advanced features of the level follower.");
    // The numbers in the help can be checked by hand. A level of -40 dB is an amplitude of
    // 10^(-40/20) = 0.01, hence 1%. Its square root is 0.1, hence 10%, so "Squared" raises low
    // levels. On the scale of decibels it lies at (-40 + 60) / 60 = 0.33 of the range.
    auto* mode =
        new OxSwitcher(panel, "Mode", new OxValueEnum<OxLFOFollowerMode>(&follower.FollowerMode), true);
    mode->SetHelp(
        OxTranslate("<name>Mode</name> controls how the level becomes modulation. <value>Linear</value> uses "
                    "it as it is, which often gives very low values, <value>Squared</value> raises them and "
                    "<value>Logarithmic</value> maps decibels: a level of -40 dB gives 1%, 10% and 33% in "
                    "these modes, when the range is -60 dB to 0 dB. <value>Direct</value> takes the signal "
                    "itself, without attack and release, and is meant for control signals."));
    // This has to be the first thing in the panel. The method makes no layout itself, and both the
    // check box and the threshold go into the one that is last after this call.
    panel->AddLabeledControl(OxLabel("Mode"), mode);
    values.Add(mode);
    AddCheckBox(*panel, "Maximize", "Maximize",
                "<name>Maximize</name> makes each sample of the input count as 0 or 1, depending on whether "
                "it is above the threshold, which gives quick and sharp transitions. In stereo, 1 counts as "
                "-3 dB, so set <reference>Level max</reference> to that. The threshold is the level of each "
                "of two channels; a mono track needs 3 dB more.",
                &follower.Maximize);
    // Keeps the check box at its own width, so the threshold next to it gets the rest.
    values.GetLast()->layoutRatio.x = 0;

    // Made by hand, because AddSettings would give it a label, and here it simply follows the
    // check box that it belongs to. The value of the parameter is wrapped to change the scale of
    // the control, while the binding still goes to the parameter itself.
    auto* threshold = new OxTracker(panel, "Threshold",
                                    new OxValueScaleSqr(OxCreateParameterValue(follower.Threshold)), true);
    threshold->SetHelp(
        OxTranslate("<name>Threshold</name> is used by <reference>Maximize</reference> only."));
    OxBindControlToParameter(*threshold, follower.Threshold.CustomParameter);
    panel->layouts.GetLast()->AddFromXml(threshold);
    values.Add(threshold);
}

void OxLFOEditor::OnAdvanced(OxOnClickParams*)
{
    OxLFOFollower& follower = modulator.Follower;
    // The window is shown without waiting for it to close, so it must live on after this method
    // returns. That is why a member owns it and not a local variable. A further click replaces the
    // one from before.
    advanced.Set(new OxDynamicsProcessorAdvancedSettings(this, follower.Processor, follower.Advanced,
                                                         follower.SideChain, modulator.Adapter.GetStateLock(),
                                                         kind));
    // Connected before the window is shown, so the first edit already reaches the follower.
    advanced->OnNotify.AddHandler(this, &OxLFOEditor::OnFollowerChange);
    advanced->ShowModalAsync(this);
}

// Here, because a shape with more points than ever takes memory. The next block does the rest.
void OxLFOEditor::OnFollowerChange(OxOnNotifyParams*)
{
    // Held for both steps: whoever takes this lock and finds UpdatePending set also finds the
    // processor updated with the same settings.
    OxLocker locker(modulator.Adapter.GetStateLock());
    modulator.Follower.Processor.Update(modulator.Follower.Advanced);
    modulator.Follower.UpdatePending = true;
}

// Envelope

void OxLFOEditor::AddEnvelopePage(OxControl& page)
{
    OxLFOEnvelope& envelope = modulator.Envelope;
    auto* mode =
        new OxSwitcher(&page, "Mode", new OxValueEnum<OxLFOEnvelopeMode>(&envelope.EnvelopeMode), true);
    mode->SetHelp(OxTranslate("<name>Mode</name> controls what starts the envelope: notes from "
                              "<value>MIDI</value>, or the level of the <value>audio</value> input."));
    // The mode decides whether the thresholds below can be used, so a change has to refresh the
    // window.
    mode->OnNotify.AddHandler(this, &OxLFOEditor::OnChange);
    page.AddLabeledControl(OxLabel("Mode"), mode);
    values.Add(mode);
    // Sliders start no grid of their own and simply follow the mode. In the other arrangements a
    // grid with two pairs to a line begins below it.
    if (kind != OxEditorMode::Sliders)
        AddGrid(page, 2);
    // The list already holds the controls of the pages built earlier and the mode of this one.
    // Remembering its length marks where the settings for audio input begin.
    int first = values.GetCount();
    AddSettings(page, {{"Threshold On", "Threshold On",
                        OxTranslate("<name>Threshold On</name> defines level which, when reached, starts the "
                                    "envelope, thus it reacts like note-on event. It is the level of "
                                    "each of two channels; a mono track needs 3 dB more."),
                        envelope.ThresholdOn},
                       {"Threshold Off", "Threshold Off",
                        OxTranslate("<name>Threshold Off</name> defines the level below which a sustained "
                                    "envelope enters its release stage, as with a note-off event."),
                        envelope.ThresholdOff},
                       {"RMSLength", "RMS length",
                        OxTranslate("<name>RMS length</name> defines how the input is smoothed, so that "
                                    "single peaks don't start notes. Long windows delay the notes; with very "
                                    "short ones the envelope becomes unpredictable."),
                        envelope.RMSLength}});
    // Adds exactly the three rows made above: both thresholds and the RMS length. They count only
    // when the input starts the envelope. The mode lies before the mark and the LFO modulation is
    // added after the loop, so both stay available with MIDI.
    for (int i = first; i < values.GetCount(); i++)
        levelControlled.Add(values[i]);
    AddSettings(page, {{"LFOAmount", "LFO modulation", MakeOscillatorHelp("envelope"),
                        envelope.Projection.LFOModulation}});
    // Follows the last row of the page, since it ends the use of the grid.
    AddSideChain(page);
    AddProjection(page, envelope.Projection, "envelope");

    auto* stages = new OxADSREditor(&page, "Envelope.ADSR", envelope.Envelope, kind);
    stages->SetCaption(OxTranslate("Shape"), OxCaptionType::Small);
    // The gap is added by hand, because AddBelow would also fix the height of the editor, which is
    // to take all the space that is left.
    new OxLayoutOccupyBorder(&page, 0, Gap);
    // The client control gets what the layouts above leave over, so it is set after all of them.
    page.SetClientControl(stages);
    values.Add(stages);
}

// Random

void OxLFOEditor::AddRandomPage(OxControl& page)
{
    OxLFORandomizer& randomizer = modulator.Randomizer;
    // Two cells whatever the arrangement is, so each setting has a line of its own. AddGrid would
    // do the same only for sliders.
    new OxLayoutGrid(&page, 2);
    // The speed is an exponent of two. At 0% there is one new value in each beat, at 200% there
    // are 2^2 = 4, and at -100% there is one in two beats.
    AddSettings(page,
                {{"Speed", "Speed",
                  OxTranslate("<name>Speed</name> defines how quickly the values change. 0% draws a new "
                              "value each beat; each 100% more doubles the speed, each 100% less halves it."),
                  randomizer.Speed},
                 {"Smoothness", "Smoothness",
                  OxTranslate("<name>Smoothness</name> defines amount of smoothing of the randomizer "
                              "curve in order to minimize abrupt edges."),
                  randomizer.Smoothness},
                 {"LFOAmount", "LFO modulation", MakeOscillatorHelp("randomizer"),
                  randomizer.Projection.LFOModulation}});
    // There is no side-chain box on this page, as that choice concerns the detection of an input.
    AddProjection(page, randomizer.Projection, "randomizer");
}

// Pitch

void OxLFOEditor::AddPitchPage(OxControl& page)
{
    OxLFOPitch& pitch = modulator.Pitch;
    // Two pairs to a line, so the LFO modulation, being the third setting, begins the second line.
    AddGrid(page, 2);
    // These two frequencies say which pitch gives the lowest and which the highest value of the
    // parameters. They don't limit what is detected, which is the task of the detector panel
    // below. The LFO modulation belongs to the pitch settings directly, as this page has no
    // projection.
    AddSettings(page,
                {{"MinFrequency", "Min frequency",
                  OxTranslate("<name>Min frequency</name> defines the detected frequency that gives the "
                              "parameters their minimum value."),
                  pitch.MinFrequency},
                 {"MaxFrequency", "Max frequency",
                  OxTranslate("<name>Max frequency</name> defines the detected frequency that gives the "
                              "parameters their maximum value."),
                  pitch.MaxFrequency},
                 {"LFOAmount", "LFO modulation", MakeOscillatorHelp("pitch detector"), pitch.LFOModulation}});
    // The page itself gets no more rows after this. What follows goes into panels with grids of
    // their own.
    AddSideChain(page);

    OxControl* detector =
        AddPanel(page, "Detector", "Detector",
                 "<name>Detector panel</name> contains parameters affecting the pitch detection. These you "
                 "can use to make the detector work well with your audio material.");
    AddGrid(*detector, 2);
    // The first two rows have the same labels as those at the top of the page but other
    // parameters. With a lowest possible frequency of 100 Hz, a detected 80 Hz is dropped as an
    // error, whereas a pitch below the minimum at the top of the page is still a pitch. The ids
    // differ too, so the two pairs can be told apart.
    AddSettings(
        *detector,
        {{"MinFrequencyRec", "Min frequency",
          OxTranslate("<name>Min frequency</name> defines the lowest frequency that is possible; what lies "
                      "below is ignored as an error. Female vocals rarely go below 100 Hz, for example."),
          pitch.MinRecognizedFrequency},
         {"MaxFrequencyRec", "Max frequency",
          OxTranslate("<name>Max frequency</name> defines the highest frequency that is possible; what lies "
                      "above is ignored as an error."),
          pitch.MaxRecognizedFrequency},
         {"Stabilization", "Stabilization",
          OxTranslate("<name>Stabilization</name> defines how long a bigger change of the pitch must last. "
                      "It helps with material that has short inharmonic parts, such as voice."),
          pitch.Stabilization},
         {"Speed", "Speed",
          OxTranslate("<name>Speed</name> defines how quickly the pitch may change. Lower it for parameters "
                      "that don't handle abrupt changes well."),
          pitch.Speed},
         {"Accuracy", "Accuracy",
          OxTranslate("<name>Accuracy</name> defines how quickly and accurately the detector will work at "
                      "the expense of higher CPU usage."),
          pitch.Accuracy},
         {"Threshold", "Threshold",
          OxTranslate(
              "<name>Threshold</name> defines the level that the input must have for the pitch to change. It "
              "prevents fluctuation at the start and end of notes, and by the noise between them. What "
              "counts is the strongest harmonic."),
          pitch.Threshold}});

    OxControl* shift =
        AddPanel(page, "Shift", "Shift",
                 "<name>Shift panel</name> lets you shift the detected frequency by specified different "
                 "amounts. All parameters do basically the same thing, but in different units.");
    AddGrid(*shift, 3);
    // One octave, 12 semitones and 1200 cents are the same distance. The rows differ only in how
    // coarse or fine a shift they allow, and each one has its own parameter.
    AddSettings(
        *shift,
        {{"Octaves", "Octaves",
          OxTranslate("<name>Octaves</name> shifts the detected pitch by specified number of octaves."),
          pitch.ShiftOctaves},
         {"Semitones", "Semitones",
          OxTranslate("<name>Semitones</name> shifts the detected pitch by specified number of semitones."),
          pitch.ShiftSemitones},
         {"Cents", "Cents",
          OxTranslate(
              "<name>Cents</name> shifts the detected pitch by specified number of cents of a semitone."),
          pitch.ShiftCents}});

    OxControl* tune = AddPanel(page, "Auto-tune", "Auto-tune",
                               "<name>Auto-tune panel</name> pulls the detected pitch to notes, as an "
                               "automatic tuner does. The input itself isn't changed.");
    // The button edits the state directly and is refreshed with the other enable buttons of the
    // window, for example after a preset has been loaded.
    AddEnableButton(*tune, pitch.AutoTuneEnable,
                    "<name><img icon=enable> button</name> enables or disables the auto-tuner.");
    AddGrid(*tune, 2);
    // The speed here belongs to the tuning. The one in the detector panel has the same id and
    // label but limits how quickly the detected pitch itself may change, so the two parameters
    // must not be mixed up.
    AddSettings(*tune, {{"Speed", "Speed",
                         OxTranslate("<name>Speed</name> defines how quickly the tuning follows a change of "
                                     "the note. A quick one is in tune at once, but sounds less natural."),
                         pitch.AutoTuneSpeed},
                        {"Depth", "Depth",
                         OxTranslate("<name>Depth</name> defines how exactly the result is in tune; 100% is "
                                     "exact, and less allows more deviation."),
                         pitch.AutoTuneDepth}});
}
