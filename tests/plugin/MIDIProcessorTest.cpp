/*
 * Feeds raw MIDI messages to a processor and checks the notes, controllers and counts that result.
 * The recorder passes each note to the base class, then keeps it, and also keeps the last message
 * sent. Held notes and the pedal carry over from one message to the next, so the order within a
 * test matters and each test starts with a new recorder. The last tests attach a reset processor
 * as a child and count how often notes trigger it.
 */
#include "plugin/midi/MIDIResetProcessor.h"

#include <gtest/gtest.h>

namespace {
struct Recorder : OxMIDIProcessor {
    void ProcessNote(const OxMIDINote& note) override
    {
        OxMIDIProcessor::ProcessNote(note);
        notes.Add(note);
    }
    // Copies four bytes, one more than a plain note message has, so the sender must provide them.
    void SendMIDIEvent(int, const uint8_t* message) override { memcpy(sent, message, 4); }
    bool Send(int status, int data1, int data2 = 0, int offset = 0)
    {
        uint8_t message[3] = {(uint8_t)status, (uint8_t)data1, (uint8_t)data2};
        return ProcessMIDIEvent(offset, message);
    }

    OxList<OxMIDINote> notes;
    uint8_t sent[4] = {};
};

TEST(MIDIProcessor, DecodesNotes)
{
    Recorder midi;
    midi.Position = 8;
    midi.SampleRate = 48000;
    EXPECT_TRUE(midi.Send(0x92, 60, 127, 24001));
    ASSERT_EQ(midi.notes.GetCount(), 1);
    const OxMIDINote& note = midi.notes[0];
    // The odd offset 24001 comes back as 24000, and velocity 127 as 126. The half second moves the
    // position from 8 to 9, which is two beats per second.
    EXPECT_EQ(note.Offset, 24000);
    EXPECT_DOUBLE_EQ(note.Position, 9);
    EXPECT_EQ(note.Channel, 2);
    EXPECT_EQ(note.Note, 60);
    EXPECT_DOUBLE_EQ(note.Velocity, 126 / 127.0);
    EXPECT_TRUE(note.NoteOn);

    // By the MIDI standard, a note-on with velocity 0 is a note-off.
    midi.Send(0x92, 60, 0);
    EXPECT_FALSE(midi.notes.GetLast().NoteOn);
    EXPECT_FALSE(midi.Send(0xF0, 1, 2));
    EXPECT_FALSE(midi.Send(0x40, 1, 2));
    EXPECT_EQ(midi.notes.GetCount(), 2);
}

TEST(MIDIProcessor, CountsHolds)
{
    Recorder midi;
    for (int status : {0x80, 0x90, 0x90, 0x80, 0x80, 0x80}) // the first and the last find nothing held
        midi.Send(status, 60, 64);
    ASSERT_EQ(midi.notes.GetCount(), 4);
    for (int i = 0; i < 4; i++) {
        // The string holds the expected counts as bytes: on 1, on 2, off 1, off 0.
        EXPECT_EQ(midi.notes[i].NoteCount, "\1\2\1\0"[i]);
        EXPECT_EQ(midi.notes[i].ChannelNoteCount, midi.notes[i].NoteCount);
    }
}

TEST(MIDIProcessor, SustainDefersNoteOffs)
{
    Recorder midi;
    midi.Send(0x90, 60, 64);
    // Controller 64 is the sustain pedal, which is down from 64 upwards and up at 63.
    EXPECT_TRUE(midi.Send(0xB0, 64, 64));
    midi.Send(0x80, 60, 64);
    midi.Send(0x80, 60, 64); // one too many
    ASSERT_EQ(midi.notes.GetCount(), 2);
    // The release is reported at once with a mark, but the note still counts as held. The actual
    // note-off follows when the pedal goes up.
    EXPECT_TRUE(midi.notes[1].Sustain);
    EXPECT_EQ(midi.notes[1].NoteCount, 1);

    midi.Send(0xB1, 64, 63); // some hosts leave out the channel
    ASSERT_EQ(midi.notes.GetCount(), 3);
    EXPECT_FALSE(midi.notes[2].NoteOn);
    EXPECT_EQ(midi.notes[2].NoteCount, 0);
    EXPECT_EQ(midi.ChannelNoteCounts[0], 0);
}

TEST(MIDIProcessor, AllNotesOffReachesEveryChannel)
{
    Recorder midi;
    midi.Send(0xB0, 64, 127);
    for (int channel : {0, 15})
        midi.Send(0x90 | channel, 127, 64);
    // Under the pedal this release is deferred, so channel 0 still holds its note when all notes
    // are switched off.
    midi.Send(0x80, 127);
    midi.notes.Clear();
    midi.Send(0xB5, 123, 0);
    EXPECT_EQ(midi.notes.GetCount(), 2);
    EXPECT_EQ(midi.ChannelNoteCounts[0] + midi.ChannelNoteCounts[15], 0);
    EXPECT_TRUE(midi.Sustain);
    midi.Send(0xB0, 64, 0);
    // No further note comes, because the deferred release was settled by the message before.
    EXPECT_EQ(midi.notes.GetCount(), 2);
}

TEST(MIDIProcessor, DropsNotesOutsideTheTables)
{
    Recorder midi;
    // Channels 17 and -1 and note -56, which is 200 in a signed byte, would index outside the
    // count tables.
    for (auto [channel, number] : {std::pair(17, 60), {-1, 60}, {0, -56}}) {
        OxMIDINote note;
        note.Channel = (int8_t)channel;
        note.Note = (int8_t)number;
        note.NoteOn = true;
        midi.ProcessNotePerform(note);
    }
    EXPECT_TRUE(midi.notes.IsEmpty());
}

TEST(MIDIProcessor, ForwardsToListeningChildren)
{
    Recorder parent, all, second, disabled;
    bool enabled = false;
    // The mask has one bit per channel, so 2 selects channel 1, the one of status 0xB1.
    second.ChannelMask = 2;
    disabled.EnabledFlag = &enabled;
    for (Recorder* child : {&all, &second, &disabled})
        parent.Children.Add(child);

    parent.Send(0xE0, 0x7F, 0x7F);
    parent.Send(0xB1, 10, 0);
    EXPECT_DOUBLE_EQ(all.PitchBend, 1);
    EXPECT_DOUBLE_EQ(second.PitchBend, 0);
    EXPECT_DOUBLE_EQ(second.Pan, -1);
    EXPECT_DOUBLE_EQ(disabled.Pan, 0);
    EXPECT_DOUBLE_EQ(parent.Pan, -1);
}

TEST(MIDIProcessor, SendsNotes)
{
    Recorder midi;
    midi.SendNote(0, 2, 60, 1, true);
    EXPECT_EQ(memcmp(midi.sent, "\x92\x3C\x7F\x01", 4), 0);
}

struct ResetCounter : OxMIDIResetProcessor {
    void Reset() override { count++; }
    int count = 0;
};

TEST(MIDIResetProcessor, ResetsOnChosenNotes)
{
    Recorder midi;
    ResetCounter reset;
    midi.Children.Add(&reset);
    midi.Send(0x90, 60, 64);
    EXPECT_EQ(reset.count, 0);

    // The reset channel counts from 1: 2 matches status 0x91. MaxNote itself is still included.
    reset.ResetEnabled = reset.NoteOnOnlyFirst = reset.NoteOff = reset.NoteOffOnlyLast = true;
    reset.Channel = 2;
    reset.MaxNote = 62;
    midi.Send(0x91, 60, 64);
    EXPECT_EQ(reset.count, 1);
    // Neither resets: 62 isn't the first note held, and releasing 60 leaves 62 held. Releasing 62
    // then is the last.
    midi.Send(0x91, 62, 64);
    midi.Send(0x81, 60, 64);
    EXPECT_EQ(reset.count, 1);
    midi.Send(0x81, 62, 64);
    EXPECT_EQ(reset.count, 2);
    midi.Send(0x91, 63, 64);
    midi.Send(0x92, 60, 64);
    EXPECT_EQ(reset.count, 2);
}

TEST(MIDIResetProcessor, StoresWhatDiffersFromTheDefaults)
{
    ResetCounter reset;
    OxXMLItem item("MIDIReset");
    // Saving a default must also remove an attribute that is already there.
    item.SetAttribute("MaxNote", 5);
    reset.Store(OxStoreContext(true, item));
    EXPECT_TRUE(item.GetAttributes().IsEmpty());

    reset.NoteOn = false;
    reset.Store(OxStoreContext(true, item));
    EXPECT_EQ(item.GetAttribute("NoteOn"), "0");
    reset.NoteOn = true;
    reset.Store(OxStoreContext(false, item));
    EXPECT_FALSE(reset.NoteOn);
}
} // namespace
