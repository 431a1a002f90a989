#pragma once

#include "platform/window/Screen.h"

#include <atomic>

namespace platform {

// All windows of the process: who has the keyboard and the mouse, what waits to be served, and timers. For
// the GUI thread, but for Wake.
class Desktop {
public:
    explicit Desktop(Screen* screen); // takes it; see OpenScreen
    Desktop(const Desktop&) = delete;
    ~Desktop(); // after its windows

    // One thing at a time: input first, then what has to be painted, then timers.
    enum class Served { Nothing, WakeUp, Input, Paint, Timer };
    Served ServeNext();
    int GetDescriptor() const { return descriptor; } // readable when something waits
    void Wait();                                     // until then
    void Wake();                                     // from any thread
    // A handler that reads the clipboard waits for the answer while the host goes on, and so do all events.
    // This ends it without one.
    void CancelWaiting();

    void SetFocus(Window* window); // tells the old and the new one at once; null: another program has it
    Window* GetFocus() const { return focus; }
    bool IsCaptured() const { return capture; }
    void SetCapture(Window* window); // the mouse belongs to it wherever it is; null: to what is below it
    void SetTimer(TimerClient& client, void* owner, int period); // one for each owner; 0 stops it

    Point GetPointer();                     // on the screen, at this moment
    bool SetPointer(const Point& point);    // false when the system has left it where it was
    uint8_t GetHeld();                      // see Held
    Area GetWorkArea(const Point* nearest); // null: of the main monitor. Without panels; never empty

    // The display can end before the host does. Windows keep their pictures to themselves from then on, until
    // one is opened in a host again and finds a new display.
    void FindScreen();
    int GetScreenNumber() const { return screenNumber; } // another one for each display

    // Pointers in two colours: one bit a pixel, the lowest first, rows of whole bytes.
    PointerShape* CreatePointerShape(int width, int height, const Point& hotSpot, const uint8_t* visible,
                                     const uint8_t* light);
    void DeletePointerShape(PointerShape* shape);
    void SetPointerShape(Window& window, PointerShape* shape);

    // For screens
    Window* FindWindow(NativeWindow id) const;
    Window* GetMenu() const; // the last one that is open, or null
    void Dispatch(const ScreenEvent& event);

private:
    friend class Window;

    struct Timer {
        TimerClient* client;
        void* owner;
        int period;
        uint64_t due; // milliseconds
        Timer* next;
    };

    struct Press {
        Window* window = nullptr;
        MouseButton button = MouseButton::Left;
        Point position;
        uint64_t time = 0;
    };

    // Asks the screen for things. What that brings, or sends, is taken care of by the next serving.
    class Request {
    public:
        explicit Request(Screen& screen) : screen(screen) { screen.Enter(); }
        Request(const Request&) = delete;
        ~Request() { screen.Leave(); }
        Screen* operator->() { return &screen; }

    private:
        Screen& screen;
    };
    Request Ask()
    {
        Wake();
        return Request(*screen);
    }

    void ChangeScreen(Screen* next);
    bool Has(const Window* window) const;
    bool IsReleased(const ScreenEvent& event) const; // though nobody told
    void DispatchMouse(const ScreenEvent& event);
    void DispatchKey(const ScreenEvent& event);
    void Forget(Window& window);
    void Lose(Window& window);
    bool IsDoubleClick(const Press& press);
    void RemoveTimers(const TimerClient* client, const void* owner); // those of either
    bool ServeTimer();
    void ArmTimer();

    Screen* screen;
    int screenNumber = 0;
    bool isLost = false;
    Window* windows = nullptr; // newest first
    Window* focus = nullptr;
    Window* capture = nullptr;
    Press lastPress; // a double click may follow it

    Timer* timers = nullptr;
    int descriptor, wakeDescriptor, timerDescriptor;
    std::atomic<bool> woken = false;
};

} // namespace platform
