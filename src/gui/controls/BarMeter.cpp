#include "gui/controls/BarMeter.h"

#include "core/Rounding.h"
#include "gui/controls/Button.h"

#include <algorithm>

OxBarMeter::OxBarMeter(OxControl* parent, const OxString& id, double min, double max)
    : OxControl(parent, id), min(min), max(max)
{
    Set(OxControlFlag::TabStop, false);
    controlType = OxControlType::NoBackground;
}

OxButton* OxBarMeter::AddCaption(OxLayoutSide::Direction side, int length, OxStdFont captionFont)
{
    auto* caption = new OxButton(this, "text", OxContentDataRef::FromLabel(OxString()), this,
                                 &OxBarMeter::OnCaptionClick);
    caption->SetButtonLook(false);
    caption->font = captionFont;
    bool isBeside = side == OxLayoutSide::Left || side == OxLayoutSide::Right;
    (isBeside ? caption->minimalClientSize.x : caption->minimalClientSize.y) = length;
    (new OxLayoutSide(this, side))->Add(caption);
    return caption;
}

void OxBarMeter::Paint(OxDrawer& drawer)
{
    constexpr int OffOpacity = 32;
    DrawLamps(drawer, min, max, drawer.GetColor(OxStdColor::Shape).GetFaded(OffOpacity));
    for (const Range& range : ranges) {
        if (!range.enabled)
            continue;
        double from = range.from.Get(), to = range.to.Get();
        if (from < range.threshold)
            DrawLamps(drawer, from, std::min(to, range.threshold),
                      range.ownColor.alpha ? range.ownColor : drawer.GetColor(range.color));
        if (to > range.threshold)
            DrawLamps(drawer, std::max(from, range.threshold), to,
                      range.ownHighColor.alpha ? range.ownHighColor : drawer.GetColor(range.highColor));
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
    int step = std::max(isHorizontal ? ScaleX(pitch) : ScaleY(pitch), 2);
    int last = (isHorizontal ? area.x2 - area.x1 : area.y2 - area.y1) / step;
    int end = (int)OxRoundHalfUp(std::min(to, 1.0) * last);
    for (int i = (int)OxRoundHalfUp(std::max(from, 0.0) * last); i <= end; i++) {
        OxRectangle lamp = area;
        if (isHorizontal) {
            lamp.x1 += i * step;
            lamp.x2 = lamp.x1 + step - 2;
        } else {
            lamp.y2 -= i * step;
            lamp.y1 = lamp.y2 - step + 2;
        }
        DrawLamp(drawer, lamp, color, isHorizontal);
    }
}

void OxBarMeter::DrawLamp(OxDrawer& drawer, const OxRectangle& lamp, OxColor color, bool isHorizontal) const
{
    if (pitch <= 2) {
        drawer.FillRectangle(lamp, color, OxColorOp::Alphablend);
        return;
    }
    OxColor shade = color.GetShade(64);
    if (isHorizontal || pitch != 4) {
        drawer.FillRectangleGradient(lamp, color, shade,
                                     isHorizontal ? OxGradientDirection::ToRight : OxGradientDirection::Down,
                                     OxColorOp::Alphablend);
        return;
    }
    int edge = lamp.GetHeight() / 3; // three rows can't show a gradient
    drawer.FillRectangle({lamp.x1, lamp.y1, lamp.x2, lamp.y1 + edge - 1}, shade, OxColorOp::Alphablend);
    drawer.FillRectangle({lamp.x1, lamp.y1 + edge, lamp.x2, lamp.y2 - edge}, color, OxColorOp::Alphablend);
    drawer.FillRectangle({lamp.x1, lamp.y2 - edge + 1, lamp.x2, lamp.y2}, shade, OxColorOp::Alphablend);
}
