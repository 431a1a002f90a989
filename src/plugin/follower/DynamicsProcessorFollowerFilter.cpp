/*
 * Filters a side chain signal in up to five stages: weighting, upper limit, lower limit, equalizer
 * and phase network. SetSampleRate designs all but the two limits, and has to run before filtering
 * and again after AllPassNetwork changes. The filter states lie in Channel, so each signal needs
 * one of its own and its blocks must come in order.
 */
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

// clang-format off
constexpr struct {
    double frequency, q;
} PhaseNetworks[][8] = {
    {{11629.519168, 0.089854}, {14284.124297, 0.186869}, {13678.52373, 0.282245}, {16529.744963, 0.106929},
     {10391.091572, 0.365443}, {15265.468762, 0.432385}, {72.411621, 0.289566}, {222.787805, 0.342432}},
    {{3653.41648, 0.581283}, {5442.672761, 0.558864}, {14245.116716, 0.410442}, {18588.652068, 0.356319},
     {90.659485, 0.26767}, {313.151032, 0.308785}, {3269.131597, 0.781633}, {3217.662235, 0.936966}},
    {{3586.494248, 0.576997}, {5114.922844, 0.549216}, {13956.144219, 0.407778}, {18717.670741, 0.344937},
     {88.003961, 0.278659}, {296.397423, 0.332946}, {3450.337761, 0.764502}, {3492.548474, 0.966604}},
    {{3841.563842, 0.573919}, {4423.872157, 0.555974}, {13864.172427, 0.427956}, {18558.467804, 0.348683},
     {202.512405, 0.237361}, {592.129864, 0.440726}, {3045.122682, 0.791918}, {3797.800371, 0.986079}},
};
// clang-format on

void PassThrough(OxAudioFilters::Filter<double>& filter)
{
    // With b0 alone left, the output equals the input.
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
        // An exponent of 1.973123 gives about 94 Hz, and 3.805944 about 6.4 kHz.
        double frequency = std::pow(10.0, weighting.frequencyExponent);
        // A filter above half the sample rate can't be designed. At 8000 Hz this concerns the 6.4
        // kHz shelf; its stage stays in the cascade but does nothing.
        if (frequency > sampleRate / 2)
            PassThrough(prefilter.filters[i]);
        else
            prefilter.filters[i].Design(weighting.type, weighting.gain, frequency, sampleRate, weighting.q);
    }
    // Clamped because it picks one of the four rows of the table.
    DesignAllPassNetwork(sampleRate, std::clamp(AllPassNetwork, 0, 3));
    SideChainEq.Prepare(sampleRate);
}

void OxDynamicsProcessorFollower::DesignAllPassNetwork(double sampleRate, int row)
{
    for (int i = 0; i < 8; i++)
        phaseNetwork[i].Design(OxAudioFilters::AllPass, 0, PhaseNetworks[row][i].frequency, sampleRate,
                               PhaseNetworks[row][i].q);
}

void OxDynamicsProcessorFollower::FilterSideChain(Channel& channel, const float* input, float* output,
                                                  int count)
{
    // Points to input until a stage has run, then to output, so later stages work in place and
    // those turned off cost no copy.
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
    // Longer blocks are cut to fit the arrays on the stack: 600 samples run as 256, 256 and 88.
    constexpr int Longest = 256;
    constexpr float Half = 0.70710678f; // sine and cosine of 45 degrees
    float a[Longest], b[Longest];
    for (int done = 0; done < count; done += Longest) {
        int n = std::min(count - done, Longest);
        // Reads the whole piece before any of its output is written, so both may be the same
        // buffer.
        OxAudioFilters::ProcessCascadePair(phaseNetwork, channel.phaseNetwork, input + done, a, b, n);
        // Adds up the sizes along a, b and the two diagonals between them. For a sine of amplitude
        // 1, a = 1 and b = 0 give 2.414 * 0.3536 = 0.854, and 22.5 degrees further on it is 0.924.
        // The result stays between these two through the cycle, where a alone would fall to 0.
        for (int i = 0; i < n; i++)
            output[done + i] = (std::fabs(a[i] + b[i]) * Half + std::fabs(a[i] - b[i]) * Half +
                                std::fabs(a[i]) + std::fabs(b[i])) *
                               0.35355339f;
    }
}
