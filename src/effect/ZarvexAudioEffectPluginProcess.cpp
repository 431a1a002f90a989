/*
 * Turns input into output: the host's clock sets the oscillator phase, the call is cut into parts,
 * and a part gets its control curves, passes the filters in series, then saturation, gain and
 * clipper, and is mixed with the dry signal. Parts stop where a glide or a phase slide ends, so
 * inside them both run straight. Several methods copy a glide, advance the member and then read
 * the copy sample by sample. Inputs and outputs must be separate buffers, since the dry signal is
 * needed after the filters have written.
 */
#include "core/Rounding.h"
#include "dsp/ChannelBuffers.h"
#include "effect/ZarvexAudioEffectPlugin.h"

#include <algorithm>
#include <cmath>

void ZarvexAudioEffectPlugin::Process(const OxMIDIState& host, float** inputs, float** outputs, int count)
{
    OxLocker locker(lockRef);
    FollowHost(host);
    const CounterGainState& state = *parameters.ProcessingStateRef;
    int glideEnd = state.framesToNextMove;
    // With 512 frames and framesToNextMove at 200, the first glide takes 200 frames and the second
    // 312. With 700 instead, one glide outlasts the call and leaves 188 frames in glideLength for
    // the next.
    for (int start = 0, length; start < count; start += length) {
        if (glideLength <= 0) {
            for (OxParameterInfo& info : infos)
                info.FramesToNextBlock = state.framesToNextBlock - start;
            StartGlides(glideEnd > start ? glideEnd - start : count - start);
        }
        // The limits are at least 1 here, so the loop advances. Stopping at lagLength makes the
        // phase slide end exactly between two parts.
        length = std::min({MaxBlock, glideLength, count - start, lagLength ? lagLength : count});
        float *in[2 * MaxChannels], *out[MaxChannels];
        for (int i = 0; sideChain && i < GetSideChainChannelCount(); i++)
            in[MaxChannels + i] = inputs[MaxChannels + i] + start;
        for (int i = 0; i < ChannelCount; i++) {
            out[i] = outputs[i] + start;
            in[i] = inputs[i] + start;
        }
        ProcessPart(in, out, length);
        glideLength -= length;
    }
    if (meters)
        FeedMeters(inputs, outputs, count);
}

// Slides to another phase, be it that the host jumps or that the synchronization has changed.
void ZarvexAudioEffectPlugin::FollowHost(const OxMIDIState& host)
{
    double last = Phase;
    StepLFO(host);
    // The remainder wraps at whole periods, so phases of 0.99999 and 0 count as equal. A fresh
    // start has no earlier phase to slide from.
    if (isFresh || std::fabs(std::remainder(last - Phase, 1)) < 1e-4)
        return;
    lagLength = int(0.01 * SampleRate) + 1;
    // The slide starts at the phase heard last, including the rest of an earlier slide, and takes
    // the shorter way round. From 0.9 to 0.1 the lag is -0.2, and 0.1 - 0.2 = -0.1 is the same
    // point as 0.9.
    phaseLag = {std::remainder(last + phaseLag.Value - Phase, 1), 0, lagLength};
}

void ZarvexAudioEffectPlugin::FeedMeters(float** inputs, float** outputs, int count)
{
    meters->Feed(OxLevelMeters::Input, inputs, ChannelCount, count);
    meters->Feed(OxLevelMeters::SideChain, sideChain ? inputs + MaxChannels : nullptr,
                 GetSideChainChannelCount(), count);
    meters->Feed(OxLevelMeters::Output, outputs, ChannelCount, count);
    meters->FinishBlock();
}

void ZarvexAudioEffectPlugin::StartGlides(int length)
{
    if (isFresh)
        ResetEditValues();
    // Cleared here and not in FollowHost, which needs the flag earlier in the same call.
    isFresh = false;
    glideLength = length;
    Generator.Prepare();
    auto getGlide = [&](int parameter) { return GetGlide(infos[parameter], length); };
    follower = getGlide(Follower);
    depth = getGlide(FollowerDepth);
    double highest, lastHighest;
    infos[FollowerMaxLevel].GetRamp(length, highest, lastHighest);
    // The follower delivers powers, so the level is squared: a max level of 0.5 makes a power of
    // 0.25 count as 1.
    powers.Move({0, highest * highest}, {0, lastHighest * lastHighest}, length);
    inversion = getGlide(Invert);
    phaseDifference = getGlide(PhaseDifference);
    phaseDifference.Value = OxGlide::Round(phaseDifference.Value);
    mix = getGlide(DryWet);
    FilterStage::StartSaturation(finalCurve, infos[Saturation], length);
    StartGain(outputLevel, infos[Gain], length);
    for (FilterStage& stage : stages)
        stage.StartGlides(length);
}

