/*
 * Checks how drawers turn one request into operations on a target bitmap: shifted by an origin,
 * clipped, split into several image copies, blended, or filled in by a style. Recorder stands at
 * the end of that path and notes the image calls without drawing them, so the tests can compare
 * their number and the last rectangle in target coordinates. The other tests draw for real and
 * read the pixels back. Rectangles include their right and bottom edges throughout.
 */
#include "graphics/Bitmap.h"
#include "graphics/DrawerUsingStyle.h"

#include <gtest/gtest.h>

namespace {
using Point = OxDrawer::Point;

OxColor Grey(int value, int alpha = 255)
{
    return OxColor::FromRGB(value, value, value, alpha);
}

// Records the images that reach it.
struct Recorder : OxDrawerToOxBitmap {
    using OxDrawerToOxBitmap::OxDrawerToOxBitmap;

    void BitBlt(const OxRectangle& to, const OxBitmap&, int, int, uint8_t, OxColorOp) override
    {
        Add("copy", to);
    }
    void StretchBlt(const OxRectangle& to, const OxBitmap&, const OxRectangle&, uint8_t, OxColorOp) override
    {
        Add("stretch", to);
    }
    // Keeps only the last call, so the expectations below also depend on the order in which the
    // parts of an image are drawn.
    void Add(const char* name, const OxRectangle& r)
    {
        calls++;
        last = name;
        rectangle = r;
    }

    int calls = 0;
    std::string last;
    OxRectangle rectangle;
};
} // namespace

TEST(Drawer, SubDrawersMoveEverything)
{
    OxBitmap bitmap(100, 80), image(100, 50);
    Recorder target(&bitmap);
    OxDrawer drawer(&target, 10, 20);
    EXPECT_EQ(drawer.GetWidth(), 90);
    EXPECT_EQ(drawer.GetHeight(), 60);
    EXPECT_EQ(OxDrawer(&target, 10, 20, 50).GetWidth(), 50);
    {
        // Puts the clip rectangle back at the end of the block, on the target as well, which is
        // what the check after the block looks at.
        OxClipRestorer restorer(drawer);
        drawer.SetClipRectangle({0, 0, 5, 5});
        EXPECT_EQ(target.GetClipRectangle(), (OxRectangle{10, 20, 15, 25}));
        // The last pixel inside: {5, 5} lands on x = 15, y = 25 of the bitmap. Its right neighbour
        // is cut off and stays transparent black, although GetPixel reports opaque black there.
        drawer.SetPixel({5, 5}, Grey(50));
        drawer.SetPixel({6, 5}, Grey(50));
        EXPECT_EQ(bitmap.GetRow(25)[15], Grey(50));
        EXPECT_EQ(bitmap.GetRow(25)[16], Grey(0, 0));
        EXPECT_EQ(drawer.GetPixel({6, 5}), Grey(0));
    }
    EXPECT_EQ(target.GetClipRectangle(), bitmap.GetBounds());

    // Tiles of 4 x 4 over 10 x 10 pixels need three columns and three rows. The last tile starts
    // at 8 and is cut to two pixels, so it covers 8 to 9, or 18 to 19 and 28 to 29 on the target.
    drawer.PatBlt({0, 0, 9, 9}, image, {0, 0, 3, 3}, 255, OxColorOp::Copy);
    EXPECT_EQ(target.calls, 9);
    EXPECT_EQ(target.rectangle, (OxRectangle{18, 28, 19, 29}));
    drawer.PatBlt({0, 0, 9, 9}, image, {1, 0, 0, 3}, 255, OxColorOp::Copy); // a tile without width
    EXPECT_EQ(target.calls, 9);

    // The image shrinks to the full width of 41 pixels and 21 rows, which leaves ten rows free
    // above and below: 10 to 30, plus the origin of 20.
    drawer.AlignedStretchBlt({0, 0, 40, 40}, image, {0, 0, 100, 50}, OxStretchFlags::Center, 255,
                             OxColorOp::Copy);
    EXPECT_EQ(target.last, "stretch");
    EXPECT_EQ(target.rectangle, (OxRectangle{10, 30, 50, 50}));
    // Here the area is larger than the image, which is then copied in its own size instead of
    // enlarged. It touches the right edge at 200, or 210 on the target, and the top at 20.
    drawer.AlignedStretchBlt({0, 0, 200, 200}, image, {0, 0, 100, 50},
                             OxStretchFlags::Right | OxStretchFlags::Top, 255, OxColorOp::Copy);
    EXPECT_EQ(target.last, "copy");
    EXPECT_EQ(target.rectangle, (OxRectangle{110, 20, 210, 70}));
}

