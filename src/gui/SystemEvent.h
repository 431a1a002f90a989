#pragma once

#include "platform/window/WindowEvents.h"

#include <cstdlib>

class OxControl;

namespace OxKey = platform::Key;

// What happens to a window and travels through its controls.
struct OxSystemEvent {
    enum Type {
        LeftButtonDown,
        RightButtonDown,
        MiddleButtonDown,
        LeftButtonUp,
        RightButtonUp,
        MiddleButtonUp,
        LeftDoubleClick,
        RightDoubleClick,
        MiddleDoubleClick,
        MouseMove,
        MouseWheel,
        MouseEnter,
        MouseLeave,
        KeyDown,
        KeyUp,
        Character,
        FocusGained,
        FocusLost,
        Activation,
        CollapseChanged,
        Hidden,
        MenuResult,
    };
    enum Modifier : uint8_t {
        LeftButton = 0x01,
        MiddleButton = 0x02,
        RightButton = 0x04,
        Ctrl = 0x10,
        Alt = 0x20,
        Shift = 0x40,
    };

    Type type = MouseMove;
    int x = 0, y = 0; // in the window
    uint8_t modifiers = 0;
    int key = 0; // of OxKey; letters and digits are their capital characters
    char16_t character = 0;
    int wheelDelta = 0;         // 120 a notch, positive away from the user
    bool active = false;        // activations: whether the window became active
    OxControl* other = nullptr; // activations: the window that gets the focus; menu results: the menu
    int result = 0;             // menu results

    bool IsMouse() const { return type <= MouseLeave; }
    bool IsKeyboard() const { return type >= KeyDown && type <= Character; }
    bool Has(Modifier modifier) const { return modifiers & modifier; }
    int GetWheelSteps() const
    {
        if (std::abs(wheelDelta) >= 120)
            return wheelDelta / 120;
        return (wheelDelta > 0) - (wheelDelta < 0);
    }
};
