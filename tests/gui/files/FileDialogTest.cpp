#include "gui/files/FileDialog.h"

#include "core/Clipboard.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/XMLItem.h"
#include "gui/CaptionButton.h"
#include "gui/controls/Button.h"
#include "gui/controls/CheckBox.h"
#include "gui/files/ItemClipboardButtons.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"
#include "support/Find.h"
#include "support/TemporaryFolder.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <set>

namespace {

namespace fs = std::filesystem;

struct FileDialogTest : testing::Test {
    FileDialogTest()
    {
        fs::create_directories(folder / "Leads" / "Old");
        fs::create_directories(folder / "leads");
        for (const char* name : {"b.oxpresets", "A.oxpresets", "readme.txt", "Leads/c.oxpresets"})
            std::ofstream(folder / name) << "x";
    }

    OxString Path(const char* name) { return OxString::FromUTF8((folder / name).c_str()); }

    const TemporaryFolder temporary;
    const fs::path folder = temporary.path;
    OxFileTypeList types{"Presets", "oxpresets"};
};

} // namespace

TEST_F(FileDialogTest, NamesTheFileThatIsChosenOrTyped)
{
    OxFileDialog open("open", OxFileDialog::Open, "Open", types),
        save("save", OxFileDialog::Save, "Save", types);
    open.SetDirectory(Path(""));
    EXPECT_EQ(open.GetFilePath(), Path("A.oxpresets")); // the first
    open.SetFileName("b.oxpresets");
    EXPECT_EQ(open.GetFilePath(), Path("b.oxpresets"));
    open.SetDirectory(Path("leads"));
    EXPECT_EQ(open.GetFileName(), "");
    auto& path = Find<OxEdit>(open, "path");
    path.SetText(Path("b.oxpresets"));
    path.OnEnter.Call({nullptr, &path});
    EXPECT_EQ(open.GetFilePath(), Path("b.oxpresets"));
    OxXMLItem chosen;
    open.SaveState(chosen);
    OxFileDialog again("open", OxFileDialog::Open, "Open", types);
    again.LoadState(chosen);
    OxGetEventProcessor().Run(); // the tree tells that its folder is selected
    EXPECT_EQ(again.GetFilePath(), Path("b.oxpresets"));
    path.SetText(Path("Leads"));
    path.OnEnter.Call({nullptr, &path});
    EXPECT_EQ(open.GetFilePath(), Path("Leads/c.oxpresets"));

    save.SetDirectory(Path("Leads"));
    EXPECT_EQ(save.GetFileName(), "");
    save.SetFileName("c.oxpresets");
    EXPECT_EQ(save.GetFilePath(), Path("Leads/c.oxpresets"));

    save.Set(OxControlFlag::AutoSaveState, false);
    Find<OxEdit>(save, "filename").SetText(Path("new")); // a whole path
    Find<OxButton>(save, "ok").OnClick.Call({nullptr, &save});
    EXPECT_EQ(save.GetFilePath(), Path("new.oxpresets"));
    save.SetDirectory(Path("Leads"));
    save.SetFileName("c.oxpresets");

    OxXMLItem state;
    save.SaveState(state);
    OxFileDialog next("save", OxFileDialog::Save, "Save", types);
    next.LoadState(state);
    EXPECT_EQ(next.GetFilePath(), Path("Leads/c.oxpresets"));
    fs::remove_all(folder / "Leads");
    OxFileDialog last("save", OxFileDialog::Save, "Save", types);
    last.LoadState(state);
    EXPECT_EQ(last.GetFilePath(), Path("leads/c.oxpresets")); // what comes nearest
}

