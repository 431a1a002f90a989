/*
 * Shows a row of titles, tracks which one is hot and opens and closes the menus below them. Mouse
 * and keys lead to SetHotItem, which closes the menu of the previous title, marks the new one and,
 * while opensMenus is set, opens its menu. The menu reports its end with a MenuResult event, upon
 * which the bar posts OnMenu for a choice and closes it. GetContentSize also computes where the
 * titles lie, so it has to run before they are painted or hit.
 */
#include "gui/lists/MenuBar.h"

#include "core/XMLItem.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/styles/Style.h"

// Hangs on the menu of a title, which forgets it when it goes.
struct OxMenuBar::Item::MenuEnd : OxObject {
    explicit MenuEnd(Item* item) : item(item) {}
    // Runs while the menu is being deleted, so the item must let go of the pointer, or an owning
    // one would delete it a second time.
    ~MenuEnd() override
    {
        if (!item)
            return;
        item->menu.Detach();
        item->menuEnd = nullptr;
    }

    Item* item; // null after its own end
};

OxMenuBar::Item::Item(const OxContentDataRef& newContent, OxMenu* menu, bool ownsMenu)
    : content(newContent), menu(menu, ownsMenu)
{
    static const int tag = (int)OxString("MBIC").ToFourCC();
    content.Change().alignment = OxAlignment::Center;
    if (!menu)
        return;
    menuEnd = new MenuEnd(this);
    menu->attachments.SetTag(tag, OxObjectRef(OxObjectRef::Owned, menuEnd));
}

OxMenuBar::Item::~Item()
{
    // The menu is released after this, and lives on if it was borrowed; its MenuEnd must not reach
    // back to the item by then.
    if (menuEnd)
        menuEnd->item = nullptr;
}

OxMenuBar::OxMenuBar(OxControl* parent, const OxString& id) : OxControl(parent, id)
{
    Set(OxControlFlag::HotTrack);
    controlType = OxControlType::MenuBar;
    layoutRatio.y = 0;
    SetDefaultSize();
}

OxMenuBar::Item* OxMenuBar::AddItem(const OxContentDataRef& content, OxMenu* menu, bool ownsMenu)
{
    items.Add(new Item(content, menu, ownsMenu));
    return items.GetLast();
}

void OxMenuBar::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    for (OxXMLItemIterator i(element, "item"); OxXMLItem* child = i.Next();) {
        OxMenu* menu = child->HasSubItem("item") ? new OxMenu : nullptr;
        if (menu)
            menu->LoadFromXml(*child);
        OxContentDataRef content;
        content.LoadFromXml(*child);
        AddItem(content, menu);
    }
}

// Titles

void OxMenuBar::GetContentSize(int& width, int& height)
{
    OxStyle& look = GetStyle();
    int borders =
        look.GetMetric(OxStdMetric::MenuBarLeftSize) + look.GetMetric(OxStdMetric::MenuBarRightSize);
    int overlap = look.GetMetric(OxStdMetric::MenuBarOverlapSize);
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    width = height = 0;
    for (Item* item : items) {
        int textWidth, textHeight;
        item->content->Measure(*drawer, textWidth, textHeight);
        // Neighbours share the overlap. With an overlap of 5, borders of 20 and texts 40 and 50
        // wide, the first title covers 0 to 59, the second 55 to 124, and the width is 125.
        item->start = std::max(0, width - overlap);
        width = item->start + textWidth + borders;
        item->end = width - 1;
        height = std::max(height, textHeight);
    }
}

void OxMenuBar::ArrangeChildren()
{
    OxControl::ArrangeChildren();
    // Called for the start and end that it sets in the titles; the size is not used.
    int width, height;
    GetContentSize(width, height);
}

OxRectangle OxMenuBar::GetItemRect(const Item& item) const
{
    return {clientRect.x1 + item.start, clientRect.y1, clientRect.x1 + item.end, clientRect.y2};
}

int OxMenuBar::GetItemAt(int x) const
{
    // Where two titles overlap, the left one is found, as it comes first.
    for (int i = 0; i < items.GetCount(); i++)
        if (OxRectangle area = GetItemRect(*items[i]); x >= area.x1 && x <= area.x2)
            return i;
    return None;
}

OxStdCursor OxMenuBar::GetCursor(int x, int y, OxCursor*& own)
{
    int index = GetItemAt(x);
    return index >= 0 && items[index]->isEnabled ? OxStdCursor::Link : OxControl::GetCursor(x, y, own);
}

void OxMenuBar::Paint(OxDrawer& drawer)
{
    OxClipRestorer restorer(drawer, clientRect);
    for (int i = 0; i < items.GetCount(); i++)
        if (i != hotItem)
            PaintItem(drawer, i);
    if (hotItem >= 0 && hotItem < items.GetCount()) // lies over its neighbours
        PaintItem(drawer, hotItem);
}

