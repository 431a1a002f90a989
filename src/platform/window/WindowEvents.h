#pragma once

#include <algorithm>
#include <cstdint>

namespace platform {

class DirtyAreas;
class Window;

struct Point {
    int x = 0, y = 0;

    bool operator==(const Point&) const = default;
};

struct Area {
    int x = 0, y = 0, width = 0, height = 0;

    bool operator==(const Area&) const = default;
    bool IsEmpty() const { return width <= 0 || height <= 0; }
    Area GetCommon(const Area& other) const // empty when there is none
    {
        int left = std::max(x, other.x), top = std::max(y, other.y);
        return {left, top, std::min(x + width, other.x + other.width) - left,
                std::min(y + height, other.y + other.height) - top};
    }
};

// Buttons and keys that are held, as bits.
namespace Held {
enum : uint8_t {
    LeftButton = 1,
    MiddleButton = 2,
    RightButton = 4,
    MouseButtons = LeftButton | MiddleButton | RightButton,
    Control = 0x10,
    Alt = 0x20,
    Shift = 0x40
};
}

enum class MouseButton { Left, Right, Middle };

struct MouseEvent {
    enum Kind { Moved, Pressed, DoubleClicked, Released, WheelTurned };
    Kind kind = Moved;
    MouseButton button = MouseButton::Left;
    Point position;   // in the window
    uint8_t held = 0; // after the event
    int wheel = 0;    // 120 a notch, positive away from the user
};

// Letters and digits are their capitals and digits.
namespace Key {
enum : int {
    Back = 8,
    Tab = 9,
    Return = 13,
    Shift = 16,
    Control = 17,
    Alt = 18,
    Pause = 19,
    CapsLock = 20,
    Escape = 27,
    Space = 32,
    PageUp = 33,
    PageDown = 34,
    End = 35,
    Home = 36,
    Left = 37,
    Up = 38,
    Right = 39,
    Down = 40,
    Print = 42,
    Insert = 45,
    Delete = 46,
    Help = 47,
    Keypad0 = 96,
    Multiply = 106,
    Add = 107,
    Subtract = 109,
    Decimal = 110,
    Divide = 111,
    F1 = 112,
    Semicolon = 186,
    Plus = 187,
    Comma = 188,
    Minus = 189,
    Period = 190,
    Slash = 191,
    Grave = 192,
    BracketLeft = 219,
    Backslash = 220,
    BracketRight = 221,
    Quote = 222,
};
}

struct KeyEvent {
    enum Kind { Pressed, Released, Typed };
    Kind kind = Pressed;
    int key = 0;            // when pressed or released
    char16_t character = 0; // when typed; control characters too
    uint8_t held = 0;       // before the event
};

class TimerClient {
public:
    virtual void OnTimer(void* owner) = 0;

protected:
    ~TimerClient() = default;
};

// What a window tells its owner. Moving, focusing and capturing tell at once, before their call returns.
class WindowClient : public TimerClient {
public:
    virtual void OnResized(int width, int height) = 0;
    virtual void OnPaint(const DirtyAreas& areas) = 0;
    virtual void OnMouse(const MouseEvent& event) = 0;
    virtual void OnMouseLeft() = 0; // not while the mouse is captured
    virtual void OnCaptureLost() = 0;
    virtual bool OnKey(const KeyEvent& event) = 0; // true when it is used
    virtual void OnFocusGained() = 0;
    virtual void OnFocusLost(Window* next) = 0; // the window of ours that gets it, or null
    virtual void OnCloseRequested() = 0;
    virtual void OnHostClosed() = 0; // its own window; this one is hidden
    virtual void OnFilesDropped(const char* const* paths, int count) = 0;

protected:
    ~WindowClient() = default;
};

} // namespace platform
