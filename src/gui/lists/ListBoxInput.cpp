/*
 * Turns mouse, wheel and key events into selection, checks, moved items and activation.
 * ProcessEvent finds the item at the point and hands on to ProcessKey, ScrollOrStep, MoveTo or
 * SelectFromInput. Most ways of choosing a row end in SelectFromInput, which drops indices outside
 * the list, so callers may compute targets beyond the ends. During a drag isPressed and hasMoved
 * carry the state from button down to button up.
 */
#include "gui/lists/ListBox.h"

bool OxListBoxBase::IsCheckBoxAt(int index, Point point) const
{
    return itemChecks && IsValidIndex(index) && items[index]->hasCheckBox &&
           GetCheckBoxRect(index).Contains(point.x, point.y);
}

OxStdCursor OxListBoxBase::GetCursor(int x, int y, OxCursor*& own)
{
    int index = ItemFromPoint(x, y);
    if (IsCheckBoxAt(index, {x, y}))
        return items[index]->isEnabled ? OxStdCursor::Link : OxStdCursor::No;
    return OxControl::GetCursor(x, y, own);
}

bool OxListBoxBase::IsClickable(Point point) const
{
    // ItemFromPoint gives the nearest item even for empty space, so its rectangle must be tested
    // too. The client area is tested as well, because a cut row reaches beyond it.
    return clientRect.Contains(point.x, point.y) &&
           GetItemRect(ItemFromPoint(point.x, point.y)).Contains(point.x, point.y);
}

bool OxListBoxBase::ProcessEvent(const OxSystemEvent& event)
{
    // The code below, above all ProcessKey, uses items[current] without a check and relies on
    // there being an item.
    if (items.IsEmpty())
        return OxControl::ProcessEvent(event);
    Point point = ToControl(event);
    bool isOnItem = IsClickable(point);
    int index = ItemFromPoint(point.x, point.y);
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        hasMoved = false;
        if (!isOnItem)
            return true;
        isPressed = true;
        // A click on a check box leaves the current row as it is.
        if (IsCheckBoxAt(index, point))
            ToggleCheck(index, true);
        else if (!skipDisabled || items[index]->isEnabled)
            SelectFromInput(event, index);
        return true;
    case OxSystemEvent::MouseMove:
        if (selectOnMove) {
            if (isOnItem && (!skipDisabled || items[index]->isEnabled))
                SelectFromInput(event, index);
        } else if (isPressed && itemMovable && index != current) {
            // ItemFromPoint also answers for points above and below the list, so a drag can go on
            // past the edge and scroll.
            MoveTo(index);
        }
        return true;
    case OxSystemEvent::LeftButtonUp:
        if (hasMoved)
            OnItemMoveEnd.Post({nullptr, this});
        hasMoved = isPressed = false;
        if (!isOnItem)
            return OxControl::ProcessEvent(event);
        // SelectFromInput here ignores the release of the button; the call gives derived classes a
        // chance to react to it.
        if (index == current)
            SelectFromInput(event, index);
        return true;
    case OxSystemEvent::MouseWheel:
        ScrollOrStep(event);
        return true;
    case OxSystemEvent::KeyDown:
    case OxSystemEvent::KeyUp:
        return ProcessKey(event) || OxControl::ProcessEvent(event);
    default:
        return OxControl::ProcessEvent(event);
    }
}

void OxListBoxBase::ScrollOrStep(const OxSystemEvent& event)
{
    if (scrollBar->IsShown())
        scrollBar->ProcessEvent(event);
    else if (!selectOnMove)
        SelectFromInput(event, current - event.GetWheelSteps() * (itemHeight ? columnCount : 1));
}

bool OxListBoxBase::ProcessKey(const OxSystemEvent& event)
{
    if (event.key == OxKey::Return)
        return event.type == OxSystemEvent::KeyDown
                   ? ActivateItem()
                   : multiSelect || (itemChecks && items[current]->hasCheckBox) || OnActivate.HasHandlers();
    if (event.key == OxKey::Space && itemChecks) {
        if (event.type == OxSystemEvent::KeyDown && items[current]->hasCheckBox)
            ToggleCheck(current, true);
        return true;
    }
    if (event.type == OxSystemEvent::KeyUp)
        return event.key >= OxKey::PageUp && event.key <= OxKey::Down;
    int row = itemHeight ? columnCount : 1;
    int target;
    switch (event.key) {
    case OxKey::Down:
        target = current + row;
        break;
    case OxKey::Up:
        target = current - row;
        break;
    case OxKey::Left:
        target = FindBeside(-1);
        break;
    case OxKey::Right:
        target = FindBeside(1);
        break;
    case OxKey::PageUp:
        // Limited to the list, since SelectFromInput would ignore a target outside it and the key
        // would do nothing near the ends.
        target = std::max(0, current - view.rows.GetCount());
        break;
    case OxKey::PageDown:
        target = std::min(items.GetCount() - 1, current + view.rows.GetCount());
        break;
    case OxKey::Home:
        target = 0;
        break;
    case OxKey::End:
        target = items.GetCount() - 1;
        break;
    case 'A':
        if (!multiSelect || !event.Has(OxSystemEvent::Ctrl))
            return false;
        SelectAll(true, true);
        return true;
    default:
        return false;
    }
    // Decides which way to pass over disabled items. Home and PageUp search down from their
    // target, End and PageDown search up, and the others go on in their direction: Home with items
    // 0 and 1 disabled gives 2. If an arrow key finds no enabled item, the target leaves the list
    // and the current item stays.
    bool goesToEnd = event.key == OxKey::End || event.key == OxKey::PageDown;
    bool goesToStart = event.key == OxKey::Home || event.key == OxKey::PageUp;
    int direction = goesToStart || (!goesToEnd && target > current) ? 1 : -1;
    while (skipDisabled && IsValidIndex(target) && !items[target]->isEnabled)
        target += direction;
    SelectFromInput(event, target);
    return true;
}

