#pragma once

#include "gui/controls/Static.h"

// Banner: a gradient from top to bottom behind its content, framed by lines where they have a colour. A press
// on it notifies.
class OxPanelGradient : public OxStatic {
public:
    // A colour of the style with its brightness, or one of its own
    struct Shade {
        int styleColor = -1; // of OxStdColor; -1: none
        double brightness = 1;
        OxColor color{0, 0, 0, 0}; // in place of the style's, unless transparent
    };

    OxPanelGradient(OxControl* parent, const OxString& id, const OxContentDataRef& content);

    void Paint(OxDrawer& drawer) override;
    bool ProcessEvent(const OxSystemEvent& event) override;

    Shade top{OxStdColor::Light}, bottom{OxStdColor::Dark};
    Shade leftLine, topLine, rightLine, bottomLine;
};

class OxPanelGradientBlack : public OxPanelGradient {
public:
    OxPanelGradientBlack(OxControl* parent, const OxString& id, const OxContentDataRef& content,
                         bool wideBorders = false);
};
