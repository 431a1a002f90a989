/*
 * Saves and loads the plug-in's settings through Store functions that work in both directions,
 * told apart by IsSaving. The host's state adds some values of its own and then goes through
 * StoreSettings, which presets use directly. Saving the settings holds only stateLock, while loads
 * and random changes run inside ChangeSettings under three locks and set up the processing before
 * these are released. Where SendAllParameterValues follows, the locks are already free.
 */
#include "core/File.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"

using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

namespace
{
// In the layout of StateVersion this is 5 << 16 | 3 << 8, so version 5.3.
constexpr int OldestVersion = 0x50300;

// Elements "{prefix}{index}" of those objects that move something; the others are reset by a load.
template <class Objects, class Store, class Reset>
void StoreArray(const OxStoreContext& context, const char* prefix, Objects& objects, Store store, Reset reset)
{
    for (auto& object : objects) {
        OxXMLItem& item = context.GetItem();
        OxString name = OxString(prefix) + OxString::FromInt64(object.Index);
        // Saving goes by the target, loading by the element. When only the LFO with index 2 has a
        // target, LFO2 is the one element written, and loading it resets the other modulators.
        bool exists = context.IsSaving() ? object.HasAssignedTarget() : item.HasSubItem(name);
        // An object without a target must also lose its element: the item may still hold one from
        // an earlier save, and a load would bring it back.
        if (exists)
            store(object, context.GetSubContext(name));
        else if (context.IsSaving())
            item.RemoveSubItems(name);
        else
            reset(object);
    }
}
} // namespace

// The host's state

void Adapter::Store(OxStoreContext& context)
{
    // The host's settings come first, so that the requested channel mode is already read when a
    // load of the settings sets up the processing.
    OxGuard("OxAudioEffectPluginToAudioPluginAdapter::Store", [&] { StoreHostSettings(context); });
    StoreSettings(context);
}

void Adapter::StoreHostSettings(const OxStoreContext& context)
{
    // Set before the read, so that a state without a Version counts as the oldest one.
    if (!context.IsSaving())
        processingState.version = OldestVersion;
    context.StoreAlways("Version", processingState.version);
    StoreChannelMode(context);
    context.Store("ControllersEnabled", Controllers.ControllersEnabled, false);
    context.Store("NoteControllersEnabled", Controllers.NoteControllersEnabled, false);
    OxStoreContext presetController = context.GetSubContext("PreviousNextPresetController");
    presetController.Store("Enabled", PresetController.Enabled, false);
    presetController.Store("Controller", PresetController.Controller, 0);
    presetController.Store("Channel", PresetController.Channel, 0);
    context.Store("Bypass", bypass, false);
    // The default here is 256, though a new instance starts with 32. Another default would change
    // what a state without this value means.
    context.Store("MaxLFOBlockSize", MaxLFOBlockSize, 256);
}

void Adapter::StoreChannelMode(const OxStoreContext& context)
{
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving())
        item.SetAttribute("ChannelMode", OxEnumIdentifierFromIndex<OxChannelMode>(requestedChannelMode));
    else if (item.HasAttribute("ChannelMode"))
        requestedChannelMode = OxChannelMode::Parse(item.GetAttribute());

    if (requestedChannelMode == OxChannelMode::Surround) {
        OxString selection = item.GetAttribute("SurroundChannelsEnable");
        if (context.IsSaving())
            selection.SetEmpty();
        // One character for each channel, where 0 is off and anything else is on. Loading "101"
        // switches channels 0 to 2 on, off and on; channels beyond the end of the text keep their
        // selection.
        for (int i = 0; i < channelStride; i++) {
            if (context.IsSaving())
                selection += surroundSelection[i] ? "1" : "0";
            else if (i < selection.GetLength())
                surroundSelection[i] = selection[i] != '0';
        }
        if (context.IsSaving())
            item.SetAttribute("SurroundChannelsEnable", selection);
    }
    // Comes after ChannelMode and so overrides it when a state has both.
    if (!context.IsSaving() && item.HasAttribute("EnableSurroundProcessing"))
        requestedChannelMode =
            item.GetAttribute().ToInt64() ? OxChannelMode::Surround : OxChannelMode::LeftRight;
    // Surround needs more than two channels per bus, whatever was requested.
    if (requestedChannelMode == OxChannelMode::Surround && channelsPerBus <= 2)
        requestedChannelMode = OxChannelMode::LeftRight;
}

// Settings

template <class Function>
void Adapter::ChangeSettings(const char* label, Function change)
{
    {
        // RefreshParameterIndices takes these locks in the same order. Another order in one of
        // them could make two threads wait for each other forever.
        OxLocker processing(processingLock), editorHeld(editorLock), state(stateLock);
        OxGuard(label, change);
        RestartInterpolation();
        SetUpProcessing();
    }
    FinishSetup();
    view->Actualise();
}

