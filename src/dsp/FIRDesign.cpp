/*
 * Designs windowed-sinc low-passes, and works on spectra packed as real values, with 0 Hz and half
 * the sample rate sharing the first two floats. The spectrum functions treat these two apart from
 * the complex bins that follow. RepeatSpectrum and FoldSpectrum need a result apart from their
 * source, since they write to it before they have read everything.
 */
#include "dsp/FIRDesign.h"

#include <algorithm>
#include <cmath>

template <int N>
void OxFIRDesign<N>::DesignLowPass(float cutoff, float sampleRate, int length, double transition,
                                   bool applyWindow)
{
    MaxLength = Length = std::min(length | 1, N);
    if (transition > 0) {
        // A band of 2000 Hz at 48000 Hz needs 300.9, which becomes 301 taps. The limit of 1e6
        // keeps a tiny band from overflowing the int.
        double needed = 180 / (transition / sampleRate * 14.357078426905355);
        Length = std::min(Length, int(std::min(needed, 1e6)) | 1);
    }
    int centre = MaxLength / 2;
    // The limit of sin(k w) / (k pi) for k = 0, where the formula would divide by 0.
    Taps[centre] = 2 * cutoff / sampleRate;
    double w = Taps[centre] * M_PI;
    // Zeros fill both sides of a shortened filter, so its centre, and with it the delay, depends
    // on MaxLength alone.
    for (int k = 1; k <= centre; k++)
        Taps[centre - k] = Taps[centre + k] = k <= Length / 2 ? float(std::sin(k * w) / (k * M_PI)) : 0;
    if (!applyWindow)
        return;
    if (window.Size != Length || window.Attenuation != Attenuation) {
        window.Attenuation = Attenuation;
        window.Generate(Length, OxSignalWindow::Kaiser);
    }
    float* first = Taps + centre - Length / 2;
    OxMultiplyVectors(first, first, window.Values.GetData(), Length);
}

void MultiplySpectra(float* result, const float* a, const float* b, int size)
{
    // Taken first, because the complex product mixes these two real values and may overwrite its
    // inputs.
    float zero = a[0] * b[0], nyquist = a[1] * b[1];
    ComplexMultiplySSE(result, a, b, size / 2);
    result[0] = zero;
    result[1] = nyquist;
}

// The spectrum of the signal comes again and again, every other time mirrored.
void RepeatSpectrum(float* result, const float* spectrum, int size, int factor)
{
    int bins = size / 2; // half of the spectrum, which is what there is of it
    for (int part = 0; part < factor; part++) {
        float* to = result + part * size;
        to[0] = spectrum[part % 2]; // at 0 Hz or half the sample rate
        to[1] = 0;
        if (part % 2 == 0)
            CopyVector(to + 2, spectrum + 2, size - 2);
        else
            for (int i = 1; i < bins; i++) {
                // Mirrored bins are conjugated: with 8 samples, bin 1 of an odd part is bin 3 with
                // its imaginary part negated.
                to[2 * i] = spectrum[2 * (bins - i)];
                to[2 * i + 1] = -spectrum[2 * (bins - i) + 1];
            }
    }
    result[1] = spectrum[factor % 2];
}

void FoldSpectrum(float* result, const float* spectrum, int size, int factor)
{
    int bins = size / 2;
    ZeroVector(result, size);
    for (int part = 0; part < factor; part++) {
        const float* from = spectrum + part * size;
        // Where two parts meet, a bin and its conjugate fold onto the same place: the real part
        // counts twice and the imaginary parts cancel. The outer ends, added below, count once.
        if (part > 0)
            result[part % 2] += 2 * from[0];
        if (part % 2 == 0)
            AddVectorSSE(result + 2, from + 2, size - 2);
        else
            for (int i = 1; i < bins; i++) {
                result[2 * (bins - i)] += from[2 * i];
                result[2 * (bins - i) + 1] -= from[2 * i + 1];
            }
    }
    result[0] += spectrum[0];
    result[factor % 2] += spectrum[1];
    ScaleVector(result, size, 1.0f / factor);
}

template class OxFIRDesign<513>;
template class OxFIRDesign<2049>;
