#pragma once

#include "dsp/Glide.h"

// Soft clipping: linear below a threshold, bent above it, and 1 from full scale on.
class OxSaturationCurve {
public:
    // Types 0 to 6: sine, polynomial, parabola, rational, hyperbolic tangent, its rational approximation,
    // arctangent. Any other is a straight line.
    void Setup(int type, double threshold);

    // Mixes the bent with the dry signal. Output and input may be the same.
    void Process(float* out, const float* source, int n) const;
    void Advance(int frames); // call it when all channels of a block are done

    OxGlide Wet = 1, Dry = 0;
    OxGlide Asymmetry = 0;   // even harmonics: how much of the squared difference is added
    double AsymmetryEnd = 1; // level where the difference stops to grow; at full scale there is none

private:
    template <class Shape>
    void SetShape();
    template <class Shape>
    static void Run(const OxSaturationCurve& curve, float* out, const float* source, int n);

    void (*RunShape)(const OxSaturationCurve& curve, float* out, const float* source, int n) = nullptr;
    double threshold = 0;
    double inputScale = 1; // multiplies what exceeds the threshold
    double outputScale = 1;
    double normalise = 1; // makes 1 of 1
};
