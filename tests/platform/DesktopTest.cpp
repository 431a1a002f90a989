/*
 * Drives the window layer from both ends: Desktop and its windows on one side, and a
 * VirtualDisplay that plays the user, the host and the window manager on the other. Clients write
 * the events they get into a story and paint themselves red, so tests compare words and pixels.
 * What the display does arrives later, hence a test acts, serves the desktop with ServeUntil or
 * Settle, and only then checks. The virtual display is shared by the tests, so each one closes its
 * host windows and puts back layouts, work areas and window managers.
 */
#include "platform/window/Desktop.h"
#include "platform/Clipboard.h"
#include "platform/Clock.h"
#include "support/VirtualDisplay.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <string>
#include <thread>
#include <unistd.h>
#include <vector>

using platform::Area;
using platform::Desktop;
using platform::KeyEvent;
using platform::MouseEvent;
using platform::Window;

namespace {

// Writes down what happens to it.
struct Client : platform::WindowClient {
    // Words that each end in a space, so that a test can compare whole words at the beginning or
    // the end.
    std::string story;
    Desktop* desktop = nullptr;
    Window* window = nullptr;
    platform::Point lastMouse;
    std::u16string text;
    std::vector<std::string> files;

    void OnResized(int width, int height) override
    {
        story += "size" + std::to_string(width) + "x" + std::to_string(height) + " ";
    }
    // Red is how the tests see from outside that a window is visible at some place. It needs the
    // window pointer, which OpenWindow sets.
    void OnPaint(const platform::DirtyAreas& areas) override
    {
        for (const Area& area : areas) {
            std::vector<unsigned> red(area.width * area.height, 0xFF0000);
            window->PutPixels(area.x, area.y, area.width, area.height, red.data(), area.width);
        }
    }
    void OnMouse(const MouseEvent& event) override
    {
        // Indexed by the kind of event, as the buttons are by theirs, so both have to keep the
        // order of the enumerations.
        static const char* names[] = {"move ", "press ", "double ", "release ", "wheel "};
        static const char* buttons[] = {"left-", "right-", "middle-"};
        bool button = event.kind != MouseEvent::Moved && event.kind != MouseEvent::WheelTurned;
        // Moves leave no word and show only in lastMouse.
        if (event.kind != MouseEvent::Moved)
            story += (button ? buttons[(int)event.button] : "") + std::string(names[event.kind]);
        lastMouse = event.position;
        // This is why a press in a window without the focus reads "left-press focus".
        if (event.kind == MouseEvent::Pressed)
            window->Activate();
    }
    void OnMouseLeft() override { story += "left "; }
    void OnCaptureLost() override { story += "lost "; }
    bool OnKey(const KeyEvent& event) override
    {
        if (event.kind == KeyEvent::Typed)
            text += event.character;
        else if (event.kind == KeyEvent::Pressed)
            story += "key" + std::to_string(event.key) + " ";
        // False tells the desktop that the key is of no use here. It covers Escape when pressed,
        // typed as character 27, and released.
        return event.key != platform::Key::Escape && event.character != 27;
    }
    void OnFocusGained() override { story += "focus "; }
    // There is a next window only when the focus stays within the same desktop.
    void OnFocusLost(Window* next) override { story += next ? "unfocus-to-own " : "unfocus "; }
    void OnCloseRequested() override { story += "close "; }
    void OnHostClosed() override { story += "host-closed "; }
    void OnFilesDropped(const char* const* paths, int count) override { files.assign(paths, paths + count); }
    void OnTimer(void*) override { story += "timer "; }

    // Empties the story, so that the next check sees only what came after this one.
    std::string Take() { return std::exchange(story, ""); }
};

struct OpenWindow : Client {
    Window self;

