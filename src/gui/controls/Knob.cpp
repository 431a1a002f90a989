/*
 * Puts a label and the text of the value one above the other beside a dial, whose frame and
 * dragging come from the base classes. GetContentSize reserves two rows of equal height, and Paint
 * halves the client area to match.
 */
#include "gui/controls/Knob.h"

#include "graphics/DrawerToOxBitmap.h"

#include <algorithm>

OxKnob::OxKnob(OxControl* parent, const OxString& id, OxValue* value, bool ownsValue)
    : OxRotator(parent, id, value, ownsValue)
{
    controlType = OxControlType::Knob;
    layoutRatio = {100, 0};
    SetDefaultSize();
}

void OxKnob::SetLabel(const OxContentDataRef& newLabel)
{
    label = newLabel;
    label.Change().textFlags = OxTextFlags::Center | OxTextFlags::Middle | OxTextFlags::SingleLine;
    Invalidate();
}

void OxKnob::GetContentSize(int& width, int& height)
{
    Actualise();
    OxRotator::GetContentSize(width, height);
    if (!label)
        return;
    int labelWidth, labelHeight;
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    label->Measure(*drawer, labelWidth, labelHeight);
    width = std::max(width, labelWidth);
    // A value of 40 by 12 and a label of 60 by 14 need 60 by 28.
    height = std::max(height, labelHeight) * 2; // one above the other
}

void OxKnob::Paint(OxDrawer& drawer)
{
    OxRectangle upper = GetClientRect(), lower = upper;
    lower.y1 = upper.y2 = (upper.y1 + upper.y2) / 2;
    if (label)
        label->Draw(drawer, upper);
    GetContent()->Draw(drawer, lower);
}

bool OxKnob::IsClickArea(Point point, uint8_t modifiers)
{
    // The dial is taken as a square of the control's height, so the text lies where x exceeds that
    // height.
    return OxRotator::IsClickArea(point, modifiers) ||
           (entryEnabled && contentRect.Contains(point.x, point.y) && point.x > GetCurrentSize().y);
}
