/*
 * Checks the vector routines against a plain loop or against numbers worked out by hand. The first
 * group of tests calls the general functions, some of them at many lengths and offsets, while the
 * VectorKernels group calls the SSE versions directly on a few elements. Results are compared
 * exactly, except for sums, exponentials and table readers, which get a tolerance.
 */
#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <gtest/gtest.h>

namespace {
// Values between -2 and 2, so that the mixes below often pass the limits of -1 and 1 and the
// clipping has something to do.
struct Signal {
    explicit Signal(float frequency)
    {
        for (int i = 0; i < 80; i++)
            values[i] = std::sin(i * frequency) * 2;
    }
    float values[80];
};
} // namespace

// Whatever the count and the alignment, every element is reached and none besides.
TEST(Vectors, ElementsAtAnyLengthAndAlignment)
{
    // Shifts the output by up to three floats against a group of four. The last element written is
    // 3 + 39 - 1 = 41 at most, so the rest of the 80 shows whether a routine runs past its end.
    for (int start = 0; start < 4; start++)
        for (int n = 0; n < 40; n++) {
            Signal a(0.3f), b(0.7f), out(1);
            Signal before = out;
            // The three routines work on the same range one after another, so the single
            // comparison below covers them together.
            MixVectors(out.values + start, a.values + 1, 0.5f, b.values + 2, -3, n);
            OxClipVector(out.values + start, n, -1, 1);
            MultiplyAddVector(out.values + start, a.values, n, 2);
            for (int i = 0; i < 80; i++) {
                float expected = before.values[i];
                int k = i - start;
                if (k >= 0 && k < n) {
                    float mixed = a.values[k + 1] * 0.5f + b.values[k + 2] * -3;
                    // With mixed = 2.6 and a = 0.5 this gives 1 + 1 = 2: the addition comes after
                    // the clipping and may leave the limits again.
                    expected = std::fmin(std::fmax(mixed, -1), 1) + a.values[k] * 2;
                }
                ASSERT_EQ(out.values[i], expected) << start << " " << n << " " << i;
            }
        }
}

TEST(Vectors, ReductionsFindTheElementAnywhere)
{
    for (int n = 1; n < 40; n++)
        for (int place = 0; place < n; place++) {
            Signal x(0.1f);
            // The signal stays within 2, so -9 is both the lowest value and the largest in
            // magnitude. It visits each place, as a reduction could lose an element in a group or
            // in the remainder.
            x.values[place + 1] = -9;
            float min, max, sum = 0;
            for (int i = 1; i <= n; i++)
                sum += x.values[i];
            MinMaxOfVector(x.values + 1, n, &min, &max);
            ASSERT_EQ(OxPeakOfVector(x.values + 1, n), 9);
            ASSERT_EQ(min, -9);
            ASSERT_LE(max, 2);
            // Adding in groups rounds differently from adding in order, hence the tolerance.
            ASSERT_NEAR(SumOfVector(x.values + 1, n), sum, 1e-4);
        }
    // Starting from 5 shows that an empty vector still writes both results: left alone, they would
    // add up to 10 instead of 0.
    float min = 5, max = 5;
    MinMaxOfVector(nullptr, 0, &min, &max);
    EXPECT_EQ(min + max + OxPeakOfVector(nullptr, 0) + SumOfVector(nullptr, 0), 0);
}

TEST(Vectors, ClippingRemovesWhatIsNotANumber)
{
    float x[] = {NAN, INFINITY, -INFINITY, 0.25f, NAN};
    OxClipVector(x, 5, -1, 1);
    // NaN becomes the lower limit, so nothing that isn't finite gets through.
    const float expected[] = {-1, 1, -1, 0.25f, -1};
    for (int i = 0; i < 5; i++)
        EXPECT_EQ(x[i], expected[i]);
}

