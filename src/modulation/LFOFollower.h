#pragma once

#include "modulation/LFOProjection.h"
#include "modulation/ModulationBlock.h"
#include "plugin/follower/AttackReleaseProcessor.h"
#include "plugin/follower/DynamicsProcessorFollower.h"
#include "values/Enums.h"

#include <atomic>

// Follows the level of the input, for a modulator in mode "Envelope".
class OxLFOFollower {
public:
    static constexpr double LongestWindow = 0.1; // seconds, of the RMS length

    OxLFOFollower();
    void Reset();
    void InitProcessing(double sampleRate);
    void Listen(const OxModulationBlock& block, float* const* inputs);
    void Store(const OxStoreContext& context);

    OxLFOProjection Projection{"Follower"};
    OxParameterInfo Attack, Release, Hold, RMSLength; // seconds
    OxParameterInfo LevelMin, LevelMax;               // dB, of the range that counts
    OxParameterInfo Threshold;                        // of both channels' summed power
    OxParameterInfo BandpassMin, BandpassMax, BandpassQ;
    OxRelaxed<bool> Maximize = false; // the input counts as full above the threshold and as none below
    OxRelaxed<int> FollowerMode = OxLFOFollowerMode::Logarithmic;
    double Level = 0;                        // 0..1
    std::atomic<bool> UpdatePending = false; // the times have changed; Listen applies them

    OxDynamicsProcessorFollower SideChain;
    OxAttackReleaseProcessor Processor;
    OxAttackReleaseProcessor::Settings Advanced;
    OxAttackReleaseProcessor::Channel State;

private:
    static constexpr int MaxChannels = 8;

    void ResetDetector(); // but for the parameters
    void TakeSettings();  // reads the parameters
    void ApplySettings();
    void Detect(const float* const* inputs, int channelCount, int count);
    double GetLevel() const;
    void StoreDetector(const OxStoreContext& context);

    OxList<OxDynamicsProcessorFollower::Channel> filters; // one for each channel heard so far
    float lowest = 0, highest = 0;                        // samples in this cell
    double peak = 0;                                      // the detector's highest value in this cell
};
