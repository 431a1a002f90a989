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

// Whether each character is another filter.
bool IsDrawn(int type)
{
    return OxGeneralizedFilter::Uses(type, OxGeneralizedFilter::Character) &&
           !OxGeneralizedFilter::Uses(type, OxGeneralizedFilter::CharacterRange);
}
} // namespace

FilterStage::FilterStage()
{
    driveCurve.Setup(6, 0);
    outputCurve.Setup(6, 0);
}

void FilterStage::Reset(int channels, double sampleRate)
{
    for (int i = 0; i < channels; i++)
        states[i].Reset(sampleRate);
    Silence();
    share = -1;
    lastType = -1;
}

void FilterStage::Silence()
{
    for (OxGeneralizedFilter::ChannelState& state : states)
        state.Forget();
    for (auto& channel : offsetStates)
        for (OxIIRState& state : channel)
            state.Release();
    inputShare = 1;
}

void FilterStage::StartGlides(int length)
{
    frequencies = GetSweep(Frequency, 1.5, length);
    resonances = GetSweep(Resonance, 0.5, length);
    gains = GetSweep(Gain, 48, length);
    characters = GetSweep(Character, 0.5, length);
    double lowest, lastLowest;
    Infos[Trim].GetRamp(length, lowest, lastLowest);
    trim.Move({lowest, 1}, {lastLowest, 1}, length);
    if (inputShare == 1) // each filter is heard before the next one starts
        seed = (characters.Low + characters.High) * 0.5;
    StartDrive(length);
    StartSaturation(outputCurve, Infos[Saturation], length);
    outputLevel = OxAudioEffectPlugin::ComputeGainRamp(Infos[OutputGain], length);
}

void FilterStage::Process(const Block& block)
{
    if (share < 0)
        share = Enabled;
    if (!IsHeard())
        return;
    float dry[MaxChannels][MaxBlock];
    bool fades = share != Enabled;
    for (int i = 0; fades && i < block.ChannelCount; i++)
        CopyVector(dry[i], block.Channels[i], block.Length);

    StartFilter();
    ProcessDrive(block);
    FadeIn(block);
    ProcessFilter(block);
    Saturate(block, outputCurve);
    RemoveOffset(block, offsetStates);
    OxAudioEffectPlugin::ApplyGain(outputLevel, block.Channels, block.ChannelCount, block.Length);
    outputLevel.Advance(block.Length);
    if (Infos[Clip].Switch.Value)
        ClipChannels(block);
    FadeToType(block);
    if (fades)
        FadeOver(block, dry);
}

// Another filter starts from silence and takes over from the last sample of the one before it.
void FilterStage::StartFilter()
{
    int type = Infos[Type].Enumeration.Value;
    if (type == lastType && (lastSeed == seed || !IsDrawn(type)))
        return;
    bool isFirst = lastType < 0;
    typeShare = isFirst ? 1 : 0;
    inputShare = isFirst && share > 0 ? 1 : 0;
    lastType = type;
    lastSeed = seed;
    for (OxGeneralizedFilter::ChannelState& state : states)
        state.Forget();
    std::copy_n(lastOutputs, MaxChannels, fadeStarts);
}

// A filter that starts from silence amid the sound would repeat the jump, a delay later each time.
void FilterStage::FadeIn(const Block& block)
{
    double step = 1 / (FadeTime * block.SampleRate);
    for (int k = 0; k < block.Length && inputShare < 1; k++) {
        inputShare = std::min(inputShare + step, 1.0);
        for (int i = 0; i < block.ChannelCount; i++)
            block.Channels[i][k] *= float(inputShare * inputShare * (3 - 2 * inputShare));
    }
}

void FilterStage::FadeToType(const Block& block)
{
    double step = 1 / (TypeFadeTime * block.SampleRate);
    for (int k = 0; k < block.Length && typeShare < 1; k++) {
        typeShare = std::min(typeShare + step, 1.0);
        for (int i = 0; i < block.ChannelCount; i++)
            block.Channels[i][k] = float(fadeStarts[i] + typeShare * (block.Channels[i][k] - fadeStarts[i]));
    }
    for (int i = 0; i < block.ChannelCount; i++)
        lastOutputs[i] = block.Channels[i][block.Length - 1];
}

