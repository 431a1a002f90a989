/*
 * Checks the building blocks that hold, move and shape blocks of samples: delay line, queue,
 * moving average, resampling, mid/side coding, sample import and saturation. Inputs are mostly
 * short ramps whose results can be worked out by hand and, where floats are exact, compared
 * without tolerance. Many cases work in place, cross the wrap of a ring buffer or use blocks
 * longer than the buffer, where such code tends to break.
 */
#include "core/Object.h"
#include "dsp/ArrayQueue.h"
#include "dsp/ChannelBuffers.h"
#include "dsp/Delay.h"
#include "dsp/MovingAverage.h"
#include "dsp/SaturationCurve.h"
#include "dsp/audiofiles/AudioSample.h"

#include <cmath>
#include <gtest/gtest.h>

// The input counts up from 1, so each output tells which input it came from. With length 7, output
// 7 is 1 and the seven before it are the silence the delay starts with. Blocks of 300 and 900 are
// longer than the delay itself.
TEST(Delay, ShiftsBlocksOfAnySize)
{
    for (int length : {1, 7, 100, 200})
        for (int block : {1, 3, 64, 300, 900})
            for (bool inPlace : {false, true}) {
                OxAudioFilters::Delay<float> delay;
                delay.SetLength(length);
                float input[900], output[900];
                for (int i = 0; i < 900; i++)
                    input[i] = output[i] = i + 1;
                // The last block may be shorter: 900 is 14 blocks of 64 and 4 samples.
                for (int i = 0; i < 900; i += block)
                    delay.Process((inPlace ? output : input) + i, output + i, std::min(block, 900 - i));
                for (int i = 0; i < 900; i++)
                    ASSERT_EQ(output[i], std::max(0, i + 1 - length)) << length << " " << block << " " << i;
            }
}

TEST(Delay, StretchesItsContent)
{
    OxAudioFilters::Delay<float> delay;
    delay.SetLength(3);
    const float values[] = {9, 0, 1, 2};
    // The 9 is pushed out by the next three values and moves the start of the content away from
    // the start of the buffer. Stretching has to begin at the oldest value, not at index 0.
    delay.Write(values, 1);
    delay.Write(values + 1, 3);
    // Returns whether the length changed. The content 0, 1, 2 is spread over 5 places as 0, 0.5,
    // 1, 1.5, 2.
    EXPECT_TRUE(delay.SetLength(5));
    EXPECT_FALSE(delay.SetLength(5));
    float out[5];
    delay.Read(out, 5);
    for (int i = 0; i < 5; i++)
        EXPECT_EQ(out[i], i * 0.5f);
    // Halfway between 0.5 and 1; on a straight line the cubic gives the same as linear
    // interpolation.
    EXPECT_EQ(delay.ReadCubic(1, 0.5f), 0.75f);
    EXPECT_EQ(delay.ReadCubic(5 + 2, 0), 1); // wraps
    // The block version must match the single one exactly, also where its 12 positions pass the
    // end of the 5 samples.
    float row[12];
    delay.ReadCubic(3, 0.3f, row, 12);
    for (int i = 0; i < 12; i++)
        EXPECT_EQ(row[i], delay.ReadCubic(3 + i, 0.3f));
}

TEST(ArrayQueue, KeepsOrderAndRefusesTooMuch)
{
    OxArrayQueue<float> queue;
    float values[511], out[512];
    for (int i = 0; i < 511; i++)
        values[i] = i;
    // 2048 zeros and 511 values are queued. Four reads of 512 take exactly the zeros, which leaves
    // one value too few for a fifth.
    queue.WriteRepeated(0, 2048);
    queue.Append(values, 511);
    for (int i = 0; i < 4; i++)
        queue.Read(out, 512);
    EXPECT_EQ(out[511], 0);
    // A refused read must take nothing, or the next one couldn't return all 511 values in order.
    EXPECT_THROW(queue.Read(out, 512), OxException);
    queue.Read(out, 511);
    EXPECT_EQ(out[510], 510);
    EXPECT_EQ(queue.GetCount(), 0);
}

TEST(MovingAverage, MeanOfTheLastValues)
{
    const float values[] = {1, 2, 3, 4, 5, 6, 7};
    OxMovingAverage average;
    // The length is cut down to 3. Places not yet filled count as 0, so the first mean is (0 + 1 +
    // 2) / 3 = 1.
    average.SetLength(3.9);
    average.Feed(values, 2);
    EXPECT_DOUBLE_EQ(average.GetMean(), 1);
    average.Feed(values + 2, 2);
    EXPECT_DOUBLE_EQ(average.GetMean(), 3);
    // More values than the window holds; only the last three count, and (5 + 6 + 7) / 3 is 6.
    average.Feed(values, 7);
    EXPECT_DOUBLE_EQ(average.GetMean(), 6);
    // A length below 1 acts as 1, so the mean is the latest value.
    average.SetLength(0.5);
    average.Feed(values, 5);
    EXPECT_DOUBLE_EQ(average.GetMean(), 5);
    // A running sum would stay NAN for good once it has taken one in. The mean must recover when
    // the value has left the window.
    float broken = NAN;
    average.Feed(&broken, 1);
    average.Feed(values, 1);
    EXPECT_DOUBLE_EQ(average.GetMean(), 1);
}

