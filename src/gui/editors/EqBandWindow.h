#pragma once

#include "dsp/equalizer/EqualizerBase.h"
#include "gui/Window.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/ControlValue.h"
#include "gui/files/FileDialog.h"
#include "presets/ItemClipboard.h"

class OxButton;
class OxPanel;

// Settings of one band of an equalizer. OnNotify tells of changes.
class OxEqBandWindow : public OxWindow {
public:
    OxEqBandWindow(OxEqualizerBase& equalizer, int index, int arrangement); // an OxEditorMode
    ~OxEqBandWindow() override { equalizer.Edited.End(); }

    void Actualise() override;

private:
    static constexpr int TypeCount = OxFilterType::Notch + 1;

    void CreateTypes();
    void CreateSettings();
    void CreateHarmonics();
    OxPanel* CreatePanel(const char* id, const char* caption, const char* help);
    OxControlValue* AddValue(OxPanel& panel, const char* id, const char* label, OxValue* value,
                             const char* help);
    void Changed();                                                  // tells everybody
    OxString AskForFile(OxFileDialog::Mode mode, const char* title); // empty: none

    void OnType(OxOnNotifyParams*) { Changed(); }
    void OnTypeDoubleClick(OxOnClickParams*) { EndModal(OxModalValue::OK); }
    void OnEditBegin(OxOnNotifyParams*) { equalizer.Edited.Begin(); }
    void OnEdit(OxOnNotifyParams*) { Changed(); }
    void OnEditEnd(OxOnNotifyParams*) { equalizer.Edited.End(); }
    void OnLinear(OxOnItemParams<OxCaptionButton*>*) { Changed(); }
    void OnInvert(OxOnItemParams<OxCaptionButton*>*);
    void OnCopy(OxOnItemParams<OxCaptionButton*>*);
    void OnPaste(OxOnItemParams<OxCaptionButton*>*);
    void OnLoad(OxOnItemParams<OxCaptionButton*>*);
    void OnSave(OxOnItemParams<OxCaptionButton*>*);

    OxEqualizerBase& equalizer;
    const int arrangement;
    OxEqualizerBase::BandPoint& band;
    OxItemClipboard clipboard{"EqBand"};
    OxList<OxBorrowed<OxButton>> types;
    OxControlList values;
    OxControl *q, *gain, *order;
};
