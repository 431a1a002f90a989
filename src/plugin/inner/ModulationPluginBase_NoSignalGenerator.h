#pragma once

#include "plugin/inner/AudioEffectPlugin.h"
#include "plugin/midi/AudioPluginHostSync.h"
#include "plugin/midi/MIDIResetProcessor.h"

class OxCaptionButton;

// An inner plug-in with an oscillator of its own: a rate in Hz or by the host's tempo, and a phase that notes
// can reset. What it plays is up to the plug-in.
class OxModulationPluginBase_NoSignalGenerator : public OxAudioEffectPlugin {
public:
    OxModulationPluginBase_NoSignalGenerator();
    ~OxModulationPluginBase_NoSignalGenerator() override;

    void Update() override;
    void StoreCustom(const OxStoreContext& context) override;
    int SetupProcessing(int channels, double sampleRate) override;
    void AdvanceSamples(int count) override;
    void CreateEditor(const OxPluginEditorAreas& areas) override;
    void DestroyEditor() override;
    void ShowSettings() override;

    OxParameterInfo& GetRate() const { return parameters.Descriptors[RateIndex]; } // log10 of Hz
    void ResetPhase();
    void SetRateFromSync(); // keeps the synchronised rate for when synchronisation is switched off

protected:
    struct RateRange {
        double Min, Max, Default; // Hz
    };
    // Fills the records of the rate and of the three parameters of the synchronisation.
    void InitRateParameter(int rateIndex, const RateRange& range, int syncIndex);

    // What Update does, under the lock; true when other parameters matter than before.
    virtual bool UpdateSettings();
    static bool SetInUse(OxParameterInfo& info, bool inUse); // true when that is new

    void StepLFO(const OxMIDIState& host);

    // Over the editor, in place of the one before
    void ShowWindow(OxControl* window);
    int GetArrangement() const; // an OxEditorMode

    double Phase = 0, PhaseIncrement = 0; // periods; per sample, both on the grid of glides
    OxAudioPluginHostSyncSimple HostSync;

    class MIDIResetProcessorType : public OxMIDIResetProcessor {
    public:
        void Reset() override { Owner->ResetPhase(); }
        OxModulationPluginBase_NoSignalGenerator* Owner = nullptr;
    };
    MIDIResetProcessorType MIDIReset;

private:
    void AddSyncButtons(OxControl& group);
    void OnMIDIResetClicked(OxOnItemParams<OxCaptionButton*>*);
    void OnSetRateClicked(OxOnItemParams<OxCaptionButton*>*) { SetRateFromSync(); }

    int RateIndex = 0, SyncIndex = 0;
    OxControl* editor = nullptr;      // while it is open
    OxOwnedPointer<OxControl> window; // that was opened last
};
