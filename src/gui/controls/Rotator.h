#pragma once

#include "gui/controls/ControlValueDrag.h"

// Dial that is turned by dragging up and down.
class OxRotator : public OxControlValueDrag {
public:
    OxRotator(OxControl* parent, const OxString& id, OxValue* value = nullptr, bool ownsValue = false);

    void PaintFrame(OxDrawer& drawer) override;
    void BuildHelp(OxXMLItem& item) override;
};
