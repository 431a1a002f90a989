#pragma once

#include "dsp/Glide.h"
#include "plugin/inner/Plugin.h"

class OxMIDIState;

// Inner plug-in that processes audio, behind opcodes 100 to 107.
class OxAudioEffectPlugin : public OxPlugin {
public:
    enum Opcode {
        SetupProcessingCode = 100,
        ProcessCode,
        QueryCode,
        GetLatencyCode,
        AdvanceSamplesCode,
        GetTailSizeCode,
        ProcessUpdateCode,
        InitProcessingGUICode,
    };

    intptr_t Dispatch(int opcode, OxPluginCallData& data) override;

    virtual int SetupProcessing(int channels, double sampleRate) = 0;
    virtual void InitProcessingGUI() {}
    // Inputs: 0-7 main, 8-15 side-chain.
    virtual void Process(const OxMIDIState& host, float** inputs, float** outputs, int count) = 0;
    virtual void ProcessUpdate() {} // GUI thread, meters and displays
    virtual int QueryOpcode102() { return 1; }
    virtual int GetLatency() { return 0; }   // samples
    virtual int GetTailSize() { return -1; } // samples
    virtual void AdvanceSamples(int /*count*/) {}

    // What the parameter does in the next frames
    static OxGlide GetGlide(OxParameterInfo& info, int count);
    // The same as a linear gain; `gain` is the one before.
    static void StartGain(OxGlide& gain, OxParameterInfo& info, int count);
    static void ApplyGain(const OxGlide& gain, float** channels, int channelCount, int count);

protected:
    // All channels of the effect, from inputs to outputs that may be the same
    void CopyInputsToOutputs(float** inputs, float** outputs, int count) const;
    void ApplyGain(const OxGlide& gain, float** inputs, float** outputs, int count, double factor,
                   bool adds) const;

    int ChannelCount = 0;
    double SampleRate = 0;
};
