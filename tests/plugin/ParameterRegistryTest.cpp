/*
 * Tests how a plugin numbers the parameters of its automation groups, finds them by identifier,
 * passes changes to the host and refreshes editors. Groups are added first and numbered by
 * UpdateParameterIndices(). After that, a parameter's index is its group's firstIndex plus its
 * place within the group. FakePlugin brings one parameter of its own, which takes index 0 and
 * shifts the others by one.
 */
#include "core/Thread.h"
#include "plugin/FakePlugin.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {
struct FakeHost : OxAudioPluginAdapter {
    void SendAutomation(int index, double value) override
    {
        // Both lists grow together, so equal positions in them belong to the same report.
        indices.Add(index);
        values.Add(value);
    }
    void GenerateMIDIEvent(int, const uint8_t*) override {}
    void ReportLatency() override { latencyReports++; }

    OxList<int> indices;
    OxList<double> values;
    int latencyReports = 0;
};

// The group gets no index here: callers add all their groups and then call
// UpdateParameterIndices(). The plugin takes the group over, and the tests never delete it.
FakeGroup* AddGroup(FakePlugin& plugin, const char* name, int count, int order = 0, bool temporary = false)
{
    auto* group = new FakeGroup(name, count);
    group->order = order;
    group->temporary = temporary;
    group->plugin = &plugin;
    plugin.AddAutomationAdapter(group);
    return group;
}
} // namespace

TEST(ParameterRegistry, NumbersGroupsByTheirOrder)
{
    FakePlugin plugin; // brings one parameter along
    FakeGroup* last = AddGroup(plugin, "last", 3, 5);
    AddGroup(plugin, "empty", 0, 1);
    FakeGroup* extra = AddGroup(plugin, "extra", 2, 1, true);
    FakeGroup* middle = AddGroup(plugin, "middle", 4, 1);
    plugin.UpdateParameterIndices();
    // Index 0 is the plugin's own, the empty group takes none, extra gets 1 and 2, middle 3 to 6
    // and last 7 to 9. Groups of equal order stay in the order in which they were added.
    EXPECT_EQ(extra->firstIndex, 1);
    EXPECT_EQ(middle->firstIndex, 3);
    EXPECT_EQ(last->firstIndex, 7);
    // The count is 1 + 4 + 3, although indices up to 9 are valid while the temporary group exists.
    // It is therefore no limit for indices at this point.
    EXPECT_EQ(plugin.GetParameterCount(), 8); // without the temporary ones

    plugin.SetParameter(6, 0.25, false);
    EXPECT_EQ(middle->values[3], 0.25);
    EXPECT_EQ(plugin.GetParameter(6), 0.25);
    EXPECT_TRUE(plugin.GetParameterID(9) == "last - C");
    // 10 is the first index after the last group. Indices outside are ignored when setting, and
    // reading them gives fixed answers: value 0, default 0.5 and an empty name.
    for (int outside : {-1, 10, 1000000}) {
        plugin.SetParameter(outside, 1, false);
        EXPECT_EQ(plugin.GetParameter(outside), 0);
        EXPECT_EQ(plugin.GetParameterDefaultValue(outside), 0.5);
        EXPECT_TRUE(plugin.GetParameterName(outside).IsEmpty());
    }
    // NaN is dropped and the earlier value stays.
    plugin.SetParameter(6, std::nan(""), false);
    EXPECT_EQ(middle->values[3], 0.25);

    plugin.DestroyTemporaryAutomationAdapters();
    // Removing the temporary group renumbers the rest at once, with no further call: middle now
    // has 1 to 4 and last has 5 to 7.
    EXPECT_EQ(middle->firstIndex, 1);
    EXPECT_EQ(plugin.FindParameterIndexByID("last - C"), 7);
}

