/*
 * Plays the host to the adapter: calls go in through the function pointers and dispatcher of its
 * Effect, and what it reports comes back through Answer. Answer records into the global host,
 * while the plugin given to Create shows what has passed inwards, and the tests compare both.
 * SetUp clears the record, a test then calls Create before it uses effect or plugin, and TearDown
 * closes the last effect. Threads are joined as soon as they start, so the adapter sees calls from
 * another thread but the record needs no lock.
 */
#include "RecordingPlugin.h"
#include "hosts/PluginState.h"
#include "hosts/vst2/AudioPluginVSTAdapter.h"

#include <gtest/gtest.h>
#include <thread>

using namespace Vst2;

namespace {

// Holds both what the host answers, version and time, and what it has been told. SetUp assigns {}
// and so brings back these defaults.
struct TestHost {
    intptr_t version = 2400;
    TimeInfo time = {};
    int latencyReports = 0;
    std::vector<int> automated;
    std::string edits;
    std::vector<MidiEvent> events;
};

TestHost host;

intptr_t Answer(Effect* effect, HostOp op, int32_t index, intptr_t, void* data, float)
{
    switch (op) {
    case HostOp::GetVersion:
        return host.version;
    case HostOp::GetTime:
        // Hands out the live struct, so a test moves the transport by writing to host.time before
        // the next Play.
        return (intptr_t)&host.time;
    case HostOp::IoChanged:
        return ++host.latencyReports;
    case HostOp::BeginEdit:
        host.edits += "begin ";
        return 1;
    case HostOp::EndEdit:
        host.edits += "end ";
        return 1;
    case HostOp::Automate: // hosts send the value back, and others at the same time
        host.automated.push_back(index);
        host.edits += "value ";
        // Runs inside the adapter's own report, before that returns. The first call is the echo
        // that must be dropped, the second a real change that must get through. For index 2 it
        // names a parameter that doesn't exist.
        effect->setParameter(effect, index, 0.9f);
        effect->setParameter(effect, index + 1, 0.9f);
        return 0;
    case HostOp::ProcessEvents:
        // The pointers to the events start 16 bytes into the list. The events themselves are
        // copied, so the record doesn't depend on the sender's memory.
        for (int i = 0; i < ((EventList*)data)->count; i++)
            host.events.push_back(*((MidiEvent**)((char*)data + 16))[i]);
        return 1;
    default:
        return 0;
    }
}

class VSTAdapterTest : public testing::Test {
protected:
    // Nothing here deletes the adapter or the plugin: Close is the last call to an effect, and a
    // test that creates a second one has to close the first before.
    void Create(RecordingPlugin* newPlugin)
    {
        plugin = newPlugin;
        effect = (new OxAudioPluginVSTAdapter(Answer, plugin))->GetEffect();
    }
    void SetUp() override { host = {}; }
    // Goes through effect, so each test must have created one.
    void TearDown() override { Call(EffectOp::Close); }
    intptr_t Call(EffectOp op, int index = 0, intptr_t value = 0, void* data = nullptr, float option = 0)
    {
        return effect->dispatch(effect, op, index, value, data, option);
    }
    // The buffers hold 4 frames, so frames must not exceed that.
    void Play(int frames = 4)
    {
        float* outputs[] = {output[0], output[1]};
        effect->processReplacing(effect, inputs, outputs, frames);
    }

    RecordingPlugin* plugin = nullptr;
    Effect* effect = nullptr;
    // The main input carries 1 and 2, the side chain 10 and 20, so a sum tells which channels went
    // in: 11 is 1 + 10.
    float samples[4][4] = {{1, 1, 1, 1}, {2, 2, 2, 2}, {10, 10, 10, 10}, {20, 20, 20, 20}};
    float* inputs[4] = {samples[0], samples[1], samples[2], samples[3]};
    float output[2][4] = {};
};

} // namespace