    OpenWindow(Desktop& newDesktop, Area area, Window::Kind kind = Window::Kind::Dialog)
        : self(newDesktop, *this, area, kind)
    {
        // Set after the window has been constructed, so a client must not rely on either pointer
        // during that construction.
        desktop = &newDesktop;
        window = &self;
    }
};

void Serve(Desktop& desktop)
{
    while (desktop.ServeNext() != Desktop::Served::Nothing) {
    }
}

// Until everything that has happened has had its effect.
void Settle(Desktop& desktop)
{
    // Each round lets the window manager finish, fetches what has arrived and handles it, which
    // may give the window manager something to do again.
    for (int i = 0; i < 5; i++) { // one thing leads to another
        VirtualDisplay::Get().WaitForWindowManager();
        desktop.GetPointer(); // the answer comes after all events until now
        Serve(desktop);
    }
}

// Serves as a host does it: when the descriptor says so. Only a failure takes as long as the patience.
template <class Condition>
bool ServeUntil(Desktop& desktop, Condition condition)
{
    constexpr int Patience = 30000; // milliseconds
    // The condition is checked first, so nothing is served if it already holds.
    for (uint64_t end = platform::GetMilliseconds() + Patience; !condition();) {
        pollfd watched = {desktop.GetDescriptor(), POLLIN, 0};
        // The short wait lets conditions be checked again that change without an event, such as a
        // pixel on the screen.
        poll(&watched, 1, 10);
        // Serving only on a signal is part of the test: a descriptor that stays silent although
        // there is work ends in a timeout.
        if (watched.revents)
            Serve(desktop);
        if (platform::GetMilliseconds() > end)
            return false;
    }
    return true;
}

int CountDescriptors()
{
    int count = 0;
    // Asking for the flags of a closed descriptor fails with -1, so this counts the open ones
    // below 1000.
    for (int i = 0; i < 1000; i++)
        count += fcntl(i, F_GETFD) >= 0;
    return count;
}

} // namespace

TEST(Desktop, TellsAtOnceWhoHasKeyboardAndMouse)
{
    Desktop desktop(new platform::BlankScreen);
    OpenWindow a(desktop, {0, 0, 100, 100}), b(desktop, {200, 0, 100, 100});
    a.self.Show();
    b.self.Show();
    desktop.SetFocus(&a.self);
    desktop.SetFocus(&b.self);
    EXPECT_EQ(a.Take(), "focus unfocus-to-own ");
    EXPECT_EQ(b.Take(), "focus ");

    // With the capture, a press meant for b goes to a, which then activates itself and takes the
    // focus from b.
    desktop.SetCapture(&a.self);
    platform::ScreenEvent press;
    press.window = &b.self;
    press.mouse.kind = MouseEvent::Pressed;
    press.mouse.position = {210, 20};
    desktop.Dispatch(press);
    EXPECT_EQ(a.lastMouse, (platform::Point{210, 20}));
    desktop.SetCapture(nullptr);
    EXPECT_EQ(a.Take(), "left-press focus lost ");
    EXPECT_EQ(b.Take(), "unfocus-to-own ");

    // Time advances by 100 before each press. The first is new to this window, the second is near
    // enough to be a double click, the third follows a double click and counts as single again,
    // and the fourth is 9 away.
    for (int distance : {0, 1, 1, 9}) {
        press.time += 100;
        press.mouse.position.x += distance;
        desktop.Dispatch(press);
    }
    EXPECT_EQ(b.Take(), "left-press focus left-double left-press left-press ");

    b.self.SetOwner(&a.self);
    // Drops what a was told while b took the focus, so that only the effect of hiding b is left.
    a.Take();
    b.self.Hide(); // the owner goes on
    EXPECT_EQ(a.Take(), "focus ");
    EXPECT_EQ(b.Take(), "unfocus-to-own ");
}

TEST(Desktop, ServesTimersAndOtherThreads)
{
    Desktop desktop(new platform::BlankScreen);
    OpenWindow window(desktop, {0, 0, 10, 10});
    int first, second;
    Serve(desktop);
    uint64_t start = platform::GetMilliseconds();
    // The addresses of the two variables serve as names for the timers; their values are never
    // read.
    desktop.SetTimer(window, &first, 20);
    desktop.SetTimer(window, &second, 100000);
    EXPECT_TRUE(ServeUntil(desktop, [&] { return window.story == "timer timer timer "; }));
    // Three rounds of 20 can't be over before 60, however late the serving is.
    EXPECT_GE(platform::GetMilliseconds() - start, 60u);
    desktop.SetTimer(window, &first, 0);

    // Leaves nothing waiting, so that what comes next can only be from the other thread.
    Serve(desktop);
    std::thread other([&] {
        for (int i = 0; i < 1000; i++)
            desktop.Wake();
    });
    desktop.Wait();
    // All 1000 calls have to be over before counting. They melt into a single wake-up, since the
    // second ServeNext finds nothing.
    other.join();
    EXPECT_EQ(desktop.ServeNext(), Desktop::Served::WakeUp);
    EXPECT_EQ(desktop.ServeNext(), Desktop::Served::Nothing);
    // The timer of 100000 is still set, but it must not make the descriptor readable before it is
    // due.
    pollfd watched = {desktop.GetDescriptor(), POLLIN, 0};
    EXPECT_EQ(poll(&watched, 1, 50), 0); // nothing wakes the host needlessly
}

