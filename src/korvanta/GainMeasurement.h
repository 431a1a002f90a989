#pragma once

#include "gui/dialogs/ProgressWindow.h"
#include "plugin/PresetGainBatch.h"

class OxAudioEffectPluginToAudioPluginAdapter;

// Sets the output gain to what makes the sound as loud as its input, of the present settings or of all
// presets one after the other. Listens while the host plays, and shows a window for that time.
class OxGainMeasurement {
public:
    OxGainMeasurement(OxAudioEffectPluginToAudioPluginAdapter& plugin, OxControl& owner, bool forAllPresets);
    ~OxGainMeasurement();

    bool Continue(); // 20 times a second; false when it is done. Throws when the user cancels.

private:
    void StartPreset();

    OxAudioEffectPluginToAudioPluginAdapter& plugin;
    OxControl& owner;
    OxOwnedPointer<OxPresetGainBatch> batch; // none for the present settings
    int count = 1, current = 0;              // settings to measure
    int loadCount = 0;                       // when they were there; the measurement ends when others come
    uint64_t startTime = 0;                  // of the current ones, in milliseconds
    OxOwnedPointer<OxProgressWindow> window;
};
