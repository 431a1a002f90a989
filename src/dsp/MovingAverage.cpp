/*
 * Keeps a ring of values and their sum, which each new value corrects by its difference from the
 * oldest, so the cost of a mean doesn't depend on the window's length.
 */
#include "dsp/MovingAverage.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

int OxMovingAverage::GetCount(double length)
{
    // NaN counts as 1 too, and the upper bound keeps the conversion to int in range.
    return length >= 1 ? int(std::min(length, 1e9)) : 1;
}

void OxMovingAverage::Reserve(double length)
{
    window.EnsureCapacity(GetCount(length));
}

void OxMovingAverage::SetLength(double length, float mean)
{
    int count = GetCount(length);
    // The same count keeps the contents; use Clear to empty the window.
    if (count == window.GetCount())
        return;
    window.Reset();
    window.AppendRepeated(count, mean);
    index = 0;
    sum = double(mean) * count;
    scale = 1.0 / count;
}

void OxMovingAverage::Clear()
{
    ZeroVector(window.GetData(), window.GetCount());
    index = 0;
    sum = 0;
}

void OxMovingAverage::Feed(const float* values, int count)
{
    if (count >= window.GetCount()) {
        // Only the last values remain, and a fresh sum drops the rounding errors gathered so far.
        Refill(values + count - window.GetCount());
    } else {
        for (int i = 0; i < count; i++) {
            float& oldest = window[index];
            sum += double(values[i]) - oldest;
            oldest = values[i];
            index = index + 1 == window.GetCount() ? 0 : index + 1;
        }
    }
    if (!std::isfinite(sum)) // it would stay so for ever
        Clear();
}

void OxMovingAverage::Refill(const float* values)
{
    CopyVector(window.GetData(), values, window.GetCount());
    sum = SumOfVector(values, window.GetCount());
    index = 0;
}
