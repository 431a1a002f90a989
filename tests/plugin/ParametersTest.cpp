/*
 * Runs the chain from an inner plugin's descriptors to the automatable parameters that a host
 * sees. Create() hands the descriptors to CreateParameters, which adds automation groups to the
 * outer plugin and enters them in a map. The tests then set and read positions from 0 to 1 through
 * the plugin and look at the descriptors, the inner plugin's notifications and the texts. The
 * later tests do the same for special objects, whose single descriptor entry expands into many
 * parameters: signal generators, ADSR and free envelopes.
 */
#include "gui/Control.h"
#include "plugin/AudioPlugin.h"
#include "plugin/FakePlugin.h"
#include "plugin/inner/PluginHost.h"
#include "plugin/parameters/ParameterADSR.h"
#include "plugin/parameters/ParameterEnvelope.h"
#include "plugin/parameters/ParameterFactory.h"
#include "plugin/parameters/ParameterSignalGenerator.h"

#include <gtest/gtest.h>

namespace {
const char* const ItemNames[] = {"Low", "Middle", "High"};

// Records what reaches the inner plugin: the index of each reported change, and how often a full
// update ran.
struct InnerPlugin : OxPlugin {
    void OnParameterChange(int index) override { changes.Add(index); }
    void Update() override { updates++; }
    OxList<int> changes;
    int updates = 0;
};

struct TestHost : OxPluginHost {
    int CreateInstance() override { return 0; }
};

// Descriptors are filled by the test before Create.
struct Parameters : testing::Test {
    // Connects the tables, creates the groups and numbers them. Calling it again adds to what the
    // plugin already has, which the test of temporary parameters relies on.
    void Create(int count, int specialCount = 0)
    {
        inner.parameters.Descriptors = infos;
        inner.parameters.DescriptorCount = count;
        inner.parameters.Specials = specials;
        inner.parameters.SpecialCount = specialCount;
        host.parameterTable = &inner.parameters;
        CreateParameters(plugin, host, inner, map, nullptr);
        plugin.UpdateParameterIndices();
    }
    // The index is the group's place in the plugin's list, which differs from both the parameter
    // index and the descriptor index as soon as a descriptor yields no group or a group has
    // several parameters.
    OxAutomationAdapter& Group(int index) { return *plugin.GetAutomationAdapters()[index]; }

