#pragma once

#include "core/StringList.h"
#include "gui/Panel.h"
#include "gui/Window.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"

class OxEnableButton;
template <class Record>
class OxControllerPanel;

// Window for what MIDI moves directly, and for the controller that goes through the presets. With "Learn", a
// record takes what the user touches.
class OxControllerEditor : public OxWindow, public OxPresetBase {
public:
    using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

    OxControllerEditor(OxControl* owner, Adapter& adapter);

    void SelectController(int row, bool learn);
    void LearnController(int channel, int controller); // as the records have them
    void LearnNote(int channel, int note);

    void Actualise() override;

    // As an owner of presets
    OxPresetManagerT<OxControllerEditor> presets;
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);

private:
    void AddPresetSwitch();

    Adapter& adapter;
    OxControllerPanel<OxController>* controllers;
    OxControllerPanel<OxNoteController>* notes;
    OxControl* presetSwitch;
    OxEnableButton* presetSwitchEnable;
    OxControlList presetSwitchValues;
    bool learnsPresetSwitch = false;
    OxStringList controllerNames;
};
