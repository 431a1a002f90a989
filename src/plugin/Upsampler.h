#pragma once

#include "core/Relaxed.h"
#include "dsp/ArrayQueue.h"
#include "dsp/Cascade.h"
#include "dsp/FIRDesign.h"

// Raises the sample rate of the channels of a bus for the processing and lowers it again behind it: by
// linear-phase filters that cost a latency, or by recursive ones without.
class OxUpsampler {
public:
    // Clears the filters, unless nothing changes.
    void Setup(double newSampleRate, int newFactor, bool newHighQuality, int newChannelCount);
    void Reserve(int frames); // counts frames of the host; longer blocks allocate

    void Silence();                                       // clears the filters
    void Upsample(const float* const* inputs, int count); // also clears the outputs of the processing
    void Downsample(float* const* outputs, int count);
    float* GetInput(int channel) { return channels[channel]->input.GetData(); }
    float* GetOutput(int channel) { return channels[channel]->output.GetData(); }

    int GetLatency() const { return latency; } // host samples, both ways together; any thread

private:
    // Fast convolution, `Size` / 2 samples of the high rate at a time. The low side is transformed at a size
    // of its own, smaller by `fold`, the greatest power of two in the factor.
    template <int Taps, int Size>
    struct BlockFilter {
        static constexpr int Frame = Size / 2;

        struct Stage {
            OxArrayQueue<float> input, output;
            float overlap[Frame];
        };
        struct Stages {
            Stage up, down;
        };

        BlockFilter(double sampleRate, int factor, int channelCount);
        void Reset();
        // `count` values of the high rate, in place of a `fold`th of them or the other way round
        void Raise(int channel, float* values, int count);
        void Lower(int channel, float* values, int count);
        template <class Filter>
        void ProcessFrames(Stage& stage, int inputFrame, int outputFrame, Filter filter);

        const int fold;
        OxFIRKernel<Taps, Size> kernel;
        OxRealFFT lowRate;
        OxList<Stages*> stages; // one entry for each channel
    };

    struct Channel {
        OxList<float> input, output; // samples at the high rate
        OxIIRState up[10], down[10]; // states of the recursive filters
    };

    template <class Visit>
    void WithFilter(Visit visit)
    {
        if (longFilter)
            visit(*longFilter);
        else if (filter)
            visit(*filter);
    }
    int GetSpacing() const;
    void RunCascade(OxList<float> Channel::* samples, OxIIRState (Channel::*states)[10], int count);

    double sampleRate = 0;
    int factor = 1;
    bool highQuality = true;
    OxRelaxed<int> latency = 0;
    OxList<Channel*> channels; // empty at the host's own rate

    OxOwnedPointer<BlockFilter<513, 1024>> filter;
    OxOwnedPointer<BlockFilter<2049, 4096>> longFilter; // serves rates above 200 kHz
    OxAudioFilters::Cascade<10> cascade;
};
