/*
 * Tests the VST3 adapter without an editor, by calling it as a host does and reading the results
 * from a RecordingPlugin, a handler and the output queues. Values come in by two ways, with a
 * block or through setParamNormalized, and much here is about which of them wins over a change in
 * the plug-in itself. The thread of the test counts as that of the GUI; calls from other threads
 * must wait until a block or a later call from this one can pass them on.
 */
#include "../../tools/host/Vst3Objects.h"
#include "RecordingPlugin.h"
#include "hosts/vst3/AudioPluginVST3Adapter.h"

#include <gtest/gtest.h>
#include <thread>

using namespace Vst3;

namespace {

// Writes edits as text: a click on parameter 2 gives "begin2 2 end2 ". The value is kept apart,
// and just the last one.
class TestHandler : public HostObject<IComponentHandler> {
public:
    Result beginEdit(uint32_t id) override { return Note("begin", id); }
    Result performEdit(uint32_t id, double value) override
    {
        told = value;
        return Note("", id);
    }
    Result endEdit(uint32_t id) override { return Note("end", id); }
    Result restartComponent(int32_t flags) override
    {
        restarts.push_back(flags);
        return Ok;
    }

    Result Note(const char* what, uint32_t id)
    {
        edits += what + std::to_string(id) + " ";
        return Ok;
    }

    std::string edits;
    double told = 0;
    std::vector<int> restarts;
};

// Gives each test a new adapter without a host context. The plug-in belongs to the adapter and is
// not deleted here.
class VST3AdapterTest : public testing::Test {
protected:
    void SetUp() override
    {
        plugin = new RecordingPlugin;
        adapter = new OxAudioPluginVST3Adapter(plugin);
        adapter->initialize(nullptr);
        adapter->setComponentHandler(&handler);
    }
    void TearDown() override
    {
        adapter->terminate();
        // The fixture holds the last reference, so a test has to release whatever else it takes.
        EXPECT_EQ(adapter->release(), 0u);
    }
    // Runs a block that has no samples, just the given points for one parameter. An empty list
    // makes a block without changes.
    void Send(uint32_t id, std::initializer_list<double> values)
    {
        ParameterChanges changes;
        for (double value : values)
            changes.Add(id, value);
        ProcessData data = {};
        data.inputChanges = &changes;
        adapter->process(data);
    }

    TestHandler handler;
    RecordingPlugin* plugin = nullptr;
    OxAudioPluginVST3Adapter* adapter = nullptr;
};

} // namespace

TEST_F(VST3AdapterTest, AppliesTheLastPointOfEachQueue)
{
    Send(1, {0.2, 0.5, 0.9});
    EXPECT_EQ(plugin->GetParameter(1), 0.9);
    Send(1, {});
    EXPECT_EQ(plugin->GetParameter(1), 0.9);

    // Bypass is on above the middle: 0.51 switches it on, and exactly 0.5 switches it off.
    Send(32767, {0.51});
    EXPECT_TRUE(plugin->GetBypass());
    Send(32767, {0.5});
    EXPECT_FALSE(plugin->GetBypass());

    // Controllers have the ids from 10000, so 10064 is number 64. Pitch bend follows as 10129, and
    // its range from 0 to 1 becomes -1 to 1: 0.75 gives 0.5.
    Send(10064, {0.25});
    EXPECT_EQ(plugin->lastController.controller, 64);
    EXPECT_EQ(plugin->lastController.value, 0.25);
    Send(10129, {0.75});
    EXPECT_EQ(plugin->lastPitchBend, 0.5);
}

TEST_F(VST3AdapterTest, AnswersForArrangementsAsTheyAreAfterwards)
{
    // The cases run in turn on one adapter. After a refusal both buses are stereo, whatever the
    // case before has left, and a host without inputs still reads stereo for the first.
    const struct {
        std::vector<SpeakerArrangement> inputs, outputs;
        Result answer;
        SpeakerArrangement input, output;
    } cases[] = {
        {{Mono}, {Stereo}, Ok, Mono, Stereo},
        {{Mono, Stereo}, {Stereo}, Ok, Mono, Stereo},
        {{Surround51}, {Surround51}, False, Stereo, Stereo},
        {{}, {Mono}, Ok, Stereo, Mono},
        {{Empty}, {Stereo}, False, Stereo, Stereo},
        {{Stereo, Stereo}, {Stereo}, Ok, Stereo, Stereo},
    };
    for (auto test : cases) {
        EXPECT_EQ(adapter->setBusArrangements(test.inputs.data(), (int)test.inputs.size(),
                                              test.outputs.data(), (int)test.outputs.size()),
                  test.answer);
        SpeakerArrangement input, output;
        adapter->getBusArrangement(Input, 0, input);
        adapter->getBusArrangement(Output, 0, output);
        EXPECT_EQ(input, test.input) << "case " << &test - cases;
        EXPECT_EQ(output, test.output);
    }
}

