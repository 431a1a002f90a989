/*
 * Loads three instances of one plug-in and uses them at random until the time is up. Per instance,
 * one thread plays blocks and another saves, loads and changes values, while the main thread acts
 * as the user and serves the event loop of all editors. The threads share the instances: a shared
 * hold on one keeps its host in place, and replacing the host needs the hold alone. One more
 * thread ends the process if the user's steps stop. The windows must be closed first, then the
 * threads ended, and the hosts go last.
 */
#include "host/Host.h"
#include "support/VirtualDisplay.h"

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <random>
#include <shared_mutex>
#include <thread>
#include <utility>

// A host in a hurry: everything at once, at random, each from the thread that real hosts use for it. It only
// ever ends badly by a crash, a freeze or what a sanitizer reports.
namespace {

constexpr int MaxFrames = 512;
constexpr int InstanceCount = 3;

// Holds the state of its engine without a lock, so each thread makes its own from its own seed.
class Dice {
public:
    explicit Dice(unsigned seed) : engine(seed) {}
    // Gives 0 to count - 1, so count must be at least 1. As a condition, dice(5) is false once in
    // five throws.
    int operator()(int count) { return std::uniform_int_distribution(0, count - 1)(engine); }
    double GetShare() { return std::uniform_real_distribution(0.0, 1.0)(engine); }

private:
    std::minstd_rand engine;
};

// Play and Automate hold life shared, so they can run at once but not while the host is replaced.
// Play takes life before processing. The main thread takes one of the two at a time, so the locks
// can't wait for each other in a circle.
struct Instance {
    std::unique_ptr<Host> host;
    std::shared_mutex life; // held alone while the host makes or removes it
    std::mutex processing;  // hosts set nothing up amid a block
    std::atomic<int> calls = 0;
};

void SetAny(Host& host, Dice& dice)
{
    const auto& parameters = host.GetParameters();
    // One throw in five asks for this parameter by name. A plug-in without it gets a random one
    // instead.
    const Parameter* nextPreset = dice(5) ? nullptr : host.FindParameter("Trigger - next");
    const Parameter& parameter = nextPreset ? *nextPreset : parameters[dice((int)parameters.size())];
    // Half of the values lie anywhere between 0 and 1, the others are exactly 0 or 1, where
    // switches and limits are.
    host.SetValue(parameter.id, dice(2) ? dice.GetShare() : dice(2));
}

void Play(Instance& instance, const std::stop_token& end, unsigned seed)
{
    Dice dice(seed);
    std::vector<std::vector<float>> samples(32, std::vector<float>(MaxFrames));
    std::vector<float*> inputs, outputs;
    // The first 16 of the 32 channels become inputs, the rest outputs. The pointers stay valid
    // because samples doesn't grow afterwards.
    for (auto& channel : samples)
        (inputs.size() < 16 ? inputs : outputs).push_back(channel.data());
    while (!end.stop_requested()) {
        {
            std::shared_lock life(instance.life);
            std::lock_guard processing(instance.processing);
            for (float* input : inputs)
                for (int i = 0; i < MaxFrames; i++)
                    input[i] = float(dice.GetShare() - 0.5);
            // The first message chooses one of the programs 0 to 7, the second starts or ends a
            // note. Nine blocks in ten skip the first and send the note alone.
            MidiMessage midi[2] = {{0, {0xC0, (uint8_t)dice(8), 0}},
                                   {0, {(uint8_t)(dice(2) ? 0x90 : 0x80), (uint8_t)dice(128), 100}}};
            instance.host->Process(inputs.data(), outputs.data(), 1 + dice(MaxFrames),
                                   std::span(midi).subspan(dice(10) ? 1 : 0));
            // After a quarter of the blocks a value is changed from the audio thread, still under
            // both locks.
            if (dice(4) == 0)
                SetAny(*instance.host, dice);
        }
        instance.calls++;
        std::this_thread::sleep_for(std::chrono::microseconds(dice(2000)));
    }
}

// Hosts save, load and draw automation in threads beside that of the windows.
void Automate(Instance& instance, const std::stop_token& end, unsigned seed)
{
    Dice dice(seed);
    std::vector<std::vector<uint8_t>> states;
    while (!end.stop_requested()) {
        {
            std::shared_lock life(instance.life);
            Host& host = *instance.host;
            // Of 20 throws, 0 loads an earlier state, 1 and 2 save, 3 to 14 set a value and 15 to
            // 19 ask for a text. While nothing has been saved, 0 saves as well.
            int choice = dice(20);
            if (choice == 0 && !states.empty())
                host.LoadState(states[dice((int)states.size())]);
            else if (choice < 3)
                states.push_back(host.SaveState());
            else if (choice < 15)
                SetAny(host, dice);
            else
                host.GetText(host.GetParameters()[dice((int)host.GetParameters().size())].id, 0.5);
        }
        // At nine states one of the older eight goes, so the newest is kept and the memory stays
        // bounded.
        if (states.size() > 8)
            states.erase(states.begin() + dice(8));
        instance.calls++;
        std::this_thread::sleep_for(std::chrono::milliseconds(dice(10)));
    }
}

// Plays the user, on the main thread. It needs no hold on life to use a host, because no other
// thread replaces one. A window of 0 stands for a closed editor.
class Screen {
public:
    Screen(const std::string& plugin, Instance* instances, unsigned seed)
        : plugin(plugin), instances(instances), dice(seed)
    {
    }

