/*
 * Paints a banner from the outside in: optional lines at the four edges, a gradient in the area
 * that they leave, and the content of the static control on top. Colours are worked out at each
 * painting, either from the style through the drawer or from a fixed colour that replaces it.
 */
#include "gui/controls/PanelGradient.h"

#include <algorithm>

namespace {

OxColor GetColor(OxDrawer& drawer, const OxPanelGradient::Shade& shade)
{
    if (shade.color.alpha)
        return shade.color;
    OxColor color = drawer.GetColor(OxStdColor(shade.styleColor));
    // Channels stop at 255: a brightness of 1.5 turns 100 into 150, but 200 into 255 instead of
    // 300.
    auto scale = [&](int channel) { return (int)std::min(channel * shade.brightness, 255.0); };
    return OxColor::FromRGB(scale(color.red), scale(color.green), scale(color.blue), color.alpha);
}

} // namespace

OxPanelGradient::OxPanelGradient(OxControl* parent, const OxString& id, const OxContentDataRef& content)
    : OxStatic(parent, id, content, true)
{
    controlType = OxControlType::NoBackground;
}

OxPanelGradient::OxPanelGradient(OxControl* parent, const OxString& id, const OxContentDataRef& content,
                                 OxColor topColor, OxColor bottomColor, int borders)
    : OxPanelGradient(parent, id, content)
{
    top.color = topColor;
    bottom.color = bottomColor;
    OxContentData& data = this->content.Change();
    // No colour of the style, so that the white below counts.
    data.textColorIndex = OxStdColor(-1);
    data.textColor = OxColor::FromRGB(255, 255, 255);
    if (borders)
        data.SetBorders(borders, borders);
}

void OxPanelGradient::Paint(OxDrawer& drawer)
{
    OxRectangle area = clientRect;
    // Each line drawn moves its side inwards, so that later lines and the gradient do not blend
    // over it at the corners. With all four, columns 0 to 99 shrink to 1 to 98 for the gradient; a
    // line without a colour takes no room.
    auto drawLine = [&](const Shade& shade, OxRectangle line, int& side, int step) {
        if (shade.styleColor < 0 && !shade.color.alpha)
            return;
        drawer.FillRectangle(line, GetColor(drawer, shade), OxColorOp::Alphablend);
        side += step;
    };
    drawLine(leftLine, {area.x1, area.y1, area.x1, area.y2}, area.x1, 1);
    drawLine(topLine, {area.x1, area.y1, area.x2, area.y1}, area.y1, 1);
    drawLine(rightLine, {area.x2, area.y1, area.x2, area.y2}, area.x2, -1);
    drawLine(bottomLine, {area.x1, area.y2, area.x2, area.y2}, area.y2, -1);
    drawer.FillRectangleGradient(area, GetColor(drawer, top).WithAlpha(255),
                                 GetColor(drawer, bottom).WithAlpha(255), OxGradientDirection::Down,
                                 OxColorOp::Alphablend);
    OxStatic::Paint(drawer);
}

bool OxPanelGradient::ProcessEvent(const OxSystemEvent& event)
{
    // The press is announced and still goes on to the base class.
    if (event.type == OxSystemEvent::LeftButtonDown)
        PostNotify();
    return OxStatic::ProcessEvent(event);
}
