#include "plugin/inner/AudioEffectPlugin.h"

#include "dsp/Vectors.h"
#include "plugin/midi/MIDIProcessor.h"

#include <cmath>

namespace
{
constexpr double Same = 1e-50;

void ApplyRamp(const float* input, float* output, int count, double start, double step, bool accumulate)
{
    for (int i = 0; i < count; i++) {
        float value = float(input[i] * (start + i * step));
        output[i] = accumulate ? output[i] + value : value;
    }
}
} // namespace

intptr_t OxAudioEffectPlugin::Dispatch(int opcode, OxPluginCallData& data)
{
    switch (opcode) {
    case SetupProcessingCode: {
        int result = SetupProcessing((int)data[0], *data.GetPointer<double>(1));
        Update();
        ResetEditValues();
        return result;
    }
    case ProcessCode:
        Process(*data.GetPointer<OxMIDIState>(0), data.GetPointer<float*>(1), data.GetPointer<float*>(2),
                (int)data[3]);
        return 0;
    case QueryCode:
        return QueryOpcode102();
    case GetLatencyCode:
        return GetLatency();
    case AdvanceSamplesCode:
        AdvanceSamples((int)data[0]);
        return 0;
    case GetTailSizeCode:
        return GetTailSize();
    case ProcessUpdateCode:
        ProcessUpdate();
        return 0;
    case InitProcessingGUICode:
        InitProcessingGUI();
        return 0;
    }
    return OxPlugin::Dispatch(opcode, data);
}

void OxAudioEffectPlugin::CopyInputsToOutputs(float** inputs, float** outputs, int count) const
{
    for (int i = 0; i < ChannelCount; i++)
        if (inputs[i] != outputs[i])
            CopyVector(outputs[i], inputs[i], count);
}

// The converter tells the unit: a factor, its square root, or else decibels.
bool OxAudioEffectPlugin::ComputeGainRamp(OxParameterInfo& info, int count, double& start, double& step,
                                          double scale)
{
    if (info.Converter == VolumeParameterText) {
        bool ramping = info.GetRamp(count, start, step);
        start *= scale;
        step *= scale;
        return ramping;
    }
    auto getGain = [&](double value) {
        return scale *
               (info.Converter == VolumeSqrtParameterText ? value * value : std::pow(10, value * 0.05));
    };
    double from, change;
    bool ramping = info.GetRamp(1, from, change);
    start = getGain(from);
    step = ramping ? (getGain(from + change) - start) / count : 0;
    return ramping;
}

void OxAudioEffectPlugin::ApplyGain(OxParameterInfo& info, float** inputs, float** outputs, int count,
                                    double scale, bool accumulate) const
{
    double gain, step;
    bool ramping = ComputeGainRamp(info, count, gain, step, scale);
    if (!ramping && !accumulate && std::fabs(gain - 1) < Same)
        return CopyInputsToOutputs(inputs, outputs, count);
    if (!ramping && accumulate && std::fabs(gain) < Same)
        return;
    for (int i = 0; i < ChannelCount; i++) {
        if (ramping)
            ApplyRamp(inputs[i], outputs[i], count, gain, step, accumulate);
        else if (accumulate)
            MultiplyAddVector(outputs[i], inputs[i], count, (float)gain);
        else
            ScaleVectorTo(outputs[i], inputs[i], count, (float)gain);
    }
}
