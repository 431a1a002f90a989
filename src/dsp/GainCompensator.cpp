#include "dsp/GainCompensator.h"

#include <cmath>

namespace {
constexpr double LevelWithoutInput = 0.05;
constexpr float HighestPower = 1e4f; // a greater one would leave its rounding error in the sums

template <class T>
void Grow(OxList<T>& list, int count)
{
    if (list.GetCount() < count)
        list.Resize(count);
}

double GetTarget(double inputLevel, double outputLevel)
{
    inputLevel = std::max(inputLevel, 0.0); // a running sum, which rounding may leave below
    return outputLevel < 1e-10 ? 1 : std::clamp(std::sqrt(inputLevel / outputLevel), 0.01, 100.0);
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
    Grow(scratch, longestBlock);
    Grow(inputLevels, longestBlock / Interval + 1);
    position = 0;
    gain = 0;
    holdOff = int(2 * sampleRate);
    Correct(0);
}

void OxGainCompensator::DesignLoudnessPrefilter(double sampleRate)
{
    OxAudioFilters::Filter<double>& lowCut = prefilter.filters[1];
    prefilter.filters[0].Design(OxAudioFilters::HighShelf, 4, 1501.5, sampleRate, 0.7072);
    lowCut.Design(OxAudioFilters::HighPass, 0, 38.05, sampleRate, 0.5);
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
    Grow(scratch, count);
    float *power = sum.GetData(), *filtered = scratch.GetData();
    ZeroVector(power, count);
    for (int i = 0; i < channelCount; i++) {
        const float* source = channels[i];
        if (inputDelays) {
            inputDelays[i].Process(source, filtered, count);
            source = filtered;
        }
        OxAudioFilters::ProcessCascade(prefilter, states[i], source, filtered, count);
        MultiplyAccumulateSSE(power, filtered, filtered, count);
    }
    ScaleVector(power, count, 1.0f / channelCount);
    OxClipVector(power, count, 0, HighestPower);
}

// Calls visit(start, count, completes) for each piece of an interval within the block; returns the new
// position.
template <class Visit>
int OxGainCompensator::ForEachInterval(int count, Visit visit) const
{
    int place = position;
    for (int done = 0; done < count;) {
        int n = std::min(count - done, Interval - place);
        place = place + n == Interval ? 0 : place + n;
        visit(done, n, place == 0);
        done += n;
    }
    return place;
}

void OxGainCompensator::MeasureInput(const float* const* channels, int count, int channelCount)
{
    if (channelCount > 0)
        MeasurePower(channels, count, channelCount, inputStates, delayLength > 0 ? delays : nullptr);
    Grow(inputLevels, count / Interval + 1);
    int interval = 0;
    ForEachInterval(count, [&](int start, int n, bool completes) {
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
    MeasurePower(channels, count, channelCount, outputStates, nullptr);
    int interval = 0;
    position = ForEachInterval(count, [&](int start, int n, bool completes) {
        const float* gains = ramp + (completes ? Interval - n : start ? 0 : position);
        for (int i = 0; i < channelCount; i++)
            OxMultiplyVectors(channels[i] + start, channels[i] + start, gains, n);
        outputWindow.Feed(sum.GetData() + start, n);
        if (completes)
            Correct(inputLevels[interval++]);
    });
}

// Starts an interval that leads to the gain which the levels call for.
void OxGainCompensator::Correct(double inputLevel)
{
    double target = GetTarget(inputLevel, outputWindow.GetMean());
    if (holdOff > 0) {
        holdOff -= Interval;
        target = std::min(target, 1.0);
    }
    double step = (target - gain) / Interval;
    for (int i = 0; i < Interval; i++)
        ramp[i] = float(gain + i * step);
    gain = target;
}
