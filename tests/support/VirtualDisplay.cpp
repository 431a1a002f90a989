/*
 * Runs an X server without a screen for the tests and plays the user, other programs and the
 * window manager on it. The server is a child process whose number goes into DISPLAY, where both
 * the connection here and the tested windows find it. Requests are mostly followed by XSync, so
 * that the server has carried them out before a test goes on. Openbox can be started on top, after
 * which opening and minimizing windows take another path, since the manager has its say and must
 * be waited for.
 */
#include "support/VirtualDisplay.h"

#include <X11/XKBlib.h>
#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/XTest.h>
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Null until VirtualDisplay::Get() has been called, which TilingManager therefore needs first.
Display* connection = nullptr;

// Returns the process to the caller, or -1 if there is none. In the child, execute is meant to
// replace the program; if it comes back, the program wasn't found and the child ends with 127.
template <class Execute>
int Start(Execute execute)
{
    pid_t process = fork();
    if (process)
        return process;
    // The kernel sends this when the thread that forked ends, not just the process, so a server
    // shouldn't be started from a short-lived thread.
    prctl(PR_SET_PDEATHSIG, SIGTERM); // also when the tests crash
    // Closed by exec, unlike the copies that dup2 makes of it.
    int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    for (int output : {STDOUT_FILENO, STDERR_FILENO}) // not through streams, where text of the tests may wait
        if (dup2(nowhere, output) < 0)
            _exit(1);
    execute();
    // Not exit, which would run the tests' own cleanup in the child and write their buffered text
    // twice.
    _exit(127);
}

void Stop(int& process)
{
    // 0 and -1 aren't processes: kill would take them for the whole group or for everything it may
    // reach. Resetting the number below makes a second call harmless.
    if (process <= 0)
        return;
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
    process = 0;
}

// Waits for the program, so its effect is there on return. Whether it succeeded isn't reported.
template <class... Words>
void Run(const char* program, Words... words)
{
    int process = Start([&] { execlp(program, program, words..., nullptr); });
    waitpid(process, nullptr, 0);
}

int StartServer() // DISPLAY names it
{
    int ends[2];
    if (pipe(ends))
        return 0;
    // The server inherits the writing end and sends its display number through it as soon as it
    // accepts connections.
    int server = Start([&] {
        char end[16];
        std::snprintf(end, sizeof end, "%d", ends[1]);
        // With -noreset the server keeps its state when the last client leaves.
        execlp("Xvfb", "Xvfb", "-displayfd", end, "-screen", "0", "1600x1600x24", "-nolisten", "tcp",
               "-noreset", nullptr);
    });
    // Otherwise read would wait forever for a server that fails to start, as this process would
    // still hold the writing end.
    close(ends[1]);
    char number[16] = {}, name[20];
    if (read(ends[0], number, sizeof number - 1) > 0) {
        // "99" and a line break become ":99".
        std::snprintf(name, sizeof name, ":%d", std::atoi(number));
        setenv("DISPLAY", name, 1);
    }
    close(ends[0]);
    return server;
}

// Takes at most five numbers, as many as a message of format 32 holds; the others stay 0. With an
// empty mask the event goes to the client that created the receiver, while messages for a window
// manager go to the root window.
void Send(Window receiver, long mask, Window subject, const char* message,
          std::initializer_list<unsigned long> numbers = {})
{
    XEvent event = {};
    event.xclient.type = ClientMessage;
    event.xclient.window = subject;
    event.xclient.message_type = XInternAtom(connection, message, False);
    event.xclient.format = 32;
    std::copy(numbers.begin(), numbers.end(), event.xclient.data.l);
    XSendEvent(connection, receiver, False, mask, &event);
    XSync(connection, False);
}

} // namespace

VirtualDisplay& VirtualDisplay::Get()
{
    static VirtualDisplay display;
    return display;
}

