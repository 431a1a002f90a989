#pragma once

#include "gui/Panel.h"
#include "gui/files/DirectoryTreeControl.h"
#include "gui/files/FileListBox.h"

// The folders of the disk and the files of the selected one, with buttons to create, rename and delete them.
class OxFileSelector : public OxPanel {
public:
    explicit OxFileSelector(OxControl* parent, const OxString& id = OxString());

    OxString GetDirectory() const { return tree->GetSelectedPath(); }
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
    void OnListClick(OxOnClickParams* params) { OnFileClick.Post(*params); }
    void OnListDoubleClick(OxOnClickParams* params);
    void OnPlaceClick(OxOnClickParams* params);

    OxDirectoryTreeControl* tree;
    OxFileListBox* list;
    OxFileTypeList fileTypes;
};
