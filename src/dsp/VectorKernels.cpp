/*
 * Basic loops over arrays of samples: sums and extremes, scaling and mixing, complex products,
 * conversion of number formats, table reading, biquads and polynomial ramps. Where elements are
 * independent the loop goes through `ForEach`; where all of them make one number it goes through
 * `Reduce`, with small function objects that work on lanes and on single floats alike. Biquads,
 * table reads and ramps carry a value from one element to the next and so have plain loops.
 * Nothing is kept here between calls: the history of a biquad lies in the caller's array.
 */
#include "dsp/VectorKernels.h"

#include "dsp/ProcessorFeatures.h"

#include <cmath>
#include <cstring>
#include <xmmintrin.h>

namespace {
// Elements never depend on earlier ones, so the compiler may work on several at once.
template <class Body>
void ForEach(int n, Body body)
{
    OxRunForProcessor([=]() OX_INLINE {
#pragma GCC ivdep
        for (int i = 0; i < n; i++)
            body(i);
    });
}

typedef float Lanes __attribute__((vector_size(16)));

// Copying allows a source at any address, not just multiples of 16.
Lanes Load(const float* source)
{
    Lanes lanes;
    memcpy(&lanes, source, sizeof(lanes));
    return lanes;
}

// Combines all elements in the lanes of four registers, by a function of lanes or of single numbers.
template <class Combine, class Get>
float Reduce(int n, float start, Combine combine, Get get)
{
    Lanes sums[4];
    // `start` gets into all 16 lanes, so it must not change the result however often it is
    // combined: 0 for a sum, an element of the array for an extreme.
    for (Lanes& sum : sums)
        sum = Lanes{} + start;
    int i = 0;
    // 23 elements are taken as 16 here, 4 in the next loop and 3 one by one in lane 0. For sums
    // this grouping decides the rounding, so the last bits can differ from those of a plain loop.
    for (; i + 16 <= n; i += 16)
        for (int k = 0; k < 4; k++)
            sums[k] = combine(sums[k], get(i + 4 * k, Lanes()));
    Lanes sum = combine(combine(sums[0], sums[1]), combine(sums[2], sums[3]));
    for (; i + 4 <= n; i += 4)
        sum = combine(sum, get(i, Lanes()));
    for (; i < n; i++)
        sum[0] = combine(sum[0], get(i, 0.0f));
    return combine(combine(sum[0], sum[2]), combine(sum[1], sum[3]));
}

// Reads one element or a register of them, as asked by the type of the second argument.
struct Reader {
    const float* source;
    Lanes operator()(int i, Lanes) const { return Load(source + i); }
    float operator()(int i, float) const { return source[i]; }
};

// The accumulated value comes first, the new element second. When either is not a number, both
// versions return the first, so such an element is passed over, while one in the accumulated value
// stays. The swapped arguments of `_mm_max_ps` are needed for this, as it returns its second
// operand then.
struct {
    Lanes operator()(Lanes a, Lanes b) const { return _mm_max_ps(b, a); }
    float operator()(float a, float b) const { return b > a ? b : a; }
} constexpr Greater;

// Same order of arguments and same treatment of what is not a number as in `Greater`.
struct {
    Lanes operator()(Lanes a, Lanes b) const { return _mm_min_ps(b, a); }
    float operator()(float a, float b) const { return b < a ? b : a; }
} constexpr Less;

constexpr auto Plus = [](auto a, auto b) { return a + b; };

struct {
    // Clears the sign bit and leaves the others.
    Lanes operator()(Lanes x) const { return _mm_andnot_ps(_mm_set1_ps(-0.0f), x); }
    float operator()(float x) const { return std::fabs(x); }
} constexpr Absolute;

// What is not a number fails the first comparison and becomes `low`.
float Clamp(float value, float low, float high)
{
    value = value > low ? value : low;
    return value < high ? value : high;
}

// Follows the current rounding mode. By default halves go to the even neighbour: 2.5 becomes 2 and
// 3.5 becomes 4.
int Round(float value)
{
#if __has_builtin(__builtin_irintf)
    return __builtin_irintf(value); // unlike lrintf, this is vectorised
#else
    return (int)std::lrintf(value);
#endif
}

// Position 3.25 calls `get` with entry 3 and fraction 0.25. The index is limited to `maxIndex`,
// but `get` may read around it, so the table has to go on beyond that entry. Positions start at 0
// or more, as the conversion to int cuts towards zero.
template <class T, class Get>
void ReadTable(double position, double step, int n, const T* table, float* out, int maxIndex, Get get)
{
    for (int i = 0; i < n; i++, position += step) {
        int index = position < maxIndex ? int(position) : maxIndex;
        out[i] = float(get(table + index, position - index));
    }
}

// A cubic through y[0] at f = 0 and y[1] at f = 1, whose slopes there are half the difference of
// the neighbours on both sides. It reads y[-1] to y[2], so a table needs one entry in front of its
// first and two after `maxIndex`.
constexpr auto Cubic = [](const auto* y, double f) {
    double y0 = y[0], y1 = y[1];
    double m0 = 0.5 * (y1 - y[-1]), m1 = 0.5 * (y[2] - y0), d = y0 - y1;
    return (((m0 + m1 + 2 * d) * f - (2 * m0 + m1 + 3 * d)) * f + m0) * f + y0;
};
// Maps -32768 to -1.
constexpr double Int16Scale = 1.0 / 32768;

// The coefficients belong to x, x2, y2, x1 and y1, in this order, and those of y are already
// negated. The history is ordered x2, y2, x1, y1. Here the 1e-15 goes into the recursion itself,
// which keeps a fading filter away from subnormal numbers. The input is read before the output is
// written, so both may be one array.
template <class T, class Sample>
void RunBiquad(const T* c, T* state, const Sample* source, Sample* out, int n)
{
    T x2 = state[0], y2 = state[1], x1 = state[2], y1 = state[3];
    for (int i = 0; i < n; i++) {
        T x = T(source[i]);
        T y = (c[1] * x2 + c[3] * x1) + (c[2] * y2 + c[4] * y1) + c[0] * x + T(1e-15);
        x2 = x1, x1 = x;
        y2 = y1, y1 = y;
        out[i] = Sample(y);
    }
    state[0] = x2, state[1] = y2, state[2] = x1, state[3] = y1;
}

// Horner's scheme, highest power first: 2, 3, 4 at x = 2 gives 2 * 2 + 3 = 7, then 7 * 2 + 4 = 18.
template <int Count>
double Evaluate(const double* c, double x)
{
    double value = c[0];
    for (int i = 1; i < Count; i++)
        value = value * x + c[i];
    return value;
}
} // namespace

