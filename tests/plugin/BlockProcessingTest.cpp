/*
 * Drives a FakePlugin through ProcessBlock as a host would and checks what comes out. Most tests
 * set up the plug-in, send a Stereo sound through Play in blocks of chosen lengths, and compare
 * the output with the input moved by the latency. Others hand over raw buffers, to try odd
 * pointers, a held lock or a count of allocations. The plug-in's lists calls and gains record the
 * size and the gain of each Process call, which shows how a host block was divided. State lives on
 * in the plug-in from one Play to the next, and several tests depend on that.
 */
#include "core/Random.h"
#include "plugin/FakePlugin.h"
#include "support/Allocations.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>
#include <thread>

namespace {
// Two channels of equal length, used for inputs, outputs and silence alike.
struct Stereo {
    explicit Stereo(int count) : length(count)
    {
        for (OxList<float>& channel : channels)
            channel.Resize(count);
    }
    static Stereo Noise(int count)
    {
        Stereo result(count);
        // The fixed seed gives the same noise on each call, so separate runs can be compared.
        OxRandomState random(5);
        for (OxList<float>& channel : result.channels)
            for (float& value : channel)
                value = random.Next() / 32768.0f - 1;
        return result;
    }
    // Indices before the start read as silence, so a delayed output can be compared from its first
    // sample on.
    float Get(int channel, int index) const { return index < 0 ? 0 : channels[channel][index]; }

    int length;
    OxList<float> channels[2];
};

// Runs the sound through in blocks of the given lengths, again and again.
Stereo Play(FakePlugin& plugin, const Stereo& sound, std::initializer_list<int> lengths,
            bool replacing = true)
{
    // The plug-in gets a copy, so that the check at the end can tell whether it wrote to its
    // inputs.
    Stereo input = sound, output(sound.length);
    for (int start = 0, block = 0; start < sound.length; block++) {
        // The last block is cut to what is left: 2000 samples in turns of 100 and 333 end with a
        // block of 168.
        int count = std::min(lengths.begin()[block % lengths.size()], sound.length - start);
        // Inputs from 8 on are the side-chain. Here they stay null, as do the outputs past the
        // second.
        float *in[16] = {}, *out[8] = {};
        for (int i = 0; i < 2; i++) {
            in[i] = input.channels[i].GetData() + start;
            out[i] = output.channels[i].GetData() + start;
        }
        plugin.ProcessBlock(in, out, count, replacing);
        start += count;
    }
    for (int i = 0; i < 2; i++) // the host's buffers are its own
        EXPECT_EQ(memcmp(input.channels[i].GetData(), sound.channels[i].GetData(), 4 * sound.length), 0);
    return output;
}

// Expects output i to be the weighted sum of both inputs at i - delay, and thus silence in the
// first samples up to the delay.
void ExpectNear(const Stereo& output, int channel, const Stereo& input, float left, float right, int delay)
{
    for (int i = 0; i < output.length; i++)
        ASSERT_NEAR(output.Get(channel, i), left * input.Get(0, i - delay) + right * input.Get(1, i - delay),
                    1e-5)
            << "channel " << channel << " at " << i;
}
} // namespace

TEST(BlockProcessing, ChannelModesGiveTheEffectItsPartAndPassTheRest)
{
    // For Mid the middle (L + R) / 2 has a gain of 3 and the side (L - R) / 2 one of 2. The left
    // output is then 1.5 L + 1.5 R + L - R = 2.5 L + 0.5 R.
    struct {
        int mode;
        // Shares of the inputs in the outputs; the effect has a gain of 3, and what a mode leaves out one of
        // 2
        float left[2], right[2];
    } const cases[] = {
        {OxChannelMode::LeftRight, {3, 0}, {0, 3}},
        {OxChannelMode::Left, {3, 0}, {0, 2}},
        {OxChannelMode::Right, {2, 0}, {0, 3}},
        {OxChannelMode::Mid, {2.5, 0.5}, {0.5, 2.5}},
        {OxChannelMode::Side, {2.5, -0.5}, {-0.5, 2.5}},
        {OxChannelMode::MidSide, {3, 0}, {0, 3}},
        {OxChannelMode::LeftRightNegative, {3, 0}, {0, -3}},
    };
    Stereo sound = Stereo::Noise(2000);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mode);
        FakePlugin plugin(64);
        plugin.gain->values[0] = 3;
        plugin.otherGain = 2;
        plugin.requestedChannelMode = c.mode;
        plugin.InitProcessing();
        // Neither length is a multiple of the latency of 64, so the delayed parts have to line up
        // across block borders.
        Stereo output = Play(plugin, sound, {100, 333});
        ExpectNear(output, 0, sound, c.left[0], c.left[1], 64);
        ExpectNear(output, 1, sound, c.right[0], c.right[1], 64);
    }
}

