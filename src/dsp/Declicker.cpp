/*
 * After a restart, adds an offset that shrinks to 0 over `length` samples, across as many blocks
 * as that takes.
 */
#include "dsp/Declicker.h"

#include <algorithm>

void OxDeclicker::Reset(double sampleRate)
{
    *this = OxDeclicker();
    length = std::max((int)sampleRate, 1);
}

void OxDeclicker::Process(float* values, int count)
{
    if (count < 1)
        return;
    if (restarted) {
        restarted = false;
        remaining = length;
        // After 0.4 and 0.5, 0.6 was due; if 0.1 comes, the jump is 0.5. With a length of 4 the
        // offsets are 0.375, 0.25, 0.125 and 0.
        float jump = (2 * last - secondLast) - values[0];
        step = float(-jump / double(length));
        offset = jump + step;
    }
    for (int i = 0; i < count && remaining > 0; i++, remaining--) {
        values[i] += offset;
        offset += step;
    }
    secondLast = count > 1 ? values[count - 2] : last;
    last = values[count - 1];
}
