/*
 * Runs whole plug-ins without a host and checks what a host or listener would notice: parameter
 * names and texts, sound that does not depend on block sizes, changes without clicks, saved
 * states, presets, slots and MIDI. Most tests create one or more plug-ins, set parameters by name,
 * send samples through Run and compare outputs or saved states. Files such as presets are written
 * into the fixture's folder before the plug-in that is to find them is created. Exact comparisons
 * are meant as such, while tolerances mark where rounding or smoothing is allowed.
 */
#include "core/Thread.h"
#include "effect/WholePlugin.h"
#include "hosts/HostTime.h"
#include "hosts/HostedEditor.h"
#include "support/Allocations.h"

#include <fstream>
#include <thread>

// Projects store parameters by number, documents by name.
TEST_F(Plugin, HasTheParametersThatProjectsKnow)
{
    auto plugin = Create();
    ASSERT_EQ(plugin->GetParameterCount(), 1055);
    std::string names;
    // An FNV-1a hash over all names in their order. The line break after each name keeps "ab", "c"
    // apart from "a", "bc". Renaming, moving or inserting a parameter changes it, and the failure
    // then prints the whole numbered list for comparison.
    uint32_t hash = 2166136261u;
    for (int i = 0; i < plugin->GetParameterCount(); i++) {
        for (char c : Text(plugin->GetParameterID(i)) + "\n")
            hash = (hash ^ (uint8_t)c) * 16777619u;
        names += std::to_string(i) + " " + Text(plugin->GetParameterID(i)) + "\n";
    }
    EXPECT_EQ(hash, 130995228u) << names;
}

// What a host shows can be typed into it, and names the same value.
TEST_F(Plugin, ReadsEveryTextThatItShows)
{
    auto plugin = Create();
    for (int i = 0; i < plugin->GetParameterCount(); i++)
        for (double position : {plugin->GetParameterDefaultValue(i), 0.0, 0.3, 0.5, 0.8, 1.0}) {
            OxString shown = plugin->GetParameterValueNameFrom01(i, position);
            double read = plugin->ParseParameterValueName(i, shown);
            // Compares texts, not positions: a text is rounded, so several positions may share it,
            // and reading it need not return the position it came from.
            EXPECT_EQ(Text(plugin->GetParameterValueNameFrom01(i, read)), Text(shown))
                << Text(plugin->GetParameterID(i));
        }
    EXPECT_TRUE(std::isnan(plugin->ParseParameterValueName(0, "none")));
}

// Modulation moves and switches at the same samples whatever blocks a host sends.
TEST_F(Plugin, SoundsTheSameInAnyBlocks)
{
    // The same input goes through in blocks of several sizes, of which 512 comes first and is the
    // reference. 441 and 37 don't divide the 24000 samples, so their last block is shorter, and 1
    // makes every sample a block of its own.
    Samples input = MakeNoise(24000, 0.3);
    for (const char* switched :
         {"Follower - Follower", "Filter 1 - Filter 1", "LFO 1 - Follower - Level min"}) {
        Samples reference;
        for (int block : {512, 24000, 441, 37, 1}) {
            auto plugin = Create(block);
            Modulate(*plugin, 0, "Filter 1 - Frequency");
            Modulate(*plugin, 1, "Shape - Full skew");
            Modulate(*plugin, 2, "LFO - Invert");
            Modulate(*plugin, 3, switched);
            plugin->Modulators[3].Frequency.Float.Value = 0.7; // 5 Hz
            plugin->Modulators[0].Mode = OxLFOMode::Envelope;
            Set(*plugin, "Filter 1 - Frequency range", 0.7);
            Set(*plugin, "Follower - Depth", 0.5);
            Samples output = Run(*plugin, input, block);
            if (reference.empty())
                reference = output;
            EXPECT_TRUE(output == reference) << switched << " " << block;
        }
        // Silence would be equal in all blocks too, so the reference has to contain sound.
        EXPECT_GT(GetRMS(reference), 0.001);
    }
}

