/*
 * Divides its length evenly among items in a row or column and paints one of them as selected.
 * BindValue fills the items from the steps of a value, while AddItem adds them one by one.
 * SetSelected clamps a new selection and writes it to the value, if there is one; Actualise goes
 * the other way and fetches the index from the value whenever the control is arranged. Painting
 * and hit testing both rely on GetItemRect.
 */
#include "gui/controls/Selector.h"

#include "graphics/DrawerToOxBitmap.h"

#include <algorithm>

OxSelector::OxSelector(OxControl* parent, const OxString& id, OxValue* value, bool ownsValue)
    : OxItemRow(parent, id)
{
    Set(OxControlFlag::Link);
    controlType = OxControlType::NoBackground;
    BindValue(value, ownsValue);
}

void OxSelector::BindValue(OxValue* newValue, bool ownsValue)
{
    items.Clear();
    value.Set(newValue, ownsValue);
    if (value) {
        for (int i = 0; i < value->GetStepCount(); i++)
            AddItem(value->GetContentForIndex(i));
        selected.Set(value->GetIndex());
    }
    UpdateLayout();
}

void OxSelector::AddItem(const OxContentDataRef& content)
{
    items.Add(content);
    items.GetLast().Change().alignment = OxAlignment::Center;
    UpdateLayout();
}

void OxSelector::SetSelected(const OxValueBinding<int>& selection, bool notify)
{
    // An empty list has to end here, since std::clamp needs a lower bound no greater than the
    // upper one, and they would be 0 and -1.
    if (!selected.Rebind(selection) || items.IsEmpty())
        return;
    selected.Set(std::clamp(GetSelected(), 0, items.GetCount() - 1));
    if (value)
        value->SetIndex(GetSelected());
    Invalidate();
    if (notify)
        PostNotify();
}

void OxSelector::Actualise()
{
    if (value)
        SetSelected(value->GetIndex());
    Invalidate();
}

void OxSelector::GetContentSize(int& width, int& height)
{
    width = height = 0;
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    for (const OxContentDataRef& item : items) {
        int itemWidth, itemHeight;
        item->Measure(*drawer, itemWidth, itemHeight);
        width = std::max(width, itemWidth);
        height = std::max(height, itemHeight);
    }
    // The largest item sets the share of the others. Three items of at most 40 by 12 need 126 by
    // 14 in a row.
    width += 2;
    height += 2;
    (vertical ? height : width) *= items.GetCount();
}

void OxSelector::ArrangeChildren()
{
    Actualise();
    OxControl::ArrangeChildren();
}

// The index must be below the item count, which also keeps the divisor from being 0. An item ends
// just before the next one starts: a length of 11 for 3 items gives starts 0, 3 and 7 and lengths
// 3, 4 and 4.
OxRectangle OxSelector::GetItemRect(int index)
{
    OxRectangle item = GetClientRect();
    int count = items.GetCount();
    auto cut = [&](int& from, int& to) {
        int first = from, length = to - from + 1;
        // What doesn't divide goes to the last ones.
        int each = length / count, larger = length % count;
        auto place = [&](int i) { return first + i * each + std::max(i - (count - larger), 0); };
        from = place(index);
        to = place(index + 1) - 1;
    };
    if (vertical)
        cut(item.y1, item.y2);
    else
        cut(item.x1, item.x2);
    return item;
}

int OxSelector::ItemAt(Point point)
{
    for (int i = 0; i < items.GetCount(); i++)
        if (GetItemRect(i).Contains(point.x, point.y))
            return i;
    return None;
}

void OxSelector::Paint(OxDrawer& drawer)
{
    OxColor color = drawer.GetColor(OxStdColor::Shape);
    if (hasBackground || HasFocus())
        drawer.FillRectangle(GetClientRect(), color.GetFaded(15), OxColorOp::Alphablend);
    for (int i = 0; i < items.GetCount(); i++) {
        OxRectangle item = GetItemRect(i);
        if (i == GetSelected() && raised)
            drawer.FillRectangleGradientMirrored(item, color, color.GetShade(40), OxGradientDirection::Down,
                                                 OxColorOp::Alphablend);
        else if (i == GetSelected() || (i == hovered && !raised))
            drawer.FillRectangle(item, color.GetFaded(i == GetSelected() ? 90 : 30), OxColorOp::Alphablend);
        if (i == GetSelected() && HasFocus())
            drawer.Rectangle(item, drawer.GetColor(OxStdColor::Highlight).GetFaded(90),
                             OxColorOp::Alphablend);
        // Set for one item and taken back after it, or the next ones would be drawn inverted too.
        Set(OxControlFlag::InvertedLook, i == GetSelected() && raised); // dark text on the light ground
        items[i]->Draw(drawer, item);
        Set(OxControlFlag::InvertedLook, false);
    }
}
