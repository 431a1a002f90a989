#include "core/UTF8.h"

int OxUTF8Decoder::FeedSequence(uint8_t byte, char16_t units[2])
{
    bool continues = (byte & 0xC0) == 0x80;
    if (remaining > 0 && !continues) {
        remaining = 0;
        units[0] = 1;
        return 1;
    }
    if (remaining > 0) {
        value = value << 6 | (byte & 0x3F);
        if (--remaining > 0 || value == 0xFEFF)
            return 0;
        if (value < 0x10000) {
            units[0] = (char16_t)value;
            return 1;
        }
        units[0] = (char16_t)(0xD800 + ((value - 0x10000) >> 10));
        units[1] = (char16_t)(0xDC00 + ((value - 0x10000) & 0x3FF));
        return 2;
    }
    if (continues || byte >= 0xF8)
        return 0;
    remaining = byte >= 0xF0 ? 3 : byte >= 0xE0 ? 2 : 1;
    value = byte & (0x3F >> remaining);
    return 0;
}

int OxUTF8Encoder::Feed(char16_t unit, uint8_t bytes[4])
{
    bool isLow = unit >= 0xDC00 && unit <= 0xDFFF;
    uint32_t value = unit;
    if (high) {
        value = 0x10000 + ((high - 0xD800u) << 10) + (unit - 0xDC00u);
        high = 0;
        if (!isLow)
            return 0;
    } else if (isLow) {
        return 0;
    } else if (unit >= 0xD800 && unit <= 0xDBFF) {
        high = unit;
        return 0;
    }

    bool isRawByte = value >= 0x10FE01 && value <= 0x10FEFF; // a byte that the text carries as it is
    if (value < 0x80 || isRawByte) {
        bytes[0] = (uint8_t)value;
        return 1;
    }
    int count = value < 0x800 ? 2 : value < 0x10000 ? 3 : 4;
    for (int i = count - 1; i > 0; i--, value >>= 6)
        bytes[i] = 0x80 | (value & 0x3F);
    bytes[0] = (uint8_t)(0xF00 >> count | value);
    return count;
}
