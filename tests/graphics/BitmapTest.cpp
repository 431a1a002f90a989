/*
 * Tests colours, bitmaps, alpha masks, cursors and sample images on small pictures whose results
 * can be worked out by hand. Many expected values are exact, so they also pin down how the code
 * rounds, and a change in arithmetic that looks harmless can fail here. Rectangles are left, top,
 * right and bottom with the last column and row included: {0, 0, 2, 0} is one row of three pixels.
 */
#include "graphics/Bitmap.h"
#include "dsp/audiofiles/AudioSample.h"
#include "graphics/AlphaMask.h"
#include "graphics/Cursor.h"
#include "graphics/SampleImage.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {
OxColor Grey(int value, int alpha = 255)
{
    return OxColor::FromRGB(value, value, value, alpha);
}
} // namespace

TEST(Color, TextAndHSV)
{
    EXPECT_EQ(OxColor::FromText("FF8000"), OxColor::FromRGB(255, 128, 0));
    EXPECT_EQ(OxColor::FromText("ff800040"), OxColor::FromRGB(255, 128, 0, 64));
    // Short text is read as a number, not as one digit per channel: 0x000ABC has green 0x0A = 10
    // and blue 0xBC = 188.
    EXPECT_EQ(OxColor::FromText("ABC"), OxColor::FromRGB(0, 10, 188));
    EXPECT_EQ(OxColor::FromText("GG"), OxColor::FromRGB(0, 0, 0));
    EXPECT_EQ(OxColor::FromRGB(1, 171, 0, 9).ToText(), OxString("01AB0009"));

    struct Case {
        OxColor color;
        int hue, saturation, value;
    };
    // Hue goes round the circle in one byte. Blue, at two thirds, is 170; red with much blue lies
    // just below zero and wraps round to 223. Grey has neither hue nor saturation.
    for (const Case& c : {Case{OxColor::FromRGB(255, 0, 0), 0, 255, 255},
                          {Grey(100), 0, 0, 100},
                          {OxColor::FromRGB(0, 0, 255), 170, 255, 255},
                          {OxColor::FromRGB(255, 0, 200), 223, 255, 255}}) {
        uint8_t hue, saturation, value;
        c.color.GetHSV(hue, saturation, value);
        EXPECT_EQ(hue, c.hue);
        EXPECT_EQ(saturation, c.saturation);
        EXPECT_EQ(value, c.value);
    }
    // Round trips come close, in every sector.
    for (int hue = 0; hue < 256; hue++) {
        uint8_t back, saturation, value;
        OxColor::FromHSV(hue, 200, 180).GetHSV(back, saturation, value);
        // The cast measures the distance round the circle: hue 255 that comes back as 0 gives
        // -255, which is 1 as a signed byte.
        EXPECT_LE(std::abs((int8_t)(back - hue)), 2) << hue;
        EXPECT_EQ(value, 180);
        EXPECT_NEAR(saturation, 200, 3);
    }
}

TEST(Bitmap, CopiesOwnTheirPixels)
{
    OxColor palette[256];
    palette[3] = Grey(30, 40);
    OxBitmap indexed;
    indexed.CreatePalettedSystemBitmap(3, 2, palette);
    // Index 5 in rows of three is column 2 of row 1, the pixel looked up below.
    indexed.GetIndices()[5] = 3;
    OxBitmap copy = indexed;
    copy.GetIndices()[5] = 0;
    indexed.attachments.SetNumber(1, 5);
    // A copy gets the pixels but not the attachments.
    EXPECT_FALSE(OxBitmap(indexed).attachments.HasTag(1));
    EXPECT_EQ(indexed.GetTrueColor().GetRow(1)[2], Grey(30, 40));
    OxAlphaMask mask;
    indexed.ExtractAlphaMask(mask);
    EXPECT_EQ(mask.GetValue(2, 1), 40);

    OxBitmap taken;
    taken.TakeOver(indexed);
    EXPECT_TRUE(indexed.IsEmpty());
    // Attachments also stay behind when the pixels move to another bitmap.
    EXPECT_EQ(indexed.attachments.GetNumber(1), 5);
    EXPECT_EQ(taken.GetWidth(), 3);
    // The clip is cut to the bitmap, so the right edge of 1000 becomes 2, the last column.
    taken.SetClipRectangle({-10, -10, 1000, 0});
    EXPECT_EQ(taken.GetClipRectangle(), (OxRectangle{0, 0, 2, 0}));

    // Drawn as it was until it is told that the pixels changed.
    taken.GetPalette()[3] = Grey(200);
    taken.ReleasePremultipliedCopy();
    EXPECT_EQ(taken.CreatePremultipliedCopy().GetRow(1)[2], Grey(199));
}