// The server comes first, as XOpenDisplay(nullptr) reads the DISPLAY that it sets.
VirtualDisplay::VirtualDisplay()
{
    server = StartServer();
    connection = XOpenDisplay(nullptr);
    if (!connection) {
        std::fputs("There is no X server for the tests.\n", stderr);
        std::exit(1);
    }
}

VirtualDisplay::~VirtualDisplay()
{
    // Before the server stops, since Xlib ends the program when a connection in use breaks.
    XCloseDisplay(connection);
    Stop(manager);
    Stop(server);
}

void VirtualDisplay::MoveTo(int x, int y)
{
    // XTest input passes through the server like that of a real device, so grabs and focus apply.
    // -1 stands for the screen where the pointer is.
    XTestFakeMotionEvent(connection, -1, x, y, 0);
    XSync(connection, False);
}

void VirtualDisplay::Press(int button, bool down)
{
    XTestFakeButtonEvent(connection, button, down, 0);
    XSync(connection, False);
}

void VirtualDisplay::Click(int button)
{
    Press(button, true);
    Press(button, false);
}

// Though released at once, the grab makes the server report crossing events with the modes of a
// grab to the window below the pointer.
void VirtualDisplay::GrabPointer()
{
    XGrabPointer(connection, DefaultRootWindow(connection), False, ButtonPressMask, GrabModeAsync,
                 GrabModeAsync, None, None, CurrentTime);
    XUngrabPointer(connection, CurrentTime);
    XSync(connection, False);
}

// Finds the key in the current layout but presses no modifiers: 'A' and 'a' are the same key, and
// Shift has to be held separately.
void VirtualDisplay::SendKey(unsigned long symbol, bool down)
{
    XTestFakeKeyEvent(connection, XKeysymToKeycode(connection, symbol), down, 0);
    XSync(connection, False);
}

void VirtualDisplay::Hold(Key key, bool down)
{
    SendKey((unsigned long)key, down);
}

void VirtualDisplay::Type(Key key)
{
    Hold(key, true);
    Hold(key, false);
}

void VirtualDisplay::Type(char letter)
{
    // For Latin letters the symbol equals the character code.
    SendKey(letter, true);
    SendKey(letter, false);
}

// Takes the key by its place on the keyboard, whatever the layout makes of it.
void VirtualDisplay::PressKey(int code)
{
    for (bool down : {true, false})
        XTestFakeKeyEvent(connection, code, down, 0);
    XSync(connection, False);
}

uintptr_t VirtualDisplay::OpenWindow(int x, int y, int width, int height)
{
    Window window =
        XCreateSimpleWindow(connection, DefaultRootWindow(connection), x, y, width, height, 0, 0, 0x808080);
    if (!manager) {
        XMapWindow(connection, window);
        XSync(connection, False);
        return window;
    }
    // Has to come before mapping, or the MapNotify awaited below could be missed.
    XSelectInput(connection, window, StructureNotifyMask);
    XMapWindow(connection, window);
    XEvent event;
    do
        XWindowEvent(connection, window, StructureNotifyMask, &event);
    while (event.type != MapNotify);
    XMoveWindow(connection, window, x, y); // its own idea was another one
    WaitForWindowManager();
    return window;
}

// Neither shown nor synchronized: the request may still wait in this connection's buffer until a
// later call sends it.
uintptr_t VirtualDisplay::PrepareWindow(int width, int height)
{
    return XCreateSimpleWindow(connection, DefaultRootWindow(connection), 0, 0, width, height, 0, 0,
                               0x808080);
}

void VirtualDisplay::ShowWindow(uintptr_t window, bool on)
{
    on ? XMapWindow(connection, window) : XUnmapWindow(connection, window);
    XSync(connection, False);
}

void VirtualDisplay::CloseWindow(uintptr_t window)
{
    XDestroyWindow(connection, window);
    XSync(connection, False);
}

