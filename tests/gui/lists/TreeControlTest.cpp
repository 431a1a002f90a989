/*
 * Drives a small tree by keys, clicks, wheel and direct calls, then asks it which item is
 * selected, which row that item has and what is open. The fixture builds the same ten rows for
 * each test: root, then a, b and c with two children apiece. Changes of the selection reach the
 * log through the event processor, so it has to run before the log is read.
 */
#include "gui/lists/TreeControl.h"
#include "gui/TestWindow.h"
#include "gui/files/DirectoryTreeControl.h"
#include "gui/layouts/LayoutStyle.h"

#include "core/XMLItem.h"

namespace {

struct TreeControlTest : testing::Test {
    TreeControlTest()
    {
        tree.position = {};
        tree.size = {200, 100};
        tree.SetItemHeight(20);
        tree.OnSelect.AddHandler(&log, &TestLog::OnNotify);
        auto* root = new OxTreeControlItem("root");
        for (const char* name : {"a", "b", "c"}) {
            auto* folder = root->AddChild(new OxTreeControlItem(name));
            for (const char* child : {"1", "2"})
                folder->AddChild(new OxTreeControlItem(child));
        }
        tree.SetRootItem(root);
        window.RealizeWindow();
        tree.SetFocus();
    }

    OxTreeItem* Find(int folder, int child = -1)
    {
        // A negative child asks for the folder itself. Both indices count from 0, so Find(1, 0) is
        // the first child of b.
        OxTreeItem* item = tree.GetRoot()->GetChildren()[folder];
        return child < 0 ? item : item->GetChildren()[child];
    }
    OxString GetSelected() { return tree.GetSelectedItem()->GetText(); }

    // Members die in reverse order: the tree goes before its parent window and before the log its
    // events write to.
    TestLog log;
    TestWindow window;
    OxTreeControl tree{&window, "tree"};
};

} // namespace

TEST_F(TreeControlTest, IsWalkedOpenedAndScrolled)
{
    // From root the five steps are a, its 1 and 2, b, and the 1 in b. That row has index 5, too
    // low for the view, so the tree scrolls and root loses its rectangle.
    for (int i = 0; i < 5; i++)
        window.Key(OxKey::Down);
    EXPECT_EQ(tree.GetSelectedItem(), Find(1, 0));
    EXPECT_FALSE(tree.GetItemRect(Find(1, 0)).IsEmpty());
    EXPECT_TRUE(tree.GetItemRect(tree.GetRoot()).IsEmpty());
    // Drops what the keys have logged, so that the comparison below sees just the change made by
    // closing b.
    log.Take();
    tree.ToggleOpen(Find(1)); // the selection doesn't vanish with what is closed
    EXPECT_EQ(GetSelected(), "b");
    OxGetEventProcessor().Run();
    EXPECT_EQ(log.Take(), "changed");
    window.Key(OxKey::Down);
    EXPECT_EQ(GetSelected(), "c");
    // The last row has no successor, so Down after End stays there instead of wrapping.
    window.Key(OxKey::End);
    window.Key(OxKey::Down);
    EXPECT_EQ(tree.GetSelectedItem(), Find(2, 1));

    // Home also scrolls back to the top; otherwise the row of a might have no rectangle to click
    // in.
    window.Key(OxKey::Home);
    OxRectangle row = tree.GetItemRect(Find(0));
    window.Click(tree, {row.x1 + 20, row.y1 + 10}); // its expand box
    EXPECT_EQ(GetSelected(), "root");
    EXPECT_FALSE(Find(0)->isOpen);
    // With c goes its selected child. The selection moves to b, the folder before it.
    tree.SetSelectedItem(Find(2, 0));
    tree.RemoveItem(Find(2));
    EXPECT_EQ(GetSelected(), "b");
}

