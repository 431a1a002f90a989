/*
 * Loads TGA images, packed or not, into paletted or 32-bit bitmaps. The stream is read strictly
 * forward: header, a skipped id, palette, pixels. ReadPixels serves both palette and pixels and
 * hands each one to a callback that stores it and moves on. The amount of pixel data is checked
 * against the stream before the bitmap is allocated.
 */
#include "core/Format.h"
#include "core/ResourceArchive.h"
#include "graphics/Bitmap.h"

namespace {
// Read in one piece, so it must match the 18 bytes of the file. Without packing, firstEntry would
// move from offset 3 to 4. The numbers are little-endian, and the memory has to be so too.
struct [[gnu::packed]] Header {
    uint8_t idLength;
    uint8_t hasPalette;
    uint8_t type;
    uint16_t firstEntry, paletteLength;
    uint8_t paletteDepth;
    uint16_t x, y;
    int16_t width, height;
    uint8_t depth;
    uint8_t descriptor;

    bool IsPacked() const { return type & 8; }
    bool StartsAtTop() const { return descriptor & 0x20; }
};

// A colour of 1 to 4 bytes: grey, five bits each, or blue, green, red and perhaps alpha.
OxColor GetColor(const uint8_t* bytes, int size)
{
    // Reads a second byte even for grey, so callers must pass at least two. ReadPixels hands over
    // its buffer of four.
    int word = bytes[0] | bytes[1] << 8;
    auto expand = [word](int shift) { return (word >> shift & 31) * 8; };
    switch (size) {
    case 1:
        return OxColor::FromRGB(bytes[0], bytes[0], bytes[0]);
    case 2:
        return OxColor::FromRGB(expand(10), expand(5), expand(0), word & 0x8000 ? 128 : 0);
    default:
        return OxColor::FromRGB(bytes[2], bytes[1], bytes[0], size == 4 ? bytes[3] : 255);
    }
}

constexpr int LongestRun = 128; // of packed pixels

// Throws when the stream can't hold them.
void RequirePixels(OxStream& stream, bool isPacked, int size, int64_t count)
{
    // Rounded up, each packet holding at least one pixel: 129 pixels of 4 bytes need 2 packets, so
    // at least 10 bytes, against 516 unpacked.
    int64_t packets = (count + LongestRun - 1) / LongestRun;
    stream.RequireData(isPacked ? packets * (1 + size) : count * size);
}

// Calls put(bytes) for each of `count` pixels. Packed ones come in runs, equal or not.
template <class Put>
void ReadPixels(OxStream& stream, bool isPacked, int size, int64_t count, Put put)
{
    while (count > 0) {
        // This start value stands for 128 different pixels, so unpacked data takes the same path
        // without packet bytes.
        uint8_t packet = LongestRun - 1, pixel[4] = {};
        if (isPacked)
            stream.ReadExact(&packet, 1);
        // Packet 2 means three separate pixels, 130 one pixel three times. The minimum cuts a run
        // that would go past the last pixel and overflow the target.
        int length = (int)std::min<int64_t>(packet % LongestRun + 1, count);
        bool isRepeated = packet >= LongestRun;
        for (int i = 0; i < length; i++) {
            if (i == 0 || !isRepeated)
                stream.ReadExact(pixel, size);
            put(pixel);
        }
        count -= length;
    }
}

bool IsValid(const Header& header)
{
    // LoadTGA has room for 256 entries, and an index is one byte.
    if (header.hasPalette)
        return header.paletteLength <= 256 && (header.paletteDepth == 24 || header.paletteDepth == 32);
    return header.depth % 8 == 0 && header.depth >= 8 && header.depth <= 32;
}
} // namespace

void OxBitmap::LoadTGA(OxStream& stream, bool newDirectAccess)
{
    Free();
    Header header;
    if (stream.Read(&header, sizeof header) != sizeof header)
        OxThrowInvalidFile("No TGA header present.");
    if (!IsValid(header))
        OxThrowInvalidFile("Invalid TGA header.");
    // An image without area is no error: the bitmap just stays freed.
    if (header.width <= 0 || header.height <= 0)
        return;
    stream.Seek(header.idLength, OxStream::FromCurrent);
    // In 64 bits because the size in bytes is derived from it: 32767 by 32767 pixels of 4 bytes
    // exceed an int.
    int64_t count = (int64_t)header.width * header.height;
    if (header.hasPalette) {
        OxColor palette[256], *entry = palette;
        int size = header.paletteDepth / 8;
        // The palette is never packed, even when the pixels are. Entries past paletteLength stay
        // opaque black.
        ReadPixels(stream, false, size, header.paletteLength,
                   [&](const uint8_t* bytes) { *entry++ = GetColor(bytes, size); });
        RequirePixels(stream, header.IsPacked(), 1, count);
        CreatePalettedSystemBitmap(header.width, header.height, palette);
        uint8_t* index = indices;
        ReadPixels(stream, header.IsPacked(), 1, count, [&](const uint8_t* byte) { *index++ = *byte; });
    } else {
        int size = header.depth / 8;
        RequirePixels(stream, header.IsPacked(), size, count);
        CreateSystemBitmap(header.width, header.height, newDirectAccess);
        OxColor* pixel = colors;
        ReadPixels(stream, header.IsPacked(), size, count,
                   [&](const uint8_t* bytes) { *pixel++ = GetColor(bytes, size); });
    }
    // Rows were stored in the order of the file, which starts at the bottom unless the header says
    // otherwise.
    if (!header.StartsAtTop())
        FlipVertical();
}

void OxBitmap::LoadTGAFromResource(OxResourceEntry& entry, bool newDirectAccess)
{
    if (!entry.IsCompressed())
        return LoadTGA(entry.GetStream(), newDirectAccess);
    OxMemoryStream contents;
    entry.GetContents().CopyTo(contents);
    // Loading has to start at the first byte, wherever the copying left the position.
    contents.Seek(0, OxStream::FromStart);
    LoadTGA(contents, newDirectAccess);
}
