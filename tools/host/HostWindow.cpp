/*
 * Shows a plain X11 window on a display connection of its own and reports what the user does with
 * it. A timer in the event loop runs TakeEvents every 20 ms, which notes a wish to close and
 * passes on new sizes. The loop has to outlive the window, as the destructor takes the timer out
 * of it.
 */
#include "host/HostWindow.h"

#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <stdexcept>

HostWindow::HostWindow(EventLoop& loop, const std::string& title) : loop(loop), display(XOpenDisplay(nullptr))
{
    constexpr int Period = 20; // milliseconds
    if (!display)
        throw std::runtime_error("There is no screen to open a window on: DISPLAY names none.");
    // X refuses windows without a size, so it is 1 x 1 until Show sets the real one.
    window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
    XStoreName(display, window, title.c_str());
    XSelectInput(display, window, StructureNotifyMask);
    deleteMessage = XInternAtom(display, "WM_DELETE_WINDOW", False);
    // Asks the window manager for a message when the user closes the window; otherwise it would
    // cut the whole connection.
    XSetWMProtocols(display, window, &deleteMessage, 1);
    loop.Repeat(this, Period, [this] { TakeEvents(); }); // a flush reads events, too, which then wake nobody
}

HostWindow::~HostWindow()
{
    loop.Forget(this);
    XDestroyWindow(display, window);
    XCloseDisplay(display);
}

void HostWindow::Show(int newWidth, int newHeight)
{
    Resize(newWidth, newHeight);
    XMapWindow(display, window);
    XSync(display, False); // the plug-in looks for it through a connection of its own
}

void HostWindow::Resize(int newWidth, int newHeight)
{
    // Noted before X confirms it, so that TakeEvents doesn't take the confirmation for a resize by
    // the user.
    width = newWidth;
    height = newHeight;
    XResizeWindow(display, window, width, height);
    XFlush(display);
}

void HostWindow::TakeEvents()
{
    // Dragging an edge yields many sizes; only the last of those waiting is reported.
    int newWidth = width, newHeight = height;
    while (XPending(display)) {
        XEvent event;
        XNextEvent(display, &event);
        if (event.type == ConfigureNotify && event.xconfigure.window == window) {
            newWidth = event.xconfigure.width;
            newHeight = event.xconfigure.height;
        }
        closed |= event.type == ClientMessage && (Atom)event.xclient.data.l[0] == deleteMessage;
    }
    if (newWidth == width && newHeight == height)
        return;
    width = newWidth;
    height = newHeight;
    if (onResized)
        onResized(width, height);
}
