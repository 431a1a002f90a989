#include "dsp/ChannelBuffers.h"
#include "effect/ZarvexAudioEffectPlugin.h"

#include <algorithm>
#include <cmath>

void ZarvexAudioEffectPlugin::Process(const OxMIDIState& host, float** inputs, float** outputs, int count)
{
    OxLocker locker(lockRef);
    StepLFO(host);
    int glideEnd = parameters.ProcessingStateRef->framesToNextMove;
    for (int start = 0, length; start < count; start += length) {
        if (GlideLength <= 0)
            StartGlides(glideEnd > start ? glideEnd - start : count - start);
        length = std::min({MaxBlock, GlideLength, count - start});
        float *in[2 * MaxChannels], *out[MaxChannels];
        for (int i = 0; i < ChannelCount; i++) {
            out[i] = outputs[i] + start;
            in[i] = inputs[i] + start;
            in[MaxChannels + i] = SideChain ? inputs[MaxChannels + i] + start : nullptr;
        }
        ProcessPart(in, out, length);
        GlideLength -= length;
    }
}

void ZarvexAudioEffectPlugin::StartGlides(int length)
{
    auto getGlide = [&](int parameter) {
        double value, change;
        Infos[parameter].GetRamp(1, value, change);
        return OxGlide(value, value + change, length);
    };
    GlideLength = length;
    Depth = getGlide(FollowerDepth);
    Mix = getGlide(DryWet);
    FilterStage::StartSaturation(FinalCurve, Infos[Saturation], length);
    OutputLevel = ComputeGainRamp(Infos[Gain], length);
    for (FilterStage& stage : Stages)
        stage.StartGlides(length);
}

void ZarvexAudioEffectPlugin::ProcessPart(float** inputs, float** outputs, int count)
{
    const float* curves[MaxChannels];
    for (int i = 0; i < MaxChannels; i++)
        curves[i] = CurveBuffers[i];
    FilterStage::Block block = {
        outputs, ChannelCount, count, SampleRate, HighPass.filters, curves, RenderCurves(inputs, count),
        Level,
    };
    for (int i = 0; i < ChannelCount; i++)
        CopyFinite(outputs[i], inputs[i], count);
    for (FilterStage& stage : Stages)
        stage.Process(block);
    ProcessOutput(block);
    MixDryWet(inputs, outputs, count);
    AdvanceSamples(count);
}

// Mixes oscillator and follower. One curve serves all channels unless their phases differ.
int ZarvexAudioEffectPlugin::RenderCurves(float** inputs, int count)
{
    OxGlide depth = Depth;
    Depth.Advance(count);
    if (FollowerEnabled && depth.IsConstant() && depth.Value == 1) { // the oscillator can't be heard
        FollowLevel(inputs, CurveBuffers[0], count);
        return 1;
    }
    if (FollowerEnabled)
        FollowLevel(inputs, Level, count);

    int curveCount = std::fabs(Infos[PhaseDifference].GetFloat()) < 1e-50 ? 1 : ChannelCount;
    float sign = Infos[Invert].Switch.Value ? -0.5f : 0.5f;
    bool isHeard = Stages[0].IsModulated() || Stages[1].IsModulated();
    for (int i = 0; i < curveCount; i++) {
        float* curve = CurveBuffers[i];
        if (!isHeard) {
            SkipCurve(i, PhaseOffsets[i], curve, count);
            continue;
        }
        RenderCurve(i, PhaseOffsets[i], curve, count);
        for (int k = 0; k < count; k++)
            curve[k] = curve[k] * sign + 0.5f;
        for (int k = 0; FollowerEnabled && k < count; k++)
            curve[k] += float(depth[k] * (Level[k] - curve[k]));
    }
    return curveCount;
}

// Mean over the channels.
void ZarvexAudioEffectPlugin::MeasurePower(float** inputs, float* power, int count)
{
    float* equalized = CurveBuffers[MaxChannels - 1]; // needed for its curve only later
    ZeroVector(power, count);
    for (int i = 0; i < ChannelCount; i++) {
        const float* source = inputs[i + (SideChain ? MaxChannels : 0)];
        if (FollowerEqEnabled) {
            FollowerEq.Process(FollowerEqBanks[i], source, equalized, count);
            source = equalized;
        }
        for (int k = 0; k < count; k++)
            power[k] += source[k] * source[k];
    }
    ScaleVector(power, count, 1.0f / ChannelCount);
}

// Share of the level that counts as the highest.
void ZarvexAudioEffectPlugin::FollowLevel(float** inputs, float* level, int count)
{
    MeasurePower(inputs, level, count);
    FollowerProcessor.Process(FollowerState, level, count);
    double maxLevel = Infos[FollowerMaxLevel].GetFloat();
    OxNormalizeVector(level, level, count, 0, float(maxLevel * maxLevel));
}

void ZarvexAudioEffectPlugin::ProcessOutput(const FilterStage::Block& block)
{
    FilterStage::Saturate(block, FinalCurve);
    FilterStage::RemoveOffset(block, FinalStates);
    ApplyGain(OutputLevel, block.Channels, block.ChannelCount, block.Length);
    OutputLevel.Advance(block.Length);
    if (Infos[Clipping].Switch.Value)
        FilterStage::ClipChannels(block);
}

void ZarvexAudioEffectPlugin::MixDryWet(float** dry, float** wet, int count)
{
    OxGlide mix = Mix;
    Mix.Advance(count);
    if (mix.IsConstant() && mix.Value == 1)
        return;
    for (int i = 0; i < ChannelCount; i++)
        for (int k = 0; k < count; k++)
            wet[i][k] = float(wet[i][k] * mix[k] + dry[i][k] * (1 - mix[k]));
}
