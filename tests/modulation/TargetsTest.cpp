/*
 * Checks the life of modulation targets: how they take their range, agree with the settings that
 * the host automates, are learned, loaded, resolved by name and chosen at random. Each test builds
 * its own Rack, whose modulator already has a target at knob 0, so that Aim adds the second one.
 * Settings and targets hold separate copies of a value, which agree only after
 * SyncTargetEditValues, a load or the arrival of a target.
 */
#include "modulation/Rack.h"

TEST(Targets, ShareTheRangeOfTheFirst)
{
    Rack rack;
    OxLFOParameter &first = rack.modulator.GetFirstTarget(), &second = rack.Aim(rack.modulator, 1);
    first.RangeMode = OxRangeMode::Interval;
    first.Value.Float.Value = 0.2;
    first.MaxValue.Float.Value = 0.4;
    // The second has no range of its own here: it mirrors the first within 0.2 to 0.4, so 0.25 on
    // one knob means 0.35 on the other, and the sum stays 0.6.
    second.UseFirstRange = second.Invert = true;
    rack.Run(rack.modulator, std::vector<float>(96000));
    // Both would also add up to 0.6 if they stood still at 0.3.
    EXPECT_NE(rack.knobs->values[0], rack.knobs->values[1]);
    EXPECT_NEAR(rack.knobs->values[0] + rack.knobs->values[1], 0.6, 1e-9);
}

// The host automates the settings of the first four targets.
TEST(Targets, FollowTheirHostParameters)
{
    Rack rack;
    OxLFOParameter& second = rack.Aim(rack.modulator, 1);
    second.Range.Float.Value = 0.7;
    OxParameterInfo& range = rack.modulator.GetSetting(1, OxLFO::Range);
    // The side that was changed since the last time wins: 0.7 goes from the target to the setting,
    // then 0.2 goes the other way.
    rack.modulator.SyncTargetEditValues();
    EXPECT_EQ(range.Float.Value, 0.7);
    range.Float.Value = 0.2;
    rack.modulator.SyncTargetEditValues();
    EXPECT_EQ(second.Range.Float.Value, 0.2);

    range.Set(OxParameterInfo::Ramping); // the sound glides, but not what the user sees and drags
    range.SetRampValue(0.4);
    rack.modulator.SyncTargetEditValues();
    EXPECT_EQ(second.Range.GetFloat(), 0.4);
    EXPECT_EQ(second.Range.Float.Value, 0.2);
    // An edit made during the ramp isn't lost: once the ramp is over, it reaches the setting too.
    second.Range.Float.Value = 0.9;
    range.Set(OxParameterInfo::Ramping, false);
    rack.modulator.SyncTargetEditValues();
    EXPECT_EQ(second.Range.GetFloat(), 0.9);
    EXPECT_EQ(range.Float.Value, 0.9);
}

// What the host has automated counts until a target comes or is loaded, and is saved though nothing runs.
TEST(Targets, AgreeWithTheirHostParametersWhileNothingRuns)
{
    Rack rack;
    OxLFO& modulator = rack.modulator;
    OxParameterInfo& range = modulator.GetSetting(1, OxLFO::Range);
    range.Float.Value = 0.2;
    OxLFOParameter& second = rack.Aim(modulator, 1);
    // The new target brings its own range of 1, and the 0.2 that was set before it came must not
    // overwrite it.
    EXPECT_EQ(range.Float.Value, 1);
    modulator.SyncTargetEditValues();
    EXPECT_EQ(second.Range.Float.Value, 1);

    range.Float.Value = 0.3;
    OxXMLItem settings;
    // Nothing has synced the 0.3 yet, so saving has to pick it up from the setting. The load then
    // has to replace the later 0.4 on both sides.
    modulator.Store({true, settings}, false, true);
    range.Float.Value = 0.4;
    modulator.Store({false, settings}, false, true);
    EXPECT_EQ(range.Float.Value, 0.3);
    modulator.SyncTargetEditValues();
    EXPECT_EQ(modulator.Targets[1]->Range.Float.Value, 0.3);
}

