/*
 * Loads presets or draws random settings in a whole plug-in, runs a sound through it and checks
 * level, peak, offset, decay or the path of a parameter. The fixture gives each test its own two
 * seconds of music, and Create a plug-in to play it through. Within a test mostly one plug-in
 * takes all settings in turn, so what one leaves behind meets the next. Tests that draw seed the
 * shared random generator first, which makes their draws repeatable.
 */
#include "core/File.h"
#include "core/Random.h"
#include "dsp/Vectors.h"
#include "effect/WholePlugin.h"

#include <random>

namespace {

double GetLevel(const Samples& sound)
{
    // The tiny addend keeps the logarithm finite: silence gives -400 dB.
    return 20 * std::log10(GetRMS(sound) + 1e-20);
}

// A chord under noise that reaches -6 dB, as a little of everything
Samples MakeMusic(int length)
{
    Samples music(length);
    // A fixed seed, so the limits below are always checked with the same noise.
    std::minstd_rand random(1);
    double noise = 0, peak = 0;
    for (int i = 0; i < length; i++) {
        // The generator's range of about 2^31 is brought to -1 to 1. Each step goes a twentieth of
        // the way there, which takes the highs from the noise.
        noise += 0.05 * (random() / 1073741824.0 - 1 - noise);
        // A sawtooth that falls from 1 to -1 in each period, so each tone brings many harmonics
        // for the filters to work on.
        for (double frequency : {55.0, 220.0, 277.2, 329.6})
            music[i] += float(0.25 * (1 - 2 * std::fmod(i * frequency / 48000, 1)));
        music[i] += (float)noise;
        peak = std::max(peak, std::abs((double)music[i]));
    }
    for (float& sample : music)
        sample *= float(0.5 / peak);
    return music;
}

struct FactoryPresets : Plugin {
    // Shared by the tests of whole presets and of filter presets: as loud as the input within 4
    // dB, no frame at full scale, and hardly an offset.
    void ExpectGoodLevel(Adapter& plugin)
    {
        Samples output = Run(plugin, music);
        EXPECT_NEAR(GetLevel(output), GetLevel(music), 4);
        double sum = 0;
        for (float sample : output) {
            // This ASSERT leaves just the helper, so the caller goes on with its next preset, and
            // the offset isn't checked.
            ASSERT_LT(std::abs(sample), 1);
            sum += sample;
        }
        EXPECT_LT(std::abs(sum / output.size()), 0.005);
    }

    Samples music = MakeMusic(96000);
};

} // namespace

TEST_F(FactoryPresets, SoundAtTheLevelOfTheInput)
{
    auto plugin = Create();
    // Line breaks stand around each name, so that the search finds whole names: "Room" isn't taken
    // for a part of "Diffuse Room".
    std::string names = "\n";
    int randomizer = 0;
    for (const OxXMLItem* preset : plugin->GetPresetElements()) {
        std::string name = Text(preset->GetAttribute("name")) + "\n";
        SCOPED_TRACE(name);
        EXPECT_EQ(names.find("\n" + name), std::string::npos);
        names += name;
        randomizer += preset->GetParent()->GetAttribute("Name") == "Randomizer";
        ASSERT_TRUE(plugin->Presets.LoadPreset(*preset, nullptr));
        ExpectGoodLevel(*plugin);
    }
    // The list starts with the plain setting, in front of all others.
    EXPECT_TRUE(names.starts_with("\nInit\n")) << names;
    EXPECT_GE(randomizer, 8);
}

TEST_F(FactoryPresets, OfFiltersSoundAtTheLevelOfTheInput)
{
    auto plugin = Create();
    const OxPluginParameterTable& table = plugin->GetEffect()->parameters;
    // The manager hangs on the first parameter of filter 1 and loads settings for that filter.
    OxPresetManagerBase& presets = *table.Descriptors[ZarvexAudioEffectPlugin::FirstFilter].PresetManager;
    ASSERT_GE(presets.GetPresetCount(), 12);
    for (int i = 0; i < presets.GetPresetCount(); i++) {
        SCOPED_TRACE(i);
        ASSERT_TRUE(presets.LoadPresetByIndex(nullptr, i));
        ExpectGoodLevel(*plugin);
    }
}

