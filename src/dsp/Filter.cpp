/*
 * Turns type, frequency, Q and gain into section coefficients, with the formulas taken from
 * SectionDesign. Design does one section and DesignSections a series; both store the settings in
 * the filter and then branch by order.
 */
#include "dsp/SectionDesign.h"

#include <cmath>

namespace OxAudioFilters {
namespace {
template <class T>
void DesignFirstOrder(Filter<T>& filter)
{
    // The cast replaces the coefficients alone. cosW, alpha and gain keep their old values, as
    // first-order types don't use them.
    static_cast<SectionCoefficients&>(filter) =
        GetFirstOrder(filter.type, filter.frequency, filter.sampleRate);
}

template <class T>
void DesignSecondOrder(Filter<T>& filter, T gainDb, Angle angle, T amplitude)
{
    filter.cosW = angle.cosine;
    // A higher Q means a smaller alpha: with a sine of 1, a Q of 0.5 gives 1 and a Q of 2 gives
    // 0.25.
    filter.alpha = angle.sine / (2 * filter.q);
    filter.gain = gainDb;
    filter.ComputeCoefficients(amplitude);
}
} // namespace

template <class T>
void Filter<T>::Design(int newType, T gainDb, T newFrequency, T newSampleRate, T newQ)
{
    type = newType;
    frequency = newFrequency;
    sampleRate = newSampleRate;
    q = newQ;
    if (IsFirstOrder(type))
        DesignFirstOrder(*this);
    else
        DesignSecondOrder(*this, gainDb, GetAngle(frequency, sampleRate), GetAmplitude(gainDb));
}

template <class T>
void Filter<T>::ComputeCoefficients(T amplitude)
{
    // Turns the type into a compile-time constant, which GetSectionParts needs as its template
    // argument.
    WithSectionType(type, [&](auto constant) {
        static_cast<SectionCoefficients&>(*this) =
            Normalise(GetSectionParts<constant()>(cosW, alpha, amplitude));
    });
}

template struct Filter<double>;

void DesignSections(Filter<double>* filters, int count, int type, double gainDb, double frequency,
                    double sampleRate, const double* q)
{
    // Angle and amplitude don't depend on Q, so one calculation serves all sections.
    Angle angle = GetAngle(frequency, sampleRate);
    double amplitude = GetAmplitude(gainDb);
    for (int i = 0; i < count; i++) {
        Filter<double>& filter = filters[i];
        filter.type = type;
        filter.frequency = frequency;
        filter.sampleRate = sampleRate;
        filter.q = q[i];
        if (IsFirstOrder(type))
            DesignFirstOrder(filter);
        else
            DesignSecondOrder(filter, gainDb, angle, amplitude);
    }
}
} // namespace OxAudioFilters
