#pragma once

#include "core/Relaxed.h"
#include "dsp/Cascade.h"
#include "dsp/Delay.h"
#include "dsp/MovingAverage.h"

// Makes the output as loud as the input, without exceeding the peaks of the input. Results don't depend on
// the blocks that the host sends.
class OxGainCompensator {
public:
    static constexpr int MaxChannels = 8;

    // The input is measured `delay` samples late, as much as the processing takes.
    // Loudness is the mean of the last `seconds`. The gain stays, and moves on from there.
    void Init(double sampleRate, int delay, int longestBlock, double seconds = 0.4);

    // Once per block, before and after the processing, with the same count. Without input channels the output
    // is led to a fixed level.
    void MeasureInput(const float* const* channels, int count, int channelCount);
    void MeasureOutputAndApplyGain(float* const* channels, int count, int channelCount);

    // The gain is blended in and out, for which the operations above are needed while it is heard.
    void SetActive(bool on) { isActive = on; }
    bool IsActive() const { return isActive; }
    bool IsHeard() const { return isActive || share > 0; }

    double GetMeasuredGain() const { return measuredGain; } // what the last `seconds` call for

    bool PrefilterOn = true; // weights the sound as the ear does before it is measured

private:
    static constexpr int Interval = 256; // samples between two measurements

    void DesignLoudnessPrefilter(double sampleRate);
    void MeasurePower(const float* const* channels, int count, int channelCount, OxIIRState (*states)[2],
                      OxAudioFilters::Delay<float>* inputDelays);
    template <class Visit>
    void ForEachInterval(int count, Visit visit) const;
    void Measure(double inputLevel);
    void ApplyGain(float* const* channels, int count, int channelCount, const float* inputPeaks);

    OxMovingAverage inputWindow, outputWindow;
    OxAudioFilters::Cascade<2> prefilter;
    OxIIRState inputStates[MaxChannels][2], outputStates[MaxChannels][2];
    OxAudioFilters::Delay<float> delays[MaxChannels];
    int delayLength = 0;
    OxList<float> sum, scratch;
    OxList<double> inputLevels; // one for the end of each interval within the block
    int position = 0;           // samples of the present interval that are done
    OxRelaxed<double> measuredGain = 1;

    OxList<float> inputPeaks; // one for each sample of the block
    double inputPeak = 0, outputPeak = 0;
    double peakDecay = 0; // coefficients, as the two below
    double loudnessGlide = 0, gainGlide = 0;
    double loudnessGain = 1; // glides to the measured one
    double gain = 1;         // the one applied
    bool isActive = false;
    double share = 0, shareStep = 0; // of the gain in the output, 0..1; a sample
};