TEST(Targets, AreLearnedFromWhatMoves)
{
    Rack rack;
    OxLFO& modulator = rack.plugin.Modulators[1];
    // Plays one round of learning and returns the letters of the knobs in the order of the
    // targets, with a dash for a target that is off.
    auto learn = [&](bool clear, std::initializer_list<std::pair<int, double>> moves) {
        modulator.StartLearn(clear);
        EXPECT_FALSE(modulator.IsActive());
        for (auto [knob, position] : moves)
            rack.plugin.SendAutomation(knob, position);
        modulator.FinishLearn();
        std::string knobs;
        for (const OxLFOParameter* target : modulator.Targets)
            knobs += target->ParameterEnabled ? Text(target->ParameterName) : "-";
        return knobs;
    };
    EXPECT_EQ(learn(false, {}), "-");
    // Knob 4 moved to a single position and is dropped. Knob 2 gets the lowest and highest
    // position it reached, 0.3 to 0.6, although it ended at 0.4.
    EXPECT_EQ(learn(false, {{2, 0.3}, {4, 0.5}, {2, 0.6}, {2, 0.4}}), "C"); // one value is no range
    const OxLFOParameter& target = modulator.GetFirstTarget();
    EXPECT_EQ(target.RangeMode, OxRangeMode::Interval);
    EXPECT_EQ(target.Value.Float.Value, 0.3);
    EXPECT_EQ(target.MaxValue.Float.Value, 0.6);
    EXPECT_EQ(learn(false, {{0, 0}, {0, 1}}), "CA");
    // Clearing replaces C and A, but the first target object is used again for F.
    EXPECT_EQ(learn(true, {{5, 0}, {5, 1}, {6, 0}, {6, 1}}), "FG");
    EXPECT_EQ(&target, &modulator.GetFirstTarget()); // the host knows this object
    EXPECT_EQ(learn(true, {}), "-");

    OxXMLItem unused;
    modulator.Store({true, unused}, false, true);
    modulator.Store({false, unused}, false, true); // names a parameter
    // The loaded target is off and was never assigned, so it counts as free despite its name: the
    // result is E and not a dash before it.
    EXPECT_EQ(learn(false, {{4, 0}, {4, 1}}), "E");
    modulator.GetFirstTarget().ParameterEnabled = false;
    OxXMLItem switchedOff;
    modulator.Store({true, switchedOff}, false, true);
    modulator.Store({false, switchedOff}, false, true);
    // A target that was assigned and then switched off is not free. Learning keeps it, and it is
    // on again afterwards.
    EXPECT_EQ(learn(false, {{5, 0}, {5, 1}}), "EF");
}

// Loads come from any thread, and the editor closes later.
TEST(Targets, OutliveTheirEditor)
{
    Rack rack;
    OxLFO& modulator = rack.modulator;
    OxLFOParameter& shown = rack.Aim(modulator, 3);
    modulator.SetEdited(true);
    {
        OxLocker locker(rack.plugin.GetStateLock());
        modulator.InitializeParameters();
    }
    // The second target has left the list, but the object must stay readable for as long as the
    // modulator is being edited. After SetEdited(false) nothing may use it.
    EXPECT_EQ(modulator.Targets.GetCount(), 1);
    EXPECT_EQ(shown.ParameterIndex, 3);
    modulator.SetEdited(false);
}

TEST(Targets, LoseParametersThatAreGone)
{
    Rack rack;
    for (int knob = 1; knob < 4; knob++)
        rack.Aim(rack.modulator, knob);
    // The targets are A, B, C and D by now, and names decide which of them stay.
    rack.modulator.Targets[0]->ParameterName = rack.modulator.Targets[2]->ParameterName = "gone";
    rack.modulator.ResolveTargets();
    ASSERT_EQ(rack.modulator.Targets.GetCount(), 2);
    EXPECT_EQ(Text(rack.modulator.Targets[0]->ParameterName), "B");
    EXPECT_EQ(Text(rack.modulator.Targets[1]->ParameterName), "D");
    for (OxLFOParameter* target : rack.modulator.Targets)
        target->ParameterName = "gone";
    rack.modulator.ResolveTargets();
    // With every name gone, one target remains, switched off, so that GetFirstTarget still has
    // something to return.
    ASSERT_EQ(rack.modulator.Targets.GetCount(), 1);
    EXPECT_FALSE(rack.modulator.GetFirstTarget().ParameterEnabled);
    EXPECT_EQ(rack.modulator.GetFirstTarget().ParameterIndex, 0);
}

TEST(Targets, AreChosenAtRandom)
{
    Rack rack;
    int most = 0;
    // Enough rounds to meet the largest number of targets, which has to be exactly 3.
    for (int i = 0; i < 300; i++) {
        rack.modulator.RandomizeTargets();
        int count = rack.modulator.Targets.GetCount();
        most = std::max(most, count);
        for (int k = 1; k < count; k++)
            ASSERT_NE(rack.modulator.Targets[k]->ParameterIndex, rack.modulator.Targets[0]->ParameterIndex);
    }
    EXPECT_EQ(most, 3);
}

TEST(Targets, ReadAsValuesOfTheFirstParameter)
{
    Rack rack;
    OxParameterInfo& value = rack.Aim(rack.modulator, 1).Value;
    EXPECT_EQ(Text(value.FormatValue(0.25)), "250.000");
    EXPECT_EQ(value.ParseValue("750"), 0.75);
}

TEST(Targets, StayInTheirRangeWhateverTheirShape)
{
    Rack rack;
    OxLFOParameter& target = rack.modulator.GetFirstTarget();
    target.ShapeEnabled = true;
    target.Shape.Points.Insert(1, {0.05, 1});
    target.Shape.Points[1].Type = OxEnvelopePointType::Smooth1; // overshoots
    // Has to come after the last change to the points, so that the computed shape includes the
    // overshoot.
    target.ShapeComputer.Build(target.Shape);
    for (int i = 0; i <= 100; i++) {
        double position = target.GetPosition(i / 100.0, target);
        ASSERT_TRUE(position >= 0 && position <= 1) << position;
    }
}
