#include "dsp/SectionKernel.h"

#include "dsp/ProcessorFeatures.h"

#include <immintrin.h>

namespace SectionKernel {
namespace {
// What differs between the widths. `Shift` puts the last lanes of `flow`, one for each channel, in front of
// the first lanes of `previous`. `Join` takes the upper or lower half from `old`. `Clip` makes -10 of what is
// not a number.
namespace Mono {
#define LANES 1
#define LANES_TARGET
typedef double Vector;
inline Vector Spread(double left, double)
{
    return left;
}
inline double GetLane(Vector vector, int)
{
    return vector;
}
inline void SetLane(Vector& vector, int, double value)
{
    vector = value;
}
inline Vector Shift(Vector flow, Vector)
{
    return flow;
}
inline Vector Join(Vector value, Vector, bool)
{
    return value;
}
inline Vector AddOffset(Vector y)
{
    return float(y) + 1e-15f;
}
inline Vector Clip(Vector y)
{
    y = y > -10 ? y : -10;
    return y < 10 ? y : 10;
}
#include "dsp/SectionLanes.inl"
#undef LANES
#undef LANES_TARGET
} // namespace Mono

namespace Stereo {
#define LANES 2
#define LANES_TARGET
typedef __m128d Vector;
inline Vector Spread(double left, double right)
{
    return _mm_set_pd(right, left);
}
inline double GetLane(Vector vector, int lane)
{
    return vector[lane];
}
inline void SetLane(Vector& vector, int lane, double value)
{
    vector[lane] = value;
}
inline Vector Shift(Vector flow, Vector)
{
    return flow;
}
inline Vector Join(Vector value, Vector, bool)
{
    return value;
}
inline Vector AddOffset(Vector y)
{
    return _mm_cvtps_pd(_mm_add_ps(_mm_cvtpd_ps(y), _mm_set1_ps(1e-15f)));
}
inline Vector Clip(Vector y)
{
    return _mm_min_pd(_mm_max_pd(y, _mm_set1_pd(-10)), _mm_set1_pd(10));
}
#include "dsp/SectionLanes.inl"
#undef LANES
#undef LANES_TARGET
} // namespace Stereo

namespace Wide {
#define LANES 4
#define LANES_TARGET [[gnu::target("avx")]]
typedef __m256d Vector;
LANES_TARGET inline Vector Spread(double left, double right)
{
    return _mm256_set_pd(right, left, right, left);
}
LANES_TARGET inline double GetLane(const Vector& vector, int lane)
{
    return vector[lane];
}
LANES_TARGET inline void SetLane(Vector& vector, int lane, double value)
{
    vector[lane] = value;
}
LANES_TARGET inline Vector Shift(Vector flow, Vector previous)
{
    return _mm256_permute2f128_pd(flow, previous, 0x21);
}
LANES_TARGET inline Vector Join(Vector value, Vector old, bool upper)
{
    return upper ? _mm256_blend_pd(value, old, 0xC) : _mm256_blend_pd(value, old, 0x3);
}
LANES_TARGET inline Vector AddOffset(Vector y)
{
    return _mm256_cvtps_pd(_mm_add_ps(_mm256_cvtpd_ps(y), _mm_set1_ps(1e-15f)));
}
LANES_TARGET inline Vector Clip(Vector y)
{
    return _mm256_min_pd(_mm256_max_pd(y, _mm256_set1_pd(-10)), _mm256_set1_pd(10));
}
#include "dsp/SectionLanes.inl"
#undef LANES
#undef LANES_TARGET
} // namespace Wide

// Sections side by side pay off only where there are many, and enough samples to fill them.
bool IsWide(const Chains& chains, int length)
{
    return HasAVX && chains.count > 4 && length >= 32;
}
} // namespace

void Run(const Chains& chains, int channelCount, int length)
{
    if (channelCount == 1)
        Mono::Run<Mono::Direct>(chains, length);
    else if (IsWide(chains, length))
        Wide::Run<Wide::Direct>(chains, length);
    else
        Stereo::Run<Stereo::Direct>(chains, length);
}

void RunClipped(const Chains& chains, int channelCount, int length)
{
    if (channelCount == 1)
        Mono::Run<Mono::Clipped>(chains, length);
    else if (IsWide(chains, length))
        Wide::Run<Wide::Clipped>(chains, length);
    else if (length < 32)
        Stereo::RunShort(chains, length);
    else
        Stereo::Run<Stereo::Clipped>(chains, length);
}

template <int FixedCount>
static void RunMovingLanes(const MovingChains& chains, int channelCount, int length)
{
    if (channelCount == 1)
        Mono::RunMoving<FixedCount>(chains, length);
    else
        Stereo::RunMoving<FixedCount>(chains, length);
}

void RunMoving(const MovingChains& chains, int channelCount, int length)
{
    if (chains.count == 1)
        RunMovingLanes<1>(chains, channelCount, length);
    else if (chains.count == 2)
        RunMovingLanes<2>(chains, channelCount, length);
    else
        RunMovingLanes<0>(chains, channelCount, length);
}
} // namespace SectionKernel
