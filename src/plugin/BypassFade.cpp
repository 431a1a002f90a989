/*
 * Moves one position along a time line for both directions: below 0 the effect runs unheard, from
 * 0 to Length it is mixed in, and Away means that it rests. Begin sets direction and start, FadeIn
 * and Mix read the position, and Finish moves it on.
 */
#include "plugin/BypassFade.h"

#include <algorithm>

bool OxBypassFade::Begin(bool isBypassed, int effectLatency)
{
    if (isFresh)
        position = isBypassed ? Away : Length;
    else if (isBypassed && position <= 0)
        position = Away;
    bool starts = !isBypassed && !IsRunning();
    latency = effectLatency;
    // With a latency of 100 this is -612: 512 samples to fade the input in, 100 for them to come
    // through, then Mix starts from 0.
    if (starts)
        position = -latency - Length;
    step = isBypassed ? -1 : 1;
    isFresh = false;
    return starts;
}

float OxBypassFade::GetShare(int place)
{
    float x = std::clamp(float(place) / Length, 0.0f, 1.0f);
    return x * x * (3 - 2 * x);
}

void OxBypassFade::FadeIn(float* input, int count) const
{
    int start = position + latency + Length;
    for (int i = 0; i < count && start + i < Length; i++)
        input[i] *= GetShare(start + i);
}

void OxBypassFade::Mix(float* wet, const float* dry, int count) const
{
    for (int i = 0; i < count; i++) {
        float share = GetShare(position + i * step);
        wet[i] = dry[i] * (1 - share) + wet[i] * share;
    }
}

void OxBypassFade::Finish(int count)
{
    if (IsRunning())
        position = std::min(position + count * step, Length);
}
