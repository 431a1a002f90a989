#pragma once

// Weights of a one-pole low-pass filter, whose user advances the value.
struct OxOnePoleSmoother {
    void SetTimeConstant(double samples);

    double value = 0;
    double inputWeight = 1, feedbackWeight = 0;
};
