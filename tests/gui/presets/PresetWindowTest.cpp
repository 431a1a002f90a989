/*
 * Works the preset window and the preset menu as a user would, and checks the results in the
 * stored presets, in the gain parameter and in what the window has selected. The fixture writes
 * two presets and a folder F with a third, makes b the current one and opens the window over an
 * editor. Clicks and selections take effect when the event processor runs, and dialogs that open
 * meanwhile are answered by the keys of a DialogUser. List() gives names and values run together,
 * so "a1" is preset a with value 1.
 */
#include "gui/presets/PresetWindow.h"
#include "core/Library.h"
#include "gui/DialogUser.h"
#include "gui/controls/Button.h"
#include "gui/presets/PresetMenu.h"
#include "support/PresetTest.h"

namespace {

class PresetWindowTest : public PresetTest {
protected:
    PresetWindowTest()
    {
        // The library has to be ready before the first window is created.
        OxLibraryInitializeOnce();
        editor.CreateWindow(nullptr, "Editor");
        Write("<p><preset name=\"a\" value=\"1\"/><preset name=\"b\" value=\"2\"/><Directory Name=\"F\">"
              "<preset name=\"c\" value=\"3\"/><Directory Name=\"G\"/></Directory></p>");
        // Presets count from 0, so 1 is b, which the window then shows as selected.
        manager.currentPreset = 1;
        OxPresetWindow::Open(manager, editor);
    }
    // The manager belongs to the base class and outlives the editor. The window is released here,
    // while the editor it was opened over still exists.
    ~PresetWindowTest() override { manager.window.Release(); }

    OxPresetWindow& GetWindow() { return static_cast<OxPresetWindow&>(*manager.window); }
    template <class T = OxControl>
    T& Get(const char* id, OxControl* parent = nullptr)
    {
        // Without a parent the search is among the children of the splitter, which a second call
        // finds in the window itself. That call names its parent, so the recursion ends there.
        // Deeper controls need their parent given, as the buttons of a list do.
        for (OxControl* child : (parent ? parent : &Get("splitter", &GetWindow()))->GetChildren())
            if (child->GetID() == id)
                return static_cast<T&>(*child);
        throw OxException("No such control");
    }
    void Click(const char* list, const char* button, std::initializer_list<int> answer = {})
    {
        Get<OxButton>(button, &Get(list)).Click({});
        if (answer.size() == 0)
            return (void)OxGetEventProcessor().Run();
        // The user must exist while the event processor runs, for the dialog opens in there and
        // waits for its keys.
        DialogUser user(answer);
        OxGetEventProcessor().Run();
    }
    std::string GetSelected(const char* list)
    {
        if (OxString(list) == "tree")
            return Text(Get<OxPresetTreeControl>(list).GetSelectedItem()->GetText());
        auto& box = Get<OxListBoxBase>(list);
        // An empty list has no selected item whose text could be asked for.
        return box.GetCount() ? Text(box.GetListItem(box.GetSelected())->GetText()) : "";
    }
    void Select(const char* folder)
    {
        auto& tree = Get<OxTreeControlBase>("tree");
        OxList<OxString> path;
        path.Add(folder);
        // The path starts below the root, so a single name finds a top folder. Running the events
        // afterwards lets the list box follow the tree.
        tree.SetSelectedItem(tree.FindItem(path), true);
        OxGetEventProcessor().Run();
    }

    OxControl editor{nullptr, "editor"};
};

} // namespace

TEST_F(PresetWindowTest, LoadsAddsAndDeletes)
{
    EXPECT_EQ(GetSelected("listbox"), "b");
    Click("listbox", "load");
    EXPECT_EQ(gain.value, 2);
    // The dialog starts on "No", so Return alone keeps the preset; Left first moves to the other
    // answer.
    Click("listbox", "delete", {OxKey::Return}); // "No"
    Click("listbox", "delete", {OxKey::Left, OxKey::Return});
    EXPECT_EQ(List(), "a1 c3 ");

    Select("F");
    EXPECT_EQ(GetSelected("listbox"), "c");
    gain.value = 7;
    Click("listbox", "replace", {OxKey::Return});
    EXPECT_EQ(List(), "a1 c7 ");
    // With b deleted, c follows a and has number 1: the numbers run on through the folders.
    // Replacing has also closed the window.
    EXPECT_EQ(manager.currentPreset, 1);
    EXPECT_FALSE(GetWindow().Is(OxControlFlag::Visible));

    // The current preset c lies in F, so the window opens with that folder selected.
    OxPresetWindow::Open(manager, editor);
    EXPECT_EQ(GetSelected("tree"), "F");
    // The new entry is "Preset 2" with the present gain of 7, which List() joins to "Preset 27".
    Click("listbox", "add");
    EXPECT_EQ(List(), "a1 c7 Preset 27 ");
}

