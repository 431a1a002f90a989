/*
 * Creates the host's parameters for modulators, multiparameters, controllers and preset triggers,
 * and refreshes the view when some of them change. CreateModulationParameters walks through the
 * objects in a fixed order, and a Factory gives each parameter its group, its sort key and, where
 * wanted, a notifier. The handlers at the end do no more than ask for a refresh of the part
 * concerned, so several changes need no knowledge of each other.
 */
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "plugin/parameters/ParameterADSR.h"
#include "plugin/parameters/ParameterSignalGenerator.h"

// Hosts store the places of parameters, which follow from the order of creation and from the sort keys. So
// neither changes, nor does any name.

using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

namespace {
// Makes the parameters of one object.
struct Factory {
    Adapter& adapter;
    // Empty for parameters that stand alone, such as the preset triggers and the value of a
    // multiparameter.
    OxString group;
    bool glides = false; // whether what the host moves glides through its blocks

    // Decides about Interpolated for each info it gets: only a float in a factory that glides has
    // it, while other kinds jump. Without a notifier, changed stays null. The parameter is
    // returned so that the caller can attach a handler of its own to onChange.
    ParameterBaseCustom* Add(OxParameterInfo& info, int order, OxOnNotify* changed = nullptr)
    {
        ParameterBaseCustom* parameter = CreateCustomParameter(adapter, info, group, order);
        parameter->changed = changed;
        info.Set(OxParameterInfo::Interpolated, glides && info.Kind == OxParameterInfo::FloatKind);
        return parameter;
    }

    // For objects the caller has built itself. All fields are filled in before the adapter gets to
    // know the object.
    void AddObject(ParameterSpecialMainBase* object, const char* objectName, int order, OxOnNotify* changed)
    {
        object->plugin = &adapter;
        object->groupName = group;
        object->objectName = objectName;
        object->order = order;
        object->changed = changed;
        adapter.AddAutomationAdapter(object);
    }
};
} // namespace

void Adapter::CreateModulationParameters()
{
    for (OxLFO& modulator : Modulators)
        CreateModulatorParameters(modulator);
    for (OxMultiParameter& multiParameter : MultiParameters)
        CreateMultiParameterParameters(multiParameter);
    CreateControllerParameters();
    for (OxParameterInfo& trigger : presetTriggers)
        Factory{*this, OxString()}.Add(trigger, 73);
}

