#include "dsp/SectionKernel.h"

#include "dsp/ProcessorFeatures.h"

#include <algorithm>
#include <cmath>
#include <immintrin.h>

namespace SectionKernel {
namespace {
// What differs between the widths. `Shift` puts the last lanes of `flow`, one for each channel, in front of
// the first lanes of `previous`. `Keep` takes from `old` the lanes in which `idle` is set. `Clip` makes the
// lower limit of what is not a number. Samples are widened together: one by one they would wait for whatever
// was in the register before.
namespace Mono {
#define LANES 1
#define CHANNELS 1
#define LANES_TARGET
typedef double Vector;
inline Vector Spread(double left, double)
{
    return left;
}
inline Vector Gather(double first, double, double, double)
{
    return first;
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
inline Vector GetIdle(int, int)
{
    return Vector{};
}
inline Vector Keep(Vector value, Vector, Vector)
{
    return value;
}
inline bool IsBeyond(Vector y)
{
    return !(std::fabs(y) <= 10);
}
inline Vector Clip(Vector y, double limit)
{
    y = y > -limit ? y : -limit;
    return y < limit ? y : limit;
}
#include "dsp/SectionLanes.inl"
#undef LANES
#undef CHANNELS
#undef LANES_TARGET
} // namespace Mono

namespace Stereo {
#define LANES 2
#define CHANNELS 2
#define LANES_TARGET
typedef __m128d Vector;
inline Vector Spread(double left, double right)
{
    return _mm_set_pd(right, left);
}
inline Vector Gather(double first, double second, double, double)
{
    return _mm_set_pd(second, first);
}
inline Vector Spread(float left, float right)
{
    return _mm_cvtps_pd(_mm_setr_ps(left, right, 0, 0));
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
inline Vector GetIdle(int, int)
{
    return Vector{};
}
inline Vector Keep(Vector value, Vector, Vector)
{
    return value;
}
inline bool IsBeyond(Vector y)
{
    return _mm_movemask_pd(_mm_cmpnle_pd(_mm_andnot_pd(_mm_set1_pd(-0.0), y), _mm_set1_pd(10)));
}
inline Vector Clip(Vector y, double limit)
{
    return _mm_min_pd(_mm_max_pd(y, _mm_set1_pd(-limit)), _mm_set1_pd(limit));
}
#include "dsp/SectionLanes.inl"
#undef LANES
#undef CHANNELS
#undef LANES_TARGET
} // namespace Stereo

// Four lanes: two sections of both channels, or four of one.
namespace FourLanes {
#define LANES_TARGET [[gnu::target("avx")]]
typedef __m256d Vector;
LANES_TARGET inline Vector Gather(double first, double second, double third, double fourth)
{
    return _mm256_set_pd(fourth, third, second, first);
}
LANES_TARGET inline double GetLane(const Vector& vector, int lane)
{
    return vector[lane];
}
LANES_TARGET inline void SetLane(Vector& vector, int lane, double value)
{
    vector[lane] = value;
}
// Lanes of sections whose sample, the first section's being `sample`, lies outside of the block.
LANES_TARGET inline Vector GetIdleLanes(Vector sections, int sample, int length)
{
    Vector samples = _mm256_sub_pd(_mm256_set1_pd(sample), sections);
    return _mm256_or_pd(_mm256_cmp_pd(samples, _mm256_setzero_pd(), _CMP_LT_OQ),
                        _mm256_cmp_pd(samples, _mm256_set1_pd(length), _CMP_GE_OQ));
}
LANES_TARGET inline Vector Keep(Vector value, Vector old, Vector idle)
{
    return _mm256_blendv_pd(value, old, idle);
}
LANES_TARGET inline bool IsBeyond(Vector y)
{
    return _mm256_movemask_pd(
        _mm256_cmp_pd(_mm256_andnot_pd(_mm256_set1_pd(-0.0), y), _mm256_set1_pd(10), _CMP_NLE_UQ));
}
LANES_TARGET inline Vector Clip(Vector y, double limit)
{
    return _mm256_min_pd(_mm256_max_pd(y, _mm256_set1_pd(-limit)), _mm256_set1_pd(limit));
}

namespace Stereo {
#define LANES 4
#define CHANNELS 2
LANES_TARGET inline Vector Spread(double left, double right)
{
    return _mm256_set_pd(right, left, right, left);
}
LANES_TARGET inline Vector Spread(float left, float right)
{
    return _mm256_cvtps_pd(_mm_setr_ps(left, right, left, right));
}
LANES_TARGET inline Vector Shift(Vector flow, Vector previous)
{
    return _mm256_permute2f128_pd(flow, previous, 0x21);
}
LANES_TARGET inline Vector GetIdle(int sample, int length)
{
    return GetIdleLanes(_mm256_set_pd(1, 1, 0, 0), sample, length);
}
template <int Section>
LANES_TARGET inline void Put(Vector& vector, double left, double right)
{
    vector = _mm256_blend_pd(vector, Spread(left, right), Section ? 0b1100 : 0b0011);
}
#include "dsp/SectionLanes.inl"
#undef CHANNELS
} // namespace Stereo

namespace Mono {
#define CHANNELS 1
LANES_TARGET inline Vector Spread(double value, double)
{
    return _mm256_set1_pd(value);
}
LANES_TARGET inline Vector Spread(float value, float)
{
    return _mm256_cvtps_pd(_mm_set1_ps(value));
}
LANES_TARGET inline Vector Shift(Vector flow, Vector previous)
{
    return _mm256_shuffle_pd(_mm256_permute2f128_pd(flow, previous, 0x21), previous, 5);
}
LANES_TARGET inline Vector GetIdle(int sample, int length)
{
    return GetIdleLanes(_mm256_set_pd(3, 2, 1, 0), sample, length);
}
#include "dsp/SectionLanes.inl"
#undef CHANNELS
#undef LANES
#undef LANES_TARGET
} // namespace Mono
} // namespace FourLanes

// Sections side by side pay off only where there are many, and enough samples to fill them.
bool IsWide(const Chains& chains, int length)
{
    return HasAVX && chains.count > 4 && length >= 32;
}
} // namespace

void RunClipped(const Chains& chains, int channelCount, int length)
{
    bool isMono = channelCount == 1;
    if (IsWide(chains, length))
        (isMono ? FourLanes::Mono::Run : FourLanes::Stereo::Run)(chains, length);
    else if (isMono)
        Mono::Run(chains, length);
    else if (length < 32)
        Stereo::RunShort(chains, length);
    else
        Stereo::Run(chains, length);
}

void RunMoving(const MovingChains& chains, int channelCount, int length)
{
    if (HasAVX && channelCount == 2 && chains.count > 1)
        return FourLanes::Stereo::RunMoving(chains, length);
    OxRunForProcessor([&]() OX_INLINE {
        if (channelCount == 1)
            Mono::RunMoving(chains, length);
        else
            Stereo::RunMoving(chains, length);
    });
}
} // namespace SectionKernel
