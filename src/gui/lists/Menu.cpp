/*
 * Sizes, places and runs a pop-up menu and the submenus that open from it. Prepare measures the
 * window and clears the result and links of the last run, so callers set theirs after it. Menus
 * are linked upwards by parentMenu and downwards by openSubmenu; a choice or a cancel in one of
 * them is stored in the root, which closes the chain. The root then ends its modal run or, if it
 * has a receiver, sends it a MenuResult event.
 */
#include "gui/lists/Menu.h"

#include "core/XMLItem.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/WindowPlace.h"
#include "gui/richtext/STML.h"
#include "gui/styles/Style.h"

namespace {
constexpr int ArrowMargin = 12;

const OxBitmap& GetArrow(OxDrawer& drawer)
{
    return *drawer.GetIcon(OxStdIcon::Right);
}

// Filled one after the other by rows of these heights
int CountColumns(const OxList<int>& heights, int columnHeight)
{
    // Empty input gives 1. With heights 20, 20, 30 and a column height of 45, the sum reaches 20,
    // 40, 70; 70 is too much, so the third row starts column 2 with 30 used.
    int count = 1, used = 0;
    for (int height : heights)
        if ((used += height) > columnHeight) {
            used = height;
            count++;
        }
    return count;
}
} // namespace

OxMenu::OxMenu(OxControl* owner, const OxString& id) : OxListBoxT(nullptr, id)
{
    using enum OxControlFlag;
    for (OxControlFlag flag : {ResizableX, ResizableY, MoveToCenter, AutoSaveState})
        Set(flag, false);
    for (OxControlFlag flag : {Popup, InactiveClick, CancelOnDeactivate})
        Set(flag);
    controlType = OxControlType::Menu;
    CreateWindow(owner, OxString());
    captionType = OxCaptionType::None;
    captionButtons = CaptionClose;
    windowPlace->resizeBorderWidth = 0;
    skipDisabled = selectOnMove = true;
    OnChange.AddHandler(this, &OxMenu::OnSelectionChange);
}

void OxMenu::AddSeparator()
{
    // Being disabled, the row is refused by ActivateCurrent, so its id 0 is not reported as a
    // choice.
    auto* item = new OxMenuItem("<hline>", OxMenuItem::NoIcon, 0);
    item->isEnabled = false;
    AddItem(item);
}

void OxMenu::LoadFromXml(OxXMLItem& element)
{
    OxListBoxT::LoadFromXml(element);
    for (OxXMLItemIterator i(element, "item"); OxXMLItem* child = i.Next();) {
        int icon = child->HasAttribute("icon") ? (int)OxStdIcon::Parse(child->GetAttribute("icon"))
                                               : OxMenuItem::NoIcon;
        auto* item = new OxMenuItem(child->GetAttribute("text"), icon, child->GetAttribute("id").ToInt32());
        AddItem(item);
        if (!child->HasSubItem("item"))
            continue;
        item->submenu.Set(new OxMenu);
        item->submenu->LoadFromXml(*child);
    }
}

// Opening

// It is measured for the screen on which it lies, so it goes there first.
void OxMenu::Prepare(Point point)
{
    PlaceOnScreen(point);
    scrollBar->SetVisible(false);
    DetectMinimalSize();
    // Measured without the scroll bar first, and again with it if the rows don't fit.
    if (isLargerThanScreen) {
        scrollBar->SetVisible(true);
        DetectMinimalSize();
    }
    SetSize(minimalSize.x, minimalSize.y);
    PlaceOnScreen(point);
    // Clears what an earlier run left behind. PopupAt and OpenSubmenu set resultReceiver and
    // parentMenu after this call, or they would be lost.
    chosenItem = nullptr;
    chosenId = NothingChosen;
    openSubmenu = parentMenu = nullptr;
    resultReceiver = nullptr;
}

void OxMenu::PrepareAtCursor(OxControl* newOwner)
{
    InheritStyle(newOwner);
    Prepare(newOwner ? newOwner->GetPopupPosition() : GetMouseScreenPosition());
}

int OxMenu::RunModal(OxControl* newOwner)
{
    PrepareAtCursor(newOwner);
    OxListBoxT::RunModal(newOwner);
    // Taken from chosenId and not from the base's result, so an item with the id -1 would count as
    // Cancel.
    return chosenId == NothingChosen ? OxModalValue::Cancel : OxModalValue::OK;
}

void OxMenu::ShowModalAsync(OxControl* newOwner)
{
    PrepareAtCursor(newOwner);
    OxListBoxT::ShowModalAsync(newOwner);
}

void OxMenu::PopupAt(Point point, OxControl& styleSource, OxControl* newResultReceiver)
{
    InheritStyle(&styleSource);
    Prepare(point);
    resultReceiver = newResultReceiver;
    Show();
    ActivateWindow();
    UpdateWindow();
}

// The chain of submenus

