#include "dsp/FIRDesign.h"

#include <algorithm>
#include <cmath>

template <int N>
void OxFIRDesign<N>::DesignLowPass(float cutoff, float sampleRate, int length, double transition,
                                   bool applyWindow)
{
    MaxLength = Length = std::min(length | 1, N);
    if (transition > 0) {
        double needed = 180 / (transition / sampleRate * 14.357078426905355);
        Length = std::min(Length, int(std::min(needed, 1e6)) | 1);
    }
    int centre = MaxLength / 2;
    Taps[centre] = 2 * cutoff / sampleRate;
    double w = Taps[centre] * M_PI;
    for (int k = 1; k <= centre; k++)
        Taps[centre - k] = Taps[centre + k] = k <= Length / 2 ? float(std::sin(k * w) / (k * M_PI)) : 0;
    if (!applyWindow)
        return;
    if (window.Size != Length)
        window.Generate(Length, OxSignalWindow::Kaiser);
    float* first = Taps + centre - Length / 2;
    OxMultiplyVectors(first, first, window.Values.GetData(), Length);
}

void MultiplySpectra(float* spectrum, const float* factor, int size)
{
    float zero = spectrum[0] * factor[0], nyquist = spectrum[1] * factor[1];
    ComplexMultiplySSE(spectrum, spectrum, factor, size / 2);
    spectrum[0] = zero;
    spectrum[1] = nyquist;
}

template class OxFIRDesign<513>;
template class OxFIRDesign<2049>;
