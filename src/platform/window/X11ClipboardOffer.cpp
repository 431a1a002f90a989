/*
 * Holds a copy of the data and serves it to other programs over a connection and a thread of its
 * own. The constructor claims the selection and starts Run, which hands events to HandleEvent
 * until the connection ends, or until another program has copied and the last transfer is done. A
 * request passes through Answer to Send, which stores small contents at once and announces large
 * ones. SendNext then delivers a part whenever the receiver has deleted the one before. The list
 * of transfers belongs to the thread while it runs; the destructor empties it after closing the
 * thread.
 */
#include "platform/window/X11ClipboardOffer.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <sys/socket.h>

namespace platform {

X11ClipboardOffer::X11ClipboardOffer(const char* display, const Atoms& atoms, const void* source, int size)
    : connection(xcb_connect(display, nullptr)), atoms(atoms), data(std::malloc(size)), size(size)
{
    // xcb_connect returns an object even when it fails, so the error has to be asked for. Leaving
    // here keeps window and thread at 0, by which GetWindow shows the failure.
    if (!data || xcb_connection_has_error(connection))
        return;
    std::memcpy(data, source, size);
    // The server counts in units of four bytes, and 1024 bytes are left for the request itself.
    // 16384 units give 65536 - 1024 = 64512 bytes; 65535 units would give 261116 and are cut to
    // 200000. The product is taken in 64 bits since the limit can be huge.
    largest = (int)std::min<int64_t>(xcb_get_maximum_request_length(connection) * 4LL - 1024, 200000);
    window = xcb_generate_id(connection);
    xcb_create_window(connection, 0, window, xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root,
                      -1, -1, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY, 0, 0, nullptr);
    // Requests are only queued by xcb. Waiting for the reply below, whose contents don't matter,
    // ensures that the server has handled this claim before the constructor returns.
    xcb_set_selection_owner(connection, window, atoms.selection, XCB_CURRENT_TIME);
    // Whoever asks from now on gets this one.
    std::free(xcb_get_input_focus_reply(connection, xcb_get_input_focus(connection), nullptr));
    auto run = [](void* offer) {
        ((X11ClipboardOffer*)offer)->Run();
        return 0;
    };
    if ((thread = CreateThread(run, this)))
        ResumeThread(thread);
}

X11ClipboardOffer::~X11ClipboardOffer()
{
    if (thread) {
        shutdown(xcb_get_file_descriptor(connection), SHUT_RDWR); // ends its waiting
        // The thread uses the connection, the transfers and the data, so they are released after
        // it.
        CloseThread(thread);
    }
    xcb_disconnect(connection);
    EndTransfers(0);
    std::free(data);
}

void X11ClipboardOffer::Run()
{
    bool isNeeded = true;
    while (isNeeded) {
        // Null when the connection is broken or has been shut down by the destructor, which ends
        // the loop.
        xcb_generic_event_t* event = xcb_wait_for_event(connection);
        isNeeded = event && HandleEvent(*event);
        std::free(event);
    }
}

bool X11ClipboardOffer::HandleEvent(const xcb_generic_event_t& event)
{
    switch (event.response_type & 0x7F) { // without the mark of those that were sent by programs
    case XCB_SELECTION_REQUEST:
        Answer((const xcb_selection_request_event_t&)event);
        break;
    case XCB_SELECTION_CLEAR:
        // Not yet the end: receivers in the middle of a transfer still get the rest.
        replaced = true;
        break;
    case XCB_PROPERTY_NOTIFY: {
        auto& change = (const xcb_property_notify_event_t&)event;
        // A deletion means that the receiver has taken the last part. Our own writing comes back
        // as a new value and is passed over.
        if (change.state == XCB_PROPERTY_DELETE)
            SendNext(change.window, change.atom);
        break;
    }
    case XCB_DESTROY_NOTIFY:
        // A receiver that is gone deletes nothing more, and its transfer would keep the thread
        // running for good.
        EndTransfers(((const xcb_destroy_notify_event_t&)event).window);
        break;
    }
    // Waiting for events doesn't send what is queued, so the answers must be pushed out here.
    xcb_flush(connection);
    return !replaced || transfers;
}

void X11ClipboardOffer::Answer(const xcb_selection_request_event_t& request)
{
    ::Atom property = request.property ? request.property : request.target; // old programs name none
    xcb_selection_notify_event_t answer = {};
    answer.response_type = XCB_SELECTION_NOTIFY;
    answer.time = request.time;
    answer.requestor = request.requestor;
    answer.selection = request.selection;
    answer.target = request.target;
    // Send stores the data before the notice goes out, as the receiver reads the property on
    // getting it. None tells it that the type isn't offered.
    answer.property = Send(request.requestor, property, request.target) ? property : None;
    // xcb_send_event reads 32 bytes, more than the structure of this event has.
    char event[32] = {}; // the length of all
    std::memcpy(event, &answer, sizeof answer);
    xcb_send_event(connection, false, request.requestor, XCB_EVENT_MASK_NO_EVENT, event);
}

bool X11ClipboardOffer::Send(XID receiver, ::Atom property, ::Atom target)
{
    if (target == atoms.targets) {
        const uint32_t offered[] = {(uint32_t)atoms.targets, (uint32_t)atoms.type};
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, receiver, property, XA_ATOM, 32, 2, offered);
        return true;
    }
    if (target != atoms.type)
        return false;
    if (size <= largest) {
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, receiver, property, atoms.type, 8, size, data);
        return true;
    }
    transfers = new Transfer{receiver, property, 0, transfers};
    // Selected before the announcement is written, so that its deletion, which asks for the first
    // part, can't be missed.
    uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    xcb_change_window_attributes(connection, receiver, XCB_CW_EVENT_MASK, &events);
    xcb_change_property(connection, XCB_PROP_MODE_REPLACE, receiver, property, atoms.increments, 32, 1,
                        &size);
    return true;
}

void X11ClipboardOffer::SendNext(XID receiver, ::Atom property)
{
    for (Transfer** link = &transfers; Transfer* transfer = *link; link = &transfer->next) {
        if (transfer->receiver != receiver || transfer->property != property)
            continue;
        // With 500000 bytes and a largest part of 200000, the lengths are 200000, 200000, 100000
        // and 0. The empty part tells the receiver that it has everything, and the transfer is
        // removed with it.
        int length = std::min(size - transfer->sent, largest); // the last part is empty
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, receiver, property, atoms.type, 8, length,
                            (const char*)data + transfer->sent);
        transfer->sent += length;
        if (length)
            return;
        *link = transfer->next;
        delete transfer;
        return;
    }
}

void X11ClipboardOffer::EndTransfers(XID receiver)
{
    // After a removal the link already leads to the next transfer, so it moves on only past those
    // that are kept.
    for (Transfer** link = &transfers; Transfer* transfer = *link;) {
        if (receiver && transfer->receiver != receiver) {
            link = &transfer->next;
            continue;
        }
        *link = transfer->next;
        delete transfer;
    }
}

} // namespace platform