OxMenu* OxMenu::GetRootMenu()
{
    OxMenu* menu = this;
    while (menu->parentMenu)
        menu = menu->parentMenu;
    return menu;
}

bool OxMenu::IsInChain(const OxControl* window)
{
    // Starts at the root, so the answer is the same from whichever menu of the chain asks. A null
    // window gives false.
    for (OxMenu* menu = GetRootMenu(); menu; menu = menu->openSubmenu)
        if (menu == window)
            return true;
    return false;
}

void OxMenu::OpenItemSubmenu(int index)
{
    if (IsValidIndex(index))
        OpenSubmenu(items[index]->isEnabled ? GetItem(index)->submenu.Get() : nullptr, index);
}

void OxMenu::OpenSubmenu(OxMenu* submenu, int index)
{
    // Mouse moves over the same row come here again and again; the submenu that is already open
    // must stay as it is.
    if (submenu == openSubmenu)
        return;
    if (openSubmenu) {
        openSubmenu->CloseSubmenu();
        openSubmenu->Set(OxControlFlag::ShownAsWindow, false); // or it would come back with this one
        openSubmenu->Hide();
    }
    openSubmenu = submenu;
    if (!submenu)
        return;
    submenu->SetOwner(this);
    // The size must be known before a side can be chosen. Preparing it at this menu's position
    // measures it for the same screen, and clears parentMenu, which is therefore set afterwards.
    submenu->Prepare(position);
    submenu->parentMenu = this;
    int right = position.x + size.x, left = position.x - submenu->size.x;
    OxRectangle area = GetWorkArea();
    // x2 is the last pixel inside, hence the + 1. With this menu at x 700 and 200 wide, a submenu
    // 150 wide and an area of 0 to 999, right is 900 and 1050 exceeds 1000; left is 550, so it
    // opens there. If neither side has room, right is taken.
    bool opensLeft = right + submenu->size.x > area.x2 + 1 && left >= area.x1;
    submenu->PlaceOnScreen({opensLeft ? left : right, position.y + GetItemRect(index).y1});
    submenu->Show();
    ActivateWindow(); // the keys stay here until the user goes over
}

// Choosing

void OxMenu::ActivateCurrent()
{
    if (!IsValidIndex(current) || !items[current]->isEnabled)
        return;
    OxMenuItem* item = GetItem(current);
    if (item->submenu) {
        OpenItemSubmenu(current);
        return;
    }
    // The root's caller is the one who reads the result. It is stored before Close, as a receiver
    // reads chosenItem on getting the event.
    OxMenu* root = GetRootMenu();
    root->chosenItem = item;
    root->chosenId = item->id;
    item->OnNotify.Post({nullptr, item});
    root->Close(OxModalValue::OK);
}

void OxMenu::Cancel()
{
    // Escape in a submenu ends the whole chain, not just that level.
    OxMenu* root = GetRootMenu();
    root->chosenId = NothingChosen;
    root->Close(OxModalValue::Cancel);
}

void OxMenu::Close(int result)
{
    CloseSubmenu();
    if (!resultReceiver) {
        EndModal(result);
        return;
    }
    OxSystemEvent event;
    event.type = OxSystemEvent::MenuResult;
    event.other = this;
    event.result = result;
    // The window is still open here; the receiver has to close it, as OxMenuBar does through
    // CloseMenus.
    resultReceiver->DispatchEvent(event);
}

// Input

bool OxMenu::ProcessEvent(const OxSystemEvent& event)
{
    if (event.IsKeyboard() && ProcessMenuKey(event))
        return true;
    if (event.type != OxSystemEvent::Activation || event.active)
        return OxListBoxT::ProcessEvent(event);
    // Going over to a submenu or back deactivates a window too, but stays in the chain. Once a
    // result is set, Cancel must not run, since it would overwrite chosenId with NothingChosen.
    if (GetRootMenu()->modalResult == OxModalValue::None && !IsInChain(event.other))
        Cancel();
    return true;
}

bool OxMenu::ProcessMenuKey(const OxSystemEvent& event)
{
    bool isDown = event.type == OxSystemEvent::KeyDown;
    switch (event.key) {
    case OxKey::Return:
    case OxKey::Space:
        if (isDown)
            ActivateCurrent();
        return true;
    case OxKey::Escape:
        if (isDown)
            Cancel();
        return true;
    case OxKey::Left:
        if (!isDown)
            return true;
        if (OxMenu* above = parentMenu) {
            // The menu above is activated before this one is hidden, so that the activation stays
            // in the chain and nothing is cancelled.
            above->ActivateWindow();
            above->CloseSubmenu();
        } else if (resultReceiver) {
            RedirectMouseEvent(*resultReceiver, event);
        } else {
            return false; // to the column beside
        }
        return true;
    case OxKey::Right:
        if (!isDown)
            return true;
        if (IsValidIndex(current) && GetItem(current)->submenu) {
            OpenItemSubmenu(current);
            openSubmenu->ActivateWindow();
        } else if (resultReceiver) {
            RedirectMouseEvent(*resultReceiver, event);
        } else {
            return false;
        }
        return true;
    default:
        return false;
    }
}

