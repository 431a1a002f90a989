/*
 * Square root, exponential and normalisation run as plain loops over floats, while the reductions
 * hand the work to the kernels and return what these store. The kernels for the greatest and least
 * need at least one element, so their callers here test the count first.
 */
#include "dsp/Vectors.h"

#include <bit>
#include <cmath>

void SqrtVector(float* values, int n)
{
    for (int i = 0; i < n; i++)
        values[i] = std::sqrt(values[i]);
}

// exp(x) = 2^k exp(r) with |r| <= ln(2) / 2, the latter by its series.
void ExpVector(float* values, int n)
{
    for (int i = 0; i < n; i++) {
        float x = values[i];
        // The limits keep k + 127 within 1..254, the exponents of normal numbers. NaN fails the
        // comparison and becomes -87.
        x = x > -87.0f ? x : -87.0f;
        x = x < 88.0f ? x : 88.0f;
        constexpr float Rounder = 12582912; // 1.5 x 2^23: adding it leaves the rounded number in the low bits
        float rounded = x * 1.44269504f + Rounder;
        float k = rounded - Rounder;
        // ln(2) is split in two; the first part has so few bits that its product with k is exact.
        // For x = 1, k is 1 and r about 0.307.
        float r = x - k * 0.693359375f + k * 2.12194440e-4f;
        float series = 1.0f / 720;
        series = series * r + 1.0f / 120;
        series = series * r + 1.0f / 24;
        series = series * r + 1.0f / 6;
        series = series * r + 0.5f;
        series = series * r * r + r + 1;
        // The shift pushes out all but the low 9 bits of the sum, which leaves k + 127 in the
        // exponent field.
        values[i] = series * std::bit_cast<float>((std::bit_cast<int>(rounded) + 127) << 23);
    }
}

void OxNormalizeVector(float* out, const float* source, int n, float low, float high)
{
    // Equal bounds make the scale infinite: values above become 1 and those below 0, and the NaN
    // from a value on the bound is turned into 0 by the clipping.
    float scale = 1 / (high - low);
    for (int i = 0; i < n; i++)
        out[i] = (source[i] - low) * scale;
    OxClipVector(out, n, 0, 1);
}

float OxPeakOfVector(const float* values, int n)
{
    float peak = 0;
    if (n > 0)
        MaxAbsVectorSSE(values, n, &peak);
    return peak;
}

float SumOfVector(const float* values, int n)
{
    float sum;
    SumVectorSSE(values, n, &sum);
    return sum;
}

void MinMaxOfVector(const float* values, int n, float* min, float* max)
{
    *min = *max = 0;
    if (n > 0)
        MinMaxVectorSSE(values, n, min, max);
}
