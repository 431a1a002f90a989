/*
 * Keeps a list of items, lays them out in rows and columns, paints them and saves their state.
 * Adding or removing items and changing the view settings end in Actualise, which brings the
 * current index into range, settles the columns and has UpdateScrollBar fill the view through
 * LayOut. Painting, hit tests and scrolling read this stored view, whose rows count from
 * firstVisible, so the two must change together. The current row is an index of its own, apart
 * from the isSelected flags that serve multiple selection.
 */
#include "gui/lists/ListBox.h"

#include "core/XMLItem.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/ControlHelp.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/styles/Style.h"

namespace {
OxCheckBoxState GetOpposite(OxCheckBoxState state)
{
    // A third state, which loading admits, also turns into Off.
    return state == OxCheckBoxState::Off ? OxCheckBoxState::On : OxCheckBoxState::Off;
}
} // namespace

OxListBoxBase::OxListBoxBase(OxControl* parent, const OxString& id) : OxControl(parent, id)
{
    controlType = OxControlType::ListBox;
    scrollBar = new OxScrollBar(this, "VScrollBar", OxOrientation::Vertical);
    scrollBar->OnNotify.AddHandler(this, &OxListBoxBase::OnScrollBarChange);
    (new OxLayoutRight(this))->Add(scrollBar);
    SetDefaultSize();
}

OxListBoxBase::~OxListBoxBase()
{
    ReleaseItems();
}

// Items

void OxListBoxBase::AddListItem(OxListItem* item)
{
    items.Add(item);
    Actualise();
}

void OxListBoxBase::AddListItems(OxList<OxListItem*>& newItems)
{
    newItems.MoveAllTo(items);
    Actualise();
}

void OxListBoxBase::RemoveItem(int index)
{
    if (!IsValidIndex(index))
        return;
    // The temporary pointer ends with this statement and deletes the item if the list owns it;
    // otherwise the item just leaves the list.
    OxOwnedPointer<OxListItem>(items.Detach(index), ownsItems);
    Actualise();
}

void OxListBoxBase::ClearItems()
{
    ReleaseItems();
    Actualise();
}

void OxListBoxBase::ReleaseItems()
{
    // Detaches from the end, so no remaining item has to move up. There is no new layout here, as
    // the destructor uses this too; other callers must call Actualise.
    while (!items.IsEmpty())
        OxOwnedPointer<OxListItem>(items.Detach(items.GetCount() - 1), ownsItems);
}

int OxListBoxBase::FindItemByText(const OxString& text)
{
    // An exact match wins even behind one that differs in case: among "Ab" and "ab", "ab" finds
    // index 1, while "AB" finds index 0, the first similar one.
    int similar = -1;
    for (int i = 0; !text.IsEmpty() && i < items.GetCount(); i++) {
        OxString own = items[i]->GetText();
        if (own == text)
            return i;
        if (similar < 0 && own.EqualsNoCase(text))
            similar = i;
    }
    return similar;
}

// Selection and checks

void OxListBoxBase::SetSelected(int index, bool notify)
{
    if (!IsValidIndex(index) || index == current)
        return;
    // The old row must be invalidated before current changes, the new one after it. The isSelected
    // flags stay as they are; SelectIndex and SelectSeveral take care of them.
    InvalidateItem(current);
    current = anchor = index;
    InvalidateItem(current);
    EnsureVisible(current);
    if (notify)
        OnChange.Post({nullptr, this});
}

void OxListBoxBase::SelectIndex(int index, bool notify)
{
    if (!multiSelect || !IsValidIndex(index)) {
        SetSelected(index, notify);
        return;
    }
    // The first two steps are silent, so that OnChange comes once, from the last one. As SelectAll
    // has cleared the flag, that step finds a change even if the item was selected before.
    SetSelected(index);
    SelectAll(false);
    SetItemSelected(index, true, notify);
}

void OxListBoxBase::SetItemSelected(int index, bool selected, bool notify)
{
    if (!multiSelect || !IsValidIndex(index) || items[index]->isSelected == selected)
        return;
    items[index]->isSelected = selected;
    InvalidateItem(index);
    if (notify)
        OnChange.Post({nullptr, this});
}