TEST(Drawer, KeepsTheCornersOfImages)
{
    OxBitmap bitmap(100, 30), frame(40, 40);
    Recorder drawer(&bitmap);
    auto draw = [&](const OxRectangle& to, Point corner, OxBitmapFill middle = OxBitmapFill::Stretch) {
        // Starts anew for each call, so that the result counts the parts of one image only.
        drawer.calls = 0;
        drawer.DrawBitmapFixedCorners(to, frame, {10, 10, 29, 29}, corner, middle, OxBitmapFill::Stretch,
                                      OxBitmapFill::Stretch, 255, OxColorOp::Copy);
        return drawer.calls;
    };
    // Four corners, four sides and the middle. The lower right corner comes last and keeps its 4 x
    // 4 pixels, from 96 to 99 and from 26 to 29.
    EXPECT_EQ(draw({0, 0, 99, 29}, {4, 4}), 9);
    EXPECT_EQ(drawer.rectangle, (OxRectangle{96, 26, 99, 29}));
    EXPECT_EQ(draw({0, 0, 99, 29}, {4, 0}), 3); // the sides and the middle
    EXPECT_EQ(drawer.rectangle, (OxRectangle{96, 0, 99, 29}));
    // The target has the 20 x 20 pixels of the rectangle taken from the frame, so nothing needs
    // stretching and one copy does.
    EXPECT_EQ(draw({0, 0, 19, 19}, {4, 4}), 1); // as it is
    EXPECT_EQ(drawer.last, "copy");
    EXPECT_THROW(draw({0, 0, 99, 29}, {4, 4}, OxBitmapFill::None), OxException);
}

TEST(Drawer, FillsAndGradients)
{
    OxBitmap bitmap(4, 2);
    OxDrawerToOxBitmap drawer(&bitmap);
    drawer.FillRectangle({0, 0, 3, 1}, Grey(255), OxColorOp::Alphablend);
    EXPECT_EQ(bitmap.GetRow(1)[3], Grey(255));
    // One step below opaque takes the blending path: (255 * 1 + 255 * 254) >> 8 is 254, even for
    // white on white. The opaque fill before it arrives without this loss.
    drawer.FillRectangle({0, 0, 0, 0}, Grey(255, 254), OxColorOp::Alphablend);
    EXPECT_EQ(bitmap.GetRow(0)[0], Grey(254));
    drawer.FillRectangleGradient({0, 0, 2, 0}, Grey(0), Grey(255), OxGradientDirection::ToRight,
                                 OxColorOp::Copy);
    // The end colour and the alpha come out as 255 * 255 >> 8 = 254, and the middle as 127 * 255
    // >> 8 = 126.
    const int steps[] = {0, 126, 254};
    for (int x = 0; x < 3; x++)
        EXPECT_EQ(bitmap.GetRow(0)[x], Grey(steps[x], 254));
    drawer.FillRectangleGradientMirrored({3, 0, 3, 1}, Grey(0), Grey(255), OxGradientDirection::Down,
                                         OxColorOp::Copy);
    EXPECT_EQ(bitmap.GetRow(1)[3], Grey(254, 254));
}

