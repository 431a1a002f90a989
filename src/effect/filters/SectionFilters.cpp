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

void RunSections(const Filter<double>* sections, int count, const Block& block)
{
    for (int c = 0; c < block.ChannelCount; c += 2) {
        int together = std::min(2, block.ChannelCount - c);
        Channel channels[2] = {GetChannel(block, c), GetChannel(block, c + together - 1)};
        ProcessClippedSections(sections, count, channels, together, block.Length);
    }
}

void Scale(Filter<double>& section, double factor)
{
    section.b0 *= factor;
    section.b1 *= factor;
    section.b2 *= factor;
}
} // namespace

void Filter_BiQuad::SetParameters(const Parameters& p)
{
    section.Design(kind, p.Gain, p.Frequency, p.SampleRate, p.Resonance);
}

void Filter_BiQuad::ProcessBlock(const Block& block)
{
    RunSections(&section, 1, block);
}

void Filter_Multi::SetParameters(const Parameters& parameters)
{
    count = 0;
    AddCascade(kind, order, parameters);
}

void Filter_Multi::ProcessBlock(const Block& block)
{
    RunSections(sections, count, block);
}

void Filter_Multi::AddSection(int sectionKind, const Parameters& p)
{
    sections[count++].Design(sectionKind, p.Gain, p.Frequency, p.SampleRate, p.Resonance);
}

void Filter_Multi::AddCascade(int cascadeKind, int length, const Parameters& p)
{
    double q[MaxSections];
    std::copy_n(GetButterworthQ(length), length, q);
    q[0] *= p.Resonance * 1.41421356234619;
    DesignSections(sections + count, length, cascadeKind, p.Gain, p.Frequency, p.SampleRate, q);
    count += length;
}

void Filter_Multi::AddPeaks(SeriesType series, Parameters p, double factor)
{
    const double base = p.Frequency, limit = 0.499 * p.SampleRate;
    while (count < MaxSections) {
        AddSection(Peak, p);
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

void Filter_Multi::AddPeaksBelow(SeriesType series, Parameters p)
{
    p.Frequency /= 2 * p.Character + 2;
    AddPeaks(series, p, 1 - 0.3 * p.Character);
}

void Filter_Harmonics::SetParameters(const Parameters& parameters)
{
    count = 0;
    AddPeaks(series, parameters, sign * std::sqrt(parameters.Character));
}

void Filter_Scream::SetParameters(const Parameters& parameters)
{
    Parameters edge = parameters;
    edge.Gain = 0;
    count = 0;
    AddCascade(kind, order, edge);
    AddPeaksBelow(series, parameters);
}

void Filter_BandScream::SetParameters(const Parameters& parameters)
{
    Parameters edge = parameters;
    edge.Gain = 0;
    count = 0;
    AddCascade(kind, order, edge);
    edge.Frequency *= 0.5;
    AddSection(HighPass, edge);
    AddPeaksBelow(Octaves, parameters);
}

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
