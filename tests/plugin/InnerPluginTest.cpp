/*
 * Checks plug-ins that live inside another one, together with the host object that talks to them.
 * All traffic from the host goes through one entry function, which turns an opcode and its data
 * into a Dispatch call; callbacks return through a table of handlers. Creation connects first and
 * then asks for the parameter table, and two global flags let either step fail. Other tests use
 * the effect directly, for settings and gains. The last ones look at an oscillator's phase and at
 * phases that a group shares.
 */
#include "plugin/inner/ModulationPluginBase_NoSignalGenerator.h"
#include "plugin/inner/PluginHost.h"
#include "plugin/midi/MIDIProcessor.h"

#include <gtest/gtest.h>

namespace {
const char* const ItemNames[] = {"LP 6", "LP 12", "LP 24", "HP 12"};

struct TestEffect : OxAudioEffectPlugin {
    // These index infos, so their order is that of the descriptors. A group reaches up to the next
    // group, so Filter holds Shape2 and Last ends it.
    enum { Level, Shape1, Steps, Bright, Filter, Shape2, Last, InfoCount };

    TestEffect()
    {
        infos[Level].InitFloat("Level", "Level", OxString(), -24, 24, 6);
        // Both enumerations are named Type, but their keys differ. All settings together are
        // stored by key, while a single group uses the name.
        infos[Shape1].InitEnum("Type", "Type1", OxString(), ItemNames, 4, 1);
        infos[Steps].InitInt("Steps", "Steps", OxString(), 1, 8, 4);
        infos[Bright].InitSwitch("Bright", "Bright", OxString(), true);
        infos[Filter].InitGroup("Filter", OxString(), false, "Enabled2", &enabled);
        infos[Shape2].InitEnum("Type", "Type2", OxString(), ItemNames, 4, 1);
        infos[Last].InitGroup("Last", OxString(), false, "Last");
        // A change of this parameter alone must not call Update.
        infos[Steps].Set(OxParameterInfo::NeedsUpdate, false);
        parameters.Descriptors = infos;
        parameters.DescriptorCount = InfoCount;
    }
    ~TestEffect() override { destroyed++; }

    void Update() override { updates++; }
    // The 7 has no meaning here; it shows that Dispatch hands back the result.
    int SetupProcessing(int channels, double rate) override
    {
        ChannelCount = channels;
        SampleRate = rate;
        return 7;
    }
    void Process(const OxMIDIState&, float** inputs, float** outputs, int count) override
    {
        // The glide is set up once per block, and both branches below follow it.
        StartGain(gain, infos[Level], count);
        if (isInPlace) {
            CopyInputsToOutputs(inputs, outputs, count);
            ApplyGain(gain, outputs, ChannelCount, count);
        } else {
            // The first pass overwrites the outputs and the second adds to them, so the order
            // matters. Two halves make up the full gain, which lets the test expect the same
            // samples as in place.
            for (bool adds : {false, true})
                ApplyGain(gain, inputs, outputs, count, 0.5, adds);
        }
    }
    void StoreCustom(const OxStoreContext& context) override
    {
        // Fails on loading only, to show that the parameters survive damaged custom settings.
        if (!context.IsSaving())
            throw OxException("Damaged");
    }

