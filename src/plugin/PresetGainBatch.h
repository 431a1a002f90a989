#pragma once

#include "presets/PresetDocument.h"

class OxAudioPlugin;
class OxControl;
class OxPresetManagerBase;

// Makes all presets of a plug-in as loud as their input. Between the two steps for each preset the host goes
// on playing for the measuring time.
class OxPresetGainBatch {
public:
    static constexpr int MeasuringTime = 5000; // ms

    OxPresetGainBatch(OxAudioPlugin& plugin, OxPresetManagerBase& presets); // switches the compensation on
    int GetCount() const { return all.GetCount(); }
    void LoadPreset(int index, OxControl* parent);
    // Writes it into the preset loaded last, unless others have changed that.
    void StoreGain(OxControl* parent);

private:
    OxAudioPlugin& plugin;
    OxPresetManagerBase& presets;
    OxPresetDocument document; // as it was at the start
    OxPresetList all;
    const OxXMLItem* loaded = nullptr; // null when it is damaged
};
