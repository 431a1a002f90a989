/*
 * Runs a window in which the user picks a file to load or names one to save. The selector holds
 * the current directory, and the path field, the filter and the name field are kept in step with
 * it. The name field exists only for saving, and its presence is what tells the two modes apart
 * later. OnOK checks the answer and alone ends the dialog with OK. A directory or name set with
 * keep wins over the remembered one when the state is loaded.
 */
#include "gui/files/FileDialog.h"

#include "core/File.h"
#include "core/XMLItem.h"
#include "gui/controls/Button.h"
#include "gui/controls/Static.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/Menu.h"
#include "gui/richtext/STML.h"
#include "gui/windows/WindowSystem.h"

namespace {
// A third of the work area each way: 1920 by 1080 gives 640 by 360.
OxControl::Point GetFirstSize()
{
    OxRectangle screen = OxGetWorkArea(nullptr);
    return {screen.GetWidth() / 3, screen.GetHeight() / 3};
}
} // namespace

OxFileDialog::OxFileDialog(const OxString& id, Mode mode, const OxString& title, const OxFileTypeList& types,
                           const OxString& rootPath, OxFileSelectorOptions options)
    : OxWindow(nullptr, id, title, GetFirstSize()), fileTypes(types)
{
    captionButtons &= ~CaptionHelp;
    Set(OxControlFlag::SaveOnlyOnOK);
    SetHelp(OxTranslate(
        "<p><name>File selection window</name> serves to select a file to save data to or load from. You can "
        "see a file selector in the middle of the window. File selector contains a directory tree you use to "
        "move across the file system. Next to the tree you can see list of files present in selected "
        "directory. There is a splitter between both of them you can use to change size of both of the "
        "lists.</p>"));
    AddPath();
    path->SetVisible(options.showTree || options.showDirectories);
    selector = new OxFileSelector(this, "fileselector", rootPath, options);
    selector->OnDirectoryChange.AddHandler(this, &OxFileDialog::OnDirectoryChange);
    selector->OnFileClick.AddHandler(this, &OxFileDialog::OnFileClick);
    selector->OnFileActivate.AddHandler(this, &OxFileDialog::OnFileActivate);
    SetClientControl(selector);

    auto* buttons = new OxLayoutBottom(this);
    auto* ok = new OxButton(this, "ok", OxButton::OK);
    // Without a modal value the button doesn't close the window by itself, so OnOK can refuse the
    // answer and leave the dialog open.
    ok->modalValue = OxModalValue::None; // asks first
    ok->OnClick.AddHandler(this, &OxFileDialog::OnOK);
    ok->MakeDefaultButton();
    buttons->Add(ok);
    buttons->Add(new OxButton(this, "cancel", OxButton::Cancel));
    custom = new OxContainer(this, "custom");
    (new OxLayoutBottom(this))->Add(custom);
    AddFilter();
    if (mode == Save)
        AddFileName();
    else
        selector->FocusFiles();
    OxString root = selector->GetRootPath();
    // If the whole disk is the root, the dialog starts in the user's folder, otherwise in the root
    // itself.
    SetDirectory(root == "/" ? OxFile::GetSystemPath(OxFile::User) : root);
}

OxFileDialog::~OxFileDialog() = default;

void OxFileDialog::AddPath()
{
    path = new OxEdit(this, "path");
    path->layoutBorder.y = 4;
    path->OnEnter.AddHandler(this, &OxFileDialog::OnPathEnter);
    path->SetHelp(OxTranslate(
        "<name>Path</name> contains current path. Write a different one and press enter to get into it."));
    AddLabeledControl(OxLabel("Path"), path);
}

void OxFileDialog::AddFileName()
{
    auto* row = new OxLayoutBottom(this);
    row->Add(new OxStatic(this, "filenamelabel", OxLabel("Filename")));
    fileName = new OxEdit(this, "filename");
    fileName->layoutBorder = {4, 4};
    fileName->SetHelp(
        OxTranslate("<name>Filename</name> contains current filename to save data to. It is modified "
                    "automatically when you select an existing file or you can modify it manually."));
    row->Add(fileName);
    fileName->SetFocus();
}