// What the host moves steadily is heard so, though it tells of it only once a block.
TEST_F(Plugin, GlidesThroughBlocksToWhatTheHostAutomates)
{
    constexpr int Length = 48000, Start = 8192;
    Samples tone = MakeSine(3000, Length);
    for (const char* lane : {"Filter 1 - Frequency", "Synchronization - Phase", "LFO 1 - Value",
                             "LFO 1 - Parameter 2 Value", "LFO 1 - Automated value"}) {
        Samples expected;
        for (int block : {480, 1000, 4096}) {
            auto plugin = Create(block);
            OxLFO& modulator = plugin->Modulators[0];
            modulator.AddTarget(new OxLFOParameter);
            modulator.Targets[1]->AssignParameter(plugin->FindParameterIndexByID("Dry/wet"), *plugin);
            modulator.AutomationR = true;
            Modulate(*plugin, 0, "Gain");
            Set(*plugin, "Filter 1 - Frequency range", 0.6);
            Set(*plugin, "Synchronization - Synchronization", 1);
            plugin->Tempo = 120;
            Samples output;
            for (int start = 0; start + block <= Length; start += block) {
                // At 120 beats a minute and 48000 samples a second, one beat lasts 24000 samples.
                plugin->Position = start / 24000.0;
                // The value is the one for the end of the block, towards which the plug-in glides.
                // With blocks of 480 the first value is 0.402, with 4096 it is about 0.417, yet
                // both lie on the same line from 0.4 to 0.6.
                Set(*plugin, lane, 0.4 + 0.2 * (start + block) / Length);
                Samples part = Run(*plugin, {tone.begin() + start, tone.begin() + start + block}, block);
                output.insert(output.end(), part.begin(), part.end());
            }
            if (expected.empty())
                expected = output;
            // The first 8192 samples, two of the longest blocks, are left out: at the start there
            // is no earlier value on the line to glide from, so the sizes may differ there.
            EXPECT_LT(MaxDifference(output, expected, Start), 4e-4) << lane << " " << block;
        }
    }
}

// Notes don't wait for the end of a long block as automation does.
TEST_F(Plugin, FollowsNotesAtOnceWhileAModulatorRuns)
{
    constexpr int Length = 8192;
    Samples input = MakeNoise(Length, 0.3), expected;
    for (int block : {512, Length}) {
        auto plugin = Create(block);
        OxXMLItem settings;
        // Saves the settings, adds an enabled MIDIFollow1 to them and loads the result, so that
        // this feature is switched on the way a saved state would do it.
        plugin->StoreSettings({true, settings});
        settings.AddSubItem("MIDIFollow1").SetAttribute("Enabled", 1);
        plugin->StoreSettings({false, settings});
        OxNoteController* controller = plugin->Controllers.NoteControllers;
        for (const char* parameter : {"Filter 1 - Resonance", "LFO 1 - Range"}) {
            controller->ParameterIndex = plugin->FindParameterIndexByID(parameter);
            (controller++)->Enabled.Switch.Value = true;
        }
        plugin->Controllers.NoteControllersEnabled = true;
        Modulate(*plugin, 0, "Dry/wet");
        // The modulator is already running when the note arrives.
        Run(*plugin, input, block);
        const uint8_t note[] = {0x90, 90, 100, 0};
        plugin->ProcessMIDIEvent(0, note);
        Samples output = Run(*plugin, input, block);
        if (expected.empty())
            expected = output;
        // If the note's values were reached by a glide across the block, it would take 8192
        // samples in one case and 512 in the other, and the outputs would differ.
        EXPECT_TRUE(output == expected) << block;
    }
}

