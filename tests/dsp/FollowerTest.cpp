/*
 * Drives an envelope follower and a gain compensator with signals whose result can be told
 * beforehand. The follower takes powers and returns levels in place, and its running state is kept
 * in a Channel, so one follower can serve several signals. The compensator first measures a block
 * of input, then measures the matching block of output and applies its gain to it. Compensated
 * runs that pair of calls over whole seconds of noise and keeps the compensator, so that tests can
 * go on from a settled gain.
 */
#include "dsp/Follower.h"
#include "core/Random.h"
#include "dsp/GainCompensator.h"
#include "support/Signals.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>

namespace {
// Attack and release are coefficients, not times: 0 jumps to the target at once, values close to 1
// approach it slowly.
OxFollower MakeFollower(double attack, double release)
{
    OxFollower follower;
    follower.Attack = attack;
    follower.AttackStep = StepLinear;
    follower.ReleaseStep = StepLogarithmic;
    follower.Release = release;
    return follower;
}

OxList<float> ListNoise(int count, float level)
{
    OxList<float> noise;
    noise.Resize(count);
    FillNoise(noise.GetData(), count, level);
    return noise;
}

// Lengths that never fall together with anything.
template <class Process>
void InUnevenBlocks(int count, Process process)
{
    // The fixed seed makes the cuts the same in each run. The last block is shortened to what is
    // left, so the blocks join without gap or overlap.
    OxRandomState random(3);
    for (int done = 0; done < count;) {
        int n = std::min(count - done, 1 + int(random.Next() % 700));
        process(done, n);
        done += n;
    }
}
} // namespace

TEST(Follower, DetectorHoldsPeaks)
{
    OxFollower follower = MakeFollower(0, 0);
    // The decay works on the power: 1, 0.5, 0.25. The results are the roots of these.
    follower.PeakDecay = 0.5;
    OxFollower::Channel channel;
    float values[] = {1, 0, 0};
    follower.Process(channel, values, 3);
    EXPECT_FLOAT_EQ(values[0], 1);
    EXPECT_FLOAT_EQ(values[1], std::sqrt(0.5f));
    EXPECT_FLOAT_EQ(values[2], 0.5f);
    EXPECT_FLOAT_EQ(float(channel.BlockPeak), 1);
}

TEST(Follower, CurvesReachOneOverETogether)
{
    OxFollower::Channel linear, logarithmic, squared, root;
    linear.Smoothed = logarithmic.Smoothed = squared.Smoothed = root.Smoothed = 1;
    double c = OxCoefficientFromTime(100);
    // After 100 steps with this coefficient, 1/e of the distance is left, but each curve measures
    // distance on its own scale. The linear one ends at 0.01 + 0.99 * 0.368 = 0.374, the
    // logarithmic one at -2 + 2 * 0.368 = -1.264 decades.
    for (int i = 0; i < 100; i++) {
        StepLinear(linear, 0.01, c);
        StepLogarithmic(logarithmic, 0.01, c);
        StepSquared(squared, 0.01, c);
        StepSquareRoot(root, 0.01, c);
    }
    double e = std::exp(-1.0);
    EXPECT_NEAR(linear.Smoothed, 0.01 + 0.99 * e, 1e-9);
    EXPECT_NEAR(std::log10(logarithmic.Smoothed), -2 + 2 * e, 1e-9);
    EXPECT_NEAR(squared.Smoothed * squared.Smoothed, 1e-4 + (1 - 1e-4) * e, 1e-9);
    EXPECT_NEAR(std::sqrt(root.Smoothed), 0.1 + 0.9 * e, 1e-9);
}

TEST(Follower, AutomaticReleaseTimeStaysWithinItsBounds)
{
    OxFollower follower = MakeFollower(0.9, 0);
    follower.UpdateReleaseTime = UpdateReleaseTimeAutomatic;
    follower.Times = {-10, 10, 50, 200, 0.3, 44100};
    OxFollower::Channel channel;
    // The channel lives on from loud to silent, so the release time has to climb to 200 and then
    // come back down to 50.
    for (float power : {1.0f, 0.0f}) {
        for (int i = 0; i < 20000; i++) {
            // Process overwrites the value with its result, so it must be set again for each
            // sample.
            float value = power;
            follower.Process(channel, &value, 1);
        }
        EXPECT_DOUBLE_EQ(channel.ReleaseTime, power > 0 ? 200 : 50);
        EXPECT_DOUBLE_EQ(channel.Release, OxCoefficientFromTime(channel.ReleaseTime));
    }
}

