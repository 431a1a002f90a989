/*
 * Builds the window with the MIDI settings: a panel for controllers, one for notes and one for the
 * controller that switches presets, all working on the records of the adapter. Learned events come
 * in through LearnController() and LearnNote(), which pass them on to the panels. The window also
 * serves its own preset bar: StorePresetElement() and LoadPresetElement() move the controller
 * records to and from a preset under the state lock. Whatever changes settings behind the controls
 * has to be followed by an update of those controls, for which Actualise() covers them all.
 */
#include "modulation/editors/ControllerEditor.h"

#include "core/Format.h"
#include "gui/CaptionButton.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/EnableButton.h"
#include "gui/controls/Switcher.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/presets/PresetBar.h"
#include "modulation/editors/ControllerPanel.h"
#include "plugin/editors/NoteRangeEditor.h"
#include "values/ValueList.h"

namespace {
// Controllers that aren't listed appear by their number alone. A number here is used as an index
// into the list of names, so it has to be below OxController::Aftertouch.
constexpr struct {
    int controller;
    const char* name;
} ControllerNames[] = {
    {0, "Bank select"},
    {1, "Modulation wheel"},
    {2, "Breath controller"},
    {4, "Foot controller"},
    {5, "Portamento time"},
    {6, "Data entry MSB"},
    {7, "Main volume"},
    {8, "Balance"},
    {10, "Pan"},
    {12, "Effect control 1"},
    {13, "Effect control 2"},
    {16, "General purpose 1"},
    {17, "General purpose 2"},
    {18, "General purpose 3"},
    {19, "General purpose 4"},
    {64, "Damper pedal"},
    {65, "Portamento"},
    {66, "Sostenuto"},
    {67, "Soft pedal"},
    {68, "Legato footswitch"},
    {69, "Hold 2"},
    {70, "Sound variation"},
    {71, "Timbre/harmonic content"},
    {72, "Release time"},
    {73, "Attack time"},
    {74, "Brightness"},
    {80, "General purpose 5"},
    {81, "General purpose 6"},
    {82, "General purpose 7"},
    {83, "General purpose 8"},
    {84, "Portamento control"},
    {91, "Effects 1 depth"},
    {92, "Effects 2 depth"},
    {93, "Effects 3 depth"},
    {94, "Effects 4 depth"},
    {95, "Effects 5 depth"},
    {96, "Data increment"},
    {97, "Data decrement"},
    {121, "Reset controllers"},
    {122, "Local control"},
    {123, "All notes off"},
    {124, "Omni off"},
    {125, "Omni on"},
    {126, "Mono on"},
    {127, "Poly on"},
};

// The index in the list is the number that the settings store, so nothing may be left out or
// moved. Entry 7 becomes "7 - Main volume", while 3, which has no name in the table, remains "3".
OxStringList MakeControllerNames()
{
    OxStringList names;
    for (int i = 0; i < OxController::Aftertouch; i++)
        names.Add(OxString::FromInt64(i));
    for (const auto& entry : ControllerNames)
        names[entry.controller] += OxString(" - ") + entry.name;
    // These continue the numbering after the real controllers: "Aftertouch" lands at the index
    // OxController::Aftertouch and the others follow it, so their order is fixed.
    for (const char* name : {"Aftertouch", "Pitch-bend", "Velocity (on & off)", "Velocity (on)"})
        names.Add(name);
    return names;
}

} // namespace

OxControllerEditor::OxControllerEditor(OxControl* owner, Adapter& adapter)
    : OxWindow(owner, "MIDISettings", OxTranslate("MIDI settings")),
      presets(this, adapter.Presets.identifier + "Controllers", this), adapter(adapter),
      controllerNames(MakeControllerNames())
{
    minimalClientSize.x = 600;
    SetHelp(
        OxTranslate("<name>MIDI settings</name> controls how the plug-in reacts to MIDI: to controllers, to "
                    "notes, and to a controller that switches presets, which is useful when you play live."));
    OxCreatePresetBar(*this, presets);

    OxControllers& records = adapter.Controllers;
    // Both panels and the preset switch use the same list of names, and so the same numbering of
    // controllers.
    controllers =
        new OxControllerPanel<OxController>(this, "Controllers", "Controllers", adapter, records.Controllers,
                                            records.ControllersEnabled, controllerNames);
    controllers->SetHelp(
        OxTranslate("<name>Controllers panel</name> contains settings of MIDI controllers."));
    (new OxLayoutTop(this))->Add(controllers);
    notes = new OxControllerPanel<OxNoteController>(this, "NoteControllers", "Notes", adapter,
                                                    records.NoteControllers, records.NoteControllersEnabled,
                                                    controllerNames);
    notes->SetHelp(OxTranslate("<name>Notes panel</name> contains settings of MIDI note controllers, thus if "
                               "you want to control parameters using MIDI keys."));
    (new OxLayoutTop(this))->Add(notes);
    AddPresetSwitch();
    OxDialogButtons::CreateOkCancel(*this, false);
}

