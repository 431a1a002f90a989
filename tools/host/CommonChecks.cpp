/*
 * Puts a plug-in through checks of sound, state, texts, threads and calls. Each check loads its
 * own instances from the path, so none is handed from one check to the next. Sound mostly runs
 * through a Player, which throws Failure; a check without an Expect of its own relies on that. A
 * check ends by returning a remark or by throwing. No exception may leave a thread, so checks that
 * play on other threads bring the failure back as a text or an empty result and throw after
 * joining.
 */
#include "host/CallCounter.h"
#include "host/Checks.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <cstring>
#include <limits>
#include <thread>

// What holds for a plug-in in either format.
namespace {

constexpr double Rate = 48000;
constexpr int MaxFrames = 512;

std::string Format(const char* format, double value)
{
    char text[128];
    std::snprintf(text, sizeof text, format, value);
    return text;
}

double Measure(const std::function<void()>& action) // milliseconds
{
    auto start = std::chrono::steady_clock::now();
    action();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// The same seed gives the same values, so a failure can be repeated. A number is drawn even for a
// parameter that is skipped, which keeps the values of the others independent of that choice. A
// parameter with steps gets only its ends: 0.37 becomes 0 and 0.62 becomes 1.
void Randomise(Host& host, unsigned seed)
{
    std::minstd_rand random(seed);
    for (const Parameter& parameter : host.GetParameters()) {
        double value = (double)random() / (double)random.max();
        if (parameter.automatable && !parameter.bypass)
            host.SetValue(parameter.id, parameter.stepCount ? std::round(value) : value);
    }
}

// The first output for a bright sound that can be cut anywhere; block 0: random sizes.
std::vector<float> Render(Host& host, int block, int frames)
{
    Player player(host, Rate, 4096);
    std::minstd_rand random(7);
    std::vector<float> result;
    while ((int)result.size() < frames) {
        int done = (int)result.size();
        // Random sizes run from 1 to 700. The last block is cut to what is left: 48000 frames in
        // blocks of 33 end with one of 18.
        int count = std::min(block ? block : 1 + (int)(random() % 700), frames - done);
        // The sound depends only on the position in the whole, done + i, so every way of cutting
        // it feeds the same samples.
        for (auto& input : player.inputs)
            for (int i = 0; i < count; i++)
                input[i] = float(0.4 * std::sin((done + i) * 0.05 + 3 * std::sin((done + i) * 0.031)));
        player.Play(count);
        result.insert(result.end(), player.outputs[0].begin(), player.outputs[0].begin() + count);
    }
    return result;
}

std::string CheckRates(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    // One instance goes through all the rates, so whatever it keeps from one meets the next.
    for (double sampleRate : {1234.5678, 8000., 11025., 22050., 32000., 44100., 48000., 88200., 96000.,
                              192000., 384000., 1234567.8}) {
        Player player(*host, sampleRate, MaxFrames);
        player.PlayNoise(8 * MaxFrames);
        Expect(player.GetPeak() < 100, Format("runs away at %g Hz", sampleRate));
    }
    return "";
}

std::string CheckVariableBlocks(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    for (int most : {1, 16, 512, 8192}) {
        Player player(*host, Rate, most);
        std::string problem;
        // The exception is caught inside, because one that leaves a thread ends the program. Its
        // text is read only after the join.
        std::thread([&] { // hosts process elsewhere than they create
            try {
                std::minstd_rand random(1);
                for (int i = 0; i < 200; i++) {
                    player.FillNoise(0.5);
                    player.Play(1 + (int)(random() % most));
                }
            } catch (const std::exception& error) {
                problem = error.what();
            }
        })
            .join();
        Expect(problem.empty(), problem);
    }
    return "";
}

std::string CheckBlockIndependence(const std::string& plugin)
{
    constexpr int Frames = 48000;
    std::vector<float> expected = Render(*Host::Load(plugin), 512, Frames);
    for (int block : {0, 1, 33, 4096}) {
        std::vector<float> result = Render(*Host::Load(plugin), block, Frames);
        // Samples are compared without a tolerance, so a plug-in that updates something once a
        // block instead of at fixed positions fails. A NaN fails too, as it equals nothing.
        for (int i = 0; i < Frames; i++)
            Expect(result[i] == expected[i], Format("blocks of %g ", block) + "differ from sample " +
                                                 std::to_string(i) + " on by " +
                                                 Format("%g", result[i] - expected[i]));
    }
    return "";
}

std::string CheckSharedBuffers(const std::string& plugin)
{
    // Process is called directly, because Play works with the Player's own buffers. Both runs use
    // a fresh instance and a fresh Player, and the comparison relies on the two Players making the
    // same noise.
    auto play = [&](bool inPlace) {
        auto host = Host::Load(plugin);
        Player player(*host, Rate, MaxFrames);
        player.FillNoise(0.5);
        std::vector<float*> inputs, outputs;
        for (auto& input : player.inputs)
            inputs.push_back(input.data());
        // In place, output i writes over input i. With 1 input and 2 outputs, the second output
        // still gets a buffer of its own.
        for (size_t i = 0; i < player.outputs.size(); i++)
            outputs.push_back(inPlace && i < inputs.size() ? inputs[i] : player.outputs[i].data());
        host->Process(inputs.data(), outputs.data(), MaxFrames);
        return std::vector<float>(outputs[0], outputs[0] + MaxFrames);
    };
    std::vector<float> expected = play(false);
    Expect(play(true) == expected, "the result differs");
    return "";
}

std::string CheckBadInput(const std::string& plugin)
{
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    auto host = Host::Load(plugin);
    Player player(*host, Rate, MaxFrames, true);
    player.PlayNoise((int)Rate);
    float normal = player.GetPeak();
    for (float value : {std::nanf(""), Infinity, -Infinity, 3e38f, -3e38f, 1e-40f}) {
        player.Fill(value);
        player.Play(MaxFrames);
        player.PlayNoise((int)Rate);
        // Silence fails as well as a runaway: with a normal peak of 0.5, the last block must peak
        // between 0.25 and 1. The instance isn't renewed between the values, so lasting damage
        // shows up here.
        Expect(player.GetPeak() < 2 * normal && player.GetPeak() > normal / 2,
               Format("not normal a second after %g", value) + Format(": peak %g", player.GetPeak()) +
                   Format(" instead of %g", normal));
    }
    return "";
}

// After a short burst at each level come five seconds of silence, in which filters and feedback
// can decay through the subnormal range, below about 1.2e-38. The last two levels start within it.
// Nothing is compared here: only an exception from the Player fails the check.
std::string CheckSubnormals(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    Player player(*host, Rate, MaxFrames);
    for (float level : {1.f, 1e-20f, 1e-36f, 1e-38f, 1e-41f}) {
        player.PlayNoise(10 * MaxFrames, level);
        player.PlayNoise(5 * (int)Rate, 0);
    }
    return "";
}

std::string CheckState(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    host->SetUp(Rate, MaxFrames);
    Randomise(*host, 3);
    host->ApplyValues();
    std::vector<double> values;
    for (const Parameter& parameter : host->GetParameters())
        values.push_back(host->GetValue(parameter.id));
    std::vector<uint8_t> state;
    double saving = Measure([&] { state = host->SaveState(); });
    Expect(!state.empty(), "nothing was saved");
    Expect(host->SaveState() == state, "saving twice gives different bytes");

    auto other = Host::Load(plugin); // not set up: hosts load projects like that
    double loading = Measure([&] { other->LoadState(state); });
    for (size_t i = 0; i < values.size(); i++) {
        const Parameter& parameter = host->GetParameters()[i];
        // A value may lose a little on its way through the state: 0.3704 for 0.37 passes, 0.372
        // does not.
        if (parameter.automatable)
            Expect(std::abs(other->GetValue(parameter.id) - values[i]) < 0.001,
                   parameter.name + Format(" is %g", other->GetValue(parameter.id)) +
                       Format(" after loading %g", values[i]));
    }
    // This can also catch what the loop leaves out, such as parameters that can't be automated. It
    // only means something because saving twice was found to give equal bytes.
    Expect(other->SaveState() == state, "the loaded state is saved as different bytes");
    return std::to_string(state.size()) + " bytes, saved in" + Format(" %.1f ms,", saving) +
           Format(" loaded in %.1f ms", loading);
}

std::string CheckTexts(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    for (const Parameter& parameter : host->GetParameters())
        for (double value : {0.0, 0.37, 1.0, parameter.defaultValue}) {
            std::string shown = host->GetText(parameter.id, value);
            std::optional<double> read = host->ParseText(parameter.id, shown);
            Expect(read.has_value(), parameter.name + " doesn't read " + shown);
            // A text can be coarser than the value, so reading it needn't give the same number
            // back. It is enough that the number read shows the same text again, or lies within
            // 0.001 of the value.
            Expect(host->GetText(parameter.id, *read) == shown || std::abs(*read - value) < 1e-3,
                   parameter.name + " reads " + shown + " as " + host->GetText(parameter.id, *read));
        }
    return "";
}

std::string CheckBrokenStates(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    Randomise(*host, 5);
    host->ApplyValues();
    std::vector<uint8_t> state = host->SaveState();
    Player player(*host, Rate, MaxFrames);
    std::minstd_rand random(11);
    // Three kinds of damage take turns. With a state of 1000 bytes, round 0 leaves nothing and
    // round 30 leaves 500 bytes; rounds 1, 4, 7 and so on flip up to eight single bits; rounds 2,
    // 5, 8 and so on keep the length but make every byte random.
    for (int i = 0; i < 60; i++) {
        std::vector<uint8_t> broken = state;
        if (i % 3 == 0)
            broken.resize(broken.size() * i / 60);
        else if (i % 3 == 1)
            for (int k = 0; k < 8 && !broken.empty(); k++)
                broken[random() % broken.size()] ^= 1 << random() % 8;
        else
            for (uint8_t& byte : broken)
                byte = (uint8_t)random();
        // Only a runtime_error counts as refusing; anything else that is thrown ends the check.
        // Playing stays outside the try block, since a Failure is a runtime_error too and would be
        // taken for a refusal.
        try {
            host->LoadState(broken);
        } catch (const std::runtime_error&) {
            // refusing it is as good
        }
        player.PlayNoise(2 * MaxFrames);
    }
    host->LoadState(state);
    Expect(host->SaveState() == state, "a good state is no longer loaded as before");
    return "";
}

// Processes while `action` runs on this thread.
void PlayMeanwhile(Host& host, const std::function<void()>& action)
{
    std::atomic<bool> done = false;
    std::string problem;
    Player player(host, Rate, MaxFrames);
    std::thread thread([&] {
        try {
            while (!done)
                player.PlayNoise(MaxFrames);
        } catch (const std::exception& error) {
            problem = error.what();
        }
    });
    // The exception is held back until the thread is joined: destroying a std::thread that is
    // still joinable ends the program.
    try {
        action();
    } catch (const std::exception& error) {
        problem = error.what();
    }
    done = true;
    thread.join();
    Expect(problem.empty(), problem);
}

std::string CheckTwoThreads(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    // Three threads meet here, two setting values and one processing. The seeds 1 to 30 and 100 to
    // 129 don't overlap, so the two write different values to the same parameters. `other` is
    // joined inside the action, so playing goes on until both are done.
    PlayMeanwhile(*host, [&] {
        std::thread other([&] {
            for (int i = 0; i < 30; i++)
                Randomise(*host, 100 + i);
        });
        for (int i = 0; i < 30; i++)
            Randomise(*host, i + 1);
        other.join();
    });
    return "";
}

std::string CheckStateWhilePlaying(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    PlayMeanwhile(*host, [&] {
        for (int i = 0; i < 20; i++) {
            Randomise(*host, i + 1);
            host->LoadState(host->SaveState());
        }
    });
    return "";
}

std::string CheckAutomation(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    Player player(*host, Rate, 64, true);
    // Every automatable parameter except bypass gets a new value for each block of 64 frames,
    // which is every 1.33 ms. The peak is only a remark and fails nothing.
    for (int i = 0; i < 500; i++) {
        Randomise(*host, i + 1);
        player.PlayNoise(64);
    }
    return Format("last peak %.3g", player.GetPeak());
}

std::string CheckMidi(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    Player player(*host, Rate, MaxFrames);
    std::minstd_rand random(9);
    for (int i = 0; i < 500; i++) {
        MidiMessage messages[8];
        // The times rise from 0 to 420 and so stay within the 512 frames. A remainder of 0x70 is
        // at most 0x6F, so the status runs from 0x80 to 0xEF: channel messages of all kinds, but
        // no system messages.
        for (int k = 0; k < 8; k++)
            messages[k] = {
                k * 60, {uint8_t(0x80 | random() % 0x70), uint8_t(random() % 128), uint8_t(random() % 128)}};
        player.FillNoise(0.5);
        player.Play(MaxFrames, messages);
    }
    return "";
}

void ExpectNoCalls(const char* when)
{
    Expect(CallCounter::GetMemoryCalls() == 0,
           std::to_string(CallCounter::GetMemoryCalls()) + " memory calls " + when);
    Expect(CallCounter::GetSystemCalls() == 0, "system call " + CallCounter::GetSystemCall() + " in " +
                                                   std::to_string(CallCounter::GetSystemCalls()) +
                                                   " blocks " + when);
}

std::string CheckCalls(const std::string& plugin)
{
    auto host = Host::Load(plugin);
    Player player(*host, Rate, MaxFrames);
    // Counting is on only between these two hooks, so memory that the check or the Player takes
    // around a block stays out of the sums.
    host->beforeBlock = CallCounter::Start;
    host->afterBlock = CallCounter::Stop;
    CallCounter::Reset();
    player.PlayNoise(200 * MaxFrames);
    ExpectNoCalls("with constant parameters");

    const MidiMessage midi[] = {{0, {0x90, 60, 100}}, {100, {0xB0, 1, 64}}, {200, {0x80, 60, 0}}};
    for (int i = 0; i < 100; i++)
        player.Play(MaxFrames, midi);
    ExpectNoCalls("with MIDI");

    for (const Parameter& parameter : host->GetParameters()) {
        if (!parameter.automatable)
            continue;
        // Ends with the default, so that each parameter is tried while the earlier ones are back
        // at their usual values.
        auto change = [&] {
            for (double value : {0., 1., parameter.defaultValue}) {
                host->SetValue(parameter.id, value);
                player.Play(MaxFrames);
            }
        };
        change();
        // Waiting for a lock may be chance, so the change is tried again, up to ten times, with
        // the counters set back. Whatever the last try still counts makes ExpectNoCalls throw.
        for (int i = 0; i < 10 && CallCounter::HasOnlyWaited(); i++) {
            host->SaveState(); // not before a thread of the plug-in has done what the change asked for
            CallCounter::Reset();
            change();
        }
        ExpectNoCalls(("when \"" + parameter.name + "\" changes").c_str());
    }
    // Where a counter doesn't work, finding no calls proves little; the check then passes with
    // this remark.
    return CallCounter::CountsMemory() && CallCounter::CountsSystemCalls() ? "" : "not all could be counted";
}

std::string CheckSideBySide(const std::string& plugin)
{
    constexpr int Frames = 24000;
    std::vector<float> expected = Render(*Host::Load(plugin), 128, Frames);
    std::vector<std::unique_ptr<Host>> hosts;
    for (int i = 0; i < 4; i++)
        hosts.push_back(Host::Load(plugin));
    // Only this instance gets other values. If instances shared parameters through static data, 0
    // and 2, which keep their defaults, would no longer match.
    Randomise(*hosts[1], 1);
    std::vector<std::vector<float>> results(4);
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; i++)
        threads.emplace_back([&, i] {
            try {
                results[i] = Render(*hosts[i], 128, Frames);
            } catch (const std::exception&) {
                // An empty result differs from the 24000 expected samples, so an exception in
                // instance 0 or 2 fails the comparison below.
                results[i].clear();
            }
        });
    for (std::thread& thread : threads)
        thread.join();
    Expect(results[0] == expected && results[2] == expected, "instances change each other's sound");
    // What is left is the former fourth instance. It has rendered once already, so to match a
    // fresh one it must start anew when Render makes its Player.
    hosts.erase(hosts.begin(), hosts.begin() + 3);
    Expect(Render(*hosts[0], 128, Frames) == expected,
           "the last instance suffers from the end of the others");
    return "";
}

std::string CheckUnloading(const std::string& plugin)
{
    constexpr int Times = 100;
    double time = Measure([&] {
        ExpectNoTrace(plugin, Times, [&] {
            auto host = Host::Load(plugin);
            Player player(*host, Rate, MaxFrames);
            player.PlayNoise(MaxFrames);
        });
    });
    return Format("%.1f ms each", time / Times);
}

} // namespace

