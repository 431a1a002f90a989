/*
 * Runs second-order sections as pairs of integrators, whose coefficients may change with every
 * sample. Design turns curves of frequency, q and gain into one set of coefficients per sample,
 * and a calming factor for each change between neighbours. StartMoving and StopMoving carry the
 * memory of a section with fixed coefficients over to this form and back, by matching the next two
 * outputs that it would give without further input.
 */
#include "dsp/MovingSection.h"

#include "dsp/ProcessorFeatures.h"
#include "dsp/SectionDesign.h"

#include <algorithm>

namespace OxAudioFilters {
namespace {
// What the output takes of input, band-pass and low-pass.
struct Mix {
    double input, band, low;
};

// The output is a sum of input, band-pass and low-pass. Types with gain also shift damping or
// tangent, so callers must use both as they are afterwards. A is the root of the final gain: a
// peak with A = 2 reaches 1 + (4 - 1) = 4 at its centre.
template <int Type>
OX_INLINE inline Mix GetMix(double A, double& damping, double& tangent)
{
    if constexpr (Type == Peak) {
        damping /= A;
        return {1, damping * (A * A - 1), 0};
    }
    if constexpr (Type == LowShelf) {
        tangent /= std::sqrt(A);
        return {1, damping * (A - 1), A * A - 1};
    }
    if constexpr (Type == HighShelf) {
        tangent *= std::sqrt(A);
        return {A * A, damping * (1 - A) * A, 1 - A * A};
    }
    if constexpr (Type == LowPass)
        return {0, 0, 1};
    if constexpr (Type == HighPass)
        return {1, -damping, -1};
    if constexpr (Type == BandPass)
        return {0, damping, 0};
    if constexpr (Type == Notch)
        return {1, -damping, 0};
    return {1, -2 * damping, 0}; // all-pass
}

OX_INLINE inline Integrators Complete(double tangent, double damping, const Mix& mix)
{
    // The trapezoidal rule, solved for the new state. As each input is added to the one before,
    // the states come out twice as large, which the halves of band and low undo.
    double scale = 2 / (1 + tangent * (damping + tangent)), couple = tangent * scale;
    return {scale - 1,    couple,      tangent * couple, mix.input, // inputs are added in pairs
            mix.band / 2, mix.low / 2, damping,          tangent};
}

// The tangent as a quotient of two polynomials, without branch or library call, so that a loop can
// compute several at once. An angle of 1 gives 1.557408.
OX_INLINE inline double GetTangent(double angle)
{
    double s = angle * angle;
    double sine = angle * (34459425 + s * (s * (135135 + s * (s - 990)) - 4729725));
    return sine / (34459425 + s * (s * (945945 + s * (45 * s - 13860)) - 16216200));
}

template <int Type>
OX_INLINE inline Integrators GetIntegrators(double tangent, double q, double A)
{
    double damping = 1 / q;
    Mix mix = GetMix<Type>(A, damping, tangent);
    return Complete(tangent, damping, mix);
}

// Finds the integrators that respond as a given section does. At half the sample rate only the
// input gets through, and at frequency 0 input and low-pass do, so these two responses give their
// shares; the band-pass share follows from b0.
Integrators GetIntegrators(const SectionCoefficients& c)
{
    double steady = 1 - c.negA1 - c.negA2, fastest = 1 + c.negA1 - c.negA2; // denominators of two responses
    double input = (c.b0 - c.b1 + c.b2) / fastest, low = (c.b0 + c.b1 + c.b2) / steady - input;
    if (c.negA2 == 0) // of first order: a low-pass is all that it needs
        return {0, 0, steady, input, 0, low / 2, 1, 0};
    // The product of both denominators gives the coupling, their quotient the square of the
    // tangent.
    double couple = std::sqrt(steady * fastest) / 2;
    return Complete(std::sqrt(steady / fastest), (1 + c.negA2) / couple,
                    {input, (2 * (c.b0 - input) - low * steady / 2) / couple, low});
}

struct Memory {
    double Step(const Integrators& s) // without input
    {
        double e = input - low;
        // The low-pass needs the band-pass from before this step.
        double oldBand = band;
        band = s.keep * oldBand + s.couple * e;
        low = low + s.couple * oldBand + s.pull * e;
        // The last input counts once more, as half of the next pair; after that there is silence.
        input = 0;
        return s.fromBand * band + s.fromLow * low;
    }
    double operator*(const Memory& m) const { return band * m.band + low * m.low + input * m.input; }
    void Add(double share, const Memory& m)
    {
        band += share * m.band;
        low += share * m.low;
        input += share * m.input;
    }