void Adapter::CreateModulatorParameters(OxLFO& modulator)
{
    // The index counts from 0 and the name from 1, so modulator 0 has the group "LFO 1".
    // StoreArray names its elements by the bare index, "LFO0" for the same one.
    Factory factory = {*this, OxString("LFO ") + OxString::FromInt64(modulator.Index + 1), true};
    // A switched modulator needs more than a refresh, so OnSwitched is attached beside the
    // notifier.
    factory.Add(modulator.Enabled, 0, &modulatorChanged)->onChange.AddHandler(&modulator, &OxLFO::OnSwitched);
    // The first target has the sort keys 0 and 3, the further ones 71, so the key and not the
    // target number decides where they go. Targets from AutomatedTargets on get no parameter here.
    for (int setting = 0; setting < OxLFO::SettingCount; setting++)
        factory.Add(modulator.GetSetting(0, setting), setting == OxLFO::MaxValue ? 3 : 0, &modulatorChanged);
    for (int target = 1; target < OxLFO::AutomatedTargets; target++)
        for (int setting = 0; setting < OxLFO::SettingCount; setting++)
            factory.Add(modulator.GetSetting(target, setting), 71, &modulatorChanged);
    // Frequency and the host sync settings have a notifier of their own, apart from that of the
    // other settings.
    factory.Add(modulator.Frequency, 0, &modulatorLayoutChanged);
    for (OxParameterInfo* info :
         {modulator.HostSync.Length, modulator.HostSync.Type, modulator.HostSync.Phase})
        factory.Add(*info, 75, &modulatorLayoutChanged);

    using Numbers = OxSignalGeneratorNumbers;
    // The same generator gets one parameter object for each set of numbers: Main with key 5, the
    // three others with 78.
    auto addShape = [&](const Numbers& numbers, int order) {
        factory.AddObject(new ParameterSignalGenerator(modulator.Generator, numbers), "Shape", order,
                          &modulatorChanged);
    };
    addShape(Numbers::Main, 5);
    for (const Numbers* numbers :
         {&Numbers::StepSequencer, &Numbers::StepSequencerTypes, &Numbers::Transformations})
        addShape(*numbers, 78);

    factory.Add(modulator.SideChain, 61, &modulatorChanged);
    // Has no notifier. FinishBlock and ProcessUpdate find it through its CustomParameter when the
    // modulator writes automation.
    factory.Add(modulator.AutomatedValue, 76);

    // Holds a reference, because the parameter has to be made for the modulator's own info and not
    // for a copy.
    struct Entry {
        OxParameterInfo& info;
        int order;
    };
    auto addAll = [&](std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries)
            factory.Add(entry.info, entry.order, &modulatorChanged);
    };
    OxLFOFollower& follower = modulator.Follower;
    addAll({
        {follower.Projection.LFOModulation, 10},
        {follower.Attack, 5},
        {follower.Release, 5},
        {follower.Hold, 62},
        {follower.RMSLength, 62},
        {follower.Projection.Phase, 5},
        {follower.Projection.IntervalSize, 5},
        {follower.Threshold, 5},
        {follower.LevelMin, 9},
        {follower.LevelMax, 9},
        {follower.BandpassMin, 6},
        {follower.BandpassMax, 6},
        {follower.BandpassQ, 6},
    });
    OxLFOEnvelope& envelope = modulator.Envelope;
    addAll({
        {envelope.Projection.LFOModulation, 10},
        {envelope.ThresholdOn, 5},
        {envelope.ThresholdOff, 5},
        {envelope.RMSLength, 5},
        {envelope.Projection.Phase, 5},
        {envelope.Projection.IntervalSize, 5},
    });
    // Kept for each modulator, since VisitIdleParameters needs its firstIndex later.
    envelopeParameters[modulator.Index] = new ParameterADSR(envelope.Envelope);
    factory.AddObject(envelopeParameters[modulator.Index], "Envelope", 5, &modulatorChanged);
    OxLFORandomizer& randomizer = modulator.Randomizer;
    OxLFOPitch& pitch = modulator.Pitch;
    addAll({
        {randomizer.Projection.LFOModulation, 10},
        {randomizer.Speed, 10},
        {randomizer.Smoothness, 10},
        {randomizer.Projection.Phase, 10},
        {randomizer.Projection.IntervalSize, 10},
        {pitch.LFOModulation, 50},
        {pitch.ShiftOctaves, 50},
        {pitch.ShiftSemitones, 50},
        {pitch.ShiftCents, 50},
        {pitch.MinFrequency, 50},
        {pitch.MaxFrequency, 50},
        {pitch.MinRecognizedFrequency, 54},
        {pitch.MaxRecognizedFrequency, 54},
        {pitch.Stabilization, 55},
        {pitch.Speed, 74},
        {pitch.Threshold, 51},
        {pitch.Accuracy, 51},
        {pitch.AutoTuneSpeed, 50},
        {pitch.AutoTuneDepth, 50},
    });
}

