#pragma once

#include "dsp/Cascade.h"

// Runs chains of second-order sections over one or two channels, which lie side by side in the lanes of a
// register. Every lane computes what plain code computes, so results never depend on the lanes.
namespace SectionKernel {
constexpr int MaxSections = 12; // in one run

struct Chains {
    const OxAudioFilters::Filter<double>* filters;
    int count;             // of sections, at least 1
    int stride = 1;        // between the filters, and between the states, of neighbouring sections
    int channelStride = 0; // between the filters of the two channels
    OxAudioFilters::Channel channels[2];
};

void Run(const Chains& chains, int channelCount, int length);
void RunClipped(const Chains& chains, int channelCount, int length);
} // namespace SectionKernel