TEST_F(Plugin, LoadsAutomaticGainWithoutAClick)
{
    Samples sine = MakeSine(200, 24000); // whole periods
    auto plugin = Create();
    plugin->SetGainCompensation(true);
    std::string state = Save(*plugin);
    // The state has the compensation on, but the first run plays without it. Loading between the
    // two runs therefore changes the gain in the middle of the sound.
    plugin->SetGainCompensation(false);
    Samples output = Run(*plugin, sine);
    OxLoadPluginState(*plugin, state.data(), (int)state.size());
    // 200 Hz has a period of 240 samples, and 24000 is 100 of them. The second run thus continues
    // the wave, and a click can only come from the load.
    std::ranges::copy(Run(*plugin, sine), std::back_inserter(output));
    EXPECT_LT(GetClick(output, 200, 23999, 0.5), -50);
}

TEST_F(Plugin, RaisesTheUpsamplingWithoutAClickWhileBypassed)
{
    // 12060 is 50 periods of 240 samples and a quarter of one. At a crest a dropout or a shift in
    // level shows most.
    constexpr int Change = 12060; // at a crest
    Samples sine = MakeSine(200, 24000), later(sine.begin() + Change, sine.end());
    auto plugin = Create();
    plugin->SetBypass(true);
    Samples output = Run(*plugin, Samples(sine.begin(), sine.begin() + Change));
    plugin->SetUpsamplingFactor(4);
    std::ranges::copy(Run(*plugin, later), std::back_inserter(output));
    EXPECT_LT(GetClick(output, 200, Change, 0.5), -60);
}

TEST_F(Plugin, RendersTheSameEachTime)
{
    Samples input = MakeSine(220, 24000);
    for (int mode : {OxLFOMode::Normal, OxLFOMode::Envelope, OxLFOMode::Random, OxLFOMode::Pitch}) {
        auto plugin = Create();
        Modulate(*plugin, 0, "Filter 1 - Frequency");
        Modulate(*plugin, 1, "Filter 1 - Type");
        plugin->Modulators[0].Mode = mode;
        Samples outputs[2];
        // Both passes use the same plug-in, so InitProcessing and Restart have to bring back every
        // phase, filter state and random sequence. In the Random mode the second pass would differ
        // if the sequence just went on.
        for (Samples& output : outputs) {
            plugin->InitProcessing();
            plugin->Restart();
            output = Run(*plugin, input);
        }
        EXPECT_TRUE(outputs[0] == outputs[1]) << mode;
    }
}

TEST_F(Plugin, PlaysTheSameWhereverTheLastPlayEnded)
{
    constexpr int Beat = 24000;
    Samples input = MakeNoise(2 * Beat);
    for (double start : {0.0, -0.5}) { // the second with a count-in
        Samples outputs[2];
        for (int play : {0, 1}) {
            // Each play gets a new plug-in, so the two differ only in where the host's previous
            // play ended, at 0 or at 8.
            auto plugin = Create(2 * Beat);
            Modulate(*plugin, 0, "Filter 1 - Frequency");
            plugin->Modulators[0].HostSync.Enabled = true;
            OxHostTime time;
            time.lastPosition = 8 * play;
            plugin->Position = start;
            time.SetPlaying(*plugin, true, true);
            outputs[play] = Run(*plugin, input, 2 * Beat);
        }
        EXPECT_TRUE(outputs[0] == outputs[1]) << start;
    }
}

TEST_F(Plugin, SavesWhatItWasAndSoundsLikeIt)
{
    auto original = Create();
    Modulate(*original, 0, "Filter 1 - Frequency");
    Modulate(*original, 3, "Filter 1 - Resonance");
    Set(*original, "Filter 1 - Type", 0.2);
    Set(*original, "MIDI controllers - Controller 3 Enabled", 1);
    original->MultiParameters[1].GetFirstTarget().ParameterEnabled = true;
    original->MultiParameters[1].Name = "Colour";
    original->PresetController.Enabled = true;
    original->SetBypass(false);
    std::string state = Save(*original);

    auto copy = Create();
    OxLoadPluginState(*copy, state.data(), (int)state.size());
    EXPECT_TRUE(copy->Modulators[0].IsActive());
    EXPECT_FALSE(copy->Modulators[1].IsActive());
    EXPECT_EQ(Text(copy->MultiParameters[1].Name), "Colour");
    EXPECT_EQ(Save(*copy), state);
    // The original loads its own state as well, so that both plug-ins start the run from a fresh
    // load. The outputs have to be equal to the last bit.
    OxLoadPluginState(*original, state.data(), (int)state.size());
    Samples input = MakeSine(1000, 20000);
    EXPECT_EQ(Run(*copy, input), Run(*original, input));
}

