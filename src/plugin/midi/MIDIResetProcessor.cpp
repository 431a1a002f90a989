/*
 * Resets its owner when a note passes the switches and the range, after the children have handled
 * that note.
 */
#include "plugin/midi/MIDIResetProcessor.h"

void OxMIDIResetProcessor::ProcessNote(const OxMIDINote& note)
{
    OxMIDIProcessorBase::ProcessNote(note);
    if (Accepts(note))
        Reset();
}

bool OxMIDIResetProcessor::Accepts(const OxMIDINote& note) const
{
    if (!ResetEnabled)
        return false;
    // The count is the one after the event: the first note-on of a channel arrives with 1, the
    // last note-off with 0. A note-off deferred by the pedal leaves the count above 0, so it is
    // not the last.
    if (note.NoteOn ? !NoteOn || (NoteOnOnlyFirst && note.ChannelNoteCount > 1)
                    : !NoteOff || (NoteOffOnlyLast && note.ChannelNoteCount > 0))
        return false;
    return Contains(note);
}

void OxMIDIResetProcessor::Store(const OxStoreContext& context)
{
    context.Store("Enabled", ResetEnabled, false);
    context.Store("NoteOn", NoteOn, true);
    context.Store("NoteOnOnlyFirst", NoteOnOnlyFirst, false);
    context.Store("NoteOff", NoteOff, false);
    context.Store("NoteOffOnlyLast", NoteOffOnlyLast, false);
    OxNoteRange::Store(context);
    context.Store("Phase", Phase, 0.0);
}
