#include "gui/files/FileListBox.h"

#include "core/DirectoryReader.h"
#include "core/File.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/dialogs/MessageDialogWindow.h"

OxContentDataRef OxFileListBoxItem::GetContent()
{
    OxContentDataRef content = OxContentDataRef::FromTextAndIcon(shownName, OxStdIcon::Report);
    content.Change().textFlags = OxTextFlags::Middle | OxTextFlags::SingleLine;
    content.Change().alignment = OxAlignment::Left;
    return content;
}

void OxFileListBox::SetDirectory(const OxString& path, const OxFileTypeList& types)
{
    OxString name = path == directory ? GetSelectedName() : OxString();
    directory = path;
    fileTypes = types;
    Reload(name);
}

void OxFileListBox::Reload(const OxString& selectedName)
{
    bool hidesExtension = !fileTypes.GetOnlyExtension().IsEmpty();
    OxList<OxListItem*> files;
    OxGuard([&] { // a folder that is gone has none
        OxDirectoryReader reader(directory, false, true, fileTypes.IsEmpty() ? nullptr : &fileTypes);
        for (OxDirectoryReader::Entry entry; reader.Next(entry);)
            files.Add(new OxFileListBoxItem(
                entry.name, hidesExtension ? OxFile::GetNameWithoutExtension(entry.name) : entry.name));
    });
    ClearItems();
    AddListItems(files);
    SelectFile(selectedName);
}

OxString OxFileListBox::GetSelectedName()
{
    OxFileListBoxItem* item = GetSelectedItem();
    return item ? item->name : OxString();
}

// While the user is asked, the list may change.

void OxFileListBox::OnRename(OxOnClickParams*)
{
    OxFileListBoxItem* item = GetSelectedItem();
    if (!item)
        return;
    OxString path = OxFile::CombinePath(directory, item->name), name = item->shownName;
    if (!OxAskText(OxFormat(OxTranslate("Rename file \"{0}\" to")).Arg(name), name, this))
        return;
    name.Trim();
    if (name.IsEmpty())
        return;
    if (OxString extension = fileTypes.GetOnlyExtension(); !extension.IsEmpty())
        name = OxFile::AddExtension(name, extension);
    OxReportErrors(this, [&] {
        OxFile::Rename(path, OxFile::CombinePath(OxFile::GetDirectory(path), name));
        Reload(name);
    });
}

void OxFileListBox::OnDelete(OxOnClickParams*)
{
    OxFileListBoxItem* item = GetSelectedItem();
    if (!item)
        return;
    OxString path = OxFile::CombinePath(directory, item->name);
    if (!OxShowQuestion(
            OxFormat(OxTranslate("Are you sure you want to delete file \"{0}\"?")).Arg(item->shownName),
            this))
        return;
    OxReportErrors(this, [&] {
        OxFile::DeleteFile(path);
        RemoveItem(FindItemByText(OxFile::GetFileNamePart(path)));
    });
}
