/*
 * Checks the envelope of a note: Update builds the shape, NoteOn and NoteOff set a RunState, and
 * Advance moves that state along the shape and returns the value. The stages are given in seconds
 * and run in samples, so 0.1 at a rate of 1000 makes 100. Further tests cover shapes drawn by hand
 * and the limits for loaded values.
 */
#include "shapes/ADSR.h"
#include "core/StoreContext.h"

#include <gtest/gtest.h>

namespace {

// Stages that end at 100, 200 and, after the held 50 samples, at 250 and 350.
OxADSR MakeADSR()
{
    OxADSR adsr;
    adsr.SampleRate = 1000;
    adsr.Attack = adsr.Decay = adsr.Release = 0.1;
    adsr.Update();
    return adsr;
}

} // namespace

TEST(ADSR, HoldsUntilReleased)
{
    for (double step : {1.0, 25.0, 100.0}) {
        OxADSR adsr = MakeADSR();
        OxADSR::RunState state;
        EXPECT_EQ(adsr.Advance(state, step), 0); // doesn't play before the first note
        adsr.NoteOn(state);
        // Plays 1000 samples, far beyond the end of the decay at 200, to show that the position is
        // held at the sustain level.
        for (double played = 0; played < 1000; played += step)
            adsr.Advance(state, step);
        EXPECT_NEAR(adsr.Advance(state, step), 0.5, 1e-12);

        adsr.NoteOff(state, 50); // samples, however long the steps are
        int waited = 0;
        while (state.Position < 250) {
            adsr.Advance(state, step);
            waited += (int)step;
        }
        // The release is due after 50 samples but can only be noticed at a step, so long steps may
        // come later by up to two of them, never earlier.
        EXPECT_LE(waited, 50 + 2 * step);
        EXPECT_GE(waited, 50);
        for (double played = 0; played < 200; played += step)
            adsr.Advance(state, step);
        EXPECT_EQ(adsr.Advance(state, step), 0);
    }
}

TEST(ADSR, RetriggersFromThePresentValue)
{
    for (double attackShape : {0.0, 0.6}) {
        OxADSR adsr = MakeADSR();
        adsr.AttackShape = attackShape;
        adsr.Update();
        // Position 300 is the middle of the release from 250 to 350. NoteOn looks for the place in
        // the attack with the same value, so that the sound doesn't jump.
        OxADSR::RunState state{300, 0}; // half-way down
        double value = adsr.GetShape().GetValue(300);
        adsr.NoteOn(state);
        EXPECT_LT(state.Position, 100);
        EXPECT_NEAR(adsr.Advance(state, 1), value, 1e-4);
    }
}

TEST(ADSR, ReleaseCountdownWaitsForTheDecay)
{
    OxADSR adsr = MakeADSR();
    OxADSR::RunState state{100, 1e50};
    adsr.NoteOff(state, 30);
    // The decay has 100 samples left, from 100 to 200, and the release is wanted after 30: 30 -
    // 100 = -70, so it is overdue when the decay ends.
    EXPECT_EQ(state.ReleaseCountdown, -70);
}

TEST(ADSR, CustomShapeJoinsItsStages)
{
    OxADSR adsr = MakeADSR();
    adsr.CustomShape = true;
    adsr.Update();
    const OxEnvelope& shape = adsr.GetShape();
    // The attack's envelope takes 100 samples including the fall to 0.5, the hold 50 and the
    // release 100. Its second point moves to 0.25 below, which puts the peak at 0.25 * 100 = 25.
    EXPECT_EQ(shape.MaxX, 250);
    EXPECT_NEAR(shape.GetValue(50), 1, 1e-9);
    EXPECT_NEAR(shape.GetValue(100), 0.5, 1e-9);
    EXPECT_NEAR(shape.GetValue(150), 0.5, 1e-9);
    EXPECT_NEAR(shape.GetValue(250), 0, 1e-9);

    OxXMLItem document;
    adsr.EnvelopeAttack.Points[1].x = 0.25;
    adsr.Store({true, document});
    OxADSR loaded;
    loaded.SampleRate = 1000;
    // Store rebuilds the shape when it loads, so the rate has to be set before it.
    loaded.Store({false, document});
    EXPECT_TRUE(loaded.CustomShape);
    EXPECT_NEAR(loaded.GetShape().GetValue(25), 1, 1e-9);
}

TEST(ADSR, LimitsWhatDocumentsSay)
{
    OxXMLItem document;
    for (const char* name : {"Attack", "Release", "Delay", "Hold", "Decay", "AttackShape", "DecayShape",
                             "ReleaseShape", "Sustain", "Smoothing"})
        document.SetAttribute(name, -7);
    OxADSR adsr;
    adsr.Store({false, document});
    EXPECT_EQ(adsr.Attack, 0);
    EXPECT_EQ(adsr.AttackShape, -1);
    EXPECT_EQ(adsr.Sustain, 0);
    EXPECT_EQ(adsr.Smoothing, 0);
    document.SetAttribute("Attack", "1e300");
    adsr.Store({false, document});
    EXPECT_EQ(adsr.Attack, OxADSR::Longest);

    OxXMLItem point;
    point.SetAttribute("SmoothX1", 55);
    OxEnvelopePoint loaded;
    loaded.Store({false, point});
    EXPECT_EQ(loaded.SmoothX1, 1);
}