TEST_F(VSTAdapterTest, OldHostsGetStereoGroups)
{
    // The side chain doubles the inputs: 8 channels per bus make 16 inputs and 8 outputs. 2299 is
    // too old for that and gets stereo, as does a host that answers 0.
    const struct {
        intptr_t version;
        int inputs, outputs, channelsPerBus;
    } cases[] = {{2400, 16, 8, 8}, {2299, 4, 2, 2}, {0, 4, 2, 2}};
    for (const auto& expected : cases) {
        if (effect)
            Call(EffectOp::Close);
        host.version = expected.version;
        Create(new RecordingPlugin(8));
        EXPECT_EQ(effect->inputCount, expected.inputs) << expected.version;
        EXPECT_EQ(effect->outputCount, expected.outputs) << expected.version;
        EXPECT_EQ(plugin->GetChannelsPerBus(), expected.channelsPerBus) << expected.version;
    }
}

TEST_F(VSTAdapterTest, PassesTheSideChainWhenItIsConnected)
{
    Create(new RecordingPlugin);
    Play();
    EXPECT_NEAR(output[0][3], 11, 1e-5);
    EXPECT_NEAR(output[1][3], 22, 1e-5);
    // Null pointers stand for a side chain that isn't connected. The right output then drops from
    // 22 to the 2 of the main input.
    inputs[2] = inputs[3] = nullptr;
    Play();
    EXPECT_NEAR(output[1][3], 2, 1e-5);
}

TEST_F(VSTAdapterTest, FollowsTheTransport)
{
    Create(new RecordingPlugin);
    host.time.flags =
        TransportPlaying | QuartersValid | TempoValid | BarsValid | CyclePositionValid | TimeSignatureValid;
    host.time.tempo = 90;
    host.time.numerator = 3;
    host.time.denominator = 8;
    // In quarter notes. With a denominator of 8 this is 5.48 eighths, which become 5, or 2.5
    // quarters.
    host.time.barStart = 2.74;
    host.time.cycleStart = host.time.cycleEnd = 4;
    // TransportPlaying is set from the first block on, yet the plugin plays only once the position
    // has moved a little, from 10 to 10.5.
    const struct {
        double position;
        bool playing;
    } blocks[] = {{10, false}, {10.5, true}, {20, true}, {20.1, true}}; // a jump keeps the state before it
    for (const auto& block : blocks) {
        host.time.quarters = block.position;
        Play();
        EXPECT_EQ(plugin->IsPlaying(), block.playing) << block.position;
    }
    EXPECT_EQ(plugin->Tempo, 90);
    EXPECT_EQ(plugin->BarStart, 2.5);                // halves with eighths
    EXPECT_EQ(plugin->LoopStart, -1);                // an empty loop is none
    host.time.flags = TransportPlaying | TempoValid; // Audacity
    host.time.tempo = 100;
    Play();
    EXPECT_FALSE(plugin->IsPlaying());
    EXPECT_EQ(plugin->Tempo, 100);
    EXPECT_EQ(plugin->Position, -1);
    // Without TempoValid the 0 must not be read, so the tempo stays at 100, while position and bar
    // start fall back to -1.
    host.time.flags = 0;
    host.time.tempo = 0;
    Play();
    EXPECT_FALSE(plugin->IsPlaying());
    EXPECT_EQ(plugin->Tempo, 100);
    EXPECT_EQ(plugin->Position, -1);
    EXPECT_EQ(plugin->BarStart, -1);
}

TEST_F(VSTAdapterTest, IgnoresOnlyTheEchoOfItsOwnAutomation)
{
    Create(new RecordingPlugin);
    plugin->values->items[0] = 0.25;
    // Answer sets 0.9 for parameters 0 and 1 during this call. Only parameter 1 may take it.
    plugin->SendAutomation(0, 0.25);
    EXPECT_EQ(host.automated, std::vector{0});
    EXPECT_EQ(plugin->GetParameter(0), 0.25);
    EXPECT_NEAR(plugin->GetParameter(1), 0.9, 1e-6);
    plugin->SendAutomation(3, 1); // there is none
    EXPECT_EQ(host.automated.size(), 1u);
}

