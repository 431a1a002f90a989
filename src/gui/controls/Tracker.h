#pragma once

#include "gui/controls/ControlValueDrag.h"

// Slider: the value follows the pointer. Of a range, the left button moves the lower end and the right one
// the upper end. The style may add a box with the value, in which one can type.
class OxTracker : public OxControlValueDrag {
public:
    OxTracker(OxControl* parent, const OxString& id, OxValue* value = nullptr, bool ownsValue = false,
              OxValue* maximum = nullptr, bool ownsMaximum = false);

    uint8_t GetAdaptFlags() override { return AdaptX; }
    void PaintFrame(OxDrawer& drawer) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    void BuildHelp(OxXMLItem& item) override;

protected:
    bool IsClickArea(Point point, uint8_t modifiers) override;
    void DragTo(Point point, uint8_t modifiers) override;

private:
    void SetFollowsPointer(bool on);

    bool followsPointer = false; // instead of counting its way
};