void RunCommonChecks(Report& report, const std::string& plugin)
{
    // Report picks checks by a text within these names, so renaming one changes what a given
    // filter runs.
    const struct {
        const char* name;
        std::string (*run)(const std::string&);
    } checks[] = {
        {"Sample rates from 1234.5678 to 1234567.8 Hz", CheckRates},
        {"Blocks of any size, on another thread", CheckVariableBlocks},
        {"The same result for any block size", CheckBlockIndependence},
        {"Inputs and outputs in the same buffers", CheckSharedBuffers},
        {"Recovers from NaN, infinities and huge samples", CheckBadInput},
        {"No subnormal numbers", CheckSubnormals},
        {"A loaded state is what was saved, byte by byte", CheckState},
        {"Every text that is shown can be typed", CheckTexts},
        {"Broken states", CheckBrokenStates},
        {"States saved and loaded while playing", CheckStateWhilePlaying},
        {"Parameters set by two threads while playing", CheckTwoThreads},
        {"All parameters automated at once", CheckAutomation},
        {"Any MIDI message", CheckMidi},
        {"No memory or system call while processing", CheckCalls},
        {"Instances side by side", CheckSideBySide},
        {"Loaded and unloaded 100 times without a trace", CheckUnloading},
    };
    for (const auto& check : checks)
        report.Check(check.name, [&] { return check.run(plugin); });
}
