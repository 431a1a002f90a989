/*
 * Draws known pixel patterns through device contexts, regions and system bitmaps and reads them
 * back from memory. A Surface selects its bitmap into its context, so what the context draws shows
 * up in the bitmap without being copied back. Window stands in for a screen window by storing the
 * pixels handed to it, and errors are compared as pairs of message and code.
 */
#include "graphics/Bitmap.h"
#include "graphics/Win32DC.h"

#include <gtest/gtest.h>

namespace {
OxColor Grey(int value, int alpha = 255)
{
    return OxColor::FromRGB(value, value, value, alpha);
}

template <class Call>
std::pair<OxString, int> GetError(Call call)
{
    try {
        call();
    } catch (const OxException& error) {
        return {error.message, error.code};
    }
    // The code -1 differs from the expected codes 0 and 768, so a call that throws nothing can't
    // pass for one that fails.
    return {"", -1};
}

// A bitmap as both sides see it.
struct Surface {
    Surface(int width, int height) : bitmap(width, height, true)
    {
        dc.CreateCompatibleWithDesktop();
        dc.SelectObject(bitmap.GetSystemBitmap());
    }

    OxBitmap bitmap;
    OxWin32DC dc;
};

struct Window : platform::WindowSurface {
    bool PutPixels(int x, int y, int width, int height, const void* pixels, int rowLength) override
    {
        // One index runs over the area: with a width of 4, i = 6 is row 1, column 2. The row
        // length counts pixels, not bytes, and may exceed the width.
        for (int i = 0; i < width * height; i++)
            shown.GetRow(y + i / width)[x + i % width] =
                ((const OxColor*)pixels)[i / width * rowLength + i % width];
        return isOpen;
    }

    OxBitmap shown{20, 20};
    bool isOpen = true;
};

bool Contains(const OxWin32Region& region, int x, int y)
{
    // Rectangles of a region must not overlap: a point found in two of them is reported and counts
    // as outside.
    int count = 0;
    for (const OxRectangle& r : region.GetRectangles())
        count += r.Contains(x, y);
    EXPECT_LE(count, 1) << x << ", " << y;
    return count == 1;
}
} // namespace

TEST(SysBitmap, LivesAsLongAsItIsSelected)
{
    OxWin32DC dc, copy;
    dc.CreateCompatibleWithDesktop();
    // Copies of a context share their state, so bitmaps selected into dc later are read through
    // copy.
    copy = dc;
    Surface target(2, 1);
    OxSysBitmap first = OxCreateDIBSection(2, 1);
    first.GetPixels()[1] = Grey(7);
    dc.SelectObject(first);
    {
        // The bitmap goes out of scope right after being selected, so the context has to keep its
        // pixels alive.
        OxBitmap second(2, 1);
        second.Fill(Grey(9));
        dc.SelectObject(second.GetSystemBitmap());
    }
    target.dc.BitBlt(0, 0, 2, 1, copy, 0, 0);
    EXPECT_EQ(target.bitmap.GetPixels()[1], Grey(9));
    dc.RestoreObject(first); // not the present one
    target.dc.BitBlt(0, 0, 2, 1, copy, 0, 0);
    EXPECT_EQ(target.bitmap.GetPixels()[1], Grey(9));
}

TEST(SysBitmap, ReadsAndWritesRowsOfOthers)
{
    // Two rows of two pixels, 3 bytes each: the 6 bytes are padded to 8. Pixel 2 begins the second
    // row, and its bytes 7, 8, 9 are blue, green and red.
    const uint8_t rows[] = {1, 2, 3, 4, 5, 6, 0, 0, 7, 8, 9, 10, 11, 12, 0, 0};
    OxSysBitmap bitmap = OxCreateDIBSectionFrom(2, 2, rows, 3);
    EXPECT_EQ(bitmap.GetPixels()[2], OxColor::FromRGB(9, 8, 7, 0));
    OxList<uint8_t> back = OxReadSystemBitmapPixels(bitmap, 3);
    ASSERT_EQ(back.GetCount(), (int)sizeof rows);
    EXPECT_EQ(std::memcmp(back.GetData(), rows, sizeof rows), 0);

    OxBitmap copy;
    EXPECT_TRUE(copy.LoadFromSystemBitmap(bitmap));
    EXPECT_EQ(copy.GetRow(1)[0], OxColor::FromRGB(9, 8, 7, 255)); // rows without opacity are opaque
    copy.GetRow(1)[0].alpha = 1;
    copy.GetRow(0)[0].alpha = 0;
    // Source and target are the same bitmap here. The zero opacity is kept because other pixels
    // have some, unlike above, where every value was zero.
    EXPECT_TRUE(copy.LoadFromSystemBitmap(copy.GetSystemBitmap()));
    EXPECT_EQ(copy.GetRow(0)[0].alpha, 0);
    // A failed load returns false and also drops the earlier contents.
    EXPECT_FALSE(copy.LoadFromSystemBitmap(OxSysBitmap()));
    EXPECT_TRUE(copy.IsEmpty());
    EXPECT_FALSE(OxCreateDIBSection(1 << 20, 1 << 20));
}

