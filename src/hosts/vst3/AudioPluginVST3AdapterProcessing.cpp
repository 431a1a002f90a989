/*
 * Runs one block from the host: parameter changes first, then the plug-in's own values back to the
 * host, time, events and at last audio. Parameters take one value per block, while controllers are
 * applied point by point between the notes. Values for the host come from pendingValues and MIDI
 * events from midiOutQueue, both of which are filled elsewhere in the adapter and emptied here.
 * The time must be taken before the events, as notes derive their position from it.
 */
#include "hosts/ChannelPointers.h"
#include "hosts/Denormals.h"
#include "hosts/vst3/AudioPluginVST3Adapter.h"
#include "platform/Thread.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstring>

// The audio thread's half of the adapter.
using namespace Vst3;

namespace {
// Marks the thread that is inside process, for IsGuiThread to exclude. The destructor clears the
// mark on each way out, the early return for empty blocks included.
struct BlockThread {
    // In the body id is the argument, which refers to the same atomic as the member.
    explicit BlockThread(std::atomic<uint64_t>& id) : id(id) { id = platform::GetCurrentThreadId(); }
    ~BlockThread() { id = 0; }

    std::atomic<uint64_t>& id;
};
} // namespace

Result OxAudioPluginVST3Adapter::process(ProcessData& data)
{
    OxGuard([&] {
        OxDenormalsAreZero denormals;
        BlockThread thread(blockThread);
        loadedState = 0;
        waitingValues.BeginBlock();
        ApplyParameterChanges(data.inputChanges); // hosts send them in empty blocks while nothing plays
        FinishPresetStep(data.inputChanges);
        if (data.outputChanges)
            SendValuesToHost(*data.outputChanges);
        if (data.frames > 0 && data.context && plugin->UsesHostTime())
            TakeTime(*data.context);
        ProcessEvents(data);
        FinishPresetStep(data.inputChanges); // that notes and controllers ask for
        // Parameters and events of an empty block have been taken by now. MIDI events for the host
        // stay queued until a block with audio.
        if (data.frames <= 0 || (data.inputCount <= 0 && data.outputCount <= 0))
            return;
        ProcessAudio(data);
        if (data.outputEvents)
            SendMIDIEventsToHost(*data.outputEvents);
    });
    return Ok;
}

// The last value of each parameter, for the whole block.
void OxAudioPluginVST3Adapter::ApplyParameterChanges(IParameterChanges* changes)
{
    for (int i = 0; changes && i < changes->getParameterCount(); i++) {
        IParamValueQueue* queue = changes->getParameterData(i);
        int points = queue ? queue->getPointCount() : 0;
        int32_t offset;
        double value;
        // Controllers are left to ApplyControllers, which heeds the offsets that are ignored here.
        // With 0.2 at sample 0 and 0.8 at sample 100, the block gets 0.8.
        if (points > 0 && !IsController(queue->getParameterId()) && !IsRepeated(*queue) &&
            queue->getPoint(points - 1, offset, value) == Ok)
            ApplyParameterChange(queue->getParameterId(), value);
    }
}

// Whether the host has set nothing since the block before.
bool OxAudioPluginVST3Adapter::IsRepeated(IParamValueQueue& queue)
{
    int index = hostRepeats ? FindValue(queue.getParameterId()) : -1;
    int32_t offset;
    double first;
    // NoteBeginning stands before the point count so that it also sees the first value of queues
    // with several points, though these do not count as repeated.
    return index >= 0 && queue.getPoint(0, offset, first) == Ok &&
           waitingValues.NoteBeginning(index, first) && queue.getPointCount() == 1;
}

void OxAudioPluginVST3Adapter::FinishPresetStep(IParameterChanges* changes)
{
    if (plugin->IsOffline() && plugin->FinishPresetStep())
        ApplyParameterChanges(changes); // those beside the step hold
}

