#include "dsp/PitchFFTBase.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

template <int N>
void OxPitchFFTBase<N>::Configure(double newHopFactor, double sampleRate, int size)
{
    hopFactor = newHopFactor;
    phaseStep = 2 * M_PI / hopFactor;
    binWidth = sampleRate / size;
    maxBin = std::min(std::min(size, N) / 2 - 1, int(std::min(2000 / binWidth, 1e9)));
    minBin = std::min(maxBin, int(std::min(50 / binWidth, 1e9)));
    ZeroVector(bins[0], 2 * maxBin);
}

template <int N>
void OxPitchFFTBase<N>::Analyze(int size, const float* spectrum)
{
    CopyVector(bins[1], bins[0], 2 * maxBin);
    CopyVector(bins[0], spectrum, 2 * maxBin);
    int n = std::min(size, N) / 2;
    float buffers[2][N / 2];
    magnitude = buffers[0];
    work = buffers[1];
    ComplexMagnitudeSSE(magnitude, spectrum, n);
    analysis.peak = OxPeakOfVector(magnitude, n);
    int bin = FindFundamental(size);
    analysis.frequency = bin < 1 ? 0 : GetFrequency(bin);
}

template <int N>
void OxPitchFFTBase<N>::SetLastSpectrum(const float* spectrum)
{
    CopyVector(bins[0], spectrum, 2 * maxBin);
}

// The true one, from how far the phase moved since the last frame.
template <int N>
double OxPitchFFTBase<N>::GetFrequency(int bin) const
{
    if (bin < minBin || bin >= maxBin)
        return 0;
    auto getPhase = [bin](const float* frame) -> double {
        return std::atan2(frame[2 * bin + 1], frame[2 * bin]);
    };
    double moved = getPhase(bins[0]) - getPhase(bins[1]) - bin * phaseStep;
    double turns = std::floor((1 + std::floor(std::fabs(moved) / M_PI)) / 2); // also not-a-number stays that
    moved -= std::copysign(2 * M_PI * turns, moved);
    return (bin + moved * hopFactor / (2 * M_PI)) * binWidth;
}

template <int N>
int OxPitchFFTBase<N>::FindFundamental(int size)
{
    int n = std::min(size, N) / 2;
    if (n <= 0 || !(analysis.peak >= 1))
        return -1;
    CopyVector(work, magnitude, n);
    IsolatePeaks(n);

    int start = FindGreatest(minBin, maxBin);
    if (start > minBin) {
        float threshold = float(work[start] * 0.01);
        if (threshold <= OxPeakOfVector(work + minBin, start - 1 - minBin)) // there are other peaks below
            start = MultiplyHarmonics(n, start, threshold);
    }
    int bin = FindGreatest(start, maxBin);
    if (bin < 2 * minBin)
        return bin;

    for (int number = 6; number > 1; number--)
        if (int lowest = FindFirstHarmonic(n, bin, number); lowest >= minBin)
            return lowest;

    // Rather an octave below, if there is something and not only the slope of another peak.
    int half = bin / 2;
    if (FindSummit(n, half, 0) < 0)
        return bin;
    float enough = float(work[bin] * 0.1);
    for (int candidate : {half, half + 1, half - 1})
        if (candidate >= 0 && work[candidate] >= enough)
            return candidate;
    return bin;
}

// Everything but the summits falls to the spectrum's lowest value. Bins above the searched range matter only
// as the slope of a summit that begins within it.
template <int N>
void OxPitchFFTBase<N>::IsolatePeaks(int n)
{
    float lowest, highest;
    MinMaxOfVector(work, n, &lowest, &highest);
    auto flatten = [&](int i, int step) {
        float previous = work[i];
        for (i += step; i >= 0 && i < n && work[i] < previous; i += step) {
            previous = work[i];
            work[i] = lowest;
        }
        return i;
    };
    for (int i = 1, summit = 0; i < n - 1 && summit < maxBin;) {
        if (work[i] > work[i - 1] && work[i] > work[i + 1]) {
            summit = i;
            flatten(i, -1);
            i = flatten(i, 1);
        } else {
            i++;
        }
    }
}

// Weighs each bin by its harmonics, as far as the range is searched. Returns the lowest bin that reaches the
// threshold.
template <int N>
int OxPitchFFTBase<N>::MultiplyHarmonics(int n, int start, float threshold)
{
    CopyVector(work, magnitude, n);
    int lowest = start;
    for (int i = start - 1; i >= minBin; i--) {
        if (work[i] >= threshold)
            lowest = i;
        else
            work[i] = 0;
    }
    int end = std::min(maxBin + 1, n);
    for (int k = lowest; k < end; k++)
        for (int harmonic = 2; harmonic <= 4; harmonic++)
            work[k] *= harmonic * k < n ? magnitude[harmonic * k] : 0;
    return lowest;
}

// Formants make harmonics far stronger than the fundamental. If the bin holds the harmonic of that number,
// the others up to the next octave are there, too. Returns the first one, or -1.
template <int N>
int OxPitchFFTBase<N>::FindFirstHarmonic(int n, int bin, int number) const
{
    float enough = std::max(magnitude[bin] * 0.15f, analysis.peak * 0.05f); // more than noise
    int found = -1;
    for (int harmonic = 2 * number - 1; harmonic > 0; harmonic--) {
        int place = (2 * bin * harmonic + number) / (2 * number); // to the nearest bin
        found = FindSummit(n, place, enough);
        if (found < 0)
            return -1;
    }
    return found;
}

// There or next to it; -1 when there is none of that magnitude.
template <int N>
int OxPitchFFTBase<N>::FindSummit(int n, int place, float least) const
{
    for (int i : {place, place - 1, place + 1})
        if (i > 0 && i < n - 1 && magnitude[i] >= least && magnitude[i] > magnitude[i - 1] &&
            magnitude[i] > magnitude[i + 1])
            return i;
    return -1;
}

template <int N>
int OxPitchFFTBase<N>::FindGreatest(int from, int to) const // the first of equals; `from` in an empty range
{
    return from < to ? int(std::max_element(work + from, work + to) - work) : from;
}

template class OxPitchFFTBase<4096>;
