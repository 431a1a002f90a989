#pragma once

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>

// Functions for loops over tables: free of branches and calls, so that the compiler computes several values
// at once, and exact to about 1e-12.

// sin(2 pi * turns) for |turns| <= 1/4: the Taylor series.
inline double OxSineOfQuarterTurn(double turns)
{
    double x = turns * 6.283185307179586, x2 = x * x;
    double sum = -1.0 / 121645100408832000;
    sum = sum * x2 + 1.0 / 355687428096000;
    sum = sum * x2 - 1.0 / 1307674368000;
    sum = sum * x2 + 1.0 / 6227020800;
    sum = sum * x2 - 1.0 / 39916800;
    sum = sum * x2 + 1.0 / 362880;
    sum = sum * x2 - 1.0 / 5040;
    sum = sum * x2 + 1.0 / 120;
    sum = sum * x2 - 1.0 / 6;
    return x + x * x2 * sum;
}

// log2 of a normal number above 0; 0 counts as the smallest one.
inline double OxFastLog2(double value)
{
    constexpr uint64_t MantissaMask = 0x000FFFFFFFFFFFFF, Half = 0x3FE0000000000000;
    constexpr double ExponentCarrier = 0x1p52;
    // Splits so that the mantissa lies in sqrt(1/2)..sqrt(2), around which the series converges.
    uint64_t bits = std::bit_cast<uint64_t>(value) + (Half + 0x0010000000000000 - 0x3FE6A09E667F3BCD);
    double exponent = std::bit_cast<double>((bits >> 52) | 0x4330000000000000) - (ExponentCarrier + 1023);
    double mantissa = std::bit_cast<double>((bits & MantissaMask) + 0x3FE6A09E667F3BCD);

    // ln m = 2 artanh((m - 1) / (m + 1))
    double s = (mantissa - 1) / (mantissa + 1), s2 = s * s;
    double sum = 1.0 / 15;
    sum = sum * s2 + 1.0 / 13;
    sum = sum * s2 + 1.0 / 11;
    sum = sum * s2 + 1.0 / 9;
    sum = sum * s2 + 1.0 / 7;
    sum = sum * s2 + 1.0 / 5;
    sum = sum * s2 + 1.0 / 3;
    sum = sum * s2 + 1;
    return exponent + s * sum * 2.885390081777926814;
}

// 2^exponent, of exponents up to 1000; below -1000 counts as -1000.
inline double OxFastExp2(double exponent)
{
    constexpr double Rounder = 0x1.8p52; // the sum's last bits are the nearest integer
    exponent = exponent > -1000 ? exponent : -1000;
    double shifted = exponent + Rounder;
    double x = (exponent - (shifted - Rounder)) * 0.693147180559945309;
    double sum = 1.0 / 3628800;
    sum = sum * x + 1.0 / 362880;
    sum = sum * x + 1.0 / 40320;
    sum = sum * x + 1.0 / 5040;
    sum = sum * x + 1.0 / 720;
    sum = sum * x + 1.0 / 120;
    sum = sum * x + 1.0 / 24;
    sum = sum * x + 1.0 / 6;
    sum = sum * x + 0.5;
    sum = sum * x + 1;
    sum = sum * x + 1;
    return std::bit_cast<double>(std::bit_cast<uint64_t>(sum) + (std::bit_cast<uint64_t>(shifted) << 52));
}

// base^exponent for bases of 0..1 and exponents above 0
inline double OxFastPower(double base, double exponent)
{
    return OxFastExp2(OxFastLog2(base) * exponent);
}
