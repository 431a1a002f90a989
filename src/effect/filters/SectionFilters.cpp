/*
 * Turns parameters into chains of second-order sections and runs them over the channels, one or
 * two at a time. Arrange differs between the filters in series, while Filter_Multi does the design
 * and the processing for them. Formants run two band passes side by side and add the results. Both
 * kinds convert the memory with Rest or Move before the kernel runs, and both go through
 * RunChannels, which handles unclipped blocks.
 */
#include "effect/filters/SectionFilters.h"

#include "dsp/SectionKernel.h"

#include <cmath>

using namespace OxAudioFilters;
using Parameters = OxGeneralizedFilter::FilterParameters;
using Block = OxGeneralizedFilter::Block;

// A moving block of up to MaxInterval samples goes to the kernel in one piece.
static_assert(OxGeneralizedFilter::MaxInterval <= SectionKernel::MaxMovingLength);

namespace {
Channel GetChannel(const Block& block, int c)
{
    return {block.States[c].Sections, block.Inputs[c] + block.Start, block.Outputs[c] + block.Start};
}

// Without clipping, sections run on a signal so much quieter that they never clip. A power of two changes no
// digit of it.
constexpr float Quietness = 0x1p-60f;

void Scale(const Block& block, float factor)
{
    for (int c = 0; c < block.ChannelCount; c++) {
        // The memory is scaled along with the samples, or the sections would continue from a
        // signal of another level. The second call brings both back.
        for (OxIIRState& section : block.States[c].Sections)
            for (int i = 0; i < 3; i++) // what follows is no signal
                section.history[i] *= factor;
        Channel channel = GetChannel(block, c);
        for (int i = 0; i < block.Length; i++) { // what isn't a number would stay in the memory
            float x = channel.source[i];
            channel.destination[i] = std::isfinite(x) ? x * factor : 0;
        }
    }
}

// Calls run(channels, how many) for one or two channels at a time.
template <class Run>
void RunChannels(Block block, int most, Run run)
{
    if (!block.Clipped) {
        Scale(block, Quietness);
        // The quiet copy lies in the outputs, and the inputs themselves stay unscaled.
        block.Inputs = block.Outputs;
    }
    for (int c = 0; c < block.ChannelCount; c += most) {
        int together = std::min(most, block.ChannelCount - c);
        // Five channels run as 0 and 1, 2 and 3, then 4 alone. For a single one both entries are
        // the same, so the second is valid but not counted.
        Channel channels[2] = {GetChannel(block, c), GetChannel(block, c + together - 1)};
        run(channels, together);
    }
    if (!block.Clipped)
        Scale(block, 1 / Quietness);
}
} // namespace

// Chains

void OxSectionChain::AddCascade(int type, int length, const Parameters& p)
{
    const double* q = GetButterworthQ(length);
    // The first section alone takes the resonance: 0.7071 leaves its Q about as it is, 1.4142
    // doubles it.
    for (int i = 0; i < length; i++)
        sections[count++] = {type, p.Frequency, i ? q[i] : q[0] * (p.Resonance * 1.41421356234619), p.Gain};
}

void OxSectionChain::AddPeaks(SeriesType series, Parameters p, double factor)
{
    double base = p.Frequency, limit = 0.499 * p.SampleRate;
    // Fills the chain whatever the frequency, so the number of sections stays the same while
    // parameters move.
    while (count < MaxSections) {
        Add(Peak, p);
        // `count` already includes the peak just added, and any sections from before this call.
        double next = series == Octaves ? p.Frequency * 2 : base * (count + 1);
        if (next < limit) {
            // For multiples the Q goes a tenth of the way to 20, from 2 to 3.8. Peaks after the
            // first get at least 2.
            double q = series == Octaves ? p.Resonance : p.Resonance + (20 - p.Resonance) * 0.1;
            p.Resonance = std::max(q, 2.0);
            p.Frequency = next;
            p.Gain *= factor;
        } else {
            // What would lie too high is parked with 0 dB. At 48000 Hz, octaves from 5000 Hz give
            // 5000, 10000 and 20000, and the rest wait at 23952.
            p.Frequency = limit;
            p.Gain = 0;
        }
    }
}