// Until the user stores one, the presets are those of the factory; they stay when he does.
TEST_F(FactoryPresets, AreTheUsersFirstOnes)
{
    auto plugin = Create();
    int count = plugin->Presets.GetPresetCount();
    EXPECT_EQ(count, plugin->GetPresetElements().GetCount());
    double before = Get(*plugin, "Filter 1 - Frequency");
    EXPECT_TRUE(plugin->Presets.LoadPresetByOffset(nullptr, 1));
    EXPECT_NE(Get(*plugin, "Filter 1 - Frequency"), before);
    OxString path = plugin->Presets.GetPresetFilePath();
    // Looking at the presets and loading them must not write a file; the first AddPreset below
    // does.
    EXPECT_FALSE(OxFile::Exists(path));

    plugin->Presets.AddPreset();
    EXPECT_TRUE(OxFile::Exists(path));
    EXPECT_EQ(plugin->Presets.GetPresetCount(), count + 1);
    // A new plug-in reads them again and finds the factory's ones and the new one, so the file
    // holds both.
    EXPECT_EQ(Create()->GetPresetElements().GetCount(), count + 1);
}

// Chance mixes anything, but hardly ever something that can't be used.
TEST_F(FactoryPresets, MixWell)
{
    auto plugin = Create();
    OxGetRandom() = OxRandomState(1);
    int good = 0;
    for (int i = 0; i < 50; i++) {
        ASSERT_GE(plugin->Presets.RandomizeUsingPresets(), 8);
        // Twice the tolerance of the presets themselves, as a mixture may stray further; five of
        // fifty may miss even that.
        good += std::abs(GetLevel(Run(*plugin, music)) - GetLevel(music)) < 8;
    }
    EXPECT_GE(good, 45);
}

// Whatever chance draws is heard, hurts nobody and ends.
TEST_F(FactoryPresets, RandomSettingsAreSafe)
{
    auto plugin = Create();
    // The cast to a reference throws if the plug-in is of another class, rather than giving null.
    auto& whole = dynamic_cast<OxKorvantaAudioEffectPlugin&>(*plugin);
    OxPresetManagerBase& filters =
        *plugin->GetEffect()->parameters.Descriptors[ZarvexAudioEffectPlugin::FirstFilter].PresetManager;
    Set(*plugin, "Filter 1 - Gain", 1); // which a low-pass doesn't use, but others do
    // Presets that carry the full gain, for the mixing below to combine with types that use it.
    for (int i = 0; i < 12; i++)
        filters.AddPreset();
    auto drawLongEcho = [&](Adapter& drawn) {
        int type = drawn.FindParameterIndexByID("Filter 1 - Type");
        // Parameters take values from 0 to 1 here, so the name is parsed into one instead of using
        // an index.
        drawn.SetParameter(type, drawn.ParseParameterValueName(type, "Comb 1"), false);
        Set(drawn, "Filter 1 - Frequency", 0);
        Set(drawn, "Filter 1 - Character", OxGetRandom().Next() & 1); // at 1 it hardly ends
    };
    struct {
        std::function<void()> draw;
        // Whether the plug-in's Gain has to be exactly the same after the draw. The others may
        // change it.
        bool keepsGain;
    } const draws[] = {
        {[&] { whole.RandomizeSettings(1, true); }, false},
        {[&] { whole.RandomizeSettings(1, false); }, false},
        {[&] { whole.RandomizeSettings(0.1, false); }, true},
        {[&] { filters.RandomizeUsingPresets(); }, true},
        {[&] { plugin->DrawSettings(drawLongEcho); }, false},
    };
    Samples sound = music;
    for (float& sample : sound)
        sample *= 0.4f; // peaks of -14 dB
    // Three seconds of silence after the music, in which echoes have to fade.
    sound.resize(sound.size() + 3 * 48000);
    OxGetRandom() = OxRandomState(1);
    for (int i = 0; i < 100; i++) {
        // Each kind has its turn twenty times, and starts from what the draw before left.
        const auto& [draw, keepsGain] = draws[i % std::size(draws)];
        double gain = Get(*plugin, "Gain");
        draw();
        EXPECT_TRUE(!keepsGain || Get(*plugin, "Gain") == gain) << i;
        plugin->InitProcessing(); // modulators start where they did when it was tried
        Samples output = Run(*plugin, sound);
        for (float sample : output)
            ASSERT_LT(std::abs(sample), 1.4) << i;
        // The part with music must be heard, and the last tenth of a second of the silence must be
        // quiet again.
        EXPECT_GT(GetLevel(Samples(output.begin(), output.begin() + 96000)), -50) << i;
        EXPECT_LT(GetLevel(Samples(output.end() - 4800, output.end())), -50) << i;
    }
}