void OxListBoxBase::SelectAll(bool selected, bool notify)
{
    if (!multiSelect)
        return;
    for (OxListItem* item : items)
        item->isSelected = selected;
    // Repaints and notifies without checking whether a flag really changed, unlike
    // SetItemSelected.
    Invalidate();
    if (notify)
        OnChange.Post({nullptr, this});
}

int OxListBoxBase::GetFirstSelected() const
{
    for (int i = 0; i < items.GetCount(); i++)
        if (items[i]->isSelected)
            return i;
    return -1;
}

void OxListBoxBase::SetCheck(int index, OxCheckBoxState state, bool notify)
{
    // An unchanged state ends here, so OnCheck reports real changes only.
    if (!IsValidIndex(index) || items[index]->GetCheck() == state)
        return;
    items[index]->SetCheck(state);
    InvalidateItem(index);
    if (notify)
        OnCheck.Post({{nullptr, this}, items[index]});
}

void OxListBoxBase::SetCheckOfSelected(OxCheckBoxState state, bool notify)
{
    for (int i = 0; multiSelect && i < items.GetCount(); i++)
        if (items[i]->isSelected && items[i]->isEnabled)
            SetCheck(i, state, notify);
}

void OxListBoxBase::ToggleCheck(int index, bool notify)
{
    if (!IsValidIndex(index))
        return;
    // The given item decides for the whole selection: with On, Off and Off selected, toggling the
    // first turns all of them Off, instead of inverting each. An item outside the selection
    // changes alone. Disabled items keep their state.
    OxCheckBoxState opposite = GetOpposite(items[index]->GetCheck());
    if (multiSelect && items[index]->isSelected)
        SetCheckOfSelected(opposite, notify);
    else if (items[index]->isEnabled)
        SetCheck(index, opposite, notify);
}

void OxListBoxBase::ClearChecksAndSelection()
{
    for (OxListItem* item : items) {
        // Goes past SetCheck and SetItemSelected, so no event is sent. The current index stays.
        item->SetCheck(OxCheckBoxState::Off);
        item->isSelected = false;
    }
    Invalidate();
}

// View

void OxListBoxBase::SetItemHeight(int height)
{
    if (height == itemHeight)
        return;
    itemHeight = height;
    Actualise();
}

void OxListBoxBase::SetColumnCount(int count)
{
    if (count == columnCount)
        return;
    // Has a lasting effect only while computeColumnCount is off; otherwise Actualise derives the
    // count from the width again.
    columnCount = count;
    Actualise();
}

void OxListBoxBase::SetComputeColumnCount(bool on)
{
    if (on == computeColumnCount)
        return;
    computeColumnCount = on;
    Actualise();
}

int OxListBoxBase::GetItemHeight() const
{
    // The style's height is taken as it is. Other heights are scaled unless rawItemHeight is set,
    // and stay at least 1, as LayOut divides by them; 0 is kept as the sign for rows measured by
    // content.
    if (itemHeight == StyleItemHeight)
        return GetStyle().GetMetric(OxStdMetric::DefaultListBoxItemHeight);
    return itemHeight ? std::max(1, rawItemHeight ? itemHeight : ScaleY(itemHeight)) : 0;
}

int OxListBoxBase::MeasureItem(int index, OxDrawer& drawer)
{
    int width = columnWidth;
    // The check box takes its size and a spacing on either side from the content: with a size of
    // 16 and a spacing of 4, 24 pixels.
    if (itemChecks && items[index]->hasCheckBox)
        width -= GetStyle().GetMetric(OxStdMetric::ListBoxItemCheckBoxSize) + 2 * spacing;
    OxContentDataRef content = items[index]->GetContent();
    return std::max(1, width > 0 ? content->HeightForWidth(drawer, width) : content->MinimalHeight(drawer));
}