TEST(Desktop, LivesInTheWindowOfAHost)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    uintptr_t host = user.OpenWindow(100, 100, 300, 200);
    Desktop desktop(platform::OpenScreen());
    OpenWindow editor(desktop, {0, 0, 300, 200});
    ASSERT_TRUE(editor.self.Embed(host));
    editor.self.Show();
    EXPECT_TRUE(ServeUntil(desktop, [&] { return user.GetPixel(250, 250) == 0xFF0000; }));

    user.MoveTo(110, 120);
    user.GrabPointer(); // as window managers do at the first click
    user.Click();
    EXPECT_TRUE(ServeUntil(desktop, [&] { return editor.story == "left-press focus left-release "; }))
        << editor.story;
    // Clients get positions relative to their window, which starts at 100, 100 with the host,
    // while GetPointer answers in those of the screen.
    EXPECT_EQ(editor.lastMouse, (platform::Point{10, 20}));
    EXPECT_EQ(desktop.GetPointer(), (platform::Point{110, 120}));
    editor.Take();

    user.Hold(VirtualDisplay::Key::Shift, true);
    EXPECT_EQ(desktop.GetHeld(), platform::Held::Shift);
    user.Type('a');
    user.Hold(VirtualDisplay::Key::Shift, false);
    user.Type(VirtualDisplay::Key::Return);
    user.Type(VirtualDisplay::Key::Left);
    // Shift arrives as a key of its own, and the letter as key 65 whether shifted or not. The
    // typed text holds the difference, and Left adds nothing to it.
    EXPECT_TRUE(ServeUntil(desktop, [&] { return editor.story == "key16 key65 key13 key37 "; }))
        << editor.story;
    EXPECT_EQ(editor.text, u"A\r");
    editor.Take();
    EXPECT_EQ(user.CountKeys(host), 0);
    user.Type(VirtualDisplay::Key::Escape); // of no use here
    // The press and the release of Escape both go on to the host.
    EXPECT_TRUE(ServeUntil(desktop, [&] { return user.CountKeys(host) == 2; }));
    user.Type(VirtualDisplay::Key::Left);
    Settle(desktop);
    // Left is used by the client, so the host gets none of it.
    EXPECT_EQ(user.CountKeys(host), 0);
    editor.Take();

    user.Press(3, true);
    user.MoveTo(600, 400); // goes on outside, since a button is held
    user.Press(3, false);
    // With the button up, the next move outside only makes the pointer leave: lastMouse stays at
    // the position of the release, 600 - 100 and 400 - 100.
    user.MoveTo(601, 400);
    EXPECT_TRUE(ServeUntil(desktop, [&] { return editor.story.ends_with("left "); })) << editor.story;
    EXPECT_EQ(editor.lastMouse, (platform::Point{500, 300}));
    editor.Take();

    user.ResizeWindow(editor.self.GetNativeWindow(), 200, 100); // as some hosts do
    EXPECT_TRUE(ServeUntil(desktop, [&] { return editor.story == "size200x100 "; }));
    editor.Take();

    user.TakeFocus();
    EXPECT_TRUE(ServeUntil(desktop, [&] { return editor.story == "unfocus "; })) << editor.story;

    user.CloseWindow(host); // before ours
    EXPECT_TRUE(ServeUntil(desktop, [&] { return !editor.self.GetNativeWindow(); }));
    // A host window that is gone is refused, but the same Window object can be embedded in a new
    // one.
    EXPECT_FALSE(editor.self.Embed(host));
    host = user.OpenWindow(0, 0, 300, 200);
    EXPECT_TRUE(editor.self.Embed(host));
    editor.self.Show();
    EXPECT_TRUE(ServeUntil(desktop, [&] { return user.GetPixel(50, 50) == 0xFF0000; }));

    // Nothing is served in between, so Embed finds the editor still holding on to a window that no
    // longer exists.
    user.CloseWindow(host); // and opens the next one before we hear of it
    host = user.OpenWindow(0, 0, 300, 200);
    EXPECT_TRUE(editor.self.Embed(host));
    editor.self.Show();
    EXPECT_TRUE(ServeUntil(desktop, [&] { return user.GetPixel(50, 50) == 0xFF0000; }));
    user.CloseWindow(host);

    // The window isn't shown until 30 milliseconds later, while Embed is already running, and
    // Embed still has to succeed.
    host = user.PrepareWindow(300, 200); // some don't wait until the server knows it
    std::thread late([&] {
        usleep(30000);
        user.ShowWindow(host);
    });
    EXPECT_TRUE(editor.self.Embed(host));
    // The host has to be shown before its inner windows are counted.
    late.join();
    EXPECT_EQ(user.CountWindows(host), 1);
    user.CloseWindow(host);
}

