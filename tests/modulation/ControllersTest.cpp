/*
 * Sends raw MIDI messages into a plugin and checks where its knobs end up. The fixture switches on
 * one controller, record, for the first knob and one note controller, note, for the second; Send
 * and Play return the knob that belongs to each. Later tests store both kinds as XML and assign
 * controllers by parameter name until all are taken.
 */
#include "modulation/Rack.h"

namespace {
class MIDIControllers : public testing::Test {
protected:
    MIDIControllers()
    {
        controllers.ControllersEnabled = controllers.NoteControllersEnabled = true;
        record.Enabled.Switch.Value = note.Enabled.Switch.Value = true;
        note.ParameterIndex = 1;
    }
    double Send(int status, int data1, int data2)
    {
        const uint8_t message[] = {(uint8_t)status, (uint8_t)data1, (uint8_t)data2, 0};
        rack.plugin.ProcessMIDIEvent(0, message);
        return rack.knobs->values[0];
    }
    // Releases with velocity 0, which MIDI treats as a note-off.
    double Play(int number, bool on)
    {
        Send(0x90, number, on ? 100 : 0);
        return rack.knobs->values[1];
    }

    // Must stay ahead of the references below, which are bound to its parts in the order of
    // declaration.
    Rack rack;
    OxControllers& controllers = rack.plugin.Controllers;
    OxController& record = controllers.Controllers[7];
    OxNoteController& note = controllers.NoteControllers[2];
};
} // namespace

TEST_F(MIDIControllers, MoveParameters)
{
    record.Value.Float.Value = 0.2;
    record.MaxValue.Float.Value = 0.8;
    // Counted from 1, so channel 5 is the low digit 4 of a status byte: 0xB4 is heard and 0xB3
    // isn't.
    record.Channel = 5;
    // Data of 127 gives the upper end 0.8 and 0 the lower end 0.2. Source 128 hears channel and
    // key pressure, 129 the pitch bend, 130 note-on and note-off, and 131 just the note-on.
    struct {
        int source, status, data1, data2;
        double position; // -1: it doesn't listen
    } cases[] = {
        {1, 0xB4, 1, 127, 0.8},   {1, 0xB4, 1, 0, 0.2},    {1, 0xB3, 1, 127, -1},      {1, 0xB4, 2, 127, -1},
        {128, 0xD4, 127, 0, 0.8}, {128, 0xA4, 60, 0, 0.2}, {129, 0xE4, 127, 127, 0.8}, {129, 0xE4, 0, 0, 0.2},
        {130, 0x94, 60, 1, 0.2},  {130, 0x84, 60, 1, 0.2}, {131, 0x94, 61, 1, 0.2},    {131, 0x84, 61, 1, -1},
    };
    for (const auto& c : cases) {
        record.Controller = c.source;
        rack.knobs->values[0] = 0.5;
        EXPECT_NEAR(Send(c.status, c.data1, c.data2), c.position < 0 ? 0.5 : c.position, 1e-9) << &c - cases;
    }
    // The last case has left the knob at 0.5, where it must stay, though the first case took this
    // very message.
    controllers.ControllersEnabled = false;
    record.Controller = 1;
    EXPECT_EQ(Send(0xB4, 1, 127), 0.5);
}

TEST_F(MIDIControllers, FollowNotes)
{
    rack.knobs->values[1] = 0.5;
    Send(0xE0, 127, 127);
    EXPECT_EQ(rack.knobs->values[1], 0.5); // no note is held
    Send(0xE0, 0, 64);
    // The knob spans 20 Hz to 20 kHz, three decades. Note 60 gives 523.25 Hz here, and
    // log10(523.25 / 20) / 3 is 0.47256. A full bend adds a semitone.
    EXPECT_NEAR(Play(60, true), 0.47256, 1e-4);
    Send(0xE0, 127, 127);
    EXPECT_NEAR(rack.knobs->values[1], 0.47256 + std::log10(std::exp2(1 / 12.0)) / 3, 1e-4);
    // The new mode shows with the next message, as the note is still held: (523.25 - 20) / (20000
    // - 20).
    note.Mode = OxNoteControllerMode::Linear;
    Send(0xE0, 0, 64);
    EXPECT_NEAR(rack.knobs->values[1], 503.25 / 19980, 1e-4);
}