TEST(Vectors, Exponential)
{
    // This range keeps the result a normal float, which ends near exp(-87.3) and exp(88.7). The
    // allowed relative error is about two and a half steps of a float at 1.
    for (float x = -86; x < 88; x += 0.37f) {
        // The fifth value lies outside the first group of four and must come out exactly like the
        // first.
        float y[5] = {x, x, x, x, x};
        ExpVector(y, 5);
        EXPECT_NEAR(y[0] / std::exp(double(x)), 1, 3e-7) << x;
        EXPECT_EQ(y[0], y[4]);
    }
    // Far outside the range the result must be almost 0 or a finite number, not infinity.
    float extremes[] = {-1e30f, 1e30f, 0};
    ExpVector(extremes, 3);
    EXPECT_LT(extremes[0], 1e-37f);
    EXPECT_TRUE(std::isfinite(extremes[1]));
    EXPECT_EQ(extremes[2], 1);
}

TEST(VectorKernels, Formulas)
{
    const float a[] = {1, -2}, b[] = {3, 5}, gain[] = {2, 10};
    float x[2], y[2];
    // T and Sample follow from the signature of the kernel, so one lambda serves the three
    // filters. The first output is 1 + 2*1 + 3*2 + 4*3 + 5*4 = 41. The state then moves up to {3,
    // 4, 1, 41}, and the second is -2 + 2*3 + 3*4 + 4*1 + 5*41 = 225.
    auto filter = [&]<class T, class Sample>(void (*run)(const T*, T*, const Sample*, Sample*, int)) {
        const T coefficients[] = {1, 2, 3, 4, 5};
        const Sample source[] = {1, -2};
        T state[] = {1, 2, 3, 4};
        Sample out[2];
        run(coefficients, state, source, out, 2);
        std::copy_n(out, 2, x);
        std::copy_n(state + 2, 2, y);
    };
    const struct {
        std::function<void()> run;
        // The expected y defaults to its starting values, so a case that names only x also checks
        // that y is untouched.
        float x[2], y[2] = {3, 4};
    } cases[] = {
        {[&] { SumAbsVectorSSE(a, 2, x); }, {3, 2}},
        {[&] { SubtractVectorSSE(x, a, 2); }, {0, 4}},
        {[&] { DecayingMaxSSE(x, a, 2, 0.5f, 0.25f); }, {1, 1.25f}},
        {[&] { ScaleVectorTo2SSE(x, y, b, 2, 2); }, {6, 10}, {6, 10}},
        {[&] { MultiplyAddVector2SSE(x, y, b, 2, 2); }, {7, 12}, {9, 14}},
        {[&] { MultiplyVectorsScaledSSE(x, a, b, 2, 2); }, {6, -20}},
        {[&] { MultiplyVectorsScaled2SSE(x, y, a, b, 2, 2); }, {6, -20}, {6, -20}},
        {[&] { MultiplyAccumulateScaledSSE(x, a, b, 2, 2); }, {7, -18}},
        {[&] { MultiplyAccumulateScaled2SSE(x, y, a, b, 2, 2); }, {7, -18}, {9, -16}},
        {[&] { MatrixMix2SSE(x, y, a, b, 2, 1, 2, 3, 4); }, {7, 8}, {15, 14}},
        {[&] { MatrixMix2GainSSE(x, y, a, b, gain, 2, 1, 2, 3, 4); }, {14, 80}, {30, 140}},
        {[&] { MatrixMixAdd2SSE(x, y, a, b, 2, 1, 2, 3, 4); }, {8, 10}, {18, 18}},
        {[&] { MatrixMixAdd2GainSSE(x, y, a, b, gain, 2, 1, 2, 3, 4); }, {15, 82}, {33, 144}},
        {[&] { ComplexMultiplyAddSSE(x, a, b, 1); }, {14, 1}},
        {[&] { filter(BiquadFloatSSE); }, {41, 225}, {-2, 225}},
        {[&] { filter(BiquadDoubleSSE); }, {41, 225}, {-2, 225}},
        {[&] { filter(BiquadDoubleIOSSE); }, {41, 225}, {-2, 225}},
    };
    for (const auto& c : cases) {
        // The kernels read or change these, so each case starts from the same numbers.
        // DecayingMaxSSE, for example, turns 2 into max(2 * 0.5 + 0.25, -2) = 1.25.
        x[0] = 1, x[1] = 2, y[0] = 3, y[1] = 4;
        c.run();
        for (int i = 0; i < 2; i++) {
            EXPECT_EQ(x[i], c.x[i]) << &c - cases;
            EXPECT_EQ(y[i], c.y[i]) << &c - cases;
        }
    }
}