TEST(BlockProcessing, EveryChannelModeProcessesASingleChannel)
{
    struct {
        int inputs, outputs, busChannels; // of the host; a side-chain can be wider than the track
    } const cases[] = {{2, 1, 2}, {1, 6, 8}};
    for (const auto& c : cases)
        for (int mode = 0; mode < OxChannelMode::Count; mode++) {
            FakePlugin plugin(0, c.busChannels);
            plugin.gain->values[0] = 3;
            plugin.requestedChannelMode = mode;
            plugin.SetRequestedChannels(c.inputs, c.outputs);
            // Only the first input has a buffer; the other pointers are null even where the host
            // has two inputs.
            float input[4] = {1, 1, 1, 1}, output[8][4] = {}, *in[16] = {input}, *out[8];
            for (int i = 0; i < 8; i++)
                out[i] = output[i];
            for (int block = 0; block < 2; block++)
                plugin.ProcessBlock(in, out, 4, true);
            // The last sample of the second block counts: the first output has the gain of 3, and
            // the further ones stay silent.
            for (int i = 0; i < c.outputs; i++)
                EXPECT_NEAR(output[i][3], i ? 0 : 3, 1e-6) << c.outputs << " outputs, mode " << mode;
        }
}

TEST(BlockProcessing, ResultDoesNotDependOnBlocks)
{
    Stereo sound = Stereo::Noise(30000);
    for (int factor : {1, 2, 8}) {
        for (bool highQuality : {true, false}) {
            Stereo outputs[2] = {Stereo(0), Stereo(0)};
            // Each round has a new plug-in, so the runs differ in nothing but their blocks: even
            // ones of 512, or a mix from 1 to 4000.
            for (int i = 0; i < 2; i++) {
                FakePlugin plugin(20);
                plugin.requestedChannelMode = OxChannelMode::Mid;
                plugin.highQualityUpsampling = highQuality;
                plugin.agcRequested = true;
                plugin.SetUpsamplingFactor(factor);
                plugin.InitProcessing();
                outputs[i] = i ? Play(plugin, sound, {1, 77, 4000, 512, 13}) : Play(plugin, sound, {512});
            }
            // Compares the bits, not values within a tolerance: even a rounding that depends on
            // the block length fails.
            for (int i = 0; i < 2; i++)
                EXPECT_EQ(memcmp(outputs[0].channels[i].GetData(), outputs[1].channels[i].GetData(),
                                 4 * sound.length),
                          0)
                    << factor << highQuality;
        }
    }
}

TEST(BlockProcessing, UpsamplingKeepsTheSoundAndReportsItsLatency)
{
    // The latency counts samples at the host's rate, not at the raised one, since it is used below
    // as an offset into the output.
    struct {
        double rate;
        int factor;
        bool highQuality;
        int latency;
    } const cases[] = {
        {44100, 4, true, 384}, {96000, 4, true, 1536}, {44100, 2, true, 768}, {44100, 4, false, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.latency);
        FakePlugin plugin;
        plugin.highQualityUpsampling = c.highQuality;
        plugin.SetSampleRate(c.rate);
        plugin.SetUpsamplingFactor(c.factor);
        EXPECT_EQ(plugin.GetLatency(), c.latency);
        EXPECT_DOUBLE_EQ(plugin.SampleRate, c.rate * c.factor);
        Stereo sound(8000);
        for (int i = 0; i < sound.length; i++)
            sound.channels[0][i] = sound.channels[1][i] = float(std::sin(i * 0.05));
        Stereo output = Play(plugin, sound, {512});
        double error = 0;
        // The first 6000 samples are left out, well past the longest latency of 1536, so that only
        // the settled sound is measured.
        for (int i = 6000; i < 8000; i++)
            error = std::max(error, std::fabs(double(output.Get(1, i)) - sound.Get(1, i - c.latency)));
        EXPECT_LT(error, c.highQuality ? 1e-4 : 0.5);
        // The sine reaches about 1, so it must be cut. A filter after the clipping could
        // overshoot, so extremes of exactly 0.5 show that the limit holds for the final output.
        plugin.clipLevel = 0.5;
        output = Play(plugin, sound, {512});
        EXPECT_EQ(*std::ranges::max_element(output.channels[1]), 0.5);
        EXPECT_EQ(*std::ranges::min_element(output.channels[1]), -0.5);
    }
}

