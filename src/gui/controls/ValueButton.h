#pragma once

#include "gui/controls/ControlValueDrag.h"

// A value in the room of its text, with a bar for its position. Dragged up and down, or with few values a
// click opens their menu.
class OxValueButton : public OxControlValueDrag {
public:
    OxValueButton(OxControl* parent, const OxString& id, OxValue* value = nullptr, bool ownsValue = false);

    uint8_t GetAdaptFlags() override { return AdaptX; }
    bool ProcessEvent(const OxSystemEvent& event) override;
    void BuildHelp(OxXMLItem& item) override;

protected:
    bool IsClickArea(Point point, uint8_t modifiers) override;
    void OnAreaClick() override;

private:
    bool opensMenu = false;
};
