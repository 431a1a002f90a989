/*
 * Runs OxRenderer on a small tree of stub controls and reads the result from one 60 x 40 window
 * bitmap. Each stub answers the renderer from plain fields, so a test changes geometry or state by
 * assigning them before the next call. The window outlives the tests, so the fixture refills it
 * with grey 1, which also marks pixels nothing has drawn on.
 */
#include "graphics/Renderer.h"
#include "graphics/DrawerToOxBitmap.h"

#include <gtest/gtest.h>

namespace {
OxColor Grey(int value, int alpha = 255)
{
    return OxColor::FromRGB(value, value, value, alpha);
}

OxBitmap window(60, 40, true);
OxDrawerToOxBitmap windowDrawer(&window);

// Fills its inside with a colour, and its top left pixel as a frame.
struct Control : OxRenderedControl {
    Control(Control* parent, Point position, Point size, OxColor color)
        : parent(parent), position(position), size(size), color(color)
    {
    }

    OxRenderedControl* GetParent() override { return parent; }
    Point GetParentPosition() override { return position; }
    // The topmost control is at the window's origin whatever its position says; offsets add up
    // below it, so knob starts at (10 + 3, 5 + 2) = (13, 7).
    Point GetWindowPosition() override { return parent ? parent->GetWindowPosition() + position : Point(); }
    Point GetCurrentSize() override { return size; }
    bool IsCollapsed() override { return isCollapsed; }
    bool IsWindow() override { return isWindow; }
    bool HasPicture() override { return hasPicture; }
    OxDrawerToOxBitmap* CreateDrawer() override { return new OxDrawerToOxBitmap; }
    OxDrawer& GetWindowDrawer() override { return windowDrawer; }
    void PaintFrame(OxDrawer& drawer) override
    {
        pictureWidth = drawer.GetWidth();
        drawer.FillRectangle({0, 0, 0, 0}, Grey(200), OxColorOp::Copy);
    }
    void Paint(OxDrawer& drawer) override
    {
        drawer.FillRectangle({1, 0, 99, 99}, color, OxColorOp::Alphablend);
    }
    OxRectangle GetPending() { return pendingRect; }

    Control* parent;
    Point position, size;
    OxColor color;
    bool isCollapsed = false, isWindow = false, hasPicture = true;
    int pictureWidth = 0;
};

struct Renderer : testing::Test {
    Renderer()
    {
        window.Fill(Grey(1));
        group.hasPicture = false;
    }

    Control root{nullptr, {0, 0}, {50, 30}, Grey(100)};
    Control group{&root, {10, 5}, {30, 20}, Grey(0)};
    Control knob{&group, {3, 2}, {8, 8}, Grey(255, 128)};
};
} // namespace

TEST_F(Renderer, CollectsWhatIsToBePainted)
{
    EXPECT_TRUE(OxRenderer::Invalidate(knob, {0, 0, 3, 3}));
    // False because the area is already covered by the pending one; the next call reaches column 5
    // and widens it.
    EXPECT_FALSE(OxRenderer::Invalidate(knob, {1, 1, 3, 3}));
    EXPECT_TRUE(OxRenderer::Invalidate(knob, {2, 2, 5, 3}));
    EXPECT_EQ(knob.GetPending(), (OxRectangle{0, 0, 5, 3}));
    EXPECT_TRUE(root.GetPending().IsEmpty());

    // Without a picture of its own it is painted by the one above, as far as that reaches.
    EXPECT_TRUE(OxRenderer::Invalidate(group, {5, 5, 80, 6}));
    EXPECT_EQ(group.GetPending(), (OxRectangle{5, 5, 80, 6}));
    // Moved by the group's position (10, 5), the right edge would be 90, but it is cut at root's
    // last column 49. The group's own record stays uncut.
    EXPECT_EQ(root.GetPending(), (OxRectangle{15, 10, 49, 11}));
}

TEST_F(Renderer, PaintsChildrenOverTheirGround)
{
    OxRenderer::RenderControl(root, {0, 0, 49, 29});
    OxRenderer::RenderControl(group, {0, 0, 29, 19});
    for (int i = 0; i < 2; i++) // the same again, since the ground keeps its own picture
        OxRenderer::RenderControl(knob, {1, 1, 4, 9});
    // This gives 177. Blending the second pass over the first instead of the ground would give
    // 215.
    int blended = (255 * 128 + 100 * 127) >> 8;
    // Knob's area covers window columns 14 to 17 and rows 8 to 14: row 9 of the request lies
    // beyond its height of 8. Group has no picture, so its grey 0 appears nowhere.
    struct {
        int x, y, expected;
    } const cases[] = {{0, 0, 200},       {10, 5, 100},  {13, 8, 100},  {14, 7, 100},  {14, 8, blended},
                       {17, 14, blended}, {18, 14, 100}, {17, 15, 100}, {49, 29, 100}, {50, 29, 1}};
    for (const auto& c : cases)
        EXPECT_EQ(window.GetRow(c.y)[c.x], Grey(c.expected)) << c.x << ", " << c.y;
}

TEST_F(Renderer, FollowsSizeAndCollapse)
{
    knob.size = {4, 2};
    knob.isCollapsed = true;
    OxRenderer::RenderControl(knob, {0, 0, 3, 1}); // nothing was painted below it: black
    EXPECT_EQ(knob.pictureWidth, 4);
    EXPECT_EQ(window.GetRow(7)[13], Grey(200));
    // Collapsed, the control still gets its frame but not its inside, which would have blended to
    // 127 over black.
    EXPECT_EQ(window.GetRow(7)[14], Grey(0));
    OxRenderer::ReleaseBackBuffer(knob);
    knob.size = {6, 2};
    knob.isCollapsed = false;
    OxRenderer::RenderControl(knob, {0, 0, 5, 1});
    EXPECT_EQ(knob.pictureWidth, 6);
    EXPECT_EQ(window.GetRow(7)[18], Grey(127));
}
