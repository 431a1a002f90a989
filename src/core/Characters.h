#pragma once

#include <cstdint>

// Classes of single code units; only ASCII letters and digits count.
inline bool OxIsBlank(char16_t unit)
{
    return unit <= ' ';
}
inline bool OxIsDigit(char16_t unit)
{
    return unit >= '0' && unit <= '9';
}
inline bool OxIsUpper(char16_t unit)
{
    return unit >= 'A' && unit <= 'Z';
}
inline bool OxIsLower(char16_t unit)
{
    return unit >= 'a' && unit <= 'z';
}
inline bool OxIsLetter(char16_t unit)
{
    return OxIsUpper(unit) || OxIsLower(unit);
}
inline char16_t OxFoldCase(char16_t unit)
{
    return OxIsUpper(unit) ? unit + 32 : unit;
}

inline int OxDigitValue(char16_t unit) // -1 when it is none; letters count from 10, up to 15
{
    if (OxIsDigit(unit))
        return unit - '0';
    unit = OxFoldCase(unit);
    return unit >= 'a' && unit <= 'f' ? unit - 'a' + 10 : -1;
}

// Characters beyond 16 bits are written as a high and a low one.
inline bool OxIsHighSurrogate(char16_t unit)
{
    return (unit & 0xFC00) == 0xD800;
}
inline bool OxIsLowSurrogate(char16_t unit)
{
    return (unit & 0xFC00) == 0xDC00;
}
