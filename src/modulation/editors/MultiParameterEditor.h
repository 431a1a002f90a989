#pragma once

#include "gui/Window.h"
#include "modulation/editors/BankEditor.h"

class OxEdit;

// Window for one multiparameter: how it works, and the parameters that it moves. Changes are heard at once.
class OxMultiParameterEditor : public OxWindow {
public:
    OxMultiParameterEditor(OxControl* owner, OxMultiParameter& multiParameter);

    void Actualise() override;

private:
    class Targets;

    void AddCaptionButtons();
    void AddSettings(OxControl& panel);
    OxEdit* AddEdit(OxControl& panel, const char* editId, const char* editHelp, const OxString& text);
    void ShowButtons(); // in the main window
    void ShowMode();

    void OnCopy(OxOnItemParams<OxCaptionButton*>*) { multiParameter.CopyToClipboard(); }
    void OnPaste(OxOnItemParams<OxCaptionButton*>*);
    void OnName(OxOnNotifyParams*);
    void OnMode(OxOnNotifyParams* params);
    void OnValueMode(OxOnNotifyParams*);
    void OnSetDefault(OxOnClickParams*);
    void OnEditInfo(OxOnClickParams*);

    OxMultiParameter& multiParameter;
    OxEdit *name, *group;
    OxControl* switchTime;
    OxControlList values;
    Targets* targets;
};
