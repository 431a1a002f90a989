/*
 * Plays the part of a host and checks what the plug-in tells it, which locks are held meanwhile,
 * and how it fares in audio, state and window calls. Listener stands in for the adapter in several
 * tests: it records each message and tries the locks from another thread. Other tests drive the
 * real VST3 and VST2 adapters through the calls a host would make. The tests with threads depend
 * on their order of steps, as readers, audio and windows must still be running when the plug-in is
 * used, closed or left to the end of the process.
 */
#include "../../tools/host/Vst3Objects.h"
#include "core/MemoryStream.h"
#include "core/Thread.h"
#include "effect/WholePlugin.h"
#include "hosts/vst2/AudioPluginVSTAdapter.h"
#include "hosts/vst3/AudioPluginVST3Adapter.h"
#include "plugin/parameters/ParameterSpecialMainBase.h"
#include "support/VirtualDisplay.h"

#include <fcntl.h>
#include <fstream>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

using namespace Vst3;

namespace {

// Counts what the host hears, and looks whether it could go on meanwhile.
struct Listener : OxAudioPluginAdapter {
    void SendAutomation(int index, double) override
    {
        edited.push_back(index);
        CheckLocks();
    }
    // Doesn't try the locks, nor does SendMovedValue, so blocked says nothing about these two
    // messages.
    void SendValue(int index) override { told.push_back(index); }
    void SendAllValues() override
    {
        toldAll++;
        CheckLocks();
    }
    void SendMovedValue(int index) override { moved.push_back(index); }
    void GenerateMIDIEvent(int, const uint8_t*) override {}
    void ReportLatency() override
    {
        latencies++;
        CheckLocks();
    }
    // A recursive lock lets in the thread that already holds it, so the attempt is made from a new
    // thread. Joining it keeps the caller, and whatever it has locked, in place until the result
    // is in. Once set, blocked stays set.
    void CheckLocks()
    {
        std::thread([this] {
            OxEditorAccess windows(0);
            OxTryLocker processing(plugin.GetProcessingLock()), state(plugin.GetStateLock());
            blocked |= !windows || !processing || !state;
        }).join();
    }

    explicit Listener(OxAudioPlugin& plugin) : plugin(plugin) {}

    OxAudioPlugin& plugin;
    std::vector<int> told, moved, edited;
    int toldAll = 0, latencies = 0;
    bool blocked = false;
};

} // namespace

TEST_F(Plugin, TellsTheHostWhatChangesWithoutAnEdit)
{
    auto plugin = Create();
    auto& korvanta = dynamic_cast<OxKorvantaAudioEffectPlugin&>(*plugin);
    Listener host(*plugin);
    plugin->SetAdapter(&host);
    // Resets the count as it reads it, so each step must tell the host exactly once, and a message
    // too many fails as well.
    auto expectTold = [&](const char* when) { EXPECT_EQ(std::exchange(host.toldAll, 0), 1) << when; };
    for (int i = 0; i < 8; i++) { // some with modulators
        korvanta.RandomizeSettings(1, false);
        expectTold("after random settings");
    }
    korvanta.UndoRandomSettings();
    expectTold("after their undo");
    plugin->MultiParameters[2].OnMenuCommand(OxMultiParameter::MoveToFirst);
    expectTold("after multiparameters changed places");
    plugin->AssignFreeController("Gain");
    expectTold("after a controller was attached");
    plugin->Modulators[1].Presets.LoadPresetByOffset(nullptr, 1);
    expectTold("after a preset of a modulator");
    plugin->Modulators[1].StartLearn(true);
    plugin->Modulators[1].FinishLearn();
    expectTold("after learning");

    // Saves the settings, adds an item that switches MIDIFollow1 on, and loads them back. The
    // note-on below (0x90, key 60, velocity 100) then moves a parameter that nobody has edited.
    OxXMLItem settings("settings");
    plugin->StoreSettings({true, settings});
    settings.AddSubItem("MIDIFollow1").SetAttribute("Enabled", 1);
    plugin->StoreSettings({false, settings});
    const uint8_t note[] = {0x90, 60, 100, 0};
    plugin->ProcessMIDIEvent(0, note);
    // The list was never cleared, so this also shows that no earlier step reported a single value.
    EXPECT_EQ(host.told, std::vector{plugin->FindParameterIndexByID("Filter 1 - Frequency")});
}

