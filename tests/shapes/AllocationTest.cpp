/*
 * Counts memory allocations while a signal generator and an envelope are rebuilt with changing
 * settings, after a first setup that may allocate; the count must not rise.
 */
#include "shapes/ADSR.h"
#include "shapes/SignalGenerator.h"
#include "support/Allocations.h"

#include <gtest/gtest.h>

// What a modulator may drive on the audio thread, from the first block on.
TEST(Allocation, RebuildingTakesNoMemory)
{
    OxSignalGenerator generator;
    OxAudioSample sample;
    sample.Prepare(1, 44100, 10000, true);
    generator.SetSourceSample(sample);
    OxADSR adsr;
    adsr.Update();
    int before = GetAllocationCount();

    generator.EnvelopeDepth = generator.StepDepth = 0.5;
    generator.Operations.TransformEnable = generator.Operations.AmplitudeTransformEnable = true;
    for (double value = -1; value <= 1; value += 0.25) {
        generator.Operations.Skew = generator.Operations.FullSkew = generator.Operations.Halve = value;
        generator.Smoothness = value;
        generator.RebuildWaveform();
    }
    generator.Harmonics.Fullness = 0.7;
    generator.Mode = OxSignalGeneratorMode::Harmonics;
    // Set by hand so that Prepare has to rebuild the waveform and the harmonics here, inside the
    // measured stretch.
    generator.UpdatePending = generator.RegenerateHarmonics = true;
    generator.Prepare();

    adsr.Delay = adsr.Hold = adsr.Smoothing = 0.1;
    adsr.Update();
    EXPECT_EQ(GetAllocationCount(), before);
}
