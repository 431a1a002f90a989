/*
 * Checks filter sections from two sides: the gain and stability that follow from their
 * coefficients, and the samples that come out when they run. The running tests set two ways to one
 * result against each other, such as resting against moving sections, or the kernels against
 * recurrences written out here. State lives outside the filter, in OxIIRState, and a Channel ties
 * it to a source and a destination. A resting section that is to move passes through StartMoving,
 * RunMoving and StopMoving in that order before ProcessClippedSections takes it again.
 */
#include "core/Object.h"
#include "dsp/Cascade.h"
#include "dsp/MovingSection.h"
#include "dsp/ProcessorFeatures.h"
#include "dsp/SectionKernel.h"
#include "support/Signals.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <gtest/gtest.h>

using namespace OxAudioFilters;

namespace {
// Evaluates the transfer function on the unit circle, with z as the delay of one sample. The
// feedback coefficients are stored negated, hence the minus signs in the denominator. It reads
// coefficients only, so no filter has to run.
double GetGainDb(const Filter<double>& f, double frequency)
{
    std::complex<double> z = std::polar(1.0, -2 * M_PI * frequency / f.sampleRate);
    return 20 *
           std::log10(std::abs((f.b0 + f.b1 * z + f.b2 * z * z) / (1.0 - f.negA1 * z - f.negA2 * z * z)));
}

// Both poles lie inside the unit circle exactly if these two conditions hold. With negA2 = -0.9,
// for example, negA1 may reach up to 1.9: 1.8 is stable, 1.95 is not.
bool IsStable(const Filter<double>& f)
{
    return std::fabs(f.negA2) < 1 && std::fabs(f.negA1) < 1 - f.negA2;
}
} // namespace

TEST(Filter, Responses)
{
    const struct {
        int type;
        double gain, frequency, expected; // dB
    } cases[] = {
        {Peak, 6, 1000, 6},         {Peak, -9, 20, 0},
        {LowShelf, 12, 10, 12},     {LowShelf, 12, 20000, 0},
        {HighShelf, -5, 20000, -5}, {LowPass, 0, 1000, -3.0103},
        {LowPass, 0, 20, 0},        {HighPass, 0, 1000, -3.0103},
        {BandPass, 0, 1000, 0},     {AllPass, 0, 300, 0},
        {LowPass6, 0, 1000, -3},    {HighPass6, 0, 20000, 0},
    };
    // Each filter is designed at 1000 Hz and then asked for its gain at the frequency of the case.
    // The tolerance of 0.35 dB covers both ways in which the table writes the corner, -3 and
    // -3.0103.
    for (const auto& c : cases) {
        Filter<double> filter;
        filter.Design(c.type, c.gain, 1000, 48000, 0.7071067811865476);
        EXPECT_NEAR(GetGainDb(filter, c.frequency), c.expected, 0.35) << c.type;
    }
    Filter<double> notch;
    notch.Design(Notch, 0, 1000, 48000, 1);
    // The zeros of a notch lie on the unit circle, so only rounding errors remain at its centre. A
    // gain of exactly 0 gives minus infinity, which passes too.
    EXPECT_LT(GetGainDb(notch, 1000), -200);
}

TEST(Filter, StableAtEveryFrequencyAndRate)
{
    // Counts through the types as integers, so a type is covered only if its value lies between
    // Peak and AllPass6. The frequencies go up to half the rate and beyond: at 8000 Hz, 3999 is
    // just below it, 4000 is exactly there, and 200000 exceeds it even at 384000 Hz.
    for (int type = Peak; type <= AllPass6; type++)
        for (double rate : {8000.0, 32000.0, 44100.0, 384000.0})
            for (double frequency : {1.0, 20.0, 3999.0, 4000.0, 16000.0, 20000.0, 200000.0})
                for (double q : {0.05, 0.7, 100.0}) {
                    Filter<double> filter;
                    filter.Design(type, 24, frequency, rate, q);
                    EXPECT_TRUE(IsStable(filter)) << type << " " << rate << " " << frequency << " " << q;
                }
}