// Counts the keys since the previous call and takes them out of the queue. The first call begins
// to listen, so it has to come before the keys are pressed.
int VirtualDisplay::CountKeys(uintptr_t window)
{
    constexpr long Keys = KeyPressMask | KeyReleaseMask;
    XSelectInput(connection, window, Keys);
    XSync(connection, False);
    int count = 0;
    for (XEvent event; XCheckWindowEvent(connection, window, Keys, &event);)
        count++;
    return count;
}

void VirtualDisplay::ResizeWindow(uintptr_t window, int width, int height)
{
    XResizeWindow(connection, window, width, height);
    XSync(connection, False);
}

void VirtualDisplay::MoveWindow(uintptr_t window, int x, int y)
{
    XMoveWindow(connection, window, x, y);
    XSync(connection, False);
}

// What a window manager sends when the user clicks on the close button. The program decides what
// follows, unlike with CloseWindow.
void VirtualDisplay::AskToClose(uintptr_t window)
{
    Send(window, NoEventMask, window, "WM_PROTOCOLS", {XInternAtom(connection, "WM_DELETE_WINDOW", False)});
}

// The window must be visible, or the server answers with an error.
void VirtualDisplay::TakeFocus(uintptr_t window)
{
    XSetInputFocus(connection, window, RevertToNone, CurrentTime);
    XSync(connection, False);
}

void VirtualDisplay::TakeClipboard()
{
    // A selection needs a window as its owner; this one is never shown and lasts as long as the
    // connection.
    Window window = XCreateSimpleWindow(connection, DefaultRootWindow(connection), 0, 0, 1, 1, 0, 0, 0);
    XSetSelectionOwner(connection, XInternAtom(connection, "CLIPBOARD", False), window, CurrentTime);
    XSync(connection, False);
}

// Returns false while nobody has asked, so a test can call it until the request is there. Every
// kind of target gets the same text.
bool VirtualDisplay::AnswerClipboard(const char* text)
{
    XEvent event;
    if (!XCheckTypedEvent(connection, SelectionRequest, &event))
        return false;
    XSelectionRequestEvent request = event.xselectionrequest;
    // The text has to be in place before the notification, upon which the other side reads it.
    XChangeProperty(connection, request.requestor, request.property, request.target, 8, PropModeReplace,
                    (const unsigned char*)text, (int)std::strlen(text));
    event.xselection = {SelectionNotify,
                        0,
                        False,
                        connection,
                        request.requestor,
                        request.selection,
                        request.target,
                        request.property,
                        request.time};
    XSendEvent(connection, request.requestor, False, NoEventMask, &event);
    XSync(connection, False);
    return true;
}

bool VirtualDisplay::CatchError()
{
    static int caught;
    // Static because the handler is a plain function, which can't capture, so each call has to
    // start again from 0.
    caught = 0;
    XErrorHandler before = XSetErrorHandler([](Display* display, XErrorEvent*) {
        caught += display == connection;
        return 0;
    });
    // There is no such window, which causes exactly one error. It arrives later, so XSync has to
    // fetch it before the previous handler returns.
    XSelectInput(connection, None, NoEventMask);
    XSync(connection, False);
    XSetErrorHandler(before);
    return caught == 1;
}

uintptr_t VirtualDisplay::GetOwner(uintptr_t window)
{
    Window owner = 0;
    XGetTransientForHint(connection, window, &owner);
    return owner;
}

bool VirtualDisplay::IsListed(uintptr_t window)
{
    auto has = [&](const char* property, const char* value) {
        Atom type, expected = XInternAtom(connection, value, False);
        int format;
        unsigned long count = 0, left;
        unsigned char* data = nullptr;
        XGetWindowProperty(connection, window, XInternAtom(connection, property, False), 0, 16, False,
                           XA_ATOM, &type, &format, &count, &left, &data);
        // A missing property leaves the count at 0, and the search through nothing finds nothing.
        bool found = std::find((Atom*)data, (Atom*)data + count, expected) != (Atom*)data + count;
        if (data)
            XFree(data);
        return found;
    };
    // Taskbars leave out dialogs that belong to a window, whatever these say.
    return has("_NET_WM_WINDOW_TYPE", "_NET_WM_WINDOW_TYPE_NORMAL") &&
           !has("_NET_WM_STATE", "_NET_WM_STATE_SKIP_TASKBAR");
}

