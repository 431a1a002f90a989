/*
 * Computes a modulation of -1..1 once per cell and moves the target parameters with it.
 * ProcessBlock backs up the targets' values, gets the modulation from automation or from the
 * source that Mode selects, and sets each target; Listen feeds the input to the followers for
 * later cells. A target's ValueBackup is its value before modulation, and a negative one means
 * that it isn't being moved. Switching off, learning and changes of targets therefore go through
 * restoring or forgetting these backups. Methods that are called from outside processing take the
 * adapter's state lock.
 */
#include "modulation/LFO.h"

#include "core/Random.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/Settings.h"
#include "plugin/parameters/ParameterBaseCustom.h"

#include <algorithm>
#include <cmath>
#include <utility>

OxLFO::OxLFO(OxAudioEffectPluginToAudioPluginAdapter& adapter, int index)
    : OxParameterToEditContainer(adapter), Presets(this, "OxModulator"), Index(index)
{
    Enabled.InitSwitch("Enabled", OxString(), OxString(), false);
    SideChain.InitSwitch("Side-chain", OxString(), OxString(), false);
    OxInitSetting(Frequency, "Frequency", 0.001, 1, 0.1, OxUnits::PositiveFrequency);
    OxInitSetting(AutomatedValue, "Automated value", 0, 1, 0.5, OxUnits::Percent);
    HostSync.Initialize(Synchronization, SyncLength, SyncType, SyncPhase, OxString(), false);
    Presets.factoryPresets = "oxmodulators";
    InitializeParameters();
}

void OxLFO::InitializeParameters()
{
    ResetTargets();
    OxResetSettings({&Enabled, &SideChain, &Frequency, &AutomatedValue, &SyncLength, &SyncType, &SyncPhase});
    EnabledShadow = RestoreWhenDisabled = HiSpeed = AutomationR = AutomationW = Learning = false;
    Mode = OxLFOMode::Normal;
    PhaseSyncGroup = 0;
    OscillatorPhase = 0;
    Presets.currentPreset = 0;
    HostSync.Enabled = false;

    // The cast assigns just the settings part of the generator; Reset deals with its running
    // state.
    static_cast<OxSignalGeneratorSettings&>(Generator) = OxSignalGeneratorSettings();
    Generator.Reset();
    Follower.Reset();
    Envelope.Reset();
    Randomizer.Reset();
    Pitch.Reset();
    // Loading from an empty item gives the MIDI reset its defaults, without a second list of them
    // here.
    OxXMLItem nothing;
    OxMIDIResetProcessor::Store({false, nothing});
}

void OxLFO::InitProcessing(double sampleRate)
{
    SampleRate = sampleRate;
    // The generator and the envelope share the adapter's state lock, so they must not outlive the
    // adapter.
    Generator.Lock = &Adapter.GetStateLock();
    Generator.StartPlaying(sampleRate);
    Follower.InitProcessing(sampleRate);
    Envelope.InitProcessing(sampleRate, Adapter.GetStateLock());
    Randomizer.InitProcessing();
    Pitch.InitProcessing(sampleRate);
}

// Blocks

void OxLFO::ProcessBlock(const OxModulationBlock& block)
{
    // Cells can be longer than a block; in the blocks after the first of a cell the targets stay
    // where they are.
    if (!block.StartsCell)
        return;
    SyncTargetEditValues();
    // Must come before the targets are set, or the backup would hold a modulated value.
    BackupTargetValues();
    double modulation = FollowsAutomation() ? 2 * AutomatedValue.GetFloat() - 1 : GetModulation(block);
    Generator.Advance(block.CellLength);
    // A single NaN or infinity would otherwise get into the parameters; 0 is the middle.
    if (!std::isfinite(modulation))
        modulation = 0;
    // Records the modulation as 0..1: -1 becomes 0, 0 becomes 0.5. FollowsAutomation is false
    // while writing, so the value isn't read back as its own source.
    if (AutomationW)
        AutomatedValue.Float.Value = (modulation + 1) / 2;
    for (OxLFOParameter* target : Targets)
        if (target->ValueBackup >= 0) // else this very modulator has been switched off by a target
            Adapter.SetParameter(target->ParameterIndex,
                                 target->GetPosition((modulation + 1) / 2, GetFirstTarget()), false);
}

