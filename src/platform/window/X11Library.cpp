#include "platform/window/X11Library.h"

#include "platform/DynamicLibrary.h"

namespace platform {

#define X11_DEFINE(name) decltype(&::name) name;
X11_FUNCTIONS(X11_DEFINE)
X11_DEFINE(XineramaQueryScreens)
X11_DEFINE(XSetIOErrorExitHandler)

namespace {

bool Load()
{
    // Stays loaded: what it has loaded itself could not be unloaded.
    void* library = OpenLibrary("libX11.so.6");
    if (!library)
        return false;
#define X11_FIND(name)                                 \
    name = (decltype(name))FindExport(library, #name); \
    if (!name)                                         \
        return false;
    X11_FUNCTIONS(X11_FIND)
    XSetIOErrorExitHandler = (decltype(XSetIOErrorExitHandler))FindExport(library, "XSetIOErrorExitHandler");
    if (void* xinerama = OpenLibrary("libXinerama.so.1"))
        XineramaQueryScreens = (decltype(XineramaQueryScreens))FindExport(xinerama, "XineramaQueryScreens");
    return true;
}

Display* ownDisplay = nullptr;
XErrorHandler hostHandler = nullptr;
XIOErrorHandler hostLossHandler = nullptr;
int trapDepth = 0;

int HandleError(Display* display, XErrorEvent* error)
{
    return display == ownDisplay || !hostHandler ? 0 : hostHandler(display, error);
}

int HandleLoss(Display* display)
{
    return display == ownDisplay || !hostLossHandler ? 0 : hostLossHandler(display);
}

} // namespace

void X11ErrorTrap::Enter()
{
    if (trapDepth++ > 0)
        return;
    hostHandler = XSetErrorHandler(HandleError);
    hostLossHandler = XSetIOErrorHandler(HandleLoss);
}

void X11ErrorTrap::Leave()
{
    if (--trapDepth > 0)
        return;
    XSetErrorHandler(hostHandler);
    XSetIOErrorHandler(hostLossHandler);
}

void X11ErrorTrap::SetDisplay(Display* display)
{
    ownDisplay = display;
}

bool LoadX11()
{
    static bool loaded = Load();
    return loaded;
}

} // namespace platform
