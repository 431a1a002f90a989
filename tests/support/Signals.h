/*
 * Makes test signals that are the same in every run and measures what processing has done to them.
 * Noise and sines are plain lists of floats; the measuring functions skip what lies before start,
 * for instance while a filter settles.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

using Samples = std::vector<float>;

inline void FillNoise(float* values, int count, float level = 1, unsigned seed = 1)
{
    for (int i = 0; i < count; i++) {
        seed = seed * 214013 + 2531011;
        // Bits 16 to 31 give 0 to 65535, shifted to -1 up to just below 1. Seed 1 becomes 2745024,
        // whose upper half is 41: (41 - 32768) / 32768 = -0.9988.
        values[i] = (int(seed >> 16 & 0xFFFF) - 32768) / 32768.0f * level;
    }
}

inline Samples MakeNoise(int length, float level = 1, unsigned seed = 1)
{
    Samples noise(length);
    FillNoise(noise.data(), length, level, seed);
    return noise;
}

inline Samples MakeSine(double frequency, int length, float level = 0.5f, double sampleRate = 48000)
{
    Samples result(length);
    for (int i = 0; i < length; i++)
        result[i] = level * (float)std::sin(2 * M_PI * frequency * i / sampleRate);
    return result;
}

// The start has to lie below the length, or there is nothing to divide by.
inline double GetRMS(const Samples& values, int start = 0)
{
    double sum = 0;
    for (int i = start; i < (int)values.size(); i++)
        sum += double(values[i]) * values[i];
    return std::sqrt(sum / (values.size() - start));
}

// The second list must be at least as long as the first.
inline double MaxDifference(const Samples& a, const Samples& b, int start = 0)
{
    double result = 0;
    for (size_t i = start; i < a.size(); i++)
        result = std::max(result, std::abs(double(a[i]) - b[i]));
    return result;
}

// What a change has added to a sine: the peak behind a notch at its frequency, in dB of the sine.
inline double GetClick(const Samples& values, double frequency, int start, double level = 0.25,
                       double sampleRate = 48000)
{
    // For a steady sine, x[i] - 2 cos(w) x[i-1] + x[i-2] is 0 at any level and phase, so what
    // remains is the disturbance. The start must be at least 2.
    double turn = 2 * std::cos(2 * M_PI * frequency / sampleRate);
    double peak = 0;
    for (int i = start; i < (int)values.size(); i++)
        peak = std::max(peak, std::abs(values[i] - turn * values[i - 1] + values[i - 2]));
    // A lasting step of 0.25 on a low sine of that level gives 0 dB. The small addend keeps
    // silence at -200 dB instead of minus infinity.
    return 20 * std::log10(peak / level + 1e-10);
}