// Buffers of windows get images without loss; others by the plain formula. Paletted images work in both.
TEST(Drawer, BlendsImages)
{
    // Entry 0 is transparent but not black, so a blend that ignores its alpha would show. The
    // first index isn't set and is expected to be 0.
    OxColor palette[256] = {Grey(200, 0), Grey(100)};
    OxBitmap image;
    image.CreatePalettedSystemBitmap(2, 1, palette);
    image.GetIndices()[1] = 1;
    for (bool directAccess : {false, true}) {
        OxBitmap bitmap(6, 1, directAccess);
        bitmap.Fill(Grey(50));
        OxDrawerToOxBitmap drawer(&bitmap);
        drawer.BitBlt({0, 0, 1, 0}, image, 0, 0, 255, OxColorOp::Alphablend);
        drawer.PatBlt({2, 0, 3, 0}, image, {0, 0, 1, 0}, 255, OxColorOp::Alphablend);
        drawer.StretchBlt({4, 0, 5, 0}, image, {0, 0, 1, 0}, 255, OxColorOp::Alphablend);
        // Each of the three calls drew a transparent pixel and an opaque one. The plain formula
        // darkens even under the transparent one, 50 * 255 >> 8 = 49, while a window's buffer
        // keeps its 50.
        for (int x = 0; x < 6; x += 2) {
            EXPECT_EQ(bitmap.GetRow(0)[x], Grey(directAccess ? 50 : 49)) << x;
            EXPECT_NEAR(bitmap.GetRow(0)[x + 1].red, 99, 2) << x;
        }
        // Copy takes the pixel with its alpha of 0 and ignores the opacity, which is 0 too.
        drawer.BitBlt({0, 0, 1, 0}, image, 0, 0, 0, OxColorOp::Copy);
        EXPECT_EQ(bitmap.GetRow(0)[0], Grey(200, 0));
    }
}

TEST(Drawer, AsksTheStyleOfItsControl)
{
    // The answers differ from one another, so that a value found in the result tells which call it
    // came from.
    struct Control {
        int GetDrawState() { return 4; }
        int GetFontId() { return 3; }
        bool HasTextShadow() { return true; }
    } control;
    struct Style {
        OxBitmap* GetIcon(int, Control*, int) { return nullptr; }
        OxBitmap* GetBitmap(int, Control*, int) { return nullptr; }
        // The number only travels as a pointer and must not be followed, so this test draws no
        // text.
        OxFont* GetFont(int id, Control*, int) { return (OxFont*)(intptr_t)id; }
        OxColor GetColor(int id, Control*, int state) { return Grey(id * 10 + state); }
        int GetMetric(int index) { return index; }
        int GetTextShadowAlpha(Control*) { return 100; }
        int ScaleX(int size) { return size * 2; }
        int ScaleY(int size) { return size * 3; }
    } style;
    OxDrawerUsingStyle<OxDrawerToOxBitmap, Control, Style> drawer(&control, &style);
    EXPECT_EQ(drawer.GetStateMetric(), 11);
    // From here on the state set on the drawer counts instead of the 4 that the control reports.
    drawer.SetState(5);
    EXPECT_EQ(drawer.GetStateMetric(), 10);
    EXPECT_EQ(drawer.GetColor(OxStdColor::Highlight), Grey(25));
    // Own asks the control for its font and gets 3, while Bold goes to the style with an
    // identifier of its own.
    EXPECT_EQ(drawer.GetFont(OxStdFont::Own), (OxFont*)3);
    EXPECT_EQ(drawer.GetFont(OxStdFont::Bold), (OxFont*)1);

    OxBitmap bitmap(9, 9);
    // The drawer was made without a bitmap and needs one before it draws.
    drawer.SetTarget(&bitmap);
    // The corners are given in reverse order. The outline is blended at full weight, 25 * 255 >> 8
    // = 24, and the inside at weight 50, which gives 4.
    drawer.DrawSelectionRectangle(7, 7, 1, 1, OxStdColor::Highlight);
    EXPECT_EQ(bitmap.GetRow(1)[7].red, 24);
    EXPECT_EQ(bitmap.GetRow(4)[4].red, 25 * 50 >> 8);
}