// Editors set some values further than hosts go, and hosts send back what they have read.
TEST_F(VSTAdapterTest, KeepsValuesThatNoHostCanName)
{
    Create(new RecordingPlugin);
    // The host reads 3.2 as 1, the end of its range. When it sends that 1 back, nothing has
    // changed for it, so 3.2 must stay.
    plugin->values->items[0] = 3.2;
    EXPECT_EQ(effect->getParameter(effect, 0), 1);
    effect->setParameter(effect, 0, 1);
    EXPECT_EQ(plugin->GetParameter(0), 3.2);
}

// Automation that overshoots, for instance.
TEST_F(VSTAdapterTest, TakesValuesFromZeroToOne)
{
    Create(new RecordingPlugin);
    // NAN compares false with everything and can slip through a plain clamp, so it has its own
    // case.
    for (auto [sent, expected] : {std::pair(0.5f, 0.5), {7.0f, 1.0}, {-0.005f, 0.0}, {NAN, 0.0}}) {
        effect->setParameter(effect, 0, sent);
        EXPECT_EQ(plugin->GetParameter(0), expected) << sent;
    }
}

TEST_F(VSTAdapterTest, HoldsEditsTogether)
{
    Create(new RecordingPlugin);
    plugin->BeginEdit(1);
    plugin->SendAutomation(1, 0.5);
    plugin->SendAutomation(1, 0.6);
    plugin->EndEdit(1);
    // No BeginEdit surrounds this value, so the adapter has to add the begin and end itself.
    plugin->SendAutomation(0, 0.5);
    EXPECT_EQ(host.edits, "begin value value end begin value end ");
}

TEST_F(VSTAdapterTest, WritesAutomationAsOneEdit)
{
    Create(new RecordingPlugin);
    auto& adapter = *(OxAudioPluginVSTAdapter*)effect->object;
    // The first false has no edit to end, the second true continues the open one, and the last
    // false comes after its end.
    for (bool on : {false, true, true, false, false})
        adapter.WriteAutomation(1, on);
    EXPECT_EQ(host.edits, "begin value value end ");
}

TEST_F(VSTAdapterTest, EndsEditsThatAClosingEditorInterrupts)
{
    Create(new RecordingPlugin);
    plugin->BeginEdit(1);
    // Ends the open edit at once. The EndEdit that follows must not send a second end, which the
    // host couldn't match to a begin.
    Call(EffectOp::CloseEditor);
    host.edits += "closed ";
    plugin->EndEdit(1); // as its knob does later
    EXPECT_EQ(host.edits, "begin end closed ");
}

TEST_F(VSTAdapterTest, TellsOnlyNews)
{
    Create(new RecordingPlugin);
    // The host reads parameter 0 itself and parameter 1 hasn't changed, so only 2 is news, and
    // only in the first round.
    plugin->values->items[0] = 0.25;
    plugin->values->items[2] = 0.75;
    EXPECT_EQ(effect->getParameter(effect, 0), 0.25f);
    for (int i = 0; i < 2; i++)
        plugin->SendAllParameterValues();
    EXPECT_EQ(host.automated, std::vector{2});
}

