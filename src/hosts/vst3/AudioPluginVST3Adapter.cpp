/*
 * Answers a VST3 host's calls for set-up, buses, latency, tail and state. initialize prepares the
 * plug-in once and builds the buses from its channel names; setBusArrangements later changes only
 * their widths, setupProcessing brings rate and block size, and setActive restarts the plug-in.
 * Questions about buses go through FindBus, so the order of the bus list is the numbering that the
 * host sees. State arrives by two calls that meet in TakeState, where a hash of the last bytes
 * keeps the same state from being loaded twice.
 */
#include "hosts/vst3/AudioPluginVST3Adapter.h"

#include "core/MemoryStream.h"
#include "hosts/ChannelPointers.h"
#include "hosts/PluginState.h"
#include "hosts/vst3/TextFields.h"
#include "platform/Thread.h"

#include <algorithm>
#include <functional>
#include <string_view>

using namespace Vst3;

OxAudioPluginVST3Adapter::OxAudioPluginVST3Adapter(OxAudioPlugin* plugin) : plugin(plugin) {}

OxAudioPluginVST3Adapter::~OxAudioPluginVST3Adapter()
{
    OxEditorAccess windowsHeld;
    editor.Close();
    // Deleted by hand, while every member is still alive. Left to the owning pointer, it would go
    // only after the members declared behind it, such as the locks and lists that those threads
    // use.
    delete plugin.Get(); // its threads may still call here
    // Keeps the owning pointer from deleting the plug-in a second time.
    plugin.Detach();
}

// Each interface is a base with its own address, so the cast must name the right one. FUnknown and
// IPluginBase are both reached through IComponent, which gives the host one fixed address for the
// object's identity. Success adds a reference that the caller has to release; failure gives null
// and leaves the count alone.
Result OxAudioPluginVST3Adapter::queryInterface(const Id& id, void** object)
{
    if (id == FUnknown::IID || id == IPluginBase::IID || id == IComponent::IID)
        *object = static_cast<IComponent*>(this);
    else if (id == IAudioProcessor::IID)
        *object = static_cast<IAudioProcessor*>(this);
    else if (id == IEditController::IID)
        *object = static_cast<IEditController*>(this);
    else if (id == IMidiMapping::IID)
        *object = static_cast<IMidiMapping*>(this);
    else if (id == IConnectionPoint::IID)
        *object = static_cast<IConnectionPoint*>(this);
    else {
        *object = nullptr;
        return NoInterface;
    }
    addRef();
    return Ok;
}

uint32_t OxAudioPluginVST3Adapter::release()
{
    // The new count is kept in a local, because no member may be read after the delete. The
    // decrement is atomic, so just one caller sees zero.
    uint32_t left = --references;
    if (left == 0)
        delete this;
    return left;
}

static bool IsCarla(FUnknown* context)
{
    Reference<IHostApplication> application;
    char16_t name[128] = {};
    return application.Query(context) && application->getName(name) == Ok &&
           std::u16string_view(name) == u"Carla";
}

Result OxAudioPluginVST3Adapter::initialize(FUnknown* context)
{
    if (initialized) // some hosts do it for each interface
        return Ok;
    return OxGuard((Result)InternalError, [&] {
        // The thread that initializes the object counts as the GUI thread from here on.
        guiThread = platform::GetCurrentThreadId();
        hostContext.Set(context);
        hostRepeats = IsCarla(context);
        plugin->SetAdapter(this, "VST3");
        time.lastPosition = 0;
        plugin->SetRequestedChannels(2, 2);
        SetupBuses();
        RegisterParameters();
        sampleRate = 44100;
        plugin->SetSampleRate(sampleRate);
        plugin->InitProcessing();
        // Set last, so that after a failed step the next call does the whole set-up again.
        initialized = true;
        return Ok;
    });
}

// Lets go of the host's objects here and not in the destructor, which runs only at the last
// release. The plug-in itself stays, and a later initialize does its full work again.
Result OxAudioPluginVST3Adapter::terminate()
{
    componentHandler.Set(nullptr);
    hostContext.Set(nullptr);
    openEdits.Clear();
    buses.Clear();
    parameters.Clear();
    initialized = false;
    return Ok;
}

// Buses

static constexpr int MidiChannels = 16;

void OxAudioPluginVST3Adapter::AddBus(int media, int direction, const OxString& name, int type,
                                      uint32_t flags)
{
    buses.Add({media, direction, name, type, flags, Stereo});
}