// A mono track with a stereo side-chain, from a host that gives stereo buffers to both.
TEST_F(VST3AdapterTest, KeepsTheChannelsOfEachBus)
{
    SpeakerArrangement in[] = {Mono, Stereo}, out[] = {Stereo};
    ASSERT_EQ(adapter->setBusArrangements(in, 2, out, 1), Ok);
    // The second sample is in a channel that the mono bus does not have. The 1 goes to both sides
    // and the side-chain stays left and right, so the sums are 1 + 10 and 1 + 20. A shift by one
    // channel would change them.
    float samples[6] = {1, 0, 10, 20}; // one frame of each channel
    float* channels[] = {&samples[0], &samples[1], &samples[2], &samples[3], &samples[4], &samples[5]};
    AudioBusBuffers inputs[] = {{2, 0, channels}, {2, 0, channels + 2}}, output = {2, 0, channels + 4};
    ProcessData data = {};
    data.frames = 1;
    data.inputCount = 2;
    data.outputCount = 1;
    data.inputs = inputs;
    data.outputs = &output;
    adapter->process(data);
    EXPECT_NEAR(samples[4], 11, 1e-5);
    EXPECT_NEAR(samples[5], 21, 1e-5);
}

TEST_F(VST3AdapterTest, SendsAutomationOfWhatExists)
{
    // The plug-in has the parameters 0 to 2, so the next call for 3 must tell nothing. Bypass has
    // an id of its own.
    plugin->SendAutomation(2, 0.5);
    plugin->SendAutomation(3, 0.5);
    adapter->SendBypassAutomation(true);
    EXPECT_EQ(handler.edits, "begin2 2 end2 begin32767 32767 end32767 ");
}

// Hosts play automation in each block, and the editor tells of a click a moment after it.
TEST_F(VST3AdapterTest, RestoresClicksThatTheHostHasWrittenOver)
{
    Send(0, {0.25});
    // The click comes between two blocks, and the next three blocks write over it. When the editor
    // tells of it at last, the value at hand is 0.3, but both the plug-in and the host must get
    // the 0.75.
    plugin->values->items[0] = 0.75;
    for (double value : {0.25, 0.25, 0.3})
        Send(0, {value});
    plugin->SendAutomation(0, 0.3);
    EXPECT_EQ(plugin->GetParameter(0), 0.75);
    EXPECT_EQ(handler.told, 0.75);
}

// Carla begins each block with the last value that it has set itself, for ever.
TEST_F(VST3AdapterTest, KeepsClicksWhereTheHostRepeatsItsOwn)
{
    struct Application : HostApplication {
        Result getName(char16_t* text) override
        {
            // copy() writes no end of the string, but returns the length, which is where it
            // belongs.
            text[name.copy(text, name.size())] = 0;
            return Ok;
        }
        std::u16string name;
    };
    for (auto [name, afterClick] : {std::pair(u"Carla", 0.75), {u"another", 0.25}}) {
        Application application;
        application.name = name;
        // The fixture has initialized the adapter without a context, and the name has to come from
        // the new one.
        adapter->terminate();
        adapter->initialize(&application);
        Send(0, {0.25});
        plugin->values->items[0] = 0.75;
        // The same 0.25 as in the block before: from Carla it is a repetition and leaves the click
        // alone, from another host it counts.
        Send(0, {0.25});
        EXPECT_EQ(plugin->GetParameter(0), afterClick);
        Send(0, {0.25, 0.5}); // by a controller
        EXPECT_EQ(plugin->GetParameter(0), 0.5);
        // The value comes here first and then with the block, which must not take it for a
        // repetition.
        adapter->setParamNormalized(0, 0.25f); // the host's own knob
        Send(0, {0.25});
        EXPECT_EQ(plugin->GetParameter(0), 0.25);
        plugin->values->items[0] = 0.75;
        // A block without points ends the repetition, so the 0.25 after it is new even though the
        // number is the same.
        Send(0, {});
        Send(0, {0.25}); // by a controller, which comes once
        EXPECT_EQ(plugin->GetParameter(0), 0.25);
        // The application ends with this round, so the adapter has to let go of it before.
        // TearDown terminates once more, which must do no harm.
        adapter->terminate();
    }
}

TEST_F(VST3AdapterTest, HoldsEditsTogether)
{
    // Both values belong to one edit, so they share its begin and end. The second EndEdit has
    // nothing to close and tells nothing.
    plugin->BeginEdit(1);
    plugin->SendAutomation(1, 0.5);
    plugin->SendAutomation(1, 0.6);
    plugin->EndEdit(1);
    plugin->EndEdit(1);
    EXPECT_EQ(handler.edits, "begin1 1 1 end1 ");
}

