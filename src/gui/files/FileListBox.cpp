/*
 * Lists the entries of a folder and renames or deletes the selected one on the disk. SetDirectory
 * stores folder and types, and Reload turns what it reads into new items; OnRename ends in Reload,
 * too, while OnDelete takes out just the one item. An item is found by its name on the disk, which
 * can differ from the name it shows. After a change to a folder, OnDirectoryChange lets the owner
 * bring its own view up to date.
 */
#include "gui/files/FileListBox.h"

#include "core/DirectoryReader.h"
#include "core/File.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/dialogs/MessageDialogWindow.h"

OxContentDataRef OxFileListBoxItem::GetContent()
{
    OxStdIcon icon = isDirectory ? OxStdIcon::Directory : OxStdIcon::Report;
    // Folders keep their icon when files go without, which tells the two apart.
    OxContentDataRef content = hasIcon || isDirectory ? OxContentDataRef::FromTextAndIcon(shownName, icon)
                                                      : OxContentDataRef::FromText(shownName);
    content.Change().textFlags = OxTextFlags::Middle | OxTextFlags::SingleLine;
    content.Change().alignment = OxAlignment::Left;
    return content;
}

void OxFileListBox::SetDirectory(const OxString& path, const OxFileTypeList& types)
{
    // Read before Reload clears the items. The selection is kept for the same folder, as when just
    // the types change.
    OxString name = path == directory ? GetSelectedName() : OxString();
    directory = path;
    fileTypes = types;
    Reload(name);
}

void OxFileListBox::Reload(const OxString& selectedName)
{
    bool hidesExtension = !fileTypes.GetOnlyExtension().IsEmpty();
    OxList<OxListItem*> files, folders;
    OxGuard([&] { // a folder that is gone has none
        OxDirectoryReader reader(directory, showDirectories, true,
                                 fileTypes.IsEmpty() ? nullptr : &fileTypes);
        for (OxDirectoryReader::Entry entry; reader.Next(entry);) {
            // With wav as the one extension, the file "kick.wav" is shown as "kick", but a folder
            // "kit.wav" keeps its whole name.
            bool isWhole = entry.isDirectory || !hidesExtension;
            (entry.isDirectory ? folders : files)
                .Add(new OxFileListBoxItem(entry.name,
                                           isWhole ? entry.name : OxFile::GetNameWithoutExtension(entry.name),
                                           entry.isDirectory, showIcons));
        }
    });
    folders.MoveAllTo(files);
    ClearItems();
    AddListItems(files);
    SelectFile(selectedName);
}

OxString OxFileListBox::GetSelectedName()
{
    OxFileListBoxItem* item = GetSelectedItem();
    return item ? item->name : OxString();
}

OxString OxFileListBox::GetSelectedFilePath()
{
    OxString name = GetSelectedName();
    // Without the check, having no selection would give a path made from the folder alone.
    return name.IsEmpty() ? name : OxFile::CombinePath(directory, name);
}

// While the user is asked, the list may change.

void OxFileListBox::OnRename(OxOnClickParams*)
{
    OxFileListBoxItem* item = GetSelectedItem();
    if (!item)
        return;
    // Copied, because item may no longer exist once the question is answered. The name serves as
    // suggestion and as answer.
    OxString path = GetSelectedFilePath(), name = item->shownName;
    bool isDirectory = item->isDirectory;
    OxFormat question(OxTranslate(isDirectory ? "Rename directory \"{0}\" to" : "Rename file \"{0}\" to"));
    if (!OxAskText(question.Arg(name), name, this))
        return;
    name.Trim();
    if (name.IsEmpty())
        return;
    // The user edited the shown name, so the hidden extension is put back: "snare" becomes
    // "snare.wav".
    if (OxString extension = fileTypes.GetOnlyExtension(); !isDirectory && !extension.IsEmpty())
        name = OxFile::AddExtension(name, extension);
    OxReportErrors(this, [&] {
        // The folder comes from the old path, as the list may show another one by now.
        OxFile::Rename(path, OxFile::CombinePath(OxFile::GetDirectory(path), name));
        Reload(name);
        if (isDirectory)
            OnDirectoryChange.Post({nullptr, this});
    });
}

void OxFileListBox::OnDelete(OxOnClickParams*)
{
    OxFileListBoxItem* item = GetSelectedItem();
    if (!item)
        return;
    OxString path = GetSelectedFilePath();
    bool isDirectory = item->isDirectory;
    OxFormat question(
        OxTranslate(isDirectory ? "Are you sure you want to delete directory \"{0}\" and all subdirectories?"
                                : "Are you sure you want to delete file \"{0}\"?"));
    if (!OxShowQuestion(question.Arg(item->shownName), this))
        return;
    OxReportErrors(this, [&] {
        if (isDirectory)
            OxFile::DeleteDirectoryTree(path);
        else
            OxFile::DeleteFile(path);
        // Looked up again by name instead of using item, which may be gone.
        RemoveItem(FindItemByText(OxFile::GetFileNamePart(path)));
        if (isDirectory)
            OnDirectoryChange.Post({nullptr, this});
    });
}
