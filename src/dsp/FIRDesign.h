#pragma once

#include "dsp/RealFFT.h"
#include "dsp/SignalWindow.h"
#include "dsp/Vectors.h"

// Designs a low-pass of up to N taps.
template <int N>
class OxFIRDesign {
public:
    // The length is made odd. A transition band above 0 Hz shortens the filter to what it needs.
    void DesignLowPass(float cutoff, float sampleRate, int length, double transition, bool applyWindow);

    double Attenuation = 170; // dB, of the stop band

    float Taps[N] = {}; // centred on MaxLength / 2
    int MaxLength = 0;
    int Length = 0; // taps that are not 0

private:
    OxSignalWindow window; // kept for designs of the same kind
};

// N taps and the spectra of both halves of them, for fast convolution in frames of N / 2.
template <int N>
struct OxFIRKernel {
    OxFIRKernel() { FFT.NormaliseInverse = true; }

    void MakeSpectra()
    {
        FFT.SetSize(N - 1);
        for (int half = 0, length = N / 2; half < 2; half++) {
            float* spectrum = Spectra[half];
            ZeroVector(spectrum, N - 1);
            CopyVector(spectrum, Design.Taps + half * length, length + half); // the second has one more
            FFT.Forward(spectrum);
            AddConstantSSE(spectrum, N - 1, 1e-15f);
        }
    }

    OxFIRDesign<N> Design;
    float Spectra[2][N - 1];
    OxRealFFT FFT;
};

// Multiplies two spectra as OxRealFFT lays them out; the result may be one of them.
void MultiplySpectra(float* result, const float* a, const float* b, int size);

// The spectrum of a signal of `size` samples with `factor` - 1 zeros put behind each, and the other way that
// of the `size` samples that are left when only every `factor`th stays.
void RepeatSpectrum(float* result, const float* spectrum, int size, int factor);
void FoldSpectrum(float* result, const float* spectrum, int size, int factor);

extern template class OxFIRDesign<513>;
extern template class OxFIRDesign<2049>;
