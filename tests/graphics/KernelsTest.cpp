/*
 * Pins down the arithmetic of blending in three steps. The first test fixes the result of single
 * pixels for the colour operations, with rounding. The second takes these single pixels, through
 * Combine, as the reference for the functions that blend whole rows, with and without AVX2. The
 * third compares the blend for premultiplied pixels with the exact value in floating point, as it
 * follows another formula that keeps what is behind transparent pixels.
 */
#include "graphics/raster/Kernels.h"
#include "dsp/ProcessorFeatures.h"
#include "graphics/Bitmap.h"

#include <gtest/gtest.h>
#include <random>

namespace {
// Turns an operation known only at run time into the template argument of OxCombine, which changes
// the local copy of the pixel. A number that is no operation, such as 17, gives the pixel back as
// it was.
OxColor Combine(OxColorOp op, OxColor pixel, OxColor color, int weight)
{
    OxWithColorOp(op, [&](auto constant) { OxCombine<constant()>(pixel, color, weight); });
    return pixel;
}

OxColor Grey(int value, int alpha = 255)
{
    return OxColor::FromRGB(value, value, value, alpha);
}

// The order in which the four arguments are computed is up to the compiler, so the same seed may
// give other colours elsewhere. The tests don't depend on particular ones.
OxColor GetRandomColor(std::mt19937& random)
{
    return OxColor::FromRGB(random() & 255, random() & 255, random() & 255, random() & 255);
}
} // namespace

TEST(ColorOperations, CombineAsDefined)
{
    // Most operations work out a colour and then mix it in as (pixel * (255 - weight) + colour *
    // weight) >> 8. The weights add up to 255 but the division is by 256, so results tend to be
    // one too low: white at full weight gives 254, and a pixel of 100 at weight 0 gives 99.
    struct Case {
        OxColorOp op;
        OxColor pixel, color;
        int weight;
        OxColor expected;
    };
    auto rgb = [](int r, int g, int b, int a = 255) { return OxColor::FromRGB(r, g, b, a); };
    // Overlay also adds up alphas, 200 + 100 being capped at 255. Invert makes 255 - 55 = 200 and
    // then 199 by the mix. Add gives 200 + (100 * 128 >> 8) = 250 without that loss.
    // AddAndOverflow ignores the weight and wraps around: 300 - 256 = 44.
    const Case cases[] = {
        {OxColorOp::None, Grey(7), Grey(200), 255, Grey(7)},
        {OxColorOp::Alphablend, Grey(0, 9), Grey(255), 255, Grey(254, 9)},
        {OxColorOp::Alphablend, Grey(100), Grey(200), 0, Grey(99)},
        {OxColorOp::Modulate, Grey(255), Grey(128), 255, Grey(127)},
        {OxColorOp::Copy, Grey(9, 7), Grey(255), 255, Grey(255)},
        {OxColorOp::Overlay, Grey(9, 0), Grey(50), 30, Grey(50, 30)},
        {OxColorOp::Overlay, Grey(100, 200), Grey(200), 100, Grey(138, 255)},
        {OxColorOp::Color, Grey(80), rgb(255, 0, 0), 255, Grey(79)},
        {OxColorOp::Color, rgb(0, 0, 200), rgb(255, 0, 0), 255, rgb(199, 0, 0)},
        {OxColorOp::Invert, Grey(55), Grey(1), 255, Grey(199)},
        {OxColorOp::Add, Grey(200), Grey(0), 255, Grey(200)},
        {OxColorOp::Add, Grey(200), Grey(100), 128, Grey(250)},
        {OxColorOp::Subtract, Grey(30), Grey(100), 128, Grey(0)},
        {OxColorOp::Lighten, Grey(0), rgb(10, 99, 0), 128, Grey(50)},
        {OxColorOp::Lighten, rgb(100, 50, 0), Grey(99), 128, rgb(150, 75, 0)},
        {OxColorOp::Lighten, rgb(99, 50, 3), Grey(99), 0, rgb(99, 50, 3)},
        {OxColorOp::Darken, rgb(100, 50, 0), Grey(156), 128, rgb(50, 25, 0)},
        {OxColorOp::Darken, Grey(0), Grey(9), 200, Grey(0)},
        {OxColorOp::Difference, Grey(200), Grey(100), 255, Grey(0)},
        {OxColorOp::Difference, Grey(50), Grey(100), 255, Grey(49)},
        {OxColorOp::IncContrast, Grey(135), Grey(0), 255, Grey(254)},
        {OxColorOp::IncContrast, Grey(126), Grey(0), 255, Grey(109)}, // 127 - 17 before the blend
        {OxColorOp::DecContrast, Grey(255), Grey(0), 255, Grey(126)},
        {OxColorOp::LightenByContrast, Grey(3), Grey(255), 255, Grey(255)},
        {OxColorOp::LightenByContrast, Grey(100), Grey(127), 255, Grey(199)},
        {OxColorOp::DarkenByContrast, Grey(250), Grey(0), 255, Grey(0)},
        {OxColorOp::DarkenByContrast, Grey(200), Grey(128), 255, Grey(145)},
        {OxColorOp::AddAndOverflow, Grey(100, 3), Grey(200), 0, Grey(44, 3)},
        {OxColorOp(17), Grey(7), Grey(200), 255, Grey(7)},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Combine(c.op, c.pixel, c.color, c.weight), c.expected)
            << c.op << ": " << +Combine(c.op, c.pixel, c.color, c.weight).red;
}

