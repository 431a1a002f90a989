/*
 * Checks how a multi-parameter moves a knob by banks, as a gliding switch and as a trigger, how
 * its value reads as text, and what a change of places does. The fixture aims one multi-parameter
 * at knob 0 of a Rack and reads that knob back. SetValue moves the knob at once, whereas a switch
 * glides, so Run feeds it silence cell by cell.
 */
#include "modulation/Rack.h"

namespace {
using Mode = OxMultiParameterMode;

class MultiParameter : public testing::Test {
protected:
    void Switch(bool on) { multiParameter.Value.Float.Value = on; }
    double Run(int cells)
    {
        // A cell in which nothing moves is skipped, and the knob keeps its last position.
        for (int i = 0; i < cells; i++)
            if (multiParameter.SyncSwitchWithValue())
                rack.Run(multiParameter, std::vector<float>(Rack::Cell));
        return rack.knobs->values[0];
    }

    // Has to stay ahead of the two references, which are initialized from it.
    Rack rack;
    OxMultiParameter& multiParameter = rack.plugin.MultiParameters[1];
    OxMultiParameterParameter& target = rack.Aim(multiParameter, 0);
};
} // namespace

TEST_F(MultiParameter, GoesThroughBanks)
{
    multiParameter.Mode = Mode::Banks;
    for (int i = 0; i < 4; i++)
        target.Banks[i] = i * i / 10.0f;
    // The banks hold 0, 0.1, 0.4 and 0.9. A value of 0.49 lies at 0.49 * 3 = 1.47, so
    // interpolation gives 0.1 + 0.47 * 0.3 = 0.241 and the nearest is bank 1, while 0.5 lies at
    // 1.5 and rounds up to bank 2.
    struct {
        double value, between, nearest;
    } cases[] = {{0, 0, 0}, {0.5, 0.25, 0.4}, {0.49, 0.241, 0.1}, {1, 0.9, 0.9}};
    for (const auto& c : cases) {
        for (bool interpolate : {true, false}) {
            target.Interpolate = interpolate;
            multiParameter.SetValue(c.value);
            EXPECT_NEAR(rack.knobs->values[0], interpolate ? c.between : c.nearest, 1e-6) << c.value;
        }
    }
}

TEST_F(MultiParameter, GlidesAsASwitch)
{
    multiParameter.Mode = Mode::Switch;
    multiParameter.Value.Float.Value = 0;
    multiParameter.SwitchTime.Float.Value = 0.1; // 150 cells
    EXPECT_FALSE(multiParameter.SyncSwitchWithValue());
    Switch(true);
    EXPECT_NEAR(Run(75), 0.5, 1e-9);
    EXPECT_TRUE(multiParameter.IsOn());
    Switch(false); // turns back on its way
    // 30 of 150 cells take 0.2 from the 0.5 reached so far, without a jump to either end.
    EXPECT_NEAR(Run(30), 0.3, 1e-9);
    Switch(true);
    EXPECT_NEAR(Run(200), 1, 1e-9);
    EXPECT_FALSE(multiParameter.SyncSwitchWithValue());
    EXPECT_FALSE(multiParameter.Press());
    multiParameter.SwitchTime.Float.Value = 0;
    EXPECT_EQ(Run(1), 0);
}

TEST_F(MultiParameter, TriggersOnce)
{
    multiParameter.Mode = Mode::Trigger;
    multiParameter.SwitchTime.Float.Value = 0.1;
    Switch(true);
    EXPECT_NEAR(Run(75), 0.5, 1e-9);
    EXPECT_EQ(multiParameter.Value.Float.Value, 0);
    // 75 + 80 cells are five past the 150 of the rise, so the knob is still near the top before it
    // falls back by itself.
    EXPECT_GT(Run(80), 0.9);
    EXPECT_EQ(Run(200), 0);
    EXPECT_FALSE(multiParameter.SyncSwitchWithValue());
}

TEST_F(MultiParameter, ReadsByWhatItMoves)
{
    target.RangeMode = OxRangeMode::Interval;
    target.Value.Float.Value = 0.8;
    target.MaxValue.Float.Value = 0.2;
    for (int i = 0; i < 4; i++)
        target.Banks[i] = i / 10.0f;
    // The interval runs downwards: 0.8 - 0.25 * 0.6 = 0.65 reads as 650. In Banks, 0.5 lies at
    // 1.5, which is 2.50 when counted from one, and halfway between 0.1 and 0.2.
    struct {
        int mode, valueMode;
        const char* text;
        double value;
    } cases[] = {
        {Mode::Normal, OxMultiParameterValueMode::Percents, "25.0%", 0.25},
        {Mode::Normal, OxMultiParameterValueMode::ByFirstParameter, "650.000", 0.25},
        {Mode::Banks, OxMultiParameterValueMode::Percents, "2.50", 0.5},
        {Mode::Banks, OxMultiParameterValueMode::ByFirstParameter, "150.000", 0.5},
    };
    for (const auto& c : cases) {
        multiParameter.Mode = c.mode;
        multiParameter.ValueMode = c.valueMode;
        EXPECT_EQ(Text(multiParameter.Value.FormatValue(c.value)), c.text);
        EXPECT_NEAR(multiParameter.Value.ParseValue(c.text), c.value, 1e-6) << c.text;
        EXPECT_TRUE(std::isnan(multiParameter.Value.ParseValue("loud")));
    }
    multiParameter.Mode = Mode::Normal;
    multiParameter.ValueMode = OxMultiParameterValueMode::ByFirstParameter;
    EXPECT_TRUE(std::isnan(multiParameter.Value.ParseValue("900"))); // out of its reach
}

TEST_F(MultiParameter, ChangesPlaces)
{
    for (OxMultiParameter& each : rack.plugin.MultiParameters)
        each.Name = OxString::FromInt64(each.Index);
    // The last one goes to index 1, which pushes the one with the target from 1 to 2.
    rack.plugin.MultiParameters[3].OnMenuCommand(OxMultiParameter::MoveToFirst + 1);
    std::string names;
    for (OxMultiParameter& each : rack.plugin.MultiParameters)
        names += Text(each.Name);
    EXPECT_EQ(names, "0312");
    EXPECT_TRUE(rack.plugin.MultiParameters[2].HasAssignedTarget());
}
