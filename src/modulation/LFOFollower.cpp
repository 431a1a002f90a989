/*
 * Measures how loud a band of the input is and turns that into a Level of 0..1. At the start of a
 * cell Listen takes over changed parameters; then it sends the block in chunks through Detect,
 * which filters each channel, sums the squares and feeds the attack and release processor.
 * GetLevel maps the cell's peak, or in Direct mode its extremes, to the result. The parameters are
 * copied into Advanced and SideChain by TakeSettings, and UpdatePending tells the next cell that
 * the copies have changed and ApplySettings must run.
 */
#include "modulation/LFOFollower.h"

#include "dsp/Vectors.h"
#include "modulation/Settings.h"

#include <algorithm>
#include <cmath>

namespace {
// Sizes the stack buffers in Detect, so no caller may pass it a greater count.
constexpr int ChunkSize = 256;

void InitDecibels(OxParameterInfo& info, const OxString& name, double defaultValue)
{
    OxInitSetting(info, name, -120, 0, defaultValue, OxUnits::Decibels);
}

void InitFrequency(OxParameterInfo& info, const OxString& name, double defaultFrequency)
{
    OxInitSetting(info, name, std::log10(20), std::log10(20000), std::log10(defaultFrequency),
                  OxUnits::FrequencyLog);
}

double GetAmplitude(double decibels)
{
    return std::pow(10, decibels / 20);
}
} // namespace

OxLFOFollower::OxLFOFollower()
{
    OxInitSetting(Attack, "Follower - Attack", 0, 1, 0.01, OxUnits::TimeMS, 1);
    OxInitSetting(Release, "Follower - Release", 0, 1, 0.1, OxUnits::TimeMS, 1);
    OxInitSetting(Hold, "Follower - Hold", 0, 1, 0, OxUnits::TimeMS, 1);
    OxInitSetting(RMSLength, "Follower - RMS length", 0, 0.01, 0, OxUnits::TimeMS, 1);
    InitDecibels(LevelMin, "Follower - Level min", -50);
    InitDecibels(LevelMax, "Follower - Level max", 0);
    OxInitSetting(Threshold, "Follower - Threshold", 0, 1, 0.025, OxUnits::SummedPower);
    InitFrequency(BandpassMin, "Follower - Bandpass min", 20);
    InitFrequency(BandpassMax, "Follower - Bandpass max", 20000);
    BandpassQ.InitFloat("Follower - Bandpass Q", OxString(), OxString(), 0.05, 10, std::sqrt(0.5), "{0.2}");
    BandpassQ.Scale = 2;
    Reset();
}

void OxLFOFollower::Reset()
{
    Projection.Reset();
    OxResetSettings({&Attack, &Release, &Hold, &RMSLength, &LevelMin, &LevelMax, &Threshold, &BandpassMin,
                     &BandpassMax, &BandpassQ});
    Maximize = false;
    FollowerMode = OxLFOFollowerMode::Logarithmic;
    Level = 0;
    ResetDetector();
}

void OxLFOFollower::ResetDetector()
{
    // Everything but the sample rate returns to its default, since the rate comes from
    // InitProcessing and not from a document.
    Advanced = {.SampleRate = Advanced.SampleRate};
    Processor.ResetShapes();
    SideChain.EnabledSideChain = true; // the band
    SideChain.DynamicsPsychoAcousticPrefiltering = SideChain.ThreePhaseFiltering = false;
    SideChain.SideChainEqEnabled = false;
    SideChain.SideChainEq.ResetBands();
    SideChain.SideChainEq.Update();
    UpdatePending = true;
}

void OxLFOFollower::InitProcessing(double sampleRate)
{
    Advanced.SampleRate = sampleRate;
    SideChain.SetSampleRate(sampleRate);
    filters.Reset();
    // Reserved here so that Detect can add a filter for each new channel without allocating while
    // audio runs.
    filters.EnsureCapacity(MaxChannels);
    Level = 0;
    State = {};
    // At 48000 Hz this is room for 4800 values. Store limits the RMS length to the same
    // LongestWindow.
    State.Window.Reserve(LongestWindow * sampleRate);
    ApplySettings();
}

void OxLFOFollower::TakeSettings()
{
    // Raises the flag only for a real difference, so cells with steady parameters cost no
    // recalculation.
    auto take = [this](double& setting, double value) {
        if (setting == value)
            return;
        setting = value;
        UpdatePending = true;
    };
    take(Advanced.Attack, Attack.GetFloat());
    take(Advanced.Release, Release.GetFloat());
    take(Advanced.PeakHold, Hold.GetFloat());
    take(Advanced.RMSLength, RMSLength.GetFloat());
    // Documents round the parameters, which is no change of the frequencies that they hold as well.
    auto takeFrequency = [&](double& setting, const OxParameterInfo& parameter) {
        double value = std::pow(10, parameter.GetFloat());
        // A parameter of 2.9999999 gives 999.9998 Hz, which is within a millionth of 1000, so a
        // held 1000 stays. The negated comparison also replaces a setting that is NaN.
        if (!(std::fabs(value - setting) <= 1e-6 * setting))
            take(setting, (float)value); // which documents hold exactly
    };
    takeFrequency(SideChain.SideChainMinF, BandpassMin);
    takeFrequency(SideChain.SideChainMaxF, BandpassMax);
    take(SideChain.SideChainResonance, BandpassQ.GetFloat());
    take(SideChain.SideChainMaxQ, BandpassQ.GetFloat());
}

void OxLFOFollower::ApplySettings()
{
    SideChain.UpdateSideChainFilter(Advanced.SampleRate);
    Processor.Update(Advanced);
    Processor.PrepareBlock(State);
}

