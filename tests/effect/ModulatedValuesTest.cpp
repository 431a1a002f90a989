/*
 * Checks what a parameter reads while a modulator or multi-parameter moves it, and what is left of
 * it afterwards. The fixture makes a whole plug-in for each test and sets one filter frequency to
 * 0.3. A test then attaches a modulator with Modulate, lets it work during Play and ends it with
 * Switch, or aims a multi-parameter at the same frequency. Values that were moved must not leak
 * into presets, projects or the value that comes back.
 */
#include "effect/WholePlugin.h"
#include "plugin/AudioPluginAdapter.h"
#include "plugin/inner/PresetManagerPluginGroup.h"

#include <functional>

namespace {
constexpr const char* Frequency = "Filter 1 - Frequency";

class ModulatedValues : public Plugin {
protected:
    ModulatedValues() { Set(*plugin, Frequency, 0.3); }

    double GetFrequency() const { return Get(*plugin, Frequency); }
    void Play() const { Run(*plugin, Samples(12000)); }
    // Writes the shadow value and then calls its handler, while the host's way, tested below, is
    // to set the parameter "LFO 1 - Enabled".
    void Switch(int modulator, bool on) const // by the user
    {
        plugin->Modulators[modulator].EnabledShadow = on;
        plugin->Modulators[modulator].OnEnabled(nullptr);
    }
    // Makes Frequency the first target of the first multi-parameter and switches that target on.
    // The reference points into the current plug-in, so it has to be fetched again once the
    // plug-in is replaced.
    OxMultiParameter& AimMultiParameter() const
    {
        OxMultiParameter& multiParameter = plugin->MultiParameters[0];
        multiParameter.GetFirstTarget().AssignParameter(plugin->FindParameterIndexByID(Frequency), *plugin);
        multiParameter.GetFirstTarget().ParameterEnabled = true;
        return multiParameter;
    }
    // Finds the group by its position among the descriptors. The cast is not checked at run time,
    // so the index has to follow when descriptors are reordered.
    static OxPresetManagerPluginGroupBase& GetFilterPresets(Adapter& plugin)
    {
        OxParameterInfo& group = plugin.GetEffect()->parameters.Descriptors[4];
        return *static_cast<OxPresetManagerPluginGroup*>(group.PresetManager)->owner;
    }

    // The initializer runs before the constructor's body, which already sets a parameter of it.
    std::unique_ptr<Adapter> plugin = Create();
};
} // namespace

TEST_F(ModulatedValues, ComeBack)
{
    OxLFOsPresetBase& modulators = plugin->Modulators;
    OxXMLItem otherPatch("preset"), empty("preset");
    modulators.StorePresetElement(empty, 0, nullptr, true);
    Modulate(*plugin, 0, Frequency);
    Set(*plugin, Frequency, 0.9);
    Play();
    // Stored after Frequency was set to 0.9, a value that no case expects. If 0.9 came back below,
    // it would stem from this patch and not from the running settings.
    modulators.StorePresetElement(otherPatch, 0, nullptr, true);
    Switch(0, false);

    const struct {
        const char* name;
        std::function<void()> change; // while the first modulator runs
        double value;                 // after it is switched off
    } cases[] = {
        {"nothing", [] {}, 0.3},
        {"all off, moved, all on",
         [&] {
             // Switching all off has to return 0.3 at once, without another Play. The 0.6 set
             // meanwhile then becomes the value to come back.
             modulators.SetEnabled(false);
             EXPECT_NEAR(GetFrequency(), 0.3, 1e-12);
             Set(*plugin, Frequency, 0.6);
             modulators.SetEnabled(true);
         },
         0.6},
        {"off by the host, moved, on",
         [&] {
             Set(*plugin, "LFO 1 - Enabled", 0);
             Set(*plugin, Frequency, 0.6);
             Set(*plugin, "LFO 1 - Enabled", 1);
         },
         0.6},
        {"a second one, which stays longer",
         [&] {
             // The second modulator starts on a parameter that the first one has already moved. It
             // still has to return 0.3, not the moved value that it met.
             Modulate(*plugin, 1, Frequency);
             Play();
             Switch(0, false);
             Play();
             Switch(1, false);
         },
         0.3},
        {"modulators of another patch", [&] { modulators.LoadPresetElement(otherPatch, nullptr); }, 0.3},
        {"none instead",
         [&] {
             modulators.LoadPresetElement(empty, nullptr);
             EXPECT_NEAR(GetFrequency(), 0.3, 1e-12);
         },
         0.3},
        {"learning",
         [&] {
             modulators[0].StartLearn(false);
             EXPECT_NEAR(GetFrequency(), 0.3, 1e-12);
             Set(*plugin, Frequency, 0.6);
             modulators[0].FinishLearn();
         },
         0.6},
        {"a project",
         [&] {
             // Saved while the modulator runs, so the state has to hold the 0.3 beneath the
             // movement. Neither the moved value nor the later 0.7 may come back.
             std::string state = Save(*plugin);
             Set(*plugin, Frequency, 0.7);
             OxLoadPluginState(*plugin, state.data(), (int)state.size());
         },
         0.3},
    };
    // All cases share one plug-in, so each sets its start value and attaches the modulator anew.
    for (const auto& c : cases) {
        Set(*plugin, Frequency, 0.3);
        Modulate(*plugin, 0, Frequency);
        Play();
        // Without real movement the cases that expect 0.3 would pass with a dead modulator.
        EXPECT_GT(std::abs(GetFrequency() - 0.3), 0.01);
        c.change();
        Play();
        Switch(0, false);
        EXPECT_NEAR(GetFrequency(), c.value, 1e-12) << c.name;
    }
}

