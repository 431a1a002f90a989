#pragma once

#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"

#include <memory>
#include <stdexcept>
#include <string>

// Sets up the plug-in by lines as musicians would describe them, and stores it as a preset.
//   Filter 1 - Frequency = 900 Hz                          a parameter, as the plug-in shows it
//   LFO 1 - Mode = Envelope                                a setting that isn't a parameter
//   LFO 1 -> Filter 1 - Frequency = 200 Hz ... 900 Hz      moves a parameter; also a MultiParameter
//   MultiParameter 1 -> Gain = 0.00 dB | 0.00 dB | 3.00 dB the same, through more than two values
class PresetEditor {
public:
    using Plugin = OxAudioEffectPluginToAudioPluginAdapter;

    PresetEditor();

    void Start(); // a preset, from the settings of a new plug-in
    void Set(const std::string& name, const std::string& value); // throws std::runtime_error
    void Store(OxXMLItem& preset);
    void StoreModulator(OxXMLItem& preset); // the first one
    void StoreFilter(OxXMLItem& preset);    // the first one
    void StoreShape(OxXMLItem& preset);     // of the first modulator
    Plugin& GetPlugin() { return *plugin; }

private:
    int FindParameter(const std::string& name);
    double GetPosition(int parameter, const std::string& value);
    bool SetSpecial(const std::string& name, const std::string& value);
    void AddTarget(const std::string& owner, const std::string& parameter, const std::string& values);

    std::unique_ptr<Plugin> plugin;
    OxXMLItem untouched{"preset"};
};