TEST_F(FileDialogTest, ButtonsMoveItems)
{
    struct Item {
        void Store(OxStoreContext& context) { context.Store("x", x, 0); }
        int x = 0;
    } first, second;
    struct User : OxEventTarget {
        void OnDialog(OxOnNotifyParams* params) // runs in the dialog's own loop
        {
            auto& dialog = dynamic_cast<OxFileDialog&>(*((OxControl*)params->sender)->GetActiveModal());
            dialog.Set(OxControlFlag::AutoSaveState, false);
            dialog.SetDirectory(folder);
            dialog.SetFileName("a.item");
            dialog.EndModal(OxModalValue::OK);
        }
        void OnChange(OxOnNotifyParams*) { changes++; }
        OxString folder;
        int changes = 0;
    } user;
    user.folder = Path("");
    OxLibraryInitializeOnce();
    OxWindow source(nullptr, "source", "Source"), target(nullptr, "target", "Target");
    const OxItemClipboardButtons::Settings settings = {
        .clipboardType = "Item", .itemName = "the item", .fileType = "Item", .extensions = "item"};
    OxItemClipboardButtons from(source, first, settings), to(target, second, settings);
    to.OnChange.AddHandler(&user, &User::OnChange);
    OxOnNotify dialogOpens;
    dialogOpens.AddHandler(&user, &User::OnDialog);
    enum { Copy, Paste, Load, Save };
    auto click = [&](OxControl& window, int index) {
        if (index >= Load)
            dialogOpens.Post({nullptr, &window});
        OxCaptionButton* button = window.captionButtonList[index];
        button->OnItem.Call({{nullptr, &window}, button});
        OxGetEventProcessor().Run();
    };
    for (OxWindow* window : {&source, &target}) {
        window->Set(OxControlFlag::AutoSaveState, false);
        window->Show();
    }
    OxClipboard::PutText("something else");
    click(target, Paste);
    EXPECT_EQ(user.changes, 0);
    first.x = 5;
    click(source, Copy);
    click(target, Paste);
    EXPECT_EQ(second.x, 5);
    first.x = 7;
    click(source, Save);
    click(target, Load);
    EXPECT_EQ(second.x, 7);
    EXPECT_EQ(user.changes, 2);
}

TEST_F(FileDialogTest, SelectorRemembersItsFile)
{
    OxXMLItem state;
    OxFileSelector selector(nullptr), next(nullptr);
    selector.SetDirectory(Path(""));
    selector.SelectFile("b.oxpresets");
    selector.SaveState(state);
    next.LoadState(state);
    OxGetEventProcessor().Run();
    EXPECT_EQ(next.GetDirectory(), selector.GetDirectory());
    EXPECT_EQ(next.GetSelectedName(), "b.oxpresets");

    next.SetDirectory(Path("Leads"));
    fs::remove_all(folder / "Leads");
    next.SetFileTypes({}); // looks again
    EXPECT_FALSE(Find<OxFileListBox>(next, "FileList").IsEnabled());
    next.SetDirectory(Path("leads"));
    EXPECT_TRUE(Find<OxFileListBox>(next, "FileList").IsEnabled());
}

TEST_F(FileDialogTest, ListAloneLeadsThroughItsFolders)
{
    OxFileSelector selector(nullptr, "files", Path("New/Root"), {.showTree = false, .showDirectories = true});
    EXPECT_TRUE(fs::exists(folder / "New" / "Root"));
    fs::create_directories(folder / "New" / "Root" / "A" / "B");
    std::ofstream(folder / "New" / "Root" / "z") << "x";
    selector.SetDirectory(OxString());
    auto& list = Find<OxFileListBox>(selector, "FileList");
    EXPECT_EQ(list.GetSelectedFilePath(), Path("New/Root/z")); // folders stand behind it
    for (const char* name : {"A", "B"}) {
        selector.SelectFile(name);
        list.OnDoubleClick.Call({{nullptr, &list}});
        OxGetEventProcessor().Run();
    }
    EXPECT_EQ(selector.GetRelativePath(), "A/B");
}

