/*
 * Lets tests run an OxAudioPlugin without a real host and see what it did. The plug-in registers
 * one group with a gain, and logs the length and the gain of each sub-block that it is given. Its
 * adapter counts edits and lists the parameters whose automation was sent. The members are public,
 * so tests set values and read the logs directly.
 */
#pragma once

#include "core/StoreContext.h"
#include "plugin/AudioPlugin.h"
#include "plugin/AudioPluginAdapter.h"
#include "plugin/ParameterInterpolation.h"

#include <algorithm>

// Parameters that remember what they were told.
struct FakeGroup : OxAutomationAdapter {
    // The count may be 8 at most, the size of both arrays, as the index isn't checked.
    explicit FakeGroup(const char* name, int count = 1, bool interpolated = false)
        : interpolated(interpolated)
    {
        groupName = name;
        parameterCount = count;
    }
    void SetParameter(int index, double value, bool) override { values[index] = value; }
    double GetParameter(int index) override { return values[index]; }
    OxString GetParameterName(int index) override { return names[index]; }
    bool IsParameterInterpolated(int) override { return interpolated; }
    void UpdateEditor() override { editorUpdates++; }

    double values[8] = {};
    const char* names[8] = {"A", "B", "C", "D", "E", "F", "G", "H"};
    bool interpolated;
    int editorUpdates = 0;
};

// Keeps what the host is told.
struct Reports : OxAudioPluginAdapter {
    void BeginEdit(int) override { begins++; }
    void SendAutomation(int index, double) override { indices.Add(index); }
    void EndEdit(int) override { ends++; }
    void GenerateMIDIEvent(int, const uint8_t*) override {}
    void ReportLatency() override {}

    OxList<int> indices;
    int begins = 0, ends = 0;
};

// Stereo with a side-chain. Amplifies what it gets by a gain, which is a parameter, and delays it.
class FakePlugin : public OxAudioPlugin {
public:
    // Inputs are twice the outputs: the main channels come first, then as many for the side-chain.
    // Two channels make four inputs and two outputs.
    explicit FakePlugin(int latency = 0, int channels = 2) : effectLatency(latency)
    {
        name = "Fake";
        channelsPerBus = channels;
        for (int i = 0; i < channels * 2; i++)
            inputChannelNames.Add("In");
        for (int i = 0; i < channels; i++)
            outputChannelNames.Add("Out");
        // Group values start at 0, which would silence the output.
        gain->values[0] = 1;
        AddAutomationAdapter(gain);
        UpdateParameterIndices();
    }

    int GetEffectLatency() override { return effectLatency; }
    void Process(float** inputs, float** outputs, int count) override
    {
        calls.Add(count);
        gains.Add(gain->values[0]);
        // One sample per sub-block is enough to tell what arrived at the side-chain. The block
        // must not be empty.
        sideChain = inputs[channelStride][0];
        for (int i = 0; i < GetEffectInputChannelCount(); i++) {
            for (int k = 0; k < count; k++) {
                history[i].Add(inputs[i][k]);
                // The history outlives the call, so the delay continues across sub-blocks. With a
                // latency of 3, sample 5 gives out sample 2, and the first three outputs are 0.
                // The input is saved before the output is written, so both may be the same buffer.
                // The gain is the current one, not that of the delayed sample's time.
                int past = history[i].GetCount() - 1 - effectLatency;
                outputs[i][k] = past < 0 ? 0 : float(history[i][past] * gain->values[0]);
            }
        }
    }
    void UpdateProcessing() override { updates++; }
    // Works in place and without delay, so a test can tell these channels from processed ones.
    void ProcessPassThroughChannel(float* channel, int count) override
    {
        for (int i = 0; i < count; i++)
            channel[i] *= otherGain;
    }
    double GetOutputClipLevel() override { return clipLevel; }
    void Store(OxStoreContext& context) override
    {
        context.Store("gain", gain->values[0], 1);
        OxAudioPlugin::Store(context);
    }

    using OxAudioPlugin::agcRequested;
    using OxAudioPlugin::highQualityUpsampling;
    using OxAudioPlugin::interpolation;
    using OxAudioPlugin::maxBlockSize;
    using OxAudioPlugin::MaxLFOBlockSize;
    using OxAudioPlugin::requestedChannelMode;
    using OxAudioPlugin::sortGroups;
    using OxAudioPlugin::surroundSelection;

    // The last argument marks the gain as interpolated.
    FakeGroup* gain = new FakeGroup("Gain", 1, true);
    int effectLatency;
    float otherGain = 1; // of a channel that isn't processed
    double clipLevel = -1;
    OxList<int> calls;    // lengths of the sub-blocks
    OxList<double> gains; // that they were processed with
    int updates = 0;
    float sideChain = 0;
    OxList<float> history[8];
};
