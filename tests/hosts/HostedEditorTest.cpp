/*
 * Plays the host to VST2 and VST3 adapters on a virtual display, and checks what an editor does
 * and what its host hears. A test opens a window, wraps an EditorPlugin in an adapter, attaches
 * the editor and then serves it by hand, through idle calls in VST2 and through the handlers
 * caught by RunLoop in VST3. A Click brings an action into the editor's event handling, and the
 * host's callbacks write what they hear into shared text. That text, the host's time and its
 * answer to resizing are globals, so a test sets or clears those it depends on.
 */
#include "../../tools/host/Vst3Objects.h"
#include "RecordingPlugin.h"
#include "core/Thread.h"
#include "hosts/vst2/AudioPluginVSTAdapter.h"
#include "hosts/vst3/AudioPluginVST3Adapter.h"
#include "platform/vst3/View.h"
#include "plugin/AudioPluginEditor.h"
#include "support/VirtualDisplay.h"

#include <functional>
#include <gtest/gtest.h>
#include <thread>

using namespace Vst2;

namespace {

// An editor that writes down the keys that it gets.
struct KeyRecorder : OxAudioPlugin::OxEditor {
    explicit KeyRecorder(OxAudioPlugin& plugin) : OxEditor("Keys", plugin) { minimalClientSize = {50, 20}; }
    bool ProcessEvent(const OxSystemEvent& event) override
    {
        if (!event.IsKeyboard())
            return false;
        // Return opens a modal dialog from within the key's own event. "asks " is written before
        // the dialog runs and its result after, so a test can tell whether the dialog is still
        // open.
        if (event.type == OxSystemEvent::KeyDown && event.key == OxKey::Return) {
            OxControl dialog(nullptr);
            dialog.CreateWindow(this, "Question");
            keys += "asks ";
            keys += std::to_string(dialog.RunModal());
            return true;
        }
        // Characters are quoted and keys are signed numbers: pressing a gives "'a' +65 ",
        // releasing it gives "-65 ".
        if (event.type == OxSystemEvent::Character)
            keys += std::string("'") + (char)event.character + "' ";
        else
            keys += (event.type == OxSystemEvent::KeyDown ? "+" : "-") + std::to_string(event.key) + " ";
        // Claims whatever keyboard event arrives, so the adapter's answer to the host can be
        // compared with whether anything was written.
        return true;
    }

    std::string keys;
};

// A plug-in with an editor of a chosen default size, which gives the tests access to its control.
struct EditorPlugin : RecordingPlugin {
    explicit EditorPlugin(int width = 200, int height = 100)
    {
        hasEditor = true;
        defaultEditorWidth = width;
        defaultEditorHeight = height;
    }
    // The control refers to this plug-in, so it has to go while the members here and the base
    // still exist.
    ~EditorPlugin() override { DestroyEditor(); }
    OxEditor* CreateEditorControl() override { return recorder = new KeyRecorder(*this); }

