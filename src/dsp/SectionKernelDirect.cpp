#include "dsp/ProcessorFeatures.h"
#include "dsp/SectionKernel.h"

#include <cstring>

namespace SectionKernel {
namespace {
typedef double Lanes2 __attribute__((vector_size(16)));
typedef double Lanes4 __attribute__((vector_size(32)));
typedef float Samples2 __attribute__((vector_size(8)));
typedef float Samples4 __attribute__((vector_size(16)));

// The second section of a pair works that many samples behind the first, whose results have long been written
// when they are read. So the two don't wait for each other and lie in one register, with two channels each.
constexpr int Lag = 8;

template <class Vector, class Samples>
struct Direct {
    static constexpr int Depth = sizeof(Vector) / sizeof(Lanes2);

    OX_INLINE static Lanes2 Widen(Samples2 samples) { return __builtin_convertvector(samples, Lanes2); }

    // Runs `Depth` sections from the given one on. The samples to work on are those of the first, and its
    // last results lie in `passed`.
    OX_INLINE static void Run(const Chains& chains, int section, int from, int to, Lanes2* passed)
    {
        Vector b0, b1, b2, negA1, negA2, x2, y2, x1, y1;
        double* history[2 * Depth];
        for (int lane = 0; lane < 2 * Depth; lane++) {
            int k = section + lane / 2;
            const auto& filter = chains.filters[k * chains.stride + lane % 2 * chains.channelStride];
            b0[lane] = filter.b0, b1[lane] = filter.b1, b2[lane] = filter.b2;
            negA1[lane] = filter.negA1, negA2[lane] = filter.negA2;
            history[lane] = chains.channels[lane % 2].states[k * chains.stride].history;
            x2[lane] = history[lane][0], y2[lane] = history[lane][1];
            x1[lane] = history[lane][2], y1[lane] = history[lane][3];
        }
        const OxAudioFilters::Channel &left = chains.channels[0], &right = chains.channels[1];
        const float *leftSource = section ? left.destination : left.source,
                    *rightSource = section ? right.destination : right.source;
        auto step = [&](int time, int slot) OX_INLINE {
            Lanes2 input = Widen(Samples2{leftSource[time], rightSource[time]});
            Vector x;
            if constexpr (Depth > 1)
                x = __builtin_shufflevector(input, passed[slot], 0, 1, 2, 3);
            else
                x = input;
            Vector y = b0 * x + b1 * x1 + b2 * x2 + negA2 * y2 + negA1 * y1; // y1 last: it is known last
            x2 = x1, x1 = x;
            y2 = y1, y1 = y;
            Samples samples = __builtin_convertvector(y, Samples) + 1e-15f;
            if constexpr (Depth > 1)
                passed[slot] = Widen(__builtin_shufflevector(samples, samples, 0, 1));
            else
                passed[slot] = Widen(samples);
            left.destination[time - (Depth - 1) * Lag] = samples[2 * Depth - 2];
            right.destination[time - (Depth - 1) * Lag] = samples[2 * Depth - 1];
        };
        int time = from;
        for (; time + Lag <= to; time += Lag)
#pragma GCC unroll 8
            for (int i = 0; i < Lag; i++)
                step(time + i, i);
        for (; time < to; time++)
            step(time, time % Lag);
        for (int lane = 0; lane < 2 * Depth; lane++) {
            history[lane][0] = x2[lane], history[lane][1] = y2[lane];
            history[lane][2] = x1[lane], history[lane][3] = y1[lane];
        }
    }
};
using Single = Direct<Lanes2, Samples2>;
using Pair = Direct<Lanes4, Samples4>;
} // namespace

// A single channel is there twice, and both write the same.
void Run(const Chains& chains, int length)
{
    OxRunForProcessor([&]() OX_INLINE {
        Lanes2 passed[Lag];
        int section = 0;
        for (; length > Lag && section + 1 < chains.count; section += 2) {
            Single::Run(chains, section, 0, Lag, passed);
            Pair::Run(chains, section, Lag, length, passed);
            for (int time = length - Lag; time < length; time++)
                for (int c = 0; c < 2; c++)
                    chains.channels[c].destination[time] = float(passed[time % Lag][c]);
            Single::Run(chains, section + 1, length - Lag, length, passed);
        }
        for (; section < chains.count; section++)
            Single::Run(chains, section, 0, length, passed);
    });
}
} // namespace SectionKernel