// Some hosts send what they hold after the state, also of targets that were moved without their knowledge.
TEST_F(VSTAdapterTest, KeepsMovedValuesWhenTheHostRepeatsOldOnes)
{
    Create(new RecordingPlugin);
    // Copies the chunk at once, since data points to memory of the effect that may change with the
    // next call.
    auto save = [this] {
        void* data;
        intptr_t size = Call(EffectOp::GetChunk, 0, 0, &data);
        return std::string((char*)data, size);
    };
    std::string state = save();
    // While nothing has moved, the adapter adds nothing to the plugin's own state.
    EXPECT_EQ(OxSavePluginState(*plugin).GetSize(), (int)state.size());
    plugin->SendMovedValue(0);
    effect->setParameter(effect, 0, 0.25f);
    plugin->values->items[0] = 0.75;
    EXPECT_EQ(save(), state); // as a step may round it
    // Once reported as moved, 0.75 leaves a mark in the state, which goes away when the value is
    // back at the host's 0.25.
    std::thread([this] { plugin->SendMovedValue(0); }).join();
    std::string moved = save();
    EXPECT_NE(moved, state);
    plugin->values->items[0] = 0.25; // moved back
    EXPECT_EQ(save(), state);

    // After loading the mark, a first 0.25 is the host repeating what it held and is dropped. 0.5
    // is new and taken, and so is 0.25 after a block has run or without a mark.
    const struct {
        std::string state;
        bool plays;
        float sent;
        double expected;
    } cases[] = {{moved, false, 0.25f, 0.75},
                 {moved, false, 0.5f, 0.5},
                 {moved, true, 0.25f, 0.25},
                 {state, false, 0.25f, 0.25}};
    for (const auto& test : cases) {
        Call(EffectOp::Close);
        Create(new RecordingPlugin);
        // Set by hand, since this state doesn't hold the value: it was the same for 0.75 and 0.25
        // above.
        plugin->values->items[0] = 0.75;
        Call(EffectOp::SetChunk, 0, test.state.size(), (void*)test.state.data());
        EXPECT_EQ(save(), test.state); // when the host sends nothing
        if (test.plays)
            Play();
        effect->setParameter(effect, 0, test.sent);
        EXPECT_NEAR(plugin->GetParameter(0), test.expected, 1e-6);
        // A dropped repeat must not use up the mark, or the next save would lose the move.
        EXPECT_EQ(save(), test.expected == 0.75 ? moved : state);
        effect->setParameter(effect, 0, test.sent); // an edit
        EXPECT_NEAR(plugin->GetParameter(0), test.sent, 1e-6);
    }
    Call(EffectOp::SetChunk, 0, moved.size(), (void*)moved.data());
    plugin->values->items[0] = 0.6;
    plugin->SendAllParameterValues(); // so the host holds a new one
    effect->setParameter(effect, 0, 0.25f);
    EXPECT_NEAR(plugin->GetParameter(0), 0.25, 1e-6);
}

TEST_F(VSTAdapterTest, ReadsTypedValues)
{
    Create(new RecordingPlugin);
    char text[] = "0.5", unreadable[] = "none";
    EXPECT_EQ(Call(EffectOp::ParseParameter, 1, 0, text), 1);
    EXPECT_EQ(Call(EffectOp::ParseParameter, 1, 0, unreadable), 0);
    EXPECT_EQ(plugin->GetParameter(1), 0.5);
}

TEST_F(VSTAdapterTest, TellsValuesOfOtherThreadsInTheNextBlock)
{
    Create(new RecordingPlugin);
    std::thread([this] { plugin->SendAutomation(1, 0); }).join();
    EXPECT_TRUE(host.automated.empty());
    Play();
    Play();
    EXPECT_EQ(host.automated, std::vector{1});
    EXPECT_EQ(std::exchange(host.edits, {}), "begin value end ");

    std::thread([this] { // as some hosts serve editors
        plugin->BeginEdit(0);
        plugin->SendAutomation(0, 0.1);
        Play();
        plugin->SendAutomation(0, 0.2);
        plugin->EndEdit(0);
    })
        .join();
    // The 0.2 and the end came after the last block, so they wait for the next one. The second
    // Play after that has nothing left to tell.
    EXPECT_EQ(host.edits, "begin value ");
    Play();
    Play();
    EXPECT_EQ(host.edits, "begin value value end ");
}