TEST(BlockProcessing, BypassGivesTheInputInStep)
{
    Stereo sound = Stereo::Noise(4000);
    constexpr int Fade = 512;
    // A latency of 1024 is longer than the fade, so some of the samples checked still come from
    // the previous run.
    for (int latency : {0, 2 * Fade}) {
        FakePlugin plugin(latency);
        plugin.InitProcessing();
        Play(plugin, sound, {300}); // fills the delay lines
        plugin.SetBypass(true);
        Stereo output = Play(plugin, sound, {300});
        // The first 512 samples may still be fading and aren't checked. With a latency of 1024,
        // sample 600 must be sample 3576 of the run before, and sample 1024 the first of this one.
        for (int i = Fade; i < sound.length; i++)
            ASSERT_EQ(output.Get(0, i), sound.Get(0, i < latency ? sound.length + i - latency : i - latency));
    }
}

// An effect that only delays shows every hole.
TEST(BlockProcessing, BypassComesAndGoesUnheard)
{
    Stereo sound = Stereo::Noise(4000);
    for (int latency : {0, 700}) {
        FakePlugin plugin(latency);
        plugin.InitProcessing();
        Play(plugin, sound, {300});
        for (bool on : {true, false, true, false}) {
            plugin.SetBypass(on);
            Stereo output = Play(plugin, sound, {64, 300});
            // The same sound plays in a loop, so the index wraps: with a latency of 700, sample
            // 100 must be 3400 and sample 700 must be 0. This holds from the first sample after
            // each switch, fades included.
            for (int i = 0; i < sound.length; i++)
                ASSERT_NEAR(output.Get(0, i), sound.Get(0, (sound.length + i - latency) % sound.length), 1e-6)
                    << on << " " << i;
        }
    }
}

TEST(BlockProcessing, NothingOldSoundsAfterABypassOrAStart)
{
    for (bool bypasses : {true, false}) {
        FakePlugin plugin(0);
        plugin.requestedChannelMode = OxChannelMode::Left;
        plugin.SetUpsamplingFactor(2);
        plugin.InitProcessing();
        Play(plugin, Stereo::Noise(4000), {300});
        if (bypasses) {
            plugin.SetBypass(true);
            // Silence during the bypass leaves the noise from before it as the only thing that
            // could still sound afterwards.
            Play(plugin, Stereo(4000), {300});
            plugin.SetBypass(false);
        } else {
            plugin.Restart();
        }
        // With both shares at 0 each sample has to be silent, from the very first one.
        ExpectNear(Play(plugin, Stereo(4000), {300}), 0, Stereo(4000), 0, 0, 0);
    }
}

TEST(BlockProcessing, SurroundProcessesTheSelectedChannels)
{
    FakePlugin plugin(10, 8);
    plugin.gain->values[0] = 2;
    plugin.requestedChannelMode = OxChannelMode::Surround;
    // Channels 2 and 5 get the gain of 2. The constant input of channel 2 is 3 and comes out as 6,
    // while channel 3 passes its 4 unchanged.
    for (int i = 0; i < 8; i++)
        plugin.surroundSelection[i] = i == 2 || i == 5;
    plugin.InitProcessing();
    float input[8][64], output[8][64], *in[16] = {}, *out[8] = {};
    for (int i = 0; i < 8; i++) {
        std::fill_n(input[i], 64, float(i + 1));
        in[i] = input[i];
        out[i] = output[i];
    }
    plugin.ProcessBlock(in, out, 64, true);
    for (int i = 0; i < 8; i++) {
        // Sample 9 is the last one within the latency of 10. Channels that aren't selected have to
        // be delayed just as much.
        EXPECT_EQ(output[i][9], 0);
        EXPECT_EQ(output[i][10], (i + 1) * (plugin.surroundSelection[i] ? 2 : 1));
    }
}

