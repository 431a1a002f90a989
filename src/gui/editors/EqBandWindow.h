#pragma once

#include "dsp/equalizer/EqualizerBase.h"
#include "gui/Window.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/ControlValue.h"
#include "gui/files/ItemClipboardButtons.h"

class OxButton;
class OxPanel;

// Response of a type of filter with a boost, from 20 Hz to 20 kHz, as a small picture.
OxList<OxDrawer::SmoothPoint> OxGetFilterTypeCurve(int type, const OxRectangle& area);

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
    void Changed(); // tells everybody

    void OnType(OxOnNotifyParams*) { Changed(); }
    void OnTypeDoubleClick(OxOnClickParams*) { EndModal(OxModalValue::OK); }
    void OnEditBegin(OxOnNotifyParams*) { equalizer.Edited.Begin(); }
    void OnEdit(OxOnNotifyParams*) { Changed(); }
    void OnEditEnd(OxOnNotifyParams*) { equalizer.Edited.End(); }
    void OnLinear(OxOnItemParams<OxCaptionButton*>*) { Changed(); }
    void OnInvert(OxOnItemParams<OxCaptionButton*>*);

    OxEqualizerBase& equalizer;
    const int arrangement;
    OxEqualizerBase::BandPoint& band;
    OxItemClipboardButtons clipboard;
    OxList<OxBorrowed<OxButton>> types;
    OxControlList values;
    OxControl *q, *gain, *order;
};
