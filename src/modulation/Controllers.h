#pragma once

#include "modulation/Controller.h"
#include "modulation/NoteController.h"

class OxMultiParameter;

// Everything that MIDI moves directly. Channels are 1..16, values 0..1.
class OxControllers {
public:
    static constexpr int Count = 32; // number of controllers of each kind

    explicit OxControllers(OxAudioPlugin& plugin) : plugin(plugin) {}

    // Audio thread
    void ApplyMIDIControllers(int channel, int controller, double value);
    void ApplyVelocity(int channel, double velocity, bool noteOn);
    void ApplyNote(int channel, int note, bool noteOn, double bend);
    void ApplyPitchBend(int channel, double bend); // bends the notes that are held
    void InitProcessing() { heldNotes = 0; }

    void StoreControllers(const OxStoreContext& context);
    void ResolveParameters(); // call it after the plug-in's parameters have changed
    // The controller that moves a parameter from now on; throws when all are in use.
    int AssignFreeController(const OxString& parameter);
    void AssignMultiParameterControllers(const OxMultiParameter* multiParameters); // prepares disabled ones

    bool ControllersEnabled = false, NoteControllersEnabled = false;
    OxController Controllers[Count];
    OxNoteController NoteControllers[Count];

private:
    OxAudioPlugin& plugin;
    int heldNotes = 0;
    int lastNote = 0; // the note that a pitch mode followed last
};