// Window 0 means the root window. Xlib expects format 32 as longs, even where these have 64 bits.
void VirtualDisplay::SetProperty(uintptr_t window, const char* name, std::initializer_list<long> numbers)
{
    XChangeProperty(connection, window ? window : DefaultRootWindow(connection),
                    XInternAtom(connection, name, False), XA_CARDINAL, 32, PropModeReplace,
                    (const unsigned char*)numbers.begin(), (int)numbers.size());
    XSync(connection, False);
}

void VirtualDisplay::SetWorkArea(int width, int height)
{
    SetProperty(0, "_NET_WORKAREA", {0, 0, width, height});
}

void VirtualDisplay::Minimize(uintptr_t window)
{
    // The state and the icon's window, of which there is none.
    constexpr long State[] = {IconicState, None};
    Atom name = XInternAtom(connection, "WM_STATE", False);
    if (manager)
        XIconifyWindow(connection, window, DefaultScreen(connection));
    else // as some window managers do, which leave it mapped
        XChangeProperty(connection, window, name, name, 32, PropModeReplace, (const unsigned char*)State, 2);
    XSync(connection, False);
}

void VirtualDisplay::Maximize(uintptr_t window, bool on)
{
    // The first number adds the state if it is 1 and removes it if it is 0. Just the height is
    // maximized.
    Send(DefaultRootWindow(connection), SubstructureRedirectMask, window, "_NET_WM_STATE",
         {on, XInternAtom(connection, "_NET_WM_STATE_MAXIMIZED_VERT", False)});
}

// Counts direct children, including hidden ones.
int VirtualDisplay::CountWindows(uintptr_t parent)
{
    Window root, above, *children = nullptr;
    unsigned count = 0;
    XQueryTree(connection, parent ? parent : DefaultRootWindow(connection), &root, &above, &children, &count);
    if (children)
        XFree(children);
    return (int)count;
}

// Reads what is visible there, windows included, as 0xRRGGBB. The place must lie on the screen.
unsigned VirtualDisplay::GetPixel(int x, int y)
{
    XImage* image = XGetImage(connection, DefaultRootWindow(connection), x, y, 1, 1, AllPlanes, ZPixmap);
    unsigned pixel = XGetPixel(image, 0, 0) & 0xFFFFFF;
    XDestroyImage(image);
    return pixel;
}

void VirtualDisplay::UseLayouts(const char* names, int used)
{
    // Run waits, so the layouts exist before one of them is chosen by its index.
    Run("setxkbmap", names);
    XkbLockGroup(connection, XkbUseCoreKbd, used);
    XSync(connection, False);
}

void VirtualDisplay::StartWindowManager()
{
    if (manager)
        return;
    Atom ready = XInternAtom(connection, "_NET_SUPPORTING_WM_CHECK", False);
    XDeleteProperty(connection, DefaultRootWindow(connection), ready); // the last one has left it
    // The deletion has to reach the server before the new manager starts, or it could remove the
    // property that announces this one.
    XSync(connection, False);
    manager = Start([] { // which would keep a log with the user's files
        // env replaces itself by openbox, so the process that is kept is the manager's own.
        execlp("env", "env", "XDG_CACHE_HOME=/dev/null", "openbox", "--config-file", "/dev/null", nullptr);
    });
    for (bool found = false; !found; usleep(10000)) {
        // 0 means that it still runs. Anything else ends the wait, which would otherwise go on
        // without limit.
        if (waitpid(manager, nullptr, WNOHANG)) {
            manager = 0;
            throw std::runtime_error("There is no window manager for the tests: openbox doesn't start.");
        }
        int count = 0;
        Atom* properties = XListProperties(connection, DefaultRootWindow(connection), &count);
        for (int i = 0; i < count; i++)
            found |= properties[i] == ready;
        if (properties)
            XFree(properties);
    }
}

