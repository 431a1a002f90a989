#include "platform/window/X11Screen.h"

#include "platform/Thread.h"

#include <algorithm>
#include <cstring>

namespace platform {

namespace {

constexpr long WindowEvents = ExposureMask | StructureNotifyMask | FocusChangeMask | KeyPressMask |
                              KeyReleaseMask | ButtonPressMask | ButtonReleaseMask | PointerMotionMask |
                              LeaveWindowMask | OwnerGrabButtonMask | PropertyChangeMask;
constexpr unsigned MenuEvents = ButtonPressMask | ButtonReleaseMask | PointerMotionMask | LeaveWindowMask;

bool IsSuitable(const XVisualInfo& visual)
{
    return visual.c_class == TrueColor && visual.depth >= 24 && visual.red_mask == 0xFF0000 &&
           visual.green_mask == 0xFF00 && visual.blue_mask == 0xFF;
}

// Xlib expects the thread that comes here to end the process, and keeps all others away from the connection.
void NoteLoss(Display* display, void* lost)
{
    XUnlockDisplay(display);
    *(bool*)lost = true;
}

// What a property of a window holds. Xlib gives numbers of 32 bits as longs.
struct Numbers {
    Numbers(Display* display, XID window, ::Atom property)
    {
        constexpr long Most = 4096;
        ::Atom type;
        int format = 0;
        unsigned long length = 0, left;
        XGetWindowProperty(display, window, property, 0, Most, False, AnyPropertyType, &type, &format,
                           &length, &left, (unsigned char**)&values);
        count = format == 32 ? (int)length : 0;
    }
    Numbers(const Numbers&) = delete;
    ~Numbers()
    {
        if (values)
            XFree(values);
    }
    int operator[](int index) const { return (int)values[index]; }

