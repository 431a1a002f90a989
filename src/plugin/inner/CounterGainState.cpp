/*
 * Resets the shared state and keeps the oscillators of a group in step within a block, which
 * NewBlock has to open.
 */
#include "plugin/inner/CounterGainState.h"

#include <algorithm>

void CounterGainState::Reset()
{
    version = 0;
    std::fill_n(groups, Groups, Group());
    ResetChannelFactors();
    editorMode = nullptr;
}

void CounterGainState::NewBlock()
{
    for (Group& group : groups)
        group.isLed = false;
}

void CounterGainState::HoldPhase(int index, double& phase, double& step)
{
    Group& group = groups[index];
    // A later caller's values are overwritten: if the leader came with phase 0.2, one with 0.7
    // leaves with 0.2.
    if (!group.isLed)
        group = {true, phase, step};
    phase = group.phase;
    step = group.step;
}

void CounterGainState::ResetChannelFactors()
{
    std::fill_n(channelFactors, Channels, 1.0);
}