TEST(Desktop, EndsADragWhoseReleaseGoesElsewhere)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    uintptr_t host = user.OpenWindow(0, 0, 300, 200);
    Desktop desktop(platform::OpenScreen());
    OpenWindow editor(desktop, {0, 0, 300, 200});
    editor.self.Embed(host);
    editor.self.Show();
    // The host is 300 wide, so 150 is a drag within the window and 600 one that has left it.
    for (int x : {150, 600}) { // in the window and outside
        user.MoveTo(50, 50);
        user.Press(1);
        Settle(desktop);
        desktop.SetCapture(&editor.self);
        user.MoveTo(x, 50);
        // Being covered must not end the drag, but the host disappearing below has to, even though
        // the button is still down.
        uintptr_t cover = user.OpenWindow(0, 0, 800, 600);
        Settle(desktop);
        EXPECT_TRUE(desktop.IsCaptured());
        user.CloseWindow(cover);
        user.ShowWindow(host, false);
        Settle(desktop);
        EXPECT_FALSE(desktop.IsCaptured()) << x;
        user.Press(1, false);
        user.ShowWindow(host);
    }
    // This time no button is held, so the first move already shows that the release was missed.
    desktop.SetCapture(&editor.self);
    user.MoveTo(60, 60);
    Settle(desktop);
    EXPECT_FALSE(desktop.IsCaptured());
    user.CloseWindow(host);
}

TEST(Desktop, ClosesMenusWhenTheUserClicksElsewhere)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    uintptr_t host = user.OpenWindow(0, 0, 600, 400);
    Desktop desktop(platform::OpenScreen());
    OpenWindow editor(desktop, {0, 0, 300, 200});
    editor.self.Embed(host);
    editor.self.Show();
    user.MoveTo(50, 50);
    // A click before the editor is on the screen would go to whatever is there instead.
    ServeUntil(desktop, [&] { return user.GetPixel(50, 50) == 0xFF0000; });
    user.Press(1, true);
    ServeUntil(desktop, [&] { return editor.story.ends_with("focus "); });

    // Lies within the editor but away from the pointer at 50, 50, so the release at 70, 70 arrives
    // in the menu at 10, 10.
    OpenWindow menu(desktop, {60, 60, 100, 100}, Window::Kind::Menu);
    menu.self.SetOwner(&editor.self);
    menu.self.Show();
    menu.self.Activate();
    Settle(desktop);
    user.MoveTo(70, 70); // the button that opened it is still down
    user.Press(1, false);
    EXPECT_TRUE(ServeUntil(desktop, [&] { return menu.story == "focus left-release "; })) << menu.story;
    EXPECT_EQ(menu.lastMouse, (platform::Point{10, 10}));
    // The menu has to get its keys even when the keyboard focus is with the host.
    user.TakeFocus(host); // as some hosts keep it
    user.Type(VirtualDisplay::Key::Down);
    EXPECT_TRUE(ServeUntil(desktop, [&] { return menu.story.ends_with("key40 "); })) << menu.story;
    menu.Take();

    user.MoveTo(500, 300); // the host's own part
    user.Click();
    // The menu only hears that it has lost the focus; hiding it is up to its owner, as the test
    // does next.
    EXPECT_TRUE(ServeUntil(desktop, [&] { return menu.story.starts_with("left unfocus "); })) << menu.story;
    menu.self.Hide();
    Serve(desktop);
    user.CloseWindow(host);
}

