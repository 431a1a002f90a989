/*
 * Shows two of hue, saturation and value as a square and the third as a strip, and lets the mouse
 * choose in both. Everything comes from hsv: Render draws the two pictures from it, Paint puts the
 * marks at it, and ProcessEvent writes to it. The pictures are kept between paints, so whoever
 * changes hsv or the strip has to call Actualise.
 */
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
    // From {0, 128, 128}, black gives {0, 128, 0}, so raising the value again brings back the same
    // tone.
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
    // These refer to elements of shown, so the loops run through the two components of the square
    // while the third keeps its number from hsv. Row 0 is the top, hence 255 is drawn there and 0
    // at the bottom.
    int &x = shown[GetXComponent()], &y = shown[GetYComponent()];
    for (y = 0; y < Side; y++)
        for (x = 0; x < Side; x++)
            square.GetRow(Side - 1 - y)[x] = OxColor::FromHSV(shown[Hue], shown[Saturation], shown[Value]);
    square.ReleasePremultipliedCopy();

    // Hues are shown in full colour, since that is what they are told apart by.
    int full[] = {0, 255, 255}, current[] = {hsv[Hue], hsv[Saturation], hsv[Value]};
    // The loop counts in the array itself, in a copy, so hsv isn't touched.
    int(&row)[ComponentCount] = strip == Hue ? full : current;
    for (row[strip] = 0; row[strip] < Side; row[strip]++)
        std::fill_n(stripPicture.GetRow(Side - 1 - row[strip]), StripWidth,
                    OxColor::FromHSV(row[Hue], row[Saturation], row[Value]));
    stripPicture.ReleasePremultipliedCopy();
}

void OxColorEditorField::GetContentSize(int& width, int& height)
{
    width = ScaleX(Side + Gap + StripWidth + Gap);
    height = ScaleY(Side);
}

OxRectangle OxColorEditorField::GetSquareRect()
{
    // Corners belong to the rectangle: from x1 = 10 without zoom, x2 is 265 for 256 pixels.
    return {contentRect.x1, contentRect.y1, contentRect.x1 + ScaleX(Side) - 1,
            contentRect.y1 + ScaleY(Side) - 1};
}

OxRectangle OxColorEditorField::GetStripRect()
{
    OxRectangle area = GetSquareRect();
    area.x1 += ScaleX(Side + Gap);
    area.x2 = area.x1 + ScaleX(StripWidth) - 1;
    return area;
}

void OxColorEditorField::Paint(OxDrawer& drawer)
{
    constexpr OxColorOp Blend = OxColorOp::Alphablend;
    OxRectangle area = GetSquareRect(), bar = GetStripRect();
    drawer.StretchBlt(area, square, square.GetBounds(), 255, OxColorOp::Copy);
    int x = area.x1 + ScaleX(hsv[GetXComponent()]), y = area.y2 - ScaleY(hsv[GetYComponent()]);
    drawer.Circle(x, y, ScaleX(4), GetColor().GetContrastColor(), Blend);

    drawer.StretchBlt(bar, stripPicture, stripPicture.GetBounds(), 255, OxColorOp::Copy);
    y = bar.y2 - ScaleY(hsv[strip]);
    OxColor mark = drawer.GetColor(OxStdColor::Shape);
    drawer.FillRectangle({bar.x1 - ScaleX(Gap / 2), y, bar.x1 - 1, y}, mark, Blend);
    drawer.FillRectangle({bar.x2 + 1, y, bar.x2 + ScaleX(Gap / 2), y}, mark, Blend);
}

bool OxColorEditorField::ProcessEvent(const OxSystemEvent& event)
{
    if (event.type != OxSystemEvent::LeftButtonDown && event.type != OxSystemEvent::MouseMove)
        return OxControl::ProcessEvent(event);
    // This also drops a press if the flag isn't set by the time it arrives.
    if (!Is(OxControlFlag::LeftDown))
        return true;
    Point point = ToControl(event);
    OxRectangle area = GetSquareRect();
    // Pixels become 0..255 at any zoom: in a square 512 wide, 100 pixels from the left give 100 *
    // 256 / 512 = 50. Clamping keeps a drag beyond the edge at the edge. The strip has the same
    // top and height, so y serves both.
    int x = std::clamp((point.x - area.x1) * Side / area.GetWidth(), 0, Side - 1);
    int y = std::clamp((area.y2 - point.y) * Side / area.GetHeight(), 0, Side - 1);
    // Decided at the press alone; the border is the middle of the gap.
    if (event.type == OxSystemEvent::LeftButtonDown)
        isStripHeld = point.x >= area.x2 + ScaleX(Gap / 2);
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
