/*
 * Compares the loudness of the sound before and after a processing and scales the output to match,
 * held below the input's peaks. MeasureInput must come first in each block: it leaves a peak for
 * each sample and a level for each interval that ends, which MeasureOutputAndApplyGain then uses
 * up in the same order. Both cut the block at the same places, counted from `position`, which only
 * the second moves on. The loudness gain changes only where an interval ends, while the applied
 * gain follows it and the peaks from sample to sample.
 */
#include "dsp/GainCompensator.h"

#include "dsp/ProcessorFeatures.h"

#include <cmath>

namespace {
constexpr double LevelWithoutInput = 0.05;
constexpr double LowestInput = 1e-5;  // power; below it nothing tells how loud the sound is
constexpr double LowestOutput = 1e-7; // filters may leave little of what can be heard
constexpr float HighestPower = 1e4f;  // a greater one would leave its rounding error in the sums
constexpr float LowestPeak = 1e-3f;   // keeps the noise of silence from closing the gain

// Rises at once and falls by the decay, as a peak meter does.
double Follow(double peak, double sample, double decay)
{
    return std::max(sample, peak * decay);
}

// Finds the greatest magnitude among the channels for each sample. The result is at least
// LowestPeak, so it can be divided by.
void FindPeaks(float* peaks, const float* const* channels, int channelCount, int count)
{
    std::fill_n(peaks, count, LowestPeak);
    for (int c = 0; c < channelCount; c++)
        OxRunForProcessor([&, source = channels[c]]() OX_INLINE {
#pragma GCC ivdep
            for (int i = 0; i < count; i++) {
                float size = std::fabs(source[i]);
                // Written so that a NaN in the source fails the comparison and leaves the peak as
                // it was.
                peaks[i] = peaks[i] < size ? size : peaks[i];
            }
        });
}

// Lists never shrink, so blocks up to the longest one announced to Init find their room ready.
template <class T>
void Grow(OxList<T>& list, int count)
{
    if (list.GetCount() < count)
        list.Resize(count);
}
} // namespace

void OxGainCompensator::Init(double sampleRate, int delay, int longestBlock, double seconds)
{
    for (OxMovingAverage* window : {&inputWindow, &outputWindow}) {
        window->SetLength(sampleRate * seconds);
        window->Clear();
    }
    DesignLoudnessPrefilter(sampleRate);
    delayLength = delay;
    for (int i = 0; i < MaxChannels; i++) {
        for (int k = 0; k < 2; k++) {
            inputStates[i][k].Release();
            outputStates[i][k].Release();
        }
        delays[i].Release();
        if (delayLength > 0)
            delays[i].SetLength(delayLength);
    }
    Grow(sum, longestBlock);
    Grow(scratch, 2 * longestBlock);
    // One more than the whole intervals: 300 samples that begin at position 255 complete two.
    Grow(inputLevels, longestBlock / Interval + 1);
    Grow(inputPeaks, longestBlock);
    position = 0;
    measuredGain = 1;
    // Peaks fall to 1/e within a second.
    peakDecay = std::exp(-1 / sampleRate);
    // Counts per measurement, not per sample: at 48000 Hz about 0.018 of the way every 256
    // samples.
    loudnessGlide = 1 - std::exp(-Interval / (0.3 * sampleRate));
    // A full blend takes 10 ms, which is 480 samples at 48000 Hz.
    shareStep = 1 / (0.01 * sampleRate);
    gainGlide = 1 - std::exp(-1 / (0.02 * sampleRate));
}

void OxGainCompensator::DesignLoudnessPrefilter(double sampleRate)
{
    OxAudioFilters::Filter<double>& lowCut = prefilter.filters[1];
    prefilter.filters[0].Design(OxAudioFilters::HighShelf, 4, 1501.5, sampleRate, 0.7072);
    lowCut.Design(OxAudioFilters::HighPass, 0, 38.05, sampleRate, 0.5);
    // A factor of about 1.005. On the numerator alone it raises the level and leaves the shape of
    // the response.
    double boost = std::pow(10.0, 0.00216);
    lowCut.b0 *= boost;
    lowCut.b1 *= boost;
    lowCut.b2 *= boost;
    prefilter.stageCount = 2;
}

// Leaves the mean power of the channels in `sum`.
void OxGainCompensator::MeasurePower(const float* const* channels, int count, int channelCount,
                                     OxIIRState (*states)[2], OxAudioFilters::Delay<float>* inputDelays)
{
    Grow(sum, count);
    Grow(scratch, 2 * count);
    float* power = sum.GetData();
    ZeroVector(power, count);
    // Channels are filtered two at a time, each with its own half of `scratch`; an odd last one
    // goes alone.
    for (int first = 0; first < channelCount; first += 2) {
        int together = std::min(2, channelCount - first);
        OxAudioFilters::Channel pair[2];
        for (int c = 0; c < together; c++) {
            const float* source = channels[first + c];
            float* filtered = scratch.GetData() + c * count;
            if (inputDelays) {
                inputDelays[first + c].Process(source, filtered, count);
                // The filter then works in place on the delayed signal.
                source = filtered;
            }
            pair[c] = {states[first + c], source, filtered};
        }
        if (PrefilterOn)
            OxAudioFilters::ProcessSections(prefilter.filters, prefilter.stageCount, pair, together, count);
        for (int c = 0; c < together; c++) {
            // Without the prefilter the destination may never have been written, so the source is
            // read.
            const float* measured = PrefilterOn ? pair[c].destination : pair[c].source;
            MultiplyAccumulateSSE(power, measured, measured, count);
        }
    }
    ScaleVector(power, count, 1.0f / channelCount);
    OxClipVector(power, count, 0, HighestPower);
}

