/*
 * Mixes random settings from the presets in an owner's file. A folder is chosen, one preset is
 * drawn as the start, and further ones are merged into it at random, each drawn once at most.
 * RandomizeUsingPresets loads the result at once, while OxPresetMixes keeps it per manager until
 * Load is called.
 */
#include "core/Random.h"
#include "presets/PresetManagerBase.h"

#include <algorithm>
#include <cmath>

namespace {

// The folder whose presets are mixed. Those of "Randomizer Multi" are mixed from many.
OxXMLItem& ChooseFolder(OxXMLItem& root, bool& multi)
{
    OxXMLItem* folder = root.FindSubItemWithAttribute("Directory", "Name", "Randomizer");
    multi = false;
    // When both folders exist, each is taken half of the time; when neither does, the whole tree
    // is used.
    if (!folder || OxGetRandom().Next() & 1)
        if (OxXMLItem* other = root.FindSubItemWithAttribute("Directory", "Name", "Randomizer Multi")) {
            multi = true;
            return *other;
        }
    return folder ? *folder : root;
}

int GetMixCount(int presetCount, bool multi) // besides the first
{
    // Of 20 presets, 8 more are mixed in for multi (10, limited to 8), else 2 (the cube root is
    // about 2.7). From 2 presets on, the result stays below the count, so the draws can't empty
    // the list too early.
    if (multi)
        return std::clamp(presetCount / 2, 1, 8);
    return std::clamp(int(std::pow(presetCount, 0.3333)), 1, 5);
}

void TakeRandomPreset(OxPresetList& presets, OxXMLItem& settings)
{
    int index = int(OxGetRandom().Next() % presets.GetCount());
    ExpandPresetElement(*presets[index], settings);
    presets.RemoveAt(index);
}

} // namespace

int OxPresetManagerBase::MixRandomPresets(OxXMLItem& settings) const
{
    OxPresetDocument document = GetDocument();
    try {
        document.Load();
    } catch (const OxException&) {
        return 0;
    }
    bool multi;
    OxPresetList presets;
    CollectPresetElements(ChooseFolder(document.GetRoot(), multi), presets);
    int count = presets.GetCount();
    if (count <= 1)
        return 0;

    TakeRandomPreset(presets, settings);
    for (int i = GetMixCount(count, multi); i > 0; i--) {
        OxXMLItem other;
        TakeRandomPreset(presets, other);
        settings.RandomMerge(other, true);
    }
    settings.AddSubItem("ActivePreset").SetAttribute("Edit", "1");
    return multi ? count * count : count;
}

int OxPresetManagerBase::RandomizeUsingPresets()
{
    OxXMLItem settings;
    int count = MixRandomPresets(settings);
    return count && LoadSettings(settings, refreshControl) ? count : 0;
}

void OxPresetMixes::Add(OxPresetManagerBase& manager)
{
    auto* mix = new Mix{manager, OxXMLItem()};
    mixes.Add(mix);
    manager.MixRandomPresets(mix->settings);
}

void OxPresetMixes::Load()
{
    // Mixes that stayed empty, as with fewer than two presets, are skipped, so those owners keep
    // their settings.
    for (Mix* mix : mixes)
        if (!mix->settings.GetAttributes().IsEmpty() || !mix->settings.GetChildren().IsEmpty())
            mix->manager.LoadSettings(mix->settings, mix->manager.refreshControl);
}
