/*
 * Feeds peaks with their lengths in samples to a level meter, checking its rise, decay and hold.
 */
#include "dsp/PeakLevels.h"

#include <gtest/gtest.h>

TEST(PeakLevels, RiseAtOnceFallSlowlyAndHoldPeaks)
{
    OxPeakLevels levels;
    levels.SetSampleRate(1000);
    levels.Feed(1, 0.8, 10);
    EXPECT_NEAR(levels.GetLevel(1), 0.8, 1e-9);
    for (int i = 0; i < 30; i++)
        levels.Feed(1, 0, 10);
    EXPECT_NEAR(levels.GetLevel(1) * levels.GetLevel(1), 0.64 * std::exp(-1), 1e-9); // after 0.3 seconds
    EXPECT_EQ(levels.GetHeld(1), 0.8);
    // With the 300 samples before, this makes 2000, and the held peak gives way.
    levels.Feed(1, 0.1, 1700);
    EXPECT_EQ(levels.GetHeld(1), 0.1); // after 2 seconds
    EXPECT_EQ(levels.GetHighest(), 0.8);
    EXPECT_EQ(levels.GetLevel(0), 0);
}
