/*
 * Turns block peaks into a squared level that jumps up and decays exponentially, a held peak and a
 * running maximum, recomputing the decay factor only when samples / fallTime changes.
 */
#include "dsp/PeakLevels.h"

#include <algorithm>

void OxPeakLevels::SetSampleRate(double rate)
{
    fallTime = 0.3 * rate;
    holdTime = (int)(2 * rate);
}

void OxPeakLevels::Reset()
{
    for (Channel& channel : channels)
        channel = Channel();
    ResetHighest();
}

void OxPeakLevels::Feed(int index, double peak, int samples)
{
    double time = samples / fallTime;
    if (time != fallOverTime) {
        fallOverTime = time;
        fall = std::exp(-time);
    }
    Channel& channel = channels[index];
    constexpr double Silence = 1e-15; // keeps falling levels from getting denormal
    channel.energy = std::max(peak * peak, fall * channel.energy) + Silence;
    // As || stops early, heldFor grows only when the peak isn't higher; after holdTime samples
    // even a lower peak takes over.
    if (peak > channel.held || (channel.heldFor += samples) >= holdTime) {
        channel.held = peak;
        channel.heldFor = 0;
    }
    if (peak > highest)
        highest = peak;
}
