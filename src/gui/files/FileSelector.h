#pragma once

#include "gui/Panel.h"
#include "gui/files/DirectoryTreeControl.h"
#include "gui/files/FileListBox.h"

// What a file selector shows.
struct OxFileSelectorOptions {
    bool captions = true;
    bool folderButtons = true, fileButtons = true;
    bool treeIcons = true, listIcons = true;
    bool iconsWhenAlike = true;   // also in a list of files with one extension
    bool showTree = true;         // else the list has all the room
    bool showDirectories = false; // in the list, too
};

// The folders below a root, which is created when it is missing, and the files of the selected one, with
// buttons to create, rename and delete them.
class OxFileSelector : public OxPanel {
public:
    explicit OxFileSelector(OxControl* parent, const OxString& id = OxString(),
                            const OxString& rootPath = "/", OxFileSelectorOptions options = {});
    void SetMinVisibleRows(int count) { tree->minVisibleRows = list->minVisibleRows = count; }

    OxString GetRootPath() const { return tree->GetRootPath(); }
    OxString GetDirectory() const { return tree->GetSelectedPath(); }
    OxString GetRelativePath() const { return tree->GetRelativePath(); } // of the directory
    bool SetDirectory(const OxString& path); // see OxDirectoryTreeControl::SelectPath
    OxString GetSelectedName() { return list->GetSelectedName(); }
    void SelectFile(const OxString& name) { list->SelectFile(name); }
    void SetFileTypes(const OxFileTypeList& types); // none: all files
    void FocusFiles() { list->SetFocus(); }

    void BuildHelp(OxXMLItem& item) override;
    void LoadState(OxXMLItem& element) override;

    OxOnNotify OnDirectoryChange;
    OxEvent<OxOnClickParams> OnFileClick, OnFileActivate;

private:
    void AddFolderButtons();
    void Refresh();
    void OnFolderSelect(OxOnNotifyParams*);
    void OnFileSelect(OxOnNotifyParams*) { PostNotify(); }
    void OnListedFolderChange(OxOnNotifyParams*) { tree->ReloadItem(tree->GetSelectedItem()); }
    void OnListClick(OxOnClickParams* params);
    void OnListDoubleClick(OxOnClickParams* params);
    void OnPlaceClick(OxOnClickParams* params);

    const OxFileSelectorOptions options;
    OxDirectoryTreeControl* tree;
    OxFileListBox* list;
    OxFileTypeList fileTypes;
};
