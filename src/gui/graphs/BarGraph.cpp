/*
 * Paints a row of values as bars and turns mouse strokes into new values. ProcessEvent converts
 * the mouse position to a bar index and a value, Draw writes them through SetValue, and Paint
 * reads them back with GetValue. The events of a stroke are linked by `last`, which a press has to
 * set before moves start from it.
 */
#include "gui/graphs/BarGraph.h"

#include "gui/graphs/GraphEditor.h"

#include <algorithm>
#include <cmath>

void OxBarGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    constexpr OxColorOp Blend = OxColorOp::Alphablend;
    OxClipRestorer clip(drawer, editor.GetPlot());
    OxGraphScale scaleX = GetScaleX(editor), scaleY = GetScaleY(editor);
    OxColor color = GetColor(drawer);
    int count = GetCount(), base = (int)scaleY.ToPixel(baseValue);
    for (int i = 0; i < count; i++) {
        // A bar ends a pixel before the next one; std::max below keeps it one column wide when
        // bars are narrower than a pixel.
        int left = (int)scaleX.ToPixel((double)i / count), next = (int)scaleX.ToPixel((i + 1.0) / count);
        int y = (int)scaleY.ToPixel(GetValue(i));
        OxRectangle bar{left, std::min(y, base), std::max(left, next - 1), std::max(y, base)};
        drawer.FillRectangle(bar, color.GetFaded(i % 2 ? 80 : 100), Blend);
        if (isEnabled && bar.GetWidth() > 2)
            drawer.Rectangle(bar, color, Blend);
    }
}

bool OxBarGraph::ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    bool isMove = event.type == OxSystemEvent::MouseMove;
    bool draws = event.type == OxSystemEvent::LeftButtonDown ||
                 event.type == OxSystemEvent::LeftDoubleClick ||
                 (isMove && editor.Is(OxControlFlag::LeftDown));
    bool resets =
        event.type == OxSystemEvent::RightButtonDown || (isMove && editor.Is(OxControlFlag::RightDown));
    if (GetCount() <= 0 || !(draws || resets))
        return false;
    double value = draws ? std::clamp(GetScaleY(editor).ToValue(mouse.y), minimum, maximum) : baseValue;
    // Left of the plot floor gives -1, where a cast would give bar 0. Draw skips indices out of
    // range.
    Stroke stroke{(int)std::floor(GetScaleX(editor).ToValue(mouse.x) * GetCount()), value};
    Draw(isMove ? last : stroke, stroke);
    last = stroke;
    editor.Invalidate();
    return true;
}

// Also the bars that a quick pointer has left out.
void OxBarGraph::Draw(Stroke from, Stroke to)
{
    // The bar at `from` was set by the previous event, so a stroke from bar 2 at 0 to bar 5 at 0.9
    // sets bars 3, 4 and 5 to 0.3, 0.6 and 0.9.
    int step = from.index <= to.index ? 1 : -1, distance = std::abs(to.index - from.index);
    for (int i = distance ? 1 : 0; i <= distance; i++) {
        int index = from.index + i * step;
        if (index < 0 || index >= GetCount())
            continue;
        SetValue(index, distance ? from.value + (to.value - from.value) * i / distance : to.value);
        OnItem.Post({{nullptr, this}, index});
    }
}