// Types of files

void OxFileDialog::AddFilter()
{
    if (fileTypes.IsEmpty())
        return;
    filterButton = new OxButton(this, "filter", OxContentDataRef(), this, &OxFileDialog::OnFilterClick);
    filterButton->SetEnabled(fileTypes.GetCount() > 1);
    filterButton->SetHelp(
        OxTranslate("<name>Filter button</name> changes current filter, which modifies files shown in the "
                    "file list. It may also define resulting file extension."));
    (new OxLayoutBottom(this))->Add(filterButton);
    SetFilter(0);
}

void OxFileDialog::SetFilter(int index)
{
    // The index may come from the menu or from a remembered state, so one out of range changes
    // nothing. Without any file types this also returns before filterButton is used, which doesn't
    // exist then.
    if (index < 0 || index >= fileTypes.GetCount())
        return;
    filterIndex = index;
    filter.Clear();
    // The filter holds one type at a time, as a copy, so clearing it leaves fileTypes alone.
    filter.Add(new OxFileType(*fileTypes[index]));
    selector->SetFileTypes(filter);
    filterButton->SetContent(OxContentDataRef::FromLabel(GetFilterText(index)));
}

OxString OxFileDialog::GetFilterText(int index) const
{
    // A type "Audio" with the extensions wav and aif gives "Audio (wav;aif)".
    OxString name = OxTranslate(fileTypes[index]->name), extensions = fileTypes[index]->extensions.Join(";");
    return extensions.IsEmpty() ? name : OxString(OxFormat("{0} ({1})").Arg(name).Arg(extensions));
}

void OxFileDialog::OnFilterClick(OxOnClickParams*)
{
    filterMenu.Set(new OxMenu);
    // The id of an item is its index in fileTypes, so OnFilterChoice can hand the chosen id
    // straight to SetFilter. The text is escaped so that nothing in a name is taken for markup.
    for (int i = 0; i < fileTypes.GetCount(); i++)
        filterMenu->AddItem(new OxMenuItem(OxSTML::Escape(GetFilterText(i)), OxMenuItem::NoIcon, i));
    filterMenu->OnClose.AddHandler(this, &OxFileDialog::OnFilterChoice);
    filterMenu->ShowModalAsync(this);
}

void OxFileDialog::OnFilterChoice(OxOnNotifyParams*)
{
    SetFilter(filterMenu->chosenId);
}

// The answer

OxString OxFileDialog::GetFilePath() const
{
    return OxFile::CombinePath(selector->GetDirectory(), GetFileName());
}

OxString OxFileDialog::GetFileName() const
{
    if (!fileName)
        return selector->GetSelectedName();
    // When saving, the extension of the filter is added to what was typed: "song" becomes
    // "song.wav" if wav is the only one. An empty name stays empty, so that OnOK can tell that
    // nothing was entered.
    OxString name = fileName->GetText().GetTrimmed(), extension = filter.GetOnlyExtension();
    return name.IsEmpty() || extension.IsEmpty() ? name : OxFile::AddExtension(name, extension);
}

void OxFileDialog::SetDirectory(const OxString& folder, bool keep)
{
    selector->SetDirectory(folder);
    // Keeps what the selector has made of the folder, not the text passed in.
    if (keep)
        keptDirectory = selector->GetDirectory();
    ShowDirectory();
}

void OxFileDialog::SetFileName(const OxString& name, bool keep)
{
    if (keep)
        keptFileName = name;
    selector->SelectFile(name);
    if (!fileName || name.IsEmpty())
        return;
    OxString extension = filter.GetOnlyExtension();
    // The extension is hidden only if GetFileName will add it again. With the filter wav,
    // "Song.WAV" is shown as "Song", while "song.mp3" stays whole.
    bool hidesExtension = !extension.IsEmpty() && name.GetAfterLastDot().EqualsNoCase(extension);
    fileName->SetText(hidesExtension ? name.GetBeforeLastDot() : name);
    fileName->SelectAll();
}

