#pragma once

#include "core/Object.h"

class OxControl;
class OxXMLItem;

// What presets need of the window system, which installs its own. This one shows nothing and accepts the
// proposed names.
class OxPresetUI {
public:
    virtual ~OxPresetUI() = default;
    virtual bool AskText(const char* /*prompt*/, OxString& /*text*/, OxControl* /*parent*/) { return true; }
    virtual void UpdateLayout(OxControl& /*control*/) {}
};

OxPresetUI& OxGetPresetUI();
void OxSetPresetUI(OxPresetUI* ui); // not owned; null for the one that shows nothing

// Gives a new preset its name, unless the old one is kept; false when the user cancels.
bool OxAskNewPresetName(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
