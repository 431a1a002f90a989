/*
 * Turns texts into 8-bit, 16-bit or UTF-8 bytes and back. Where the stored form already fits the
 * 8-bit or 16-bit result, the block is a view of the string's own memory; otherwise it is a new
 * one. `terminator` adds a zero that counts in the block's size, and reading a block back stops at
 * the first zero.
 */
#include "core/ByteBuffer.h"
#include "core/UTF8.h"

#include <algorithm>
#include <cstring>

// Conversions between texts and blocks of bytes.

OxByteBufferRef OxString::ToNarrow(bool terminator) const
{
    int size = length + terminator;
    if (literal)
        return OxByteBufferRef::View(narrow, size);
    OxByteBufferRef bytes(size);
    uint8_t* data = bytes.GetWritableData();
    std::transform(wide, wide + length, data, [](char16_t unit) { return (uint8_t)OxGetBaseLetter(unit); });
    if (terminator)
        data[length] = 0;
    return bytes;
}

OxByteBufferRef OxString::ToWide(bool terminator) const
{
    int size = (length + terminator) * (int)sizeof(char16_t);
    if (!literal) {
        OxByteBufferRef bytes = OxByteBufferRef::View(wide, size);
        // The copy holds a reference, so the view can outlive this string, and a later edit finds
        // the buffer shared and moves to another one.
        bytes.Get()->keepAlive = *this;
        return bytes;
    }
    OxByteBufferRef bytes(size);
    auto* units = (char16_t*)bytes.GetWritableData();
    std::copy((const unsigned char*)narrow, (const unsigned char*)narrow + length, units);
    if (terminator)
        units[length] = 0;
    return bytes;
}

OxByteBufferRef OxString::ToUTF8(bool terminator) const
{
    if (length > (Max - 1) / 3)
        throw OxException("Out of memory.");
    // A unit takes 3 bytes at most, a surrogate pair 4 for its two; the extra byte is for the
    // terminator.
    OxByteBufferRef bytes(length * 3 + 1);
    uint8_t* data = bytes.GetWritableData();
    OxUTF8Encoder encoder;
    int size = 0;
    for (int i = 0; i < length; i++) {
        char16_t unit = GetChar(i);
        // Plain ASCII skips the encoder unless it still waits for the second half of a pair.
        if (unit < 0x80 && !encoder.IsPending()) {
            data[size++] = (uint8_t)unit;
            continue;
        }
        uint8_t encoded[4];
        int count = encoder.Feed(unit, encoded);
        std::memcpy(data + size, encoded, count);
        size += count;
    }
    if (terminator)
        data[size++] = 0;
    bytes.Resize(size);
    return bytes;
}

OxString OxString::FromUTF8(const char* text, int length)
{
    OxString result;
    if (!text)
        return result;
    length = length < 0 ? (int)std::strlen(text) : length;
    result.Reserve(length == Max ? length : length + 1); // Reserve refuses what is too long
    OxUTF8Decoder decoder;
    int count = 0; // never more units than bytes
    for (int i = 0; i < length && (text[i] || decoder.IsPending()); i++) {
        char16_t units[2];
        int n = decoder.Feed((uint8_t)text[i], units);
        std::copy(units, units + n, result.wide + count);
        count += n;
    }
    result.wide[count] = 0;
    result.length = count;
    return result;
}

OxString OxString::FromBytes(const OxByteBufferRef& bytes)
{
    return FromChars(bytes.GetChars(), (int)strnlen(bytes.GetChars(), bytes.GetSize()));
}

OxString OxString::FromWideBytes(const OxByteBufferRef& bytes)
{
    const auto* units = (const char16_t*)bytes.GetData();
    // An odd last byte is ignored: 7 bytes hold 3 units.
    return FromWide(units, (int)(std::find(units, units + bytes.GetSize() / 2, u'\0') - units));
}
