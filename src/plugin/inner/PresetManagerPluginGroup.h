#pragma once

#include "presets/PresetManager.h"

class OxPlugin;

// One group of an inner plug-in's parameters as the owner of presets.
struct OxPresetManagerPluginGroupBase : OxPresetBase {
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);

    OxPlugin* plugin = nullptr;
    int groupStart = 0; // index of the group's first parameter
};

class OxPresetManagerPluginGroup : public OxPresetManagerT<OxPresetManagerPluginGroupBase> {
public:
    OxPresetManagerPluginGroup(OxPlugin* plugin, int groupStart, const OxString& identifier);

    int RandomizeUsingPresets() override;

private:
    OxPresetManagerPluginGroupBase group;
};
