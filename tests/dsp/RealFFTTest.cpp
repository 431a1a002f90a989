/*
 * Compares the real FFT of noise with a transform summed directly, for sizes from 2 to 32768, with
 * and without AVX, then inverts it in place and expects the noise again, times the scale.
 */
#include "dsp/RealFFT.h"
#include "dsp/ProcessorFeatures.h"
#include "support/Signals.h"

#include <cmath>
#include <complex>
#include <gtest/gtest.h>

namespace {
std::complex<double> GetBin(const OxList<float>& signal, int bin)
{
    std::complex<double> sum = 0;
    // Taking the product modulo the length keeps the angle within one turn, where it loses no
    // precision.
    for (int i = 0; i < signal.GetCount(); i++)
        sum += double(signal[i]) *
               std::polar(1.0, -2 * M_PI * (int64_t(i) * bin % signal.GetCount()) / signal.GetCount());
    return sum;
}
} // namespace

TEST(RealFFT, SpectrumAndInverseOfEverySize)
{
    DetectProcessorFeatures();
    bool hadAVX = HasAVX;
    for (bool wide : {false, true})
        for (int order = 1; order <= 15; order++) {
            HasAVX = wide && hadAVX;
            int size = 1 << order;
            OxList<float> signal, data;
            signal.Resize(size);
            FillNoise(signal.GetData(), size);
            data = signal;
            OxRealFFT fft;
            fft.NormaliseInverse = true;
            fft.SetSize(size);
            fft.Forward(data.GetData());
            double tolerance = 2e-6 * std::sqrt(size) * order;
            // The two purely real bins, 0 and half the size, share the first pair. The others
            // follow as real and imaginary parts.
            EXPECT_NEAR(data[0], GetBin(signal, 0).real(), tolerance);
            EXPECT_NEAR(data[1], GetBin(signal, size / 2).real(), tolerance);
            for (int k = 1; k < size / 2; k += 1 + size / 64) {
                EXPECT_NEAR(data[2 * k], GetBin(signal, k).real(), tolerance) << size << " " << k;
                EXPECT_NEAR(data[2 * k + 1], GetBin(signal, k).imag(), tolerance) << size << " " << k;
            }
            fft.InverseScale = 3;
            fft.Inverse(data.GetData());
            for (int i = 0; i < size; i++)
                ASSERT_NEAR(data[i], 3 * signal[i], 1e-5) << size << " " << i;
        }
    // The flag is global, so later tests need it back.
    HasAVX = hadAVX;
}
