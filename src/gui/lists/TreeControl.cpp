/*
 * Shows a tree of items as a flat list of equally high rows and handles its scrolling, selection,
 * check marks and saved state. Actualise flattens the open part of the tree into rows; painting,
 * hit tests and keys then work with row numbers counted from firstRow. Changes to items or to
 * their open state therefore need an Actualise before row numbers are used again. User input ends
 * in SetSelectedItem, ToggleOpen or ToggleCheck, which post the events. Saved state names items by
 * the texts on their path, not by row.
 */
#include "gui/lists/TreeControl.h"

#include "core/StringList.h"
#include "core/XMLItem.h"
#include "graphics/Drawer.h"
#include "gui/ControlHelp.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/styles/Style.h"

namespace {
// Unscaled lengths. Each level has a column; lines and expand boxes stand in that left of the item.
constexpr int Margin = 2, Indent = 14, LineOffset = 5, LineGap = 4, ExpandBoxSize = 9, CheckBoxGap = 4;
} // namespace

OxTreeControlBase::OxTreeControlBase(OxControl* parent, const OxString& id) : OxControl(parent, id)
{
    controlType = OxControlType::TreeControl;
    Set(OxControlFlag::ShowPressed, false);
    scrollBar = new OxScrollBar(this, "VScrollBar", OxOrientation::Vertical);
    // SaveState stores the view's position as the path of the top item, so the bar keeps no state
    // of its own.
    scrollBar->Set(OxControlFlag::EnableSaveState, false);
    scrollBar->OnNotify.AddHandler(this, &OxTreeControlBase::OnScrollBarChange);
    (new OxLayoutRight(this))->Add(scrollBar);
    SetDefaultSize();
}

// Items

void OxTreeControlBase::SetRootItem(OxTreeItem* newRoot, bool owned)
{
    // Rows and selection refer to the old tree, so they are dropped before root is replaced.
    // Actualise then selects the first row of the new one, without an OnSelect.
    rows.Clear();
    selected = nullptr;
    firstRow = 0;
    root.Set(newRoot, owned);
    Actualise();
}

void OxTreeControlBase::RemoveItem(OxTreeItem* item, bool notify)
{
    if (item == root.Get()) {
        SetRootItem(nullptr);
        return;
    }
    // The selection has to move while the item still has its row, since the neighbour is looked up
    // by number. Removing the item in row 4 selects row 3; an item without a row has -1, and its
    // parent is selected instead.
    if (selected && selected->IsIn(item)) {
        int row = rows.IndexOf(item);
        SetSelectedItem(row > 0 ? (OxTreeItem*)rows[row - 1] : item->GetParent(), notify);
    }
    item->Remove();
    Actualise();
}

void OxTreeControlBase::ReloadItem(OxTreeItem* item)
{
    // A selection below the item would be left on something no longer in the tree, so it moves up
    // before the children go.
    if (selected && selected->IsIn(item))
        SetSelectedItem(item);
    item->UnloadChildren();
    Actualise();
}

OxTreeItem* OxTreeControlBase::FindItem(const OxList<OxString>& path)
{
    OxTreeItem* item = root.Get();
    // The walk ends at the first name without a match and keeps what was reached: {"A", "B", "C"}
    // gives B when B has no C, and an empty path gives the root. LoadPath relies on this when
    // items have vanished since the state was saved.
    for (int i = 0; item && i < path.GetCount(); i++) {
        OxTreeItem* child = item->FindChild(path[i]);
        if (!child)
            break;
        item = child;
    }
    return item;
}

void OxTreeControlBase::AddRows(OxTreeItem& item)
{
    // A hidden root gets no row, and its children are listed even if it is closed, as there would
    // be no box to open it with. Each item comes directly before its open contents, which gives
    // the order on screen. Children of other closed items are not asked for here, so this walk
    // does not load them.
    bool isShown = showsRoot || &item != root.Get();
    if (isShown)
        rows.Add(&item);
    if (item.isOpen || !isShown)
        for (OxTreeItem* child : item.GetChildren())
            AddRows(*child);
}

