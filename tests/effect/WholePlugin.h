/*
 * Gives tests a whole plug-in to drive through its host adapter, with the library initialised
 * before each test and deinitialised after it. Create returns an instance ready for audio, and the
 * other helpers work on such an instance. A test has to release its instances before the fixture
 * is destroyed, which local pointers in the test body do.
 */
#pragma once

#include "core/Library.h"
#include "effect/TestEffect.h"
#include "hosts/PluginState.h"
#include "hosts/Product.h"
#include "korvanta/KorvantaAudioEffectPlugin.h"
#include "support/TemporaryFolder.h"
#include "support/Text.h"
#include "support/Variable.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <memory>
#include <string>

// The whole plug-in as hosts get it, for a user without any files.
class Plugin : public testing::Test {
protected:
    using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

    Plugin() { OxLibraryInitializeOnce(); }
    ~Plugin() override { OxLibraryDLLDeinitialize(); }

    static std::unique_ptr<Adapter> Create(int block = 512)
    {
        std::unique_ptr<Adapter> plugin(dynamic_cast<Adapter*>(CreatePluginObject()));
        plugin->SetSampleRate(48000);
        plugin->SetHostBlockSize(block);
        // Comes last, when the sample rate and block size are set.
        plugin->InitProcessing();
        return plugin;
    }

    static void Set(Adapter& plugin, const char* id, double position)
    {
        int index = plugin.FindParameterIndexByID(id);
        // Ends only this helper, so after an unknown ID the test goes on with a recorded failure.
        ASSERT_GE(index, 0) << id;
        plugin.SetParameter(index, position, false);
    }
    static double Get(Adapter& plugin, const char* id)
    {
        // ASSERT macros need a function that returns void, so nothing is checked here: the ID must
        // exist.
        return plugin.GetParameter(plugin.FindParameterIndexByID(id));
    }

    static Samples Run(Adapter& plugin, const Samples& input, int block = 512)
    {
        Samples outputs[2] = {Samples(input.size()), Samples(input.size())};
        // The last block may be shorter: 24000 samples make 46 blocks of 512 and one of 448.
        for (int start = 0; start < (int)input.size(); start += block) {
            float* in[OxAudioPlugin::MaxPointers] = {};
            float* out[OxAudioPlugin::MaxPointers] = {};
            for (int i = 0; i < 2; i++) {
                in[i] = const_cast<float*>(input.data()) + start;
                out[i] = outputs[i].data() + start;
            }
            plugin.ProcessBlock(in, out, std::min(block, (int)input.size() - start), true);
        }
        return outputs[0];
    }

    static std::string Save(Adapter& plugin)
    {
        // The explicit size keeps zero bytes inside the state, where a plain C string would end.
        OxByteBufferRef state = OxSavePluginState(plugin);
        return {state.GetChars(), (size_t)state.GetSize()};
    }

    // A modulator that sweeps the first filter over its whole range.
    static void Modulate(Adapter& plugin, int index, const char* target)
    {
        OxLFO& modulator = plugin.Modulators[index];
        modulator.GetFirstTarget().AssignParameter(plugin.FindParameterIndexByID(target), plugin);
        modulator.GetFirstTarget().ParameterEnabled = true;
        modulator.Enabled.Switch.Value = true;
        modulator.HiSpeed = true;
        modulator.Frequency.Float.Value = 1;
    }

    // The order of these members matters. They are constructed before the constructor's body
    // initialises the library and destroyed after the destructor's body, and the variables use the
    // folder's path.
    const TemporaryFolder temporary;
    const std::string& folder = temporary.path;
    const Variable variables[3] = {
        {"HOME", folder.c_str()}, {"XDG_DATA_HOME", folder.c_str()}, {"XDG_CONFIG_HOME", folder.c_str()}};
};