void OxControllerEditor::AddPresetSwitch()
{
    presetSwitch = new OxPanel(
        this, "PresetSwitchTrigger", "Preset switch trigger", OxCaptionType::Normal,
        "<name>Preset switch trigger panel</name> lets a MIDI controller switch presets, like the arrows "
        "beside the main preset button. Below 33% it loads the previous preset, above 66% the next one.");
    (new OxLayoutTop(this))->Add(presetSwitch);
    auto& settings = adapter.PresetController;
    presetSwitchEnable = new OxEnableButton(*presetSwitch, &settings.Enabled);
    // Learning is a state of this window, not of the settings: the button is tied to a member that
    // LearnController() looks at.
    new OxCaptionButton(*presetSwitch, "Learn", OxLabel("Learn"),
                        OxTranslate("<name>Learn</name> enables or disables MIDI learn."),
                        &learnsPresetSwitch);
    // The id is also the text of the label. The controls are collected so that they can be updated
    // together when learning or a preset changes their values.
    auto add = [this](const char* controlId, const char* controlHelp, OxValue* value) {
        auto* control = new OxSwitcher(presetSwitch, controlId, value, true);
        control->SetHelp(OxTranslate(controlHelp));
        presetSwitch->AddLabeledControl(OxLabel(controlId), control);
        presetSwitchValues.Add(control);
    };
    add("Channel", "<name>Channel</name> defines the MIDI channel of the controller.",
        new OxValueList(&settings.Channel, OxMIDIChannelNames, (int)std::size(OxMIDIChannelNames)));
    add("Controller", "<name>Controller</name> defines the MIDI controller that switches presets.",
        new OxValueList(&settings.Controller, controllerNames));
}

void OxControllerEditor::SelectController(int row, bool learn)
{
    controllers->Select(row, learn);
}

// One event can serve both: the panel gets it in any case, the preset switch only while its Learn
// button is on. The flag isn't cleared here, so the switch goes on following the controller that
// moved last.
void OxControllerEditor::LearnController(int channel, int controller)
{
    controllers->Learn(channel, controller);
    if (!learnsPresetSwitch)
        return;
    adapter.PresetController.Channel = channel;
    adapter.PresetController.Controller = controller;
    // The settings were written directly, so the two controls don't know about it yet.
    ActualiseControls(presetSwitchValues);
}

// Notes go to their panel only, so the preset switch can't learn a key.
void OxControllerEditor::LearnNote(int channel, int note)
{
    notes->Learn(channel, note);
}

void OxControllerEditor::Actualise()
{
    controllers->Actualise();
    notes->Actualise();
    presetSwitchEnable->Actualise();
    ActualiseControls(presetSwitchValues);
}

bool OxControllerEditor::StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent,
                                            bool keepName)
{
    // The name is asked for before the lock is taken, because the dialog may stay open for long
    // and would hold up others that need the state. When the user cancels, nothing is written to
    // the preset.
    if (!OxAskNewPresetName(preset, presetCount, parent, keepName))
        return false;
    OxLocker locker(adapter.GetStateLock());
    adapter.Controllers.StoreControllers({true, preset});
    return true;
}

bool OxControllerEditor::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    {
        // The lock covers only the change of the records. It is released before the controls are
        // updated, which needn't hold it.
        OxLocker locker(adapter.GetStateLock());
        adapter.Controllers.StoreControllers({false, preset});
    }
    Actualise();
    return true;
}
