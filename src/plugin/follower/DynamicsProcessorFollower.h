#pragma once

#include "core/StoreContext.h"
#include "dsp/equalizer/EqualizerProcessor.h"

// Conditions what a level follower listens to.
class OxDynamicsProcessorFollower {
public:
    struct Channel {
        OxIIRState lowPass, highPass, prefilter[4], phaseNetwork[8];
        OxEqualizerProcessor::FilterBank equalizer;
    };

    void StoreSettings(const OxStoreContext& context, bool withBandLimits);
    void UpdateSideChainFilter(double sampleRate); // call it after each change of the band limits

    void SetSampleRate(double sampleRate); // designs all but the band limits

    // Input and output may be the same.
    void FilterSideChain(Channel& channel, const float* input, float* output, int count);

    bool EnabledSideChain = false;                    // turns the band limits on
    double SideChainMinF = 20, SideChainMaxF = 20000; // Hz; these two mean no limit
    double SideChainResonance = 0.707;                // Q of the upper limit
    double SideChainMaxQ = 0.5;                       // Q of the lower one
    bool DynamicsPsychoAcousticPrefiltering = false;
    bool ThreePhaseFiltering = false;
    int AllPassNetwork = 0; // 0..3, for the three phases; 0 has the least ripple. SetSampleRate reads it
    bool SideChainEqEnabled = false;
    OxEqualizerProcessor SideChainEq;

private:
    void DesignAllPassNetwork(double sampleRate, int row);
    void ProcessPhaseNetwork(Channel& channel, const float* input, float* output, int count) const;

    OxAudioFilters::Filter<double> lowPass, highPass;
    bool lowPassActive = false, highPassActive = false;
    OxAudioFilters::Cascade<4> prefilter;           // weights as the ear does
    OxAudioFilters::Filter<double> phaseNetwork[8]; // two branches that differ by a quarter of a cycle
};
