/*
 * Builds the bottom row of a dialog: a layout along the lower edge and its buttons, the first of
 * which becomes the default.
 */
#include "gui/controls/DialogButtons.h"

#include "gui/layouts/LayoutSide.h"

OxDialogButtons OxDialogButtons::CreateOkCancel(OxControl& window, bool withCancel)
{
    OxDialogButtons buttons;
    buttons.layout = new OxLayoutBottom(&window);
    buttons.button = new OxButton(&window, "okbutton", OxButton::OK);
    buttons.button->minimalClientSize.y = 20;
    buttons.button->MakeDefaultButton();
    buttons.layout->Add(buttons.button);
    if (withCancel) {
        buttons.cancel = new OxButton(&window, "cancelbutton", OxButton::Cancel);
        buttons.layout->Add(buttons.cancel);
    }
    return buttons;
}

OxDialogButtons OxDialogButtons::CreateClose(OxControl& window)
{
    OxDialogButtons buttons;
    buttons.layout = new OxLayoutBottom(&window);
    buttons.button = new OxButton(&window, "closebutton", OxButton::Close);
    buttons.button->MakeDefaultButton();
    buttons.layout->Add(buttons.button);
    return buttons;
}

OxLayout* OxAddButtonRow(OxControl& control)
{
    auto* row = new OxLayoutBottom(&control);
    // The constructor has put the new layout last in the control's list. At the front it comes
    // before the layouts of a list's scroll bars, so the row lies below them.
    control.layouts.MoveItem(control.layouts.GetCount() - 1, 0);
    return row;
}