// Calls visit(start, count, completes) for each piece of an interval within the block.
template <class Visit>
void OxGainCompensator::ForEachInterval(int count, Visit visit) const
{
    // From position 200, 400 samples fall into pieces of 56, 256 and 88, of which the first two
    // complete an interval. `position` itself stays, as the second pass has to find the same
    // pieces.
    for (int done = 0, place = position; done < count;) {
        int n = std::min(count - done, Interval - place);
        place = place + n == Interval ? 0 : place + n;
        visit(done, n, place == 0);
        done += n;
    }
}

void OxGainCompensator::MeasureInput(const float* const* channels, int count, int channelCount)
{
    // Not delayed: filters that look ahead let a peak be heard before its time.
    Grow(inputPeaks, count);
    FindPeaks(inputPeaks.GetData(), channels, channelCount, count);
    for (int i = 0; i < count; i++) {
        // Without input the output may peak at 1.
        inputPeak = channelCount > 0 ? Follow(inputPeak, inputPeaks[i], peakDecay) : 1;
        inputPeaks[i] = float(inputPeak);
    }
    if (channelCount > 0)
        MeasurePower(channels, count, channelCount, inputStates, delayLength > 0 ? delays : nullptr);
    Grow(inputLevels, count / Interval + 1);
    int interval = 0;
    ForEachInterval(count, [&](int start, int n, bool completes) {
        // The window takes the power now, because measuring the output overwrites `sum`.
        if (channelCount > 0)
            inputWindow.Feed(sum.GetData() + start, n);
        if (completes)
            inputLevels[interval++] = channelCount > 0 ? inputWindow.GetMean() : LevelWithoutInput;
    });
}

void OxGainCompensator::MeasureOutputAndApplyGain(float* const* channels, int count, int channelCount)
{
    if (channelCount <= 0)
        return;
    // Measured for the whole block before the gain touches it, so the gain doesn't act on its own
    // measurement.
    MeasurePower(channels, count, channelCount, outputStates, nullptr);
    int interval = 0;
    ForEachInterval(count, [&](int start, int n, bool completes) {
        // No more than MaxChannels may be given; the filter states and delays have as many places.
        float* piece[MaxChannels];
        for (int i = 0; i < channelCount; i++)
            piece[i] = channels[i] + start;
        // The gain comes before the measurement that ends the interval, which thus counts from the
        // next interval on, wherever blocks begin.
        ApplyGain(piece, n, channelCount, inputPeaks.GetData() + start);
        outputWindow.Feed(sum.GetData() + start, n);
        if (completes)
            Measure(inputLevels[interval++]);
    });
    position = (position + count) % Interval;
}

void OxGainCompensator::Measure(double inputLevel)
{
    double outputLevel = outputWindow.GetMean();
    // In silence the report returns to 1, but loudnessGain keeps its value for when the sound
    // comes back.
    if (inputLevel < LowestInput || outputLevel < LowestOutput) {
        measuredGain = 1;
        return;
    }
    // The root turns a ratio of powers into a gain: 0.04 against 0.01 gives 2.
    measuredGain = std::clamp(std::sqrt(inputLevel / outputLevel), 0.01, 100.0);
    // Glides in proportions, so that doubling and halving take equally long: from 1 towards 4,
    // half the way is 2.
    loudnessGain *= std::pow(measuredGain / loudnessGain, loudnessGlide);
}

void OxGainCompensator::ApplyGain(float* const* channels, int count, int channelCount,
                                  const float* inputPeaks)
{
    // Pieces never exceed an interval, so these arrays suffice.
    float peaks[Interval], factors[Interval];
    FindPeaks(peaks, channels, channelCount, count);
    double change = isActive ? shareStep : -shareStep;
    for (int i = 0; i < count; i++) {
        outputPeak = Follow(outputPeak, peaks[i], peakDecay);
        double glide = share < 1 ? 1 : gainGlide; // the first peaks, until they are whole, leave no trace
        gain += (std::min(loudnessGain, inputPeaks[i] / outputPeak) - gain) * glide;
        // The glide may lag behind a sudden peak; this bound acts at once. Where the input peaked
        // at 0.5, a sample of 1 gets a gain of 0.5 at most.
        gain = std::min(gain, inputPeaks[i] / double(peaks[i]));
        share = std::clamp(share + change, 0.0, 1.0);
        // A share of 0 gives exactly 1 and leaves the sound as it is; half of a gain of 3 gives 2.
        factors[i] = float(1 + share * (gain - 1));
    }
    // One factor for all channels keeps the balance between them.
    for (int k = 0; k < channelCount; k++)
        MultiplyVectorsSSE(channels[k], channels[k], factors, count);
}