TEST(Follower, ResultDoesNotDependOnBlocks)
{
    for (bool rms : {false, true}) {
        OxFollower follower = MakeFollower(0.99, 0);
        follower.PeakMode = !rms;
        follower.RmsMode = rms;
        OxFollower::Channel whole, cut;
        // Both runs share the follower and start with equal channels. Only the cuts differ, so
        // whatever must outlast a block has to be in the channel.
        whole.Release = cut.Release = 0.999;
        whole.Window.SetLength(480);
        cut.Window.SetLength(480);
        OxList<float> a = ListNoise(10000, 1), b = a;
        follower.Process(whole, a.GetData(), a.GetCount());
        InUnevenBlocks(b.GetCount(),
                       [&](int start, int n) { follower.Process(cut, b.GetData() + start, n); });
        // Compares bits, not values within a tolerance.
        EXPECT_EQ(memcmp(a.GetData(), b.GetData(), a.GetCount() * sizeof(float)), 0);
    }
}

TEST(Follower, RecoversFromWhatIsNoNumber)
{
    OxFollower follower = MakeFollower(0, 0);
    follower.PeakMode = false;
    follower.RmsMode = true;
    OxFollower::Channel channel;
    channel.Window.SetLength(100);
    float bad[] = {std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity(), -1};
    follower.Process(channel, bad, 3);
    OxList<float> steady;
    steady.Resize(1000, 0.25f);
    // A thousand samples fill the window of 100 ten times over. If a NaN or infinity stayed in its
    // sum, the last value could not be 0.5, the root of 0.25.
    follower.Process(channel, steady.GetData(), steady.GetCount());
    EXPECT_NEAR(steady.GetLast(), 0.5f, 1e-5);
}

namespace {
// A processing that only changes the level, by a factor for each second.
struct Compensated {
    // Does the whole processing at once: makes a second of noise for each factor, scales a copy of
    // it as the output, and sends both through the compensator. A count of whole seconds divides
    // evenly into blocks of 480.
    Compensated(std::initializer_list<float> factors, bool uneven = false, float level = 0.5f)
        : input(ListNoise(Second * int(factors.size()), level))
    {
        compensator.SetActive(true);
        compensator.Init(Second, 0, 700);
        output = input;
        for (int i = 0; i < output.GetCount(); i++)
            output[i] *= factors.begin()[i / Second];
        if (uneven)
            InUnevenBlocks(input.GetCount(), [&](int start, int n) { Process(start, n); });
        else
            for (int i = 0; i < input.GetCount(); i += 480)
                Process(i, 480);
    }

    // The input must be measured before the output of the same samples, as the second call changes
    // the output by a gain that depends on both.
    void Process(int start, int n)
    {
        float *in = input.GetData() + start, *out = output.GetData() + start;
        compensator.MeasureInput(&in, n, 1);
        compensator.MeasureOutputAndApplyGain(&out, n, 1);
    }
    float GetLastGain() const { return output.GetLast() / input.GetLast(); } // of both together

    static constexpr int Second = 48000;
    OxGainCompensator compensator;
    OxList<float> input, output;
};
} // namespace

TEST(GainCompensator, MakesOutputAsLoudAsInput)
{
    // A result of 1 means that the compensator has undone the factor: it multiplies by 20 for 0.05
    // and by 0.25 for 4.
    for (float factor : {0.05f, 0.5f, 4.0f})
        for (float level : {0.05f, 0.5f})
            EXPECT_NEAR(Compensated({factor, factor, factor, factor}, false, level).GetLastGain(), 1, 2e-3)
                << factor << " of " << level;
    EXPECT_NEAR(Compensated({1e-4f, 1e-4f}).GetLastGain(), 1e-4, 1e-6); // too little to tell
}

// A deep tone is hardly heard, but has as much power as any other.
TEST(GainCompensator, WeightsAsTheEarDoesOrNot)
{
    // The input has twice the amplitude of the output, so plain power asks for a gain of 2. With
    // weights the 20 Hz tone counts for much less, and the measured gain must rise above 5.
    const struct {
        bool weights;
        double least, most; // gain
    } cases[] = {{true, 5, 20}, {false, 1.99, 2.01}};
    for (const auto& [weights, least, most] : cases) {
        Samples input = MakeSine(1000, 48000, 1), output = MakeSine(20, 48000, 0.5f);
        OxGainCompensator compensator;
        compensator.PrefilterOn = weights;
        compensator.Init(48000, 100, 48000);
        float *in = input.data(), *out = output.data();
        compensator.MeasureInput(&in, 48000, 1);
        compensator.MeasureOutputAndApplyGain(&out, 48000, 1);
        EXPECT_GT(compensator.GetMeasuredGain(), least);
        EXPECT_LT(compensator.GetMeasuredGain(), most);
    }
}