    OxParameterInfo infos[InfoCount];
    OxRelaxed<bool> enabled = true;
    OxGlide gain;
    bool isInPlace = true;
    int updates = 0;
    static inline int destroyed = 0;
};

bool withoutInstance = false, withoutTable = false;

intptr_t TestEntry(void* instance, int opcode, OxPluginCallData* data)
{
    // There is no instance yet at this opcode, so it is created here. The other opcodes need the
    // one that the host passes back.
    if (opcode == OxPlugin::ConnectCode)
        return withoutInstance ? 0 : (new TestEffect)->Dispatch(opcode, *data);
    if (opcode == OxPlugin::GetParameterTableCode && withoutTable)
        return 0;
    return static_cast<TestEffect*>(instance)->Dispatch(opcode, *data);
}

TEST(PluginHost, ReportsWhyCreationFailed)
{
    OxAudioEffectPluginHost* host = nullptr;
    EXPECT_EQ(CreateAudioEffectPluginHost(nullptr, "x", host), 4);
    withoutInstance = true;
    EXPECT_EQ(CreateAudioEffectPluginHost(TestEntry, "x", host), 5);
    withoutInstance = false;
    withoutTable = true;
    TestEffect::destroyed = 0;
    EXPECT_EQ(CreateAudioEffectPluginHost(TestEntry, "x", host), 6);
    // The table is requested after the instance exists, so the failed creation has to destroy it
    // again.
    EXPECT_EQ(TestEffect::destroyed, 1);
    // The flags are global and would make later tests fail if they stayed set.
    withoutTable = false;
    EXPECT_EQ(host, nullptr);
}

TEST(PluginHost, CarriesOpcodesAndCallbacks)
{
    OxAudioEffectPluginHost* host = nullptr;
    ASSERT_EQ(CreateAudioEffectPluginHost(TestEntry, "x", host), 0);
    auto& effect = *static_cast<TestEffect*>(host->instance);
    EXPECT_EQ(host->parameterTable, &effect.parameters);

    // The updates add up over the three calls: Steps causes none, Level the first, and -1, which
    // names no single parameter, the second.
    for (auto [index, updates] :
         {std::pair<int, int>(TestEffect::Steps, 0), {TestEffect::Level, 1}, {-1, 2}}) {
        host->SendParameterChange(index);
        EXPECT_EQ(effect.updates, updates);
    }
    OxPluginCallData none;
    EXPECT_EQ(host->Call(17, none), -1);

    // Being static, it can be used by the lambda without a capture.
    static int received = 0;
    host->handlers[OxPlugin::ParameterChanged] = [](OxPluginHost&, int index) { received = index; };
    effect.NotifyParameterChanged(12);
    EXPECT_EQ(received, 12);
    effect.NotifyParametersChanged(); // nobody listens
    EXPECT_EQ(effect.CallPluginCallback(99, none), -1);

    TestEffect::destroyed = 0;
    delete host;
    EXPECT_EQ(TestEffect::destroyed, 1);
}

TEST(Plugin, StoresAndLoadsParameters)
{
    TestEffect effect;
    // These values differ from the defaults, so a loaded effect can't have them by chance.
    effect.infos[TestEffect::Level].Float.Value = -3.25;
    effect.infos[TestEffect::Shape1].Enumeration.Value = 3;
    effect.infos[TestEffect::Bright].Switch.Value = false;
    effect.enabled = false;
    OxXMLItem item("x");
    effect.StoreSettings(item);
    EXPECT_EQ(item.GetAttribute("parameterLevel"), "-3.25");
    // Enumerations are stored by the name of the item, under a key with a suffix, and not by
    // number.
    EXPECT_EQ(item.GetAttribute("parameterType1Enum"), "HP 12");
    EXPECT_FALSE(item.HasAttribute("parameterType1"));

    TestEffect loaded;
    loaded.LoadSettings(item); // although its custom settings are damaged
    EXPECT_EQ(loaded.infos[TestEffect::Level].Float.Value, -3.25);
    EXPECT_EQ(loaded.infos[TestEffect::Shape1].Enumeration.Value, 3);
    EXPECT_FALSE(loaded.infos[TestEffect::Bright].Switch.Value);
    EXPECT_FALSE(loaded.enabled);
    // One update serves the whole load, not one per parameter.
    EXPECT_EQ(loaded.updates, 1);
}

TEST(Plugin, LoadsWhatIsMissingOrWrongWithinLimits)
{
    TestEffect effect;
    effect.enabled = false;
    effect.infos[TestEffect::Level].Float.Value = 0;
    OxXMLItem item("x");
    // A number is limited to the last item, so 77 becomes 3, and -9 steps become 1. An unknown
    // name gives the default 1. What is missing returns to its default too: the level to 6, and
    // the group to enabled.
    item.SetAttribute("parameterType1", "77");
    item.SetAttribute("parameterType2Enum", "nothing");
    item.SetAttribute("parameterSteps", "-9");
    effect.LoadSettings(item);
    EXPECT_EQ(effect.infos[TestEffect::Level].Float.Value, 6);
    EXPECT_EQ(effect.infos[TestEffect::Shape1].Enumeration.Value, 3);
    EXPECT_EQ(effect.infos[TestEffect::Shape2].Enumeration.Value, 1);
    EXPECT_EQ(effect.infos[TestEffect::Steps].Integer.Value, 1);
    EXPECT_TRUE(effect.enabled);
}

TEST(Plugin, GroupsShareTheirKeys)
{
    TestEffect effect;
    effect.infos[TestEffect::Shape2].Enumeration.Value = 2;
    OxXMLItem item("x");
    effect.StoreParameterGroup(TestEffect::Filter, item);
    EXPECT_EQ(item.GetAttributes().GetCount(), 2);
    // The key comes from the name Type and not from Type2, so groups with equal names can exchange
    // their settings.
    EXPECT_EQ(item.GetAttribute("parameterTypeEnum"), "LP 24");
    effect.infos[TestEffect::Shape2].Enumeration.Value = 0;
    effect.LoadParameterGroup(TestEffect::Filter, item);
    EXPECT_EQ(effect.infos[TestEffect::Shape2].Enumeration.Value, 2);
}

TEST(AudioEffectPlugin, GainsGlideOverTheBlock)
{
    TestEffect effect;
    double rate = 48000;
    // Call data carries integers, so the rate travels as a pointer and must live until the call
    // returns.
    OxPluginCallData setup(2, (intptr_t)&rate);
    EXPECT_EQ(effect.Dispatch(OxAudioEffectPlugin::SetupProcessingCode, setup), 7);

    float left[100], right[100], result[2][100];
    std::fill_n(left, 100, 1.f);
    std::fill_n(right, 100, -1.f);
    float* inputs[] = {left, right};
    float* outputs[] = {result[0], result[1]};
    OxMIDIState host;
    OxPluginCallData process((intptr_t)&host, (intptr_t)inputs, (intptr_t)outputs, 100);
    OxParameterInfo& level = effect.infos[TestEffect::Level];
    for (bool isInPlace : {true, false}) {
        effect.isInPlace = isInPlace;
        // Both values start at 0 dB, a gain of 1. The next line asks for about -6.02 dB, a gain of
        // 0.5, so the block glides from the one to the other.
        level.Float.Value = level.Float.PreviousValue = 0;
        level.Float.Value = -6.020599913279624;
        effect.Dispatch(OxAudioEffectPlugin::ProcessCode, process);
        EXPECT_NEAR(result[0][0], 1, 1e-6);
        // Halfway through 100 samples the gain is 0.75, negative because the right channel holds
        // -1.
        EXPECT_NEAR(result[1][50], -0.75, 1e-6);
        // The glide ended with the first block, so the second is constant.
        effect.Dispatch(OxAudioEffectPlugin::ProcessCode, process);
        EXPECT_NEAR(result[0][0], 0.5, 1e-6);
        EXPECT_EQ(result[0][0], result[0][99]);
    }
}

// An oscillator whose phase is all that the effect wants of it.
TEST(ModulationPluginBase, NeedsNoShape)
{
    struct Tremolo : OxModulationPluginBase_NoSignalGenerator {
        Tremolo()
        {
            parameters.Descriptors = infos;
            parameters.DescriptorCount = 4;
            InitRateParameter(0, {0.01, 100, 4}, 1);
        }
        void Process(const OxMIDIState& host, float**, float** outputs, int count) override
        {
            StepLFO(host);
            for (int i = 0; i < count; i++)
                outputs[0][i] = float(Phase + i * PhaseIncrement);
        }
        using OxModulationPluginBase_NoSignalGenerator::MIDIReset;

        OxParameterInfo infos[4];
    } effect;
    effect.SetupProcessing(1, 48000);
    effect.Update();
    effect.MIDIReset.ResetEnabled = true;
    effect.MIDIReset.Phase = 0.25;
    float samples[100], *output = samples;
    // Returns the phase at the start of the block, as the samples are written before the phase
    // advances.
    auto process = [&] {
        effect.Process(OxMIDIState(), nullptr, &output, 100);
        effect.AdvanceSamples(100);
        return samples[0];
    };
    process();
    // The second block starts 100 samples later, at 4 Hz and 48000 samples per second: 100 * 4 /
    // 48000, about 0.0083.
    EXPECT_NEAR(process(), 100 * 4.0 / 48000, 1e-6);
    effect.ResetPhase();
    EXPECT_EQ(process(), 0.25f);

    OxXMLItem item("x");
    effect.StoreSettings(item);
    EXPECT_NE(item.FindSubItem("MIDIReset"), nullptr);
    EXPECT_EQ(item.FindSubItem("shape"), nullptr);
}

// The first member leads in every block, whoever changes its rate.
TEST(CounterGainState, GroupsFollowTheirFirstMember)
{
    CounterGainState state;
    double phases[] = {0.25, 0.5};
    for (double leader : {0.01, 0.01, 0.03}) {
        // Without a new block, the first member couldn't lead again with its changed rate.
        state.NewBlock();
        double steps[] = {leader, 0.02};
        for (int i = 0; i < 2; i++)
            state.HoldPhase(0, phases[i], steps[i]);
        EXPECT_EQ(steps[0], leader);
        EXPECT_EQ(steps[1], leader);
        EXPECT_EQ(phases[0], phases[1]);
        // Only the leader moves on, to 0.35 after the first block, so the next one has to bring
        // the phases together again.
        phases[0] += 0.1;
    }
}
} // namespace