TEST(Desktop, TellsShortcutsInAnyLayout)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    Desktop desktop(platform::OpenScreen());
    OpenWindow window(desktop, {0, 0, 300, 200}, Window::Kind::Menu);
    window.self.Show();
    // The same key is A in the American layout and Q in the French one. The Russian layout has no
    // Latin letter there, so the next layout in the list decides.
    for (auto [layouts, used, key] :
         {std::tuple("us,fr", 0, "key65 "), {"us,fr", 1, "key81 "}, {"ru,us", 0, "key65 "}}) {
        user.UseLayouts(layouts, used);
        user.PressKey(38); // left in the row of letters
        EXPECT_TRUE(ServeUntil(desktop, [&] { return window.story == key; })) << layouts << window.story;
        window.Take();
    }
    // The display is shared, and later tests type in this layout.
    user.UseLayouts("us", 0);
}

TEST(Desktop, DialogsAreManagedWithoutAFrame)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    user.StartWindowManager();
    uintptr_t host = user.OpenWindow(0, 0, 600, 400);
    Desktop desktop(platform::OpenScreen());
    OpenWindow editor(desktop, {0, 0, 300, 200}), dialog(desktop, {333, 222, 200, 100}, Window::Kind::Tool);
    editor.self.Embed(host);
    editor.self.Show();
    dialog.self.SetOwner(&editor.self);
    dialog.self.Show();
    dialog.self.Activate();
    EXPECT_TRUE(ServeUntil(desktop, [&] { return user.GetPixel(333, 222) == 0xFF0000; }));
    // The last pixel at the lower right, 333 + 200 - 1 and 222 + 100 - 1: a frame would have moved
    // or shrunk the window.
    EXPECT_EQ(user.GetPixel(532, 321), 0xFF0000u);
    Settle(desktop);
    EXPECT_EQ(desktop.GetFocus(), &dialog.self);
    // The owner is the window of the host, since the editor is embedded in it and isn't one that
    // window managers handle.
    EXPECT_EQ(user.GetOwner(dialog.self.GetNativeWindow()), host);
    // Tools stay out of the list of windows, while the ordinary dialog below is in it.
    EXPECT_FALSE(user.IsListed(dialog.self.GetNativeWindow()));

    OpenWindow ordinary(desktop, {700, 500, 200, 100});
    ordinary.self.SetOwner(&editor.self);
    ordinary.self.Show();
    Settle(desktop);
    EXPECT_EQ(user.GetOwner(ordinary.self.GetNativeWindow()), host);
    EXPECT_TRUE(user.IsListed(ordinary.self.GetNativeWindow()));
    ordinary.self.Activate();
    Settle(desktop);
    user.Minimize(ordinary.self.GetNativeWindow());
    EXPECT_TRUE(ServeUntil(desktop, [&] { return ordinary.self.IsMinimized(); }));
    // Activating must not bring back what the user has minimized; only Show does.
    ordinary.self.Activate();
    Settle(desktop);
    EXPECT_TRUE(ordinary.self.IsMinimized());
    ordinary.self.Show();
    EXPECT_TRUE(ServeUntil(desktop, [&] { return user.GetPixel(700, 500) == 0xFF0000; }));
    EXPECT_FALSE(ordinary.self.IsMinimized());
    for (int i = 0; i < 10; i++) {
        Settle(desktop);
        ordinary.self.Hide();
        ordinary.self.Show();
        desktop.GetPointer();
        Serve(desktop);
        EXPECT_FALSE(ordinary.self.IsMinimized()); // that it was hidden is told late
    }
    ordinary.self.Hide();
    dialog.self.Activate();

    // Twenty moves without serving in between, so the answers to the early ones arrive when the
    // last, 119, is already set.
    for (int i = 0; i < 20; i++) // nothing that the window manager answers late may move it back
        dialog.self.SetArea({100 + i, 50, 200 + i, 100});
    Settle(desktop);
    EXPECT_EQ(dialog.self.GetArea(), (Area{119, 50, 219, 100}));
    EXPECT_TRUE(ServeUntil(desktop, [&] { return user.GetPixel(119, 50) == 0xFF0000; }));

    user.MoveTo(150, 60);
    user.Press(1);
    Settle(desktop);
    dialog.self.SetArea({119, -40, 219, 100}); // the user drags it, and the window manager knows better
    Settle(desktop);
    // The window manager pushes the window back below the upper edge, and its position counts
    // although a button is held.
    user.MoveWindow(dialog.self.GetNativeWindow(), 119, 0);
    Settle(desktop);
    user.Press(1, false);
    Settle(desktop);
    EXPECT_EQ(dialog.self.GetArea(), (Area{119, 0, 219, 100}));

    // The limits bind the user and the window manager, not the program: SetArea may go down to a
    // height of 20 and up to 1600, while the sizes asked for below are cut to 150 x 80 and 300 x
    // 200.
    dialog.self.SetLimits({150, 80}, {300, 200});
    for (const Area& area : {Area{100, 50, 200, 20}, {0, 0, 1600, 1600}, {100, 50, 200, 100}}) {
        dialog.self.SetArea(area); // collapsed, maximized and restored
        Settle(desktop);
        EXPECT_EQ(dialog.self.GetArea(), area);
    }
    uintptr_t native = dialog.self.GetNativeWindow();
    user.Maximize(native); // by the window manager, which knows how large it was
    user.Minimize(native);
    ASSERT_TRUE(ServeUntil(desktop, [&] { return dialog.self.IsMinimized(); }));
    // Comes back still maximized, and gets its old area only when the window manager ends that
    // state.
    dialog.self.Show();
    Settle(desktop);
    EXPECT_GT(dialog.self.GetArea().height, 100);
    user.Maximize(native, false);
    Settle(desktop);
    EXPECT_EQ(dialog.self.GetArea(), (Area{100, 50, 200, 100}));
    user.Maximize(native); // it would keep it so
    Settle(desktop);
    // The same area as before it was maximized, so SetArea must not skip it as unchanged but has
    // to end that state.
    dialog.self.SetArea({100, 50, 200, 100});
    Settle(desktop);
    EXPECT_EQ(dialog.self.GetArea(), (Area{100, 50, 200, 100}));
    for (auto [asked, expected] : {std::pair{Area{0, 0, 10, 10}, Area{100, 50, 150, 80}},
                                   {Area{0, 0, 900, 900}, Area{100, 50, 300, 200}}}) {
        user.ResizeWindow(dialog.self.GetNativeWindow(), asked.width, asked.height);
        Settle(desktop);
        EXPECT_EQ(dialog.self.GetArea(), expected);
    }

    user.AskToClose(dialog.self.GetNativeWindow());
    EXPECT_TRUE(ServeUntil(desktop, [&] { return dialog.story.ends_with("close "); }));
    user.CloseWindow(host);
    // The tests after this one expect a display without it.
    user.StopWindowManager();
}