TEST(Bitmap, RefusesSizesItCannotHold)
{
    OxBitmap bitmap(4, 4);
    // That would be 2^40 pixels. The failed call also gives up the 4 x 4 picture the bitmap had
    // before.
    EXPECT_THROW(bitmap.CreateSystemBitmap(1 << 20, 1 << 20, true), OxException);
    EXPECT_TRUE(bitmap.IsEmpty());
    // Drawing into an empty bitmap is allowed and has to do nothing.
    bitmap.FillRectangle({0, 0, 5, 5}, Grey(1), OxColorOp::Copy);
    // One side of zero makes the whole bitmap empty, so the height is not kept as 5.
    bitmap.CreateSystemBitmap(0, 5);
    EXPECT_EQ(bitmap.GetHeight(), 0);
}

TEST(Bitmap, StretchesEndPointsOntoEndPoints)
{
    OxBitmap source(2, 1), target(4, 1);
    source.GetPixels()[0] = Grey(0);
    source.GetPixels()[1] = Grey(255);
    target.StretchBlt({0, 0, 3, 0}, source, {0, 0, 1, 0}, 255, OxColorOp::Copy);
    // Target pixel i reads the source at i / 3. Exact arithmetic would give 0, 85, 170 and 255;
    // the expected values include the small loss from rounding down.
    const int steps[] = {0, 83, 168, 253};
    for (int i = 0; i < 4; i++)
        EXPECT_EQ(target.GetPixels()[i].red, steps[i]);

    // Repeated rows stay where they are when the top is cut off.
    OxBitmap rows(3, 5), tall(3, 20);
    for (int y = 0; y < 5; y++)
        for (int x = 0; x < 3; x++)
            rows.GetRow(y)[x] = Grey(y * 50 + 4);
    // Dividing a red value by 50 gives back its source row. Rows 10 to 14 repeat source rows 2, 3,
    // 2, 3, 2 and the clip hides row 10, so row 11 must start with 3: the pattern hangs on the
    // rectangle, not on the clip.
    tall.SetClipRectangle({0, 11, 2, 19});
    tall.StretchBltH({0, 10, 2, 14}, rows, {0, 2, 2, 3}, 255, OxColorOp::Copy);
    const int shownRows[] = {0, 3, 2, 3, 2, 0};
    for (int i = 0; i < 6; i++)
        EXPECT_EQ(tall.GetRow(10 + i)[1].red / 50, shownRows[i]) << i;
    tall.StretchBltH({0, 10, 2, 14}, rows, {0, 7, 2, 9}, 255, OxColorOp::Copy); // no such rows

    // A part of a large picture is the same part of the whole.
    OxBitmap picture(13, 11), whole(60, 50), part(60, 50);
    for (int i = 0; i < 13 * 11; i++)
        picture.GetPixels()[i] = OxColor::FromRGB(i * 37, i * 91, i * 53, i * 29);
    // The clip begins inside the stretched picture, so drawing has to start at source column (20 -
    // 4) / 4 = 4 and row (11 - 1) / 4 = 2.5.
    part.SetClipRectangle({20, 11, 41, 30});
    for (OxBitmap* bitmap : {&whole, &part})
        bitmap->StretchBlt({4, 1, 52, 41}, picture, {0, 0, 12, 10}, 200, OxColorOp::Copy);
    for (int y = 11; y <= 30; y++)
        for (int x = 20; x <= 41; x++)
            EXPECT_EQ(part.GetRow(y)[x], whole.GetRow(y)[x]) << x << ", " << y; // steps of 1/4: exact

    // So is one whose edges lie between pixels.
    OxBitmap scrolled(20, 20);
    // 4.75 source pixels over 19 steps are again 1/4 each. Column x reads 2.25 + x / 4, just as
    // column x + 13 of the whole picture does, and row y matches row y + 7. The second pass has no
    // valid position and must leave the result of the first alone.
    for (double left : {2.25, std::nan("")})
        scrolled.StretchBltSmooth({0, 0, 19, 19}, picture, {left, 1.5, left + 4.75, 6.25},
                                  OxBitmap::Stretched::BothWays, 200, OxColorOp::Copy);
    for (int y = 0; y < 20; y++)
        for (int x = 0; x < 20; x++)
            EXPECT_EQ(scrolled.GetRow(y)[x], whole.GetRow(y + 7)[x + 13]) << x << ", " << y;
}

