#include "gui/controls/BarMeter.h"

#include "core/Rounding.h"

#include <algorithm>

OxBarMeter::OxBarMeter(OxControl* parent, const OxString& id, double min, double max)
    : OxControl(parent, id), min(min), max(max)
{
    Set(OxControlFlag::TabStop, false);
    controlType = OxControlType::NoBackground;
}

void OxBarMeter::Paint(OxDrawer& drawer)
{
    constexpr int OffOpacity = 32;
    DrawLamps(drawer, min, max, drawer.GetColor(OxStdColor::Shape).GetFaded(OffOpacity));
    for (const Range& range : ranges) {
        if (range.from < range.threshold)
            DrawLamps(drawer, range.from, std::min(range.to, range.threshold), drawer.GetColor(range.color));
        if (range.to > range.threshold)
            DrawLamps(drawer, std::max(range.from, range.threshold), range.to,
                      drawer.GetColor(range.highColor));
    }
}

void OxBarMeter::DrawLamps(OxDrawer& drawer, double from, double to, OxColor color)
{
    from = (from - min) / (max - min);
    to = (to - min) / (max - min);
    if (!(from <= to && from <= 1 && to > 0))
        return;
    OxRectangle area = GetClientRect();
    bool isHorizontal = area.GetWidth() > area.GetHeight();
    int pitch = std::max(isHorizontal ? ScaleX(2) : ScaleY(2), 2); // a lamp and the gap of a pixel behind it
    int last = (isHorizontal ? area.x2 - area.x1 : area.y2 - area.y1) / pitch;
    int end = (int)OxRoundHalfUp(std::min(to, 1.0) * last);
    for (int i = (int)OxRoundHalfUp(std::max(from, 0.0) * last); i <= end; i++) {
        OxRectangle lamp = area;
        if (isHorizontal) {
            lamp.x1 += i * pitch;
            lamp.x2 = lamp.x1 + pitch - 2;
        } else {
            lamp.y2 -= i * pitch;
            lamp.y1 = lamp.y2 - pitch + 2;
        }
        drawer.FillRectangle(lamp, color, OxColorOp::Alphablend);
    }
}