// A resonance is found wherever it lies.
TEST_F(FactoryPresets, RandomResonancesAreSafe)
{
    Samples sweep(480000);
    double phase = 0;
    for (int i = 0; i < (int)sweep.size(); i++) {
        // From 20 Hz up to 20 kHz in ten seconds, about one second per octave. The phase is summed
        // up because the frequency moves; multiplying it by the time would sweep too far.
        phase += 2 * M_PI * 20 * std::pow(1000, i / 480000.0) / 48000;
        sweep[i] = 0.2f * (float)std::sin(phase);
    }
    for (double frequency : {0.2, 0.5, 0.7, 0.9}) {
        auto plugin = Create();
        plugin->DrawSettings([&](Adapter& drawn) {
            Set(drawn, "Filter 1 - Frequency", frequency);
            Set(drawn, "Filter 1 - Resonance", 0.8);
        });
        // Whatever tames the resonance must leave the drawn frequency alone.
        EXPECT_NEAR(Get(*plugin, "Filter 1 - Frequency"), frequency, 1e-6);
        Samples output = Run(*plugin, sweep);
        double peak = *std::max_element(output.begin(), output.end());
        EXPECT_LT(peak, 1.4) << frequency;
        // Silence would pass the limit above, so something has to be left.
        EXPECT_GT(peak, 0.1) << frequency;
    }
}

// Chance hardly ever chooses a modulator that can't be heard.
TEST_F(FactoryPresets, OfModulatorsMove)
{
    auto plugin = Create();
    OxLFO& modulator = plugin->Modulators[0];
    ASSERT_GE(modulator.Presets.GetPresetCount(), 12);
    Modulate(*plugin, 0, "Filter 1 - Frequency");
    int frequency = plugin->FindParameterIndexByID("Filter 1 - Frequency");
    for (int i = 0; i < modulator.Presets.GetPresetCount(); i++) {
        modulator.Presets.LoadPresetByIndex(nullptr, i);
        // Starts with the ends turned round, so that the first value read replaces both.
        double lowest = 1, highest = 0;
        for (int part = 0; part < 100; part++) { // four seconds, with a pause in each
            // 25 parts of 40 ms are a second: 12 with music, then 13 silent, so modulators that
            // follow the sound have something to follow.
            Run(*plugin, part % 25 < 12 ? Samples(music.begin(), music.begin() + 1920) : Samples(1920));
            lowest = std::min(lowest, plugin->GetParameter(frequency));
            highest = std::max(highest, plugin->GetParameter(frequency));
        }
        EXPECT_GT(highest - lowest, 0.2) << i;
    }
}