// Moves and rests in turn without changing, against one that rests.
TEST(Filter, MovingSectionsSoundLikeRestingOnes)
{
    constexpr int Length = 3000, Part = 100;
    float input[Length], expected[Length], output[Length];
    FillNoise(input, Length);
    for (int type = Peak; type <= AllPass6; type++)
        for (double frequency : {20.0, 1000.0, 23990.0})
            for (double q : {0.05, 0.7, 300.0}) {
                Filter<double> filter;
                filter.Design(type, 9, frequency, 48000, q);
                MovingSection moving;
                moving.frequency[0] = frequency, moving.q[0] = q, moving.gain[0] = 9;
                // A single point is designed. RunMoving below gets an interval of Part samples, so
                // this point lasts for a whole part.
                moving.Design(type, 48000, 1);

                OxIIRState plain, state;
                Channel all = {&plain, input, expected};
                ProcessClippedSections(&filter, 1, &all, 1, Length);
                for (int done = 0; done < Length; done += Part) {
                    Channel part = {&state, input + done, output + done};
                    // Parts 0, 3, 6 and so on rest, the two after each of them move. Even between
                    // two moving parts the state goes through StopMoving and StartMoving, so these
                    // conversions must lose nothing either.
                    if (done / Part % 3 == 0) {
                        ProcessClippedSections(&filter, 1, &part, 1, Part);
                        continue;
                    }
                    StartMoving(state, filter);
                    // The kernel takes two channels. With a channel count of 1 the second is just
                    // a copy of the first.
                    SectionKernel::RunMoving({&moving, 1, Part, {part, part}}, 1, Part);
                    StopMoving(state, filter);
                }
                // The tolerance is relative to the loudest sample, as the outputs of these types
                // and q values differ widely in level.
                float peak = std::fabs(*std::max_element(expected, expected + Length, [](float a, float b) {
                    return std::fabs(a) < std::fabs(b);
                }));
                for (int i = 0; i < Length; i++)
                    ASSERT_NEAR(output[i], expected[i], 1e-6 * peak) << type << " " << frequency << " " << q;
            }
}

// Where the frequency reaches half the sample rate, a section hardly loses what it stores.
TEST(Filter, SectionsSettleAtHalfTheSampleRate)
{
    // The 20000 Hz of the second filter lie far beyond half of this rate, which is 4000 Hz.
    constexpr int Rate = 8000, Length = 1600, Part = 32;
    float input[Length], expected[Length], output[Length];
    FillNoise(input, Length);
    for (int type : {LowPass, HighPass, BandPass, Notch, Peak})
        for (bool moves : {false, true}) {
            Filter<double> low, high;
            low.Design(type, 12, 100, Rate, 0.7);
            high.Design(type, 12, 20000, Rate, 10);
            OxIIRState plain, state;
            Channel all = {&plain, input, expected}, part = {&state, input, output};
            ProcessClippedSections(&high, 1, &all, 1, Length);
            ProcessClippedSections(&low, 1, &part, 1, Part);
            // Without a move, StartMoving and StopMoving follow each other directly, and the
            // section leaps from low to high. StartMoving takes the filter that has run so far,
            // StopMoving the one that will go on.
            StartMoving(state, low);
            if (moves) {
                MovingSection section;
                for (int k = 0; k < Part; k++) {
                    // With an interval of 1 there is a point for each sample: 0 to 15 stay at 100
                    // Hz, 16 to 31 are at 20000 Hz.
                    section.frequency[k] = k < Part / 2 ? 100 : 20000;
                    section.q[k] = k < Part / 2 ? 0.7 : 10;
                    section.gain[k] = 12;
                }
                section.Design(type, Rate, Part);
                // The channel still points to the start, so the same 32 samples go in a second
                // time and their output is overwritten. The comparison below begins after them.
                SectionKernel::RunMoving({&section, 1, 1, {part, part}}, 1, Part);
            }
            StopMoving(state, high);
            part = {&state, input + Part, output + Part};
            ProcessClippedSections(&high, 1, &part, 1, Length - Part);
            // The expected signal comes from a section that was high from the start. The two agree
            // from here on only if nothing audible of the low filter's state is left.
            for (int i = Part; i < Length; i++)
                ASSERT_NEAR(output[i], expected[i], 0.02) << type << " " << moves << " " << i;
        }
}

// What rings in a section of little damping would be loud in one of much.
TEST(Filter, ResonancesEndWhereSectionsLeapFromRestToRest)
{
    constexpr int Length = 4800;
    float input[Length], silence[Length] = {}, output[Length];
    FillNoise(input, Length);
    for (int type : {Peak, BandPass, Notch, AllPass}) {
        Filter<double> high, low;
        high.Design(type, 12, 10000, 48000, 100);
        low.Design(type, 12, 20, 48000, 0.05);
        OxIIRState state;
        Channel before = {&state, input, output}, after = {&state, silence, output};
        // Fills the state with a long ringing at 10000 Hz. The output is overwritten by the second
        // run, which gets silence, so the loop below sees nothing but what the state has kept.
        ProcessClippedSections(&high, 1, &before, 1, Length);
        StartMoving(state, high);
        StopMoving(state, low);
        ProcessClippedSections(&low, 1, &after, 1, Length);
        for (int i = 0; i < Length; i++)
            ASSERT_NEAR(output[i], 0, 0.3) << type << " " << i;
    }
}

