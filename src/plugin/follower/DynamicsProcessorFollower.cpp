/*
 * Stores the side chain settings and designs the two band limit filters, whose active flags
 * FilterSideChain then reads.
 */
#include "plugin/follower/DynamicsProcessorFollower.h"

#include <cmath>

void OxDynamicsProcessorFollower::StoreSettings(const OxStoreContext& context, bool withBandLimits)
{
    context.StoreAlways("EnabledSideChain", EnabledSideChain);
    // Without band limits, their values are neither written nor read.
    if (withBandLimits) {
        context.StoreAlways("SideChainMinF", SideChainMinF);
        context.StoreAlways("SideChainMaxF", SideChainMaxF);
        context.StoreAlways("SideChainResonance", SideChainResonance);
        context.StoreAlways("SideChainMaxQ", SideChainMaxQ);
    }
    context.StoreAlways("DynamicsPsychoAcousticPrefiltering", DynamicsPsychoAcousticPrefiltering);
    context.StoreAlways("ThreePhaseFiltering", ThreePhaseFiltering);
    context.StoreAlways("SideChainEqEnabled", SideChainEqEnabled);
    SideChainEq.Store(context.GetSubContext("SideChainEq"));
}

void OxDynamicsProcessorFollower::UpdateSideChainFilter(double sampleRate)
{
    // Within 1 Hz of the end of the range a limit counts as none: 19999.5 leaves the filter off,
    // 19999 turns it on. An inactive filter keeps its old design, as it isn't run.
    lowPassActive = EnabledSideChain && std::fabs(SideChainMaxF - 20000) >= 1;
    highPassActive = EnabledSideChain && std::fabs(SideChainMinF - 20) >= 1;
    if (lowPassActive)
        lowPass.Design(OxAudioFilters::LowPass, 0, SideChainMaxF, sampleRate, SideChainResonance);
    if (highPassActive)
        highPass.Design(OxAudioFilters::HighPass, 0, SideChainMinF, sampleRate, SideChainMaxQ);
}