double OxLFO::GetModulation(const OxModulationBlock& block)
{
    // Stepped in every mode, so that the phase goes on even where the result isn't used.
    double oscillator = StepOscillator(block);
    switch (Mode) {
    case OxLFOMode::Envelope:
        return Follower.Projection.GetModulation(Generator, Follower.Level, oscillator);
    case OxLFOMode::MIDIEnvelope:
        return Envelope.Projection.GetModulation(Generator, Envelope.GetValue(block), oscillator);
    case OxLFOMode::Random:
        return Randomizer.Projection.GetModulation(Generator, Randomizer.GetValue(block, SampleRate),
                                                   oscillator);
    case OxLFOMode::Pitch: {
        // The mix goes from pitch alone at 0 to the oscillator alone at 1: 0.25 gives three
        // quarters pitch and one quarter oscillator.
        double mix = Pitch.LFOModulation.GetFloat();
        return Pitch.GetOutput(block) * (1 - mix) + mix * oscillator;
    }
    }
    return oscillator;
}

// The value at the start of the cell; the phase goes on to the next one. Once notes reset the phase, it no
// longer follows the host's position.
double OxLFO::StepOscillator(const OxModulationBlock& block)
{
    // Periods per sample. At 0.1 Hz with HiSpeed the rate is 1 Hz, and a cell of 441 samples at
    // 44100 moves the phase by 0.01.
    double increment = Frequency.GetFloat() / SampleRate * (HiSpeed ? 10 : 1);
    // Groups count from 1 in the setting, as 0 means none, but from 0 in the processing state.
    if (PhaseSyncGroup > 0)
        Adapter.GetProcessingState().HoldPhase(PhaseSyncGroup - 1, OscillatorPhase, increment);
    double phase = OscillatorPhase;
    HostSync.Update();
    HostSync.ComputeRateAndPhase(block.Host, phase, increment, SampleRate);
    if (!ResetEnabled)
        OscillatorPhase = phase >= 0 && phase <= 1 ? phase : 0; // hosts may send anything

    Generator.Prepare();
    double value = Generator.Render(OscillatorPhase);
    OscillatorPhase += block.CellLength * increment;
    // Keeps the fraction, so 1.02 goes on as 0.02; a cell that spans several periods wraps just as
    // well.
    OscillatorPhase -= std::floor(OscillatorPhase);
    return value;
}

void OxLFO::Listen(const OxModulationBlock& block)
{
    if (FollowsAutomation())
        return;
    // The side-chain's channel pointers start channelStride entries behind those of the main
    // input.
    float* const* inputs = block.Inputs + (SideChain.Switch.Value ? OxAudioPlugin::channelStride : 0);
    if (Mode == OxLFOMode::Envelope)
        Follower.Listen(block, inputs);
    else if (Mode == OxLFOMode::MIDIEnvelope)
        Envelope.Listen(block, inputs);
    else if (Mode == OxLFOMode::Pitch)
        Pitch.Listen(block, inputs[0]);
}

void OxLFO::ProcessNote(const OxMIDINote& note)
{
    OxMIDIResetProcessor::ProcessNote(note);
    if (Mode == OxLFOMode::MIDIEnvelope && Envelope.EnvelopeMode == OxLFOEnvelopeMode::MIDI)
        Envelope.ProcessNote(note);
}

void OxLFO::Reset()
{
    if (Enabled.Switch.Value)
        OscillatorPhase = std::clamp(Phase, 0.0, 1.0);
}

// Targets

void OxLFO::BackupTargetValues()
{
    // Takes the value from the modulators' common list, since another modulator may already be
    // moving the parameter. A backup that exists is kept, so calling this for each cell does no
    // harm.
    for (OxLFOParameter* target : Targets)
        if (target->ParameterEnabled && target->ValueBackup < 0)
            target->ValueBackup = Adapter.Modulators.GetUnmodulatedValue(target->ParameterIndex);
}

