#include "graphics/raster/Blend.h"

#include <cstring>

namespace
{
// Four pixels as 16-bit lanes: blue and red in one vector, green and alpha in the other. A product of two
// bytes fits a lane, so nothing has to be widened or packed.
using Lanes = uint16_t __attribute__((vector_size(16)));
using Pixels = uint32_t __attribute__((vector_size(16)));

constexpr Lanes Low = {255, 255, 255, 255, 255, 255, 255, 255};
constexpr Lanes High = Low << 8;
constexpr Lanes Green = {255, 0, 255, 0, 255, 0, 255, 0};

inline Lanes GetBlueRed(Lanes pixels)
{
    return pixels & Low;
}
inline Lanes GetGreenAlpha(Lanes pixels)
{
    return pixels >> 8;
}
inline Lanes Spread(Pixels weights)
{
    return (Lanes)(weights | weights << 16);
}

// to * (255 - weight) + from * weight is to * 256 - to + (from - to) * weight, modulo 2^16. Without the
// middle term the target stays as it is at weight 0; `blended` tells where it belongs.
inline Lanes Mix(Lanes to, Lanes from, Lanes weight, Lanes greenWeight, Lanes blended = Low)
{
    Lanes toBlueRed = GetBlueRed(to), toGreen = GetGreenAlpha(to) & Green;
    Lanes blueRed = (to << 8) - (toBlueRed & blended) + (GetBlueRed(from) - toBlueRed) * weight;
    Lanes greenAlpha = (to & High) - (toGreen & blended) + (GetGreenAlpha(from) - toGreen) * greenWeight;
    return blueRed >> 8 | (greenAlpha & High);
}

inline Lanes Mix(Lanes to, Lanes from, Pixels weights)
{
    return Mix(to, from, Spread(weights), (Lanes)weights);
}

using Halves = uint64_t __attribute__((vector_size(16)));

template <class Integer>
[[gnu::always_inline]] inline Integer Read(const void* from)
{
    Integer value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

// One to four pixels. Parts go through registers: a vector put together in memory would have to wait for it.
[[gnu::always_inline]] inline Lanes Load(const OxColor* from, int count)
{
    if (count == 4)
        return Read<Lanes>(from);
    Halves pixels{};
    pixels[0] = count == 1 ? Read<uint32_t>(from) : Read<uint64_t>(from);
    if (count == 3)
        pixels[1] = Read<uint32_t>(from + 2);
    return (Lanes)pixels;
}

[[gnu::always_inline]] inline uint32_t LoadBytes(const uint8_t* from, int count)
{
    if (count == 4)
        return Read<uint32_t>(from);
    uint32_t bytes = count == 1 ? from[0] : Read<uint16_t>(from);
    return count == 3 ? bytes | from[2] << 16 : bytes;
}

[[gnu::always_inline]] inline void Store(OxColor* to, Lanes pixels, int count)
{
    if (count == 4) {
        std::memcpy((void*)to, &pixels, sizeof pixels);
        return;
    }
    uint64_t first = ((Halves)pixels)[0], second = ((Halves)pixels)[1];
    std::memcpy((void*)to, &first, count == 1 ? 4 : 8);
    if (count == 3)
        std::memcpy((void*)(to + 2), &second, 4);
}

// Whether four pixels of an image are all transparent or all opaque, as most are.
enum class Alphas { Mixed, Transparent, Opaque };

[[gnu::always_inline]] inline Alphas GetAlphas(const OxColor* from, int count)
{
    constexpr uint64_t Mask = 0xFF000000FF000000;
    if (count < 4)
        return Alphas::Mixed;
    uint64_t first = Read<uint64_t>(from), second = Read<uint64_t>(from + 2);
    if (((first | second) & Mask) == 0)
        return Alphas::Transparent;
    return (first & second & Mask) == Mask ? Alphas::Opaque : Alphas::Mixed;
}

// Replaces pixels by change(pixels, index, number of pixels), four at a time and the rest at once.
template <class Change>
[[gnu::always_inline]] inline void ForEachFour(OxColor* to, int count, Change change)
{
    int i = 0;
    for (; i + 4 <= count; i += 4)
        Store(to + i, change(Load(to + i, 4), i, 4), 4);
    if (i < count)
        Store(to + i, change(Load(to + i, count - i), i, count - i), count - i);
}

// Each of four bytes in two lanes.
inline Lanes WidenTwice(uint32_t bytes)
{
    using Bytes = uint8_t __attribute__((vector_size(16)));
    Bytes packed = (Bytes)Pixels{bytes};
    Lanes lanes = (Lanes)__builtin_shufflevector(packed, Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6,
                                                 22, 7, 23);
    return __builtin_shufflevector(lanes, lanes, 0, 0, 1, 1, 2, 2, 3, 3);
}

template <bool isGlyph>
void BlendMask(OxColor* to, int rowLength, const uint8_t* coverage, int width, int height, OxColor color)
{
    uint32_t bits;
    std::memcpy(&bits, &color, sizeof bits);
    Lanes source = (Lanes)(Pixels{} + bits);
    uint16_t opacity = color.alpha + 1;
    auto blend = [&](int i, int size) __attribute__((always_inline))
    {
        uint32_t bytes = LoadBytes(coverage + i, size);
        if (isGlyph && bytes == 0)
            return;
        Lanes values = WidenTwice(bytes), weights = values * opacity >> 8;
        Lanes blended = isGlyph ? (Lanes)(values != 0) : Low;
        Store(to + i, Mix(Load(to + i, size), source, weights, weights & Green, blended), size);
    };
    for (int y = 0; y < height; y++, to += rowLength, coverage += OxMaskRowLength) {
        int i = 0;
        for (; i + 4 <= width; i += 4)
            blend(i, 4);
        if (i < width)
            blend(i, width - i);
    }
}
} // namespace

void OxBlendColor(OxColor* to, int count, OxColor color, int weight)
{
    uint16_t rest = (uint16_t)(255 - weight);
    uint16_t blue = (uint16_t)(color.blue * weight), red = (uint16_t)(color.red * weight);
    uint16_t green = (uint16_t)(color.green * weight);
    Lanes blueRed = {blue, red, blue, red, blue, red, blue, red};
    Lanes greenAlpha = {green, 0, green, 0, green, 0, green, 0};
    Lanes greenRest = {rest, 256, rest, 256, rest, 256, rest, 256};
    ForEachFour(
        to, count, [=](Lanes pixels, int, int) __attribute__((always_inline)) {
            return (GetBlueRed(pixels) * rest + blueRed) >> 8 |
                   ((GetGreenAlpha(pixels) * greenRest + greenAlpha) & High);
        });
}

void OxBlendMask(OxColor* to, int rowLength, const uint8_t* coverage, int width, int height, OxColor color,
                 bool isGlyph)
{
    (isGlyph ? BlendMask<true> : BlendMask<false>)(to, rowLength, coverage, width, height, color);
}

void OxBlendImage(OxColor* to, const OxColor* from, int count, uint8_t opacity)
{
    if (opacity == 255) {
        ForEachFour(
            to, count, [=](Lanes pixels, int i, int size) __attribute__((always_inline)) {
                Lanes source = Load(from + i, size);
                Alphas alphas = GetAlphas(from + i, size);
                if (alphas == Alphas::Mixed)
                    return Mix(pixels, source, (Pixels)source >> 24);
                // Opaque or not, only one of both is left, as x * 255 >> 8: that is x - 1, or 0.
                if (alphas == Alphas::Opaque)
                    pixels = (Lanes)(((Pixels)source & 0xFFFFFF) | ((Pixels)pixels & 0xFF000000));
                using Bytes = uint8_t __attribute__((vector_size(16)));
                constexpr Bytes One = {1, 1, 1, 0, 1, 1, 1, 0, 1, 1, 1, 0, 1, 1, 1, 0};
                Bytes colors = (Bytes)pixels;
                return (Lanes)(colors - (colors < One ? colors : One));
            });
        return;
    }
    ForEachFour(
        to, count, [=](Lanes pixels, int i, int size) __attribute__((always_inline)) {
            Lanes source = Load(from + i, size);
            Pixels alpha = ((Pixels)source >> 24) + 1;
            return Mix(pixels, source, (Pixels)((Lanes)alpha * opacity) >> 8);
        });
}

namespace
{
// Weights run to 256 here: an opaque source replaces the target, a transparent one leaves it.
template <bool isOpaque>
void BlendPremultiplied(OxColor* to, const OxColor* from, int count, uint16_t scale)
{
    ForEachFour(
        to, count, [=](Lanes pixels, int i, int size) __attribute__((always_inline)) {
            Lanes source = Load(from + i, size);
            Alphas alphas = GetAlphas(from + i, size);
            if (alphas == Alphas::Transparent)
                return pixels;
            if (isOpaque && alphas == Alphas::Opaque)
                return source;
            Lanes blueRed = source << 8, greenAlpha = source & High;
            if (!isOpaque) {
                blueRed = GetBlueRed(source) * scale & High;
                greenAlpha = GetGreenAlpha(source) * scale & High;
            }
            Lanes rest = Low - Spread((Pixels)greenAlpha >> 24);
            rest += rest >> 7;
            blueRed += GetBlueRed(pixels) * rest + 128;
            greenAlpha += GetGreenAlpha(pixels) * rest + 128;
            return blueRed >> 8 | (greenAlpha & High);
        });
}
} // namespace

void OxBlendPremultiplied(OxColor* to, const OxColor* from, int count, uint8_t opacity)
{
    if (opacity == 255)
        BlendPremultiplied<true>(to, from, count, 256);
    else
        BlendPremultiplied<false>(to, from, count, (uint16_t)(opacity + (opacity >> 7)));
}
