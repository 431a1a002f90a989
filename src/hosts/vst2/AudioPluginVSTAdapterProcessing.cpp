/*
 * Runs one block of a VST 2.4 host through the plug-in and carries news both ways.
 * PerformProcessing reads the host's mode and musical time, groups the flat channel arrays by bus,
 * lets the plug-in process, and last sends the MIDI events and parameter changes that have
 * gathered. ProcessEvents hands incoming MIDI to the plug-in after it has taken the position.
 * Outgoing MIDI waits in midiOutQueue under a lock and is swapped into midiOutSending before the
 * host sees it.
 */
#include "hosts/ChannelPointers.h"
#include "hosts/Denormals.h"
#include "hosts/vst2/AudioPluginVSTAdapter.h"
#include "platform/Clock.h"

#include <cstring>
#include <utility>

// The audio thread's half of the adapter.
namespace Vst2 {

namespace {

void Regroup(OxChannelPointers& pointers, int groups, int channels, float** hostPointers)
{
    // The host's array is flat: with 2 channels, group 1 starts at entry 2. The step is taken past
    // an unconnected group too, so that later groups keep their place. A null array leaves every
    // group unset.
    for (int group = 0; group < groups && hostPointers; group++, hostPointers += channels) {
        if (!hostPointers[0]) // not connected
            continue;
        pointers.SetGroup(group, hostPointers, channels);
        if (channels < OxAudioPlugin::channelStride)
            pointers.RepeatLast(group, channels);
    }
}

} // namespace

void OxAudioPluginVSTAdapter::TakePosition(const TimeInfo& time)
{
    // Without valid quarters the position becomes -1, while tempo, signature and bar start are
    // left as they were.
    plugin->Position = time.flags & QuartersValid ? time.quarters : -1;
    if (time.flags & TempoValid)
        OxHostTime::SetTempo(*plugin, time.tempo);
    if (time.flags & TimeSignatureValid)
        OxHostTime::SetTimeSignature(*plugin, time.numerator, time.denominator);
    // Must come after the time signature, since the bar start is taken with the denominator that
    // the plug-in holds by now.
    if (time.flags & BarsValid)
        OxHostTime::SetBarStart(*plugin, time.barStart, plugin->TimeSignatureDenominator);
}

void OxAudioPluginVSTAdapter::PrepareProcessing()
{
    plugin->SetOffline(CallHost(HostOp::GetProcessLevel) == OfflineLevel);
    if (!plugin->UsesHostTime())
        return;
    const TimeInfo* now =
        GetTime(TransportChanged | TransportPlaying | CycleActive | AutomationWriting | AutomationReading |
                QuartersValid | TempoValid | BarsValid | CyclePositionValid | TimeSignatureValid);
    if (!now)
        return;
    constexpr int Plays = TransportPlaying | QuartersValid;
    // True only while the transport plays with a valid position and the host isn't reading
    // automation: the mask lets that third flag through, and the comparison wants it clear.
    recordsTargets = (now->flags & (Plays | AutomationReading)) == Plays;
    TakePosition(*now);
    if (now->flags & CyclePositionValid)
        OxHostTime::SetLoop(*plugin, now->cycleStart, now->cycleEnd);
    else
        plugin->LoopStart = plugin->LoopEnd = -1;
    time.SetPlaying(*plugin, now->flags & TransportPlaying, now->flags & QuartersValid);
}

void OxAudioPluginVSTAdapter::PerformProcessing(float** inputs, float** outputs, int frames, bool replacing)
{
    if (frames <= 0 || !outputs)
        return;
    expectsOldValues = false;
    lastBlock = platform::GetMilliseconds();
    OxGuard([&] {
        OxDenormalsAreZero denormals;
        PrepareProcessing();
        int channels = plugin->GetChannelsPerBus();
        int inputGroups = OxChannelPointers::GetGroupCount(plugin->GetInputChannelNames(), *plugin);
        int outputGroups = OxChannelPointers::GetGroupCount(plugin->GetOutputChannelNames(), *plugin);
        OxChannelPointers inputPointers(inputGroups), outputPointers(outputGroups);
        Regroup(inputPointers, inputGroups, channels, inputs);
        Regroup(outputPointers, outputGroups, channels, outputs);
        plugin->ProcessBlock(inputPointers.Get(), outputPointers.Get(), frames, replacing);
        for (int i = 0; i < outputGroups * channels; i++)
            if (outputs[i])
                denormals.Flush(outputs[i], frames);
        SendMIDIEventsToHost();
        TellChanges();
    });
}

// Those that other threads have made.
void OxAudioPluginVSTAdapter::TellChanges()
{
    pendingValues.Deliver([this](int index, uint8_t change) {
        DistantEdit& edit = distantEdits[index];
        bool isEdit = change & OxPendingValues::Edited;
        bool isHeld = edit.isHeld; // what comes after this is told in the next block
        // An edit begun and released between two blocks gets begin, value and end at once. One
        // still held gets begin and value, and isTold keeps the next delivery from beginning it
        // again.
        if (isEdit && !edit.isTold)
            CallHost(HostOp::BeginEdit, index);
        if (change & OxPendingValues::Changed)
            Automate(index, plugin->GetHostValue(index));
        if (isEdit && !isHeld)
            CallHost(HostOp::EndEdit, index);
        if (isEdit)
            edit.isTold = isHeld;
        return true;
    });
}

void OxAudioPluginVSTAdapter::ProcessEvents(const EventList& events)
{
    if (events.count > 0)
        if (const TimeInfo* now = GetTime(QuartersValid | TempoValid | BarsValid | TimeSignatureValid))
            TakePosition(*now);
    for (int i = 0; i < events.count; i++) {
        MidiEvent* event = ((MidiEvent* const*)((const char*)&events + offsetof(EventList, events)))[i];
        if (event->type == MidiEventType)
            plugin->ProcessMIDIEvent(event->frameOffset, event->bytes);
    }
}

void OxAudioPluginVSTAdapter::GenerateMIDIEvent(int offset, const uint8_t* message)
{
    OxGuard([&] {
        MidiEvent event;
        event.frameOffset = offset;
        // The message must have as many bytes as event.bytes, however short the MIDI message in it
        // is.
        std::memcpy(event.bytes, message, sizeof event.bytes);
        OxLocker locker(midiOutLock);
        midiOutQueue.Add(event);
    });
}

void OxAudioPluginVSTAdapter::SendMIDIEventsToHost()
{
    if (!plugin->SendsMIDI())
        return;
    {
        // Only the swap needs the lock, so a thread in GenerateMIDIEvent never waits for the
        // host's call below.
        OxLocker locker(midiOutLock);
        std::swap(midiOutQueue, midiOutSending);
    }
    if (midiOutSending.IsEmpty())
        return;
    midiOutList.Reset();
    midiOutList.Add(midiOutSending.GetCount()); // with the padding behind the count
    midiOutList.Add(0);
    // These addresses point into midiOutSending, which must stay unchanged until the host returns.
    // Three events make the list 3, 0 and three addresses.
    for (MidiEvent& event : midiOutSending)
        midiOutList.Add((intptr_t)&event);
    CallHost(HostOp::ProcessEvents, 0, 0, midiOutList.GetData());
    midiOutSending.Reset();
}

} // namespace Vst2
