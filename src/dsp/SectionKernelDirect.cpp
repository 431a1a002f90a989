/*
 * Runs a chain of biquad sections over two channels, one pair of sections at a time over the whole
 * block. The first section reads the source; every later one reads what the one before it left in
 * the destination, so sections have to run in order. `Direct` holds coefficients and history in
 * registers, `Line` moves samples between memory and lanes, and `RunPair` hands the first
 * section's results to the second through a small ring. An odd section at the end, or a block
 * shorter than `Lag`, goes through `RunSingle`.
 */
#include "dsp/ProcessorFeatures.h"
#include "dsp/SectionKernel.h"

#include <cstring>

namespace SectionKernel {
namespace {
typedef double Lanes2 __attribute__((vector_size(16)));
typedef double Lanes4 __attribute__((vector_size(32)));
typedef float Samples2 __attribute__((vector_size(8)));
typedef float Samples4 __attribute__((vector_size(16)));

// One section in two lanes, or two in four, with two channels each. The second works that many samples behind
// the first, whose results have long been written when they are read. So the two don't wait for each other.
constexpr int Lag = 8;

template <class Vector, class Samples>
struct Direct {
    // Sections in one vector: 16 / 16 = 1 for `Lanes2`, 32 / 16 = 2 for `Lanes4`.
    static constexpr int Depth = sizeof(Vector) / sizeof(Lanes2);

    template <int Place>
    OX_INLINE void Load(const Chains& chains, int k)
    {
        // With a `channelStride` of 0 both channels use the same filter.
        const auto &a = chains.filters[k * chains.stride], &b = (&a)[chains.channelStride];
        Put<Place>(b0, a.b0, b.b0);
        Put<Place>(b1, a.b1, b.b1);
        Put<Place>(b2, a.b2, b.b2);
        Put<Place>(negA1, a.negA1, b.negA1);
        Put<Place>(negA2, a.negA2, b.negA2);
        // The history is kept as x2, y2, x1, y1; `Store` has to write the same order.
        const double *left = chains.channels[0].states[k * chains.stride].history,
                     *right = chains.channels[1].states[k * chains.stride].history;
        Put<Place>(x2, left[0], right[0]);
        Put<Place>(y2, left[1], right[1]);
        Put<Place>(x1, left[2], right[2]);
        Put<Place>(y1, left[3], right[3]);
    }
    // Replaces the two lanes of one section and leaves the other section's as they are, so
    // `RunPair` can load the second while the first is running.
    template <int Place>
    OX_INLINE static void Put(Vector& vector, double left, double right)
    {
        Lanes2 both = {left, right};
        if constexpr (Depth == 1)
            vector = both;
        else if constexpr (Place == 0)
            vector =
                __builtin_shufflevector(__builtin_shufflevector(both, both, 0, 1, 0, 1), vector, 0, 1, 6, 7);
        else
            vector =
                __builtin_shufflevector(__builtin_shufflevector(both, both, 0, 1, 0, 1), vector, 4, 5, 2, 3);
    }
    template <int Place>
    OX_INLINE void Store(const Chains& chains, int k) const
    {
        for (int c = 0; c < 2; c++) {
            int lane = 2 * Place + c;
            chains.channels[c].states[k * chains.stride] = {{x2[lane], y2[lane], x1[lane], y1[lane]}};
        }
    }
    // The feedback coefficients are already negated, so every term is added. The history keeps y
    // in double precision, before rounding and without the 1e-15; only the returned samples have
    // both. The constant keeps a fading tail from reaching the next section as subnormal numbers,
    // and is lost in rounding beside a sample such as 0.5.
    OX_INLINE Samples Step(Vector x)
    {
        Vector y = b0 * x + b1 * x1 + b2 * x2 + negA2 * y2 + negA1 * y1; // y1 last: it is known last
        x2 = x1, x1 = x;
        y2 = y1, y1 = y;
        return __builtin_convertvector(y, Samples) + 1e-15f;
    }

    Vector b0, b1, b2, negA1, negA2, x2, y2, x1, y1;
};

// What a section reads and writes
struct Line {
    // From the second section on, the destination is input and output at once, so a sample must be
    // read before its place is written.
    OX_INLINE Line(const Chains& chains, int section)
        : leftSource(section ? chains.channels[0].destination : chains.channels[0].source),
          rightSource(section ? chains.channels[1].destination : chains.channels[1].source),
          left(chains.channels[0].destination), right(chains.channels[1].destination)
    {
    }
    OX_INLINE Lanes2 Read(int time) const
    {
        return __builtin_convertvector((Samples2{leftSource[time], rightSource[time]}), Lanes2);
    }
    OX_INLINE void Write(int time, float leftSample, float rightSample) const
    {
        left[time] = leftSample;
        right[time] = rightSample;
    }