// The button goes up over whatever the folder has there.
TEST_F(FileDialogTest, KeepsTheTypedNameInFoldersThatAreEntered)
{
    std::ofstream(folder / "Leads" / "d.oxpresets") << "x";
    OxFileDialog dialog("enter", OxFileDialog::Save, "Save", types, Path(""), {.showDirectories = true});
    dialog.Set(OxControlFlag::AutoSaveState, false);
    dialog.Show();
    auto& list = Find<OxFileListBox>(dialog, "FileList");
    auto& name = Find<OxEdit>(dialog, "filename");
    auto press = [&](const char* file, std::initializer_list<OxSystemEvent::Type> types) {
        list.SelectFile(file);
        OxControl::Point corner = list.GetWindowPosition();
        OxRectangle row = list.GetItemRect(list.GetSelected());
        OxSystemEvent event;
        event.x = corner.x + row.x1 + 5;
        event.y = corner.y + row.y1 + 5;
        for (OxSystemEvent::Type type : types) {
            event.type = type;
            dialog.DispatchEvent(event);
        }
        OxGetEventProcessor().Run();
        event.type = OxSystemEvent::LeftButtonUp;
        dialog.DispatchEvent(event);
        OxGetEventProcessor().Run();
    };
    for (const char* entered : {"Leads", "Old"}) {
        name.SetText("typed");
        press(entered, {OxSystemEvent::LeftDoubleClick, OxSystemEvent::LeftButtonDown});
        EXPECT_EQ(name.GetText(), "typed") << entered;
    }
    EXPECT_EQ(dialog.GetFilePath(), Path("Leads/Old/typed.oxpresets"));
    dialog.SetDirectory(OxString());
    press("b.oxpresets", {OxSystemEvent::LeftButtonDown});
    EXPECT_EQ(name.GetText(), "b");
}

TEST_F(FileDialogTest, RemembersWhatTheCallerHasNotChosen)
{
    auto make = [&] {
        auto* dialog = new OxFileDialog("root", OxFileDialog::Save, "Save", types, Path(""));
        dialog->Set(OxControlFlag::AutoSaveState, false);
        new OxCheckBox(dialog->custom, "more", OxContentDataRef::FromText("More"));
        return OxOwnedPointer<OxFileDialog>(dialog);
    };
    OxXMLItem state;
    auto dialog = make(), next = make(), last = make();
    dialog->SetDirectory("Leads");
    dialog->SetFileName("c.oxpresets");
    Find<OxCheckBox>(*dialog, "more").Toggle();
    EXPECT_EQ(Find<OxEdit>(*dialog, "path").GetText(), "Leads");
    dialog->asksToOverwrite = false;
    Find<OxButton>(*dialog, "ok").OnClick.Call({nullptr, dialog.Get()});
    EXPECT_FALSE(dialog->Is(OxControlFlag::Visible));

    dialog->SaveState(state);
    next->LoadState(state);
    last->SetDirectory("leads", true);
    last->SetFileName("mine.oxpresets", true);
    last->LoadState(state);
    OxGetEventProcessor().Run();
    EXPECT_EQ(next->GetFilePath(), Path("Leads/c.oxpresets"));
    EXPECT_EQ(last->GetFilePath(), Path("leads/mine.oxpresets"));
    EXPECT_EQ(Find<OxCheckBox>(*last, "more").GetCheckState(), OxCheckBoxState::On);
    last->SetDirectory(OxString(), true); // the root
    last->LoadState(state);
    EXPECT_EQ(last->GetFilePath(), Path("mine.oxpresets"));
}

TEST_F(FileDialogTest, TreeReadsTheDiskAsFarAsItIsOpened)
{
    std::ofstream(folder / "Leads" / ".dirsettings") << "<settings font=\"bold\"/>";
    OxDirectoryTreeControl tree(nullptr);
    EXPECT_TRUE(tree.SelectPath(Path("Leads")));
    OxDirectoryTreeDynamic* leads = tree.GetSelectedItem();
    EXPECT_FALSE(leads->IsLeaf());
    EXPECT_FALSE(leads->HasLoadedChildren());
    EXPECT_EQ(leads->GetContent()->font, OxStdFont::Bold);
    OxBitmap(257, 1).SaveToFile(Path("leads/.directoryicon")); // too large for an icon
    EXPECT_TRUE(tree.SelectPath(Path("leads")));
    EXPECT_EQ(tree.GetSelectedItem()->GetContent()->imageKind, OxContentData::ImageKind::StdIcon);
    EXPECT_TRUE(tree.GetSelectedItem()->IsLeaf());
    fs::create_directories(folder / "New" / "Deep");
    EXPECT_TRUE(tree.SelectPath(Path("New/Deep")));
    EXPECT_FALSE(tree.SelectPath(Path("Leads/Gone")));
    EXPECT_EQ(tree.GetSelectedPath(), Path("Leads"));
}

