/*
 * Computes how a colour changes a pixel under each colour operation and wraps this in kernels for
 * shapes, images and chessboards. OxWithColorOp turns the operation into a compile-time constant,
 * with which a caller picks a kernel. The kernel's Plot reduces alpha and coverage or opacity to
 * one weight and passes it to OxCombine, which works channel by channel or on the whole colour.
 * Rows and masks with Alphablend go to the functions of Blend.h instead.
 */
#pragma once

#include "graphics/raster/Blend.h"

#include <algorithm>
#include <type_traits>
#include <utility>

// What each colour operation makes of one pixel.

inline int OxBlendChannel(int top, int below, int weight)
{
    // The weights add up to 255 but the shift divides by 256, so even a weight of 0 changes the
    // pixel a little: 100 * 255 >> 8 is 99.
    return (top * weight + below * (255 - weight)) >> 8;
}

// Channels whose formula needs nothing of the other channels.
template <OxColorOp op>
int OxCombineChannel(int color, int pixel, int weight)
{
    auto blend = [=](int top) { return OxBlendChannel(top, pixel, weight); };
    switch (op) {
    case OxColorOp::Alphablend:
        return blend(color);
    case OxColorOp::Modulate:
        // The + 1 makes 255 neutral on both sides: a white pixel yields the colour, a white colour
        // yields the pixel.
        return blend(color * (pixel + 1) >> 8);
    case OxColorOp::Invert:
        return blend(255 - pixel);
    case OxColorOp::Add:
        // The weight scales the colour and the pixel stays whole: colour 255 at weight 128 adds
        // 128, and 200 + 128 is cut to 255.
        return std::min(pixel + (weight * (color + 1) >> 8), 255);
    case OxColorOp::Subtract:
        return std::max(pixel - (weight * (color + 1) >> 8), 0);
    case OxColorOp::Difference:
        return blend(std::max(color - pixel, 0));
    case OxColorOp::IncContrast:
        // Stretches the distance from 127. Colour 255 gives a factor of 1, colour 0 a factor of
        // 17: pixel 137 then becomes 170 + 127 = 297, cut to 255.
        return blend(std::clamp((17 * 255 - 16 * color) * (pixel - 127) / 255 + 127, 0, 255));
    case OxColorOp::DecContrast:
        // Needs no clamp, as the distance from 127 can only shrink: colour 255 keeps the pixel,
        // colour 0 makes it 127.
        return blend(color * (pixel - 127) / 255 + 127);
    case OxColorOp::LightenByContrast: {
        int light = weight * (color + 1) >> 8;
        // The test for 255 avoids a division by zero. With a light of 128, pixel 100 becomes 100 *
        // 255 / 127 = 200.
        return light == 255 ? 255 : std::min(pixel * 255 / (255 - light), 255);
    }
    case OxColorOp::DarkenByContrast: {
        // A darker colour gives more shade: black gives the whole weight, white gives 0. Pixels at
        // or below the shade end at 0.
        int shade = weight * (256 - color) >> 8;
        return shade == 255 ? 0 : std::clamp((pixel - shade) * 255 / (255 - shade), 0, 255);
    }
    default: // AddAndOverflow
        // Takes no notice of the weight. The cast to uint8_t in OxCombine lets the sum wrap: 200 +
        // 100 becomes 44.
        return pixel + color;
    }
}

// Moves the greatest channel and scales the others with it, which keeps the hue.
inline void OxChangeBrightness(OxColor& pixel, int from, int to)
{
    // `from` must be the pixel's greatest channel, so that no result exceeds `to`. A black pixel
    // has no proportions to keep and turns grey; the test also avoids dividing by zero.
    auto scale = [=](int channel) { return (uint8_t)(from ? channel * to / from : to); };
    pixel = {scale(pixel.blue), scale(pixel.green), scale(pixel.red), pixel.alpha};
}

