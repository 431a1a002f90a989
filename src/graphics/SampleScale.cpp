/*
 * Converts a sample to the level at which an image shows it.
 */
#include "graphics/SampleScale.h"

#include <cmath>

static double GetLevel(double sample, double silence, double range)
{
    double size = std::fabs(sample);
    // The logarithm of 0 would be minus infinity. At the threshold the formula itself reaches 0:
    // 1e-6 is -120 dB, and -120 / 120 + 1 = 0.
    return size < silence ? 0 : 20 * std::log10(size) / range + 1;
}

double OxScaleSample(OxSampleScale scale, double sample)
{
    switch (scale) {
    case OxSampleScale::Absolute:
        return std::fabs(sample);
    case OxSampleScale::Square:
        return sample * sample;
    case OxSampleScale::Decibels90:
        return GetLevel(sample, 0.0000316227766, 90);
    case OxSampleScale::Decibels120:
        return GetLevel(sample, 1e-6, 120);
    default:
        return sample;
    }
}
