#pragma once

#include "core/List.h"

// Mean of the last `length` values, kept up to date as blocks of samples arrive.
class OxMovingAverage {
public:
    void Reserve(double length); // so that SetLength up to it allocates nothing
    // Counts values, at least 1. Another length starts as if all values before had been `mean`.
    void SetLength(double length, float mean = 0);
    void Clear();
    void Feed(const float* values, int count);
    double GetMean() const { return sum * scale; }

private:
    static int GetCount(double length);
    void Refill(const float* values);

    OxList<float> window;
    int index = 0;    // the oldest value, overwritten next
    double sum = 0;   // sum of the window; double, because it is only ever corrected
    double scale = 1; // 1 / window length
};
