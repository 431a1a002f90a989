#pragma once

#include "gui/Panel.h"
#include "gui/styles/TexturedStyle.h"

class OxButton;

// Lies over the caption of a control and holds its buttons: those of windows and those that the control asks
// for. What they leave free is the title's.
class OxCaptionPanel : public OxPanel {
public:
    static OxCaptionPanel* Find(const OxControl& control); // null when it has none
    static OxCaptionPanel& Get(OxControl& control);        // makes one when it has none
    static void Remove(OxControl& control);
    static OxButton* FindButton(const OxCaptionButton& button); // null: it has none

    // Follows the control: its size, its title bar and what its buttons are.
    void Build(const OxTexturedStyle::Caption& caption);
    void DrawTitle(OxDrawer& drawer, const OxTexturedStyle::Caption& caption, double opacity);
    int GetMinimalWidth(const OxTexturedStyle::Caption& caption); // of the control

private:
    enum Standard { Close, Maximize, Minimize, Collapse, Help, StandardCount }; // from the right

    explicit OxCaptionPanel(OxControl& control);

    OxContentDataRef GetTitle(const OxTexturedStyle::Caption& caption) const;
    bool NeedsButton(Standard button) const;
    void PlaceButton(OxButton& button, Point minimalSize);
    void PlaceStandardButtons();
    void PlaceCaptionButton(int index);

    void OnStandardClick(OxOnClickParams* params);
    void OnHelpRightClick(OxOnClickParams*);
    void OnCaptionButtonClick(OxOnClickParams* params);
    void OnTitleDoubleClick(OxOnClickParams* params);
    void ToggleMaximized();

    OxControl& control;
    OxButton* buttons[StandardCount] = {}; // null until they are needed
    int buttonsWidth = 0;
};
