/*
 * Measures the side-chain filter of a dynamics follower by sending sines through it and comparing
 * the peaks of the output. The tests cover band limits, the equalizer, weighting by hearing and
 * the three-phase envelope. Settings take effect when the filter is recalculated, through
 * SetSampleRate() or UpdateSideChainFilter(), so each test makes its changes before that call.
 */
#include "plugin/follower/DynamicsProcessorFollower.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {
// Least and greatest output for a sine, once it has settled.
struct Response {
    Response(OxDynamicsProcessorFollower& follower, double frequency, double sampleRate = 48000)
    {
        // Carries the filter's state from block to block and starts afresh for each measurement.
        OxDynamicsProcessorFollower::Channel channel;
        for (int i = 0; i < 48000; i += 1000) {
            float block[1000];
            for (int k = 0; k < 1000; k++)
                block[k] = float(std::sin(2 * M_PI * frequency * (i + k) / sampleRate));
            follower.FilterSideChain(channel, block, block, 1000);
            for (float value : block) {
                // During the first 24000 samples both limits are merely reset, so the second half
                // alone counts and the transient at the start is left out.
                least = i < 24000 ? 10 : std::min(least, value);
                greatest = i < 24000 ? 0 : std::max(greatest, value);
            }
        }
    }
    double GetDecibels() const { return 20 * std::log10(greatest); }

    float least = 10, greatest = 0;
};
} // namespace

TEST(SideChainFilter, LimitsTheBand)
{
    OxDynamicsProcessorFollower follower;
    follower.SetSampleRate(48000);
    EXPECT_NEAR(Response(follower, 1000).GetDecibels(), 0, 0.01);

    follower.EnabledSideChain = true;
    follower.SideChainMinF = 1000;
    follower.SideChainMaxF = 2000;
    follower.UpdateSideChainFilter(48000);
    // 100 Hz is a tenth of the lower limit, and the filter falls by 40 dB per decade. 10000 Hz is
    // five times the upper limit, which gives 40 * log10(5), or about 28 dB.
    EXPECT_NEAR(Response(follower, 100).GetDecibels(), -40, 1);
    EXPECT_LT(Response(follower, 10000).GetDecibels(), -28);
}

TEST(SideChainFilter, HearsThroughItsEqualizer)
{
    OxDynamicsProcessorFollower follower, copy;
    OxEqualizerBase::BandPoint& band = follower.SideChainEq.bands[2];
    band.enabled = follower.SideChainEqEnabled = true;
    // x is the decimal logarithm of the frequency, so 3 means 1000 Hz, where the -12 dB are
    // measured below.
    band.x = 3;
    band.y = -12;
    OxXMLItem item;
    // The first member of the context tells storing from loading: true writes the settings to the
    // item, and false reads them into the copy.
    follower.StoreSettings({true, item}, true);
    copy.StoreSettings({false, item}, true);
    copy.SetSampleRate(48000);
    EXPECT_NEAR(Response(copy, 1000).GetDecibels(), -12, 0.1);
    EXPECT_NEAR(Response(copy, 50).GetDecibels(), 0, 0.2);
}

TEST(SideChainFilter, WeighsAsTheEarDoes)
{
    OxDynamicsProcessorFollower follower;
    follower.DynamicsPsychoAcousticPrefiltering = true;
    follower.SetSampleRate(48000);
    double middle = Response(follower, 3500).GetDecibels();
    EXPECT_GT(middle, Response(follower, 1000).GetDecibels());
    EXPECT_GT(middle, Response(follower, 50).GetDecibels() + 20);
    // At this rate the spectrum ends at 4000 Hz. The filter must still work without the boost from
    // the shelf, so 3500 Hz comes out at least 3 dB lower than before.
    follower.SetSampleRate(8000); // the high shelf lies beyond
    EXPECT_LT(Response(follower, 3500, 8000).GetDecibels(), middle - 3);
}

TEST(SideChainFilter, EnvelopeOfASineHasLittleRipple)
{
    OxDynamicsProcessorFollower follower;
    follower.ThreePhaseFiltering = true;
    const double ripples[] = {0.01, 0.02, 0.04, 0.1}; // of each network
    // Runs by reference, because the network's number is calculated from the element's address:
    // 0.04 is element 2. A copy would have an address outside the array.
    for (const double& ripple : ripples) {
        follower.AllPassNetwork = int(&ripple - ripples);
        follower.SetSampleRate(44100);
        for (double frequency : {200.0, 1000.0, 5000.0}) {
            Response response(follower, frequency, 44100);
            // The more ripple a network has, the lower the minimum may be: 0.9 of the maximum for
            // 0.01, but 0.72 for 0.1.
            EXPECT_GT(response.least, (0.92 - 2 * ripple) * response.greatest) << frequency << ", " << ripple;
            EXPECT_NEAR(response.greatest, 0.92, ripple) << frequency << ", " << ripple;
        }
    }
}
