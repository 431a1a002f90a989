#include "gui/styles/ColorEditorField.h"

#include "graphics/Drawer.h"

OxColorEditorField::OxColorEditorField(OxControl* parent, const OxString& id)
    : OxControl(parent, id), square(Side, Side), stripPicture(StripWidth, Side)
{
    controlType = OxControlType::NoBackground;
    Set(OxControlFlag::TabStop, false);
    Render();
}

void OxColorEditorField::SetColor(OxColor color)
{
    uint8_t hue, saturation, value;
    color.GetHSV(hue, saturation, value);
    hsv[Value] = value;
    if (value > 0)
        hsv[Saturation] = saturation;
    if (value > 0 && saturation > 0)
        hsv[Hue] = hue;
    Actualise();
}

void OxColorEditorField::SetStripComponent(Component component)
{
    strip = component;
    Actualise();
}

void OxColorEditorField::Actualise()
{
    Render();
    Invalidate();
}

void OxColorEditorField::Render()
{
    int shown[] = {hsv[Hue], hsv[Saturation], hsv[Value]};
    int &x = shown[GetXComponent()], &y = shown[GetYComponent()];
    for (y = 0; y < Side; y++)
        for (x = 0; x < Side; x++)
            square.GetRow(Side - 1 - y)[x] = OxColor::FromHSV(shown[Hue], shown[Saturation], shown[Value]);
    square.ReleasePremultipliedCopy();

    // Hues are shown in full colour, since that is what they are told apart by.
    int full[] = {0, 255, 255}, current[] = {hsv[Hue], hsv[Saturation], hsv[Value]};
    int(&row)[ComponentCount] = strip == Hue ? full : current;
    for (row[strip] = 0; row[strip] < Side; row[strip]++)
        std::fill_n(stripPicture.GetRow(Side - 1 - row[strip]), StripWidth,
                    OxColor::FromHSV(row[Hue], row[Saturation], row[Value]));
    stripPicture.ReleasePremultipliedCopy();
}

void OxColorEditorField::GetContentSize(int& width, int& height)
{
    width = Side + Gap + StripWidth + Gap;
    height = Side;
}

void OxColorEditorField::Paint(OxDrawer& drawer)
{
    constexpr OxColorOp blend = OxColorOp::Alphablend;
    int left = contentRect.x1, top = contentRect.y1;
    drawer.BitBlt({left, top, left + Side - 1, top + Side - 1}, square, 0, 0, 255, OxColorOp::Copy);
    int x = hsv[GetXComponent()], y = Side - 1 - hsv[GetYComponent()];
    drawer.Circle(left + x, top + y, 4, GetColor().GetContrastColor(), blend);

    left += Side + Gap;
    drawer.BitBlt({left, top, left + StripWidth - 1, top + Side - 1}, stripPicture, 0, 0, 255,
                  OxColorOp::Copy);
    y = top + Side - 1 - hsv[strip];
    OxColor mark = drawer.GetColor(OxStdColor::Shape);
    drawer.FillRectangle({left - Gap / 2, y, left - 1, y}, mark, blend);
    drawer.FillRectangle({left + StripWidth, y, left + StripWidth + Gap / 2 - 1, y}, mark, blend);
}

bool OxColorEditorField::ProcessEvent(const OxSystemEvent& event)
{
    if (event.type != OxSystemEvent::LeftButtonDown && event.type != OxSystemEvent::MouseMove)
        return OxControl::ProcessEvent(event);
    if (!Is(OxControlFlag::LeftDown))
        return true;
    Point point = ToControl(event) - Point{contentRect.x1, contentRect.y1};
    int x = std::clamp(point.x, 0, Side - 1), y = Side - 1 - std::clamp(point.y, 0, Side - 1);
    if (event.type == OxSystemEvent::LeftButtonDown)
        isStripHeld = point.x >= Side + Gap / 2;
    if (isStripHeld) {
        hsv[strip] = y;
    } else {
        hsv[GetXComponent()] = x;
        hsv[GetYComponent()] = y;
    }
    Actualise();
    PostNotify();
    return true;
}
