#pragma once

#include "core/StoreContext.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/Enums.h"

class OxAudioPlugin;

// Leads played notes to a parameter: by their pitch, or one note as a switch.
struct OxNoteController {
    OxNoteController();
    bool Listens(int channel) const { return Enabled.Switch.Value && (Channel == 0 || Channel == channel); }
    bool FollowsPitch() const { return Mode <= OxNoteControllerMode::Logarithmic; }
    double NoteToValue(int playedNote, double bend) const; // -1..1 semitone
    void ApplyNote(int playedNote, bool on, double bend, OxAudioPlugin& plugin) const;
    void Store(const OxStoreContext& context, OxAudioPlugin& plugin);

    OxParameterInfo Enabled;
    OxParameterInfo Value, MaxValue; // low or off, high or on
    OxRelaxed<int> ParameterIndex = 0;
    OxString ParameterName; // its identifier
    OxRelaxed<int> Mode = OxNoteControllerMode::Logarithmic;
    OxRelaxed<int> Channel = 0; // 0 any, else 1..16
    OxRelaxed<int> Note = 48;   // the note that the switch modes listen to
};
