/*
 * Plain loops over channels for gain, mid/side, cleaning, deinterleaving and table resizing. They
 * keep no state, so a caller that ramps over several blocks must carry the gain on itself.
 */
#include "dsp/ChannelBuffers.h"

#include "dsp/ProcessorFeatures.h"
#include "dsp/Vectors.h"

#include <cmath>

void ApplyGainRamp(float* out, const float* source, int n, float gain, float step)
{
    // A constant gain needs no ramp, and a gain of 1 in place needs no work at all.
    if (std::fabs(step) < 1e-20f) {
        if (std::fabs(gain - 1) >= 1e-20f)
            ScaleVectorTo(out, source, n, gain);
        else if (out != source)
            CopyVector(out, source, n);
        return;
    }
    // The end of the ramp isn't reached here: from 0 by 0.25, four samples get 0, 0.25, 0.5 and
    // 0.75, and the next block starts at 1.
    for (int i = 0; i < n; i++, gain += step)
        out[i] = source[i] * gain;
}

void AddWithGainRamp(float* out, const float* source, int n, float gain, float step)
{
    for (int i = 0; i < n; i++, gain += step)
        out[i] += source[i] * gain;
}

void EncodeMidSide(float* mid, float* side, const float* left, const float* right, int n)
{
#pragma GCC ivdep
    for (int i = 0; i < n; i++) {
        // Both are read before either is written, as the outputs may be the inputs. Left 1 and
        // right 0.5 give mid 0.75 and side 0.25, whose sum and difference restore them.
        float l = left[i], r = right[i];
        mid[i] = (l + r) * 0.5f;
        side[i] = (l - r) * 0.5f;
    }
}

void DecodeMidSide(float* left, float* right, const float* mid, const float* side, int n)
{
#pragma GCC ivdep
    for (int i = 0; i < n; i++) {
        float m = mid[i], s = side[i];
        left[i] = m + s;
        right[i] = m - s;
    }
}

void CopyFinite(float* out, const float* source, int n)
{
    OxRunForProcessor([=]() OX_INLINE {
#pragma GCC ivdep
        for (int i = 0; i < n; i++) {
            float value = source[i]; // read in any case, so that several are looked at together
            // NaN fails the comparison and so becomes 0 too.
            out[i] = std::fabs(value) < 1e6f ? value : 0;
        }
    });
}

void DeinterleaveStereo(float* left, float* right, const float* interleaved, int totalCount)
{
    // An odd value at the end is left out.
    for (int i = 0; i < totalCount / 2; i++) {
        left[i] = interleaved[2 * i];
        right[i] = interleaved[2 * i + 1];
    }
}

void ResampleLinear(float* values, int oldCount, int newCount)
{
    // A single new entry is the first one, which stays; it would also make the ratio divide by 0.
    if (newCount < 2 || oldCount == newCount || oldCount <= 0)
        return;
    if (oldCount == 1) {
        for (int i = 1; i < newCount; i++)
            values[i] = values[0];
        return;
    }
    double ratio = (oldCount - 1.0) / (newCount - 1.0);
    auto interpolate = [=](int i) {
        int k = int(ratio * i);
        double f = ratio * i - k;
        // Only inner entries come here, so k + 1 is at most the last old entry.
        values[i] = float((1 - f) * values[k] + f * values[k + 1]);
    };
    // In an order in which no entry is needed after it has been replaced.
    float last = values[oldCount - 1];
    // From 5 to 3 entries, entry 1 reads old entry 2, so the new last one must wait. From 3 to 5,
    // entry 3 reads 1 and 2, so going down is right.
    if (newCount < oldCount) {
        for (int i = 1; i < newCount - 1; i++)
            interpolate(i);
        values[newCount - 1] = last;
    } else {
        values[newCount - 1] = last;
        for (int i = newCount - 2; i > 0; i--)
            interpolate(i);
    }
}
