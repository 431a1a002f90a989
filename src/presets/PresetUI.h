#pragma once

#include "core/Object.h"

class OxControl;
class OxXMLItem;

// A window that shows how a long operation gets on. Deleting it closes it.
class OxPresetProgress : public OxObject {
public:
    virtual void SetText(const OxString& text) = 0;
    virtual void Advance() = 0; // one step is done
};

// What presets need of the window system, which installs its own. This one shows nothing and accepts the
// proposed names.
class OxPresetUI {
public:
    virtual ~OxPresetUI() = default;
    virtual bool AskText(const char* /*prompt*/, OxString& /*text*/, OxControl* /*parent*/) { return true; }
    virtual void UpdateLayout(OxControl& /*control*/) {}
    virtual OxPresetProgress* ShowProgress(const OxString& /*text*/, int /*steps*/, OxControl* /*owner*/)
    {
        return nullptr;
    }
};

OxPresetUI& OxGetPresetUI();
void OxSetPresetUI(OxPresetUI* ui); // not owned; null for the one that shows nothing

// Gives a new preset its name, unless the old one is kept; false when the user cancels.
bool OxAskNewPresetName(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
