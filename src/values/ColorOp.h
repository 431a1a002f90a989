#pragma once

#include <cstdint>

// How a drawn colour or image is combined with what lies below it.
enum class OxColorOp : uint8_t {
    None, // draws nothing
    Alphablend,
    Modulate,
    Copy,
    Overlay,
    Color,
    Invert,
    Add,
    Subtract,
    Lighten,
    Darken,
    Difference,
    IncContrast,
    DecContrast,
    LightenByContrast,
    DarkenByContrast,
    AddAndOverflow,
};
