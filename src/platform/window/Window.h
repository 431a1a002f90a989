#pragma once

#include "platform/WindowSurface.h"
#include "platform/window/WindowEvents.h"

namespace platform {

class Desktop;

using NativeWindow = uintptr_t; // 0 is none

// A window without a frame of the system, hidden at first. It lives in the window of a host or on the screen,
// and can change between the two.
class Window final : public WindowSurface {
public:
    enum class Kind {
        Dialog, // the user can switch to it
        Tool,   // as a dialog, but not listed among the user's windows
        Menu,   // leaves the rest of the screen as it is
    };

    Window(Desktop& desktop, WindowClient& client, const Area& area);
    Window(const Window&) = delete;
    ~Window();

    void SetTitle(const char* title); // UTF-8
    void SetOwner(Window* newOwner);  // lies above it
    void Embed(NativeWindow newHost); // at its upper left corner; 0: back on the screen
    NativeWindow GetNativeWindow() const { return native.id; }
    NativeWindow GetHost() const { return host; }

    void SetArea(const Area& newArea);
    const Area& GetArea() const
    {
        return area;
    } // as last asked for; of embedded windows in the host's window
    Point GetScreenPosition() const;

    void Show(Kind newKind);
    void Hide();
    void Minimize();
    void Restore();
    bool IsVisible() const { return visible; }
    bool IsMinimized() const { return minimized; }
    void Activate(); // raises and focuses it

    void Invalidate(const Area& part);
    void PaintNow(); // what has been invalidated
    bool PutPixels(int x, int y, int width, int height, const void* pixels, int rowLength) override;

private:
    friend class Desktop;
    friend class Screen;
    friend class X11Screen;

    // What the screen keeps for a window.
    struct Native {
        NativeWindow id = 0;
        void* inputContext = nullptr;
        unsigned long placed = 0; // number of the request that placed it last
        bool menu = false;
        bool viewable = false;
    };

    Desktop& desktop;
    WindowClient& client;
    Window* next = nullptr; // in the desktop's list
    Window* owner = nullptr;
    NativeWindow host = 0;
    Area area;
    Area dirty;
    Kind kind = Kind::Dialog;
    bool visible = false;
    bool minimized = false;
    Native native;
};

} // namespace platform
