/*
 * Times complete plugin instances in different settings. Add creates an instance, lets a callback
 * change its settings, prepares it with InitProcessing and then times ProcessBlock alone, walking
 * through one long signal that the benchmarks share. The helpers above it change parameters,
 * attach modulators or rewrite stored settings, and are called from those callbacks, so their
 * changes are in place before processing is prepared. One benchmark instead times creating,
 * preparing and deleting an instance.
 */
#include "Ratios.h"

#include "core/Library.h"
#include "core/StoreContext.h"
#include "hosts/Product.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"

#include <cmath>
#include <functional>

// Whole instances as hosts run them, for 512 stereo samples at 48 kHz. The reference is the bare recurrence
// of one section in double precision on both channels.

namespace {
using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

// 512,000 samples, or about 10.7 seconds at 48 kHz.
constexpr int Length = 512, Blocks = 1000; // a signal that doesn't repeat soon, as detectors would notice

struct Signal {
    Signal()
    {
        for (int i = 0; i < Length * Blocks; i++) {
            samples[0][i] = 0.3f * std::sin(i * 0.0123f) + 0.1f * std::sin(i * 0.19f);
            samples[1][i] = 0.3f * std::cos(i * 0.021f);
        }
    }
    float samples[2][Length * Blocks];
    float results[2][Length];
};
// Its inputs alone take about 4 MB, which would be much for a stack.
Signal signal;

void Set(Adapter& plugin, const char* identifier, double position)
{
    plugin.SetParameter(plugin.FindParameterIndexByID(identifier), position, false);
}

// Gives the modulator one new target for each name and then switches it on in the given mode. The
// names are looked up in the modulator's own adapter.
void Aim(OxLFO& modulator, std::initializer_list<const char*> targets, int mode)
{
    for (const char* name : targets) {
        auto* target = new OxLFOParameter;
        target->AssignParameter(modulator.Adapter.FindParameterIndexByID(name), modulator.Adapter);
        modulator.AddTarget(target);
    }
    modulator.Enabled.Switch.Value = modulator.HiSpeed = true;
    modulator.Mode = mode;
}

// Saves the plugin's settings, replaces two attributes and loads the result. The first save
// matters: without it the load would get an item that holds just these two.
void SetUpsampling(Adapter& plugin, int factor, bool highQuality)
{
    OxXMLItem settings("settings");
    OxStoreContext save(true, settings), load(false, settings);
    plugin.Store(save);
    settings.SetAttribute("upsampling", factor);
    settings.SetAttribute("hqupsampling", (int)highQuality);
    plugin.Store(load);
}

void Add(const char* name, std::function<void(Adapter&)> set, int channels = 2)
{
    // The callback and the channel count are copied, as the benchmark runs after Add has returned.
    // The benchmark library may call the function several times while it looks for an iteration
    // count, and each call builds a new instance.
    benchmark::RegisterBenchmark((std::string("Instance/") + name).c_str(), [=](benchmark::State& state) {
        Adapter* plugin = dynamic_cast<Adapter*>(CreatePluginObject());
        plugin->SetSampleRate(48000);
        plugin->SetHostBlockSize(Length);
        if (channels == 1)
            plugin->SetRequestedChannels(1, 1);
        set(*plugin);
        plugin->InitProcessing();
        int block = 0;
        for (auto _ : state) {
            float* inputs[OxAudioPlugin::MaxPointers] = {};
            float* outputs[OxAudioPlugin::MaxPointers] = {};
            for (int i = 0; i < channels; i++) {
                // The same samples also feed the inputs one channelStride further on. With one
                // channel just entries 0 and channelStride are set, and the rest stay null.
                inputs[i] = inputs[OxAudioPlugin::channelStride + i] = signal.samples[i] + block * Length;
                outputs[i] = signal.results[i];
            }
            plugin->ProcessBlock(inputs, outputs, Length, true);
            // After block 999 the signal starts again at 0.
            block = (block + 1) % Blocks;
        }
        delete plugin;
    });
}

void AddReference()
{
    benchmark::RegisterBenchmark("Instance/reference", [](benchmark::State& state) {
        double memory[2][2] = {};
        for (auto _ : state) {
            for (int i = 0; i < Length; i++)
                for (int c = 0; c < 2; c++) {
                    // The output reads the old memory, and the next line reads memory[c][1] before
                    // it is replaced. The poles have a magnitude of about 0.71, the root of 0.5,
                    // so the memory stays bounded.
                    double x = signal.samples[c][i], y = 0.1 * x + memory[c][0];
                    memory[c][0] = 0.2 * x + memory[c][1] + 1.2 * y;
                    memory[c][1] = 0.1 * x - 0.5 * y;
                    signal.results[c][i] = float(y);
                }
            benchmark::ClobberMemory();
        }
    });
}
} // namespace

int main(int argc, char** argv)
{
    OxLibraryInitializeOnce();
    AddReference();
    Add("as it starts", [](Adapter&) {});
    for (auto [name, quality] : {std::pair("LP 12 moved, Normal", 0.5), {"LP 12 moved, Ultra", 1.0}})
        Add(name, [=](Adapter& plugin) {
            Set(plugin, "Filter 1 - Frequency range", 0.75);
            Set(plugin, "Filter 1 - Quality", quality);
        });
    // Type 10 as a position on a scale that ends at 97, about 0.103.
    auto setLP120 = [](Adapter& plugin) { Set(plugin, "Filter 1 - Type", 10 / 97.0); };
    Add("LP 120", setLP120);
    Add("LP 120, mono", setLP120, 1);
    for (auto [name, accuracy] : {std::pair("four pitches", 0.8), {"four pitches, accuracy 100%", 1.0}})
        Add(name, [=](Adapter& plugin) {
            for (OxLFO& modulator : plugin.Modulators) {
                Aim(modulator, {"Filter 1 - Frequency"}, OxLFOMode::Pitch);
                modulator.Pitch.Accuracy.Float.Value = accuracy;
            }
        });
    Add("up-sampling 4", [](Adapter& plugin) { SetUpsampling(plugin, 4, true); });
    Add("up-sampling 4, recursive", [](Adapter& plugin) { SetUpsampling(plugin, 4, false); });
    Add("up-sampling 16", [](Adapter& plugin) { SetUpsampling(plugin, 16, true); });
    Add("four oscillators on eight targets", [](Adapter& plugin) {
        // Four of the eight targets below belong to the second filter.
        Set(plugin, "Filter 2 - Filter 2", 1);
        for (OxLFO& modulator : plugin.Modulators)
            Aim(modulator,
                {"Filter 1 - Frequency", "Filter 1 - Resonance", "Filter 1 - Gain", "Filter 1 - Character",
                 "Filter 2 - Frequency", "Filter 2 - Resonance", "Filter 2 - Gain", "Filter 2 - Character"},
                OxLFOMode::Normal);
    });
    Add("oscillator on Full skew", [](Adapter& plugin) {
        Aim(plugin.Modulators[0], {"Shape - Transformations - Full skew"}, OxLFOMode::Normal);
    });
    benchmark::RegisterBenchmark("Instance/opened and closed", [](benchmark::State& state) {
        // Creation and deletion are inside the timed loop here, unlike in Add.
        for (auto _ : state) {
            OxAudioPlugin* plugin = CreatePluginObject();
            plugin->InitProcessing();
            delete plugin;
        }
    });
    // Kept in a variable so that the library is closed after the last benchmark and before main
    // returns.
    int result = RunWithRatios(argc, argv);
    OxLibraryDLLDeinitialize();
    return result;
}
