#include "platform/window/Desktop.h"
#include "platform/window/X11Screen.h"

#include <utility>

namespace platform {

bool X11Screen::ReadEvent(Desktop& desktop, ScreenEvent& event)
{
    do {
        while (XEventsQueued(display, QueuedAfterFlush) > 0) {
            XEvent native;
            XNextEvent(display, &native);
            event = {}; // nothing of one that was passed over
            if (Translate(desktop, native, event))
                return true;
        }
        if (focusChanged && FindFocus(desktop, event))
            return true;
    } while (XEventsQueued(display, QueuedAlready) > 0); // what came with the answers wakes nobody later
    return false;
}

bool X11Screen::Translate(Desktop& desktop, XEvent& native, ScreenEvent& event)
{
    if (clipboard.IsMeant(native))
        return false;
    Window* window = desktop.FindWindow(native.xany.window);
    if (!window || keyboard.IsComposing(native))
        return false;
    event.window = window;
    switch (native.type) {
    case MotionNotify:
        while (XEventsQueued(display, QueuedAlready) > 0) { // only the last place counts
            XEvent next;
            XPeekEvent(display, &next);
            if (next.type != MotionNotify || next.xmotion.window != native.xmotion.window)
                break;
            XNextEvent(display, &native);
        }
        event.mouse.position = {native.xmotion.x_root, native.xmotion.y_root};
        event.mouse.held = GetHeldKeys(native.xmotion.state);
        LearnPlace(native.xbutton, event);
        return true;
    case ButtonPress:
    case ButtonRelease:
        return TranslateButton(native.xbutton, event);
    case LeaveNotify:
        event.kind = ScreenEvent::MouseLeft;
        if (IsShown(*window))
            event.mouse.held = GetHeldKeys(native.xcrossing.state);
        return native.xcrossing.mode != NotifyGrab;
    case KeyPress:
    case KeyRelease:
        lastKey = native.xkey;
        keyboard.Translate(native.xkey, event);
        return true;
    case FocusIn:
    case FocusOut:
        focusChanged = true; // who has it is asked when all has settled
        return false;
    case Expose: {
        const XExposeEvent& expose = native.xexpose;
        event.kind = ScreenEvent::Exposed;
        event.area = {expose.x, expose.y, expose.width, expose.height};
        return true;
    }
    case MapNotify:
        window->native.mapped = true;
        if (!std::exchange(window->native.settled, true) && !window->host &&
            window->kind != Window::Kind::Menu) {
            LeaveFullSize(window->native.id);
            Place(*window); // some window managers have moved it by their frame
        }
        if (desktop.GetFocus() == window)
            Focus(*window);
        return false;
    case UnmapNotify:
        window->native.mapped = false;
        return false;
    case PropertyNotify:
        if (native.xproperty.atom == atoms[State])
            window->minimized = window->visible && GetState(window->native.id) == IconicState;
        return false;
    case ConfigureNotify:
        return TranslateMove(desktop, native.xconfigure, event);
    case DestroyNotify:
        event.kind = ScreenEvent::Destroyed;
        return true;
    case ClientMessage:
        return TranslateMessage(native.xclient, event);
    }
    return false;
}

// False when a window around it is hidden, too.
bool X11Screen::IsShown(const Window& window)
{
    XWindowAttributes attributes;
    return XGetWindowAttributes(display, window.native.id, &attributes) && attributes.map_state == IsViewable;
}

bool X11Screen::TranslateButton(const XButtonEvent& native, ScreenEvent& event)
{
    constexpr unsigned WheelUp = 4, WheelDown = 5;
    constexpr int Notch = 120;
    bool pressed = native.type == ButtonPress;
    MouseEvent& mouse = event.mouse;
    mouse.position = {native.x_root, native.y_root};
    mouse.held = GetHeldKeys(native.state);
    event.time = native.time;
    if (native.button == WheelUp || native.button == WheelDown) {
        mouse.kind = MouseEvent::WheelTurned;
        mouse.wheel = native.button == WheelUp ? Notch : -Notch;
        return pressed;
    }
    static constexpr MouseButton Buttons[] = {MouseButton::Left, MouseButton::Middle, MouseButton::Right};
    if (native.button > Button3)
        return false;
    uint8_t bit = GetHeldKeys(Button1Mask << (native.button - Button1));
    mouse.held = pressed ? mouse.held | bit : mouse.held & ~bit; // the state is that before the event
    mouse.kind = pressed ? MouseEvent::Pressed : MouseEvent::Released;
    mouse.button = Buttons[native.button - Button1];
    LearnPlace(native, event);
    return true;
}

// Window managers keep windows on the screen while they are dragged, or put them where they like, and not all
// of them tell. The mouse knows.
void X11Screen::LearnPlace(const XButtonEvent& native, const ScreenEvent& event)
{
    Window& window = *event.window;
    bool isDragged = GetHeldKeys(native.state) & event.mouse.held & Held::MouseButtons;
    if (window.host || isDragged || native.serial < window.native.placed)
        return;
    window.area.x = native.x_root - native.x;
    window.area.y = native.y_root - native.y;
}

bool X11Screen::TranslateMove(Desktop& desktop, const XConfigureEvent& native, ScreenEvent& event)
{
    Window& window = *event.window;
    if (native.serial < window.native.placed)
        return false; // it has been placed elsewhere since
    if (!window.host && !window.native.settled)
        return false; // window managers move it while they make its frame
    event.kind = ScreenEvent::Moved;
    event.area = {window.area.x, window.area.y, native.width, native.height};
    bool isDragged = desktop.IsCaptured(); // by us, who are ahead of what the server reports
    if (!window.host && !isDragged) {
        Point position = GetScreenPosition(window);
        event.area.x = position.x;
        event.area.y = position.y;
    }
    return event.area != window.area && !window.area.IsEmpty();
}

bool X11Screen::TranslateMessage(const XClientMessageEvent& native, ScreenEvent& event)
{
    enum EmbedMessage { Embedded, WindowActivated, WindowDeactivated, FocusRequest, FocusGained, FocusLost };
    Window* window = event.window;
    if (native.message_type == atoms[Protocols]) {
        event.kind = ScreenEvent::CloseRequested;
        return (::Atom)native.data.l[0] == atoms[DeleteWindow];
    }
    if (native.message_type == atoms[XEmbed]) {
        switch (native.data.l[1]) {
        case Embedded:
            window->native.embedder = native.data.l[3];
            break;
        case FocusGained:
            forwarded = window;
            focusChanged = true;
            break;
        case FocusLost:
        case WindowDeactivated:
            forwarded = nullptr;
            focusChanged = true;
            break;
        }
        return false;
    }
    event.kind = ScreenEvent::FilesDropped;
    if (!drop.HandleMessage(native))
        return false;
    event.files = drop.GetFiles();
    event.fileCount = drop.GetFileCount();
    return true;
}

// The first click in a host's window makes its own parts have the keyboard for a moment, or nobody.
bool X11Screen::IsWithHost(const Window& menu, XID holder)
{
    const Window* editor = &menu;
    while (editor->owner)
        editor = editor->owner;
    return holder <= PointerRoot || holder == root ||
           (editor->host && FindTopWindow(holder) == FindTopWindow(editor->host));
}

bool X11Screen::FindFocus(Desktop& desktop, ScreenEvent& event)
{
    // Window managers move it to and fro while they look at a click, whose end may have come with the answer.
    if (GetHeld() & Held::MouseButtons || XEventsQueued(display, QueuedAlready) > 0)
        return false;
    focusChanged = false;
    XID id;
    int revert;
    XGetInputFocus(display, &id, &revert);
    Window* holder = desktop.FindWindow(id);
    if (!holder)
        holder = forwarded;
    Window* focus = desktop.GetFocus();
    bool isComing = focus && !focus->native.mapped;
    bool isPassedOn = focus && focus->kind == Window::Kind::Menu && (holder || IsWithHost(*focus, id));
    if (holder == focus || isComing || isPassedOn)
        return false;
    event.kind = ScreenEvent::FocusMoved;
    event.window = holder;
    return true;
}

} // namespace platform
