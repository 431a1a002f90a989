/*
 * Serves the windows of the process from one epoll descriptor, which joins the screen's events, an
 * eventfd for Wake and a timerfd for the earliest timer. Whoever runs the loop waits for it and
 * calls ServeNext, which does one piece of work and says which. Input goes through Dispatch to the
 * clients of the windows. A client may open, close or refocus windows while it is called, so state
 * is changed before such calls and windows are looked up again after them.
 */
#include "platform/window/Desktop.h"

#include "platform/Clock.h"

#include <algorithm>
#include <cstdlib>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/timerfd.h>
#include <unistd.h>

namespace platform {

namespace {

constexpr uint64_t DoubleClickTime = 500; // milliseconds
constexpr int DoubleClickDistance = 2;    // pixels to each side
constexpr uint64_t WaitingPeriod = 20;    // milliseconds until it is seen whether an answer comes at all

void Watch(int descriptor, int watched)
{
    epoll_event event = {};
    event.events = EPOLLIN;
    // A BlankScreen has -1: nothing to watch.
    if (watched >= 0)
        epoll_ctl(descriptor, EPOLL_CTL_ADD, watched, &event);
}

void Drain(int descriptor)
{
    // Reading an eventfd sets its count back to 0, so it is no longer readable. It doesn't block,
    // so an empty one just fails here.
    uint64_t count;
    [[maybe_unused]] ssize_t size = read(descriptor, &count, sizeof count);
}

} // namespace

Desktop::Desktop(Screen* screen)
    : screen(screen), descriptor(epoll_create1(EPOLL_CLOEXEC)),
      wakeDescriptor(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)),
      timerDescriptor(timerfd_create(CLOCK_MONOTONIC, TFD_NONBLOCK | TFD_CLOEXEC))
{
    Watch(descriptor, wakeDescriptor);
    Watch(descriptor, timerDescriptor);
    Watch(descriptor, screen->GetDescriptor());
}

Desktop::~Desktop()
{
    // Each round removes at least the first timer, so this ends.
    while (timers) // of those that have no window
        RemoveTimers(nullptr, timers->owner);
    delete screen;
    close(descriptor);
    close(wakeDescriptor);
    close(timerDescriptor);
}

Desktop::Served Desktop::ServeNext()
{
    // While a handler waits, nothing else is served. Wake's signal is drained, or the descriptor
    // would stay readable and the loop would spin, but woken stays set, so the wake-up is served
    // once the waiting is over. ArmTimer has the loop come back after 20 ms to look again.
    if (screen->IsWaiting()) {
        screen->Continue(false);
        Drain(wakeDescriptor); // what has woken us is still remembered
        ArmTimer();
        if (screen->IsWaiting())
            return Served::Nothing;
    }
    if (screen->IsLost()) {
        isLost = true;
        ChangeScreen(new BlankScreen);
    }
    // In the other order a Wake between the two steps would have its signal drained while woken
    // stays set. Later calls would then return early and never make the descriptor readable.
    if (woken) {
        Drain(wakeDescriptor); // first: whoever wakes from now on is served by this call, too
        woken = false;
        return Served::WakeUp;
    }
    ScreenEvent event;
    // Not by Ask, whose Wake would make each look for input cause another serving. The Request
    // ends with the condition, so Dispatch runs after Leave.
    if (Request(*screen)->ReadEvent(*this, event)) {
        Dispatch(event);
        return Served::Input;
    }
    // Returns after one window, as its client may have changed the list.
    for (Window* window = windows; window; window = window->next)
        if (!window->dirty.IsEmpty()) {
            window->PaintNow();
            return Served::Paint;
        }
    if (ServeTimer())
        return Served::Timer;
    return Served::Nothing;
}

void Desktop::CancelWaiting()
{
    while (screen->IsWaiting())
        screen->Continue(true);
}

void Desktop::ChangeScreen(Screen* next)
{
    delete screen;
    screen = next;
    screenNumber++;
    Watch(descriptor, screen->GetDescriptor());
    // The ids belong to the deleted screen. Cleared, they are neither searched nor closed on the
    // next one, and Open creates the windows anew.
    for (Window* window = windows; window; window = window->next)
        window->native = {};
    for (Window* window = windows; window;) { // their dialogs may go, too
        bool isHosted = window->host;
        if (isHosted)
            Lose(*window);
        // Lose calls the client, which may delete windows, even the next one, so the search starts
        // over. It gets on because Lose has set host to 0.
        window = isHosted ? windows : window->next;
    }
}

void Desktop::FindScreen()
{
    // Looks for a display only after one was lost. If there is none, isLost stays set and the next
    // call tries again.
    Screen* found = isLost ? OpenScreen() : nullptr;
    if (!found)
        return;
    isLost = false;
    ChangeScreen(found);
}

void Desktop::Wait()
{
    // An epoll descriptor can be polled itself and is readable while one of those it watches is,
    // so what came before the call ends it at once.
    pollfd watched = {descriptor, POLLIN, 0};
    poll(&watched, 1, -1);
}

