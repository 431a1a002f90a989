#include "plugin/PresetGainBatch.h"

#include "plugin/AudioPlugin.h"
#include "presets/PresetManagerBase.h"

OxPresetGainBatch::OxPresetGainBatch(OxAudioPlugin& plugin, OxPresetManagerBase& presets)
    : plugin(plugin), presets(presets)
{
    plugin.StartGainCompensation(3);
    count = presets.GetPresetCount();
}

void OxPresetGainBatch::LoadPreset(int index, OxControl* parent)
{
    presets.LoadPresetByIndex(parent, index);
}

void OxPresetGainBatch::StoreGain(OxControl* parent)
{
    plugin.AdjustOutputGain(plugin.GetCompensationGain());
    presets.ReplaceCurrentPreset(parent);
}
