/*
 * Builds two forms in which the user writes a message: a free note with an e-mail address, and a
 * description that goes with a preset. Both use the helpers above them for labelled fields and for
 * the explanation at the top, and both end with OK or Cancel. The windows only collect the input.
 * For a preset, GetNote reads the fields in one go.
 */
#include "gui/dialogs/NoteWindow.h"

#include "core/Format.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"

namespace {
// The field becomes a child of the window under this ID. The pointer is returned so that the
// caller can add help and read the text later.
OxEdit* AddField(OxControl& window, const char* id, const char* label)
{
    auto* field = new OxEdit(&window, id);
    window.AddLabeledControl(OxLabel(label), field);
    return field;
}

OxContentDataRef MakeExplanation(const OxString& text)
{
    // Empty content, rather than a picture without a text, is what tells the constructor of
    // OxNoteWindow to leave out the explanation.
    if (text.IsEmpty())
        return OxContentDataRef();
    OxContentDataRef content = OxContentDataRef::FromTextAndBitmap(text, OxStdBitmap::Notice);
    content.Change().textFlags = OxTextFlags::Value(OxTextFlags::Justify | OxTextFlags::Middle);
    return content;
}

void AddExplanation(OxControl& window, const OxContentDataRef& explanation)
{
    auto* info = new OxStatic(&window, "info", explanation, true);
    info->Set(OxControlFlag::Plastic);
    (new OxLayoutTop(&window))->Add(info);
}
} // namespace

OxNoteWindow::OxNoteWindow(OxControl* owner, const OxString& id, const OxString& explanation,
                           const OxString& title)
    : OxNoteWindow(owner, id, MakeExplanation(explanation), title)
{
}

OxNoteWindow::OxNoteWindow(OxControl* owner, const OxString& id, const OxContentDataRef& explanation,
                           const OxString& title)
    : OxWindow(owner, id, title.IsEmpty() ? OxTranslate("Enter your note") : title)
{
    Set(OxControlFlag::SaveChildState);
    SetHelp(explanation.GetText());
    captionButtons &= ~CaptionHelp; // it can be read anyway
    if (!explanation.IsEmpty())
        AddExplanation(*this, explanation);
    // Two columns, for the label and its field. The grid is made before the field is added.
    new OxLayoutGrid(this, 2);
    email = AddField(*this, "email", "E-mail");
    email->SetHelp(OxTranslate("<name>E-mail</name> is where Korvanta can answer."));
    note = new OxMultiLineEdit(this, "text");
    note->SetHelp(OxTranslate("<name>Note</name> is what you write to Korvanta."));
    // An exception to SaveChildState above: the address is kept for the next time, but the note
    // starts afresh.
    note->Set(OxControlFlag::EnableSaveState, false);
    note->minimalClientSize = {300, 300};
    SetClientControl(note);
    OxDialogButtons::CreateOkCancel(*this);
}

OxNoteWindowWithAttachement::OxNoteWindowWithAttachement(const OxString& id, const OxString& title)
    : OxWindow(nullptr, id, title.IsEmpty() ? OxTranslate("Submit preset") : title)
{
    // Here no field is excepted, so all four can come back the next time.
    Set(OxControlFlag::SaveChildState);
    AddExplanation(*this,
                   MakeExplanation(OxTranslate(
                       "If you click OK, the current settings will be sent to Korvanta. We can then make it "
                       "public in the next version or even create a template from it. You can add "
                       "information about yourself, which may be seen by all users of the preset. Creators "
                       "of good presets may also be rewarded with free software.")));
    minimalClientSize.x = 300;
    OxDialogButtons::CreateOkCancel(*this);
    new OxLayoutOccupyBorder(this, 0, 8, 0, 8);
    new OxLayoutGrid(this, 2);
    name = AddField(*this, "name", "Name");
    email = AddField(*this, "email", "E-mail");
    website = AddField(*this, "www", "Website");
    notes = AddField(*this, "note", "Notes");
    email->SetHelp(OxTranslate("<name>E-mail</name> is where Korvanta can answer."));
    // The e-mail field is left out because it got its own help above.
    for (OxEdit* field : {name, website, notes})
        field->SetHelp(OxTranslate("Not required"));
}

OxPresetNote OxNoteWindowWithAttachement::GetNote() const
{
    // The values are matched by position, so this order has to follow that of OxPresetNote. A swap
    // would still compile, as all four are strings.
    return {name->GetText(), email->GetText(), website->GetText(), notes->GetText()};
}
