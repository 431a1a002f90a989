/*
 * Checks a quantizer that finds the nearest allowed note for a pitch and lets its output glide
 * there. Notes are chosen by Quantize() alone, while Process() advances the glide block by block
 * and needs the sample rate and Update() first.
 */
#include "plugin/midi/PitchQuantizer.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {
// Replaces the whole scale by the given pitch classes, counted from 0. An empty list forbids all
// notes.
void SetScale(OxPitchQuantizer& quantizer, std::initializer_list<int> classes)
{
    for (bool& allowed : quantizer.Scale)
        allowed = false;
    for (int pitchClass : classes)
        quantizer.Scale[pitchClass] = true;
}

TEST(PitchQuantizer, FindsTheNearestNoteOfTheScale)
{
    OxPitchQuantizer quantizer;
    EXPECT_EQ(quantizer.Quantize(60.5), 61);
    EXPECT_EQ(quantizer.Quantize(60.4), 60);
    // -1 means that there is no note: for pitches too far below 0, for NaN and, further down, for
    // an empty scale.
    EXPECT_EQ(quantizer.Quantize(-3), -1);
    EXPECT_EQ(quantizer.Quantize(NAN), -1);
    SetScale(quantizer, {0, 2, 4, 5, 7, 9, 11});
    EXPECT_EQ(quantizer.Quantize(61.2), 62);
    EXPECT_EQ(quantizer.Quantize(60.8), 60);
    SetScale(quantizer, {6});
    // Both 54 and 66 are six semitones away, so either of them is accepted.
    EXPECT_EQ(std::abs(quantizer.Quantize(60) - 60), 6);
    SetScale(quantizer, {});
    EXPECT_EQ(quantizer.Quantize(60), -1);
}

TEST(PitchQuantizer, GlidesIntoTheNote)
{
    OxPitchQuantizer quantizer;
    quantizer.SampleRate = 48000;
    quantizer.Update();
    double distance = 0.3;
    quantizer.Process(60.3, 64);
    EXPECT_DOUBLE_EQ(quantizer.OutputNote, 60.3);
    // 600 blocks of 64 frames are 0.8 seconds at 48000. The output may pause on its way to 60 but
    // must never move away from it.
    for (int i = 0; i < 600; i++) {
        quantizer.Process(60.3, 64);
        ASSERT_LE(quantizer.OutputNote - 60, distance);
        distance = quantizer.OutputNote - 60;
    }
    EXPECT_NEAR(distance, 0, 1e-4);
    // The nearest note is now 61, so the glide starts over at the incoming pitch and doesn't
    // continue from 60.
    quantizer.Process(61.3, 64); // begins again
    EXPECT_DOUBLE_EQ(quantizer.OutputNote, 61.3);
}
} // namespace
