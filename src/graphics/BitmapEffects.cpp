/*
 * Changes the colours of a whole image in place, and reads its alpha out into a mask. Effects that
 * treat each colour by itself go through ForEachColor, which works on the palette of a paletted
 * bitmap; blur and contrast need 32-bit pixels and return early without them. Whatever changes the
 * image ends by releasing the cached copies, which would otherwise still show the old colours.
 */
#include "graphics/AlphaMask.h"
#include "graphics/Bitmap.h"
#include "graphics/raster/WideColor.h"

#include <algorithm>

namespace {
uint8_t Clamp(int value)
{
    return (uint8_t)std::clamp(value, 0, 255);
}

// Weights add up to 255 but the sum is divided by 256, so results lean slightly down: 200 over 100
// at alpha 128 gives 38300 >> 8 = 149. The pixel keeps its own alpha.
void BlendOver(OxColor& color, OxColor tint, int alpha)
{
    auto blend = [alpha](int top, int below) {
        return (uint8_t)((top * alpha + below * (255 - alpha)) >> 8);
    };
    color = {blend(tint.blue, color.blue), blend(tint.green, color.green), blend(tint.red, color.red),
             color.alpha};
}
} // namespace

template <class Change>
void OxBitmap::ForEachColor(Change change)
{
    size_t count = IsPaletted() ? 256 : (size_t)GetWidth() * GetHeight();
    for (size_t i = 0; i < count; i++)
        change(colors[i]);
    ReleasePremultipliedCopy();
}

void OxBitmap::Fill(OxColor color)
{
    ForEachColor([=](OxColor& pixel) { pixel = color; });
}

void OxBitmap::SetAlpha(uint8_t alpha)
{
    ForEachColor([=](OxColor& pixel) { pixel.alpha = alpha; });
}

void OxBitmap::InvertColors()
{
    ForEachColor([](OxColor& pixel) { pixel = pixel.GetInverted(); });
}

void OxBitmap::ChangeSaturation(int offset, float factor)
{
    ForEachColor([=](OxColor& pixel) {
        uint8_t hue, saturation, value;
        pixel.GetHSV(hue, saturation, value);
        // Both parts are limited to a million before they are added, so neither the conversion to
        // int nor the sum overflows. Saturation 100 with factor 1.5 and offset 20 becomes 170.
        double changed = std::clamp(saturation * (double)factor, -1e6, 1e6);
        pixel.SetHSV(hue, Clamp(std::clamp(offset, -1000000, 1000000) + (int)changed), value);
    });
}

// Takes only the hue from the colour; saturation and value stay the pixel's own. The colour's
// alpha sets how strongly the result covers the old pixel.
void OxBitmap::Colorize(OxColor color)
{
    uint8_t hue, unused;
    color.GetHSV(hue, unused, unused);
    ForEachColor([=](OxColor& pixel) {
        uint8_t ownHue, saturation, value;
        pixel.GetHSV(ownHue, saturation, value);
        BlendOver(pixel, OxColor::FromHSV(hue, saturation, value), color.alpha);
    });
}

void OxBitmap::ColorizeWithSaturation(OxColor color)
{
    uint8_t hue, saturation, unused;
    color.GetHSV(hue, saturation, unused);
    ForEachColor([=](OxColor& pixel) {
        // The value in HSV is the largest channel, so channels 10, 200 and 90 give 200 without a
        // full conversion.
        int value = std::max({pixel.blue, pixel.green, pixel.red});
        BlendOver(pixel, OxColor::FromHSV(hue, saturation, value), color.alpha);
    });
}

void OxBitmap::ExtractAlphaMask(OxAlphaMask& mask) const
{
    // Starts from all 0, so squares that are fully transparent never get memory of their own.
    mask.SetSize(GetWidth(), GetHeight());
    for (int y = 0; y < GetHeight(); y++)
        for (int x = 0; x < GetWidth(); x++) {
            size_t i = x + (size_t)y * GetWidth();
            mask.SetValue(x, y, colors[IsPaletted() ? indices[i] : i].alpha);
        }
}

void OxBitmap::FlipVertical()
{
    size_t rowSize = GetWidth() * (IsPaletted() ? 1 : sizeof(OxColor));
    uint8_t* first = IsPaletted() ? indices : (uint8_t*)colors;
    // Half the height is enough, as each step swaps two rows: of 5 rows, 0 changes with 4 and 1
    // with 3, and the middle one stays.
    for (int y = 0; y < GetHeight() / 2; y++) {
        uint8_t* row = first + y * rowSize;
        std::swap_ranges(row, row + rowSize, first + (GetHeight() - 1 - y) * rowSize);
    }
    ReleasePremultipliedCopy();
}

// In place: the neighbours to the left and above are blurred already.
void OxBitmap::Blur(float amount)
{
    if (IsPaletted())
        return;
    // Divides all four channels at once; the mask removes the bits shifted in from the channel
    // above. Four quarters reach at most 4 x 63 = 252, so their sum can't spill into the next
    // channel.
    auto getQuarter = [](uint64_t wide) { return wide >> 2 & 0x003F003F003F003F; };
    int weight = Clamp((int)(amount * 255.0));
    // The outermost rows and columns stay as they are, since they lack a neighbour on one side.
    // Images less than 3 pixels wide or high don't change.
    for (int y = 1; y < GetHeight() - 1; y++) {
        OxColor *row = GetRow(y), *above = GetRow(y - 1), *below = GetRow(y + 1);
        uint64_t left = OxWidenColor(row[0]);
        for (int x = 1; x < GetWidth() - 1; x++) {
            uint64_t around = getQuarter(left) + getQuarter(OxWidenColor(row[x + 1])) +
                              getQuarter(OxWidenColor(above[x])) + getQuarter(OxWidenColor(below[x]));
            left = OxMixWideColors<255>(OxWidenColor(row[x]), around, weight);
            row[x] = OxNarrowColor(left);
        }
    }
    ReleasePremultipliedCopy();
}

void OxBitmap::ChangeContrastBrightness(int contrast, int brightness)
{
    if (IsPaletted())
        return;
    // A table saves the division for each pixel. Contrast turns around 127: with contrast 128 and
    // brightness 0, 227 becomes 128 * 100 / 255 + 127 = 177, and 27 becomes 77. The product is
    // 64-bit because a large contrast would overflow an int.
    uint8_t changed[256];
    for (int i = 0; i < 256; i++)
        changed[i] =
            (uint8_t)std::clamp<int64_t>((int64_t)contrast * (i - 127) / 255 + brightness + 127, 0, 255);
    const OxRectangle& clip = GetClipRectangle();
    for (int y = clip.y1; y <= clip.y2; y++)
        for (int x = clip.x1; x <= clip.x2; x++) {
            OxColor& pixel = GetRow(y)[x];
            pixel = {changed[pixel.blue], changed[pixel.green], changed[pixel.red], pixel.alpha};
        }
    ReleasePremultipliedCopy();
}
