/*
 * Keeps several complete settings in slots and switches between them, and randomizes settings with
 * one step of undo. PresetIndex is the live slot, whose settings are in the plug-in itself; its
 * entry in SettingsSlots is brought up to date when the user leaves it. SelectedSlot is the one
 * that is wanted, and OnChangePreset makes it live. Both therefore have to be equal again after
 * each switch or load.
 */
#include "modulation/KorvantaAudioEffectPlugin.h"

#include "core/Random.h"

#include <algorithm>

OxKorvantaAudioEffectPlugin::OxKorvantaAudioEffectPlugin()
{
    defaultEditorMode = OxEditorMode::Buttons;
    sortGroups = GetAutomationCompatibilityMode();
    UpsamplingValue.format = "{0}x";
}

void OxKorvantaAudioEffectPlugin::Initialize(const OxString& productName, const OxString& makerName,
                                             OxPluginFunction entry, int editorWidth, int editorHeight)
{
    OxAudioEffectPluginToAudioPluginAdapter::Initialize(productName, makerName, entry, editorWidth,
                                                        editorHeight);
    OxGuard([this] {
        PresetIndex = SelectedSlot = 0;
        PreviousSlot = -1;
        // Slot 0 takes the settings of the new plug-in and the others copy it, so that switching
        // to a slot that was never used loads proper settings, not an empty item.
        StoreSettings({true, SettingsSlots[0]});
        for (int i = 1; i < SlotCount; i++)
            SettingsSlots[i].CopyFrom(SettingsSlots[0]);
    });
}

void OxKorvantaAudioEffectPlugin::OnChangePreset()
{
    // Choosing the live slot again must not reload it. From slot 0 to 2, the current settings go
    // to slot 0, PreviousSlot becomes 0 and slot 2 is loaded. Saving has to come before
    // PresetIndex changes, or the settings would land in the wrong slot.
    if (PresetIndex == SelectedSlot)
        return;
    OxGuard([this] {
        SettingsSlots[PresetIndex].Clear();
        StoreSettings({true, SettingsSlots[PresetIndex]});
        PreviousSlot = PresetIndex;
        PresetIndex = SelectedSlot;
        StoreSettings({false, SettingsSlots[PresetIndex]});
        SendAllParameterValues();
    });
}

void OxKorvantaAudioEffectPlugin::SwitchBack()
{
    // Before the first switch there is no previous slot, and slot 1 is taken.
    SelectedSlot = PreviousSlot < 0 ? 1 : PreviousSlot;
    OnChangePreset();
}

void OxKorvantaAudioEffectPlugin::RandomizeSettings(double amount, bool fromPresets)
{
    // The settings are kept before anything is changed. A second call overwrites them, so undo
    // goes back one step only.
    RandomUndoSettings.Clear();
    StoreSettings({true, RandomUndoSettings});
    RandomUndoStored = true;
    if (!ActivePresets.Entries.IsEmpty() && !ActivePresets.Edit)
        return GenerateRandomSettingsForMultiParameters(amount);
    int presetCount = fromPresets ? GenerateRandomSettingsSmart() : 0;
    // With 4 presets a full randomization follows in about one of four cases, with 1 preset each
    // time. Testing for 0 first also keeps the remainder from dividing by zero.
    if (!presetCount || OxGetRandom().Next() % presetCount == 0)
        GenerateRandomSettings(amount);
}

void OxKorvantaAudioEffectPlugin::UndoRandomSettings()
{
    if (!RandomUndoStored)
        return;
    // Cleared so that a second undo can't bring the old settings back over later edits.
    RandomUndoStored = false;
    StoreSettings({false, RandomUndoSettings});
}

void OxKorvantaAudioEffectPlugin::UpdateUpsamplingFactor()
{
    OxGuard([this] { SetUpsamplingFactor(UpsamplingValue.binding.Get()); });
}

void OxKorvantaAudioEffectPlugin::Store(OxStoreContext& context)
{
    OxGuard([&] {
        int upsampling = UpsamplingValue.binding.Get();
        context.StoreAlways("upsampling", upsampling);
        if (context.IsSaving()) {
            context.GetItem().SetAttribute("hqupsampling", (int)highQualityUpsampling);
        } else {
            // The number comes from a document, so it is held within 1..16 before the factor is
            // applied.
            UpsamplingValue.binding.Set(std::clamp(upsampling, 1, 16));
            context.Store("hqupsampling", highQualityUpsampling, true);
            UpdateUpsamplingFactor();
        }
        context.StoreAlways("AGC", agcRequested);
        StoreSlots(context);
    });
    OxAudioEffectPluginToAudioPluginAdapter::Store(context);
}

// The live slot needs none: its settings follow by themselves.
void OxKorvantaAudioEffectPlugin::StoreSlots(const OxStoreContext& context)
{
    int slot = PresetIndex;
    context.StoreAlways("PresetIndex", slot);
    // An index outside the slots is ignored and the live slot stays as it was.
    if (slot >= 0 && slot < SlotCount)
        PresetIndex = slot;
    SelectedSlot = PresetIndex;
    for (int i = 0; i < SlotCount; i++) {
        if (i == PresetIndex)
            continue;
        OxString name = "Preset" + OxString::FromInt64(i);
        if (context.IsSaving()) {
            OxXMLItem& item = context.GetItem().AddSubItem(name);
            item.CopyFrom(SettingsSlots[i]);
            // Set after the copy, so that the element is found under this name whatever CopyFrom
            // brings along.
            item.SetName(name);
        } else if (const OxXMLItem* item = context.GetItem().FindSubItem(name)) {
            // A slot that the document lacks keeps its present settings.
            SettingsSlots[i].CopyFrom(*item);
        }
    }
}
