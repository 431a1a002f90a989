/*
 * Multiplies up the magnitudes of sections at the frequency given to the constructor; Add may be
 * called repeatedly before GetDecibels.
 */
#pragma once

#include "dsp/Filter.h"

#include <cmath>
#include <complex>

// What sections in series do to the level of one frequency.
class OxFilterResponse {
public:
    OxFilterResponse(double frequency, double sampleRate)
        : delay(std::polar(1.0, -2 * M_PI * frequency / sampleRate))
    {
    }

    void Add(const OxAudioFilters::Filter<double>* sections, int count)
    {
        for (int i = 0; i < count; i++) {
            const OxAudioFilters::SectionCoefficients& s = sections[i];
            // The feedback coefficients are stored negated, hence the minus in the denominator.
            gain *= std::abs((s.b0 + delay * (s.b1 + delay * s.b2)) /
                             (1.0 - delay * (s.negA1 + delay * s.negA2)));
        }
    }
    double GetDecibels() const { return 20 * std::log10(gain); }

private:
    std::complex<double> delay; // of one sample
    // Without sections the result is 0 dB.
    double gain = 1;
};
