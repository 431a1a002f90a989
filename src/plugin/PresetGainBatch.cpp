/*
 * Loads the presets of a document one at a time and writes each back with the gain that was
 * measured while it played. LoadPreset remembers the item only on success, so StoreGain skips a
 * preset that failed.
 */
#include "plugin/PresetGainBatch.h"

#include "plugin/AudioPlugin.h"
#include "presets/PresetManagerBase.h"

OxPresetGainBatch::OxPresetGainBatch(OxAudioPlugin& plugin, OxPresetManagerBase& presets)
    : plugin(plugin), presets(presets), document(presets.GetDocument())
{
    plugin.StartGainCompensation(3);
    OxGuard([&] { document.Load(); });
    CollectPresetElements(document.GetRoot(), all);
}

void OxPresetGainBatch::LoadPreset(int index, OxControl* parent)
{
    loaded = OxGuard((const OxXMLItem*)nullptr, [&]() -> const OxXMLItem* {
        return presets.LoadPreset(*all[index], parent) ? all[index] : nullptr;
    });
}

void OxPresetGainBatch::StoreGain(OxControl* parent)
{
    if (!loaded)
        return;
    // The gain must be set before the preset is replaced by the present settings.
    plugin.AdjustOutputGain(plugin.GetCompensationGain());
    presets.ReplacePreset(*loaded, parent);
}