    // Null until the editor's control is created, and then the latest one. It must not be used
    // once the plug-in is gone.
    KeyRecorder* recorder = nullptr;
};

// What the hosts hear of changes, and whether another thread could use the windows meanwhile.
std::string news;
// The adapter gets the address of this, so a change of the flags shows at its next look.
TimeInfo hostTime;
// The host's answer to a wish for another size, in both formats.
bool resizesWindows = true;

// Asks for access from a second thread, since the calling one may hold it itself. A callback made
// while the editor is locked leaves "latency (blocked) " instead of "latency ", and the comparison
// in the test fails. The join makes the text complete before the adapter goes on.
Vst3::Result HearNews(const std::string& text)
{
    std::thread([&] { news += text + (OxEditorAccess(0) ? " " : " (blocked) "); }).join();
    return Vst3::Ok;
}

// The callback of the VST2 host. Requests without a branch here get 0.
intptr_t Answer(Effect* effect, HostOp op, int32_t index, intptr_t, void*, float)
{
    if (op == HostOp::IoChanged)
        HearNews("latency");
    if (op == HostOp::Automate)
        HearNews(std::to_string(index));
    if (op == HostOp::UpdateDisplay) {
        HearNews("update");
        // Reads the first value back during the update, as a host does that refreshes its display.
        // The adapter then need not automate that one, which the test of edits relies on.
        effect->getParameter(effect, 0);
    }
    if (op == HostOp::GetTime)
        return (intptr_t)&hostTime;
    if (op == HostOp::SizeWindow)
        return resizesWindows;
    return op == HostOp::GetVersion ? 2400 : 0;
}

// Keeps edits and restarts apart: edits go to its own text, where their order counts, and restarts
// to the news, with the check for access. Values within an edit leave no trace, so their number
// does not matter.
struct Handler : HostObject<Vst3::IComponentHandler> {
    Vst3::Result beginEdit(uint32_t) override { return Note("begin "); }
    Vst3::Result performEdit(uint32_t, double) override { return Vst3::Ok; }
    Vst3::Result endEdit(uint32_t) override { return Note("end "); }
    Vst3::Result restartComponent(int32_t flags) override { return HearNews(std::to_string(flags)); }
    Vst3::Result Note(const char* edit)
    {
        edits += edit;
        return Vst3::Ok;
    }

    std::string edits;
};

// Calls nobody by itself: a test takes the handlers from here and calls them when the loop would.
// It holds plain pointers and takes no references.
struct RunLoop : HostObject<Vst3::IRunLoop> {
    Vst3::Result registerEventHandler(Vst3::IEventHandler* newEditor, int) override
    {
        editor = newEditor;
        return Vst3::Ok;
    }
    // The pointer to the editor stays as it is, so a test may call it only while the view is
    // attached.
    Vst3::Result unregisterEventHandler(Vst3::IEventHandler*) override { return Vst3::Ok; }
    Vst3::Result registerTimer(Vst3::ITimerHandler* timer, uint64_t) override
    {
        timers.push_back(timer);
        return Vst3::Ok;
    }
    Vst3::Result unregisterTimer(Vst3::ITimerHandler* timer) override
    {
        std::erase(timers, timer);
        return Vst3::Ok;
    }

    Vst3::IEventHandler* editor = nullptr; // the last one
    std::vector<Vst3::ITimerHandler*> timers;
};

// An object of the host that offers the loop, too.
template <class Object>
struct WithLoop : Object {
    // Hands out the member for the loop's id, and leaves other ids to the object. What a plug-in
    // gets is therefore part of this object and ends with it.
    Vst3::Result queryInterface(const Vst3::Id& id, void** object) override
    {
        return id == Vst3::IRunLoop::IID ? loop.queryInterface(id, object)
                                         : Object::queryInterface(id, object);
    }

    RunLoop loop;
};

struct Frame : WithLoop<HostObject<Vst3::IPlugFrame>> {
    Vst3::Result resizeView(Vst3::IPlugView* view, Vst3::Rect* size) override
    {
        // A willing host sets the size before it returns, so the view gets onSize within its own
        // request. An unwilling one leaves the view alone.
        return resizesWindows ? view->onSize(size) : Vst3::False;
    }
};

// Does something in a handler of the editor, once that is served.
struct Click : OxEventTarget {
    explicit Click(std::function<void()> action) : action(std::move(action))
    {
        event.AddHandler(this, &Click::OnClick);
        // The action waits in the queue until somebody serves events. The object must live that
        // long, which is why the tests serve a few rounds while it is in scope.
        event.Post({});
    }
    void OnClick(OxOnNotifyParams*) { action(); }

