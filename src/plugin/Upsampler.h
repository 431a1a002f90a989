#pragma once

#include "core/Relaxed.h"
#include "dsp/ArrayQueue.h"
#include "dsp/Cascade.h"
#include "dsp/FIRDesign.h"

// Raises the sample rate of one channel for the processing and lowers it again behind it: by linear-phase
// filters that cost a latency, or by recursive ones without.
class OxUpsampler {
public:
    // Clears the filters, unless nothing changes.
    void Setup(double newSampleRate, int newFactor, bool newHighQuality);
    void Reserve(int frames); // of the host; longer blocks allocate

    void Silence();                               // in the filters
    void Upsample(const float* input, int count); // also clears the output of the processing
    void Downsample(float* output, int count);
    float* GetInput() { return highRateInput.GetData(); }
    float* GetOutput() { return highRateOutput.GetData(); }

    int GetLatency() const { return latency; } // host samples, both ways together; any thread

private:
    // Fast convolution, `Size` / 2 samples at a time.
    template <int Taps, int Size>
    struct BlockFilter {
        static constexpr int Frame = Size / 2;

        struct Stage {
            void Reset();

            OxArrayQueue<float> input, output;
            float overlap[Frame];
        };

        void Design(double sampleRate, int factor);
        void Process(Stage& stage, float* values, int count);

        OxFIRKernel<Taps, Size> kernel;
        Stage up, down;
    };

    template <class Visit>
    void WithFilter(Visit visit)
    {
        if (longFilter)
            visit(*longFilter);
        else
            visit(*filter);
    }

    double sampleRate = 0;
    int factor = 1;
    bool highQuality = true;
    OxRelaxed<int> latency = 0;
    OxList<float> highRateInput, highRateOutput;

    OxOwnedPointer<BlockFilter<513, 1024>> filter;
    OxOwnedPointer<BlockFilter<2049, 4096>> longFilter; // for rates above 200 kHz
    OxAudioFilters::Cascade<10> cascade;
    IirStageBank<10> up, down;
};
