#include "RecordingPlugin.h"
#include "gui/Control.h"
#include "hosts/vst2/AudioPluginVSTAdapter.h"
#include "support/VirtualDisplay.h"

#include <gtest/gtest.h>

using namespace Vst2;

namespace {

// Fills the editor and writes down the keys that it gets.
struct KeyRecorder : OxControl {
    explicit KeyRecorder(OxControl* parent) : OxControl(parent) { minimalClientSize = {50, 20}; }
    bool ProcessEvent(const OxSystemEvent& event) override
    {
        if (!event.IsKeyboard())
            return false;
        if (event.type == OxSystemEvent::KeyDown && event.key == OxKey::Return) {
            OxControl dialog(nullptr);
            dialog.CreateWindow(this, "Question");
            keys += "asks ";
            keys += std::to_string(dialog.RunModal());
            return true;
        }
        if (event.type == OxSystemEvent::Character)
            keys += std::string("'") + (char)event.character + "' ";
        else
            keys += (event.type == OxSystemEvent::KeyDown ? "+" : "-") + std::to_string(event.key) + " ";
        return true;
    }

    std::string keys;
};

struct EditorPlugin : RecordingPlugin {
    EditorPlugin()
    {
        hasEditor = true;
        defaultEditorWidth = 200;
        defaultEditorHeight = 100;
    }
    ~EditorPlugin() override { DestroyEditor(); }
    void CreateEditorContents() override { recorder = new KeyRecorder(editor); }

    KeyRecorder* recorder = nullptr;
};

intptr_t Answer(Effect*, HostOp op, int32_t, intptr_t, void*, float)
{
    return op == HostOp::GetVersion ? 2400 : 0;
}

} // namespace

TEST(HostedEditor, GetsTheKeysThatTheHostHandsOver)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    OxLibraryUse use;
    auto* plugin = new EditorPlugin;
    Effect* effect = (new OxAudioPluginVSTAdapter(Answer, plugin))->GetEffect();
    auto call = [&](EffectOp op, int index = 0, intptr_t value = 0, void* data = nullptr) {
        return effect->dispatch(effect, op, index, value, data, 0);
    };
    EXPECT_TRUE(effect->flags & HasEditor);
    EXPECT_EQ(call(EffectOp::KeyDown, 'a'), 0); // nobody is there
    Rect* rect = nullptr;
    ASSERT_EQ(call(EffectOp::GetEditorRect, 0, 0, &rect), 1);
    EXPECT_EQ(rect->right, 200);
    EXPECT_EQ(rect->bottom, 100);
    const uintptr_t window = user.OpenWindow(0, 0, rect->right, rect->bottom);
    ASSERT_EQ(call(EffectOp::OpenEditor, 0, 0, (void*)window), 1);
    plugin->recorder->SetFocus();

    const struct {
        bool shift;
        EffectOp op;
        int character, virtualKey;
        const char* keys;
    } cases[] = {
        {false, EffectOp::KeyDown, 'a', 0, "'a' +65 "},
        {false, EffectOp::KeyUp, 'a', 0, "-65 "},
        {true, EffectOp::KeyDown, 'a', 0, "'A' +65 "},
        {true, EffectOp::KeyDown, '1', 0, "'!' "},
        {false, EffectOp::KeyDown, 0, 11, "+37 "},
        {false, EffectOp::KeyDown, 0, 7, "' ' "},
        {false, EffectOp::KeyUp, 0, 7, ""},
        {false, EffectOp::KeyDown, 0, 3, ""},
    };
    for (const auto& test : cases) {
        plugin->recorder->keys.clear();
        user.Hold(VirtualDisplay::Key::Shift, test.shift);
        EXPECT_EQ(call(test.op, test.character, test.virtualKey), *test.keys != 0);
        EXPECT_EQ(plugin->recorder->keys, test.keys);
    }
    user.Hold(VirtualDisplay::Key::Shift, false);
    plugin->recorder->keys.clear();
    constexpr int Return = 4;
    EXPECT_EQ(call(EffectOp::KeyDown, 0, Return), 1); // the host goes on
    EXPECT_EQ(plugin->recorder->keys, "asks ");
    call(EffectOp::CloseEditor);
    EXPECT_EQ(plugin->recorder->keys, "asks 2");
    call(EffectOp::Close);
    user.CloseWindow(window);
}
