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

// `tangent` scales that of half the angle.
template <int Type>
OX_INLINE inline Mix GetMix(double A, double& damping, double& tangent)
{
    if constexpr (Type == Peak) {
        damping /= A;
        return {1, damping * (A * A - 1), 0};
    }
    if constexpr (Type == LowShelf) {
        tangent = 1 / std::sqrt(A);
        return {1, damping * (A - 1), A * A - 1};
    }
    if constexpr (Type == HighShelf) {
        tangent = std::sqrt(A);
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

OX_INLINE inline Integrators Complete(double keep, double couple, double pull, double damping, const Mix& mix)
{
    return {keep, couple, pull, mix.input, mix.band / 2, mix.low / 2, damping}; // inputs are added in pairs
}

// From sine and cosine of half the angle.
template <int Type>
OX_INLINE inline Integrators GetIntegrators(double sine, double cosine, double q, double A)
{
    double damping = 1 / q, tangent = 1;
    Mix mix = GetMix<Type>(A, damping, tangent);
    double s = sine * tangent;
    double scale = 2 / (cosine * cosine + s * (cosine * damping + s));
    return Complete(cosine * cosine * scale - 1, s * cosine * scale, s * s * scale, damping, mix);
}

Integrators GetIntegrators(const SectionCoefficients& c)
{
    double steady = 1 - c.negA1 - c.negA2, fastest = 1 + c.negA1 - c.negA2; // denominators of two responses
    double input = (c.b0 - c.b1 + c.b2) / fastest, low = (c.b0 + c.b1 + c.b2) / steady - input;
    if (c.negA2 == 0) // of first order: a low-pass is all that it needs
        return Complete(0, 0, steady, 1, {input, 0, low});
    double couple = std::sqrt(steady * fastest) / 2, pull = steady / 2;
    return Complete(fastest / 2 - 1, couple, pull, (1 + c.negA2) / couple,
                    {input, (2 * (c.b0 - input) - low * pull) / couple, low});
}

struct Memory {
    double Step(const Integrators& s) // without input
    {
        double e = input - low;
        double oldBand = band;
        band = s.keep * oldBand + s.couple * e;
        low = low + s.couple * oldBand + s.pull * e;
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

void MovingSection::Design(int newType, double sampleRate, int count, const MovingSection* neighbour)
{
    type = newType;
    if (IsFirstOrder(type)) {
        for (int i = 0; i < count; i++)
            Set(i, GetIntegrators(GetFirstOrder(type, frequency[i], sampleRate)));
    } else {
        ComputeAngles(sampleRate, count, neighbour);
        double amplitudes[MaxPoints] = {}, amplitude = 1;
        for (int i = 0; i < count && HasGain(type); i++) {
            if (i == 0 || gain[i] != gain[i - 1])
                amplitude = GetAmplitude(gain[i]);
            amplitudes[i] = amplitude;
        }
        WithSectionType(type, [&](auto constant) {
            OxRunForProcessor([&]() OX_INLINE {
                for (int i = 0; i < count; i++) // several at once
                    Set(i, GetIntegrators<constant()>(sine[i], cosine[i], q[i], amplitudes[i]));
            });
        });
    }
    calming[0] = 1;
    OxRunForProcessor([&]() OX_INLINE {
        for (int i = 1; i < count; i++)
            calming[i] = GetCalming(damping[i - 1], damping[i]);
    });
}

void MovingSection::Amplify(const double* levels, int count)
{
    for (double* values : {direct, fromBand, fromLow})
        for (int i = 0; i < count; i++)
            values[i] *= levels[i];
}

void MovingSection::ComputeAngles(double sampleRate, int count, const MovingSection* neighbour)
{
    if (neighbour && !IsFirstOrder(neighbour->type) &&
        std::equal(frequency, frequency + count, neighbour->frequency)) {
        std::copy_n(neighbour->cosine, count, cosine);
        std::copy_n(neighbour->sine, count, sine);
        return;
    }
    OxRunForProcessor([&]() OX_INLINE {
        for (int i = 0; i < count; i++) {
            double angle = GetRadians(frequency[i], sampleRate) / 2, s = angle * angle;
            sine[i] = angle * (34459425 + s * (s * (135135 + s * (s - 990)) - 4729725));
            cosine[i] = 34459425 + s * (s * (945945 + s * (45 * s - 13860)) - 16216200);
        }
    });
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
}

// Of all memories that give the next two outputs, the one that holds least.
void StartMoving(OxIIRState& state, const SectionCoefficients& section)
{
    double next = state.history[2], afterwards = state.history[0] + section.negA1 * next;
    Integrators s = GetIntegrators(section);
    Memory units[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    Memory first = {units[0].Step(s), units[1].Step(s), units[2].Step(s)};
    Memory second = {units[0].Step(s), units[1].Step(s), units[2].Step(s)};

    Memory memory;
    double size = first * first;
    if (size > 1e-28) { // else nothing of it is heard
        double share = first * second / size;
        second.Add(-share, first);
        memory.Add(next / size, first);
        size = second * second;
        if (size > 1e-28)
            memory.Add((afterwards - share * next) / size, second);
    }
    state = {{memory.band, memory.low, memory.input, s.damping}};
}

void StopMoving(OxIIRState& state, const SectionCoefficients& section)
{
    Integrators s = GetIntegrators(section);
    double calming = GetCalming(state.history[3], s.damping);
    Memory memory = {state.history[0] * calming, state.history[1], state.history[2]};
    double next = memory.Step(s);
    state = {{memory.Step(s) - section.negA1 * next, 0, next}};
}
} // namespace OxAudioFilters
