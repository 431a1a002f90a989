/*
 * Handles what concerns the modulators together: the common switch, random settings, whole
 * presets, and taking targets back to their values from before modulation. Those values are
 * backups held by the modulators, and a negative backup means there is none. LeaveTargets and
 * ReturnToTargets work as a pair around a change of unmodulated values, with the moved values
 * waiting in a list in between. Loading and randomizing change the modulators first, then send the
 * values and refresh the editor.
 */
#include "modulation/LFOsPresetBase.h"

#include "core/Random.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"

#include <algorithm>

static OxString GetElementName(const OxLFO& modulator)
{
    return OxString("LFO") + OxString::FromInt64(modulator.Index);
}

OxLFOsPresetBase::OxLFOsPresetBase(OxAudioEffectPluginToAudioPluginAdapter& adapter)
    : Adapter(adapter), Presets(this, "OxModulators"),
      lfos{{adapter, 0}, {adapter, 1}, {adapter, 2}, {adapter, 3}}
{
    // Each pitch detector is linked to the one before it, which has to listen first, so the
    // modulators must hear a piece in index order.
    for (int i = 1; i < Count; i++)
        lfos[i].Pitch.ShareWork(lfos[i - 1].Pitch);
}

bool OxLFOsPresetBase::IsActive()
{
    return Enabled && std::ranges::any_of(lfos, &OxLFO::IsActive);
}

void OxLFOsPresetBase::SetEnabled(bool on)
{
    OxLocker locker(Adapter.GetStateLock());
    Enabled = on;
    // This locks again, so the state lock must let the same thread in twice.
    if (!on)
        RestoreEnabledModulatorTargets();
    Adapter.RefreshView(OxModulationView::ModulatorButtons);
}

void OxLFOsPresetBase::RestoreEnabledModulatorTargets()
{
    OxLocker locker(Adapter.GetStateLock());
    for (OxLFO& modulator : lfos)
        modulator.RestoreTargetValues();
}

void OxLFOsPresetBase::ForgetTargetValues()
{
    for (OxLFO& modulator : lfos)
        modulator.ForgetTargetValues();
}

double OxLFOsPresetBase::GetUnmodulatedValue(int parameter)
{
    // The first backup found wins, and 0 is a valid one: a target backed up at 0.3 and now at 0.8
    // gives 0.3.
    for (const OxLFO& modulator : lfos)
        if (double value = modulator.GetBackup(parameter); value >= 0)
            return value;
    return std::max(Adapter.GetParameter(parameter), 0.0);
}

void OxLFOsPresetBase::LeaveTargets()
{
    // Notes the moved values before the restore overwrites them.
    for (OxLFO& modulator : lfos)
        for (const OxLFOParameter* target : modulator.Targets)
            if (target->ValueBackup >= 0)
                leftTargets.Add({target->ParameterIndex, Adapter.GetParameter(target->ParameterIndex)});
    RestoreEnabledModulatorTargets();
}

void OxLFOsPresetBase::ReturnToTargets()
{
    // Backups come first, so that they take the unmodulated values with any change made in
    // between. Only then do the targets go back to where modulation had them; those without a
    // backup now stay as they are.
    for (OxLFO& modulator : lfos)
        if (Enabled && modulator.IsActive())
            modulator.BackupTargetValues();
    for (const Left& left : leftTargets)
        if (std::ranges::any_of(lfos, [&](const OxLFO& each) { return each.GetBackup(left.parameter) >= 0; }))
            Adapter.SetParameter(left.parameter, left.value, false);
    leftTargets.Reset();
}

void OxLFOsPresetBase::DisableAllModulators()
{
    for (OxLFO& modulator : lfos)
        modulator.Disable();
}

// Random settings

void OxLFOsPresetBase::RandomizeModulators()
{
    // Gives 1 to 3; a count of 2 makes the mask 3, which is modulators 0 and 1.
    int count = 1 + OxGetRandom().Next() % 3;
    Randomize((1u << count) - 1);
}

void OxLFOsPresetBase::RandomizeEnabledModulators()
{
    // Collected before Randomize switches them all off.
    uint32_t enabled = 0;
    for (const OxLFO& modulator : lfos)
        enabled |= (uint32_t)modulator.Enabled.Switch.Value << modulator.Index;
    Randomize(enabled);
}

// Enables those of the mask. None of them runs before all know the values of their targets.
void OxLFOsPresetBase::Randomize(uint32_t mask)
{
    OxAudioPlugin::HostPause pause(Adapter);
    DisableAllModulators();
    auto isChosen = [mask](const OxLFO& modulator) { return (mask >> modulator.Index & 1) != 0; };
    for (OxLFO& modulator : lfos)
        if (isChosen(modulator))
            modulator.RandomizeByPreset();
    for (OxLFO& modulator : lfos)
        modulator.Enabled.Switch.Value = modulator.EnabledShadow = isChosen(modulator);
    Adapter.RestartInterpolation();
    Adapter.SendAllParameterValues();
    Adapter.RefreshView(OxModulationView::Settings);
}

void OxLFOsPresetBase::RandomizeOrDisableModulators()
{
    if (OxGetRandom().Next() & 1)
        RandomizeModulators();
    else
        DisableAllModulators();
}

// Presets

bool OxLFOsPresetBase::StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent,
                                          bool keepName)
{
    if (!OxAskNewPresetName(preset, presetCount, parent, keepName))
        return false;
    OxLocker locker(Adapter.GetStateLock());
    for (OxLFO& modulator : lfos)
        modulator.Store({true, preset.AddSubItem(GetElementName(modulator))}, true, true);
    return true;
}

bool OxLFOsPresetBase::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    {
        OxLocker locker(Adapter.GetStateLock());
        // Has to happen while the modulators still have their old targets and backups.
        RestoreEnabledModulatorTargets();
        for (OxLFO& modulator : lfos) {
            // A modulator missing from the preset is initialized, so it doesn't keep its old
            // settings.
            if (OxXMLItem* element = preset.FindSubItem(GetElementName(modulator)))
                modulator.Store({false, *element}, true, true);
            else
                modulator.InitializeParameters();
        }
    }
    Adapter.SendAllParameterValues();
    Adapter.RefreshView(OxModulationView::ModulatorButtons);
    return true;
}
