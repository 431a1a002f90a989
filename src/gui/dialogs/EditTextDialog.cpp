/*
 * Asks for a text in a dialog that can be used in two ways. A caller that waits runs it modally
 * and reads the text after OK. A caller that doesn't wait adds a handler to OnText before the
 * dialog is shown, and TellText calls it once the dialog closes with OK. The constructor builds
 * the same controls for both and arranges them by whether the text has several lines.
 */
#include "gui/dialogs/EditTextDialog.h"

#include "gui/controls/Button.h"
#include "gui/controls/KeyboardControl.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

OxEditTextDialog::OxEditTextDialog(OxControl* owner, const OxContentDataRef& explanation,
                                   const OxString& text, const OxString& title, const OxEditOptions& options,
                                   bool canCancel)
    : OxWindow(owner, options.multiLine ? "EditDialogMultiLine" : "EditDialog", title,
               {OxGetWorkArea(owner).GetWidth() / 4, 1})
{
    Set(OxControlFlag::SaveWindowSize, options.multiLine); // a number needs less room than a name
    SetHelp(explanation.GetText());
    captionButtons &= ~CaptionHelp; // it can be read anyway
    if (title.IsEmpty())
        captionType = OxCaptionType::None;

    auto* buttons = new OxLayoutBottom(this);
    auto* ok = new OxButton(this, "Ok", OxButton::OK);
    ok->MakeDefaultButton();
    buttons->Add(ok);
    if (canCancel)
        buttons->Add(new OxButton(this, "Cancel", OxButton::Cancel));

    editor = new OxEdit(this, "Editor", text, false);
    editor->SetOptions(options);
    // The explanation was set as the help of the dialog above, and the editor shares it.
    editor->Set(OxControlFlag::UseParentHelp);
    editor->layoutBorder = {5, 5};
    (new OxLayoutBottom(this))->Add(new OxKeyboardControl(this, "Keyboard", *editor));
    // The control that gets the client area. It is the editor, unless a single line comes with an
    // explanation: then the explanation gets it and the editor goes to the bottom.
    OxControl* rest = editor;
    if (options.multiLine)
        editor->minimalClientSize = {200, 200};
    else
        editor->SelectAll();
    if (!explanation.IsEmpty()) {
        auto* info = new OxStatic(this, "Info", explanation, true);
        info->Set(OxControlFlag::Plastic);
        info->layoutBorder = {5, 10};
        if (options.multiLine) {
            (new OxLayoutTop(this))->Add(info);
        } else {
            (new OxLayoutBottom(this))->Add(editor);
            rest = info;
        }
    }
    SetClientControl(rest);
    editor->SetFocus();
}

// The flags are cleared before the window is realized, so that neither a saved nor a centred
// position competes with this one. A control at 100, 50 that is 20 high puts the dialog at 100,
// 70.
void OxEditTextDialog::PlaceBelow(OxControl& control)
{
    Set(OxControlFlag::AutoSaveState, false);
    Set(OxControlFlag::MoveToCenter, false);
    RealizeWindow();
    PlaceOnScreen(control.GetScreenOrigin() + Point{0, control.GetCurrentSize().y});
}

void OxEditTextDialog::NotifyClose()
{
    // Without this, a second close would add TellText again and tell the text twice.
    OnClose.RemoveHandlersOf(this);
    OnClose.AddHandler(this, &OxEditTextDialog::TellText); // the last one, since others may delete the dialog
    OxWindow::NotifyClose();
}

void OxEditTextDialog::TellText(OxOnNotifyParams*)
{
    // Cancel and other ways of closing tell nothing, so a handler can't learn from OnText that the
    // user gave up.
    if (modalResult == OxModalValue::OK)
        OnText.Call({{nullptr, this}, GetText()});
}

bool OxAskText(const OxContentDataRef& explanation, OxString& text, OxControl* owner, const OxString& title,
               const OxEditOptions& options, bool canCancel)
{
    OxNormalCursor cursor;
    OxEditTextDialog dialog(owner, explanation, text, title, options, canCancel);
    if (dialog.RunModal() != OxModalValue::OK)
        return false;
    // Assigned only after OK, which keeps the caller's text intact otherwise.
    text = dialog.GetText();
    return true;
}

OxEditTextDialog* OxAskTextAsync(const OxContentDataRef& explanation, const OxString& text,
                                 const OxOnText::Handler& handler, OxControl* owner, const OxString& title,
                                 const OxEditOptions& options, bool canCancel)
{
    OxNormalCursor cursor;
    auto* dialog = new OxEditTextDialog(owner, explanation, text, title, options, canCancel);
    dialog->OnText.AddHandler(handler);
    // The handler is in place before the dialog appears. The call returns while the dialog is
    // open, so the caller can still move it with PlaceBelow.
    dialog->ShowModalAsync(owner);
    return dialog;
}

OxEditTextDialog* OxAskMultiLineTextAsync(const OxContentDataRef& explanation, const OxString& text,
                                          const OxOnText::Handler& handler, OxControl* owner,
                                          const OxString& title, const OxEditOptions& options, bool canCancel)
{
    // A copy, since the caller's options are constant. All but the number of lines stays as given.
    OxEditOptions lines = options;
    lines.multiLine = true;
    return OxAskTextAsync(explanation, text, handler, owner, title, lines, canCancel);
}
