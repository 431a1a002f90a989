/*
 * Paints a line at a bound value and moves that value with the mouse. A press close to the line
 * starts a drag, mouse moves then write the value through the binding and post OnChange, and a
 * release or the mouse leaving ends it. The dragging flag also decides about the label in Paint
 * and the cursor.
 */
#include "gui/graphs/PositionGraph.h"

#include "gui/graphs/GraphEditor.h"

#include <algorithm>
#include <cmath>

void OxPositionGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    const OxRectangle& plot = editor.GetPlot();
    OxClipRestorer clip(drawer, plot);
    int x = (int)std::lround(GetPixel(editor)), width = editor.ScaleX(1);
    auto drawLine = [&](int left, OxColor color) {
        drawer.FillRectangle({left, plot.y1, left + width - 1, plot.y2}, color, OxColorOp::Alphablend);
    };
    OxColor color = GetColor(drawer);
    drawLine(x, color);
    if (isHighlighted) {
        drawLine(x - width, color.GetFaded(128));
        drawLine(x + width, color.GetFaded(128));
    }
    if (isDragging)
        editor.SetMouseLabel(editor.axisX.format(position.Get()));
}

// A value outside the range shows at its nearer end; the stored value stays as it is.
double OxPositionGraph::GetPixel(const OxGraphEditor& editor) const
{
    Ranges ranges = GetRanges();
    return GetScaleX(editor).ToPixel(std::clamp(position.Get(), ranges.minX, ranges.maxX));
}

bool OxPositionGraph::IsAt(const OxGraphEditor& editor, Point mouse) const
{
    return std::abs(GetPixel(editor) - mouse.x) < editor.ScaleX(4);
}

bool OxPositionGraph::ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    // A miss returns false and leaves the flag cleared, so the moves that follow are ignored.
    if (event.type == OxSystemEvent::LeftButtonDown)
        return isDragging = IsAt(editor, mouse);
    if (!isDragging)
        return false;
    if (event.type == OxSystemEvent::MouseMove) {
        Ranges ranges = GetRanges();
        // The mouse may go past the plot during a drag; the value then stops at the end of the
        // range.
        position.Set(std::clamp(GetScaleX(editor).ToValue(mouse.x), ranges.minX, ranges.maxX));
        OnChange.Post({nullptr, this});
    } else if (event.type == OxSystemEvent::LeftButtonUp || event.type == OxSystemEvent::MouseLeave) {
        isDragging = false;
    } else {
        return false;
    }
    // Needed at the end of a drag too, to take the label away.
    editor.InvalidateGraph(*this);
    return true;
}

int OxPositionGraph::GetCursor(OxGraphEditor& editor, Point mouse)
{
    return isDragging || IsAt(editor, mouse) ? (int)OxStdCursor::ArrowLR : NoCursor;
}
