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
    bool IsActive() const { return Enabled.Switch.Value && !Learning; }
    void ProcessBlock(const OxModulationBlock& block);

    // The targets as they were before modulation
    void BackupTargetValues();
    void RestoreTargetValues();
    void EnableTarget(OxLFOParameter& target, bool on) override; // the same for one of them
    void Disable();                                              // restores them when it was enabled
    void OnEnabled(OxOnNotifyParams*);                           // by the user, through the shadow
    void RandomizeTargets();
    void RandomizeByPreset();

    void ProcessNote(const OxMIDINote& note) override;
    void Reset() override; // a note restarts the phase
    void CloseEditor() override;

    // `full` includes the switch and the targets; the old ones can be restored before they are replaced.
    void Store(const OxStoreContext& context, bool resetBeforeTargets, bool full);
    void Load(const OxStoreContext& context, bool resetBeforeTargets, bool full); // and tells everybody
    void CopyToClipboard();
    void PasteFromClipboard(); // throws, and changes nothing, when there is none
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);

    OxParameterInfo Enabled;
    bool EnabledShadow = false; // the state that the editor shows
    bool WasEnabled = false;    // state in the last block
    OxSignalGenerator Generator;
    OxParameterInfo Frequency; // Hz
    bool HiSpeed = false;      // ten times that
    OxParameterInfo SideChain; // listens to it
    int Mode = OxLFOMode::Normal;
    OxLFOFollower Follower;
    OxLFOEnvelope Envelope;
    OxLFORandomizer Randomizer;
    OxLFOPitch Pitch;
    bool RestoreWhenDisabled = false;
    int PhaseSyncGroup = 0; // 0 none
    OxAudioPluginHostSync HostSync;
    OxParameterInfo Synchronization, SyncLength, SyncType, SyncPhase;
    OxPresetManagerT<OxLFO> Presets;
    OxParameterInfo AutomatedValue; // the modulation as 0..1
    bool AutomationR = false, AutomationW = false;
    const int Index;

private:
    void RestoreTargetValue(const OxLFOParameter& target);
    double GetModulation(const OxModulationBlock& block);
    double StepOscillator(const OxModulationBlock& block);
    void Listen(const OxModulationBlock& block);
    void StoreTarget(const OxStoreContext& context, OxLFOParameter& target) override;
    void StoreSettings(const OxStoreContext& context);

    double OscillatorPhase = 0; // periods
    double SampleRate = 44100;
};