TEST_F(Plugin, TellsTheHostWhichTargetsTheUserMoves)
{
    auto plugin = Create();
    Listener host(*plugin);
    plugin->SetAdapter(&host);
    int gain = plugin->FindParameterIndexByID("Gain");
    auto expectMoved = [&](const char* when) {
        EXPECT_EQ(std::exchange(host.moved, {}), std::vector{gain}) << when;
    };
    OxMultiParameter& multiParameter = plugin->MultiParameters[0];
    multiParameter.GetFirstTarget().AssignParameter(gain, *plugin);
    multiParameter.GetFirstTarget().ParameterEnabled = true;
    multiParameter.SetValue(0.9);
    expectMoved("by a multiparameter");

    multiParameter.Mode = OxMultiParameterMode::Switch;
    multiParameter.SwitchTime.Float.Value = 0.1;
    multiParameter.OnButton(nullptr);
    plugin->ProcessUpdate();
    EXPECT_TRUE(host.moved.empty());
    Run(*plugin, Samples(9600));
    host.moved.clear();
    // The second update must add nothing, since expectMoved allows exactly one message.
    for (int i = 0; i < 2; i++)
        plugin->ProcessUpdate();
    expectMoved("by a switch that has arrived");

    Modulate(*plugin, 0, "Gain");
    Run(*plugin, Samples(512));
    plugin->Modulators.SetEnabled(false);
    expectMoved("back, by modulators that are switched off");

    plugin->Modulators.SetEnabled(true);
    Run(*plugin, Samples(512));
    Set(*plugin, "LFO 1 - Enabled", 0); // by a multiparameter
    expectMoved("by a modulator that leaves it where it is");
}

// Buttons that set a value count as the user's hand, as a knob does.
TEST_F(Plugin, ReportsWhatButtonsSetAsEdits)
{
    auto plugin = Create();
    Listener host(*plugin);
    plugin->SetAdapter(&host);
    plugin->AdjustOutputGain(0.5);
    dynamic_cast<OxModulationPluginBaseSyncSimple&>(*plugin->GetEffect()).SetRateFromSync();
    // The order counts: the gain was set first, then the rate. Neither may also be reported as a
    // change without an edit.
    EXPECT_EQ(host.edited, (std::vector{plugin->FindParameterIndexByID("Gain"),
                                        plugin->FindParameterIndexByID("LFO - Rate")}));
    EXPECT_TRUE(host.told.empty());
}

// A pipe in place of a presets file makes each reader wait until somebody opens it for writing, which nobody
// does before the lock is free.
TEST_F(Plugin, HoldsNoLockWhileItReadsPresets)
{
    auto plugin = Create();
    std::string pipe = folder + "/Korvanta/ZarvexFilterpresets.xml";
    std::filesystem::create_directories(folder + "/Korvanta");
    // Opening a pipe for reading blocks until a writer appears, so the reader thread stops in the
    // middle of its work.
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    std::atomic<bool> done = false;
    std::thread reader([&] {
        for (int i = 0; i < 10; i++) // each reads it by chance
            plugin->GenerateRandomSettingsSmart();
        done = true;
    });
    constexpr int Patience = 30000; // milliseconds
    int readings = 0, waited = 0;
    while (!done) {
        OxSleep(1);
        // The lock is released again at the end of this condition. While the reader holds it, the
        // pipe stays shut and the tries add up. After 30000 of them the pipe is opened regardless,
        // so the reader can finish and the test fails instead of hanging.
        if (waited < Patience && !OxTryLocker(plugin->GetProcessingLock())) {
            waited++;
            continue;
        }
        // Succeeds only while a reader has the pipe open or waits to open it. Closing it at once
        // lets that reader see an empty file and go on.
        int file = open(pipe.c_str(), O_WRONLY | O_NONBLOCK); // fails while nobody reads
        if (file < 0)
            continue;
        readings++;
        close(file);
    }
    reader.join();
    EXPECT_LT(waited, Patience);
    EXPECT_GE(readings, 1);
}

