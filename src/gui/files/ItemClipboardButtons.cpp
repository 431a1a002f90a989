/*
 * Puts buttons into a control's caption that move an object to and from the clipboard or a file.
 * They all work through item, whose Store calls the given function and notes in isLoaded when data
 * was read into the object. After pasting or loading, TellChange looks at that flag, clears it and
 * informs the owner. The control and the object are held by reference and must outlive this.
 */
#include "gui/files/ItemClipboardButtons.h"

#include "gui/CaptionButton.h"
#include "gui/dialogs/MessageDialogWindow.h"

// Copying the settings copies just pointers to their texts. The type, titles and extensions are
// read again at later clicks, so these strings must live as long as the buttons.
OxItemClipboardButtons::OxItemClipboardButtons(OxControl& control, const Settings& settings,
                                               const StoreFunction& store)
    : control(control), settings(settings), item{store}, clipboard(settings.clipboardType)
{
    auto addButton = [&](const char* name, OxStdIcon icon, const char* help,
                         void (OxItemClipboardButtons::*onClick)(OxOnItemParams<OxCaptionButton*>*)) {
        // The text is translated with {0} still in it, then the translated name goes in: "copies
        // the band to the clipboard".
        new OxCaptionButton(control, name, OxContentDataRef::FromStdIcon(icon),
                            OxFormat(OxTranslate(help)).Arg(OxTranslate(settings.itemName)), this, onClick);
    };
    if (settings.hasCopyAndPaste) {
        addButton("copy", OxStdIcon::ClipboardCopy,
                  "<name><img icon=clipboardcopy> button</name> copies {0} to the clipboard.",
                  &OxItemClipboardButtons::OnCopy);
        addButton("paste", OxStdIcon::ClipboardPaste,
                  "<name><img icon=clipboardpaste> button</name> replaces {0} by the one in the clipboard.",
                  &OxItemClipboardButtons::OnPaste);
    }
    if (settings.hasLoadAndSave) {
        addButton("load", OxStdIcon::Load, "<name><img icon=load> button</name> loads {0} from a file.",
                  &OxItemClipboardButtons::OnLoad);
        addButton("save", OxStdIcon::Save, "<name><img icon=save> button</name> saves {0} to a file.",
                  &OxItemClipboardButtons::OnSave);
    }
}

void OxItemClipboardButtons::OnCopy(OxOnItemParams<OxCaptionButton*>*)
{
    clipboard.Copy(item);
}

void OxItemClipboardButtons::OnPaste(OxOnItemParams<OxCaptionButton*>*)
{
    OxGuard([this] { clipboard.Paste(item); }); // nothing when there is none
    TellChange();
}

void OxItemClipboardButtons::OnLoad(OxOnItemParams<OxCaptionButton*>*)
{
    OxString path = AskForFile(OxFileDialog::Open, settings.loadTitle);
    if (path.IsEmpty())
        return;
    OxReportErrors(&control, [&] { clipboard.LoadFromFile(item, path); });
    // Called after a failure, too: the flag is set before reading starts, so an object that was
    // changed halfway is still announced.
    TellChange();
}

void OxItemClipboardButtons::OnSave(OxOnItemParams<OxCaptionButton*>*)
{
    OxString path = AskForFile(OxFileDialog::Save, settings.saveTitle);
    if (!path.IsEmpty())
        OxReportErrors(&control, [&] { clipboard.SaveToFile(item, path); });
}

OxString OxItemClipboardButtons::AskForFile(OxFileDialog::Mode mode, const char* title)
{
    // Loading and saving share one id, such as "EqBandio", and so remember the same folder.
    OxFileDialog dialog(OxString(settings.clipboardType) + "io", mode, OxTranslate(title),
                        OxFileTypeList(settings.fileType, settings.extensions));
    return dialog.RunModal(&control) == OxModalValue::OK ? dialog.GetFilePath() : OxString();
}

void OxItemClipboardButtons::TellChange()
{
    // Nothing is told when no data reached the object. Clearing the flag keeps the next failed
    // attempt from being announced as a change.
    if (!std::exchange(item.isLoaded, false))
        return;
    if (settings.updatesLayout)
        control.UpdateLayout();
    OnChange.Post({nullptr, this});
}
