/*
 * Declares the window for settings that belong to the computer or the processing rather than to a
 * preset. The Add methods fill its panels, and the On methods pass changes to the plug-in, in part
 * through the Set methods.
 */
#pragma once

#include "gui/Window.h"
#include "gui/controls/CheckBox.h"
#include "korvanta/KorvantaAudioEffectPlugin.h"

// What concerns the processing and the computer but is no part of a preset.
class OxKorvantaAudioEffectPlugin::SettingsWindow : public OxWindow {
public:
    class SurroundSettingsWindow;

    SettingsWindow(OxKorvantaAudioEffectPlugin& plugin, OxControl* owner);

private:
    struct Switch;
    // Defined with its type in the source file; being a member, its lambdas may call the private
    // setters.
    static const Switch Switches[];

    OxControl* AddPanel(const char* id, const char* caption);
    void AddSwitches(OxControl& panel);
    void AddChannelModes(OxControl& panel);
    void AddProtections(OxControl& panel);

    void OnSwitch(OxOnNotifyParams* params);
    void SetPresetExchange(bool on);
    void SetHighQualityUpsampling(bool on);
    void SetCompatibility(bool on);
    void SetSurround(bool on);
    void OnExchangeNow(OxOnClickParams*);
    void OnChannelMode(OxOnNotifyParams* params);
    void OnSurroundSettings(OxOnClickParams*);
    void OnProtection(OxOnNotifyParams* params);

    // Not owned, so the plug-in must outlive the window.
    OxKorvantaAudioEffectPlugin& plugin;
    OxCheckBoxGroup channelModes, protections;
};