void OxTreeControlBase::Actualise()
{
    // The top item is remembered by pointer because its number changes when rows come or go above
    // it. If it was row 10 and three rows were added above, it is found again at 13 and firstRow
    // follows.
    OxTreeItem* first = GetTopItem();
    rows.Reset();
    if (root)
        AddRows(*root);
    if (int row = rows.IndexOf(first); row >= 0) // stays where it is while others come and go above
        firstRow = row;
    int page = GetVisibleRowCount();
    // With fewer rows than fit, the upper limit is negative and the outer max turns it into 0: 5
    // rows on a page of 8 give -3, then 0. std::clamp would not allow such crossed limits.
    firstRow = std::max(0, std::min(firstRow, rows.GetCount() - page));
    // Assigned directly, so no OnSelect tells of this default selection.
    if (!selected && !rows.IsEmpty())
        selected = rows[0];
    scrollBar->SetRange(0, std::max(0, rows.GetCount() - 1), firstRow, std::max(1, page));
    Invalidate();
}

// Selection and state

void OxTreeControlBase::SetSelectedItem(OxTreeItem* item, bool notify)
{
    if (item == selected)
        return;
    // The exchange stores the new item and yields the old one, so both rows are repainted. An item
    // without a row, or null, gives an empty rectangle.
    for (OxTreeItem* changed : {std::exchange(selected, item), item})
        InvalidateRect(GetItemRect(changed));
    if (notify)
        OnSelect.Post({nullptr, this});
}

void OxTreeControlBase::OpenParents(OxTreeItem* item)
{
    if (!item)
        return;
    bool opens = false;
    for (OxTreeItem* above = item->GetParent(); above; above = above->GetParent()) {
        // Asked before SetOpen changes the answer. The item itself is left as it is; only what it
        // lies in is opened.
        opens |= !above->isOpen;
        above->SetOpen(true);
    }
    // An item added since the last Actualise has no row even when everything above it was open
    // already.
    if (opens || rows.IndexOf(item) < 0)
        Actualise();
}

void OxTreeControlBase::ShowItem(OxTreeItem* item)
{
    OpenParents(item);
    int row = rows.IndexOf(item), page = std::max(1, GetVisibleRowCount());
    // Scrolls no farther than needed. Row 20 on a page of 10 is in view while firstRow is 11 to
    // 20, so 5 becomes 11 and 15 stays. The page of at least 1 keeps the lower limit from passing
    // the upper one.
    if (row >= 0)
        SetFirstRow(std::clamp(firstRow, row - page + 1, row));
}

void OxTreeControlBase::SetTopItem(OxTreeItem* item)
{
    OpenParents(item);
    if (int row = rows.IndexOf(item); row >= 0)
        SetFirstRow(row);
}

void OxTreeControlBase::SetFirstRow(int row)
{
    int old = firstRow;
    firstRow = std::max(0, std::min(row, rows.GetCount() - GetVisibleRowCount()));
    // firstRow is set before the scroll bar is moved, so a call that comes back through
    // OnScrollBarChange with the same position ends here and OnScroll is not posted twice.
    if (firstRow == old)
        return;
    scrollBar->SetPosition(firstRow);
    Invalidate();
    OnScroll.Post({nullptr, this});
}

void OxTreeControlBase::SetOpen(OxTreeItem* item, bool on)
{
    // A selected item inside a closed one would have no row, and the keys count from the selected
    // row. This leaves rows untouched, so ToggleOpen and SetChildrenExpanded call Actualise
    // afterwards.
    if (!on && selected && selected->IsIn(item))
        SetSelectedItem(item, true);
    item->SetOpen(on);
}

void OxTreeControlBase::SetChildrenExpanded(OxTreeItem* item, bool on)
{
    for (OxTreeItem* child : item->GetChildren())
        SetOpen(child, on);
    Actualise();
}

void OxTreeControlBase::ToggleOpen(OxTreeItem* item)
{
    if (item->IsLeaf())
        return;
    bool opens = !item->isOpen;
    SetOpen(item, opens);
    Actualise();
    // Showing the last child scrolls down, and showing the item scrolls back if that pushed it out
    // of view. With a page of 10, firstRow 0, the item in row 4 and 20 childless children, the
    // first call gives firstRow 15 and the second 4, so the item stands on top with nine children
    // below it.
    if (opens) { // as many of its children as fit
        // IsLeaf can be overridden and may promise children that turn out not to exist, so the
        // list is tested again.
        if (!item->GetChildren().IsEmpty())
            ShowItem(item->GetChildren().GetLast());
        ShowItem(item);
    }
    OnOpen.Post({{nullptr, this}, item});
}