// Starts from the first element, so n must be at least 1; the same holds for the minimum.
void MaxVectorSSE(const float* source, int n, float* result)
{
    *result = Reduce(n, source[0], Greater, Reader{source});
}

void MinVectorSSE(const float* source, int n, float* result)
{
    *result = Reduce(n, source[0], Less, Reader{source});
}

void MinMaxVectorSSE(const float* source, int n, float* min, float* max)
{
    MinVectorSSE(source, n, min);
    MaxVectorSSE(source, n, max);
}

// No magnitude is below 0, so 0 can be the start, and is the result for an empty array. `kind`
// only carries the type that picks lanes or a single float.
void MaxAbsVectorSSE(const float* source, int n, float* result)
{
    *result = Reduce(n, 0, Greater, [=](int i, auto kind) { return Absolute(Reader{source}(i, kind)); });
}

void SumVectorSSE(const float* source, int n, float* result)
{
    *result = Reduce(n, 0, Plus, Reader{source});
}

void SumAbsVectorSSE(const float* source, int n, float* result)
{
    *result = Reduce(n, 0, Plus, [=](int i, auto kind) { return Absolute(Reader{source}(i, kind)); });
}

void SumOfSquaresSSE(const float* source, int n, float* result)
{
    DotProductSSE(source, source, n, result);
}

void DotProductSSE(const float* a, const float* b, int n, float* result)
{
    *result = Reduce(n, 0, Plus, [=](int i, auto kind) { return Reader{a}(i, kind) * Reader{b}(i, kind); });
}

void AddConstantSSE(float* values, int n, float c)
{
    ForEach(n, [=](int i) { values[i] += c; });
}

void AddVectorSSE(float* values, const float* source, int n)
{
    ForEach(n, [=](int i) { values[i] += source[i]; });
}

void SubtractVectorSSE(float* values, const float* source, int n)
{
    ForEach(n, [=](int i) { values[i] -= source[i]; });
}

void ScaleVectorSSE(float* values, int n, float c)
{
    ForEach(n, [=](int i) { values[i] *= c; });
}

void ClipVectorSSE(float* values, int n, float low, float high)
{
    ForEach(n, [=](int i) { values[i] = Clamp(values[i], low, high); });
}

// The old value decays to value * a + b unless the source is greater. With a = 0.5 and b = 0, a
// value of 1 becomes 0.5 against a source of 0.3, but 0.8 against 0.8.
void DecayingMaxSSE(float* values, const float* source, int n, float a, float b)
{
    ForEach(n, [=](int i) { values[i] = Greater(values[i] * a + b, source[i]); });
}

void ScaleVectorToSSE(float* out, const float* source, int n, float c)
{
    ForEach(n, [=](int i) { out[i] = source[i] * c; });
}

void ScaleVectorTo2SSE(float* out1, float* out2, const float* source, int n, float c)
{
    ForEach(n, [=](int i) { out1[i] = out2[i] = source[i] * c; });
}

