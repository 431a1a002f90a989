/*
 * Fills a sheet with lists, trees, folders, file selectors and menus, a column for each. Most
 * controls are small classes that add their own buttons and handlers in the constructor, and the
 * fill functions stack them in the column's panel. Two things are shared: the static items behind
 * both lists, and a temporary folder on the disk. GetSampleFolder creates that folder when first
 * asked, and the folder column, the file column and the dialogs all start from it.
 */
#include "Sheets.h"

#include "core/File.h"
#include "core/StdFileStream.h"
#include "gui/Panel.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/Static.h"
#include "gui/files/FileDialog.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/MenuBar.h"
#include "gui/lists/TreeControl.h"

#include <cstdlib>

namespace {
// Takes the control's own type and returns it, so that a caller can go on with members OxControl
// lacks. The first call for a panel creates the layout that later calls find at index 0.
template <class T>
T* AddBox(OxPanel& panel, T* control, const char* caption) // one above the other
{
    if (panel.layouts.IsEmpty())
        new OxLayoutVertical(&panel);
    control->SetCaption(caption, OxCaptionType::Small);
    panel.layouts[0]->Add(control);
    return control;
}

// Lists

// Shows the same items as its neighbour: what is selected and checked in one is so in the other.
struct SharedList : OxStringListBox {
    SharedList(OxControl* parent, const char* id) : OxStringListBox(parent, id)
    {
        // Built once, when the first list is constructed. The second list adds pointers to the
        // same four items, which is how selection and checks come to be shared.
        static OxStringListBoxItem shared[] = {OxStringListBoxItem("Drums"), OxStringListBoxItem("Bass"),
                                               OxStringListBoxItem("Guitar"), OxStringListBoxItem("Voice")};
        // The items are static and belong to both lists, so neither may delete them.
        ownsItems = false;
        multiSelect = itemChecks = true;
        for (OxStringListBoxItem& item : shared)
            AddItem(&item);
        OxLayout* buttons = OxAddButtonRow(*this);
        buttons->Add(new OxButton(this, "last", OxLabel("Last"), this, &SharedList::OnLast));
        buttons->Add(new OxButton(this, "clear", OxLabel("Clear"), this, &SharedList::OnClear));
        OnChange.AddHandler(this, &SharedList::OnSelection);
        OnCheck.AddHandler(this, &SharedList::OnItemCheck);
    }
    // Indices start at 0, so with four items this selects index 3.
    void OnLast(OxOnClickParams*) { SelectIndex(GetCount() - 1, true); }
    void OnClear(OxOnClickParams*)
    {
        ClearChecksAndSelection();
        // The neighbour shows the same items but gets no event from this list. Both are children
        // of the same panel, so repainting the parent updates the two.
        GetParent()->Invalidate();
    }
    void OnSelection(OxOnNotifyParams*) { GetParent()->Invalidate(); }
    void OnItemCheck(OxOnItemParams<OxListItem*>*) { GetParent()->Invalidate(); }
};

void FillListColumn(OxPanel& panel)
{
    AddBox(panel, new SharedList(&panel, "first"), "A list");
    AddBox(panel, new SharedList(&panel, "second"), "The same items");
}

// Trees

OxTreeControlItem* NewFolders()
{
    auto* root = new OxTreeControlItem("Root");
    for (const char* name : {"One", "Two", "Three"}) {
        auto* folder = root->AddChild(new OxTreeControlItem(name));
        for (const char* child : {"New", "Old"})
            folder->AddChild(new OxTreeControlItem(child));
    }
    return root;
}

struct Tree : OxTreeControl {
    // The argument lines switches the check boxes as well as the lines.
    Tree(OxControl* parent, const char* id, bool lines) : OxTreeControl(parent, id)
    {
        showLines = itemChecks = lines;
        SetRootItem(NewFolders());
        OxLayout* buttons = OxAddButtonRow(*this);
        buttons->Add(new OxButton(this, "open", OxLabel("Open"), this, &Tree::OnOpen));
        buttons->Add(new OxButton(this, "close", OxLabel("Close"), this, &Tree::OnClose));
        buttons->Add(new OxButton(this, "top", OxLabel("Top"), this, &Tree::OnTop));
    }
    // Starts from the root, so the selected item plays no part.
    void OnOpen(OxOnClickParams*) { SetChildrenExpanded(GetRoot(), true); }
    void OnClose(OxOnClickParams*) { SetChildrenExpanded(GetRoot(), false); }
    void OnTop(OxOnClickParams*) { SetTopItem(GetSelectedItem()); }
};

void FillTreeColumn(OxPanel& panel)
{
    AddBox(panel, new Tree(&panel, "tree", true), "A tree");
    AddBox(panel, new Tree(&panel, "plain", false), "Without lines");
}

// Files

// A folder on the disk until the program ends.
struct SampleFolder {
    SampleFolder()
    {
        // mkdtemp replaces the six X in place, so this must be a writable array and not a pointer
        // to a literal.
        char pattern[] = "/tmp/galleryXXXXXX";
        path = OxString::FromUTF8(mkdtemp(pattern));
        // Creating "Basses/Old" makes "Basses" too, which "Basses/Deep.wav" needs below. "Pads"
        // stays empty.
        for (const char* name : {"Basses/Old", "Leads", "Pads"})
            OxFile::CreatePath(OxFile::CombinePath(path, name));
        // Each stream is a temporary that closes at once with nothing written, which leaves an
        // empty file.
        for (const char* name : {"Basses/Deep.wav", "Leads/Thin.wav", "Kick.wav", "Snare.wav"})
            OxStdFileStream(OxFile::CombinePath(path, name),
                            OxStdFileStream::ForWriting | OxStdFileStream::Create);
    }
    // The one instance is static, so this runs when the program ends normally. It removes the
    // whole tree, including whatever was added to it in the meantime.
    ~SampleFolder()
    {
        OxGuard([&] { OxFile::DeleteDirectoryTree(path); });
    }
    OxString path;
};

const OxString& GetSampleFolder()
{
    // Created at the first call rather than at program start. The returned reference stays valid
    // until static objects are destroyed.
    static SampleFolder folder;
    return folder.path;
}

void FillFolderColumn(OxPanel& panel)
{
    OxString folder = GetSampleFolder();
    AddBox(panel, new OxDirectoryTreeControl(&panel, "files", folder, {.showFiles = true}), "With files");
    auto* names = new OxDirectoryTreeControl(&panel, "names", folder, {.showIcons = false});
    // Changes what the root displays; the tree still shows the same folder.
    names->SetRootContent(OxContentDataRef::FromTextAndIcon("Sounds", OxStdIcon::Load));
    AddBox(panel, names, "Names alone, and a root of its own");
}

// Dialogs that keep to the folder.
struct Dialogs : OxContainer {
    explicit Dialogs(OxPanel& panel) : OxContainer(&panel, "dialogs")
    {
        auto* buttons = new OxLayoutVertical(this);
        buttons->Add(new OxButton(this, "save", OxLabel("Save below a folder"), this, &Dialogs::OnSave));
        buttons->Add(new OxButton(this, "open", OxLabel("Open from a list"), this, &Dialogs::OnOpen));
    }
    // The extra check box goes into the dialog's custom area before RunModal, which returns when
    // the dialog is closed. The result is not used, so this handler writes no file.
    void OnSave(OxOnClickParams*)
    {
        OxFileDialog dialog("GalleryRoot", OxFileDialog::Save, "Save below a folder",
                            OxFileTypeList("Sounds", "wav"), GetSampleFolder());
        (new OxLayoutVertical(dialog.custom))
            ->Add(new OxCheckBox(dialog.custom, "dither", OxLabel("Dither")));
        // This file exists in the sample folder, so accepting the suggested name is the case in
        // which the setting below matters.
        dialog.SetFileName("Kick.wav", true);
        dialog.asksToOverwrite = false;
        dialog.RunModal(GetTopWindow());
    }
    void OnOpen(OxOnClickParams*)
    {
        // The temporary dialog lives until the end of the whole expression, and so until RunModal
        // has returned.
        OxFileDialog("GalleryList", OxFileDialog::Open, "Open from a list", {}, GetSampleFolder(),
                     {.showTree = false, .showDirectories = true})
            .RunModal(GetTopWindow());
    }
};

void FillFileColumn(OxPanel& panel)
{
    OxString folder = GetSampleFolder();
    auto* names = new OxFileSelector(&panel, "names", folder,
                                     {.captions = false,
                                      .folderButtons = false,
                                      .fileButtons = false,
                                      .treeIcons = false,
                                      .listIcons = false});
    AddBox(panel, names, "Names alone");
    auto* list = new OxFileSelector(
        &panel, "list", folder,
        {.captions = false, .iconsWhenAlike = false, .showTree = false, .showDirectories = true});
    list->SetFileTypes(OxFileTypeList("Sounds", "wav"));
    AddBox(panel, list, "A list with folders");
    // The rows and the directory come after the file types, so the second selector already has its
    // filter when it gets the folder.
    for (OxFileSelector* selector : {names, list}) {
        selector->SetMinVisibleRows(4);
        selector->SetDirectory(folder);
    }
}

// Menus

// Shows below it what was chosen and how often a title became hot.
struct Menus : OxMenuBar {
    // The two texts are children of the panel and not of the bar, so that FillMenuColumn can place
    // them below it.
    explicit Menus(OxPanel& panel)
        : OxMenuBar(&panel, "bar"), chosen(new OxStatic(&panel, "chosen", OxLabel("Nothing chosen"), true)),
          moves(new OxStatic(&panel, "moves", OxLabel("0"), true))
    {
        for (const char* name : {"Load", "Save"})
            menu.AddItem(new OxMenuItem(OxLabel(name), 0));
        // This title opens a menu, while "Command" has none and is a choice by itself. OnChoice
        // has to tell the two apart.
        AddItem(OxLabel("Menu"), &menu, false);
        AddItem(OxLabel("Command"));
        OnNotify.AddHandler(this, &Menus::OnHot);
        OnMenu.AddHandler(this, &Menus::OnChoice);
    }
    void OnHot(OxOnNotifyParams*)
    {
        // Counts before showing, so the first event turns the "0" into "1".
        moves->SetContent(OxContentDataRef::FromLabel(OxString::FromInt64(++moveCount)));
    }
    void OnChoice(OxOnMenuParams* params)
    {
        // The type of the item depends on where it was chosen. With a menu it is a menu item such
        // as "Load"; without one it is a title of the bar, such as "Command". Casting without this
        // test would read the wrong type.
        OxString text = params->menu ? static_cast<OxMenuItem*>(params->item)->GetContent().GetText()
                                     : static_cast<Item*>(params->item)->content.GetText();
        chosen->SetContent(OxContentDataRef::FromLabel(text));
    }

    // The bar is given this member's address, so the menu lives as long as the bar.
    OxMenu menu;
    OxStatic *chosen, *moves;
    int moveCount = 0;
};

void FillMenuColumn(OxPanel& panel)
{
    auto* menus = new Menus(panel);
    // Each control gets a top layout of its own, so the order of the list is the order from top to
    // bottom. The casts give the list one element type.
    for (OxControl* control : {(OxControl*)menus, (OxControl*)menus->chosen, (OxControl*)menus->moves,
                               (OxControl*)new Dialogs(panel)})
        (new OxLayoutTop(&panel))->Add(control);
}

} // namespace

void FillLists(OxPanel& sheet)
{
    AddColumns(sheet, {{"Lists", FillListColumn},
                       {"Trees", FillTreeColumn},
                       {"Folders", FillFolderColumn},
                       {"Files", FillFileColumn},
                       {"Menus", FillMenuColumn}});
}
