#pragma once

#include "gui/CaptionButton.h"

// Switch in the caption of a panel for all that is in it. The panel's OnNotify tells when the user clicks it.
class OxEnableButton : public OxCaptionButton {
public:
    static constexpr char Help[] = "<name><img icon=enable> button</name> switches this part on or off.";

    // The panel takes the button.
    OxEnableButton(OxControl& panel, const OxValueBinding<bool>& state, const OxString& help = OxString(),
                   const OxString& name = "enabled");

    void Actualise(); // the state was changed by others

private:
    void OnClick(OxOnItemParams<OxCaptionButton*>*);

    OxControl& panel;
};
