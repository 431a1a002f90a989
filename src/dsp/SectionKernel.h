#pragma once

#include "dsp/Cascade.h"
#include "dsp/MovingSection.h"

// Runs chains of second-order sections over one or two channels, which lie side by side in the lanes of a
// register. Every lane computes what plain code computes, so results never depend on the lanes.
namespace SectionKernel {
constexpr int MaxSections = 12;      // the most that one run of clipped sections takes
constexpr int MaxMovingLength = 512; // samples, of a run of moving ones

struct Chains {
    const OxAudioFilters::Filter<double>* filters;
    int count;             // number of sections, at least 1
    int stride = 1;        // distance between the filters, and between the states, of neighbouring sections
    int channelStride = 0; // distance between the filters of the two channels
    OxAudioFilters::Channel channels[2];
};

// As much for sections that move: each point of theirs holds for `interval` samples.
struct MovingChains {
    const OxAudioFilters::MovingSection* sections;
    int count;
    int interval;
    OxAudioFilters::Channel channels[2];
};

// A single channel is given twice. What each section gives is rounded and gets 1e-15 added.
void Run(const Chains& chains, int length);
void RunClipped(const Chains& chains, int channelCount, int length);
void RunMoving(const MovingChains& chains, int channelCount, int length); // clipped, too
} // namespace SectionKernel
