/*
 * Tests what surrounds the spectrum: windows, the reader that cuts a stream into overlapping
 * frames, a pitch detector, FIR low-passes and a smoothing kernel. Expected values are worked out
 * by hand or come from a second way of computing the same thing. The detectors are configured
 * first, then prepared, then written to, and settings changed later are followed by another
 * Prepare. Their state lasts from one write to the next, which several tests rely on.
 */
#include "core/Object.h"
#include "dsp/AudioFFTReader.h"
#include "dsp/FIRDesign.h"
#include "dsp/PitchDetectorFFT.h"
#include "dsp/SignalWindow.h"
#include "dsp/SmoothingKernel.h"

#include <cmath>
#include <gtest/gtest.h>
#include <vector>

TEST(SignalWindow, Shapes)
{
    float sinc = std::sin(1.0f);
    const struct {
        int type;
        float values[5];
    } cases[] = {
        {OxSignalWindow::Rectangular, {1, 1, 1, 1, 1}},
        {OxSignalWindow::Hamming, {0.07672f, 0.53836f, 1, 0.53836f, 0.07672f}},
        {OxSignalWindow::Hann, {0, 0.5f, 1, 0.5f, 0}},
        {OxSignalWindow::Blackman, {0, 0.34f, 1, 0.34f, 0}},
        {OxSignalWindow::Sine, {0, 0.70710677f, 1, 0.70710677f, 0}},
        {OxSignalWindow::Sinc, {sinc, 0.95885108f, 1, 0.95885108f, sinc}},
        {OxSignalWindow::Bartlett, {0, 0.5f, 1, 0.5f, 0}},
        {OxSignalWindow::Gaussian, {0.0439369f, 0.4578334f, 1, 0.4578334f, 0.0439369f}},
    };
    OxSignalWindow window;
    for (const auto& c : cases) {
        window.Generate(5, c.type);
        for (int i = 0; i < 5; i++)
            EXPECT_NEAR(window.Values[i], c.values[i], 1e-6) << c.type << " " << i;
    }
    // With the last argument set, the rectangle of 4 holds only 2 ones, so Sum is 2 and not 4.
    window.Generate(4, OxSignalWindow::Rectangular, true);
    EXPECT_EQ(window.Values[1], 0);
    EXPECT_EQ(window.Values[2], 1);
    EXPECT_EQ(window.Sum, 2);
    EXPECT_THROW(window.Generate(4, 9), OxException);
    EXPECT_NEAR(BesselI0(2), 2.2795853, 1e-6);
}

TEST(AudioFFTReader, FramesOverlap)
{
    struct Counter : OxAudioFFTReader {
        void ProcessFrame(int, float* spectrum) override { frames++, sum = spectrum[0]; }
        int frames = 0;
        float sum = 0;
    } reader;
    const struct {
        double overlap;
        int frames;
    } cases[] = {{0, 2}, {0.5, 3}, {1, 9}};
    // A frame ends after the first 8 samples and then after each step. Steps of 8, 4 and 1 give 2,
    // 3 and 9 frames in 16 samples, so even an overlap of 1 moves on by one sample.
    for (const auto& c : cases) {
        Counter counter;
        counter.Size = 8;
        counter.Overlap = c.overlap;
        counter.Prepare();
        for (int i = 0; i < 16; i++) {
            // The last frame covers just the ones, which makes its bin 0 the sum of the window.
            float x = i < 8 ? 0 : 1;
            counter.Write(&x, 1);
        }
        EXPECT_EQ(counter.frames, c.frames);
        EXPECT_NEAR(counter.sum, 3.5, 1e-5); // of the window
    }
}

namespace {
// A voice of harmonics, each weaker than the one before it.
double DetectPitch(OxPitchDetectorFFT& detector, double frequency, double seconds, double fundamental = 1)
{
    // Each call starts its phase at 0 again but leaves the detector as it is, so a second call
    // continues with what the first has left there.
    float block[100];
    for (int i = 0; i < seconds * detector.SampleRate; i += 100) {
        for (int k = 0; k < 100; k++) {
            double phase = 2 * M_PI * frequency * (i + k) / detector.SampleRate;
            block[k] = float(0.3 * (fundamental * std::sin(phase) + 0.6 * std::sin(2 * phase) +
                                    0.3 * std::sin(3 * phase)));
        }
        detector.Write(block, 100);
    }
    return detector.GetPitch();
}
} // namespace

