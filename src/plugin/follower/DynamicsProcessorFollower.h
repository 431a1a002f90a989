#pragma once

#include "core/StoreContext.h"
#include "dsp/Filter.h"

// Conditions what a level follower listens to.
class OxDynamicsProcessorFollower
{
public:
    void StoreSettings(const OxStoreContext& context, bool withBandLimits);
    void UpdateSideChainFilter(double sampleRate); // after each change of the band limits

    bool EnabledSideChain = false;                    // turns the band limits on
    double SideChainMinF = 20, SideChainMaxF = 20000; // Hz; these two mean no limit
    double SideChainResonance = 0.707;                // Q of the upper limit
    double SideChainMaxQ = 0.5;                       // Q of the lower one
    bool DynamicsPsychoAcousticPrefiltering = false;
    bool ThreePhaseFiltering = false;
    bool SideChainEqEnabled = false;

private:
    OxAudioFilters::Filter<double> lowPass, highPass;
    bool lowPassActive = false, highPassActive = false;
};