void Adapter::StoreSettings(const OxStoreContext& context)
{
    constexpr const char* label = "OxAudioEffectPluginToAudioPluginAdapter::StoreSettings";
    if (!context.IsSaving())
        return ChangeSettings(label, [&] { StoreAll(context); });
    OxGuard(label, [&] {
        OxLocker state(stateLock); // a block waits for the moment that this takes
        StoreAll(context);
    });
}

// Takes no locks itself: the caller holds stateLock for saving, and all locks of ChangeSettings
// for loading. Without an effect, the modulators and the rest are stored all the same.
void Adapter::StoreAll(const OxStoreContext& context)
{
    if (effect && context.IsSaving())
        effect->StoreSettings(context.GetItem());
    else if (effect)
        effect->LoadSettings(context.GetItem());
    StoreLFO(context.GetSubContext("LFOs"));
    Controllers.StoreControllers(context);
    StoreMultiParameters(context.GetSubContext("MultiParameters"));
    ActivePresets.Store(context);
    Presets.StoreCurrentPresetIndex(context);
}

void Adapter::StoreLFO(const OxStoreContext& context)
{
    StoreArray(
        context, "LFO", Modulators,
        [](OxLFO& modulator, const OxStoreContext& item) { modulator.Store(item, false, true); },
        [](OxLFO& modulator) { modulator.InitializeParameters(); });
    context.Store("Enabled", Modulators.Enabled, true);
}

void Adapter::StoreMultiParameters(const OxStoreContext& context)
{
    StoreArray(
        context, "MultiParameter", MultiParameters,
        [](OxMultiParameter& multiParameter, const OxStoreContext& item) { multiParameter.Store(item); },
        [](OxMultiParameter& multiParameter) { multiParameter.Reset(); });
}

// Presets

bool Adapter::StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName)
{
    // Asked before anything is written, so a refusal leaves the preset without new settings.
    if (!OxAskNewPresetName(preset, presetCount, parent, keepName))
        return false;
    StoreSettings({true, preset});
    return true;
}

bool Adapter::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    StoreSettings({false, preset});
    SendAllParameterValues();
    return true;
}

void Adapter::LoadActivePresetList(bool select)
{
    OxString path = OxFile::CombinePath(OxFile::GetSystemPath(OxFile::UserData), name + "presets.active");
    ActivePresets.LoadList(path);
    // Initialize selects the first preset only when no default settings were loaded, since it
    // would replace them.
    if (!select)
        return;
    ActivePresets.Edit = false;
    ActivePresets.Current = 0;
    LoadActivePreset();
}

void Adapter::LoadActivePreset()
{
    OxGuard("LoadActivePreset", [this] {
        // Loading the settings also runs ActivePresets.Store, which may change Current and sets
        // Edit when the preset has no ActivePreset element. Both are therefore put right after the
        // load.
        int current = ActivePresets.Current;
        OxXMLItem settings;
        if (!ActivePresets.LoadSettings(settings))
            return;
        StoreSettings({false, settings});
        Controllers.AssignMultiParameterControllers(MultiParameters);
        ActivePresets.Current = current;
        ActivePresets.Edit = false;
        view->Actualise();
    });
}

// Random settings

void Adapter::GenerateRandomSettings(double amount)
{
    ChangeSettings("OxAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettings", [&] {
        for (AutomationAdapter* group : GetAutomationAdapters())
            group->Randomize(amount);
        // An amount of 0.3, for instance, varies the parameter groups but leaves the modulators
        // alone.
        if (amount >= 1)
            Modulators.RandomizeOrDisableModulators();
    });
}

int Adapter::GenerateRandomSettingsSmart()
{
    OxXMLItem settings;
    int count = Presets.MixRandomPresets(settings);
    // Without a mix nothing has been touched yet, so the present settings stay.
    if (!count)
        return 0;
    ChangeSettings("OxAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsSmart", [&] {
        // StoreAll reads a preset index as well, but the mix is no preset of its own, so the
        // present index is kept.
        int current = Presets.currentPreset;
        // Called directly, because StoreSettings would enter ChangeSettings a second time while
        // its locks are held.
        StoreAll({false, settings});
        Presets.currentPreset = current;
        if (effect) {
            effect->RandomizePresets();
            effect->RandomizePresetsSmart();
        }
        Modulators.RandomizeOrDisableModulators();
    });
    SendAllParameterValues();
    return count;
}

void Adapter::GenerateRandomSettingsForMultiParameters(double amount)
{
    ChangeSettings("OxAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsForMultiParameters", [&] {
        for (OxMultiParameter& multiParameter : MultiParameters) {
            // Multiparameters without a name are left out and keep their value.
            if (multiParameter.Name.IsEmpty())
                continue;
            // The new value alone moves nothing; ApplyValue carries it on to the targets.
            multiParameter.Value.Randomize(true, amount);
            multiParameter.ApplyValue();
        }
    });
    SendAllParameterValues();
}
