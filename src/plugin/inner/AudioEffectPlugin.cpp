/*
 * Turns numbered calls into calls of the virtual audio methods and leaves other opcodes to the
 * base class. The remaining methods are helpers for effects: a parameter's ramp becomes a glide or
 * a linear gain, which is then multiplied into channels. The two non-static helpers loop over
 * ChannelCount, so they do nothing while it is still 0.
 */
#include "plugin/inner/AudioEffectPlugin.h"

#include "dsp/ChannelBuffers.h"
#include "dsp/Vectors.h"
#include "plugin/midi/MIDIProcessor.h"

#include <cmath>

intptr_t OxAudioEffectPlugin::Dispatch(int opcode, OxPluginCallData& data)
{
    switch (opcode) {
    case SetupProcessingCode: {
        int result = SetupProcessing((int)data[0], *data.GetPointer<double>(1));
        // Update comes after the setup because it may need the new sample rate. The glides are
        // ended last, so the first block doesn't ramp from old values.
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

OxGlide OxAudioEffectPlugin::GetGlide(OxParameterInfo& info, int count)
{
    double start, end;
    info.GetRamp(count, start, end);
    return OxGlide(start, end, count);
}

void OxAudioEffectPlugin::StartGain(OxGlide& gain, OxParameterInfo& info, int count)
{
    // A parameter at rest leaves the caller's gain as it was.
    if (info.IsAtRest())
        return;
    double start, end;
    info.GetRamp(count, start, end);
    // Volume is linear already, VolumeSqrt is squared (0.5 gives 0.25), and other units count as
    // decibels (-20 gives 0.1). Just the two ends are converted; between them the gain runs
    // linearly.
    auto getGain = [&](double at) {
        if (info.Unit == &OxUnits::Volume)
            return at;
        return info.Unit == &OxUnits::VolumeSqrt ? at * at : std::pow(10, at * 0.05);
    };
    gain = {getGain(start), getGain(end), count};
}

void OxAudioEffectPlugin::ApplyGain(const OxGlide& gain, float** channels, int channelCount, int count)
{
    if (gain.IsConstant() && gain.Value == 1)
        return;
    for (int c = 0; c < channelCount; c++)
        for (int i = 0; i < count; i++)
            channels[c][i] = float(channels[c][i] * gain[i]);
}

void OxAudioEffectPlugin::CopyInputsToOutputs(float** inputs, float** outputs, int count) const
{
    for (int i = 0; i < ChannelCount; i++)
        if (outputs[i] != inputs[i])
            CopyVector(outputs[i], inputs[i], count);
}

void OxAudioEffectPlugin::ApplyGain(const OxGlide& gain, float** inputs, float** outputs, int count,
                                    double factor, bool adds) const
{
    auto apply = adds ? AddWithGainRamp : ApplyGainRamp;
    // Value and step are both scaled, so the whole ramp is: 0.5 rising by 0.001 with factor 2
    // becomes 1.0 rising by 0.002.
    for (int i = 0; i < ChannelCount; i++)
        apply(outputs[i], inputs[i], count, float(gain.Value * factor), float(gain.Step * factor));
}
