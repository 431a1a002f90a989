#pragma once

#include "core/XMLItem.h"

#include <functional>
#include <memory>

class OxAudioEffectPluginToAudioPluginAdapter;

// Another instance of a plug-in. Random settings are drawn there and play a short sound, so that the user
// never hears those that are too loud, can't be heard or don't end.
class OxRehearsal {
public:
    using Plugin = OxAudioEffectPluginToAudioPluginAdapter;

    // All new settings get the output gain that they need. Variations leave it, and may be as loud as what
    // they vary.
    OxRehearsal(Plugin& original, bool adjustsGain);
    ~OxRehearsal();

    // Starts from the original's settings, which stay when chance finds nothing better.
    Plugin& Draw(const std::function<void(Plugin& plugin)>& draw);

private:
    struct Impression {
        double peak = 0;
        double loudness = 0; // amplitude, of the quieter second
        bool ends = false;
    };
    Impression Listen(); // leaves the settings as they were
    void HurryOscillators();
    bool Accept();
    void AcceptOriginal();
    void LimitParameters();

    const bool adjustsGain;
    std::unique_ptr<Plugin> plugin;
    int blockSize; // a fixed part of a second
    OxXMLItem original;
    Impression worst; // that is accepted
};
