/*
 * Turns the frequency, gain and type of a filter section into coefficients. GetAngle and
 * GetAmplitude prepare what GetSectionParts needs, and Normalise divides its result by a0 and
 * negates the feedback terms, so that they are added. The type is a template constant, which
 * WithSectionType supplies from a number, so a loop over many points needn't branch on it.
 * First-order types go to GetFirstOrder instead, whose coefficients are finished; WithSectionType
 * throws on them, so ask IsFirstOrder before.
 */
#pragma once

#include "core/Object.h"
#include "dsp/Filter.h"

#include <algorithm>
#include <cmath>
#include <type_traits>

// The formulas of second-order sections, for one section as for many points of one that moves.
namespace OxAudioFilters {
constexpr double Offset = 1e-15f; // keeps decaying signals out of the denormal range

struct SectionParts {
    double n0, n1, n2; // numerator
    double a0, a1, a2; // denominator
};

// From cosine and alpha of the frequency, and the amplitude of the gain.
template <int Type>
inline SectionParts GetSectionParts(double c, double a, double A)
{
    // At the centre frequency the gain is (a * A) / (a / A) = A², so A is the square root of the
    // linear gain. With A = 1 numerator and denominator are equal, and the signal passes
    // unchanged.
    if constexpr (Type == Peak)
        return {1 + a * A, -2 * c, 1 - a * A, 1 + a / A, -2 * c, 1 - a / A};
    if constexpr (Type == LowShelf) {
        double s = 2 * std::sqrt(A) * a;
        return {A * ((A + 1) - (A - 1) * c + s), 2 * A * ((A - 1) - (A + 1) * c),
                A * ((A + 1) - (A - 1) * c - s), (A + 1) + (A - 1) * c + s,
                -2 * ((A - 1) + (A + 1) * c),    (A + 1) + (A - 1) * c - s};
    }
    // The low shelf mirrored in frequency: c changes its sign, and so do the two middle terms.
    if constexpr (Type == HighShelf) {
        double s = 2 * std::sqrt(A) * a;
        return {A * ((A + 1) + (A - 1) * c + s), -2 * A * ((A - 1) + (A + 1) * c),
                A * ((A + 1) + (A - 1) * c - s), (A + 1) - (A - 1) * c + s,
                2 * ((A - 1) - (A + 1) * c),     (A + 1) - (A - 1) * c - s};
    }
    SectionParts parts = {0, 0, 0, 1 + a, -2 * c, 1 - a};
    // At 0 Hz the numerator adds up to 2 * (1 - c), as the denominator does, so the gain there is
    // 1.
    if constexpr (Type == LowPass)
        parts.n0 = parts.n2 = (1 - c) / 2, parts.n1 = 1 - c;
    if constexpr (Type == HighPass)
        parts.n0 = parts.n2 = (1 + c) / 2, parts.n1 = -(1 + c);
    if constexpr (Type == BandPass)
        parts.n0 = a, parts.n2 = -a;
    if constexpr (Type == Notch)
        parts.n0 = parts.n2 = 1, parts.n1 = -2 * c;
    // The denominator in reverse order: the magnitude stays 1 at every frequency and only the
    // phase turns.
    if constexpr (Type == AllPass)
        parts.n0 = 1 - a, parts.n1 = -2 * c, parts.n2 = 1 + a;
    return parts;
}

// Calls use(the type as a constant).
template <class Use>
void WithSectionType(int type, Use use)
{
    switch (type) {
    case Peak:
        return use(std::integral_constant<int, Peak>());
    case LowShelf:
        return use(std::integral_constant<int, LowShelf>());
    case HighShelf:
        return use(std::integral_constant<int, HighShelf>());
    case LowPass:
        return use(std::integral_constant<int, LowPass>());
    case HighPass:
        return use(std::integral_constant<int, HighPass>());
    case BandPass:
        return use(std::integral_constant<int, BandPass>());
    case Notch:
        return use(std::integral_constant<int, Notch>());
    case AllPass:
        return use(std::integral_constant<int, AllPass>());
    }
    throw OxException("Invalid filter type.", 2);
}

inline SectionCoefficients Normalise(const SectionParts& parts)
{
    double scale = 1 / parts.a0; // one division, as filters that move are designed every few samples
    return {parts.n0 * scale + Offset, parts.n1 * scale + Offset, parts.n2 * scale + Offset,
            Offset - parts.a1 * scale, Offset - parts.a2 * scale};
}

inline bool HasGain(int type)
{
    return type == Peak || type == LowShelf || type == HighShelf;
}

inline bool IsFirstOrder(int type)
{
    return type == LowPass6 || type == HighPass6 || type == AllPass6;
}

inline SectionCoefficients GetFirstOrder(int type, double frequency, double sampleRate)
{
    double p = std::exp(-(frequency * 6.283185307179586 / sampleRate));
    if (type == LowPass6)
        return {1 - p + Offset, 0, 0, p + Offset, 0};
    // The second value is -1 with Offset added.
    if (type == AllPass6)
        return {p + Offset, -0.999999999999999, 0, p + Offset, 0};
    // Scales the high-pass to a gain of 2c / (1 + p) = 1 at half the sample rate. For 1000 Hz at
    // 48000, p is 0.877 and c is 0.939.
    double c = (1 + p) * 0.5;
    return {c + Offset, Offset - c, 0, p + Offset, 0};
}

inline double GetAmplitude(double gainDb)
{
    // 0.05 is for decibels and 0.5 for the square root: 12 dB gives 10^0.3 = 1.995, whose square
    // is the linear gain of 3.98.
    return gainDb == 0 ? 1 : std::pow(10.0, gainDb * 0.5 * 0.05);
}

struct Angle {
    double cosine, sine;
};

inline double GetRadians(double frequency, double sampleRate) // for each sample
{
    // Stays just below half the sample rate, at 23995.2 Hz for 48000, as the sine reaches 0 there
    // and is negative beyond.
    return std::min(frequency, 0.4999 * sampleRate) * 6.283185307179586 / sampleRate;
}

inline Angle GetAngle(double frequency, double sampleRate)
{
    double w = GetRadians(frequency, sampleRate);
    return {std::cos(w), std::sin(w)};
}
} // namespace OxAudioFilters
