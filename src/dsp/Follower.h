#pragma once

#include "dsp/MovingAverage.h"

#include <cstdint>

// Follows the level of a signal: a detector of its power, and behind it a smoother with an attack and a
// release curve. Whoever knows the user's settings fills in the members; any number of channels share them.
class OxFollower {
public:
    struct Channel {
        double Level = 0;                       // the detector's power
        double Smoothed = 0;                    // the output, as amplitude
        double LogSmoothed = 0, LogSource = -1; // logarithm of the output, and the output that it belongs to
        double BlockPeak = 0;
        double Release = 0;     // coefficient in use
        double ReleaseTime = 0; // samples; the automatic modes adapt it
        OxMovingAverage Window;
        uint8_t Counter = 0; // samples since the last update of the release time
        const OxFollower* Owner = nullptr;
    };

    // What the updates of the release time work with. Rates are per update; times are in samples for the
    // automatic modes, else in seconds.
    struct ReleaseTimes {
        double Falling = 0; // or the slope
        double Rising = 0;  // or the range
        double Shortest = 0, Longest = 0;
        double Threshold = 0; // amplitude
        double SampleRate = 44100;
    };

    // Moves the smoothed level towards x; a coefficient of 0 reaches it at once, 1 never.
    using Step = void (*)(Channel& channel, double x, double coefficient);
    using ReleaseTimeUpdate = void (*)(const ReleaseTimes& times, Channel& channel);

    // Replaces the power of each sample, a mean over the channels, by the level.
    void Process(Channel& channel, float* values, int count) const;

    double SampleRate = 0;
    bool PeakMode = true; // else the mean over a window, or else a one-pole average
    bool RmsMode = false;
    double WindowLength = 0;           // samples
    double InputGain = 1, Average = 0; // weights of the one-pole average
    double PeakDecay = 0;              // coefficient, as the three below
    double Attack = 0, Release = 0;    // the release is that of channels with a fixed time
    Step AttackStep = nullptr, ReleaseStep = nullptr;
    ReleaseTimeUpdate UpdateReleaseTime = nullptr; // null: the release time is fixed
    ReleaseTimes Times;

private:
    void Detect(Channel& channel, float* values, int count) const;
    void Smooth(Channel& channel, float* values, int count) const;
};

// The factor by which a value decays with each sample to fall to 1/e in that many.
double OxCoefficientFromTime(double samples);

// Attack and release curves
void StepLinear(OxFollower::Channel& channel, double x, double coefficient);
void StepLogarithmic(OxFollower::Channel& channel, double x, double coefficient);
void StepSquared(OxFollower::Channel& channel, double x, double coefficient);
void StepSquareRoot(OxFollower::Channel& channel, double x, double coefficient);
void StepAdaptiveAttack(OxFollower::Channel& channel, double x, double coefficient);
void StepAdaptiveRelease(OxFollower::Channel& channel, double x, double coefficient);
void StepExtremeAttack(OxFollower::Channel& channel, double x, double coefficient);
void StepExtremeRelease(OxFollower::Channel& channel, double x, double coefficient);

// Release times that depend on the level. They act on every 16th call.
void UpdateReleaseTimeAutomatic(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel);
void UpdateReleaseTimeAutomaticFast(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel);
void UpdateReleaseTimeCurved(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel);
void UpdateReleaseTimeLinear(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel);
void UpdateReleaseTimeLinearFromZero(const OxFollower::ReleaseTimes& times, OxFollower::Channel& channel);
