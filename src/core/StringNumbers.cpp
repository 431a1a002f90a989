#include "core/Characters.h"
#include "core/String.h"
#include "platform/Locale.h"

#include <algorithm>
#include <charconv>
#include <cstdarg>
#include <iterator>

namespace {

OxString FormatInteger(uint64_t magnitude, bool negative, int radix, int width, char16_t fill)
{
    constexpr int Size = 128, MaxWidth = Size - 1;
    char16_t text[Size];
    int start = Size;
    radix = std::clamp(radix, 2, 16);
    do {
        text[--start] = "0123456789ABCDEF"[magnitude % radix];
        magnitude /= radix;
    } while (magnitude > 0);
    while (Size - start < std::min(width, MaxWidth))
        text[--start] = fill;
    if (negative)
        text[--start] = '-';
    return OxString::FromWide(text + start, Size - start);
}

} // namespace

OxString OxString::FromInt64(int64_t value, int radix, int width, char16_t fill)
{
    uint64_t magnitude = value < 0 ? 0 - (uint64_t)value : value;
    return FormatInteger(magnitude, value < 0, radix, width, fill);
}

OxString OxString::FromUInt64(uint64_t value, int radix, int width, char16_t fill)
{
    return FormatInteger(value, false, radix, width, fill);
}

OxString OxString::FromInt32(int32_t value, int radix, int width, char16_t fill)
{
    return FromInt64(value, radix, width, fill);
}

OxString OxString::FromCodeUnitValue(uint16_t value)
{
    return FromInt64(value);
}

template <class T>
static OxString WriteShortest(T value)
{
    char text[32];
    return OxString::FromChars(text, (int)(std::to_chars(text, std::end(text), value).ptr - text));
}

OxString OxString::FromNumber(double value)
{
    return WriteShortest(value);
}

OxString OxString::FromNumber(float value)
{
    return WriteShortest(value);
}

OxString OxString::FromDouble(double value, int precision)
{
    char text[512]; // 309 digits before the point at most
    precision = std::clamp(precision, 0, 99);
    auto format = precision < 10 ? std::chars_format::fixed : std::chars_format::general;
    std::to_chars_result result = std::to_chars(text, std::end(text), value, format, precision);
    return FromChars(text, (int)(result.ptr - text));
}

OxString OxString::PrintF(const char* pattern, ...)
{
    char text[8192];
    va_list arguments;
    va_start(arguments, pattern);
    int length = platform::FormatWithoutLocale(text, sizeof text, pattern, arguments);
    va_end(arguments);
    return FromChars(text, std::clamp(length, 0, (int)sizeof text - 1));
}

int64_t OxString::ToInt64(int radix, int* used) const
{
    int i = GetChar(0) == '-' ? 1 : 0;
    bool negative = i == 1;
    uint64_t value = 0; // wraps
    for (; i < length; i++) {
        int digit = OxDigitValue(GetChar(i));
        if (digit < 0 || digit >= radix)
            break;
        value = value * radix + digit;
    }
    if (used)
        *used = i;
    return (int64_t)(negative ? 0 - value : value);
}

double OxString::ToDouble(int* used) const
{
    if (used)
        *used = 0;
    int i = 0;
    while (i < length && OxIsBlank(GetChar(i)))
        i++;
    if (GetChar(i) == '+' && GetChar(i + 1) != '-')
        i++;
    char text[512];
    int count = 0;
    for (; i < length && count < (int)sizeof(text) && GetChar(i) < 0x80; i++)
        text[count++] = (char)GetChar(i);
    int first = count > 0 && text[0] == '-' ? 1 : 0;
    if (first < count && OxIsLetter(text[first])) // "inf" and "nan" are no numbers
        return 0;
    double value = 0;
    std::from_chars_result result = std::from_chars(text, text + count, value);
    if (used && result.ptr > text)
        *used = i - count + int(result.ptr - text);
    return value;
}

OxString FormatHexAddress(const void* address)
{
    return OxString::FromUInt64((uintptr_t)address, 16, 8, '0');
}
