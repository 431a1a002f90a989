/*
 * Fills its area with one colour and then lets the base class paint the content over it; by
 * default it takes no focus by Tab.
 */
#include "gui/controls/ColorBox.h"

OxColorBox::OxColorBox(OxControl* parent, const OxString& id, const OxContentDataRef& content, bool stretch)
    : OxControlContent(parent, id, content)
{
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::Passive);
    controlType = OxControlType::NoBackground;
    layoutRatio.x = stretch ? 100 : 0;
    SetDefaultSize();
}

void OxColorBox::GetContentSize(int& width, int& height)
{
    // Without content one pixel is enough, as the box has nothing to fit in.
    width = height = 1;
    if (!GetContent().IsEmpty())
        OxControlContent::GetContentSize(width, height);
}

void OxColorBox::Paint(OxDrawer& drawer)
{
    // Any alpha but 0 makes the own colour win; opacity and the control's state then fade either
    // colour.
    OxColor fill = color.alpha ? color : drawer.GetColor(styleColor);
    fill = fill.GetFaded(opacity).GetFaded(drawer.GetStateMetric());
    OxRectangle area = contentRect.GetInset(inset);
    if (cornerRadius)
        drawer.FillRoundRectangle(area, cornerRadius, fill, OxColorOp::Alphablend);
    else
        drawer.FillRectangle(area, fill, OxColorOp::Alphablend);
    OxControlContent::Paint(drawer);
}
