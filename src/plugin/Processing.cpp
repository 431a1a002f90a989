/*
 * Carries a block from the host's buffers into the plug-in's own and back. Connect lays out the
 * pointers, TakeInputs fills the inputs, KeepDry puts a copy into delay lines, MixDry blends that
 * with the processed outputs, and Deliver hands the result to the host. KeepDry and MixDry belong
 * together with the same count, since one appends what the other drops. The number of samples
 * waiting in a delay line is its delay.
 */
#include "plugin/Processing.h"

#include "dsp/ChannelBuffers.h"

namespace {
constexpr int Padding = 16; // keeps channels apart in the cache

void SilenceQueue(OxArrayQueue<float>& queue)
{
    // The count is kept because it is the delay; a plain Clear would put the line out of step.
    int count = queue.GetCount();
    queue.Clear();
    queue.WriteRepeated(0, count);
}
} // namespace

void OxAudioPlugin::Processing::Allocate(int frames)
{
    capacity = frames;
    int channels = (inputBuses + outputBuses) * busChannels;
    // The first two channels also serve the upsampled signal, so they are longer. For 512 frames,
    // factor 4 and stereo in and out: 2 * (2048 + 16) + 4 * (512 + 16) = 6240.
    int size = 2 * (frames * factor + Padding) + channels * (frames + Padding);
    samples.Reset();
    samples.Resize(size);
    for (OxUpsampler& upsampler : upsamplers)
        upsampler.Reserve(frames);
    for (int i = 0; i < MaxPointers; i++) {
        if (i / channelStride < outputBuses && i % channelStride < busChannels)
            dry[i].Reserve(latency + frames);
        // An empty line passes its input straight on and needs no room.
        if (passThrough[i].GetCount())
            passThrough[i].Reserve(passThrough[i].GetCount() + frames * factor);
    }
}

void OxAudioPlugin::Processing::Disconnect(float** inputs, float** outputs) const
{
    // Must stay all zero, and its address is how IsSilence knows it. Writers get the second
    // channel instead. A fade may run over it, as 0 times a share is still 0.
    float* silence = const_cast<float*>(samples.GetData());
    std::fill_n(inputs, GetPointerCount(), silence);
    std::fill_n(outputs, GetPointerCount(), silence + capacity * factor + Padding);
}

void OxAudioPlugin::Processing::Connect(float** inputs, float** outputs)
{
    Disconnect(inputs, outputs);
    float* next = samples.GetData() + 2 * (capacity * factor + Padding);
    for (auto [pointers, buses] : {std::pair(inputs, inputBuses), std::pair(outputs, outputBuses)})
        for (int bus = 0; bus < buses; bus++)
            for (int i = 0; i < busChannels; i++, next += capacity + Padding)
                pointers[bus * channelStride + i] = next;
}

// A mono input feeds both channels of a stereo bus; a channel that lacks its buffer has that of the one
// before.
const float* OxAudioPlugin::Processing::FindSource(float* const* group, int channel) const
{
    if (!group[0])
        return nullptr;
    // With one host channel and a stereo bus, channel 1 takes channel 0. With two host channels, a
    // third finds nothing. A count of 0 or less sets no limit.
    if (hostInputs > 0 && channel >= hostInputs) {
        if (hostInputs > 1 || busChannels != 2)
            return nullptr;
        channel = 0;
    }
    // Ends at channel 0 at the latest, which was checked above.
    while (!group[channel])
        channel--;
    return group[channel];
}

void OxAudioPlugin::Processing::TakeInputs(float** inputs, float* const* host, int count)
{
    for (int bus = 0; bus < inputBuses; bus++) {
        for (int i = 0; i < busChannels; i++) {
            int slot = bus * channelStride + i;
            // A missing source redirects the pointer to the silent channel. Connect must therefore
            // set the pointers anew before the next block, or a source that returns would be
            // copied over the silence.
            if (const float* source = host ? FindSource(host + bus * channelStride, i) : nullptr)
                CopyFinite(inputs[slot], source, count);
            else
                inputs[slot] = samples.GetData();
        }
    }
}

bool OxAudioPlugin::Processing::HearsDry() const
{
    // With a latency the lines are fed even while nobody hears them, or they would hold old sound
    // when the bypass begins. Without one they can rest.
    return latency > 0 || outputChannels < busChannels || !bypassFade.IsRunning() || bypassFade.IsMixing();
}

void OxAudioPlugin::Processing::KeepDry(float** inputs, int count)
{
    drySeam.Begin(false);
    drySeam.FadeIn(inputs, busChannels, count);
    // A line holding 100 samples has 612 after a block of 512; MixDry uses the oldest 512 and
    // leaves 100. An output bus without an input bus gets the silent channel.
    if (HearsDry())
        for (int bus = 0; bus < outputBuses; bus++)
            for (int slot = bus * channelStride, i = 0; i < busChannels; i++, slot++)
                dry[slot].Append(inputs[slot], count);
}

// Gives the unprocessed signal to the outputs that no processing serves.
void OxAudioPlugin::Processing::MixDry(float* const* outputs, int count)
{
    if (HearsDry()) {
        for (int bus = 0; bus < outputBuses; bus++) {
            for (int slot = bus * channelStride, i = 0; i < busChannels; i++, slot++) {
                // Channels beyond the processed ones are dry at all times, the others only while
                // the effect rests.
                if (i >= outputChannels || !bypassFade.IsRunning())
                    CopyVector(outputs[slot], dry[slot].GetData(), count);
                else if (bypassFade.IsMixing())
                    bypassFade.Mix(outputs[slot], dry[slot].GetData(), count);
                dry[slot].Drop(count);
            }
        }
    }
    // Moved on last: HearsDry depends on the fade and must answer here as it did in KeepDry, or
    // the lines would gain or lose samples.
    bypassFade.Finish(count);
}

void OxAudioPlugin::Processing::Deliver(float* const* outputs, float** host, int count, bool replacing) const
{
    int channels = hostOutputs > 0 ? std::min(busChannels, hostOutputs) : busChannels;
    for (int bus = 0; bus < outputBuses; bus++) {
        for (int i = 0; i < channels; i++) {
            int slot = bus * channelStride + i;
            // Adding to a shared buffer twice would put both channels into it.
            if (!host[slot] || (i && host[slot] == host[slot - 1]))
                continue;
            if (replacing)
                CopyVector(host[slot], outputs[slot], count);
            else
                AddVectorSSE(host[slot], outputs[slot], count);
        }
    }
}

void OxAudioPlugin::Processing::Silence()
{
    for (OxUpsampler& upsampler : upsamplers)
        upsampler.Silence();
    for (Queue& queue : passThrough)
        SilenceQueue(queue);
}

void OxAudioPlugin::Processing::SilenceDry()
{
    for (Queue& queue : dry)
        SilenceQueue(queue);
}

void OxAudioPlugin::Processing::PassThrough(int slot, const float* input, float* output, int count)
{
    Queue& queue = passThrough[slot];
    // No waiting samples means no delay. Otherwise the input is appended first, so that there is
    // enough to read even when the block is longer than the delay.
    if (!queue.GetCount())
        return CopyVector(output, input, count);
    queue.Append(input, count);
    queue.Read(output, count);
}
