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
    // Fast convolution, with each half of the taps by itself. A frame is as long as one half, and what comes
    // of it isn't due until a frame later: the stages take turns in that time, so that no block has to wait
    // for all of them. When a frame is transformed doesn't change the result.
    //
    // The low side is transformed at a size of its own, smaller by `fold`, the greatest power of two in the
    // factor.
    template <int Taps>
    struct BlockFilter {
        static constexpr int Frame = Taps / 2, Size = 2 * Frame; // samples of the high rate

        struct Stage {
            OxArrayQueue<float> input, output;
            int wait; // values of the input between the end of a frame and its turn
            float overlap[Frame];
            float late[Size]; // spectrum that the second half of the taps adds to the next frame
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
        void Multiply(Stage& stage, float* result, const float* spectrum);

        const int fold;
        OxFIRKernel<Taps> kernel;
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

    OxOwnedPointer<BlockFilter<513>> filter;
    OxOwnedPointer<BlockFilter<2049>> longFilter; // serves rates above 200 kHz
    OxAudioFilters::Cascade<10> cascade;
};
