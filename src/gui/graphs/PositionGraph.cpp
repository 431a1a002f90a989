#include "gui/graphs/PositionGraph.h"

#include "gui/graphs/GraphEditor.h"

#include <algorithm>
#include <cmath>

void OxPositionGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    const OxRectangle& plot = editor.GetPlot();
    OxClipRestorer clip(drawer, plot);
    int x = (int)std::lround(GetScaleX(editor).ToPixel(position.Get())), width = editor.ScaleX(1);
    drawer.FillRectangle({x, plot.y1, x + width - 1, plot.y2}, GetColor(drawer), OxColorOp::Alphablend);
    if (isDragging)
        editor.SetMouseLabel(editor.axisX.format(position.Get()));
}

bool OxPositionGraph::IsAt(const OxGraphEditor& editor, Point mouse) const
{
    return std::abs(GetScaleX(editor).ToPixel(position.Get()) - mouse.x) < editor.ScaleX(4);
}

bool OxPositionGraph::ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    if (event.type == OxSystemEvent::LeftButtonDown)
        return isDragging = IsAt(editor, mouse);
    if (!isDragging)
        return false;
    if (event.type == OxSystemEvent::MouseMove) {
        position.Set(std::clamp(GetScaleX(editor).ToValue(mouse.x), 0.0, 1.0));
        OnChange.Post({nullptr, this});
    } else if (event.type == OxSystemEvent::LeftButtonUp || event.type == OxSystemEvent::MouseLeave) {
        isDragging = false;
    } else {
        return false;
    }
    editor.Invalidate();
    return true;
}

int OxPositionGraph::GetCursor(OxGraphEditor& editor, Point mouse)
{
    return isDragging || IsAt(editor, mouse) ? (int)OxStdCursor::ArrowLR : NoCursor;
}
