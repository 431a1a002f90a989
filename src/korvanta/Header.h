#pragma once

#include "korvanta/GainMeasurement.h"
#include "korvanta/KorvantaAudioEffectPlugin.h"

class OxButton;
class OxCaptionButton;
class OxControl;
class OxMenu;
class OxSelector;
class OxSwitcher;

// The frame that the editors of this maker have in common: the product's name, buttons in the caption, and at
// the right edge the slots of settings and what concerns the whole sound.
class OxKorvantaAudioEffectPlugin::Header : public OxEventTarget {
public:
    explicit Header(OxKorvantaAudioEffectPlugin& plugin);
    ~Header() override;

    void EndMeasurement() { measurement.Release(); }
    void Update(); // shows what has changed, 20 times a second

private:
    struct MenuCommand;
    static const MenuCommand MenuCommands[];
    static constexpr int FirstCommand = 10; // ids below are editor modes

    void CreateCaption();
    void CreateColumn();
    OxButton* CreateButton(const char* name, const OxContentDataRef& content, const OxString& help,
                           void (Header::*onClick)(OxOnClickParams*));
    void ContinueMeasurement();

    void OnChannelMode(OxOnItemParams<OxCaptionButton*>*);
    void OnChannelModeMenu(OxOnNotifyParams*);
    void OnSettings(OxOnItemParams<OxCaptionButton*>*);
    void OnSettingsMenu(OxOnNotifyParams*);
    void ShowSettings();
    void ShowMIDISettings() { plugin.ShowMIDISettings(); }
    void EditStyle();
    void SetDefaultSize();
    void ResetSizeAndStyle();
    void SetDefaultSettings();
    void CheckForUpdates();
    void OpenHomePage();
    void OpenTutorials() { OpenPage("/audiotutorials/"); }
    void OpenPage(const OxString& page);
    void ContactSupport() { plugin.ShowContactForm(editor); }
    void MailSupport() { plugin.MailSupport(editor); }
    void AddEditorModes();

    void OnRandom(OxOnItemParams<OxCaptionButton*>*);
    void OnUpsampling(OxOnNotifyParams*) { plugin.UpdateUpsamplingFactor(); }
    void OnAGC(OxOnClickParams*) { plugin.SetGainCompensation(plugin.agcRequested); }
    void OnMeasureGain(OxOnClickParams*);
    void OnSlot(OxOnNotifyParams*) { plugin.OnChangePreset(); }
    void OnSwitchBack(OxOnClickParams*) { plugin.SwitchBack(); }
    void OnMorph(OxOnClickParams*) { plugin.OnPresetMorph(); }
    void OnCopy(OxOnClickParams*) { plugin.CopySettings(); }
    void OnPaste(OxOnClickParams*) { plugin.PasteSettings(); }

    OxKorvantaAudioEffectPlugin& plugin;
    OxControl& editor;
    OxControl* column;
    OxOwnedPointer<OxMenu> menu; // that was shown last
    OxOwnedPointer<SettingsWindow> settingsWindow;
    OxCaptionButton* channelMode;
    OxButton* agc;
    OxSwitcher* upsampling;
    OxSelector* slots;
    int shownChannelMode = -1, shownSlot = 0, shownUpsampling = 1;
    bool showsCompensation = false;
    OxOwnedPointer<OxGainMeasurement> measurement; // while the user waits for it
};
