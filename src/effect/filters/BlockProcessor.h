#pragma once

#include "effect/filters/GeneralizedFilter.h"

// The range of a parameter: control value 0 selects `Low` and 1 selects `High`, at the first sample of a
// block. After each sample the bounds move by their steps. `Low` may lie above `High`.
struct OxGeneralizedFilter::Sweep {
    bool IsConstant() const { return LowStep == 0 && HighStep == 0 && Low == High; }

    double Low = 0, LowStep = 0;
    double High = 0, HighStep = 0;
};

// One block for a filter and some channels.
struct OxGeneralizedFilter::BlockContext {
    const float* const* Inputs = nullptr;
    float* const* Outputs = nullptr; // may be the inputs
    int SampleCount = 0;
    int ChannelCount = 0;
    double SampleRate = 0;                 // Hz
    ChannelState* ChannelStates = nullptr; // one for each channel; the first one counts the samples
    OxGeneralizedFilter* Filter = nullptr;
    int FilterType = 0;
    int UpdateInterval = 1; // samples from one look at the parameters to the next, across blocks

    Sweep FrequencySweep; // log10 of Hz
    Sweep ResonanceSweep; // 0..1, of which the fourth power leads from ResonanceMin to ResonanceMax
    Sweep GainSweep;      // dB
    Sweep CharacterSweep; // 0..1; polymorph types take the mean of the bounds
    double ResonanceMin = 0.05, ResonanceMax = 100;

    const float* ControlCurve = nullptr; // 0..1, one value a sample
    // In its place for one parameter, where they are set
    const float *ResonanceCurve = nullptr, *GainCurve = nullptr, *CharacterCurve = nullptr;
};

// Creates the filter when the type changes and designs it only where its parameters do.
class OxGeneralizedFilter::BlockProcessor {
public:
    static void Process(const BlockContext& context);
};
