/*
 * Runs every filter type on impulses, noise and broken input and checks stability, response,
 * echoes and clipping, and that the output doesn't depend on how the audio is cut into blocks.
 * Many tests go through Stage, which owns a filter with its channel states and points a block
 * context at them; a test adjusts the context and calls Process, which works in place. The states
 * live on between calls, so a second call goes on where the first ended. Two tests call the
 * filter's own ProcessMoving and ProcessBlock instead. HasAVX is shared by all tests, so the one
 * that turns it off has it detected again.
 */
#include "dsp/ProcessorFeatures.h"
#include "effect/filters/BlockProcessor.h"
#include "support/Allocations.h"
#include "support/Signals.h"

#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <cstring>
#include <string>
#include <vector>

namespace {
using Samples = std::vector<float>;

// Compares whole names, since "LP 12" also begins "LP 120". An unknown name fails the test without
// ending it, and the caller goes on with -1.
int FindType(const char* name)
{
    for (int i = 0; i < OxGeneralizedFilter::TypeCount; i++)
        if (!strcmp(OxGeneralizedFilter::GetTypeNames()[i], name))
            return i;
    ADD_FAILURE() << name;
    return -1;
}

// A filter with its channels, and the settings for its next blocks.
struct Stage {
    // The defaults set at the end matter: the tests of the shortest comb and of recovery from bad
    // input run with them unchanged.
    explicit Stage(int type, double sampleRate = 48000)
    {
        for (auto& state : states)
            state.Reset(sampleRate);
        context.SampleRate = sampleRate;
        context.ChannelStates = states;
        context.Filter = &filter;
        context.FilterType = type;
        context.UpdateInterval = 4;
        Set(1000, 0.7071067811865475, 0, 0.5);
    }

    // The resonance is the Q itself.
    void Set(double frequency, double resonance, double gain, double character)
    {
        // The sweep takes the decimal logarithm, so 1000 Hz becomes 3. Both ends are alike, so the
        // value holds wherever a control curve stands.
        double decades = std::log10(frequency);
        context.FrequencySweep = {decades, 0, decades, 0};
        context.ResonanceMin = context.ResonanceMax = resonance;
        context.GainSweep = {gain, 0, gain, 0};
        context.CharacterSweep = {character, 0, character, 0};
    }

    void Process(std::initializer_list<float*> channels, int length)
    {
        // The array behind the braces lives only until the caller's statement ends, so these
        // pointers must be set anew at each call. Inputs and outputs are the same, so the samples
        // are overwritten.
        context.Inputs = context.Outputs = channels.begin();
        context.ChannelCount = channels.size();
        context.SampleCount = length;
        OxGeneralizedFilter::BlockProcessor::Process(context);
    }

    // The length must be at least 1. The states aren't reset here, so only a fresh Stage gives the
    // response without the tail of an earlier call.
    Samples GetImpulseResponse(int length, float level = 1)
    {
        Samples samples(length);
        samples[0] = level;
        Process({samples.data()}, length);
        return samples;
    }

    // The context points at the filter and the states, so a copied or moved Stage would go on
    // working with those of the old one.
    OxGeneralizedFilter filter;
    OxGeneralizedFilter::ChannelState states[8];
    OxGeneralizedFilter::BlockContext context;
};

float GetPeak(const float* values, int length)
{
    float peak = 0;
    for (int i = 0; i < length; i++)
        peak = std::fabs(values[i]) <= peak ? peak : std::fabs(values[i]); // keeps what isn't a number
    return peak;
}
} // namespace

