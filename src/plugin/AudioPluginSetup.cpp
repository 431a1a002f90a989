/*
 * Brings the processing state in line with what the host and the user request: channels,
 * upsampling, delays, gain compensation and latency. Setters store a request and mostly start a
 * full set-up, which copies the requests into the processing object; a check can later compare the
 * two. Each step of the set-up uses results of earlier ones, so their order matters. Locks are
 * taken in a fixed order, the state lock last.
 */
#include "plugin/AudioPluginAdapter.h"
#include "plugin/ParameterInterpolation.h"
#include "plugin/Processing.h"

namespace {
constexpr int MaxUpsampling = 16;
constexpr int LongestPreparedBlock = 16384;

int CountBuses(const OxStringList& channelNames, int channelsPerBus)
{
    // An incomplete bus is dropped: 5 names at 2 per bus make 2 buses. A width of 0 counts as 1.
    return std::min(channelNames.GetCount() / std::max(channelsPerBus, 1), (int)OxAudioPlugin::MaxGroups);
}

// What is queued already stays: the audio goes on.
void SetQueueLength(OxArrayQueue<float>& queue, int length)
{
    // At most one of the two calls has work to do; the other gets a count of 0 or less and must
    // ignore it. From 100 to 64 samples, 36 are dropped. From 10 to 64, 54 zeros are added behind
    // those queued.
    queue.Drop(queue.GetCount() - length);
    queue.WriteRepeated(0, length - queue.GetCount());
}

void FillQueue(OxArrayQueue<float>& queue, int length)
{
    queue.Clear();
    queue.WriteRepeated(0, length);
}
} // namespace

// Channel counts

int OxAudioPlugin::GetBusWidth() const
{
    // A negative hostChannels means that the host's count isn't set. The cap keeps channel numbers
    // within one bus's share of the queues, which are indexed by bus * channelStride + channel.
    return std::min(hostChannels >= 0 ? hostChannels : channelsPerBus, (int)channelStride);
}

int OxAudioPlugin::GetEffectInputChannelCount()
{
    // The effect's side follows modeInputs, the plug-in's outer side modeOutputs. On a bus of two,
    // a mode with 1 input and 2 outputs gives the effect one channel and the host two.
    return inputChannelNames.IsEmpty() ? 0 : std::min(GetBusWidth(), processing->modeInputs);
}

int OxAudioPlugin::GetEffectOutputChannelCount()
{
    if (!OxChannelModes[processing->channelMode].transformsPair)
        return std::min(GetBusWidth(), processing->modeInputs);
    // Transforming needs both channels of a pair. With any other input count the effect's output
    // has the full bus width.
    return processing->inputChannels == 2 ? processing->modeInputs : GetBusWidth();
}

int OxAudioPlugin::GetInputChannelCount()
{
    return inputChannelNames.IsEmpty() ? 0 : std::min(GetBusWidth(), processing->modeOutputs);
}

int OxAudioPlugin::GetOutputChannelCount()
{
    return std::min(GetBusWidth(), processing->modeOutputs);
}

int OxAudioPlugin::GetInputGroupCount()
{
    return CountBuses(inputChannelNames, channelsPerBus);
}

void OxAudioPlugin::SetRequestedChannels(int inputs, int outputs)
{
    {
        // Released before InitProcessing, which takes editorLock ahead of stateLock. Holding
        // stateLock across that call would reverse the order and could deadlock.
        OxLocker stateHeld(stateLock);
        processing->hostInputs = inputs;
        processing->hostOutputs = outputs;
    }
    if (std::max(inputs, outputs) == hostChannels)
        return;
    hostChannels = std::max(inputs, outputs);
    InitProcessing();
}

// Set-up

void OxAudioPlugin::SetSampleRate(double rate)
{
    // Written as a negation so that NaN is refused too.
    if (!(rate > 0 && rate < 1e7))
        return;
    hostSampleRate = rate;
    // The rate the effect runs at: 48000 with factor 4 gives 192000. The upsamplers learn of a new
    // host rate at the next InitProcessing.
    SampleRate = rate * upsamplingFactor;
}