// Rows are blended several pixels at a time, as many as the processor can.
TEST(ColorOperations, RowsEqualSinglePixels)
{
    std::mt19937 random(1);
    constexpr OxColorOp Blend = OxColorOp::Alphablend;
    constexpr int Size = 24;
    // A global switch that the row functions look at, saved here because the loop changes it.
    bool hasAVX2 = HasAVX2;
    for (int round = 0; round < 10000; round++) {
        // Odd rounds use AVX2 where the processor has it, and even rounds do without.
        HasAVX2 = hasAVX2 && round % 2;
        // From 1 to 16 pixels, so full groups and remainders of different lengths occur. The
        // arrays are longer, and the pixels after `count` show whether a function writes too far.
        int count = 1 + random() % 16;
        OxColor before[Size], source[Size], color = GetRandomColor(random);
        uint8_t coverage[Size], opacity = (uint8_t)(random() % 4 ? random() : 255);
        // Gives 0, 255 or 510. The last is no alpha and leaves the random ones in place.
        int shared = random() % 3 * 255; // many neighbours are all transparent or all opaque
        for (int i = 0; i < Size; i++) {
            before[i] = GetRandomColor(random);
            source[i] = GetRandomColor(random);
            if (shared < 510)
                source[i].alpha = (uint8_t)shared;
            // About a third of the pixels get no coverage at all, a case that the last argument of
            // OxBlendMask treats differently.
            coverage[i] = (uint8_t)(random() % 3 ? random() : 0);
        }
        OxColor filled[Size], masked[Size], written[Size], copied[Size];
        // Each function starts from the same pixels, so its result can be compared with `before`.
        for (OxColor* row : {filled, masked, written, copied})
            std::copy_n(before, Size, row);
        OxBlendColor(filled, count, color, opacity);
        OxBlendMask(masked, 0, coverage, count, 1, color, false);
        OxBlendMask(written, 0, coverage, count, 1, color, true);
        OxBlendImage(copied, source, count, opacity);
        for (int i = 0; i < Size; i++) {
            OxColor old = before[i];
            auto expect = [&](OxColor top, int weight) {
                return i < count ? Combine(Blend, old, top, weight) : old;
            };
            // An opaque colour leaves the coverage as it is, since 256 / 256 is 1. With alpha 127
            // a coverage of 200 becomes 200 * 128 >> 8 = 100.
            int weight = coverage[i] * (color.alpha + 1) >> 8;
            // The opacity alone is the weight here, and the alpha of the colour doesn't take part.
            ASSERT_EQ(filled[i], expect(color, opacity));
            // Without coverage this still mixes at weight 0 and may darken the pixel by one. The
            // variant after it skips such pixels, but not those whose weight only came down to 0
            // by a low alpha.
            ASSERT_EQ(masked[i], expect(color, weight));
            ASSERT_EQ(written[i], coverage[i] ? expect(color, weight) : old);
            ASSERT_EQ(copied[i], expect(source[i], opacity * (source[i].alpha + 1) >> 8));
        }
    }
    HasAVX2 = hasAVX2;
}

// What is transparent leaves the pixel alone, opaque ones replace it, and a window's buffer stays opaque.
TEST(ColorOperations, PremultipliedPixelsBlendWithoutLoss)
{
    // Covers each pair of alpha and opacity, over four backgrounds that include both ends of the
    // range.
    for (int alpha = 0; alpha < 256; alpha++)
        for (int opacity = 0; opacity < 256; opacity++)
            for (int below : {0, 1, 127, 255}) {
                // White multiplied by its alpha beforehand, which a premultiplied source must
                // bring along: no channel is greater than the alpha. At alpha 255 it is 254.
                int value = 255 * alpha >> 8;
                OxColor pixel = Grey(below), source = Grey(value, alpha);
                OxBlendPremultiplied(&pixel, &source, 1, (uint8_t)opacity);
                // The source is scaled by the opacity only, as its alpha is already in it. For
                // alpha 128, opacity 255 and 127 below, this is 127 + 127 * 127 / 255, about
                // 190.25.
                double exact = (value * opacity + below * (255 - alpha * opacity / 255.0)) / 255;
                ASSERT_NEAR(pixel.red, exact, 1.5) << alpha << " " << opacity << " " << below;
                ASSERT_EQ(pixel.alpha, 255);
                // The tolerance above is not enough here: the pixel must keep its exact value,
                // where the plain formula would take one away.
                if (alpha == 0 || opacity == 0) {
                    ASSERT_EQ(pixel.red, below);
                }
                // The 254 is the source's own value, passed on without a further loss.
                if (alpha == 255 && opacity == 255) {
                    ASSERT_EQ(pixel.red, 254);
                }
            }
}
