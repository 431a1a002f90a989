/*
 * Checks the signal generator from its settings to the values it plays. A test sets plain fields,
 * which have no effect on the wave until RebuildWaveform, or Prepare with UpdatePending set, turns
 * them into a new period; GetValue and Render then read that period by phase. Harmonics come from
 * a seed, from a sample or from a given cycle, and documents carry the settings from one generator
 * to another. The last test follows the blend between two periods sample by sample.
 */
#include "shapes/SignalGenerator.h"
#include "core/StoreContext.h"

#include <gtest/gtest.h>

#include <numbers>

namespace {

using Shape = OxSignalShape;

constexpr int Size = OxSignalGenerator::TableSize;

// A straight fall from 1 to 0 shows directly which phase has been read: a value of 0.75 means
// phase 0.25. The phase cases below rely on that.
void SetSaw(OxSignalGenerator& generator)
{
    generator.Shape = Shape::Saw; // 1 - phase
}

// At full depth the steps alone determine the value, and each of the four fills a quarter of the
// period.
void SetFullSteps(OxSignalGenerator& generator)
{
    generator.StepDepth = 1;
    generator.StepItemCount = 4;
}

// Compares at steps of 0.01, which rarely meet the table's own positions, so reading between these
// is covered too.
void ExpectSameWave(const OxSignalGenerator& a, const OxSignalGenerator& b, float tolerance)
{
    for (double phase = 0; phase < 1; phase += 0.01)
        ASSERT_NEAR(a.GetValue(phase), b.GetValue(phase), tolerance) << phase;
}

// A fundamental and its octave at half the level, which gives the analysis a known ratio to find.
void LoadTone(OxAudioSample& sample, int length, double frequency)
{
    sample.Prepare(1, 44100, length, true);
    for (int i = 0; i < length; i++) {
        double angle = 2 * std::numbers::pi * frequency * i / 44100;
        sample.Channels[0][i] = (float)(0.6 * std::sin(angle) + 0.3 * std::sin(2 * angle));
    }
}

} // namespace

TEST(SignalGenerator, SettingsShapeThePeriod)
{
    struct {
        const char* name;
        // A plain function pointer is enough, since the lambdas capture nothing. Each one changes
        // a fresh generator, so no case depends on another.
        void (*set)(OxSignalGenerator& generator);
        // With the saw, the phase that is read is 1 - value. Phase is subtracted: 0.75 - -0.25 = 1
        // wraps to 0 and gives 1. Skew 1 reads 1 - 0.75 * 0.75 = 0.4375 at 0.25. Full skew is a
        // power of ten: log10(2) squares the phase, so 0.5 reads 0.25 and gives 0.75; its negative
        // mirrors that, reads 0.75 and gives 0.25.
        double phase;
        // Added harmonics are scaled back to a peak of 1: at 0.125, sin 45° + sin 90° = 1.7071,
        // divided by the highest sum of about 1.76, gives 0.97. With its phase moved by a quarter,
        // the second harmonic is -1 at 0.25 and cancels the fundamental.
        double value;
    } cases[] = {
        {"sine", [](auto&) {}, 0.25, 1},
        {"next period", [](auto&) {}, 2.75, -1},
        {"blend", [](auto& g) { g.Shape = 12.5; }, 0.5, 0.25},
        {"below all shapes", [](auto& g) { g.Shape = -3; }, 0.125, 0.0625},
        {"phase", [](auto& g) { SetSaw(g), g.Operations.Phase = 0.5; }, 0.5, 1},
        {"phase back", [](auto& g) { SetSaw(g), g.Operations.Phase = -0.25; }, 0.75, 1},
        {"whole phase", [](auto& g) { SetSaw(g), g.Operations.Phase = -1; }, 0.25, 0.75},
        {"skew", [](auto& g) { SetSaw(g), g.Operations.Skew = 1; }, 0.25, 1 - 0.4375},
        {"full skew", [](auto& g) { SetSaw(g), g.Operations.FullSkew = std::log10(2); }, 0.5, 0.75},
        {"full skew back", [](auto& g) { SetSaw(g), g.Operations.FullSkew = -std::log10(2); }, 0.5, 0.25},
        {"halve", [](auto& g) { g.Operations.Halve = 0.5; }, 0.375, 1},
        {"harmonic", [](auto& g) { g.Operations.HarmonicLevel[2] = 1; }, 0.125, 0.969761},
        {"harmonic phase",
         [](auto& g) { g.Operations.HarmonicLevel[2] = 1, g.Operations.HarmonicPhase[2] = 0.25; }, 0.25, 0},
        {"transform",
         [](auto& g) {
             SetSaw(g);
             g.Operations.TransformEnable = true;
             // The line now ends at half its height, so phase 0.5 becomes 0.25, where the saw is
             // 0.75.
             g.Operations.Transform.Points[1].y = 0.5;
         },
         0.5, 0.75},
        {"amplitude transform",
         [](auto& g) {
             g.Operations.AmplitudeTransformEnable = true;
             // At phase 0.75 the sine has its lowest value, -1, which the first point now turns
             // into 1.
             g.Operations.AmplitudeTransform.Points[0].y = 1;
         },
         0.75, 1},
        {"envelope", [](auto& g) { g.EnvelopeDepth = 1; }, 0.5, 0},
        {"steps", SetFullSteps, 0.3, -1},
        {"low steps",
         [](auto& g) {
             SetFullSteps(g);
             // The peak is 0.05, and 0.05 * 10 = 0.5 is as far as it is raised.
             std::ranges::fill(g.StepValues, 0.05f);
         },
         0.3, 0.5}, // a low peak is raised tenfold at most
        {"rising step", [](auto& g) { SetFullSteps(g), g.StepTypes[0] = 1; }, 0.125, 0},
        {"custom sample without one", [](auto& g) { g.CustomSampleDepth = 1; }, 0.25, 1},
    };
    for (auto& c : cases) {
        OxSignalGenerator generator;
        c.set(generator);
        generator.RebuildWaveform();
        // The wave comes from a table of floats, hence a tolerance well above rounding errors.
        EXPECT_NEAR(generator.GetValue(c.phase), c.value, 0.002) << c.name;
    }
}

