#include "graphics/raster/Blend.h"

#include <cstring>

namespace
{
// Four pixels as 16-bit lanes: blue and red in one vector, green and alpha in the other. A product of two
// bytes fits a lane, so nothing has to be widened or packed.
using Lanes = uint16_t __attribute__((vector_size(16)));
using Pixels = uint32_t __attribute__((vector_size(16)));
using Bytes = uint8_t __attribute__((vector_size(4)));

constexpr Lanes Low = {255, 255, 255, 255, 255, 255, 255, 255};
constexpr Lanes High = Low << 8;
constexpr Pixels GreenLane = {0xFFFF, 0xFFFF, 0xFFFF, 0xFFFF};
constexpr Pixels KeepAlpha = {256 << 16, 256 << 16, 256 << 16, 256 << 16};

Lanes GetBlueRed(Lanes pixels)
{
    return pixels & Low;
}
Lanes GetGreenAlpha(Lanes pixels)
{
    return pixels >> 8;
}

// Both lanes of each pixel.
Lanes Spread(Pixels weights)
{
    return (Lanes)(weights | weights << 16);
}

Lanes Mix(Lanes to, Lanes from, Pixels weights)
{
    Lanes weight = Spread(weights), rest = Low - weight;
    Lanes greenWeight = (Lanes)weights, greenRest = (Lanes)(((Pixels)rest & GreenLane) | KeepAlpha);
    Lanes blueRed = GetBlueRed(from) * weight + GetBlueRed(to) * rest;
    Lanes greenAlpha = GetGreenAlpha(from) * greenWeight + GetGreenAlpha(to) * greenRest;
    return blueRed >> 8 | (greenAlpha & High);
}

// Calls change(pixels, index) for four pixels at a time; the last ones are moved into a full vector.
template <class Change>
void ForEachFour(OxColor* to, int count, Change change)
{
    Lanes pixels;
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        std::memcpy(&pixels, to + i, sizeof pixels);
        pixels = change(pixels, i, std::integral_constant<int, 4>());
        std::memcpy((void*)(to + i), &pixels, sizeof pixels);
    }
    for (; i < count; i++) {
        pixels = Lanes{};
        std::memcpy(&pixels, to + i, sizeof(OxColor));
        pixels = change(pixels, i, std::integral_constant<int, 1>());
        std::memcpy((void*)(to + i), &pixels, sizeof(OxColor));
    }
}

template <int Count>
Lanes Load(const OxColor* from)
{
    Lanes pixels{};
    std::memcpy(&pixels, from, Count * sizeof(OxColor));
    return pixels;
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
    ForEachFour(to, count, [=](Lanes pixels, int, auto) {
        return (GetBlueRed(pixels) * rest + blueRed) >> 8 |
               ((GetGreenAlpha(pixels) * greenRest + greenAlpha) & High);
    });
}

void OxBlendMask(OxColor* to, const uint8_t* coverage, int count, OxColor color)
{
    uint32_t bits;
    std::memcpy(&bits, &color, sizeof bits);
    Lanes source = (Lanes)(Pixels{} + bits);
    uint32_t opacity = color.alpha + 1;
    ForEachFour(to, count, [=](Lanes pixels, int i, auto size) {
        Bytes values{};
        std::memcpy(&values, coverage + i, size());
        Pixels weights = (Pixels)((Lanes) __builtin_convertvector(values, Pixels) * (uint16_t)opacity) >> 8;
        return Mix(pixels, source, weights);
    });
}

void OxBlendImage(OxColor* to, const OxColor* from, int count, uint8_t opacity)
{
    ForEachFour(to, count, [=](Lanes pixels, int i, auto size) {
        Lanes source = Load<size()>(from + i);
        Pixels alpha = ((Pixels)source >> 24) + 1;
        return Mix(pixels, source, (Pixels)((Lanes)alpha * opacity) >> 8);
    });
}

// Weights run to 256 here: an opaque source replaces the target, a transparent one leaves it.
void OxBlendPremultiplied(OxColor* to, const OxColor* from, int count, uint8_t opacity)
{
    uint16_t scale = (uint16_t)(opacity + (opacity >> 7));
    ForEachFour(to, count, [=](Lanes pixels, int i, auto size) {
        Lanes source = Load<size()>(from + i);
        Lanes blueRed = GetBlueRed(source) * scale >> 8;
        Lanes greenAlpha = GetGreenAlpha(source) * scale >> 8;
        Lanes rest = Low - Spread((Pixels)greenAlpha >> 16);
        rest += rest >> 7;
        blueRed += (GetBlueRed(pixels) * rest + 128) >> 8;
        greenAlpha += (GetGreenAlpha(pixels) * rest + 128) >> 8;
        return blueRed | greenAlpha << 8;
    });
}
