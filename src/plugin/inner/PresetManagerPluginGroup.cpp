#include "plugin/inner/PresetManagerPluginGroup.h"

#include "plugin/inner/Plugin.h"

bool OxPresetManagerPluginGroupBase::StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent,
                                                        bool keepName)
{
    if (!OxAskNewPresetName(preset, presetCount, parent, keepName))
        return false;
    plugin->StoreParameterGroup(groupStart, preset);
    return true;
}

bool OxPresetManagerPluginGroupBase::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    plugin->LoadParameterGroup(groupStart, preset);
    plugin->NotifyParameterChanged(-1);
    return true;
}

OxPresetManagerPluginGroup::OxPresetManagerPluginGroup(OxPlugin* plugin, int groupStart,
                                                       const OxString& identifier)
{
    group.plugin = plugin;
    group.groupStart = groupStart;
    Bind(&group, identifier);
}
