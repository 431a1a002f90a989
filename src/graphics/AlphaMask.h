#pragma once

#include "core/List.h"
#include "graphics/BaseBitmap.h"
#include "graphics/Color.h"
#include "graphics/Win32Region.h"

class OxBitmap;
class OxStream;

// Coverage of a shape, one byte per pixel: glyphs and icons. Stored in squares of 16 x 16 pixels, of which
// uniform ones need no memory.
class OxAlphaMask : public OxBaseBitmap {
public:
    static constexpr int SectorSize = 16;

    struct Sector {
        uint8_t uniform = 0;
        uint8_t* values = nullptr; // 256 of them, row by row, or none

        uint8_t* GetWritable(); // gives a uniform square memory of its own
    };

    OxAlphaMask() = default;
    OxAlphaMask(const OxAlphaMask&) = delete;
    OxAlphaMask& operator=(const OxAlphaMask&) = delete;
    ~OxAlphaMask() override { Clear(); }

    void SetSize(int width, int height); // all 0
    void Clear();
    void Load(OxStream& stream);
    void LoadFromMemory(const void* data, int size);

    uint8_t GetValue(int x, int y) const // no check
    {
        const Sector& sector = GetSectorAt(x, y);
        return sector.values ? sector.values[GetOffset(x, y)] : sector.uniform;
    }
    void SetValue(int x, int y, uint8_t value);

    // Drawing a glyph leaves pixels without coverage alone; otherwise the operation changes them as well.
    void SetGlyph(bool newIsGlyph) { isGlyph = newIsGlyph; }
    bool IsGlyph() const { return isGlyph; }

    void ToBitmap(OxBitmap& bitmap, OxColor color) const; // the colour, with the mask as its alpha

    // The part whose values reach the threshold, for the shape of a window.
    OxWin32Region CreateRegion(int threshold) const;

    OxList<Sector>& GetSectors() { return sectors; } // row by row
    const Sector& GetSectorAt(int x, int y) const
    {
        return sectors[x / SectorSize + sectorsPerRow * (y / SectorSize)];
    }
    static int GetOffset(int x, int y) { return y % SectorSize * SectorSize + x % SectorSize; }

private:
    int sectorsPerRow = 0;
    OxList<Sector> sectors;
    bool isGlyph = false;
};