// Two input groups give an active main bus and a side-chain that is off by default; three output
// groups give "Stereo Out 1" to "Stereo Out 3", while a single one has no number. Within one
// medium and direction, the order of adding is the host's index.
void OxAudioPluginVST3Adapter::SetupBuses()
{
    int inputs = OxChannelPointers::GetGroupCount(plugin->GetInputChannelNames(), *plugin);
    int outputs = OxChannelPointers::GetGroupCount(plugin->GetOutputChannelNames(), *plugin);
    buses.Clear();
    if (inputs == 1 || inputs == 2)
        AddBus(AudioMedia, Input, "Stereo In", MainBus, DefaultActive);
    if (inputs == 2)
        AddBus(AudioMedia, Input, "Sidechain", AuxiliaryBus, 0);
    for (int i = 1; i <= outputs; i++)
        AddBus(AudioMedia, Output,
               outputs == 1 ? OxString("Stereo Out") : "Stereo Out " + OxString::FromInt64(i), MainBus,
               DefaultActive);
    if (plugin->ReceivesMIDI())
        AddBus(EventMedia, Input, "Midi In", MainBus, DefaultActive);
    if (plugin->SendsMIDI())
        AddBus(EventMedia, Output, "Midi Out", MainBus, DefaultActive);
}

const OxAudioPluginVST3Adapter::Bus* OxAudioPluginVST3Adapter::FindBus(int media, int direction,
                                                                       int index) const
{
    for (const Bus& bus : buses)
        if (bus.media == media && bus.direction == direction && index-- == 0)
            return &bus;
    return nullptr;
}

int32_t OxAudioPluginVST3Adapter::getBusCount(int32_t media, int32_t direction)
{
    int count = 0;
    while (FindBus(media, direction, count))
        count++;
    return count;
}

Result OxAudioPluginVST3Adapter::getBusInfo(int32_t media, int32_t direction, int32_t index, BusInfo& info)
{
    const Bus* bus = FindBus(media, direction, index);
    if (!bus)
        return InvalidArgument;
    info = {};
    info.media = media;
    info.direction = direction;
    info.channelCount = media == AudioMedia ? GetChannelCount(bus->arrangement) : MidiChannels;
    SetText128(info.name, bus->name);
    info.type = bus->type;
    info.flags = bus->flags;
    return Ok;
}

Result OxAudioPluginVST3Adapter::activateBus(int32_t media, int32_t direction, int32_t index, Bool)
{
    // Only checks that the bus exists; the wanted state isn't kept.
    return FindBus(media, direction, index) ? Ok : InvalidArgument;
}

Result OxAudioPluginVST3Adapter::getBusArrangement(int32_t direction, int32_t index,
                                                   SpeakerArrangement& arrangement)
{
    const Bus* bus = FindBus(AudioMedia, direction, index);
    if (!bus)
        return InvalidArgument;
    arrangement = bus->arrangement;
    return Ok;
}

// What the host asks for, if the plug-in has the channels.
SpeakerArrangement OxAudioPluginVST3Adapter::ChooseArrangement(SpeakerArrangement requested,
                                                               SpeakerArrangement current) const
{
    // An empty request switches the bus off for the host but leaves its width as it was.
    if (requested == Empty)
        return current;
    // With 2 channels per bus, a mono request is granted as it is, while one for 6 channels falls
    // back to Stereo.
    if (GetChannelCount(requested) <= plugin->GetChannelsPerBus())
        return requested;
    return plugin->GetChannelsPerBus() == 2 ? Stereo : Music80;
}

// The buses stay in place, since some hosts call this from the audio thread.
Result OxAudioPluginVST3Adapter::setBusArrangements(SpeakerArrangement* inputs, int32_t inputCount,
                                                    SpeakerArrangement* outputs, int32_t outputCount)
{
    return OxGuard((Result)False, [&] {
        const SpeakerArrangement* const requested[] = {inputs, outputs}; // by direction
        const int counts[] = {inputCount, outputCount};
        int next[2] = {}, channels[2] = {}; // of the widest bus that is used
        bool granted = true;
        for (Bus& bus : buses) {
            if (bus.media != AudioMedia)
                continue;
            int side = bus.direction, index = next[side]++;
            // A side with a count of 0 is never read, so its array may be null.
            bool asked = index < counts[side];
            if (asked) {
                bus.arrangement = ChooseArrangement(requested[side][index], bus.arrangement);
                granted = granted && bus.arrangement == requested[side][index];
            }
            // A bus that the host names counts unless it is asked to be empty; one that it doesn't
            // name counts only if it is the first of its side. For inputs of Stereo and Empty, the
            // side-chain stays Stereo but adds nothing, so 2 channels are requested, and the
            // answer is False because Stereo isn't Empty.
            if (asked ? requested[side][index] != Empty : index == 0)
                channels[side] = std::max(channels[side], GetChannelCount(bus.arrangement));
        }
        plugin->SetRequestedChannels(channels[Input], channels[Output]);
        // The host reads what it got wherever that is not what it asked for.
        return granted && inputCount <= next[Input] && outputCount <= next[Output] ? Ok : False;
    });
}

