#pragma once

#include "platform/Clipboard.h"
#include "platform/Fibre.h"
#include "platform/window/X11ClipboardOffer.h"

namespace platform {

// The clipboard that the programs of a display share. Each keeps what it has copied and sends it when asked.
class X11Clipboard final : public SharedClipboard {
public:
    explicit X11Clipboard(Display* display);
    X11Clipboard(const X11Clipboard&) = delete;
    ~X11Clipboard();

    void Offer(const char* format, const void* data, int size) override;
    bool IsOwn() const override;
    bool Fetch(const char* format, void*& data, int& size) override;
    bool IsMeant(const XEvent& event) const { return event.xany.window == window; }

    // Asks the owner of a selection for its contents, which the caller frees. False when it has nothing of
    // the type, or doesn't answer within a second. For one X11LossTrap.
    bool Receive(::Atom selection, ::Atom type, Time time, void*& data, int& size);

    // A handler that receives something waits on its own stack, since the owner may be the host itself.
    bool IsWaiting() const { return waiting; }
    void Continue(bool cancel); // it may wait again afterwards

private:
    enum AtomName { Clipboard, Targets, Utf8, Increments, Transport, AtomCount };

    ::Atom GetAtom(const char* format);
    void Pause(int patience);                                 // until something has come, perhaps
    bool WaitFor(int eventType, int patience);                // milliseconds
    bool ReadTransport(::Atom& type, char*& data, int& size); // appends

    Display* display;
    XID window;
    ::Atom atoms[AtomCount];
    X11ClipboardOffer* offer = nullptr; // of what we have copied last
    Fibre* waiting = nullptr;
    bool isCancelled = false;
};

} // namespace platform
