/*
 * Tests the parameters of the effect without a host: their places, when they are in use, how they
 * are stored and loaded, and how notes move the filter frequencies. The two filters have the same
 * parameters in two blocks, so a test reaches one of them by adding its place in the block to
 * First or Second. Frequencies are kept as their decimal logarithm, which is why expected values
 * go through log10 or pow. Settings are passed as XML items, which the tests also fill by hand to
 * reach options that aren't parameters.
 */
#include "effect/TestEffect.h"
#include "gui/TestWindow.h"
#include "support/Find.h"

#include <set>

namespace {
using Effect = ZarvexAudioEffectPlugin;
using Stage = FilterStage;

constexpr int First = Effect::FirstFilter, Second = First + Stage::ParameterCount;

// The defaults describe a note that passes the filters on notes: half velocity, the only one held,
// on the first channel. The note and the channel are narrowed to 8 bits, so they have to stay
// below 128.
OxMIDINote MakeNote(int note, double velocity = 0.5, int held = 1, int channel = 0)
{
    OxMIDINote result;
    result.Note = (int8_t)note;
    result.Velocity = velocity;
    result.ChannelNoteCount = held;
    result.Channel = (int8_t)channel;
    result.NoteOn = true;
    return result;
}
} // namespace

// Projects refer to parameters by these places and names.
TEST(EffectSettings, ParametersKeepTheirPlaces)
{
    TestEffect effect;
    const OxParameterInfo* infos = effect.parameters.Descriptors;
    // Stops the test on a wrong count, since the loops below index up to 53.
    ASSERT_EQ(effect.parameters.DescriptorCount, 54);
    const std::pair<int, const char*> captions[] = {{0, "Depth"},
                                                    {4, "FilterEnabled1"},
                                                    {10, "F1"},
                                                    {21, "FMOffset1"},
                                                    {22, "FilterEnabled2"},
                                                    {38, "Type2"},
                                                    {40, "FollowerEnabled"},
                                                    {46, "FollowerSideChain"},
                                                    {48, "LFORate"},
                                                    {49, "LFOPhaseDiff"},
                                                    {51, "sync"},
                                                    {53, "syncphase"}};
    for (auto [index, caption] : captions)
        EXPECT_EQ(infos[index].Caption, caption) << index;
    // Each pair is compared once. Two equal captions would make it unclear which parameter is
    // meant.
    for (int i = 0; i < 54; i++)
        for (int k = 0; k < i; k++)
            EXPECT_NE(infos[i].Caption, infos[k].Caption);
    // Filter 1 starts at 800 Hz. Both filters must also write that value in the same way.
    EXPECT_EQ(infos[10].FormatValue(infos[10].Float.Default), infos[28].FormatValue(std::log10(800)));
}

TEST(EffectSettings, TypesDecideWhatIsInUse)
{
    // A lambda that captures nothing can be passed as a plain function, but it can't reach local
    // variables unless they are static. A static one keeps its value between runs, hence the
    // reset.
    static int notifications;
    notifications = 0;
    TestEffect effect;
    effect.Connect(nullptr, [](void*, int code, OxPluginCallData*) -> intptr_t {
        notifications += code == OxPlugin::ParametersChanged;
        return 0;
    });
    const struct {
        int type;
        bool resonance, gain, character, characterRange;
    } cases[] = {{0, false, false, false, false}, {1, true, false, false, false},
                 {42, true, true, false, false},  {45, true, true, true, true},
                 {80, false, true, true, true},   {94, true, true, true, false}};
    for (auto& c : cases) {
        effect.SetFilter(2, Stage::Type, c.type);
        auto isInUse = [&](int parameter) {
            return effect.parameters.Descriptors[Second + parameter].Has(OxParameterInfo::InUse);
        };
        EXPECT_EQ(isInUse(Stage::ResonanceRange), c.resonance) << c.type;
        EXPECT_EQ(isInUse(Stage::Gain), c.gain) << c.type;
        EXPECT_EQ(isInUse(Stage::Character), c.character) << c.type;
        EXPECT_EQ(isInUse(Stage::CharacterRange), c.characterRange) << c.type;
    }
    // The cases above have sent notifications of their own. From here on an update that changes
    // nothing must stay silent, and a real change must be reported exactly once.
    notifications = 0;
    effect.Update();
    EXPECT_EQ(notifications, 0);
    effect.Set(Effect::Synchronization, true); // the rate is out of use
    EXPECT_EQ(notifications, 1);
}

// Value buttons stand in pairs anyway.
TEST(EffectSettings, ShapeHasPairsOfValuesInAWideEditor)
{
    // Derives from the effect to set up its editor in a test window, with the mode and the width
    // given by the caller.
    struct WithEditor : TestEffect {
        size_t CountRows(int mode, bool isWide)
        {
            TestWindow window;
            parameters.ProcessingStateRef->editorMode = &mode;
            SignalEditorOption = isWide;
            OxModulationPluginBaseSyncSimple::CreateEditor({&window});
            window.RealizeWindow();
            // Controls at the same height count once in a set, so four controls give 4 rows one
            // below the other and 2 rows in pairs.
            std::set<int> rows;
            for (const char* id : {"Shape", "EnvelopeDepth", "StepDepth", "Smoothness"})
                rows.insert(Find<OxControl>(window, id).GetWindowPosition().y);
            return rows.size();
        }
    } effect;
    for (int mode : {OxEditorMode::Sliders, OxEditorMode::Knobs, OxEditorMode::Buttons})
        for (bool isWide : {false, true})
            EXPECT_EQ(effect.CountRows(mode, isWide), isWide || mode == OxEditorMode::Buttons ? 2 : 4)
                << mode << isWide;
}

