/*
 * Shows a row of tabs, makes the page of the selected one visible and scrolls the row if it is too
 * long. PlaceTabs computes positions in the unscrolled row, and GetTabRect shifts them by
 * scrollOffset for painting and hit testing. Clicks and the menu select through BindSelected,
 * which has Actualise switch the pages and scroll to the tab. ArrangeChildren has to place the
 * tabs before it scrolls, since ScrollTo reads their positions. With fitsAllTabs the tabs are
 * stretched or shrunk to the width instead.
 */
#include "gui/controls/TabSet.h"

#include "core/StoreContext.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/ControlHelp.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/Menu.h"
#include "gui/styles/Style.h"

#include <algorithm>

namespace {
void Tint(OxDrawer& drawer, const OxRectangle& rectangle)
{
    drawer.FillRectangle(rectangle, drawer.GetColor(OxStdColor::Shape).GetFaded(30), OxColorOp::Alphablend);
}
} // namespace

OxTabSet::OxTabSet(OxControl* parent, const OxString& id, bool fitsAllTabs)
    : OxItemRow(parent, id), fitsAllTabs(fitsAllTabs)
{
    controlType = OxControlType::TabSet;
    layoutRatio.y = 0;
    SetDefaultSize();
    scrollLeft = AddScrollButton("Down", OxStdIcon::Left, &OxTabSet::OnScrollLeft);
    scrollRight = AddScrollButton("Up", OxStdIcon::Right, &OxTabSet::OnScrollRight);
    (new OxLayoutLeft(this))->Add(scrollLeft);
    (new OxLayoutRight(this))->Add(scrollRight);
}

OxTabSet::~OxTabSet() = default;

OxButton* OxTabSet::AddScrollButton(const char* buttonId, OxStdIcon icon,
                                    void (OxTabSet::*onClick)(OxOnClickParams*))
{
    auto* button = new OxRepeaterButton(this, buttonId, OxContentDataRef::FromStdIcon(icon), this, onClick);
    button->Set(OxControlFlag::TabStop, false);
    // Hidden until ArrangeChildren finds that the tabs need more room than there is.
    button->Set(OxControlFlag::Visible, false);
    button->Set(OxControlFlag::UseParentHelp);
    return button;
}

OxTabSet::Tab& OxTabSet::AddTab(const OxContentDataRef& content, OxControl* page, int width)
{
    Tab tab;
    tab.content = content;
    tab.content.Change().alignment = OxAlignment::Center;
    tab.page = page;
    tab.givenWidth = width;
    // The count is the index the new tab is about to get, so this has to run before the tab is
    // added.
    if (page)
        page->SetVisible(tabs.GetCount() == GetSelected());
    tabs.Add(tab);
    UpdateLayout();
    return tabs.GetLast();
}

void OxTabSet::ClearTabs()
{
    tabs.Clear();
    UpdateLayout();
}

void OxTabSet::SetFitAllButtons(bool on)
{
    fitsAllTabs = on;
    UpdateLayout();
}

void OxTabSet::BindSelected(const OxValueBinding<int>& selection, bool notify)
{
    if (!selected.Rebind(selection))
        return;
    // Switches first and notifies then, so that handlers find the new page visible.
    Actualise();
    if (notify)
        PostNotify();
}

void OxTabSet::Actualise()
{
    if (tabs.IsEmpty())
        return;
    // Needs at least one tab, as the upper bound would otherwise be -1, below the lower one.
    selected.Set(std::clamp(GetSelected(), 0, tabs.GetCount() - 1));
    bool changed = false;
    {
        LayoutPause pause(*this);
        for (int i = 0; i < tabs.GetCount(); i++)
            if (OxControl* page = tabs[i].page;
                page && page->Is(OxControlFlag::Visible) != (i == GetSelected())) {
                page->SetVisible(i == GetSelected());
                changed = true;
            }
    }
    ScrollTo(GetSelected());
    Invalidate();
    // The window is laid out again only if a page was shown or hidden.
    if (changed)
        topWindow->UpdateLayout();
}

