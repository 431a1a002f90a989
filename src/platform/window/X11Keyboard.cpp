/*
 * Turns key events of X into the numbers of Key and into UTF-16 text. An event goes to IsComposing
 * first, which opens the input method with the first key, ties its context to the window typed
 * into and lets the method keep what it needs. Translate then fills a ScreenEvent: GetKey searches
 * the keyboard's layouts for a symbol that FindKey knows, and ReadText adds the characters of a
 * press. ReadText depends on the context that IsComposing has prepared, and does with the plain
 * lookup of Xlib when there is none.
 */
#include "platform/window/X11Keyboard.h"

#include <X11/keysym.h>
#include <initializer_list>

namespace platform {

namespace {

struct KeyName {
    KeySym symbol;
    int key;
};

// Symbols that FindKey can't calculate from a range. Several may lead to one key, such as left and
// right Shift, or the arrows of the keypad and the separate ones.
constexpr KeyName KeyNames[] = {
    {XK_BackSpace, Key::Back},
    {XK_Tab, Key::Tab},
    {XK_ISO_Left_Tab, Key::Tab},
    {XK_Return, Key::Return},
    {XK_KP_Enter, Key::Return},
    {XK_Shift_L, Key::Shift},
    {XK_Shift_R, Key::Shift},
    {XK_Control_L, Key::Control},
    {XK_Control_R, Key::Control},
    {XK_Alt_L, Key::Alt},
    {XK_Alt_R, Key::Alt},
    {XK_Pause, Key::Pause},
    {XK_Caps_Lock, Key::CapsLock},
    {XK_Escape, Key::Escape},
    {XK_space, Key::Space},
    {XK_Page_Up, Key::PageUp},
    {XK_Page_Down, Key::PageDown},
    {XK_End, Key::End},
    {XK_Home, Key::Home},
    {XK_Left, Key::Left},
    {XK_Up, Key::Up},
    {XK_Right, Key::Right},
    {XK_Down, Key::Down},
    {XK_Print, Key::Print},
    {XK_Insert, Key::Insert},
    {XK_Delete, Key::Delete},
    {XK_Help, Key::Help},
    {XK_KP_Page_Up, Key::PageUp},
    {XK_KP_Page_Down, Key::PageDown},
    {XK_KP_End, Key::End},
    {XK_KP_Home, Key::Home},
    {XK_KP_Left, Key::Left},
    {XK_KP_Up, Key::Up},
    {XK_KP_Right, Key::Right},
    {XK_KP_Down, Key::Down},
    {XK_KP_Insert, Key::Insert},
    {XK_KP_Delete, Key::Delete},
    {XK_KP_Multiply, Key::Multiply},
    {XK_KP_Add, Key::Add},
    {XK_KP_Subtract, Key::Subtract},
    {XK_KP_Decimal, Key::Decimal},
    {XK_KP_Separator, Key::Decimal},
    {XK_KP_Divide, Key::Divide},
    {XK_semicolon, Key::Semicolon},
    {XK_equal, Key::Plus},
    {XK_plus, Key::Plus},
    {XK_comma, Key::Comma},
    {XK_minus, Key::Minus},
    {XK_period, Key::Period},
    {XK_slash, Key::Slash},
    {XK_grave, Key::Grave},
    {XK_bracketleft, Key::BracketLeft},
    {XK_backslash, Key::Backslash},
    {XK_bracketright, Key::BracketRight},
    {XK_apostrophe, Key::Quote},
};

int FindKey(KeySym symbol)
{
    if (symbol >= XK_a && symbol <= XK_z)
        return (int)(symbol - XK_a) + 'A';
    // These symbols have the same numbers as their ASCII characters, so they pass unchanged.
    if ((symbol >= XK_A && symbol <= XK_Z) || (symbol >= XK_0 && symbol <= XK_9))
        return (int)symbol;
    // The function keys follow each other in both numberings: F5 is 112 + 4 = 116.
    if (symbol >= XK_F1 && symbol <= XK_F24)
        return (int)(symbol - XK_F1) + Key::F1;
    if (symbol >= XK_KP_0 && symbol <= XK_KP_9)
        return (int)(symbol - XK_KP_0) + Key::Keypad0;
    for (const KeyName& name : KeyNames)
        if (name.symbol == symbol)
            return name.key;
    // No key has number 0, so GetKey takes it as a sign to search on.
    return 0;
}

// Length of the character, whose number is returned; the text is valid.
int DecodeUtf8(const char* text, uint32_t& character)
{
    auto* bytes = (const unsigned char*)text;
    int length = bytes[0] < 0x80 ? 1 : bytes[0] < 0xE0 ? 2 : bytes[0] < 0xF0 ? 3 : 4;
    // The mask drops the length bits of the first byte, and each further byte adds six bits. E2 82
    // AC has length 3: 0xE2 & 0x0F is 2, then come 0x82 and 0x20AC.
    character = length == 1 ? bytes[0] : bytes[0] & (0x7F >> length);
    for (int i = 1; i < length; i++)
        character = character << 6 | (bytes[i] & 0x3F);
    return length;
}

} // namespace

uint8_t GetHeldKeys(unsigned state)
{
    static constexpr struct {
        unsigned mask;
        uint8_t held;
    } Names[] = {{Button1Mask, Held::LeftButton},
                 {Button2Mask, Held::MiddleButton},
                 {Button3Mask, Held::RightButton},
                 {ControlMask, Held::Control},
                 {Mod1Mask, Held::Alt},
                 {ShiftMask, Held::Shift}};
    // X reports the state from before the event. Bits without an entry in the table, such as the
    // locks, are dropped.
    uint8_t held = 0;
    for (auto& name : Names)
        if (state & name.mask)
            held |= name.held;
    return held;
}

X11Keyboard::X11Keyboard(Display* display) : display(display)
{
    // Without this a held key would also send a release before each repeated press.
    XkbSetDetectableAutoRepeat(display, True, nullptr); // a held key is pressed again and again
}

X11Keyboard::~X11Keyboard()
{
    X11LossTrap trap;
    // The context belongs to the method and has to go first.
    if (context)
        XDestroyIC(context);
    if (method)
        XCloseIM(method);
}

// Takes the locale as the host has set it. With the first key: reading its tables takes a while.
void X11Keyboard::OpenInputMethod(XID window)
{
    // No window has been typed into before the first key, so opening is tried just once, even if
    // it fails.
    if (!typedInto)
        method = XOpenIM(display, nullptr, nullptr, nullptr);
    if (!method || typedInto == window)
        return;
    // A context is bound to one window, so another window needs a new one.
    if (context)
        XDestroyIC(context);
    context = XCreateIC(method, XNInputStyle, XIMPreeditNothing | XIMStatusNothing, XNClientWindow, window,
                        XNFocusWindow, window, nullptr);
    if (context)
        XSetICFocus(context);
}

bool X11Keyboard::IsComposing(XEvent& event)
{
    if (event.type == KeyPress) {
        OpenInputMethod(event.xkey.window);
        // Set after the call, which compares the new window with the previous one.
        typedInto = event.xkey.window;
    }
    // Events other than keys pass through the filter as well, since an input method may use them
    // to talk to us. One that it keeps must not be translated.
    return context && XFilterEvent(&event, None);
}

// As the layout in use has it. One without Latin letters stands beside another that tells the shortcuts.
int X11Keyboard::GetKey(XKeyEvent& native)
{
    KeySym symbol = XLookupKeysym(&native, 0);
    if (IsKeypadKey(symbol)) { // which it is depends on the number lock
        char unused[8];
        // Unlike the lookup above, this one respects the modifiers: the same key gives XK_KP_7,
        // number 96 + 7 = 103, or XK_KP_Home, which is Home.
        XLookupString(&native, unused, sizeof unused, &symbol, nullptr);
        return FindKey(symbol);
    }
    int used = XkbGroupForCoreState(native.state);
    // The layout in use comes first. If its key has a Cyrillic letter, FindKey returns 0 for it,
    // and a Latin layout beside it supplies the 'C' of a shortcut. On a French layout the
    // ampersand is unknown, but the shifted symbol gives '1'.
    for (int layout : {used, 0, 1, 2, 3})
        for (int shifted : {0, 1}) // some have the digits only with Shift
            if (int key = FindKey(XkbKeycodeToKeysym(display, native.keycode, layout, shifted)))
                return key;
    return 0;
}

void X11Keyboard::Translate(XKeyEvent& native, ScreenEvent& event)
{
    event.kind = ScreenEvent::Key;
    event.key.kind = native.type == KeyPress ? KeyEvent::Pressed : KeyEvent::Released;
    event.key.held = GetHeldKeys(native.state);
    event.key.key = GetKey(native);
    // Keys pressed with Alt are shortcuts and yield no text. Control isn't excluded, so its
    // control characters are passed on.
    if (native.type == KeyPress && !(native.state & Mod1Mask))
        ReadText(native, event.text);
}

void X11Keyboard::ReadText(XKeyEvent& native, char16_t (&text)[ScreenEvent::MaxText + 1])
{
    // Three bytes for each UTF-16 unit are enough: longer characters have four bytes but also take
    // two units.
    char characters[ScreenEvent::MaxText * 3 + 1] = {};
    KeySym symbol;
    int size = 0;
    if (context) {
        Status status;
        size = Xutf8LookupString(context, &native, characters, sizeof characters - 1, &symbol, &status);
        // The other results bring no text. When the buffer is too small, size is the space needed
        // and not what was written, so it must not be used.
        if (status != XLookupChars && status != XLookupBoth)
            return;
    } else {
        // This lookup gives Latin-1, where each byte is a character, so the loop advances by one
        // without decoding.
        size = XLookupString(&native, characters, sizeof characters - 1, &symbol, nullptr);
    }
    int length = 0;
    // A character can take two units. The last one may start at MaxText - 2 and fills the text up
    // to MaxText - 1, so the final element of the array stays untouched.
    for (int i = 0; i < size && length < ScreenEvent::MaxText - 1;) {
        uint32_t character = (unsigned char)characters[i];
        i += context ? DecodeUtf8(characters + i, character) : 1;
        if (character == 0x7F) // the key Delete
            continue;
        if (character >= 0x10000) {
            // Splits into a surrogate pair; 0xD7C0 is 0xD800 less the 0x40 that 0x10000 >> 10
            // contributes. 0x1F600 gives 0xD7C0 + 0x7D = 0xD83D and 0xDC00 + 0x200 = 0xDE00.
            text[length++] = (char16_t)(0xD7C0 + (character >> 10));
            character = 0xDC00 + (character & 0x3FF);
        }
        text[length++] = (char16_t)character;
    }
}

} // namespace platform