void FilterStage::FadeOver(const Block& block, const float (*dry)[MaxBlock])
{
    double step = (Enabled ? 1 : -1) / (FadeTime * block.SampleRate);
    for (int k = 0; k < block.Length; k++) {
        share = std::clamp(share + step, 0.0, 1.0);
        for (int i = 0; i < block.ChannelCount; i++)
            block.Channels[i][k] = float(dry[i][k] + share * (block.Channels[i][k] - dry[i][k]));
    }
    if (!IsHeard()) {
        Silence();
        lastType = -1;
    }
}

void FilterStage::StartDrive(int length)
{
    double drive, lastDrive, mode, lastMode;
    Infos[Drive].GetRamp(length, drive, lastDrive);
    Infos[DriveMode].GetRamp(length, mode, lastMode);
    auto glide = [&](auto getValue) {
        return OxGlide(getValue(drive, mode), getValue(lastDrive, lastMode), length);
    };
    driveLevel = glide([](double d, double) { return std::pow(10, d); }); // up to 20 dB
    driveCurve.Wet = glide([](double d, double) { return std::min(3 * d, 1.0); });
    driveCurve.Dry = glide([](double d, double) { return 1 - std::min(3 * d, 1.0); });
    driveCurve.Asymmetry = glide([](double d, double m) { return (2 - 3 * m) * d + 1; });
}

void FilterStage::ProcessDrive(const Block& block)
{
    if (IsOff(driveCurve))
        return;
    if (driveLevel.IsConstant())
        for (int i = 0; i < block.ChannelCount; i++)
            ScaleVector(block.Channels[i], block.Length, (float)driveLevel.Value);
    else
        OxAudioEffectPlugin::ApplyGain(driveLevel, block.Channels, block.ChannelCount, block.Length);
    driveLevel.Advance(block.Length);
    Saturate(block, driveCurve);
    ClipChannels(block);
}

void FilterStage::ProcessFilter(const Block& block)
{
    OxGeneralizedFilter::BlockContext context;
    context.SampleCount = block.Length;
    context.SampleRate = block.SampleRate;
    context.FilterType = Infos[Type].Enumeration.Value;
    context.UpdateInterval = 16 >> Infos[Quality].Enumeration.Value;
    context.FrequencySweep = frequencies;
    context.ResonanceSweep = resonances;
    context.GainSweep = gains;
    context.CharacterSweep = characters;
    if (IsDrawn(lastType))
        context.CharacterSweep = {lastSeed, 0, lastSeed, 0};
    context.ControlCurve = block.Scratch;
    context.ChannelCount = block.CurveCount > 1 ? 1 : block.ChannelCount;

    for (int i = 0; i < block.CurveCount; i++) {
        CopyVector(block.Scratch, block.Curves[i], block.Length);
        trim.Process(block.Scratch, block.Length);
        context.Inputs = context.Outputs = block.Channels + i;
        context.ChannelStates = states + i;
        context.Filter = filters + i;
        OxGeneralizedFilter::BlockProcessor::Process(context);
    }
    trim.Advance(block.Length);
    for (OxGeneralizedFilter::Sweep* sweep : {&frequencies, &resonances, &gains, &characters}) {
        sweep->Low += block.Length * sweep->LowStep;
        sweep->High += block.Length * sweep->HighStep;
    }
}

// The values between which the curve moves a parameter. A range below 0 swaps them.
OxGeneralizedFilter::Sweep FilterStage::GetSweep(int parameter, double reach, int length)
{
    OxParameterInfo& centre = Infos[parameter];
    double start, end, range, lastRange;
    centre.GetRamp(length, start, end);
    Infos[parameter + 1].GetRamp(length, range, lastRange);
    auto getGlide = [&](double side) {
        auto getBound = [&](double value, double distance) {
            return std::clamp(value + side * reach * distance, centre.Float.Min, centre.Float.Max);
        };
        return OxGlide(getBound(start, range), getBound(end, lastRange), length);
    };
    const OxGlide low = getGlide(-1), high = getGlide(1);
    return {low.Value, low.Step, high.Value, high.Step};
}

bool FilterStage::HasRange() const
{
    bool hasRange = false;
    for (int range : {FrequencyRange, ResonanceRange, GainRange, CharacterRange})
        hasRange |= Infos[range].Has(OxParameterInfo::InUse) && Infos[range].Float.Value != 0;
    return Enabled && hasRange;
}

bool FilterStage::IsModulated() const
{
    return IsHeard() && !(frequencies.IsConstant() && resonances.IsConstant() && gains.IsConstant() &&
                          characters.IsConstant());
}

void FilterStage::StartSaturation(OxSaturationCurve& curve, OxParameterInfo& amount, int length)
{
    double start, end;
    amount.GetRamp(length, start, end);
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