TEST(ParameterRegistry, FindsParametersUnderOldNames)
{
    FakePlugin plugin;
    FakeGroup* group = AddGroup(plugin, "Filter", 4);
    group->names[0] = "Left Gain";
    group->names[1] = "Shape - Shape";
    group->names[2] = "Resonance range";
    AddGroup(plugin, "Band 1 Peak", 1)->names[0] = "Frequency";
    plugin.UpdateParameterIndices();

    // "exact" is the result of the plain search by identifier, which ignores case but needs the
    // right form. "index" is the result of the tolerant search, which also accepts reordered or
    // similar words and has to cope with unbalanced brackets.
    struct {
        const char* identifier;
        int index;
        int exact;
    } const cases[] = {
        {"Filter - Left Gain", 1, 1},
        {"filter - left gain", 1, 1},
        {"Peak - Frequency", 5, 5},
        {"Filter Gain (Left)", 1, -1},
        {"Filter Shape", 2, -1},
        {"Resonance range of a filter", 3, -1}, // the most similar one
        {"Something else", -1, -1},             // whoever moved it now moves nothing
        {"((((", -1, -1},
        {"a ((b) c)", -1, -1},
        {"(x) (y) (", -1, -1},
        {"", 0, 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(plugin.FindParameterIndexByID(c.identifier), c.exact) << c.identifier;
        OxString id;
        EXPECT_EQ(plugin.FindParameterIndexCompatible(c.identifier, &id), c.index) << c.identifier;
        // The tolerant search reports the present identifier only if the plain search fails. For
        // an exact match the string stays empty.
        EXPECT_TRUE(c.exact >= 0 ? id.IsEmpty() : id == plugin.GetParameterID(c.index)) << c.identifier;
    }
}

TEST(ParameterRegistry, PicksAmongWhatIsNotExcluded)
{
    FakePlugin plugin;
    AddGroup(plugin, "LFO", 5);
    plugin.UpdateParameterIndices();
    OxStringList words;
    words.Add("LFO");
    // The choice is random, hence the repetition. All five LFO parameters are excluded by the
    // word, so index 0 is the only one left, and once "Gain" is excluded as well the answer is -1.
    for (int i = 0; i < 20; i++)
        EXPECT_EQ(plugin.PickRandomParameter(words), 0);
    words.Add("Gain");
    EXPECT_EQ(plugin.PickRandomParameter(words), -1);
}

TEST(ParameterRegistry, TellsTheHost)
{
    FakePlugin plugin;
    FakeGroup* group = AddGroup(plugin, "Group", 2);
    plugin.UpdateParameterIndices();
    // Without an adapter this must do nothing: the first report that the host sees below is the
    // later one for index 2.
    group->SendAutomationValue(0, 1); // nobody there yet
    FakeHost host;
    plugin.SetAdapter(&host);
    group->values[1] = 0.5;
    // SendAutomation reads the group's present value, while SendAutomationValue sends the number
    // it is given. Place 1 in the group is index 1 + 1 = 2 for the host.
    group->SendAutomation(1);
    group->SendAutomationValue(0, 0.25);
    EXPECT_EQ(host.indices[0], 2);
    EXPECT_EQ(host.values[0], 0.5);
    EXPECT_EQ(host.values[1], 0.25);

    plugin.effectLatency = 7;
    plugin.UpdateLatency();
    // The latency hasn't changed since the first call, so the host isn't told again.
    plugin.UpdateLatency();
    EXPECT_EQ(host.latencyReports, 1);
}

TEST(ParameterRegistry, RandomizesWithinTheAmount)
{
    FakeGroup group("Group", 8);
    std::fill_n(group.values, 8, 0.5);
    group.Randomize(0);
    EXPECT_EQ(group.values[7], 0.5);
    // The amount limits the distance from the present value, so everything must stay between 0.4
    // and 0.6, and at least one value has to move.
    group.Randomize(0.1);
    double spread = 0;
    for (double value : group.values)
        spread = std::max(spread, std::fabs(value - 0.5));
    EXPECT_GT(spread, 0);
    EXPECT_LE(spread, 0.1);
}

TEST(ParameterRegistry, ShowsChangesOnce)
{
    FakePlugin plugin;
    FakeGroup* quiet = AddGroup(plugin, "Quiet", 1);
    plugin.UpdateParameterIndices();
    // Many requests before an update merge into one, and the second update finds nothing left to
    // do.
    for (int i = 0; i < 1000; i++)
        plugin.NeedUpdateEditor(plugin.gain);
    for (int i = 0; i < 2; i++)
        plugin.UpdateEditorParameters();
    EXPECT_EQ(plugin.gain->editorUpdates, 1);
    EXPECT_EQ(quiet->editorUpdates, 0);

    OxXMLItem state;
    // Saving comes first and fills the state that the second pass loads. Saving leaves the editors
    // alone, while loading refreshes all of them, even for a group whose value stayed the same.
    for (bool saves : {true, false}) {
        OxStoreContext context(saves, state);
        plugin.Store(context);
        plugin.UpdateEditorParameters();
        EXPECT_EQ(quiet->editorUpdates, !saves);
    }
}