// Neither the filters' new start nor what echoes of it may click.
TEST_F(FactoryPresets, ChangeWithoutAClick)
{
    auto plugin = Create();
    // Twenty whole periods of 480 frames, so the second run joins the first without a step.
    Samples sine = MakeSine(100, 9600, 0.4f);
    for (int upsampling : {1, 4}) {
        plugin->SetUpsamplingFactor(upsampling);
        for (const char* name : {"Gentle Low-Pass", "Tuned Strings", "Diffuse Room", "High-Pass Riser"}) {
            // Plays the preset that was loaded before, so each change is from one preset to
            // another, with its echoes still inside.
            Samples output = Run(*plugin, sine);
            for (const OxXMLItem* preset : plugin->GetPresetElements())
                if (preset->GetAttribute("name") == name)
                    plugin->Presets.LoadPreset(*preset, nullptr);
            std::ranges::copy(Run(*plugin, sine), std::back_inserter(output));
            EXPECT_LT(GetClick(output, 100, 9600, 0.4), -35) << name << " " << upsampling;
        }
    }
}

// It closes at each kick, and opens in between although the bass plays on.
TEST_F(FactoryPresets, DuckInAnyMix)
{
    struct Mix {
        double peak, frequency, decay, bass; // dB, Hz, 1/s, Hz
    };
    std::vector<Mix> mixes;
    // 2 * 2 * 2 * 3 = 24 mixes. The peaks lie 12 dB apart but must pass the same limits, so the
    // ducking can't hang on one fixed level.
    for (double peak : {-16.0, -4.0})
        for (double frequency : {50.0, 60.0})
            for (double decay : {18.2, 10.0}) // 60 dB in 380 and 690 ms
                for (double bass : {0.0, 73.4, 98.0})
                    mixes.push_back({peak, frequency, decay, bass});
    for (const Mix& mix : mixes) {
        Samples sound(72000);
        double kick = 0;
        for (int i = 0; i < (int)sound.size(); i++) {
            double time = i % 24000 / 48000.0;
            // The phase in periods starts again at 0 with each kick, every half second. The pitch
            // falls from 150 Hz above the mix's frequency down to it.
            kick = time == 0 ? 0 : kick + (mix.frequency + 150 * std::exp(-40 * time)) / 48000;
            // A bass of 0 Hz stands for none; the formula would give a constant 0.3 instead.
            double bass = mix.bass ? 0.3 * (1 - 2 * std::fmod(i * mix.bass / 48000, 1)) : 0;
            sound[i] = float(std::sin(2 * M_PI * kick) * std::exp(-mix.decay * time) + bass);
        }
        // Measured over kick and bass together, so the loudest frame of the mix gets the wanted
        // peak, 0.63 for -4 dB.
        float level = float(std::pow(10, mix.peak / 20) / OxPeakOfVector(sound.data(), (int)sound.size()));
        for (float& sample : sound)
            sample *= level;
        auto plugin = Create();
        for (const OxXMLItem* preset : plugin->GetPresetElements())
            if (preset->GetAttribute("name") == "Kick Ducker")
                plugin->Presets.LoadPreset(*preset, nullptr);
        double lowest = 1, highest = 0;
        // In steps of 10 ms, because the frequency can be read just between runs and has to be
        // caught at its lowest.
        for (int start = 0; start < (int)sound.size(); start += 480) {
            Run(*plugin, Samples(sound.begin() + start, sound.begin() + start + 480));
            // Two kicks pass first, so that the preset can adapt to the mix.
            if (start < 48000) // of the third kick
                continue;
            lowest = std::min(lowest, Get(*plugin, "Filter 1 - Frequency"));
            highest = std::max(highest, Get(*plugin, "Filter 1 - Frequency"));
        }
        SCOPED_TRACE(testing::Message() << mix.peak << " dB, " << mix.frequency << " Hz, " << mix.bass);
        EXPECT_LT(lowest, 0.62);  // 1.5 kHz
        EXPECT_GT(highest, 0.87); // 8 kHz
    }
}
