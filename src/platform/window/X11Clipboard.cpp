#include "platform/window/X11Clipboard.h"

#include "platform/Clock.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <poll.h>

namespace platform {

namespace {

constexpr int Patience = 1000; // milliseconds that another program gets for its answer

// Text of old programs: every byte is one character.
void WidenLatin1(void*& data, int& size)
{
    auto* from = (const unsigned char*)data;
    auto* text = (unsigned char*)std::malloc(size * 2 + 1);
    unsigned char* to = text;
    for (int i = 0; text && i < size; i++) {
        if (from[i] >= 0x80)
            *to++ = 0xC0 | from[i] >> 6;
        *to++ = from[i] < 0x80 ? from[i] : 0x80 | (from[i] & 0x3F);
    }
    std::free(data);
    data = text;
    size = text ? (int)(to - text) : 0;
}

} // namespace

X11Clipboard::X11Clipboard(Display* display) : display(display)
{
    static const char* names[] = {"CLIPBOARD", "TARGETS", "UTF8_STRING", "INCR", "KORVANTA_TRANSPORT"};
    XInternAtoms(display, (char**)names, AtomCount, False, atoms);
    XSetWindowAttributes attributes = {};
    attributes.event_mask = PropertyChangeMask;
    window = XCreateWindow(display, DefaultRootWindow(display), -1, -1, 1, 1, 0, 0, InputOnly, nullptr,
                           CWEventMask, &attributes);
    largest = (int)std::min(XMaxRequestSize(display) * 4 - 1024, 200000L);
    ShareClipboard(this);
}

X11Clipboard::~X11Clipboard()
{
    ShareClipboard(nullptr);
    EndTransfers(0);
}

void X11Clipboard::Announce()
{
    X11ErrorTrap trap;
    XSetSelectionOwner(display, atoms[Clipboard], window, CurrentTime);
    XFlush(display);
    own = true;
}

::Atom X11Clipboard::Answer(const XSelectionRequestEvent& request)
{
    ::Atom property = request.property ? request.property : request.target; // old programs name none
    const void* data;
    int size;
    int format = GetOwnClipboard(data, size);
    if (!format)
        return None;
    const char* name = GetClipboardFormatName(format);
    ::Atom type;
    XInternAtoms(display, (char**)&name, 1, False, &type);
    if (request.target == atoms[Targets]) {
        ::Atom offered[] = {atoms[Targets], type};
        XChangeProperty(display, request.requestor, property, XA_ATOM, 32, PropModeReplace,
                        (const unsigned char*)offered, 2);
        return property;
    }
    if (request.target != type)
        return None;
    Send(request.requestor, property, type, data, size);
    return property;
}

void X11Clipboard::Send(XID receiver, ::Atom property, ::Atom type, const void* data, int size)
{
    if (size <= largest) {
        XChangeProperty(display, receiver, property, type, 8, PropModeReplace, (const unsigned char*)data,
                        size);
        return;
    }
    auto* copy = (char*)std::malloc(size); // the clipboard may change meanwhile
    if (!copy)
        return;
    std::memcpy(copy, data, size);
    transfers = new Transfer{receiver, property, type, copy, size, 0, transfers};
    XSelectInput(display, receiver, PropertyChangeMask | StructureNotifyMask);
    long total = size;
    XChangeProperty(display, receiver, property, atoms[Increments], 32, PropModeReplace,
                    (const unsigned char*)&total, 1);
}

void X11Clipboard::SendNext(const XPropertyEvent& event)
{
    for (Transfer** link = &transfers; Transfer* transfer = *link; link = &transfer->next) {
        if (transfer->receiver != event.window || transfer->property != event.atom)
            continue;
        int size = std::min(transfer->size - transfer->sent, largest); // the last part is empty
        XChangeProperty(display, transfer->receiver, transfer->property, transfer->type, 8, PropModeReplace,
                        (const unsigned char*)transfer->data + transfer->sent, size);
        transfer->sent += size;
        if (size)
            return;
        *link = transfer->next;
        std::free(transfer->data);
        delete transfer;
        return;
    }
}

void X11Clipboard::EndTransfers(XID receiver)
{
    for (Transfer** link = &transfers; Transfer* transfer = *link;) {
        if (receiver && transfer->receiver != receiver) {
            link = &transfer->next;
            continue;
        }
        *link = transfer->next;
        std::free(transfer->data);
        delete transfer;
    }
}

bool X11Clipboard::HandleEvent(const XEvent& event)
{
    switch (event.type) {
    case SelectionRequest: {
        const XSelectionRequestEvent& request = event.xselectionrequest;
        XEvent answer = {};
        answer.xselection.type = SelectionNotify;
        answer.xselection.requestor = request.requestor;
        answer.xselection.selection = request.selection;
        answer.xselection.target = request.target;
        answer.xselection.time = request.time;
        answer.xselection.property = Answer(request);
        XSendEvent(display, request.requestor, False, NoEventMask, &answer);
        return true;
    }
    case SelectionClear:
        own = false;
        return true;
    case PropertyNotify:
        if (event.xproperty.state == PropertyDelete)
            SendNext(event.xproperty);
        return true;
    case DestroyNotify:
        EndTransfers(event.xdestroywindow.window);
        return false;
    }
    return event.xany.window == window;
}

bool X11Clipboard::WaitFor(int eventType, int patience)
{
    uint64_t deadline = GetMilliseconds() + patience;
    struct Wanted {
        XID window;
        int type;
    } wanted = {window, eventType};
    auto matches = [](Display*, XEvent* event, XPointer argument) -> Bool {
        auto* wanted = (const Wanted*)argument;
        return event->type == wanted->type && event->xany.window == wanted->window &&
               (event->type != PropertyNotify || event->xproperty.state == PropertyNewValue);
    };
    XEvent event;
    while (!XCheckIfEvent(display, &event, matches, (XPointer)&wanted)) { // leaves all others in the queue
        uint64_t now = GetMilliseconds();
        if (now >= deadline)
            return false;
        pollfd connection = {XConnectionNumber(display), POLLIN, 0};
        poll(&connection, 1, (int)(deadline - now));
    }
    return eventType != SelectionNotify || event.xselection.property;
}

bool X11Clipboard::ReadTransport(::Atom& type, char*& data, int& size)
{
    int format;
    unsigned long count, left;
    unsigned char* part = nullptr;
    constexpr long Everything = 0x1FFFFFFF;
    if (XGetWindowProperty(display, window, atoms[Transport], 0, Everything, True, AnyPropertyType, &type,
                           &format, &count, &left, &part) != Success)
        return false;
    int length = format == 8 ? (int)count : 0;
    char* longer = (char*)std::realloc(data, size + length + 1);
    if (longer) {
        std::memcpy(longer + size, part, length);
        longer[size + length] = 0;
        data = longer;
        size += length;
    }
    XFree(part);
    return longer;
}

bool X11Clipboard::Receive(::Atom selection, ::Atom type, Time time, void*& data, int& size)
{
    data = nullptr;
    size = 0;
    XDeleteProperty(display, window, atoms[Transport]);
    XConvertSelection(display, selection, type, atoms[Transport], window, time);
    if (!WaitFor(SelectionNotify, Patience))
        return false;
    while (WaitFor(PropertyNotify, 0)) { // tells what is known by now
    }
    ::Atom sentType = None;
    char* received = nullptr;
    bool whole = ReadTransport(sentType, received, size);
    if (sentType == atoms[Increments])
        for (int before = -1; whole && before != size;) { // an empty part is the last one
            before = size;
            whole = WaitFor(PropertyNotify, Patience) && ReadTransport(sentType, received, size);
        }
    if (!whole)
        std::free(received);
    else
        data = received;
    return whole;
}

bool X11Clipboard::Fetch(const char* format, void*& data, int& size)
{
    X11ErrorTrap trap;
    ::Atom type;
    XInternAtoms(display, (char**)&format, 1, False, &type);
    if (Receive(atoms[Clipboard], type, CurrentTime, data, size))
        return true;
    if (type != atoms[Utf8] || !Receive(atoms[Clipboard], XA_STRING, CurrentTime, data, size))
        return false;
    WidenLatin1(data, size);
    return data;
}

} // namespace platform
