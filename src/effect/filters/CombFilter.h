#pragma once

#include "effect/filters/GeneralizedFilter.h"

// Echoes of the signal, fed back, at fixed multiples of the period of the frequency.
class Filter_Comb : public OxGeneralizedFilter::FilterBase {
public:
    static constexpr int MaxTaps = 12;

    struct Taps {
        int Count;
        int Span;               // length of the delay line, in 50 ms
        double Ratios[MaxTaps]; // delays in periods
        double Gains[MaxTaps];
    };
    static const Taps CombTaps[8], DiffuserTaps[8];

    explicit Filter_Comb(const Taps* taps) : taps(taps) {}
    void SetParameters(const OxGeneralizedFilter::FilterParameters& parameters) override;
    void ProcessBlock(const OxGeneralizedFilter::Block& block) override;
    int GetSectionCount() const override { return 0; }
    bool HasDelay() const override { return true; }

    static int GetLongestDelayLine(double sampleRate);

private:
    void ProcessChannel(OxAudioFilters::Delay<float>& line, const float* input, float* output, int length,
                        double limit);

    const Taps* taps;
    int lineLength = 0;
    int reach = 0;        // samples that the nearest tap can read before any of them is written
    int offsets[MaxTaps]; // ahead of the oldest sample
    float fractions[MaxTaps];
    double feedback = 0;
    double outputGain = 0;
};