// Rows of one height run to the right and then down; others fill one column after the other.
OxListBoxBase::View OxListBoxBase::LayOut(int first)
{
    View result;
    int left = clientRect.x1, top = clientRect.y1, count = items.GetCount();
    if (int height = GetItemHeight()) {
        // A client height of 50 and rows of 20 give two full rows and a cut third one; with two
        // columns that is up to six rectangles and a page of four. If not even one row fits, no
        // rectangles are made and the page is 0.
        int fullRows = std::max(0, clientRect.GetHeight()) / height;
        int rows = fullRows + (fullRows > 0 && clientRect.GetHeight() % height != 0);
        for (int i = 0; i < rows * columnCount && first + i < count; i++) {
            int x = left + i % columnCount * columnWidth, y = top + i / columnCount * height;
            result.rows.Add({x, y, x + columnWidth - 1, y + height - 1});
        }
        // This is what fits, not what is there: the page stays at four even if only three items
        // follow.
        result.pageCount = fullRows * columnCount;
        return result;
    }

    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    int column = 0, y = top;
    for (int i = first; i < count; i++) {
        int height = MeasureItem(i, *drawer);
        // A row that would be cut goes to the top of the next column, if there is one. A row that
        // is already at the top stays, however high it is, since another column would not help.
        if (y + height - 1 > clientRect.y2 && y > top && column + 1 < columnCount) {
            column++;
            y = top;
        }
        if (y > clientRect.y2)
            break;
        int x = left + column * columnWidth;
        result.rows.Add({x, y, x + columnWidth - 1, y + height - 1});
        y += height;
        // A cut row in the last column is laid out for painting but doesn't count for the page.
        if (y - 1 <= clientRect.y2)
            result.pageCount++;
    }
    // An item higher than the client area still counts as a page of one, so that EnsureVisible can
    // be content with it.
    result.pageCount = std::max(1, result.pageCount);
    return result;
}

void OxListBoxBase::UpdateScrollBar()
{
    int count = items.GetCount();
    // The inner maximum keeps the upper bound from falling below the lower one in an empty list.
    firstVisible = std::clamp(firstVisible, 0, std::max(0, count - 1));
    // Comes before the check for an empty list, so that no rows of removed items stay in the view.
    view = LayOut(firstVisible);
    if (count == 0) {
        scrollBar->Disable();
        return;
    }
    if (itemHeight) {
        // The last page must begin at the start of a row and still reach the last item. With 10
        // items, 3 columns and a page of 6, 4 is rounded up to 6; rounding down to 3 would leave
        // item 9 out.
        int lastPage = count - view.pageCount;
        if (columnCount > 1)
            lastPage = (lastPage + columnCount - 1) / columnCount * columnCount;
        firstVisible = std::max(0, std::min(firstVisible, lastPage));
        view = LayOut(firstVisible);
    } else {
        // No room stays empty below while there are rows above.
        while (firstVisible > 0) {
            // Steps back as long as the page from one row earlier still shows everything down to
            // the last item. From firstVisible - 1 on there are count - firstVisible + 1 items, so
            // a smaller page means that the end would be lost.
            View above = LayOut(firstVisible - 1);
            if (above.pageCount < count - firstVisible + 1)
                break;
            firstVisible--;
            view = above;
        }
    }
    // Fills up the last row in the range as well, 10 items in 3 columns counting as 12, so that it
    // agrees with the rounded last page above.
    int rest = columnCount > 1 && itemHeight ? (count + columnCount - 1) / columnCount * columnCount : count;
    scrollBar->step = itemHeight ? columnCount : 1;
    scrollBar->SetRange(0, rest - 1, firstVisible, view.pageCount);
}

void OxListBoxBase::SetFirstVisible(int index)
{
    if (items.IsEmpty())
        return;
    // Rows of one height begin at multiples of the column count: index 7 in 3 columns becomes 6.
    if (columnCount > 1 && itemHeight)
        index = index / columnCount * columnCount;
    int old = firstVisible;
    firstVisible = index;
    // May correct firstVisible again, so the comparison with the old value has to follow it. A
    // request that ends at the same place neither repaints nor posts OnScroll.
    UpdateScrollBar();
    if (firstVisible == old)
        return;
    Invalidate();
    OnScroll.Post({nullptr, this});
}

