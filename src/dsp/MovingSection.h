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
    double tangent; // of half the angle that they turn by in a sample; 0 for first order
};

// Above this tangent, at 0.48 of the sample rate, a section hardly loses what it stores, which would wait
// there until the frequency falls again. So it is lost on the way, and the low-pass follows the input.
constexpr double NearHalf = 16;

// Whether all that a section stores belongs to a resonance. Else the low-pass goes on as it is: it holds the
// bass.
inline bool IsBand(int type)
{
    return type == Peak || type == BandPass || type == Notch || type == AllPass;
}

// A section of a filter that moves, designed at many points of a block together.
struct MovingSection {
    static constexpr int MaxPoints = 32;

    void Design(int newType, double sampleRate, int count);
    void Amplify(const double* levels, int count);
    bool IsNearHalf(int point) const { return tangent[point] > NearHalf; }
    double GetFirstCalming(const OxIIRState& state) const;

    int type;
    double frequency[MaxPoints], q[MaxPoints], gain[MaxPoints]; // filled in by the caller, for one design
    double keep[MaxPoints], couple[MaxPoints], pull[MaxPoints];
    double direct[MaxPoints], fromBand[MaxPoints], fromLow[MaxPoints];
    double damping[MaxPoints], tangent[MaxPoints];
    double calming[MaxPoints]; // what the memory is scaled by when a point follows the one before it

private:
    void Set(int point, const Integrators& integrators);
};

// A stored resonance would come out louder where the damping rises. By one division, as it's for each point.
inline double GetCalming(double oldDamping, double oldTangent, double damping, double tangent)
{
    oldTangent = std::max(oldTangent, NearHalf), tangent = std::max(tangent, NearHalf);
    return std::min(oldDamping, damping) * std::min(oldTangent, tangent) / (damping * tangent);
}

inline double MovingSection::GetFirstCalming(const OxIIRState& state) const
{
    return GetCalming(state.history[3], state.history[4], damping[0], tangent[0]);
}

// The memory of a section goes on sounding alike when it starts to move, and when it rests again.
void StartMoving(OxIIRState& state, const SectionCoefficients& section);
void StopMoving(OxIIRState& state, const Filter<double>& section);
} // namespace OxAudioFilters