TEST(BlockProcessing, LongBlocksGlideToNewValues)
{
    FakePlugin plugin;
    plugin.InitProcessing();
    Stereo sound(1024);
    Play(plugin, sound, {1024});
    // Nothing has changed yet, so the long block isn't divided.
    EXPECT_EQ(plugin.calls.GetCount(), 1);

    plugin.calls.Clear();
    plugin.gains.Clear();
    plugin.SetParameter(0, 0, false);
    Play(plugin, sound, {1024});
    ASSERT_EQ(plugin.calls.GetCount(), 4);
    // The glide from 1 to 0 runs in four steps with gains of 1, 0.75, 0.5 and 0.25. The new value
    // itself isn't reached within this block, but the parameter holds it afterwards.
    for (int i = 0; i < 4; i++) {
        EXPECT_EQ(plugin.calls[i], 256);
        EXPECT_NEAR(plugin.gains[i], 1 - i * 0.25, 1e-12);
    }
    EXPECT_EQ(plugin.gain->values[0], 0);

    // In a short block it jumps, and the next long one doesn't go back.
    plugin.SetParameter(0, 1, false);
    plugin.gains.Clear();
    Play(plugin, Stereo(200), {200});
    Play(plugin, sound, {1024});
    for (double gain : plugin.gains)
        EXPECT_EQ(gain, 1);

    // Loaded settings hold at once.
    plugin.gain->values[0] = 0.5;
    // Without this the next long block could glide from the earlier value of 1, and its first gain
    // wouldn't be 0.5.
    plugin.interpolation->Restart();
    plugin.gains.Clear();
    Play(plugin, sound, {1024});
    EXPECT_EQ(plugin.gains[0], 0.5);

    // So does what is set before a start.
    plugin.Restart();
    plugin.SetParameter(0, 0, false);
    plugin.gains.Clear();
    Play(plugin, sound, {1024});
    EXPECT_EQ(plugin.gains[0], 0);
}

// Neither the host's other threads nor editors, which change objects directly, wait for the end of a glide.
TEST(BlockProcessing, KeepsAValueThatIsSetDuringAGlide)
{
    struct Plugin : FakePlugin {
        void Process(float** inputs, float** outputs, int count) override
        {
            FakePlugin::Process(inputs, outputs, count);
            // The second call lies in the middle of the glide, when the plug-in still has values
            // of its own to put back.
            if (calls.GetCount() != 2)
                return;
            if (byHost)
                SetParameter(0, 0.9, false);
            else
                gain->values[0] = 0.9;
        }
        bool byHost = false;
    };
    for (bool byHost : {false, true}) {
        Plugin plugin;
        plugin.byHost = byHost;
        plugin.InitProcessing();
        Play(plugin, Stereo(1024), {1024});
        // The first Play has already made a call. Counting starts anew so that the second call is
        // one of the glide towards 0.
        plugin.calls.Reset();
        plugin.SetParameter(0, 0, false);
        Play(plugin, Stereo(1024), {1024});
        // Ending the glide must not overwrite the newer 0.9 with its target of 0 or with a step
        // between.
        EXPECT_EQ(plugin.gain->values[0], 0.9);
    }
}

TEST(BlockProcessing, SubBlocksLieOnAGridOfTheSound)
{
    FakePlugin plugin;
    plugin.InitProcessing();
    plugin.maxBlockSize = 32;
    Play(plugin, Stereo(100), {50});
    // The borders lie at 32, 64 and 96 of the whole sound, not of each block. The first 50 samples
    // give 32 and 18; the next begin at 50 and give 14 up to 64, then 32, then 4.
    int expected[] = {32, 18, 14, 32, 4};
    ASSERT_EQ(plugin.calls.GetCount(), 5);
    for (int i = 0; i < 5; i++)
        EXPECT_EQ(plugin.calls[i], expected[i]);
}

// A plug-in that evens out its blocks as the host hears them.
TEST(BlockProcessing, BeginsAndEndsWithAllOfABlock)
{
    struct Plugin : FakePlugin {
        void ChooseProcessingBlockSize(float** inputs, float**, int count) override
        {
            // Needs the whole host block. Were it called for each sub-block of 32, the peak would
            // be that of the last one seen.
            peak = *std::max_element(inputs[0], inputs[0] + count);
        }
        void FinishBlock(float**, float** outputs, int count) override
        {
            for (int i = 0; i < count; i++)
                outputs[0][i] /= peak;
        }
        float peak = 0;
    };
    Plugin plugin;
    plugin.maxBlockSize = 32;
    plugin.InitProcessing();
    Stereo sound(1000);
    for (int i = 0; i < sound.length; i++)
        sound.channels[0][i] = float(i + 1);
    Stereo output = Play(plugin, sound, {100});
    // The ramp rises, so the peak of a block is its last value: sample 250 lies in the block that
    // ends with 300 and must come out as 251 / 300.
    for (int i = 0; i < sound.length; i++)
        ASSERT_NEAR(output.Get(0, i), (i + 1) / (i / 100 * 100 + 100.0), 1e-6);
}

