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

    explicit OxRehearsal(Plugin& original);
    ~OxRehearsal();

    // Starts from the original's settings, which stay when chance finds nothing better.
    // Whoever takes all of them gets the output gain that they need.
    Plugin& Draw(const std::function<void(Plugin& plugin)>& draw, bool adjustsGain);

private:
    struct Impression {
        double peak = 0;
        double loudness = 0; // amplitude, of the quieter second
        bool ends = false;
    };
    Impression Listen(); // leaves the settings as they were
    void HurryOscillators();
    bool Accept(bool adjustsGain);
    void LimitParameters();

    std::unique_ptr<Plugin> plugin;
    int blockSize; // a fixed part of a second
    OxXMLItem original;
};