void OxLFOFollower::Listen(const OxModulationBlock& block, float* const* inputs)
{
    if (block.StartsCell) {
        TakeSettings();
        // The flag is cleared before the work, so a change that arrives meanwhile raises it again
        // and is applied in the next cell.
        if (UpdatePending.exchange(false))
            ApplySettings();
        peak = 0;
        // Starting from a sample and not from 0 keeps 0 out of the range of a signal that doesn't
        // reach it. The block needs at least one channel and one sample.
        lowest = highest = inputs[0][0];
    }
    // Holds MaxChannels pointers, which the block's channel count must not exceed.
    float* chunk[MaxChannels];
    for (int start = 0; start < block.Length; start += ChunkSize) {
        for (int i = 0; i < block.ChannelCount; i++)
            chunk[i] = inputs[i] + start;
        // A block of 600 samples is handled as 256, 256 and 88.
        Detect(chunk, block.ChannelCount, std::min(ChunkSize, block.Length - start));
    }
    Level = GetLevel();
}

void OxLFOFollower::Detect(const float* const* inputs, int channelCount, int count)
{
    while (filters.GetCount() < channelCount)
        filters.Add({});
    float channel[ChunkSize], power[ChunkSize] = {};
    for (int i = 0; i < channelCount; i++) {
        SideChain.FilterSideChain(filters[i], inputs[i], channel, count);
        // The last sample is enough to look at, since a filter whose state is broken goes on
        // giving broken output.
        if (!std::isfinite(channel[count - 1])) // the input was broken; the filter isn't to stay so
            filters[i] = {};
        float low, high;
        MinMaxOfVector(channel, count, &low, &high);
        lowest = std::min(lowest, low);
        highest = std::max(highest, high);
        MultiplyAccumulateSSE(power, channel, channel, count);
    }
    // Direct mode needs just the extremes gathered above, so the detector rests and peak stays 0.
    if (FollowerMode == OxLFOFollowerMode::Direct)
        return;
    // Compared before the division by the channel count, because the threshold applies to the sum.
    if (Maximize)
        for (int i = 0; i < count; i++)
            power[i] = power[i] >= Threshold.GetFloat();
    ScaleVector(power, count, 1.0f / channelCount);
    Processor.Process(State, power, count);
    peak = std::max(peak, State.BlockPeak);
}

double OxLFOFollower::GetLevel() const
{
    // The range spans at least 1 dB, even if the parameters cross, so the divisions below can't
    // meet zero.
    double min = LevelMin.GetFloat(), max = std::max(min + 1, LevelMax.GetFloat());
    double low = GetAmplitude(min), high = GetAmplitude(max);
    double share = std::clamp((peak - low) / (high - low), 0.0, 1.0);
    // With the range -50..0 dB, a peak of 0.1 (-20 dB) gives 0.6 in Logarithmic mode, about 0.097
    // in Linear and 0.31, its root, in Squared.
    switch (FollowerMode) {
    case OxLFOFollowerMode::Squared:
        return std::sqrt(share);
    case OxLFOFollowerMode::Logarithmic:
        // Clamping to low first keeps the logarithm away from a peak of 0.
        return (20 * std::log10(std::clamp(peak, low, high)) - min) / (max - min);
    case OxLFOFollowerMode::Direct: // of a control signal
        // Takes the middle of the cell's swing: -low leads to 0 and high to 1, so small offsets
        // around zero still count.
        return std::clamp(((lowest + highest) / 2 + low) / (high + low), 0.0, 1.0);
    }
    return share;
}

void OxLFOFollower::Store(const OxStoreContext& context)
{
    Projection.Store(context);
    OxStoreSettings(context, {{"Attack", Attack},
                              {"Release", Release},
                              {"Hold", Hold},
                              {"LevelMin", LevelMin},
                              {"LevelMax", LevelMax},
                              {"Threshold", Threshold},
                              {"BandPassMin", BandpassMin},
                              {"BandPassMax", BandpassMax},
                              {"BandPassQ", BandpassQ}});
    context.Store("RMSLength", RMSLength.Float.Value, 0.01); // editors go further than the host
    context.Store("Maximize", Maximize, false);
    // The fallback is Linear here, while Reset chooses Logarithmic; the RMS length likewise has
    // 0.01 here and 0 there.
    OxStoreMode<OxLFOFollowerMode>(context, "FollowerMode", FollowerMode, OxLFOFollowerMode::Linear);

    if (!context.IsSaving()) {
        RMSLength.Float.Value = std::clamp<double>(RMSLength.Float.Value, 0.0, LongestWindow);
        // Clears what an earlier document left in the detector, in case this one has no "Advanced"
        // part.
        ResetDetector();
    }
    // Comes before StoreDetector, so that a saved "Advanced" part agrees with the parameters.
    TakeSettings();
    if (context.IsSaving() || context.GetItem().HasSubItem("Advanced"))
        StoreDetector(context.GetSubContext("Advanced"));
}

void OxLFOFollower::StoreDetector(const OxStoreContext& context)
{
    Advanced.Store(context);
    auto storeShape = [&](const char* name, OxEnvelope& shape) {
        if (context.IsSaving() || context.GetItem().HasSubItem(name))
            shape.Store(context.GetSubContext(name));
    };
    storeShape("CustomAttackShape", Processor.AttackShape);
    storeShape("CustomReleaseShape", Processor.ReleaseShape);
    SideChain.StoreSettings(context, true);
    // Loading may have switched the band filter off, but Detect relies on it.
    SideChain.EnabledSideChain = true;
    // A frequency just read that matches its parameter within a millionth keeps the document's
    // exact value.
    TakeSettings(); // where the parameters say otherwise
}
