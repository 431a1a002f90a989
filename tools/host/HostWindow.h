#pragma once

#include "host/EventLoop.h"

#include <string>

struct _XDisplay;

// A window on the user's screen that shows an editor.
class HostWindow {
public:
    HostWindow(EventLoop& loop, const std::string& title); // throws without a screen
    HostWindow(const HostWindow&) = delete;
    ~HostWindow();

    void Show(int width, int height);
    uintptr_t GetId() const { return window; }
    void Resize(int width, int height);
    bool IsClosed() const { return closed; } // by the user

    std::function<void(int width, int height)> onResized; // by the user

private:
    void TakeEvents();

    EventLoop& loop;
    _XDisplay* display;
    uintptr_t window = 0;
    unsigned long deleteMessage = 0;
    int width = 0, height = 0;
    bool closed = false;
};
