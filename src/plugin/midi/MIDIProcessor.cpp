/*
 * Decodes raw MIDI messages and passes them down a tree of processors. ProcessMIDIEvent splits a
 * message into an event with its time in quarter notes; notes go through ProcessNotePerform, which
 * counts holds before the children hear of them, and the rest go to virtual handlers that forward
 * to the children. The counting methods share three tables: holds per note, holds per channel, and
 * note-offs that wait for the sustain pedal. A waiting note-off is still contained in the hold
 * counts, so for each note the deferred number must not exceed the count.
 */
#include "plugin/midi/MIDIProcessor.h"

#include "core/Object.h"

#include <algorithm>

namespace {
bool Listens(const OxMIDIProcessorBase& child, int channel)
{
    // The channel is cut to five bits because shifting a 32-bit mask by 32 or more is undefined. A
    // mask of 5 lets channels 0 and 2 through.
    return (!child.EnabledFlag || *child.EnabledFlag) && (child.ChannelMask >> (channel & 31) & 1);
}

// Calls the same operation of every child that listens to the channel.
template <class Operation>
void Forward(const OxMIDIProcessorBase& processor, int channel, Operation operation)
{
    for (OxMIDIProcessorBase* child : processor.Children)
        if (Listens(*child, channel))
            operation(*child);
}
} // namespace

void OxMIDIProcessorBase::ProcessNote(const OxMIDINote& note)
{
    Forward(*this, note.Channel, [&](OxMIDIProcessorBase& child) { child.ProcessNote(note); });
}

void OxMIDIProcessorBase::ProcessAllNotesOff(int offset, double position)
{
    // Leaves out the test of Listens, so a child that was switched off or given another mask while
    // a note sounded is told too.
    for (OxMIDIProcessorBase* child : Children)
        child->ProcessAllNotesOff(offset, position);
}

void OxMIDIProcessorBase::ProcessMonoMode(int offset, double position, int channel)
{
    Forward(*this, channel,
            [&](OxMIDIProcessorBase& child) { child.ProcessMonoMode(offset, position, channel); });
    // Virtual, so in OxMIDIProcessor this also ends the counted notes of all channels. A child
    // that has just run this method did the same for itself, so its handler must bear being called
    // twice.
    ProcessAllNotesOff(offset, position);
}

void OxMIDIProcessorBase::ProcessAftertouch(int offset, double position, int channel, int note, double value)
{
    Forward(*this, channel, [&](OxMIDIProcessorBase& child) {
        child.ProcessAftertouch(offset, position, channel, note, value);
    });
}

void OxMIDIProcessorBase::ProcessProgramChange(int offset, double position, int channel, int program)
{
    Forward(*this, channel, [&](OxMIDIProcessorBase& child) {
        child.ProcessProgramChange(offset, position, channel, program);
    });
}

void OxMIDIProcessorBase::ProcessVolume(int offset, double position, int channel, double value)
{
    Volume = value;
    Forward(*this, channel,
            [&](OxMIDIProcessorBase& child) { child.ProcessVolume(offset, position, channel, value); });
}

void OxMIDIProcessorBase::ProcessPan(int offset, double position, int channel, double value)
{
    Pan = value;
    Forward(*this, channel,
            [&](OxMIDIProcessorBase& child) { child.ProcessPan(offset, position, channel, value); });
}

void OxMIDIProcessorBase::ProcessPitchBend(int offset, double position, int channel, double value)
{
    PitchBend = value;
    Forward(*this, channel,
            [&](OxMIDIProcessorBase& child) { child.ProcessPitchBend(offset, position, channel, value); });
}

bool OxMIDIProcessorBase::ProcessMIDIController(int offset, double position, int channel, int controller,
                                                double value)
{
    bool used = false;
    Forward(*this, channel, [&](OxMIDIProcessorBase& child) {
        // Does not stop at the first child that uses the controller; those behind it still receive
        // it.
        used |= child.ProcessMIDIController(offset, position, channel, controller, value);
    });
    return used;
}

bool OxMIDIProcessor::ProcessMIDIEvent(int offset, const uint8_t* message)
{
    return OxGuard(false, [&] {
        if (offset > 0)
            offset--;
        // In quarter notes: at tempo 120 and 44100 Hz, an offset of 22050 adds exactly 1.
        double position = Position + offset * Tempo / (SampleRate * 60);
        int kind = message[0] & 0xF0, channel = message[0] & 0x0F;
        // All three bytes are read whatever the kind, so the caller must pad a shorter message.
        int data1 = message[1], data2 = message[2];
        double value = (data2 & 0x7F) / 127.0;
        switch (kind) {
        case 0x80:
        case 0x90: {
            OxMIDINote note;
            note.Offset = offset;
            note.Position = position;
            note.Channel = (int8_t)channel;
            note.Note = data1 & 0x7F;
            note.Velocity = std::max((data2 & 0x7F) - 1, 0) / 127.0;
            // In MIDI, a note-on with velocity 0 means a note-off.
            note.NoteOn = kind == 0x90 && data2 != 0;
            ProcessNotePerform(note);
            return true;
        }
        case 0xA0:
            ProcessAftertouch(offset, position, channel, data1, value);
            return true;
        case 0xB0:
            return ProcessMIDIController(offset, position, channel, data1, value);
        case 0xC0:
            ProcessProgramChange(offset, position, channel, data1);
            return false;
        case 0xD0:
            ProcessAftertouch(offset, position, channel, -1, (data1 & 0x7F) / 127.0);
            return true;
        case 0xE0:
            // Two 7-bit halves, the low one first: 0 becomes -1 and 16383 becomes 1, while the
            // centre 8192 lands slightly above 0.
            ProcessPitchBend(offset, position, channel, (data1 | data2 << 7) / 8191.5 - 1);
            return true;
        }
        return false;
    });
}

