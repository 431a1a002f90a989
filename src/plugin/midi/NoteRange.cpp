/*
 * Tests a note against inclusive limits of pitch and velocity and a channel, and stores these
 * limits.
 */
#include "plugin/midi/NoteRange.h"

bool OxNoteRange::Contains(const OxMIDINote& note) const
{
    constexpr double Tolerance = 1e-20;
    // note.Channel counts from 0, so a Channel of 10 accepts index 9. The extra channel 16 never
    // passes while Channel is 1 to 16.
    return note.Note >= MinNote && note.Note <= MaxNote && (Channel <= 0 || note.Channel + 1 == Channel) &&
           note.Velocity >= MinVelocity - Tolerance && note.Velocity <= MaxVelocity + Tolerance;
}

void OxNoteRange::Store(const OxStoreContext& context)
{
    context.Store("MinVelocity", MinVelocity, 0.0);
    context.Store("MaxVelocity", MaxVelocity, 1.0);
    context.Store("Channel", Channel, 0);
    context.Store("MinNote", MinNote, 0);
    context.Store("MaxNote", MaxNote, 127);
}
