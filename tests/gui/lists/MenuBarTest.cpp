/*
 * Works a menu bar through a virtual display, with clicks at places on the screen and typed keys,
 * and checks which menus open, where they lie and what is chosen. The fixture puts its own window
 * system in place of the present one, shows a window with two menus and a plain command, and
 * restores the former system at the end. Input takes effect only as events are served, so each
 * test has to serve them before it checks anything.
 */
#include "gui/lists/MenuBar.h"

#include "gui/WindowPlace.h"
#include "gui/styles/Style.h"
#include "gui/windows/PlatformWindowSystem.h"
#include "gui/windows/Windows.h"
#include "support/Serving.h"

#include <gtest/gtest.h>

namespace {

// Remembers what was chosen: with a menu the id of the command, without one the title itself. The
// command "Help" gives 100, which no item in a menu uses at first.
struct Choice : OxEventTarget {
    void OnMenu(OxOnMenuParams* params)
    {
        if (params->menu)
            id = static_cast<OxMenuItem*>(params->item)->id;
        else
            title = params->item;
    }
    void OnHelp(OxOnNotifyParams*) { id = 100; }

    int id = 0;
    OxObject* title = nullptr;
};

// A bar with two menus and a command, at work on a screen.
struct MenuBarTest : testing::Test {
    MenuBarTest()
    {
        // Has to come before the window is created, so that the window belongs to this system.
        OxWindows::Set(&windows);
        window.Set(new OxControl(nullptr, "menus"));
        window->CreateWindow(nullptr, "Menus", false, {300, 100}, {300, 200});
        window->Set(OxControlFlag::AutoSaveState, false);
        window->Set(OxControlFlag::MoveToCenter, false);
        window->minimalClientSize = {300, 200};
        bar = new OxMenuBar(window.Get());
        for (OxMenu*& menu : menus) {
            menu = new OxMenu;
            for (int i = 1; i <= 3; i++)
                menu->AddItem(new OxMenuItem("A command", OxMenuItem::NoIcon, i));
            bar->AddItem(OxContentDataRef::FromText("Menu"), menu);
        }
        bar->AddItem(OxContentDataRef::FromText("Help"))->OnNotify.AddHandler(&chosen, &Choice::OnHelp);
        bar->OnMenu.AddHandler(&chosen, &Choice::OnMenu);
        bar->position = {0, 0};
        bar->size = {300, 20};
        bar->Set(OxControlFlag::Overlay);
        window->Show();
        ServeAll();
    }
    ~MenuBarTest() override
    {
        // The window goes while its own system is still in place. Only then is the former one set
        // again.
        window.Release();
        OxWindows::Set(blank);
    }

    // Takes places within the window and adds its position on the screen.
    void Click(int x, int y) { ClickAt(window->position.x + x, window->position.y + y); }
    // One digit for each menu of the fixture: "10" means that only the first is open.
    std::string GetOpen()
    {
        std::string open;
        for (OxMenu* menu : menus)
            open += menu->IsWindowVisible() ? '1' : '0';
        return open;
    }

    // Initialized before the constructor's body runs, so it still gets the former system.
    OxWindows* blank = OxWindows::Get();
    VirtualDisplay& user = VirtualDisplay::Get();
    OxWindows windows{nullptr, new OxPlatformWindowSystem};
    OxOwnedPointer<OxControl> window;
    OxMenuBar* bar;
    OxMenu* menus[2];
    Choice chosen;
};

} // namespace

TEST_F(MenuBarTest, OpensMenusBelowItsTitles)
{
    Click(15, 10);
    EXPECT_EQ(GetOpen(), "10");
    user.MoveTo(window->position.x + 60, window->position.y + 10);
    ServeAll();
    EXPECT_EQ(GetOpen(), "01"); // it follows the mouse
    // A click on the title of an open menu closes it.
    Click(60, 10);
    EXPECT_EQ(GetOpen(), "00");
    Click(15, 10);
    Click(200, 150); // beside it
    EXPECT_EQ(GetOpen(), "00");

    Click(15, 10);
    // Down goes from the first command to the second, whose id is 2.
    user.Type(VirtualDisplay::Key::Down);
    user.Type(VirtualDisplay::Key::Return);
    ServeAll();
    EXPECT_EQ(chosen.id, 2);
    EXPECT_EQ(GetOpen(), "00");
    Click(105, 10);
    EXPECT_EQ(chosen.id, 100);
    EXPECT_NE(chosen.title, nullptr);
    user.Type('a'); // any key leads to the first title
    user.Type(VirtualDisplay::Key::Return);
    ServeAll();
    EXPECT_EQ(GetOpen(), "10");
}