void Adapter::CreateMultiParameterParameters(OxMultiParameter& multiParameter)
{
    OxString groupName = OxString("MultiParameter ") + OxString::FromInt64(multiParameter.Index + 1);
    multiParameter.Value.Name = groupName; // alone it has no other name
    // This factory doesn't glide, so the value isn't interpolated although it is moved by the
    // host. Its handler and the notifier are separate: the one tells the multiparameter, the other
    // the view.
    Factory{*this, OxString()}
        .Add(multiParameter.Value, 0, &multiParameterChanged)
        ->onChange.AddHandler(&multiParameter, &OxMultiParameter::OnValueChanged);

    // The settings do have a group, unlike the value above, and so keep their own names.
    Factory factory = {*this, groupName};
    auto addSetting = [&](int target, int setting, int order) {
        // A changed setting has to reach the multiparameter as well as the view, hence both.
        // SwitchTime below does without OnRangeChanged.
        factory.Add(multiParameter.GetSetting(target, setting), order, &multiParameterSettingChanged)
            ->onChange.AddHandler(&multiParameter, &OxMultiParameter::OnRangeChanged);
    };
    for (int setting = 0; setting < OxMultiParameter::SettingCount; setting++)
        addSetting(0, setting, 3);
    factory.Add(multiParameter.SwitchTime, 3, &multiParameterSettingChanged);
    for (int target = 1; target < OxMultiParameter::AutomatedTargets; target++)
        for (int setting = 0; setting < OxMultiParameter::SettingCount; setting++)
            addSetting(target, setting, 71);
}

void Adapter::CreateControllerParameters()
{
    // Puts the number in front of the name, as all records of a kind share one group: a setting X
    // of record 0 becomes "Controller 1 X". It changes the info itself, so a second call for the
    // same one would add the number twice.
    auto add = [this](const char* groupName, const char* recordName, int index, OxParameterInfo& info) {
        info.Name = OxString(recordName) + OxString::FromInt64(index + 1) + " " + info.Name;
        info.Set(OxParameterInfo::Randomizable, false); // it belongs to the keyboard, not to the sound
        Factory{*this, groupName}.Add(info, 73, &controllerChanged);
    };
    for (int i = 0; i < OxControllers::Count; i++) {
        OxController& record = Controllers.Controllers[i];
        for (OxParameterInfo* info :
             {&record.Enabled, &record.Value, &record.MaxValue, &record.Range, &record.Invert})
            add("MIDI controllers", "Controller ", i, *info);
    }
    for (int i = 0; i < OxControllers::Count; i++) {
        OxNoteController& record = Controllers.NoteControllers[i];
        for (OxParameterInfo* info : {&record.Enabled, &record.Value, &record.MaxValue})
            add("MIDI note controllers", "Note controller ", i, *info);
    }
}

// On the GUI thread, to show it

void Adapter::OnModulatorChanged(OxOnNotifyParams*)
{
    // The sender isn't looked at, so the shadows of all modulators are brought up to date,
    // whichever was switched.
    for (OxLFO& modulator : Modulators)
        modulator.EnabledShadow = modulator.Enabled.Switch.Value;
    RefreshView(OxModulationView::ModulatorEditors);
}

void Adapter::OnModulatorLayoutChanged(OxOnNotifyParams*)
{
    RefreshView(OxModulationView::ModulatorLayouts);
}

void Adapter::OnMultiParameterChanged(OxOnNotifyParams* params)
{
    // The cast is unchecked. It holds because this notifier is given only to parameters that
    // Factory::Add has made. The multiparameter is then found by the address of its Value.
    const OxParameterInfo* value = static_cast<ParameterBaseCustom*>(params->sender)->info;
    // Each multiparameter has a flag of its own, MultiParameterControls shifted by its index: for
    // index 2 the bit two places higher. So the flags that follow in OxModulationView have to
    // leave room for all of them.
    for (const OxMultiParameter& multiParameter : MultiParameters)
        if (&multiParameter.Value == value)
            RefreshView(OxModulationView::MultiParameterControls << multiParameter.Index);
}

void Adapter::OnMultiParameterSettingChanged(OxOnNotifyParams*)
{
    RefreshView(OxModulationView::MultiParameterEditors);
}

void Adapter::OnControllerChanged(OxOnNotifyParams*)
{
    RefreshView(OxModulationView::Controllers);
}