bool OxListBoxBase::ActivateItem()
{
    if (multiSelect)
        SetItemSelected(current, !items[current]->isSelected, true);
    else if (itemChecks && items[current]->hasCheckBox)
        ToggleCheck(current, true);
    else
        return OnActivate.Post({nullptr, this});
    return true;
}

int OxListBoxBase::FindBeside(int columns) const
{
    // An index of -1 is ignored later, so Left and Right change nothing in a single column.
    if (columnCount <= 1)
        return -1;
    // Items run to the right here, so Left in the first column leads to the end of the row above.
    if (itemHeight)
        return current + columns;
    OxRectangle row = GetItemRect(current);
    // Columns may hold different numbers of rows, so the neighbour is looked up by position: the
    // middle of the next column, at the top of the current row.
    int x = (row.x1 + row.x2) / 2 + columns * columnWidth;
    if (x < clientRect.x1)
        return firstVisible;
    if (x > clientRect.x2)
        return firstVisible + view.rows.GetCount() - 1;
    return ItemFromPoint(x, row.y1);
}

// Moves the current item there, or all selected ones by as much. These stay in order and pile up at the ends.
void OxListBoxBase::MoveTo(int index)
{
    int distance = index - current, count = items.GetCount();
    if (!multiSelect) {
        items.MoveItem(current, index);
    } else if (distance < 0) {
        // Goes upwards through the list, as moving an item forward doesn't shift those still to
        // come. next is the first place not yet taken: items 1 and 3 moved by -2 end at 0 and 1.
        for (int i = 0, next = 0; i < count; i++) {
            if (!items[i]->isSelected)
                continue;
            int target = std::max(i + distance, next);
            items.MoveItem(i, target);
            next = target + 1;
        }
    } else {
        // The mirror image, from the end: of 5 items, 1 and 3 moved by 2 end at 3 and 4.
        for (int i = count - 1, next = count - 1; i >= 0; i--) {
            if (!items[i]->isSelected)
                continue;
            int target = std::min(i + distance, next);
            items.MoveItem(i, target);
            next = target - 1;
        }
    }
    current = anchor = index;
    EnsureVisible(index);
    Invalidate();
    OnItemMove.Post({nullptr, this});
    // Lets the release of the button post OnItemMoveEnd.
    hasMoved = true;
}

void OxListBoxBase::SelectFromInput(const OxSystemEvent& event, int index)
{
    if (event.type == OxSystemEvent::LeftButtonUp || !IsValidIndex(index))
        return;
    if (multiSelect)
        SelectSeveral(event, index);
    else
        SetSelected(index, true);
}

void OxListBoxBase::SelectSeveral(const OxSystemEvent& event, int index)
{
    bool ctrl = event.Has(OxSystemEvent::Ctrl);
    // A plain click on the current row keeps the other selected items, so that they can be dragged
    // together.
    if (index != current && !ctrl)
        SelectAll(false);
    if (event.Has(OxSystemEvent::Shift)) {
        // The range runs from the anchor in either direction. With the anchor at 2, Shift at 5
        // selects 2 to 5, and Shift at 1 afterwards selects 1 and 2.
        for (int i = std::min(anchor, index); i <= std::max(anchor, index); i++)
            SetItemSelected(i, true);
        InvalidateItem(current);
        // Set directly, because SetSelected would move the anchor along and the next range would
        // start here.
        current = index;
        InvalidateItem(current);
    } else {
        // Ctrl inverts this one item; without it the item becomes selected in any case.
        SetItemSelected(index, !ctrl || !items[index]->isSelected);
        SetSelected(index);
    }
    // The steps above are silent, so one input gives one event, however many items it changes.
    OnChange.Post({nullptr, this});
}
