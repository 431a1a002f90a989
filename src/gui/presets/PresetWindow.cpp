/*
 * A window for the folders and presets of one document, with a tree in the first cell of a
 * splitter and a list in the second. Tree items and rows merely refer to elements of the document,
 * so they are rebuilt from it after each change. Commands that change the document run through
 * Apply, which calls ShowFolders; that renews the tree and then calls Actualise to fill the list
 * from the selected folder. A timer brings in what others have stored, but pauses while a modal
 * window is open.
 */
#include "gui/presets/PresetWindow.h"

#include "core/File.h"
#include "core/Format.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/Splitter.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/files/FileDialog.h"
#include "gui/layouts/Layout.h"
#include "gui/presets/PresetContent.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"
#include "presets/PresetManagerBase.h"

namespace {
constexpr int RefreshPeriod = 500; // milliseconds
// Added to the widest preset: if that measures 80, columns are 90 wide.
constexpr int ColumnGap = 10;
} // namespace

// A row of the list. It keeps the content that Actualise has measured, while the preset is a
// reference into the document and must not be used once that element is gone.
class OxPresetWindow::PresetItem : public OxListItem {
public:
    PresetItem(OxXMLItem& preset, const OxContentDataRef& content) : preset(preset), content(content) {}
    OxContentDataRef GetContent() override { return content; }
    OxString GetText() override { return content.GetText(); }

    OxXMLItem& preset;

private:
    OxContentDataRef content;
};

// Describes one button for AddButtons. Without a group, the button is not touched when Actualise
// enables and disables.
struct OxPresetWindow::ButtonKind {
    const char *id, *text;
    OxStdIcon icon;
    void (OxPresetWindow::*onClick)(OxOnClickParams*);
    OxControlList* group = nullptr; // enabled together
};

void OxPresetWindow::Open(OxPresetManagerBase& presets, OxControl& owner)
{
    auto* window = new OxPresetWindow(presets, owner);
    // The manager receives the window before it is shown, together with its own setting for
    // ownership.
    presets.window.Set(window, presets.ownsWindow);
    window->ShowModalAsync(&owner);
    // The constructor can only note a loading error. It is told here, when there is a window on
    // screen to own the message.
    if (!window->loadError.IsEmpty())
        OxShowError(window->loadError, window);
}

OxPresetWindow::OxPresetWindow(OxPresetManagerBase& presets, OxControl& owner)
    : OxWindow(&owner, presets.GetRootName(), OxTranslate("Presets"), {}, Ordinary), presets(presets),
      document(presets.GetDocument())
{
    // The document comes first because the tree and list are filled from it. Both controls must
    // exist before ShowFolders, and the tree must be filled before the current preset can be found
    // in it.
    LoadDocument();
    Set(OxControlFlag::SaveChildState);
    SetHelp(OxTranslate("<name>Preset management window</name> provides management for your presets."));
    OxDialogButtons::CreateClose(*this);
    auto* splitter = new OxSplitter(this, "splitter");
    splitter->SetGrid(2, 1);
    SetClientControl(splitter);
    CreateFolders(*splitter);
    CreateList(*splitter);
    splitter->SetCell(0, 0, folders);
    splitter->SetCell(1, 0, list);
    ShowFolders();
    SelectCurrentPreset();
    SetTimer(RefreshPeriod);
}

// Handlers that wait for an answer return before their window goes.
OxPresetWindow::~OxPresetWindow()
{
    OxWindows::Get()->GetWindowSystem().CancelModalRuns(*this);
}

