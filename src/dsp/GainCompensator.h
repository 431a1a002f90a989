#pragma once

#include "dsp/Cascade.h"
#include "dsp/Delay.h"
#include "dsp/MovingAverage.h"

// Makes the output as loud as the input. The gain is corrected at fixed intervals, whatever the blocks are
// that the host sends.
class OxGainCompensator {
public:
    static constexpr int MaxChannels = 8;

    // The input is measured `delay` samples late, as much as the processing takes.
    // Loudness is the mean of the last `seconds`.
    void Init(double sampleRate, int delay, int longestBlock, double seconds = 0.4);

    // Once per block, before and after the processing, with the same count. Without input channels the output
    // is led to a fixed level.
    void MeasureInput(const float* const* channels, int count, int channelCount);
    void MeasureOutputAndApplyGain(float* const* channels, int count, int channelCount);

    double GetGain() const { return gain; }

private:
    static constexpr int Interval = 256; // samples between two corrections

    void DesignLoudnessPrefilter(double sampleRate);
    void MeasurePower(const float* const* channels, int count, int channelCount, OxIIRState (*states)[2],
                      OxAudioFilters::Delay<float>* inputDelays);
    template <class Visit>
    int ForEachInterval(int count, Visit visit) const;
    void Correct(double inputLevel);

    OxMovingAverage inputWindow, outputWindow;
    OxAudioFilters::Cascade<2> prefilter;
    OxIIRState inputStates[MaxChannels][2], outputStates[MaxChannels][2];
    OxAudioFilters::Delay<float> delays[MaxChannels];
    int delayLength = 0;
    OxList<float> sum, scratch;
    OxList<double> inputLevels; // one for the end of each interval within the block
    int position = 0;           // samples of the present interval that are done
    double gain = 0;            // reached at the interval's end
    float ramp[Interval] = {};  // the gains on the way there
    int holdOff = 0;            // samples during which the gain stays below 1
};