TEST(SignalGenerator, SmoothingRoundsEdges)
{
    OxSignalGenerator generator;
    generator.Shape = Shape::Rectangle;
    generator.Smoothness = 1;
    generator.RebuildWaveform();
    // The jump from low to high lies at the start of the period. Smoothing puts its middle at 0
    // but leaves the plateau at 0.25 as it was.
    EXPECT_NEAR(generator.GetValue(0), 0, 0.01);
    EXPECT_NEAR(generator.GetValue(0.25), 1, 1e-5);
    EXPECT_GT(generator.GetValue(0.01), 0.5);
    EXPECT_LT(generator.GetValue(0.01), 0.95);
}

TEST(SignalGenerator, HarmonicsReproduceAPeriod)
{
    OxSignalGenerator shape, harmonics;
    shape.Shape = Shape::MoreHarmonics;
    shape.Operations.Phase = 0.1;
    shape.RebuildWaveform();
    // Exactly one period, read at the table's own positions, so nothing but the conversion can add
    // an error.
    float cycle[Size];
    for (int i = 0; i < Size; i++)
        cycle[i] = shape.GetValue((double)i / Size);
    // This also switches the mode and rebuilds the wave, so the comparison needs no
    // RebuildWaveform.
    harmonics.SetHarmonicsFromCycle(cycle);
    EXPECT_EQ(harmonics.Mode, OxSignalGeneratorMode::Harmonics);
    ExpectSameWave(harmonics, shape, 0.001f);
}

