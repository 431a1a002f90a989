#pragma once

#include "graphics/Color.h"

class OxBitmap;
class OxXMLItem;

// Presets that hold one colour, or the four main colours of a style. They have no names; lists show them as
// images.
struct OxColorPreset {
    static void Store(OxXMLItem& preset, OxColor color);
    static OxColor Load(const OxXMLItem& preset); // black when there is none
    static OxBitmap* CreateImage(const OxXMLItem& preset, int width, int height);
};

struct OxStylePreset {
    static constexpr int ColorCount = 4;

    static void Store(OxXMLItem& preset, const OxColor* colors);
    static void Load(const OxXMLItem& preset, OxColor* colors); // missing ones stay
    static OxBitmap* CreateImage(const OxXMLItem& preset, int colorWidth, int height);
};
