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
    for (OxMovingAverage* window : {&InputWindow, &OutputWindow}) {
        window->SetLength(sampleRate * seconds);
        window->Clear();
    }
    DesignLoudnessPrefilter(sampleRate);
    DelayLength = delay;
    for (int i = 0; i < MaxChannels; i++) {
        for (int k = 0; k < 2; k++) {
            InputStates[i][k].Release();
            OutputStates[i][k].Release();
        }
        Delays[i].Release();
        if (DelayLength > 0)
            Delays[i].SetLength(DelayLength);
    }
    Grow(Sum, longestBlock);
    Grow(Scratch, longestBlock);
    Grow(InputLevels, longestBlock / Interval + 1);
    Position = 0;
    Gain = 0;
    HoldOff = int(2 * sampleRate);
    Correct(0);
}

void OxGainCompensator::DesignLoudnessPrefilter(double sampleRate)
{
    OxAudioFilters::Filter<double>& lowCut = Prefilter.filters[1];
    Prefilter.filters[0].Design(OxAudioFilters::HighShelf, 4, 1501.5, sampleRate, 0.7072);
    lowCut.Design(OxAudioFilters::HighPass, 0, 38.05, sampleRate, 0.5);
    double gain = std::pow(10.0, 0.00216);
    lowCut.b0 *= gain;
    lowCut.b1 *= gain;
    lowCut.b2 *= gain;
    Prefilter.stageCount = 2;
}

// Leaves the mean power of the channels in `Sum`.
void OxGainCompensator::MeasurePower(const float* const* channels, int count, int channelCount,
                                     OxIIRState (*states)[2], OxAudioFilters::Delay<float>* delays)
{
    Grow(Sum, count);
    Grow(Scratch, count);
    float *sum = Sum.GetData(), *scratch = Scratch.GetData();
    ZeroVector(sum, count);
    for (int i = 0; i < channelCount; i++) {
        const float* source = channels[i];
        if (delays) {
            delays[i].Process(source, scratch, count);
            source = scratch;
        }
        OxAudioFilters::ProcessCascade(Prefilter, states[i], source, scratch, count);
        MultiplyAccumulateSSE(sum, scratch, scratch, count);
    }
    ScaleVector(sum, count, 1.0f / channelCount);
    OxClipVector(sum, count, 0, HighestPower);
}

// Calls visit(start, count, completes) for each piece of an interval within the block; returns the new
// position.
template <class Visit>
int OxGainCompensator::ForEachInterval(int count, Visit visit) const
{
    int position = Position;
    for (int done = 0; done < count;) {
        int n = std::min(count - done, Interval - position);
        position = position + n == Interval ? 0 : position + n;
        visit(done, n, position == 0);
        done += n;
    }
    return position;
}

void OxGainCompensator::MeasureInput(const float* const* channels, int count, int channelCount)
{
    if (channelCount > 0)
        MeasurePower(channels, count, channelCount, InputStates, DelayLength > 0 ? Delays : nullptr);
    Grow(InputLevels, count / Interval + 1);
    int interval = 0;
    ForEachInterval(count, [&](int start, int n, bool completes) {
        if (channelCount > 0)
            InputWindow.Feed(Sum.GetData() + start, n);
        if (completes)
            InputLevels[interval++] = channelCount > 0 ? InputWindow.GetMean() : LevelWithoutInput;
    });
}

void OxGainCompensator::MeasureOutputAndApplyGain(float* const* channels, int count, int channelCount)
{
    if (channelCount <= 0)
        return;
    MeasurePower(channels, count, channelCount, OutputStates, nullptr);
    int interval = 0;
    Position = ForEachInterval(count, [&](int start, int n, bool completes) {
        const float* gains = Ramp + (completes ? Interval - n : start ? 0 : Position);
        for (int i = 0; i < channelCount; i++)
            OxMultiplyVectors(channels[i] + start, channels[i] + start, gains, n);
        OutputWindow.Feed(Sum.GetData() + start, n);
        if (completes)
            Correct(InputLevels[interval++]);
    });
}

// Starts an interval that leads to the gain which the levels call for.
void OxGainCompensator::Correct(double inputLevel)
{
    double target = GetTarget(inputLevel, OutputWindow.GetMean());
    if (HoldOff > 0) {
        HoldOff -= Interval;
        target = std::min(target, 1.0);
    }
    double step = (target - Gain) / Interval;
    for (int i = 0; i < Interval; i++)
        Ramp[i] = float(Gain + i * step);
    Gain = target;
}
