/*
 * Shows a tree of folders and lets the user create, rename and delete them. The disk is changed
 * first and the tree is then brought in line through SelectPath, which turns a path into an item
 * and rereads a folder if the disk has more than the tree.
 */
#include "gui/files/DirectoryTreeControl.h"

#include "core/File.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/dialogs/MessageDialogWindow.h"

OxDirectoryTreeControl::OxDirectoryTreeControl(OxControl* parent, const OxString& id,
                                               const OxString& rootPath, OxDirectoryTreeOptions options)
    : OxTreeControlT(parent, id), options(options)
{
    SetRootPath(rootPath);
}

void OxDirectoryTreeControl::SetRootPath(const OxString& path, bool notify)
{
    auto* folder = new OxDirectoryTreeDynamic(path.IsEmpty() ? "/" : OxFile::NormalizePath(path), options);
    folder->ownContent = OxLabel("Root");
    folder->ownContent.Change().font = OxStdFont::Italic;
    folder->SetOpen(true);
    SetRootItem(folder);
    if (!notify)
        return;
    PostNotify();
    OnSelect.Post({nullptr, this});
}

void OxDirectoryTreeControl::SetRootContent(const OxContentDataRef& content)
{
    GetRoot()->ownContent = content;
    Invalidate();
}

OxString OxDirectoryTreeControl::GetSelectedPath() const
{
    return (selected ? GetSelectedItem() : GetRoot())->GetPath();
}

OxString OxDirectoryTreeControl::GetRelativePath() const
{
    OxString root = GetRootPath(), path = GetSelectedPath();
    // For the root "/home/music" and the selection "/home/music/a/b" this gives "a/b"; the 1 skips
    // the slash after the root.
    return root == "/" ? path : path.Mid(root.GetLength() + 1);
}

bool OxDirectoryTreeControl::SelectPath(const OxString& relativePath, bool notify)
{
    OxString root = GetRootPath(), start = OxFile::CombinePath(root, "/"); // of all paths in the tree
    OxString path = relativePath.StartsWith("/") ? relativePath : OxFile::CombinePath(root, relativePath);
    // The start ends with a slash so that names which merely begin alike are refused: below
    // "/home", the path "/homework" doesn't count.
    if (path != root && !path.StartsWith(start))
        return false;
    OxStringList names;
    path.Mid(start.GetLength()).Split(u'/', names);
    auto find = [&] { return static_cast<OxDirectoryTreeDynamic*>(FindItem(names)); };
    // FindItem gives the deepest item it can reach. If that isn't the wanted folder although it
    // exists on the disk, the children read earlier are out of date, so that item is reloaded and
    // the search repeated.
    if (find()->GetPath() != path && OxFile::Exists(path)) // is new
        ReloadItem(find());
    OxDirectoryTreeDynamic* folder = find();
    SetSelectedItem(folder, notify);
    ShowItem(folder);
    return folder->GetPath() == path;
}

// While the user is asked, the selection may change.

void OxDirectoryTreeControl::OnCreateDirectory(OxOnClickParams*)
{
    // The folder is noted before the question, so the new one is created where the user was when
    // asking for it.
    OxString folder = GetSelectedPath(), name;
    if (!OxAskText(OxTranslate("Enter new directory name"), name, this))
        return;
    name.Trim();
    if (name.IsEmpty())
        return;
    OxReportErrors(this, [&] {
        OxString path = OxFile::CombinePath(folder, name);
        OxFile::CreatePath(path);
        SelectPath(path, true);
    });
}

void OxDirectoryTreeControl::OnRenameDirectory(OxOnClickParams*)
{
    if (!CanChange())
        return;
    OxString path = GetSelectedPath(), name = selected->GetText();
    if (!OxAskText(OxFormat(OxTranslate("Rename directory \"{0}\" to")).Arg(name), name, this))
        return;
    name.Trim();
    if (name.IsEmpty())
        return;
    OxReportErrors(this, [&] {
        OxFile::Rename(path, OxFile::CombinePath(OxFile::GetDirectory(path), name));
        // The item still has its old name, so it is found by the old path and only then renamed.
        // If it is no longer in the tree, there is nothing to change. A failed rename on the disk
        // doesn't get this far.
        if (!SelectPath(path))
            return;
        GetSelectedItem()->SetName(name);
        Invalidate();
        OnSelect.Post({nullptr, this});
    });
}

void OxDirectoryTreeControl::OnDeleteDirectory(OxOnClickParams*)
{
    if (!CanChange())
        return;
    OxString path = GetSelectedPath();
    OxFormat question(
        OxTranslate("Are you sure you want to delete directory \"{0}\" and all subdirectories?"));
    if (!OxShowQuestion(question.Arg(selected->GetText()), this))
        return;
    OxReportErrors(this, [&] {
        OxFile::DeleteDirectoryTree(path);
        // The item outlives its folder on the disk, so it can still be selected by its path and
        // then removed.
        if (SelectPath(path))
            RemoveItem(selected, true);
    });
}