TEST(Bitmap, ChangesWholeImages)
{
    OxBitmap bitmap(3, 3);
    bitmap.Fill(Grey(100));
    bitmap.GetRow(1)[1] = Grey(200);
    bitmap.Blur(1);
    EXPECT_EQ(bitmap.GetRow(1)[1].red, 99);
    EXPECT_EQ(bitmap.GetRow(0)[1].red, 100);
    bitmap.ChangeContrastBrightness(0, 3);
    EXPECT_EQ(bitmap.GetRow(2)[2], Grey(130));
    bitmap.Colorize(OxColor::FromRGB(255, 0, 0));
    EXPECT_EQ(bitmap.GetRow(2)[2], Grey(129)); // grey has no hue to change
    // Unlike Colorize, this also brings in saturation, so grey turns red at nearly the same
    // brightness.
    bitmap.ColorizeWithSaturation(OxColor::FromRGB(255, 0, 0));
    EXPECT_EQ(bitmap.GetRow(2)[2], OxColor::FromRGB(128, 0, 0));
    // A mark in the top left corner shows that the flip swaps rows and keeps columns.
    bitmap.GetRow(0)[0] = Grey(7);
    bitmap.FlipVertical();
    EXPECT_EQ(bitmap.GetRow(2)[0], Grey(7));
    bitmap.Resize(5, 7);
    EXPECT_EQ(bitmap.GetWidth(), 5);
    EXPECT_EQ(bitmap.GetRow(0)[4].red, 126); // two interpolations of 128
}

TEST(Bitmap, ScalingKeepsColorsBesideTransparentPixels)
{
    OxBitmap icon(4, 4), large;
    for (int x = 0; x < 4; x++)
        icon.GetRow(2)[x] = Grey(200);
    large.ScaleFrom(icon, 9, 13);
    int faint = 0;
    for (int y = 0; y < 13; y++)
        for (int x = 0; x < 9; x++)
            if (OxColor color = large.GetRow(y)[x]; color.alpha) {
                // Blending with the colour of transparent neighbours would darken the edges; only
                // alpha may fade.
                EXPECT_NEAR(color.red, 200, 2) << x << " " << y;
                faint += color.alpha < 200;
            }
    // Makes sure that partly transparent pixels did occur, as the check above would prove little
    // without them.
    EXPECT_GT(faint, 0);
}

TEST(AlphaMask, StoresUniformSquaresWithoutMemory)
{
    OxAlphaMask mask;
    mask.SetSize(17, 5);
    // Sectors are 16 pixels wide, so column 16 is the first of the second one.
    ASSERT_EQ(mask.GetSectors().GetCount(), 2);
    mask.SetValue(16, 3, 0);
    // Writing the value a uniform sector already has must not allocate its values.
    EXPECT_FALSE(mask.GetSectors()[1].values);
    for (int x : {1, 2, 15, 16})
        mask.SetValue(x, 3, 5);
    // Row 3, column 0 within the sector: 3 * 16 + 0 = 48.
    EXPECT_EQ(mask.GetSectors()[1].values[48], 5);
    OxBitmap bitmap;
    mask.ToBitmap(bitmap, Grey(9, 127));
    // Mask and colour alpha are multiplied: 127 * 5 / 255 is 2.49, cut to 2.
    EXPECT_EQ(bitmap.GetRow(3)[16], Grey(9, 2));
}