void OxAudioPlugin::SetUpsamplingFactor(int factor)
{
    factor = std::clamp(factor, 1, MaxUpsampling);
    if (factor == upsamplingFactor)
        return;
    {
        OxLocker stateHeld(stateLock);
        upsamplingFactor = factor;
    }
    InitProcessing(); // tells the host about the latency, without locks
}

void OxAudioPlugin::InitProcessing()
{
    OxGuard([this] {
        OxLocker editorHeld(editorLock), stateHeld(stateLock);
        SampleRate = upsamplingFactor * hostSampleRate;
        // The upsamplers need the channel and bus counts. The delays need the latency, which
        // depends on the factor and the upsamplers. The compensation needs that latency and the
        // capacity, so it follows Allocate.
        ChooseChannels();
        PrepareUpsamplers();
        PrepareDelays();
        processing->Allocate(std::clamp(hostBlockSize, 1, LongestPreparedBlock));
        PrepareCompensation();
        processing->position = 0;
    });
}

bool OxAudioPlugin::IsSetUp()
{
    OxLocker stateHeld(stateLock);
    const Processing& p = *processing;
    // Compares the copies made by the last set-up with the present requests. A busChannels of 0
    // counts as not set up.
    return p.busChannels && p.channelMode == ChooseChannelMode() && p.factor == upsamplingFactor &&
           p.isHighQuality == highQualityUpsampling &&
           std::equal(p.selected, p.selected + channelStride, surroundSelection);
}

void OxAudioPlugin::Restart()
{
    OxLocker processingHeld(processingLock), stateHeld(stateLock);
    ForgetSound();
    ForgetNotes();
    processing->SilenceDry();
    processing->drySeam.Reset();
    outputSeam.Reset();
    processing->bypassFade.Restart();
}

void OxAudioPlugin::ForgetSound()
{
    processing->Silence();
    interpolation->Restart(); // nothing is heard from which values could glide
}

// The modes choose from a pair, or code it. A host that gives or takes a single channel has none.
int OxAudioPlugin::ChooseChannelMode() const
{
    const Processing& p = *processing;
    int mode = std::clamp<int>(requestedChannelMode, 0, OxChannelMode::Count - 1);
    // One channel in and two out still make a bus of width 2, so the chosen mode stays. One in and
    // one out fall back to LeftRight, while Surround is kept in either case.
    bool isSingle = p.hostOutputs == 1 || (p.hostInputs == 1 && GetBusWidth() != 2);
    return isSingle && mode != OxChannelMode::Surround ? OxChannelMode::LeftRight : mode;
}

void OxAudioPlugin::ChooseChannels()
{
    Processing& p = *processing;
    p.channelMode = ChooseChannelMode();
    p.modeInputs = OxChannelModes[p.channelMode].inputs;
    p.modeOutputs = OxChannelModes[p.channelMode].outputs;
    p.busChannels = GetBusWidth();
    p.selectedChannels = 0;
    for (int i = 0; i < channelStride; i++) {
        p.selected[i] = surroundSelection[i];
        // The selection is copied whole for IsSetUp, but counted within the bus: channels 0, 1 and
        // 5 on a bus of 2 count as 2.
        p.selectedChannels += p.selected[i] && i < p.busChannels;
    }
    if (p.channelMode == OxChannelMode::Surround)
        p.modeInputs = p.selectedChannels;
    p.inputChannels = GetInputChannelCount();
    p.outputChannels = GetOutputChannelCount();
    p.inputBuses = CountBuses(inputChannelNames, channelsPerBus);
    p.outputBuses = CountBuses(outputChannelNames, channelsPerBus);
}

