#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

// The number without its fraction, brought into the range of T; not-a-number gives the lowest.
template <class T>
T OxSaturate(double value)
{
    constexpr T lowest = std::numeric_limits<T>::min(), highest = std::numeric_limits<T>::max();
    if (!(value > (double)lowest))
        return lowest;
    return value >= (double)highest ? highest : (T)value;
}

// The nearest integer, halves up.
inline int64_t OxRoundHalfUp(double value)
{
    double whole = std::floor(value);
    return OxSaturate<int64_t>(value - whole >= 0.5 ? whole + 1 : whole);
}