void MultiplyAddVectorSSE(float* out, const float* source, int n, float c)
{
    ForEach(n, [=](int i) { out[i] += source[i] * c; });
}

void MultiplyAddVector2SSE(float* out1, float* out2, const float* source, int n, float c)
{
    ForEach(n, [=](int i) {
        // Taken once, before either output changes, so `out1` may be the source without spoiling
        // `out2`.
        float t = source[i] * c;
        out1[i] += t;
        out2[i] += t;
    });
}

void MultiplyVectorsSSE(float* out, const float* a, const float* b, int n)
{
    ForEach(n, [=](int i) { out[i] = a[i] * b[i]; });
}

void MultiplyVectorsScaledSSE(float* out, const float* a, const float* b, int n, float c)
{
    ForEach(n, [=](int i) { out[i] = a[i] * b[i] * c; });
}

void MultiplyVectorsScaled2SSE(float* out1, float* out2, const float* a, const float* b, int n, float c)
{
    ForEach(n, [=](int i) { out1[i] = out2[i] = a[i] * b[i] * c; });
}

void MultiplyAccumulateSSE(float* out, const float* a, const float* b, int n)
{
    ForEach(n, [=](int i) { out[i] += a[i] * b[i]; });
}

void MultiplyAccumulateScaledSSE(float* out, const float* a, const float* b, int n, float c)
{
    ForEach(n, [=](int i) { out[i] += a[i] * b[i] * c; });
}

void MultiplyAccumulateScaled2SSE(float* out1, float* out2, const float* a, const float* b, int n, float c)
{
    ForEach(n, [=](int i) {
        float t = a[i] * b[i] * c;
        out1[i] += t;
        out2[i] += t;
    });
}

void MixVectorsSSE(float* out, const float* a, float ca, const float* b, float cb, int n)
{
    ForEach(n, [=](int i) { out[i] = a[i] * ca + b[i] * cb; });
}

// Both inputs are read before an output is written, so a pair of channels can be mixed in place.
// With 0.5, 0.5, 0.5, -0.5 the inputs 1 and 2 give 1.5 and -0.5.
void MatrixMix2SSE(float* out1, float* out2, const float* a, const float* b, int n, float m11, float m12,
                   float m21, float m22)
{
    ForEach(n, [=](int i) {
        float x = a[i], y = b[i];
        out1[i] = x * m11 + y * m12;
        out2[i] = x * m21 + y * m22;
    });
}

void MatrixMix2GainSSE(float* out1, float* out2, const float* a, const float* b, const float* g, int n,
                       float m11, float m12, float m21, float m22)
{
    ForEach(n, [=](int i) {
        // The gain varies by element and applies to both inputs before the matrix.
        float x = a[i] * g[i], y = b[i] * g[i];
        out1[i] = x * m11 + y * m12;
        out2[i] = x * m21 + y * m22;
    });
}

void MatrixMixAdd2SSE(float* out1, float* out2, const float* a, const float* b, int n, float m11, float m12,
                      float m21, float m22)
{
    ForEach(n, [=](int i) {
        float x = a[i], y = b[i];
        out1[i] += x * m11 + y * m12;
        out2[i] += x * m21 + y * m22;
    });
}

void MatrixMixAdd2GainSSE(float* out1, float* out2, const float* a, const float* b, const float* g, int n,
                          float m11, float m12, float m21, float m22)
{
    ForEach(n, [=](int i) {
        float x = a[i] * g[i], y = b[i] * g[i];
        out1[i] += x * m11 + y * m12;
        out2[i] += x * m21 + y * m22;
    });
}

// `n` counts complex numbers, stored as real and imaginary part in turn, so the arrays hold 2n
// floats. (1 + 2i)(3 + 4i) gives -5 + 10i. The four local copies allow the output to be one of the
// factors.
void ComplexMultiplySSE(float* out, const float* a, const float* b, int n)
{
    ForEach(n, [=](int i) {
        float ar = a[2 * i], ai = a[2 * i + 1], br = b[2 * i], bi = b[2 * i + 1];
        out[2 * i] = ar * br - ai * bi;
        out[2 * i + 1] = ar * bi + ai * br;
    });
}

void ComplexMultiplyAddSSE(float* out, const float* a, const float* b, int n)
{
    ForEach(n, [=](int i) {
        float ar = a[2 * i], ai = a[2 * i + 1], br = b[2 * i], bi = b[2 * i + 1];
        out[2 * i] += ar * br - ai * bi;
        out[2 * i + 1] += ar * bi + ai * br;
    });
}

// Reads 2n floats and writes n: the pair 3, 4 gives 5.
void ComplexMagnitudeSSE(float* out, const float* source, int n)
{
    ForEach(n, [=](int i) {
        float re = source[2 * i], im = source[2 * i + 1];
        out[i] = std::sqrt(re * re + im * im);
    });
}

