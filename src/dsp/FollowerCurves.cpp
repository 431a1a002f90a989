/*
 * Holds the curves by which a follower's level approaches its input, and the rules that adapt the
 * release time to that level. Each curve moves Smoothed within its own scale: linear, squared,
 * square root or logarithmic, the last with a weight that may grow with the distance. The updates
 * run after the steps and leave a new coefficient in the channel for the release steps that
 * follow.
 */
#include "dsp/Follower.h"

#include <algorithm>
#include <cmath>

namespace {
// exp(x), quickly for what levels move by within a sample.
double GetFactor(double x)
{
    // The series ends after the fourth power; below 0.003 the rest is about 2e-15 at most.
    return std::fabs(x) < 0.003 ? 1 + x * (1 + x / 2 * (1 + x / 3 * (1 + x / 4))) : std::exp(x);
}

// The weighted mean of the logarithms of level and input.
void MoveLogarithmic(OxFollower::Channel& channel, double x, double weight)
{
    // Comparing for equality is enough, since LogSource is a copy of the last result. While this
    // curve runs alone, one logarithm per sample is saved.
    if (channel.LogSource != channel.Smoothed) // another curve has moved it
        channel.LogSmoothed = std::log(channel.Smoothed);
    // Both x and the level must be above 0, which the follower's floor provides. A weight of 0.5
    // leads from 1 towards 0.01 to 0.1, the geometric mean.
    double step = weight * (std::log(x) - channel.LogSmoothed);
    channel.LogSmoothed += step;
    channel.Smoothed = channel.LogSource = channel.Smoothed * GetFactor(step);
}

bool IsUpdateDue(OxFollower::Channel& channel)
{
    // The counter belongs to the channel, so channels that share a follower don't disturb each
    // other's rhythm.
    if (++channel.Counter < 16)
        return false;
    channel.Counter = 0;
    return true;
}
} // namespace

void StepLinear(OxFollower::Channel& channel, double x, double c)
{
    channel.Smoothed = x + (channel.Smoothed - x) * c;
}

void StepLogarithmic(OxFollower::Channel& channel, double x, double c)
{
    MoveLogarithmic(channel, x, 1 - c);
}

void StepSquared(OxFollower::Channel& channel, double x, double c)
{
    double y = channel.Smoothed;
    // From 1 towards 0 with c = 0.5 this gives 0.707, where the linear curve gives 0.5 and the
    // square root one 0.25.
    channel.Smoothed = std::sqrt(x * x + (y * y - x * x) * c);
}

void StepSquareRoot(OxFollower::Channel& channel, double x, double c)
{
    double root = std::sqrt(x);
    root += (std::sqrt(channel.Smoothed) - root) * c;
    channel.Smoothed = root * root;
}

void StepAdaptiveAttack(OxFollower::Channel& channel, double x, double c)
{
    // At a distance of 0.1 this equals the plain logarithmic curve; greater jumps go faster. The
    // limit of 1 keeps the level from passing x.
    MoveLogarithmic(channel, x, std::min((x - channel.Smoothed + 0.9) * (1 - c), 1.0));
}

void StepAdaptiveRelease(OxFollower::Channel& channel, double x, double c)
{
    MoveLogarithmic(channel, x, std::min((channel.Smoothed - x + 0.9) * (1 - c), 1.0));
}

void StepExtremeAttack(OxFollower::Channel& channel, double x, double c)
{
    MoveLogarithmic(channel, x, std::min((4 * (x - channel.Smoothed) + 0.9) * (1 - c), 1.0));
}

void StepExtremeRelease(OxFollower::Channel& channel, double x, double c)
{
    // The lower bound holds for drops below about 0.095. A drop of 0.5 gives 1.75, squared about
    // 3.06 times the plain weight.
    double speed = std::max(2.1 * (channel.Smoothed - x) + 0.7, 0.9);
    MoveLogarithmic(channel, x, std::min((1 - c) * speed * speed, 1.0));
}

void UpdateReleaseTimeAutomatic(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel)
{
    if (!IsUpdateDue(channel))
        return;
    // The further the level is from the threshold, the greater the change; below the threshold its
    // sign turns.
    double time = channel.ReleaseTime + (channel.Smoothed - times.Threshold) * times.Rising;
    channel.ReleaseTime =
        channel.Smoothed > times.Threshold ? std::min(time, times.Longest) : std::max(time, times.Shortest);
    channel.Release = OxCoefficientFromTime(channel.ReleaseTime);
}

void UpdateReleaseTimeAutomaticFast(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel)
{
    if (!IsUpdateDue(channel))
        return;
    // Steps of fixed size, whatever the distance. Falling is added as it is, so it must be
    // negative to shorten the time.
    channel.ReleaseTime = channel.Smoothed > times.Threshold
                              ? std::min(channel.ReleaseTime + times.Rising, times.Longest)
                              : std::max(channel.ReleaseTime + times.Falling, times.Shortest);
    channel.Release = OxCoefficientFromTime(channel.ReleaseTime);
}

void UpdateReleaseTimeCurved(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel)
{
    if (!IsUpdateDue(channel))
        return;
    double above = std::max(channel.Smoothed - times.Threshold, 0.0);
    // With Shortest 0.05, Falling 1 and Rising 2, a level 0.25 above the threshold gives 0.05 +
    // 0.5 * 2 = 1.05 seconds.
    double seconds = times.Shortest + std::sqrt(above * times.Falling) * times.Rising;
    channel.Release = OxCoefficientFromTime(seconds * times.SampleRate);
}

void UpdateReleaseTimeLinear(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel)
{
    if (!IsUpdateDue(channel))
        return;
    double above = std::clamp(channel.Smoothed - times.Threshold, 0.0, 1.0);
    // The lower bound matters when the slope is negative; at 44100 Hz it is 4.41 samples.
    double seconds = std::max(times.Shortest + above * times.Falling, 0.0001);
    channel.Release = OxCoefficientFromTime(seconds * times.SampleRate);
}

void UpdateReleaseTimeLinearFromZero(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel)
{
    if (!IsUpdateDue(channel))
        return;
    // The threshold plays no part here: Shortest 0.1 and a slope of 0.4 give 0.3 seconds at level
    // 0.5.
    double seconds = times.Shortest + std::min(channel.Smoothed, 1.0) * times.Falling;
    channel.Release = OxCoefficientFromTime(seconds * times.SampleRate);
}
