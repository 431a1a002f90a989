#pragma once

#include "dsp/ArrayQueue.h"
#include "dsp/GainCompensator.h"
#include "plugin/AudioPlugin.h"
#include "plugin/BypassFade.h"
#include "plugin/Upsampler.h"

// Buffers, delay lines and settings of the blocks that follow a set-up. Audio is processed in buffers of the
// plug-in's own, so it doesn't matter which of the host's are missing, shared or in place. They only grow on
// the audio thread for a host that sends longer blocks than it said.
struct OxAudioPlugin::Processing {
    using Queue = OxArrayQueue<float>;

    // Settings
    int channelMode = OxChannelMode::LeftRight;
    int modeInputs = 2, modeOutputs = 2;       // channels that the mode calls for
    int busChannels = 0;                       // channels of one bus of the host
    int inputChannels = 0, outputChannels = 0; // channels of the host that are processed
    int inputBuses = 0, outputBuses = 0;
    int hostInputs = -1, hostOutputs = -1; // channels of each bus that the host asked for
    OxRelaxed<int> factor = 1;             // the upsampling's factor
    bool isHighQuality = true;             // so is the upsampling
    bool selected[channelStride] = {};
    int selectedChannels = 0; // surround channels that are processed

    // Delay lines that keep what isn't processed in step with what is
    int latency = 0; // host samples, everything included
    Queue dry[MaxPointers], passThrough[MaxPointers];
    OxOutputSeam drySeam; // what enters the dry delay after it has been silenced

    OxGainCompensator compensator;
    OxUpsampler upsamplers[MaxGroups]; // one for each bus
    uint64_t position = 0;             // samples processed since the set-up
    OxBypassFade bypassFade;

    void Allocate(int frames);
    void Disconnect(float** inputs, float** outputs) const; // silence in, nobody listening
    void Connect(float** inputs, float** outputs);
    void TakeInputs(float** inputs, float* const* host, int count);
    // In delay lines, until the end of the block. Fades the inputs in after a gap.
    void KeepDry(float** inputs, int count);
    void MixDry(float* const* outputs, int count);
    void Deliver(float* const* outputs, float** host, int count, bool replacing) const;
    void Silence(); // clears the resampling and all delays beside it
    void SilenceDry();
    void PassThrough(int slot, const float* input, float* output, int count);

    int GetCapacity() const { return capacity; }
    // That a reader may follow: the first side-chain is always among them.
    int GetPointerCount() const { return channelStride * std::max({2, inputBuses, outputBuses}); }
    bool IsSilence(const float* channel) const { return channel == samples.GetData(); }

private:
    bool HearsDry() const;
    const float* FindSource(float* const* group, int channel) const;

    // One silent channel, one for what nobody hears, and all inputs and outputs
    OxList<float> samples;
    int capacity = 0; // frames
};
