/*
 * Turns an accepted note into a value of the filter's frequency parameter, written into the
 * owner's descriptor and then announced. Attach has to come first, since notes and GetOffset go
 * through the owner.
 */
#include "effect/FilterFollowMIDIProcessor.h"

#include "plugin/inner/Plugin.h"

#include <cmath>

void OxFilterFollowMIDIProcessor::Attach(OxPlugin& plugin, int newFrequencyIndex, int newOffsetIndex)
{
    owner = &plugin;
    frequencyIndex = newFrequencyIndex;
    offsetIndex = newOffsetIndex;
}

void OxFilterFollowMIDIProcessor::ProcessNote(const OxMIDINote& note)
{
    if (!Accepts(note))
        return;
    OxParameterInfo* infos = owner->parameters.Descriptors;
    double semitones = note.Note - 69 + infos[offsetIndex].Float.Value;
    // The parameter is the base-10 logarithm of the frequency: without an offset, note 69 gives
    // log10(440) = 2.643 and note 81 gives log10(880) = 2.944.
    infos[frequencyIndex].Float.Value = std::log10(440 * std::exp2(semitones / 12));
    infos[frequencyIndex].Clamp();
    infos[frequencyIndex].IsPlayed = true;
    owner->NotifyParameterChanged(frequencyIndex);
}

bool OxFilterFollowMIDIProcessor::Accepts(const OxMIDINote& note) const
{
    return Enabled && note.NoteOn && !(NoteOnOnlyFirst && note.ChannelNoteCount > 1) && Contains(note);
}

OxParameterInfo& OxFilterFollowMIDIProcessor::GetOffset()
{
    return owner->parameters.Descriptors[offsetIndex];
}

void OxFilterFollowMIDIProcessor::StoreSettings(const OxStoreContext& context)
{
    context.Store("Enabled", Enabled, false);
    context.Store("NoteOnOnlyFirst", NoteOnOnlyFirst, false);
    Store(context);
}
