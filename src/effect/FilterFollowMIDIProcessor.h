#pragma once

#include "plugin/midi/NoteRange.h"

class OxPlugin;
struct OxParameterInfo;

// Sets the frequency of a filter to that of the notes played.
class OxFilterFollowMIDIProcessor : public OxMIDIProcessorBase, public OxNoteRange {
public:
    void Attach(OxPlugin& plugin, int newFrequencyIndex, int newOffsetIndex);
    void ProcessNote(const OxMIDINote& note) override;
    void StoreSettings(const OxStoreContext& context);

    OxParameterInfo& GetOffset(); // semitones above the notes

    OxRelaxed<bool> Enabled = false;
    bool NoteOnOnlyFirst = false; // only while it is the one note held on its channel

private:
    bool Accepts(const OxMIDINote& note) const;

    OxPlugin* owner = nullptr;
    int frequencyIndex = 0, offsetIndex = 0; // numbers of the owner's parameters
};
