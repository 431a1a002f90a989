/*
 * Checks one parameter descriptor at a time, without a plugin around it: how names are joined, how
 * positions from 0 to 1 become values, how a changed value glides from block to block, who owns
 * the preset manager and what randomizing may produce. The glide test is a single sequence in
 * which every step starts from the state that the steps before it left, so its lines can't be
 * reordered or removed one by one.
 */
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
    // The position is raised to the power 2^Scale before it is spread over the range from 2 to 10.
    // Position 0.5 gives 2 + 8 * 0.5 = 6, then 2 + 8 * 0.25 = 4, then 2 + 8 * 0.0625 = 2.5.
    for (auto [scale, value] : {std::pair(0, 6.0), {1, 4.0}, {2, 2.5}}) {
        info.Scale = scale;
        EXPECT_DOUBLE_EQ(info.ValueFrom01(0.5), value);
        EXPECT_DOUBLE_EQ(info.ValueTo01(value), 0.5);
    }
}

TEST(ParameterInfo, ChangesTakeTheirTime)
{
    OxParameterInfo info;
    info.InitFloat("x", "x", OxString(), 0, 1, 0);
    double start, end;
    // Each call stands for one block: GetRamp moves the glide on by that many frames, and it
    // returns true only if the block starts and ends at different values.
    auto expect = [&](int frames, double from, double to) {
        EXPECT_EQ(info.GetRamp(frames, start, end), from != to);
        EXPECT_DOUBLE_EQ(start, from);
        EXPECT_DOUBLE_EQ(end, to);
    };
    // A full glide takes 100 frames, so 25 frames cover a quarter of the way. The third block
    // would overshoot and stops at 1, and a block longer than the glide spreads the change over
    // its whole length.
    info.ShortestGlide = 100;
    info.Float.Value = 1;
    expect(25, 0, 0.25);
    expect(50, 0.25, 0.75);
    expect(50, 0.75, 1);
    expect(50, 1, 1);
    info.Float.Value = 0;
    expect(200, 1, 0);

    auto modulate = [&](double value) {
        info.Float.Value = value;
        info.IsModulated = true;
    };
    modulate(1); // takes over
    expect(50, 0, 0.5);
    // Once modulation has taken over, the value is reached by the end of the block, however short
    // that is. The flag lasts for one block, so the next plain change glides over 100 frames
    // again: from 0.2 half of the way to 1 is 0.6.
    modulate(0.9);
    expect(50, 0.5, 0.9);
    modulate(0.2);
    expect(50, 0.9, 0.2);
    info.Float.Value = 1; // modulation has ended
    expect(50, 0.2, 0.6);
    info.EndGlide();
    expect(50, 1, 1);

    // With 200 frames to the next block a plain change takes 200 frames, so 50 of them move it by
    // 0.25. Played notes and the first modulated block still use ShortestGlide and move by 0.5.
    info.FramesToNextBlock = 200; // but for notes and modulation
    info.Float.Value = 0;
    expect(50, 1, 0.75);
    info.EndGlide();
    info.Float.Value = 1;
    info.IsPlayed = true;
    expect(50, 0, 0.5);
    info.EndGlide();
    modulate(0);
    expect(50, 1, 0.5);
    info.EndGlide();
    expect(50, 0, 0);
    // A repeated note counts as activity although the value stays the same. The block after it
    // uses up the flag, which is why the next change takes 200 frames again.
    info.IsPlayed = true; // the same note again
    EXPECT_FALSE(info.IsAtRest());
    expect(50, 0, 0);
    info.Float.Value = 1;
    expect(100, 0, 0.5);
    expect(100, 0.5, 1);

    // While Ramping is set, the glide heads for RampValue and not for Value, which is still 1
    // here.
    info.Set(OxParameterInfo::Ramping); // the host's glide counts
    info.Float.RampValue = 0.5;
    expect(200, 1, 0.5);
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
            // Both descriptors hold the same pointer. If the copy deleted the manager at the end
            // of this scope, alive would drop to 0 too early and info would be left with a
            // dangling pointer.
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
        // Collects one bit for each value seen: -2 to 2 become bits 0 to 4, which makes 31 when
        // all have occurred, and the three choices make 7. So both ends of a range must turn up,
        // too.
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