TEST(VectorKernels, IntegersRoundAndWrap)
{
    // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. Without limits 40000 wraps
    // to 40000 - 65536 = -25536.
    const float source[] = {40000, 2.5f, -1.5f, 3.5f, 7};
    int16_t wrapped[5], clamped[5];
    FloatToInt16SSE(wrapped, source, 5, 1);
    // The limits apply before the factor: -1.5 becomes -1 and then -32767.
    FloatToInt16ClampedSSE(clamped, source, 5, 32767, -1, 1);
    EXPECT_EQ(wrapped[0], -25536);
    EXPECT_EQ(wrapped[1], 2);
    EXPECT_EQ(wrapped[2], -2);
    EXPECT_EQ(wrapped[3], 4);
    EXPECT_EQ(clamped[0], 32767);
    EXPECT_EQ(clamped[2], -32767);
    int32_t whole[5], bounded[5];
    FloatToInt32SSE(whole, source, 5, 2);
    FloatToInt32ClampedSSE(bounded, source, 5, 32767, -1, 1);
    EXPECT_EQ(whole[0], 80000);
    EXPECT_EQ(whole[2], -3);
    EXPECT_EQ(bounded[0], 32767);
    EXPECT_EQ(bounded[2], -32767);
}

TEST(VectorKernels, TableReaders)
{
    // On a straight line cubic and linear reading agree. Starting at table + 1 leaves an entry
    // before the first interval and one after the last; position 0.5 lies between 32 and 64, which
    // gives 48.
    const int16_t table[] = {0, 32, 64, 96, 128, 160, 192};
    const float floats[] = {0, 32, 64, 96, 128, 160, 192};
    double position = 0.5, step = 1;
    float cubic[4], linear[4], fromFloats[4];
    ReadCubicInt16SSE(&position, &step, 4, table + 1, cubic, 3);
    ReadLinearInt16SSE(&position, &step, 4, table + 1, linear, 3);
    ReadCubicFloatSSE(&position, &step, 4, floats + 1, fromFloats, 3);
    for (int i = 0; i < 4; i++) {
        EXPECT_FLOAT_EQ(cubic[i], (48 + 32 * i) / 32768.0f);
        EXPECT_FLOAT_EQ(linear[i], cubic[i]);
        EXPECT_FLOAT_EQ(fromFloats[i], 48 + 32 * i);
    }
    // The position is only read, and the three calls above rely on that.
    EXPECT_EQ(position, 0.5);
}

TEST(VectorKernels, ComplexProductInPlace)
{
    // The result overwrites the first factor. For (1 + 2i)(2 + i) = 5i the imaginary part needs
    // the old 1: with the new real part 0 in its place it would be 4.
    float a[] = {1, 2, 3, 4, 5, 6, 7, 8, 1, 0}, b[] = {2, 1, 0, 1, 1, 0, 1, 1, 3, 4};
    ComplexMultiplySSE(a, a, b, 5);
    const float expected[] = {0, 5, -4, 3, 5, 6, -1, 15, 3, 4};
    for (int i = 0; i < 10; i++)
        EXPECT_EQ(a[i], expected[i]) << i;
}

TEST(VectorKernels, PolynomialRamps)
{
    // Coefficients start at the highest power. The second element is at position 1 + 1 = 2, hence
    // the powers 16, 8, 4 and 2 below. The second call needs the position still at 1.
    const double c[] = {2, -1, 3, 0.5, 1}, root[] = {1, 4, -1, 2};
    double position = 1, step = 1, out[5];
    OxPolynomialRampSSE<5>(c, out, &position, &step, 3);
    EXPECT_EQ(out[1], 2 * 16 - 8 + 12 + 1 + 1);
    OxPolynomialRampSSE(c, root, out, &position, &step, 5);
    EXPECT_EQ(out[2], 2 * 9 - 3 + 3); // u = 1 + 2 sqrt(4 - 3)
    EXPECT_EQ(out[4], 2 - 1 + 3);     // the root stays at 0
}
