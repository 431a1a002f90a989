#pragma once

#include <cstdint>

// Decodes UTF-8 byte by byte. What is invalid never stops it: a stray byte is dropped, and a sequence that
// breaks off becomes U+0001 together with the byte that breaks it. Byte-order marks are dropped.
class OxUTF8Decoder {
public:
    int Feed(uint8_t byte, char16_t units[2]) // the number of code units that it completes
    {
        units[0] = byte;
        return remaining == 0 && byte < 0x80 ? 1 : FeedSequence(byte, units);
    }
    bool IsPending() const { return remaining > 0; }

private:
    int FeedSequence(uint8_t byte, char16_t units[2]);

    uint32_t value = 0;
    int remaining = 0; // continuation bytes
};

// Encodes code unit by code unit. Lone surrogates are dropped, a high one together with the unit behind it.
class OxUTF8Encoder {
public:
    int Feed(char16_t unit, uint8_t bytes[4]); // the number of bytes that it completes
    bool IsPending() const { return high != 0; }

private:
    char16_t high = 0; // a surrogate that waits for its other half
};