TEST(AlphaMask, GivesWindowsTheirShape)
{
    OxAlphaMask mask;
    mask.SetSize(20, 9);
    EXPECT_TRUE(mask.CreateRegion(100).GetRectangles().IsEmpty());
    for (int y = 0; y < 9; y++)
        for (int x = 0; x < 20; x++)
            mask.SetValue(x, y, x == 5 && y == 3 ? 99 : 100);
    // The threshold itself counts as inside, so only the pixel with 99 is a hole. It splits row 3
    // in two, while equal rows above and below join into one rectangle each, also across the
    // sector border at column 16.
    OxList<OxRectangle> region = mask.CreateRegion(100).GetRectangles();
    ASSERT_EQ(region.GetCount(), 4);
    EXPECT_EQ(region[0], (OxRectangle{0, 0, 19, 2}));
    EXPECT_EQ(region[1], (OxRectangle{0, 3, 4, 3}));
    EXPECT_EQ(region[2], (OxRectangle{6, 3, 19, 3}));
    EXPECT_EQ(region[3], (OxRectangle{0, 4, 19, 8}));
}

TEST(Cursor, HasTwoColoursWhereItIsVisible)
{
    OxCursor cursor;
    auto* image = new OxBitmap(9, 2);
    image->GetRow(0)[0] = Grey(255, 100);
    image->GetRow(0)[8] = Grey(20, 100);
    image->GetRow(1)[1] = Grey(255, 99);
    cursor.Set(image, 3, 1, 100);
    OxCursor::Planes planes = cursor.GetPlanes();
    // One bit per pixel, lowest bit first, with rows filled up to whole bytes: nine pixels take
    // two bytes. Alpha 100 reaches the threshold and 99 does not, and the invisible white pixel
    // must not appear in the light plane either.
    const uint8_t visible[] = {1, 1, 0, 0}, light[] = {1, 0, 0, 0};
    ASSERT_EQ(planes.visible.GetCount(), 4);
    for (int i = 0; i < 4; i++) {
        EXPECT_EQ(planes.visible[i], visible[i]);
        EXPECT_EQ(planes.light[i], light[i]);
    }
}

TEST(SampleScale, ShowsLevels)
{
    EXPECT_EQ(OxScaleSample(OxSampleScale::Square, -0.5), 0.25);
    // About -90.5 dB, just below the bottom of the scale.
    EXPECT_EQ(OxScaleSample(OxSampleScale::Decibels90, 0.00003), 0);
    EXPECT_EQ(OxScaleSample(OxSampleScale::Decibels90, -1), 1);
    // -60 dB is halfway up a scale of 120 dB.
    EXPECT_NEAR(OxScaleSample(OxSampleScale::Decibels120, 0.001), 0.5, 1e-12);
}

TEST(SampleImage, LaysLevelsAlongTime)
{
    OxAudioSample sample;
    sample.Prepare(1, 44100, 1000, true);
    std::fill_n(sample.Channels[0], 500, -0.5f);
    std::fill_n(sample.Channels[0] + 500, 500, 0.25f);
    OxBitmap picture(41, 41);
    for (bool isVertical : {false, true}) {
        // Time runs to the right and level upwards, or time upwards and level to the right when
        // vertical.
        auto isPainted = [&](int time, int level) {
            OxColor pixel = isVertical ? picture.GetRow(40 - time)[level] : picture.GetRow(40 - level)[time];
            return pixel.alpha > 100;
        };
        OxSampleImage image{&sample, {Grey(200)}, OxSampleScale::Linear, isVertical};
        image.Render(picture);
        // Levels -1 to 1 cover pixels 0 to 40, so -0.5 lies at 10 and 0.25 at 25. Times 10 and 30
        // fall into the first and second half of the sample.
        EXPECT_TRUE(isPainted(10, 10) && isPainted(30, 25));
        // In the vertical round this also needs Render to replace the picture left by the
        // horizontal one.
        EXPECT_FALSE(isPainted(10, 25) || isPainted(30, 10));
        image.scale = OxSampleScale::Absolute;
        // With 0 at the bottom and 1 at the top, 0.5 lies at 20 and 0.25 at 10.
        image.levels = {0, 1};
        image.Render(picture);
        EXPECT_TRUE(isPainted(10, 20) && isPainted(30, 10));
    }
}
