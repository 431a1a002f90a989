#include "core/Format.h"
#include "effect/WholePlugin.h"
#include "gui/controls/ControlValue.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"
#include "hosts/HostedEditor.h"
#include "platform/Clock.h"
#include "plugin/AudioPluginAdapter.h"
#include "support/VirtualDisplay.h"

#include <poll.h>

namespace {

// A host that writes down what the user does, and its window with the editor.
class Editor : public Plugin, public OxAudioPluginAdapter {
protected:
    Editor() { Open(); }
    ~Editor() override
    {
        editor.reset();
        user.CloseWindow(window);
        plugin.reset();
    }

    void BeginEdit(int index) override { story += "begin " + GetName(index) + "\n"; }
    void SendAutomation(int index, double) override
    {
        if (!story.ends_with("set " + GetName(index) + "\n"))
            story += "set " + GetName(index) + "\n";
    }
    void EndEdit(int index) override { story += "end " + GetName(index) + "\n"; }
    void GenerateMIDIEvent(int, const uint8_t*) override {}
    std::string GetName(int index) { return Text(plugin->GetParameterName(index)); }

    void Open()
    {
        plugin = Create();
        plugin->SetAdapter(this);
        editor = std::make_unique<OxHostedEditor>(*plugin);
        OxHostedEditor::Size size;
        ASSERT_TRUE(editor->GetSize(size));
        window = user.OpenWindow(0, 0, size.x, size.y);
        ASSERT_TRUE(editor->Open(window));
        Serve();
    }

    static void Serve(int milliseconds = 100) // until nothing has happened for a while
    {
        pollfd watched = {OxHostedEditor::GetDescriptor(), POLLIN, 0};
        for (uint64_t end = platform::GetMilliseconds() + milliseconds; platform::GetMilliseconds() < end;) {
            poll(&watched, 1, 5);
            OxHostedEditor::Serve();
        }
    }

    OxParameterInfo& GetInfo(int index) { return plugin->GetEffect()->parameters.Descriptors[index]; }
    void PointAt(OxControl& control)
    {
        OxControl::Point corner = control.GetWindowPosition(), size = control.GetCurrentSize();
        user.MoveTo(corner.x + size.x / 4, corner.y + size.y / 2);
    }

    std::string GetShown(int index)
    {
        return Text(dynamic_cast<OxControlContent*>(GetInfo(index).GroupControls[0])->GetContent().GetText());
    }

    VirtualDisplay& user = VirtualDisplay::Get();
    std::unique_ptr<Adapter> plugin;
    std::unique_ptr<OxHostedEditor> editor;
    uintptr_t window = 0;
    std::string story;
};

} // namespace

TEST_F(Editor, EveryParameterOfTheEffectIsWithinReach)
{
    for (const char* type : {"Filter 1 - Type", "Filter 2 - Type"})
        Set(*plugin, type, 47 / 97.0); // "Harmonics" uses everything
    for (const char* group : {"Filter 2", "Follower", "Synchronization"})
        Set(*plugin, (std::string(group) + " - " + group).c_str(), 1);
    Serve();
    int moved = 0;
    for (int i = 0; i < plugin->GetEffect()->parameters.DescriptorCount; i++) {
        OxParameterInfo& info = GetInfo(i);
        if (info.Has(OxParameterInfo::HiddenFromPanel) || !info.Has(OxParameterInfo::PanelOption2))
            continue;
        auto* control = dynamic_cast<OxControlValue*>(info.GroupControls[0]);
        if (!control)
            continue;
        story.clear();
        double before = info.GetValue();
        PointAt(*control);
        user.Click(before < info.ValueFrom01(0.5) ? 4 : 5);
        Serve(30);
        std::string name = Text(info.Name);
        EXPECT_NE(info.GetValue(), before) << name;
        EXPECT_EQ(story, "begin " + name + "\nset " + name + "\nend " + name + "\n");
        moved++;
    }
    EXPECT_GT(moved, 35);
}

TEST_F(Editor, FollowsTheHostAndLoadedSettings)
{
    constexpr int drive = int(ZarvexAudioEffectPlugin::FirstFilter) + FilterStage::Drive;
    std::string state = Save(*plugin);
    Set(*plugin, "Filter 1 - Drive", 0.5);
    Serve();
    EXPECT_EQ(GetShown(drive), "50.0%");
    OxLoadPluginState(*plugin, state.data(), (int)state.size());
    Serve();
    EXPECT_EQ(GetShown(drive), "0.00%");
}

TEST_F(Editor, IsRebuiltForAnotherKindOfControls)
{
    OxParameterInfo& gain = GetInfo(ZarvexAudioEffectPlugin::Gain);
    for (int mode : {OxEditorMode::Sliders, OxEditorMode::Knobs, OxEditorMode::Buttons}) {
        dynamic_cast<OxKorvantaAudioEffectPlugin&>(*plugin).ChangeEditorMode(mode);
        Serve();
        auto* control = dynamic_cast<OxControlValue*>(gain.GroupControls[0]);
        EXPECT_EQ(control->controlType == OxControlType::Tracker, mode == OxEditorMode::Sliders);
        EXPECT_EQ(control->controlType == OxControlType::Knob, mode == OxEditorMode::Knobs);
        double before = gain.GetValue();
        PointAt(*control);
        user.Click(4);
        Serve();
        EXPECT_GT(gain.GetValue(), before) << mode;
    }
}

TEST_F(Editor, ClosesWithItsMenus)
{
    PointAt(*GetInfo(int(ZarvexAudioEffectPlugin::FirstFilter) + FilterStage::Type).GroupControls[0]);
    int before = user.CountWindows();
    user.Click();
    Serve();
    EXPECT_GT(user.CountWindows(), before);
    editor->Close();
    plugin->DestroyEditor();
    Serve();
    EXPECT_LE(user.CountWindows(), before);
}
