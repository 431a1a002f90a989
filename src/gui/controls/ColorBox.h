#pragma once

#include "gui/ControlContent.h"

// Area of one colour, with or without a content on it.
class OxColorBox : public OxControlContent {
public:
    OxColorBox(OxControl* parent, const OxString& id, const OxContentDataRef& content = OxContentDataRef(),
               bool stretch = true);

    void GetContentSize(int& width, int& height) override;
    void Paint(OxDrawer& drawer) override;

    OxStdColor::Value styleColor = OxStdColor::Shape;
    OxColor color{0, 0, 0, 0}; // in place of the style's, unless transparent
    uint8_t opacity = 255;
    int cornerRadius = 0;
    int inset = 0; // pixels kept free on every side
};