// Hosts compare all of them, also those that have no effect at the time.
TEST_F(Plugin, RestoresEveryParameter)
{
    auto original = Create(), copy = Create();
    // A fixed seed gives the same values in each run, so a failure can be repeated.
    OxRandomState random(7);
    for (int i = 0; i < original->GetParameterCount(); i++)
        original->SetParameter(i, random.Next() / 65535.0, false);
    std::string state = Save(*original);
    OxLoadPluginState(*copy, state.data(), (int)state.size());
    for (int i = 0; i < original->GetParameterCount(); i++)
        EXPECT_NEAR(copy->GetParameter(i), original->GetParameter(i), 1e-3)
            << Text(original->GetParameterID(i));
    // Stricter than the tolerance above: saving the copy has to give the very same text.
    EXPECT_EQ(Save(*copy), state);
}

// A state without a word about modulation ends it.
TEST_F(Plugin, ResetsWhatAStateLacks)
{
    auto plugin = Create();
    Modulate(*plugin, 2, "Gain");
    plugin->Controllers.ControllersEnabled = true;
    OxXMLItem empty("settings");
    // The first argument chooses the direction: false loads from the item, true stores into it.
    OxStoreContext context(false, empty);
    plugin->Store(context);
    EXPECT_FALSE(plugin->Modulators[2].IsActive());
    EXPECT_FALSE(plugin->Controllers.ControllersEnabled);
    OxXMLItem saved("settings");
    OxStoreContext saving(true, saved);
    plugin->Store(saving);
    EXPECT_EQ(saved.GetAttribute("Version").ToInt32(), 0x50300);
    EXPECT_FALSE(saved.HasAttribute("MaxLFOBlockSize"));
}

TEST_F(Plugin, AllocatesNothingWhileItPlays)
{
    auto plugin = Create();
    for (int mode = 0; mode < 4; mode++) {
        Modulate(*plugin, mode, mode % 2 ? "Filter 1 - Frequency" : "LFO 1 - Shape - Shape");
        plugin->Modulators[mode].Mode = mode + 1;
    }
    for (OxController& controller : plugin->Controllers.Controllers)
        controller.Enabled.Switch.Value = true;
    plugin->Controllers.ControllersEnabled = true;
    // Prepares the processing before the count begins, so that memory taken here does not matter.
    plugin->InitProcessing();
    Samples input = MakeSine(440, 48000);
    // The input exists already, so what remains are the four vectors of each Run. With two runs
    // the limit is 8, and a single allocation per block would exceed it by far.
    int before = GetAllocationCount(), created = 4; // the vectors of a Run
    const uint8_t note[] = {0x90, 60, 100, 0}, controller[] = {0xB0, 1, 64, 0};
    plugin->ProcessMIDIEvent(0, note);
    plugin->ProcessMIDIEvent(0, controller);
    Run(*plugin, input);
    for (int i = 0; i < plugin->GetParameterCount(); i++) // the next block glides there
        plugin->SetParameter(i, 0.6, false);
    Run(*plugin, input);
    EXPECT_LE(GetAllocationCount() - before, 2 * created);
}