    OxParameterInfo infos[6];
    OxSpecialParameterInfo specials[3];
    InnerPlugin inner;
    TestHost host;
    OxInnerParameters map;
    // Declared last and therefore destroyed first, while the descriptors, the inner plugin and the
    // map that its groups were made from still exist.
    OxAudioPlugin plugin;
};

TEST_F(Parameters, MapPositionsToValues)
{
    infos[0].InitFloat("", "", "", 0, 10, 2.5);
    infos[0].Scale = 1;
    infos[1].InitInt("", "", "", 1, 4, 4);
    infos[2].InitEnum("", "", "", ItemNames, 3, 2);
    infos[3].InitSwitch("", "", "", true);
    Create(4);
    // "back" is the position that is read after setting, which differs from the one set when the
    // value had to be rounded. An integer from 1 to 4 at 0.5 becomes 3, two of three steps up, and
    // reads as 2/3. Integers aren't held within their range: 1.2 gives 5 and reads as 4/3. Choices
    // are, so -0.2 gives 0.
    struct Case {
        int index;
        double position, value, back;
    };
    for (const Case& c : {Case{0, 0.5, 2.5, 0.5},
                          {1, 0.5, 3, 2 / 3.0},
                          {1, 1.2, 5, 4 / 3.0},
                          {2, 0.5, 1, 0.5},
                          {2, 0.999, 2, 1},
                          {2, -0.2, 0, 0},
                          {3, 0.5, 1, 1},
                          {3, 0.49, 0, 0}}) {
        plugin.SetParameter(c.index, c.position, false);
        EXPECT_DOUBLE_EQ(infos[c.index].GetValue(), c.value) << c.index << " at " << c.position;
        EXPECT_DOUBLE_EQ(plugin.GetParameter(c.index), c.back) << c.index << " at " << c.position;
    }
    // The first default is 2.5 on a squared scale up to 10, which lies at sqrt(0.25) = 0.5. The
    // other defaults are the greatest values of their ranges.
    for (int i = 0; i < 4; i++)
        EXPECT_DOUBLE_EQ(plugin.GetParameterDefaultValue(i), i == 0 ? 0.5 : 1);

    // NaN is ignored, so the value from the first case is still there.
    plugin.SetParameter(0, NAN, false);
    EXPECT_EQ(infos[0].Float.Value, 2.5);
}

TEST_F(Parameters, ShowAndReadTexts)
{
    infos[0].InitFloat("", "", "", -24, 24, 0, "{+0.2} dB");
    infos[1].InitFloat("", "", "", 0, 2, 0, "", &OxUnits::Percent);
    infos[2].InitEnum("", "", "", ItemNames, 3, 2);
    infos[3].InitSwitch("", "", "", false);
    infos[4].InitInt("", "", "", 0, 8, 3, "{0} steps");
    Create(5);
    // "shown" is the text for the position, and "read" is the position that the typed text leads
    // to. On the range from -24 to 24, 0.75 shows as -24 + 0.75 * 48 = +12 dB, and typing 12 gives
    // (12 + 24) / 48 = 0.75. With percent on 0 to 2, typing 100 means the value 1 and so position
    // 0.5. Units may be omitted, and names are matched without regard to case.
    struct Case {
        int index;
        double position;
        const char *shown, *typed;
        double read;
    };
    for (const Case& c : {Case{0, 0.75, "+12.00 dB", "12", 0.75},
                          {1, 0.25, "50.0%", "100", 0.5},
                          {2, 0.4, "Middle", "high", 1},
                          {2, 1, "High", "Low", 0},
                          {3, 0.3, "On", "Off", 0},
                          {4, 0.5, "4 steps", "2", 0.25}}) {
        EXPECT_EQ(plugin.GetParameterValueNameFrom01(c.index, c.position), c.shown);
        EXPECT_DOUBLE_EQ(plugin.ParseParameterValueName(c.index, c.typed), c.read) << c.typed;
    }
    // Part of a name isn't enough. The result is NaN, which SetParameter ignores, so unreadable
    // input leaves a parameter as it was.
    EXPECT_TRUE(std::isnan(plugin.ParseParameterValueName(2, "Mid")));
    EXPECT_EQ(infos[1].Float.Value, 0); // neither changes the parameter
    EXPECT_EQ(plugin.GetParameterValueName(4), "3 steps");
}

TEST_F(Parameters, TellTheInnerPlugin)
{
    infos[0].InitFloat("", "", "", 0, 1, 0);
    infos[0].Set(OxParameterInfo::NeedsUpdate, false);
    infos[1].InitFloat("", "", "", 0, 1, 0);
    Create(2);
    // With true as the last argument the value is set without a call of OnParameterChange. With
    // false the inner plugin is told, whether or not the parameter needs an update.
    plugin.SetParameter(0, 1, true);
    EXPECT_TRUE(inner.changes.IsEmpty());
    plugin.SetParameter(0, 0.5, false);
    inner.UpdateIfNeeded();
    EXPECT_EQ(inner.updates, 0);
    plugin.SetParameter(1, 0.5, false);
    // The first call runs the pending update and clears the request, so the second does nothing.
    // Parameter 0 never asks for one, because its NeedsUpdate flag is off.
    inner.UpdateIfNeeded();
    inner.UpdateIfNeeded();
    EXPECT_EQ(inner.updates, 1);
    EXPECT_EQ(inner.changes.GetCount(), 2);
    EXPECT_EQ(inner.changes[1], 1);
}

TEST_F(Parameters, GlideBesideTheirValue)
{
    infos[0].InitFloat("", "", "", 0, 1, 0.25);
    infos[0].Set(OxParameterInfo::Interpolated);
    Create(1);
    OxAutomationAdapter& group = Group(0);
    EXPECT_TRUE(group.IsParameterInterpolated(0));
    // From here on GetFloat() returns the gliding value, which starts at the parameter's own value
    // of 0.25.
    group.SetParameterInterpolating(0, true);
    EXPECT_EQ(infos[0].GetFloat(), 0.25);
    // The last argument true moves just the gliding value. GetParameter still reports 0.25, so a
    // glide doesn't show as a change of the parameter itself.
    group.SetParameter(0, 0.75, true);
    EXPECT_EQ(infos[0].GetFloat(), 0.75);
    EXPECT_EQ(group.GetParameter(0), 0.25);
    // A plain change sets both the value and the gliding value, so the two agree again.
    plugin.SetParameter(0, 0.5, false); // by the host or by modulation
    EXPECT_EQ(infos[0].GetFloat(), 0.5);
    EXPECT_EQ(group.GetParameter(0), 0.5);
}

TEST_F(Parameters, AreNamedAfterTheirGroups)
{
    OxRelaxed<bool> enabled = true;
    // A group with a pointer to its switch gets a parameter of its own, named after the group
    // twice. The LFO group below has no such pointer and yields none.
    infos[0].InitGroup("Filter 1", "", false, "", &enabled);
    infos[1].InitFloat("Drive", "", "", 0, 1, 0);
    infos[2].InitFloat("Hidden", "", "", 0, 1, 0);
    infos[2].Set(OxParameterInfo::Automatable, false);
    infos[3].InitSwitch("Side-chain", "", "", false);
    // Ends the group before this parameter, so its identifier has no prefix.
    infos[3].Set(OxParameterInfo::GroupEnd);
    infos[4].InitGroup("LFO", "", false, "");
    infos[5].InitFloat("Rate", "", "", 0, 1, 0);
    Create(6);
    ASSERT_EQ(plugin.GetParameterCount(), 4);
    const char* const identifiers[] = {"Filter 1 - Filter 1", "Filter 1 - Drive", "Side-chain", "LFO - Rate"};
    for (int i = 0; i < 4; i++)
        EXPECT_EQ(plugin.GetParameterID(i), identifiers[i]);
    // The map is searched by descriptor index, the plugin's list by position. Descriptors 2 and 4
    // yield no parameter, so descriptor 5 is the fourth group.
    EXPECT_EQ(map.Find(2), nullptr);
    EXPECT_EQ(map.Find(5), &Group(3));
    EXPECT_EQ(map.Find(5)->index, 5);
    plugin.SetParameter(0, 0, false);
    EXPECT_FALSE(enabled);
}

TEST_F(Parameters, RejectActions)
{
    // Actions have no value that could be automated, so creation throws instead of skipping them.
    infos[0].Kind = OxParameterInfo::ActionKind;
    EXPECT_THROW(Create(1), OxException);
}

TEST_F(Parameters, RemakeTemporaryOnes)
{
    infos[0].InitFloat("Fixed", "", "", 0, 1, 0);
    OxParameterInfo extra;
    extra.InitFloat("Extra", "", "", 0, 1, 0);
    inner.parameters.Flags |= OxPluginParameterTable::HasExtraSets;
    inner.parameters.ExtraDescriptors.Add(&extra);
    Create(1);
    // Removes the group of the extra set and leaves the fixed one. The second Create() must then
    // add just the extra one again: two groups, not three.
    plugin.DestroyTemporaryAutomationAdapters();
    Create(1);
    ASSERT_EQ(plugin.GetAutomationAdapters().GetCount(), 2);
    // Extra descriptors are numbered after the regular ones, so the first of them has index 1
    // here. Being temporary, it isn't part of the parameter count.
    EXPECT_EQ(map.Find(1), &Group(1));
    EXPECT_EQ(plugin.GetParameterCount(), 1);
}

TEST_F(Parameters, CustomOnesCallTheirOwner)
{
    struct Listener : OxEventTarget {
        void OnChange(OxOnNotifyParams*) { count++; }
        int count = 0;
    } listener;
    infos[0].InitFloat("Value", "", "", 0, 1, 0);
    infos[0].Order = 9;
    // The order passed here wins over the one in the descriptor, so the group gets 3 and not 9.
    // Create() isn't involved, which is why the indices have to be updated by hand.
    ParameterBaseCustom* group = CreateCustomParameter(plugin, infos[0], "LFO 1", 3);
    plugin.UpdateParameterIndices();
    EXPECT_EQ(infos[0].CustomParameter, group);
    EXPECT_EQ(group->order, 3);
    EXPECT_EQ(plugin.GetParameterID(0), "LFO 1 - Value");
    group->onChange.AddHandler(&listener, &Listener::OnChange);
    // Unlike the inner plugin's OnParameterChange, onChange is called for both kinds of setting.
    plugin.SetParameter(0, 1, true);
    plugin.SetParameter(0, 1, false);
    EXPECT_EQ(listener.count, 2);
}

TEST_F(Parameters, OfSignalGenerators)
{
    OxSignalGenerator generator;
    specials[0].Kind = OxSpecialParameterInfo::SignalGeneratorHarmonics;
    specials[0].Name = "Shape";
    specials[0].Prefix = "LFO";
    specials[0].Order = 10;
    specials[0].Object = &generator;
    Create(0, 1);
    // One special entry expands into 224 parameters, all named with "LFO - Shape" in front.
    ASSERT_EQ(plugin.GetParameterCount(), 4 + 32 + 32 + 4 + 14 + 138);
    struct Case {
        const char* identifier;
        double position;
        const char *shown, *typed;
        double read;
    };
    for (const Case& c : {Case{"LFO - Shape - Custom morph", 0.5, "50.0%", "25%", 0.25},
                          {"LFO - Shape - Shape", 0, "Exponencial", "7.5", 0.5},
                          {"LFO - Shape - Step sequencer - Value 32", 0.75, "50.0%", "-50", 0.25},
                          {"LFO - Shape - Transformations - Halve", 0, "-100.0%", "100", 1},
                          {"LFO - Shape - Shape harmonics - Phase 7", 0.5, "50.0%", "0.5", 0.5},
                          {"LFO - Shape - Shape harmonics - Level 1", 1, "100.0%", "100%", 1},
                          {"LFO - Shape - Harmonics - Phase 64", 0.5, "50.0%", "50", 0.5}}) {
        int index = plugin.FindParameterIndexByID(c.identifier);
        ASSERT_GE(index, 0) << c.identifier;
        // Cleared for each case, so that every single change has to raise it again.
        generator.UpdatePending = false;
        plugin.SetParameter(index, c.position, false);
        EXPECT_TRUE(generator.UpdatePending);
        // Compared as float, because the generator stores some of these values with that
        // precision.
        EXPECT_FLOAT_EQ(plugin.GetParameter(index), c.position) << c.identifier;
        EXPECT_EQ(plugin.GetParameterValueName(index), c.shown) << c.identifier;
        EXPECT_DOUBLE_EQ(plugin.ParseParameterValueName(index, c.typed), c.read) << c.identifier;
    }
    // Numbers in the names start at 1, so "Value 32" is element 31. Steps range from -1 to 1:
    // position 0.75 becomes 0.75 * 2 - 1 = 0.5.
    EXPECT_EQ(generator.StepValues[31], 0.5f);
    EXPECT_EQ(generator.Operations.HarmonicLevel[2], 1);
    EXPECT_EQ(generator.Harmonics.Phases[63], 0.5f);
    // Changes inside a special object are reported with -1, as no ordinary descriptor belongs to
    // them.
    EXPECT_EQ(inner.changes.GetLast(), -1);

    int lastType = plugin.FindParameterIndexByID("LFO - Shape - Step sequencer - Shape 1");
    // The topmost position selects a number past the last shape. It must still have a text, and
    // Prepare() must still succeed with it.
    plugin.SetParameter(lastType, 1, false); // one more than there are
    EXPECT_EQ(plugin.GetParameterValueName(lastType), "Wobble 4 mirror (2)");
    EXPECT_TRUE(generator.Prepare());

    for (int i = 0; i < plugin.GetAutomationAdapters().GetCount(); i++)
        Group(i).Randomize(1);
    EXPECT_LE(generator.StepDepth, 1);
}

TEST_F(Parameters, TellTheHostWhatAnEditorChanges)
{
    OxSignalGenerator generator;
    specials[0].Kind = OxSpecialParameterInfo::SignalGenerator;
    specials[0].Object = &generator;
    OxADSR adsr;
    specials[1].Kind = OxSpecialParameterInfo::ADSR;
    specials[1].Object = &adsr;
    OxEnvelope envelope;
    envelope.AddEndPoints(0, 1);
    // EditorSlot takes the address of a pointer to the control, so the editor is looked up through
    // the slot.
    OxControl envelopeEditor(nullptr), *slot = &envelopeEditor;
    specials[2].Kind = OxSpecialParameterInfo::Envelope;
    specials[2].Object = &envelope;
    specials[2].EditorSlot = &slot;
    Create(0, 3);
    // Hides the fixture's host within this test. This one records the automation that is sent to
    // it.
    Reports host;
    plugin.SetAdapter(&host);
    for (OxAutomationAdapter* group : plugin.GetAutomationAdapters())
        group->ConnectEditor();
    // Sets everything to a known position. Since these changes come from the host, they must not
    // be sent back to it.
    for (int i = 0; i < plugin.GetParameterCount(); i++)
        plugin.SetParameter(i, 0.25, false); // by the host itself
    // Changes two values directly, as an editor would. Both range from -1 to 1, so 0.5 lies at
    // position 0.75.
    generator.StepValues[3] = 0.5f;
    envelope.Points[0].c = 0.5;
    // Writes every parameter back at its present value before the editors have told of their
    // edits. The edits must still count as unreported afterwards, or the host would never hear of
    // them.
    for (int i = 0; i < plugin.GetParameterCount(); i++)
        plugin.SetParameter(i, plugin.GetParameter(i), true); // by a block that begins at this moment
    // The first round reports the two edits and the second finds nothing new. The ADSR calls send
    // nothing at all, since no value of it differs.
    for (int i = 0; i < 2; i++) {
        generator.Edited.Call({});
        adsr.Edited.Call({});
        envelopeEditor.OnNotify.Call({});
    }
    ASSERT_EQ(host.indices.GetCount(), 2);
    for (int index : host.indices)
        EXPECT_FLOAT_EQ(plugin.GetParameter(index), 0.75);
    // The plugin belongs to the fixture and outlives this local host, so the connection has to be
    // cut here.
    plugin.SetAdapter(nullptr);
}

TEST_F(Parameters, OfADSREnvelopes)
{
    OxADSR adsr;
    specials[0].Kind = OxSpecialParameterInfo::ADSR;
    specials[0].Object = &adsr;
    Create(0, 1);
    ASSERT_EQ(plugin.GetParameterCount(), 11);
    plugin.SetParameter(1, 0.5, false);
    EXPECT_DOUBLE_EQ(adsr.Attack, 0.625);
    EXPECT_DOUBLE_EQ(plugin.GetParameter(1), 0.5);
    // The text counts in thousandths of the stored value: 625 stands for an attack of 0.625, which
    // lies at position 0.5.
    EXPECT_DOUBLE_EQ(plugin.ParseParameterValueName(1, "625"), 0.5);
    double end = adsr.GetReleaseEnd();
    plugin.SetParameter(4, 1, false);
    EXPECT_GT(adsr.GetReleaseEnd(), end);

    // Earlier settings have already been reported, so the count is compared with the one from
    // here. Parameter 10 keeps its value but doesn't notify the inner plugin.
    int changes = inner.changes.GetCount();
    plugin.SetParameter(10, 0.25, false);
    EXPECT_EQ(plugin.GetParameter(10), 0.25);
    EXPECT_EQ(inner.changes.GetCount(), changes);
}

TEST_F(Parameters, OfEnvelopesKeepTheirPointsInOrder)
{
    OxEnvelope envelope(0, 1, -1, 1);
    envelope.AddEndPoints(0, 0);
    envelope.Points.Insert(1, OxEnvelopePoint(0.5, 0));
    specials[0].Kind = OxSpecialParameterInfo::Envelope;
    specials[0].Object = &envelope;
    Create(0, 1);
    ASSERT_EQ(plugin.GetParameterCount(), 20);
    // Each point has four parameters, so 0 is the x of the first point, 4 and 5 are x and y of the
    // second, and 12 would belong to a fourth. A point can't reach its neighbours: between 0 and 1
    // it stops 1e-10 away from either.
    plugin.SetParameter(4, 0, false);
    EXPECT_DOUBLE_EQ(envelope.Points[1].x, 1e-10);
    plugin.SetParameter(4, 1, false);
    EXPECT_DOUBLE_EQ(envelope.Points[1].x, 1 - 1e-10);
    plugin.SetParameter(0, 0.5, false); // fixed
    EXPECT_EQ(envelope.Points[0].x, 0);
    // y ranges from -1 to 1, so 0.75 becomes 0.5, while the text shows the position of 75%.
    plugin.SetParameter(5, 0.75, false);
    EXPECT_DOUBLE_EQ(envelope.Points[1].y, 0.5);
    EXPECT_EQ(plugin.GetParameterValueName(5), "75.0%");

    int changes = inner.changes.GetCount();
    // Just three points exist. Setting a missing one changes nothing and isn't reported, and
    // reading gives 0 and an empty text.
    plugin.SetParameter(12, 1, false); // no such point
    EXPECT_EQ(plugin.GetParameter(12), 0);
    EXPECT_EQ(plugin.GetParameterValueName(12), "");
    EXPECT_EQ(inner.changes.GetCount(), changes);
}
} // namespace