TEST(SignalGenerator, GeneratesHarmonicsFromSeedAndSample)
{
    OxSignalGenerator a, b;
    // Noise is drawn from the seed, so equal seeds have to give equal magnitudes.
    b.Harmonics.Seed = a.Harmonics.Seed;
    a.Harmonics.Noise = b.Harmonics.Noise = 0.5;
    a.GenerateHarmonics();
    b.GenerateHarmonics();
    EXPECT_EQ(a.GetAnalysisText(), "Sample not loaded or too short.");
    for (int i = 0; i < OxSignalGenerator::MaxHarmonics; i++)
        ASSERT_EQ(a.Harmonics.Magnitudes[i], b.Harmonics.Magnitudes[i]);

    // Samples that end within the searched stretch, too
    for (int length : {8192, 10000, 44100}) {
        OxSignalGenerator generator;
        OxAudioSample sample;
        // 44100 / 220.5 = 200 samples are one period, which the text searched for below matches by
        // its first two digits.
        LoadTone(sample, length, 220.5);
        generator.SetSourceSample(sample);
        generator.Harmonics.SamplePosition = 0.9;
        generator.GenerateHarmonics();
        EXPECT_GE(generator.GetAnalysisText().Find("length of a period 20"), 0) << length;
        EXPECT_NEAR(generator.Harmonics.Magnitudes[0], 1, 1e-6);
        // Magnitudes hold square roots of the relative levels: 0.3 / 0.6 = 0.5 gives 0.707. Index
        // 0 is the fundamental here, unlike in HarmonicLevel, where index 2 is the octave.
        EXPECT_NEAR(generator.Harmonics.Magnitudes[1], std::sqrt(0.5), 0.05);
        EXPECT_LT(generator.Harmonics.Magnitudes[4], 0.15);

        // Another period that has been shown meanwhile isn't taken for the sample's.
        generator.SetHarmonicsFromCycle(OxShapeLibrary::Get().Shapes[OxSignalShape::Sine]);
        // The sine has no octave, which shows that the magnitudes really were replaced before they
        // are made again.
        EXPECT_LT(generator.Harmonics.Magnitudes[1], 0.01);
        generator.UpdatePending = generator.RegenerateHarmonics = true;
        generator.Prepare();
        EXPECT_NEAR(generator.Harmonics.Magnitudes[1], std::sqrt(0.5), 0.05);
    }
}

TEST(SignalGenerator, MakesHarmonicsOncePerChange)
{
    OxSignalGenerator generator;
    generator.Mode = OxSignalGeneratorMode::Harmonics;
    generator.UpdatePending = generator.RegenerateHarmonics = true;
    generator.Prepare();
    generator.Harmonics.Magnitudes[5] = 0.123f; // by hand
    // RegenerateHarmonics stays unset, as the first Prepare has cleared it. A rebuild alone must
    // not overwrite what was edited.
    generator.UpdatePending = true;
    generator.Prepare();
    EXPECT_EQ(generator.Harmonics.Magnitudes[5], 0.123f);
}

TEST(SignalGenerator, SettingsSurviveTheirDocument)
{
    OxSignalGenerator generator;
    generator.Shape = 3.25;
    generator.StepDepth = 0.5;
    generator.StepBaseLowest = false;
    generator.StepTypes[3] = 36;
    generator.StepValues[3] = -0.25;
    generator.Operations.Halve = -0.5;
    generator.Operations.HarmonicLevel[8] = 0.5;
    generator.Operations.TransformEnable = true;
    generator.Operations.Transform.Points[0].c = 0.5;
    OxAudioSample sample;
    // 44100 / 44.1 = 1000 samples, so the custom sample is one whole period.
    LoadTone(sample, 1000, 44.1);
    generator.SetCustomSample(sample);
    generator.CustomSampleDepth = 0.3;
    generator.Presets.currentPreset = 7;
    generator.RebuildWaveform();

    OxXMLItem document;
    generator.Save(document);
    generator.Save(document); // replaces what is there
    OxSignalGenerator loaded;
    loaded.Load(document);
    ExpectSameWave(loaded, generator, 1e-5f);
    EXPECT_EQ(loaded.Presets.currentPreset, 7);
    // Saving what was loaded also reveals settings that are lost without changing the wave.
    OxXMLItem again;
    loaded.Save(again);
    EXPECT_TRUE(again.HasSameContents(document));

    generator.Randomize(1);
    generator.GenerateHarmonics();
    generator.Harmonics.Count = 200;
    generator.Mode = OxSignalGeneratorMode::Harmonics;
    generator.RebuildWaveform();
    OxXMLItem harmonics;
    generator.Save(harmonics);
    // In this mode the shape isn't written, so loading leaves the one from the first document in
    // place, as the last line checks.
    EXPECT_FALSE(harmonics.HasAttribute("value"));
    loaded.Load(harmonics);
    ExpectSameWave(loaded, generator, 1e-5f);
    EXPECT_EQ(loaded.Harmonics.Seed, generator.Harmonics.Seed);
    EXPECT_EQ(loaded.Shape, 3.25); // of the other mode
}

