/*
 * Operates a list box with the mouse and the keyboard and checks selection, scrolling, checks,
 * order and saved state. The fixture holds a list of 200x100 with rows of 20, and the items are
 * named by their index, so that a text such as "01*23*" tells both the order and what is selected.
 * Clicks go to the places the list itself reports for its rows, so a row has to be in view to be
 * clicked. Changes are gathered in a log that is emptied whenever it is read.
 */
#include "gui/lists/ListBox.h"
#include "gui/TestWindow.h"

#include "core/XMLItem.h"

namespace {

struct ListBoxTest : testing::Test {
    ListBoxTest()
    {
        list.position = {};
        list.size = {200, 100};
        list.SetItemHeight(20);
        list.OnChange.AddHandler(&log, &TestLog::OnNotify);
        window.RealizeWindow();
    }

    // Adds to what is there already, so tests that fill twice clear the list first.
    void Fill(int count)
    {
        OxList<OxListItem*> items;
        for (int i = 0; i < count; i++)
            items.Add(new OxStringListBoxItem(OxString::FromInt64(i)));
        list.AddListItems(items);
    }
    void ClickRow(int index, uint8_t modifiers = 0)
    {
        OxRectangle row = list.GetItemRect(index);
        window.Click(list, {row.x1 + 30, row.y1 + 5}, modifiers);
    }
    // Puts a star behind each selected item.
    OxString GetOrder()
    {
        OxString order;
        for (int i = 0; i < list.GetCount(); i++)
            order += list.GetItem(i)->text + (list.GetItem(i)->isSelected ? "*" : "");
        return order;
    }

    // Declared before the list, and so destroyed after it: the handler in the list points here.
    TestLog log;
    TestWindow window;
    OxStringListBox list{&window, "list"};
};

} // namespace

TEST_F(ListBoxTest, ScrollsToWhatIsChosen)
{
    // An empty list must survive a click.
    window.Click(list, {10, 10}); // nothing to choose from
    Fill(10000);
    int page = 0;
    while (!list.GetItemRect(page + 1).IsEmpty())
        page++;
    EXPECT_EQ(list.ItemFromPoint(10, list.GetItemRect(2).y1), 2);
    list.SetFocus();
    window.Key(OxKey::End);
    EXPECT_EQ(list.GetSelected(), 9999);
    EXPECT_FALSE(list.GetItemRect(9999).IsEmpty());
    window.Key(OxKey::Down); // there is no further one
    EXPECT_EQ(list.GetSelected(), 9999);
    // Far beyond the end. The list stops at a first row that still shows the last ones, not at
    // 9999 alone on top or past it.
    list.SetFirstVisible(20000);
    EXPECT_LE(list.GetFirstVisible(), 9999);
    EXPECT_GT(list.GetFirstVisible(), 9990);
    list.ClearItems();
    // An empty list still reports 0 as selected, so this doesn't tell that there is an item.
    EXPECT_EQ(list.GetSelected(), 0);
    EXPECT_EQ(list.ItemFromPoint(10, 10), -1);

    Fill(100);
    // Row 3 is in view now, but 45 pixels hold only two rows of 20. Arranging has to scroll, so
    // that the selected row stays visible.
    list.SetSelected(list.GetFirstVisible() + 3);
    list.size.y = 45; // as when a window is restored
    window.ArrangeAll();
    EXPECT_FALSE(list.GetItemRect(3).IsEmpty());
}

TEST_F(ListBoxTest, EmptyPartDoesNothing)
{
    Fill(2);
    list.OnClick.AddHandler(&log, &TestLog::OnClick);
    list.OnDoubleClick.AddHandler(&log, &TestLog::OnClick);
    // The checks come before the clicks, so the second round tests what the first did below the
    // last row: nothing. The clicks on row 1 in the second round are checked after the loop.
    for (int y : {list.GetItemRect(1).y2 + 5, list.GetItemRect(1).y1 + 5}) {
        EXPECT_EQ(list.GetSelected(), 0);
        EXPECT_EQ(log.Take(), "");
        window.Click(list, {30, y});
        window.Mouse(OxSystemEvent::LeftDoubleClick, list, {30, y});
    }
    EXPECT_EQ(list.GetSelected(), 1);
    EXPECT_EQ(log.Take(), "changed click click");
}

TEST_F(ListBoxTest, KeysReachTheEndsAndCheck)
{
    list.itemChecks = true;
    Fill(12);
    list.SetFocus();
    // Five pages are more than twelve rows need, so the selection has to stop at the last row and
    // at the first.
    for (auto [key, selected] : {std::pair(OxKey::PageDown, 11), {OxKey::PageUp, 0}}) {
        for (int i = 0; i < 5; i++)
            window.Key(key);
        EXPECT_EQ(list.GetSelected(), selected);
    }
    window.Key(OxKey::Space);
    EXPECT_EQ(list.GetItem(0)->GetCheck(), OxCheckBoxState::On);
}

