/*
 * Opens a modal color editor on a click and passes each change made there to the button at once,
 * with a notification. The color from before the click is set again unless the dialog ends with
 * OK.
 */
#include "gui/styles/ColorSelectButton.h"

#include "core/Translations.h"
#include "gui/controls/DialogButtons.h"
#include "gui/styles/ColorEditor.h"

void OxColorSelectButton::Click(Point position)
{
    OxColorButton::Click(position);
    OxColor before = GetColor();
    OxColorEditor editor(nullptr, GetID() + "Editor");
    OxDialogButtons::CreateOkCancel(editor).button->SetFocus(); // the palette would take Return
    editor.layouts.MoveItem(editor.layouts.GetCount() - 1, 0);  // below all others
    editor.CreateWindow(this, OxTranslate("Select a color"));
    editor.SetControlType(OxControlType::Window);
    editor.SetCaptionType(OxCaptionType::Large);
    editor.RealizeWindow();
    editor.SetColor(before);
    editor.OnNotify.AddHandler(this, &OxColorSelectButton::OnEditorChange);
    // Cancel has to set the old color actively, since OnEditorChange has already replaced it, and
    // the notification then tells listeners to go back too.
    SetColor(editor.RunModal() == OxModalValue::OK ? editor.GetColor() : before);
    PostNotify();
}

void OxColorSelectButton::OnEditorChange(OxOnNotifyParams* params)
{
    SetColor(static_cast<OxColorEditor*>(params->sender)->GetColor());
    PostNotify();
}
