/*
 * Checks the parameters through which a host controls an equalizer: their texts, their effect on
 * the sound and the reports of edits. The group works on the equalizer it was built with, so a
 * parameter set through it changes the band, and a moved band shows in the group. The tests use
 * the second band, whose parameters start at index BandParameterCount.
 */
#include "plugin/parameters/ParameterEqualizer.h"

#include "core/ByteBuffer.h"
#include "dsp/Filter.h"
#include "dsp/equalizer/EqualizerProcessor.h"
#include "plugin/FakePlugin.h"
#include "plugin/parameters/ParameterInfo.h"

#include <gtest/gtest.h>

namespace {
struct ParameterEqualizer : testing::Test {
    OxEqualizerProcessor equalizer;
    OxEqualizerBase::AutomationAdapterType group{equalizer};
    OxEqualizerBase::BandPoint& band = equalizer.bands[1];
};
} // namespace

TEST_F(ParameterEqualizer, ShowsAndReadsTexts)
{
    // Each row pairs a value from 0 to 1 with its text, and a typed text with the value it gives.
    // Frequencies are logarithmic: 2/3 gives 20 * 1000^(2/3) = 2000 Hz. Gains are linear: 20.5/48
    // gives -24 + 20.5 = -3.5 dB. The 999 semitones are limited to 1.
    struct {
        int parameter;
        double value;
        const char* text;
        const char* typed;
        double parsed;
    } cases[] = {
        {OxEqualizerBase::EnableParameter, 0.5, "On", "1", 1},
        {OxEqualizerBase::FrequencyParameter, 2.0 / 3, "2000 Hz", "2000", 2.0 / 3},
        {OxEqualizerBase::FrequencyParameter, 0, "20.0 Hz", "2 kHz", 2.0 / 3},
        {OxEqualizerBase::GainParameter, 20.5 / 48, "-3.50 dB", "-3.5", 20.5 / 48},
        {OxEqualizerBase::QParameter, 1, "0.050000", "0.707107", 0.8746168},
        {OxEqualizerBase::TypeParameter, 0.625, "Low-pass (6 dB/oct)", "Notch", 1},
        {OxEqualizerBase::TypeParameter, 0.9375, "Notch", "Peak", 0},
        {OxEqualizerBase::HarmonicsParameter, 0, "-100.0%", "50", 0.75},
        {OxEqualizerBase::HarmonicsSemitonesParameter, 11.0 / 47, "12.00", "999", 1},
    };
    for (const auto& test : cases) {
        int index = OxEqualizerBase::BandParameterCount + test.parameter;
        EXPECT_STREQ(group.GetParameterValueNameFrom01(index, test.value).ToUTF8().GetChars(), test.text);
        EXPECT_NEAR(group.ParseParameterValueName(index, test.typed), test.parsed, 1e-6) << test.typed;
        group.SetParameter(index, test.value, false);
        EXPECT_EQ(group.GetParameterValueName(index), test.text);
    }
    EXPECT_EQ(group.GetParameterName(9), "Equalizer band 2 - Gain 2");
    // The last type row left the notch behind.
    EXPECT_EQ(band.type, OxAudioFilters::Notch);
    EXPECT_NEAR(band.harmonicsSemitones, 12, 1e-12);
}

TEST_F(ParameterEqualizer, ChangesAreHeard)
{
    band.x = 3;
    equalizer.Prepare(44100);
    // A quiet change must reach the filters as well. Gain 1 is +24 dB and raises the first sample
    // above 1, while 0.25 is -12 dB and lowers it.
    for (bool quiet : {false, true}) {
        group.SetParameter(7, 1, quiet);
        group.SetParameter(9, quiet ? 0.25 : 1, quiet);
        // A new bank for each pass, so nothing of the former impulse remains.
        OxEqualizerProcessor::FilterBank bank;
        float impulse[] = {1};
        equalizer.Process(bank, impulse, impulse, 1);
        EXPECT_TRUE(quiet ? impulse[0] < 1 : impulse[0] > 1);
    }
}

TEST_F(ParameterEqualizer, ReportsOnlyWhatAnEditMoved)
{
    FakePlugin plugin;
    Reports host;
    plugin.SetAdapter(&host);
    OxSpecialParameterInfo info;
    group.GetSpecialParameterInfo(info);
    EXPECT_EQ(info.Kind, OxSpecialParameterInfo::ReadyGroup);
    auto* published = (OxAutomationAdapter*)info.Object;
    published->plugin = &plugin;
    plugin.AddAutomationAdapter(published);
    plugin.UpdateParameterIndices();

    group.ConnectEditor();
    group.SetParameter(8, 0.25, false); // by the host itself
    equalizer.Edited.Call({});
    EXPECT_TRUE(host.indices.IsEmpty());
    equalizer.Edited.Begin();
    for (double gain : {5, 6}) {
        band.y = gain;
        // Setting the same value quietly must not make the pending edit look reported.
        group.SetParameter(9, group.GetParameter(9), true); // by a block that begins at this moment
        equalizer.Edited.Call({});
    }
    EXPECT_EQ(host.begins, 1);
    EXPECT_EQ(host.ends, 0);
    equalizer.Edited.End();
    EXPECT_EQ(host.ends, 1);
    // One report per edit, and none for the frequency that the host changed.
    ASSERT_EQ(host.indices.GetCount(), 2);
    EXPECT_EQ(host.indices[1], group.firstIndex + 9);
    // The host is destroyed before the plug-in, which must not refer to it any longer.
    plugin.SetAdapter(nullptr);
}
