#pragma once

#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "values/UnitValues.h"

// The plug-ins of this maker: eight slots of settings to switch between, upsampling, and random settings that
// can be undone.
class OxKorvantaAudioEffectPlugin : public OxAudioEffectPluginToAudioPluginAdapter {
public:
    class Header; // of the editor
    class ABCDEditor;
    class SettingsWindow;

    static constexpr int SlotCount = 8;
    static constexpr const char* SlotNames[SlotCount] = {"A", "B", "C", "D", "E", "F", "G", "H"};

    OxKorvantaAudioEffectPlugin();
    ~OxKorvantaAudioEffectPlugin() override;
    void Initialize(const OxString& productName, const OxString& makerName, OxPluginFunction entry,
                    int editorWidth, int editorHeight);
    void Store(OxStoreContext& context) override;

    // Programs select slots, as soon as something may be loaded
    void ProcessProgramChange(int offset, double position, int channel, int program) override;
    bool FinishPresetStep() override;

    int GetSlotNumber() const override
    {
        return OxAudioEffectPluginToAudioPluginAdapter::GetSlotNumber() * SlotCount + presetIndex;
    }
    void OnChangePreset(); // makes the selected slot the live one
    void SwitchBack();     // makes the previous slot live again, at first the second one
    void OnPresetMorph();  // lets the user blend the first four

    // A small amount varies the present settings; all new ones may also be mixed from presets.
    void RandomizeSettings(double amount, bool fromPresets);

    void UpdateUpsamplingFactor();
    bool IsChannelModeAvailable(int mode) const // surround takes effect with the next instance
    {
        return OxChannelModes[mode].inputs <= channelsPerBus;
    }

    // Of the live slot
    void CopySettings();
    void PasteSettings(); // nothing when there are none

    // The maker. Nothing is contacted unless the user's configuration names a server; he is told when it
    // doesn't.
    static OxString FindPage(const OxString& page, OxControl& window); // its address; empty without a server
    void ShowContactForm(OxControl& window);
    void MailSupport(OxControl& window);
    void SubmitPreset(OxControl& window);

    void ChangeEditorMode(int mode); // for all plug-ins of the maker
    static OxString GetStylePath();  // of what the user has chosen
    void ProcessUpdate() override;

protected:
    bool InitializeOxWindows() override;
    void CreateEditorContents() override;
    void EndEditing() override;
    void DestroyEditorContents() override;

    OxRelaxed<int> presetIndex = 0;  // the live slot
    OxRelaxed<int> selectedSlot = 0; // the slot that the user has chosen
    int previousSlot = -1;           // the slot that was live before; -1: none
    OxValueNumber<int> upsamplingValue{1, 1, 16};

private:
    static constexpr int None = -1;

    void OnEditorModeChanged(OxOnNotifyParams*) { RebuildEditor(); }
    void StoreSlots(const OxStoreContext& context);
    // With the editor lock held, as hosts save and load in any thread
    const OxXMLItem& GetSlot(int index) const { return slots[index] ? *slots[index] : initialSettings; }
    void StoreLiveSlot();

    std::atomic<int> requestedSlot = None;
    OxXMLItem initialSettings;                  // what a slot holds until something else is put there
    OxOwnedPointer<OxXMLItem> slots[SlotCount]; // that of the live one is out of date
    OxOnNotify editorModeChanged;               // posted, since the editor itself asks for it
    OxOwnedPointer<Header> header;              // while there is an editor
};
