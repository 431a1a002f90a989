#pragma once

#include "core/List.h"
#include "graphics/Color.h"
#include "graphics/GDIObject.h"

struct OxPixelBlock {
    OxPixelBlock() = default;
    OxPixelBlock(const OxPixelBlock&) = delete;
    ~OxPixelBlock();

    int width = 0, height = 0;
    OxColor* pixels = nullptr;
};

// The memory of a bitmap: 32-bit rows from the top down without gaps.
class OxSysBitmap : public OxGDIObject<OxPixelBlock> {
public:
    int GetWidth() const { return record->width; }
    int GetHeight() const { return record->height; }
    OxColor* GetPixels() const { return record->pixels; }

private:
    friend OxSysBitmap OxCreateDIBSection(int width, int height);
};

// Transparent black. Without a record when there is no memory for it.
OxSysBitmap OxCreateDIBSection(int width, int height);

// Rows from and for others have 1 to 4 bytes a pixel, blue first, and are padded to multiples of 4 bytes.
// Channels that they lack are 0.
OxSysBitmap OxCreateDIBSectionFrom(int width, int height, const void* pixels, int bytesPerPixel);
OxList<uint8_t> OxReadSystemBitmapPixels(const OxSysBitmap& bitmap, int bytesPerPixel);
