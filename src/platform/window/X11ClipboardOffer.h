#pragma once

#include "platform/Thread.h"
#include "platform/window/X11Library.h"

namespace platform {

// Something copied, for other programs to fetch until one of them copies, too. They are answered by a thread
// with a connection of its own: the host may be one of them, or have no editor open.
class X11ClipboardOffer {
public:
    struct Atoms {
        ::Atom selection, targets, increments;
        ::Atom type; // of the data
    };

    X11ClipboardOffer(const char* display, const Atoms& atoms, const void* data, int size); // copies the data
    X11ClipboardOffer(const X11ClipboardOffer&) = delete;
    ~X11ClipboardOffer();

    XID GetWindow() const { return window; } // that owns the selection; 0 when there was no connection

private:
    struct Transfer { // of more than fits into one request
        XID receiver;
        ::Atom property;
        int sent;
        Transfer* next;
    };

    void Run();
    bool HandleEvent(const xcb_generic_event_t& event); // false when nobody will ask any more
    void Answer(const xcb_selection_request_event_t& request);
    bool Send(XID receiver, ::Atom property, ::Atom target);
    void SendNext(XID receiver, ::Atom property);
    void EndTransfers(XID receiver); // 0: of all

    xcb_connection_t* connection;
    const Atoms atoms;
    void* data;
    int size;
    int largest; // bytes that fit into one request
    XID window = 0;
    bool replaced = false; // by what another program has copied
    Transfer* transfers = nullptr;
    Thread* thread = nullptr;
};

} // namespace platform
