/*
 * Draws a chain of filter sections, and for the comb variant also the taps ahead of it, from a
 * generator seeded with the character. The same character gives the same draws, so a sound can be
 * rebuilt from its parameters. Arrange is called by Filter_Multi for each design or point, while
 * SetComb redraws the taps and designs the comb. The comb writes to the outputs, and the sections
 * work on them from there.
 */
#include "effect/filters/PolymorphFilter.h"

#include "core/Random.h"

using namespace OxAudioFilters;
using Parameters = OxGeneralizedFilter::FilterParameters;

namespace {
// Every sound that was ever saved depends on the order of the draws.
class Draw {
public:
    // Truncates, so close characters can share a seed: 0.5 gives 16383.
    explicit Draw(double seed) : state((uint32_t)(int)(32767 * seed)) {}
    int GetChoice(int count) { return state.Next() & (count - 1); } // a power of two
    int GetNumber() { return state.Next() & 0x7FFF; }
    double GetPart() { return GetNumber() / 32767.0; } // 0..1
    double GetFactor() { return 1 + 3 * GetPart(); }   // 1..4
    double GetSigned() { return (GetNumber() - 16383) / 16384.0; }

private:
    OxRandomState state;
};
} // namespace

void Filter_Polymorph::Arrange(OxSectionChain& chain, const Parameters& parameters) const
{
    double f = parameters.Frequency, highest = 0.4999 * parameters.SampleRate;
    // Seeded by the character alone: while that holds still, the frequency can move and the types
    // and number of sections stay the same, as Filter_Multi::ProcessMoving needs.
    Draw draw(parameters.Character);
    auto add = [&](int type, double frequency, double gain = 0) {
        Parameters section = parameters;
        section.Frequency = frequency;
        section.Gain = gain;
        chain.Add(type, section);
    };
    auto addPeak = [&](double frequency) { add(Peak, frequency, draw.GetSigned() * parameters.Gain); };

    switch (int choice = draw.GetChoice(8)) {
    case 0:
        break;
    case 1:
        add(LowPass, f);
        break;
    case 2:
        add(LowPass, std::min(f * 2, highest));
        break;
    case 3:
        add(LowPass, std::min(f * draw.GetFactor(), highest));
        break;
    case 4:
        add(LowPass6, f);
        break;
    default:
        // Choices 5, 6 and 7 give cascades of 1, 2 and 3 sections.
        Parameters edge = parameters;
        edge.Gain = 0;
        chain.AddCascade(LowPass, choice - 4, edge);
    }

    // Choices 4 to 7 add no high pass.
    switch (draw.GetChoice(8)) {
    case 0:
        add(HighPass, std::max(f / draw.GetFactor(), 20.0));
        break;
    case 1:
        add(HighPass, f * 0.5);
        break;
    case 2:
        add(HighPass6, f * 0.5);
        break;
    case 3:
        add(HighPass, f * 0.25);
        break;
    }

    // 0 adds nothing, 2 adds all four peaks, 3 the last three, 4 the last two, and the others just
    // the drawn one.
    if (int choice = draw.GetChoice(8)) {
        if (choice == 2)
            addPeak(f * 0.66666666);
        if (choice == 2 || choice == 3)
            addPeak(f * 0.5);
        if (choice >= 2 && choice <= 4)
            addPeak(f * 0.33333333);
        addPeak(f / draw.GetFactor());
    }

    // At most 3 + 1 + 4 = 8 sections are there by now; AddPeaks fills the rest.
    int choice = draw.GetChoice(4);
    if (choice == 1 || choice == 2) {
        double fading = 1 - 0.3 * draw.GetPart();
        Parameters peaks = parameters;
        peaks.Frequency /= draw.GetFactor();
        chain.AddPeaks(choice == 1 ? OxSectionChain::Octaves : OxSectionChain::Multiples, peaks, fading);
    } else if (choice == 3) {
        add(Peak, f, parameters.Gain);
    }
}

void Filter_PolymorphComb::SetParameters(const Parameters& parameters)
{
    Filter_Polymorph::SetParameters(parameters);
    SetComb(parameters);
}

void Filter_PolymorphComb::SetComb(const Parameters& parameters)
{
    constexpr double Ratios[] = {1, 3 / 2., 2 / 3., 5 / 3., 7 / 5., 11 / 7., 13 / 7., 13 / 11.};

    // The tap count changes the seed: 0.8 with 4 taps gives 0.2, hence 6553.
    Draw draw(parameters.Character / taps.Count);
    double stretch = 1 + 0.5 * draw.GetSigned();
    for (int i = 0; i < taps.Count; i++) {
        // At most 1.5 * 13 / 7 = 2.79 periods, which fits the span of 3 from 20 Hz up.
        taps.Ratios[i] = stretch * Ratios[draw.GetChoice(8)];
        taps.Gains[i] = draw.GetSigned();
    }
    Parameters echoes = parameters;
    // Choice 3 takes one more draw, which shifts the character drawn below.
    if (int choice = draw.GetChoice(4))
        echoes.Frequency *= choice == 1 ? 0.25 : choice == 2 ? 0.5 : draw.GetPart();
    echoes.Frequency = std::max(echoes.Frequency, 20.0);
    echoes.Gain = 0;
    echoes.Character = draw.GetPart();
    // Comes last, as the comb reads `taps` through its pointer.
    comb.SetParameters(echoes);
}

void Filter_PolymorphComb::ProcessBlock(const OxGeneralizedFilter::Block& block)
{
    comb.ProcessBlock(block);
    OxGeneralizedFilter::Block result = block;
    result.Inputs = block.Outputs;
    Filter_Polymorph::ProcessBlock(result);
}

void Filter_PolymorphComb::ProcessMoving(OxGeneralizedFilter::Block block, const Parameters* points,
                                         int pointCount, int interval)
{
    OxGeneralizedFilter::Block part = block;
    // Before the comb runs, since a delay that comes into use is silenced. The second call, in
    // Filter_Multi, then finds it in use.
    UseStates(block);
    for (int k = 0; k < pointCount; k++, part.Start += interval) {
        part.Length = std::min(interval, block.Start + block.Length - part.Start);
        SetComb(points[k]);
        comb.ProcessBlock(part);
    }
    block.Inputs = block.Outputs;
    Filter_Polymorph::ProcessMoving(block, points, pointCount, interval);
}