TEST(SignalGenerator, RefusesHostileDocuments)
{
    OxXMLItem document;
    // Far outside every range: such numbers have to be limited before they become indices or
    // samples.
    document.SetAttribute("value", "1e300");
    OxXMLItem& steps = document.AddSubItem("Step");
    steps.SetAttribute("StepItemCount", 1000000);
    steps.SetAttribute("StepDepth", 1);
    steps.SetAttribute("Types0", 120);
    steps.SetAttribute("Item0", "1e300");
    document.AddSubItem("Operations").SetAttribute("Halve", -77);
    OxSignalGenerator generator;
    generator.Load(document);
    EXPECT_EQ(generator.StepItemCount, OxSignalGenerator::MaxSteps);
    EXPECT_TRUE(std::isfinite(generator.GetValue(0.01)));

    // A text that can't be read as a sample makes the whole load fail. The shape stays at 15, the
    // limit that 1e300 was cut to, instead of becoming 1, so nothing is taken over before
    // everything has been read.
    document.AddSubItem("CustomSample").SetText("0123");
    document.SetAttribute("value", 1);
    EXPECT_THROW(generator.Load(document), OxException);
    EXPECT_EQ(generator.Shape, 15);
    EXPECT_FALSE(generator.CustomSampleEnabled);

    OxXMLItem harmonics;
    harmonics.SetAttribute("Mode", "harmonics");
    OxXMLItem& spectrum = harmonics.AddSubItem("Harmonics");
    spectrum.SetAttribute("Count", 100000);
    generator.Load(harmonics);
    EXPECT_EQ(generator.Harmonics.Count, 32);
    spectrum.SetAttribute("Count", 2);
    spectrum.SetAttribute("X1", "1e30");
    generator.Load(harmonics);
    EXPECT_TRUE(std::isfinite(generator.GetValue(0.01)));
}

TEST(SignalGenerator, PendingChangesAreAppliedOnce)
{
    OxSignalGenerator generator;
    SetSaw(generator);
    generator.UpdatePending = true;
    EXPECT_TRUE(generator.Prepare());
    // The first call has taken the change, so there is nothing left to do.
    EXPECT_FALSE(generator.Prepare());
    EXPECT_EQ(generator.GetValue(0.5), 0.5f);
    // The copy brings its finished wave along and plays without a rebuild.
    OxSignalGenerator copy = generator;
    ExpectSameWave(copy, generator, 0);
}

// Whoever plays it hears no leap, and never anything but the old and the new shape.
TEST(SignalGenerator, BlendsWhileItPlays)
{
    constexpr int Blend = 480; // 10 ms
    OxSignalGenerator generator;
    generator.StartPlaying(48000);
    // Four equal steps make a constant wave, so a change in the output can come from blending
    // alone.
    auto change = [&](float level) {
        SetFullSteps(generator);
        std::fill_n(generator.StepValues, 4, level);
        generator.UpdatePending = true;
    };
    change(-1);
    generator.Prepare();
    EXPECT_EQ(generator.Render(0.1), -1); // at once, since nothing has been heard
    generator.Advance(1);

    float last = -1;
    auto play = [&](int count) {
        for (int i = 0; i < count; i++) {
            float value;
            generator.Render(&value, 0.1, 0, 1);
            generator.Advance(1);
            // A blend from -1 to 1 moves by 2 / 480 per sample; 2.1 leaves room for rounding. The
            // assertion ends this call of play, not the test.
            ASSERT_NEAR(value, last, 2.1 / Blend);
            ASSERT_LE(std::abs(value), 1);
            last = value;
        }
    };
    change(1);
    EXPECT_TRUE(generator.Prepare());
    play(Blend / 2);
    // Half of the blend has passed, so old and new shape weigh the same: (-1 + 1) / 2 = 0.
    EXPECT_NEAR(last, 0, 0.01);
    change(-1);
    EXPECT_FALSE(generator.Prepare()); // not before the last one is there
    generator.RebuildWaveform();       // by a user, who doesn't wait
    // The new blend starts from the mixture heard at that moment, near 0, as play still allows no
    // leap. One sample more than its length reaches -1 exactly.
    play(Blend + 1);
    EXPECT_EQ(last, -1);
    change(1);
    EXPECT_TRUE(generator.Prepare());
    // Rendering alone doesn't move the blend on; that takes Advance.
    EXPECT_EQ(generator.Render(0.1), -1);
    generator.BlendsShapes = false;
    generator.RebuildWaveform();
    EXPECT_EQ(generator.Render(0.1), 1);
}
