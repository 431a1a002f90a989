/*
 * Opens the plug-in's editor on a virtual display and works through it, checking that each control
 * it meets has help. Explore checks a window, then triggers the actions of its controls one by
 * one; ExploreOpened follows what they open, back into Explore for a window or row by row for a
 * menu, and closes it again. Any action may rebuild the controls, so they are remembered as paths
 * of child indices and looked up again before each use. The shared set of window names keeps the
 * recursion from visiting a kind of window twice.
 */
#include "core/File.h"
#include "effect/WholePlugin.h"
#include "gui/controls/Button.h"
#include "gui/dialogs/ContextHelp.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/files/FileDialog.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/lists/Menu.h"
#include "hosts/HostedEditor.h"
#include "platform/Fibre.h"
#include "support/Find.h"
#include "support/Serving.h"

#include <functional>
#include <set>

namespace {

// A user who presses every button, points into every graph and tries every menu, in each window that opens.
class Explorer : public Plugin {
protected:
    using Path = std::vector<int>; // of children, which stay while controls are made anew
    using Action = std::function<void()>;

    // The path {2, 0} means the first child of the third child, and an empty one the window
    // itself. Returns null when a rebuilt window has fewer children than the path needs.
    static OxControl* Follow(OxControl& window, const Path& path)
    {
        OxControl* control = &window;
        for (int index : path) {
            if (index >= control->GetChildren().GetCount())
                return nullptr;
            control = control->GetChildren()[index];
        }
        return control;
    }
    static void Collect(OxControl& control, const Path& path, std::vector<Path>& paths)
    {
        paths.push_back(path);
        for (int i = 0; i < control.GetChildren().GetCount(); i++) {
            Path child = path;
            child.push_back(i);
            Collect(*control.GetChildren()[i], child, paths);
        }
    }
    static std::string WithoutNumbers(const OxString& text) // one of a row stands for all
    {
        std::string name = Text(text);
        std::erase_if(name, [](char c) { return '0' <= c && c <= '9'; });
        return name;
    }

    // As from the host's loop, where handlers may wait for dialogs
    static void Do(const Action& action)
    {
        platform::Fibre::Run(action);
        ServeAll();
    }
    static void Send(OxControl& control, std::initializer_list<OxSystemEvent::Type> types, int key = 0)
    {
        OxSystemEvent event;
        OxControl::Point corner = control.GetWindowPosition(), size = control.GetCurrentSize();
        event.x = corner.x + size.x / 2;
        event.y = corner.y + size.y / 2;
        event.key = key;
        for (auto type : types) {
            event.type = type;
            control.GetTopWindow()->DispatchEvent(event);
        }
    }
    // The actions refer to the control itself, so they must run before anything can replace it;
    // Explore therefore asks for them anew each time. A graph has one action, a button that
    // doesn't close its window two, and other controls one.
    static std::vector<Action> GetActions(OxControl& control)
    {
        auto* button = dynamic_cast<OxButton*>(&control);
        if (dynamic_cast<OxGraphEditor*>(&control))
            return {[&] {
                for (OxControl* group = &control; group; group = group->GetParent())
                    group->Set(OxControlFlag::ChildrenEnabled);
                Send(control, {OxSystemEvent::LeftDoubleClick, OxSystemEvent::LeftButtonUp, // makes a point
                               OxSystemEvent::RightButtonDown, OxSystemEvent::RightButtonUp});
            }};
        std::vector<Action> actions = {[&] { control.OnRightClick.Post({{nullptr, &control}, {}}); }};
        // Pressing such a button would end the window before its other controls had their turn.
        bool closes = button && (button->modalValue != OxModalValue::None || control.GetID() == "Close");
        if (button && !closes)
            actions.push_back([button] { button->Click({}); });
        return actions;
    }

    // Windows that lie above another one
    struct Owner : OxControl {
        // A derived class may name a protected member of its base, and the member pointer it forms
        // this way works on any OxControl. No Owner is ever created.
        static OxControlList& GetWindows(OxControl& window) { return window.*(&Owner::ownedWindows); }
    };
    static OxControl* FindOpened(OxControl& window)
    {
        for (OxControl* above : Owner::GetWindows(window)) {
            if (above->IsWindowVisible())
                return above;
            if (OxControl* opened = FindOpened(*above))
                return opened;
        }
        return nullptr;
    }
    static void CloseOpened(OxControl& window)
    {
        // Goes to the innermost visible window first. If A has opened B, the inner loop moves from
        // A to B and closes that, and the next round closes A.
        while (OxControl* opened = FindOpened(window)) {
            while (OxControl* above = FindOpened(*opened))
                opened = above;
            Do([&] {
                opened->Is(OxControlFlag::Modal) ? opened->EndModal(OxModalValue::Cancel)
                                                 : opened->CloseWindow();
            });
        }
    }

