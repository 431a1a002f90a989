/*
 * Carries out the opcodes that all inner plug-ins share and sends notices back through the
 * callback given by Connect. Parameter changes arrive with their index and lead to Update where
 * the descriptor asks for it; SetUpdatePending puts that off until UpdateIfNeeded. Randomizing
 * draws parameters and presets, and then updates once for all of them.
 */
#include "plugin/inner/Plugin.h"

#include "core/Random.h"
#include "core/Rounding.h"
#include "plugin/midi/MIDIProcessor.h"
#include "presets/PresetManagerBase.h"

OxPluginCallData::~OxPluginCallData()
{
    // Plain values, among them pointers to the caller's objects, are left alone. A slot marked as
    // owned must hold an OxObject pointer, as it is deleted through that type.
    for (const Slot& slot : slots)
        if (slot.kind == OwnedObject)
            delete reinterpret_cast<OxObject*>(slot.value);
}

intptr_t OxPlugin::Dispatch(int opcode, OxPluginCallData& data)
{
    switch (opcode) {
    case ConnectCode:
        return (intptr_t)Connect(data.GetPointer<void>(0), (OxPluginFunction)data[1]);
    case DestroyCode:
        lockRef->Lock(); // a block may still run
        lockRef->Unlock();
        delete this;
        return 0;
    case GetParameterTableCode:
        return (intptr_t)&parameters;
    case InitializeCode:
        Initialize();
        return 0;
    case ParameterChangeCode: {
        int index = (int)data[0];
        OnParameterChange(index);
        // An index outside the table has no flags to ask, so it leads to a full Update.
        bool exists = index >= 0 && index < parameters.DescriptorCount;
        if (!exists || parameters.Descriptors[index].Has(OxParameterInfo::NeedsUpdate))
            Update();
        return 0;
    }
    case CreateEditorCode:
        CreateEditor(*data.GetPointer<OxPluginEditorAreas>(0));
        return 0;
    case DestroyEditorCode:
        DestroyEditor();
        return 0;
    case StoreSettingsCode:
        return StoreSettings(*data.GetPointer<OxXMLItem>(0));
    case LoadSettingsCode:
        return LoadSettings(*data.GetPointer<OxXMLItem>(0));
    case ResetCode:
        Reset();
        return 0;
    case RandomizeCode:
        return Randomize(*data.GetPointer<double>(0));
    }
    return -1;
}

void* OxPlugin::Connect(void* userData, OxPluginFunction callback)
{
    hostUserData = userData;
    hostCallback = callback;
    // The caller keeps this pointer as the instance for its later calls.
    return this;
}

void OxPlugin::ResetEditValues()
{
    for (int i = 0; i < parameters.DescriptorCount; i++)
        parameters.Descriptors[i].EndGlide();
}

void OxPlugin::UpdateIfNeeded()
{
    // The flag is cleared before Update runs, so a change that comes in meanwhile sets it again
    // and gets an Update of its own next time.
    if (updatePending.exchange(false))
        Update();
}

intptr_t OxPlugin::CallPluginCallback(int code, OxPluginCallData& data)
{
    return hostCallback ? hostCallback(hostUserData, code, &data) : -1;
}

void OxPlugin::NotifyParameterChanged(int index)
{
    OxPluginCallData data(index);
    CallPluginCallback(ParameterChanged, data);
}

void OxPlugin::NotifyParametersChanged()
{
    OxPluginCallData data;
    CallPluginCallback(ParametersChanged, data);
}

bool OxPlugin::IsInUse(int index) const
{
    const OxParameterInfo* info = parameters.Descriptors + index;
    if (!info->Has(OxParameterInfo::InUse) || info->Has(OxParameterInfo::HiddenFromPanel))
        return false;
    const OxParameterInfo* group = info;
    // Walks back to the head of the parameter's group: with a head at 4, parameter 6 goes by way
    // of 5 to 4. A switched-off group silences its members but not its head, and a group without a
    // switch counts as on.
    while (group > parameters.Descriptors && group->Kind != OxParameterInfo::GroupKind)
        group--;
    return group == info || !group->Group.Enable || *group->Group.Enable;
}

int OxPlugin::Randomize(double amount)
{
    OxPresetMixes mixes;
    // Presets are drawn at the full amount alone; at 0.5 just the parameters move.
    if (OxAreEqual(amount, 1))
        RandomizePresets(mixes);
    for (int i = 0; i < parameters.DescriptorCount; i++)
        parameters.Descriptors[i].Randomize(false, amount);
    // The presets chosen above are loaded after the parameters are drawn, and Update comes last to
    // take in both.
    mixes.Load();
    Update();
    return 0;
}

void OxPlugin::RandomizePresets(OxPresetMixes& mixes)
{
    for (int i = 0; i < parameters.SpecialCount; i++) {
        const OxSpecialParameterInfo& info = parameters.Specials[i];
        // A divisor of 1 makes it due every time, 4 about one time in four. It must not be 0.
        bool isDue = OxGetRandom().Next() % info.RandomizeDivisor == 0;
        if (isDue && info.PresetManager)
            mixes.Add(*info.PresetManager);
    }
}

void OxPlugin::RandomizePresetsSmart(OxPresetMixes& mixes)
{
    for (int i = 0; i < parameters.DescriptorCount; i++)
        if (OxPresetManagerBase* manager = parameters.Descriptors[i].PresetManager;
            manager && OxGetRandom().Next() & 1) // the others stay as the preset of all has them
            mixes.Add(*manager);
}
