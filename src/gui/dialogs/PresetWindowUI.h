#pragma once

#include "presets/PresetUI.h"

// What presets show to the user: prompts in windows.
class OxPresetWindowUI : public OxPresetUI {
public:
    OxPresetWindowUI() { OxSetPresetUI(this); }
    ~OxPresetWindowUI() override { OxSetPresetUI(nullptr); }

    bool AskText(const char* prompt, OxString& text, OxControl* parent) override;
    void UpdateLayout(OxControl& control) override;
};
