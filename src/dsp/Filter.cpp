#include "dsp/Filter.h"

#include "core/Object.h"

#include <algorithm>
#include <cmath>

namespace OxAudioFilters {
namespace {
constexpr double Offset = 1e-15f; // keeps decaying signals out of the denormal range

struct Angle {
    double cosine, sine;
};

Angle GetAngle(double frequency, double sampleRate)
{
    double w = std::min(frequency, 0.4999 * sampleRate) * 6.283185307179586 / sampleRate;
    return {std::cos(w), std::sin(w)};
}

double GetAmplitude(double gainDb)
{
    return gainDb == 0 ? 1 : std::pow(10.0, gainDb * 0.5 * 0.05);
}

bool IsFirstOrder(int type)
{
    return type == LowPass6 || type == HighPass6 || type == AllPass6;
}

template <class T>
void DesignFirstOrder(Filter<T>& filter)
{
    filter.changeCount++;
    T p = std::exp(-(filter.frequency * 6.283185307179586 / filter.sampleRate));
    filter.b1 = filter.b2 = filter.negA2 = 0;
    filter.negA1 = p + Offset;
    if (filter.type == LowPass6) {
        filter.b0 = 1 - p + Offset;
    } else if (filter.type == HighPass6) {
        T c = (1 + p) * 0.5;
        filter.b0 = c + Offset;
        filter.b1 = Offset - c;
    } else {
        filter.b0 = p + Offset;
        filter.b1 = -0.999999999999999;
    }
}

template <class T>
void DesignSecondOrder(Filter<T>& filter, T gainDb, Angle angle, T amplitude)
{
    filter.cosW = angle.cosine;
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
void Filter<T>::ComputeCoefficients(T A)
{
    changeCount++;
    T c = cosW, a = alpha;
    T n0, n1, n2;                          // numerator
    T a0 = 1 + a, a1 = -2 * c, a2 = 1 - a; // denominator of most types
    switch (type) {
    case Peak:
        n0 = 1 + a * A, n1 = -2 * c, n2 = 1 - a * A;
        a0 = 1 + a / A, a2 = 1 - a / A;
        break;
    case LowShelf: {
        T s = 2 * std::sqrt(A) * a;
        n0 = A * ((A + 1) - (A - 1) * c + s);
        n1 = 2 * A * ((A - 1) - (A + 1) * c);
        n2 = A * ((A + 1) - (A - 1) * c - s);
        a0 = (A + 1) + (A - 1) * c + s;
        a1 = -2 * ((A - 1) + (A + 1) * c);
        a2 = (A + 1) + (A - 1) * c - s;
        break;
    }
    case HighShelf: {
        T s = 2 * std::sqrt(A) * a;
        n0 = A * ((A + 1) + (A - 1) * c + s);
        n1 = -2 * A * ((A - 1) + (A + 1) * c);
        n2 = A * ((A + 1) + (A - 1) * c - s);
        a0 = (A + 1) - (A - 1) * c + s;
        a1 = 2 * ((A - 1) - (A + 1) * c);
        a2 = (A + 1) - (A - 1) * c - s;
        break;
    }
    case LowPass:
        n0 = n2 = (1 - c) / 2, n1 = 1 - c;
        break;
    case HighPass:
        n0 = n2 = (1 + c) / 2, n1 = -(1 + c);
        break;
    case BandPass:
        n0 = a, n1 = 0, n2 = -a;
        break;
    case Notch:
        n0 = n2 = 1, n1 = -2 * c;
        break;
    case AllPass:
        n0 = 1 - a, n1 = -2 * c, n2 = 1 + a;
        break;
    default:
        throw OxException("Invalid filter type.", 2);
    }
    T scale = 1 / a0; // one division, as filters that move are designed every few samples
    b0 = n0 * scale + Offset;
    b1 = n1 * scale + Offset;
    b2 = n2 * scale + Offset;
    negA1 = Offset - a1 * scale;
    negA2 = Offset - a2 * scale;
}

template struct Filter<double>;

void DesignSections(Filter<double>* filters, int count, int type, double gainDb, double frequency,
                    double sampleRate, const double* q)
{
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