    std::function<void()> action;
    OxOnNotify event;
};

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
    // Hosts ask for the size before they open the editor, to make a window that fits.
    ASSERT_EQ(call(EffectOp::GetEditorRect, 0, 0, &rect), 1);
    EXPECT_EQ(rect->right, 200);
    EXPECT_EQ(rect->bottom, 100);
    uintptr_t window = user.OpenWindow(0, 0, rect->right, rect->bottom);
    ASSERT_EQ(call(EffectOp::OpenEditor, 0, 0, (void*)window), 1);
    plugin->recorder->SetFocus();

    // A character can come with a key, as 'a' with 65, or without, as '!'. Of the virtual keys, 11
    // becomes key 37 without a character, 7 a space when pressed and nothing when released, and 3
    // is left to the host.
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
        // The host passes a small 'a' either way. The state of the shift key on the display makes
        // it 'A', and turns '1' into '!'.
        user.Hold(VirtualDisplay::Key::Shift, test.shift);
        // The host may use the key itself after a 0, so the answer must be 1 just where the editor
        // got something.
        EXPECT_EQ(call(test.op, test.character, test.virtualKey), *test.keys != 0);
        EXPECT_EQ(plugin->recorder->keys, test.keys);
    }
    user.Hold(VirtualDisplay::Key::Shift, false);
    plugin->recorder->keys.clear();
    constexpr int Return = 4;
    // The call comes back while the dialog is still open, so "asks " stands without a result. If
    // it waited for the answer, the host would hang in its own key handler.
    EXPECT_EQ(call(EffectOp::KeyDown, 0, Return), 1); // the host goes on
    EXPECT_EQ(plugin->recorder->keys, "asks ");
    // Closing the editor ends the dialog, too: RunModal returns 2 to the handler that waits for
    // it, which then adds this to the recorder. So the recorder has to outlive the window.
    call(EffectOp::CloseEditor);
    EXPECT_EQ(plugin->recorder->keys, "asks 2");
    // This ends the adapter with its plug-in. The test deletes neither, and must not touch the
    // recorder from here on.
    call(EffectOp::Close);
    user.CloseWindow(window);
}

// Some hosts open editors and never serve them. One that has served any gets none of this.
TEST(HostedEditor, IsServedWhereTheHostNeverDoesIt)
{
    // This style starts the program anew for the child and runs just this test there. Editors that
    // earlier tests have served therefore do not count.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The child ends with 0 if the first click is served without an idle call and the second is
    // not. Between them the host idles once and opens the editor again, so what has been learnt
    // must outlast the closing.
    EXPECT_EXIT(
        {
            uintptr_t window = VirtualDisplay::Get().OpenWindow(0, 0, 200, 100);
            OxLibraryUse use;
            Effect* effect = (new OxAudioPluginVSTAdapter(Answer, new EditorPlugin))->GetEffect();
            auto call = [&](EffectOp op, void* data = nullptr) {
                effect->dispatch(effect, op, 0, 0, data, 0);
            };
            auto isServed = [](int patience) {
                // Atomic, because the click may be served in another thread than the one that
                // waits here.
                std::atomic<bool> isDone = false;
                Click click([&] { isDone = true; });
                // Makes no idle call, so a click that arrives was served without the host. The
                // second wait is shorter because it is expected to run out.
                for (int waited = 0; waited < patience && !isDone; waited++)
                    OxSleep(1);
                return isDone.load();
            };
            call(EffectOp::OpenEditor, (void*)window);
            bool before = isServed(5000);
            call(EffectOp::IdleEditor);
            call(EffectOp::CloseEditor);
            call(EffectOp::OpenEditor, (void*)window);
            bool after = isServed(500);
            call(EffectOp::Close);
            std::exit(before && !after ? 0 : 1);
        },
        testing::ExitedWithCode(0), "");
}

