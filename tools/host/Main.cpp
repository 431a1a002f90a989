/*
 * The command line tool: it loads a plug-in, sets its parameters and then lists them, saves the
 * state, opens the editor or renders a sound to a file. Parse turns the words into Arguments and
 * checks them before anything is loaded, and Run carries them out in a fixed order. Errors travel
 * as exceptions up to main, which prints the message and returns 1.
 */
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

    host OPTIONS PLUGIN [IN.wav] [NAME=VALUE ...]

PLUGIN is a VST3 bundle (.vst3) or a VST 2.4 library (.so). Without IN.wav a short sound is made.
Names may be cut while they fit one parameter only; values are written as the plug-in shows them:
    host --output out.wav Zarvex.vst3 "Filter 1 Frequency=1200" "Filter 1 Type=LP 24"

    --output FILE      save the result
    --editor           open the plug-in's window; the sound plays through it again and again
    --list             show all parameters with their values
    --load-state FILE  start from a saved state
    --save-state FILE  save the state that the parameters give
    --block N          samples at once (512)
)";

// What the command line asks for. An empty text means that the option or file wasn't given.
struct Arguments {
    bool list = false;
    bool editor = false;
    int block = 512;
    std::string program, output, loadState, saveState, plugin, input;
    std::vector<std::pair<std::string, std::string>> values;
};

// Whatever is a file is the sound, even if it is called "bpm=120.wav".
void AddWord(Arguments& arguments, const std::string& word)
{
    // With an error code, a word that can't be looked up as a path counts as no file instead of
    // throwing.
    std::error_code error;
    size_t equals = word.find('=');
    if (std::filesystem::exists(word, error)) {
        if (!arguments.input.empty())
            throw std::runtime_error("These are two sounds: " + arguments.input + " and " + word);
        arguments.input = word;
    } else if (equals != std::string::npos) {
        // Only the first equals sign splits, so a value may contain others: "Filter 1 Type=LP 24"
        // gives "Filter 1 Type" and "LP 24".
        arguments.values.emplace_back(word.substr(0, equals), word.substr(equals + 1));
    } else {
        throw std::runtime_error("There is no file \"" + word + "\".");
    }
}

Arguments Parse(int count, char** words)
{
    Arguments arguments;
    arguments.program = words[0];
    // Takes the word after an option and moves the loop's index on to it, so that it isn't read as
    // an option itself.
    auto next = [&](int& i) -> std::string {
        if (i + 1 == count)
            throw std::runtime_error(std::string(words[i]) + " needs a value.");
        return words[++i];
    };
    for (int i = 1; i < count; i++) {
        std::string word = words[i];
        // Comes first, so that everything behind the plug-in is a sound or a value, even a word
        // that starts with dashes. Options therefore have to stand before the plug-in.
        if (!arguments.plugin.empty())
            AddWord(arguments, word);
        else if (word == "--list")
            arguments.list = true;
        else if (word == "--editor")
            arguments.editor = true;
        else if (word == "--output")
            arguments.output = next(i);
        else if (word == "--load-state")
            arguments.loadState = next(i);
        else if (word == "--save-state")
            arguments.saveState = next(i);
        else if (word == "--block")
            arguments.block = std::atoi(next(i).c_str());
        else if (word.starts_with("--"))
            throw std::runtime_error("Unknown option " + word);
        else
            arguments.plugin = word;
    }
    // Without a plug-in or with nothing to do, the user gets the usage text as the error.
    if (arguments.plugin.empty() || arguments.block < 1 ||
        (arguments.output.empty() && !arguments.list && !arguments.editor && arguments.saveState.empty()))
        throw std::runtime_error(Usage);
    for (const std::string& target : {arguments.output, arguments.saveState}) {
        std::error_code error;
        // Compares the files themselves, so that another spelling of the path or a link is
        // noticed, too. A target that doesn't exist yet gives an error code, not an exception, and
        // passes.
        if (std::filesystem::equivalent(target, arguments.input, error))
            throw std::runtime_error(target + " is the sound itself and would be overwritten.");
    }
    return arguments;
}