TEST(Win32DC, CopiesToWindows)
{
    Surface buffer(10, 10);
    for (int i = 0; i < 100; i++)
        buffer.bitmap.GetPixels()[i] = Grey(i + 1);
    Window window;
    OxWin32DC dc;
    dc.AttachToWindow(&window);
    // The region covers the window except for a hole of 2 x 2 pixels at columns and rows 4 to 5.
    // Both ends of a stretch belong to it.
    OxWin32Region clip({0, 0, 19, 3});
    for (int y : {4, 5}) {
        clip.AddStretch(0, 3, y);
        clip.AddStretch(6, 19, y);
    }
    for (int y = 6; y < 20; y++)
        clip.AddStretch(0, 19, y);
    dc.SelectClipRegion(clip);
    dc.BitBlt(2, 3, 15, 15, buffer.dc, 1, 0); // more than there is
    for (int y = 0; y < 20; y++)
        for (int x = 0; x < 20; x++) {
            // Source column 1 lands on column 2, so 9 columns and 10 rows remain of the 15 asked
            // for. Pixel (x, y) shows source pixel (x - 1, y - 3), whose grey is (y - 3) * 10 + x.
            // With the lowest bit set, 4 and 5 both become 5, which picks out the hole.
            bool isShown = x >= 2 && x < 11 && y >= 3 && y < 13 && !((x | 1) == 5 && (y | 1) == 5);
            EXPECT_EQ(window.shown.GetRow(y)[x], isShown ? Grey((y - 3) * 10 + x) : Grey(0, 0))
                << x << ", " << y;
        }

    // The window now reports failure from PutPixels, which the context must turn into an
    // exception.
    window.isOpen = false;
    EXPECT_EQ(GetError([&] { dc.BitBlt(0, 0, 1, 1, buffer.dc, 0, 0); }),
              std::pair(OxString("GDI operation error."), 768));
}

TEST(Win32DC, BlendsAndRepeats)
{
    Surface image(4, 4);
    for (int i = 0; i < 16; i++)
        image.bitmap.GetPixels()[i] = Grey(i * 10 + 10);
    OxRectangle whole{0, 0, 3, 3}, to{1, 1, 10, 10};
    struct Case {
        void (OxWin32DC::*blend)(const OxRectangle&, const OxWin32DC&, const OxRectangle&, uint8_t);
        int right, below; // of the last row and column: pixel of the image
    };
    // The target is 10 pixels wide and high. Its last pixel, index 9, shows image pixel 3 when
    // stretched and 9 % 4 = 1 when repeated. Repeating along X only thus gives (3 * 4 + 1) * 10 +
    // 10 = 140.
    for (const Case& c :
         {Case{&OxWin32DC::AlphaBlend, 3, 3}, Case{&OxWin32DC::AlphaBlendRepeatX, 1, 3},
          Case{&OxWin32DC::AlphaBlendRepeatY, 3, 1}, Case{&OxWin32DC::AlphaBlendRepeat, 1, 1}}) {
        Surface target(12, 12);
        // Clipping starts at column 2, so column 1 stays empty although the target rectangle
        // includes it.
        target.dc.SelectClipRegion(OxWin32Region({2, 0, 11, 11}));
        (target.dc.*c.blend)(to, image.dc, whole, 255);
        EXPECT_NEAR(target.bitmap.GetRow(10)[10].red, (c.below * 4 + c.right) * 10 + 10, 1);
        EXPECT_EQ(target.bitmap.GetRow(10)[11], Grey(0, 0));
        EXPECT_EQ(target.bitmap.GetRow(10)[1], Grey(0, 0));
        // The next rectangle ends at column 4, before its left edge 5. Such an empty target must
        // change no pixel and raise no error.
        OxBitmap before = target.bitmap;
        (target.dc.*c.blend)({5, 5, 4, 9}, image.dc, whole, 255);
        EXPECT_EQ(std::memcmp(before.GetPixels(), target.bitmap.GetPixels(), 12 * 12 * 4), 0);
    }
}

TEST(Win32DC, RefusesWhatIsNotThere)
{
    Surface surface(2, 2);
    OxWin32DC empty, memory;
    memory.CreateCompatible(surface.dc);
    struct Case {
        std::pair<OxString, int> error;
        const char* message;
        int code;
    };
    // The list is built from first to last on the same contexts, so memory must remain usable
    // after its first refused call. It has no bitmap selected, which is why copying from it fails.
    for (const Case& c :
         {Case{GetError([&] { memory.CreateCompatible(empty); }), "Could not close a device context.", 0},
          Case{GetError([&] { empty.AttachToWindow(nullptr); }), "Could create device context for a window.",
               0},
          Case{GetError([&] { memory.SelectObject(OxSysBitmap()); }),
               "Not initialized GDI object specified to select.", 0},
          Case{GetError([&] { memory.SelectClipRegion(OxWin32Region()); }),
               "Not initialized clipping region specified to select.", 0},
          Case{GetError([&] { surface.dc.BitBlt(0, 0, 1, 1, memory, 0, 0); }), "GDI operation error.", 768},
          Case{GetError([&] { OxWin32Region({0, 0, 40000, 1}); }), "Could not create rectangular region.",
               0}}) {
        EXPECT_EQ(c.error.first, OxString(c.message));
        EXPECT_EQ(c.error.second, c.code) << c.message;
    }
}

TEST(Win32Region, IsAnEllipse)
{
    OxWin32Region disc({0, 0, 9, 5}, false);
    // Just the upper half is listed; min(y, 5 - y) mirrors it, so row 5 is compared with row 0 and
    // row 3 with row 2.
    const char* const rows[] = {"..######..", ".########.", "##########"};
    for (int y = 0; y < 6; y++)
        for (int x = 0; x < 10; x++)
            EXPECT_EQ(Contains(disc, x, y), rows[std::min(y, 5 - y)][x] == '#') << x << ", " << y;
}
