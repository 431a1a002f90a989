#pragma once

#include "plugin/midi/NoteRange.h"

// Lets chosen notes reset its owner.
class OxMIDIResetProcessor : public OxMIDIProcessorBase, public OxNoteRange {
public:
    void ProcessNote(const OxMIDINote& note) override;
    virtual void Reset() = 0;

    void Store(const OxStoreContext& context);

    bool ResetEnabled = false;
    bool NoteOn = true;
    bool NoteOnOnlyFirst = false; // only while it is the one note held on its channel
    bool NoteOff = false;
    bool NoteOffOnlyLast = false;
    double Phase = 0;

private:
    bool Accepts(const OxMIDINote& note) const;
};