TEST(GainCompensator, NeverExceedsThePeaksOfTheInput)
{
    for (float quiet : {1e-4f, 0.01f, 0.1f}) {
        // Three quiet seconds may raise the gain, then the output suddenly has twice the level of
        // the input. After a factor of 0.1, a gain of 10 would bring peaks to 20 times those of
        // the input.
        Compensated sound({quiet, quiet, quiet, 2});
        EXPECT_LE(OxPeakOfVector(sound.output.GetData(), sound.output.GetCount()), 0.5f) << quiet;
    }
}

TEST(GainCompensator, KeepsItsGainThroughASetup)
{
    Compensated sound({0.25f, 0.25f, 0.25f});
    // The gain has settled near 4. If Init reset it, the first samples below would come out at a
    // quarter of the input.
    sound.compensator.Init(48000, 0, 700);
    for (int i = 0; i < 48000; i++)
        sound.output[i] = sound.input[i] / 4;
    sound.Process(0, 48000);
    for (int i = 0; i < 48000; i++)
        ASSERT_NEAR(sound.output[i], sound.input[i], 0.01) << i;
}

// The output of a reverberant processing outlasts its input.
TEST(GainCompensator, KeepsItsGainWhileTheOutputEchoes)
{
    Compensated sound({0.5f, 0.5f, 0.5f});
    OxList<float> echo = sound.input;
    // With silent input and sounding output, a gain that simply followed the ratio would fall to
    // 0. It has to stay near 2, so that the factor of 0.5 is made up for until the echo has
    // decayed.
    std::fill(sound.input.begin(), sound.input.end(), 0.0f);
    for (int i = 0; i < 48000; i++)
        sound.output[i] = echo[i] * 0.5f * std::exp(-5.0f * i / 48000);
    sound.Process(0, 48000);
    for (int i = 0; i < 48000; i++)
        ASSERT_NEAR(sound.output[i], echo[i] * std::exp(-5.0f * i / 48000), 0.1) << i;
}

TEST(GainCompensator, IsSwitchedWithoutAClick)
{
    Compensated sound({4});
    // The constructor leaves the compensator active at a gain of 1/4, which turns 2 into 0.5. As
    // last is carried from one switching to the next, the first sample after each is checked as
    // well.
    float last = 0.5f;
    for (bool on : {false, true, false}) {
        sound.compensator.SetActive(on);
        std::ranges::fill(sound.input, 0.5f);
        std::ranges::fill(sound.output, 2.0f);
        sound.Process(0, 4800);
        for (int i = 0; i < 4800; i++) {
            ASSERT_NEAR(sound.output[i], last, 0.01) << i;
            last = sound.output[i];
        }
        EXPECT_NEAR(last, on ? 0.5 : 2, 0.01);
        EXPECT_EQ(sound.compensator.IsHeard(), on);
    }
}

// Peaks are known only after half a period.
TEST(GainCompensator, IsSwitchedOnWithoutAHole)
{
    OxList<float> input, output;
    // The output lags by 5 samples at the same level, so the right gain is about 1. A period has
    // some 483 samples, and the first crest comes only near sample 121, yet the output may hardly
    // change before that.
    for (int i = 0; i < 4800; i++) {
        input.Add((float)std::sin(i * 0.013));
        output.Add((float)std::sin((i - 5) * 0.013));
    }
    OxList<float> before = output;
    OxGainCompensator compensator;
    compensator.Init(48000, 0, 4800);
    compensator.SetActive(true);
    float *in = input.GetData(), *out = output.GetData();
    compensator.MeasureInput(&in, 4800, 1);
    compensator.MeasureOutputAndApplyGain(&out, 4800, 1);
    for (int i = 0; i < 4800; i++)
        ASSERT_NEAR(output[i], before[i], 0.1) << i;
}

TEST(GainCompensator, ResultDoesNotDependOnBlocks)
{
    // The factor changes after a second, so the gain is in motion while the blocks are cut
    // differently.
    Compensated even({0.5f, 2}), uneven({0.5f, 2}, true);
    EXPECT_EQ(memcmp(even.output.GetData(), uneven.output.GetData(), even.output.GetCount() * sizeof(float)),
              0);
}
