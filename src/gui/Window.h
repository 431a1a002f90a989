#pragma once

#include "gui/Control.h"

// A window that remembers its place. The values of its controls belong to what it edits; a window that keeps
// them in its state, too, sets SaveChildState.
class OxWindow : public OxControl {
public:
    enum Kind { Tool, Ordinary }; // the taskbar lists ordinary ones

    OxWindow(OxControl* owner, const OxString& id, const OxString& title, Point size = Point(),
             Kind kind = Tool);
};
