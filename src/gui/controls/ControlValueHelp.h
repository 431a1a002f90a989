#pragma once

// What the help of several value controls tells of mouse and keys.
namespace OxControlValueHelp {

constexpr char Drag[] = "<control>Click/drag using left mouse button</control> to change the value.";
constexpr char DragUpOrDown[] =
    "<control>Drag up or down using left mouse button</control> to change the value.";
constexpr char Default[] = "<control>Right mouse button</control> selects default value.";
constexpr char Precise[] = "<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag "
                           "using <control>middle mouse button</control> or using <control>left mouse button "
                           "while holding Ctrl</control> modifies the value more accurately.";
constexpr char Limits[] = "<control>Home key</control> configures minimal possible value, conversely "
                          "<control>end key</control> setups a maximal one.";
constexpr char Original[] =
    "<control>Esc or Backspace keys</control> restore the original value when hit during dragging.";
constexpr char Entry[] = "<control>Shift + left mouse button</control> lets you edit the value as text.";

} // namespace OxControlValueHelp
