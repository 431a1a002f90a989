#pragma once

#include "core/FileType.h"
#include "gui/lists/ListBox.h"

class OxFileListBoxItem : public OxListItem {
public:
    OxFileListBoxItem(const OxString& name, const OxString& shownName) : name(name), shownName(shownName) {}

    OxContentDataRef GetContent() override;
    OxString GetText() override { return name; }

    OxString name;      // on the disk
    OxString shownName; // without the extension where all have the same
};

// The files of a folder.
class OxFileListBox : public OxListBoxT<OxFileListBoxItem> {
public:
    using OxListBoxT::OxListBoxT;

    // As in the tree beside it
    int GetItemHeight() const override { return std::max(ScaleY(18), OxListBoxT::GetItemHeight()); }
    void SetDirectory(const OxString& path, const OxFileTypeList& types); // without types: all files
    OxString GetSelectedName(); // on the disk; empty when there is none
    void SelectFile(const OxString& name) { SetSelected(FindItemByText(name)); }

    void OnRename(OxOnClickParams*);
    void OnDelete(OxOnClickParams*);

private:
    void Reload(const OxString& selectedName);

    OxString directory;
    OxFileTypeList fileTypes;
};