// Event loops of some hosts end with the last plug-in, though they may still call the editor. Their context
// handles edits, too.
TEST(HostedEditor, LetsOnlyTheTimerServeItWhereTheLoopMayEndFirst)
{
    uintptr_t window = VirtualDisplay::Get().OpenWindow(0, 0, 200, 100);
    OxLibraryUse use;
    HostApplication application;
    Handler handler;
    WithLoop<Handler> handlerWithLoop;
    // The plain application lets the editor be watched by the loop. The two contexts that handle
    // edits do not, whether they offer a loop themselves or not.
    for (auto [context, isWatched] : {std::pair<Vst3::FUnknown*, bool>(&application, true),
                                      {&handler, false},
                                      {&handlerWithLoop, false}}) {
        // Offers a loop in all three cases, so the difference can come from the context alone.
        Frame frame;
        auto* adapter = new OxAudioPluginVST3Adapter(new EditorPlugin);
        adapter->initialize(context);
        Vst3::IPlugView* view = adapter->createView(Vst3::EditorView);
        view->setFrame(&frame);
        EXPECT_EQ(view->attached((void*)window, Vst3::X11Window), Vst3::Ok);
        EXPECT_EQ(frame.loop.editor != nullptr, isWatched);
        EXPECT_EQ(frame.loop.timers.size(), 1u);
        // There is no terminate here: the releases alone must give the context back, or its count
        // would not come to 0 below.
        view->removed();
        view->release();
        adapter->release();
        EXPECT_EQ(context->release(), 0u); // the test's own
    }
    VirtualDisplay::Get().CloseWindow(window);
}

TEST(HostedEditor, TellsTheHostOfNewLatencyAndEndsEdits)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    uintptr_t window = user.OpenWindow(0, 0, 200, 100);
    OxLibraryUse use;
    auto move = [](EditorPlugin& plugin, int index) {
        // Sets the value first and tells of it afterwards, as a knob does.
        plugin.values->items[index] = 0.7;
        plugin.SendMovedValue(index);
    };
    auto changeLatency = [](EditorPlugin& plugin) {
        plugin.latency = 64;
        plugin.UpdateLatency();
    };
    {
        auto* plugin = new EditorPlugin;
        Effect* effect = (new OxAudioPluginVSTAdapter(Answer, plugin))->GetEffect();
        auto call = [&](EffectOp op, void* data = nullptr) { effect->dispatch(effect, op, 0, 0, data, 0); };
        call(EffectOp::Open);
        call(EffectOp::OpenEditor, (void*)window);
        auto expectNews = [&](const char* expected, std::function<void()> action) {
            news.clear();
            Click click(action);
            // One round may serve the click and a later one tell the host, hence more than one.
            for (int i = 0; i < 3; i++)
                call(EffectOp::IdleEditor);
            EXPECT_EQ(news, expected);
        };
        expectNews("latency ", [&] { changeLatency(*plugin); });
        EXPECT_EQ(effect->latency, 64);
        // Nothing is told while the mouse is captured, though two values have moved.
        expectNews("", [&] {
            plugin->GetEditor()->CaptureMouse(); // drags
            move(*plugin, 0);
            move(*plugin, 2);
        });
        // Both values are due now. The host reads number 0 during the update, so "2 " is the only
        // automation left to send.
        expectNews("update 2 ",
                   [&] { plugin->GetEditor()->ReleaseMouse(); }); // the host has read the other one
        constexpr int Plays = TransportPlaying | QuartersValid;
        // A host that plays with valid quarters but does not report that it reads automation hears
        // just the update. With that flag, or without the quarters, it gets the value as well. The
        // plus turns the enumerator into an int, as the list needs one type.
        for (int flags : {Plays, Plays | AutomationReading, +TransportPlaying}) {
            hostTime.flags = flags;
            // The plug-in has four inputs and two outputs. They can share one buffer, since nobody
            // looks at the samples.
            float samples[4] = {}, *channels[] = {samples, samples, samples, samples};
            // Runs a block under the new flags before the value moves.
            effect->processReplacing(effect, channels, channels, 4);
            plugin->values->items[1] += 0.1;
            expectNews(flags == Plays ? "update " : "update 1 ", [&] { plugin->SendMovedValue(1); });
        }
        call(EffectOp::Close);
    }
    {
        RunLoop loop;
        Handler handler;
        auto* plugin = new EditorPlugin;
        auto* adapter = new OxAudioPluginVST3Adapter(plugin);
        std::thread([&] { // some hosts load plug-ins in another one
            adapter->initialize(&loop);
            adapter->setComponentHandler(&handler);
        })
            .join();
        Vst3::IPlugView* view = adapter->createView(Vst3::EditorView);
        ASSERT_EQ(view->attached((void*)window, Vst3::X11Window), Vst3::Ok);
        auto expectNews = [&](const char* expected, std::function<void()> action) {
            news.clear();
            Click click(action);
            for (int i = 0; i < 3; i++)
                loop.editor->onFDIsSet(0);
            EXPECT_EQ(news, expected);
        };
        // The news are the flags of restartComponent: 8 for a new latency, 4 for new values.
        expectNews("8 ", [&] { changeLatency(*plugin); });
        expectNews("4 ", [&] { // a preset, while blocks run
            plugin->values->items[0] = 0.5;
            plugin->SendAllParameterValues();
            // The action waits for this block, so process must not need anything that the serving
            // of the click holds. The host has to hear of the preset once, although the block
            // offers queues for the values.
            std::thread([&] {
                ParameterChanges changes;
                Vst3::ProcessData data = {};
                data.outputChanges = &changes;
                adapter->process(data);
            }).join();
        });
        expectNews("", [&] {
            plugin->GetEditor()->CaptureMouse();
            move(*plugin, 0);
        });
        expectNews("4 ", [&] { plugin->GetEditor()->ReleaseMouse(); });

        // The view goes away in the middle of an edit. The end must be told during removed(),
        // before "closed ", and the late EndEdit must add nothing. The text also shows that the
        // drags above made no edits.
        plugin->BeginEdit(1);
        view->removed();
        handler.Note("closed ");
        plugin->EndEdit(1); // as its knob does later
        EXPECT_EQ(handler.edits, "begin end closed ");
        view->release();
        adapter->terminate();
        adapter->release();
    }
    user.CloseWindow(window);
}