void OxPresetWindow::LoadDocument()
{
    try {
        document.Load();
        // The file is written back only if it exists and compressing changed something, so opening
        // the window neither creates a file nor rewrites one needlessly.
        if (OxFile::Exists(document.GetPath()) && CompressPresetElements(document.GetRoot()) > 0)
            OxGuard([&] { document.Save(); });
    } catch (const OxException& exception) { // what was readable is shown
        loadError = OxFormat(OxTranslate("Not all presets in \"{0}\" can be read. {1}"))
                        .Arg(document.GetPath())
                        .Arg(exception.message);
    }
    // Stands outside the try block, so an exchange can start even after a loading error.
    if (presets.IsExchangeDue(document.GetRoot()))
        presets.StartExchange(); // the window will notice what it brings
}

// Contents

void OxPresetWindow::AddButtons(OxControl& control, std::initializer_list<ButtonKind> kinds)
{
    // Buttons appear in the order of the given list. Their handlers are methods of this window,
    // although the buttons belong to the tree or the list.
    OxLayout* row = OxAddButtonRow(control);
    for (const ButtonKind& kind : kinds) {
        auto* button = new OxButton(&control, kind.id,
                                    OxContentDataRef::FromTextAndIcon(OxTranslate(kind.text), kind.icon),
                                    this, kind.onClick);
        // The Tab key passes over these buttons, and they show the help of the tree or list.
        button->Set(OxControlFlag::TabStop, false);
        button->Set(OxControlFlag::UseParentHelp);
        row->Add(button);
        // Actualise later switches the whole group at once.
        if (kind.group)
            kind.group->Add(button);
    }
}

void OxPresetWindow::CreateFolders(OxControl& splitter)
{
    folders = new OxPresetTreeControl(&splitter, "tree");
    folders->SetCaption(OxTranslate("Folders"), OxCaptionType::Small);
    folders->SetHelp(
        OxTranslate("<name>Folders tree</name> lets you organize your presets into any number of folders. "
                    "Use the buttons at the bottom to create, rename or delete subfolders."));
    folders->OnSelect.AddHandler(this, &OxPresetWindow::OnFolder);
    // The root has no element until ShowFolders gives it one, so GetElement must not be called on
    // it before that.
    folders->SetRootItem(new OxPresetTreeItem);
    AddButtons(*folders,
               {{"add", "Add", OxStdIcon::Add, &OxPresetWindow::OnNewFolder},
                {"rename", "Rename", OxStdIcon::Process, &OxPresetWindow::OnRenameFolder, &folderButtons},
                {"delete", "Delete", OxStdIcon::Delete, &OxPresetWindow::OnDeleteFolder, &folderButtons},
                {"export", "Export", OxStdIcon::Save, &OxPresetWindow::OnExportFolder},
                {"import", "Import", OxStdIcon::Load, &OxPresetWindow::OnImportFolder}});
}

void OxPresetWindow::CreateList(OxControl& splitter)
{
    list = new OxListBoxT<PresetItem>(&splitter, "listbox");
    list->SetCaption(OxTranslate("Presets"), OxCaptionType::Small);
    list->SetHelp(OxTranslate("<name>Presets list</name> contains all presets in the selected folder. "
                              "<control>Double-click</control> a preset or use the <control>Load</control> "
                              "button to load it. Use the buttons at the bottom of the list for changes."));
    list->SetItemHeight(0);
    // The number of columns follows from columnWidth, which Actualise sets from the widest preset.
    list->SetComputeColumnCount(true);
    list->minimalClientSize = {150, 300};
    list->OnDoubleClick.AddHandler(this, &OxPresetWindow::OnLoadPreset);
    list->OnActivate.AddHandler(this, &OxPresetWindow::OnActivate);
    list->SetFocus();
    // Add has no group because it must work in an empty list too.
    AddButtons(*list,
               {{"load", "Load", OxStdIcon::Load, &OxPresetWindow::OnLoadPreset, &presetButtons},
                {"add", "Add", OxStdIcon::Add, &OxPresetWindow::OnAddPreset},
                {"replace", "Replace", OxStdIcon::Process, &OxPresetWindow::OnReplacePreset, &presetButtons},
                {"delete", "Delete", OxStdIcon::Delete, &OxPresetWindow::OnDeletePreset, &presetButtons}});
}

