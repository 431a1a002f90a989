#pragma once

#include "modulation/LFO.h"

// The modulators of a plug-in, which also have presets as a whole.
class OxLFOsPresetBase : public OxPresetBase {
public:
    static constexpr int Count = 4;

    explicit OxLFOsPresetBase(OxAudioEffectPluginToAudioPluginAdapter& adapter);

    OxLFO& operator[](int index) { return lfos[index]; }
    OxLFO* begin() { return lfos; }
    OxLFO* end() { return lfos + Count; }

    bool IsActive(); // whether any modulator works

    void RandomizeModulators(); // enables one to three of them
    void RandomizeEnabledModulators();
    void RandomizeOrDisableModulators();
    void DisableAllModulators();
    void RestoreEnabledModulatorTargets();
    void ForgetTargetValues();
    double GetUnmodulatedValue(int parameter); // what it would be if no modulator ran
    // In between, under the state lock, the targets have their values before modulation, which may change.
    void LeaveTargets();
    void ReturnToTargets();
    void SetEnabled(bool on);

    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);

    OxAudioEffectPluginToAudioPluginAdapter& Adapter;
    bool Enabled = true; // switch of all
    OxPresetManagerT<OxLFOsPresetBase> Presets;

private:
    void Randomize(uint32_t mask);

    struct Left {
        int parameter;
        double value;
    };

    OxLFO lfos[Count];
    OxList<Left> leftTargets;
};
