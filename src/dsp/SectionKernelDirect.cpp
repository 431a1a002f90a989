#include "dsp/ProcessorFeatures.h"
#include "dsp/SectionKernel.h"

#include <cstring>

namespace SectionKernel {
namespace {
// The second section of a pair works that many samples behind the first, which has long written them when
// they are read. So the two don't wait for each other and lie in one register, with two channels each.
constexpr int Lag = 8;

typedef double Lanes2 __attribute__((vector_size(16)));
typedef double Lanes4 __attribute__((vector_size(32)));
typedef float Samples2 __attribute__((vector_size(8)));
typedef float Samples4 __attribute__((vector_size(16)));

template <class Vector, class Samples>
struct Direct {
    static constexpr int Depth = sizeof(Vector) / sizeof(Lanes2);
    // Runs `Depth` sections from the given one on. The samples to work on are those of the first.
    OX_INLINE static void Run(const Chains& chains, int section, int from, int to)
    {
        Vector b0, b1, b2, negA1, negA2, x2, y2, x1, y1;
        const float* source[2 * Depth];
        float* destination[2 * Depth];
        double* history[2 * Depth];
        for (int lane = 0; lane < 2 * Depth; lane++) {
            int k = section + lane / 2, delay = lane / 2 * Lag;
            const OxAudioFilters::Channel& channel = chains.channels[lane % 2];
            const auto& filter = chains.filters[k * chains.stride + lane % 2 * chains.channelStride];
            b0[lane] = filter.b0, b1[lane] = filter.b1, b2[lane] = filter.b2;
            negA1[lane] = filter.negA1, negA2[lane] = filter.negA2;
            history[lane] = channel.states[k * chains.stride].history;
            x2[lane] = history[lane][0], y2[lane] = history[lane][1];
            x1[lane] = history[lane][2], y1[lane] = history[lane][3];
            source[lane] = (k ? channel.destination : channel.source) - delay;
            destination[lane] = channel.destination - delay;
        }
        for (int time = from; time < to; time++) {
            Samples samples;
            for (int lane = 0; lane < 2 * Depth; lane++)
                samples[lane] = source[lane][time];
            Vector x = __builtin_convertvector(samples, Vector);
            Vector y = b0 * x + b1 * x1 + b2 * x2 + negA2 * y2 + negA1 * y1; // y1 last: it is known last
            x2 = x1, x1 = x;
            y2 = y1, y1 = y;
            samples = __builtin_convertvector(y, Samples) + 1e-15f;
            for (int lane = 0; lane < 2 * Depth; lane++)
                destination[lane][time] = samples[lane];
        }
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
        int section = 0;
        for (; length > Lag && section + 1 < chains.count; section += 2) {
            Single::Run(chains, section, 0, Lag);
            Pair::Run(chains, section, Lag, length);
            Single::Run(chains, section + 1, length - Lag, length);
        }
        for (; section < chains.count; section++)
            Single::Run(chains, section, 0, length);
    });
}
} // namespace SectionKernel