TEST(HostedEditor, TakesOnlySizesThatItsHostAndTheScreenHave)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    uintptr_t window = user.OpenWindow(0, 0, 200, 100);
    OxLibraryUse use;
    auto expectAnswer = [&](EditorPlugin& plugin) {
        // The refusal comes first, while the width is still 200. After the accepted size it would
        // be 300 in either case. The loop also leaves the host willing, for the steps that follow.
        for (bool accepts : {false, true}) {
            resizesWindows = accepts;
            EXPECT_EQ(plugin.ResizeEditor(300, 150), accepts) << plugin.hostType.ToUTF8().GetChars();
            EXPECT_EQ(plugin.GetEditor()->GetCurrentSize().x, accepts ? 300 : 200);
        }
        user.SetWorkArea(640, 480);
        // Asks for more than the screen has: 800 x 600 on 640 x 480 becomes 640 wide, and lower
        // than 480.
        plugin.recorder->minimalClientSize = {800, 600};
        plugin.recorder->ResetMinimalSize();
        EXPECT_EQ(plugin.recorder->size.x, 640);
        EXPECT_LT(plugin.recorder->size.y, 480); // the window has a caption
    };
    {
        auto* plugin = new EditorPlugin;
        Effect* effect = (new OxAudioPluginVSTAdapter(Answer, plugin))->GetEffect();
        Rect* rect = nullptr;
        effect->dispatch(effect, EffectOp::GetEditorRect, 0, 0, &rect, 0);
        effect->dispatch(effect, EffectOp::OpenEditor, 0, 0, (void*)window, 0);
        EXPECT_EQ(plugin->hostType, "VST");
        expectAnswer(*plugin);
        effect->dispatch(effect, EffectOp::Close, 0, 0, nullptr, 0);
    }
    {
        auto* plugin = new EditorPlugin;
        auto* adapter = new OxAudioPluginVST3Adapter(plugin);
        adapter->initialize(nullptr);
        Frame frame;
        Vst3::IPlugView* view = adapter->createView(Vst3::EditorView);
        // The frame is set before the view is attached, since requests for a size go through it.
        view->setFrame(&frame);
        view->attached((void*)window, Vst3::X11Window);
        EXPECT_EQ(plugin->hostType, "VST3");
        expectAnswer(*plugin);
        user.SetWorkArea(400, 300); // that of another screen, where the user has moved it
        // The minimum is still 800 x 600, but this fits the present area of 400 x 300. It must
        // pass unchanged, so the limit has to follow the screen and not the earlier 640 x 480.
        Vst3::Rect size = {0, 0, 400, 270};
        view->checkSizeConstraint(&size);
        EXPECT_EQ(size.right, 400);
        EXPECT_EQ(size.bottom, 270);
        view->onSize(&size);
        EXPECT_EQ(plugin->recorder->size, OxControl::Point(400, 270));
        // The display is shared by the tests, so the small area must not stay.
        user.SetWorkArea(1600, 1600);
        view->removed();
        view->release();
        adapter->release();
    }
    user.CloseWindow(window);
}

