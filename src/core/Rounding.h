#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

// Numbers that differ by less than 1e-50 are the same.
inline bool OxIsZero(double value)
{
    return std::fabs(value) < 1e-50;
}

inline bool OxAreEqual(double a, double b)
{
    return OxIsZero(a - b);
}

// The number without its fraction, brought into the range of T; not-a-number gives the lowest.
template <class T>
T OxSaturate(double value)
{
    constexpr T Lowest = std::numeric_limits<T>::min(), Highest = std::numeric_limits<T>::max();
    if (!(value > (double)Lowest))
        return Lowest;
    return value >= (double)Highest ? Highest : (T)value;
}

// The nearest integer, halves up.
inline int64_t OxRoundHalfUp(double value)
{
    double whole = std::floor(value);
    return OxSaturate<int64_t>(value - whole >= 0.5 ? whole + 1 : whole);
}
