/*
 * Saves and loads all settings as XML, and builds presets, random settings and their undo on that.
 * Store handles the host's state: its own settings, then StoreSettings, then the idle parameters.
 * Every load of settings passes through ChangeSettings, which holds all three locks until effect
 * and modulation are set up again, whereas saving takes the state lock part by part. Preset and
 * random loads then report the new values with SendAllParameterValues.
 */
#include "core/File.h"
#include "core/Random.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/Rehearsal.h"
#include "plugin/parameters/ParameterADSR.h"

#include <algorithm>

using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

namespace {
constexpr int OldestVersion = 0x50300;

// Elements "{prefix}{index}" of the objects that aren't as new; the others are reset by a load.
template <class Objects, class Store, class Reset>
void StoreArray(const OxStoreContext& context, OxLock& lock, const char* prefix, Objects& objects,
                const OxXMLItem& untouched, Store store, Reset reset)
{
    OxXMLItem& item = context.GetItem();
    for (auto& object : objects) {
        // Taken anew for each object, so that while saving a block can come in between.
        OxLocker locker(lock);
        OxString name = OxString(prefix) + OxString::FromInt64(object.Index);
        if (context.IsSaving()) {
            // Otherwise saving twice into the same item would leave two elements of one name.
            item.RemoveSubItems(name);
            OxXMLItem& element = item.AppendSubItem(name);
            store(object, {true, element});
            // What equals a new object isn't kept. This relies on reset giving the same contents
            // as untouched, since a load uses reset in its place.
            if (element.HasSameContents(untouched))
                element.Delete();
        } else if (OxXMLItem* element = item.FindSubItem(name)) {
            store(object, {false, *element});
        } else {
            // A missing element stands for an untouched object. Left alone, the object would keep
            // what it had before the load.
            reset(object);
        }
    }
}
} // namespace

// The host's state

void Adapter::Store(OxStoreContext& context)
{
    if (!context.IsSaving())
        stateCount++;
    OxGuard([&] {
        OxLocker state(stateLock); // blocks work with them
        StoreHostSettings(context);
    });
    StoreSettings(context);
    // Only after the settings are in, and before the idle parameters are set.
    if (!context.IsSaving() && !IsSetUp())
        InitProcessing();
    // Has to come after StoreSettings: which parameters are idle depends on the target counts and
    // switches that it has just loaded.
    if (effect) // else there are none
        StoreIdleParameters(context.GetSubContext("IdleParameters"));
}

// What the host has automated, and no other element holds because it has no effect now
template <class Visit>
void Adapter::VisitIdleParameters(Visit visit)
{
    // Loading compares names in the order of these visits, so the order has to be the same as when
    // the state was saved.
    auto visitAll = [&](std::initializer_list<OxParameterInfo*> infos) {
        for (OxParameterInfo* info : infos)
            visit(info->CustomParameter->firstIndex);
    };
    auto visitSettings = [&](auto& container) {
        // From the first target not in use up to the last that has parameters: with 2 targets in
        // use and 4 automated, those are targets 2 and 3.
        for (int target = container.Targets.GetCount(); target < container.AutomatedTargets; target++)
            for (int setting = 0; setting < container.SettingCount; setting++)
                visitAll({&container.GetSetting(target, setting)});
    };
    for (OxLFO& modulator : Modulators) {
        visitSettings(modulator);
        visitAll({&modulator.AutomatedValue});
        visit(envelopeParameters[modulator.Index]->firstIndex + ParameterADSR::Reserved);
    }
    for (OxMultiParameter& multiParameter : MultiParameters)
        visitSettings(multiParameter);
    // The values of an enabled controller are left out here. Its switch isn't visited in either
    // case.
    for (OxController& record : Controllers.Controllers)
        if (!record.Enabled.Switch.Value)
            visitAll({&record.Value, &record.MaxValue, &record.Range, &record.Invert});
    for (OxNoteController& record : Controllers.NoteControllers)
        if (!record.Enabled.Switch.Value)
            visitAll({&record.Value, &record.MaxValue});
    visitAll({&presetTriggers[0], &presetTriggers[1]});
}

