#pragma once

#include "dsp/LevelMeters.h"
#include "modulation/ActivePresets.h"
#include "modulation/Controllers.h"
#include "modulation/LFOsPresetBase.h"
#include "modulation/ModulationView.h"
#include "modulation/MultiParameter.h"
#include "modulation/PresetSwitcher.h"
#include "plugin/AudioPlugin.h"
#include "plugin/inner/AudioEffectPlugin.h"
#include "plugin/inner/PluginHost.h"
#include "plugin/parameters/ParameterFactory.h"

#include <functional>
#include <memory>

class OxModulationEditor;
class ParameterADSR;

// The plug-in around an inner effect. It moves the effect's parameters, and its own, by modulators,
// multiparameters and MIDI.
class OxAudioEffectPluginToAudioPluginAdapter : public OxEventTarget,
                                                public OxAudioPlugin,
                                                public OxPresetBase {
public:
    OxAudioEffectPluginToAudioPluginAdapter();
    ~OxAudioEffectPluginToAudioPluginAdapter() override;

    // When the effect can't be created, the plug-in stays silent.
    void Initialize(const OxString& productName, const OxString& vendorName, OxPluginFunction entry,
                    int editorWidth, int editorHeight);
    OxAudioEffectPlugin* GetEffect() const { return effect; }

    // The host's state, and the settings in it that presets hold as well
    void Store(OxStoreContext& context) override;
    void StoreSettings(const OxStoreContext& context);
    // Another number after each load: what was kept of the settings before is out of date.
    int GetLoadCount() const { return loadCount; }
    // Where the present settings belong: another number in each slot, and after each state that the host
    // loads. What random settings have replaced comes back only there.
    virtual int GetSlotNumber() const { return stateCount; }
    // What all parameters are in some stored settings, without a sound of them
    void ReadParameterValues(OxXMLItem* const* settings, int count, OxList<double>* values);
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);
    void LoadActivePreset(); // the current one

    // Takes settings that `draw` gives to another instance, once they sound well there. All new ones come
    // with the output gain that they need.
    void DrawSettings(const std::function<void(OxAudioEffectPluginToAudioPluginAdapter& plugin)>& draw,
                      bool adjustsGain = true);
    void UndoRandomSettings();                                                      // once
    std::unique_ptr<OxAudioEffectPluginToAudioPluginAdapter> CreateAnother() const; // with the same effect

    // Random settings, whatever they sound like. An amount of 1 draws new ones, also from presets; a smaller
    // one varies the present ones.
    void GenerateRandomSettings(double amount, bool fromPresets = false);
    int GenerateRandomSettingsSmart(); // mixes presets; 0 when there are too few of them
    void GenerateRandomSettingsForMultiParameters(double amount);

    // By automation or MIDI, from the audio thread
    void RequestPresetChange(int offset) { presetSwitcher.Request(offset); }
    bool FinishPresetStep() override;

    // Moves a parameter by the next MIDI controller that the user touches; throws when all are in use.
    void AssignFreeController(const OxString& parameter);
    void ShowMIDISettings();

    void SetMeters(OxLevelMeters* newMeters);                    // null for none
    void RefreshView(uint32_t parts);                            // on the GUI thread, soon
    OxPluginParameters& CreateParameterPanel(OxControl& parent); // all of the effect
    void DestroyParameterPanel();
    int GetArrangement() const { return editorMode; } // of all controls; an OxEditorMode

    // For the modulation
    bool IsMorphing = false;     // all parameters get their values: multiparameters move none
    void RestartInterpolation(); // the next block takes all values as they are
    CounterGainState& GetProcessingState() { return processingState; }

    void InitProcessing() override;
    void SendAutomation(int index, double value) override;
    int GetEffectLatency() override;
    int GetTailSize() override;
    int GetEffectInputChannelCount() override;
    int GetEffectOutputChannelCount() override;
    int GetInputChannelCount() override;
    int GetOutputChannelCount() override;
    int GetInputGroupCount() override; // buses that the effect processes now
    bool AdjustOutputGain(double factor) override;
    int GetOutputGainParameter() const; // -1 when there is none
    void ProcessUpdate() override;

    void ProcessNote(const OxMIDINote& note) override;
    void ProcessAftertouch(int offset, double position, int channel, int note, double value) override;
    void ProcessPitchBend(int offset, double position, int channel, double value) override;
    bool ProcessMIDIController(int offset, double position, int channel, int controller,
                               double value) override;

    OxLFOsPresetBase Modulators{*this};
    OxMultiParameter MultiParameters[OxMultiParameter::Count] = {
        {*this, 0}, {*this, 1}, {*this, 2}, {*this, 3}};
    OxControllers Controllers{*this};
    OxActivePresets ActivePresets;
    OxPresetManagerT<OxAudioEffectPluginToAudioPluginAdapter> Presets;

    // A MIDI controller that goes through the presets
    struct {
        bool Enabled = false;
        int Controller = 0;
        int Channel = 0; // 0 any
        double Previous = 0.5;
    } PresetController;