TEST_F(ListBoxTest, KeysPassOverDisabledItems)
{
    list.skipDisabled = true;
    Fill(4);
    list.GetItem(1)->isEnabled = list.GetItem(3)->isEnabled = false;
    list.SetSelected(0);
    list.SetFocus();
    // Rows 1 and 3 are disabled. Down from 0 reaches 2 and then stays there, as nothing enabled
    // follows, and End stops at 2 as well.
    const struct {
        int key, selected;
    } steps[] = {{OxKey::Down, 2}, {OxKey::Down, 2}, {OxKey::Up, 0}, {OxKey::End, 2}, {OxKey::Home, 0}};
    for (const auto& [key, selected] : steps) {
        window.Key(key);
        EXPECT_EQ(list.GetSelected(), selected);
    }
}

TEST_F(ListBoxTest, SelectsSeveral)
{
    list.multiSelect = true;
    Fill(4);
    ClickRow(1);
    // Ctrl adds row 3 and makes it the start of the next range: Shift on row 2 then selects 2 to 3
    // and drops row 1.
    ClickRow(3, OxSystemEvent::Ctrl);
    EXPECT_EQ(GetOrder(), "01*23*");
    ClickRow(2, OxSystemEvent::Shift);
    EXPECT_EQ(GetOrder(), "012*3*");
    ClickRow(0);
    EXPECT_EQ(GetOrder(), "0*123");
    list.SetFocus();
    window.Key('A', OxSystemEvent::Ctrl);
    EXPECT_EQ(GetOrder(), "0*1*2*3*");
    list.SelectIndex(2);
    EXPECT_EQ(GetOrder(), "012*3");
    list.SetCheck(1, OxCheckBoxState::On);
    list.ClearChecksAndSelection();
    EXPECT_EQ(GetOrder(), "0123");
    EXPECT_EQ(list.GetItem(1)->GetCheck(), OxCheckBoxState::Off);
}

TEST_F(ListBoxTest, LeavesBorrowedItemsToTheirOwner)
{
    // These lie on the stack, so the list must never delete them. Declared before it, they also
    // outlive it.
    OxStringListBoxItem items[] = {OxStringListBoxItem("a"), OxStringListBoxItem("b"),
                                   OxStringListBoxItem("c")};
    OxStringListBox borrower(&window);
    borrower.ownsItems = false;
    for (OxStringListBoxItem& item : items)
        borrower.AddItem(&item);
    for (int i = 0; i < 2; i++) // the second time it isn't there
        borrower.RemoveItemByPointer(&items[1]);
    EXPECT_EQ(borrower.GetCount(), 2);
    // Only lets go of the items, so one of them can be added again.
    borrower.ClearItems();
    borrower.AddItem(&items[2]);
}

TEST_F(ListBoxTest, DragsSelectedItemsTogether)
{
    list.multiSelect = list.itemMovable = true;
    Fill(5);
    ClickRow(1);
    ClickRow(3, OxSystemEvent::Ctrl);
    OxRectangle from = list.GetItemRect(3), to = list.GetItemRect(0);
    window.Mouse(OxSystemEvent::LeftButtonDown, list, {30, from.y1 + 5});
    // Makes sure that two rows are selected when the drag begins, whatever the press did to the
    // selection.
    list.SetItemSelected(1, true);
    window.Mouse(OxSystemEvent::MouseMove, list, {30, to.y1 + 5});
    window.Mouse(OxSystemEvent::LeftButtonUp, list, {30, to.y1 + 5});
    // Both move in front of row 0, keep their order and stay selected.
    EXPECT_EQ(GetOrder(), "1*3*024");
}

TEST_F(ListBoxTest, StateFindsItemsByText)
{
    list.itemChecks = true;
    Fill(4);
    OxRectangle box = list.GetCheckBoxRect(2);
    window.Click(list, {box.x1 + 2, box.y1 + 2});
    EXPECT_EQ(list.GetSelected(), 0); // checks don't select
    ClickRow(1);
    OxXMLItem state("state");
    EXPECT_TRUE(list.SaveState(state));
    list.ClearItems();
    Fill(3);
    // Now "2" is at index 0 and index 2 has another text. If the state went by index, the check
    // would be at the wrong row.
    list.GetItem(0)->text = "2";
    list.GetItem(2)->text = "x";
    list.LoadState(state);
    EXPECT_EQ(list.GetSelected(), 1);
    EXPECT_EQ(list.GetItem(0)->GetCheck(), OxCheckBoxState::On);
}

TEST_F(ListBoxTest, RowsOfDifferentHeightFillColumns)
{
    list.SetItemHeight(0);
    list.SetColumnCount(2);
    Fill(40);
    OxRectangle first = list.GetItemRect(0), second = list.GetItemRect(1);
    // The ends of a rectangle belong to it, so the next row begins one pixel further.
    EXPECT_EQ(second.y1, first.y2 + 1);
    EXPECT_EQ(second.x1, first.x1);
    // Finds the first row of the second column, which has to begin at the top again.
    int next = 0;
    while (list.GetItemRect(next).x1 == first.x1)
        next++;
    EXPECT_EQ(list.GetItemRect(next).y1, first.y1);
    list.SetSelected(39);
    EXPECT_FALSE(list.GetItemRect(39).IsEmpty());
    EXPECT_EQ(list.ItemFromPoint(list.GetItemRect(39).x1 + 2, list.GetItemRect(39).y1 + 2), 39);
}