// An unstable filter grows after an impulse; the clipping must not come into play.
TEST(Filters, AreStableAtEveryExtreme)
{
    constexpr float Level = 1e-12;
    DetectProcessorFeatures();
    for (int type = 0; type < OxGeneralizedFilter::TypeCount; type++)
        for (double rate : {8000, 44100, 384000})
            for (int corner = 0;
                 corner < (OxGeneralizedFilter::Uses(type, OxGeneralizedFilter::Character) ? 24 : 8);
                 corner++) {
                Stage stage(type, rate);
                // The lower three bits pick frequency, resonance and gain, the whole eights a
                // character of 0, 0.5 or 1. Corner 13 is 8 + 4 + 1: character 0.5, gain 48 dB,
                // resonance 0.05 and 20000 Hz, which at a rate of 8000 lies far above half the
                // rate.
                double character = corner / 8 * 0.5;
                stage.Set(corner & 1 ? 20000 : 20, corner & 2 ? 100 : 0.05, corner & 4 ? 48 : -48, character);
                int half = rate * 0.1;
                Samples response = stage.GetImpulseResponse(half * 2, Level);
                float early = GetPeak(response.data(), half), late = GetPeak(response.data() + half, half);
                // The factor of 2 lets a filter swell slowly without failing. Level is added for
                // responses that are nearly zero in the first half.
                ASSERT_LE(late, early * 2 + Level)
                    << OxGeneralizedFilter::GetTypeNames()[type] << " at " << rate << ", corner " << corner;
            }
}

struct Response {
    const char* type;
    double q, gain, character;
    double frequency; // probed, with the filter at 1000 Hz
    double decibels;
    double tolerance;
};

class FilterResponse : public testing::TestWithParam<Response> {};

// Sums the impulse response against a turning phasor, which gives the complex gain at one
// frequency. The 48000 samples last one second, so whole hertz make whole cycles. The impulse is
// only 0.001, and the factor of 1000 makes up for that.
TEST_P(FilterResponse, IsThatOfTheory)
{
    const Response& expected = GetParam();
    Stage stage(FindType(expected.type));
    stage.Set(1000, expected.q, expected.gain, expected.character);
    Samples response = stage.GetImpulseResponse(48000, 1e-3f);
    std::complex<double> sum;
    for (int i = 0; i < 48000; i++)
        sum += std::polar(response[i] * 1e3, -2 * M_PI * expected.frequency / 48000 * i);
    EXPECT_NEAR(20 * std::log10(std::abs(sum)), expected.decibels, expected.tolerance);
}

constexpr double Flat = 0.7071067811865475;
// At the cutoff a Q of 10 gives 20 * log10(10) = 20 dB, and Flat gives -3.01. An octave into the
// stopband, LP 24 falls by 10 * log10(1 + 2^8) = 24.1 dB and HP 36 by 10 * log10(1 + 2^12) = 36.1.
INSTANTIATE_TEST_SUITE_P(
    Types, FilterResponse,
    testing::Values(
        Response{"LP 6", 1, 0, 0, 1000, -3.0, 0.3}, Response{"LP 12", Flat, 0, 0, 1000, -3.01, 0.01},
        Response{"LP 12", 10, 0, 0, 1000, 20, 0.01}, Response{"LP 24", Flat, 0, 0, 2000, -24.1, 0.3},
        Response{"LP 120", Flat, 0, 0, 1000, -3.01, 0.01},
        Response{"LP 120", Flat * 10, 0, 0, 1000, 16.99, 0.01}, Response{"HP 6", 1, 0, 0, 1000, -3.0, 0.3},
        Response{"HP 36", Flat, 0, 0, 500, -36.1, 0.3}, Response{"BP 120", Flat, 0, 0, 1000, 0, 0.01},
        Response{"Notch 24", Flat, 0, 0, 100, 0, 0.2}, Response{"Peak", 2, 12, 0, 1000, 12, 0.01},
        Response{"Low shelf", Flat, 12, 0, 20, 12, 0.1}, Response{"High shelf", Flat, 12, 0, 20000, 12, 0.1},
        Response{"Harmonics", 50, 12, 0.25, 2000, 6, 0.1},
        Response{"Harmonics (swap)", 50, 12, 0.25, 2000, -6, 0.1},
        Response{"Harmonics linear", 50, 12, 0.25, 3000, 3, 0.3},
        Response{"Sub-X 48", 50, 24, 1, 250, 24, 0.3}, Response{"Over-X 12 linear", 50, 24, 0, 500, 16, 3}));

