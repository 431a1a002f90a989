#include "plugin/inner/CounterGainState.h"

#include <algorithm>
#include <cmath>

namespace {
double GetEndPhase(double phase, double step, int frames)
{
    double end = frames * step + phase;
    return end - std::floor(end);
}
} // namespace

void CounterGainState::Reset()
{
    version = 0;
    std::fill_n(groups, Groups, Group());
    Release();
    ResetChannelFactors();
    smoothShapes = true;
    editorMode = nullptr;
}

void CounterGainState::NewBlock()
{
    for (Group& group : groups) {
        if (group.counter < group.limit)
            group.locked = false;
        group.heldPhase = group.endPhase;
        group.counter = 0;
    }
}

// The members of a group call this in the same order in every block. The first one whose step differs from
// the held one leads: its step holds for all from then on.
bool CounterGainState::HoldPhase(int index, double& phase, double& step, int frames)
{
    Group& group = groups[index];
    if (group.counter == group.limit) {
        group.limit = 0;
        group.locked = false;
    }
    bool changed = std::fabs(group.heldStep - step) >= 1e-50;
    bool leads = changed && !group.locked;
    if (leads) {
        group.limit = group.counter;
        group.locked = true;
        group.heldStep = step;
    } else {
        step = group.heldStep;
    }
    if (leads || group.counter == 0) {
        group.heldPhase = phase;
        group.endPhase = GetEndPhase(phase, step, frames);
    } else {
        phase = group.heldPhase;
    }
    group.counter++;
    return changed && !leads;
}

void CounterGainState::ResetChannelFactors()
{
    std::fill_n(channelFactors, Channels, 1.0);
}

void CounterGainState::Release()
{
    delete ownedObject;
    ownedObject = nullptr;
}