TEST(Filter, InvalidTypesAreRefused)
{
    Filter<double> filter;
    // Design itself must accept AllPass6, since an exception here would fail the test. Only the
    // two calls below may throw.
    filter.Design(AllPass6, 0, 100, 44100, 1);
    EXPECT_THROW(filter.ComputeCoefficients(1), OxException);
    EXPECT_THROW(filter.Design(11, 0, 100, 44100, 1), OxException);
}

TEST(Cascade, ButterworthEdges)
{
    // The order counts sections of two poles each, so the slope is 12.04 dB per octave for each of
    // them: order 10 gives 120.4 dB. Order 0 still has one stage, which falls by only 6 dB.
    for (int order = 0; order <= 10; order++) {
        Cascade<10> low, high;
        SetupLowPass(low, 1000, 48000, order);
        SetupHighPass(high, 1000, 48000, order);
        ASSERT_EQ(low.stageCount, std::max(order, 1));
        // Stages in series multiply their gains, so decibels are added. The edge must stay at
        // -3.01 dB whatever the order is.
        double lowGain = 0, highGain = 0, slope = 0;
        for (int i = 0; i < low.stageCount; i++) {
            lowGain += GetGainDb(low.filters[i], 1000);
            highGain += GetGainDb(high.filters[i], 1000);
            slope += GetGainDb(high.filters[i], 50) - GetGainDb(high.filters[i], 100);
        }
        EXPECT_NEAR(lowGain, -3.01, 0.35) << order;
        EXPECT_NEAR(highGain, -3.01, 0.65) << order;
        EXPECT_NEAR(slope, order ? -12.04 * order : -6, 0.1) << order;
    }
}

// Channels and sections share registers in many ways; plain recurrences tell what must come out, bit by bit.
class Sections : public testing::TestWithParam<bool> {
protected:
    static constexpr int Count = 14, Length = 300;

    void SetUp() override
    {
        // HasAVX is global and the next line may clear it, so it has to be detected anew for each
        // test. Otherwise the run without AVX would switch it off for the one after it.
        DetectProcessorFeatures();
        HasAVX = HasAVX && GetParam();
        // The first section is a Peak with a q of 30, and the noise has level 20, twice the limit
        // of 10 that clipped sections keep to.
        for (int i = 0; i < Count; i++)
            filters[i].Design(i % 3 ? LowPass : Peak, 9, 500 + 700 * i, 48000, i ? 0.7 : 30);
        for (int i = 0; i < 3; i++)
            FillNoise(input[i], Length, 20, i);
    }

    // Runs the sections in place from fresh states, in blocks of 1, 3, 9, 27, 81 and the remaining
    // 179 samples, so that state is carried across short and long blocks alike. The output stays
    // in the member array, where ExpectPlain finds it.
    void Process(int count, int channelCount, bool clipped)
    {
        Channel channels[3];
        for (int c = 0; c < 3; c++) {
            std::fill_n(states[c], Count, OxIIRState());
            std::copy_n(input[c], Length, output[c]);
            channels[c] = {states[c], output[c], output[c]};
        }
        for (int done = 0, length = 1; done < Length;
             done += length, length = std::min(length * 3, Length - done)) {
            (clipped ? ProcessClippedSections : ProcessSections)(filters, count, channels, channelCount,
                                                                 length);
            // Source and destination advance together, as they are the same memory.
            for (Channel& channel : channels)
                channel.source = channel.destination += length;
        }
    }

    // Computes sample by sample what Process must have left in the output. The order of the
    // operations matters, since the comparison is exact and another order would round differently.
    void ExpectPlain(int count, int c, bool clipped)
    {
        double h[Count][4] = {};
        for (int i = 0; i < Length; i++) {
            double x = input[c][i];
            for (int k = 0; k < count; k++) {
                const Filter<double>& f = filters[k];
                double* s = h[k];
                if (clipped) {
                    // This clipped is a number and hides the parameter of the same name until the
                    // end of the block.
                    double y = f.b0 * x + s[0], clipped = std::clamp(y, -10.0, 10.0), old = s[0];
                    s[0] = (f.b1 + f.negA1 * f.b0) * x + s[1] + f.negA1 * old;
                    s[1] = (f.b2 + f.negA2 * f.b0) * x + f.negA2 * old;
                    // Takes the excess out of the feedback, as if the limited value had been the
                    // output all along. If y is 12, the states lose 2 times their feedback
                    // coefficients.
                    if (clipped != y) {
                        s[0] -= f.negA1 * (y - clipped);
                        s[1] -= f.negA2 * (y - clipped);
                    }
                    x = clipped;
                } else {
                    double y = f.b0 * x + f.b1 * s[0] + f.b2 * s[1] + f.negA2 * s[3] + f.negA1 * s[2];
                    // Older values must be shifted before newer ones overwrite them. The
                    // recurrence keeps y in double precision, while the next section gets it
                    // rounded to float.
                    s[1] = s[0], s[0] = x, s[3] = s[2], s[2] = y;
                    x = float(y) + 1e-15f;
                }
            }
            ASSERT_EQ(output[c][i], float(x)) << count << " sections, channel " << c << ", sample " << i;
        }
    }

