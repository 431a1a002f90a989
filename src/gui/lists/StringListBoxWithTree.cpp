/*
 * Offers a choice of named values in one of two views, a tree of folders beside a list or a single
 * list. AddEntry files each value under a tree folder and brings in the tree once a path has more
 * than one part. Actualise fills the visible list from the selected folder and notes in
 * shownEntries which entry stands behind each row. SelectValue and GetSelectedValue translate
 * between rows and values through that table, so it must match the list.
 */
#include "gui/lists/StringListBoxWithTree.h"

#include "core/StringList.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/Splitter.h"

OxStringListBoxWithTree::OxStringListBoxWithTree(OxControl* parent, const OxString& id,
                                                 const OxString& rootText)
    : OxContainer(parent, id)
{
    splitter = new OxSplitter(this, "splitter");
    splitter->SetGrid(2, 1);
    tree = new OxTreeControl(splitter, "tree");
    tree->SetRootItem(new OxTreeControlItem(rootText));
    tree->minimalClientSize = {200, 200};
    tree->OnSelect.AddHandler(this, &OxStringListBoxWithTree::OnFolderChange);
    list = new OxStringListBox(splitter, "list");
    list->minimalClientSize = {200, 200};
    splitter->SetCell(0, 0, tree);
    splitter->SetCell(1, 0, list);
    singleList = new OxStringListBox(this, "listsingle");
    singleList->minimalClientSize = {300, 200};
    // The casts give the braced list a single element type; without them it could not be deduced.
    for (OxControl* control : {(OxControl*)tree, (OxControl*)list, (OxControl*)singleList})
        control->Set(OxControlFlag::UseParentHelp);
    ShowFolders(false);
}

void OxStringListBoxWithTree::ShowFolders(bool on)
{
    splitter->SetVisible(on);
    singleList->SetVisible(!on);
    SetClientControl(on ? (OxControl*)splitter : singleList);
}

void OxStringListBoxWithTree::AddEntry(const OxStringList& path, int value)
{
    if (path.IsEmpty())
        return;
    if (path.GetCount() > 1)
        ShowFolders(true);
    OxTreeItem* folder = tree->GetRoot();
    // The last part is the entry's own text, so the loop stops before it: {"A", "B", "x"} finds or
    // creates A and B and files x in B. A path of one part stays at the root.
    for (int i = 0; i + 1 < path.GetCount(); i++) {
        OxTreeItem* next = folder->FindChild(path[i]);
        folder = next ? next : folder->AddChild(new OxTreeControlItem(path[i]));
    }
    entries.Add({folder, path.GetLast(), value});
}

void OxStringListBoxWithTree::Actualise()
{
    shownEntries.Clear();
    OxList<OxListItem*> rows;
    // Entries of subfolders are left out. The tree selects its root by itself when the constructor
    // sets it, so the single list finds its entries here too.
    for (int i = 0; i < entries.GetCount(); i++)
        if (entries[i].folder == tree->GetSelectedItem()) {
            shownEntries.Add(i);
            rows.Add(new OxStringListBoxItem(entries[i].text));
        }
    GetList().ClearItems();
    GetList().AddListItems(rows);
}

void OxStringListBoxWithTree::ArrangeChildren()
{
    OxContainer::ArrangeChildren();
    if (shownEntries.IsEmpty()) // the first time
        Actualise();
}

bool OxStringListBoxWithTree::SelectValue(int value)
{
    for (int i = 0; i < entries.GetCount(); i++) {
        if (entries[i].value != value)
            continue;
        tree->SetSelectedItem(entries[i].folder);
        tree->ShowItem(entries[i].folder);
        // Selecting without notification does not reach OnFolderChange, so the rows are rebuilt
        // here. With shownEntries {3, 7}, entry 7 is then found in row 1.
        Actualise();
        GetList().SetSelected(shownEntries.IndexOf(i));
        return true;
    }
    return false;
}

int OxStringListBoxWithTree::GetSelectedValue() const
{
    int row = GetList().GetSelected();
    return row < shownEntries.GetCount() ? entries[shownEntries[row]].value : 0;
}

OxStringListBoxWithTreeWindow::OxStringListBoxWithTreeWindow(const OxString& id, const OxString& title,
                                                             const OxString& rootText)
    : OxStringListBoxWithTree(nullptr, id, rootText)
{
    CreateWindow(nullptr, title, true);
    Set(OxControlFlag::SaveChildState, false);
    captionButtons &= ~CaptionHelp;
    for (OxStringListBox* box : {list, singleList})
        box->OnDoubleClick.AddHandler(this, &OxStringListBoxWithTreeWindow::OnAccept);
    OxDialogButtons::CreateOkCancel(*this);
}

void OxStringListBoxWithTreeWindow::OnAccept(OxOnClickParams*)
{
    // With no rows in the visible list a double-click leaves the dialog open.
    if (HasSelection())
        EndModal(OxModalValue::OK);
}