void OxTreeControlBase::ToggleCheck(OxTreeItem* item)
{
    if (!item->isEnabled)
        return;
    // Any state other than Off turns Off, so the third state is cleared by the first click and not
    // set by this method.
    item->check = item->check == OxCheckBoxState::Off ? OxCheckBoxState::On : OxCheckBoxState::Off;
    InvalidateRect(GetItemRect(item));
    OnCheck.Post({{nullptr, this}, item});
}

// View

void OxTreeControlBase::SetItemHeight(int height)
{
    itemHeight = height;
    Actualise();
}

int OxTreeControlBase::GetItemHeight() const
{
    int usual = GetStyle().GetMetric(OxStdMetric::DefaultTreeItemHeight); // 0 when the look has none
    // A height set by the caller is scaled, while the style's metric is taken as it is. The result
    // is at least 1 because GetItemAt and GetVisibleRowCount divide by it.
    return std::max(1, itemHeight == StyleItemHeight ? usual : ScaleY(itemHeight));
}

OxTreeItem* OxTreeControlBase::GetItemAtIndex(int index) const
{
    return index >= 0 && index < rows.GetCount() ? (OxTreeItem*)rows[index] : nullptr;
}

OxTreeItem* OxTreeControlBase::GetItemAt(int y) const
{
    // With rows 20 pixels high and firstRow 3, a point 45 pixels below the top is in row 3 + 45 /
    // 20 = 5. Division rounds towards zero, so a point just above the client area would count as
    // the first row; GetCursor and ProcessEvent test for that area beforehand.
    return GetItemAtIndex(firstRow + (y - clientRect.y1) / GetItemHeight());
}

OxRectangle OxTreeControlBase::GetRowRect(int row) const
{
    int y = clientRect.y1 + (row - firstRow) * GetItemHeight();
    // A row whose top edge is inside the client area counts as in view even if its lower part is
    // cut off, so Paint draws it too. The -1 of an item without a row is below firstRow and ends
    // up here as well.
    if (row < firstRow || y > clientRect.y2)
        return {0, 0, -1, -1};
    return {clientRect.x1, y, clientRect.x2, y + GetItemHeight() - 1};
}

void OxTreeControlBase::GetContentSize(int& width, int& height)
{
    width = 0;
    height = GetItemHeight() * minVisibleRows;
}

void OxTreeControlBase::ArrangeChildren()
{
    bool isFirst = !Is(OxControlFlag::Arranged);
    OxControl::ArrangeChildren();
    Actualise();
    // Scrolling to an item depends on the height of the client area, so a selection made before
    // the first arrangement is brought into view now. Later arrangements leave the user's position
    // alone.
    if (isFirst && selected)
        ShowItem(selected);
}

int OxTreeControlBase::GetContentLeft(const OxTreeItem& item) const
{
    // A shown root takes one more column, as showsRoot adds 1 or 0. Unscaled, an item at depth 2
    // starts at 2 + 3 * 14 = 44 with the root shown and at 2 + 2 * 14 = 30 without it.
    return clientRect.x1 + ScaleX(Margin) + (item.GetDepth() + showsRoot) * ScaleX(Indent);
}

OxRectangle OxTreeControlBase::GetCheckBoxRect(const OxTreeItem& item, const OxRectangle& row) const
{
    int size = GetStyle().GetMetric(OxStdMetric::TreeItemCheckBoxSize);
    int x = GetContentLeft(item), y = row.y1 + row.GetHeight() / 2 - size / 2;
    return {x, y, x + size - 1, y + size - 1};
}

bool OxTreeControlBase::IsCheckBoxAt(const OxTreeItem& item, int x) const
{
    // Only the horizontal extent is used, so an empty row rectangle will do.
    OxRectangle box = GetCheckBoxRect(item, {});
    return itemChecks && item.hasCheckBox && x >= box.x1 && x <= box.x2;
}

