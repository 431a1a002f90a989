/*
 * Keeps eight slots of settings, one of them live, and saves them with upsampling and gain
 * compensation in the plug-in's state. The live settings are those of the plug-in itself; the
 * other slots rest as XML items, or fall back on initialSettings while they are empty. SwitchBack
 * sets selectedSlot and calls OnChangePreset, whereas a program change from the host waits in
 * requestedSlot until FinishPresetStep does the same. Initialize has to come before any switching,
 * since it captures what empty slots stand for.
 */
#include "korvanta/KorvantaAudioEffectPlugin.h"

#include "hosts/HostedEditor.h"
#include "korvanta/Header.h"
#include "modulation/Settings.h"

#include <algorithm>

static constexpr const char* ClipboardFormat = "OxAudioPluginSettings";

OxKorvantaAudioEffectPlugin::OxKorvantaAudioEffectPlugin()
{
    defaultEditorMode = OxEditorMode::Buttons;
    // Read once per instance, so a later change of the mode doesn't reorder the parameters of a
    // running one.
    sortGroups = GetAutomationCompatibilityMode();
    upsamplingValue.format = "{0}x";
    editorModeChanged.AddHandler(this, &OxKorvantaAudioEffectPlugin::OnEditorModeChanged);
}

OxKorvantaAudioEffectPlugin::~OxKorvantaAudioEffectPlugin()
{
    EndPresetChanges();
    // Here virtual calls still reach the overrides of this class; in the destructor of the base
    // they no longer would.
    DestroyEditor();
}

void OxKorvantaAudioEffectPlugin::Initialize(const OxString& productName, const OxString& makerName,
                                             OxPluginFunction entry, int editorWidth, int editorHeight)
{
    OxAudioEffectPluginToAudioPluginAdapter::Initialize(productName, makerName, entry, editorWidth,
                                                        editorHeight);
    OxGuard([this] {
        presetIndex = selectedSlot = 0;
        previousSlot = None;
        for (OxOwnedPointer<OxXMLItem>& slot : slots) // of default settings
            slot.Release();
        StoreSettings({true, initialSettings});
    });
}

void OxKorvantaAudioEffectPlugin::ProcessProgramChange(int offset, double position, int channel, int program)
{
    OxAudioEffectPluginToAudioPluginAdapter::ProcessProgramChange(offset, position, channel, program);
    // Programs beyond the last slot wrap around: program 10 gives 10 % 8 = 2, slot C. The number
    // is set before the request, so that the step finds it.
    requestedSlot = program % SlotCount;
    RequestPresetChange(0);
}

bool OxKorvantaAudioEffectPlugin::FinishPresetStep()
{
    bool changed = OxAudioEffectPluginToAudioPluginAdapter::FinishPresetStep();
    // Taking the number also clears it, so a request is served once. Of several requests before a
    // step, the last one wins.
    int slot = requestedSlot.exchange(None);
    if (slot == None || slot == presetIndex)
        return changed;
    OxEditorAccess windowsHeld; // they show what the load replaces
    selectedSlot = slot;
    OnChangePreset();
    return true;
}

void OxKorvantaAudioEffectPlugin::StoreLiveSlot()
{
    // The slot may still be empty, so it needs an item of its own before anything can be saved
    // into it.
    slots[presetIndex].Set(new OxXMLItem);
    StoreSettings({true, *slots[presetIndex]});
}

void OxKorvantaAudioEffectPlugin::OnChangePreset()
{
    if (presetIndex == selectedSlot)
        return;
    OxGuard([this] {
        OxXMLItem settings;
        {
            OxLocker editorHeld(editorLock);
            // Has to precede the change of presetIndex, which decides where the live settings are
            // put.
            StoreLiveSlot();
            previousSlot = presetIndex;
            presetIndex = selectedSlot;
            settings.CopyFrom(GetSlot(presetIndex));
        }
        // Loads from a copy, so the lock isn't held meanwhile.
        StoreSettings({false, settings});
        SendAllParameterValues();
    });
}