TEST(Filters, CombsEchoAfterAPeriod)
{
    Stage stage(FindType("Comb 1"), 44100);
    // 441 Hz at a rate of 44100 is a period of exactly 100 samples. The gain of -6.02 dB makes the
    // first echo 0.5, and each later one is 0.995 of the one before: 0.4975, then 0.4950.
    stage.Set(441, 1, 20 * std::log10(0.5), 1);
    Samples response = stage.GetImpulseResponse(400);
    for (int i = 0; i < 400; i++)
        EXPECT_NEAR(response[i],
                    i == 0     ? 1
                    : i == 100 ? 0.5
                    : i == 200 ? 0.5 * 0.995
                    : i == 300 ? 0.5 * 0.995 * 0.995
                               : 0,
                    1e-4)
            << i;

    for (double frequency : {880, 20000}) { // between samples
        Stage once(FindType("Comb 1"), 44100);
        once.Set(frequency, 1, 0, 0.5);
        double sum = 0;
        response = once.GetImpulseResponse(400);
        // Finds the delay as the centre of mass of the echo, which needs a single echo of total
        // weight 1. At 20000 Hz the period is 2.205 samples; weights of 0.795 at sample 2 and
        // 0.205 at sample 3 would give just that.
        for (int i = 1; i < 400; i++)
            sum += i * response[i];
        EXPECT_NEAR(sum, 44100 / frequency, 1e-3);
    }
    EXPECT_NEAR(Stage(FindType("Comb 1"), 20).GetImpulseResponse(3)[2], 1, 0.1); // in the shortest line
}

// One channel or many, whole or in pieces, in wide registers or not.
TEST(Filters, RenderTheSameHoweverTheyAreRun)
{
    constexpr int Length = 1500;
    Samples curve(Length), inputs[3];
    for (int i = 0; i < Length; i++)
        curve[i] = i < Length / 2 ? 0.5 + 0.5 * std::sin(i * 0.01) : 0.3; // moves, then rests
    for (int c = 0; c < 3; c++)
        inputs[c] = MakeNoise(Length, 3, c);

    for (int type = 0; type < OxGeneralizedFilter::TypeCount; type++)
        for (int interval : {1, 4, 16, 32, 600}) {
            auto prepare = [&](Stage& stage) {
                stage.context.UpdateInterval = interval;
                stage.context.FrequencySweep = {2, 0, 4, 0};
                stage.context.ResonanceSweep = {0.8, 0, 0.2, 0};
                stage.context.ResonanceMax = 100;
                stage.context.GainSweep = {0, 0, 20, 0};
                stage.context.CharacterSweep = {0.2, 0, 0.9, 0};
                stage.context.ControlCurve = curve.data();
            };
            // Turns HasAVX on again where the processor has it, since the round before left it
            // false.
            DetectProcessorFeatures();
            Stage together(type);
            prepare(together);
            Samples whole[3] = {inputs[0], inputs[1], inputs[2]};
            together.Process({whole[0].data(), whole[1].data(), whole[2].data()}, Length);

            HasAVX = false;
            for (int c = 0; c < 3; c++) {
                Stage alone(type);
                prepare(alone);
                Samples pieces = inputs[c];
                // The pieces are 1, 3, 7 and so on up to 511, then the 487 that are left. An
                // update may thus fall inside a piece or several pieces on, so the filter must
                // carry its count across calls.
                for (int done = 0, size = 1; done < Length;
                     done += size, size = std::min(size * 2 + 1, Length - done)) {
                    alone.context.ControlCurve = curve.data() + done;
                    alone.Process({pieces.data() + done}, size);
                }
                // There is no tolerance, so wide and narrow code must round alike at each step.
                ASSERT_EQ(pieces, whole[c])
                    << OxGeneralizedFilter::GetTypeNames()[type] << ", every " << interval;
            }
        }
    DetectProcessorFeatures();
}

