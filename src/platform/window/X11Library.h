#pragma once

#include <X11/XKBlib.h>
#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/Xinerama.h>
#include <X11/extensions/shape.h>
#include <xcb/xcb.h>

// Xlib is loaded when the first window opens: the plug-in works on machines that have none. Inside of this
// namespace its functions are called as ever; those of xcb, on which it stands, come with it.
namespace platform {

#define X11_FUNCTIONS(FUNCTION)              \
    FUNCTION(XChangeProperty)                \
    FUNCTION(XChangeWindowAttributes)        \
    FUNCTION(XCheckIfEvent)                  \
    FUNCTION(XCloseDisplay)                  \
    FUNCTION(XCloseIM)                       \
    FUNCTION(XConnectionNumber)              \
    FUNCTION(XConvertSelection)              \
    FUNCTION(XCreateBitmapFromData)          \
    FUNCTION(XCreateColormap)                \
    FUNCTION(XCreateGC)                      \
    FUNCTION(XCreateIC)                      \
    FUNCTION(XCreatePixmapCursor)            \
    FUNCTION(XCreateWindow)                  \
    FUNCTION(XDefineCursor)                  \
    FUNCTION(XDeleteProperty)                \
    FUNCTION(XDestroyIC)                     \
    FUNCTION(XDestroyWindow)                 \
    FUNCTION(XEventsQueued)                  \
    FUNCTION(XFilterEvent)                   \
    FUNCTION(XFlush)                         \
    FUNCTION(XFree)                          \
    FUNCTION(XFreeCursor)                    \
    FUNCTION(XFreeGC)                        \
    FUNCTION(XFreePixmap)                    \
    FUNCTION(XGetInputFocus)                 \
    FUNCTION(XGetSelectionOwner)             \
    FUNCTION(XGetWindowAttributes)           \
    FUNCTION(XGetWindowProperty)             \
    FUNCTION(XGrabKeyboard)                  \
    FUNCTION(XGrabPointer)                   \
    FUNCTION(XIconifyWindow)                 \
    FUNCTION(XInitImage)                     \
    FUNCTION(XInternAtoms)                   \
    FUNCTION(XLookupKeysym)                  \
    FUNCTION(XLookupString)                  \
    FUNCTION(XMapRaised)                     \
    FUNCTION(XMatchVisualInfo)               \
    FUNCTION(XMoveResizeWindow)              \
    FUNCTION(XNextEvent)                     \
    FUNCTION(XNextRequest)                   \
    FUNCTION(XOpenDisplay)                   \
    FUNCTION(XOpenIM)                        \
    FUNCTION(XPeekEvent)                     \
    FUNCTION(XPutImage)                      \
    FUNCTION(XQueryPointer)                  \
    FUNCTION(XQueryTree)                     \
    FUNCTION(XRaiseWindow)                   \
    FUNCTION(XReparentWindow)                \
    FUNCTION(XSelectInput)                   \
    FUNCTION(XSendEvent)                     \
    FUNCTION(XSetIOErrorHandler)             \
    FUNCTION(XSetICFocus)                    \
    FUNCTION(XSetICValues)                   \
    FUNCTION(XSetInputFocus)                 \
    FUNCTION(XSetTransientForHint)           \
    FUNCTION(XSetWMNormalHints)              \
    FUNCTION(XStoreName)                     \
    FUNCTION(XSync)                          \
    FUNCTION(XTranslateCoordinates)          \
    FUNCTION(XUngrabKeyboard)                \
    FUNCTION(XUngrabPointer)                 \
    FUNCTION(XUnlockDisplay)                 \
    FUNCTION(XUnmapWindow)                   \
    FUNCTION(XWarpPointer)                   \
    FUNCTION(XWithdrawWindow)                \
    FUNCTION(XkbKeycodeToKeysym)             \
    FUNCTION(XkbSetDetectableAutoRepeat)     \
    FUNCTION(Xutf8LookupString)              \
    FUNCTION(xcb_change_property)            \
    FUNCTION(xcb_change_window_attributes)   \
    FUNCTION(xcb_connect)                    \
    FUNCTION(xcb_connection_has_error)       \
    FUNCTION(xcb_create_window)              \
    FUNCTION(xcb_disconnect)                 \
    FUNCTION(xcb_flush)                      \
    FUNCTION(xcb_generate_id)                \
    FUNCTION(xcb_get_file_descriptor)        \
    FUNCTION(xcb_get_input_focus)            \
    FUNCTION(xcb_get_input_focus_reply)      \
    FUNCTION(xcb_get_maximum_request_length) \
    FUNCTION(xcb_get_setup)                  \
    FUNCTION(xcb_send_event)                 \
    FUNCTION(xcb_set_selection_owner)        \
    FUNCTION(xcb_setup_roots_iterator)       \
    FUNCTION(xcb_wait_for_event)

#define X11_DECLARE(name) extern decltype(&::name) name;
X11_FUNCTIONS(X11_DECLARE)
X11_DECLARE(XineramaQueryScreens)    // null where there is no such library
X11_DECLARE(XSetIOErrorExitHandler)  // null before version 1.7
X11_DECLARE(XShapeCombineRectangles) // null where there is no libXext
#undef X11_DECLARE

bool LoadX11(); // false when there is none

// Xlib ends the process when a request fails, as it does for a window that another program has just closed.
// Those of this connection fail silently from now on.
void IgnoreErrors(Display* display);

// Xlib also ends the process when the server ends. It asks one handler for all connections first, so that
// another stands in for the host's only while ours is in use.
class X11LossTrap {
public:
    X11LossTrap() { Enter(); }
    X11LossTrap(const X11LossTrap&) = delete;
    ~X11LossTrap() { Leave(); }

    static void Enter(); // may be nested
    static void Leave();
};

} // namespace platform