TEST(PitchDetector, FindsTheFundamental)
{
    for (double rate : {22050.0, 44100.0, 96000.0})
        for (double overlap : {0.5, 0.9})
            for (double frequency : {220.0, 440.0, 987.0}) {
                OxPitchDetectorFFT detector;
                detector.SampleRate = rate;
                detector.Overlap = overlap;
                detector.Prepare();
                EXPECT_NEAR(DetectPitch(detector, frequency, 0.5) / frequency, 1, 0.002)
                    << rate << " " << overlap << " " << frequency;
                // The second harmonic is now twice as strong as the fundamental, 0.6 against 0.3.
                // Mistaking it for the pitch would give a ratio of 2.
                EXPECT_NEAR(DetectPitch(detector, frequency, 0.5, 0.3) / frequency, 1, 0.002)
                    << "weak: " << rate << " " << overlap << " " << frequency;
            }
}

// The formant of an "a" raises some harmonics far above the fundamental of a low voice.
TEST(PitchDetector, FindsTheFundamentalOfVowels)
{
    for (double rate : {44100.0, 96000.0})
        for (double frequency = 82; frequency < 160; frequency *= 1.06) {
            // A new detector for each pitch, so none can lean on the result before it. The steps
            // of 1.06 are about a semitone.
            OxPitchDetectorFFT detector;
            detector.SampleRate = rate;
            detector.Prepare();
            std::vector<float> voice(int(rate / 2));
            for (int k = 1; k * frequency < 3000; k++) {
                // The level peaks at 0.35 for 700 Hz and falls towards 0.05. In a voice of 100 Hz
                // the seventh harmonic is about six times as strong as the fundamental.
                double distance = (k * frequency - 700) / 100, level = 0.05 + 0.3 / (1 + distance * distance);
                for (size_t i = 0; i < voice.size(); i++)
                    voice[i] += float(level * std::sin(2 * M_PI * k * frequency * i / rate));
            }
            detector.Write(voice.data(), (int)voice.size());
            EXPECT_NEAR(detector.GetPitch() / frequency, 1, 0.03) << rate << " " << frequency;
        }
}

// The twin falls silent in the middle; nobody may notice that, nor that there was one.
TEST(PitchDetector, SharesItsWork)
{
    OxPitchDetectorFFT alone, first, second;
    for (OxPitchDetectorFFT* detector : {&alone, &first, &second}) {
        detector->Overlap = 0.98;
        detector->Prepare();
    }
    second.Twin = &first;
    double phase = 0;
    constexpr int Length = 300; // of some frames
    for (int piece = 0; piece < 100; piece++) {
        float samples[Length];
        // The pitch rises with each piece, so a result that is not renewed shows up at once.
        for (float& sample : samples)
            sample = (float)std::sin(phase += 0.03 + piece * 1e-3);
        alone.Write(samples, Length);
        // The twin is written first, so its work on the same samples is already done when the
        // second detector gets them. From piece 50 on, the second has to manage alone.
        if (piece < 50)
            first.Write(samples, Length);
        second.Write(samples, Length);
        ASSERT_EQ(second.GetPitch(), alone.GetPitch()) << piece;
    }
    // The steps per sample grew from 0.079 at the twin's last piece to 0.129, a factor of 1.6.
    // This shows that the pitch did move on after the twin fell silent.
    EXPECT_GT(alone.GetPitch(), 1.5 * first.GetPitch());
}

TEST(PitchDetector, HoldsAndSmoothes)
{
    OxPitchDetectorFFT detector;
    detector.HoldTime = 0.3;
    detector.Prepare();
    // 0.2 seconds are shorter than the hold time, so no pitch is reported yet. The next call adds
    // 0.4 seconds to them.
    EXPECT_EQ(DetectPitch(detector, 440, 0.2), 0);
    EXPECT_NEAR(DetectPitch(detector, 440, 0.4), 440, 1);

    detector.HoldTime = 0;
    detector.Smoothing = 0;
    detector.Prepare();
    DetectPitch(detector, 200, 0.5);
    // The tone leaps by two octaves, but within a second the pitch may rise only by a factor of 10
    // to the 0.01, about 1.023. The first variable is set before the second call runs.
    double before = detector.GetPitch(), after = DetectPitch(detector, 800, 1);
    EXPECT_NEAR(std::log10(after / before), 0.01, 0.002); // decades per second

    float silence[44100] = {};
    // Silence has no pitch, and the last one found is kept.
    detector.Write(silence, 44100);
    EXPECT_NEAR(detector.GetPitch() / after, 1, 0.01);
}