TEST(Filters, FollowACurveForEachParameter)
{
    using Context = OxGeneralizedFilter::BlockContext;
    const struct {
        OxGeneralizedFilter::Sweep Context::* sweep;
        const float* Context::* curve;
    } cases[] = {{&Context::ResonanceSweep, &Context::ResonanceCurve},
                 {&Context::GainSweep, &Context::GainCurve},
                 {&Context::CharacterSweep, &Context::CharacterCurve}};
    Samples zeros(500), ones(500, 1.0f), noise = MakeNoise(500, 0.1);
    for (const auto& [sweep, curve] : cases) {
        auto render = [&](bool hasCurve) {
            Stage stage(FindType("Harmonics"));
            Context& context = stage.context;
            context.FrequencySweep = {2.5, 0, 3.5, 0};
            context.ResonanceSweep = context.CharacterSweep = {0.25, 0, 0.5, 0};
            context.ResonanceMax = 100;
            context.GainSweep = {3, 0, 12, 0};
            context.ControlCurve = zeros.data();
            // The control curve is all zeros, so each parameter stands at the low end of its
            // sweep. Ones in its own curve move a single parameter to its high end, and swapping
            // its ends under the zeros must do the same: the gain is 12 dB either way.
            if (hasCurve)
                context.*curve = ones.data();
            else
                std::swap((context.*sweep).Low, (context.*sweep).High);
            Samples samples = noise;
            stage.Process({samples.data()}, 500);
            return samples;
        };
        EXPECT_EQ(render(true), render(false)) << &sweep - &cases[0].sweep;
    }
}

// One that has moved and isn't designed anew takes blocks of any length.
TEST(Filters, RestWhereTheyHaveMovedTo)
{
    constexpr int Length = 2000, Moving = 100;
    for (int type = 0; type < OxGeneralizedFilter::TypeCount; type++) {
        auto render = [&](int size) {
            OxGeneralizedFilter filter;
            OxGeneralizedFilter::ChannelState states[2];
            for (auto& state : states)
                state.Reset(48000);
            filter.CreateFilter(type);
            Samples samples = MakeNoise(2 * Length);
            float* channels[] = {samples.data(), samples.data() + Length};
            OxGeneralizedFilter::Block block = {states, channels, channels, 2, 0, Moving};
            const OxGeneralizedFilter::FilterParameters points[] = {{900, 48000, 9, 12, 0.7},
                                                                    {1200, 48000, 5, 6, 0.7}};
            filter.ProcessMoving(block, points, 2, Moving / 2);
            // In blocks of 300 the remaining 1900 samples make six blocks and one of 100. Neither
            // run sets parameters again after the movement.
            for (block.Start = Moving; block.Start < Length; block.Start += size) {
                block.Length = std::min(size, Length - block.Start);
                filter.ProcessBlock(block);
            }
            return samples;
        };
        ASSERT_EQ(render(Length), render(300)) << OxGeneralizedFilter::GetTypeNames()[type];
    }
}

