#include "gui/dialogs/PresetWindowUI.h"

#include "core/Format.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/dialogs/ProgressWindow.h"

bool OxPresetWindowUI::AskText(const char* prompt, OxString& text, OxControl* parent)
{
    return OxAskText(OxTranslate(prompt), text, parent);
}

void OxPresetWindowUI::UpdateLayout(OxControl& control)
{
    control.UpdateLayout();
}

OxPresetProgress* OxPresetWindowUI::ShowProgress(const OxString& text, int steps, OxControl* owner)
{
    struct Progress : OxPresetProgress {
        Progress(OxControl* owner, const OxString& text, int steps) : window(owner, text, 0, steps, false) {}
        void SetText(const OxString& newText) override { window.SetText(newText); }
        void Advance() override { window.Advance(); }

        OxProgressWindow window;
    };
    return new Progress(owner, text, steps);
}