void List(Host& host)
{
    for (const Parameter& parameter : host.GetParameters()) {
        std::printf("%5u  %-50s %s", parameter.id, parameter.name.c_str(),
                    host.GetText(parameter.id).c_str());
        // Without units the first format ignores the extra argument.
        std::printf(parameter.units.empty() ? "\n" : " %s\n", parameter.units.c_str());
    }
}

// The largest absolute sample of all channels, 0 for an empty sound. Above 1 it is over full
// scale.
float GetPeak(const Sound& sound)
{
    float peak = 0;
    for (const auto& channel : sound.channels)
        for (float sample : channel)
            peak = std::max(peak, std::abs(sample));
    return peak;
}

// The order matters: the state is loaded before the values, so that values from the command line
// override it, and it is saved after them but before the editor opens, so that changes made there
// aren't in it.
void Run(const Arguments& arguments)
{
    std::unique_ptr<Host> host = Host::Load(arguments.plugin);
    // Read before SetUp, as the sound determines the sample rate.
    Sound sound = arguments.input.empty() ? MakeDemoSound() : ReadWave(arguments.input);

    host->SetUp(sound.sampleRate, arguments.block);
    if (!arguments.loadState.empty())
        host->LoadState(ReadFile(arguments.loadState));
    for (const auto& [name, text] : arguments.values) {
        const Parameter* parameter = host->FindParameter(name);
        // The word had an equals sign but named no file, so it may be a mistyped sound or a
        // mistyped parameter. The message covers both and gives the command that lists the names.
        if (!parameter)
            throw std::runtime_error("There is neither a file \"" + name + '=' + text +
                                     "\" nor a parameter \"" + name +
                                     "\". This lists all parameters:\n    \"" + arguments.program +
                                     "\" --list \"" + arguments.plugin + '"');
        host->SetValue(parameter->id, ParseValue(*host, *parameter, text));
        // Nothing is processed here that would bring the value into effect, and the next line
        // shows what the plug-in made of it.
        host->ApplyValues();
        std::printf("%s: %s\n", parameter->name.c_str(), host->GetText(parameter->id).c_str());
    }
    host->SetUp(sound.sampleRate, arguments.block); // a parameter may have changed the latency
    if (!arguments.saveState.empty())
        WriteFile(arguments.saveState, host->SaveState());
    if (arguments.list)
        List(*host);
    if (arguments.editor)
        return RunEditor(*host, sound, arguments.block);
    if (arguments.output.empty())
        return;

    std::printf("%s (%s) filters %s, %.1f s\n", host->GetName().c_str(), host->GetFormat().c_str(),
                arguments.input.empty() ? "a sound of its own" : arguments.input.c_str(),
                sound.GetFrameCount() / sound.sampleRate);
    // Only the rendering is timed, without loading the plug-in or writing the file.
    auto start = std::chrono::steady_clock::now();
    Sound result = Render(*host, sound, arguments.block);
    std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    WriteWave(arguments.output, result);
    float peak = GetPeak(result);
    // The tiny addend keeps the logarithm finite: silence shows as -400 dB, and a peak of 0.5 as
    // -6.0 dB. Only integer formats clip, as float samples can go beyond 1.
    std::printf("Done in %.2f s, peak %.1f dB%s.\nThe result is %s\n", time.count(),
                20 * std::log10(peak + 1e-20), peak > 1 && !result.isFloat ? ", clipped" : "",
                std::filesystem::absolute(arguments.output).c_str());
}

} // namespace

int main(int count, char** words)
{
    // Help that was asked for goes to stdout and counts as success; the same text after wrong
    // arguments goes to stderr with 1.
    if (count == 2 && std::string_view(words[1]) == "--help") {
        std::fputs(Usage, stdout);
        return 0;
    }
    try {
        Run(Parse(count, words));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