void OxLFO::RestoreTargetValues()
{
    for (OxLFOParameter* target : Targets)
        RestoreTargetValue(*target);
}

void OxLFO::RestoreTargetValue(OxLFOParameter& target)
{
    // The backup is cleared as it is read, so a second restore does nothing and can't undo a later
    // change by the user.
    double value = std::exchange(target.ValueBackup, -1);
    if (value < 0)
        return;
    Adapter.SetParameter(target.ParameterIndex, value, false);
    Adapter.SendMovedValue(target.ParameterIndex);
}

void OxLFO::ForgetTargetValues()
{
    for (OxLFOParameter* target : Targets)
        if (std::exchange(target->ValueBackup, -1) >= 0) // it stays where it was moved
            Adapter.SendMovedValue(target->ParameterIndex);
}

double OxLFO::GetBackup(int parameter) const
{
    for (const OxLFOParameter* target : Targets)
        if (target->ParameterIndex == parameter && target->ValueBackup >= 0)
            return target->ValueBackup;
    return -1;
}

void OxLFO::EnableTarget(OxLFOParameter& target, bool on)
{
    // ProcessBlock moves whatever has a backup and doesn't look at ParameterEnabled, so it is the
    // cleared backup that stops a target. If it is enabled, the next cell takes a new one.
    RestoreTargetValue(target);
    target.ParameterEnabled = on;
}

void OxLFO::Disable()
{
    OxLocker locker(Adapter.GetStateLock());
    RestoreTargetValues();
    Enabled.Switch.Value = EnabledShadow = false;
}

void OxLFO::OnEnabled(OxOnNotifyParams*)
{
    OxLocker locker(Adapter.GetStateLock());
    // The shadow already holds the state that the user chose. Disable takes the lock again, which
    // must be possible within one thread. Enabling needs no backup here, as the next cell makes
    // it.
    if (!EnabledShadow)
        return Disable();
    Enabled.Switch.Value = true;
}

void OxLFO::OnSwitched(OxOnNotifyParams*)
{
    OxLocker locker(Adapter.GetStateLock());
    // The switch has already changed. Only switching off leaves something to do: the targets go
    // back, or stay where they were moved.
    if (Enabled.Switch.Value)
        return;
    if (RestoreWhenDisabled)
        RestoreTargetValues();
    else
        ForgetTargetValues();
}

void OxLFO::OnLearn()
{
    RestoreTargetValues();
}

void OxLFO::OnLearned()
{
    // A modulator without a target stays off after learning, as does the switch of one that was on
    // already.
    if (Enabled.Switch.Value || !HasAssignedTarget())
        return;
    Enabled.Switch.Value = EnabledShadow = true;
    OxReportEdit(Enabled);
}

// One to three parameters; the first target keeps its range.
void OxLFO::RandomizeTargets()
{
    OxLocker locker(Adapter.GetStateLock());
    DropFurtherTargets();
    GetFirstTarget().Randomize(Adapter);
    // The fourth root of 0..255 favours more targets: below 16 it gives 1 or less, 16..80 gives 2
    // and 81..255 gives 3. There may be fewer in the end, as a parameter that is already a target
    // is dropped.
    int count = (int)std::pow(OxGetRandom().Next() & 0xFF, 0.25);
    for (int i = 1; i < count; i++) {
        auto* target = new OxLFOParameter;
        target->Randomize(Adapter);
        bool isNew = true;
        for (const OxLFOParameter* other : Targets)
            isNew &= other->ParameterIndex != target->ParameterIndex;
        // Targets takes over the new object; a duplicate is deleted here.
        if (isNew)
            AddTarget(target);
        else
            delete target;
    }
}

void OxLFO::RandomizeByPreset()
{
    Presets.LoadRandomPreset(nullptr); // reads a file, so not under the lock; targets aren't part of it
    OxLocker locker(Adapter.GetStateLock());
    // Restored while the old targets are still there, since their backups go with them.
    RestoreTargetValues();
    RandomizeTargets();
}

void OxLFO::CloseEditor()
{
    // The shift gives each modulator its own flag, counted up from CloseModulator for index 0.
    Adapter.RefreshView(OxModulationView::CloseModulator << Index);
}
