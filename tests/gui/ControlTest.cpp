#include "gui/Control.h"

#include <gtest/gtest.h>

TEST(Control, WindowsCanStillBeMovedWhenTheirContentsWereReplaced)
{
    OxControl window(nullptr);
    window.Set(OxControlFlag::AutoSaveState, false);
    window.CreateWindow(nullptr, "Title", false, {100, 100}, {400, 300});
    window.Show();
    window.DeleteChildren();
    window.RealizeWindow();
    OxSystemEvent press;
    press.type = OxSystemEvent::LeftButtonDown;
    press.x = press.y = 10;
    window.DispatchEvent(press);
    EXPECT_TRUE(window.Is(OxControlFlag::Moving));
}