void OxListBoxBase::EnsureVisible(int index)
{
    if (!IsValidIndex(index))
        return;
    // Also taken when no row fits whole, as there is no page then to count back from.
    if (index < firstVisible || view.pageCount == 0)
        SetFirstVisible(index);
    else if (index >= firstVisible + view.pageCount && itemHeight)
        SetFirstVisible(index - view.pageCount + columnCount);
    // Rows of other heights change the page as it moves.
    for (int old = -1; index >= firstVisible + view.pageCount && firstVisible != old;) {
        // If SetFirstVisible can't advance any further, firstVisible equals old and the loop ends.
        old = firstVisible;
        SetFirstVisible(firstVisible + 1);
    }
}

OxRectangle OxListBoxBase::GetItemRect(int index) const
{
    // Rows are counted from firstVisible. One that is partly cut off still has a rectangle.
    int row = index - firstVisible;
    return row >= 0 && row < view.rows.GetCount() ? view.rows[row] : OxRectangle{0, 0, -1, -1};
}

OxRectangle OxListBoxBase::GetCheckBoxRect(int index) const
{
    OxRectangle row = GetItemRect(index);
    if (row.IsEmpty())
        return row;
    int size = GetStyle().GetMetric(OxStdMetric::ListBoxItemCheckBoxSize);
    // Centred vertically: a row from 0 to 19 and a size of 14 give 3 to 16.
    int x = row.x1 + spacing, y = row.y1 + row.GetHeight() / 2 - size / 2;
    return {x, y, x + size - 1, y + size - 1};
}

int OxListBoxBase::ItemFromPoint(int x, int y) const
{
    const OxList<OxRectangle>& rows = view.rows;
    // There are items but no room for any, so the first visible one stands in for them.
    if (rows.IsEmpty())
        return items.IsEmpty() ? -1 : firstVisible;
    int last = items.GetCount() - 1;
    if (y < clientRect.y1 || y > clientRect.y2) { // a drag beyond the edge goes on there
        int height = rows[0].GetHeight();
        // The further out the point is, the further the index jumps. With one column and rows of
        // 20, 10 pixels above the edge gives the item just before the view and 25 pixels above
        // gives the second one before it.
        int distance = y < clientRect.y1 ? (y - clientRect.y1) / height * columnCount - 1
                                         : rows.GetCount() + (y - clientRect.y2) / height * columnCount;
        return std::clamp(firstVisible + distance, 0, last);
    }
    // Points to the left or right of the columns count for the outermost one.
    int column = std::clamp((x - clientRect.x1) / columnWidth, 0, columnCount - 1);
    int left = clientRect.x1 + column * columnWidth;
    int nearest = rows.GetCount() - 1;
    for (int i = 0; i < rows.GetCount(); i++) {
        if (rows[i].x1 != left)
            continue;
        // Below the last row of the column this remains that row, as no later one replaces it.
        nearest = i;
        if (y <= rows[i].y2)
            break;
    }
    return firstVisible + nearest;
}

// The current item stays in view when the list becomes smaller.
void OxListBoxBase::ArrangeChildren()
{
    // Must be found out while the view still has its old layout. A current item that had been
    // scrolled out of view is not brought back; before the first arrangement it counts as visible.
    bool keepsCurrent =
        !Is(OxControlFlag::Arranged) || (current >= firstVisible && current < firstVisible + view.pageCount);
    OxControl::ArrangeChildren();
    Actualise();
    if (keepsCurrent)
        EnsureVisible(current);
}

void OxListBoxBase::Actualise()
{
    int last = items.GetCount() - 1;
    // In an empty list last is -1 and both indices become 0, so current needs IsValidIndex before
    // it is used.
    current = std::max(0, std::min(current, last));
    anchor = std::max(0, std::min(anchor, last));
    // Searches forward only and ends at the last row at the latest.
    while (skipDisabled && current < last && !items[current]->isEnabled)
        current++;
    int width = std::max(1, clientRect.GetWidth());
    // Either the count follows from the column width or the width from the count: at a width of
    // 200, columns of 60 give a count of 3, while a count of 3 gives columns of 66. LayOut uses
    // both, so this comes before UpdateScrollBar.
    if (computeColumnCount)
        columnCount = std::max(1, width / std::max(1, columnWidth));
    else
        columnWidth = std::max(1, width / std::max(1, columnCount));
    UpdateScrollBar();
    // With multiple selection a new layout leaves at least one item selected, the current one if
    // need be.
    if (multiSelect && last >= 0 && GetFirstSelected() < 0)
        items[current]->isSelected = true;
    Invalidate();
}

