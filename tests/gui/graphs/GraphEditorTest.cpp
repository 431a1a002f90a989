/*
 * Sends mouse events to a graph editor in a test window and checks what becomes of its graphs, its
 * zoom, its layers and its labels. The fixture gives the editor one graph of four bars, and some
 * tests add graphs of their own. Places are named as parts of the axes and turned into pixels by
 * the scales of that moment, so the same numbers lead elsewhere after a zoom. Results are read
 * from plain variables the graphs write to, from a log, or from the pixels of a drawn picture.
 */
#include "gui/graphs/GraphEditor.h"
#include "dsp/audiofiles/AudioSample.h"
#include "gui/TestWindow.h"
#include "gui/graphs/AudioImageGraph.h"
#include "gui/graphs/AxisRenderer.h"
#include "gui/graphs/BarGraph.h"
#include "gui/graphs/PositionGraph.h"

#include <algorithm>
#include <cmath>

namespace {
// Keeps its values in a plain array, so that a test can read at once what the mouse has drawn.
struct Bars : OxBarGraph {
    int GetCount() const override { return 4; }
    double GetValue(int index) const override { return values[index]; }
    void SetValue(int index, double value) override { values[index] = value; }
    double values[4] = {};
};

struct GraphEditor : testing::Test {
    GraphEditor()
    {
        // With the axis from -1 to 1, half the height stands for the value 0.
        bars.minimum = -1;
        editor->AddGraph(&bars);
        window.SetClientControl(editor);
        window.RealizeWindow();
    }
    // Parts above 1 give points outside the plot, which the tests use to drag beyond it.
    OxControl::Point At(double x, double y) const // of the whole axes, 0..1
    {
        return {(int)std::lround(editor->GetScaleX(0, 1).ToPixel(x)),
                (int)std::lround(editor->GetScaleY(0, 1).ToPixel(y))};
    }

    TestWindow window;
    Bars bars;
    OxGraphEditor* editor = new OxGraphEditor(&window, "graph");
};

TEST_F(GraphEditor, DrawsBarsWithTheMouse)
{
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(0.1, 0.5));
    // One move crosses all four bars, so those between must be filled in. The end is held at 1
    // first: bars 0 to 3 then rise from 0 to 1, and bar 1 gets 1/3. Rising to the unlimited value
    // 3, it would get 1.
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(0.9, 2)); // quickly, and beyond the plot
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(0.9, 2));
    EXPECT_NEAR(bars.values[0], 0, 0.02);
    EXPECT_NEAR(bars.values[1], 1 / 3.0, 0.02);
    EXPECT_EQ(bars.values[3], 1);
    // The button is up again, so this move must leave bar 3 at 1.
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(0.9, 0));
    // The right button resets a bar instead of drawing it: the pointer is at the bottom, where the
    // axis has -1, yet bar 2 becomes 0.
    window.Mouse(OxSystemEvent::RightButtonDown, *editor, At(0.6, 0));
    EXPECT_EQ(bars.values[2], 0);
    EXPECT_EQ(bars.values[3], 1);
}

