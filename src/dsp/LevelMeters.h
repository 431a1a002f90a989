#pragma once

// Where the levels of the audio go while an editor shows them. Called by the audio thread.
class OxLevelMeters {
public:
    enum Meter { Input, SideChain, Output, GainReduction };

    virtual void FeedPeak(int meter, int channel, double peak, int samples) = 0;
    virtual void FinishBlock() = 0;

    void Feed(Meter meter, const float* const* channels, int channelCount, int samples); // null: silence

protected:
    ~OxLevelMeters() = default;
};
