/*
 * Runs channels through sections in series by handing them to SectionKernel, two at a time where
 * possible, and designs Butterworth cascades. ProcessSections and ProcessCascadePair clean the
 * filter memory with Settle after each block, so a broken sample can't stay in the feedback for
 * good. The caller owns the states and must pass the same ones for each block of a stream.
 */
#include "dsp/Cascade.h"

#include "dsp/SectionKernel.h"

#include <algorithm>
#include <cmath>

namespace OxAudioFilters {
namespace {
// clang-format off
constexpr double ButterworthQ[10][10] = {
    {0.7071067812},
    {1.3065629649, 0.5411961001},
    {1.9318516526, 0.7071067812, 0.5176380902},
    {2.5629154477, 0.8999762231, 0.6013448869, 0.5097955791},
    {3.1962266107, 1.1013446323, 0.7071067812, 0.5611631188, 0.5062325629},
    {3.8306487878, 1.3065629649, 0.8213398159, 0.6302362070, 0.5411961001, 0.5043144803},
    {4.4657021352, 1.5138713215, 0.9397929600, 0.7071067812, 0.5905110548, 0.5297264863, 0.5031637883},
    {5.1011486187, 1.7224470982, 1.0606776860, 0.7881546235, 0.6468217834, 0.5669440348, 0.5224986149,
     0.5024192862},
    {5.7368566228, 1.9318516526, 1.1831007916, 0.8717233978, 0.7071067812, 0.6103872944, 0.5516889595,
     0.5176380902, 0.5019099188},
    {6.3727474216, 2.1418287849, 1.3065629649, 0.9569404277, 0.7698845216, 0.6575434999, 0.5864138483,
     0.5411961001, 0.5142075968, 0.5015460992},
};
// clang-format on

// After a block the memory keeps nothing endless, and nothing so small that it only costs time.
void Settle(OxIIRState* states, int count)
{
    for (int i = 0; i < count; i++)
        for (double& value : states[i].history) {
            double size = std::fabs(value);
            // Negated on purpose: NaN fails both comparisons and so becomes 0 as well, which a
            // test for too small or too large would miss.
            if (!(size > 1e-100 && size < 1e100))
                value = 0;
        }
}

void SetupEdge(Cascade<10>& cascade, int type, int firstOrderType, double frequency, double sampleRate,
               int order)
{
    // Orders 1 to 10 give as many second-order sections; more would exceed both the table and the
    // cascade. For order 0 the Q is merely stored, as first-order coefficients don't depend on it.
    if (order)
        return SetupCascade(cascade, type, frequency, sampleRate, order);
    cascade.filters[0].Design(firstOrderType, 0, frequency, sampleRate, 0.7071067811865476);
    cascade.stageCount = 1;
}
} // namespace

void ProcessSections(const Filter<double>* filters, int count, const Channel* channels, int channelCount,
                     int length)
{
    if (length <= 0)
        return;
    for (int c = 0; c < channelCount; c += 2) {
        int together = std::min(2, channelCount - c);
        // A last channel without a partner takes both places: three channels run as 0 and 1, then
        // 2 and 2. Its states are settled just once.
        SectionKernel::Run({filters, count, 1, 0, {channels[c], channels[c + together - 1]}}, length);
        for (int i = 0; i < together; i++)
            Settle(channels[c + i].states, count);
    }
}

void ProcessClippedSections(const Filter<double>* filters, int count, const Channel* channels,
                            int channelCount, int length)
{
    if (length <= 0 || count <= 0)
        return;
    for (int c = 0; c < channelCount; c += 2) {
        int together = std::min(2, channelCount - c);
        SectionKernel::RunClipped({filters, count, 1, 0, {channels[c], channels[c + together - 1]}}, together,
                                  length);
    }
}

void ProcessCascadePair(const Filter<double>* filters, OxIIRState* states, const float* source,
                        float* destinationA, float* destinationB, int length)
{
    if (length <= 0)
        return;
    // The states of the two chains alternate, so B's begin one further on and each chain advances
    // by two.
    Channel a = {states, source, destinationA}, b = {states + 1, source, destinationB};
    // The chains then act in series: the signal passes the four sections of B, and the four of A
    // after them. Run together, A would read a source that B is overwriting.
    if (destinationB == source) { // B comes first, so A hears its result
        SectionKernel::Run({filters + 1, 4, 2, 0, {b, b}}, length);
        SectionKernel::Run({filters, 4, 2, 0, {a, a}}, length);
    } else {
        SectionKernel::Run({filters, 4, 2, 1, {a, b}}, length);
    }
    Settle(states, 8);
}

// Entry k of n, counted from 1, is 1 / (2 sin((2k - 1) pi / 4n)): for two sections 1.3066 and
// 0.5412. What follows in a row is 0, which a design would divide by, so read no more than
// `sections` entries.
const double* GetButterworthQ(int sections)
{
    return ButterworthQ[sections - 1];
}

void SetupLowPass(Cascade<10>& cascade, double frequency, double sampleRate, int order)
{
    SetupEdge(cascade, LowPass, LowPass6, frequency, sampleRate, order);
}

void SetupHighPass(Cascade<10>& cascade, double frequency, double sampleRate, int order)
{
    SetupEdge(cascade, HighPass, HighPass6, frequency, sampleRate, order);
}
} // namespace OxAudioFilters
