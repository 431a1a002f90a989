#pragma once

#include "platform/Clipboard.h"
#include "platform/window/X11Library.h"

namespace platform {

// The clipboard that the programs of a display share. Each keeps what it has copied and sends it when asked.
class X11Clipboard final : public SharedClipboard {
public:
    explicit X11Clipboard(Display* display);
    X11Clipboard(const X11Clipboard&) = delete;
    ~X11Clipboard();

    void Announce() override;
    bool IsOwn() const override { return own; }
    bool Fetch(const char* format, void*& data, int& size) override;
    bool HandleEvent(const XEvent& event); // true when it was meant for the clipboard

    // Asks the owner of a selection for its contents, which the caller frees. False when it has nothing of
    // the type, or doesn't answer within a second.
    bool Receive(::Atom selection, ::Atom type, Time time, void*& data, int& size);

private:
    struct Transfer { // of more than fits into one request
        XID receiver;
        ::Atom property, type;
        char* data;
        int size, sent;
        Transfer* next;
    };
    enum AtomName { Clipboard, Targets, Utf8, Increments, Transport, AtomCount };

    ::Atom Answer(const XSelectionRequestEvent& request); // the property that now holds it, or None
    void Send(XID receiver, ::Atom property, ::Atom type, const void* data, int size);
    void SendNext(const XPropertyEvent& event);
    void EndTransfers(XID receiver);                          // 0: of all
    bool WaitFor(int eventType, int patience);                // milliseconds
    bool ReadTransport(::Atom& type, char*& data, int& size); // appends

    Display* display;
    XID window;
    ::Atom atoms[AtomCount];
    int largest; // bytes that fit into one request
    bool own = false;
    Transfer* transfers = nullptr;
};

} // namespace platform
