#pragma once

#include "core/FileType.h"
#include "gui/lists/ListBox.h"

class OxFileListBoxItem : public OxListItem {
public:
    OxFileListBoxItem(const OxString& name, const OxString& shownName, bool isDirectory, bool hasIcon)
        : name(name), shownName(shownName), isDirectory(isDirectory), hasIcon(hasIcon)
    {
    }

    OxContentDataRef GetContent() override;
    OxString GetText() override { return name; }

    OxString name;      // on the disk
    OxString shownName; // without the extension where all have the same
    bool isDirectory;
    bool hasIcon;
};

// The files of a folder.
class OxFileListBox : public OxListBoxT<OxFileListBoxItem> {
public:
    using OxListBoxT::OxListBoxT;

    // With icons as in the tree beside it
    int GetItemHeight() const override
    {
        return std::max(showIcons ? ScaleY(18) : 0, OxListBoxT::GetItemHeight());
    }
    void SetDirectory(const OxString& path, const OxFileTypeList& types); // without types: all files
    OxString GetSelectedName(); // on the disk; empty when there is none
    OxString GetSelectedFilePath();
    void SelectFile(const OxString& name) { SelectIndex(FindItemByText(name)); }

    void OnRename(OxOnClickParams*);
    void OnDelete(OxOnClickParams*);

    OxOnNotify OnDirectoryChange; // a folder in the list was renamed or deleted

    // For the next SetDirectory
    bool showDirectories = false; // behind the files
    bool showIcons = true;        // of files

private:
    void Reload(const OxString& selectedName);

    OxString directory;
    OxFileTypeList fileTypes;
};