void OxSectionChain::AddPeaksBelow(SeriesType series, Parameters p)
{
    // A character of 0 starts at half the frequency without fading, 1 at a quarter with each gain
    // 0.7 of the last.
    p.Frequency /= 2 * p.Character + 2;
    AddPeaks(series, p, 1 - 0.3 * p.Character);
}

// Filters in series

void Filter_Multi::SetParameters(const Parameters& parameters)
{
    OxSectionChain chain;
    Arrange(chain, parameters);
    count = chain.count;
    for (int i = 0; i < count; i++) {
        const OxSectionChain::Section& section = chain.sections[i];
        sections[i].Design(section.type, section.gain, section.frequency, parameters.SampleRate, section.q);
    }
}

void Filter_Multi::ProcessBlock(const Block& block)
{
    // Has to precede the run: the memory must fit the coefficients that are about to use it.
    for (int c = 0; c < block.ChannelCount; c++)
        block.States[c].Rest(sections, count);
    RunChannels(block, 2, [&](const Channel* channels, int together) {
        ProcessClippedSections(sections, count, channels, together, block.Length);
    });
}

void Filter_Multi::ProcessMoving(Block block, const Parameters* points, int pointCount, int interval)
{
    MovingSection moving[OxSectionChain::MaxSections];
    OxSectionChain chain;
    for (int k = 0; k < pointCount; k++) {
        // The chain is reused, and without this the sections of the next point would go behind
        // those of the last.
        chain.count = 0;
        Arrange(chain, points[k]);
        for (int i = 0; i < chain.count; i++) {
            moving[i].frequency[k] = chain.sections[i].frequency;
            moving[i].q[k] = chain.sections[i].q;
            moving[i].gain[k] = chain.sections[i].gain;
        }
    }
    // Types and count come from the last point and the sample rate from the first, so the points
    // have to agree in these.
    count = chain.count;
    for (int i = 0; i < count; i++)
        moving[i].Design(chain.sections[i].type, points->SampleRate, pointCount);
    // Move converts the sections in use, which this call sets.
    UseStates(block);
    for (int c = 0; c < block.ChannelCount; c++)
        block.States[c].Move();
    RunChannels(block, 2, [&](const Channel* channels, int together) {
        SectionKernel::RunMoving({moving, count, interval, {channels[0], channels[1]}}, together,
                                 block.Length);
    });
}

void Filter_Multi::Arrange(OxSectionChain& chain, const Parameters& parameters) const
{
    chain.AddCascade(kind, order, parameters);
}

void Filter_BiQuad::Arrange(OxSectionChain& chain, const Parameters& parameters) const
{
    chain.Add(kind, parameters);
}

void Filter_Harmonics::Arrange(OxSectionChain& chain, const Parameters& parameters) const
{
    // With a sign of -1 boosts and cuts alternate: 12 dB and a character of 0.25 give 12, -6, 3.
    chain.AddPeaks(series, parameters, sign * std::sqrt(parameters.Character));
}

void Filter_Scream::Arrange(OxSectionChain& chain, const Parameters& parameters) const
{
    Parameters edge = parameters;
    // The gain belongs to the peaks, not to the cascade.
    edge.Gain = 0;
    chain.AddCascade(kind, order, edge);
    chain.AddPeaksBelow(series, parameters);
}

void Filter_BandScream::Arrange(OxSectionChain& chain, const Parameters& parameters) const
{
    Parameters edge = parameters;
    edge.Gain = 0;
    chain.AddCascade(kind, order, edge);
    // With an edge at 1000 Hz, this high pass sits at 500.
    edge.Frequency *= 0.5;
    chain.Add(HighPass, edge);
    chain.AddPeaksBelow(OxSectionChain::Octaves, parameters);
}

