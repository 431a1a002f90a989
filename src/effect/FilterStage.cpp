#include "effect/FilterStage.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double Nothing = 1e-20;      // amounts up to here switch a step off
constexpr double FadeTime = 0.01;      // s, when a stage is switched
constexpr double TypeFadeTime = 0.003; // s, from the last sample of one type of filter to the next type

bool IsOff(const OxSaturationCurve& curve)
{
    return curve.Wet.IsConstant() && curve.Wet.Value <= Nothing;
}
} // namespace

FilterStage::FilterStage()
{
    DriveCurve.Setup(6, 0);
    OutputCurve.Setup(6, 0);
}

void FilterStage::Reset(int channels, double sampleRate)
{
    for (int i = 0; i < channels; i++)
        States[i].Reset(sampleRate);
    Silence();
    Share = -1;
    LastType = -1;
}

void FilterStage::Silence()
{
    for (OxGeneralizedFilter::ChannelState& state : States)
        state.Use(0, false);
    for (auto& channel : OffsetStates)
        for (OxIIRState& state : channel)
            state.Release();
}

void FilterStage::StartGlides(int length)
{
    Frequencies = GetSweep(Frequency, 1.5, length);
    Resonances = GetSweep(Resonance, 0.5, length);
    Gains = GetSweep(Gain, 48, length);
    Characters = GetSweep(Character, 0.5, length);
    StartDrive(length);
    StartSaturation(OutputCurve, Infos[Saturation], length);
    OutputLevel = OxAudioEffectPlugin::ComputeGainRamp(Infos[OutputGain], length);
}

void FilterStage::Process(const Block& block)
{
    if (Share < 0)
        Share = Enabled;
    if (!IsHeard())
        return;
    float dry[MaxChannels][MaxBlock];
    bool fades = Share != Enabled;
    for (int i = 0; fades && i < block.ChannelCount; i++)
        CopyVector(dry[i], block.Channels[i], block.Length);

    if (int type = Infos[Type].Enumeration.Value; type != LastType) {
        TypeShare = LastType < 0 ? 1 : 0;
        LastType = type;
        for (OxGeneralizedFilter::ChannelState& state : States)
            state.ForgetSections(); // they mean something else now
        std::copy_n(LastOutputs, MaxChannels, FadeStarts);
    }
    ProcessDrive(block);
    ProcessFilter(block);
    Saturate(block, OutputCurve);
    RemoveOffset(block, OffsetStates);
    OxAudioEffectPlugin::ApplyGain(OutputLevel, block.Channels, block.ChannelCount, block.Length);
    OutputLevel.Advance(block.Length);
    if (Infos[Clip].Switch.Value)
        ClipChannels(block);
    FadeToType(block);
    if (fades)
        FadeOver(block, dry);
}

void FilterStage::FadeToType(const Block& block)
{
    double step = 1 / (TypeFadeTime * block.SampleRate);
    for (int k = 0; k < block.Length && TypeShare < 1; k++) {
        TypeShare = std::min(TypeShare + step, 1.0);
        for (int i = 0; i < block.ChannelCount; i++)
            block.Channels[i][k] = float(FadeStarts[i] + TypeShare * (block.Channels[i][k] - FadeStarts[i]));
    }
    for (int i = 0; i < block.ChannelCount; i++)
        LastOutputs[i] = block.Channels[i][block.Length - 1];
}

void FilterStage::FadeOver(const Block& block, const float (*dry)[MaxBlock])
{
    double step = (Enabled ? 1 : -1) / (FadeTime * block.SampleRate);
    for (int k = 0; k < block.Length; k++) {
        Share = std::clamp(Share + step, 0.0, 1.0);
        for (int i = 0; i < block.ChannelCount; i++)
            block.Channels[i][k] = float(dry[i][k] + Share * (block.Channels[i][k] - dry[i][k]));
    }
    if (!IsHeard()) {
        Silence();
        LastType = -1;
    }
}

void FilterStage::StartDrive(int length)
{
    double drive, change, mode, modeChange;
    Infos[Drive].GetRamp(1, drive, change);
    Infos[DriveMode].GetRamp(1, mode, modeChange);
    auto glide = [&](auto getValue) {
        return OxGlide(getValue(drive, mode), getValue(drive + change, mode + modeChange), length);
    };
    DriveLevel = glide([](double d, double) { return std::pow(10, d); }); // up to 20 dB
    DriveCurve.Wet = glide([](double d, double) { return std::min(3 * d, 1.0); });
    DriveCurve.Dry = glide([](double d, double) { return 1 - std::min(3 * d, 1.0); });
    DriveCurve.Asymmetry = glide([](double d, double m) { return (2 - 3 * m) * d + 1; });
}

