/*
 * Measures the equalizer from outside by sending sines through it, and from inside by looking at
 * the filters it designs. Settings are public fields that take effect after Prepare, while the
 * running filter memory lives in a FilterBank owned by the caller. The later tests cover stability
 * at extreme settings, updates from other threads, and saving and loading.
 */
#include "dsp/equalizer/EqualizerProcessor.h"

#include <atomic>
#include <cmath>
#include <gtest/gtest.h>
#include <thread>

using namespace OxAudioFilters;
using Equalizer = OxEqualizerProcessor;
using BandPoint = OxEqualizerBase::BandPoint;

namespace {
// One band of 1 kHz, the others off.
struct OneBand : Equalizer {
    // x is the decimal logarithm of the frequency, so 3 means 1000 Hz. The reference below is
    // bound to the third band before this body runs.
    OneBand()
    {
        for (BandPoint& other : bands)
            other.enabled = false;
        band.enabled = true;
        band.x = 3;
    }
    BandPoint& band = bands[2];
};

// In dB, of a sine that has been running for half a second.
double MeasureGain(Equalizer& equalizer, double frequency, double sampleRate = 48000)
{
    // Designs the filters from the current fields, so tests can change a setting and just measure
    // again.
    equalizer.Prepare(sampleRate);
    Equalizer::FilterBank bank;
    double sum = 0;
    for (int done = 0; done < (int)sampleRate; done += 100) {
        float block[100];
        for (int i = 0; i < 100; i++)
            block[i] = float(std::sin((done + i) * frequency * 2 * M_PI / sampleRate));
        equalizer.Process(bank, block, block, 100);
        // Skips the first half of the second, in which the filters still settle.
        for (int i = 0; i < 100 && done >= sampleRate / 2; i++)
            sum += block[i] * block[i];
    }
    // The squares of a full-scale sine over sampleRate / 2 samples add up to sampleRate / 4, so an
    // unchanged signal gives 0 dB. The small term keeps the logarithm finite and puts silence at
    // -120 dB.
    return 10 * std::log10(sum / (sampleRate / 4) + 1e-12);
}
} // namespace

TEST(Equalizer, ShapesTheSpectrum)
{
    // Order counts the extra stages: a low pass of order 2 has three, each with -3.01 dB at its
    // corner, which gives -9.03. The gain has no effect on pass filters. Where -120 is expected,
    // the signal is at or below the floor of the measurement.
    struct {
        int type, order;
        double gain, frequency, expected; // dB
    } cases[] = {{Peak, 0, 12, 1000, 12},       {Peak, 0, 12, 50, 0},           {LowShelf, 0, -9, 20, -9},
                 {HighShelf, 0, -9, 20000, -9}, {LowPass, 2, 12, 1000, -9.03},  {HighPass, 0, 0, 100, -40},
                 {LowPass6, 0, 0, 1000, -3.2},  {BandPass, 0, 24, 1000, 0},     {Notch, 0, 0, 1000, -120},
                 {HighPass, 9, 0, 100, -120},   {HighPass6, 1, 0, 20000, 0.05}, {HighShelf, 0, 6, 100, 0}};
    for (const auto& test : cases) {
        OneBand equalizer;
        equalizer.band.type = test.type;
        equalizer.band.order = test.order;
        equalizer.band.y = test.gain;
        EXPECT_NEAR(MeasureGain(equalizer, test.frequency), test.expected, 0.5) << &test - cases;
    }
}

TEST(Equalizer, CopiesWithoutFilters)
{
    OneBand equalizer;
    equalizer.band.enabled = false;
    double low = std::log10(20.0), high = std::log10(20000.0);
    // An edge refers to a position kept elsewhere and has its own order. At 20 Hz and 20 kHz the
    // edges are off, so the output must be a bit-exact copy.
    equalizer.highPassEdge = {&low, 4};
    equalizer.lowPassEdge = {&high, 4};
    equalizer.Prepare(44100);
    Equalizer::FilterBank bank;
    const float source[3] = {1, 0.5f, -1};
    float out[3] = {};
    equalizer.Process(bank, source, out, 3);
    EXPECT_EQ(memcmp(source, out, sizeof out), 0);

    // The edges read these variables through their pointers, and the next measurement prepares the
    // filters again.
    low = 3;
    high = 3.5;
    EXPECT_NEAR(MeasureGain(equalizer, 1000), -3, 0.1);
    // An edge of order 4 falls by 48 dB per octave, and 500 Hz is one octave below the 1000 Hz
    // edge. 6324.6 Hz is one octave above the upper edge at 3162 Hz, where the digital filter is
    // slightly steeper.
    EXPECT_NEAR(MeasureGain(equalizer, 500), -48, 1);
    EXPECT_NEAR(MeasureGain(equalizer, 6324.6), -51, 1);
}

