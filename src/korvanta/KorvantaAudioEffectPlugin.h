#pragma once

#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "values/UnitValues.h"

// The plug-ins of this maker: eight slots of settings to switch between, upsampling, and random settings that
// can be undone.
class OxKorvantaAudioEffectPlugin : public OxAudioEffectPluginToAudioPluginAdapter {
public:
    static constexpr int SlotCount = 8;

    OxKorvantaAudioEffectPlugin();
    ~OxKorvantaAudioEffectPlugin() override { EndPresetChanges(); }
    void Initialize(const OxString& productName, const OxString& makerName, OxPluginFunction entry,
                    int editorWidth, int editorHeight);
    void Store(OxStoreContext& context) override;

    void OnChangePreset(); // makes the selected slot the live one
    void SwitchBack();     // to the slot before, at first to the second one

    // A small amount varies the present settings; all new ones may also be mixed from presets.
    void RandomizeSettings(double amount, bool fromPresets);
    void UndoRandomSettings(); // once

    void UpdateUpsamplingFactor();

protected:
    int presetIndex = 0;   // the live slot
    int selectedSlot = 0;  // by the user
    int previousSlot = -1; // that was live before, or -1
    OxValueNumber<int> upsamplingValue{1, 1, 16};

private:
    void StoreSlots(const OxStoreContext& context);

    OxXMLItem settingsSlots[SlotCount]; // that of the live slot is out of date
    OxXMLItem randomUndoSettings;
    bool randomUndoStored = false;
};
