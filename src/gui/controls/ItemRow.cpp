/*
 * Lets the user choose among items in a row by mouse or arrow keys, tracks the hovered one and
 * keeps the selected index in the saved state. Events are translated into calls of ItemAt, Press
 * and Select.
 */
#include "gui/controls/ItemRow.h"

#include "core/XMLItem.h"

OxItemRow::OxItemRow(OxControl* parent, const OxString& id) : OxControl(parent, id)
{
    Set(OxControlFlag::HotTrack);
}

void OxItemRow::SetHovered(int item)
{
    // Each mouse move ends up here, so the row is redrawn only when the item changes.
    if (item == hovered)
        return;
    hovered = item;
    Invalidate();
}

bool OxItemRow::ProcessEvent(const OxSystemEvent& event)
{
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        if (int item = ItemAt(ToControl(event)); item != None)
            Press(item, ToControl(event));
        [[fallthrough]];
    case OxSystemEvent::MouseMove:
        SetHovered(ItemAt(ToControl(event)));
        return true;
    case OxSystemEvent::MouseLeave:
        SetHovered(None);
        return true;
    case OxSystemEvent::KeyDown:
    case OxSystemEvent::KeyUp: {
        if (event.key != OxKey::Left && event.key != OxKey::Right)
            break;
        int next = GetSelected() + (event.key == OxKey::Left ? -1 : 1);
        // At either end nothing new is selected, but the key still counts as used, and so does its
        // release.
        if (event.type == OxSystemEvent::KeyDown && next >= 0 && next < GetItemCount())
            Select(next, true);
        return true;
    }
    default:
        break;
    }
    return OxControl::ProcessEvent(event);
}

bool OxItemRow::SaveState(OxXMLItem& element)
{
    OxControl::SaveState(element);
    element.SetAttribute("selected", GetSelected());
    return true;
}

void OxItemRow::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    // Without the attribute the present selection stays. The false sets this call apart from a key
    // press, which passes true.
    if (const OxString* text = element.FindAttribute("selected"))
        Select(text->ToInt32(), false);
}
