/*
 * Feeds peaks to a group of level meters and reads back the bars and the text they show. The
 * fixture creates an input, an output and a gain reduction meter, which become the children 0, 1
 * and 2, and starts processing with two channels. Levels are read only after drawing a bar, while
 * the text is read directly.
 */
#include "gui/graphs/PeakMeter.h"
#include "gui/TestWindow.h"
#include "gui/controls/BarMeter.h"
#include "gui/controls/Button.h"

namespace {
struct PeakMeter : testing::Test {
    PeakMeter()
    {
        meters->CreatePeakMeter(OxLevelMeters::Input, "In");
        meters->CreatePeakMeter(OxLevelMeters::Output, "Out");
        meters->CreateGainReductionMeter("R", -20);
        window.SetClientControl(meters);
        meters->SetProcessing(2, 44100);
        window.RealizeWindow();
    }

    // Searches only the direct children of one meter, and throws if none has the ID.
    template <class Control>
    Control& Find(int item, const OxString& id)
    {
        for (OxControl* child : meters->GetChildren()[item]->GetChildren())
            if (child->GetID() == id)
                return *dynamic_cast<Control*>(child);
        throw OxException("There is no such control.");
    }
    OxString GetPeak(int item) { return Find<OxButton>(item, "Content").GetContent().GetText(); }
    const OxBarMeter& Draw(int item, const OxString& id)
    {
        auto& bar = Find<OxBarMeter>(item, id);
        TestWindow::Draw(bar);
        return bar;
    }

    TestWindow window;
    OxPeakMeter* meters = new OxPeakMeter(&window, "Meters");
};

TEST_F(PeakMeter, ShowsLevelsAndForgetsPeaksOnAClick)
{
    EXPECT_EQ(GetPeak(0), "silence");
    // 0.25 has the square root 0.5 for the bar, and 20 * log10(0.25) is about -12.0 for the text.
    // The side chain has no meter here, and feeding it must do no harm.
    for (int meter : {OxLevelMeters::Input, OxLevelMeters::Output, OxLevelMeters::SideChain})
        meters->FeedPeak(meter, 1, 0.25, 64);
    EXPECT_NEAR(Draw(0, "Channel1").ranges[0].to.Get(), 0.5, 1e-9); // a scale of square roots
    EXPECT_EQ(GetPeak(0), "-12.0");
    // A click on one meter clears the peaks of the others too, but leaves the bars alone.
    window.Click(Find<OxButton>(0, "Content"), {5, 5});
    EXPECT_EQ(GetPeak(0), "silence");
    EXPECT_EQ(GetPeak(1), "silence");
    EXPECT_NEAR(Draw(0, "Channel1").ranges[0].to.Get(), 0.5, 1e-9);
}

TEST_F(PeakMeter, FallsWhileNoBlocksCome)
{
    meters->FeedPeak(OxLevelMeters::Input, 0, 1, 64);
    for (int i = 0; i < 200; i++) // ten seconds
        meters->OnTimer();
    const auto& bar = Draw(0, "Channel0");
    EXPECT_LT(bar.ranges[0].to.Get(), 0.01);
    EXPECT_LT(bar.ranges[1].to.Get(), 0.01);
    EXPECT_EQ(GetPeak(0), "0.00"); // until a click
}

TEST_F(PeakMeter, ShowsHowMuchTheGainIsReduced)
{
    // The bar hangs from the top, linear in decibels down to -20: a gain of 10^-0.3 is -6 dB, and
    // 1 - 6 / 20 = 0.7. Gains above 1 count as 1, and 0.01, which is -40 dB, ends at the bottom
    // like a negative one.
    struct {
        double gain, bottom;
    } const cases[] = {{1.5, 1}, {1, 1}, {std::pow(10, -0.3), 0.7}, {0.01, 0}, {-1, 0}};
    for (auto& row : cases) {
        meters->SetProcessing(2, 44100);
        meters->FeedPeak(OxLevelMeters::GainReduction, 0, row.gain, 64);
        EXPECT_NEAR(Draw(2, "Channel0").ranges[0].from.Get(), row.bottom, 1e-6) << row.gain;
    }
    // Without a limit of its own the new meter, child 3, uses square roots: 0.25 gives 0.5.
    meters->CreateGainReductionMeter("R"); // on the scale of the others
    meters->SetProcessing(2, 44100);
    window.RealizeWindow();
    meters->FeedPeak(OxLevelMeters::GainReduction, 0, 0.25, 64);
    EXPECT_NEAR(Draw(3, "Channel0").ranges[0].from.Get(), 0.5, 1e-6);
}

TEST_F(PeakMeter, ShowsAsManyChannelsAsThereAreBars)
{
    meters->SetProcessing(1, 44100);
    EXPECT_FALSE(Find<OxBarMeter>(0, "Channel1").Is(OxControlFlag::Visible));
    meters->SetProcessing(12, 44100);
    EXPECT_TRUE(Find<OxBarMeter>(0, "Channel7").Is(OxControlFlag::Visible));
    // Channel 11 has no bar, and its peak must not get into the text either.
    meters->FeedPeak(OxLevelMeters::Input, 11, 1, 64); // not shown
    EXPECT_EQ(GetPeak(0), "silence");
}
} // namespace