void FilterStage::ProcessDrive(const Block& block)
{
    if (IsOff(DriveCurve))
        return;
    if (DriveLevel.IsConstant())
        for (int i = 0; i < block.ChannelCount; i++)
            ScaleVector(block.Channels[i], block.Length, (float)DriveLevel.Value);
    else
        OxAudioEffectPlugin::ApplyGain(DriveLevel, block.Channels, block.ChannelCount, block.Length);
    DriveLevel.Advance(block.Length);
    Saturate(block, DriveCurve);
    ClipChannels(block);
}

void FilterStage::ProcessFilter(const Block& block)
{
    OxGeneralizedFilter::BlockContext context;
    context.SampleCount = block.Length;
    context.SampleRate = block.SampleRate;
    context.FilterType = Infos[Type].Enumeration.Value;
    context.UpdateInterval = 16 >> Infos[Quality].Enumeration.Value;
    context.FrequencySweep = Frequencies;
    context.ResonanceSweep = Resonances;
    context.GainSweep = Gains;
    context.CharacterSweep = Characters;
    context.FrequencyCurve = block.Scratch;
    context.ChannelCount = block.CurveCount > 1 ? 1 : block.ChannelCount;

    float trim = (float)Infos[Trim].GetFloat();
    for (int i = 0; i < block.CurveCount; i++) {
        CopyVector(block.Scratch, block.Curves[i], block.Length);
        if (trim > Nothing)
            OxNormalizeVector(block.Scratch, block.Scratch, block.Length, trim, 1);
        context.Inputs = context.Outputs = block.Channels + i;
        context.ChannelStates = States + i;
        context.Filter = Filters + i;
        OxGeneralizedFilter::BlockProcessor::Process(context);
    }
    for (OxGeneralizedFilter::Sweep* sweep : {&Frequencies, &Resonances, &Gains, &Characters}) {
        sweep->Low += block.Length * sweep->LowStep;
        sweep->High += block.Length * sweep->HighStep;
    }
}

// The values between which the curve moves a parameter. A range below 0 swaps them.
OxGeneralizedFilter::Sweep FilterStage::GetSweep(int parameter, double reach, int length)
{
    OxParameterInfo& centre = Infos[parameter];
    double value, change, range, rangeChange;
    centre.GetRamp(1, value, change);
    Infos[parameter + 1].GetRamp(1, range, rangeChange);
    auto getBound = [&](double at, double side) {
        double bound = value + at * change + side * reach * (range + at * rangeChange);
        return std::clamp(bound, centre.Float.Min, centre.Float.Max);
    };
    OxGlide low(getBound(0, -1), getBound(1, -1), length), high(getBound(0, 1), getBound(1, 1), length);
    return {low.Value, low.Step, high.Value, high.Step};
}

bool FilterStage::IsModulated() const
{
    return IsHeard() && !(Frequencies.IsConstant() && Resonances.IsConstant() && Gains.IsConstant() &&
                          Characters.IsConstant());
}

void FilterStage::StartSaturation(OxSaturationCurve& curve, OxParameterInfo& amount, int length)
{
    double start, change;
    amount.GetRamp(1, start, change);
    double end = start + change;
    curve.Wet = {start, end, length};
    curve.Dry = {1 - start, 1 - end, length};
    curve.Asymmetry = {start + 0.2, end + 0.2, length};
}

void FilterStage::Saturate(const Block& block, OxSaturationCurve& curve)
{
    if (IsOff(curve))
        return;
    for (int i = 0; i < block.ChannelCount; i++)
        curve.Process(block.Channels[i], block.Channels[i], block.Length);
    curve.Advance(block.Length);
}

void FilterStage::RemoveOffset(const Block& block, HighPassStates& states)
{
    OxAudioFilters::Channel channels[MaxChannels];
    for (int i = 0; i < block.ChannelCount; i++)
        channels[i] = {states[i], block.Channels[i], block.Channels[i]};
    OxAudioFilters::ProcessSections(block.HighPass, 2, channels, block.ChannelCount, block.Length);
}

void FilterStage::ClipChannels(const Block& block)
{
    for (int i = 0; i < block.ChannelCount; i++)
        OxClipVector(block.Channels[i], block.Length, -1, 1);
}
