#pragma once

#include "platform/WindowSurface.h"
#include "platform/window/DirtyAreas.h"

namespace platform {

class Desktop;
struct PointerShape;

using NativeWindow = uintptr_t; // 0 is none

// A window without a frame of the system, hidden at first. It lives in the window of a host or on the screen,
// and can change between the two.
class Window final : public WindowSurface {
public:
    enum class Kind {
        Dialog, // the user can switch to it
        Tool,   // as a dialog, but not listed among the user's windows
        Menu,   // closes when something else is clicked
    };

    Window(Desktop& desktop, WindowClient& client, const Area& area, Kind kind);
    Window(const Window&) = delete;
    ~Window();

    void SetTitle(const char* title);                     // UTF-8
    void SetOwner(Window* newOwner) { owner = newOwner; } // lies above it from the next Show on
    bool Embed(NativeWindow newHost); // at its corner; 0: back on the screen. False when the host has none
    NativeWindow GetHost() const { return host; }
    NativeWindow GetNativeWindow() const { return native.id; }
    WindowClient& GetClient() { return client; }

    void AcceptFiles(bool on);                   // that are dropped on it
    void SetShape(const Area* parts, int count); // only they are seen and clicked; none: the whole window

    void SetArea(const Area& newArea);
    const Area& GetArea() const { return area; } // as last known; embedded windows lie in the host's
    void SetLimits(const Point& newLeast, const Point& newGreatest); // of the sizes that the user may choose
    Point GetScreenPosition();

    void Show(); // also when it is minimized
    void Hide();
    void Minimize();
    void Activate(); // raises and focuses it, but leaves it minimized
    bool IsVisible() const { return visible; }
    bool IsMinimized() const { return minimized; }

    void Invalidate(const Area& part);
    void PaintNow(); // what has been invalidated
    bool PutPixels(int x, int y, int width, int height, const void* pixels, int rowLength) override;

private:
    friend class Desktop;
    friend class BlankScreen;
    friend class X11Screen;

    // What the screen keeps for a window.
    struct Native {
        NativeWindow id = 0;
        PointerShape* shape = nullptr;
        unsigned long placed = 0;  // number of the request that placed it last
        NativeWindow embedder = 0; // a host that speaks of the keyboard, too
        bool mapped = false;
        bool settled = false; // from the first time that it is mapped until we hide it
    };

    void Open();

    Desktop& desktop;
    WindowClient& client;
    Window* next = nullptr; // in the desktop's list
    Window* owner = nullptr;
    NativeWindow host = 0;
    Area area;
    Point least, greatest{INT16_MAX, INT16_MAX}; // sizes
    DirtyAreas dirty;
    const Kind kind;
    bool visible = false;
    bool minimized = false;
    bool hovered = false;
    bool acceptsFiles = false;
    bool shaped = false;
    Native native;
};

} // namespace platform
