#pragma once

#include "platform/window/X11Clipboard.h"

namespace platform {

// Files that are dragged from other programs on to our windows.
class X11Drop {
public:
    X11Drop(Display* display, X11Clipboard& clipboard);
    X11Drop(const X11Drop&) = delete;
    ~X11Drop();

    void Announce(XID window, bool on);                     // that it accepts files
    bool HandleMessage(const XClientMessageEvent& message); // true when files were dropped
    const char* const* GetFiles() const { return files; }   // until the next drop
    int GetFileCount() const { return fileCount; }

private:
    enum AtomName { Aware, Position, Reply, Drop, Finished, Selection, CopyAction, FileList, AtomCount };
    static constexpr int MaxFiles = 1024;

    void Answer(const XClientMessageEvent& message, AtomName type);
    void ReadFiles(char* list);

    Display* display;
    X11Clipboard& clipboard;
    ::Atom atoms[AtomCount];
    char* list = nullptr;
    const char* files[MaxFiles];
    int fileCount = 0;
};

} // namespace platform
