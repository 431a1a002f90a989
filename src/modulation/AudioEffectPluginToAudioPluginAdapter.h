#pragma once

#include "modulation/ActivePresets.h"
#include "modulation/Controllers.h"
#include "modulation/LFOsPresetBase.h"
#include "modulation/LevelMeters.h"
#include "modulation/ModulationView.h"
#include "modulation/MultiParameter.h"
#include "plugin/AudioPlugin.h"
#include "plugin/inner/AudioEffectPlugin.h"
#include "plugin/inner/PluginHost.h"
#include "plugin/parameters/ParameterFactory.h"

// The plug-in around an inner effect. It moves the effect's parameters, and its own, by modulators,
// multiparameters and MIDI, in this order before each piece of a block.
class OxAudioEffectPluginToAudioPluginAdapter : public OxEventTarget,
                                                public OxAudioPlugin,
                                                public OxPresetBase
{
public:
    OxAudioEffectPluginToAudioPluginAdapter();
    ~OxAudioEffectPluginToAudioPluginAdapter() override;

    // Without an effect, when that can't be created, the plug-in stays silent.
    void Initialize(const OxString& productName, const OxString& vendorName, OxPluginFunction entry,
                    int editorWidth, int editorHeight);
    OxAudioEffectPlugin* GetEffect() const { return effect; }

    // Settings: of the host's state, and what of it belongs to presets
    void Store(OxStoreContext& context) override;
    void StoreSettings(const OxStoreContext& context);
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);
    void LoadActivePreset(); // the current one

    // Random settings: 1 all anew, less a variation
    void GenerateRandomSettings(double amount);
    int GenerateRandomSettingsSmart(); // from presets; 0 when there are too few of them
    void GenerateRandomSettingsForMultiParameters(double amount);

    // Presets by MIDI or automation; on the GUI thread once there is one.
    void RequestPresetChange(int offset);
    // Moves a parameter by the next MIDI controller that the user touches; throws when all are in use.
    void AssignFreeController(const OxString& parameter);

    void InitProcessing() override;
    void SetMeters(OxLevelMeters* newMeters); // null for none
    void SetView(OxModulationView* newView);  // null for none
    OxModulationView& GetView() { return *view; }

    // For the modulation
    void RestartInterpolation(); // the next block takes all values as they are
    CounterGainState& GetProcessingState() { return processingState; }
    void OnLearnableAutomation(int index, double value);

    // As a host and an inner effect see it
    void SendAutomation(int index, double value) override;
    int GetEffectLatency() override;
    int GetTailSize() override;
    int GetEffectInputChannelCount() override;
    int GetEffectOutputChannelCount() override;
    int GetInputChannelCount() override;
    int GetOutputChannelCount() override;
    int GetInputGroupCount() override; // that the effect processes now
    bool AdjustOutputGain(double factor) override;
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

protected:
    void Process(float** inputs, float** outputs, int count) override;
    void ChooseProcessingBlockSize(float** inputs, float** outputs, int count, bool replacing) override;
    void PrepareForProcessingOnce(float** inputs, float** outputs, int count) override;
    void FinishBlock(float** inputs, float** outputs, int count, bool replacing) override;
    void UpdateProcessing() override;

private:
    // Steps one preset on when its value is moved up.
    struct PresetTrigger {
        OxParameterInfo Info;
        double Previous = 0;
    };

    OxOwnedPointer<OxAudioEffectPluginHost> host;
    OxAudioEffectPlugin* effect = nullptr; // of the host
    OxInnerParameters effectParameters;
    OxPluginParameters* panel = nullptr; // of the effect's parameters, while an editor is open
    CounterGainState processingState;
    int stateVersion = 0x70A00; // of the settings loaded last
    int editorMode = 0;

    PresetTrigger previousPreset, nextPreset;
    int pendingPresetOffset = 0;

    OxLevelMeters* meters = nullptr;
    OxModulationView emptyView, *view = &emptyView;
};