bool OxTreeControlBase::IsExpandBoxAt(OxTreeItem& item, int x) const
{
    int right = GetContentLeft(item);
    // The whole column left of the content reacts, not just the drawn box. IsLeaf is asked last
    // because it may load the children.
    return showLines && x >= right - ScaleX(Indent) && x < right && !item.IsLeaf();
}

// Painting

void OxTreeControlBase::Paint(OxDrawer& drawer)
{
    OxClipRestorer restorer(drawer, clientRect);
    OxRectangle visible = drawer.GetClipRectangle();
    for (int i = firstRow; i < rows.GetCount(); i++) {
        OxRectangle row = GetRowRect(i);
        // Rows run downwards, so the first one below the visible part ends the painting.
        if (row.IsEmpty() || row.y1 > visible.y2)
            return;
        if (row.y2 >= visible.y1)
            PaintItem(drawer, *rows[i], {row.x1 + 2, row.y1, row.x2 - 2, row.y2});
    }
}

void OxTreeControlBase::PaintItem(OxDrawer& drawer, OxTreeItem& item, const OxRectangle& row)
{
    int oldState = drawer.GetState();
    drawer.SetState(item.isEnabled ? oldState : oldState & ~StateEnabled);
    bool isSelected = &item == selected;
    // A disabled item passes no flags even when it is selected; the style learns of the selection
    // through the separate argument.
    int flags = item.isEnabled ? OxStyle::ItemEnabled | (isSelected ? OxStyle::ItemSelected : 0) : 0;
    GetStyle().DrawItemBackground(*this, drawer, row, flags, isSelected);
    if (showLines)
        PaintLines(drawer, item, row);
    int x = GetContentLeft(item);
    if (itemChecks && item.hasCheckBox) {
        OxRectangle box = GetCheckBoxRect(item, row);
        GetStyle().DrawCheckIcon(*this, drawer, item.check, box);
        x = box.x2 + ScaleX(CheckBoxGap);
    }
    item.GetContent()->Draw(drawer, {x, row.y1, row.x2, row.y2});
    // The drawer is shared with the rows that follow, so a disabled item must not leave its state
    // behind.
    drawer.SetState(oldState);
}

void OxTreeControlBase::PaintLines(OxDrawer& drawer, OxTreeItem& item, const OxRectangle& row)
{
    OxStyle& look = GetStyle();
    int indent = ScaleX(Indent), middle = (row.y1 + row.y2) / 2;
    int x = GetContentLeft(item) - indent + ScaleX(LineOffset);
    // The line comes down from the row above. For a last child it stops at the middle, where the
    // branch to the content begins, otherwise it runs on to the next sibling.
    if (item.GetParent())
        look.DrawTreeLine(*this, drawer, {x, row.y1}, {x, item.IsLastChild() ? middle : row.y2});
    look.DrawTreeLine(*this, drawer, {x, middle}, {GetContentLeft(item) - ScaleX(LineGap), middle});
    if (!item.IsLeaf()) {
        int size = ScaleX(ExpandBoxSize), left = x - size / 2, top = middle - size / 2;
        look.DrawExpandBox(*this, drawer, {left, top, left + size, top + size}, {x, middle}, item.isOpen);
    }
    // Each step to the left is the column of one ancestor. Its line passes through this row only
    // if the ancestor has a later sibling further down. A hidden root has no column, so the walk
    // stops before it.
    for (OxTreeItem* above = item.GetParent(); above && (showsRoot || above != root.Get());
         above = above->GetParent()) {
        x -= indent;
        if (!above->IsLastChild())
            look.DrawTreeLine(*this, drawer, {x, row.y1}, {x, row.y2});
    }
}

// Input

OxStdCursor OxTreeControlBase::GetCursor(int x, int y, OxCursor*& own)
{
    OxTreeItem* item = clientRect.Contains(x, y) ? GetItemAt(y) : nullptr;
    if (item && (IsCheckBoxAt(*item, x) || IsExpandBoxAt(*item, x)))
        return OxStdCursor::Link;
    return OxControl::GetCursor(x, y, own);
}

