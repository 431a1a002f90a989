#include "plugin/midi/MIDIResetProcessor.h"

void OxMIDIResetProcessor::ProcessNote(const OxMIDINote& note)
{
    OxMIDIProcessorBase::ProcessNote(note);
    if (Accepts(note))
        Reset();
}

bool OxMIDIResetProcessor::Accepts(const OxMIDINote& note) const
{
    constexpr double tolerance = 1e-20;
    if (!Enabled)
        return false;
    if (note.NoteOn ? !NoteOn || (NoteOnOnlyFirst && note.ChannelNoteCount > 1)
                    : !NoteOff || (NoteOffOnlyLast && note.ChannelNoteCount > 0))
        return false;
    return note.Note >= MinNote && note.Note <= MaxNote && (Channel <= 0 || note.Channel + 1 == Channel) &&
           note.Velocity >= MinVelocity - tolerance && note.Velocity <= MaxVelocity + tolerance;
}

void OxMIDIResetProcessor::Store(const OxStoreContext& context)
{
    context.Store("Enabled", Enabled, false);
    context.Store("NoteOn", NoteOn, true);
    context.Store("NoteOnOnlyFirst", NoteOnOnlyFirst, false);
    context.Store("NoteOff", NoteOff, false);
    context.Store("NoteOffOnlyLast", NoteOffOnlyLast, false);
    context.Store("MinVelocity", MinVelocity, 0.0);
    context.Store("MaxVelocity", MaxVelocity, 1.0);
    context.Store("Channel", Channel, 0);
    context.Store("MinNote", MinNote, 0);
    context.Store("MaxNote", MaxNote, 127);
    context.Store("Phase", Phase, 0.0);
}
