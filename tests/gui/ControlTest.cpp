/*
 * Checks how a window moves, remembers its place, grows with the zoom, obeys its flags and
 * collapses with its siblings. Each test builds its controls, sends them an OxSystemEvent through
 * DispatchEvent or calls them directly, and then reads flags and sizes. Event coordinates count
 * from the window's corner, not from the screen's: a window at 100, 100 is pressed in its caption
 * at y 10. The expected places rest on a work area that is 1920 pixels wide.
 */
#include "gui/Control.h"
#include "core/XMLItem.h"
#include "gui/WindowPlace.h"
#include "gui/styles/Style.h"
#include "gui/windows/Windows.h"

#include <gtest/gtest.h>

TEST(Control, WindowsCanStillBeMovedWhenTheirContentsWereReplaced)
{
    OxControl window(nullptr);
    window.Set(OxControlFlag::AutoSaveState, false);
    window.CreateWindow(nullptr, "Title", false, {100, 100}, {400, 300});
    window.Show();
    window.DeleteChildren();
    // With the children gone, the window itself has to take the press at 10, 10, and that must
    // still start a move.
    window.RealizeWindow();
    OxSystemEvent press;
    press.type = OxSystemEvent::LeftButtonDown;
    press.x = press.y = 10;
    window.DispatchEvent(press);
    EXPECT_TRUE(window.Is(OxControlFlag::Moving));
    // No LeftButtonUp follows, so OnCaptureLost has to end the move by itself.
    window.OnCaptureLost(); // the release goes elsewhere
    EXPECT_FALSE(window.Is(OxControlFlag::Moving));
}

TEST(Control, WindowsComeBackToTheirPlace)
{
    struct Window : OxControl {
        Window() : OxControl(nullptr) { CreateWindow(nullptr, "Title", false, {100, 120}, {400, 300}); }
        // The last two fields hold width and height here, so x2 of the result is 400 and not a
        // right edge.
        OxRectangle GetRect() { return {position.x, position.y, size.x, size.y}; }
    };
    auto reopen = [](Window& window, const char* attribute = "", int value = 0) {
        OxXMLItem state;
        window.SaveState(state);
        if (*attribute)
            state.SetAttribute(attribute, value);
        auto again = std::make_unique<Window>();
        // With the constructor's 400 by 300 left in place, the size would match even if LoadState
        // restored nothing.
        again->SetSize(1, 1);
        for (int i = 0; i < 2; i++) // as windows do that are laid out while they load it
            again->LoadState(state);
        return again;
    };
    Window first;
    OxRectangle place = first.GetRect();
    EXPECT_EQ(reopen(first)->GetRect(), place);
    first.windowPlace->Maximize();
    // The state of a maximized window has to carry two places: the new window starts out 1920
    // wide, and Restore still leads it back to 400 by 300.
    auto maximized = reopen(first);
    EXPECT_TRUE(maximized->windowPlace->IsWindowMaximized());
    EXPECT_EQ(maximized->GetRect().x2, 1920);
    maximized->windowPlace->Restore();
    EXPECT_EQ(maximized->GetRect(), place);

    // This is 1920 - 400 = 1520, the largest x at which the whole width fits. A saved 5000 is
    // pulled back to it, while y and the size stay.
    int right = 1920 - place.x2; // where there was another monitor
    EXPECT_EQ(reopen(*maximized, "windowposx", 5000)->GetRect(),
              OxRectangle(right, place.y1, place.x2, place.y2));
    EXPECT_EQ(reopen(*maximized, "windowzoomx", 2000)->size.x, place.x2 / 2); // the user has halved it
}