TEST(Equalizer, AddsHarmonicsUntilTheyVanish)
{
    // Each harmonic has half the gain of the one before. Doubling frequencies end at 12800 Hz, as
    // 25600 is above half the sample rate: 8 filters. In the linear case the 14th still has 12 /
    // 8192 = 0.0015 dB, and the next would be below 0.001. A maximum of 2 counts harmonics only,
    // so the band itself makes it 3.
    struct {
        bool linear;
        int maxCount, expectedCount;
        double frequencies[4], gains[4];
    } cases[] = {{false, 16, 8, {100, 200, 400, 800}, {12, 6, 3, 1.5}},
                 {true, 16, 14, {100, 200, 300, 400}, {12, 6, 3, 1.5}},
                 {true, 2, 3, {100, 200, 300}, {12, 6, 3}}};
    for (const auto& test : cases) {
        OneBand equalizer;
        equalizer.band.x = 2;
        equalizer.band.y = 12;
        equalizer.band.harmonicsDepth = 0.5;
        equalizer.band.harmonicsLinear = test.linear;
        equalizer.band.harmonicsMaxCount = test.maxCount;
        equalizer.Prepare(44100);
        Equalizer::Stages stages;
        equalizer.DesignStages(stages);
        EXPECT_EQ(stages.bandCount, test.expectedCount);
        // The unset fourth frequency of the last case is 0 and ends the loop.
        for (int i = 0; i < 4 && test.frequencies[i]; i++) {
            EXPECT_NEAR(stages.bands[i].frequency, test.frequencies[i], 1e-9);
            EXPECT_NEAR(stages.bands[i].gain, test.gains[i], 1e-9);
        }
        // Index 0 is the first harmonic, not the band itself. Switching it off closes the gap in
        // the list, so the second harmonic moves to place 1.
        equalizer.band.harmonicOn[0] = false;
        equalizer.DesignStages(stages);
        EXPECT_EQ(stages.bandCount, test.expectedCount - 1);
        EXPECT_NEAR(stages.bands[1].frequency, test.frequencies[2], 1e-9);
    }
}

TEST(Equalizer, LetsOneBandBeHeardAlone)
{
    OneBand equalizer;
    equalizer.bands[0].enabled = true;
    equalizer.bands[0].y = 20;
    equalizer.band.y = -6;
    equalizer.autoListenEnabled = true;
    equalizer.autoListenBand = 2;
    // A peak of -6 dB multiplies by 0.501, so it adds -0.499 times the input, again about -6 dB.
    EXPECT_NEAR(MeasureGain(equalizer, 1000), -6, 0.1); // what the band adds
    // The first band would raise this region by up to 20 dB; while one band is heard alone, it
    // must not come through.
    EXPECT_LT(MeasureGain(equalizer, 30), -30);
    equalizer.autoListenEnabled = false;
    EXPECT_NEAR(MeasureGain(equalizer, 20), 20, 1);
    // Passes only the surroundings of the chosen frequency, at their original level. The boost at
    // 20 Hz must disappear again.
    equalizer.listenAtFrequency = true;
    equalizer.listenFrequency = 5000;
    EXPECT_NEAR(MeasureGain(equalizer, 5000), 0, 0.1);
    EXPECT_LT(MeasureGain(equalizer, 20), -40);
}

TEST(Equalizer, StaysStableAtEveryRate)
{
    for (double sampleRate : {8000, 32000, 44100, 384000})
        for (int type = Peak; type <= Notch; type++)
            for (double q : {0.0, 1.0}) {
                Equalizer equalizer;
                // About 20 kHz, which is more than half of the two lowest sample rates. The design
                // has to cope with corners that the rate can't represent.
                double edge = 4.3;
                equalizer.highPassEdge = equalizer.lowPassEdge = {&edge, 10};
                for (BandPoint& band : equalizer.bands) {
                    band.enabled = true;
                    band.type = type;
                    band.q = q;
                    band.x = OxEqualizerBase::MaxX;
                    band.order = 9;
                    // At full depth the harmonics don't fade, and steps of one semitone crowd them
                    // together near the top.
                    band.harmonicsDepth = 1;
                    band.harmonicsSemitones = 1;
                }
                equalizer.Prepare(sampleRate);
                Equalizer::Stages stages;
                equalizer.DesignStages(stages);
                auto check = [&](const Filter<double>& filter) { // poles within the unit circle
                    // With a1 = -negA1 and a2 = -negA2, the poles are inside the unit circle
                    // exactly if |a2| < 1 and |a1| < 1 + a2. For a double pole at 0.9 that is 0.81
                    // < 1 and 1.8 < 1.81. A failed ASSERT leaves only this lambda, so the loops go
                    // on.
                    ASSERT_LT(-filter.negA2, 1) << sampleRate << " " << type << " " << q;
                    ASSERT_LT(std::fabs(filter.negA1), 1 - filter.negA2)
                        << sampleRate << " " << type << " " << q;
                };
                for (int i = 0; i < stages.bandCount; i++)
                    check(stages.bands[i]);
                for (int i = 0; i < 10; i++) {
                    check(stages.lowPass.filters[i]);
                    check(stages.highPass.filters[i]);
                }
            }
}