void OxAudioPluginVST3Adapter::ApplyParameterChange(uint32_t id, double value)
{
    OxTryLocker processing(plugin->GetProcessingLock(), plugin->IsOffline());
    // Without the lock, or with NaN, nothing is recorded or set. std::clamp would let NaN through,
    // so the test comes first.
    if (!processing || std::isnan(value))
        return;
    value = std::clamp(value, 0.0, 1.0);
    if (int index = FindValue(id); index >= 0) {
        waitingValues.Bring(index, value);
        pendingValues.SetKnown(index, value);
    }
    OxLocker state(plugin->GetStateLock());
    // Pitch bend becomes -1 to 1, so 0.5 is the centre and 0.75 gives 0.5; other controllers keep
    // 0 to 1. The last case leaves out the parameter that PerformEdit is just sending, whose value
    // came from the plug-in.
    if (id == BypassId)
        plugin->SetBypass(value > 0.5);
    else if (id == FirstControllerId + PitchBend)
        plugin->ProcessPitchBend(0, plugin->Position, 0, value * 2 - 1);
    else if (IsController(id))
        plugin->ProcessMIDIController(0, plugin->Position, 0, (int)(id - FirstControllerId), value);
    else if (id < FirstControllerId && sentParameter != id)
        pendingValues.SetByHost(*plugin, (int)id, value);
}

void OxAudioPluginVST3Adapter::SendValuesToHost(IParameterChanges& changes)
{
    // Returns false if the host gives no queue or refuses the point, and then does not record the
    // value as known to it. The index serves as ID, as RegisterParameters made them equal.
    pendingValues.Deliver([&](int index, uint8_t) {
        int32_t place = 0;
        IParamValueQueue* queue = changes.addParameterData(index, place);
        double value = plugin->GetHostValue(index);
        if (!queue || queue->addPoint(0, value, place) != Ok)
            return false;
        waitingValues.Bring(index, value);
        pendingValues.SetKnown(index, value);
        return true;
    });
}

void OxAudioPluginVST3Adapter::TakeTime(const ProcessContext& context)
{
    // -1 marks a missing position, as it does for the loop below. Tempo, time signature and bar
    // start keep their former values when the host sends none.
    plugin->Position = context.state & QuartersValid ? context.quarters : -1;
    if (context.state & TempoValid)
        OxHostTime::SetTempo(*plugin, context.tempo);
    if (context.state & TimeSignatureValid)
        OxHostTime::SetTimeSignature(*plugin, context.numerator, context.denominator);
    // Needs the denominator, so it must follow the time signature.
    if (context.state & BarStartValid)
        OxHostTime::SetBarStart(*plugin, context.barStart, plugin->TimeSignatureDenominator);
    if (context.state & CycleActive)
        OxHostTime::SetLoop(*plugin, context.cycleStart, context.cycleEnd);
    else
        plugin->LoopStart = plugin->LoopEnd = -1;
    time.SetPlaying(*plugin, context.state & Playing, context.state & QuartersValid);
}

// Notes are events, but controllers are parameters. A pedal holds what is released after it was pressed.
void OxAudioPluginVST3Adapter::ProcessEvents(const ProcessData& data)
{
    // Each event first brings the controller points after last and up to its own offset. With
    // notes at 10 and 50, a pedal at 10 comes before the first note and one at 30 between the two.
    // Taking the maximum keeps last from falling back at an event out of order, which would apply
    // points twice.
    int last = INT_MIN; // sample up to which the controllers are applied
    Event event;
    for (int i = 0; data.inputEvents && i < data.inputEvents->getEventCount(); i++) {
        if (data.inputEvents->getEvent(i, event) != Ok)
            continue;
        ApplyControllers(data.inputChanges, last, event.sampleOffset);
        last = std::max(last, event.sampleOffset);
        if (event.type == NoteOnEvent || event.type == NoteOffEvent)
            ProcessNote(event, event.type == NoteOnEvent);
        if (event.type == DataEvent && event.data.size > 0 && event.data.bytes) {
            // Shorter messages are filled up with zeros, and of longer ones only the first four
            // bytes are passed on.
            uint8_t message[4] = {};
            std::memcpy(message, event.data.bytes, std::min<uint32_t>(event.data.size, sizeof message));
            plugin->ProcessMIDIEvent(event.sampleOffset, message);
        }
    }
    ApplyControllers(data.inputChanges, last, INT_MAX);
}

// All points behind one sample and up to another.
void OxAudioPluginVST3Adapter::ApplyControllers(IParameterChanges* changes, int from, int to)
{
    for (int i = 0; changes && i < changes->getParameterCount(); i++) {
        IParamValueQueue* queue = changes->getParameterData(i);
        int points = queue && IsController(queue->getParameterId()) ? queue->getPointCount() : 0;
        int32_t offset;
        double value;
        // Queues are walked one after another, so within a span the points of two controllers are
        // not sorted by offset.
        for (int k = 0; k < points; k++)
            if (queue->getPoint(k, offset, value) == Ok && offset > from && offset <= to)
                ApplyParameterChange(queue->getParameterId(), value);
    }
}