TEST_F(MIDIControllers, SwitchByNotes)
{
    using Mode = OxNoteControllerMode;
    // This controller belongs to note 48, so 60, an octave above, counts only in the modes for all
    // octaves. OnOff follows the key, while Switch changes at each press and ignores the release.
    struct {
        int mode, note;
        double values[4]; // on, off, on, off
    } cases[] = {
        {Mode::OnOff, 48, {1, 0, 1, 0}},           {Mode::OnOff, 60, {0, 0, 0, 0}},
        {Mode::OnOffAllOctaves, 60, {1, 0, 1, 0}}, {Mode::Switch, 48, {1, 1, 0, 0}},
        {Mode::Switch, 60, {0, 0, 0, 0}},          {Mode::SwitchAllOctaves, 60, {1, 1, 0, 0}},
    };
    for (const auto& c : cases) {
        note.Mode = c.mode;
        rack.knobs->values[1] = 0;
        for (int i = 0; i < 4; i++)
            EXPECT_EQ(Play(c.note, i % 2 == 0), c.values[i]) << &c - cases << " " << i;
    }
}

TEST_F(MIDIControllers, AreStoredWhenEnabled)
{
    record.AssignParameter("C", rack.plugin);
    record.Invert.Switch.Value = true;
    note.Mode = OxNoteControllerMode::SwitchAllOctaves;
    OxXMLItem item;
    controllers.StoreControllers({true, item});
    EXPECT_EQ(item.FindSubItem("Controllers")->GetChildren().GetCount(), 1);

    Rack other;
    OxControllers& copy = other.plugin.Controllers;
    // Enabled here but not in the document, so loading has to switch it off.
    copy.Controllers[0].Enabled.Switch.Value = true;
    copy.StoreControllers({false, item});
    EXPECT_FALSE(copy.Controllers[0].Enabled.Switch.Value);
    EXPECT_TRUE(copy.Controllers[7].Enabled.Switch.Value);
    EXPECT_EQ(copy.Controllers[7].ParameterIndex, 2);
    EXPECT_TRUE(copy.Controllers[7].Invert.Switch.Value);
    EXPECT_EQ(copy.Controllers[7].MaxValue.Float.Value, 1);
    EXPECT_EQ(copy.NoteControllers[2].Mode, OxNoteControllerMode::SwitchAllOctaves);

    // What missing keys mean, and the mode as older versions stored it
    for (OxAttribute* attribute :
         item.FindSubItem("Controllers")->FindSubItem("Controller7")->GetAttributes())
        attribute->name = "-";
    item.FindSubItem("NoteControllers")->FindSubItem("NoteController2")->SetAttribute("Logarithmic", 0);
    copy.StoreControllers({false, item});
    EXPECT_EQ(copy.Controllers[7].RangeMode, OxRangeMode::UpOnly);
    EXPECT_EQ(copy.Controllers[7].MaxValue.Float.Value, 0);
    EXPECT_EQ(copy.NoteControllers[2].Mode, OxNoteControllerMode::Linear);
}

TEST_F(MIDIControllers, AreAssignedUntilNoneIsFree)
{
    controllers.ControllersEnabled = false;
    for (int i = 0; i < OxControllers::Count; i++) {
        OxString name = OxString("Parameter ") + OxString::FromInt64(i);
        EXPECT_EQ(controllers.AssignFreeController(name), i);
    }
    // All are taken by now, but a known name gets its own controller back, whatever its case.
    EXPECT_EQ(controllers.AssignFreeController("PARAMETER 9"), 9);
    EXPECT_THROW(controllers.AssignFreeController("another"), OxException);
}
