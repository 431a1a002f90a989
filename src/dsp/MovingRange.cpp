/*
 * Maps values to 0..1 by one range or, during a move, by a blend of two. Process reads the share
 * without moving it, so that each channel sees the same; Advance follows once for all.
 */
#include "dsp/MovingRange.h"

#include "dsp/Vectors.h"

#include <algorithm>

void OxMovingRange::Move(Bounds from, Bounds to, int frames)
{
    first = from;
    last = to;
    bool isMoving = from.Low != to.Low || from.High != to.High;
    // While the bounds differ, `frames` must be above 0.
    share = isMoving ? OxGlide(0, 1, frames) : OxGlide(1);
}

void OxMovingRange::Process(float* values, int count) const
{
    auto normalize = [](float* out, const float* source, int n, const Bounds& bounds) {
        OxNormalizeVector(out, source, n, (float)bounds.Low, (float)bounds.High);
    };
    if (share.IsConstant())
        return normalize(values, values, count, last);
    constexpr int Longest = 64;
    for (int start = 0, n; start < count; start += n) {
        n = std::min(Longest, count - start);
        float ends[Longest], *out = values + start;
        // Must come first, as the next call overwrites the source.
        normalize(ends, out, n, last);
        normalize(out, out, n, first);
        for (int i = 0; i < n; i++)
            out[i] += float(share[start + i]) * (ends[i] - out[i]);
    }
}