    void Explore(OxControl& window)
    {
        bool isText = dynamic_cast<OxMessageDialogWindow*>(&window) || window.GetCaption() == "Information";
        // The name is entered before anything is pressed, so a window that leads back to its own
        // kind ends here instead of recursing forever.
        if (isText || !windows.insert(WithoutNumbers(window.GetID())).second)
            return;
        Check(window);
        if (dynamic_cast<OxFileDialog*>(&window)) // its buttons change the user's files
            return;
        std::vector<Path> paths;
        Collect(window, {}, paths);
        // Holds the ID path without digits, joined with the help text. Controls of a row that
        // share their help are thus tried once, while those with help of their own each get a
        // turn.
        std::set<std::string> pressed;
        for (const Path& path : paths) {
            OxControl* control = Follow(window, path);
            if (!control ||
                !pressed.insert(WithoutNumbers(control->GetIDPath()) + Text(control->help)).second)
                continue;
            for (size_t i = 0; i < GetActions(*control).size(); i++) {
                // Looks the control up again at each call, since ExploreOpened repeats this for
                // every row of a menu. It does nothing if the control is gone or disabled.
                auto act = [&] {
                    control = Follow(window, path);
                    if (control && control->Is(OxControlFlag::Enabled))
                        Do(GetActions(*control)[i]);
                };
                act();
                // The window may be gone by now, so only its address is used here.
                if (!OxWindows::Get()->HasWindow(&window)) // it was closed by that
                    return;
                ExploreOpened(window, act);
                if (!(control = Follow(window, path)))
                    break;
            }
        }
    }
    void ExploreOpened(OxControl& window, const Action& open)
    {
        OxControl* opened = FindOpened(window);
        int rows = 0;
        if (auto* menu = dynamic_cast<OxMenu*>(opened))
            rows = menu->GetCount();
        else if (opened)
            Explore(*opened);
        CloseOpened(window);
        // Choosing a row uses the menu up, so it is opened again for each: three rows take four
        // openings, counting the one that told their number. Menus opened from a row are closed
        // without being explored.
        for (int row = 0; row < rows; row++) {
            open();
            auto* menu = dynamic_cast<OxMenu*>(FindOpened(window));
            if (!menu)
                return;
            menu->SetSelected(row);
            Do([&] { Send(*menu, {OxSystemEvent::KeyDown, OxSystemEvent::KeyUp}, OxKey::Return); });
            opened = FindOpened(window);
            if (opened && !dynamic_cast<OxMenu*>(opened))
                Explore(*opened);
            CloseOpened(window);
        }
    }

    // What can be used has a meaning of its own, or says that it shares that of its parent.
    void Check(OxControl& control)
    {
        bool isUsed = control.Is(OxControlFlag::TabStop) || dynamic_cast<OxButton*>(&control);
        EXPECT_TRUE(!isUsed || !control.GetParent() || !control.help.IsEmpty() ||
                    control.Is(OxControlFlag::UseParentHelp))
            << Text(control.GetIDPath());
        OxControl* explained = &control;
        EXPECT_FALSE(OxBuildContextHelp(explained).IsEmpty()) << Text(control.GetIDPath());
        for (OxControl* child : control.GetChildren())
            Check(*child);
    }

    // Window IDs without their digits, kept over all calls of Explore in the test.
    std::set<std::string> windows;
};

} // namespace

TEST_F(Explorer, FindsHelpForEveryControlOfEveryWindow)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    OxAudioPlugin::SetSurroundActivated(true); // which has a window of its own
    auto plugin = Create();
    auto editor = std::make_unique<OxHostedEditor>(*plugin);
    OxHostedEditor::Size size;
    ASSERT_TRUE(editor->GetSize(size));
    uintptr_t window = user.OpenWindow(0, 0, size.x, size.y);
    ASSERT_TRUE(editor->Open(window));
    ServeAll();
    OxControl& root = *plugin->GetEditor();
    Explore(root);

    auto exploreNew = [&](const Action& open) {
        Do(open);
        ASSERT_TRUE(FindOpened(root));
        Explore(*FindOpened(root));
        CloseOpened(root);
    };
    // While its name is in the set, Explore would return at once; without it, the window is
    // explored again in the mode set next.
    windows.erase("MultiParameterEditor");
    plugin->MultiParameters[1].Mode = OxMultiParameterMode::Banks;
    exploreNew([&] { Find<OxButton>(root, "multiparam1").Click({}); });

    OxXMLItem configuration("Configuration"); // only now, since pages of the maker would open in a browser
    configuration.SetAttribute("Server", "127.0.0.1:1");
    configuration.SaveToFile(
        OxFile::CombinePath(OxFile::GetSystemPath(OxFile::UserData), "OxPluginConfiguration.xml"), "utf-8");
    auto& maker = dynamic_cast<OxKorvantaAudioEffectPlugin&>(*plugin);
    exploreNew([&] { maker.ShowContactForm(root); });
    exploreNew([&] { maker.SubmitPreset(root); });
    // Without a minimum, an exploration that stopped early would pass unnoticed.
    EXPECT_GE(windows.size(), 35u); // all kinds that there are

    // The editor goes before the window that it was opened in.
    editor.reset();
    user.CloseWindow(window);
}