void Desktop::Wake()
{
    // Only the first call since the last serving writes; the others find the flag set and save the
    // system call.
    if (woken.exchange(true))
        return;
    uint64_t one = 1;
    [[maybe_unused]] ssize_t size = write(wakeDescriptor, &one, sizeof one);
}

Window* Desktop::FindWindow(NativeWindow id) const
{
    Window* window = windows;
    while (window && window->native.id != id)
        window = window->next;
    return window;
}

Window* Desktop::GetMenu() const
{
    Window* window = windows;
    while (window && !(window->visible && window->kind == Window::Kind::Menu))
        window = window->next;
    return window;
}

bool Desktop::Has(const Window* searched) const
{
    // Compares addresses without following the searched one, so it may be asked about a window
    // that is deleted by now.
    const Window* window = windows;
    while (window && window != searched)
        window = window->next;
    return window;
}

void Desktop::SetFocus(Window* window)
{
    // Asked even if focus doesn't change here, since the system may have given the keyboard
    // elsewhere.
    if (window && window->native.id)
        Ask()->Focus(*window);
    if (window == focus)
        return;
    Window* old = focus;
    focus = window;
    if (old)
        old->client.OnFocusLost(window);
    // If OnFocusLost moves the focus on to a third window, the nested call has told that one
    // already, and this window must not hear that it gained what it no longer has.
    if (window && focus == window) // the old one may have had its own idea
        window->client.OnFocusGained();
}

void Desktop::SetCapture(Window* window)
{
    if (window == capture)
        return;
    Window* old = capture;
    // Set before the old one is told, so its handler sees the new state and may call SetCapture
    // itself.
    capture = window;
    if (old)
        old->client.OnCaptureLost();
}

// Tells no client, so a window's destructor can use it. Without clearing lastPress, a new window
// at the same address could complete a double click.
void Desktop::Forget(Window& window)
{
    if (focus == &window)
        focus = nullptr;
    if (capture == &window)
        capture = nullptr;
    if (lastPress.window == &window)
        lastPress = {};
}

// The system's window is gone already.
void Desktop::Lose(Window& window)
{
    // First, so that Hide finds the window without focus and passes none to the owner. The client
    // comes last, as it may delete the window.
    Forget(window);
    window.native = {};
    window.Hide();
    window.host = 0;
    window.client.OnHostClosed();
}

// When the window is hidden during a drag, the release goes elsewhere.
bool Desktop::IsReleased(const ScreenEvent& event) const
{
    bool moves = event.kind == ScreenEvent::Mouse && event.mouse.kind == MouseEvent::Moved;
    bool leaves = event.kind == ScreenEvent::MouseLeft && event.window == capture;
    return (moves || leaves) && !(event.mouse.held & Held::MouseButtons);
}

void Desktop::Dispatch(const ScreenEvent& event)
{
    Window* window = event.window;
    // OnCaptureLost may delete the window that the event is for.
    if (capture && IsReleased(event)) {
        SetCapture(nullptr);
        if (!Has(window))
            return;
    }
    switch (event.kind) {
    case ScreenEvent::Mouse:
        DispatchMouse(event);
        break;
    case ScreenEvent::MouseLeft:
        // During a capture the window still gets the mouse from outside, so it counts as hovered.
        if (window->hovered && !capture) {
            window->hovered = false;
            window->client.OnMouseLeft();
        }
        break;
    case ScreenEvent::Key:
        DispatchKey(event);
        break;
    case ScreenEvent::FocusMoved:
        SetFocus(window);
        break;
    case ScreenEvent::Moved: {
        // Stored without SetArea, which would send the system its own change back. A mere move
        // isn't reported to the client.
        Area old = window->area;
        window->area = event.area;
        if (old.width != event.area.width || old.height != event.area.height)
            window->client.OnResized(event.area.width, event.area.height);
        break;
    }
    case ScreenEvent::Exposed:
        window->Invalidate(event.area);
        break;
    case ScreenEvent::CloseRequested:
        window->client.OnCloseRequested();
        break;
    case ScreenEvent::FilesDropped:
        window->client.OnFilesDropped(event.files, event.fileCount);
        break;
    case ScreenEvent::Destroyed:
        Lose(*window);
        break;
    }
}

bool Desktop::IsDoubleClick(const Press& press)
{
    // Presses at 1000 and 1400 ms, 2 pixels apart, make a double click; one at 1500 ms then meets
    // an empty Press, whose null window matches none. Positions are on the screen, so a window
    // that moves in between doesn't matter.
    bool again = press.window == lastPress.window && press.button == lastPress.button &&
                 press.time - lastPress.time <= DoubleClickTime &&
                 std::abs(press.position.x - lastPress.position.x) <= DoubleClickDistance &&
                 std::abs(press.position.y - lastPress.position.y) <= DoubleClickDistance;
    lastPress = again ? Press() : press; // the third one is single again
    return again;
}

