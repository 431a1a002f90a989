/*
 * Turns a key that the host received into events for the editor's controls and reports whether one
 * of them used it. A press with a character is dispatched as a Character event first, then as a
 * KeyDown if it is a letter or digit; a release gives at most a KeyUp. Keys without a character go
 * through a table from the host's numbers to the controls' own.
 */
#include "hosts/KeyForwarding.h"

#include "core/Characters.h"
#include "gui/Control.h"

#include <iterator>

namespace {
int GetKey(int virtualKey) // 0 for those that controls don't know
{
    constexpr int Keys[] = {0,
                            OxKey::Back,
                            OxKey::Tab,
                            0, // clear
                            OxKey::Return,
                            0, // pause
                            OxKey::Escape,
                            OxKey::Space,
                            OxKey::PageDown, // next
                            OxKey::End,
                            OxKey::Home,
                            OxKey::Left,
                            OxKey::Up,
                            OxKey::Right,
                            OxKey::Down,
                            OxKey::PageUp,
                            OxKey::PageDown,
                            0, // select
                            OxKey::Print,
                            OxKey::Return, // enter
                            0,             // snapshot
                            OxKey::Insert,
                            OxKey::Delete,
                            OxKey::Help};
    // The host's number is the index: 1 gives Back, 23 gives Help. Anything outside, negative
    // numbers included, gives 0.
    return virtualKey > 0 && virtualKey < (int)std::size(Keys) ? Keys[virtualKey] : 0;
}

char16_t GetShifted(char16_t character)
{
    if (OxIsLower(character))
        return character - 'a' + 'A';
    // The digit is the index, so 1 becomes an exclamation mark and 0 a closing bracket, as on a US
    // keyboard.
    return OxIsDigit(character) ? u")!@#$%^&*("[character - '0'] : character;
}
} // namespace

bool OxForwardKey(OxControl& editor, bool down, int virtualKey, char16_t character)
{
    OxControl::Point mouse = editor.GetMousePosition();
    OxSystemEvent event;
    event.x = mouse.x;
    event.y = mouse.y;
    event.modifiers = editor.GetKeyState();

    int key = character ? 0 : GetKey(virtualKey);
    // Space has a number but is also text, so it goes on as a character and ends with key 0.
    if (key == OxKey::Space)
        character = ' ';
    bool isUsed = false;
    if (character) {
        if (event.Has(OxSystemEvent::Shift))
            character = GetShifted(character);
        if (down) {
            event.type = OxSystemEvent::Character;
            event.character = character;
            isUsed = editor.DispatchEvent(event);
        }
        if (OxIsLower(character))
            character -= 'a' - 'A';
        // Shift+a arrives here as A and gives a key; Shift+1 has become a sign and gives none.
        key = OxIsUpper(character) || OxIsDigit(character) ? character : 0;
    }
    if (key) {
        event.type = down ? OxSystemEvent::KeyDown : OxSystemEvent::KeyUp;
        event.key = key;
        event.character = 0;
        isUsed |= editor.DispatchEvent(event);
    }
    return isUsed;
}
