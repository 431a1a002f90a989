#pragma once

#include "gui/controls/Rotator.h"

// Dial with a label and, below it, the value at its side.
class OxKnob : public OxRotator {
public:
    OxKnob(OxControl* parent, const OxString& id, OxValue* value = nullptr, bool ownsValue = false);

    void SetLabel(const OxContentDataRef& newLabel);

    void GetContentSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override { return AdaptX; }
    void Paint(OxDrawer& drawer) override;

protected:
    bool IsClickArea(Point point, uint8_t modifiers) override; // beside the dial, too

private:
    OxContentDataRef label;
};
