#include "core/Format.h"

#include "core/Characters.h"

#include <algorithm>

namespace {

int ReadNumber(const OxString& text, int& index, int maxDigits)
{
    int value = 0;
    for (int end = index + maxDigits; index < end && OxIsDigit(text[index]); index++)
        value = value * 10 + text[index] - '0';
    return value;
}

} // namespace

OxFormat::OxFormat(const OxString& pattern)
{
    result.Reserve(pattern.GetLength() + 1);
    for (int i = 0; i < pattern.GetLength();) {
        char16_t unit = pattern[i++];
        if (unit == '{' && pattern[i] != '{') {
            Placeholder placeholder;
            int number = ParsePlaceholder(pattern, i, placeholder);
            AddPlaceholder(number, placeholder);
            continue;
        }
        if (unit == '{' || unit == '}') // the next one is literal
            unit = pattern[i++];
        if (i <= pattern.GetLength())
            result.AppendChars(unit, 1);
    }
}

int OxFormat::ParsePlaceholder(const OxString& pattern, int& index, Placeholder& placeholder)
{
    if (pattern[index] == '+') {
        placeholder.plus = true;
        index++;
    }
    int number = OxIsDigit(pattern[index]) ? ReadNumber(pattern, index, 3) : -1;
    while (index < pattern.GetLength()) {
        char16_t option = pattern[index++];
        if (option == '}')
            return number;
        if (option == '+')
            placeholder.plus = true;
        if (option == 'x')
            placeholder.hexadecimal = true;
        if (option == '.')
            placeholder.precision = (uint8_t)ReadNumber(pattern, index, 2);
        if (option == ' ' || option == '0') {
            placeholder.fill = option;
            placeholder.width = (uint8_t)ReadNumber(pattern, index, 2);
        }
    }
    throw OxException("Formatting string ends in an argument specification.");
}

void OxFormat::AddPlaceholder(int number, const Placeholder& placeholder)
{
    if (number < 0 || number >= MaxPlaceholders)
        return;
    Placeholder& added = placeholders[number];
    added = placeholder;
    for (const Placeholder& other : placeholders)
        added.order += other.position == result.GetLength();
    added.position = result.GetLength();
    count = std::max(count, number + 1);
}

const OxFormat::Placeholder& OxFormat::GetNext() const
{
    return placeholders[std::min(next, MaxPlaceholders - 1)];
}

OxFormat& OxFormat::Arg(const OxString& text)
{
    if (next >= count)
        return *this;
    const Placeholder& filled = placeholders[next++];
    if (filled.position < 0)
        return *this;
    result.Insert(filled.position, text);
    for (int i = next; i < count; i++) {
        Placeholder& later = placeholders[i];
        if (later.position > filled.position ||
            (later.position == filled.position && later.order > filled.order))
            later.position += text.GetLength();
    }
    return *this;
}

OxFormat& OxFormat::Arg(double value)
{
    return ArgNumber(OxString::FromDouble(value, GetNext().precision), value > 1e-20);
}

OxFormat& OxFormat::ArgSigned(int64_t value)
{
    const Placeholder& format = GetNext();
    int radix = format.hexadecimal ? 16 : 10;
    return ArgNumber(OxString::FromInt64(value, radix, format.width, format.fill), value > 0);
}

OxFormat& OxFormat::ArgUnsigned(uint64_t value)
{
    const Placeholder& format = GetNext();
    int radix = format.hexadecimal ? 16 : 10;
    return ArgNumber(OxString::FromUInt64(value, radix, format.width, format.fill), value > 0);
}

OxFormat& OxFormat::ArgNumber(const OxString& digits, bool positive)
{
    return Arg(GetNext().plus && positive ? "+" + digits : digits);
}

void OxThrowInvalidFile(const char* reason)
{
    throw OxException(OxTranslate("Invalid file contents. ") + OxTranslate(reason), OxException::InvalidData);
}