TEST_F(TreeControlTest, RowsAreReachedByTheirPosition)
{
    tree.SetSelectedItem(Find(1, 1));
    tree.SetChildrenExpanded(tree.GetRoot(), false);
    EXPECT_EQ(GetSelected(), "b"); // in which the selected one vanished
    EXPECT_EQ(tree.GetRowCount(), 4);
    // Rows are now root, a, 1, 2, b, c. The wanted item has index 3, but the top stops where the
    // last page is still full, at 6 minus the visible rows.
    tree.SetTopItem(Find(0, 1)); // opens a
    EXPECT_EQ(tree.GetItemIndex(tree.GetTopItem()), 6 - tree.GetVisibleRowCount());
    EXPECT_EQ(tree.GetItemAtIndex(3), Find(0, 1));
    EXPECT_EQ(tree.GetItemAtIndex(6), nullptr);
    tree.SetTopItem(tree.GetItemAtIndex(6)); // does nothing
    // b has index 4, so a page up selects 4 minus the visible rows, and a page down returns to b.
    tree.PageUp();
    EXPECT_EQ(tree.GetItemIndex(tree.GetSelectedItem()), 4 - tree.GetVisibleRowCount());
    tree.PageDown();
    EXPECT_EQ(GetSelected(), "b");

    tree.GetChildren()[0]->SetVisible(false); // the scroll bar
    // Without a visible bar to scroll, the wheel moves the selection instead: one notch down goes
    // from b to c.
    window.Mouse(OxSystemEvent::MouseWheel, tree, {50, 50}, 0, -120);
    EXPECT_EQ(GetSelected(), "c");
}

TEST_F(TreeControlTest, WithoutLinesOnlyDoubleClicksAndKeysOpen)
{
    // This item lives on the stack and dies before the fixture's tree. It is therefore set with
    // false, which leaves it to the test, and taken out again at the end.
    OxTreeControlItem borrowed("borrowed");
    borrowed.AddChild(new OxTreeControlItem("child"));
    tree.SetRootItem(&borrowed, false);
    tree.showLines = false;
    OxRectangle row = tree.GetItemRect(&borrowed);
    window.Click(tree, {row.x1 + 5, row.y1 + 10});
    EXPECT_TRUE(borrowed.isOpen);
    window.Mouse(OxSystemEvent::LeftDoubleClick, tree, {row.x1 + 5, row.y1 + 10});
    EXPECT_FALSE(borrowed.isOpen);
    tree.SetRootItem(nullptr);
}

TEST_F(TreeControlTest, HasRowsWhenTheStyleNamesNoHeight)
{
    LayoutStyle style;
    style.Load(nullptr);
    OxControl plain(nullptr);
    plain.SetStyle(&style);
    // Neither tree here is given a height by SetItemHeight, as the fixture does, so they have to
    // find one themselves.
    OxTreeControl other(&plain, "tree");
    EXPECT_GT(other.GetItemHeight(), 0);
    EXPECT_EQ(OxDirectoryTreeControl(&plain).GetItemHeight(), 18); // which have icons
}

TEST_F(TreeControlTest, RemembersWhatWasOpenAndSelected)
{
    tree.itemChecks = true;
    tree.ToggleCheck(Find(0, 1));
    tree.ToggleOpen(Find(0));
    tree.SetSelectedItem(Find(2, 1));
    OxXMLItem state;
    tree.SaveState(state);
    // Turns around what was saved: a opens, its check goes, b closes and the selected item is
    // removed. Loading must undo the first three; the path to the lost item ends at c.
    tree.ToggleOpen(Find(0));
    tree.ToggleCheck(Find(0, 1));
    tree.ToggleOpen(Find(1));
    tree.RemoveItem(Find(2, 1));
    tree.LoadState(state);
    EXPECT_FALSE(Find(0)->isOpen);
    EXPECT_TRUE(Find(1)->isOpen);
    EXPECT_EQ(Find(0, 1)->check, OxCheckBoxState::On);
    EXPECT_EQ(GetSelected(), "c"); // as deep as it still exists
}
