#include "gui/graphs/AxisRenderer.h"

#include "graphics/DrawerToOxBitmap.h"
#include "gui/TestWindow.h"

#include <cmath>

// Labels keep their distance; what they leave out becomes finer lines.
TEST(AxisRenderer, FitsItsLabels)
{
    constexpr int Gap = 10;
    TestWindow window;
    OxOwnedPointer<OxDrawerToOxBitmap> drawer(window.CreateDrawer());
    OxAxisRendererFrequencyLog axis(std::log10(20), std::log10(20000));
    struct {
        int width, labels, lines;
    } cases[] = {{1000, 10, 18}, {150, 0, 0}, {0, 0, 0}};
    for (auto [width, labels, lines] : cases) {
        OxAxisMarks marks = axis.Render(*drawer, {5, 0, 5 + width, 20}, OxOrientation::Horizontal, Gap);
        if (width == 150) {
            EXPECT_GT(marks.labels.GetCount(), 2);
            EXPECT_EQ(marks.labels.GetCount() + marks.minorLines.GetCount(), 10);
        } else {
            EXPECT_EQ(marks.labels.GetCount(), labels);
            EXPECT_EQ(marks.minorLines.GetCount(), lines);
        }
        for (int i = 1; i < marks.labels.GetCount(); i++)
            EXPECT_GE(marks.labels[i].rectangle.x1 - marks.labels[i - 1].rectangle.x2, Gap);
        if (labels) {
            EXPECT_EQ(marks.labels[0].rectangle.x1, 5);
            EXPECT_EQ(marks.labels.GetLast().rectangle.x2, 5 + width);
        }
    }

    OxAxisRendererVolumedBValues levels(-25, 25, 6, false);
    OxAxisMarks marks = levels.Render(*drawer, {0, 0, 20, 500}, OxOrientation::Vertical, Gap);
    EXPECT_EQ(marks.labels[0].content->GetText(), "-24");
    EXPECT_NEAR(marks.labels[4].position, 250, 1e-9); // 0 dB; upwards
    EXPECT_GT(marks.labels[0].position, marks.labels[1].position);
}