TEST_F(Plugin, ModulatorsTakeOverWithoutAClick)
{
    constexpr int Change = 12288, Length = Change + 9600;
    Samples input = MakeSine(500, Length, 0.25f);
    for (int block : {32, 512}) {
        auto plugin = Create();
        Modulate(*plugin, 0, "Filter 1 - Frequency");
        // So slow that the modulator practically stands still. What is heard is the change at the
        // moment when it takes over.
        plugin->Modulators[0].Frequency.Float.Value = 0.001;
        plugin->Modulators[0].GetFirstTarget().Value.Float.Value = 0.25;
        Set(*plugin, "LFO 1 - Enabled", 0);
        Samples output = Run(*plugin, Samples(input.begin(), input.begin() + Change), block);
        Set(*plugin, "LFO 1 - Enabled", 1);
        Samples changed = Run(*plugin, Samples(input.begin() + Change, input.end()), block);
        output.insert(output.end(), changed.begin(), changed.end());
        EXPECT_LT(GetClick(output, 500, Change), -45);
        // Shows that the modulator did take over. A sine of amplitude 0.25 has an RMS of about
        // 0.18, so less than 0.1 means that the filter now holds it back. The first 4800 samples
        // are left out to let it settle.
        EXPECT_LT(GetRMS(changed, 4800), 0.1);
    }
}

TEST_F(Plugin, FollowsMIDIControllers)
{
    auto plugin = Create();
    plugin->AssignFreeController("Filter 1 - Resonance");
    // A controller message for controller 1 with 127, the largest value, so the parameter has to
    // reach 1.
    const uint8_t half[] = {0xB3, 1, 127, 0};
    plugin->ProcessMIDIEvent(0, half);
    EXPECT_NEAR(Get(*plugin, "Filter 1 - Resonance"), 1, 1e-9);
    plugin->Controllers.ControllersEnabled = false;
    const uint8_t low[] = {0xB3, 1, 0, 0};
    plugin->ProcessMIDIEvent(0, low);
    // With the controllers switched off, the 0 must be ignored and the earlier 1 has to stay.
    EXPECT_NEAR(Get(*plugin, "Filter 1 - Resonance"), 1, 1e-9);
}

// The upper third of a parameter's way asks for the next preset, once.
TEST_F(Plugin, GoesThroughPresetsByAutomation)
{
    std::filesystem::create_directories(folder + "/Korvanta");
    std::ofstream(folder + "/Korvanta/Zarvexpresets.xml")
        << "<Zarvexpresets><preset name='A'/><preset name='B' MaxLFOBlockSize='32'/><preset "
           "name='C'/></Zarvexpresets>";
    auto plugin = Create();
    Samples silence(512);
    // Sets the trigger, runs one block and waits up to 30 seconds for the preset, since it may be
    // loaded outside the processing. If the preset is current already, there is no wait, and
    // FinishPresetStep has to tell that no step is pending.
    auto expect = [&](double position, int preset) {
        Set(*plugin, "Preset trigger - next", position);
        Run(*plugin, silence);
        for (int wait = 0; wait < 3000 && plugin->Presets.currentPreset != preset; wait++)
            OxSleep(10);
        EXPECT_FALSE(plugin->FinishPresetStep()); // no other one is to come
        EXPECT_EQ(plugin->Presets.currentPreset, preset) << position;
    };
    // 0.5 is below the upper third and does nothing. 0.7 enters it and asks for preset 1, and 0.9
    // is still the same visit. Only after leaving with 0.1 does 0.8 ask again.
    expect(0.5, 0);
    expect(0.7, 1);
    expect(0.9, 1);
    expect(0.1, 1);
    expect(0.8, 2);
    plugin->SetEditorOpen(true); // some hosts only hide it, and serve it no longer
    expect(0.1, 2);
    // After the last of the three presets the first one follows.
    expect(0.8, 0);
}

TEST_F(Plugin, StartsWithTheDefaultSettingsInAllSlots)
{
    constexpr const char* Drive = "Filter 1 - Drive";
    auto plugin = Create();
    Set(*plugin, Drive, 0.25);
    plugin->SetDefaultSettingsToCurrent();
    auto other = Create();
    EXPECT_EQ(Get(*other, Drive), 0.25);
    // Goes to the slot that was not live at the start, which must have been filled with the same
    // default.
    dynamic_cast<OxKorvantaAudioEffectPlugin&>(*other).SwitchBack();
    EXPECT_EQ(Get(*other, Drive), 0.25);
}

