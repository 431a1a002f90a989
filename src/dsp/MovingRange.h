#pragma once

#include "dsp/Glide.h"

// Leads a range of values to 0..1, where the rest is cut off. While the range moves, so does the result,
// evenly.
class OxMovingRange {
public:
    struct Bounds {
        double Low, High;
    };

    void Move(Bounds from, Bounds to, int frames);
    void Process(float* values, int count) const;
    void Advance(int count) { share.Advance(count); } // when all channels are done

private:
    Bounds first = {0, 1}, last = {0, 1};
    OxGlide share = 1; // of the last one
};
