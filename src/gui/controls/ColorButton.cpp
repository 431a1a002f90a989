/*
 * Paints a framed field of its colour on a button and keeps that colour in XML. Both loading
 * methods go through SetColor, so a change repaints.
 */
#include "gui/controls/ColorButton.h"

#include "core/XMLItem.h"
#include "graphics/Drawer.h"

OxColorButton::OxColorButton(OxControl* parent, const OxString& id, const ColorBinding& color)
    : OxButton(parent, id, OxContentDataRef::FromText(OxString())), color(color)
{
}

void OxColorButton::SetColor(const ColorBinding& newColor)
{
    if (color.Rebind(newColor))
        Invalidate();
}

void OxColorButton::GetContentSize(int& width, int& height)
{
    width = ScaleX(32);
    height = ScaleY(16);
}

void OxColorButton::Paint(OxDrawer& drawer)
{
    OxRectangle frame = GetClientRect().GetInset(4);
    OxColor frameColor = drawer.GetColor(OxStdColor::Shape);
    drawer.Rectangle(frame, frameColor, OxColorOp::Alphablend);
    // The extra pixel of inset keeps the frame visible. The colour's own alpha is replaced by that
    // of the frame, so both fade alike.
    drawer.FillRectangle(frame.GetInset(1), GetColor().WithAlpha(frameColor.alpha), OxColorOp::Alphablend);
}

void OxColorButton::LoadFromXml(OxXMLItem& element)
{
    OxButton::LoadFromXml(element);
    // Without the attribute the present colour stays.
    if (const OxString* text = element.FindAttribute("color"))
        SetColor(OxColor::FromText(*text));
}

bool OxColorButton::SaveState(OxXMLItem& element)
{
    OxButton::SaveState(element);
    element.SetAttribute("color", GetColor().ToText());
    return true;
}

void OxColorButton::LoadState(OxXMLItem& element)
{
    OxButton::LoadState(element);
    if (const OxString* text = element.FindAttribute("color"))
        SetColor(OxColor::FromText(*text));
}