// Items of folders that still exist are reused, so the selected folder normally stays selected and
// the list is filled from it again.
void OxPresetWindow::ShowFolders()
{
    folders->GetRoot()->BuildFromXml(document.GetRoot(), *folders);
    folders->Actualise();
    Actualise();
}

// The look may have another size now, in which the rows are measured.
void OxPresetWindow::ArrangeChildren()
{
    OxControl::ArrangeChildren();
    Actualise();
}

// Fills the list from the selected folder, which must exist, and makes every row anew. Pointers to
// rows are therefore invalid after this call, while those to presets stay good.
void OxPresetWindow::Actualise()
{
    OxPresetTreeItem& folder = *folders->GetSelectedItem();
    // Kept as a position, since the rows themselves are about to go.
    int selected = list->GetSelected(), columnWidth = 0;
    OxList<OxListItem*> items;
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    for (OxXMLItemIterator i(folder.GetElement(), "preset"); OxXMLItem* preset = i.Next();) {
        OxContentDataRef content = OxGetPresetContent(presets, *preset, *this);
        // Left-out presets make the positions in the list differ from those in the folder.
        if (!content)
            continue;
        int width, height;
        content->Measure(*drawer, width, height);
        columnWidth = std::max(columnWidth, width);
        items.Add(new PresetItem(*preset, content));
    }
    list->ClearItems();
    list->columnWidth = columnWidth + ColumnGap;
    list->AddListItems(items);
    // Keeps the position within the list. If the last of five rows was selected and four remain,
    // min(4, 3) selects the new last one; an empty list gives -1.
    list->SetSelected(std::min(selected, list->GetCount() - 1));
    // The root has no parent, so it can be neither renamed nor deleted.
    SetControlsEnabled(folderButtons, folder.GetParent());
    SetControlsEnabled(presetButtons, list->GetCount() > 0);
}

// The preset must be an element of this window's document, since its folder is looked up by
// address.
void OxPresetWindow::SelectPreset(OxXMLItem& preset)
{
    OxPresetTreeItem* folder = folders->GetRoot()->FindByElement(*preset.GetParent());
    folders->SetSelectedItem(folder);
    folders->ShowItem(folder);
    // The list has to hold the rows of the new folder before the preset is searched among them. If
    // it has no row, the selection stays as Actualise left it.
    Actualise();
    for (int i = 0; i < list->GetCount(); i++)
        if (&list->GetItem(i)->preset == &preset)
            list->SetSelected(i);
}

// Handlers keep this rather than the row: rows are made anew whenever the window is laid out.
OxXMLItem* OxPresetWindow::GetSelectedPreset()
{
    PresetItem* item = list->GetSelectedItem();
    return item ? &item->preset : nullptr;
}

// The manager remembers the preset as a position among those of all folders, in the order of
// CollectPresetElements. The range is checked because there may be no current preset or fewer
// presets than before: with three, position 3 selects nothing.
void OxPresetWindow::SelectCurrentPreset()
{
    OxPresetList all;
    CollectPresetElements(document.GetRoot(), all);
    int index = presets.currentPreset;
    if (index >= 0 && index < all.GetCount())
        SelectPreset(*all[index]);
}

// The counterpart of SelectCurrentPreset. Both must collect the presets in the same way for the
// position to mean the same one.
void OxPresetWindow::SetCurrentPreset(OxXMLItem& preset)
{
    OxPresetList all;
    CollectPresetElements(document.GetRoot(), all);
    presets.currentPreset = all.IndexOf(&preset);
}

