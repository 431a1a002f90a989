#pragma once

#include "gui/Window.h"

class OxSignalGenerator;
class OxValue;

// Window for what reshapes the wave of a generator after its layers are mixed, and for a sample among these.
// The generator isn't rebuilt: OnNotify tells of each change.
class OxSignalGeneratorEditorAdvanced : public OxWindow {
public:
    OxSignalGeneratorEditorAdvanced(OxControl* owner, OxSignalGenerator& generator);

private:
    OxControl* AddPanel(OxControl& parent, const char* panelId, const char* caption, const char* panelHelp);
    void AddSample(OxControl& parent);
    void AddShape(OxControl& parent);
    void AddHarmonics(OxControl& parent);
    void AddTransformations();
    void AddValue(OxControl& panel, const OxString& valueId, const char* label, const char* valueHelp,
                  OxValue* value);

    void OnEdit(OxOnNotifyParams*) { PostNotify(); }
    void OnEditBegin(OxOnNotifyParams*);
    void OnEditEnd(OxOnNotifyParams*);
    void OnLoadSample(OxOnItemParams<OxCaptionButton*>*);

    OxSignalGenerator& generator;
    OxControl* samplePanel = nullptr;
};
