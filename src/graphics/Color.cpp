/*
 * Converts colours between RGB, HSV and text and derives others from them, all in integers. Hue
 * runs once round the circle in 256 steps. Rounding makes the way to HSV and back inexact: red
 * 255, green 128 has hue 21 and returns with green 126.
 */
#include "graphics/Color.h"

#include <algorithm>

OxColor OxColor::FromHSV(int hue, int saturation, int value, int alpha)
{
    OxColor color;
    color.SetHSV(hue, saturation, value);
    return color.WithAlpha(alpha);
}

OxColor OxColor::FromBand(int band)
{
    // Bands 0, 1 and 7 get hues 0, 31 and 223. Odd bands are darker, so neighbours differ more.
    return FromHSV(std::max(band % 8 * 32 - 1, 0), 170, band % 2 ? 150 : 190);
}

OxColor OxColor::FromText(const OxString& text)
{
    uint32_t bits = (uint32_t)text.ToInt64(16);
    // Six digits lack alpha, so FF8000 becomes FF8000FF.
    if (text.GetLength() != 8)
        bits = bits << 8 | 255;
    return FromRGB(bits >> 24, bits >> 16, bits >> 8, bits);
}

OxString OxColor::ToText() const
{
    uint32_t bits = (uint32_t)red << 24 | green << 16 | blue << 8 | alpha;
    return OxString::FromUInt64(bits, 16, 8, '0').ToUpper();
}

OxColor OxColor::GetShade(int distance) const
{
    int brightest = std::max({blue, green, red});
    int moved = std::clamp(brightest >= 128 ? brightest - distance : brightest + distance, 0, 255);
    // Black has no proportions to keep and would divide by zero. Otherwise the channels scale
    // together: 200, 100, 50 at distance 40 gives 160, 80, 40.
    if (brightest == 0)
        return FromRGB(moved, moved, moved, alpha);
    return FromRGB(red * moved / brightest, green * moved / brightest, blue * moved / brightest, alpha);
}

OxColor OxColor::GetInvertedBrightness() const
{
    uint8_t hue, saturation, value;
    GetHSV(hue, saturation, value);
    return FromHSV(hue, saturation, 255 - value, alpha);
}

void OxColor::GetHSV(uint8_t& hue, uint8_t& saturation, uint8_t& value) const
{
    int greatest = std::max({blue, green, red});
    int range = greatest - std::min({blue, green, red});
    value = (uint8_t)greatest;
    hue = saturation = 0;
    if (range == 0)
        return;
    saturation = (uint8_t)(range * 255 / greatest);
    // With more blue than green this is negative, and the cast wraps it round the circle: pure
    // magenta gives -42, stored as 214.
    if (red == greatest)
        hue = (uint8_t)((green - blue) * 255 / (6 * range));
    else if (green == greatest)
        hue = (uint8_t)(85 + (blue - red) * 255 / (6 * range));
    else
        hue = (uint8_t)(170 + (red - green) * 255 / (6 * range));
}

void OxColor::SetHSV(int hue, int saturation, int value)
{
    auto set = [this](int r, int g, int b) {
        red = (uint8_t)r;
        green = (uint8_t)g;
        blue = (uint8_t)b;
    };
    if (saturation == 0)
        return set(value, value, value);
    // Hue 21 gives 126, so sector 0 and fraction 126 of 256. Hues up to 255 reach sector 5, the
    // default below.
    int sector = hue * 6 >> 8, fraction = hue * 6 & 255, scale = value + 1;
    int low = (255 - saturation) * scale >> 8;
    int falling = scale * (255 - ((saturation + 1) * fraction >> 8)) >> 8;
    int rising = scale * (255 - ((saturation + 1) * (255 - fraction) >> 8)) >> 8;
    switch (sector) {
    case 0:
        return set(value, rising, low);
    case 1:
        return set(falling, value, low);
    case 2:
        return set(low, value, rising);
    case 3:
        return set(low, falling, value);
    case 4:
        return set(rising, low, value);
    default:
        return set(value, low, falling);
    }
}
