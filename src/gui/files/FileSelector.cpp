/*
 * Couples a tree of folders with a list of the files in the selected folder. The tree holds the
 * current folder, even when it is hidden, and Refresh hands that folder and the file types to the
 * list. A selection in the tree arrives in OnFolderSelect, which refreshes the list before it
 * tells the owner. A double click on a listed folder goes the other way, through the tree, and a
 * folder renamed or deleted in the list makes the tree reload its selected item.
 */
#include "gui/files/FileSelector.h"

#include "core/File.h"
#include "core/XMLItem.h"
#include "gui/ControlHelp.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/Splitter.h"
#include "gui/layouts/Layout.h"

namespace {
// The position of a row is the id of its button, so "1" leads to Documents. The root is no system
// folder and has -1 instead.
constexpr struct {
    const char* name;
    int folder; // of OxFile::SystemPath
} Places[] = {{"Root", -1},
              {"Documents", OxFile::UserDocuments},
              {"Home", OxFile::User},
              {"Desktop", OxFile::UserDesktop}};
} // namespace

OxFileSelector::OxFileSelector(OxControl* parent, const OxString& id, const OxString& rootPath,
                               OxFileSelectorOptions options)
    : OxPanel(parent, id), options(options)
{
    // Comes before the tree is made, which is given this root. A folder that can't be created
    // doesn't stop the constructor.
    OxGuard([&] { OxFile::CreatePath(rootPath); });
    auto* splitter = new OxSplitter(this, "splitter");
    splitter->SetGrid(options.showTree ? 2 : 1, 1);
    SetClientControl(splitter);
    tree = new OxDirectoryTreeControl(splitter, "DirectoryTree", rootPath, {.showIcons = options.treeIcons});
    tree->OnSelect.AddHandler(this, &OxFileSelector::OnFolderSelect);
    // Hidden rather than left out, since GetDirectory and SetDirectory work through it.
    tree->SetVisible(options.showTree);
    if (options.folderButtons)
        AddFolderButtons();
    list = new OxFileListBox(splitter, "FileList");
    list->showDirectories = options.showDirectories;
    list->OnDirectoryChange.AddHandler(this, &OxFileSelector::OnListedFolderChange);
    list->OnChange.AddHandler(this, &OxFileSelector::OnFileSelect);
    list->OnClick.AddHandler(this, &OxFileSelector::OnListClick);
    list->OnDoubleClick.AddHandler(this, &OxFileSelector::OnListDoubleClick);
    if (options.fileButtons) {
        OxLayout* buttons = OxAddButtonRow(*list);
        buttons->Add(new OxButton(list, "rename", OxLabel("Rename"), list, &OxFileListBox::OnRename));
        buttons->Add(new OxButton(list, "delete", OxLabel("Delete"), list, &OxFileListBox::OnDelete));
    }
    // Has to follow the making of the buttons, so that they are among the children and get the
    // flag as well.
    for (OxControl* parent : {(OxControl*)tree, (OxControl*)list})
        for (OxControl* child : parent->GetChildren())
            child->Set(OxControlFlag::UseParentHelp);
    SetMinVisibleRows(16);
    for (OxControl* control : {(OxControl*)splitter, (OxControl*)tree, (OxControl*)list})
        control->Set(OxControlFlag::UseParentHelp);
    if (options.captions) {
        tree->SetCaption(OxTranslate("Directory tree"), OxCaptionType::Small);
        list->SetCaption(OxTranslate("Available files"), OxCaptionType::Small);
    }
    if (options.showTree)
        splitter->SetCell(0, 0, tree);
    // The flag serves as the column: 1 beside the tree, or 0 when the list is alone in a grid of
    // one column.
    splitter->SetCell(options.showTree, 0, list);
}