bool OxTreeControlBase::ProcessEvent(const OxSystemEvent& event)
{
    if (!root)
        return OxControl::ProcessEvent(event);
    Point point = ToControl(event);
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
    // A double-click on a box acts like a single one, so quick repeated clicks toggle it each
    // time. Elsewhere it selects first and then opens or closes.
    case OxSystemEvent::LeftDoubleClick: {
        if (!clientRect.Contains(point.x, point.y))
            break;
        OxTreeItem* item = GetItemAt(point.y);
        if (!item)
            return true;
        if (IsCheckBoxAt(*item, point.x)) {
            ToggleCheck(item);
        } else if (IsExpandBoxAt(*item, point.x)) {
            ToggleOpen(item);
        } else {
            SetSelectedItem(item, true);
            if (event.type == OxSystemEvent::LeftDoubleClick)
                ToggleOpen(item);
        }
        return true;
    }
    case OxSystemEvent::MouseWheel:
        if (scrollBar->IsShown())
            return scrollBar->ProcessEvent(event);
        // Positive steps move up: one step from row 5 selects row 4.
        SelectRow(rows.IndexOf(selected) - event.GetWheelSteps());
        return true;
    case OxSystemEvent::KeyDown:
    case OxSystemEvent::KeyUp:
        if (ProcessKey(event))
            return true;
        break;
    default:
        break;
    }
    return OxControl::ProcessEvent(event);
}

void OxTreeControlBase::SelectRow(int row)
{
    if (rows.IsEmpty())
        return;
    // Callers may ask for a row beyond either end: page-down from row 18 of 20 with a page of 10
    // asks for 28 and gets 19. The test for an empty list comes first because the upper limit
    // would be -1.
    OxTreeItem* item = rows[std::clamp(row, 0, rows.GetCount() - 1)];
    SetSelectedItem(item, true);
    ShowItem(item);
}

bool OxTreeControlBase::ProcessKey(const OxSystemEvent& event)
{
    bool isDown = event.type == OxSystemEvent::KeyDown;
    int row = rows.IndexOf(selected), page = GetVisibleRowCount();
    // Releasing a key is consumed without effect, so the base class sees neither half of a
    // keystroke handled here.
    auto select = [&](int target) {
        if (isDown)
            SelectRow(target);
        return true;
    };
    switch (event.key) {
    case OxKey::Up:
        return select(row - 1);
    case OxKey::Down:
        return select(row + 1);
    case OxKey::PageUp:
        return select(row - page);
    case OxKey::PageDown:
        return select(row + page);
    case OxKey::Home:
        return select(0);
    case OxKey::End:
        return select(rows.GetCount() - 1);
    case OxKey::Space:
    case OxKey::Return:
        if (!isDown || !selected)
            return true;
        // Space opens or closes the item when there is no check box to toggle.
        if (event.key == OxKey::Space && itemChecks && selected->hasCheckBox)
            ToggleCheck(selected);
        else
            ToggleOpen(selected);
        return true;
    default:
        return false;
    }
}

void OxTreeControlBase::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    OxDescribeControl(
        item, "Tree-control", nullptr,
        {"<control>Left mouse button</control> selects an item. If you click on a check-box, the item will "
         "be checked/unchecked.",
         "<control>Mouse-wheel</control>, <control>up</control> and <control>down</control> arrow keys, "
         "<control>page-up</control> and <control>page-down</control> move the selection.",
         "<control>Enter</control> opens/closes selected item.",
         "<control>Space</control> checks or unchecks selected item.",
         "<control>Home</control> key selects the topmost item, <control>End</control> selects the last "
         "one."});
}

// Documents

void OxTreeControlBase::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    showsRoot = element.GetInt32("showroot", showsRoot);
    itemChecks = element.GetInt32("itemchecks", itemChecks);
    minVisibleRows = element.GetInt32("minvisiblerows", minVisibleRows);
    // Comes last because it rebuilds the rows, which depend on showsRoot. Attributes that are
    // absent keep the current values.
    SetItemHeight(element.GetInt32("itemheight", itemHeight));
}

void OxTreeControl::LoadFromXml(OxXMLItem& element)
{
    OxTreeControlT::LoadFromXml(element);
    OxTreeItem* marked = nullptr;
    auto* item = new OxTreeControlItem;
    item->LoadFromXml(element.AddSubItem("item"), marked);
    // Setting the root resets the selection, so the marked item can be selected only afterwards.
    // If several are marked, the last one read wins.
    SetRootItem(item);
    if (marked)
        SetSelectedItem(marked);
}

