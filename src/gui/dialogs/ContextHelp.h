#pragma once

#include "core/String.h"

class OxControl;

// The help of a control in rich text: what it means, what the controls in it mean, and how its kind is used.
// Labels share the help of their control, and controls without a meaning that of their parent: `control`
// becomes the one that is explained. Empty when there is no help.
OxString OxBuildContextHelp(OxControl*& control);

// Shows it in a window, from where the user can take it into the web browser.
void OxShowContextHelp(OxControl* control, bool tellsWhenMissing);

// What the question mark in a control's caption does. With Ctrl, Alt and Shift held it writes the manual at
// once, or with the right button a picture of the window.
void OxPressHelpButton(OxControl& control, bool isRightButton);