TEST(Desktop, PanelsTakeRoomOnlyFromTheirMonitor)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    Desktop desktop(platform::OpenScreen());
    TwoMonitors monitors;
    uintptr_t panel = user.OpenWindow(0, 0, 10, 10);
    user.SetProperty(0, "_NET_CLIENT_LIST", {(long)panel});
    // One area for both monitors, which would cut the large one to a height of 470 if it were
    // taken literally.
    user.SetWorkArea(1600, 470); // as window managers make of the first one
    auto expectAreas = [&](const Area& large, const Area& small) {
        EXPECT_EQ(desktop.GetWorkArea(nullptr), large);
        // The point 1300, 700 is below the small monitor, whose height is 500, and still has to
        // count as belonging to it.
        for (auto [point, area] : {std::pair{platform::Point{999, 700}, large}, {{1300, 700}, small}})
            EXPECT_EQ(desktop.GetWorkArea(&point), area);
    };
    constexpr Area Large{0, 0, 1000, 1600}, Small{1000, 0, 600, 500};
    // The reach is left, right, top and bottom, then start and end along each. In the first case
    // 1130 from the bottom between 1000 and 1599 leaves 1600 - 1130 = 470 of the small monitor. In
    // the third, 1040 from the left crosses the large monitor but takes only 40 from the small
    // one.
    struct {
        std::initializer_list<long> reach; // from the edges of the screen, and along each
        Area large, small;
    } cases[] = {{{0, 0, 0, 1130, 0, 0, 0, 0, 0, 0, 1000, 1599}, Large, {1000, 0, 600, 470}},
                 {{0, 0, 30, 0, 0, 0, 0, 0, 0, 999, 0, 0}, {0, 30, 1000, 1570}, Small},
                 {{1040, 0, 0, 0, 0, 499, 0, 0, 0, 0, 0, 0}, Large, {1040, 0, 560, 500}},
                 {{0, 640, 0, 0, 0, 0, 500, 1599, 0, 0, 0, 0}, {0, 0, 960, 1600}, Small}};
    for (const auto& test : cases) {
        user.SetProperty(panel, "_NET_WM_STRUT_PARTIAL", test.reach);
        expectAreas(test.large, test.small);
    }
    // Goes before the panel, whose last reach is still set and would leave the large monitor a
    // width of 960.
    user.SetProperty(0, "_GTK_WORKAREAS_D0", {0, 20, 1000, 1580, 1000, 0, 600, 480}); // GNOME's has no window
    expectAreas({0, 20, 1000, 1580}, {1000, 0, 600, 480});
    // Puts back the whole screen for later tests.
    user.SetProperty(0, "_GTK_WORKAREAS_D0", {});
    user.SetWorkArea(1600, 1600);
    user.CloseWindow(panel);
}