// Formants

Filter_Formant::Filter_Formant(double lowest, double highest, double ratio)
    : lowest(lowest), exponent(std::log(highest / lowest) / std::log(1000.0)), ratio(ratio)
{
}

Filter_Formant::Band Filter_Formant::GetBand(int band, const Parameters& p) const
{
    // Maps 20..20000 Hz to lowest..highest on a logarithmic scale. For 220 and 1980, 632 Hz in the
    // middle gives 660.
    double frequency = lowest * std::exp(std::log(p.Frequency / 20) * exponent);
    double level = std::max(p.Resonance, 0.7071067811865476);
    if (band == 0)
        return {frequency, level * std::pow(10.0, p.Gain / 20)};
    // The character moves the second band from 0.8 to 1.2 times its ratio; at 0.5, 660 Hz and 85 /
    // 33 give 1700. The gain is left to the first band.
    return {(0.8 + 0.4 * p.Character) * ratio * frequency, level};
}

void Filter_Formant::SetParameters(const Parameters& p)
{
    for (int i = 0; i < 2; i++) {
        Band band = GetBand(i, p);
        sections[i].Design(BandPass, 0, band.frequency, p.SampleRate, p.Resonance);
        for (double* value : {&sections[i].b0, &sections[i].b1, &sections[i].b2})
            *value *= band.level;
    }
}

void Filter_Formant::ProcessBlock(const Block& block)
{
    for (int c = 0; c < block.ChannelCount; c++)
        block.States[c].Rest(sections, 2);
    // One channel at a time, as the two bands take both places in the kernel.
    RunChannels(block, 1, [&](const Channel* channels, int) {
        constexpr int MaxLength = 256;
        // The second band needs a place of its own until it is added. Longer blocks go in pieces:
        // 600 samples as 256, 256 and 88.
        float second[MaxLength];
        for (int done = 0; done < block.Length; done += MaxLength) {
            int length = std::min(block.Length - done, MaxLength);
            Channel a = channels[0];
            a.source += done;
            a.destination += done;
            SectionKernel::RunClipped({sections, 1, 1, 1, {a, {a.states + 1, a.source, second}}}, 2, length);
            for (int i = 0; i < length; i++)
                a.destination[i] += second[i];
        }
    });
}

void Filter_Formant::ProcessMoving(Block block, const Parameters* points, int pointCount, int interval)
{
    MovingSection moving[2];
    for (int i = 0; i < 2; i++) {
        double levels[MovingSection::MaxPoints];
        for (int k = 0; k < pointCount; k++) {
            Band band = GetBand(i, points[k]);
            moving[i].frequency[k] = band.frequency;
            moving[i].q[k] = points[k].Resonance;
            moving[i].gain[k] = 0;
            levels[k] = band.level;
        }
        moving[i].Design(BandPass, points->SampleRate, pointCount);
        // After Design, which makes the coefficients that the levels apply to.
        moving[i].Amplify(levels, pointCount);
    }
    UseStates(block);
    for (int c = 0; c < block.ChannelCount; c++)
        block.States[c].Move();
    RunChannels(block, 2, [&](const Channel* channels, int together) {
        float seconds[2][OxGeneralizedFilter::MaxInterval];
        Channel second[2];
        for (int c = 0; c < 2; c++)
            second[c] = {channels[c].states + 1, channels[c].source, seconds[c]};
        // The second band goes first: the run below writes the outputs, which may be the inputs
        // that both have to read.
        SectionKernel::RunMoving({moving + 1, 1, interval, {second[0], second[1]}}, together, block.Length);
        SectionKernel::RunMoving({moving, 1, interval, {channels[0], channels[1]}}, together, block.Length);
        for (int c = 0; c < together; c++)
            for (int i = 0; i < block.Length; i++)
                channels[c].destination[i] += seconds[c][i];
    });
}
