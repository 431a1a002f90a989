#pragma once

#include "gui/Control.h"

// Pop-up window that behaves like a menu: it closes with a cancelled result when another window is used.
class OxWindowMenu : public OxControl {
public:
    explicit OxWindowMenu(const OxString& id);
};