TEST(Desktop, DialogsComeBackWhenTheirHostCoversThem)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    uintptr_t host = user.OpenWindow(0, 0, 600, 400);
    Desktop desktop(platform::OpenScreen());
    OpenWindow editor(desktop, {0, 0, 300, 200}), dialog(desktop, {350, 250, 200, 100});
    editor.self.Embed(host);
    editor.self.Show();
    TilingManager manager;
    dialog.self.SetOwner(&editor.self);
    dialog.self.Show();
    // The manager runs in this thread, so it has to be served before the pixel can tell anything.
    auto isSeen = [&] {
        manager.Serve();
        return user.GetPixel(350, 250) == 0xFF0000;
    };
    EXPECT_TRUE(ServeUntil(desktop, isSeen));
    Settle(desktop);
    // The host covers 600 x 400 and with it the dialog at 350, 250.
    manager.Raise(host);
    EXPECT_FALSE(isSeen());
    dialog.self.Activate();
    EXPECT_TRUE(ServeUntil(desktop, isSeen));
    user.CloseWindow(host);
}

TEST(Desktop, OutlivesItsDisplay)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    PassingDisplay passing;
    Desktop desktop(platform::OpenScreen());
    OpenWindow editor(desktop, {0, 0, 300, 200});
    ASSERT_TRUE(editor.self.Embed(passing.GetRoot()));
    editor.self.Show();
    Serve(desktop);
    passing.End();
    // The thread ends right after it has noticed the loss, so whatever it had locked must be free
    // again for this one.
    std::thread([&] { Serve(desktop); }).join(); // notices it
    alarm(30);                                   // a connection that is still locked never gets free
    EXPECT_TRUE(ServeUntil(desktop, [&] { return editor.story == "host-closed "; }));
    alarm(0);
    pollfd watched = {desktop.GetDescriptor(), POLLIN, 0};
    Serve(desktop);
    // A dead connection must not keep the descriptor readable, or the host would spin.
    EXPECT_EQ(poll(&watched, 1, 0), 0);

    // The same desktop and window go on with the display that is still there.
    uintptr_t host = user.OpenWindow(0, 0, 300, 200);
    EXPECT_TRUE(editor.self.Embed(host));
    editor.self.Show();
    EXPECT_TRUE(ServeUntil(desktop, [&] { return user.GetPixel(50, 50) == 0xFF0000; }));
    user.CloseWindow(host);
}

// Some hosts serve the windows of plug-ins in a thread of their own.
TEST(Desktop, LeavesTheHostItsErrors)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    Desktop desktop(platform::OpenScreen());
    std::atomic<bool> isDone = false;
    std::thread windows([&] {
        while (!isDone)
            desktop.ServeNext();
    });
    alarm(30); // handlers that ask each other never return
    int caught = 0;
    for (int i = 0; i < 3000; i++) {
        // Every error that the host provokes has to reach its own handler while the other thread
        // keeps serving the desktop.
        caught += user.CatchError();
        usleep(10); // else the threads fall into step
    }
    alarm(0);
    EXPECT_EQ(caught, 3000);
    // The thread uses the desktop until it sees this, so it has to be set before joining, and
    // joined before the desktop goes.
    isDone = true;
    windows.join();
}

