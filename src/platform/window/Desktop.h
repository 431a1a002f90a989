#pragma once

#include "platform/window/Window.h"

namespace platform {

class Screen;
struct PointerShape;

// All windows of the process: who has the focus and the mouse, what waits to be served, and timers. For the
// GUI thread, but for Wake.
class Desktop {
public:
    explicit Desktop(Screen* screen); // takes it; see OpenScreen
    Desktop(const Desktop&) = delete;
    ~Desktop();

    // Serving. The descriptor is readable as long as something waits.
    enum class Served { Nothing, Input, Paint, Timer, WakeUp };
    int GetDescriptor() const { return descriptor; }
    Served ServeNext();
    void Wait(); // until there is something to serve
    void Wake(); // from any thread

    void SetFocus(Window* window); // null: none of ours
    Window* GetFocus() const { return focus; }
    void SetCapture(Window* window); // null ends it; the mouse belongs to it wherever it is
    Window* GetCapture() const { return capture; }
    void SetTimer(Window& window, void* owner, int period); // one for each owner; 0 stops it

    Point GetPointer();                   // on the screen, at this moment
    bool SetPointer(const Point& point);  // false when the system has left it where it was
    uint8_t GetHeld();                    // see Held
    Area GetWorkArea(const Point& point); // of the monitor next to the point, without the panels; never empty

    // Pointers in two colours: one bit a pixel, the lowest first, rows of whole bytes.
    PointerShape* CreatePointerShape(int width, int height, const Point& hotSpot, const uint8_t* visible,
                                     const uint8_t* light);
    void DeletePointerShape(PointerShape* shape);
    void SetPointerShape(Window& window, PointerShape* shape);

private:
    int descriptor = -1;
    Window* focus = nullptr;
    Window* capture = nullptr;
};

Screen* OpenScreen();        // null without a display
Screen* CreateBlankScreen(); // shows nothing; for pictures of windows where there is no display

} // namespace platform