TEST_F(FileDialogTest, TreeStaysBelowItsRoot)
{
    std::ofstream(folder / "Leads" / ".dirsettings") << "<settings font=\"bold\"/>";
    OxDirectoryTreeControl tree(nullptr, "tree", Path("Leads"), {.showFiles = true, .showIcons = false});
    EXPECT_TRUE(tree.SelectPath("Old"));
    for (const char* outside : {"../leads", "/", ".."})
        EXPECT_FALSE(tree.SelectPath(outside)) << outside;
    EXPECT_EQ(tree.GetSelectedPath(), Path("Leads/Old"));
    tree.SetRootPath(Path(""), true);
    EXPECT_EQ(tree.GetSelectedPath(), tree.GetRootPath());
    EXPECT_TRUE(tree.SelectPath(Path("Leads")));
    EXPECT_EQ(tree.GetRelativePath(), "Leads");
    EXPECT_EQ(tree.GetSelectedItem()->GetContent()->font, OxStdFont::Own); // without icons
    std::string names;
    for (OxTreeItem* item : tree.GetSelectedItem()->GetChildren())
        names += item->GetText().ToUTF8().GetChars() + std::string(item->IsLeaf() ? " " : "... ");
    EXPECT_EQ(names, "Old c.oxpresets .dirsettings ");
}

TEST_F(FileDialogTest, CreatesRenamesAndDeletes)
{
    std::ofstream(folder / "Leads" / "d.oxpresets") << "x";
    OxLibraryInitializeOnce();
    OxFileDialog dialog("change", OxFileDialog::Open, "Open", types, "/", {.showDirectories = true});
    dialog.Set(OxControlFlag::AutoSaveState, false);
    dialog.SetDirectory(Path("Leads"));
    dialog.Show();
    auto click = [](OxControl& parent, const char* button) {
        Find<OxButton>(parent, button).Click({});
        OxWindows::Get()->GetWindowSystem().ProcessHostIdle();
    };
    constexpr char Yes[] = "Button0", No[] = "Button1";
    const struct {
        const char *list, *button, *answer, *left;
        bool fails = false;
        const char* selected = nullptr;
    } cases[] = {
        {"DirectoryTree", "create", "New", "New Old c d "},
        {"DirectoryTree", "rename", "Old", "New Old c d ", true},
        {"DirectoryTree", "rename", "Newer", "Newer Old c d "},
        {"DirectoryTree", "delete", No, "Newer Old c d "},
        {"DirectoryTree", "delete", Yes, "Old c d "},
        {"FileList", "rename", "d", "Old c d ", true},
        {"FileList", "rename", "e", "Old d e "},
        {"FileList", "delete", No, "Old d e "},
        {"FileList", "delete", Yes, "Old d "},
        {"FileList", "rename", "Older", "Older d ", false, "Old"},
        {"FileList", "delete", Yes, "d ", false, "Older"},
    };
    for (const auto& [list, button, answer, left, fails, selected] : cases) {
        if (selected)
            dialog.SetFileName(selected);
        click(Find<OxControl>(dialog, list), button);
        OxControl& question = *dialog.GetActiveModal();
        auto* text = FindIfAny<OxEdit>(question, "Editor");
        if (text)
            text->SetText(answer);
        click(question, text ? "Ok" : answer);
        OxControl* error = dialog.GetActiveModal();
        EXPECT_EQ(error != nullptr, fails) << button << " " << answer;
        if (error)
            click(*error, "Button0");

        std::set<std::string> names;
        for (const auto& entry : fs::directory_iterator(folder / "Leads"))
            names.insert(entry.path().stem());
        std::string found;
        for (const std::string& name : names)
            found += name + " ";
        EXPECT_EQ(found, left) << button << " " << answer;
    }
    EXPECT_EQ(dialog.GetFilePath(), Path("Leads/d.oxpresets"));
    OxGetEventProcessor().Run(); // the list tells the tree
    EXPECT_TRUE(Find<OxDirectoryTreeControl>(dialog, "DirectoryTree").GetSelectedItem()->IsLeaf());
}