void OxMIDIProcessor::ProcessNotePerform(OxMIDINote& note)
{
    // Note needs no upper check, since an int8_t ends at 127, the last index of the tables.
    if (note.Channel < 0 || note.Channel >= Channels || note.Note < 0)
        return;
    int& noteCount = NoteCounts[note.Channel][note.Note];
    int& deferred = DeferredNoteOffs[note.Channel][note.Note];
    int& channelCount = ChannelNoteCounts[note.Channel];
    if (note.NoteOn) {
        noteCount++;
        channelCount++;
    } else if (noteCount - deferred < 1) {
        // No hold is left to end. With the pedal down, on, off, off leaves a count of 1 and 1
        // deferred, so the second off stops here.
        return;
    } else if (Sustain) {
        // The counts stay, so receivers get a note-off whose NoteCount is still above 0. The one
        // that lowers it comes from ReleaseNote when the pedal goes up.
        deferred++;
    } else {
        noteCount--;
        channelCount--;
    }
    note.NoteCount = noteCount;
    note.ChannelNoteCount = channelCount;
    note.Sustain = Sustain;
    OxGuard([&] { ProcessNote(note); });
}

// Ends one hold of a note that is held.
void OxMIDIProcessor::ReleaseNote(int offset, double position, int channel, int number)
{
    OxMIDINote note;
    note.Offset = offset;
    note.Position = position;
    note.Channel = (int8_t)channel;
    note.Note = (int8_t)number;
    note.NoteCount = --NoteCounts[channel][number];
    note.ChannelNoteCount = --ChannelNoteCounts[channel];
    ProcessNote(note);
}

bool OxMIDIProcessor::ProcessMIDIController(int offset, double position, int channel, int controller,
                                            double value)
{
    return OxGuard(false, [&] {
        OxMIDIProcessorBase::ProcessMIDIController(offset, position, channel, controller, value);
        switch (controller) {
        case 7:
            ProcessVolume(offset, position, channel, value);
            return true;
        case 10:
            ProcessPan(offset, position, channel, value * 2 - 1);
            return true;
        case 64:
            // A data byte of 64 gives 0.504 and counts as down, 63 gives 0.496 and counts as up.
            // The pedal is one state for all channels.
            Sustain = value >= 0.5;
            if (!Sustain)
                ReleaseDeferredNotes(offset, position);
            return true;
        case 123:
            ProcessAllNotesOff(offset, position);
            return true;
        case 126:
            ProcessMonoMode(offset, position, channel);
            return true;
        }
        return false;
    });
}

void OxMIDIProcessor::ReleaseDeferredNotes(int offset, double position)
{
    for (int channel = 0; channel < Channels; channel++) {
        for (int note = 0; note < Notes; note++) {
            int& deferred = DeferredNoteOffs[channel][note];
            while (deferred > 0) {
                // Lowered before ReleaseNote calls the receivers, so an exception from one of them
                // cannot leave this note-off to be carried out twice.
                deferred--;
                ReleaseNote(offset, position, channel, note);
            }
        }
    }
}

void OxMIDIProcessor::ProcessAllNotesOff(int offset, double position)
{
    OxGuard([&] {
        OxMIDIProcessorBase::ProcessAllNotesOff(offset, position);
        for (int channel = 0; channel < Channels; channel++) {
            for (int note = 0; note < Notes; note++) {
                // Has to be cleared with the holds; a leftover would make the next release of the
                // pedal push the counts below 0.
                DeferredNoteOffs[channel][note] = 0;
                while (NoteCounts[channel][note] > 0)
                    ReleaseNote(offset, position, channel, note);
            }
        }
    });
}

void OxMIDIProcessor::ForgetNotes()
{
    // Receivers are told nothing. Note-offs that arrive later for these notes find a count of 0
    // and are dropped by ProcessNotePerform.
    Sustain = false;
    for (int channel = 0; channel < Channels; channel++) {
        std::ranges::fill(DeferredNoteOffs[channel], 0);
        std::ranges::fill(NoteCounts[channel], 0);
        ChannelNoteCounts[channel] = 0;
    }
}

void OxMIDIProcessor::SendNote(int offset, int channel, int note, double velocity, bool noteOn)
{
    // The channel must be 0 to 15: 16 would turn the status 0x80 into 0x90, a note-on. Velocity
    // has to lie in 0..1 to fit its byte.
    uint8_t message[4] = {uint8_t((noteOn ? 0x90 : 0x80) | channel), (uint8_t)note, uint8_t(velocity * 127),
                          1};
    SendMIDIEvent(offset, message);
}

void OxMIDIProcessor::SendMIDIEvent(int, const uint8_t*) {}