// Set-up

Result OxAudioPluginVST3Adapter::canProcessSampleSize(int32_t size)
{
    return size == Sample32 ? Ok : False;
}

Result OxAudioPluginVST3Adapter::setupProcessing(ProcessSetup& setup)
{
    if (setup.sampleSize != Sample32)
        return False;
    activating = true; // as in setActive, which follows
    Result result = OxGuard((Result)False, [&] {
        plugin->SetHostBlockSize(setup.maxFrames);
        plugin->SetOffline(setup.mode == Offline);
        // A lower rate is passed over: the former one stays in force and the call still succeeds.
        if (setup.sampleRate > 100) {
            sampleRate = (double)OxRoundHalfUp(setup.sampleRate);
            plugin->SetSampleRate(sampleRate);
            plugin->InitProcessing();
        }
        return Ok;
    });
    activating = false;
    return result;
}

Result OxAudioPluginVST3Adapter::setActive(Bool state)
{
    activating = true; // the host asks for the latency next anyway
    OxGuard([&] {
        if (!state)
            return;
        plugin->InitProcessing();
        plugin->Restart();
    });
    // Stands outside the guarded part, so that the early return for a deactivation clears the flag
    // too.
    activating = false;
    return Ok;
}

uint32_t OxAudioPluginVST3Adapter::getLatencySamples()
{
    return OxGuard(0, [&] { return plugin->GetLatency(); });
}

uint32_t OxAudioPluginVST3Adapter::getTailSamples()
{
    int tail = OxGuard(0, [&] { return plugin->GetHostTailSize(); });
    // A negative size means a tail without end.
    return tail < 0 ? InfiniteTail : (uint32_t)tail;
}

// State

static bool WriteAll(IBStream& stream, const uint8_t* data, int size)
{
    // A stream may take less than it is offered: if 1024 of 3000 bytes go, the loop offers the
    // other 1976. A count of zero or beyond the offer is a failure, since it would make the loop
    // endless or move the pointer past the data.
    while (size > 0) {
        int32_t written = size; // for streams that don't tell
        if (stream.write((void*)data, size, &written) != Ok || written <= 0 || written > size)
            return false;
        data += written;
        size -= written;
    }
    return true;
}

static bool ReadAll(IBStream& stream, OxMemoryStream& target)
{
    for (char piece[1024];;) {
        // Starts at zero, so that a stream that reports success without a count ends the loop.
        // 2500 bytes could come as 1024, 1024 and 452, and then 0 marks the end.
        int32_t count = 0;
        if (stream.read(piece, sizeof piece, &count) != Ok)
            return false;
        if (count <= 0)
            return true;
        target.Write(piece, std::min<int>(count, sizeof piece));
    }
}

Result OxAudioPluginVST3Adapter::getState(IBStream* stream)
{
    if (!stream)
        return InvalidArgument;
    return OxGuard((Result)False, [&] {
        // Values that still wait go to the plug-in before it is saved, or the state would lack
        // them.
        ApplyWaitingValues();
        TellChanges();
        OxByteBufferRef state = OxSavePluginState(*plugin);
        return WriteAll(*stream, state.GetData(), state.GetSize()) ? Ok : False;
    });
}

Result OxAudioPluginVST3Adapter::setState(IBStream* stream)
{
    // Forgets the last hash, so that this call loads even bytes that were loaded before. If
    // setControllerState then brings the same bytes, their hash matches and nothing is loaded
    // again.
    loadedState = 0;
    return TakeState(stream);
}

// Hosts keep the same bytes for the controller, and give both when they open a project.
Result OxAudioPluginVST3Adapter::setControllerState(IBStream* stream)
{
    return TakeState(stream);
}

// Success in any case: hosts drop a project's whole track otherwise.
Result OxAudioPluginVST3Adapter::TakeState(IBStream* stream)
{
    if (!stream)
        return InvalidArgument;
    OxGuard([&] {
        OxMemoryStream state;
        if (!ReadAll(*stream, state))
            return;
        state.Compact();
        const OxByteBufferRef& bytes = state.GetBuffer();
        size_t hash = std::hash<std::string_view>()({bytes.GetChars(), (size_t)bytes.GetSize()});
        if (hash == loadedState)
            return;
        OxLoadPluginState(*plugin, bytes.GetData(), bytes.GetSize());
        // Values set before this state are out of date and would overwrite parts of it if applied
        // later.
        waitingValues.Clear();
        // Stored only after loading, so that a change reported meanwhile can't leave it at 0, and
        // a load that fails isn't taken for done.
        loadedState = hash;
    });
    return Ok;
}