void OxMenuBar::PaintItem(OxDrawer& drawer, int index)
{
    Item& item = *items[index];
    OxRectangle area = GetItemRect(item);
    GetStyle().DrawMenuBarItem(*this, drawer, area, index == hotItem, item.isEnabled);
    int oldState = drawer.GetState();
    drawer.SetState(item.isEnabled ? oldState : oldState & ~StateEnabled);
    area.x1 += GetStyle().GetMetric(OxStdMetric::MenuBarLeftSize);
    area.x2 -= GetStyle().GetMetric(OxStdMetric::MenuBarRightSize);
    item.content->Draw(drawer, area);
    drawer.SetState(oldState);
}

// Menus

void OxMenuBar::SetHotItem(int index)
{
    // Also closes the menu when the title stays the same but opensMenus was switched off, as by a
    // second click.
    if (index != hotItem || !opensMenus)
        CloseMenus();
    if (index != hotItem) {
        hotItem = index;
        Invalidate();
        PostNotify();
    }
    if (!opensMenus || openItem || index < 0 || index >= items.GetCount() || !items[index]->isEnabled ||
        !items[index]->menu)
        return;
    openItem = items[index];
    Set(OxControlFlag::InactiveClick); // the menu keeps the keyboard while the mouse is here
    OxRectangle area = GetItemRect(*openItem);
    // As the receiver, the bar gets the menu's result and the Left and Right keys that the menu
    // passes on.
    openItem->menu->PopupAt(GetScreenOrigin() + Point{area.x1, GetCurrentSize().y}, *this, this);
}

void OxMenuBar::CloseMenus()
{
    if (!openItem)
        return;
    // openItem is emptied first, since closing the window can deactivate the menu and make it
    // report a cancel; ProcessEvent then ignores that event.
    if (OxMenu* closed = std::exchange(openItem, nullptr)->menu.Get()) {
        closed->CloseSubmenu();
        closed->CloseWindow();
    }
    Set(OxControlFlag::InactiveClick, false);
}

void OxMenuBar::Press(int index)
{
    // One press opens and the next closes. A title without a menu is a command, so it ends with
    // nothing hot and nothing open.
    opensMenus = !opensMenus;
    if (index >= 0 && !items[index]->menu && items[index]->isEnabled) {
        items[index]->OnNotify.Post({nullptr, items[index]});
        OnMenu.Post({{nullptr, this}, nullptr, items[index]});
        opensMenus = false;
        index = None;
    }
    SetHotItem(index);
}

void OxMenuBar::Step(int distance)
{
    // Stops at the ends without wrapping round. With nothing hot, hotItem is -1 and a step either
    // way gives 0.
    SetHotItem(std::clamp(hotItem + distance, 0, std::max(0, items.GetCount() - 1)));
}

bool OxMenuBar::ProcessEvent(const OxSystemEvent& event)
{
    bool isKeyDown = event.type == OxSystemEvent::KeyDown;
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        Press(GetItemAt(ToControl(event).x));
        return true;
    case OxSystemEvent::MouseMove:
        SetHotItem(GetItemAt(ToControl(event).x));
        return true;
    case OxSystemEvent::MouseLeave:
        // The mouse also leaves when it goes down into an open menu, whose title has to stay hot.
        if (!HasFocus() && !opensMenus)
            SetHotItem(None);
        break;
    case OxSystemEvent::FocusGained:
        if (hotItem < 0)
            SetHotItem(0);
        break;
    case OxSystemEvent::FocusLost:
    case OxSystemEvent::Hidden:
        opensMenus = false;
        SetHotItem(None);
        break;
    case OxSystemEvent::MenuResult: {
        auto* menu = static_cast<OxMenu*>(event.other);
        if (!openItem || menu != openItem->menu.Get()) // being closed from here
            return true;
        // With this cleared, SetHotItem closes the menu even when the title stays the same, as it
        // does after a cancel.
        opensMenus = false;
        if (event.result == OxModalValue::OK)
            OnMenu.Post({{nullptr, this}, menu, menu->chosenItem});
        SetHotItem(event.result == OxModalValue::OK ? None : hotItem);
        topWindow->ActivateWindow();
        return true;
    }
    case OxSystemEvent::KeyDown:
    case OxSystemEvent::KeyUp:
        // These come from an open menu too, which redirects them here; opensMenus is still set
        // then, so the neighbour's menu opens.
        if (event.key == OxKey::Left || event.key == OxKey::Right) {
            if (isKeyDown)
                Step(event.key == OxKey::Left ? -1 : 1);
            return true;
        }
        if (event.key == OxKey::Return) {
            if (isKeyDown && hotItem >= 0)
                Press(hotItem);
            return true;
        }
        if (hotItem < 0)
            SetHotItem(0);
        break;
    default:
        break;
    }
    return OxControl::ProcessEvent(event);
}