TEST_F(Plugin, SwitchesBetweenSlots)
{
    auto plugin = Create();
    auto& korvanta = dynamic_cast<OxKorvantaAudioEffectPlugin&>(*plugin);
    constexpr const char* Drive = "Filter 1 - Drive";
    Set(*plugin, Drive, 0.25);
    korvanta.SwitchBack();
    EXPECT_EQ(Get(*plugin, Drive), 0); // as the plug-in started
    // The first slot now holds 0.25 and the second 0.75, with the second live. The later checks
    // rely on these two values.
    Set(*plugin, Drive, 0.75);
    std::string state = Save(*plugin);

    auto copy = Create();
    OxLoadPluginState(*copy, state.data(), (int)state.size());
    EXPECT_EQ(Get(*copy, Drive), 0.75);
    // Slots are saved with the state, so the copy has to return to the same 0.25 as the original.
    for (auto* each : {plugin.get(), copy.get()})
        dynamic_cast<OxKorvantaAudioEffectPlugin*>(each)->SwitchBack();
    EXPECT_EQ(Get(*plugin, Drive), 0.25);
    EXPECT_EQ(Get(*copy, Drive), 0.25); // though it knows of no slot before

    korvanta.ProcessProgramChange(0, 0, 0, 8); // the first slot, which is live
    EXPECT_FALSE(korvanta.FinishPresetStep());
    std::thread renderer;
    {
        // While this is held, the renderer has to wait in FinishPresetStep. After 50 ms the old
        // value must therefore still be there. The end of the block releases it, and the join
        // comes after that because the thread could not finish before.
        OxEditorAccess windowsHeld; // they may be showing what a load replaces
        korvanta.ProcessProgramChange(0, 0, 0, 9);
        renderer = std::thread([&] { EXPECT_TRUE(korvanta.FinishPresetStep()); });
        OxSleep(50);
        EXPECT_EQ(Get(*plugin, Drive), 0.25);
    }
    renderer.join();
    EXPECT_EQ(Get(*plugin, Drive), 0.75);
    // Back in the first slot with 0.25. The random settings below belong to this one, and undoing
    // them from the second slot must have no effect there.
    korvanta.SwitchBack();

    std::string before = Save(*plugin);
    korvanta.RandomizeSettings(1, false);
    korvanta.SwitchBack();
    korvanta.UndoRandomSettings(); // nothing in another slot
    EXPECT_EQ(Get(*plugin, Drive), 0.75);
    korvanta.SwitchBack();
    EXPECT_NE(Save(*plugin), before);
    korvanta.UndoRandomSettings();
    EXPECT_EQ(Save(*plugin), before);
    Set(*plugin, Drive, 0.5);
    korvanta.UndoRandomSettings(); // nothing the second time
    EXPECT_EQ(Get(*plugin, Drive), 0.5);
}

TEST_F(Plugin, RefusesImpossibleSettings)
{
    auto plugin = Create();
    OxXMLItem settings("settings");
    // Far below what any of these could mean. Each has to be brought to a usable value, so that
    // the plug-in still passes sound: the upsampling becomes 1 and the preset index is stored as
    // 0.
    for (const char* name : {"PresetIndex", "upsampling", "MaxLFOBlockSize"})
        settings.SetAttribute(name, "-99999");
    OxStoreContext context(false, settings);
    plugin->Store(context);
    EXPECT_EQ(plugin->GetUpsamplingFactor(), 1);
    Samples input = MakeSine(440, 4800);
    EXPECT_GT(GetRMS(Run(*plugin, input)), 0.1);
    OxXMLItem saved("settings");
    OxStoreContext saving(true, saved);
    plugin->Store(saving);
    EXPECT_EQ(saved.GetAttribute("PresetIndex"), "0");
}