    long* values = nullptr;
    int count = 0;
};

} // namespace

Screen* OpenScreen()
{
    Display* display = LoadX11() ? XOpenDisplay(nullptr) : nullptr;
    if (!display)
        return nullptr;
    IgnoreErrors(display);
    int number = DefaultScreen(display);
    XVisualInfo visual;
    for (int depth : {DefaultDepth(display, number), 24, 32}) // 32 where colours have 10 bits, or 5
        if (XMatchVisualInfo(display, number, depth, TrueColor, &visual) && IsSuitable(visual))
            return new X11Screen(display, visual);
    XCloseDisplay(display);
    return nullptr;
}

X11Screen::X11Screen(Display* display, const XVisualInfo& visual)
    : connection{display}, display(display), root(DefaultRootWindow(display)), visual(visual),
      colors(XCreateColormap(display, root, visual.visual, AllocNone)), clipboard(display),
      drop(display, clipboard), keyboard(display)
{
    if (XSetIOErrorExitHandler)
        XSetIOErrorExitHandler(display, NoteLoss, &connection.lost);
    static const char* names[] = {"_MOTIF_WM_HINTS",
                                  "_GTK_WORKAREAS_D0",
                                  "_NET_CLIENT_LIST",
                                  "_NET_WM_NAME",
                                  "_NET_WM_STATE",
                                  "_NET_WM_STATE_ABOVE",
                                  "_NET_WM_STATE_FULLSCREEN",
                                  "_NET_WM_STATE_MAXIMIZED_HORZ",
                                  "_NET_WM_STATE_MAXIMIZED_VERT",
                                  "_NET_WM_STATE_SKIP_TASKBAR",
                                  "_NET_WM_STRUT_PARTIAL",
                                  "_NET_WM_WINDOW_TYPE",
                                  "_NET_WM_WINDOW_TYPE_DIALOG",
                                  "_NET_WM_WINDOW_TYPE_NORMAL",
                                  "_NET_WORKAREA",
                                  "WM_PROTOCOLS",
                                  "WM_DELETE_WINDOW",
                                  "WM_STATE",
                                  "UTF8_STRING",
                                  "_XEMBED",
                                  "_XEMBED_INFO"};
    XInternAtoms(display, (char**)names, AtomCount, False, atoms);
}

void X11Screen::SetProperty(XID window, AtomName property, ::Atom type, const long* values, int count)
{
    XChangeProperty(display, window, atoms[property], type, 32, PropModeReplace, (const unsigned char*)values,
                    count);
}

long X11Screen::GetState(XID window)
{
    Numbers state(display, window, atoms[State]);
    return state.count ? state.values[0] : -1;
}

void X11Screen::Open(Window& window)
{
    XSetWindowAttributes attributes = {};
    attributes.colormap = colors;
    attributes.event_mask = WindowEvents;
    attributes.win_gravity = attributes.bit_gravity = NorthWestGravity;
    attributes.override_redirect = window.kind == Window::Kind::Menu; // some window managers look only now
    const Area& area = window.area;
    XID id = XCreateWindow(display, root, area.x, area.y, std::max(area.width, 1), std::max(area.height, 1),
                           0, visual.depth, InputOutput, visual.visual,
                           CWBorderPixel | CWColormap | CWEventMask | CWBitGravity | CWWinGravity |
                               CWOverrideRedirect,
                           &attributes);
    attributes.override_redirect = True; // until it is shown: others may place it late, in its host
    XChangeWindowAttributes(display, id, CWOverrideRedirect, &attributes);
    window.native.id = id;
    window.acceptsFiles = false; // it doesn't say so yet
    if (!connection.context)
        connection.context = XCreateGC(display, id, 0, nullptr);

    constexpr long Embeddable[] = {0, 1}; // version, mapped
    SetProperty(id, XEmbedInfo, atoms[XEmbedInfo], Embeddable, 2);
}

void X11Screen::Close(Window& window)
{
    if (forwarded == &window)
        forwarded = nullptr;
    XDestroyWindow(display, window.native.id);
    XFlush(display); // the host may close its window next
}

void X11Screen::SetTitle(Window& window, const char* title)
{
    XStoreName(display, window.native.id, title);
    XChangeProperty(display, window.native.id, atoms[NetName], atoms[Utf8], 8, PropModeReplace,
                    (const unsigned char*)title, (int)std::strlen(title));
}

// Some hosts make their window on a connection of its own, and its creation may come after our first
// question.
bool X11Screen::AwaitWindow(XID window)
{
    constexpr int Patience = 100, Period = 5; // milliseconds
    XWindowAttributes attributes;
    for (int waited = 0; !XGetWindowAttributes(display, window, &attributes); waited += Period) {
        if (waited >= Patience || connection.lost)
            return false;
        Sleep(Period);
    }
    return true;
}

bool X11Screen::Embed(Window& window)
{
    XWindowAttributes attributes;
    XID host = window.host ? window.host : root;
    if (!AwaitWindow(host)) // else the window would stay on the screen
        return false;
    if (!XGetWindowAttributes(display, window.native.id, &attributes)) { // the last host has taken it along
        window.native = {};
        Open(window);
    }
    window.native.embedder = 0;
    XReparentWindow(display, window.native.id, host, window.area.x, window.area.y);
    // The host may close its window next, and the server knows no order between programs.
    XSync(display, False);
    return true;
}

void X11Screen::SetShape(Window& window, const Area* parts, int count)
{
    for (int i = 0; XShapeCombineRectangles && i < count; i++) {
        XRectangle part = {(short)parts[i].x, (short)parts[i].y, (unsigned short)parts[i].width,
                           (unsigned short)parts[i].height};
        XShapeCombineRectangles(display, window.native.id, ShapeBounding, 0, 0, &part, 1,
                                i ? ShapeUnion : ShapeSet, Unsorted);
    }
}

// Window managers hold us to them, too, so they always include the size that we ask for.
void X11Screen::SetLimits(Window& window)
{
    if (window.host || !window.visible)
        return;
    const Area& area = window.area;
    XSizeHints hints = {};
    hints.flags = USPosition | USSize | PMinSize | PMaxSize | PWinGravity;
    hints.win_gravity = StaticGravity; // for window managers that put a frame around it all the same
    hints.x = area.x;
    hints.y = area.y;
    hints.width = area.width;
    hints.height = area.height;
    hints.min_width = std::min(window.least.x, area.width);
    hints.min_height = std::min(window.least.y, area.height);
    hints.max_width = std::max(window.greatest.x, area.width);
    hints.max_height = std::max(window.greatest.y, area.height);
    XSetWMNormalHints(display, window.native.id, &hints);
}

void X11Screen::Send(XID receiver, XID window, AtomName message, std::initializer_list<long> numbers)
{
    XEvent event = {};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    event.xclient.message_type = atoms[message];
    event.xclient.format = 32;
    std::copy(numbers.begin(), numbers.end(), event.xclient.data.l);
    long mask = receiver == root ? SubstructureRedirectMask | SubstructureNotifyMask : NoEventMask;
    XSendEvent(display, receiver, False, mask, &event);
}

// Some window managers take windows that fill the screen for maximized or full-screen ones, and keep them so.
// Others tile a window that asks to leave a state in which it isn't.
void X11Screen::LeaveFullSize(XID window)
{
    constexpr long Remove = 0;
    Numbers states(display, window, atoms[NetState]);
    for (int i = 0; i < states.count; i++)
        for (AtomName full : {NetStateFullScreen, NetStateMaximizedX, NetStateMaximizedY})
            if (states.values[i] == (long)atoms[full])
                Send(root, window, NetState, {Remove, states.values[i]});
}

void X11Screen::Place(Window& window)
{
    XID id = window.native.id;
    int width = std::max(window.area.width, 1), height = std::max(window.area.height, 1);
    XWindowAttributes present = {};
    XGetWindowAttributes(display, id, &present);
    if (present.width != width || present.height != height)
        LeaveFullSize(id);
    SetLimits(window);
    int border = present.border_width; // that the window manager has put around it
    window.native.placed = XNextRequest(display);
    XMoveResizeWindow(display, id, window.area.x - border, window.area.y - border, width, height);
}

XID X11Screen::GetParent(XID window)
{
    XID unused, parent = 0, *children = nullptr;
    unsigned count;
    if (XQueryTree(display, window, &unused, &parent, &children, &count) && children)
        XFree(children);
    return parent == root ? 0 : parent;
}

XID X11Screen::FindTopWindow(XID window)
{
    XID parent = window;
    do
        window = parent;
    while (GetState(window) < 0 && (parent = GetParent(window)));
    return window;
}

void X11Screen::SetDialogHints(Window& window)
{
    XID id = window.native.id;
    constexpr long NoDecorations[] = {2, 0, 0, 0, 0}; // flag 2 says that the third number counts
    SetProperty(id, MotifHints, atoms[MotifHints], NoDecorations, 5);
    // Taskbars look at the first type, and list no dialog that belongs to a window, whatever it says. Tiling
    // window managers let a window float when any of its types is that of dialogs.
    const long types[] = {(long)atoms[NetTypeNormal], (long)atoms[NetTypeDialog]},
               protocol = atoms[DeleteWindow];
    bool isListed = window.kind == Window::Kind::Dialog;
    SetProperty(id, NetType, XA_ATOM, isListed ? types : types + 1, isListed ? 2 : 1);
    SetProperty(id, Protocols, XA_ATOM, &protocol, 1);
    // One with an owner lies above that anyhow, and must not hide what the host asks meanwhile.
    long states[2];
    int stateCount = 0;
    if (!window.owner)
        states[stateCount++] = atoms[NetStateAbove];
    if (window.kind == Window::Kind::Tool)
        states[stateCount++] = atoms[NetStateSkipTaskbar];
    SetProperty(id, NetState, XA_ATOM, states, stateCount);

    Place(window); // again: window managers may have missed it until now
    if (Window* owner = window.owner)
        XSetTransientForHint(display, id, owner->host ? FindTopWindow(owner->host) : owner->native.id);
}

void X11Screen::Show(Window& window)
{
    Window::Native& native = window.native;
    XSetWindowAttributes attributes = {};
    attributes.override_redirect = !window.host && window.kind == Window::Kind::Menu;
    XChangeWindowAttributes(display, native.id, CWOverrideRedirect, &attributes);
    if (native.mapped || !native.settled) { // else it is only minimized, and keeps its place and its states
        if (!window.host && !attributes.override_redirect)
            SetDialogHints(window);
        if (native.mapped) // some window managers leave minimized ones so
            XUnmapWindow(display, native.id);
        native.mapped = native.settled = false;
    }
    XMapRaised(display, native.id);
    XFlush(display);
}

void X11Screen::Hide(Window& window)
{
    if (window.host)
        XUnmapWindow(display, window.native.id);
    else
        XWithdrawWindow(display, window.native.id, visual.screen);
    window.native.mapped = window.native.settled = false;
    XFlush(display);
}

void X11Screen::Minimize(Window& window)
{
    XIconifyWindow(display, window.native.id, visual.screen);
}

// Tiling window managers put the owner above what belongs to it when it is clicked, and then raise only what
// is shown anew.
void X11Screen::Raise(Window& window)
{
    if (IsBelowOwner(window))
        Show(window);
    else
        XRaiseWindow(display, window.native.id);
}

bool X11Screen::IsBelowOwner(const Window& window)
{
    const Window* owner = window.owner;
    if (window.host || !window.native.mapped || !owner)
        return false;
    auto findFrame = [this](XID id) {
        while (XID parent = GetParent(id))
            id = parent;
        return id;
    };
    XID both[] = {findFrame(window.native.id), findFrame(owner->host ? owner->host : owner->native.id)};
    XID unused, *frames = nullptr; // the lowest first
    unsigned count = 0;
    XQueryTree(display, root, &unused, &unused, &frames, &count);
    XID* lower = std::find_first_of(frames, frames + count, both, both + 2);
    bool isBelow = lower != frames + count && *lower == both[0];
    XFree(frames);
    return isBelow;
}

// Menus leave the focus where it is: the desktop passes the keys on to them.
void X11Screen::Focus(Window& window)
{
    if (!window.native.mapped || window.kind == Window::Kind::Menu)
        return;
    if (!window.native.embedder) {
        XSetInputFocus(display, window.native.id, RevertToParent, CurrentTime);
        return;
    }
    constexpr long RequestFocus = 3;
    Send(window.native.embedder, window.native.embedder, XEmbed, {0, RequestFocus});
}

// One that the host has passed on itself doesn't go to and fro.
void X11Screen::ReturnKey(Window& window)
{
    bool isPress = lastKey.type == KeyPress;
    bool& isKnown = returned[lastKey.keycode & 0xFF];
    if (lastKey.send_event || !(isPress || isKnown))
        return;
    isKnown = isPress;
    XID receiver = window.host;
    XWindowAttributes attributes;
    while (receiver && XGetWindowAttributes(display, receiver, &attributes) &&
           !(attributes.all_event_masks & KeyPressMask))
        receiver = GetParent(receiver);
    if (!receiver) // newer toolkits get keys in another way, but understand these
        receiver = FindTopWindow(window.host);
    XEvent event;
    event.xkey = lastKey;
    event.xkey.window = receiver; // toolkits look at it
    XSendEvent(display, receiver, False, NoEventMask, &event);
}

void X11Screen::GrabForMenu(Window* menu)
{
    if (menu) {
        XID id = menu->native.id;
        XGrabPointer(display, id, True, MenuEvents, GrabModeAsync, GrabModeAsync, None, None, CurrentTime);
        XGrabKeyboard(display, id, True, GrabModeAsync, GrabModeAsync, CurrentTime); // the host may have it
    } else {
        XUngrabPointer(display, CurrentTime);
        XUngrabKeyboard(display, CurrentTime);
    }
    XFlush(display);
}

Point X11Screen::GetScreenPosition(Window& window)
{
    Point position;
    XID child;
    XTranslateCoordinates(display, window.native.id, root, 0, 0, &position.x, &position.y, &child);
    return position;
}

bool X11Screen::PutPixels(Window& window, const Area& area, const void* pixels, int rowLength)
{
    XImage image = {};
    image.width = area.width;
    image.height = area.height;
    image.format = ZPixmap;
    image.data = (char*)pixels;
    image.byte_order = image.bitmap_bit_order = LSBFirst;
    image.bitmap_unit = image.bitmap_pad = image.bits_per_pixel = 32;
    image.depth = visual.depth;
    image.bytes_per_line = rowLength * 4;
    return XInitImage(&image) && XPutImage(display, window.native.id, connection.context, &image, 0, 0,
                                           area.x, area.y, area.width, area.height) == 0;
}

unsigned X11Screen::QueryPointer(Point& point)
{
    XID unused;
    int x, y;
    unsigned state = 0;
    XQueryPointer(display, root, &unused, &unused, &point.x, &point.y, &x, &y, &state);
    return state;
}

Point X11Screen::GetPointer()
{
    Point point;
    QueryPointer(point);
    return point;
}

void X11Screen::SetPointer(const Point& point)
{
    XWarpPointer(display, None, root, 0, 0, 0, 0, point.x, point.y);
}

uint8_t X11Screen::GetHeld()
{
    Point unused;
    return GetHeldKeys(QueryPointer(unused));
}

// The server names the main monitor first.
Area X11Screen::GetWorkArea(const Point* nearest)
{
    Area monitor{0, 0, DisplayWidth(display, visual.screen), DisplayHeight(display, visual.screen)};
    int count = 0;
    long least = -1;
    XineramaScreenInfo* monitors = XineramaQueryScreens ? XineramaQueryScreens(display, &count) : nullptr;
    for (int i = 0; i < count; i++) {
        const XineramaScreenInfo& next = monitors[i];
        Point point = nearest ? *nearest : Point{monitors->x_org, monitors->y_org};
        long x = std::clamp<long>(point.x, next.x_org, next.x_org + next.width - 1) - point.x;
        long y = std::clamp<long>(point.y, next.y_org, next.y_org + next.height - 1) - point.y;
        if (least >= 0 && x * x + y * y >= least)
            continue;
        least = x * x + y * y;
        monitor = {next.x_org, next.y_org, next.width, next.height};
    }
    if (monitors)
        XFree(monitors);
    return RemovePanels(monitor, count < 2);
}

// GNOME and its kin tell a free area for each monitor, others only one for all, which says little about each.
// But panels tell how far they reach in from an edge of the whole screen, and from where to where along it.
Area X11Screen::RemovePanels(const Area& monitor, bool isOnly)
{
    Numbers areas(display, root, atoms[isOnly ? NetWorkArea : GtkWorkAreas]);
    for (int i = 0; i + 4 <= areas.count; i += 4) {
        Area area = monitor.GetCommon({areas[i], areas[i + 1], areas[i + 2], areas[i + 3]});
        if (!area.IsEmpty())
            return area;
    }
    Area area = monitor;
    XWindowAttributes screen = {};
    XGetWindowAttributes(display, root, &screen);
    int width = screen.width, height = screen.height;
    Numbers windows(display, root, atoms[NetClients]);
    for (int i = 0; i < windows.count; i++) {
        Numbers strut(display, windows[i], atoms[NetStrut]);
        for (int side = 0; strut.count == 12 && side < 4; side++) { // left, right, top, bottom
            int depth = strut[side], first = strut[4 + 2 * side], length = strut[5 + 2 * side] - first + 1;
            const Area rests[] = {{depth, 0, width, height},
                                  {0, 0, width - depth, height},
                                  {0, depth, width, height},
                                  {0, 0, width, height - depth}};
            Area beside = side < 2 ? Area{0, first, width, length} : Area{first, 0, length, height};
            Area rest = area.GetCommon(rests[side]);
            if (!rest.GetCommon(beside).IsEmpty())
                area = rest;
        }
    }
    return area;
}

PointerShape* X11Screen::CreatePointerShape(int width, int height, const Point& hotSpot,
                                            const uint8_t* visible, const uint8_t* light)
{
    XColor white = {}, black = {};
    white.red = white.green = white.blue = 0xFFFF;
    Pixmap source = XCreateBitmapFromData(display, root, (const char*)light, width, height);
    Pixmap mask = XCreateBitmapFromData(display, root, (const char*)visible, width, height);
    ::Cursor cursor = XCreatePixmapCursor(display, source, mask, &white, &black, hotSpot.x, hotSpot.y);
    XFreePixmap(display, source);
    XFreePixmap(display, mask);
    return (PointerShape*)cursor;
}

void X11Screen::DeletePointerShape(PointerShape* shape)
{
    XFreeCursor(display, (::Cursor)shape);
}

void X11Screen::SetPointerShape(Window& window, PointerShape* shape)
{
    if (window.native.shape == shape)
        return;
    window.native.shape = shape;
    XDefineCursor(display, window.native.id, (::Cursor)shape);
}

} // namespace platform
