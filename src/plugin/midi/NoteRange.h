#pragma once

#include "core/StoreContext.h"
#include "plugin/midi/MIDIProcessor.h"

// The notes to which something listens.
struct OxNoteRange {
    bool Contains(const OxMIDINote& note) const;
    void Store(const OxStoreContext& context);

    double MinVelocity = 0, MaxVelocity = 1;
    int MinNote = 0, MaxNote = 127;
    int Channel = 0; // 0 any, else 1..16
};