// `weight` is the colour's alpha times the coverage or opacity.
template <OxColorOp op>
void OxCombine(OxColor& pixel, OxColor color, int weight)
{
    if constexpr (op == OxColorOp::Copy) {
        pixel = color.WithAlpha(weight);
    } else if constexpr (op == OxColorOp::Overlay) {
        // A wholly transparent pixel has no colour worth mixing in, so it takes the new one
        // unblended.
        if (pixel.alpha == 0) {
            pixel = color.WithAlpha(weight);
            return;
        }
        int alpha = std::min(pixel.alpha + weight, 255);
        OxCombine<OxColorOp::Alphablend>(pixel, color, weight);
        pixel.alpha = (uint8_t)alpha;
    } else if constexpr (op == OxColorOp::Color) {
        uint8_t hue, saturation, value, unused;
        // Hue comes from the colour, saturation and value from the pixel. Both must be read before
        // SetHSV overwrites `color`, which is a copy local to this call.
        pixel.GetHSV(unused, saturation, value);
        color.GetHSV(hue, unused, unused);
        color.SetHSV(hue, saturation, value);
        OxCombine<OxColorOp::Alphablend>(pixel, color, weight);
    } else if constexpr (op == OxColorOp::Lighten || op == OxColorOp::Darken) {
        // Only the colour's greatest channel counts here, not its hue. At weight 255, a light of
        // 99 raises a greatest channel of 100 to 199.
        int light = std::max({color.blue, color.green, color.red});
        int from = std::max({pixel.blue, pixel.green, pixel.red});
        int to = op == OxColorOp::Lighten ? std::min(from + (weight * (light + 1) >> 8), 255)
                                          : std::max(from - (weight * (256 - light) >> 8), 0);
        OxChangeBrightness(pixel, from, to);
    } else {
        pixel = {(uint8_t)OxCombineChannel<op>(color.blue, pixel.blue, weight),
                 (uint8_t)OxCombineChannel<op>(color.green, pixel.green, weight),
                 (uint8_t)OxCombineChannel<op>(color.red, pixel.red, weight), pixel.alpha};
    }
}

// Paints one colour at a coverage from 0 to 255.
template <OxColorOp op>
struct OxCoverageKernel {
    OxColor color;

    void Plot(OxColor& pixel, int coverage) const
    {
        // With alpha + 1, an opaque colour passes the coverage on unchanged; alpha 127 halves it,
        // so 200 becomes 100.
        OxCombine<op>(pixel, color, coverage * (color.alpha + 1) >> 8);
    }

    void Fill(OxColor* pixels, int count, int coverage) const
    {
        if constexpr (op == OxColorOp::Alphablend) {
            if (count >= 4)
                return OxBlendColor(pixels, count, color, coverage * (color.alpha + 1) >> 8);
        }
        for (int i = 0; i < count; i++)
            Plot(pixels[i], coverage);
    }

    // Several rows, each with its coverage.
    void FillMask(OxColor* pixels, int rowLength, const uint8_t* coverage, int width, int height,
                  bool isGlyph) const
    {
        if constexpr (op == OxColorOp::Alphablend)
            return OxBlendMask(pixels, rowLength, coverage, width, height, color, isGlyph);
        // Rows of the mask lie OxMaskRowLength bytes apart whatever the width is, so the width
        // must not exceed that. Glyphs skip empty coverage because plotting with weight 0 would
        // still alter the pixel.
        for (int y = 0; y < height; y++, pixels += rowLength, coverage += OxMaskRowLength)
            for (int x = 0; x < width; x++)
                if (coverage[x] || !isGlyph)
                    Plot(pixels[x], coverage[x]);
    }
};

// Paints pixels of an image with an opacity from 0 to 255.
template <OxColorOp op>
struct OxPixelKernel {
    static constexpr int FullWeight = 255; // of two neighbouring pixels in a stretched image

    uint8_t opacity;

    void Plot(OxColor& pixel, OxColor source) const
    {
        OxCombine<op>(pixel, source, opacity * (source.alpha + 1) >> 8);
    }

    void PlotRow(OxColor* pixels, const OxColor* source, int count) const
    {
        if constexpr (op == OxColorOp::Alphablend)
            return OxBlendImage(pixels, source, count, opacity);
        for (int i = 0; i < count; i++)
            Plot(pixels[i], source[i]);
    }
};

// Offers whole rows only: there is no Plot for a single pixel, unlike in OxPixelKernel.
struct OxPremultipliedKernel {
    static constexpr int FullWeight = 256;

    uint8_t opacity;

    void PlotRow(OxColor* pixels, const OxColor* source, int count) const
    {
        OxBlendPremultiplied(pixels, source, count, opacity);
    }
};

// Paints two colours like a chessboard, each with its own alpha.
struct OxCheckerKernel {
    OxColor colors[2];

    void Plot(OxColor& pixel, int x, int y) const
    {
        // The lowest bit of x + y flips with each step along a row or a column, for negative
        // coordinates too.
        OxColor color = colors[(x + y) & 1];
        OxCombine<OxColorOp::Alphablend>(pixel, color, color.alpha);
    }
};

// Calls draw(std::integral_constant<OxColorOp, op>()): the operation is chosen once for a whole drawing call.
template <class Draw>
void OxWithColorOp(OxColorOp op, Draw&& draw)
{
    // Tries the operations from 1 to AddAndOverflow; `true` after the call ends the search at the
    // first match. A value outside that range draws nothing. `draw` is compiled for each
    // operation, so it must accept them all.
    [&]<int... i>(std::integer_sequence<int, i...>) {
        (void)((op == i + 1 && (draw(std::integral_constant<OxColorOp, OxColorOp(i + 1)>()), true)) || ...);
    }(std::make_integer_sequence<int, OxColorOp::AddAndOverflow>());
}
