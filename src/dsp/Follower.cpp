/*
 * Turns a block of signal power, in place, into a smoothed amplitude. The detector works on power
 * and lets it fall no faster than PeakDecay allows; the root and a small floor then give the
 * smoother positive amplitudes for its attack and release steps. What lasts between blocks lies in
 * the Channel, so one follower can serve several.
 */
#include "dsp/Follower.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Floor = 1e-15f; // keeps levels positive, as the logarithmic curves need them
constexpr float HighestPower = 1e6f;

// Nothing endless may enter what remembers, nor anything that would leave its rounding error behind.
void LimitPower(float* values, int count)
{
    for (int i = 0; i < count; i++) {
        float x = values[i];
        // NaN fails the comparison and becomes 0 as negative values do; infinity becomes
        // HighestPower.
        values[i] = x > 0 ? std::min(x, HighestPower) : 0;
    }
}
} // namespace

void OxFollower::Process(Channel& channel, float* values, int count) const
{
    LimitPower(values, count);
    Detect(channel, values, count);
    SqrtVector(values, count);
    AddConstantSSE(values, count, Floor);
    Smooth(channel, values, count);
    channel.BlockPeak = OxPeakOfVector(values, count);
}

void OxFollower::Detect(Channel& channel, float* values, int count) const
{
    double level = channel.Level;
    if (PeakMode) {
        // With a PeakDecay of 0.5 the powers 1, 0, 0 give 1, 0.5, 0.25.
        for (int i = 0; i < count; i++)
            values[i] = float(level = std::max<double>(values[i], level * PeakDecay));
    } else if (RmsMode) {
        for (int i = 0; i < count; i++) {
            // Fed singly, so that each sample gets the mean up to itself.
            channel.Window.Feed(values + i, 1);
            values[i] = float(level = std::max(channel.Window.GetMean(), level * PeakDecay));
        }
    } else {
        for (int i = 0; i < count; i++)
            values[i] = float(level = std::max(level * Average + values[i] * InputGain, level * PeakDecay));
    }
    channel.Level = level;
}

void OxFollower::Smooth(Channel& channel, float* values, int count) const
{
    if (!(channel.Smoothed >= Floor * 0.5)) // only at the start: a level stays above its floor by itself
        channel.Smoothed = Floor;
    for (int i = 0; i < count; i++) {
        double x = values[i];
        if (x > channel.Smoothed)
            AttackStep(channel, x, Attack);
        else
            ReleaseStep(channel, x, channel.Release);
        // Comes after the step, so a new coefficient counts from the next sample on.
        if (UpdateReleaseTime)
            UpdateReleaseTime(Times, channel);
        values[i] = float(channel.Smoothed);
    }
}

double OxCoefficientFromTime(double samples)
{
    // 100 samples give about 0.990; 0 or less gives 0, with which a step reaches its target at
    // once.
    return samples > 0 ? std::exp(-1 / samples) : 0;
}
