/*
 * Checks how scroll bars, a zoom control and a scroll area turn input into positions, and that
 * these stay within their limits. Calls set a range or page, mouse events or methods move the
 * view, and the result is compared with a value that follows from range, page and step. Windows
 * are realized before mouse events, which need a layout to hit anything.
 */
#include "gui/Panel.h"
#include "gui/TestWindow.h"
#include "gui/controls/Scroller.h"
#include "gui/controls/Zoomer.h"

TEST(ScrollBar, StaysWithinItsRange)
{
    TestWindow window;
    OxScrollBar bar(&window, "bar", OxOrientation::Vertical, 0, 100, 0, 10, 3);
    // Both ends belong to the range, so it has 101 positions, and a page of 10 can start at 101 -
    // 10 = 91 at the latest. A step back of 3 then gives 88.
    bar.GoToEnd();
    EXPECT_EQ(bar.GetPosition(), 91);
    bar.PageForward();
    EXPECT_EQ(bar.GetPosition(), 91);
    bar.StepBack();
    EXPECT_EQ(bar.GetPosition(), 88);
    // A page of 500 is cut to the 101 positions there are. Only 0 is left as a start, so the bar
    // is disabled.
    bar.SetRange(0, 100, 50, 500);
    EXPECT_EQ(bar.GetPage(), 101);
    EXPECT_EQ(bar.GetPosition(), 0);
    EXPECT_FALSE(bar.Is(OxControlFlag::Enabled));

    TestLog log;
    bar.OnNotify.AddHandler(&log, &TestLog::OnNotify);
    bar.size = {10, 100};
    bar.SetRange(0, 100, 50, 10);
    window.RealizeWindow();
    // Wheel turns of positive sign go back: 50 - 3 * 3 = 41.
    window.Mouse(OxSystemEvent::MouseWheel, bar, {5, 5}, 0, 120);
    EXPECT_EQ(bar.GetPosition(), 41); // three steps
    EXPECT_EQ(log.Take(), "changed");
}

// The shortest thumb still reaches the last of many rows.
TEST(ScrollBar, DraggingReachesBothEnds)
{
    TestWindow window;
    OxScrollBar bar(&window, "bar", OxOrientation::Vertical, 0, 9999, 0, 20);
    bar.size = {10, 100};
    window.RealizeWindow();
    int arrow = TestWindow::GetTestStyle().GetScrollBarSizes(bar).arrow;
    // Grabs the thumb just behind the arrow. Of 10000 rows 20 are seen, so the last start is 9980.
    window.Mouse(OxSystemEvent::LeftButtonDown, bar, {5, arrow + 2});
    window.Mouse(OxSystemEvent::MouseMove, bar, {5, 99});
    EXPECT_EQ(bar.GetPosition(), 9980);
    window.Mouse(OxSystemEvent::MouseMove, bar, {5, 0});
    EXPECT_EQ(bar.GetPosition(), 0);
}

TEST(Zoomer, KeepsTheViewWithinTheRange)
{
    TestWindow window;
    OxZoomer zoomer(&window, "zoomer", OxOrientation::Horizontal);
    double start = 0, end = 0;
    zoomer.boundStart = &start;
    zoomer.boundEnd = &end;
    zoomer.ZoomIn();
    EXPECT_NEAR(start, 0.1, 1e-12);
    EXPECT_NEAR(end, 0.9, 1e-12);
    zoomer.ZoomOut();
    EXPECT_NEAR(start, 0, 1e-12);
    EXPECT_NEAR(end, 1, 1e-12);
    zoomer.SetPage(0.25);
    EXPECT_NEAR(start, 0, 1e-12);
    EXPECT_NEAR(end, 0.25, 1e-12);
    // Fifty steps are more than it takes to reach the smallest page, 0.1. The point zoomed at lies
    // near the end and must stay in view.
    for (int i = 0; i < 50; i++)
        zoomer.ZoomInAt(0.95);
    EXPECT_EQ(zoomer.GetPage(), 0.1);
    EXPECT_LE(end, 1);
    EXPECT_GE(0.95, start);
    zoomer.SetView(20, 20, 20, 0);
    EXPECT_EQ(start, 20);
}

TEST(Scroller, MovesItsContents)
{
    TestWindow window;
    auto* scroller = new OxScroller(&window, "scroller", OxScroller::VerticalBar);
    auto* contents = new OxPanel(&scroller->GetContainer(), "contents");
    contents->minimalClientSize = {50, 1000};
    scroller->GetContainer().SetClientControl(contents);
    window.SetClientControl(scroller);
    window.RealizeWindow();
    int top = contents->GetWindowPosition().y;
    window.Mouse(OxSystemEvent::MouseWheel, *scroller, {50, 50}, 0, -120);
    // One notch moves the contents up by three steps of 16 pixels, 48 in all.
    EXPECT_EQ(contents->GetWindowPosition().y, top - 3 * 16);
    EXPECT_GE(contents->size.x, 300); // as wide as what is seen
}
