#include "host/DemoSound.h"
#include "host/EditorSession.h"
#include "host/Files.h"
#include "host/Host.h"
#include "host/Render.h"
#include "host/WaveFile.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <stdexcept>

namespace {

constexpr char Usage[] = R"(Runs a sound through a plug-in.

    host [OPTIONS] PLUGIN [IN.wav] OUT.wav [NAME=VALUE ...]
    host --editor PLUGIN [IN.wav] [NAME=VALUE ...]
    host --list PLUGIN

PLUGIN is a VST3 bundle (.vst3) or a VST 2.4 library (.so). Without IN.wav a short sound is made.
Names may be cut while they fit one parameter only; values are written as the plug-in shows them:
    host Zarvex.vst3 out.wav "Filter 1 Frequency=1200" "Filter 1 Type=LP 24"

    --editor           open the plug-in's window; the sound plays through it again and again
    --list             show all parameters with their values
    --load-state FILE  start from a saved state
    --save-state FILE  save the state that the parameters give
    --block N          samples at once (512)
)";

struct Arguments {
    bool list = false;
    bool editor = false;
    int block = 512;
    std::string loadState, saveState, plugin;
    std::vector<std::string> files;
    std::vector<std::pair<std::string, std::string>> values;
};

Arguments Parse(int count, char** words)
{
    Arguments arguments;
    auto next = [&](int& i) -> std::string {
        if (i + 1 == count)
            throw std::runtime_error(std::string(words[i]) + " needs a value.");
        return words[++i];
    };
    for (int i = 1; i < count; i++) {
        std::string word = words[i];
        size_t equals = word.find('=');
        if (word == "--list")
            arguments.list = true;
        else if (word == "--editor")
            arguments.editor = true;
        else if (word == "--load-state")
            arguments.loadState = next(i);
        else if (word == "--save-state")
            arguments.saveState = next(i);
        else if (word == "--block")
            arguments.block = std::atoi(next(i).c_str());
        else if (word.starts_with("--"))
            throw std::runtime_error("Unknown option " + word);
        else if (arguments.plugin.empty())
            arguments.plugin = word;
        else if (equals != std::string::npos && !word.ends_with(".wav"))
            arguments.values.emplace_back(word.substr(0, equals), word.substr(equals + 1));
        else
            arguments.files.push_back(word);
    }
    if (arguments.plugin.empty() || arguments.files.size() > 2 || arguments.block < 1 ||
        (arguments.files.empty() && !arguments.list && !arguments.editor && arguments.saveState.empty()))
        throw std::runtime_error(Usage);
    return arguments;
}

void List(Host& host)
{
    for (const Parameter& parameter : host.GetParameters()) {
        std::printf("%5u  %-50s %s", parameter.id, parameter.name.c_str(),
                    host.GetText(parameter.id).c_str());
        std::printf(parameter.units.empty() ? "\n" : " %s\n", parameter.units.c_str());
    }
}

float GetPeak(const Sound& sound)
{
    float peak = 0;
    for (const auto& channel : sound.channels)
        for (float sample : channel)
            peak = std::max(peak, std::abs(sample));
    return peak;
}

void Run(const Arguments& arguments)
{
    std::unique_ptr<Host> host = Host::Load(arguments.plugin);
    bool made = arguments.files.size() < (arguments.editor ? 1 : 2);
    Sound sound = made ? MakeDemoSound() : ReadWave(arguments.files[0]);

    host->SetUp(sound.sampleRate, arguments.block);
    if (!arguments.loadState.empty())
        host->LoadState(ReadFile(arguments.loadState));
    for (const auto& [name, text] : arguments.values) {
        const Parameter& parameter = host->FindParameter(name);
        host->SetValue(parameter.id, ParseValue(*host, parameter, text));
        host->ApplyValues();
        std::printf("%s: %s\n", parameter.name.c_str(), host->GetText(parameter.id).c_str());
    }
    host->SetUp(sound.sampleRate, arguments.block); // a parameter may have changed the latency
    if (!arguments.saveState.empty())
        WriteFile(arguments.saveState, host->SaveState());
    if (arguments.list)
        List(*host);
    if (arguments.editor)
        return RunEditor(*host, sound, arguments.block);
    if (arguments.files.empty())
        return;

    std::printf("%s (%s) filters %s, %.1f s\n", host->GetName().c_str(), host->GetFormat().c_str(),
                made ? "a sound of its own" : arguments.files[0].c_str(),
                sound.GetFrameCount() / sound.sampleRate);
    auto start = std::chrono::steady_clock::now();
    Sound result = Render(*host, sound, arguments.block);
    std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    WriteWave(arguments.files.back(), result);
    float peak = GetPeak(result);
    std::printf("Done in %.2f s, peak %.1f dB%s.\nThe result is %s\n", time.count(),
                20 * std::log10(peak + 1e-20), peak > 1 && !result.isFloat ? ", clipped" : "",
                std::filesystem::absolute(arguments.files.back()).c_str());
}

} // namespace

int main(int count, char** words)
{
    try {
        Run(Parse(count, words));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
