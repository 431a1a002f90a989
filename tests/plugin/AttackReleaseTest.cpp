/*
 * Runs short signals through the attack and release processor and compares levels at chosen
 * samples. Most tests go through Follow, which updates the processor and gives it a new channel,
 * so that runs with different settings can be compared; the window test keeps one channel on
 * purpose. The last test covers only the storing of settings.
 */
#include "core/StoreContext.h"
#include "plugin/follower/AttackReleaseProcessor.h"

#include <gtest/gtest.h>

namespace {
using Settings = OxAttackReleaseProcessor::Settings;

// The levels of a burst: half a second of full level, then silence.
OxList<float> Follow(OxAttackReleaseProcessor& processor, Settings settings)
{
    // At this rate the 4000 samples of the burst last half a second. Index 3999 is the end of the
    // rise and 7999 the end of the fall.
    settings.SampleRate = 8000;
    processor.Update(settings);
    OxFollower::Channel channel;
    processor.PrepareBlock(channel);
    OxList<float> levels;
    levels.Resize(4000, 1);
    levels.Resize(8000, 0);
    processor.Process(channel, levels.GetData(), levels.GetCount());
    return levels;
}

TEST(AttackRelease, EveryModeRisesAndFalls)
{
    for (int mode = 0; mode < OxAttackReleaseMode::GetCount(); mode++) {
        OxAttackReleaseProcessor processor;
        Settings settings;
        settings.AttackMode = settings.ReleaseMode = mode;
        OxList<float> levels = Follow(processor, settings);
        EXPECT_GT(levels[3999], 0.99) << mode;
        EXPECT_LT(levels[7999], 0.01) << mode;
        EXPECT_GT(levels[4001], levels[4002]) << mode;
    }
}

TEST(AttackRelease, FlatShapesAreLinear)
{
    OxAttackReleaseProcessor fast, custom;
    Settings settings;
    settings.ReleaseMode = OxAttackReleaseMode::Slow;
    OxList<float> expected = Follow(fast, settings);
    settings.AttackMode = settings.ReleaseMode = OxAttackReleaseMode::Custom;
    OxList<float> levels = Follow(custom, settings);
    for (int i = 0; i < levels.GetCount(); i++)
        ASSERT_NEAR(levels[i], expected[i], 1e-6);

    // Follow updates the processor again with the same settings, so the steeper start at sample 1
    // can come only from the raised points.
    for (OxEnvelopePoint& point : custom.AttackShape.Points)
        point.y = 4;
    EXPECT_GT(Follow(custom, settings)[1], levels[1]);
}

TEST(AttackRelease, ReleaseTimesFollowTheLevel)
{
    Settings settings;
    settings.Attack = 0;
    settings.Release = 0.5;
    settings.ReleaseMode = OxAttackReleaseMode::Slow;
    OxAttackReleaseProcessor processor;
    // Sample 4400 lies 50 ms into the release, while the level is still on its way down.
    float manual = Follow(processor, settings)[4400];
    for (int mode : {OxReleaseTimeMode::Automatic, OxReleaseTimeMode::AutomaticFast,
                     OxReleaseTimeMode::Linear1, OxReleaseTimeMode::Linear2}) {
        settings.ReleaseTimeMode = mode;
        EXPECT_LT(Follow(processor, settings)[4400], manual) << mode; // shorter as the level falls
    }
    settings.ReleaseTimeMode = OxReleaseTimeMode::Opto;
    for (double threshold : {0.0, 1.0}) {
        settings.Threshold = threshold;
        float level = Follow(processor, settings)[7999];
        EXPECT_GT(level, 0.01);
        EXPECT_LT(level, 1);
    }
}

TEST(AttackRelease, KeepsTheLevelWhileTheWindowChanges)
{
    OxAttackReleaseProcessor processor;
    OxFollower::Channel channel;
    // The channel lives on through all four lengths. An input of 0.25 comes out as its root, 0.5,
    // and must do so right after each change, without a dip while a longer window fills.
    for (double length : {0.0, 0.02, 0.01, 0.05}) {
        processor.Update({.SampleRate = 8000, .Attack = 0, .Release = 0, .RMSLength = length});
        processor.PrepareBlock(channel);
        float levels[] = {0.25f, 0.25f};
        processor.Process(channel, levels, 2);
        EXPECT_NEAR(levels[1], 0.5, 1e-6) << length;
    }
}

TEST(AttackRelease, SettingsAreKeptWhenMissing)
{
    Settings settings;
    settings.AttackMode = OxAttackReleaseMode::Slow;
    settings.Threshold = 0.5;
    OxXMLItem item("x");
    settings.Store(OxStoreContext(true, item));
    EXPECT_EQ(item.GetAttributes().GetCount(), 10);
    EXPECT_EQ(item.GetAttribute("AttackMode"), "Slow");
    EXPECT_EQ(item.GetAttribute("TrueRMS"), "1");

    item.RemoveAttribute("Threshold");
    item.SetAttribute("AttackMode", "unknown");
    // With false the same Store reads. The missing threshold leaves 0.5 in place, but an unknown
    // mode name gives Fast and doesn't keep Slow.
    settings.Store(OxStoreContext(false, item));
    EXPECT_EQ(settings.Threshold, 0.5);
    EXPECT_EQ(settings.AttackMode, OxAttackReleaseMode::Fast);
}
} // namespace