    Filter<double> filters[Count];
    OxIIRState states[3][Count];
    float input[3][Length], output[3][Length];
};

TEST_P(Sections, EqualPlainRecurrences)
{
    for (bool clipped : {false, true})
        for (int count = 0; count <= (clipped ? 12 : Count); count++)
            for (int channels = 1; channels <= 3; channels++) {
                Process(count, channels, clipped);
                // A failed assertion ends only the function it stands in, so the macro is needed
                // to end the test as well.
                for (int c = 0; c < channels; c++)
                    ASSERT_NO_FATAL_FAILURE(ExpectPlain(count, c, clipped));
            }
}

// Both channels in one run against each in its own.
TEST_P(Sections, MoveAloneAsTogether)
{
    constexpr int Most = 5;
    MovingSection moving[Most];
    for (int i = 0; i < Most; i++) {
        for (int k = 0; k < MovingSection::MaxPoints; k++) {
            // The points jump about: k = 0 to 4 gives 300, 14300, 28300, 7300 and 21300 Hz, one of
            // them beyond half the sample rate.
            moving[i].frequency[k] = 300 + 7000 * (k * 7 % 5);
            moving[i].q[k] = k % 3 ? 0.5 : 40;
            moving[i].gain[k] = 12;
        }
        moving[i].Design(i % 2 ? LowPass : Peak, 48000, MovingSection::MaxPoints);
    }
    // The interval is the number of samples for each point, so 30 samples use 30, 10 or 2 points.
    for (int interval : {1, 3, 16})
        for (int count = 1; count <= Most; count++)
            for (int length : {1, 3, 30}) {
                float together[2][Length], alone[Length];
                OxIIRState memory[2][Most];
                Channel channels[2] = {{memory[0], input[0], together[0]},
                                       {memory[1], input[1], together[1]}};
                SectionKernel::RunMoving({moving, count, interval, {channels[0], channels[1]}}, 2, length);
                for (int c = 0; c < 2; c++) {
                    OxIIRState single[Most];
                    Channel channel = {single, input[c], alone};
                    SectionKernel::RunMoving({moving, count, interval, {channel, channel}}, 1, length);
                    for (int i = 0; i < length; i++)
                        ASSERT_EQ(together[c][i], alone[i]) << interval << " " << count << " " << i;
                    // Each state holds five values here: i = 7 is value 2 of state 1. Equal states
                    // show that later blocks would agree as well.
                    for (int i = 0; i < count * 5; i++)
                        ASSERT_EQ(memory[c][i / 5].history[i % 5], single[i / 5].history[i % 5]);
                }
            }
}

INSTANTIATE_TEST_SUITE_P(Widths, Sections, testing::Bool());

TEST(Cascade, PairEqualsTwoChains)
{
    Filter<double> filters[8], chains[2][4];
    for (int i = 0; i < 8; i++) {
        filters[i].Design(AllPass, 0, 100 * (i + 1), 48000, 0.5);
        // The pair takes its sections interleaved, even ones for the first output and odd ones for
        // the second. Section 5 becomes number 2 of chain 1.
        chains[i % 2][i / 2] = filters[i];
    }
    OxIIRState states[8], separate[2][4];
    float source[100], a[100], b[100], expected[2][100];
    FillNoise(source, 100);
    ProcessCascadePair(filters, states, source, a, b, 100);
    for (int i = 0; i < 2; i++) {
        Channel channel = {separate[i], source, expected[i]};
        ProcessSections(chains[i], 4, &channel, 1, 100);
    }
    for (int i = 0; i < 100; i++) {
        EXPECT_EQ(a[i], expected[0][i]);
        EXPECT_EQ(b[i], expected[1][i]);
    }
}

TEST(Cascade, RecoversFromWhatIsNotANumber)
{
    Cascade<2> cascade;
    SetupCascade(cascade, HighPass, 20, 48000, 2);
    IirStageBank<2> bank;
    float block[64] = {1, NAN, INFINITY};
    ProcessCascade(cascade, bank.states, block, block, 64);
    std::fill_n(block, 64, 0.5f);
    // The first block leaves its traces in the states, and its output is not checked. A NaN that
    // survived there would fail below, since no comparison with it is true.
    ProcessCascade(cascade, bank.states, block, block, 64);
    for (float value : block)
        EXPECT_LT(std::fabs(value), 1);
}
