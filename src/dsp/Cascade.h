#pragma once

#include "dsp/Filter.h"
#include "dsp/IIRState.h"

// Sections in series, over blocks of samples. The source of a channel may be its destination.
namespace OxAudioFilters {
template <int N>
struct Cascade {
    Filter<double> filters[N];
    int stageCount = 0;
};

struct Channel {
    OxIIRState* states; // one for each section
    const float* source;
    float* destination;
};

// Runs every channel through the same sections; two channels at once cost less than one after the other.
// After each section the sample is rounded to float and gets 1e-15 added. Without a section nothing happens.
void ProcessSections(const Filter<double>* filters, int count, const Channel* channels, int channelCount,
                     int length);

// As above, in transposed form and in double precision up to the last section (of at most 12), each section's
// output clipped to -10..10. Blocks may be cut anywhere, and the filters redesigned in between.
void ProcessClippedSections(const Filter<double>* filters, int count, const Channel* channels,
                            int channelCount, int length);

// Two chains of four sections with one source: filters and states 0, 2, 4, 6 lead to A, the others to B.
void ProcessCascadePair(const Filter<double>* filters, OxIIRState* states, const float* source,
                        float* destinationA, float* destinationB, int length);

template <int N>
void ProcessCascade(const Cascade<N>& cascade, OxIIRState* states, const float* source, float* destination,
                    int length)
{
    Channel channel = {states, source, destination};
    ProcessSections(cascade.filters, cascade.stageCount, &channel, 1, length);
}

// The Q of each section of a Butterworth filter of order 2 x `sections` (1 to 10), highest first.
const double* GetButterworthQ(int sections);

template <int N>
void SetupCascade(Cascade<N>& cascade, int type, double frequency, double sampleRate, int order)
{
    DesignSections(cascade.filters, order, type, 0, frequency, sampleRate, GetButterworthQ(order));
    cascade.stageCount = order;
}

// Order 0 is 6 dB per octave, order k 12 k dB.
void SetupLowPass(Cascade<10>& cascade, double frequency, double sampleRate, int order);
void SetupHighPass(Cascade<10>& cascade, double frequency, double sampleRate, int order);
} // namespace OxAudioFilters
