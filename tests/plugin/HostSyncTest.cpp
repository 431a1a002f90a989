/*
 * Checks how a note length, a note type and the host's tempo become a rate, a phase and its
 * increment. The infos act as the controls: a test changes their values, and Update turns them
 * into Rate. Storing goes the other way, from the notes to XML attributes and back.
 */
#include "plugin/midi/AudioPluginHostSync.h"
#include "plugin/midi/MIDIProcessor.h"

#include <gtest/gtest.h>

namespace {
struct HostSync : testing::Test {
    HostSync() { sync.Initialize(infos[0], infos[1], infos[2], infos[3], "", false); }

    OxParameterInfo infos[4];
    OxAudioPluginHostSync sync;
    OxMIDIState host;
};

TEST_F(HostSync, FollowsTempoAndPosition)
{
    // The -1 marks what a call left untouched, here because syncing is off.
    double phase = -1, increment = -1;
    sync.Update();
    sync.ComputeRateAndPhase(host, phase, increment, 48000);
    EXPECT_EQ(increment, -1);

    sync.Enabled = true;
    sync.ComputeRateAndPhase(host, phase, increment, 48000);
    EXPECT_DOUBLE_EQ(increment, 1 / 24000.0);
    EXPECT_EQ(phase, -1); // the host doesn't tell where it is
    host.Position = 3.5;
    sync.ComputeRateAndPhase(host, phase, increment, 48000);
    EXPECT_DOUBLE_EQ(phase, 0.75);
}

TEST_F(HostSync, BothFormsKnowTheSameNotes)
{
    OxParameterInfo group, length, phase;
    OxAudioPluginHostSyncSimple simple;
    simple.Initialize(group, length, phase, "");
    EXPECT_STREQ(length.Enumeration.ItemNames[length.Enumeration.Value], "1 / 4");
    for (int i = 0; i < length.Enumeration.Count; i++) {
        length.Enumeration.Value = i;
        simple.Update();
        infos[1].Enumeration.Value = i / 4;
        // The simple list has four entries per length, with the types in the order 0, 3, 2, 1.
        // Entry 6 is thus length 1, type 2.
        infos[2].Enumeration.Value = (4 - i % 4) % 4;
        sync.Update();
        ASSERT_EQ(simple.Rate, sync.Rate) << length.Enumeration.ItemNames[i];
    }
    // The loop only compares both forms, so this pins an absolute value.
    infos[1].Enumeration.Value = 9;
    infos[2].Enumeration.Value = 1;
    sync.Update();
    EXPECT_EQ(sync.Rate, 6);
}

TEST_F(HostSync, StoresNotesAsPowersOfTwo)
{
    OxXMLItem item("x");
    sync.Store(OxStoreContext(true, item));
    EXPECT_EQ(item.GetAttributes().GetCount(), 1);
    EXPECT_EQ(item.GetAttribute("Length"), "2");

    // Both values are limited: the length to -7, which is 1/128, and the type to the one with the
    // factor 1.25.
    item.SetAttribute("Length", -99);
    item.SetAttribute("Type", 99);
    sync.Store(OxStoreContext(false, item));
    EXPECT_EQ(sync.Rate, 1.25 / 128);
    item.SetAttribute("Length", 1);
    // A missing type returns to the factor 1, hence 2 and not 2.5.
    item.RemoveAttribute("Type");
    sync.Store(OxStoreContext(false, item));
    EXPECT_EQ(sync.Rate, 2);
}
} // namespace