TEST_F(ModulatedValues, StayOutOfFilterPresets)
{
    OxXMLItem preset("preset");
    Modulate(*plugin, 0, Frequency);
    Play();
    double modulated = GetFrequency();
    OxPresetManagerPluginGroupBase& presets = GetFilterPresets(*plugin);
    presets.StorePresetElement(preset, 0, nullptr, true);
    // Storing may look beneath the modulation but must leave the audible value exactly as it is.
    EXPECT_EQ(GetFrequency(), modulated);
    Switch(0, false);

    Set(*plugin, Frequency, 0.8);
    Switch(0, true);
    Play();
    // Loaded while the modulator runs over 0.8. The 0.3 from the preset has to replace that 0.8 as
    // the value to come back.
    presets.LoadPresetElement(preset, nullptr);
    Play();
    Switch(0, false);
    EXPECT_NEAR(GetFrequency(), 0.3, 1e-12);
}

TEST_F(ModulatedValues, MoveWithTheirMultiParameterOnly)
{
    OxMultiParameter& multiParameter = AimMultiParameter();
    Set(*plugin, "MultiParameter 1", 0.75);
    EXPECT_NEAR(GetFrequency(), 0.75, 1e-12);
    Set(*plugin, Frequency, 0.2);
    // Only 0.0000005 away from 0.75, which has to count as no change. Otherwise the target would
    // jump from 0.2 back to 0.75.
    Set(*plugin, "MultiParameter 1", 0.7500005); // as a host has written it
    EXPECT_NEAR(GetFrequency(), 0.2, 1e-12);
    Set(*plugin, "MultiParameter 1 - Range", 0.5);
    // Half the range halves the distance from the middle: 0.5 + 0.5 * (0.75 - 0.5) = 0.625. With
    // 0.7500005 it is 0.62500025, hence the wider tolerance.
    EXPECT_NEAR(GetFrequency(), 0.625, 1e-6);

    multiParameter.Mode = OxMultiParameterMode::Switch;
    multiParameter.AcceptValue();
    Play();
    EXPECT_NEAR(GetFrequency(), 0.625, 1e-6);
}

TEST_F(ModulatedValues, StayNearWhenAllChangesALittle)
{
    AimMultiParameter().SetValue(0.9);
    // The multi-parameter stays at 0.9 while its target goes back to 0.3. If a small random change
    // made it push its own value, Frequency would land near 0.9.
    Set(*plugin, Frequency, 0.3);
    plugin->GenerateRandomSettings(0.05, false);
    EXPECT_NEAR(GetFrequency(), 0.3, 0.1);
}