void Int16ToFloatSSE(float* out, const int16_t* source, int n, float scale)
{
    ForEach(n, [=](int i) { out[i] = float(source[i]) * scale; });
}

// A float has 24 significant bits, so larger integers are rounded before scaling: 16777217 becomes
// 16777216.
void Int32ToFloatSSE(float* out, const int32_t* source, int n, float scale)
{
    ForEach(n, [=](int i) { out[i] = float(source[i]) * scale; });
}

// Nothing is limited here, so scaled samples must already fit into 16 bits; 1.0 with a scale of
// 32768 doesn't.
void FloatToInt16SSE(int16_t* out, const float* source, int n, float scale)
{
    ForEach(n, [=](int i) { out[i] = int16_t(Round(source[i] * scale)); });
}

void FloatToInt32SSE(int32_t* out, const float* source, int n, float scale)
{
    ForEach(n, [=](int i) { out[i] = Round(source[i] * scale); });
}

// The limits apply before scaling, so they are in units of the source, and `low` and `high` times
// `scale` must fit the integer.
void FloatToInt16ClampedSSE(int16_t* out, const float* source, int n, float scale, float low, float high)
{
    ForEach(n, [=](int i) { out[i] = int16_t(Round(Clamp(source[i], low, high) * scale)); });
}

// The upper limit needs care with 32 bits: 2147483648 is too large, and the next float below it is
// 2147483520.
void FloatToInt32ClampedSSE(int32_t* out, const float* source, int n, float scale, float low, float high)
{
    ForEach(n, [=](int i) { out[i] = Round(Clamp(source[i], low, high) * scale); });
}

void ReadCubicFloatSSE(const double* position, const double* step, int n, const float* table, float* out,
                       int maxIndex)
{
    ReadTable(*position, *step, n, table, out, maxIndex, Cubic);
}

void ReadCubicInt16SSE(const double* position, const double* step, int n, const int16_t* table, float* out,
                       int maxIndex)
{
    ReadTable(*position, *step, n, table, out, maxIndex,
              [](const int16_t* y, double f) { return Cubic(y, f) * Int16Scale; });
}

// Reads two neighbours even where the fraction is 0, so the entry after `maxIndex` must exist.
void ReadLinearInt16SSE(const double* position, const double* step, int n, const int16_t* table, float* out,
                        int maxIndex)
{
    ReadTable(*position, *step, n, table, out, maxIndex,
              [](const int16_t* y, double f) { return ((1 - f) * y[0] + f * y[1]) * Int16Scale; });
}

void BiquadFloatSSE(const float* coefficients, float* state, const float* source, float* out, int n)
{
    RunBiquad(coefficients, state, source, out, n);
}

// Computes and keeps its history in double precision; only the samples are floats.
void BiquadDoubleSSE(const double* coefficients, double* state, const float* source, float* out, int n)
{
    RunBiquad(coefficients, state, source, out, n);
}

void BiquadDoubleIOSSE(const double* coefficients, double* state, const double* source, double* out, int n)
{
    RunBiquad(coefficients, state, source, out, n);
}

// x is summed up in double precision whatever the type of the output. The caller's position isn't
// moved on.
template <int Count, class T>
void OxPolynomialRampSSE(const double* coefficients, T* out, const double* position, const double* step,
                         int n)
{
    double x = *position;
    for (int i = 0; i < n; i++, x += *step)
        out[i] = T(Evaluate<Count>(coefficients, x));
}

template <class T>
void OxPolynomialRampSSE(const double* coefficients, const double* p, T* out, const double* position,
                         const double* step, int n)
{
    double x = *position;
    for (int i = 0; i < n; i++, x += *step) {
        double square = p[1] + p[2] * x;
        // A square below 0, or one that is not a number, counts as 0, so the root is always
        // defined. The result u then goes into a polynomial of three coefficients.
        double u = p[0] + p[3] * std::sqrt(square > 0 ? square : 0);
        out[i] = T(Evaluate<3>(coefficients, u));
    }
}

// The templates are defined only in this source file, so other files can link just to what is
// instantiated here: 3, 4 or 5 coefficients and the form with the root, for float and double.
#define INSTANTIATE(T)                                                                          \
    template void OxPolynomialRampSSE<3>(const double*, T*, const double*, const double*, int); \
    template void OxPolynomialRampSSE<4>(const double*, T*, const double*, const double*, int); \
    template void OxPolynomialRampSSE<5>(const double*, T*, const double*, const double*, int); \
    template void OxPolynomialRampSSE(const double*, const double*, T*, const double*, const double*, int);
INSTANTIATE(float)
INSTANTIATE(double)
#undef INSTANTIATE
