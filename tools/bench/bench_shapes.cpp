/*
 * Measures how long OxSignalGenerator takes to rebuild its waveform after a change of settings and
 * to give out values. AddRebuild wraps a small lambda that changes the generator, and the timed
 * loop runs that lambda and RebuildWaveform in turn. Both groups begin with a reference that does
 * just the bare memory work on arrays: a copy, or an interpolated look-up. main registers both
 * groups before it hands over to RunWithRatios.
 */
#include "Ratios.h"

#include "shapes/SignalGenerator.h"

#include <cstring>

namespace {

// What a modulator drives: each call gets another value of 0..1.
void AddRebuild(const char* name, void (*change)(OxSignalGenerator& generator, double value))
{
    // The lambda runs after AddRebuild has returned, so it must capture name and change by value.
    benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
        OxSignalGenerator generator;
        int step = 0;
        for (auto _ : state) {
            // The value runs from 1/98 to 97/98 and starts over, so it never reaches 0 or 1 and
            // differs from the one before.
            change(generator, (step++ % 97 + 1) / 98.0);
            generator.RebuildWaveform();
        }
    });
}

void AddRebuilds()
{
    benchmark::RegisterBenchmark("rebuild/reference", [](benchmark::State& state) { // copies a table
        static float a[OxSignalGenerator::TableSize], b[OxSignalGenerator::TableSize];
        for (auto _ : state) {
            // Without these two calls the compiler could see that nobody writes a or reads b, and
            // drop the copy.
            benchmark::DoNotOptimize(a);
            memcpy(b, a, sizeof(b));
            benchmark::DoNotOptimize(b);
        }
    });
    // Shape gets a wider range than the others, from 15/98 = 0.15 to 14.85.
    AddRebuild("rebuild/Shape", [](auto& g, double x) { g.Shape = 15 * x; });
    AddRebuild("rebuild/EnvelopeDepth", [](auto& g, double x) { g.EnvelopeDepth = x; });
    AddRebuild("rebuild/StepDepth", [](auto& g, double x) { g.StepDepth = x; });
    AddRebuild("rebuild/Phase", [](auto& g, double x) { g.Operations.Phase = x; });
    AddRebuild("rebuild/Skew", [](auto& g, double x) { g.Operations.Skew = x; });
    AddRebuild("rebuild/FullSkew", [](auto& g, double x) { g.Operations.FullSkew = x; });
    AddRebuild("rebuild/Halve", [](auto& g, double x) { g.Operations.Halve = x; });
    AddRebuild("rebuild/HarmonicLevel", [](auto& g, double x) { g.Operations.HarmonicLevel[2] = x; });
    AddRebuild("rebuild/Transform", [](auto& g, double x) {
        g.Operations.TransformEnable = true;
        g.Operations.Transform.Points[1].y = x;
    });
    AddRebuild("rebuild/AmplitudeTransform", [](auto& g, double x) {
        g.Operations.AmplitudeTransformEnable = true;
        g.Operations.AmplitudeTransform.Points[1].y = x;
    });
    AddRebuild("rebuild/Smoothness", [](auto& g, double x) { g.Smoothness = x; });
    AddRebuild("rebuild/Harmonics", [](auto& g, double x) {
        g.Mode = OxSignalGeneratorMode::Harmonics;
        g.Harmonics.Fullness = x;
        // This is part of the change, so its time counts along with that of RebuildWaveform.
        g.GenerateHarmonics();
    });
}

void AddReading()
{
    constexpr int Length = 512;
    benchmark::RegisterBenchmark("GetValue/reference", [](benchmark::State& state) { // plain table look-up
        // One entry more than the 8192 steps, so that index + 1 exists for the last step as well.
        static float table[8193], out[Length];
        for (auto _ : state) {
            benchmark::DoNotOptimize(table);
            for (int i = 0; i < Length; i++) {
                // For i = 1 the position is 8.192, which gives index 8 and fraction 0.192. The
                // last i, 511, ends at 4186.1, so the upper half of the table is not read.
                double position = i * 0.001 * 8192;
                int index = (int)position;
                float fraction = (float)(position - index);
                out[i] = table[index] * (1 - fraction) + table[index + 1] * fraction;
            }
            benchmark::DoNotOptimize(out);
        }
    });
    benchmark::RegisterBenchmark("GetValue/GetValue", [](benchmark::State& state) {
        static float out[Length];
        OxSignalGenerator generator;
        for (auto _ : state) {
            for (int i = 0; i < Length; i++)
                out[i] = generator.GetValue(i * 0.001);
            benchmark::DoNotOptimize(out);
        }
    });
}

} // namespace

int main(int argc, char** argv)
{
    AddRebuilds();
    AddReading();
    return RunWithRatios(argc, argv);
}