TEST_F(VSTAdapterTest, HoldsAllThatAnotherThreadMovesTogether)
{
    Create(new RecordingPlugin);
    std::thread([this] { // a drag of a band, which has a frequency and a gain
        for (int i : {0, 1}) {
            plugin->BeginEdit(i);
            plugin->SendAutomation(i, 0.1);
        }
        Play();
        EXPECT_EQ(std::exchange(host.edits, {}), "begin value begin value ");
        plugin->SendAutomation(0, 0.2);
        Play();
        EXPECT_EQ(std::exchange(host.edits, {}), "value ");
        // No block runs between here and CloseEditor, so both ends arrive with the last Play.
        plugin->EndEdit(0);
        Call(EffectOp::CloseEditor); // which lets go of the other
        Play();
    })
        .join();
    EXPECT_EQ(host.edits, "end end ");
}

// Some hosts write automation before each block, also over what the user has just clicked.
TEST_F(VSTAdapterTest, KeepsEditsOfOtherThreadsUntilTheHostKnowsThem)
{
    Create(new RecordingPlugin);
    // A click on another thread, over which the host writes before a block could tell it. The
    // result shows who has won.
    auto edit = [this] {
        plugin->values->items[0] = 0.75;
        std::thread([this] { plugin->SendAutomation(0, 0.75); }).join();
        effect->setParameter(effect, 0, 0.25f);
        return plugin->GetParameter(0);
    };
    // Without blocks the host would never learn of the click, so its own value counts.
    EXPECT_EQ(edit(), 0.25); // no blocks run
    Play();
    EXPECT_EQ(edit(), 0.75);
    Play();
    effect->setParameter(effect, 0, 0.25f); // an undo
    EXPECT_EQ(plugin->GetParameter(0), 0.25);
    std::thread([this] {
        plugin->BeginEdit(0);
        effect->setParameter(effect, 0, 0.5f);
        EXPECT_EQ(plugin->GetParameter(0), 0.5);
        // The host's 0.5 comes between this change and its report, so SendAutomation gets 0.5.
        // Still 1.5 must remain, which no host value could bring back.
        plugin->values->items[0] = 1.5; // further than hosts go
        effect->setParameter(effect, 0, 0.5f);
        plugin->SendAutomation(0, 0.5);
    }).join();
    EXPECT_EQ(plugin->GetParameter(0), 1.5);
}

TEST_F(VSTAdapterTest, RestoresClicksThatTheHostHasWrittenOver)
{
    Create(new RecordingPlugin);
    std::thread([this] { // which serves the editor
        effect->setParameter(effect, 0, 0.25f);
        for (double click : {0.75, 0.25}) {
            plugin->values->items[0] = click;
            // Over the click at 0.75 come 0.25, 0.25 and 0.3, over the one at 0.25 come 0.75, 0.75
            // and 0.3. First the host repeats what it held before, then it sends something new,
            // and the click has to survive both.
            for (float value : {1 - (float)click, 1 - (float)click, 0.3f})
                effect->setParameter(effect, 0, value);
            plugin->SendAutomation(0, 0.3);
            EXPECT_EQ(plugin->GetParameter(0), click);
            Play(); // tells it
        }
    })
        .join();
}

TEST_F(VSTAdapterTest, ReportsLatencyOnceTheHostHasTheEffect)
{
    auto* slow = new RecordingPlugin;
    slow->latency = 64;
    Create(slow);
    EXPECT_EQ(effect->latency, 64);
    // While the adapter is constructed, the host has no effect to ask, so the latency only stands
    // in the struct until Open.
    EXPECT_EQ(host.latencyReports, 0);
    Call(EffectOp::Open);
    EXPECT_EQ(host.latencyReports, 1);
}

TEST_F(VSTAdapterTest, SendsMIDIAfterTheBlock)
{
    Create(new RecordingPlugin);
    const uint8_t message[4] = {0x91, 60, 100, 0};
    plugin->SendMIDIEvent(3, message);
    EXPECT_TRUE(host.events.empty());
    // The second block must not send the event again. Its offset 3 is the last frame of a block of
    // 4.
    Play();
    Play();
    ASSERT_EQ(host.events.size(), 1u);
    EXPECT_EQ(host.events[0].frameOffset, 3);
    EXPECT_EQ(host.events[0].bytes[1], 60);
}