TEST(HostedEditor, FirstFitsTheMonitorWhereTheUserOpensIt)
{
    TwoMonitors monitors;
    OxLibraryUse use;
    for (bool isSmall : {true, false}) {
        // The mouse chooses the monitor. At 1300 the wish for 800 x 700 shrinks to a width of 600
        // and a height below 500; at 500 the width stays 800 and the height is at least 500.
        VirtualDisplay::Get().MoveTo(isSmall ? 1300 : 500, 300);
        EditorPlugin plugin(800, 700);
        // Only asked for its size: no window has been opened yet, so the mouse is all there is to
        // go by.
        OxHostedEditor editor(plugin);
        OxHostedEditor::Size size;
        EXPECT_TRUE(editor.GetSize(size));
        EXPECT_EQ(size.x, isSmall ? 600 : 800);
        EXPECT_EQ(size.y < 500, isSmall);
    }
}

TEST(HostedEditor, TellsTheHostOfClicksThatAnotherEditorHasServed)
{
    VirtualDisplay& user = VirtualDisplay::Get();
    uintptr_t window = user.OpenWindow(0, 0, 400, 100);
    OxLibraryUse use;
    RunLoop loop;
    Handler handler;
    EditorPlugin* plugins[] = {new EditorPlugin, new EditorPlugin};
    Vst3::IPlugView* views[2];
    for (int i = 0; i < 2; i++) {
        auto* adapter = new OxAudioPluginVST3Adapter(plugins[i]);
        adapter->initialize(&loop);
        // Just the first plug-in has somebody to tell, so news can come from that one alone.
        adapter->setComponentHandler(i == 0 ? &handler : nullptr);
        views[i] = adapter->createView(Vst3::EditorView);
        adapter->release(); // the view keeps it
        ASSERT_EQ(views[i]->attached((void*)window, Vst3::X11Window), Vst3::Ok);
    }
    news.clear();
    Click click([&] { plugins[0]->SendAllParameterValues(); });
    // The loop keeps the handler that came last, that of the second view. It serves the click for
    // the first plug-in, but does not speak for it, so the news stay empty.
    for (int i = 0; i < 3; i++)
        loop.editor->onFDIsSet(0);
    EXPECT_EQ(news, "");
    // Each view has a timer, and that of the first finds the values to tell. Timers must not come
    // or go during this loop, as it walks the list itself.
    for (Vst3::ITimerHandler* timer : loop.timers)
        timer->onTimer();
    EXPECT_EQ(news, "4 ");
    for (Vst3::IPlugView* view : views) {
        view->removed();
        view->release();
    }
    EXPECT_TRUE(loop.timers.empty());
    user.CloseWindow(window);
}
