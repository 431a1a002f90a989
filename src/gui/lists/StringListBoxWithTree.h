#pragma once

#include "gui/Panel.h"
#include "gui/lists/ListBox.h"
#include "gui/lists/TreeControl.h"

class OxSplitter;

// Choice of one among many entries: folders in a tree, beside it the entries of the selected folder. Without
// folders there is only the list. Arrange it after the entries are added.
class OxStringListBoxWithTree : public OxContainer {
public:
    OxStringListBoxWithTree(OxControl* parent, const OxString& id, const OxString& rootText);

    void AddEntry(const OxStringList& path, int value); // folders from the top down, and its name
    bool SelectValue(int value);                        // false when there is none
    bool HasSelection() const { return GetList().GetCount() > 0; }
    int GetSelectedValue() const; // 0 without a selection

    void ArrangeChildren() override;
    void Actualise() override;

protected:
    OxStringListBox& GetList() const { return *(singleList->Is(OxControlFlag::Visible) ? singleList : list); }

    OxStringListBox *list, *singleList; // beside the tree, or alone

private:
    struct Entry {
        OxTreeItem* folder;
        OxString text;
        int value;
    };

    void ShowFolders(bool on);
    void OnFolderChange(OxOnNotifyParams*) { Actualise(); }

    OxSplitter* splitter;
    OxTreeControl* tree;
    OxList<Entry> entries;
    OxList<int> shownEntries; // of the rows of the list
};

// The same as a dialog.
class OxStringListBoxWithTreeWindow : public OxStringListBoxWithTree {
public:
    OxStringListBoxWithTreeWindow(const OxString& id, const OxString& title, const OxString& rootText);

private:
    void OnAccept(OxOnClickParams*);
};
