#include "platform/window/X11Library.h"

#include <X11/Xlibint.h> // not beside others: it defines `min` and `max`

namespace platform {

void IgnoreErrors(Display* display)
{
    auto handle = [](Display*, xReply* reply, char*, int, XPointer) -> Bool {
        return reply->generic.type == X_Error;
    };
    static _XAsyncHandler handler = {nullptr, handle, nullptr}; // last in the list of each connection
    LockDisplay(display);
    display->async_handlers = &handler;
    UnlockDisplay(display);
}

} // namespace platform