// The list is filled by the folder that is restored first. The preset in use counts more than the one that
// was selected when the window was closed.
void OxPresetWindow::LoadState(OxXMLItem& element)
{
    // Two passes over the same saved state. The first has the list switched off and restores the
    // tree, after which Actualise fills the list. The second has the tree switched off and
    // restores the list, whose rows now exist. Each flag is set again so that both states are
    // saved later.
    for (OxControl* later : {(OxControl*)list, (OxControl*)folders}) {
        later->Set(OxControlFlag::EnableSaveState, false);
        OxControl::LoadState(element);
        later->Set(OxControlFlag::EnableSaveState);
        Actualise();
    }
    SelectCurrentPreset();
}

void OxPresetWindow::OnTimer()
{
    if (!Is(OxControlFlag::ShownAsWindow)) // closed, not only hidden with the editor
        return KillTimer();
    // The order matters: while a modal window is open, Refresh is not even called. Handlers rely
    // on this when they hold items and elements across a question.
    if (FindModalWindow() || !document.Refresh()) // a question may be about an element that would go
        return;
    // The document has been renewed but the rows have not, so their presets may be gone. The text
    // comes from the row's own content and can still be read. It finds the row again even if its
    // position has changed.
    OxString selected = list->GetSelectedItem() ? list->GetSelectedItem()->GetText() : OxString();
    ShowFolders();
    list->SetSelected(list->FindItemByText(selected));
}

// Commands

// Storing also brings what others have stored, whether it succeeds or not.
template <class Change>
bool OxPresetWindow::Apply(Change change)
{
    // Kept until the end so that the tree and list already show the real state when the message
    // appears.
    OxString error;
    try {
        change();
    } catch (const OxException& exception) {
        error = exception.message;
    }
    // This can remove tree items, so callers should not use an item from before the change unless
    // they know that its folder remains.
    ShowFolders();
    if (!error.IsEmpty())
        OxShowError(error, this);
    return error.IsEmpty();
}

void OxPresetWindow::OnNewFolder(OxOnClickParams*)
{
    // Stays valid during the dialog because the timer does not refresh then.
    OxPresetTreeItem& parent = *folders->GetSelectedItem();
    OxString name = OxTranslate("New folder ");
    if (!OxAskText(OxTranslate("Enter name of the new folder"), name, this))
        return;
    // Set inside the change and used after it. The element outlasts the rebuilding of the tree, in
    // which its new item is then found by address.
    OxXMLItem* added = nullptr;
    if (!Apply([&] { added = &document.AddFolder(parent.GetElement(), name); }))
        return;
    OxPresetTreeItem* folder = folders->GetRoot()->FindByElement(*added);
    folders->SetSelectedItem(folder);
    folders->ShowItem(folder);
    Actualise();
}

void OxPresetWindow::OnRenameFolder(OxOnClickParams*)
{
    OxPresetTreeItem& folder = *folders->GetSelectedItem();
    OxString name = folder.GetText();
    // The root is refused here as well, besides its button being disabled. The variable holds the
    // old name for the dialog and receives the new one.
    if (!folder.GetParent() || !OxAskText(OxTranslate("Enter new name of the folder"), name, this))
        return;
    Apply([&] {
        document.RenameFolder(folder.GetElement(), name);
        // The item must bear the new name before Apply rebuilds the tree, which matches items by
        // name. Otherwise it would be replaced by a new item and lose its selection and open
        // state. The name is read back from the element, so it is the one the document holds.
        folder.name = folder.GetElement().GetAttribute("Name");
    });
}

void OxPresetWindow::OnDeleteFolder(OxOnClickParams*)
{
    OxPresetTreeItem& folder = *folders->GetSelectedItem();
    if (!folder.GetParent() ||
        !OxShowQuestion(
            OxTranslate(
                "Are you sure you want to delete selected folder including all presets and subfolders?"),
            this))
        return;
    Apply([&] {
        document.RemoveElement(folder.GetElement());
        // The selection moves to the parent while the deleted folder's item still exists, since
        // the rebuilding that follows removes it. If removing the element throws, the selection
        // stays where it was.
        folders->SetSelectedItem(folder.GetParent());
    });
}

