/*
 * Holds the one window system interface that presets use, with a silent default.
 */
#include "presets/PresetUI.h"

#include "core/Format.h"
#include "core/XMLItem.h"

static OxPresetUI NoUI;
static OxPresetUI* UI = &NoUI;

OxPresetUI& OxGetPresetUI()
{
    return *UI;
}

void OxSetPresetUI(OxPresetUI* ui)
{
    UI = ui ? ui : &NoUI;
}

bool OxAskNewPresetName(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName)
{
    if (keepName)
        return true;
    // With three presets the proposal is "Preset 4". An empty answer asks again, and cancelling
    // leaves the preset unchanged.
    OxString name = OxTranslate("Preset ") + OxString::FromInt64(presetCount + 1);
    do {
        if (!OxGetPresetUI().AskText("Enter name of the new preset", name, parent))
            return false;
    } while (name.IsEmpty());
    preset.SetAttribute("name", name);
    return true;
}
