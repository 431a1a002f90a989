/*
 * Draws a meter after changes to its level, pitch and range. The range holds a pointer to the
 * test's own variable, so a new drawing shows a new level without any call to the meter.
 */
#include "gui/controls/BarMeter.h"
#include "gui/TestWindow.h"
#include "gui/controls/Button.h"

TEST(BarMeter, ShowsTheLevelsOfItsOwner)
{
    TestWindow window;
    TestLog log;
    double level = 0.5;
    OxBarMeter meter(&window, "meter");
    meter.size = {120, 10};
    meter.ranges.Add({0, &level});
    meter.ranges[0].ownColor = OxColor::FromRGB(255, 0, 0);
    meter.OnNotify.AddHandler(&log, &TestLog::OnNotify);
    OxButton* caption = meter.AddCaption(OxLayoutSide::Right, 20);
    window.RealizeWindow();
    window.Click(*caption, {5, 5});
    EXPECT_EQ(log.Take(), "changed");

    // Draws afresh on each call. Column 70 lies beyond half the width and within nine tenths of
    // it.
    auto isLit = [&](int x) { return TestWindow::Draw(meter).GetRow(5)[x].red > 250; };
    EXPECT_TRUE(isLit(30));
    EXPECT_FALSE(isLit(31)); // between two lamps
    EXPECT_FALSE(isLit(70));
    level = 0.9;
    EXPECT_TRUE(isLit(70));
    meter.pitch = 10;
    EXPECT_TRUE(isLit(70));
    EXPECT_FALSE(isLit(75)); // in the shade
    meter.ranges[0].enabled = false;
    EXPECT_FALSE(isLit(70));
}