// Needs a running manager. Let it continue before it is stopped or waited for: a halted process
// neither acts on SIGTERM nor answers.
void VirtualDisplay::HaltWindowManager(bool on)
{
    kill(manager, on ? SIGSTOP : SIGCONT);
}

// It answers how wide a frame would be, after everything before.
void VirtualDisplay::WaitForWindowManager()
{
    if (!manager)
        return;
    // A window of its own, so the first property that changes on it is the answer.
    Window window = XCreateSimpleWindow(connection, DefaultRootWindow(connection), 0, 0, 1, 1, 0, 0, 0);
    XSelectInput(connection, window, PropertyChangeMask);
    Send(DefaultRootWindow(connection), SubstructureRedirectMask, window, "_NET_REQUEST_FRAME_EXTENTS");
    XEvent event;
    XWindowEvent(connection, window, PropertyChangeMask, &event);
    XDestroyWindow(connection, window);
    XSync(connection, False);
}

void VirtualDisplay::StopWindowManager()
{
    Stop(manager);
}

TwoMonitors::TwoMonitors() // sizes are also given in millimetres
{
    // Side by side they fill the 1600 pixels of the screen, the small one from x = 1000. Both have
    // 4 pixels per millimetre: 1000 / 250 and 600 / 150.
    Run("xrandr", "--setmonitor", "Large", "1000/250x1600/400+0+0", "screen", "--setmonitor", "Small",
        "600/150x500/125+1000+0", "none");
}

TwoMonitors::~TwoMonitors()
{
    Run("xrandr", "--delmonitor", "Large", "--delmonitor", "Small");
}

TilingManager::TilingManager()
{
    // One client at a time may do this, so openbox must not run. From now on, other programs'
    // windows appear and move only when Serve carries out their requests.
    XSelectInput(connection, DefaultRootWindow(connection), SubstructureRedirectMask);
    XSync(connection, False);
}

TilingManager::~TilingManager()
{
    XSelectInput(connection, DefaultRootWindow(connection), NoEventMask);
    // True also discards the requests that nobody has served.
    XSync(connection, True);
}

void TilingManager::Serve()
{
    for (XEvent event; XCheckMaskEvent(connection, SubstructureRedirectMask, &event);) {
        if (event.type == MapRequest) {
            XSetWindowBorderWidth(connection, event.xmaprequest.window, 2);
            XMapRaised(connection, event.xmaprequest.window);
        } else if (event.type == ConfigureRequest) {
            const XConfigureRequestEvent& place = event.xconfigurerequest;
            // Values that the program didn't ask to change arrive as they are, so all four can be
            // applied.
            XMoveResizeWindow(connection, place.window, place.x, place.y, place.width, place.height);
        }
    }
    XSync(connection, False);
}

void TilingManager::Raise(uintptr_t window)
{
    // Not redirected, as it comes from the client that does the redirecting.
    XRaiseWindow(connection, window);
    XSync(connection, False);
}

// DISPLAY must be set already; it is remembered before StartServer points it to a second server.
PassingDisplay::PassingDisplay() : previous(getenv("DISPLAY"))
{
    server = StartServer();
    // A short connection just to learn the root window; the shared one stays with the first
    // server.
    Display* display = XOpenDisplay(nullptr);
    root = DefaultRootWindow(display);
    XCloseDisplay(display);
}

void PassingDisplay::End()
{
    // Programs still connected to this server lose their connection here, while new ones find the
    // first server again.
    Stop(server);
    setenv("DISPLAY", previous.c_str(), 1);
}