void Adapter::StoreIdleParameters(const OxStoreContext& context)
{
    OxLocker locker(stateLock);
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving()) {
        item.RemoveAllSubItems();
        VisitIdleParameters([&](int index) {
            // Defaults aren't written; a load puts them back for each parameter without an
            // element.
            if (GetParameter(index) == GetParameterDefaultValue(index))
                return;
            OxXMLItem& element = item.AppendSubItem("Parameter");
            element.SetAttribute("Name", GetParameterID(index));
            element.SetAttribute("Value", GetParameter(index));
        });
        return;
    }
    // Walks elements and parameters side by side. With A and C stored out of A, B and C: A matches
    // and the iterator moves on to C; at B the name differs, so B gets its default and the element
    // waits; then C matches. An element that is never matched would hold up all that follow it.
    OxXMLItemIterator elements(item, "Parameter"); // in the same order
    OxXMLItem* element = elements.Next();
    VisitIdleParameters([&](int index) {
        bool isStored = element && element->GetAttribute("Name") == GetParameterID(index);
        double value = isStored ? element->GetAttribute("Value").ToDouble() : GetParameterDefaultValue(index);
        SetParameter(index, std::clamp(value, 0.0, 1.0), true);
        if (isStored)
            element = elements.Next();
    });
    // Otherwise a trigger stored at 0.9 could look as if it had just crossed two thirds, and the
    // load would be followed by a change of preset.
    for (OxParameterInfo& trigger : presetTriggers) // nobody has moved them
        trigger.Float.PreviousValue = trigger.Float.Value;
}

void Adapter::StoreHostSettings(const OxStoreContext& context)
{
    // Reset before a load, so that the version of an earlier state doesn't linger.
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
    context.Store("MaxLFOBlockSize", MaxLFOBlockSize, 256);
}

void Adapter::StoreChannelMode(const OxStoreContext& context)
{
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving())
        item.SetAttribute("ChannelMode", OxEnumIdentifierFromIndex<OxChannelMode>(requestedChannelMode));
    else if (const OxString* text = item.FindAttribute("ChannelMode"))
        requestedChannelMode = OxChannelMode::Parse(*text);

    // One digit for each channel: with only the first two of four selected, "1100". On loading,
    // anything but 0 selects, and channels beyond the end of the text keep their selection.
    if (requestedChannelMode == OxChannelMode::Surround) {
        OxString selection = item.GetAttribute("SurroundChannelsEnable");
        if (context.IsSaving())
            selection.SetEmpty();
        for (int i = 0; i < channelStride; i++) {
            if (context.IsSaving())
                selection += surroundSelection[i] ? "1" : "0";
            else if (i < selection.GetLength())
                surroundSelection[i] = selection[i] != '0';
        }
        if (context.IsSaving())
            item.SetAttribute("SurroundChannelsEnable", selection);
    }
    // If present, this attribute overrules ChannelMode on loading: 0 means LeftRight, any other
    // number Surround.
    if (const OxString* text = item.FindAttribute("EnableSurroundProcessing"); text && !context.IsSaving())
        requestedChannelMode = text->ToInt64() ? OxChannelMode::Surround : OxChannelMode::LeftRight;
    // Comes after both attributes, so that it holds whichever of them has set the mode. Surround
    // needs more than two channels on a bus.
    if (requestedChannelMode == OxChannelMode::Surround && channelsPerBus <= 2)
        requestedChannelMode = OxChannelMode::LeftRight;
}

// Settings

Adapter::Untouched::Untouched(Adapter& newPlugin)
{
    // The arguments have to be those that StoreLFO uses, or the contents would never be the same.
    newPlugin.Modulators[0].Store({true, modulator}, false, true);
    newPlugin.MultiParameters[0].Store({true, multiParameter});
}

const Adapter::Untouched& Adapter::GetUntouched()
{
    // Made once, by the first caller, and shared by all instances. So that caller must not have
    // changed its first modulator or multiparameter yet.
    static const Untouched untouched(*this);
    return untouched;
}

template <class Function>
void Adapter::ChangeSettings(Function change)
{
    {
        // Held during the whole change, so no block meets half of it, and MIDI events that come
        // meanwhile are dropped. StoreAll takes the state lock again within, so this lock has to
        // allow that to the same thread.
        OxLocker processing(processingLock), editorHeld(editorLock), state(stateLock);
        isChangingSettings = true;
        OxGuard(change);
        isChangingSettings = false;
        // These steps still belong under the locks: the next block has to find effect and
        // modulation set up for the new values.
        RestartInterpolation();
        UpdateProcessing();
        OxGuard([this] { SetUpModulation(); });
    }
    RefreshView(OxModulationView::Settings);
}

