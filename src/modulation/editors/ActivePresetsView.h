#pragma once

#include "gui/Control.h"

class OxAudioEffectPluginToAudioPluginAdapter;
class OxCaptionButton;
class OxColorBox;
class OxMultiParameter;
class OxPeakMeter;
class OxStatic;

// What the editor shows first while there are active presets: their list, and knobs for the multiparameters
// that have a name. A button switches to the full editor and back.
class OxActivePresetsView : public OxEventTarget {
public:
    using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

    OxActivePresetsView(Adapter& adapter, OxControl& editor);
    ~OxActivePresetsView() override;

    OxControl& GetFullEditor() { return *fullEditor; } // for its contents
    void Show();                                       // as the settings are now
    void ShowMultiParameters();                        // their values
    void InitProcessing();                             // sample rate or channels have changed

private:
    void CreateList();
    void CreateImage();
    void CreateMeters();
    void ShowImage();
    void CreateKnobs();
    void CreateKnob(OxControl& row, OxMultiParameter& multiParameter);
    void CreateSwitch(OxControl& row, OxMultiParameter& multiParameter);

    void OnEdit(OxOnItemParams<OxCaptionButton*>*) { Show(); }
    void OnEditClick(OxOnClickParams*) { Show(); }
    void OnSelected(OxOnNotifyParams*);

    Adapter& adapter;
    OxControl& editor;
    OxControl *simpleView, *fullEditor;
    OxControl* knobs = nullptr;
    OxControl* list = nullptr;
    OxColorBox* imageBox = nullptr;
    OxStatic* image = nullptr;
    OxPeakMeter* meters = nullptr;
    OxControl* controls[4] = {}; // of the multiparameters; null for those without a name
};
