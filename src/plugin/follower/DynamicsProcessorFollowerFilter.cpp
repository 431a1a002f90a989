#include "plugin/follower/DynamicsProcessorFollower.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

namespace {
struct Weighting {
    int type;
    double frequencyExponent; // of 10 Hz
    double q, gain;           // dB
};

constexpr Weighting Weightings[] = {
    {OxAudioFilters::HighPass, 1.973123, 0.273167, 0},
    {OxAudioFilters::LowShelf, 1.347759, 0.457839, -17.494531},
    {OxAudioFilters::Peak, 3.137128, 2.248291, -3},
    {OxAudioFilters::HighShelf, 3.805944, 0.41, 13.152},
};

constexpr struct {
    double frequency, q;
} PhaseNetwork[] = {
    {11629.519168, 0.089854}, {14284.124297, 0.186869}, {13678.52373, 0.282245}, {16529.744963, 0.106929},
    {10391.091572, 0.365443}, {15265.468762, 0.432385}, {72.411621, 0.289566},   {222.787805, 0.342432},
};

void PassThrough(OxAudioFilters::Filter<double>& filter)
{
    filter.b0 = 1;
    filter.b1 = filter.b2 = filter.negA1 = filter.negA2 = 0;
}

void Filter(const OxAudioFilters::Filter<double>& filter, OxIIRState& state, const float* input,
            float* output, int count)
{
    OxAudioFilters::Channel channel = {&state, input, output};
    OxAudioFilters::ProcessSections(&filter, 1, &channel, 1, count);
}
} // namespace

void OxDynamicsProcessorFollower::SetSampleRate(double sampleRate)
{
    prefilter.stageCount = 4;
    for (int i = 0; i < 4; i++) {
        const Weighting& weighting = Weightings[i];
        double frequency = std::pow(10.0, weighting.frequencyExponent);
        if (frequency > sampleRate / 2)
            PassThrough(prefilter.filters[i]);
        else
            prefilter.filters[i].Design(weighting.type, weighting.gain, frequency, sampleRate, weighting.q);
    }
    for (int i = 0; i < 8; i++)
        phaseNetwork[i].Design(OxAudioFilters::AllPass, 0, PhaseNetwork[i].frequency, sampleRate,
                               PhaseNetwork[i].q);
    SideChainEq.Prepare(sampleRate);
}

void OxDynamicsProcessorFollower::FilterSideChain(Channel& channel, const float* input, float* output,
                                                  int count)
{
    const float* source = input;
    if (DynamicsPsychoAcousticPrefiltering) {
        OxAudioFilters::ProcessCascade(prefilter, channel.prefilter, source, output, count);
        source = output;
    }
    if (lowPassActive) {
        Filter(lowPass, channel.lowPass, source, output, count);
        source = output;
    }
    if (highPassActive) {
        Filter(highPass, channel.highPass, source, output, count);
        source = output;
    }
    if (SideChainEqEnabled) {
        SideChainEq.Process(channel.equalizer, source, output, count);
        source = output;
    }
    if (ThreePhaseFiltering)
        ProcessPhaseNetwork(channel, source, output, count);
    else if (source != output)
        CopyVector(output, source, count);
}

// The mean size of the signal seen from four directions, 45 degrees apart: an envelope without ripple.
void OxDynamicsProcessorFollower::ProcessPhaseNetwork(Channel& channel, const float* input, float* output,
                                                      int count) const
{
    constexpr int Longest = 256;
    constexpr float Half = 0.70710678f; // sine and cosine of 45 degrees
    float a[Longest], b[Longest];
    for (int done = 0; done < count; done += Longest) {
        int n = std::min(count - done, Longest);
        OxAudioFilters::ProcessCascadePair(phaseNetwork, channel.phaseNetwork, input + done, a, b, n);
        for (int i = 0; i < n; i++)
            output[done + i] = (std::fabs(a[i] + b[i]) * Half + std::fabs(a[i] - b[i]) * Half +
                                std::fabs(a[i]) + std::fabs(b[i])) *
                               0.35355339f;
    }
}