    void DoAnything()
    {
        int index = dice(InstanceCount);
        Instance& instance = instances[index];
        // Of 60 throws, 0 replaces the plug-in, 1 sets it up anew, 2 and 3 close the editor and 4
        // loads the state just saved. The others open the editor if it is closed. Otherwise 5 to
        // 44 click and 45 to 59 press a key.
        switch (int choice = dice(60)) {
        case 0:
            Close(index);
            {
                // Waits until both threads of this instance have let go of the host. The editor is
                // closed by then, since closing it still needs the old host.
                std::unique_lock life(instance.life);
                instance.host.reset();
                instance.host = Host::Load(plugin);
                instance.host->SetUp(48000, MaxFrames);
            }
            break;
        case 1: {
            std::lock_guard processing(instance.processing);
            instance.host->SetUp(dice(2) ? 44100 : 96000, MaxFrames);
            break;
        }
        case 2:
        case 3:
            Close(index);
            break;
        case 4:
            instance.host->LoadState(instance.host->SaveState());
            break;
        default:
            if (!windows[index])
                Open(index);
            else if (choice < 45)
                Click();
            else
                VirtualDisplay::Get().Type(dice(3) ? VirtualDisplay::Key::Escape
                                                   : VirtualDisplay::Key::Return);
        }
        loop.Serve(dice(40));
    }
    void CloseAll()
    {
        for (int i = 0; i < InstanceCount; i++)
            Close(i);
    }

private:
    void Open(int index)
    {
        Host& host = *instances[index].host;
        Host::EditorSize size = host.GetEditorSize();
        windows[index] = VirtualDisplay::Get().OpenWindow(40 * index, 40 * index, size.width, size.height);
        host.OpenEditor(windows[index], loop);
    }
    void Close(int index)
    {
        if (!windows[index])
            return;
        // The editor goes before the window it lives in. The exchange leaves 0, so closing again
        // does nothing.
        instances[index].host->CloseEditor();
        VirtualDisplay::Get().CloseWindow(std::exchange(windows[index], 0));
    }
    void Click()
    {
        auto& display = VirtualDisplay::Get();
        display.MoveTo(dice(1000), dice(800));
        // Three times in four a click, one in eight of them with button 3. Otherwise button 1 is
        // held from one place to another, with the loop served in between so that the editor sees
        // a drag.
        if (dice(4))
            return display.Click(dice(8) ? 1 : 3);
        display.Press(1);
        loop.Serve(5);
        display.MoveTo(dice(1000), dice(800));
        loop.Serve(5);
        display.Press(1, false);
    }

    const std::string plugin;
    Instance* const instances;
    Dice dice;
    EventLoop loop;
    uintptr_t windows[InstanceCount] = {};
};

} // namespace

int main(int count, char** words)
{
    if (count < 2) {
        std::fprintf(stderr, "stress PLUGIN [SECONDS [SEED]]: uses a plug-in at random, from all threads.\n");
        return 2;
    }
    int seconds = count > 2 ? std::atoi(words[2]) : 60;
    // The seed is printed at once, so that it is known even after a crash and can be given again.
    // The dice then fall alike, though the threads may still interleave differently.
    unsigned seed = count > 3 ? std::atoi(words[3]) : std::random_device()();
    std::printf("Seed %u\n", seed);
    std::fflush(stdout);
    char folder[] = "/tmp/stress-XXXXXX"; // the user's presets stay out of it
    setenv("XDG_DATA_HOME", mkdtemp(folder), 1);
    VirtualDisplay::Get();

    Instance instances[InstanceCount];
    for (Instance& instance : instances) {
        instance.host = Host::Load(words[1]);
        instance.host->SetUp(48000, MaxFrames);
    }
    std::atomic<int> steps = 0;
    {
        std::vector<std::jthread> threads;
        for (Instance& instance : instances) {
            // With seed 10 the three instances play with 10, 12 and 14 and automate with 11, 13
            // and 15.
            unsigned own = seed + 2 * unsigned(&instance - instances);
            threads.emplace_back([&, own](const std::stop_token& end) { Play(instance, end, own); });
            threads.emplace_back([&, own](const std::stop_token& end) { Automate(instance, end, own + 1); });
        }
        threads.emplace_back([&](const std::stop_token& end) { // looks for a freeze
            for (int last = -1, still = 0; !end.stop_requested(); last = steps) {
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
                // Counts the looks, 100 ms apart, that found no new step. Any step sets it back to
                // 0, and more than 300 make about 30 s.
                still = steps == last ? still + 1 : 0;
                if (still > 300) {
                    std::fprintf(stderr, "The windows have stood still for 30 s.\n");
                    std::abort();
                }
            }
        });
        Screen screen(words[1], instances, seed);
        auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        for (; std::chrono::steady_clock::now() < end; steps++)
            screen.DoAnything();
        // The hosts outlive the screen and its loop, so no editor may stay open beyond this block.
        screen.CloseAll();
        // All are asked to stop before the end of the block joins them one by one. After that the
        // hosts can go without a lock.
        for (std::jthread& thread : threads)
            thread.request_stop();
    }
    int calls = 0;
    for (Instance& instance : instances) {
        calls += instance.calls;
        instance.host.reset();
    }
    std::filesystem::remove_all(folder);
    std::printf("%d steps of the user, %d blocks and calls of hosts\n", steps.load(), calls);
}