TEST(BlockProcessing, ServesWhatHostsSend)
{
    FakePlugin plugin;
    // The steps below pass a and b on from one to the next, so their order matters to the expected
    // values.
    float a[4] = {1, 2, 3, 4}, b[4] = {9, 9, 9, 9}, side[4] = {5, 5, 5, 5};
    float *in[16] = {a}, *out[8] = {b, b};

    plugin.ProcessBlock(in, out, 4, true); // before any set-up
    EXPECT_EQ(b[0], 0);

    plugin.InitProcessing();
    plugin.ProcessBlock(in, out, 4, true); // one input and one output for two channels
    EXPECT_EQ(b[3], 4);
    EXPECT_EQ(plugin.sideChain, 0);
    in[8] = side;
    // Both outputs point to b, yet the sound is added just once: 4 + 4 gives 8, not 12.
    plugin.ProcessBlock(in, out, 4, false); // adds
    EXPECT_EQ(b[3], 8);
    EXPECT_EQ(plugin.sideChain, 5);

    // Each output is the other channel's input, so both inputs have to be read before anything is
    // written. Then b gets the 4 of a, and a gets the 8 that b held.
    float *swappedIn[16] = {a, b}, *swappedOut[8] = {b, a}; // in place, but crossed
    plugin.ProcessBlock(swappedIn, swappedOut, 4, true);
    EXPECT_EQ(b[3], 4);
    EXPECT_EQ(a[3], 8);

    float* none[8] = {};
    plugin.ProcessBlock(in, none, 4, true);
    plugin.ProcessBlock(nullptr, out, 4, true); // no inputs at all
    EXPECT_EQ(b[3], 0);

    // By now a[3] is 8. The second output must repeat it and not the silence at the second input.
    float silence[4] = {}, c[4] = {}, *mono[16] = {a, silence}, *stereo[8] = {b, c};
    plugin.SetRequestedChannels(1, 2); // what lies in the second channel doesn't count
    plugin.ProcessBlock(mono, stereo, 4, true);
    EXPECT_EQ(c[3], 8);
    plugin.SetRequestedChannels(2, 2);

    // Neither value may reach the output or linger in it: both samples must come out as almost 0.
    a[1] = std::numeric_limits<float>::quiet_NaN();
    a[2] = std::numeric_limits<float>::infinity();
    plugin.ProcessBlock(in, out, 4, true);
    EXPECT_NEAR(b[1], 0, 1e-10);
    EXPECT_NEAR(b[2], 0, 1e-10);
}

TEST(BlockProcessing, IsSilentWhileTheSetUpIsChanged)
{
    FakePlugin plugin;
    plugin.InitProcessing();
    float a[4] = {1, 1, 1, 1}, b[4] = {9, 9, 9, 9}, *in[16] = {a, a}, *out[8] = {b, b};
    OxLocker held(plugin.GetProcessingLock());
    // This thread holds the lock, so the call is made from another. If ProcessBlock waited for the
    // lock, join would never return.
    std::thread([&] { plugin.ProcessBlock(in, out, 4, false); }).join();
    // When adding, silence means leaving the host's 9 alone; when replacing, it means writing 0.
    EXPECT_EQ(b[0], 9);
    std::thread([&] { plugin.ProcessBlock(in, out, 4, true); }).join();
    EXPECT_EQ(b[0], 0);
    EXPECT_EQ(plugin.calls.GetCount(), 0);
}

TEST(BlockProcessing, AllocatesNothingOnceSetUp)
{
    struct Plugin : FakePlugin {
        using FakePlugin::FakePlugin;
        void Process(float** inputs, float** outputs, int count) override
        {
            std::copy_n(inputs[0], count, outputs[0]);
            SetParameter(0, outputs[0][0], false); // as modulation does
        }
    };
    for (int factor : {1, 8}) {
        Plugin plugin(100);
        plugin.agcRequested = true;
        plugin.requestedChannelMode = OxChannelMode::Side;
        // The largest block is announced before the set-up, so that buffers can be made for it in
        // advance.
        plugin.SetHostBlockSize(512);
        plugin.SetUpsamplingFactor(factor);
        plugin.InitProcessing();
        float a[512] = {1}, b[512], *in[16] = {a, a}, *out[8] = {b, b};
        in[8] = a;
        // Taken after all set-up, so that only what the loop allocates counts.
        int before = GetAllocationCount();
        // The cycles of 7, 3 and 2 have no common factor, so each mix of bypass, block length and
        // adding or replacing comes up within 42 rounds.
        for (int i = 0; i < 100; i++) {
            plugin.SetBypass(i % 7 == 0);
            plugin.SetParameter(0, i * 0.01, false);
            plugin.ProcessBlock(in, out, i % 3 ? 512 : 100, i % 2);
        }
        EXPECT_EQ(GetAllocationCount(), before);
    }
}
