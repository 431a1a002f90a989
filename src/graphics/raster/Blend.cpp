/*
 * Builds the row blending code of BlendRows.inl twice, in Plain with SSE2 and in AVX2 with wider
 * registers. Each namespace first defines WideCount, the two macros and the small vector helpers
 * that the included code is compiled against. The OxBlend functions at the end choose between the
 * two builds by HasAVX2, so AVX2 instructions run only where that is set.
 */
#include "graphics/raster/Blend.h"

#include "dsp/ProcessorFeatures.h"

#include <immintrin.h>

namespace {
// Both types cover the same count * 4 bytes: for a count of 4 that is 16 bytes, seen as eight
// 16-bit lanes or four 32-bit pixels.
template <int count>
struct Vector {
    typedef uint16_t Lanes __attribute__((vector_size(count * 4)));
    typedef uint32_t Pixels __attribute__((vector_size(count * 4)));
};

// SubtractBytes stops at 0.
namespace Plain {
#define BLEND_TARGET
#define BLEND_TARGET_NAME
constexpr int WideCount = 4;
// The unnamed second argument only picks the overload by its type. Interleaving with zeros twice
// turns four bytes into four 32-bit numbers, so 10, 20, 30, 40 fill one pixel each.
inline Vector<4>::Pixels Widen(const uint8_t* bytes, Vector<4>::Pixels)
{
    __m128i zero{}, packed = _mm_loadu_si32(bytes);
    return (Vector<4>::Pixels)_mm_unpacklo_epi16(_mm_unpacklo_epi8(packed, zero), zero);
}
inline bool IsZero(Vector<4>::Pixels pixels)
{
    // A pixel equal to zero sets four mask bits, so 0xFFFF means that all four are zero.
    return _mm_movemask_epi8(_mm_cmpeq_epi32((__m128i)pixels, __m128i{})) == 0xFFFF;
}
inline Vector<4>::Pixels SubtractBytes(Vector<4>::Pixels a, Vector<4>::Pixels b)
{
    return (Vector<4>::Pixels)_mm_subs_epu8((__m128i)a, (__m128i)b);
}
#include "graphics/raster/BlendRows.inl"
#undef BLEND_TARGET
#undef BLEND_TARGET_NAME
} // namespace Plain

namespace AVX2 {
// Allows AVX2 intrinsics in the marked functions alone; the rest of the file keeps the baseline of
// the build.
#define BLEND_TARGET [[gnu::target("avx2")]]
#define BLEND_TARGET_NAME target("avx2"),
constexpr int WideCount = 8;
BLEND_TARGET inline Vector<4>::Pixels Widen(const uint8_t* bytes, Vector<4>::Pixels)
{
    return (Vector<4>::Pixels)_mm_cvtepu8_epi32(_mm_loadu_si32(bytes));
}
BLEND_TARGET inline Vector<8>::Pixels Widen(const uint8_t* bytes, Vector<8>::Pixels)
{
    return (Vector<8>::Pixels)_mm256_cvtepu8_epi32(_mm_loadu_si64(bytes));
}
BLEND_TARGET inline bool IsZero(Vector<4>::Pixels pixels)
{
    // Testing a value against itself yields 1 only when none of its bits is set.
    return _mm_testz_si128((__m128i)pixels, (__m128i)pixels);
}
BLEND_TARGET inline bool IsZero(Vector<8>::Pixels pixels)
{
    return _mm256_testz_si256((__m256i)pixels, (__m256i)pixels);
}
BLEND_TARGET inline Vector<4>::Pixels SubtractBytes(Vector<4>::Pixels a, Vector<4>::Pixels b)
{
    return (Vector<4>::Pixels)_mm_subs_epu8((__m128i)a, (__m128i)b);
}
BLEND_TARGET inline Vector<8>::Pixels SubtractBytes(Vector<8>::Pixels a, Vector<8>::Pixels b)
{
    return (Vector<8>::Pixels)_mm256_subs_epu8((__m256i)a, (__m256i)b);
}
#include "graphics/raster/BlendRows.inl"
#undef BLEND_TARGET
#undef BLEND_TARGET_NAME
} // namespace AVX2
} // namespace

void OxBlendColor(OxColor* to, int count, OxColor color, int weight)
{
    (HasAVX2 ? AVX2::BlendColor : Plain::BlendColor)(to, count, color, weight);
}

void OxBlendMask(OxColor* to, int rowLength, const uint8_t* coverage, int width, int height, OxColor color,
                 bool isGlyph)
{
    if (isGlyph)
        (HasAVX2 ? AVX2::BlendGlyph : Plain::BlendGlyph)(to, rowLength, coverage, width, height, color);
    else
        (HasAVX2 ? AVX2::BlendMask : Plain::BlendMask)(to, rowLength, coverage, width, height, color);
}

void OxBlendImage(OxColor* to, const OxColor* from, int count, uint8_t opacity)
{
    // Full opacity becomes a template argument, so this choice is made once for a row.
    if (opacity == 255)
        (HasAVX2 ? AVX2::BlendImage<true> : Plain::BlendImage<true>)(to, from, count, opacity);
    else
        (HasAVX2 ? AVX2::BlendImage<false> : Plain::BlendImage<false>)(to, from, count, opacity);
}

void OxBlendPremultiplied(OxColor* to, const OxColor* from, int count, uint8_t opacity)
{
    if (opacity == 255)
        (HasAVX2 ? AVX2::BlendPremultiplied<true> : Plain::BlendPremultiplied<true>)(to, from, count,
                                                                                     opacity);
    else
        (HasAVX2 ? AVX2::BlendPremultiplied<false> : Plain::BlendPremultiplied<false>)(to, from, count,
                                                                                       opacity);
}