TEST_F(GraphEditor, ZoomsIntoWhatIsSelected)
{
    constexpr uint8_t Keys = OxSystemEvent::Ctrl | OxSystemEvent::Shift;
    // Dragged from the upper right to the lower left, so the corners come in reverse order and
    // have to be sorted.
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(0.5, 0.75), Keys);
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(0.25, 0.25), Keys);
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(0.25, 0.25), Keys);
    const OxRectangle& plot = editor->GetPlot();
    EXPECT_NEAR(editor->GetScaleX(0, 1).ToValue(plot.x1), 0.25, 0.01);
    EXPECT_NEAR(editor->GetScaleX(0, 1).ToValue(plot.x2), 0.5, 0.01);
    EXPECT_NEAR(editor->GetScaleY(0, 1).ToValue(plot.y1), 0.75, 0.01);

    // Taken after the first zoom, so this is 0.3 on the axis that now runs from 0.25 to 0.5.
    OxControl::Point point = At(0.3, 0.5); // stays there
    window.Mouse(OxSystemEvent::MouseWheel, *editor, point, 0, 120);
    EXPECT_NEAR(editor->GetScaleX(0, 1).ToValue(point.x), 0.3, 0.01);
    // The right end was 0.5. With 0.3 staying in place, less than 0.48 means that the view has
    // shrunk by more than a tenth.
    EXPECT_LT(editor->GetScaleX(0, 1).ToValue(plot.x2), 0.48);
    // The selection passed over bar 1, and must not have drawn in it.
    EXPECT_EQ(bars.values[1], 0);

    // From here on only the y axis can be zoomed: the wheel leaves the left end exactly as it was
    // and lowers the top.
    editor->SetZoomable(false, true);
    double left = editor->GetScaleX(0, 1).ToValue(plot.x1), top = editor->GetScaleY(0, 1).ToValue(plot.y1);
    window.Mouse(OxSystemEvent::MouseWheel, *editor, point, 0, 120);
    EXPECT_EQ(editor->GetScaleX(0, 1).ToValue(plot.x1), left);
    EXPECT_LT(editor->GetScaleY(0, 1).ToValue(plot.y1), top);
}

// Logs its name to show the order of painting, and sets one pixel in the lower left corner of the
// plot to show the place.
struct Layer : OxGraph {
    Layer(TestLog& log, const char* name) : log(log), name(name) {}
    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override
    {
        log.Add(name);
        drawer.SetPixel({editor.GetPlot().x1, editor.GetPlot().y2}, color);
    }
    static constexpr OxColor color{1, 2, 3};
    TestLog& log;
    const char* name;
};

// The last one lies lowest. An overlay is a control of its own, in which all has the same place.
TEST_F(GraphEditor, PaintsGraphsInLayers)
{
    TestLog log;
    Layer first(log, "first"), overlay(log, "overlay"), second(log, "second"), top(log, "top");
    overlay.isOverlay = top.isOnTop = true;
    for (OxGraph* graph : {&first, &overlay, &second, &top})
        editor->AddGraph(graph);
    TestWindow::Draw(*editor);
    // The overlay is missing, since the editor doesn't paint it itself. The others come in reverse
    // order of adding, but the one on top is last although it was added last.
    EXPECT_EQ(log.Take(), "second first top");
    OxControl& painter = *editor->GetChildren().GetLast();
    OxBitmap picture = TestWindow::Draw(painter);
    EXPECT_EQ(log.Take(), "overlay");
    // The picture begins at the corner of the painter, the plot is given in places of the editor,
    // hence the difference.
    OxControl::Point corner = OxControl::Point{editor->GetPlot().x1, editor->GetPlot().y2} - painter.position;
    EXPECT_EQ(picture.GetRow(corner.y)[corner.x], Layer::color);
}

// It gives way to what graphs say of a drag.
TEST_F(GraphEditor, TellsThePositionOfThePointer)
{
    // Static, so that the lambda can reach it without a capture.
    static double shown;
    editor->showsPosition = true;
    editor->formatPoint = [](const OxGraphEditor&, double x, double) {
        shown = x;
        return OxString("x");
    };
    window.CreateWindow(nullptr, "Graph", false, {}, {400, 300});
    window.RealizeWindow();
    for (double x : {0.25, 0.75, 1.1}) {
        // Cleared in each round. At 1.1 the pointer is beside the plot, and the 0 that stays shows
        // that no position was formatted.
        shown = 0;
        editor->SetMousePosition(At(x, 0.5).x, At(x, 0.5).y);
        TestWindow::Draw(*editor);
        EXPECT_NEAR(shown, x < 1 ? x : 0, 0.01);
    }
}

