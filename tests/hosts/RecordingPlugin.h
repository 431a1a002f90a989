/*
 * Stands in for a real plug-in in the tests of the adapters, which call it as a host would and
 * then read its public members. Notes, pitch bends and controllers overwrite the last one of their
 * kind, while loads are counted. Values holds three parameters that tests may also set directly,
 * as a click or a modulator would.
 */
#pragma once

#include "core/StoreContext.h"
#include "plugin/AudioPlugin.h"

// A plug-in that remembers what its adapter tells it, and adds its side-chain to its input.
class RecordingPlugin : public OxAudioPlugin {
public:
    // Half of the inputs belong to the main bus and the other half to the side-chain: 2 channels
    // make 4 inputs and 2 outputs.
    explicit RecordingPlugin(int channels = 2)
    {
        channelsPerBus = channels;
        for (int i = 0; i < channels * 2; i++)
            inputChannelNames.Add("Input");
        for (int i = 0; i < channels; i++)
            outputChannelNames.Add("Output");
        receivesMIDI = sendsMIDI = true;
        values = new Values;
        AddAutomationAdapter(values);
        UpdateParameterIndices();
    }

    void ProcessNote(const OxMIDINote& note) override { lastNote = note; }
    void ProcessPitchBend(int, double, int, double value) override { lastPitchBend = value; }
    bool ProcessMIDIController(int offset, double position, int channel, int controller,
                               double value) override
    {
        lastController = {channel, controller, value};
        // The base still handles the controller and gives the answer.
        return OxAudioPlugin::ProcessMIDIController(offset, position, channel, controller, value);
    }
    // Writes and reads nothing, so a load leaves the parameters as they are.
    void Store(OxStoreContext& context) override { loads += !context.IsSaving(); }
    int GetEffectLatency() override { return latency; }
    bool IsPlaying() const { return playing; }
    using OxAudioPlugin::hostType;

    struct Values : OxAutomationAdapter {
        Values() { parameterCount = 3; }
        void SetParameter(int index, double value, bool) override { items[index] = value; }
        double GetParameter(int index) override { return items[index]; }
        double items[3] = {};
    };
    Values* values; // owned by the base
    OxMIDINote lastNote;
    double lastPitchBend = 0;
    struct {
        int channel, controller;
        double value;
    } lastController = {};
    int latency = 0, loads = 0;

protected:
    void Process(float** inputs, float** outputs, int count) override
    {
        for (int c = 0; c < 2; c++)
            for (int i = 0; i < count; i++)
                outputs[c][i] = inputs[c][i] + (inputs[channelStride + c] ? inputs[channelStride + c][i] : 0);
    }
};