TEST(Control, WindowsGrowAndShrinkWithTheZoom)
{
    struct Window : OxControl {
        Window() : OxControl(nullptr) {}
        uint8_t GetAdaptFlags() override { return AdaptX | AdaptY; }
        void GetContentSize(int& width, int& height) override
        {
            // At zoom 2 the content asks for 1000, more than the 800 that twice 400 would give, so
            // the minimum decides the width.
            width = ScaleX(1) == 2 ? 1000 : 10; // texts don't grow evenly
            height = 10;
        }
    } window;
    window.Set(OxControlFlag::AutoSaveState, false);
    window.CreateWindow(nullptr, "Title", false, {100, 100}, {400, 300});
    window.Show();
    OxStyle& style = window.GetStyle();
    // 1.0 comes after the round in which the minimum wins: the width must return to 400, which it
    // wouldn't if a round scaled what the last one left.
    for (double zoom : {1.5, 2.0, 1.0}) {
        OxXMLItem settings;
        // Starting from the saved settings keeps the others as they are, so ResizeX alone changes
        // and the height stays at 300.
        style.SaveSettings(settings);
        settings.SetAttribute("ResizeX", zoom);
        style.LoadSettings(settings);
        style.Load(OxWindows::Get());
        OxWindows::Get()->ApplyStyle(&style);
        EXPECT_EQ(window.size, OxControl::Point(zoom == 2 ? window.minimalSize.x : (int)(400 * zoom), 300));
    }
}

TEST(Control, FlagsTellWhatPressesAndKeysDo)
{
    struct Window : OxControl {
        Window() : OxControl(nullptr)
        {
            Set(OxControlFlag::AutoSaveState, false);
            Set(OxControlFlag::DetectMinimal, false);
            CreateWindow(nullptr, "Title", false, {100, 100}, {400, 300});
            child = new OxControl(this);
            // Covers x 0 to 49 and y 200 to 249, so a press at 20, 210 meets the child and one at
            // 20, 10 doesn't.
            child->position = {0, 200};
            child->size = {50, 50};
            child->Set(OxControlFlag::Overlay);
            Show();
        }
        void ShowContextHelp(OxControl*, bool) override { helpCount++; }
        OxControl* child;
        int helpCount = 0;
    };
    constexpr int InCaption = 10, InChild = 210;
    struct Case {
        bool isDraggable, isByCaptionOnly;
        int pressedAt;
        bool isMoving;
    };
    // With DragAreaOnly off, even a press on the child moves the window. A new window for each
    // case keeps Moving from being left over.
    for (const Case& c : {Case{true, true, InCaption, true},
                          {false, true, InCaption, false},
                          {true, true, InChild, false},
                          {true, false, InChild, true}}) {
        Window window;
        window.Set(OxControlFlag::Draggable, c.isDraggable);
        window.Set(OxControlFlag::DragAreaOnly, c.isByCaptionOnly);
        OxSystemEvent press;
        press.type = OxSystemEvent::LeftButtonDown;
        press.x = 20;
        press.y = c.pressedAt;
        window.DispatchEvent(press);
        EXPECT_EQ(window.Is(OxControlFlag::Moving), c.isMoving) << c.isDraggable << c.isByCaptionOnly;
    }

    Window window;
    EXPECT_TRUE(window.child->CanFocus());
    // Without AcceptsInput the child also lets the mouse through: the press lies on it, yet
    // RightDown appears on the window.
    window.child->Set(OxControlFlag::AcceptsInput, false);
    EXPECT_FALSE(window.child->CanFocus());
    OxSystemEvent event;
    event.type = OxSystemEvent::RightButtonDown;
    event.x = 20;
    event.y = InChild;
    window.DispatchEvent(event);
    EXPECT_FALSE(window.child->Is(OxControlFlag::RightDown));
    EXPECT_TRUE(window.Is(OxControlFlag::RightDown));

    event.type = OxSystemEvent::KeyDown;
    event.key = OxKey::F1;
    // The first round counts to 1 and the second must leave it there, so both expect the same
    // number.
    for (bool on : {true, false}) {
        window.Set(OxControlFlag::HelpKey, on);
        window.DispatchEvent(event);
        EXPECT_EQ(window.helpCount, 1);
    }
}

TEST(Control, SiblingsCollapseTogether)
{
    OxControl parent(nullptr);
    auto *first = new OxControl(&parent), *second = new OxControl(&parent), *third = new OxControl(&parent);
    // The three form a ring, so a change that starts at any of them can reach the other two.
    first->collapseNext = second;
    second->collapseNext = third;
    third->collapseNext = first;
    second->SetCollapsed(true);
    EXPECT_TRUE(first->Is(OxControlFlag::Collapsed) && third->Is(OxControlFlag::Collapsed));
    // first still pointed to second, so the deletion has to close the ring around it for the next
    // change to get past first.
    delete second;
    third->SetCollapsed(false);
    EXPECT_FALSE(first->Is(OxControlFlag::Collapsed));
    delete third;
    first->SetCollapsed(true); // alone
}