void OxAudioPlugin::PrepareUpsamplers()
{
    Processing& p = *processing;
    p.factor = upsamplingFactor;
    p.isHighQuality = highQualityUpsampling;
    // One upsampler per bus is set up for the larger of the two counts, so that it suffices for
    // input and output.
    int channels = std::max(p.inputChannels, p.outputChannels);
    for (int bus = 0; bus < std::max(p.inputBuses, p.outputBuses); bus++)
        p.upsamplers[bus].Setup(hostSampleRate, p.factor, highQualityUpsampling, channels);
}

void OxAudioPlugin::PrepareDelays()
{
    Processing& p = *processing;
    int latency = GetLatency();
    // Has to be compared before p.latency is overwritten. A shorter delay needs no silence, since
    // SetQueueLength just drops the surplus.
    if (latency > p.latency) { // what would fill the longer delay is gone
        p.SilenceDry();
        p.drySeam.Restart();
    }
    p.latency = latency;
    bool passesChannels = OxChannelModes[p.channelMode].inputs == 1 ||
                          (p.channelMode == OxChannelMode::Surround && p.selectedChannels < p.busChannels);
    // Channels that bypass the effect must wait as long as it does. This latency isn't divided by
    // the factor, unlike in GetLatency, so it counts upsampled samples.
    int passThroughLatency = passesChannels ? GetEffectLatency() : 0;
    for (int bus = 0; bus < p.outputBuses; bus++) {
        for (int i = 0; i < p.busChannels; i++) {
            SetQueueLength(p.dry[bus * channelStride + i], p.latency);
            FillQueue(p.passThrough[bus * channelStride + i], passThroughLatency);
        }
    }
}

void OxAudioPlugin::PrepareCompensation()
{
    Processing& p = *processing;
    // A measurement activates the compensator even if compensation isn't requested, and its
    // duration then replaces the usual one.
    bool compensates = agcRequested || measuringTime > 0;
    p.compensator.SetActive(compensates);
    if (compensates)
        p.compensator.Init(hostSampleRate, p.latency, p.GetCapacity(),
                           measuringTime > 0 ? measuringTime : UsualCompensationTime);
}

void OxAudioPlugin::SetGainCompensation(bool on)
{
    OxGuard([&] {
        OxLocker stateHeld(stateLock);
        agcRequested = on;
        PrepareCompensation();
    });
}

void OxAudioPlugin::StartGainCompensation(double seconds)
{
    measuringTime = seconds;
    // Passes the standing request unchanged; the call serves to prepare the compensator again with
    // the new time.
    SetGainCompensation(agcRequested);
}

void OxAudioPlugin::EndGainCompensation()
{
    // With 0 the standing request decides again: the compensator goes inactive unless compensation
    // was requested.
    measuringTime = 0;
    SetGainCompensation(agcRequested);
}

double OxAudioPlugin::GetCompensationGain() const
{
    return processing->compensator.GetMeasuredGain();
}

// Latency

int OxAudioPlugin::GetLatency()
{
    // The effect counts upsampled samples, the host its own: 102 at factor 4 becomes 25, the
    // remainder being dropped, plus the upsampler's latency. Bus 0 can stand for the others, as
    // all are set up alike.
    return GetEffectLatency() / processing->factor + processing->upsamplers[0].GetLatency();
}

void OxAudioPlugin::UpdateLatency()
{
    int latency = GetLatency();
    // During a pause the old reportedLatency is kept, so a later call still sees the difference
    // and reports it.
    if (latency == reportedLatency || hostPauses)
        return;
    reportedLatency = latency;
    if (adapter)
        adapter->ReportLatency();
}

int OxAudioPlugin::GetHostTailSize()
{
    int tail = GetTailSize();
    if (tail < 0 || processing->factor < 2) // negative: endless
        return tail;
    // A tail of 48000 at factor 4 gives 12000 + 16384 = 28384. Endless tails and factor 1 are
    // returned unchanged above.
    return tail / processing->factor + 16384;
}