// Start and end are inclusive and count from the beginning of the unscrolled row. With margins of
// 6 and 6, an overlap of 4 and contents of 50 and 30, the tabs cover 0 to 61 and 58 to 99.
void OxTabSet::PlaceTabs()
{
    int left = GetStyle().GetMetric(OxStdMetric::TabSetLeftSize);
    int right = GetStyle().GetMetric(OxStdMetric::TabSetRightSize);
    int distance = left + right - GetStyle().GetMetric(OxStdMetric::TabSetOverlapSize);
    bool hasEqual = fitsAllTabs && equalWidths; // whatever they show
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    int start = 0;
    for (Tab& tab : tabs) {
        // Equal tabs begin without any content width, so that sharing out the room below makes
        // them alike. A given width of 0 means that the content is measured.
        int width = hasEqual ? 0 : ScaleX(tab.givenWidth), height;
        if (!hasEqual && !width)
            tab.content->Measure(*drawer, width, height);
        tab.start = start;
        tab.end = start + left + width + right - 1;
        start += distance + width;
    }
    if (!fitsAllTabs || tabs.IsEmpty())
        return;
    int count = tabs.GetCount(), room = GetClientRect().GetWidth() - tabs.GetLast().end - 1; // that is left
    // A start moves as far as the end of the tab before it, which keeps the overlap, and the last
    // tab ends at the edge. In a width of 120, tabs at 0 to 61 and 58 to 99 leave 20 and become 0
    // to 71 and 68 to 119. If they are too wide, the room is negative and they shrink.
    for (int i = 0; i < count; i++) {
        tabs[i].start += i * room / count;
        tabs[i].end += (i + 1) * room / count;
    }
}

void OxTabSet::ArrangeChildren()
{
    OxControl::ArrangeChildren();
    PlaceTabs();
    bool scrolls = !fitsAllTabs && !tabs.IsEmpty() && tabs.GetLast().end >= childrenRect.GetWidth();
    if (scrolls != scrollLeft->Is(OxControlFlag::Visible)) {
        scrollLeft->Set(OxControlFlag::Visible, scrolls);
        scrollRight->Set(OxControlFlag::Visible, scrolls);
        // The scroll buttons have just appeared or gone, so the first arrangement no longer holds.
        OxControl::ArrangeChildren();
        PlaceTabs();
    }
    ScrollTo(GetSelected());
}

OxRectangle OxTabSet::GetTabRect(int index)
{
    OxRectangle rect = GetClientRect();
    int left = rect.x1 - scrollOffset;
    rect.x1 = left + tabs[index].start;
    rect.x2 = left + tabs[index].end;
    return rect;
}

int OxTabSet::ItemAt(Point point)
{
    // A scrolled tab can reach beyond the client area, where it must not be hit. Where two tabs
    // overlap, the left one is found.
    if (GetClientRect().Contains(point.x, point.y))
        for (int i = 0; i < tabs.GetCount(); i++)
            if (GetTabRect(i).Contains(point.x, point.y))
                return i;
    return None;
}

void OxTabSet::ScrollTo(int index)
{
    if (index < 0 || index >= tabs.GetCount())
        return;
    int width = GetClientRect().GetWidth(), before = scrollOffset;
    const Tab& tab = tabs[index];
    // Moves no further than needed; a tab wider than the room shows its start, as that limit is
    // applied last. With a width of 100 and an offset of 0, a tab from 120 to 179 gives 179 - 100
    // + 1 = 80.
    scrollOffset = std::min(std::max(scrollOffset, tab.end - width + 1), tab.start);
    // Leaves no gap behind the last tab, and gives 0 if the whole row fits.
    scrollOffset = std::max(std::min(scrollOffset, tabs.GetLast().end - width + 1), 0);
    scrollLeft->SetEnabled(scrollOffset > 0);
    scrollRight->SetEnabled(tabs.GetLast().end - scrollOffset >= width);
    if (scrollOffset != before)
        Invalidate();
}