TEST_F(MenuBarTest, BorrowedMenusMayGoFirstOrLast)
{
    OxMenu last;
    // On the heap, because the test deletes it while the bar still has its title. The other one
    // lies on the stack, so the bar must not delete it.
    auto* first = new OxMenu;
    bar->AddItem(OxContentDataRef::FromText("Last"), &last, false);
    OxMenuBar::Item* title = bar->AddItem(OxContentDataRef::FromText("First"), first, false);
    title->attached.Set(&last, false);
    window->ArrangeAll();
    Click(190, 10);
    EXPECT_TRUE(first->IsWindowVisible());
    delete first;
    // The title notices that its menu is gone, and the click that follows on it must do no harm.
    EXPECT_FALSE(title->menu);
    Click(190, 10);
    Click(150, 10);
    EXPECT_TRUE(last.IsWindowVisible());
    window->CloseWindow();
    EXPECT_FALSE(last.IsWindowVisible());
    window->Show();
    Click(150, 10);
    EXPECT_TRUE(last.IsWindowVisible());
    // Destroys the bar while the borrowed menu is open. The menu is closed but lives on.
    window.Release();
    EXPECT_FALSE(last.IsWindowVisible());
}

TEST_F(MenuBarTest, SubmenusOpenWhereThereIsRoom)
{
    auto* submenu = new OxMenu;
    submenu->AddItem(new OxMenuItem("A command", OxMenuItem::NoIcon, 9));
    menus[0]->GetItem(1)->submenu.Set(submenu);
    int edge = windows.GetWindowSystem().GetWorkArea().x2;
    // At 300 the submenu has room to the right of its menu. At 150 before the edge it hasn't, and
    // must open to the left.
    for (int x : {300, edge - 150}) {
        window->windowPlace->SetWindowPosition({x, 100});
        Click(15, 10);
        EXPECT_FALSE(submenu->IsWindowVisible()); // nor one from the last time
        OxRectangle row = menus[0]->GetItemRect(1);
        user.MoveTo(menus[0]->position.x + 20, menus[0]->position.y + row.y1 + 5);
        ServeAll();
        EXPECT_TRUE(submenu->IsWindowVisible());
        EXPECT_EQ(submenu->position.x < menus[0]->position.x, x > 300);
        // One Escape closes the submenu and the menu together.
        user.Type(VirtualDisplay::Key::Escape);
        ServeAll();
        EXPECT_EQ(GetOpen(), "00");
    }
}

TEST_F(MenuBarTest, LongMenusGoOnInTheNextColumn)
{
    int height = menus[0]->GetStyle().GetMetric(OxStdMetric::DefaultListBoxItemHeight);
    // Rows for one and a half times the height of the screen: at 1000 pixels and 20 for a row this
    // would be 75, so one column isn't enough but two are.
    int count = windows.GetWindowSystem().GetWorkArea().GetHeight() * 3 / 2 / height;
    while (menus[0]->GetCount() < count)
        menus[0]->AddItem(new OxMenuItem("A command", OxMenuItem::NoIcon, 4));
    menus[0]->AddSeparator();
    Click(15, 10);
    OxRectangle first = menus[0]->GetItemRect(0), second = menus[0]->GetItemRect(1);
    EXPECT_EQ(second.x1, first.x1);
    EXPECT_EQ(second.y1, first.y2 + 1);
    // The last command lies in the second column, which begins right beside the first.
    EXPECT_EQ(menus[0]->GetItemRect(count - 1).x1, first.x2 + 1); // all are in view
    user.Type(VirtualDisplay::Key::Escape);
    ServeAll();
}

TEST_F(MenuBarTest, MenusAreWholeOnTheSmallerMonitor)
{
    TwoMonitors monitors;
    // On the second monitor, which reaches from 1000 to 1600 and is 500 high. The 40 rows have to
    // be fitted to it and not to the larger one.
    window->windowPlace->SetWindowPosition({1100, 100});
    while (menus[0]->GetCount() < 40)
        menus[0]->AddItem(new OxMenuItem("A command", OxMenuItem::NoIcon, 4));
    Click(15, 10);
    OxControl::Point end = menus[0]->position + menus[0]->GetCurrentSize();
    EXPECT_GE(menus[0]->position.x, 1000);
    EXPECT_GE(menus[0]->position.y, 0);
    EXPECT_LE(end.x, 1600);
    EXPECT_LE(end.y, 500);
    user.Type(VirtualDisplay::Key::Escape);
    ServeAll();
}

TEST_F(MenuBarTest, ScrollsRowsThatNoScreenHolds)
{
    // Such wide rows leave no room for further columns, so the menu has to scroll instead.
    std::string wide(250, 'W');
    for (int i = 4; i <= 200; i++)
        menus[0]->AddItem(new OxMenuItem(wide.c_str(), OxMenuItem::NoIcon, i));
    Click(15, 10);
    EXPECT_LE(menus[0]->GetCurrentSize().y, windows.GetWindowSystem().GetWorkArea().GetHeight());
    user.MoveTo(menus[0]->position.x + 30, menus[0]->position.y + 30);
    user.Click(5); // the wheel
    ServeAll();
    // One turn of the wheel moves on by three rows.
    EXPECT_EQ(menus[0]->GetFirstVisible(), 3);
    user.Type(VirtualDisplay::Key::End);
    user.Type(VirtualDisplay::Key::Return);
    ServeAll();
    // The fixture added the ids 1 to 3 and the loop 4 to 200, so the last row has 200.
    EXPECT_EQ(chosen.id, 200);
}