TEST(ChannelBuffers, Resample)
{
    // Has room for the longer result, as the resampling works in place. The first and last values
    // stay where they are, so 3 to 5 gives steps of 0.5, and going back restores 0, 1, 2.
    float values[5] = {0, 1, 2};
    ResampleLinear(values, 3, 5);
    for (int i = 0; i < 5; i++)
        EXPECT_EQ(values[i], i * 0.5f);
    ResampleLinear(values, 5, 3);
    for (int i = 0; i < 3; i++)
        EXPECT_EQ(values[i], i);
}

TEST(ChannelBuffers, MidSideInPlace)
{
    float left[] = {1, 2, 3, 4, 5}, right[] = {0, -2, 1, 8, 0.5f};
    // Mid is half the sum and side half the difference: (3 + 1) / 2 = 2 and (4 - 8) / 2 = -2. Both
    // inputs must be read before either output is written.
    EncodeMidSide(left, right, left, right, 5);
    EXPECT_EQ(left[2], 2);
    EXPECT_EQ(right[3], -2);
    DecodeMidSide(left, right, left, right, 5);
    EXPECT_EQ(left[3], 4);
    EXPECT_EQ(right[4], 0.5f);
}

TEST(AudioSample, ImportsEveryDepth)
{
    // The integer scale is the largest positive value, so 0x7FFF gives 1 and 0x8001 gives -1.
    // 8-bit data is unsigned with its zero at 127. Floats aren't clipped: -2 stays -2.
    const struct {
        int bits;
        bool isFloat;
        unsigned char bytes[9]; // of two channels and an incomplete frame
        float left, right;
    } cases[] = {
        {8, false, {127, 0, 9}, 0, -1},
        {16, false, {0xFF, 0x7F, 1, 0x80}, 1, -1},
        {24, false, {0xFF, 0xFF, 0x7F, 1, 0, 0x80}, 1, -1},
        {32, false, {0xFF, 0xFF, 0xFF, 0x7F, 1, 0, 0, 0x80}, 1, -1},
        {32, true, {0, 0, 0x80, 0x3F, 0, 0, 0, 0xC0}, 1, -2},
    };
    for (const auto& c : cases) {
        OxAudioSample sample;
        // Two channels take bits / 4 bytes; the extra byte begins a second frame that must be
        // ignored.
        sample.ImportPCM(c.bytes, c.bits / 4 + 1, c.bits, 2, c.isFloat);
        ASSERT_EQ(sample.Length, 1);
        EXPECT_NEAR(sample.Channels[0][0], c.left, 1e-6) << c.bits;
        EXPECT_NEAR(sample.Channels[1][0], c.right, 1e-6) << c.bits;
        // Each channel has a silent sample before its start and after its end, which may be read.
        EXPECT_EQ(sample.Channels[1][-1] + sample.Channels[1][1], 0);
    }
    OxAudioSample sample;
    EXPECT_THROW(sample.ImportPCM("", 0, 12, 1, false), OxException);
    EXPECT_THROW(sample.ImportPCM("", 0, 16, 9, false), OxException);
}

TEST(AudioSample, LeavesTheMemoryOfOthersAlone)
{
    float memory[] = {0, 1, 2, 0}; // with the silence around them
    OxAudioSample sample;
    // Points into an array on the stack, which the sample must never free.
    sample.Channels[0] = memory + 1;
    sample.Length = 2;
    sample.ExternalBuffers = true;
    // The size already fits, so the foreign memory stays in use. Only the forced call below moves
    // the sample to memory of its own and clears the flag.
    sample.Resize(1, 2);
    EXPECT_EQ(sample.Channels[0], memory + 1);
    sample.ForceReallocate = true;
    sample.Resize(1, 2);
    EXPECT_NE(sample.Channels[0], memory + 1);
    EXPECT_FALSE(sample.ExternalBuffers);
}

TEST(SaturationCurve, JoinsAtTheThresholdAndEndsAtOne)
{
    for (int type = -1; type < 8; type++)
        for (double threshold : {0.0, 0.5, 1.0}) {
            OxSaturationCurve curve;
            curve.Setup(type, threshold);
            // Holds zero, a pair of values on either side of 0.5, a value just below 1, values at
            // and beyond 1, and negative ones. The curve must be continuous, stay at 1 or -1
            // outside the range and mirror itself for negative input.
            float x[] = {0, 0.25f, 0.49999f, 0.50001f, 0.99999f, 1, 3, -1.5f, -0.25f};
            curve.Process(x, x, 9);
            EXPECT_EQ(x[0], 0);
            EXPECT_NEAR(x[2], x[3], 1e-4) << type;
            EXPECT_NEAR(x[4], 1, 1e-4) << type;
            EXPECT_EQ(x[5], 1);
            EXPECT_EQ(x[6], 1);
            EXPECT_EQ(x[7], -1);
            EXPECT_EQ(x[8], -x[1]);
        }
    OxSaturationCurve curve;
    curve.Setup(6, 0);
    curve.Wet = 0.5;
    curve.Dry = 0.25;
    curve.Asymmetry = 2;
    float x = -0.5f;
    curve.Process(&x, &x, 1);
    // For an input of -0.5 the curve gives -0.8936. The asymmetry adds twice the square of the
    // difference from the input, 0.3098; half of that sum and a quarter of the input make about
    // -0.417.
    double bent = -std::atan(M_PI) / std::atan(2 * M_PI);
    EXPECT_FLOAT_EQ(x, (bent + 2 * (bent + 0.5) * (bent + 0.5)) * 0.5 - 0.125);
}
