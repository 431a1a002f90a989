#pragma once

#include "modulation/LFOEnvelope.h"
#include "modulation/LFOFollower.h"
#include "modulation/LFOPitch.h"
#include "modulation/LFORandomizer.h"
#include "modulation/ParameterToEditContainer.h"
#include "plugin/midi/AudioPluginHostSync.h"
#include "plugin/midi/MIDIResetProcessor.h"
#include "presets/PresetManager.h"
#include "shapes/SignalGenerator.h"

// A modulator: an oscillator, a level follower, a triggered envelope, a random walk or a pitch follower that
// moves any number of parameters. The plug-in's state lock guards it.
class OxLFO : public OxParameterToEditContainer<OxLFOParameter>,
              public OxPresetBase,
              public OxMIDIResetProcessor {
public:
    OxLFO(OxAudioEffectPluginToAudioPluginAdapter& adapter, int index);

    void InitializeParameters(); // all defaults
    void InitProcessing(double sampleRate);
    void Rewind() { OscillatorPhase = 0; } // so that a sound is the same each time that it is rendered
    bool IsActive() const { return Enabled.Switch.Value && !Learning; }
    void ProcessBlock(const OxModulationBlock& block); // moves the targets
    void Listen(const OxModulationBlock& block);       // when all modulators have moved theirs

    // The values of the targets before modulation. They are known only while the modulator runs.
    void BackupTargetValues(); // of those that it begins to move
    void RestoreTargetValues();
    void ForgetTargetValues();
    double GetBackup(int parameter) const; // -1: it doesn't move that one
    void EnableTarget(OxLFOParameter& target, bool on) override;
    void Disable();                     // restores them
    void OnEnabled(OxOnNotifyParams*);  // by the user, through the shadow
    void OnSwitched(OxOnNotifyParams*); // by host or modulation
    void OnLearn() override;
    void OnLearned() override;
    void RandomizeTargets();
    void RandomizeByPreset();

    void ProcessNote(const OxMIDINote& note) override;
    void Reset() override; // a note restarts the phase
    void CloseEditor() override;

    // `full` includes the switch and the targets. Unless the whole patch is loaded, the old ones are restored
    // before the new ones come, whose values before modulation are those of this patch.
    void Store(const OxStoreContext& context, bool resetBeforeTargets, bool full);
    void Load(const OxStoreContext& context, bool resetBeforeTargets, bool full); // and tells everybody
    void CopyToClipboard();
    void PasteFromClipboard(); // throws, and changes nothing, when there is none
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);

    OxParameterInfo Enabled;
    bool EnabledShadow = false; // the state that the editor shows
    OxSignalGenerator Generator;
    OxParameterInfo Frequency;       // Hz
    OxRelaxed<bool> HiSpeed = false; // ten times that
    OxParameterInfo SideChain;       // listens to it
    OxRelaxed<int> Mode = OxLFOMode::Normal;
    OxLFOFollower Follower;
    OxLFOEnvelope Envelope;
    OxLFORandomizer Randomizer;
    OxLFOPitch Pitch;
    OxRelaxed<bool> RestoreWhenDisabled = false;
    OxRelaxed<int> PhaseSyncGroup = 0; // 0 none
    OxAudioPluginHostSync HostSync;
    OxParameterInfo Synchronization, SyncLength, SyncType, SyncPhase;
    OxPresetManagerT<OxLFO> Presets;
    OxParameterInfo AutomatedValue; // the modulation as 0..1
    OxRelaxed<bool> AutomationR = false, AutomationW = false;
    const int Index;

private:
    void RestoreTargetValue(OxLFOParameter& target);
    double GetModulation(const OxModulationBlock& block);
    double StepOscillator(const OxModulationBlock& block);
    bool FollowsAutomation() const { return AutomationR && !AutomationW; }
    void StoreTarget(const OxStoreContext& context, OxLFOParameter& target) override;
    void StoreSettings(const OxStoreContext& context);

    double OscillatorPhase = 0; // periods
    double SampleRate = 44100;
};
