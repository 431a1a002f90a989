#include "core/TokenReader.h"

#include "core/Characters.h"

namespace {

void SkipBlanks(const OxString& text, int& index)
{
    while (index < text.GetLength() && OxIsBlank(text[index]))
        index++;
}

// A token reaches up to the character that follows its placeholder, or to the next blank.
int FindTokenEnd(const OxString& text, int start, char16_t follower)
{
    int end = start;
    while (end < text.GetLength() && (OxIsBlank(follower) ? !OxIsBlank(text[end]) : text[end] != follower))
        end++;
    return end;
}

} // namespace

OxTokenReader::OxTokenReader(const OxString& pattern, const OxString& text)
{
    int i = 0;
    for (int j = 0; j < pattern.GetLength() && i < text.GetLength();) {
        char16_t unit = pattern[j++];
        if (unit == '{' && pattern[j] != '{') {
            OxFormat::Placeholder options;
            int number = OxFormat::ParsePlaceholder(pattern, j, options);
            int end = FindTokenEnd(text, i, pattern[j]);
            if (number >= 0 && number < OxFormat::MaxPlaceholders) {
                tokens[number] = {text.Mid(i, end - i), options.hexadecimal};
                tokenCount++;
            }
            i = end;
            continue;
        }
        if (unit == '{' || unit == '}') // the next one is literal
            unit = pattern[j++];
        if (OxIsBlank(unit) ? !OxIsBlank(text[i]) : unit != text[i])
            return;
        i++;
        if (OxIsBlank(unit)) {
            SkipBlanks(pattern, j);
            SkipBlanks(text, i);
        }
    }
}

template <class T>
OxTokenReader& OxTokenReader::ReadInteger(T& value)
{
    if (!HasToken())
        return *this;
    int used = 0;
    value = (T)tokens[next].text.ToInt64(tokens[next].hexadecimal ? 16 : 10, &used);
    if (used == 0)
        tokenCount = next;
    else
        next++;
    return *this;
}

OxTokenReader& OxTokenReader::ReadInt64(int64_t& value)
{
    if (HasToken()) {
        value = tokens[next].text.ToInt64(tokens[next].hexadecimal ? 16 : 10);
        next++;
    }
    return *this;
}

OxTokenReader& OxTokenReader::ReadInt32(int32_t& value)
{
    return ReadInteger(value);
}

OxTokenReader& OxTokenReader::ReadInt16(int16_t& value)
{
    return ReadInteger(value);
}

OxTokenReader& OxTokenReader::ReadInt8(uint8_t& value)
{
    return ReadInteger(value);
}

OxTokenReader& OxTokenReader::ReadDouble(double& value)
{
    if (HasToken())
        value = tokens[next++].text.ToDouble();
    return *this;
}

OxTokenReader& OxTokenReader::ReadFloat(float& value)
{
    double wide = value;
    ReadDouble(wide);
    value = (float)wide;
    return *this;
}