void OxMenu::SelectFromInput(const OxSystemEvent& event, int index)
{
    OxListBoxT::SelectFromInput(event, index);
    if (event.type == OxSystemEvent::LeftButtonUp)
        ActivateCurrent();
    else if (event.type == OxSystemEvent::MouseMove)
        OpenItemSubmenu(current); // also of the item that was current when the menu opened
}

OxStdCursor OxMenu::GetCursor(int x, int y, OxCursor*&)
{
    int index = IsClickable({x, y}) ? ItemFromPoint(x, y) : -1;
    return IsValidIndex(index) && items[index]->isEnabled ? OxStdCursor::Link : OxStdCursor::Arrow;
}

// Look

int OxMenu::GetArrowWidth(OxDrawer& drawer) const
{
    // One submenu is enough to reserve the space in all rows, which keeps their contents equally
    // wide.
    for (OxListItem* item : items)
        if (static_cast<OxMenuItem*>(item)->submenu)
            return GetArrow(drawer).GetWidth() + ArrowMargin;
    return 0;
}

int OxMenu::MeasureItem(int index, OxDrawer& drawer)
{
    return std::max(GetStyle().GetMetric(OxStdMetric::DefaultListBoxItemHeight),
                    OxListBoxT::MeasureItem(index, drawer) + 2);
}

// A menu without columns of its own gets as many as the screen needs for all rows; where it is too narrow for
// them, the rest is scrolled to.
void OxMenu::GetContentSize(int& width, int& height)
{
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    OxRectangle area = GetWorkArea();
    int roomX = GetStyle().SubtractBorders(*this, false, area.GetWidth());
    int roomY = GetStyle().SubtractBorders(*this, true, area.GetHeight());
    int extra = GetArrowWidth(*drawer) + 4;
    if (itemChecks)
        extra += GetStyle().GetMetric(OxStdMetric::ListBoxItemCheckBoxSize) + 2 * spacing;
    // Starts at 1 because an empty menu would otherwise divide by zero below.
    int cell = 1;
    for (OxListItem* item : items) {
        int used = 0;
        item->GetContent()->HeightForWidth(*drawer, roomX - extra, &used);
        cell = std::max(cell, used + extra);
    }
    columnWidth = cell;
    int mostColumns = std::max(1, roomX / cell);
    OxList<int> heights;
    for (int i = 0; i < items.GetCount(); i++)
        heights.Add(MeasureItem(i, *drawer));
    int highest = heights.IsEmpty() ? 0 : *std::max_element(heights.begin(), heights.end());

    if (itemHeight == StyleItemHeight && columnCount == 1)
        itemHeight = 0; // each as its content needs
    if (itemHeight != 0) {
        itemHeight = std::max(GetItemHeight(), highest); // the window may have that size already
        rawItemHeight = true;
        int count = items.GetCount(), rowsThatFit = std::max(1, roomY / itemHeight);
        // Both divisions round up. With 25 rows of 20 pixels in 200 pixels, 10 rows fit and 3
        // columns are needed. If the width allows 2, they get 13 rows each, more than 10, so the
        // menu scrolls at a height of 200.
        columnCount = std::max(columnCount, (count + rowsThatFit - 1) / rowsThatFit);
        columnCount = std::clamp(columnCount, 1, mostColumns);
        int rows = (count + columnCount - 1) / columnCount;
        isLargerThanScreen = rows > rowsThatFit;
        height = std::min(rows, rowsThatFit) * itemHeight;
    } else {
        // The columns needed at full height are kept, then the least height is sought that still
        // does with them. Four rows of 20 in 70 pixels need 2 columns; a height of 40 is enough
        // for that, giving two and two instead of three and one.
        columnCount = std::min(CountColumns(heights, roomY), mostColumns);
        height = highest;
        while (height < roomY && CountColumns(heights, height) > columnCount)
            height++;
        isLargerThanScreen = CountColumns(heights, height) > columnCount;
    }
    width = columnCount * cell;
}

void OxMenu::DrawItemContent(OxDrawer& drawer, const OxContentDataRef& content, OxRectangle rectangle,
                             int index)
{
    // Rows without an arrow lose the space too. With x2 at 199 and a width of 20, the arrow gets
    // 180 to 199 and the content ends at 179.
    if (int arrowWidth = GetArrowWidth(drawer)) {
        const OxBitmap& arrow = GetArrow(drawer);
        if (GetItem(index)->submenu)
            drawer.AlignedStretchBlt(
                {rectangle.x2 - arrowWidth + 1, rectangle.y1, rectangle.x2, rectangle.y2}, arrow,
                arrow.GetBounds(), OxStretchFlags(), 255, OxColorOp::Alphablend);
        rectangle.x2 -= arrowWidth;
    }
    OxListBoxT::DrawItemContent(drawer, content, rectangle, index);
}
