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
    // White text on colours that no style changes
    OxPanelGradient(OxControl* parent, const OxString& id, const OxContentDataRef& content, OxColor topColor,
                    OxColor bottomColor, int borders); // 0: those of the style

    void Paint(OxDrawer& drawer) override;
    bool ProcessEvent(const OxSystemEvent& event) override;

    Shade top{OxStdColor::Light}, bottom{OxStdColor::Dark};
    Shade leftLine, topLine, rightLine, bottomLine;
};

class OxPanelGradientBlack : public OxPanelGradient {
public:
    OxPanelGradientBlack(OxControl* parent, const OxString& id, const OxContentDataRef& content,
                         bool wideBorders = false)
        : OxPanelGradient(parent, id, content, OxColor::FromRGB(0x40, 0x40, 0x40), OxColor::FromRGB(0, 0, 0),
                          wideBorders ? 8 : 0)
    {
    }
};

class OxPanelGradientRed : public OxPanelGradient {
public:
    OxPanelGradientRed(OxControl* parent, const OxString& id, const OxContentDataRef& content)
        : OxPanelGradient(parent, id, content, OxColor::FromRGB(0x80, 0x20, 0x20),
                          OxColor::FromRGB(0x40, 0, 0), 5)
    {
    }
};
