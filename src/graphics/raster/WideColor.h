#pragma once

#include "graphics/Color.h"

#include <cstring>

// A colour with 16 bits for each channel, so that all four are weighted at once.
inline uint64_t OxWidenColor(OxColor color)
{
    uint32_t bits;
    std::memcpy(&bits, &color, sizeof bits);
    return (bits & 0x00FF00FF) | (uint64_t)(bits & 0xFF00FF00) << 24;
}

inline OxColor OxNarrowColor(uint64_t wide)
{
    uint32_t bits = (uint32_t)wide | (uint32_t)(wide >> 24);
    OxColor color;
    std::memcpy((void*)&color, &bits, sizeof bits);
    return color;
}

template <int fullWeight>
uint64_t OxMixWideColors(uint64_t first, uint64_t second, int weight)
{
    return (second * weight + first * (fullWeight - weight)) >> 8 & 0x00FF00FF00FF00FF;
}
