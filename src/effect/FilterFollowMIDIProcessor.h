#pragma once

#include "plugin/midi/NoteRange.h"

class OxPlugin;

// Sets the frequency of a filter to that of the notes played.
class OxFilterFollowMIDIProcessor : public OxMIDIProcessorBase, public OxNoteRange {
public:
    void Attach(OxPlugin& plugin, int frequencyIndex, int offsetIndex);
    void ProcessNote(const OxMIDINote& note) override;
    void StoreSettings(const OxStoreContext& context);

    OxRelaxed<bool> Enabled = false;
    bool NoteOnOnlyFirst = false; // only while it is the one note held on its channel

private:
    bool Accepts(const OxMIDINote& note) const;

    OxPlugin* Owner = nullptr;
    int FrequencyIndex = 0, OffsetIndex = 0; // of its parameters
};