// Without clipping, what is louder only comes out louder; and what isn't a number leaves no trace.
TEST(Filters, AreLinearWithoutClipping)
{
    // A power of two changes only the exponent of a float, so the scaling itself rounds nothing.
    constexpr int Length = 400, Louder = 1 << 20;
    for (int type = 0; type < OxGeneralizedFilter::TypeCount; type++)
        for (bool moving : {false, true}) {
            auto render = [&](float level, bool clipped) {
                OxGeneralizedFilter filter;
                OxGeneralizedFilter::ChannelState state;
                state.Reset(48000);
                filter.CreateFilter(type);
                Samples samples = MakeNoise(Length, level);
                // If this reached either output, the comparison below would fail, since a NaN is
                // near nothing.
                samples[Length / 2] = NAN;
                float* channel = samples.data();
                OxGeneralizedFilter::Block block = {&state, &channel, &channel, 1, 0, Length, clipped};
                const OxGeneralizedFilter::FilterParameters points[] = {{900, 48000, 9, 12, 0.7},
                                                                        {1200, 48000, 5, 6, 0.7}};
                filter.SetParameters(points[0]);
                if (moving)
                    filter.ProcessMoving(block, points, 2, Length / 2);
                else
                    filter.ProcessBlock(block);
                return samples;
            };
            Samples quiet = render(1, false), loud = render(Louder, false);
            float peak = GetPeak(loud.data(), Length);
            const char* name = OxGeneralizedFilter::GetTypeNames()[type];
            for (int i = 0; i < Length; i++)
                ASSERT_NEAR(loud[i], Louder * quiet[i], 1e-4 * peak) << name << ", " << moving << ", " << i;
            EXPECT_LT(GetPeak(render(Louder, true).data(), Length), 0.9 * peak) << name << ", " << moving;
        }
}

// Frequency and resonance jump over their whole range, 20 times a second.
class JumpingFilters : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(, JumpingFilters, testing::Values(8000, 44100));

TEST_P(JumpingFilters, NeitherHowlNorBurst)
{
    int rate = GetParam(), length = rate / 2, jump = rate / 20;
    constexpr float Level = 1e-3; // no clipping holds them
    Samples input = MakeNoise(length, Level), curve(2 * length);
    // The added half is zeros, so the filters are also heard ringing out.
    input.resize(2 * length);
    for (int type = 0; type < OxGeneralizedFilter::TypeCount; type++)
        for (bool resonates : {false, true}) { // more at high frequencies, or more at low ones
            auto render = [&](int step) {      // of 4, or all of them in turn
                // Below 4, the curve rests at 0, 1/3, 2/3 or 1. For 4, successive stretches give
                // 0, 7 % 4 = 3, 14 % 4 = 2 and 21 % 4 = 1, which the frequency sweep turns into
                // about 20, 20000, 2000 and 200 Hz.
                for (int i = 0; i < 2 * length; i++)
                    curve[i] = (step < 4 ? step : i / jump * 7 % 4) / 3.0f;
                Stage stage(type, rate);
                stage.context.FrequencySweep = {1.31, 0, 4.3, 0};
                stage.context.ResonanceSweep = {resonates ? 0.0 : 1.0, 0, resonates ? 1.0 : 0.0, 0};
                stage.context.ResonanceMin = 0.05, stage.context.ResonanceMax = 100;
                stage.context.ControlCurve = curve.data();
                Samples output = input;
                stage.Process({output.data()}, 2 * length);
                return output;
            };
            float loudest = 0, latest = 0;
            // The resting renders set the measure for the jumping one: loudest while the noise
            // plays, latest in the last quarter, long after it has stopped.
            for (int step = 0; step < 4; step++) {
                Samples output = render(step);
                loudest = std::max(loudest, GetPeak(output.data(), length));
                latest = std::max(latest, GetPeak(output.data() + length * 3 / 2, length / 2));
            }
            Samples output = render(4);
            const char* name = OxGeneralizedFilter::GetTypeNames()[type];
            EXPECT_LT(GetPeak(output.data(), 2 * length), 8 * loudest) << name; // 18 dB
            EXPECT_LT(GetPeak(output.data() + length * 3 / 2, length / 2), 8 * latest + 0.1f * Level) << name;
        }
}