// Hosts set values of a plug-in that is switched off, and save the project.
TEST_F(VST3AdapterTest, CountsValuesThatNoBlockHasBrought)
{
    adapter->setParamNormalized(1, 0.75);
    adapter->setParamNormalized(32767, 1);
    EXPECT_EQ(adapter->getParamNormalized(1), 0.75);
    // The value waits for a block: the host already reads 0.75 while the plug-in still has 0.
    // Saving must apply it first, or the project would lose it.
    EXPECT_EQ(plugin->GetParameter(1), 0);
    ByteStream stream;
    adapter->getState(&stream);
    EXPECT_EQ(plugin->GetParameter(1), 0.75);
    EXPECT_TRUE(plugin->GetBypass());

    Send(1, {0.25});
    // This equals what was played, so it is not kept as waiting. Otherwise it would hide the 0.5
    // that the plug-in has by now.
    adapter->setParamNormalized(1, 0.25); // hosts repeat what they have played
    plugin->values->items[1] = 0.5;       // by a modulator
    EXPECT_EQ(adapter->getParamNormalized(1), 0.5);

    // Loading a state drops the value that waits. The plug-in stores none itself and stays at 0.5,
    // so an answer of 0.75 would be the old one.
    adapter->setParamNormalized(1, 0.75);
    stream.seek(0, 0, nullptr);
    adapter->setState(&stream);
    EXPECT_EQ(adapter->getParamNormalized(1), 0.5);
}

// Where there are no queues for the values, the host is asked to read them.
TEST_F(VST3AdapterTest, TellsValuesOfOtherThreadsInTheNextBlock)
{
    for (double& value : plugin->values->items)
        value = 0.25;
    std::thread([this] { plugin->SendAllParameterValues(); }).join();
    EXPECT_EQ(handler.edits, "");
    // Set after the call but before the blocks. The host must get the value of the moment it is
    // told, not the 0.25 of the call.
    plugin->values->items[2] = 0.7;
    // Three values are due and the first block has room for two, so the third waits for the next
    // block and is not lost.
    ParameterChanges few(2), more;
    for (ParameterChanges* changes : {&few, &more}) {
        ProcessData data = {};
        data.outputChanges = changes;
        adapter->process(data);
    }
    EXPECT_EQ(few.getParameterCount(), 2);
    ASSERT_EQ(more.getParameterCount(), 1);
    int32_t offset;
    double value = 0;
    more.getParameterData(0)->getPoint(0, offset, value);
    EXPECT_EQ(value, 0.7);
    plugin->values->items[2] = 0.1;
    // The host returns 0.7 rounded to a float. It must still be recognized as an echo, or it would
    // undo the change to 0.1.
    adapter->setParamNormalized(2, (float)value); // hosts hand it on to the controller, a moment later
    EXPECT_EQ(adapter->getParamNormalized(2), 0.1);

    ByteStream stream;
    adapter->getState(&stream);
    // The queues have taken all values, so there is nothing left to ask for. The change after this
    // finds no block, and the next call from this thread asks the host instead.
    EXPECT_TRUE(handler.restarts.empty());
    std::thread([this] { plugin->SendAutomation(1, 0); }).join();
    adapter->getState(&stream);
    EXPECT_EQ(handler.restarts, std::vector<int>{ParameterValuesChanged});
}

// Hosts give the same state to the component and to the controller.
TEST_F(VST3AdapterTest, LoadsTheControllersStateOnlyWhenItIsAnother)
{
    ByteStream saved;
    adapter->getState(&saved);
    // Rewinds the stream, as each load reads it to the end, and returns the number of loads so
    // far.
    auto load = [&](auto set) {
        saved.seek(0, 0, nullptr);
        EXPECT_EQ((adapter->*set)(&saved), Ok);
        return plugin->loads;
    };
    auto component = &OxAudioPluginVST3Adapter::setState;
    auto controller = &OxAudioPluginVST3Adapter::setControllerState;
    EXPECT_EQ(load(component), 1);
    // The same bytes have just been loaded as the component's, so the count stays 1. The component
    // itself loads in any case, and after a value has changed the controller's state counts again.
    EXPECT_EQ(load(controller), 1);
    EXPECT_EQ(load(component), 2);
    Send(1, {0.5});
    EXPECT_EQ(load(controller), 3);
}

TEST_F(VST3AdapterTest, RoundsTheSampleRate)
{
    // The order matters: the rate of 100 is answered with Ok but leaves the 44101 of the case
    // before.
    for (auto [rate, expected] : {std::pair{44100.4, 44100.0}, {44100.5, 44101.0}, {100.0, 44101.0}}) {
        ProcessSetup setup = {Realtime, Sample32, 64, rate};
        EXPECT_EQ(adapter->setupProcessing(setup), Ok);
        EXPECT_EQ(plugin->SampleRate, expected);
    }
}