TEST(Desktop, LeavesNothingBehind)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    uintptr_t host = user.OpenWindow(0, 0, 300, 200);
    // Taken with the host window open, so that only what the desktops leave behind can make a
    // difference.
    int windows = user.CountWindows(), descriptors = CountDescriptors();
    for (int i = 0; i < 100; i++) {
        Desktop desktop(platform::OpenScreen());
        OpenWindow editor(desktop, {0, 0, 300, 200});
        editor.self.Embed(host);
        editor.self.Show();
        // Still running when the editor and then the desktop are destroyed at the end of the
        // round.
        desktop.SetTimer(editor, &editor, 50);
        Serve(desktop);
    }
    // Waits up to 30 seconds, but only while the count differs.
    for (int i = 0; i < 3000 && user.CountWindows() != windows; i++)
        usleep(10000); // the server notices the end of a connection a moment later
    EXPECT_EQ(user.CountWindows(), windows);
    EXPECT_EQ(user.CountWindows(host), 0);
    EXPECT_EQ(CountDescriptors(), descriptors);
    user.CloseWindow(host);
}

namespace {

// Another program that copies or pastes.
struct Program {
    explicit Program(const char* command, const char* mode) : pipe(popen(command, mode)) {}
    // Waits until the command has ended, after closing its input or output.
    ~Program() { pclose(pipe); }

    std::string ReadAll()
    {
        std::string text;
        char part[65536];
        while (size_t size = fread(part, 1, sizeof part, pipe))
            text.append(part, size);
        return text;
    }

    FILE* pipe;
};

std::string Paste(const char* format) // while nobody serves the desktop, as without an editor
{
    // The temporary object lives until the whole statement is done, so the output is read to its
    // end before the pipe is closed.
    return Program(("xclip -o -selection clipboard -t " + std::string(format)).c_str(), "r").ReadAll();
}

std::string Read(int format)
{
    const void* data = nullptr;
    int size = 0;
    platform::ReadClipboard(format, data, size);
    // Built with its size, since contents may hold zero bytes.
    return std::string((const char*)data, size);
}

} // namespace

TEST(Desktop, SharesTheClipboardWithOtherPrograms)
{
    VirtualDisplay::Get();
    Desktop desktop(platform::OpenScreen());
    constexpr int Text = platform::ClipboardText;
    int own = platform::RegisterClipboardFormat("KorvantaTest");

    // About 1.29 million bytes.
    std::string large; // more than one request holds
    for (int i = 0; i < 200000; i++)
        large += std::to_string(i) + " ";
    for (const std::string& text : {std::string("F\xC3\xBC"
                                                "r"),
                                    large}) {
        platform::WriteClipboard(Text, text.data(), (int)text.size());
        EXPECT_EQ(Read(Text), text);
        EXPECT_TRUE(Paste("UTF8_STRING") == text);

        {
            Program other("xclip -i -selection clipboard", "w");
            fwrite(text.data(), 1, text.size(), other.pipe);
            // Makes the text of the other program differ from the one written above, so that an
            // old copy can't pass for it.
            fputs("!", other.pipe);
        }
        // That another program has taken over the clipboard is only known once the desktop has
        // been served.
        EXPECT_TRUE(ServeUntil(desktop, [&] { return Read(Text) == text + "!"; }));
    }

    // The leading zero byte shows that sizes count here and not the end of a string.
    platform::WriteClipboard(own, "\0\1\2", 3);
    EXPECT_EQ(Paste("KorvantaTest"), std::string("\0\1\2", 3));

    VirtualDisplay::Get().TakeClipboard(); // of a program that hangs
    uint64_t start = platform::GetMilliseconds();
    // The bytes written above must not come back once another program owns the clipboard, and
    // waiting for that owner has to end by itself.
    EXPECT_TRUE(ServeUntil(desktop, [&] { return Read(own) == ""; }));
    EXPECT_LT(platform::GetMilliseconds() - start, 5000u);
}
