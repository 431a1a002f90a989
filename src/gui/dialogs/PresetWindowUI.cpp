/*
 * Puts a preset's questions to the user in a translated text dialog and passes layout requests on.
 */
#include "gui/dialogs/PresetWindowUI.h"

#include "core/Format.h"
#include "gui/dialogs/EditTextDialog.h"

bool OxPresetWindowUI::AskText(const char* prompt, OxString& text, OxControl* parent)
{
    return OxAskText(OxTranslate(prompt), text, parent);
}

void OxPresetWindowUI::UpdateLayout(OxControl& control)
{
    control.UpdateLayout();
}