TEST(Filters, LookAtParametersOnOneGridAcrossBlocks)
{
    Stage stage(FindType("High shelf"));
    stage.context.UpdateInterval = 16;
    float samples[10];
    auto getLevelChange = [&](double gain) { // first sample at which the gain changes
        stage.Set(20, 0.7, gain, 0);
        std::fill_n(samples, 10, 1e-3f);
        stage.Process({samples}, 10);
        int i = 1;
        while (i < 10 && std::fabs(samples[i] / samples[i - 1] - 1) < 0.5)
            i++;
        return i;
    };
    getLevelChange(0);
    // The three blocks hold samples 0 to 9, 10 to 19 and 20 to 29, and parameters are looked at
    // every 16. The second block therefore changes at its index 6, and the third not at all, since
    // the next look is due at sample 32; 10 means that no change was found.
    EXPECT_EQ(getLevelChange(24), 6); // sample 16
    EXPECT_EQ(getLevelChange(0), 10);
    EXPECT_EQ(stage.states[0].UpdateCounter, 30u);
}

// Automation of everything, while the type changes and the input holds all that a float can.
TEST(Filters, StayFiniteWithoutAllocating)
{
    const float bad[] = {NAN, INFINITY, -INFINITY, 3e38f, 1e-42f};
    constexpr int Length = 480;
    // One stage serves all rounds, so what bad input leaves in the states meets the next type and
    // settings.
    Stage stage(0);
    Samples samples(Length), curve = MakeNoise(Length, 0.5);
    for (float& value : curve)
        value += 0.5f;
    unsigned seed = 5;
    // A generator of its own draws the same values in every run. Bits 16 to 30 of the seed give 0
    // to 32767, so both ends can be reached. The first seed becomes 3601076, its bits give 54, and
    // draw(0, 97.9) is 0.16, which makes type 0.
    auto draw = [&](double low, double high) {
        seed = seed * 214013 + 2531011;
        return low + (high - low) * (seed >> 16 & 0x7FFF) / 32767;
    };
    auto& context = stage.context;
    context.ControlCurve = curve.data();
    context.ResonanceMax = 100;
    int allocations = GetAllocationCount();
    for (int round = 0; round < 4000; round++) {
        // Cut to a whole number, this is 0 to 97; a type with a higher index wouldn't be drawn.
        context.FilterType = draw(0, 97.9);
        context.UpdateInterval = 1 << (int)draw(0, 4.9);
        // Braces evaluate the draws from left to right, so their sequence doesn't depend on the
        // compiler.
        context.FrequencySweep = {draw(1.31, 4.3), draw(-1e-4, 1e-4), draw(1.31, 4.3), draw(-1e-4, 1e-4)};
        context.ResonanceSweep = {draw(0, 1), 0, draw(0, 1), 0};
        context.GainSweep = {draw(-48, 48), 0, draw(-48, 48), 0};
        context.CharacterSweep = {draw(0, 1), 0, draw(0, 1), 0};
        for (float& sample : samples)
            sample = draw(-1, 1);
        samples[(int)draw(0, Length - 1)] = bad[round % 5];
        stage.Process({samples.data()}, Length);
        for (float sample : samples)
            ASSERT_TRUE(std::isfinite(sample)) << OxGeneralizedFilter::GetTypeNames()[context.FilterType];
    }
    EXPECT_EQ(GetAllocationCount(), allocations);
}

TEST(Filters, SoundAsEverASecondAfterBadInput)
{
    // The last sample comes 48799 samples after the infinity, just over a second at the default
    // rate.
    constexpr int Length = 49000;
    Samples clean = MakeNoise(Length, 0.5), dirty = clean;
    dirty[100] = NAN;
    dirty[200] = INFINITY;
    for (int type = 0; type < OxGeneralizedFilter::TypeCount; type++) {
        Samples expected = clean, samples = dirty;
        Stage(type).Process({expected.data()}, Length);
        Stage(type).Process({samples.data()}, Length);
        ASSERT_NEAR(samples.back(), expected.back(), 1e-4) << OxGeneralizedFilter::GetTypeNames()[type];
    }
}
