/*
 * Reduces each channel of a block to its peak and passes it on.
 */
#include "dsp/LevelMeters.h"

#include "dsp/Vectors.h"

void OxLevelMeters::Feed(Meter meter, const float* const* channels, int channelCount, int samples)
{
    for (int i = 0; i < channelCount; i++)
        FeedPeak(meter, i, channels ? OxPeakOfVector(channels[i], samples) : 0, samples);
}
