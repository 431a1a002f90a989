#include "plugin/parameters/ParameterInfo.h"
#include "presets/PresetManagerBase.h"

#include <gtest/gtest.h>

namespace {
TEST(ParameterInfo, JoinsNames)
{
    EXPECT_EQ(OxJoinNames("A", ""), "A");
    EXPECT_EQ(OxJoinNames("", "B"), "B");
    EXPECT_EQ(OxJoinNames("A", "B"), "A - B");
}

TEST(ParameterInfo, ScalesInvert)
{
    OxParameterInfo info;
    info.InitFloat("x", "x", OxString(), 2, 10, 2);
    for (auto [scale, value] : {std::pair(0, 6.0), {1, 4.0}, {2, 2.5}}) {
        info.Scale = scale;
        EXPECT_DOUBLE_EQ(info.ValueFrom01(0.5), value);
        EXPECT_DOUBLE_EQ(info.ValueTo01(value), 0.5);
    }
}

TEST(ParameterInfo, RampsOncePerChange)
{
    OxParameterInfo info;
    info.InitFloat("x", "x", OxString(), 0, 1, 0);
    double start, step;
    info.Float.Value = 1;
    EXPECT_TRUE(info.GetRamp(4, start, step));
    EXPECT_EQ(start, 0);
    EXPECT_EQ(step, 0.25);
    EXPECT_FALSE(info.GetRamp(4, start, step));
    EXPECT_EQ(start, 1);
    EXPECT_EQ(step, 0);

    info.Set(OxParameterInfo::Ramping); // the host's glide counts
    info.Float.RampValue = 0.5;
    EXPECT_TRUE(info.GetRamp(1, start, step));
    EXPECT_EQ(start + step, 0.5);
}

TEST(ParameterInfo, CopiesDontOwnThePresets)
{
    struct Manager : OxPresetManagerBase {
        explicit Manager(int& alive) : alive(alive) { alive++; }
        ~Manager() override { alive--; }
        int RandomizeUsingPresets() override { return 0; }
        int& alive;
    };
    int alive = 0;
    {
        OxParameterInfo info;
        info.PresetManager = new Manager(alive);
        {
            OxParameterInfo copy(info);
            EXPECT_EQ(copy.PresetManager, info.PresetManager);
        }
        EXPECT_EQ(alive, 1);
    }
    EXPECT_EQ(alive, 0);
}

TEST(ParameterInfo, RandomValuesStayWithinLimits)
{
    static const char* const names[] = {"a", "b", "c"};
    OxParameterInfo number, whole, choice, fixed;
    number.InitFloat("x", "x", OxString(), -1, 3, 1);
    number.Scale = 2;
    whole.InitInt("x", "x", OxString(), -2, 2, 0);
    choice.InitEnum("x", "x", OxString(), names, 3, 1);
    fixed.InitFloat("x", "x", OxString(), 0, 1, 0.5);
    fixed.Set(OxParameterInfo::Randomizable, false);
    uint32_t wholes = 0, choices = 0;
    for (int i = 0; i < 300; i++) {
        for (OxParameterInfo* info : {&number, &whole, &choice, &fixed})
            info->Randomize(false, i % 2 ? 1 : 0.3);
        ASSERT_GE(number.Float.Value, -1);
        ASSERT_LE(number.Float.Value, 3);
        ASSERT_EQ(number.Float.Value, number.Float.PreviousValue);
        wholes |= 1 << (whole.Integer.Value + 2);
        choices |= 1 << choice.Enumeration.Value;
    }
    EXPECT_EQ(wholes, 31u);
    EXPECT_EQ(choices, 7u);
    EXPECT_EQ(fixed.Float.Value, 0.5);

    number.Float.Value = 2;
    number.Randomize(false, 0);
    EXPECT_DOUBLE_EQ(number.Float.Value, 2);
}
} // namespace