    // Four samples at once.
    OX_INLINE void Read4(int time, Lanes2* inputs) const
    {
        Samples4 l, r;
        memcpy(&l, leftSource + time, sizeof(l));
        memcpy(&r, rightSource + time, sizeof(r));
        // Index 0 is the first left sample and 4 the first right one, so each input holds left and
        // right of one moment.
        inputs[0] = __builtin_convertvector(__builtin_shufflevector(l, r, 0, 4), Lanes2);
        inputs[1] = __builtin_convertvector(__builtin_shufflevector(l, r, 1, 5), Lanes2);
        inputs[2] = __builtin_convertvector(__builtin_shufflevector(l, r, 2, 6), Lanes2);
        inputs[3] = __builtin_convertvector(__builtin_shufflevector(l, r, 3, 7), Lanes2);
    }
    OX_INLINE void Write4(int time, const Samples4* pairs) const // of the second section
    {
        // Lanes 2 and 3 of each result belong to the second section. `a` becomes L0 R0 L1 R1 and
        // `b` L2 R2 L3 R3, which the next step parts into channels.
        Samples4 a = __builtin_shufflevector(pairs[0], pairs[1], 2, 3, 6, 7);
        Samples4 b = __builtin_shufflevector(pairs[2], pairs[3], 2, 3, 6, 7);
        Samples4 l = __builtin_shufflevector(a, b, 0, 2, 4, 6), r = __builtin_shufflevector(a, b, 1, 3, 5, 7);
        memcpy(left + time, &l, sizeof(l));
        memcpy(right + time, &r, sizeof(r));
    }

    const float *leftSource, *rightSource;
    float *left, *right;
};

OX_INLINE inline void RunSingle(const Chains& chains, int k, int length)
{
    Line line(chains, k);
    Direct<Lanes2, Samples2> section = {};
    section.Load<0>(chains, k);
    for (int time = 0; time < length; time++) {
        Samples2 y = section.Step(line.Read(time));
        line.Write(time, y[0], y[1]);
    }
    section.Store<0>(chains, k);
}

// At least `Lag` samples
OX_INLINE inline void RunPair(const Chains& chains, int k, int length)
{
    Line line(chains, k);
    Direct<Lanes4, Samples4> pair = {}; // the second is silent until it starts
    // A ring of the first section's results, already rounded to float as if they had gone through
    // memory.
    Lanes2 passed[Lag] = {};
    auto step = [&](int slot, Lanes2 input) OX_INLINE {
        // The slot gives the second section what the first produced `Lag` steps ago, and only then
        // takes the new result. Swapping the two would remove the delay.
        Samples4 y = pair.Step(__builtin_shufflevector(input, passed[slot], 0, 1, 2, 3));
        passed[slot] = __builtin_convertvector(__builtin_shufflevector(y, y, 0, 1), Lanes2);
        return y;
    };
    pair.Load<0>(chains, k);
    int time = 0;
    for (; time < Lag; time++)
        step(time, line.Read(time));
    // Exactly after `Lag` steps: the next one takes slot 0, the first section's result for sample
    // 0. Loading earlier would run the second section's history over the zeros in the ring.
    pair.Load<1>(chains, k + 1);
    // `time` is a multiple of `Lag` here, so slot i + j is the same as `time % Lag`. For 20
    // samples this loop handles 8 to 15, and the next one 16 to 19.
    for (; time + Lag <= length; time += Lag)
#pragma GCC unroll 2
        for (int i = 0; i < Lag; i += 4) {
            Lanes2 inputs[4];
            Samples4 results[4];
            line.Read4(time + i, inputs);
#pragma GCC unroll 4
            for (int j = 0; j < 4; j++)
                results[j] = step(i + j, inputs[j]);
            line.Write4(time + i - Lag, results);
        }
    for (; time < length; time++) {
        Samples4 y = step(time % Lag, line.Read(time));
        line.Write(time - Lag, y[2], y[3]);
    }
    // Before the last steps, whose zero input would otherwise get into the first section's
    // history.
    pair.Store<0>(chains, k);
    // Brings out the second section's last `Lag` samples: for a length of 20, times 20 to 27 write
    // 12 to 19. Nothing is read beyond the block.
    for (; time < length + Lag; time++) {
        Samples4 y = step(time % Lag, Lanes2{});
        line.Write(time - Lag, y[2], y[3]);
    }
    pair.Store<1>(chains, k + 1);
}
} // namespace

// A single channel is there twice, and both write the same.
void Run(const Chains& chains, int length)
{
    OxRunForProcessor([&]() OX_INLINE {
        int k = 0;
        // Five sections make two pairs and a single one.
        for (; length >= Lag && k + 1 < chains.count; k += 2)
            RunPair(chains, k, length);
        for (; k < chains.count; k++)
            RunSingle(chains, k, length);
    });
}
} // namespace SectionKernel
