/*
 * Allocates the pixels of bitmaps and converts them from and to the padded rows that others use.
 * Both conversions go pixel by pixel, since the memory here has no gaps between rows. A bitmap
 * that can't be created comes back without a record, so callers have to test it before asking for
 * its size.
 */
#include "graphics/SysBitmap.h"

#include "graphics/raster/Blend.h"

#include <cstdlib>

namespace {
constexpr int64_t MaxPixels = 1 << 29; // positions and sizes in bytes stay far from overflow

int GetRowLength(int width, int bytesPerPixel)
{
    // Rounds up to a multiple of 4: 3 pixels of 3 bytes take 9 bytes and get 12.
    return (width * bytesPerPixel + 3) / 4 * 4;
}
} // namespace

OxPixelBlock::~OxPixelBlock()
{
    // Matches the calloc in OxCreateDIBSection; null is fine when that failed.
    std::free(pixels);
}

OxSysBitmap OxCreateDIBSection(int width, int height)
{
    // Multiplied in 64 bits, as the product of two large sizes wouldn't fit an int and could pass
    // the check below.
    int64_t count = (int64_t)width * height;
    if (width <= 0 || height <= 0 || count >= MaxPixels)
        return OxSysBitmap();
    OxSysBitmap bitmap;
    bitmap.record = std::make_shared<OxPixelBlock>();
    bitmap.record->width = width;
    bitmap.record->height = height;
    // The zeros are what makes new pixels transparent black, and OxCreateDIBSectionFrom leaves
    // them in channels it has no bytes for.
    bitmap.record->pixels = (OxColor*)std::calloc(count + OxRowPadding, sizeof(OxColor));
    return bitmap.GetPixels() ? bitmap : OxSysBitmap();
}

OxSysBitmap OxCreateDIBSectionFrom(int width, int height, const void* pixels, int bytesPerPixel)
{
    OxSysBitmap bitmap = OxCreateDIBSection(width, height);
    if (!bitmap)
        return bitmap;
    auto* row = (const uint8_t*)pixels;
    OxColor* to = bitmap.GetPixels();
    for (int y = 0; y < height; y++, row += GetRowLength(width, bytesPerPixel))
        for (int x = 0; x < width; x++)
            std::memcpy((void*)to++, row + x * bytesPerPixel, bytesPerPixel);
    return bitmap;
}

OxList<uint8_t> OxReadSystemBitmapPixels(const OxSysBitmap& bitmap, int bytesPerPixel)
{
    OxList<uint8_t> rows;
    if (!bitmap)
        return rows;
    int rowLength = GetRowLength(bitmap.GetWidth(), bytesPerPixel);
    rows.Resize(rowLength * bitmap.GetHeight());
    const OxColor* from = bitmap.GetPixels();
    for (int y = 0; y < bitmap.GetHeight(); y++)
        for (int x = 0; x < bitmap.GetWidth(); x++)
            std::memcpy(&rows[y * rowLength + x * bytesPerPixel], from++, bytesPerPixel);
    return rows;
}