TEST(FIRDesign, LowPass)
{
    OxFIRKernel<513> kernel;
    // The cutoff is a quarter of the rate, so the taps are sin(pi n / 2) / (pi n) around a centre
    // of 0.5, and every second one beside it is 0.
    kernel.Design.DesignLowPass(11025, 44100, 5, 0, false);
    const float expected[] = {0, 0.31830987f, 0.5f, 0.31830987f, 0};
    for (int i = 0; i < 5; i++)
        EXPECT_NEAR(kernel.Design.Taps[i], expected[i], 1e-7);

    // 600 taps are more than the kernel can hold, so it takes 513. Taps 10 and 502 mirror each
    // other around 256.
    kernel.Design.DesignLowPass(11025, 44100, 600, 0, true);
    EXPECT_EQ(kernel.Design.Length, 513);
    EXPECT_EQ(kernel.Design.Taps[10], kernel.Design.Taps[502]);
    kernel.MakeSpectra();
    auto getGain = [&](int bin) { // an even one, where the second half is in phase with the first
        const float *a = kernel.Spectra[0] + 2 * bin, *b = kernel.Spectra[1] + 2 * bin;
        return std::hypot(a[0] + b[0], a[1] + b[1]);
    };
    EXPECT_NEAR(getGain(100), 1, 1e-5);
    // Bin 128 is the cutoff, as 512 bins span 44100 Hz. Here the gain is half, while bins 100 and
    // 156 lie well inside and outside the passband.
    EXPECT_NEAR(getGain(128), 0.5, 1e-2);
    EXPECT_LT(getGain(156), 1e-5);
    EXPECT_GT(getGain(130), 0.05);
    kernel.Design.Attenuation = 60; // falls faster, not as deep
    kernel.Design.DesignLowPass(11025, 44100, 600, 0, true);
    kernel.MakeSpectra();
    EXPECT_LT(getGain(130), 2e-3);

    // The fourth argument of 4410 makes the design shorter than the 513 taps allowed, but must
    // leave the maximum as it was. The attenuation of 60 is still in force.
    kernel.Design.DesignLowPass(11025, 44100, 513, 4410, true);
    EXPECT_EQ(kernel.Design.Length, 125);
    EXPECT_EQ(kernel.Design.MaxLength, 513);
}

TEST(SmoothingKernel, WrapsAround)
{
    OxSmoothingKernel kernel;
    kernel.SetLength(1);
    float table[] = {1, 0, 0, 0};
    kernel.Filter(table, table, 4, true);
    // The weights are divided by their sum, so the table keeps its total. The last entry gets as
    // much as the second, because the table is treated as a ring.
    double side = std::exp(-4), norm = 1 + 2 * side;
    EXPECT_NEAR(table[0], 1 / norm, 1e-7);
    EXPECT_NEAR(table[1], side / norm, 1e-7);
    EXPECT_EQ(table[2], 0);
    EXPECT_NEAR(table[3], side / norm, 1e-7);

    kernel.SetLength(10); // much wider than the table
    // The kernel goes round the table several times, and still nothing may be lost.
    kernel.Filter(table, table, 4, false);
    EXPECT_NEAR(table[0] + table[1] + table[2] + table[3], 1, 1e-6);
}

TEST(SmoothingKernel, FastEqualsDirect)
{
    OxSmoothingKernel kernel;
    kernel.SetLength(39.5);
    float table[1000], fast[1000], direct[1000];
    // A square wave of period 100 fits ten times into the table, so it continues without a break
    // where the ends meet. Its jumps fall within the reach of the kernel.
    for (int i = 0; i < 1000; i++)
        table[i] = i % 100 < 50 ? 1 : -0.5f;
    kernel.Filter(fast, table, 1000, true);
    kernel.Filter(direct, table, 1000, false);
    for (int i = 0; i < 1000; i++)
        ASSERT_NEAR(fast[i], direct[i], 2e-6);
}
