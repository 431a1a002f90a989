#pragma once

#include "core/StoreContext.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/Enums.h"

class OxAudioPlugin;

// Leads a MIDI controller to a parameter.
struct OxController {
    // What isn't one of the numbered controllers comes behind them.
    enum Source { Aftertouch = 128, PitchBend, NoteVelocity, NoteOnVelocity, SourceCount };

    OxController();
    void AssignParameter(const OxString& identifier, OxAudioPlugin& plugin);
    bool Listens(int channel, int source) const
    {
        return Enabled.Switch.Value && (Channel == 0 || Channel == channel) && Controller == source;
    }
    void Apply(double value, OxAudioPlugin& plugin) const; // 0..1
    void Store(const OxStoreContext& context, OxAudioPlugin& plugin);

    OxParameterInfo Enabled;
    OxRelaxed<int> ParameterIndex = 0;
    OxString ParameterName; // its identifier
    OxParameterInfo Value, MaxValue, Range;
    OxRelaxed<int> RangeMode = OxRangeMode::Interval;
    OxParameterInfo Invert;
    OxRelaxed<int> Channel = 0; // 0 any, else 1..16
    OxRelaxed<int> Controller = 1;
};