void ZarvexAudioEffectPlugin::ProcessPart(float** inputs, float** outputs, int count)
{
    const float* curves[MaxChannels];
    for (int i = 0; i < MaxChannels; i++)
        curves[i] = curveBuffers[i];
    FilterStage::Block block = {
        outputs, ChannelCount, count, SampleRate, highPass.filters, curves, RenderCurves(inputs, count),
        level,
    };
    for (int i = 0; i < ChannelCount; i++)
        CopyFinite(outputs[i], inputs[i], count);
    for (FilterStage& stage : stages)
        stage.Process(block);
    ProcessOutput(block);
    MixDryWet(inputs, outputs, count);
    // The phase moves on after the curves are rendered, because RenderCurves needs it as it is at
    // the start of the part.
    AdvanceSamples(count);
    phaseLag.Advance(count);
    lagLength = std::max(lagLength - count, 0);
    if (!lagLength)
        phaseLag = {};
}

// Mixes oscillator and follower. One curve serves all channels unless their phases differ.
int ZarvexAudioEffectPlugin::RenderCurves(float** inputs, int count)
{
    OxGlide on = follower, share = depth, sign = inversion, difference = phaseDifference;
    for (OxGlide* glide : {&follower, &depth, &inversion, &phaseDifference})
        glide->Advance(count);
    bool isFollowing = !on.IsConstant() || on.Value > 0;
    if (on.IsConstant() && share.IsConstant() &&
        on.Value * share.Value == 1) { // the oscillator can't be heard
        FollowLevel(inputs, curveBuffers[0], count);
        return 1;
    }
    if (isFollowing)
        FollowLevel(inputs, level, count);

    int curveCount = difference.IsConstant() && OxIsZero(difference.Value) ? 1 : ChannelCount;
    // Without modulation the curves stay unrendered, but the follower has already run above and so
    // keeps its state current.
    bool isHeard = stages[0].IsModulated() || stages[1].IsModulated();
    for (int i = 0; i < curveCount && isHeard; i++) {
        float* curve = curveBuffers[i];
        double lead = i * difference.Value;   // in periods
        constexpr int Most = 2 * MaxChannels; // that it can fall in a glide: phases stay positive
        // The lead is reduced to its fraction, so -0.25 becomes 0.75. Changes of lag and lead
        // within the part go into the increment.
        Generator.Render(curve, Phase + phaseLag.Value + lead - std::floor(lead) + Most,
                         PhaseIncrement + phaseLag.Step + i * difference.Step, count);
        // Maps -1 to 1 onto 0 to 1. With a sign of 1 the shape is turned over, so an input of 1
        // gives 0.
        for (int k = 0; k < count; k++)
            curve[k] = curve[k] * float(0.5 - sign[k]) + 0.5f;
        // With on * share at 0.25, a curve of 0.8 and a level of 0.4 give 0.7.
        for (int k = 0; isFollowing && k < count; k++)
            curve[k] += float(on[k] * share[k] * (level[k] - curve[k]));
    }
    return curveCount;
}

// Mean over the channels.
void ZarvexAudioEffectPlugin::MeasurePower(float** inputs, float* power, int count)
{
    float* equalized = curveBuffers[MaxChannels - 1]; // needed for its curve only later
    bool equalizes = followerEqEnabled;
    ZeroVector(power, count);
    int channels = sideChain ? GetSideChainChannelCount() : ChannelCount;
    for (int i = 0; i < channels; i++) {
        const float* source = inputs[i + (sideChain ? MaxChannels : 0)];
        if (equalizes) {
            followerEq.Process(followerEqBanks[i], source, equalized, count);
            source = equalized;
        }
        for (int k = 0; k < count; k++)
            power[k] += source[k] * source[k];
    }
    ScaleVector(power, count, 1.0f / channels);
}

// Share of the level that counts as the highest.
void ZarvexAudioEffectPlugin::FollowLevel(float** inputs, float* power, int count)
{
    MeasurePower(inputs, power, count);
    followerProcessor.Process(followerState, power, count);
    powers.Process(power, count);
    powers.Advance(count);
}

void ZarvexAudioEffectPlugin::ProcessOutput(const FilterStage::Block& block)
{
    FilterStage::Saturate(block, finalCurve);
    FilterStage::RemoveOffset(block, finalStates);
    ApplyGain(outputLevel, block.Channels, block.ChannelCount, block.Length);
    outputLevel.Advance(block.Length);
    if (infos[Clipping].Switch.Value)
        FilterStage::ClipChannels(block);
}

void ZarvexAudioEffectPlugin::MixDryWet(float** dry, float** wet, int count)
{
    OxGlide share = mix;
    // Advanced before the early return, so that the member keeps pace with the part either way.
    mix.Advance(count);
    if (share.IsConstant() && share.Value == 1)
        return;
    for (int i = 0; i < ChannelCount; i++)
        for (int k = 0; k < count; k++)
            wet[i][k] = float(wet[i][k] * share[k] + dry[i][k] * (1 - share[k]));
}
