/*
 * Paints the labels of the axes and the grid between them. For each axis, PaintAxis picks a
 * renderer, Render turns the visible part into marks, and PaintGrid draws lines from the same
 * marks, so that labels and lines agree. PaintGrid also stores the values of these lines for
 * snapping, which therefore follows what was last painted. The labels at the right have no part in
 * the grid.
 */
#include "gui/graphs/GraphEditor.h"

#include "gui/graphs/AxisRenderer.h"

#include <algorithm>

namespace {
constexpr OxColorOp Blend = OxColorOp::Alphablend;
constexpr double SmallestRenderedView = 0.1; // renderers have too few marks for less
} // namespace

void OxGraphEditor::PaintAxes(OxDrawer& drawer)
{
    PaintAxis(drawer, OxOrientation::Horizontal);
    PaintAxis(drawer, OxOrientation::Vertical);
    if (axisRight.hasLabels)
        PaintRightLabels(drawer);
    if (!hasAxisLines)
        return;
    OxColor color = drawer.GetColor(OxStdColor::Shape).GetFaded(150);
    if (axisX.hasLabels)
        drawer.FillRectangle({plot.x1, plot.y2, plot.x2, plot.y2}, color, Blend);
    // Ends a pixel above the horizontal line, as the translucent color would otherwise be blended
    // twice in the corner.
    if (axisY.hasLabels || axisRight.hasLabels)
        drawer.FillRectangle({plot.x1, plot.y1, plot.x1, plot.y2 - 1}, color, Blend);
}

void OxGraphEditor::PaintAxis(OxDrawer& drawer, OxOrientation orientation)
{
    bool isVertical = orientation == OxOrientation::Vertical;
    const Axis& axis = isVertical ? axisY : axisX;
    View view = isVertical ? GetViewY() : GetViewX();
    const OxAxisRenderer* renderer = axis.renderer;
    // A renderer of a graph goes before that of the axis, and if several graphs have one, the last
    // in the list wins.
    for (OxGraph* graph : graphs)
        if (const OxAxisRenderer* own = graph->GetGrid(orientation))
            renderer = own;
    // Labels at equal distances take over in a narrow view. PaintGrid then gets no renderer
    // either, and stores no lines to snap to.
    if (view.end - view.start <= SmallestRenderedView)
        renderer = nullptr;

    OxRectangle strip = isVertical ? OxRectangle{clientRect.x1, plot.y1, plot.x1 - ScaleX(4), plot.y2}
                                   : OxRectangle{plot.x1, plot.y2 + 1, plot.x2, clientRect.y2};
    // Needed without labels too, since the grid is made from the marks.
    OxAxisMarks marks = Render(drawer, axis, renderer, orientation, strip, view);
    if (axis.hasLabels) {
        // Beside the vertical axis, the clip reaches over the gap of 4 pixels that the strip
        // leaves before the plot.
        OxClipRestorer clip(drawer,
                            isVertical ? OxRectangle{clientRect.x1, plot.y1, plot.x1 - 1, plot.y2} : strip);
        for (OxAxisMarks::Label& label : marks.labels) {
            if (isVertical)
                label.content.Change().alignment = OxAlignment::Right;
            label.content->Draw(drawer, label.rectangle);
        }
    }
    PaintGrid(drawer, orientation, marks, renderer);
}

void OxGraphEditor::PaintRightLabels(OxDrawer& drawer)
{
    View view = GetViewY();
    const OxAxisRenderer* renderer = axisRight.renderer;
    for (OxGraph* graph : graphs)
        if (const OxAxisRenderer* own = graph->GetRightLabels())
            renderer = own;
    if (view.end - view.start <= SmallestRenderedView)
        renderer = nullptr;
    OxRectangle strip{plot.x2 + ScaleX(4), plot.y1, clientRect.x2, plot.y2};
    OxClipRestorer clip(drawer, strip);
    // The loop keeps the marks alive because labels is a member of the temporary result. A method
    // that returned a reference to them might not.
    for (const OxAxisMarks::Label& label :
         Render(drawer, axisRight, renderer, OxOrientation::Vertical, strip, view).labels)
        label.content->Draw(drawer, label.rectangle);
}

// Without a renderer, labels stand at equal distances.
OxAxisMarks OxGraphEditor::Render(OxDrawer& drawer, const Axis& axis, const OxAxisRenderer* renderer,
                                  OxOrientation orientation, const OxRectangle& strip, View view)
{
    constexpr int LabelGap = 10;
    if (renderer)
        return renderer->Render(drawer, strip, orientation, LabelGap, view.start, view.end);
    OxAxisRenderer evenly;
    int count = orientation == OxOrientation::Vertical ? plot.GetHeight() / ScaleY(axis.labelDistance)
                                                       : plot.GetWidth() / ScaleX(axis.labelDistance);
    // At least one interval, so that the division below is valid and both ends get a label.
    count = std::max(1, count);
    for (int i = 0; i <= count; i++) {
        double position = (double)i / count;
        // With a view of 0.2..0.6 and 5 intervals, the mark at position 0.2 stands for 0.28, which
        // is 28 on an axis of 0..100.
        double value = view.start + (view.end - view.start) * position;
        evenly.AddMark(position, axis.format(axis.min + (axis.max - axis.min) * value));
    }
    // The positions already refer to the visible part, so no view is passed on.
    return evenly.Render(drawer, strip, orientation, LabelGap);
}

void OxGraphEditor::PaintGrid(OxDrawer& drawer, OxOrientation orientation, const OxAxisMarks& marks,
                              const OxAxisRenderer* renderer)
{
    constexpr int Major = 60, Minor = 24; // opacity
    bool isVertical = orientation == OxOrientation::Vertical;
    const Axis &axis = isVertical ? axisY : axisX, &other = isVertical ? axisX : axisY;
    Grid& grid = isVertical ? gridY : gridX;
    grid.lines.Reset();
    OxColor color = drawer.GetColor(OxStdColor::Shape);
    auto drawLine = [&](double position, double value, int opacity) {
        int at = (int)position;
        // The edges of the plot are left out, but their lines are stored below all the same.
        if (isVertical ? at > plot.y1 && at < plot.y2 : at > plot.x1 && at < plot.x2)
            drawer.FillRectangle(isVertical ? OxRectangle{plot.x1 + 1, at, plot.x2, at}
                                            : OxRectangle{at, plot.y1, at, plot.y2 - 1},
                                 color.GetFaded(opacity), Blend);
        if (renderer)
            grid.lines.Add(value);
    };
    // Cells without a renderer are about as wide as high.
    int parts = renderer ? axis.parts : axis.parts * std::max(1, axis.labelDistance / other.labelDistance);
    for (int i = 0; i < marks.labels.GetCount(); i++) {
        const OxAxisMarks::Label& label = marks.labels[i];
        drawLine(label.position, label.value, Major);
        // The first label has none before it to divide from, and a renderer with minor lines of
        // its own brings them in marks.minorLines.
        if (i == 0 || (renderer && renderer->hasMinorLines))
            continue;
        const OxAxisMarks::Label& previous = marks.labels[i - 1];
        // With the initial axes and no renderer, the horizontal one has 4 * (60 / 30) = 8 parts.
        // Part 4 is drawn as a major line because 4 % 4 is 0, the others as minor ones.
        for (int part = 1; part < parts; part++)
            drawLine(previous.position + (label.position - previous.position) * part / parts,
                     previous.value + (label.value - previous.value) * part / parts,
                     part % axis.parts ? Minor : Major);
    }
    for (const OxAxisMarks::Line& line : marks.minorLines)
        drawLine(line.position, line.value, Minor);
}
