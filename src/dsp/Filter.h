#pragma once

namespace OxAudioFilters {
enum FilterType {
    Peak,
    LowShelf,
    HighShelf,
    LowPass,
    HighPass,
    LowPass6, // first order, 6 dB per octave
    HighPass6,
    BandPass, // 0 dB at its peak
    Notch,
    AllPass,
    AllPass6,
};

// Of a second-order section: y[n] = b0 x[n] + b1 x[n-1] + b2 x[n-2] + negA1 y[n-1] + negA2 y[n-2]
struct SectionCoefficients {
    bool operator==(const SectionCoefficients&) const = default;

    double b0, b1, b2, negA1, negA2;
};

template <class T>
struct Filter : SectionCoefficients {
    // Frequencies are cut just below half the sample rate, where sections would turn unstable.
    void Design(int newType, T gainDb, T newFrequency, T newSampleRate, T newQ);

    // Second-order types only, from the stored cosW and alpha. The amplitude is 10^(gain / 40).
    void ComputeCoefficients(T amplitude);

    T cosW;
    T alpha;
    int type;
    T gain; // dB
    T frequency;
    T sampleRate;
    T q;
};

extern template struct Filter<double>;

// Designs sections that differ only in their Q; the same coefficients as by Design, but cheaper.
void DesignSections(Filter<double>* filters, int count, int type, double gainDb, double frequency,
                    double sampleRate, const double* q);
} // namespace OxAudioFilters