TEST_F(Plugin, HoldsNoLockWhileTheHostListens)
{
    auto plugin = Create();
    OxXMLItem settings("settings");
    OxStoreContext saving(true, settings);
    plugin->Store(saving);
    // Makes the stored state differ from the running plug-in, so that loading it changes the
    // latency, which must be reported once.
    settings.SetAttribute("upsampling", 4);
    OxMemoryStream state;
    settings.SaveCompressed(state);
    state.Compact();
    std::filesystem::create_directories(folder + "/Korvanta");
    std::ofstream(folder + "/Korvanta/ZarvexFilterpresets.xml")
        << R"(<x><preset name="A"/><preset name="B"/></x>)";
    Listener host(*plugin);
    plugin->SetAdapter(&host);
    OxLoadPluginState(*plugin, state.GetBuffer().GetData(), state.GetBuffer().GetSize());
    EXPECT_EQ(host.latencies, 1);
    EXPECT_FALSE(host.blocked);
    plugin->GenerateRandomSettingsSmart();
    EXPECT_GE(host.toldAll, 1);
    EXPECT_FALSE(host.blocked);
    int step = plugin->FindParameterIndexByID("Shape - Step sequencer - Value 1");
    dynamic_cast<ParameterSpecialMainBase&>(*plugin->FindParameterGroup(step)).OnEdit(nullptr);
    EXPECT_FALSE(host.edited.empty());
    EXPECT_FALSE(host.blocked);
}

// A preset step takes effect in its block, and what the host changes beside it holds.
TEST_F(Plugin, RendersPresetStepsAlikeEachTime)
{
    constexpr int Frames = 256, Blocks = 200;
    auto render = [&](bool steps) {
        auto* plugin = CreatePluginObject();
        int trigger = plugin->FindParameterIndexByID("Preset trigger - next");
        int drive = plugin->FindParameterIndexByID("Filter 1 - Drive");
        auto* adapter = new OxAudioPluginVST3Adapter(plugin);
        adapter->initialize(nullptr);
        ProcessSetup setup = {Offline, Sample32, Frames, 48000};
        adapter->setupProcessing(setup);
        adapter->setActive(1);
        Samples sound = MakeSine(300, Frames * Blocks), outputs[2] = {sound, sound};
        for (int block = 0; block < Blocks; block++) {
            ParameterChanges changes;
            // Blocks 20, 60, 100, 140 and 180 trigger a preset and set the drive, from 0.05 up to
            // 0.45. Ten blocks later the trigger returns to 0, so that the next 1 is a change
            // again.
            if (steps && block % 40 == 20) {
                changes.Add(trigger, 1);
                changes.Add(drive, block / 400.0);
            } else if (steps && block % 40 == 30) {
                changes.Add(trigger, 0);
            }
            float* in[] = {sound.data() + block * Frames, sound.data() + block * Frames};
            float* out[] = {outputs[0].data() + block * Frames, outputs[1].data() + block * Frames};
            AudioBusBuffers input = {2, 0, in}, output = {2, 0, out};
            ProcessData data = {};
            data.mode = Offline;
            data.frames = Frames;
            data.inputCount = data.outputCount = 1;
            data.inputs = &input;
            data.outputs = &output;
            data.inputChanges = &changes;
            adapter->process(data);
            if (steps && block % 40 == 20) {
                // The preset loaded in this block must not overwrite the drive that the host sent
                // along with it.
                EXPECT_NEAR(plugin->GetParameter(drive), block / 400.0, 1e-6);
            }
        }
        adapter->terminate();
        adapter->release();
        return outputs[0];
    };
    Samples first = render(true), plain = render(false);
    EXPECT_EQ(render(true), first);
    // Blocks 0 to 19, the first 5120 samples, must match the render without steps exactly. By the
    // end of block 21 the two must differ, so a step that came much later would fail.
    EXPECT_TRUE(std::equal(first.begin(), first.begin() + 20 * Frames, plain.begin()));
    EXPECT_FALSE(std::equal(first.begin(), first.begin() + 22 * Frames, plain.begin()));
}

