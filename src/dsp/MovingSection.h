#pragma once

#include "dsp/Filter.h"

namespace OxAudioFilters {
// A section of a filter that moves, designed at many points of a block together. The coefficients are those
// of Filter::Design at a fraction of the cost.
struct MovingSection {
    static constexpr int MaxPoints = 32;

    // `neighbour` may have the same frequencies, whose sines it has computed already; null for none.
    void Design(int newType, double sampleRate, int count, const MovingSection* neighbour);
    SectionCoefficients Get(int point) const;

    int type;
    double frequency[MaxPoints], q[MaxPoints], gain[MaxPoints]; // filled in by the caller
    double b0[MaxPoints], b1[MaxPoints], b2[MaxPoints], negA1[MaxPoints], negA2[MaxPoints];

private:
    void ComputeAngles(double sampleRate, int count, const MovingSection* neighbour);
    void Set(int point, const SectionCoefficients& c)
    {
        b0[point] = c.b0;
        b1[point] = c.b1;
        b2[point] = c.b2;
        negA1[point] = c.negA1;
        negA2[point] = c.negA2;
    }

    double cosine[MaxPoints], sine[MaxPoints];
};
} // namespace OxAudioFilters
