#pragma once

#include "plugin/inner/Plugin.h"

class OxMIDIState;

// Inner plug-in that processes audio, behind opcodes 100 to 107.
class OxAudioEffectPlugin : public OxPlugin
{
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

    // Also for the parts that a plug-in consists of
    void CopyInputsToOutputs(float** inputs, float** outputs, int count) const;
    // Linear gain of a parameter over a block; true when it moves.
    static bool ComputeGainRamp(OxParameterInfo& info, int count, double& start, double& step,
                                double scale = 1);
    void ApplyGain(OxParameterInfo& info, float** inputs, float** outputs, int count, double scale = 1,
                   bool accumulate = false) const;

protected:
    int ChannelCount = 0;
    double SampleRate = 0;
};
