#include "dsp/MovingAverage.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

int OxMovingAverage::GetCount(double length)
{
    return length >= 1 ? int(std::min(length, 1e9)) : 1;
}

void OxMovingAverage::Reserve(double length)
{
    Window.EnsureCapacity(GetCount(length));
}

void OxMovingAverage::SetLength(double length)
{
    int count = GetCount(length);
    if (count == Window.GetCount())
        return;
    Window.Reset();
    Window.AppendRepeated(count, 0);
    Scale = 1.0 / count;
    Clear();
}

void OxMovingAverage::Clear()
{
    ZeroVector(Window.GetData(), Window.GetCount());
    Index = 0;
    Sum = 0;
}

void OxMovingAverage::Feed(const float* values, int count)
{
    if (count >= Window.GetCount()) {
        Refill(values + count - Window.GetCount());
    } else {
        for (int i = 0; i < count; i++) {
            float& oldest = Window[Index];
            Sum += double(values[i]) - oldest;
            oldest = values[i];
            Index = Index + 1 == Window.GetCount() ? 0 : Index + 1;
        }
    }
    if (!std::isfinite(Sum)) // it would stay so for ever
        Clear();
}

void OxMovingAverage::Refill(const float* values)
{
    CopyVector(Window.GetData(), values, Window.GetCount());
    Sum = SumOfVector(values, Window.GetCount());
    Index = 0;
}
