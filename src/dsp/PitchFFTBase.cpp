#include "dsp/PitchFFTBase.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

template <int N>
void OxPitchFFTBase<N>::Configure(double hopFactor, double sampleRate, int size)
{
    HopFactor = hopFactor;
    PhaseStep = 2 * M_PI / hopFactor;
    BinWidth = sampleRate / size;
    MaxBin = std::min(std::min(size, N) / 2 - 1, int(std::min(2000 / BinWidth, 1e9)));
    MinBin = std::min(MaxBin, int(std::min(50 / BinWidth, 1e9)));
    ZeroVector(Bins[0], N);
}

template <int N>
void OxPitchFFTBase<N>::Analyze(int size, const float* spectrum)
{
    CopyVector(Bins[1], Bins[0], 2 * MaxBin);
    CopyVector(Bins[0], spectrum, 2 * MaxBin);
    int n = std::min(size, N) / 2;
    ComplexMagnitudeSSE(Magnitude, spectrum, n);
    Peak = OxPeakOfVector(Magnitude, n);
    int bin = FindFundamental(size);
    Frequency = bin < 1 ? 0 : GetFrequency(bin);
}

template <int N>
void OxPitchFFTBase<N>::TakeAnalysis(const OxPitchFFTBase& other)
{
    CopyVector(Bins[0], other.Bins[0], 2 * MaxBin); // for the next frame
    Peak = other.Peak;
    Frequency = other.Frequency;
}

// The true one, from how far the phase moved since the last frame.
template <int N>
double OxPitchFFTBase<N>::GetFrequency(int bin) const
{
    if (bin < MinBin || bin >= MaxBin)
        return 0;
    auto getPhase = [bin](const float* bins) -> double {
        return std::atan2(bins[2 * bin + 1], bins[2 * bin]);
    };
    double moved = getPhase(Bins[0]) - getPhase(Bins[1]) - bin * PhaseStep;
    int turns = (1 + int(std::fabs(moved) / M_PI)) / 2;
    moved -= std::copysign(2 * M_PI * turns, moved);
    return (bin + moved * HopFactor / (2 * M_PI)) * BinWidth;
}

template <int N>
int OxPitchFFTBase<N>::FindFundamental(int size)
{
    int n = std::min(size, N) / 2;
    if (n <= 0 || !(Peak >= 1))
        return -1;
    CopyVector(Work, Magnitude, n);
    IsolatePeaks(n);

    int start = FindGreatest(MinBin, MaxBin);
    if (start > MinBin) {
        float threshold = float(Work[start] * 0.01);
        if (threshold <= OxPeakOfVector(Work + MinBin, start - 1 - MinBin)) // there are other peaks below
            start = MultiplyHarmonics(n, start, threshold);
    }
    int bin = FindGreatest(start, MaxBin);
    if (bin < 2 * MinBin)
        return bin;

    // Rather an octave below, if there is something.
    int half = bin / 2;
    float enough = float(Work[bin] * 0.1);
    for (int candidate : {half, half + 1, half - 1})
        if (candidate >= 0 && Work[candidate] >= enough)
            return candidate;
    return bin;
}

// Everything but the summits falls to the spectrum's lowest value. Bins above the searched range matter only
// as the slope of a summit that begins within it.
template <int N>
void OxPitchFFTBase<N>::IsolatePeaks(int n)
{
    float lowest, highest;
    MinMaxOfVector(Work, n, &lowest, &highest);
    auto flatten = [&](int i, int step) {
        float previous = Work[i];
        for (i += step; i >= 0 && i < n && Work[i] < previous; i += step) {
            previous = Work[i];
            Work[i] = lowest;
        }
        return i;
    };
    for (int i = 1, summit = 0; i < n - 1 && summit < MaxBin;) {
        if (Work[i] > Work[i - 1] && Work[i] > Work[i + 1]) {
            summit = i;
            flatten(i, -1);
            i = flatten(i, 1);
        } else {
            i++;
        }
    }
}

// Weighs each bin by its harmonics. Returns the lowest bin that reaches the threshold.
template <int N>
int OxPitchFFTBase<N>::MultiplyHarmonics(int n, int peak, float threshold)
{
    CopyVector(Work, Magnitude, n);
    int lowest = peak;
    for (int i = peak - 1; i >= MinBin; i--) {
        if (Work[i] >= threshold)
            lowest = i;
        else
            Work[i] = 0;
    }
    int k = lowest;
    for (int harmonic = 2; harmonic <= 4; harmonic++)
        for (k = lowest; harmonic * k < n; k++)
            Work[k] *= Magnitude[harmonic * k];
    std::fill(Work + k, Work + n, 0.0f);
    return lowest;
}

template <int N>
int OxPitchFFTBase<N>::FindGreatest(int from, int to) const // the first of equals; `from` in an empty range
{
    return from < to ? int(std::max_element(Work + from, Work + to) - Work) : from;
}

template class OxPitchFFTBase<4096>;