void OxKorvantaAudioEffectPlugin::SwitchBack()
{
    // Without a previous slot, A goes to B, B to A, and any other slot to B. As OnChangePreset
    // notes the slot it leaves, repeated calls alternate between two slots.
    selectedSlot = previousSlot != None ? previousSlot : presetIndex == 1 ? 0 : 1;
    OnChangePreset();
}

void OxKorvantaAudioEffectPlugin::RandomizeSettings(double amount, bool fromPresets)
{
    bool movesMultiParameters = !ActivePresets.Entries.IsEmpty() && !ActivePresets.Edit;
    auto draw = [=](OxAudioEffectPluginToAudioPluginAdapter& plugin) {
        if (movesMultiParameters)
            plugin.GenerateRandomSettingsForMultiParameters(amount);
        else
            plugin.GenerateRandomSettings(amount, fromPresets);
    };
    // True just for a full draw: an amount of 0.3, or moving the multi-parameters, gives false.
    DrawSettings(draw, amount >= 1 && !movesMultiParameters);
}

void OxKorvantaAudioEffectPlugin::CopySettings()
{
    OxStoreContext context(ClipboardFormat);
    StoreSettings(context);
    OxGuard([&] { OxCopySettings(ClipboardFormat, context.GetRoot()); });
}

void OxKorvantaAudioEffectPlugin::PasteSettings()
{
    OxGuard([this] {
        OxStoreContext context;
        OxPasteSettings(ClipboardFormat, context.GetRoot());
        StoreSettings(context);
        SendAllParameterValues();
    });
}

void OxKorvantaAudioEffectPlugin::UpdateUpsamplingFactor()
{
    OxGuard([this] { SetUpsamplingFactor(upsamplingValue.binding.Get()); });
}

void OxKorvantaAudioEffectPlugin::Store(OxStoreContext& context)
{
    OxGuard([&] {
        int upsampling = upsamplingValue.binding.Get();
        context.StoreAlways("upsampling", upsampling);
        if (context.IsSaving()) {
            context.GetItem().SetAttribute("hqupsampling", (int)highQualityUpsampling);
        } else {
            // A stored 64 becomes 16 and a stored 0 becomes 1, the range of upsamplingValue.
            upsamplingValue.binding.Set(std::clamp(upsampling, 1, 16));
            context.Store("hqupsampling", highQualityUpsampling, true);
            UpdateUpsamplingFactor();
        }
        bool compensates = agcRequested;
        context.StoreAlways("AGC", compensates);
        if (compensates != agcRequested)
            SetGainCompensation(compensates);
        StoreSlots(context);
    });
    OxAudioEffectPluginToAudioPluginAdapter::Store(context);
}

// The live slot needs none: its settings follow by themselves.
void OxKorvantaAudioEffectPlugin::StoreSlots(const OxStoreContext& context)
{
    OxLocker editorHeld(editorLock);
    int slot = presetIndex;
    context.StoreAlways("PresetIndex", slot);
    // An index out of range, such as 9, would reach past the array, so the present slot stays
    // live.
    if (slot >= 0 && slot < SlotCount)
        presetIndex = slot;
    selectedSlot = presetIndex;
    if (!context.IsSaving())
        previousSlot = None;
    for (int i = 0; i < SlotCount; i++) {
        if (i == presetIndex)
            continue;
        OxString name = "Preset" + OxString::FromInt64(i);
        if (context.IsSaving()) {
            OxXMLItem& item = context.GetItem().AddSubItem(name);
            item.CopyFrom(GetSlot(i));
            item.SetName(name);
        } else if (OxXMLItem* item = context.GetItem().FindSubItem(name)) {
            slots[i].Set(item->Unlink()); // nobody reads it there again
        }
    }
}