void Desktop::DispatchMouse(const ScreenEvent& event)
{
    Window* window = capture ? capture : event.window;
    MouseEvent mouse = event.mouse;
    Point origin = window->GetScreenPosition();
    // From the screen to the window: 130, 80 in a window at 100, 50 becomes 30, 30.
    mouse.position = {mouse.position.x - origin.x, mouse.position.y - origin.y};
    if (mouse.kind == MouseEvent::Pressed) {
        const Area& area = window->area;
        bool outside = mouse.position.x < 0 || mouse.position.y < 0 || mouse.position.x >= area.width ||
                       mouse.position.y >= area.height;
        if (outside && !capture) // only menus hear of that
            return SetFocus(nullptr);
        if (window == focus && window->host) // each click makes window managers give it to the host's
            Ask()->Focus(*window);
        if (IsDoubleClick({window, mouse.button, event.mouse.position, event.time}))
            mouse.kind = MouseEvent::DoubleClicked;
    }
    window->hovered = true;
    window->client.OnMouse(mouse);
}

void Desktop::DispatchKey(const ScreenEvent& event)
{
    // Keys go to our own focus, which can differ from the window the system sent them to.
    // Evaluated anew for each character.
    auto findReceiver = [&] { return focus && !focus->minimized ? focus : event.window; };
    Window* window = findReceiver();
    bool isUsed = window->client.OnKey(event.key);
    for (const char16_t* character = event.text; *character; character++) {
        window = findReceiver(); // keys may open and close windows
        if (!Has(window))
            return;
        KeyEvent typed;
        typed.kind = KeyEvent::Typed;
        typed.character = *character;
        typed.held = event.key.held;
        isUsed |= window->client.OnKey(typed);
    }
    bool isRelease = event.key.kind == KeyEvent::Released; // goes where its press went
    // Only a key that stayed with the window it was sent to goes back to the host. Has comes
    // before host is read, as the client may have deleted the window. A release is returned even
    // when used, or the host could take the key for still held.
    if ((!isUsed || isRelease) && window == event.window && Has(window) && window->host)
        Ask()->ReturnKey(*window);
}

void Desktop::SetTimer(TimerClient& client, void* owner, int period)
{
    // A null client matches no timer, so just the owner's old one goes.
    RemoveTimers(nullptr, owner);
    if (period > 0)
        timers = new Timer{&client, owner, period, GetMilliseconds() + period, timers};
    ArmTimer();
}

void Desktop::RemoveTimers(const TimerClient* client, const void* owner)
{
    // Points to the link that leads to the timer, so the first one needs no case of its own.
    Timer** link = &timers;
    while (Timer* timer = *link) {
        if (timer->client != client && timer->owner != owner) {
            link = &timer->next;
            continue;
        }
        *link = timer->next;
        delete timer;
    }
}

bool Desktop::ServeTimer()
{
    uint64_t now = GetMilliseconds();
    Timer* first = timers;
    for (Timer* timer = timers; timer; timer = timer->next)
        if (timer->due < first->due)
            first = timer;
    if (!first || first->due > now)
        return false;
    // With a period of 16, one due at 1000 and served at 1003 is next due at 1016, in step; served
    // at 1100 it is due at 1101, not six times in a row. Timer and client are done with before
    // OnTimer, which may remove this very timer.
    first->due = std::max(first->due + first->period, now + 1); // late ones aren't made up for
    TimerClient* client = first->client;
    void* owner = first->owner;
    ArmTimer();
    client->OnTimer(owner);
    return true;
}

void Desktop::ArmTimer()
{
    itimerspec time = {};
    // During a wait the timers are left out, as ServeNext wouldn't serve them.
    uint64_t due = screen->IsWaiting() ? GetMilliseconds() + WaitingPeriod : 0;
    for (Timer* timer = due ? nullptr : timers; timer; timer = timer->next)
        if (!due || timer->due < due)
            due = timer->due;
    // 12345 ms become 12 s and 345000000 ns. The time is absolute, so GetMilliseconds must count
    // on the monotonic clock too, and one that has passed fires at once. Setting it also clears an
    // expiry nobody has read.
    time.it_value.tv_sec = due / 1000;
    time.it_value.tv_nsec = due % 1000 * 1000000;
    timerfd_settime(timerDescriptor, TFD_TIMER_ABSTIME, &time, nullptr); // 0 disarms it
}

Point Desktop::GetPointer()
{
    return Ask()->GetPointer();
}

bool Desktop::SetPointer(const Point& point)
{
    // One Request for both calls: Enter and Leave enclose the move and the look at its result.
    Request ask = Ask();
    ask->SetPointer(point);
    return ask->GetPointer() == point;
}

uint8_t Desktop::GetHeld()
{
    return Ask()->GetHeld();
}

Area Desktop::GetWorkArea(const Point* nearest)
{
    return Ask()->GetWorkArea(nearest);
}

PointerShape* Desktop::CreatePointerShape(int width, int height, const Point& hotSpot, const uint8_t* visible,
                                          const uint8_t* light)
{
    return Ask()->CreatePointerShape(width, height, hotSpot, visible, light);
}

void Desktop::DeletePointerShape(PointerShape* shape)
{
    Ask()->DeletePointerShape(shape);
}

void Desktop::SetPointerShape(Window& window, PointerShape* shape)
{
    if (window.native.id)
        Ask()->SetPointerShape(window, shape);
}

} // namespace platform
