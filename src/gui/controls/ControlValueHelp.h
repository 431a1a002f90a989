/*
 * Provides help sentences with markup, each for a gesture or a group of keys, from which a control
 * can pick those that apply. They describe what OxControlValueDrag does, so a change of its input
 * handling has to be followed here.
 */
#pragma once

// What the help of several value controls tells of mouse and keys.
namespace OxControlValueHelp {

constexpr char Drag[] = "<control>Click/drag using left mouse button</control> to change the value.";
constexpr char DragUpOrDown[] =
    "<control>Drag up or down using left mouse button</control> to change the value.";
constexpr char Default[] = "<control>Right mouse button</control> brings the default back.";
// Matches DragTo, where Ctrl or the middle button replaces dragFactor by 1.
constexpr char Precise[] = "<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag "
                           "using <control>middle mouse button</control> or using <control>left mouse button "
                           "while holding Ctrl</control> change the value more finely.";
constexpr char Limits[] =
    "<control>Home</control> selects the lowest value, <control>End</control> the highest.";
constexpr char Original[] = "<control>Escape</control> or <control>Backspace</control> during a drag brings "
                            "the value of before back.";
// Applies only where entryEnabled is set, as IsClickArea requires it.
constexpr char Entry[] = "<control>Shift + left mouse button</control> lets you edit the value as text.";

} // namespace OxControlValueHelp
