/*
 * Makes one parameter group of an inner plug-in the thing that presets store and load. Both
 * directions go through AccessUnmodulated, which holds the plug-in's lock and brackets the work
 * with two callbacks, 1 before and 0 after, while the plug-in's group methods do the transfer.
 */
#include "plugin/inner/PresetManagerPluginGroup.h"

#include "plugin/inner/Plugin.h"

// Without what modulation makes of the parameters
template <class Function>
static void AccessUnmodulated(OxPlugin& plugin, Function access)
{
    OxLocker locker(plugin.lockRef);
    OxPluginCallData begins(1), ends(0);
    plugin.CallPluginCallback(OxPlugin::UnmodulatedAccess, begins);
    access();
    plugin.CallPluginCallback(OxPlugin::UnmodulatedAccess, ends);
}

bool OxPresetManagerPluginGroupBase::StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent,
                                                        bool keepName)
{
    if (!OxAskNewPresetName(preset, presetCount, parent, keepName))
        return false;
    AccessUnmodulated(*plugin, [&] { plugin->StoreParameterGroup(groupStart, preset); });
    return true;
}

bool OxPresetManagerPluginGroupBase::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    AccessUnmodulated(*plugin, [&] { plugin->LoadParameterGroup(groupStart, preset); });
    // The lock of AccessUnmodulated is already released at this point.
    plugin->NotifyParameterChanged(-1);
    return true;
}

OxPresetManagerPluginGroup::OxPresetManagerPluginGroup(OxPlugin* plugin, int groupStart,
                                                       const OxString& identifier)
{
    group.plugin = plugin;
    group.groupStart = groupStart;
    // Waits for the constructor's body because the base class is constructed before the member
    // group, whose address it takes here.
    Bind(&group, identifier);
}

int OxPresetManagerPluginGroup::RandomizeUsingPresets()
{
    int count = GetPresetCount();
    OxPluginCallData data(group.groupStart);
    // Asked only when there are at least two presets; an answer of 0 or more skips the base's own
    // draw.
    if (count > 1 && group.plugin->CallPluginCallback(OxPlugin::GroupIsDrawn, data) >= 0)
        return count;
    return OxPresetManagerBase::RandomizeUsingPresets();
}
