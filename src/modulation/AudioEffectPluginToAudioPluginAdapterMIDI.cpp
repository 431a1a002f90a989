/*
 * Takes MIDI events into the plug-in and hands automation to whoever is learning. Each event
 * handler tries for the processing lock and takes the state lock only with it; an event that finds
 * the first one busy is dropped. What gets through goes to the base class first, then to the
 * controllers, the preset control and the editor, mostly by way of ApplyMIDI.
 */
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/editors/ModulationEditor.h"

using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

namespace {
// What arrives while settings are loaded has no effect.
class EventLock {
public:
    // The second initializer needs this-> to ask the member whether it got its lock, since the
    // parameter of the same name hides it.
    EventLock(OxLock& processing, OxLock& state)
        : processing(processing), state(this->processing ? &state : nullptr)
    {
    }
    explicit operator bool() const { return (bool)processing; }

private:
    // Has to stay declared before the state locker, because members are constructed in this order
    // and the second depends on the first.
    OxTryLocker processing;
    OxLocker state;
};
} // namespace

void Adapter::ProcessNote(const OxMIDINote& note)
{
    EventLock lock(processingLock, stateLock);
    if (!lock)
        return;
    PlaysNote = true;
    OxMIDIProcessor::ProcessNote(note);
    // Channels count from 1 here, which leaves 0 in the preset settings free to mean all channels.
    int channel = note.Channel + 1;
    Controllers.ApplyVelocity(channel, note.Velocity, note.NoteOn);
    // NoteVelocity reacts to the release of a note too, NoteOnVelocity only to its start. A note
    // has no thirds to cross, so it can only ask for the next preset.
    bool listens = PresetController.Controller == OxController::NoteVelocity ||
                   (PresetController.Controller == OxController::NoteOnVelocity && note.NoteOn);
    if (PresetController.Enabled && listens &&
        (PresetController.Channel == 0 || PresetController.Channel == channel))
        RequestPresetChange(1);
    Controllers.ApplyNote(channel, note.Note, note.NoteOn, PitchBend);
    PlaysNote = false;
    modulationEditor->OnMIDIController(channel, OxController::NoteOnVelocity);
    modulationEditor->OnMIDINote(channel, note.Note);
}

void Adapter::ProcessAftertouch(int offset, double position, int channel, int note, double value)
{
    EventLock lock(processingLock, stateLock);
    if (!lock)
        return;
    OxMIDIProcessor::ProcessAftertouch(offset, position, channel, note, value);
    ApplyMIDI(channel + 1, OxController::Aftertouch, value);
}

void Adapter::ProcessPitchBend(int offset, double position, int channel, double value)
{
    EventLock lock(processingLock, stateLock);
    if (!lock)
        return;
    OxMIDIProcessor::ProcessPitchBend(offset, position, channel, value);
    // Brought from -1..1 to 0..1 like the other controllers: -1 becomes 0, the centre 0.5, and 1
    // stays 1. ApplyPitchBend gets the value with its sign.
    ApplyMIDI(channel + 1, OxController::PitchBend, (value + 1) / 2);
    Controllers.ApplyPitchBend(channel + 1, value);
}

bool Adapter::ProcessMIDIController(int offset, double position, int channel, int controller, double value)
{
    EventLock lock(processingLock, stateLock);
    if (lock) {
        OxMIDIProcessor::ProcessMIDIController(offset, position, channel, controller, value);
        ApplyMIDI(channel + 1, controller, value);
    }
    // Also when the event was dropped.
    return true;
}

void Adapter::ApplyMIDI(int channel, int controller, double value)
{
    Controllers.ApplyMIDIControllers(channel, controller, value);
    ProcessPresetController(channel, controller, value);
    modulationEditor->OnMIDIController(channel, controller);
}

// The upper third selects the next preset, the lower one the previous.
void Adapter::ProcessPresetController(int channel, int controller, double value)
{
    auto& settings = PresetController;
    if (!settings.Enabled || settings.Controller != controller ||
        (settings.Channel != 0 && settings.Channel != channel))
        return;
    // Only entering a third counts. From 0.5 to 0.2 asks for the previous preset, and on to 0.1
    // for nothing, because Previous is 0.2 by then. The value has to leave the third before it can
    // ask again.
    if (settings.Previous >= 1.0 / 3 && value < 1.0 / 3)
        RequestPresetChange(-1);
    else if (settings.Previous < 2.0 / 3 && value >= 2.0 / 3)
        RequestPresetChange(1);
    settings.Previous = value;
}

// What the user moves is learned by those who are learning.
void Adapter::SendAutomation(int index, double value)
{
    OxAudioPlugin::SendAutomation(index, value);
    for (OxLFO& modulator : Modulators)
        modulator.LearnAutomation(index, value);
    for (OxMultiParameter& multiParameter : MultiParameters)
        multiParameter.LearnAutomation(index, value);
}

void Adapter::AssignFreeController(const OxString& parameter)
{
    int row = Controllers.AssignFreeController(parameter);
    SendAllParameterValues();
    modulationEditor->OpenControllerEditor(row, true);
}

void Adapter::ShowMIDISettings()
{
    modulationEditor->OpenControllerEditor(0, false);
}
