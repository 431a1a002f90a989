#pragma once

#include "korvanta/SettingsWindow.h"

// Chooses the channels that are processed in surround, and tells which speaker each one feeds.
class OxKorvantaAudioEffectPlugin::SettingsWindow::SurroundSettingsWindow : public OxWindow {
public:
    SurroundSettingsWindow(OxKorvantaAudioEffectPlugin& plugin, OxControl* owner);

private:
    void OnChannel(OxOnNotifyParams*) { plugin.InitProcessing(); }

    OxKorvantaAudioEffectPlugin& plugin;
};