TEST(Equalizer, UpdatesNeverDisturbTheAudioThread)
{
    Equalizer equalizer;
    for (BandPoint& band : equalizer.bands) {
        band.enabled = true;
        band.y = 3;
        band.harmonicsDepth = 0.9;
    }
    equalizer.Prepare(44100);
    std::atomic<bool> stop = false;
    std::thread editors[2];
    for (std::thread& editor : editors)
        editor = std::thread([&] {
            // The settings never change, so each update designs the same filters again. Any
            // difference in the sound would mean that a half-written set was used.
            while (!stop)
                equalizer.Update();
        });
    float expected[64];
    for (int i = 0; i < 20000; i++) {
        // A new bank has no memory of earlier blocks, so each pass gives the same response to a
        // single impulse.
        Equalizer::FilterBank bank;
        float block[64] = {1};
        equalizer.Process(bank, block, block, 64);
        if (i == 0)
            memcpy(expected, block, sizeof block);
        // EXPECT and not ASSERT: returning here would destroy threads that are still running,
        // which ends the program.
        EXPECT_EQ(memcmp(expected, block, sizeof block), 0) << i;
    }
    // Must come before the joins, as the editors run until they see it.
    stop = true;
    for (std::thread& editor : editors)
        editor.join();
}

TEST(Equalizer, StoresItsState)
{
    OneBand saved;
    saved.band.type = Notch;
    saved.band.q = OxEqualizerBase::GetQPosition(5);
    saved.band.order = 3;
    saved.band.harmonicsLinear = true;
    saved.band.harmonicOn[15] = false;
    saved.band.channelR = false;
    double high = 3.5;
    saved.lowPassEdge = {&high, 4};
    saved.areas.items.Add(new OxFrequencyArea);
    saved.areas.items[0]->name = "Voice";
    OxStoreContext document("equalizer");
    // Storing twice must replace and not add; the count of one area checked below would show a
    // duplicate.
    for (int i = 0; i < 2; i++) // into the same element again
        saved.Store(document);

    Equalizer loaded;
    double loadedHigh = 1;
    // Only the position needs a place to be loaded into; the order is restored into the edge
    // itself.
    loaded.lowPassEdge.position = &loadedHigh;
    loaded.Store({false, document.GetItem()});
    const BandPoint& band = loaded.bands[2];
    EXPECT_TRUE(band.enabled && !loaded.bands[3].enabled);
    EXPECT_EQ(band.type, Notch);
    // The band keeps its Q as a position on a scale, so the value is converted back and compared
    // with a small tolerance.
    EXPECT_NEAR(OxEqualizerBase::GetQ(band.q), 5, 1e-5);
    EXPECT_TRUE(band.order == 3 && band.harmonicsLinear && band.channelL && !band.channelR);
    EXPECT_TRUE(band.harmonicOn[14] && !band.harmonicOn[15]);
    EXPECT_EQ(loadedHigh, 3.5);
    EXPECT_EQ(loaded.lowPassEdge.order, 4);
    ASSERT_EQ(loaded.areas.items.GetCount(), 1);
    EXPECT_EQ(loaded.areas.items[0]->name, "Voice");
    // No colour was set before saving, so this is the default.
    EXPECT_EQ(loaded.areas.items[0]->color, 0xFF000064);
}

TEST(Equalizer, LimitsWhatItLoads)
{
    OxStoreContext document;
    OxXMLItem& graph = document.GetRoot().AddSubItem("Graph");
    OxXMLItem& first = graph.AppendSubItem("point");
    // Type names are accepted in lower case.
    first.SetAttribute("type", "lowshelf");
    first.SetAttribute("q", "0.707107");
    OxXMLItem& second = graph.AppendSubItem("point");
    // Far beyond each range, to show that loading limits the values and doesn't take them as they
    // are.
    for (const char* name : {"x", "y", "q", "Order", "Harmonics.MaxCount", "Harmonics.Semitones"})
        second.SetAttribute(name, "1e9");
    // An unknown type falls back to a peak.
    second.SetAttribute("type", "AllPass");

    Equalizer equalizer;
    equalizer.Store(document);
    EXPECT_EQ(equalizer.bands[0].type, LowShelf);
    // The document holds the Q itself, while the band holds the matching position from 0 to 1. The
    // position falls as Q rises, which is why the huge Q below ends at 0.
    EXPECT_NEAR(equalizer.bands[0].q, 0.8746, 1e-4);
    const BandPoint& band = equalizer.bands[1];
    EXPECT_EQ(band.type, Peak);
    EXPECT_EQ(band.x, OxEqualizerBase::MaxX);
    EXPECT_EQ(band.y, 24);
    EXPECT_EQ(band.q, 0);
    EXPECT_LE(band.order, 9);
    EXPECT_LE(band.harmonicsMaxCount, 16);
    EXPECT_EQ(band.harmonicsSemitones, 48);
    // A point without an enabled attribute counts as on, and the bands for which the document has
    // no point are switched off.
    EXPECT_TRUE(equalizer.bands[1].enabled && !equalizer.bands[2].enabled && !equalizer.bands[3].enabled);
}
