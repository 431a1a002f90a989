#include "effect/filters/SectionFilters.h"

#include "dsp/SectionKernel.h"

#include <cmath>

using namespace OxAudioFilters;
using Parameters = OxGeneralizedFilter::FilterParameters;
using Block = OxGeneralizedFilter::Block;

namespace {
Channel GetChannel(const Block& block, int c)
{
    return {block.States[c].Sections, block.Inputs[c] + block.Start, block.Outputs[c] + block.Start};
}

void Scale(Filter<double>& section, double factor)
{
    section.b0 *= factor;
    section.b1 *= factor;
    section.b2 *= factor;
}
} // namespace

// Chains

void OxSectionChain::AddCascade(int type, int length, const Parameters& p)
{
    const double* q = GetButterworthQ(length);
    for (int i = 0; i < length; i++)
        sections[count++] = {type, p.Frequency, i ? q[i] : q[0] * (p.Resonance * 1.41421356234619), p.Gain};
}

void OxSectionChain::AddPeaks(SeriesType series, Parameters p, double factor)
{
    const double base = p.Frequency, limit = 0.499 * p.SampleRate;
    while (count < MaxSections) {
        Add(Peak, p);
        double next = series == Octaves ? p.Frequency * 2 : base * (count + 1);
        if (next < limit) {
            double q = series == Octaves ? p.Resonance : p.Resonance + (20 - p.Resonance) * 0.1;
            p.Resonance = std::max(q, 2.0);
            p.Frequency = next;
            p.Gain *= factor;
        } else {
            p.Frequency = limit;
            p.Gain = 0;
        }
    }
}

void OxSectionChain::AddPeaksBelow(SeriesType series, Parameters p)
{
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
    for (int c = 0; c < block.ChannelCount; c += 2) {
        int together = std::min(2, block.ChannelCount - c);
        Channel channels[2] = {GetChannel(block, c), GetChannel(block, c + together - 1)};
        ProcessClippedSections(sections, count, channels, together, block.Length);
    }
}

void Filter_Multi::ProcessMoving(Block block, const Parameters* points, int pointCount, int interval)
{
    MovingSection moving[OxSectionChain::MaxSections];
    OxSectionChain chain;
    for (int k = 0; k < pointCount; k++) {
        chain.count = 0;
        Arrange(chain, points[k]);
        for (int i = 0; i < chain.count; i++) {
            moving[i].frequency[k] = chain.sections[i].frequency;
            moving[i].q[k] = chain.sections[i].q;
            moving[i].gain[k] = chain.sections[i].gain;
        }
    }
    count = chain.count;
    for (int i = 0; i < count; i++) {
        moving[i].Design(chain.sections[i].type, points->SampleRate, pointCount,
                         i ? &moving[i - 1] : nullptr);
        static_cast<SectionCoefficients&>(sections[i]) = moving[i].Get(pointCount - 1);
    }
    UseStates(block);
    for (int c = 0; c < block.ChannelCount; c += 2) {
        int together = std::min(2, block.ChannelCount - c);
        SectionKernel::RunMoving(
            {moving, count, interval, {GetChannel(block, c), GetChannel(block, c + together - 1)}}, together,
            block.Length);
    }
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
    chain.AddPeaks(series, parameters, sign * std::sqrt(parameters.Character));
}

void Filter_Scream::Arrange(OxSectionChain& chain, const Parameters& parameters) const
{
    Parameters edge = parameters;
    edge.Gain = 0;
    chain.AddCascade(kind, order, edge);
    chain.AddPeaksBelow(series, parameters);
}

void Filter_BandScream::Arrange(OxSectionChain& chain, const Parameters& parameters) const
{
    Parameters edge = parameters;
    edge.Gain = 0;
    chain.AddCascade(kind, order, edge);
    edge.Frequency *= 0.5;
    chain.Add(HighPass, edge);
    chain.AddPeaksBelow(OxSectionChain::Octaves, parameters);
}

// Formants

Filter_Formant::Filter_Formant(double lowest, double highest, double ratio)
    : lowest(lowest), exponent(std::log(highest / lowest) / std::log(1000.0)), ratio(ratio)
{
}

void Filter_Formant::SetParameters(const Parameters& p)
{
    double frequency = lowest * std::exp(std::log(p.Frequency / 20) * exponent);
    double second = (0.8 + 0.4 * p.Character) * ratio * frequency;
    bands[0].Design(BandPass, 0, frequency, p.SampleRate, p.Resonance);
    bands[1].Design(BandPass, 0, second, p.SampleRate, p.Resonance);
    double level = std::max(p.Resonance, 0.7071067811865476);
    Scale(bands[0], level * std::pow(10.0, p.Gain / 20));
    Scale(bands[1], level);
}

void Filter_Formant::ProcessBlock(const Block& block)
{
    constexpr int MaxLength = 256;
    float second[MaxLength];
    for (int c = 0; c < block.ChannelCount; c++)
        for (int done = 0; done < block.Length; done += MaxLength) {
            int length = std::min(block.Length - done, MaxLength);
            Channel a = GetChannel(block, c);
            a.source += done;
            a.destination += done;
            SectionKernel::RunClipped({bands, 1, 1, 1, {a, {a.states + 1, a.source, second}}}, 2, length);
            for (int i = 0; i < length; i++)
                a.destination[i] += second[i];
        }
}