// Items are named by their texts, which may have changed when the state is read again.

void OxTreeControlBase::SavePath(OxTreeItem* item, OxXMLItem& element, const char* name) const
{
    if (!item)
        return;
    OxStringList path;
    // Collected from the item upwards and inserted in front, so the path reads from the top down.
    // The root is left out because FindItem starts there, and empty texts because FindChild
    // matches none.
    for (; item->GetParent(); item = item->GetParent())
        if (OxString text = item->GetText(); !text.IsEmpty())
            path.Insert(0, text);
    OxXMLItem& saved = element.AppendSubItem(name);
    for (const OxString& text : path)
        saved.AppendSubItem("item").SetAttribute("id", text);
}

OxTreeItem* OxTreeControlBase::LoadPath(OxXMLItem& element, const char* name)
{
    OxStringList path;
    for (OxXMLItemIterator i(element.AddSubItem(name), "item"); OxXMLItem* item = i.Next();)
        path.Add(item->GetAttribute("id"));
    return FindItem(path);
}

bool OxTreeControlBase::SaveItem(OxTreeItem& item, OxXMLItem& element) const
{
    bool wrote = false;
    if (itemChecks && item.check != OxCheckBoxState::Off) {
        element.SetAttribute("check", 1);
        wrote = true;
    }
    if (item.isOpen) {
        element.SetAttribute("open", 1);
        wrote = true;
    }
    // Children not loaded yet are not loaded just for saving. Inside a closed item only check
    // marks make the descent worthwhile.
    if (!item.HasLoadedChildren() || (!item.isOpen && !itemChecks))
        return wrote;
    for (OxTreeItem* child : item.GetChildren()) {
        OxString text = child->GetText();
        if (text.IsEmpty())
            continue;
        OxXMLItem& saved = element.AppendSubItem("item");
        // The child writes into its element before it is known whether there is anything to keep,
        // so an element that stays empty is deleted again. Absence then means closed and
        // unchecked, which LoadState restores by closing everything first.
        if (SaveItem(*child, saved)) {
            saved.SetAttribute("id", text);
            wrote = true;
        } else {
            saved.Delete();
        }
    }
    return wrote;
}

// With all that lies in it
void OxTreeControlBase::CloseItem(OxTreeItem& item)
{
    if (item.HasLoadedChildren())
        for (OxTreeItem* child : item.GetChildren())
            CloseItem(*child);
    item.check = OxCheckBoxState::Off;
    item.SetOpen(false);
}

void OxTreeControlBase::LoadItem(OxTreeItem& item, OxXMLItem& element)
{
    if (itemChecks)
        item.check = element.GetAttribute("check").ToInt32() ? OxCheckBoxState::On : OxCheckBoxState::Off;
    item.SetOpen(element.GetAttribute("open").ToInt32());
    // FindChild loads children where needed, so only branches named in the saved state are
    // followed. A name without a match is skipped with all that lies below it.
    for (OxXMLItemIterator i(element, "item"); OxXMLItem* saved = i.Next();)
        if (OxTreeItem* child = item.FindChild(saved->GetAttribute("id")))
            LoadItem(*child, *saved);
}

bool OxTreeControlBase::SaveState(OxXMLItem& element)
{
    OxControl::SaveState(element);
    SavePath(selected, element, "selected");
    SavePath(GetTopItem(), element, "firstvisible");
    if (root)
        SaveItem(*root, element);
    return true;
}

void OxTreeControlBase::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    if (!root)
        return;
    // Without a selection Actualise takes the first row, and OnSelect is posted afterwards only if
    // the saved path leads to another item.
    selected = nullptr;
    CloseItem(*root);
    LoadItem(*root, element);
    Actualise();
    SetSelectedItem(LoadPath(element, "selected"), true);
    // Needs the rows built from the restored open states. An item without a row gives -1, which
    // SetFirstRow turns into 0.
    SetFirstRow(rows.IndexOf(LoadPath(element, "firstvisible")));
}