TEST_F(PresetWindowTest, SortsFolders)
{
    Select("F");
    Click("tree", "add", {OxKey::Return});
    EXPECT_EQ(GetSelected("tree"), "New folder ");
    // The new folder is selected and holds no presets, so there is nothing to load.
    EXPECT_FALSE(Get("load", &Get("listbox")).IsEnabled());
    Select("F");
    Click("tree", "rename", {'X', OxKey::Return});
    // Deleting the folder takes c along, which is why a and b alone remain.
    Click("tree", "delete", {OxKey::Left, OxKey::Return});
    EXPECT_EQ(GetSelected("tree"), "");
    EXPECT_FALSE(Get("rename", &Get("tree")).IsEnabled());
    EXPECT_EQ(List(), "a1 b2 ");
}

TEST_F(PresetWindowTest, ClosedFoldersSelectWhatIsShown)
{
    auto& tree = Get<OxPresetTreeControl>("tree");
    Select("F");
    // Closing the root moves the selection from F up to it. The buttons hear of this later and can
    // still be clicked, but must neither rename nor delete the root.
    tree.ToggleOpen(tree.GetRoot());
    for (const char* button : {"rename", "delete"}) // whose state follows later
        Click("tree", button, {OxKey::Left, OxKey::Return});
    EXPECT_EQ(GetSelected("listbox"), "a");
    EXPECT_FALSE(Get("delete", &Get("tree")).IsEnabled());
    EXPECT_EQ(List(), "a1 b2 c3 ");
}

TEST_F(PresetWindowTest, ShowsWhatOthersStore)
{
    Select("F");
    // A comes before F now and z before c, so both selected entries have moved. They have to be
    // found again by name, not by position.
    Write("<p><Directory Name=\"A\"/><Directory Name=\"F\"><preset name=\"z\"/><preset "
          "name=\"c\"/></Directory></p>");
    GetWindow().OnTimer();
    EXPECT_EQ(GetSelected("tree"), "F");
    EXPECT_EQ(GetSelected("listbox"), "c");
    // Neither F nor c exists any more; the selection falls back to the first preset there is.
    Write("<p><preset name=\"y\"/></p>");
    GetWindow().OnTimer();
    EXPECT_EQ(GetSelected("listbox"), "y");
    editor.Hide(); // and the window with it
    Write("<p><preset name=\"x\"/></p>");
    GetWindow().OnTimer();
    // No OnTimer follows, so x must be in the list as soon as the editor is shown again.
    editor.Show();
    EXPECT_EQ(GetSelected("listbox"), "x");
    // The text breaks off within a tag. Reading it throws, and the list keeps what it had.
    Write("<p><preset name=\"b\"");
    EXPECT_THROW(GetWindow().OnTimer(), OxException);
    EXPECT_EQ(GetSelected("listbox"), "x");
}

TEST_F(PresetWindowTest, LeavesWindowsToWhoeverOpensThem)
{
    manager.ownsWindow = false;
    // The array takes over what each Open leaves in the manager, and lets go of both before the
    // fixture releases the manager's window.
    OxOwnedPointer<OxObject> windows[2];
    for (auto& window : windows) {
        OxPresetWindow::Open(manager, editor);
        window.Set(manager.window.Get());
    }
}

TEST_F(PresetWindowTest, MenuLoadsAddsAndOpensTheWindow)
{
    GetWindow().CloseWindow();
    // Downs are counted from a menu without a marked entry: one reaches loading, two adding. The
    // rounds build on each other, so "Preset 1" with the gain of 2, stored behind the current b,
    // is still there in the third.
    const struct {
        int downs;
        const char* result;
    } choices[] = {{1, "a1 b2 c3 "}, {2, "a1 b2 Preset 12 c3 "}, {5, "a1 b2 Preset 12 c3 "}};
    for (const auto& [downs, result] : choices) {
        DialogUser user{};
        for (int i = 0; i < downs; i++)
            user.keys.Add(OxKey::Down);
        user.keys.Add(OxKey::Return);
        OxShowPresetMenu(manager, editor);
        EXPECT_EQ(gain.value, 2);
        EXPECT_EQ(List(), result);
    }
    EXPECT_FALSE(GetWindow().Is(OxControlFlag::Visible)); // the last was "Close"
    // Up and four Downs end one entry before the "Close" that five Downs reach. That entry shows
    // the window again.
    DialogUser user{OxKey::Up, OxKey::Down, OxKey::Down, OxKey::Down, OxKey::Down, OxKey::Return};
    OxShowPresetMenu(manager, editor, "Shows all.", "Shows nothing.");
    EXPECT_TRUE(GetWindow().Is(OxControlFlag::Visible));
}