void OxListBoxBase::GetContentSize(int& width, int& height)
{
    // Reserves the place of a check box for each column, without measuring any item. The height is
    // 0 if rows are measured by their content.
    width = (GetStyle().GetMetric(OxStdMetric::ListBoxItemCheckBoxSize) + 2 * spacing) * columnCount;
    height = GetItemHeight() * minVisibleRows;
}

// Painting

void OxListBoxBase::Paint(OxDrawer& drawer)
{
    OxClipRestorer restorer(drawer);
    OxRectangle visible = restorer.GetClipRectangle().GetIntersection(clientRect);
    for (int i = 0; i < view.rows.GetCount(); i++) {
        OxRectangle part = view.rows[i].GetIntersection(visible);
        if (part.IsEmpty() || !IsValidIndex(firstVisible + i))
            continue;
        // Keeps content from spilling into neighbouring rows; the intersection keeps it within the
        // clipping that was there before.
        drawer.SetClipRectangle(part);
        PaintItem(drawer, view.rows[i], firstVisible + i);
    }
}

void OxListBoxBase::PaintItem(OxDrawer& drawer, const OxRectangle& row, int index)
{
    OxListItem& item = *items[index];
    int oldState = drawer.GetState();
    drawer.SetState(item.isEnabled ? oldState : oldState & ~StateEnabled);
    bool isCurrent = index == current;
    // With single selection the current row is drawn as the selected one, whatever its flag says.
    bool isSelected = item.isSelected || (!multiSelect && isCurrent);
    int flags = (item.isEnabled ? OxStyle::ItemEnabled : 0) | (isSelected ? OxStyle::ItemSelected : 0);
    GetStyle().DrawItemBackground(*this, drawer, row, flags, isCurrent);
    OxRectangle contentRow = row;
    if (itemChecks && item.hasCheckBox) {
        OxRectangle box = GetCheckBoxRect(index);
        GetStyle().DrawCheckIcon(*this, drawer, item.GetCheck(), box);
        contentRow.x1 = box.x2 + spacing;
    }
    DrawItemContent(drawer, item.GetContent(), contentRow, index);
    // The drawer is shared by all rows, so the state without StateEnabled must not reach the next
    // one.
    drawer.SetState(oldState);
}

void OxListBoxBase::DrawItemContent(OxDrawer& drawer, const OxContentDataRef& content, OxRectangle rectangle,
                                    int)
{
    rectangle.x1 += 2;
    rectangle.x2 -= 2;
    content->Draw(drawer, rectangle);
}

// Documents

void OxListBoxBase::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    multiSelect = element.GetInt32("multiselect", multiSelect);
    selectOnMove = element.GetInt32("selectonmove", selectOnMove);
    itemChecks = element.GetInt32("itemchecks", itemChecks);
    itemMovable = element.GetInt32("itemmovable", itemMovable);
    computeColumnCount = element.GetInt32("computecolumncount", computeColumnCount);
    // A missing attribute keeps the height of the style. Negative numbers become 0, rows by
    // content, as -1 is reserved for the style.
    if (const OxString* text = element.FindAttribute("itemheight"))
        itemHeight = std::max(0, text->ToInt32());
    // At least 1, because LayOut divides by the column count.
    columnCount = std::max(1, element.GetInt32("columncount", columnCount));
    columnWidth = std::max(1, element.GetInt32("columnwidth", columnWidth));
    minVisibleRows = std::max(0, element.GetInt32("minvisiblerows", minVisibleRows));
    SetSelected(element.GetInt32("selected"));
}

