#pragma once

#include "core/String.h"
#include "values/Enums.h"

// One pixel, in the order of its bytes in memory.
struct OxColor {
    uint8_t blue = 0, green = 0, red = 0, alpha = 255;

    static OxColor FromRGB(int red, int green, int blue, int alpha = 255)
    {
        return {(uint8_t)blue, (uint8_t)green, (uint8_t)red, (uint8_t)alpha};
    }
    static OxColor FromHSV(int hue, int saturation, int value, int alpha = 255);
    static OxColor FromBand(int band);             // colours of an equalizer's bands; they repeat after eight
    static OxColor FromText(const OxString& text); // RRGGBB or RRGGBBAA
    OxString ToText() const;                       // RRGGBBAA

    bool operator==(const OxColor&) const = default;
    OxColor WithAlpha(int newAlpha) const { return {blue, green, red, (uint8_t)newAlpha}; }
    // By an opacity, of which 255 changes hardly anything
    OxColor GetFaded(int opacity) const { return WithAlpha(opacity * (alpha + 1) >> 8); }
    OxColor GetShade(int distance) const;  // lighter when it is dark, else darker; of the same hue
    OxColor GetInvertedBrightness() const; // dark for light, of the same hue
    OxColor GetInverted() const
    {
        return {(uint8_t)(255 - blue), (uint8_t)(255 - green), (uint8_t)(255 - red), alpha};
    }

    bool IsLight() const { return (19595 * red + 38469 * green + 7471 * blue) >> 23; }
    OxColor GetContrastColor() const { return IsLight() ? FromRGB(0, 0, 0) : FromRGB(255, 255, 255); }

    // All three from 0 to 255.
    void GetHSV(uint8_t& hue, uint8_t& saturation, uint8_t& value) const;
    void SetHSV(int hue, int saturation, int value); // leaves alpha alone
};