// Settings that come with the product: the plug-in starts with the first of them.
TEST_F(Plugin, StartsWithTheFirstActivePreset)
{
    {
        // This plug-in only produces the file and is gone before the next one, which has to find
        // it, is created.
        auto plugin = Create();
        Set(*plugin, "Filter 1 - Resonance", 0.25);
        plugin->MultiParameters[2].Name = "Colour";
        OxXMLItem settings("settings"), root("presets");
        plugin->StoreSettings({true, settings});
        root.SetAttribute("NamePrefix", "My ");
        // The first entry holds the saved settings, the second only a name. Loading the second is
        // how the end of the test gets a preset without content.
        root.AppendSubItem("preset").SetXMLAsPayload(settings, true);
        root.AppendSubItem("preset").SetAttribute("Name", "broken");
        root.SaveToFile(OxString::FromChars((folder + "/Korvanta/Zarvexpresets.active").c_str()));
    }
    auto plugin = Create();
    ASSERT_EQ(plugin->ActivePresets.Entries.GetCount(), 2);
    // The prefix is put before the entry's own name.
    EXPECT_EQ(Text(plugin->ActivePresets.Entries[1].name), "My broken");
    EXPECT_FALSE(plugin->ActivePresets.Edit);
    EXPECT_NEAR(Get(*plugin, "Filter 1 - Resonance"), 0.25, 1e-9);
    // The third multi-parameter was renamed to "Colour", but controllers refer to it by its fixed
    // name, not by the one a user gave it.
    EXPECT_EQ(Text(plugin->Controllers.Controllers[1].ParameterName), "MultiParameter 3");

    plugin->ActivePresets.Current = 1; // changes nothing
    plugin->LoadActivePreset();
    EXPECT_NEAR(Get(*plugin, "Filter 1 - Resonance"), 0.25, 1e-9);
}

TEST_F(Plugin, TellsOnceWhyThereIsNoEditor)
{
    Variable display("DISPLAY", ":9876");
    auto plugin = Create();
    // Starts after the plug-in exists, so that only what PrepareEditor writes is compared. Three
    // attempts have to give the text once.
    testing::internal::CaptureStderr();
    for (int i = 0; i < 3; i++)
        EXPECT_FALSE(plugin->PrepareEditor());
    EXPECT_EQ(
        testing::internal::GetCapturedStderr(),
        "Could not load required resources. The software hasn't been installed correctly. Please reinstall "
        "the software and contact our support if it won't help. (There is no display to open a window "
        "on.)\n");
}

TEST_F(Plugin, InventsSettings)
{
    auto plugin = Create();
    Set(*plugin, "MIDI controllers - Controller 1 Value", 0.3);
    Samples input = MakeSine(500, 4800);
    for (double amount : {1.0, 0.1, 1.0}) {
        std::string before = Save(*plugin);
        plugin->GenerateRandomSettings(amount);
        EXPECT_NE(Save(*plugin), before);
        for (float value : Run(*plugin, input))
            ASSERT_TRUE(std::isfinite(value));
    }
    // A controller's value belongs to the player's hardware, so no amount of invention may touch
    // it.
    EXPECT_NEAR(Get(*plugin, "MIDI controllers - Controller 1 Value"), 0.3, 1e-9);
    EXPECT_GE(plugin->GenerateRandomSettingsSmart(), 8);
    std::filesystem::create_directories(folder + "/Korvanta");
    // Replaces the preset file by an empty one. With no presets to draw on, the result has to be
    // 0.
    std::ofstream(folder + "/Korvanta/Zarvexpresets.xml") << "<Zarvexpresets/>"; // all deleted
    EXPECT_EQ(plugin->GenerateRandomSettingsSmart(), 0);
}