// Labels have their margins, and a line at the plot.
TEST_F(GraphEditor, LabelsItsAxes)
{
    editor->SetZoomable(false);
    // Each bit switches the labels of one side, so all eight combinations are tried: 5 is below
    // and right.
    for (int sides = 0; sides < 8; sides++) {
        bool below = sides & 1, left = sides & 2, right = sides & 4;
        editor->axisX.hasLabels = below;
        editor->axisY.hasLabels = left;
        editor->axisRight.hasLabels = right;
        window.RealizeWindow();
        const OxRectangle &plot = editor->GetPlot(), &room = editor->clientRect;
        // Compares two truths, so it fails as well when a side without labels has a margin.
        EXPECT_EQ(room.y2 - plot.y2 > 10, below);
        EXPECT_EQ(plot.x1 - room.x1 > 30, left);
        EXPECT_EQ(room.x2 - plot.x2 > 30, right);
        OxBitmap picture = TestWindow::Draw(*editor);
        // Looks for an edge between the last row of the plot and the one below. Three pixels to
        // the side, the line of the other axis doesn't interfere.
        EXPECT_EQ(picture.GetRow(plot.y2)[plot.x1 + 3] != picture.GetRow(plot.y2 + 1)[plot.x1 + 3], below);
        // The left edge has its line even if only the right axis is labelled.
        EXPECT_EQ(picture.GetRow(plot.y1 + 3)[plot.x1] != picture.GetRow(plot.y1 + 3)[plot.x1 - 1],
                  left || right);
    }
}

// Values beyond the axis stand at its end, and can be fetched from there.
TEST_F(GraphEditor, DragsALineToAFrequency)
{
    // The graph holds the decimal logarithm of the frequency. 5 lies below the axis, which begins
    // at 20, so the line is caught at the left end.
    double exponent = std::log10(5);
    OxLineGraphVerticalLogFrequency line(&exponent);
    TestLog log;
    line.OnChange.AddHandler(&log, &TestLog::OnNotify);
    bars.isEnabled = false;
    line.isOverlay = true; // the mouse goes through it
    editor->AddGraph(&line);
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(0, 0.5));
    // The axis spans three decades from 20 to 20000, and a third of it is one decade: 20 * 10 =
    // 200.
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(1 / 3.0, 0.5));
    EXPECT_NEAR(std::pow(10, exponent), 200, 5);
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(1.1, 0.5));
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(1.1, 0.5));
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(0.5, 0.5));
    EXPECT_DOUBLE_EQ(exponent, std::log10(20000));
    // One notice for each of the two moves with the button down. Pressing, releasing and the move
    // afterwards add none.
    EXPECT_EQ(log.Take(), "changed changed");
}

// It looks alike whether a pixel stands for many samples or for less than one. What is too loud for the axis
// shows at its end.
TEST_F(GraphEditor, ShowsTheWaveOfASample)
{
    OxAudioSample sample;
    OxAudioImageGraph wave;
    editor->AddGraph(&wave);
    OxBitmap empty = TestWindow::Draw(*editor);
    // Goes down a column until a pixel differs from the empty picture, and turns that row into a
    // value of the axis.
    auto findLevel = [&](double x) { // the highest that is painted there
        OxBitmap picture = TestWindow::Draw(*editor);
        int column = At(x, 0).x, row = 0;
        while (row < picture.GetHeight() && picture.GetRow(row)[column] == empty.GetRow(row)[column])
            row++;
        return editor->GetScaleY(-1, 1).ToValue(row);
    };
    for (int length : {50, 50000}) {
        sample.Prepare(1, 44100, length, true);
        std::fill_n(sample.Channels[0], length / 2, -0.5f);
        std::fill_n(sample.Channels[0] + length / 2, length / 2, 0.5f);
        // The samples change behind the same pointer, so the source is set anew each time.
        wave.SetSource(&sample);
        EXPECT_NEAR(findLevel(0.2), -0.5, 0.02) << length;
        EXPECT_NEAR(findLevel(0.8), 0.5, 0.02) << length;
    }
    std::fill_n(sample.Channels[0], sample.Length, 1.5f);
    wave.SetSource(&sample);
    EXPECT_NEAR(findLevel(0.2), 1, 0.02);
    // A single sample fills the whole width, so it is found at 0.8 too.
    sample.Prepare(1, 44100, 1, true);
    sample.Channels[0][0] = 0.25f;
    wave.SetSource(&sample);
    EXPECT_NEAR(findLevel(0.8), 0.25, 0.02);
}
} // namespace