TEST_F(VST3AdapterTest, PassesNotesBothWays)
{
    EventList input, output;
    Event event = {};
    event.sampleOffset = 3;
    event.noteOn = {2, 61, 0, 0.5f, 0, -1};
    input.addEvent(event);
    event.noteOn.pitch = 200; // out of any table
    // Must be dropped without reaching the tables, so the plug-in's last note remains 61.
    input.addEvent(event);
    float samples[2][4] = {};
    float* channels[] = {samples[0], samples[1]};
    AudioBusBuffers bus = {2, 0, channels};
    ProcessData data = {};
    data.frames = 4;
    data.outputCount = 1;
    data.outputs = &bus;
    data.inputEvents = &input;
    data.outputEvents = &output;
    // Note on for channel 1, note off for channel 0, and a byte that is no status. The last one
    // makes no event, so two come out. The velocity of 100 becomes 100 / 127, about 0.787.
    for (uint8_t status : {0x91, 0x80, 0x10}) {
        const uint8_t message[4] = {status, 60, 100, 0};
        plugin->SendMIDIEvent(1, message);
    }
    adapter->process(data);
    EXPECT_EQ(plugin->lastNote.Note, 61);
    EXPECT_EQ(plugin->lastNote.Channel, 2);
    EXPECT_EQ(plugin->lastNote.Offset, 3);
    ASSERT_EQ(output.getEventCount(), 2);
    output.getEvent(0, event);
    EXPECT_EQ(event.type, NoteOnEvent);
    EXPECT_EQ(event.noteOn.channel, 1);
    EXPECT_NEAR(event.noteOn.velocity, 0.787, 0.001);
    output.getEvent(1, event);
    EXPECT_EQ(event.type, NoteOffEvent);
}

// The pedal is lifted from the 20th to the 40th sample of a block.
TEST_F(VST3AdapterTest, HoldsWhatIsReleasedWhileThePedalIsPressed)
{
    // A note released at 10 is held by the pedal until 20, and one at 30 ends at once. At 50 the
    // pedal is down again and the note stays. Notes and pedal must therefore be handled in the
    // order of their offsets, not one list after the other.
    for (auto [release, isHeld] : {std::pair(10, 0), {30, 0}, {50, 1}}) {
        ParameterChanges changes;
        for (auto [offset, value] : {std::pair(0, 1), {20, 0}, {40, 1}})
            changes.Add(10064, value, offset);
        EventList events;
        Event event = {};
        event.noteOn = {0, 60, 0, 0.5f, 0, -1};
        events.addEvent(event);
        event.type = NoteOffEvent;
        event.sampleOffset = release;
        event.noteOff = {0, 60, 0.5f, -1, 0};
        events.addEvent(event);
        ProcessData data = {};
        data.inputChanges = &changes;
        data.inputEvents = &events;
        adapter->process(data);
        EXPECT_EQ(plugin->NoteCounts[0][60], isHeld) << release;
        // The held note would count in a further case.
        plugin->ForgetNotes();
    }
}

TEST_F(VST3AdapterTest, TellsTheLatencyFromTheGuiThreadOnly)
{
    adapter->ReportLatency();
    EXPECT_EQ(handler.restarts, std::vector<int>{LatencyChanged});
    // Another thread may not call the handler, so the report is kept and the count stays at 1.
    std::thread([this] { adapter->ReportLatency(); }).join();
    EXPECT_EQ(handler.restarts.size(), 1u);
    ByteStream stream;
    adapter->getState(&stream); // the next call from there
    EXPECT_EQ(handler.restarts.size(), 2u);
}

TEST_F(VST3AdapterTest, ListsParametersInTheOrderThatProjectsStore)
{
    // The 3 parameters come first, then bypass, then 130 controllers, 134 together. Index 133 is
    // thus controller 133 - 4 = 129, with the id 10129 and a title that counts from 1.
    const struct {
        int index;
        uint32_t id;
        const char16_t* title;
    } cases[] = {
        {2, 2, u""}, {3, 32767, u"Bypass"}, {4, 10000, u"Controller 1"}, {133, 10129, u"Controller 130"}};
    ASSERT_EQ(adapter->getParameterCount(), 134);
    for (const auto& expected : cases) {
        ParameterInfo info;
        ASSERT_EQ(adapter->getParameterInfo(expected.index, info), Ok);
        EXPECT_EQ(info.id, expected.id);
        EXPECT_EQ(std::u16string(info.title), expected.title);
        EXPECT_EQ(info.defaultValue, 0); // as in a new plug-in
    }
}