protected:
    int editorMode = 0; // of OxEditorMode

    void CreateEditorContents() override;
    void DestroyEditorContents() override;
    void Process(float** inputs, float** outputs, int count) override;
    void ChooseProcessingBlockSize(float**, float**, int) override;
    void PrepareForProcessingOnce() override;
    bool HearsSideChain() override;
    void ForgetSound() override;
    void FinishBlock(float**, float**, int) override;
    void UpdateProcessing() override;

    // First in the destructors of derived classes, which a load in another thread would still use.
    void EndPresetChanges() { presetSwitcher.Stop(); }

private:
    // New modulators and multiparameters as they are stored, which is the same in all plug-ins
    struct Untouched {
        explicit Untouched(OxAudioEffectPluginToAudioPluginAdapter& newPlugin);

        OxXMLItem modulator, multiParameter;
    };
    const Untouched& GetUntouched();

    // Set-up
    void CreateEffect(OxPluginFunction entry);
    void AttachPluginHost();
    void DrawGroup(int firstParameter); // as DrawSettings, from the presets of the group
    void SetChannelNames(int inputBuses);
    void LoadActivePresetList(bool select);
    void RefreshParameterIndices();
    void SendEffectParameter(int innerIndex);
    ParameterBase* FindOutputGain() const;

    // Host parameters
    void CreateModulationParameters();
    void CreateModulatorParameters(OxLFO& modulator);
    void CreateMultiParameterParameters(OxMultiParameter& multiParameter);
    void CreateControllerParameters();
    void OnModulatorChanged(OxOnNotifyParams* params);
    void OnModulatorLayoutChanged(OxOnNotifyParams* params);
    void OnMultiParameterChanged(OxOnNotifyParams* params);
    void OnMultiParameterSettingChanged(OxOnNotifyParams* params);
    void OnControllerChanged(OxOnNotifyParams* params);

    // Settings change while no block is processed. What is heard goes on and glides to them.
    template <class Function>
    void ChangeSettings(Function change);
    void SetUpProcessing();
    void SetUpModulation();
    void FinishSetup(); // call it without locks
    void StoreHostSettings(const OxStoreContext& context);
    template <class Visit>
    void VisitIdleParameters(Visit visit);
    void StoreIdleParameters(const OxStoreContext& context);
    void StoreChannelMode(const OxStoreContext& context);
    void StoreAll(const OxStoreContext& context);
    void StoreLFO(const OxStoreContext& context);
    void StoreMultiParameters(const OxStoreContext& context);

    void Modulate(float** inputs, int count);
    void ApplyMIDI(int channel, int controller, double value);
    void ProcessPresetController(int channel, int controller, double value);
    void FeedMeters(float** inputs, float** outputs, int count);
    void CheckPresetTriggers();
    void OnPresetRequest(OxOnNotifyParams* params);
    void OnPresetChange(OxOnNotifyParams* params);
    void OnViewRefresh(OxOnNotifyParams* params);

    OxOwnedPointer<OxAudioEffectPluginHost> host;
    OxAudioEffectPlugin* effect = nullptr; // belongs to `host`
    OxInnerParameters effectParameters;
    OxPluginParameters* panel = nullptr; // shows the effect's parameters while an editor is open
    CounterGainState processingState;
    ParameterADSR* envelopeParameters[OxLFOsPresetBase::Count] = {}; // of the modulators
    const Untouched& untouched = GetUntouched();

    OxParameterInfo presetTriggers[2]; // previous and next, when they are moved up
    OxOnNotify presetChange;           // handled on the GUI thread
    int waitingRequests = 0;           // for it; under the lock of the windows
    OxPresetSwitcher presetSwitcher;

    // A host, a modulator or MIDI has changed parameters; handled on the GUI thread
    OxOnNotify modulatorChanged, modulatorLayoutChanged, multiParameterChanged, multiParameterSettingChanged,
        controllerChanged;

    std::atomic<int> loadCount = 0, stateCount = 0;
    OxXMLItem randomUndoSettings;
    int randomUndoSlot = -1;                    // where they belong; -1: nowhere
    OxRelaxed<bool> isChangingSettings = false; // under all locks; the host hears of it afterwards
    bool isModulating = false;                  // true when something moves parameters in this block
    OxLevelMeters* meters = nullptr;
    OxOwnedPointer<OxModulationEditor> modulationEditor;
    OxOnNotify viewRefresh;
    std::atomic<uint32_t> staleParts = 0; // what the view has yet to show
};
