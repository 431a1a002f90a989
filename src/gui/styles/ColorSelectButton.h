#pragma once

#include "gui/controls/ColorButton.h"

// Shows a colour and opens an editor for it. What is bound to the button follows while the user chooses.
class OxColorSelectButton : public OxColorButton {
public:
    using OxColorButton::OxColorButton;
    void Click(Point position) override;

private:
    void OnEditorChange(OxOnNotifyParams* params);
};
