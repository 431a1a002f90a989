#pragma once

#include "core/StoreContext.h"
#include "plugin/midi/MIDIProcessor.h"

// Lets chosen notes reset its owner.
class OxMIDIResetProcessor : public OxMIDIProcessorBase
{
public:
    void ProcessNote(const OxMIDINote& note) override;
    virtual void Reset() = 0;

    void Store(const OxStoreContext& context);

    bool Enabled = false;
    bool NoteOn = true;
    bool NoteOnOnlyFirst = false; // only while it is the one note held on its channel
    bool NoteOff = false;
    bool NoteOffOnlyLast = false;
    double MinVelocity = 0, MaxVelocity = 1;
    int MinNote = 0, MaxNote = 127;
    int Channel = 0; // 0 any, else 1..16
    double Phase = 0;

private:
    bool Accepts(const OxMIDINote& note) const;
};
