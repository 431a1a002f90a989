#pragma once

#include "plugin/AudioPlugin.h"
#include "plugin/inner/AudioEffectPlugin.h"
#include "plugin/inner/PluginHost.h"
#include "plugin/parameters/ParameterFactory.h"

// The host-facing plug-in as long as there is no modulation around the effect.
class OxEffectOnlyPlugin : public OxEventTarget, public OxAudioPlugin
{
public:
    OxEffectOnlyPlugin();
    ~OxEffectOnlyPlugin() override;

    void Initialize(const OxString& productName, const OxString& makerName, OxPluginFunction entry,
                    int editorWidth, int editorHeight);

    void InitProcessing() override;
    void ProcessUpdate() override;
    int GetEffectLatency() override;
    int GetTailSize() override;
    int GetInputGroupCount() override;
    bool AdjustOutputGain(double factor) override;

    void Store(OxStoreContext& context) override;
    virtual void StoreSettings(const OxStoreContext& context); // what presets hold

protected:
    void UpdateProcessing() override;
    void ChooseProcessingBlockSize(float** inputs, float** outputs, int count, bool replacing) override;
    void Process(float** inputs, float** outputs, int count) override;

private:
    void SetChannelNames(int inputBuses);
    void StoreChannelMode(const OxStoreContext& context);

    int Version = 0x70A00; // of the state that was loaded last
    OxInnerParameters EffectParameters;
    OxPluginParameters* ParameterPanel = nullptr;
    CounterGainState GainState; // shared with the effect
    OxOwnedPointer<OxAudioEffectPluginHost> Host;
    OxAudioEffectPlugin* Effect = nullptr; // the host deletes it
};