// The filters move alike, whatever part of the sound they process.
TEST_F(Plugin, HearsTheSideChainAsItComes)
{
    // The using-declaration makes the inherited member accessible by this name. The pointer to it
    // still has the type of a member of OxAudioPlugin, so it can be applied to a plug-in that is
    // no Access.
    struct Access : OxAudioPlugin {
        using OxAudioPlugin::requestedChannelMode;
    };
    const struct {
        int mode;
        float left, right; // a part that it processes
    } cases[] = {
        {OxChannelMode::Left, 1, 0},           {OxChannelMode::Right, 0, 1},
        {OxChannelMode::Mid, 0.5f, 0.5f},      {OxChannelMode::Side, 0.5f, -0.5f},
        {OxChannelMode::MidSide, 0.5f, -0.5f}, {OxChannelMode::LeftRightNegative, 1, 0},
    };
    constexpr int Length = 9600;
    Samples input[] = {MakeNoise(Length, 0.1f, 1), MakeNoise(Length, 0.1f, 2)};
    Samples sideChain[] = {MakeSine(300, Length), MakeSine(300, Length, 0.4f)};
    // Plays the input through a new plug-in in the given channel mode, with one block of the full
    // length. The filter follows the side chain, and so does the envelope of the first modulator,
    // whose final level is returned. The side chain's two channels stand channelStride places
    // after the main ones.
    auto play = [&](int mode, Samples(&outputs)[2]) {
        auto plugin = Create(Length);
        for (const char* id : {"Follower - Follower", "Follower - Depth", "Follower - Side-chain"})
            Set(*plugin, id, 1);
        Set(*plugin, "Filter 1 - Frequency range", 0.7);
        OxLFO& modulator = plugin->Modulators[0];
        modulator.Mode = OxLFOMode::Envelope;
        modulator.Enabled.Switch.Value = modulator.SideChain.Switch.Value = true;
        plugin.get()->*& Access::requestedChannelMode = mode;
        plugin->InitProcessing();
        float *in[OxAudioPlugin::MaxPointers] = {}, *out[OxAudioPlugin::MaxPointers] = {};
        for (int i = 0; i < 2; i++) {
            outputs[i].resize(Length);
            in[i] = input[i].data();
            in[OxAudioPlugin::channelStride + i] = sideChain[i].data();
            out[i] = outputs[i].data();
        }
        plugin->ProcessBlock(in, out, Length, true);
        return double(modulator.Follower.Level);
    };
    Samples expected[2], outputs[2];
    // The reference processes both channels. The other modes have to end with the same level, as
    // they hear the same side chain.
    double level = play(OxChannelMode::LeftRight, expected);
    for (const auto& c : cases) {
        EXPECT_NEAR(play(c.mode, outputs), level, 1e-6) << c.mode;
        for (int i = 0; i < Length; i++)
            ASSERT_NEAR(c.left * outputs[0][i] + c.right * outputs[1][i],
                        c.left * expected[0][i] + c.right * expected[1][i], 1e-4)
                << c.mode << " " << i;
    }
}

TEST_F(Plugin, ReadsOtherSettingsWhileItPlays)
{
    auto plugin = Create(), other = Create();
    Set(*other, "Filter 1 - Frequency", 0.1);
    Set(*other, "Gain", 0.25);
    OxXMLItem settings("settings");
    other->StoreSettings({true, settings});

    Samples input = MakeSine(500, 9600, 0.25f), output = Run(*plugin, input);
    OxXMLItem* slots[] = {&settings};
    OxList<double> values;
    // Reads the values that the plug-in would have with these settings, one for each parameter,
    // without applying them to itself.
    plugin->ReadParameterValues(slots, 1, &values);
    ASSERT_EQ(values.GetCount(), other->GetParameterCount());
    for (int i = 0; i < values.GetCount(); i++)
        EXPECT_NEAR(values[i], other->GetParameter(i), 1e-6) << Text(plugin->GetParameterID(i));
    std::ranges::copy(Run(*plugin, input), std::back_inserter(output));
    // 9600 samples are 100 whole periods of 500 Hz, so the two runs join smoothly. Any click at
    // the joint would mean that reading has disturbed the sound.
    EXPECT_LT(GetClick(output, 500, 9600), -100);
}
