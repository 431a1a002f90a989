#include "platform/window/X11Library.h"

#include "platform/DynamicLibrary.h"

#include <atomic>

namespace platform {

#define X11_DEFINE(name) decltype(&::name) name;
X11_FUNCTIONS(X11_DEFINE)
X11_DEFINE(XineramaQueryScreens)
X11_DEFINE(XSetIOErrorExitHandler)
X11_DEFINE(XShapeCombineRectangles)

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
    if (void* extensions = OpenLibrary("libXext.so.6"))
        XShapeCombineRectangles =
            (decltype(XShapeCombineRectangles))FindExport(extensions, "XShapeCombineRectangles");
    return true;
}

std::atomic<int> trapDepth = 0;                     // of all threads
std::atomic<XIOErrorHandler> hostHandler = nullptr; // while another stands in for it

} // namespace

// A function of Xlib's that has no effect stands in. Hosts may serve another library of ours in a thread of
// its own: whichever finds the host's handler puts it back, and none leaves its own code there when it is
// unloaded.
void X11LossTrap::Enter()
{
    if (trapDepth++ > 0)
        return;
    XIOErrorHandler found = XSetIOErrorHandler(XConnectionNumber);
    if (found != XConnectionNumber)
        hostHandler = found;
}

void X11LossTrap::Leave()
{
    if (--trapDepth > 0)
        return;
    if (XIOErrorHandler found = hostHandler.exchange(nullptr))
        XSetIOErrorHandler(found);
}

bool LoadX11()
{
    static bool loaded = Load();
    return loaded;
}

} // namespace platform