TEST_F(ModulatedValues, GlideOnAfterALoad)
{
    for (int mode : {OxMultiParameterMode::Switch, OxMultiParameterMode::Trigger}) {
        OxMultiParameter& multiParameter = AimMultiParameter();
        multiParameter.Mode = mode;
        multiParameter.SetValue(0);
        multiParameter.AcceptValue();
        multiParameter.SwitchTime.Float.Value = 0.4;
        multiParameter.Press();
        Play(); // 0.25 s
        // The way from 0 to 1 takes 0.4 s, so after 0.25 s it has come to 0.25 / 0.4 = 0.625.
        EXPECT_NEAR(GetFrequency(), 0.625, 0.01);
        std::string state = Save(*plugin);
        plugin = Create();
        OxLoadPluginState(*plugin, state.data(), (int)state.size());
        // One second is ample for the remaining 0.15 s. A switch then stays at 1, while a trigger
        // has returned to 0; the comparison yields just these numbers.
        for (int i = 0; i < 4; i++)
            Play();
        EXPECT_EQ(GetFrequency(), mode == OxMultiParameterMode::Switch) << mode;
    }
}

// A host may stop without ending the notes that are held.
TEST_F(ModulatedValues, FollowNotesAfterARestart)
{
    Modulate(*plugin, 0, Frequency);
    OxLFO& modulator = plugin->Modulators[0];
    modulator.Mode = OxLFOMode::MIDIEnvelope;
    modulator.Envelope.EnvelopeMode = OxLFOEnvelopeMode::MIDI;
    for (int i = 0; i < 2; i++) {
        plugin->InitProcessing();
        plugin->Restart();
        Play();
        double atRest = GetFrequency();
        // No note is ended between the passes, so the second one, with key 61, starts while key 60
        // is still held.
        const uint8_t noteOn[] = {0x90, uint8_t(60 + i), 100, 0};
        plugin->ProcessMIDIEvent(0, noteOn);
        Play();
        EXPECT_GT(std::abs(GetFrequency() - atRest), 0.1) << i;
    }
}

TEST_F(ModulatedValues, ReachTheHostAsAutomation)
{
    struct : OxAudioPluginAdapter {
        void SendAutomation(int, double) override {}
        void GenerateMIDIEvent(int, const uint8_t*) override {}
        void SendBlockValue(int index) override { sent = index; }
        // Keeps the index when writing ends, so the check sees that it had begun.
        void WriteAutomation(int index, bool on) override { written = on ? index : written; }
        int sent = -1, written = -1;
    } host;
    plugin->SetAdapter(&host);
    Modulate(*plugin, 2, Frequency);
    Play();
    plugin->ProcessUpdate();
    EXPECT_EQ(host.sent, -1);
    EXPECT_EQ(host.written, -1);
    plugin->Modulators[2].AutomationW = true;
    Play();
    plugin->ProcessUpdate();
    EXPECT_EQ(host.sent, plugin->FindParameterIndexByID("LFO 3 - Automated value"));
    EXPECT_EQ(host.written, host.sent);
    // The host lives on this function's stack and the plug-in outlives it, so it has to be
    // detached here.
    plugin->SetAdapter(nullptr);
}

TEST_F(ModulatedValues, AreDrawnFromWhatIsHeard)
{
    auto isDrawn = [&](const char* id) {
        OxLFO& modulator = plugin->Modulators[0];
        // The draw is random, so one miss proves nothing. 500 draws make it very likely that an
        // eligible parameter turns up.
        for (int i = 0; i < 500; i++) {
            modulator.RandomizeTargets();
            for (const OxLFOParameter* target : modulator.Targets)
                if (target->ParameterName == id)
                    return true;
        }
        return false;
    };
    EXPECT_TRUE(isDrawn(Frequency));
    EXPECT_FALSE(isDrawn("Filter 2 - Frequency"));
    EXPECT_FALSE(isDrawn("Filter 1 - Drive mode"));
    for (const char* dangerous : {"Filter 1 - Type", "Filter 1 - Resonance"})
        EXPECT_FALSE(isDrawn(dangerous)) << dangerous;
    // Drive starts at 0, where its mode makes no difference to the sound. Once there is drive, the
    // mode may be drawn too.
    Set(*plugin, "Filter 1 - Drive", 0.5);
    EXPECT_TRUE(isDrawn("Filter 1 - Drive mode"));
}