void OxTabSet::OnScrollLeft(OxOnClickParams*)
{
    // Going backwards finds the nearest tab cut off at the left. The selection doesn't change, so
    // the next layout scrolls back to the selected tab.
    for (int i = tabs.GetCount() - 1; i >= 0; i--)
        if (tabs[i].start < scrollOffset)
            return ScrollTo(i);
}

void OxTabSet::OnScrollRight(OxOnClickParams*)
{
    for (int i = 0; i < tabs.GetCount(); i++)
        if (tabs[i].end - scrollOffset >= GetClientRect().GetWidth())
            return ScrollTo(i);
}

void OxTabSet::ShowMenu()
{
    menu.Set(new OxMenu(this));
    // The tab index serves as the id of the item, which OnMenuClosed takes as the new selection.
    for (int i = 0; i < tabs.GetCount(); i++)
        menu->AddItem(new OxMenuItem(tabs[i].content, i));
    menu->SetSelected(GetSelected());
    menu->OnClose.AddHandler(this, &OxTabSet::OnMenuClosed);
    menu->ShowModalAsync(this);
}

void OxTabSet::OnMenuClosed(OxOnNotifyParams*)
{
    if (menu->chosenId >= 0)
        BindSelected(menu->chosenId, true);
}

void OxTabSet::GetContentSize(int& width, int& height)
{
    int left = GetStyle().GetMetric(OxStdMetric::TabSetLeftSize);
    int right = GetStyle().GetMetric(OxStdMetric::TabSetRightSize);
    int overlap = GetStyle().GetMetric(OxStdMetric::TabSetOverlapSize);
    // The height comes in as the room available and goes out as the height needed.
    int available = height, count = tabs.GetCount(), widest = 0, all = 0;
    width = height = 0;
    if (!count)
        return;
    height = available;
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    for (const Tab& tab : tabs) {
        int tabWidth, tabHeight;
        tab.content->Measure(*drawer, tabWidth, tabHeight);
        // Text that can wrap uses the available height to get by with less width.
        if (tabHeight < height && tab.content->CanWrap())
            tabWidth = std::min(tabWidth, tab.content->WidthForHeight(*drawer, available));
        widest = std::max(widest, tabWidth);
        all += tabWidth;
        height = std::max(height, tabHeight);
    }
    int shown = fitsAllTabs ? count : 1; // the others are scrolled
    // With margins of 6 and 6, an overlap of 4 and contents of 50 and 30, the width is 80 + 24 - 4
    // = 100, or 100 + 24 - 4 = 120 for equal tabs. A row that scrolls asks for 50 + 12 = 62,
    // enough for its widest tab.
    int contents = fitsAllTabs && !equalWidths ? all : widest * shown;
    width = contents + (left + right) * shown - overlap * (shown - 1);
}

void OxTabSet::Paint(OxDrawer& drawer)
{
    if (controlType != OxControlType::TabSet)
        Tint(drawer, GetClientRect());
    for (int i = 0; i < tabs.GetCount(); i++)
        if (i != GetSelected())
            DrawTab(drawer, i);
    if (GetSelected() >= 0 && GetSelected() < tabs.GetCount()) // over its neighbours
        DrawTab(drawer, GetSelected());
}