    double band = 0, low = 0, input = 0;
};
} // namespace

void MovingSection::Design(int newType, double sampleRate, int count)
{
    type = newType;
    if (IsFirstOrder(type)) {
        for (int i = 0; i < count; i++)
            Set(i, GetIntegrators(GetFirstOrder(type, frequency[i], sampleRate)));
    } else {
        // A gain of 0 is an amplitude of 1, so the curve isn't computed for it.
        double lastGain = 0, amplitude = 1;
        for (int i = 0; i < count && HasGain(type); i++) {
            if (gain[i] != lastGain)
                amplitude = GetAmplitude(lastGain = gain[i]);
            // Overwrites the gain with its amplitude, so the gains must be filled in anew before
            // each Design.
            gain[i] = amplitude;
        }
        double highest = 0.4999 * sampleRate, scale = 3.141592653589793 / sampleRate;
        WithSectionType(type, [&](auto constant) {
            OxRunForProcessor([&]() OX_INLINE {
                for (int i = 0; i < count; i++) { // several at once
                    // The bound keeps the angle below a quarter turn, where the tangent is still
                    // finite. At 48000 Hz, 12000 Hz gives 0.785 and a tangent of 1.
                    double halfAngle = std::min(frequency[i], highest) * scale;
                    Set(i, GetIntegrators<constant()>(GetTangent(halfAngle), q[i], gain[i]));
                }
            });
        });
    }
    calming[0] = 1;
    OxRunForProcessor([&]() OX_INLINE {
        // Needs the damping and tangent of both neighbours, so it waits until all are set.
        for (int i = 1; i < count; i++)
            calming[i] = GetCalming(damping[i - 1], tangent[i - 1], damping[i], tangent[i]);
    });
}

void MovingSection::Amplify(const double* levels, int count)
{
    // Scales only what the output takes; the memory runs on as if nothing had changed.
    for (double* values : {direct, fromBand, fromLow})
        for (int i = 0; i < count; i++)
            values[i] *= levels[i];
}

void MovingSection::Set(int i, const Integrators& s)
{
    keep[i] = s.keep;
    couple[i] = s.couple;
    pull[i] = s.pull;
    direct[i] = s.direct;
    fromBand[i] = s.fromBand;
    fromLow[i] = s.fromLow;
    damping[i] = s.damping;
    tangent[i] = s.tangent;
}

// Of all memories that give the next two outputs, the one that holds least.
void StartMoving(OxIIRState& state, const SectionCoefficients& section)
{
    // A transposed section gives its first value as the next output, then its second value plus
    // negA1 times that output.
    double next = state.history[2], afterwards = state.history[0] + section.negA1 * next;
    Integrators s = GetIntegrators(section);
    Memory units[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    // What each unit of memory adds to the next output, and below to the one after it, as Step has
    // moved the units on.
    Memory first = {units[0].Step(s), units[1].Step(s), units[2].Step(s)};
    Memory second = {units[0].Step(s), units[1].Step(s), units[2].Step(s)};

    Memory memory;
    double size = first * first;
    if (size > 1e-28) { // else nothing of it is heard
        double share = first * second / size;
        // Without its part along `first`, `second` can correct the later output and leave the next
        // one as it is.
        second.Add(-share, first);
        memory.Add(next / size, first);
        size = second * second;
        if (size > 1e-28)
            memory.Add((afterwards - share * next) / size, second);
    }
    // Damping and tangent are kept so that the next change of coefficients can be calmed.
    state = {{memory.band, memory.low, memory.input, s.damping, s.tangent}};
}

void StopMoving(OxIIRState& state, const Filter<double>& section)
{
    Integrators s = GetIntegrators(section);
    double calming = GetCalming(state.history[3], state.history[4], s.damping, s.tangent);
    Memory memory = {state.history[0] * calming, state.history[1], state.history[2]};
    // As calming goes from 1 to 0, the low-pass moves to twice the last input, where it would
    // settle if that input stayed.
    if (s.tangent > NearHalf) // as in moving ones
        memory.low = memory.low * calming + 2 * memory.input * (1 - calming);
    else if (IsBand(section.type))
        memory.low *= calming;
    double next = memory.Step(s);
    // The reverse of the start: the second value is the later output without what negA1 will add
    // to it.
    state = {{memory.Step(s) - section.negA1 * next, 0, next}};
}
} // namespace OxAudioFilters
