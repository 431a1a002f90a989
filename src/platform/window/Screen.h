#pragma once

#include "platform/window/Window.h"

namespace platform {

class Desktop;

// Something that the user, or another program, did to a window. Only the members that belong to the kind are
// set.
struct ScreenEvent {
    enum Kind {
        Mouse,     // its position is on the screen
        MouseLeft, // with what is held: nothing once the window is hidden
        Key,
        FocusMoved, // no window: to another program
        Moved,
        Exposed,
        CloseRequested,
        FilesDropped,
        Destroyed, // the host's window went first
    };
    static constexpr int MaxText = 32;

    Kind kind = Mouse;
    Window* window = nullptr;
    MouseEvent mouse;
    uint64_t time = 0; // milliseconds
    KeyEvent key;
    char16_t text[MaxText + 1] = {}; // typed with the key
    Area area;
    const char* const* files = nullptr; // valid until the next event
    int fileCount = 0;
};

// What the desktop needs of the system.
class Screen {
public:
    virtual ~Screen() = default;

    // Between the two the system may be asked for things; what goes wrong there never ends the process.
    virtual void Enter() = 0;
    virtual void Leave() = 0;

    virtual int GetDescriptor() = 0; // readable when there are events
    virtual bool ReadEvent(Desktop& desktop, ScreenEvent& event) = 0;
    virtual bool IsLost() = 0; // with all its windows

    // Whether a handler waits for what another program has copied; Continue lets it look, or give up.
    virtual bool IsWaiting() = 0;
    virtual void Continue(bool cancel) = 0;

    virtual void Open(Window& window) = 0;
    virtual void Close(Window& window) = 0;
    virtual void SetTitle(Window& window, const char* title) = 0;
    virtual bool Embed(Window& window) = 0; // in its host's window, or out of it
    virtual void AcceptFiles(Window& window, bool on) = 0;
    virtual void SetShape(Window& window, const Area* parts, int count) = 0;
    virtual void SetLimits(Window& window) = 0;
    virtual void Place(Window& window) = 0;
    virtual void Show(Window& window) = 0;
    virtual void Hide(Window& window) = 0;
    virtual void Minimize(Window& window) = 0;
    virtual void Raise(Window& window) = 0;
    virtual void Focus(Window& window) = 0;
    virtual void ReturnKey(Window& window) = 0; // the last one read, to its host
    virtual void GrabForMenu(Window* menu) = 0; // it hears of keys and presses anywhere; null ends that
    virtual Point GetScreenPosition(Window& window) = 0; // of an embedded one
    virtual bool PutPixels(Window& window, const Area& area, const void* pixels, int rowLength) = 0;

    virtual Point GetPointer() = 0;
    virtual void SetPointer(const Point& point) = 0;
    virtual uint8_t GetHeld() = 0;
    virtual Area GetWorkArea(const Point* nearest) = 0;
    virtual PointerShape* CreatePointerShape(int width, int height, const Point& hotSpot,
                                             const uint8_t* visible, const uint8_t* light) = 0;
    virtual void DeletePointerShape(PointerShape* shape) = 0;
    virtual void SetPointerShape(Window& window, PointerShape* shape) = 0;
};

Screen* OpenScreen(); // null without a display

// Without a display windows keep their pictures to themselves, and nothing happens to them by itself.
class BlankScreen final : public Screen {
public:
    void Enter() override {}
    void Leave() override {}
    int GetDescriptor() override { return -1; }
    bool ReadEvent(Desktop&, ScreenEvent&) override { return false; }
    bool IsLost() override { return false; }
    bool IsWaiting() override { return false; }
    void Continue(bool) override {}
    void Open(Window& window) override { window.native.id = ++lastWindow; }
    void Close(Window&) override {}
    void SetTitle(Window&, const char*) override {}
    bool Embed(Window&) override { return true; }
    void AcceptFiles(Window&, bool) override {}
    void SetShape(Window&, const Area*, int) override {}
    void SetLimits(Window&) override {}
    void Place(Window&) override {}
    void Show(Window&) override {}
    void Hide(Window&) override {}
    void Minimize(Window&) override {}
    void Raise(Window&) override {}
    void Focus(Window&) override {}
    void ReturnKey(Window&) override {}
    void GrabForMenu(Window*) override {}
    Point GetScreenPosition(Window&) override { return {}; }
    bool PutPixels(Window&, const Area&, const void*, int) override { return true; }
    Point GetPointer() override { return pointer; }
    void SetPointer(const Point& point) override { pointer = point; }
    uint8_t GetHeld() override { return 0; }
    Area GetWorkArea(const Point*) override { return {0, 0, 1920, 1080}; }
    PointerShape* CreatePointerShape(int, int, const Point&, const uint8_t*, const uint8_t*) override
    {
        return nullptr;
    }
    void DeletePointerShape(PointerShape*) override {}
    void SetPointerShape(Window&, PointerShape*) override {}

private:
    Point pointer;
    NativeWindow lastWindow = 0;
};

} // namespace platform
