#pragma once

#include "core/Relaxed.h"

// Per-block state that the modulation layer and the inner effect share: phases held in common by groups of
// oscillators, and a gain factor per channel.
class CounterGainState {
public:
    static constexpr int Groups = 4, Channels = 8;

    CounterGainState() { Reset(); }
    CounterGainState(const CounterGainState&) = delete;

    void Reset();
    void NewBlock();
    // Gives the first member that asks in a block the lead over the others.
    void HoldPhase(int group, double& phase, double& step);
    void ResetChannelFactors();

    struct Group {
        bool isLed = false; // a group has its leader in this block
        double phase = 0, step = 0;
    };

    int version = 0; // version of the state that is being loaded
    // From the block's start to where modulation moves parameters next; 0 while there is none. Glides end
    // there.
    int framesToNextMove = 0;
    int framesToNextBlock = 0; // to where the effect hears next what the host has moved
    int sideChainChannels = 0; // where there are more than the effect processes
    Group groups[Groups];
    double channelFactors[Channels];
    OxRelaxed<bool> isModulating = false; // modulation moves parameters now
    int* editorMode = nullptr;
};
