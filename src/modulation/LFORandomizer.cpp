/*
 * Computes random motion as a function of the beat position: whole beats are hashed to fixed
 * values and the fraction moves between them, so the same place with the same settings gives the
 * same value again.
 */
#include "modulation/LFORandomizer.h"

#include "modulation/Settings.h"
#include "plugin/midi/MIDIProcessor.h"

#include <algorithm>
#include <cmath>

double OxLFORandomValue(int64_t n)
{
    constexpr uint64_t Factor = 2140155013ull << 32 | 37214013;
    uint64_t c = (uint64_t)n * Factor;
    uint64_t x = c ^ c >> 18;
    // Sixteen bits divided by 65535 reach both 0 and 1.
    return ((x >> 19 ^ c) & 0xFFFF) / 65535.0;
}

OxLFORandomizer::OxLFORandomizer()
{
    OxInitSetting(Speed, "Randomizer - Speed", -10, 10, 0, OxUnits::Percent);
    OxInitSetting(Smoothness, "Randomizer - Smoothness", 0, 1, 1, OxUnits::Percent);
    Reset();
}

void OxLFORandomizer::Reset()
{
    Projection.Reset();
    OxResetSettings({&Speed, &Smoothness});
}

double OxLFORandomizer::GetValue(const OxModulationBlock& block, double sampleRate)
{
    constexpr double BeatsPerSecond = 2;   // without a host's tempo
    constexpr double Furthest = 1ll << 50; // beyond it numbers have no fraction left
    double time = block.Host.Position;
    // Negated so that NaN counts as no position too. The clock advances here, by 0.02 beats for a
    // cell of 441 samples at 44100 Hz, hence one call per cell.
    if (!(time >= 0)) {
        time = clock;
        clock += block.CellLength * BeatsPerSecond / sampleRate;
    }
    time = std::min(time * std::exp2(Speed.GetFloat()), Furthest);

    int64_t n = (int64_t)time;
    double f = time - n;
    double a = OxLFORandomValue(n), b = OxLFORandomValue(n + 1);
    double c = OxLFORandomValue(n + 2), d = OxLFORandomValue(n + 3);
    // Runs from b at f = 0 to c at f = 1; a and d only shape the slopes.
    double cubic =
        b + f * ((c - a) / 2 + f * (a - 2.5 * b + 2 * c - d / 2 + f * (1.5 * (b - c) + (d - a) / 2)));
    double linear = (1 - f) * b + f * c;
    double smoothness = Smoothness.GetFloat();
    // The curve can swing below its points: 1, 0, 0, 1 gives -0.125 halfway.
    return std::max(smoothness * cubic + (1 - smoothness) * linear, 0.0);
}

void OxLFORandomizer::Store(const OxStoreContext& context)
{
    Projection.Store(context);
    OxStoreSettings(context, {{"Speed", Speed}, {"Smoothness", Smoothness}});
}
