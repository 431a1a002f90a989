#pragma once

#include "gui/controls/Button.h"

class OxLayout;

// The buttons at the bottom of a dialog.
struct OxDialogButtons {
    static OxDialogButtons CreateOkCancel(OxControl& window, bool withCancel = true);
    static OxDialogButtons CreateClose(OxControl& window);

    OxLayout* layout = nullptr;
    OxButton* button = nullptr; // Ok or Close
    OxButton* cancel = nullptr;
};

// For a row of buttons below all that is in a control, the scroll bar of a list included
OxLayout* OxAddButtonRow(OxControl& control);