TEST(EffectSettings, AreStoredAndLoaded)
{
    TestEffect effect;
    // Random values make it unlikely that a parameter which isn't stored passes by being at its
    // default.
    for (int i = 0; i < effect.parameters.DescriptorCount; i++)
        effect.parameters.Descriptors[i].Randomize(true, 1);
    // Set after the randomizing, which could otherwise replace it. The waveform has to be rebuilt
    // by hand, as the shape is written directly.
    effect.Generator.Shape = 3.5;
    effect.Generator.RebuildWaveform();
    OxXMLItem state("settings");
    state.AddSubItem("MIDIFollow2").SetAttribute("MinNote", 30);
    // With false the settings are taken from the item, so the effect knows the lowest note of 30
    // before it stores everything.
    effect.StoreCustom({false, state});
    effect.StoreSettings(state);

    TestEffect loaded;
    loaded.LoadSettings(state);
    for (int i = 0; i < effect.parameters.DescriptorCount; i++)
        EXPECT_NEAR(loaded.parameters.Descriptors[i].GetValue(), effect.parameters.Descriptors[i].GetValue(),
                    1e-10)
            << i;
    EXPECT_EQ(loaded.Generator.Shape, 3.5);
    // Stored once more from the second effect, which shows that the 30 was really loaded and not
    // just left in the first item.
    OxXMLItem again("settings");
    loaded.StoreSettings(again);
    EXPECT_EQ(again.FindSubItem("MIDIFollow2")->GetAttribute("MinNote"), "30");

    OxXMLItem old("settings"); // from the time when a shape was a number
    old.SetAttribute("shape", 2.5);
    loaded.LoadSettings(old);
    EXPECT_EQ(loaded.Generator.Shape, 2.5);
    // The old settings don't mention this one, so it must end at 1 and not keep what the previous
    // loading gave it.
    EXPECT_EQ(loaded.parameters.Descriptors[Effect::DryWet].Float.Value, 1);
}

TEST(EffectSettings, FiltersShareTheirPresets)
{
    TestEffect effect;
    effect.SetFilter(1, Stage::Resonance, 0.75).SetFilter(1, Stage::Type, 94);
    OxXMLItem preset("preset");
    effect.StoreParameterGroup(Effect::FirstFilter, preset);
    // A preset of one filter has no number in its names, so that it fits both: here it is
    // MIDIFollow and not MIDIFollow2.
    preset.AddSubItem("MIDIFollow").SetAttribute("Enabled", 1);
    effect.LoadParameterGroup(Second, preset);
    EXPECT_EQ(effect.parameters.Descriptors[Second + Stage::Resonance].Float.Value, 0.75);
    EXPECT_EQ(effect.parameters.Descriptors[Second + Stage::Type].Enumeration.Value, 94);
    // Note 69 is 440 Hz. Only the second filter loaded the preset that switches the following on,
    // so the first must stay at 800 Hz.
    effect.parameters.LinkedObject->ProcessNote(MakeNote(69));
    EXPECT_NEAR(effect.parameters.Descriptors[Second + Stage::Frequency].Float.Value, std::log10(440), 1e-12);
    EXPECT_NEAR(effect.parameters.Descriptors[10].Float.Value, std::log10(800), 1e-12);
}

TEST(EffectSettings, FrequencyFollowsNotes)
{
    const struct {
        const char* attribute; // of the settings
        double value;
        OxMIDINote note;
        double offset, frequency; // 0: unchanged
    } cases[] = {
        {"Enabled", 0, MakeNote(69), 0, 0},
        {"Enabled", 1, MakeNote(57), 12, 440},
        {"Enabled", 1, MakeNote(0), -84, 20},
        {"Channel", 1, MakeNote(69, 0.5, 1, 1), 0, 0},
        {"Channel", 2, MakeNote(69, 0.5, 1, 1), 0, 440},
        {"NoteOnOnlyFirst", 1, MakeNote(69, 0.5, 2), 0, 0},
        {"MinVelocity", 0.5, MakeNote(69, 0.4), 0, 0},
        {"MaxVelocity", 0.5, MakeNote(69, 0.5), 0, 440},
        {"MaxNote", 68, MakeNote(69), 0, 0},
    };
    for (auto& c : cases) {
        // A new effect for each case, so that a frequency moved by the previous note can't pass
        // for a result.
        TestEffect effect;
        OxXMLItem settings("settings");
        settings.AddSubItem("MIDIFollow1").SetAttribute("Enabled", 1);
        // Comes after the general switch, so that a case with Enabled at 0 can turn it off again.
        settings.AddSubItem("MIDIFollow1").SetAttribute(c.attribute, c.value);
        effect.StoreCustom({false, settings});
        effect.SetFilter(1, Stage::MIDIOffset, c.offset);
        effect.parameters.LinkedObject->ProcessNote(c.note);
        double value = effect.parameters.Descriptors[First + Stage::Frequency].Float.Value;
        // A 0 in the table stands for a note that is ignored, which leaves the default of 800 Hz.
        EXPECT_NEAR(std::pow(10, value), c.frequency ? c.frequency : 800, 1e-6) << c.attribute;
    }
}
