#pragma once

#include <xmmintrin.h>

// Numbers too small for full precision cost a hundred times the others: while this lives, the thread takes
// them for zero.
class OxDenormalsAreZero {
public:
    OxDenormalsAreZero() : mode(_mm_getcsr()) { _mm_setcsr(mode | 0x8040); }
    OxDenormalsAreZero(const OxDenormalsAreZero&) = delete;
    ~OxDenormalsAreZero() { _mm_setcsr(mode); }

    // For samples that were only copied.
    static void Flush(float* samples, int count)
    {
        for (int i = 0; i < count; i++)
            samples[i] += 0.0f;
    }

private:
    unsigned mode;
};
