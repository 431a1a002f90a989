#pragma once

#include "platform/window/Screen.h"
#include "platform/window/X11Library.h"

namespace platform {

uint8_t GetHeldKeys(unsigned state); // buttons, too

// Makes keys and text of what the keyboard sends, accents and composed characters included.
class X11Keyboard {
public:
    explicit X11Keyboard(Display* display);
    X11Keyboard(const X11Keyboard&) = delete;
    ~X11Keyboard();

    bool IsComposing(XEvent& event); // true: more has to come
    void Translate(XKeyEvent& native, ScreenEvent& event);

private:
    int GetKey(XKeyEvent& native);
    void OpenInputMethod(XID window);
    void ReadText(XKeyEvent& native, char16_t (&text)[ScreenEvent::MaxText + 1]);

    Display* display;
    XIM method = nullptr;
    XIC context = nullptr;
    XID typedInto = 0;
};

} // namespace platform