void OxListBox::LoadFromXml(OxXMLItem& element)
{
    OxListBoxT::LoadFromXml(element);
    for (OxXMLItemIterator i(element, "item"); OxXMLItem* child = i.Next();) {
        OxContentDataRef content = OxContentDataRef::FromLabel(OxString());
        content.Change().alignment = OxAlignment::Left;
        content.LoadFromXml(*child);
        auto* item = new OxListBoxItem(content);
        // Limits the number to the range 0 to 2 before the cast.
        item->SetCheck(OxCheckBoxState(std::clamp(child->GetInt32("check"), 0, 2)));
        item->hasCheckBox = child->GetInt32("hascheckbox", item->hasCheckBox);
        item->isEnabled = child->GetInt32("enabled", item->isEnabled);
        item->isSelected = child->GetInt32("selected", item->isSelected);
        // Comes last, since the layout that it starts already reads isEnabled and isSelected.
        AddItem(item);
    }
    // The base class has tried this before these items existed, and SetSelected ignores indices
    // without an item.
    SetSelected(element.GetInt32("selected"));
}

bool OxListBoxBase::SaveState(OxXMLItem& element)
{
    bool wrote = OxControl::SaveState(element);
    // States are stored under the item's text rather than its index, so they survive a new order.
    // Items without text can't be found again and are left out.
    if (IsValidIndex(current) && !items[current]->GetText().IsEmpty()) {
        element.SetAttribute("selected", items[current]->GetText());
        wrote = true;
    }
    for (OxListItem* item : items) {
        OxString text = item->GetText();
        OxCheckBoxState check = itemChecks ? item->GetCheck() : OxCheckBoxState(OxCheckBoxState::Off);
        bool isSelected = multiSelect && item->isSelected;
        // Items that are neither checked nor selected are not written; LoadState resets everything
        // first to match.
        if (text.IsEmpty() || (check == OxCheckBoxState::Off && !isSelected))
            continue;
        OxXMLItem& child = element.AppendSubItem("item");
        child.SetAttribute("id", text);
        if (check != OxCheckBoxState::Off)
            child.SetAttribute("check", (int)check);
        if (isSelected)
            child.SetAttribute("selected", 1);
        wrote = true;
    }
    return wrote;
}

void OxListBoxBase::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    for (OxListItem* item : items) {
        // Whatever the element doesn't mention must end up off, so the old state goes first.
        item->isSelected = false;
        if (!item->GetText().IsEmpty()) // others have nothing that could be restored
            item->SetCheck(OxCheckBoxState::Off);
    }
    // If the text is no longer in the list, the index is -1 and the current item stays.
    SetSelected(FindItemByText(element.GetAttribute("selected")), true);
    if (!itemChecks && !multiSelect)
        return;
    for (OxXMLItemIterator i(element, "item"); OxXMLItem* child = i.Next();) {
        int index = FindItemByText(child->GetAttribute("id"));
        // Items that have since disappeared are passed over.
        if (index < 0)
            continue;
        if (itemChecks && items[index]->hasCheckBox)
            SetCheck(index, OxCheckBoxState(std::clamp(child->GetInt32("check"), 0, 2)), true);
        SetItemSelected(index, child->GetInt32("selected") != 0, true);
    }
}

void OxListBoxBase::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    // Entries for features that are switched off are null, so the help follows the flags at the
    // time of the call.
    OxDescribeControl(
        item, multiSelect ? "Multi-selection listbox" : "Listbox", nullptr,
        {"<control>Left mouse button</control> selects an item. If you click on a check-box, the item will "
         "be checked/unchecked.",
         itemMovable ? "<control>Left mouse button drag</control> changes the order of items by moving "
                       "selected item(s)."
                     : nullptr,
         "<control>Mouse-wheel</control> scrolls the view.",
         "<control>Arrow keys</control>, <control>page-up</control> and <control>page-down</control> move "
         "the selection.",
         itemChecks ? "<control>Space</control> checks or unchecks selected item(s)." : nullptr,
         "<control>Home</control> key selects the first item, <control>End</control> selects the last one.",
         multiSelect ? "<control>Click with Ctrl</control> switches items selection state." : nullptr,
         multiSelect ? "<control>Click with Shift</control> selects all items from the clicked one to the "
                       "selected one."
                     : nullptr});
}