void OxFileDialog::OnPathEnter(OxOnNotifyParams*)
{
    OxString typed = path->GetText().GetTrimmed(), root = selector->GetRootPath(), file;
    // Below a root other than the disk, a path without a leading slash is meant from that root.
    if (root != "/" && !typed.StartsWith("/"))
        typed = OxFile::CombinePath(root, typed);
    OxString folder = OxFile::NormalizePath(typed);
    // The path of an existing file is taken apart: "/home/a.wav" leads to the folder "/home" and
    // selects "a.wav" there, once the folder could be entered.
    if (OxFile::Exists(folder) && !OxFile::DirectoryExists(folder)) {
        file = OxFile::GetFileNamePart(folder);
        folder = OxFile::GetDirectory(folder);
    }
    if (GoToDirectory(folder) && !file.IsEmpty())
        SetFileName(file);
}

// Callers must stop on false: the user has then seen an error, and the path field hasn't been
// updated.
bool OxFileDialog::GoToDirectory(const OxString& folder)
{
    if (!OxFile::DirectoryExists(folder) || !selector->SetDirectory(folder)) {
        OxShowError(OxTranslate("Sorry, this directory is not accessible."), this);
        return false;
    }
    ShowDirectory();
    return true;
}

void OxFileDialog::OnFileActivate(OxOnClickParams* params)
{
    // When saving, OnOK reads the name from the field, so the activated file has to be put there
    // first.
    SetFileName(selector->GetSelectedName());
    OnOK(params);
}

void OxFileDialog::OnOK(OxOnClickParams*)
{
    OxString name = GetFileName();
    // Joined to the current directory, a whole path would give a wrong file. So the dialog goes to
    // its folder first and leaves only the last part as the name; the checks below then work as
    // for a plain name.
    if (name.StartsWith("/")) { // a whole path was typed
        if (!GoToDirectory(OxFile::GetDirectory(name)))
            return;
        SetFileName(OxFile::GetFileNamePart(name));
    }
    OxString file = GetFilePath();
    bool exists = OxFile::Exists(file);
    // When loading, the file has to exist. When saving, a new name will do, but not an empty one.
    if (GetFileName().IsEmpty() || OxFile::PathExists(file) || (!fileName && !exists)) {
        OxShowInformation(OxTranslate("You have to select a file."), this);
        return;
    }
    // The question comes after the other checks, and only for saving over an existing file. If the
    // user declines, the dialog stays open with the name as it was.
    if (fileName && exists && asksToOverwrite &&
        !OxShowQuestion(OxFormat(OxTranslate("Are you sure you want to overwrite file \"{0}\"?")).Arg(file),
                        this))
        return;
    EndModal(OxModalValue::OK);
}

// What is remembered

bool OxFileDialog::SaveState(OxXMLItem& element)
{
    OxControl::SaveState(element);
    selector->SaveState(element.AddSubItem("Selector"));
    custom->SaveState(element.AddSubItem("Custom"));
    // With a single type there is no choice worth remembering.
    if (fileTypes.GetCount() > 1)
        element.SetAttribute("filterindex", filterIndex);
    // The directory is stored relative to the root, and LoadState passes it to SetDirectory as it
    // is.
    element.SetAttribute("Path", selector->GetRelativePath());
    element.SetAttribute("FileName", GetFileName());
    return true;
}

void OxFileDialog::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    if (OxXMLItem* saved = element.FindSubItem("Selector"))
        selector->LoadState(*saved);
    if (OxXMLItem* saved = element.FindSubItem("Custom"))
        custom->LoadState(*saved);
    // The filter is restored before the file name, because SetFileName needs its extension to
    // decide what to hide.
    if (const OxString* text = element.FindAttribute("filterindex"))
        SetFilter(text->ToInt32());
    if (const OxString* text = element.FindAttribute("Path"))
        SetDirectory(*text);
    // This follows the remembered path so that a directory set with keep overrides it.
    if (!keptDirectory.IsEmpty())
        SetDirectory(keptDirectory);
    // A kept name goes before the remembered one in the same way.
    SetFileName(keptFileName.IsEmpty() ? element.GetAttribute("FileName") : keptFileName);
}
