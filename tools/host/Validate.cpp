/*
 * Runs the checks of a plug-in and holds the tools they share. main picks the checks of the
 * plug-in's format, then the common ones and those of the editor, and a Report runs, prints and
 * counts them. A check fails by throwing and may return a remark when it passes. Player feeds
 * blocks to a host and examines what each leaves behind.
 */
#include "host/Checks.h"
#include "host/Library.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <thread>
#include <xmmintrin.h>

// Skips checks whose names don't hold the wanted text. A failure that is thrown ends just this
// check, and the next ones still run.
void Report::Check(const char* name, const std::function<std::string()>& check)
{
    if (std::string_view(name).find(only) == std::string_view::npos)
        return;
    std::printf("%-58s ", name); // first, so that a crash tells where it happened
    std::fflush(stdout);
    try {
        std::string remark = check();
        std::printf("ok%s%s\n", remark.empty() ? "" : "  ", remark.c_str());
        passed++;
    } catch (const std::exception& error) {
        std::printf("FAILED  %s\n", error.what());
        failed++;
    }
}

int Report::Finish() const
{
    std::printf("%d passed, %d failed\n", passed, failed);
    // Gives 1 if a check failed, but also if none passed, as when the given text fits no name.
    return failed || !passed;
}

// Asks until the condition holds, for 30 s at most. The condition comes before the clock, so one
// that holds already passes at once. A caller that has to keep something going meanwhile does it
// in pass, which replaces the sleep.
void Await(const std::function<bool()>& holds, const std::string& otherwise,
           const std::function<void()>& pass)
{
    using namespace std::chrono;
    for (auto end = steady_clock::now() + 30s; !holds();) {
        Expect(steady_clock::now() < end, otherwise);
        if (pass)
            pass();
        else
            std::this_thread::sleep_for(1ms);
    }
}

static int CountEntries(const char* folder)
{
    return (int)std::distance(std::filesystem::directory_iterator(folder), {});
}

// Reading the folder opens a file itself, which is counted too. The number is therefore good for
// comparing with another one from here.
int CountOpenFiles()
{
    return CountEntries("/proc/self/fd");
}

void ExpectNoTrace(const std::string& plugin, int times, const std::function<void()>& use)
{
    use(); // what the system's libraries keep is there from now on
    int threads = CountEntries("/proc/self/task"), files = CountOpenFiles();
    for (int i = 0; i < times; i++)
        use();
    // A thread may take a moment to disappear after its end, so this waits, while files are
    // compared at once.
    Await([&] { return CountEntries("/proc/self/task") <= threads; }, "a thread remains");
    Expect(CountOpenFiles() <= files, "a file remains open");
    // A VST3 plug-in is a folder, so the binary inside it is what has to be looked for.
    Expect(!Library::IsLoaded(Host::IsVst3(plugin) ? Library::GetBundleBinary(plugin) : plugin),
           "the library remains loaded");
}

Player::Player(Host& host, double sampleRate, int maxFrames, bool sideChain)
    : host(host), maxFrames(maxFrames)
{
    host.SetUp(sampleRate, maxFrames, sideChain);
    inputs.assign(host.GetInputCount(), std::vector<float>(maxFrames));
    outputs.assign(host.GetOutputCount(), std::vector<float>(maxFrames));
    for (auto& input : inputs)
        inputPointers.push_back(input.data());
    for (auto& output : outputs)
        outputPointers.push_back(output.data());
    copies = inputs;
}

void Player::FillNoise(float level)
{
    for (auto& input : inputs)
        for (float& sample : input)
            sample = level * ((float)random() / (float)random.max() * 2 - 1);
}

void Player::Fill(float value)
{
    for (auto& input : inputs)
        std::fill(input.begin(), input.end(), value);
}

// Takes at most maxFrames frames, the length of the buffers.
void Player::Play(int frames, std::span<const MidiMessage> midi)
{
    for (size_t i = 0; i < inputs.size(); i++)
        std::copy_n(inputs[i].begin(), frames, copies[i].begin());
    constexpr unsigned Modes = 0xFFC0; // without the flags of past exceptions
    unsigned mode = _mm_getcsr() & Modes;
    host.Process(inputPointers.data(), outputPointers.data(), frames, midi);
    unsigned after = _mm_getcsr() & Modes;
    // Put back before the comparison can throw, so that one changed mode doesn't spoil the checks
    // that follow.
    _mm_setcsr(mode);
    Expect(mode == after, "the floating-point mode was changed");
    for (size_t i = 0; i < inputs.size(); i++)
        Expect(!std::memcmp(inputs[i].data(), copies[i].data(), frames * sizeof(float)),
               "an input was changed");
    CheckOutputs(frames);
}

void Player::CheckOutputs(int frames)
{
    // The peak is that of the last block alone.
    peak = 0;
    for (const auto& output : outputs)
        for (int i = 0; i < frames; i++) {
            float sample = output[i];
            Expect(std::isfinite(sample), "NaN or infinity at the output");
            // Zero isn't a normal number for isnormal, so it is allowed separately.
            Expect(sample == 0 || std::isnormal(sample), "subnormal number at the output");
            peak = std::max(peak, std::abs(sample));
        }
}

void Player::PlayNoise(int frames, float level)
{
    for (int done = 0; done < frames; done += maxFrames) {
        FillNoise(level);
        // The last block takes the rest: 1000 frames in blocks of 256 give three full ones and one
        // of 232.
        Play(std::min(maxFrames, frames - done));
    }
}

int main(int count, char** words)
{
    if (count < 2 || count > 3) {
        std::fprintf(stderr, "validate PLUGIN [TEXT]: checks a plug-in as strict hosts do.\n"
                             "With TEXT only the checks whose names hold it.\n");
        return 2;
    }
    std::string plugin = words[1];
    Report report(count > 2 ? words[2] : "");
    if (Host::IsVst3(plugin))
        RunVst3Checks(report, plugin);
    else
        RunVst2Checks(report, plugin);
    RunCommonChecks(report, plugin);
    RunEditorChecks(report, plugin);
    return report.Finish();
}
