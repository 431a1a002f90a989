#pragma once

#include "gui/controls/Button.h"
#include "gui/controls/ControlValue.h"

// A value with two buttons that step it; a click on the text opens the menu of all values.
class OxSwitcher : public OxControlValue {
public:
    OxSwitcher(OxControl* parent, const OxString& id, OxValue* value = nullptr, bool ownsValue = false);

    void SetButtonsVisible(bool on);

    uint8_t GetAdaptFlags() override { return AdaptX; }
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;
    void BuildHelp(OxXMLItem& item) override;

private:
    void Step(int count);
    void OnUpClick(OxOnClickParams*) { Step(1); }
    void OnDownClick(OxOnClickParams*) { Step(-1); }
    OxButton* AddButton(const char* buttonId, OxStdIcon icon, void (OxSwitcher::*onClick)(OxOnClickParams*));

    OxButton *up, *down;
};
