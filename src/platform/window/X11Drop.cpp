/*
 * Plays the receiving side of the XDND protocol for dragged files. Announce marks a window as a
 * target, and HandleMessage answers the messages that the source sends to it. On a drop it fetches
 * the list of files through the clipboard's Receive, reports the end and lets ReadFiles cut the
 * list up in place. The paths point into that list, so they last until another one replaces it.
 */
#include "platform/window/X11Drop.h"

#include <cctype>
#include <cstdlib>
#include <cstring>

namespace platform {

namespace {

// A long, because Xlib takes values of format 32 as longs whatever their size.
constexpr long ProtocolVersion = 5;

int GetHexDigit(char digit)
{
    // Relies on the order of ASCII, digits before capitals before small letters, and on a digit
    // that has been checked.
    return digit >= 'a' ? digit - 'a' + 10 : digit >= 'A' ? digit - 'A' + 10 : digit - '0';
}

void DecodePercents(char* text)
{
    // Text can only shrink, so it is rewritten in place: "%20" becomes 2 * 16 + 0 = 32, a space. A
    // percent sign without two hex digits stays as it is.
    char* to = text;
    for (const char* from = text; *from; from++)
        if (from[0] == '%' && std::isxdigit((unsigned char)from[1]) &&
            std::isxdigit((unsigned char)from[2])) {
            *to++ = (char)(GetHexDigit(from[1]) * 16 + GetHexDigit(from[2]));
            from += 2;
        } else {
            *to++ = *from;
        }
    *to = 0;
}

} // namespace

X11Drop::X11Drop(Display* display, X11Clipboard& clipboard) : display(display), clipboard(clipboard)
{
    static const char* names[] = {"XdndAware",    "XdndPosition",  "XdndStatus",     "XdndDrop",
                                  "XdndFinished", "XdndSelection", "XdndActionCopy", "text/uri-list"};
    XInternAtoms(display, (char**)names, AtomCount, False, atoms);
}

X11Drop::~X11Drop()
{
    std::free(list);
}

void X11Drop::Announce(XID window, bool on)
{
    if (on)
        XChangeProperty(display, window, atoms[Aware], XA_ATOM, 32, PropModeReplace,
                        (const unsigned char*)&ProtocolVersion, 1);
    else
        XDeleteProperty(display, window, atoms[Aware]);
}

void X11Drop::Answer(const XClientMessageEvent& message, AtomName type)
{
    constexpr long Accepted = 1;
    XEvent answer = {};
    answer.xclient.type = ClientMessage;
    answer.xclient.window = message.data.l[0];
    answer.xclient.message_type = atoms[type];
    answer.xclient.format = 32;
    answer.xclient.data.l[0] = message.window;
    answer.xclient.data.l[1] = Accepted;
    // The reply to a position has its action in the last field, the final message in the third.
    answer.xclient.data.l[type == Reply ? 4 : 2] = atoms[CopyAction];
    XSendEvent(display, message.data.l[0], False, NoEventMask, &answer);
}

bool X11Drop::HandleMessage(const XClientMessageEvent& message)
{
    if (message.message_type == atoms[Position])
        Answer(message, Reply);
    if (message.message_type != atoms[Drop])
        return false;
    void* data;
    int size;
    // The third field of a drop is its time, which the request for the selection has to carry.
    bool received = clipboard.Receive(atoms[Selection], atoms[FileList], message.data.l[2], data, size);
    // Sent after the reception, since the source may discard its data on hearing this.
    Answer(message, Finished);
    if (received)
        ReadFiles((char*)data);
    // After a failed reception the count still belongs to the former list, so it isn't enough by
    // itself.
    return received && fileCount > 0;
}

// "file://computer/path" in each line; others aren't files.
void X11Drop::ReadFiles(char* newList)
{
    std::free(list);
    list = newList;
    fileCount = 0;
    char* rest = nullptr;
    for (char* line = strtok_r(list, "\r\n", &rest); line && fileCount < MaxFiles;
         line = strtok_r(nullptr, "\r\n", &rest)) {
        if (std::strncmp(line, "file:", 5) != 0)
            continue;
        char* path = line + 5;
        if (std::strncmp(path, "//", 2) == 0)
            path = std::strchr(path + 2, '/');
        if (!path)
            continue;
        DecodePercents(path);
        files[fileCount++] = path;
    }
}

} // namespace platform