void OxAudioPluginVST3Adapter::ProcessNote(const Event& event, bool on)
{
    int channel = on ? event.noteOn.channel : event.noteOff.channel;
    int pitch = on ? event.noteOn.pitch : event.noteOff.pitch;
    // Checked before the casts to int8_t below, which could turn a wrong number into a valid one.
    if (pitch < 0 || pitch >= OxMIDIState::Notes || channel < 0 || channel >= OxMIDIState::Channels)
        return;
    OxMIDINote note;
    note.Offset = event.sampleOffset;
    // Samples become quarters: at tempo 120 and 48000 Hz, offset 24000 adds 24000 * 120 / (48000 *
    // 60) = 1.
    if (plugin->UsesHostTime())
        note.Position = event.sampleOffset * plugin->Tempo / (sampleRate * 60) + plugin->Position;
    note.Channel = (int8_t)channel;
    note.Note = (int8_t)pitch;
    note.Velocity = on ? event.noteOn.velocity : event.noteOff.velocity;
    note.NoteOn = on;
    plugin->ProcessNotePerform(note);
}

// Some hosts give stereo buffers to a mono bus.
void OxAudioPluginVST3Adapter::TakeBuses(OxChannelPointers& pointers, int direction,
                                         const AudioBusBuffers* hostBuses, int count) const
{
    int index = 0;
    for (const Bus& bus : buses) {
        if (bus.media != AudioMedia || bus.direction != direction)
            continue;
        if (!hostBuses || index >= count)
            return;
        // The smaller channel count wins, so a mono bus takes one of two channels. A bus without
        // channels still advances the index, or the later ones would get their neighbour's
        // buffers.
        const AudioBusBuffers& given = hostBuses[index];
        if (given.channels)
            pointers.SetGroup(index, given.channels,
                              std::min(given.channelCount, GetChannelCount(bus.arrangement)));
        index++;
    }
}

void OxAudioPluginVST3Adapter::ProcessAudio(ProcessData& data)
{
    int inputGroups = OxChannelPointers::GetGroupCount(plugin->GetInputChannelNames(), *plugin);
    int outputGroups = OxChannelPointers::GetGroupCount(plugin->GetOutputChannelNames(), *plugin);
    OxChannelPointers inputs(inputGroups), outputs(outputGroups);
    TakeBuses(inputs, Input, data.inputs, data.inputCount);
    TakeBuses(outputs, Output, data.outputs, data.outputCount);
    plugin->ProcessBlock(inputs.Get(), outputs.Get(), data.frames, true);

    for (int i = 0; data.outputs && i < data.outputCount; i++) {
        AudioBusBuffers& bus = data.outputs[i];
        // Clears the silence flags, so that the host does not skip channels the plug-in has
        // written.
        bus.silence = 0;
        for (int c = 0; bus.channels && c < bus.channelCount; c++)
            if (bus.channels[c])
                OxDenormalsAreZero::Flush(bus.channels[c], data.frames);
    }
}

void OxAudioPluginVST3Adapter::GenerateMIDIEvent(int offset, const uint8_t* message)
{
    // A message must begin with its status byte, whose top bit is set. From 0x93, 60, 127 comes a
    // note on for channel 3 and pitch 60 with velocity 1.
    if (!(message[0] & 0x80))
        return;
    Event event = {};
    event.sampleOffset = offset;
    int16_t channel = message[0] & 0x0F, pitch = message[1];
    float velocity = message[2] * (1 / 127.0f);
    if (message[0] >> 4 == 9) {
        event.type = NoteOnEvent;
        event.noteOn = {channel, pitch, 0, velocity, 0, -1};
    } else {
        event.type = NoteOffEvent;
        event.noteOff = {channel, pitch, velocity, -1, 0};
    }
    OxGuard([&] {
        OxLocker locker(midiOutLock);
        midiOutQueue.Add(event);
    });
}

void OxAudioPluginVST3Adapter::SendMIDIEventsToHost(IEventList& events)
{
    // Held until the queue is reset, so that an event added by GenerateMIDIEvent meanwhile is not
    // lost.
    OxLocker locker(midiOutLock);
    for (Event& event : midiOutQueue)
        events.addEvent(event);
    midiOutQueue.Reset();
}