void Adapter::StoreSettings(const OxStoreContext& context)
{
    if (!context.IsSaving())
        return ChangeSettings([&] {
            loadCount++;
            StoreAll(context);
        });
    OxGuard([&] {
        OxLocker editorHeld(editorLock); // nobody loads others in the meantime
        StoreAll(context);
    });
}

void Adapter::ReadParameterValues(OxXMLItem* const* settings, int count, OxList<double>* values)
{
    OxXMLItem present;
    // The reader begins with the present settings, so what a stored one doesn't touch isn't simply
    // that of a new plug-in.
    StoreSettings({true, present});
    std::unique_ptr<Adapter> reader = CreateAnother(); // what sounds goes on
    reader->StoreSettings({false, present});
    for (int i = 0; i < count; i++) {
        reader->StoreSettings({false, *settings[i]});
        reader->Modulators.RestoreEnabledModulatorTargets();
        // Counts by this plug-in and reads from the other, which works because both have the same
        // parameters in the same order. Values are appended, so a list has to come empty if its
        // places are to be the parameter indices.
        for (int parameter = 0; parameter < GetParameterCount(); parameter++)
            values[i].Add(reader->GetParameter(parameter));
    }
}

// While this saves, a block waits for one part at most.
void Adapter::StoreAll(const OxStoreContext& context)
{
    {
        // The braces release the lock after each part. On a load this makes no difference, as
        // ChangeSettings holds it all the time.
        OxLocker state(stateLock);
        if (effect && context.IsSaving())
            effect->StoreSettings(context.GetItem());
        else if (effect)
            effect->LoadSettings(context.GetItem());
    }
    StoreLFO(context.GetSubContext("LFOs"));
    {
        OxLocker state(stateLock);
        Controllers.StoreControllers(context);
    }
    StoreMultiParameters(context.GetSubContext("MultiParameters"));
    OxLocker state(stateLock);
    ActivePresets.Store(context);
    Presets.StoreCurrentPresetIndex(context);
}

void Adapter::StoreLFO(const OxStoreContext& context)
{
    StoreArray(
        context, stateLock, "LFO", Modulators, untouched.modulator,
        [](OxLFO& modulator, const OxStoreContext& item) { modulator.Store(item, false, true); },
        [](OxLFO& modulator) { modulator.InitializeParameters(); });
    // Stored after the single modulators. Loaded as off, it makes the target values be forgotten
    // once all elements are read.
    context.Store("Enabled", Modulators.Enabled, true);
    if (!context.IsSaving() && !Modulators.Enabled)
        Modulators.ForgetTargetValues();
}

void Adapter::StoreMultiParameters(const OxStoreContext& context)
{
    StoreArray(
        context, stateLock, "MultiParameter", MultiParameters, untouched.multiParameter,
        [](OxMultiParameter& multiParameter, const OxStoreContext& item) { multiParameter.Store(item); },
        [](OxMultiParameter& multiParameter) { multiParameter.Reset(); });
}

// Presets

bool Adapter::StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName)
{
    // If no name is given, nothing is saved.
    if (!OxAskNewPresetName(preset, presetCount, parent, keepName))
        return false;
    StoreSettings({true, preset});
    return true;
}

bool Adapter::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    // The host hears of the values only after the load, when the locks are free again.
    StoreSettings({false, preset});
    SendAllParameterValues();
    return true;
}

void Adapter::LoadActivePresetList(bool select)
{
    OxString path = OxFile::CombinePath(OxFile::GetSystemPath(OxFile::UserData), name + "presets.active");
    ActivePresets.LoadList(path);
    if (!select)
        return;
    // With select, the list starts at its first entry, and that one is loaded at once. Without it,
    // the sound stays as it is.
    ActivePresets.Edit = false;
    ActivePresets.Current = 0;
    LoadActivePreset();
}

void Adapter::LoadActivePreset()
{
    OxGuard([this] {
        // The settings bring an ActivePresets state of their own, which StoreAll loads. So the
        // position in the list is remembered here and put back afterwards.
        int current = ActivePresets.Current;
        OxXMLItem settings;
        if (!ActivePresets.LoadSettings(settings))
            return;
        StoreSettings({false, settings});
        // After the load, which has replaced the controllers.
        Controllers.AssignMultiParameterControllers(MultiParameters);
        ActivePresets.Current = current;
        ActivePresets.Edit = false;
        SendAllParameterValues();
        RefreshView(OxModulationView::Settings);
    });
}

// Random settings

