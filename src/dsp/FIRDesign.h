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

    float Taps[N] = {}; // centred on MaxLength / 2
    int MaxLength = 0;
    int Length = 0; // taps that are not 0

private:
    OxSignalWindow window; // kept for designs of the same length
};

// The taps and their spectrum of T points, for fast convolution.
template <int N, int T>
struct OxFIRKernel {
    OxFIRKernel() { FFT.NormaliseInverse = true; }

    void MakeSpectrum()
    {
        CopyVector(KernelSpectrum, Design.Taps, N);
        ZeroVector(KernelSpectrum + N, T - N);
        FFT.SetSize(T);
        FFT.Forward(KernelSpectrum);
        AddConstantSSE(KernelSpectrum, T, 1e-15f);
    }

    OxFIRDesign<N> Design;
    float KernelSpectrum[T];
    OxRealFFT FFT;
};

// Multiplies two spectra as OxRealFFT lays them out.
void MultiplySpectra(float* spectrum, const float* factor, int size);

// The spectrum of a signal of `size` samples with `factor` - 1 zeros put behind each, and the other way that
// of the `size` samples that are left when only every `factor`th stays.
void RepeatSpectrum(float* result, const float* spectrum, int size, int factor);
void FoldSpectrum(float* result, const float* spectrum, int size, int factor);

extern template class OxFIRDesign<513>;
extern template class OxFIRDesign<2049>;
