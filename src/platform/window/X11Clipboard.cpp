/*
 * Brings the selections of other programs into ours, and passes on what we copy to an
 * X11ClipboardOffer, which serves it. Fetch goes through Receive, which asks the owner to put the
 * contents into a property of a hidden window, waits for the notice and collects the property with
 * ReadTransport, part by part when there is too much for one. WaitFor looks for the awaited event
 * and lets Pause pass the time between looks: a fibre sleeps until Continue wakes it, other
 * callers sleep on the connection. Window, property and waiting fibre exist once, so two
 * receptions must not overlap.
 */
#include "platform/window/X11Clipboard.h"

#include "platform/Clock.h"

#include <algorithm>
#include <cstdlib>
#include <poll.h>
#include <utility>

namespace platform {

namespace {

constexpr int Patience = 1000; // milliseconds that another program gets for its answer

// Text of old programs: every byte is one character.
void WidenLatin1(void*& data, int& size)
{
    auto* from = (const unsigned char*)data;
    // A byte from 0x80 on becomes two, so twice the size is enough: 0xE9 turns into 0xC3 0xA9. The
    // extra byte keeps the request above zero when the text is empty.
    auto* text = (unsigned char*)std::malloc(size * 2 + 1);
    unsigned char* to = text;
    for (int i = 0; text && i < size; i++) {
        if (from[i] >= 0x80)
            *to++ = 0xC0 | from[i] >> 6;
        *to++ = from[i] < 0x80 ? from[i] : 0x80 | (from[i] & 0x3F);
    }
    // The old text goes in either case. Without memory the caller finds null and size 0.
    std::free(data);
    data = text;
    size = text ? (int)(to - text) : 0;
}

} // namespace

X11Clipboard::X11Clipboard(Display* display) : display(display)
{
    static const char* names[] = {"CLIPBOARD", "TARGETS", "UTF8_STRING", "INCR", "KORVANTA_TRANSPORT"};
    // The names stand in the order of AtomName, which indexes the atoms.
    XInternAtoms(display, (char**)names, AtomCount, False, atoms);
    XSetWindowAttributes attributes = {};
    // Without this mask the window wouldn't hear of the parts that arrive in its property.
    attributes.event_mask = PropertyChangeMask;
    window = XCreateWindow(display, DefaultRootWindow(display), -1, -1, 1, 1, 0, 0, InputOnly, nullptr,
                           CWEventMask, &attributes);
    ShareClipboard(this);
}

X11Clipboard::~X11Clipboard()
{
    ShareClipboard(nullptr);
    delete offer;
}

void X11Clipboard::Offer(const char* format, const void* data, int size)
{
    X11LossTrap trap;
    X11ClipboardOffer::Atoms named{atoms[Clipboard], atoms[Targets], atoms[Increments], GetAtom(format)};
    // The new offer claims the selection before the old one is deleted, so the clipboard isn't
    // without an owner in between.
    auto* next = new X11ClipboardOffer(DisplayString(display), named, data, size);
    delete offer;
    offer = next;
}

bool X11Clipboard::IsOwn() const
{
    X11LossTrap trap;
    // An offer without a connection has window 0, which would equal the None that the server
    // returns when nobody owns the selection.
    return offer && offer->GetWindow() && XGetSelectionOwner(display, atoms[Clipboard]) == offer->GetWindow();
}

::Atom X11Clipboard::GetAtom(const char* format)
{
    ::Atom atom;
    XInternAtoms(display, (char**)&format, 1, False, &atom);
    return atom;
}

void X11Clipboard::Continue(bool cancel)
{
    isCancelled = cancel;
    // Cleared before the fibre resumes, because it may pause again and set this anew. Needs a
    // waiting fibre.
    std::exchange(waiting, nullptr)->Resume();
}

void X11Clipboard::Pause(int patience)
{
    // A fibre isn't woken by the patience running out; WaitFor checks its deadline after Continue.
    waiting = Fibre::GetCurrent();
    if (!waiting) {
        pollfd connection = {XConnectionNumber(display), POLLIN, 0};
        poll(&connection, 1, patience);
        return;
    }
    X11LossTrap::Leave(); // of the caller: the host goes on meanwhile
    Fibre::Wait();
    X11LossTrap::Enter();
}

bool X11Clipboard::WaitFor(int eventType, int patience)
{
    uint64_t deadline = GetMilliseconds() + patience;
    isCancelled = false;
    struct Wanted {
        XID window;
        int type;
    } wanted = {window, eventType};
    // Deleting the property raises PropertyNotify, too, so just new values count.
    auto matches = [](Display*, XEvent* event, XPointer argument) -> Bool {
        auto* wanted = (const Wanted*)argument;
        return event->type == wanted->type && event->xany.window == wanted->window &&
               (event->type != PropertyNotify || event->xproperty.state == PropertyNewValue);
    };
    XEvent event;
    // The queue is searched before the clock is read, so a patience of 0 still finds what has
    // arrived. A search without success also flushes our requests to the server.
    while (!XCheckIfEvent(display, &event, matches, (XPointer)&wanted)) { // leaves all others in the queue
        uint64_t now = GetMilliseconds();
        if (now >= deadline || isCancelled)
            return false;
        Pause((int)(deadline - now));
    }
    // An owner that can't deliver the type answers with no property.
    return eventType != SelectionNotify || event.xselection.property;
}

bool X11Clipboard::ReadTransport(::Atom& type, char*& data, int& size)
{
    int format;
    unsigned long count, left;
    unsigned char* part = nullptr;
    // Counted in units of four bytes: 0x1FFFFFFF of them are 2147483644 bytes, which still fits
    // into an int. Deleting while reading tells the sender to go on with the next part.
    constexpr long Everything = 0x1FFFFFFF;
    if (XGetWindowProperty(display, window, atoms[Transport], 0, Everything, True, AnyPropertyType, &type,
                           &format, &count, &left, &part) != Success)
        return false;
    // The announcement of a transfer in parts has format 32 and so adds nothing to the data.
    int length = format == 8 ? (int)count : 0;
    // If this fails, the old block stays valid and remains with the caller. The additional byte
    // holds a closing zero that size doesn't count.
    char* longer = (char*)std::realloc(data, size + length + 1);
    if (longer) {
        std::copy_n(part, length, longer + size); // null when there is nothing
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
    // Removes what an earlier reception may have left behind after giving up.
    XDeleteProperty(display, window, atoms[Transport]);
    XConvertSelection(display, selection, type, atoms[Transport], window, time);
    if (!WaitFor(SelectionNotify, Patience))
        return false;
    // The first value has raised a PropertyNotify of its own. It must be gone before ReadTransport
    // deletes the property, since from then on each one stands for a new part.
    while (WaitFor(PropertyNotify, 0)) { // tells what is known by now
    }
    ::Atom sentType = None;
    char* received = nullptr;
    bool whole = ReadTransport(sentType, received, size);
    // Parts of 200000, 100000 and 0 bytes bring size to 200000, 300000 and 300000, and the
    // unchanged size ends the loop. Starting at -1 lets it run at least once. The patience begins
    // anew with each part.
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
    X11LossTrap trap;
    ::Atom type = GetAtom(format);
    if (Receive(atoms[Clipboard], type, CurrentTime, data, size))
        return true;
    // Only a request for UTF-8 has a second try, with the older type in Latin-1 that WidenLatin1
    // converts.
    if (type != atoms[Utf8] || !Receive(atoms[Clipboard], XA_STRING, CurrentTime, data, size))
        return false;
    WidenLatin1(data, size);
    return data;
}

} // namespace platform
