#pragma once

#include "dsp/Filter.h"
#include "dsp/IIRState.h"

#include <algorithm>

namespace OxAudioFilters {
// A section as two integrators, a band-pass and a low-pass, by the trapezoidal rule. What they give is its
// memory, and last its input:
//   e = x + lastInput - low
//   band, low = keep * band + couple * e, (low + couple * band) + pull * e
//   y = direct * x + (fromBand * band + fromLow * low)
// Without input, band² + low² never grows, however the coefficients leap.
struct Integrators {
    double keep, couple, pull;
    double direct, fromBand, fromLow;
    double damping; // 1 / Q of the poles
};

// A section of a filter that moves, designed at many points of a block together.
struct MovingSection {
    static constexpr int MaxPoints = 32;

    // `neighbour` may have the same frequencies, whose sines it has computed already; null for none.
    void Design(int newType, double sampleRate, int count, const MovingSection* neighbour);
    void Amplify(const double* levels, int count);
    // Whether all that it stores belongs to a resonance. Else the low-pass goes on as it is: it holds the
    // bass.
    bool IsBand() const { return type == Peak || type == BandPass || type == Notch || type == AllPass; }

    int type;
    double frequency[MaxPoints], q[MaxPoints], gain[MaxPoints]; // filled in by the caller
    double keep[MaxPoints], couple[MaxPoints], pull[MaxPoints];
    double direct[MaxPoints], fromBand[MaxPoints], fromLow[MaxPoints];
    double damping[MaxPoints];
    double calming[MaxPoints]; // what the memory is scaled by when a point follows the one before it

private:
    void ComputeAngles(double sampleRate, int count, const MovingSection* neighbour);
    void Set(int point, const Integrators& integrators);

    double sine[MaxPoints], cosine[MaxPoints]; // of half the angle that a period takes in a sample
};

// A stored resonance would come out louder where the damping rises.
inline double GetCalming(double oldDamping, double damping)
{
    return std::min(oldDamping / damping, 1.0);
}

// The memory of a section goes on sounding alike when it starts to move, and when it rests again.
void StartMoving(OxIIRState& state, const SectionCoefficients& section);
void StopMoving(OxIIRState& state, const SectionCoefficients& section);
} // namespace OxAudioFilters