// Some hosts end the process while their audio thread plays.
TEST_F(Plugin, PlaysOnWhileTheProcessEnds)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // makes anew what all instances share
    Variable memory("MALLOC_PERTURB_", "165");      // overwrites what is freed
    Variable files("TMPDIR", folder.c_str());       // for what the other process leaves
    // The block runs in a process of its own. Exit handlers run in reverse order, so what is
    // registered after the sleeping one is torn down before it, and the audio thread then plays on
    // for 50 ms. The plug-in is released from its pointer and never deleted, as the detached
    // thread uses it to the end. A crash would show as something other than exit code 0.
    EXPECT_EXIT(
        {
            std::atexit([] { OxSleep(50); });
            Adapter* plugin = Create().release();
            Modulate(*plugin, 0, "Gain");
            plugin->Modulators[0].Mode = OxLFOMode::Pitch;
            std::thread([plugin] {
                Samples input = MakeSine(300, 4800);
                while (true)
                    Run(*plugin, input);
            }).detach();
            OxSleep(50);
            std::exit(0);
        },
        testing::ExitedWithCode(0), "");
}

// Some hosts serve the windows of plug-ins in a thread of their own.
TEST_F(Plugin, IsLoadedAndDeletedWhileAnotherThreadServesWindows)
{
    constexpr auto Open = [] {
        auto* adapter = new Vst2::OxAudioPluginVSTAdapter(nullptr, CreatePluginObject());
        return adapter->GetEffect();
    };
    constexpr auto Ask = [](Vst2::Effect* effect, Vst2::EffectOp op, void* data = nullptr,
                            intptr_t size = 0) { return effect->dispatch(effect, op, 0, size, data, 0); };
    VirtualDisplay& user = VirtualDisplay::Get();
    Vst2::Effect* shown = Open();
    Vst2::Rect* area;
    ASSERT_TRUE(Ask(shown, Vst2::EffectOp::GetEditorRect, &area));
    uintptr_t window = user.OpenWindow(0, 0, area->right, area->bottom);
    ASSERT_TRUE(Ask(shown, Vst2::EffectOp::OpenEditor, (void*)window));

    std::atomic<bool> isDone = false;
    // Closes the editor in the same thread that has been serving it.
    std::thread windows([&] {
        while (!isDone)
            Ask(shown, Vst2::EffectOp::IdleEditor);
        Ask(shown, Vst2::EffectOp::CloseEditor);
    });
    for (int i = 0; i < 20; i++) {
        Vst2::Effect* other = Open();
        EXPECT_TRUE(Ask(other, Vst2::EffectOp::GetEditorRect, &area));
        other->setParameter(other, 0, i / 20.0f);
        void* state;
        intptr_t size = Ask(other, Vst2::EffectOp::GetChunk, &state);
        // The state belongs to the other instance, so it must be loaded before that one is closed.
        // The parameter then proves the transfer: in round 5 it is 0.25 in both.
        Ask(shown, Vst2::EffectOp::SetChunk, state, size);
        EXPECT_FLOAT_EQ(shown->getParameter(shown, 0), i / 20.0f);
        Ask(other, Vst2::EffectOp::Close);
    }
    // The thread is joined before the instance is closed, since it uses that until its last call.
    isDone = true;
    windows.join();
    Ask(shown, Vst2::EffectOp::Close);
    user.CloseWindow(window);
}
