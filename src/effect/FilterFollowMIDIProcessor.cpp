#include "effect/FilterFollowMIDIProcessor.h"

#include "plugin/inner/Plugin.h"

#include <cmath>

void OxFilterFollowMIDIProcessor::Attach(OxPlugin& plugin, int frequencyIndex, int offsetIndex)
{
    Owner = &plugin;
    FrequencyIndex = frequencyIndex;
    OffsetIndex = offsetIndex;
}

void OxFilterFollowMIDIProcessor::ProcessNote(const OxMIDINote& note)
{
    if (!Accepts(note))
        return;
    OxParameterInfo* infos = Owner->parameters.Descriptors;
    double semitones = note.Note - 69 + infos[OffsetIndex].Float.Value;
    infos[FrequencyIndex].Float.Value = std::log10(440 * std::exp2(semitones / 12));
    infos[FrequencyIndex].Clamp();
    Owner->NotifyParameterChanged(FrequencyIndex);
}

bool OxFilterFollowMIDIProcessor::Accepts(const OxMIDINote& note) const
{
    constexpr double tolerance = 1e-20;
    return Enabled && note.NoteOn && !(NoteOnOnlyFirst && note.ChannelNoteCount > 1) &&
           note.Note >= MinNote && note.Note <= MaxNote && (Channel == 0 || note.Channel + 1 == Channel) &&
           note.Velocity >= MinVelocity - tolerance && note.Velocity <= MaxVelocity + tolerance;
}

void OxFilterFollowMIDIProcessor::StoreSettings(const OxStoreContext& context)
{
    context.Store("Enabled", Enabled, false);
    context.Store("NoteOnOnlyFirst", NoteOnOnlyFirst, false);
    context.Store("MinVelocity", MinVelocity, 0.0);
    context.Store("MaxVelocity", MaxVelocity, 1.0);
    context.Store("Channel", Channel, 0);
    context.Store("MinNote", MinNote, 0);
    context.Store("MaxNote", MaxNote, 127);
}