static OxFileTypeList GetFolderTypes()
{
    return {"Preset directories", "oxpresets"};
}

void OxPresetWindow::OnExportFolder(OxOnClickParams*)
{
    // Any folder can be exported, the root included. The document does not change, so errors are
    // reported without Apply and nothing is rebuilt.
    OxPresetTreeItem& folder = *folders->GetSelectedItem();
    OxFileDialog dialog("ExportPresets", OxFileDialog::Save, OxTranslate("Export preset directory"),
                        GetFolderTypes());
    if (dialog.RunModal(this) == OxModalValue::OK)
        OxReportErrors(this, [&] { OxExportPresetFolder(folder.GetElement(), dialog.GetFilePath()); });
}

void OxPresetWindow::OnImportFolder(OxOnClickParams*)
{
    OxPresetTreeItem& folder = *folders->GetSelectedItem();
    OxFileDialog dialog("ExportPresets", OxFileDialog::Open, OxTranslate("Import preset directory"),
                        GetFolderTypes());
    // The file is read into an element of its own before the question is asked. An unreadable file
    // or a refusal thus leaves the document as it was.
    OxXMLItem imported;
    if (dialog.RunModal(this) != OxModalValue::OK || !OxReportErrors(this, [&] {
            OxLoadPresetFolder(imported, dialog.GetFilePath(), presets.HasNames());
        }))
        return;
    OxFormat question(
        OxTranslate("All presets and subfolders of the selected folder will be replaced with those of the "
                    "file \"{0}\". The old ones are kept in a file in \"{1}\". Are you sure you want to "
                    "continue?"));
    question.Arg(dialog.GetFileName()).Arg(OxFile::GetDirectory(document.GetPath()));
    if (OxShowQuestion(question, this))
        Apply([&] { document.ImportFolder(folder.GetElement(), imported); });
}

void OxPresetWindow::OnLoadPreset(OxOnClickParams*)
{
    // Null when no row is selected, as in an empty folder, and then nothing happens.
    if (OxXMLItem* preset = GetSelectedPreset())
        OxReportErrors(this, [&] {
            presets.LoadPreset(*preset, this);
            // Reached only if loading did not throw, so after a failure the previous preset
            // remains the current one.
            SetCurrentPreset(*preset);
        });
}

void OxPresetWindow::OnAddPreset(OxOnClickParams*)
{
    OxXMLItem& folder = folders->GetSelectedItem()->GetElement();
    OxXMLItem* added = nullptr;
    // The change can succeed without giving a preset. The window then stays open and the current
    // preset is kept.
    if (Apply([&] { added = presets.AddPreset(document, folder, list->GetCount(), this); }) && added) {
        SetCurrentPreset(*added);
        EndModal(OxModalValue::Cancel);
    }
}

void OxPresetWindow::OnReplacePreset(OxOnClickParams*)
{
    // A pointer to the element, not to the row, because Apply makes new rows before the preset is
    // used again below.
    OxXMLItem* preset = GetSelectedPreset();
    if (!preset ||
        !OxShowQuestion(OxTranslate("Are you sure you want to replace selected preset?"), this, true))
        return;
    // The same element is kept and given new contents, so it can be marked as current afterwards.
    // On an error the window stays open.
    if (Apply([&] { presets.ReplacePreset(document, *preset, list->GetCount(), this); })) {
        SetCurrentPreset(*preset);
        EndModal(OxModalValue::Cancel);
    }
}

void OxPresetWindow::OnDeletePreset(OxOnClickParams*)
{
    OxXMLItem* preset = GetSelectedPreset();
    // The row that moves up takes over the selection: if B of A, B, C is deleted at position 1, C
    // is selected next.
    if (preset && OxShowQuestion(OxTranslate("Are you sure you want to delete selected preset?"), this))
        Apply([&] { document.RemoveElement(*preset); });
}
