/*
 * Saves and loads one modulator, for documents, the clipboard and presets, through a single
 * routine whose context decides the direction. Store takes no lock itself, so its callers hold the
 * state lock around it; Load does that and sends the new values and refreshes the editor after
 * releasing it. A full pass includes the switch and the targets, while a modulator's own presets
 * carry only the settings.
 */
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/LFO.h"
#include "modulation/Settings.h"

#include <algorithm>

namespace {
constexpr const char* ClipboardFormat = "KorvantaModulator";

// Older documents have the mode as a switch of the follower.
void LoadFollowerSwitch(OxXMLItem& follower, OxRelaxed<int>& mode)
{
    // Without the attribute the mode read before stays.
    if (const OxString* text = follower.FindAttribute("Enabled"))
        mode = text->ToInt64() ? OxLFOMode::Envelope : OxLFOMode::Normal;
}
} // namespace

void OxLFO::Store(const OxStoreContext& context, bool resetBeforeTargets, bool full)
{
    bool loading = !context.IsSaving();
    if (full) {
        // Disabling comes first, while the old switch and targets are still in place.
        if (loading && resetBeforeTargets)
            Disable();
        context.Store("Enabled", Enabled.Switch.Value, false);
        EnabledShadow = Enabled.Switch.Value;
        StoreTargets(context);
        // Only a modulator that is loaded without a reset and is switched on keeps them.
        if (loading && (resetBeforeTargets || !Enabled.Switch.Value))
            ForgetTargetValues();
    }
    StoreSettings(context);
    if (!loading)
        return;
    Learning = false;
    Adapter.RestartInterpolation();
}

void OxLFO::StoreTarget(const OxStoreContext& context, OxLFOParameter& target)
{
    target.Store(context, Adapter);
}

void OxLFO::StoreSettings(const OxStoreContext& context)
{
    OxStoreSettings(context, {{"Frequency", Frequency}, {"SideChain", SideChain}});
    context.Store("HiSpeed", HiSpeed, false);
    context.Store("RestoreWhenDisabled", RestoreWhenDisabled, false);
    context.Store("PhaseSyncGroup", PhaseSyncGroup, 0);
    // A document may hold any number; 0 to Groups are allowed, both included.
    PhaseSyncGroup = std::clamp<int>(PhaseSyncGroup, 0, CounterGainState::Groups);
    OxStoreMode<OxLFOMode>(context, "Mode", Mode, OxLFOMode::Normal);
    context.Store("AutomationR", AutomationR, false);
    context.Store("AutomationW", AutomationW, false);
    Presets.StoreCurrentPresetIndex(context);

    OxMIDIResetProcessor::Store(context.GetSubContext("MIDIReset"));
    OxStoreContext follower = context.GetSubContext("Envelope");
    // Runs after Mode has been read, since the old switch overrides it.
    if (!context.IsSaving())
        LoadFollowerSwitch(follower.GetItem(), Mode);
    Follower.Store(follower);
    Envelope.Store(context);
    Randomizer.Store(context.GetSubContext("Random"));
    Pitch.Store(context.GetSubContext("Pitch"));
    HostSync.Store(context.GetSubContext("Sync"));

    OxXMLItem& signal = context.GetItem().AddSubItem("Signal");
    if (context.IsSaving())
        Generator.Save(signal);
    else
        OxGuard([&] { Generator.Load(signal); }); // a damaged shape leaves the rest
}

void OxLFO::Load(const OxStoreContext& context, bool resetBeforeTargets, bool full)
{
    {
        OxLocker locker(Adapter.GetStateLock());
        Store(context, resetBeforeTargets, full);
    }
    Adapter.SendAllParameterValues();
    Adapter.RefreshView(OxModulationView::ModulatorButtons);
}

void OxLFO::CopyToClipboard()
{
    OxStoreContext context("Modulator");
    {
        OxLocker locker(Adapter.GetStateLock());
        Store(context, false, true);
    }
    OxCopySettings(ClipboardFormat, context.GetRoot());
}

void OxLFO::PasteFromClipboard()
{
    OxStoreContext context;
    // Read into a context of its own, so the modulator is unchanged when this throws.
    OxPasteSettings(ClipboardFormat, context.GetRoot());
    Load(context, true, true);
}

bool OxLFO::StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName)
{
    // Asked before locking, so that the state lock isn't held while the user decides.
    if (!OxAskNewPresetName(preset, presetCount, parent, keepName))
        return false;
    OxLocker locker(Adapter.GetStateLock());
    // Not full: the switch and the targets stay out of the preset, and the reset flag has no
    // effect.
    Store({true, preset}, true, false);
    return true;
}

bool OxLFO::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    Load({false, preset}, true, false);
    return true;
}