void OxFileSelector::AddFolderButtons()
{
    OxLayout* commands = OxAddButtonRow(*tree);
    const struct {
        const char *id, *text;
        void (OxDirectoryTreeControl::*onClick)(OxOnClickParams*);
    } buttons[] = {{"create", "Create", &OxDirectoryTreeControl::OnCreateDirectory},
                   {"rename", "Rename", &OxDirectoryTreeControl::OnRenameDirectory},
                   {"delete", "Delete", &OxDirectoryTreeControl::OnDeleteDirectory}};
    for (const auto& button : buttons)
        commands->Add(new OxButton(tree, button.id, OxLabel(button.text), tree, button.onClick));
    if (GetRootPath() != "/") // they lie elsewhere
        return;
    OxLayout* places = OxAddButtonRow(*tree);
    for (const auto& place : Places)
        places->Add(new OxButton(tree, OxString::FromInt64(&place - Places), OxLabel(place.name), this,
                                 &OxFileSelector::OnPlaceClick));
}

void OxFileSelector::OnPlaceClick(OxOnClickParams* params)
{
    int folder = Places[static_cast<OxButton*>(params->sender)->GetID().ToInt32()].folder;
    tree->SelectPath(folder < 0 ? OxString("/") : OxFile::GetSystemPath(folder), true);
}

bool OxFileSelector::SetDirectory(const OxString& path)
{
    bool found = tree->SelectPath(path);
    // Done whether or not the path was found, so that the list is read from the disk again even
    // when the selected folder stays the same.
    Refresh();
    return found;
}

void OxFileSelector::SetFileTypes(const OxFileTypeList& types)
{
    fileTypes = types;
    Refresh();
}

void OxFileSelector::Refresh()
{
    bool isAlike = !fileTypes.GetOnlyExtension().IsEmpty();
    // Set before SetDirectory, which makes the items with it. With listIcons on and iconsWhenAlike
    // off, files that share one extension get no icons, but a choice of "wav;flac" does.
    list->showIcons = options.listIcons && (options.iconsWhenAlike || !isAlike);
    list->SetDirectory(GetDirectory(), fileTypes);
    list->SetEnabled(OxFile::DirectoryExists(GetDirectory())); // it may have been removed
}

void OxFileSelector::OnFolderSelect(OxOnNotifyParams*)
{
    Refresh();
    OnDirectoryChange.Post({nullptr, this});
    PostNotify();
}

void OxFileSelector::OnListClick(OxOnClickParams* params)
{
    // A click with nothing selected is passed on, too, and GetSelectedName is empty then. Clicks
    // on folders are held back, so that their names aren't taken for files.
    OxFileListBoxItem* item = list->GetSelectedItem();
    if (!item || !item->isDirectory)
        OnFileClick.Post(*params);
}

void OxFileSelector::OnListDoubleClick(OxOnClickParams* params)
{
    OxFileListBoxItem* item = list->GetSelectedItem();
    if (item && item->isDirectory) {
        list->Set(OxControlFlag::LeftDown, false); // the release would click on a file of that folder
        list->ReleaseMouse();
        // The list is refilled by OnFolderSelect once the tree has selected the folder. The path
        // is worked out first, while the item is still there.
        tree->SelectPath(list->GetSelectedFilePath(), true);
    } else if (item) {
        OnFileActivate.Post(*params);
    }
}

// The list finds its file only when the restored folder has filled it.
void OxFileSelector::LoadState(OxXMLItem& element)
{
    OxPanel::LoadState(element);
    // This replaces the items, and with them any selection the base class restored. So the state
    // of the list is loaded once more, from its place below the splitter that is its parent.
    Refresh();
    list->LoadState(element.AddSubItem("splitter").AddSubItem(list->GetID()));
}

void OxFileSelector::BuildHelp(OxXMLItem& item)
{
    // This text also speaks for the splitter, the tree, the list and their buttons, which are set
    // to use the help of their parent.
    OxPanel::BuildHelp(item);
    OxDescribeControl(
        item, "File selector",
        "File selector contains a directory tree you use to move across the file system. Next to the tree "
        "you can see list of files present in selected directory. There is a splitter between both of them "
        "you can use to change size of both of the lists.");
}