void OxTabSet::DrawTab(OxDrawer& drawer, int index)
{
    OxClipRestorer clip(drawer);
    OxRectangle rect = GetTabRect(index);
    OxRectangle visible = rect.GetIntersection(GetClientRect()).GetIntersection(clip.GetClipRectangle());
    if (visible.IsEmpty())
        return;
    drawer.SetClipRectangle(visible);
    int state = drawer.GetState();
    // Hot applies to the hovered tab alone, whatever the state of the whole control; the old state
    // is put back at the end.
    drawer.SetState((state & ~StateHot) | (index == hovered ? StateHot : 0));
    if (controlType == OxControlType::TabSet)
        GetStyle().DrawTabItem(*this, drawer, rect, index == GetSelected());
    else if (index == GetSelected())
        Tint(drawer, rect);

    Tab& tab = tabs[index];
    rect.x1 += GetStyle().GetMetric(OxStdMetric::TabSetLeftSize);
    rect.x2 -= GetStyle().GetMetric(OxStdMetric::TabSetRightSize);
    tab.content->Draw(drawer, rect);
    if (tab.checkFlag) {
        constexpr uint8_t OffAlpha = 60;
        const OxBitmap& icon = *drawer.GetIcon(OxStdIcon::Enable);
        // Kept for Press, so the mark reacts once it has been drawn. It gets no more than about
        // the right half: in a rectangle from 10 to 29, an icon 16 wide starts at max(19, 13) =
        // 19.
        tab.checkRect = rect;
        tab.checkRect.x1 = std::max((rect.x1 + rect.x2) / 2, rect.x2 - icon.GetWidth());
        drawer.AlignedStretchBlt(tab.checkRect, icon, icon.GetBounds(), OxStretchFlags::Center,
                                 *tab.checkFlag ? 255 : OffAlpha, OxColorOp::Alphablend);
    }
    drawer.SetState(state);
}

void OxTabSet::Press(int item, Point point)
{
    Tab& tab = tabs[item];
    // A click on the mark toggles the flag and leaves the selection alone; elsewhere it selects
    // the tab. The tab merely points to the flag, which must live as long as it does.
    if (!tab.checkFlag || !tab.checkRect.Contains(point.x, point.y))
        return BindSelected(item, true);
    *tab.checkFlag = !*tab.checkFlag;
    Invalidate();
    OnCheckChanged.Post({{nullptr, this}, item});
}

bool OxTabSet::ProcessEvent(const OxSystemEvent& event)
{
    bool isReleased = event.type == OxSystemEvent::RightButtonUp;
    if (!isReleased && event.type != OxSystemEvent::RightButtonDown)
        return OxItemRow::ProcessEvent(event);
    // The press is swallowed too, but the menu opens on release, and only where tabs may be
    // scrolled out of sight.
    if (isReleased && !fitsAllTabs)
        ShowMenu();
    return true;
}

bool OxTabSet::PreviewEvent(OxControl* child, const OxSystemEvent& event)
{
    if (OxControl::PreviewEvent(child, event))
        return true;
    // Key presses that the base class leaves are offered to the selected page as shortcuts, so
    // they work while the focus is in the tabs.
    OxControl* page =
        GetSelected() >= 0 && GetSelected() < tabs.GetCount() ? tabs[GetSelected()].page : nullptr;
    return page && event.type == OxSystemEvent::KeyDown && page->FireKeyboardShortcut(*this, false, event);
}

OxStdCursor OxTabSet::GetCursor(int x, int y, OxCursor*& own)
{
    return ItemAt({x, y}) != None ? OxStdCursor::Link : OxControl::GetCursor(x, y, own);
}

void OxTabSet::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    OxDescribeControl(item, "Tab-set",
                      "Tab-set is typically used wherever there is too much to edit, but not enough space to "
                      "fit. It can be also used to switch between possible alternatives.",
                      {"<control>Left mouse button</control> selects a tab.",
                       "<control>Right mouse button</control> shows a menu containing all of the tabs. This "
                       "can be useful when there are too many of them and cannot fit in the control.",
                       "<control>Left and right arrows</control> select neighboring tab.",
                       "Click on one of the buttons on the border to scroll in the control and show "
                       "currently invisible tabs."});
}

void OxTabSet::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    OxStoreContext context(false, element);
    context.StoreAlways("fitallbuttons", fitsAllTabs);
    if (OxXMLItem* items = element.FindSubItem("items"))
        for (OxXMLItemIterator i(*items, "item"); OxXMLItem* item = i.Next();) {
            OxContentDataRef content;
            content.LoadFromXml(*item);
            // Tabs loaded here have no page, so selecting one changes just the number.
            AddTab(content, nullptr, item->GetAttribute("size").ToInt32());
        }
}
