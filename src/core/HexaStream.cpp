#include "core/HexaStream.h"

#include <algorithm>

static constexpr int PieceSize = 128;

void OxHexaStream::Write(const void* data, int length)
{
    const uint8_t* bytes = (const uint8_t*)data;
    while (length > 0) {
        char digits[2 * PieceSize];
        int count = std::min(length, PieceSize);
        for (int i = 0; i < count; i++) {
            digits[2 * i] = "0123456789ABCDEF"[bytes[i] >> 4];
            digits[2 * i + 1] = "0123456789ABCDEF"[bytes[i] & 15];
        }
        inner->Write(digits, 2 * count);
        bytes += count;
        length -= count;
    }
}

int OxHexaStream::Read(void* buffer, int length)
{
    uint8_t* bytes = (uint8_t*)buffer;
    int total = 0;
    while (total < length) {
        uint8_t digits[2 * PieceSize];
        int wanted = std::min(length - total, PieceSize);
        int count = std::max(inner->Read(digits, 2 * wanted), 0) / 2;
        for (int i = 0; i < count; i++)
            bytes[total++] = (uint8_t)(HexDigitValue(digits[2 * i]) << 4 | HexDigitValue(digits[2 * i + 1]));
        if (count < wanted)
            break;
    }
    return total;
}
