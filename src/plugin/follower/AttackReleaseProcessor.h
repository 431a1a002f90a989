#pragma once

#include "dsp/Follower.h"
#include "shapes/EnvelopeComputer.h"

class OxStoreContext;

// A level follower behind the user's settings, with curves of the user's own.
class OxAttackReleaseProcessor : public OxFollower {
public:
    struct Settings {
        void Store(const OxStoreContext& context);

        double SampleRate = 0;                 // not stored
        double Attack = 0.001, Release = 0.01; // seconds; the longest release where it varies
        double AutoReleaseSpeed = 0.1;
        double Threshold = 0.3; // amplitude, of the release time modes
        double RMSLength = 0;   // seconds; 0 detects peaks
        double PeakHold = 0;    // seconds
        bool TrueRMS = true;    // averages over a window instead of by one pole
        int ReleaseTimeMode = OxReleaseTimeMode::Manual;
        int AttackMode = OxAttackReleaseMode::Fast, ReleaseMode = OxAttackReleaseMode::Fast;
    };

    OxAttackReleaseProcessor();
    void ResetShapes();

    // After each change of a setting, of a shape or of the sample rate, then PrepareBlock for each channel.
    void Update(const Settings& settings);
    void PrepareBlock(Channel& channel) const;

    OxEnvelope AttackShape, ReleaseShape; // speed by the distance to the input

private:
    static double GetCustomWeight(OxEnvelopeComputer& shape, double distance, double coefficient);
    static void StepCustomAttack(Channel& channel, double x, double coefficient);
    static void StepCustomRelease(Channel& channel, double x, double coefficient);
    static void StepCustomLogAttack(Channel& channel, double x, double coefficient);
    static void StepCustomLogRelease(Channel& channel, double x, double coefficient);

    void UpdateDetector(const Settings& settings);
    void ChooseSteps(const Settings& settings);
    void UpdateReleaseTimes(const Settings& settings);

    mutable OxEnvelopeComputer attackComputer, releaseComputer; // their cursors move while processing
};
