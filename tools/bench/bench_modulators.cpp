/*
 * Registers three benchmarks for each setup: the plugin without modulators, the plugin with them,
 * and the modulators called directly. They share Rack, which builds a plugin, sets up both
 * filters, attaches the modulators that the setup asks for and then prepares processing. The
 * difference between the first two is thus the cost of modulation inside the plugin, while the
 * third shows the modulators by themselves.
 */
#include "Ratios.h"

#include "core/Library.h"
#include "hosts/Product.h"
#include "korvanta/KorvantaAudioEffectPlugin.h"

#include <cmath>

// Modulation beside what it moves, for half a thousand stereo samples. The reference of each is the effect
// alone, while its parameters stand still.

namespace {
constexpr int Length = 512, Cell = 32, Rate = 48000;

struct Setup {
    const char* name;
    int modulators, targets; // of each
    int mode = OxLFOMode::Normal;
    const char* target = nullptr; // else the parameters of both filters
};

// Has no destructor for the plugin: whoever makes a Rack deletes its plugin after the timed loop.
struct Rack {
    explicit Rack(const Setup& setup)
    {
        plugin->SetSampleRate(Rate);
        plugin->SetHostBlockSize(Length);
        for (const char* filter : {"Filter 1 - Filter 1", "Filter 2 - Filter 2"})
            plugin->SetParameter(plugin->FindParameterIndexByID(filter), 1, false);
        // Modulators are attached before InitProcessing, so that it sees the final setup.
        for (int i = 0; i < setup.modulators; i++)
            Aim(plugin->Modulators[i], setup);
        plugin->InitProcessing();
        for (int i = 0; i < Length; i++)
            samples[i] = std::sin(i * 0.1f);
    }

    void Aim(OxLFO& modulator, const Setup& setup)
    {
        static const char* const names[] = {"Frequency", "Resonance", "Gain", "Character"};
        modulator.Enabled.Switch.Value = modulator.HiSpeed = true;
        modulator.Mode = setup.mode;
        for (int i = 0; i < setup.targets; i++) {
            // The first four targets go to filter 1 and the next to filter 2: number 5 is "Filter
            // 2 - Resonance". More than 8 would repeat names. A target named in the setup replaces
            // this one.
            OxString name = OxString(i < 4 ? "Filter 1 - " : "Filter 2 - ") + names[i % 4];
            auto* target = new OxLFOParameter;
            target->AssignParameter(
                plugin->FindParameterIndexCompatible(setup.target ? OxString(setup.target) : name), *plugin);
            modulator.AddTarget(target);
        }
    }

    // Created before the constructor's body runs, which already relies on it.
    OxAudioEffectPluginToAudioPluginAdapter* plugin =
        dynamic_cast<OxAudioEffectPluginToAudioPluginAdapter*>(CreatePluginObject());
    float samples[Length], results[2][Length];
};

void AddSetup(const Setup& setup)
{
    std::string subject = setup.name;
    auto addWhole = [&](const char* name, Setup used) {
        benchmark::RegisterBenchmark((subject + name).c_str(), [=](benchmark::State& state) {
            Rack rack(used);
            for (auto _ : state) {
                float* inputs[OxAudioPlugin::MaxPointers] = {rack.samples, rack.samples};
                float* outputs[OxAudioPlugin::MaxPointers] = {rack.results[0], rack.results[1]};
                rack.plugin->ProcessBlock(inputs, outputs, Length, true);
            }
            delete rack.plugin;
        });
    };
    // Zero modulators skip the loop in Rack, but both filters are set as in the full setup.
    addWhole("/reference", {setup.name, 0, 0});
    addWhole("/with the effect", setup);
    benchmark::RegisterBenchmark((subject + "/alone").c_str(), [=](benchmark::State& state) {
        Rack rack(setup);
        float* inputs[2 * OxAudioPlugin::channelStride];
        // All pointers get the same samples, so whichever input a modulator reads holds a signal.
        std::fill(std::begin(inputs), std::end(inputs), (float*)rack.samples);
        // 512 samples in cells of 32 make 16 rounds, so four modulators take 64 calls. The
        // pointers don't advance, and each cell reads the same first samples.
        for (auto _ : state)
            for (int done = 0; done < Length; done += Cell)
                for (int i = 0; i < setup.modulators; i++)
                    rack.plugin->Modulators[i].ProcessBlock({*rack.plugin, inputs, 2, Cell, true, Cell});
        delete rack.plugin;
    });
}
} // namespace

int main(int argc, char** argv)
{
    OxLibraryInitializeOnce();
    AddSetup({"Four oscillators", 4, 8});
    AddSetup({"Four followers", 4, 8, OxLFOMode::Envelope});
    AddSetup({"Four envelopes", 4, 8, OxLFOMode::MIDIEnvelope});
    AddSetup({"Four random walks", 4, 8, OxLFOMode::Random});
    AddSetup({"One pitch", 1, 8, OxLFOMode::Pitch});
    AddSetup({"Four pitches", 4, 8, OxLFOMode::Pitch});
    // The shape setups name their one target instead of going through the filter parameters.
    AddSetup({"One shape", 1, 1, OxLFOMode::Normal, "Shape - Shape"});
    AddSetup({"One skewed shape", 1, 1, OxLFOMode::Normal, "Shape - Full skew"});
    int result = RunWithRatios(argc, argv);
    OxLibraryDLLDeinitialize();
    return result;
}