std::unique_ptr<Adapter> Adapter::CreateAnother() const
{
    // Has the same effect, if one is hosted, but settings and locks of its own, so loads into it
    // don't hold up this one.
    auto plugin = std::make_unique<Adapter>();
    plugin->Initialize(name, vendor, host ? host->entry : nullptr, 0, 0);
    return plugin;
}

void Adapter::DrawSettings(const std::function<void(Adapter&)>& draw, bool adjustsGain)
{
    HostPause pause(*this);
    randomUndoSettings.Clear();
    // Taken before anything changes, together with the slot, because the undo is valid only there.
    StoreSettings({true, randomUndoSettings});
    randomUndoSlot = GetSlotNumber();
    OxXMLItem settings;
    // The drawing happens in the rehearsal's plug-in. This one changes once, when the finished
    // result is loaded.
    OxRehearsal(*this, adjustsGain).Draw(draw).StoreSettings({true, settings});
    StoreSettings({false, settings});
    SendAllParameterValues();
}

void Adapter::UndoRandomSettings()
{
    // In another slot these settings would overwrite something they don't belong to.
    if (randomUndoSlot != GetSlotNumber())
        return;
    // Makes a second undo do nothing.
    randomUndoSlot = -1;
    StoreSettings({false, randomUndoSettings});
    SendAllParameterValues();
}

void Adapter::DrawGroup(int firstParameter)
{
    // Works for both plug-ins, as the index of a parameter means the same in each. It needs an
    // effect.
    auto getPresets = [=](Adapter& plugin) -> OxPresetManagerBase& {
        return *plugin.effect->parameters.Descriptors[firstParameter].PresetManager;
    };
    OxRehearsal rehearsal(*this, false);
    // The qualified name calls the function of the base class, even where a derived manager
    // overrides it.
    Adapter& drawn = rehearsal.Draw(
        [&](Adapter& plugin) { getPresets(plugin).OxPresetManagerBase::RandomizeUsingPresets(); });
    OxXMLItem settings;
    // Only this group is taken over from the drawn plug-in; whatever else differs there is left
    // behind.
    drawn.effect->StoreParameterGroup(firstParameter, settings);
    getPresets(*this).LoadSettings(settings, getPresets(*this).refreshControl);
}

void Adapter::GenerateRandomSettings(double amount, bool fromPresets)
{
    int presetCount = fromPresets ? GenerateRandomSettingsSmart() : 0;
    // A mix of presets is kept in all but about one of presetCount cases: with 4 presets, a
    // remainder of 0 comes up about once in four, and then the parameters are randomized on top.
    // With 1 the remainder is always 0, and with no presets the draw is skipped, so both go on.
    if (presetCount && OxGetRandom().Next() % presetCount)
        return;
    ChangeSettings([&] {
        Modulators.RestoreEnabledModulatorTargets();
        IsMorphing = amount < 1; // else a slight change of a multiparameter may lead its targets far away
        for (AutomationAdapter* group : GetAutomationAdapters())
            group->Randomize(amount);
        IsMorphing = false;
    });
    // A smaller amount only varies the parameters and leaves the choice of modulators alone.
    if (amount >= 1)
        Modulators.RandomizeOrDisableModulators(); // reads presets, so not under the locks
    SendAllParameterValues();
}

int Adapter::GenerateRandomSettingsSmart()
{
    OxXMLItem settings;
    int count = Presets.MixRandomPresets(settings);
    if (!count)
        return 0;
    OxPresetMixes mixes;
    if (effect) {
        // Reads the presets before the locks are taken; only mixes.Load below runs under them.
        effect->RandomizePresets(mixes);
        effect->RandomizePresetsSmart(mixes);
    }
    ChangeSettings([&] {
        // StoreAll also loads a preset index from the mix, so the present one is put back
        // afterwards. It is called directly because ChangeSettings is already at work here.
        int current = Presets.currentPreset;
        StoreAll({false, settings});
        Modulators.ForgetTargetValues(); // those are of several patches
        Presets.currentPreset = current;
        mixes.Load();
    });
    Modulators.RandomizeOrDisableModulators();
    SendAllParameterValues();
    return count;
}

void Adapter::GenerateRandomSettingsForMultiParameters(double amount)
{
    ChangeSettings([&] {
        for (OxMultiParameter& multiParameter : MultiParameters) {
            // A multiparameter without a name keeps its value, and so do its targets.
            if (multiParameter.Name.IsEmpty())
                continue;
            multiParameter.Value.Randomize(true, amount);
            multiParameter.ApplyValue();
        }
    });
    SendAllParameterValues();
}
