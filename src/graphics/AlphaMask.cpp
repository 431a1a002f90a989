#include "graphics/AlphaMask.h"

#include "graphics/Bitmap.h"

uint8_t* OxAlphaMask::Sector::GetWritable()
{
    if (!values) {
        values = new uint8_t[SectorSize * SectorSize];
        std::memset(values, uniform, SectorSize * SectorSize);
    }
    return values;
}

void OxAlphaMask::SetSize(int width, int height)
{
    Clear();
    if (width <= 0 || height <= 0)
        return;
    int64_t columns = (width + (int64_t)SectorSize - 1) / SectorSize;
    int64_t rows = (height + (int64_t)SectorSize - 1) / SectorSize;
    if (columns * rows >= 1 << 26)
        throw std::bad_alloc();
    sectors.Resize((int)(columns * rows));
    sectorsPerRow = (int)columns;
    SetBounds(width, height);
}

void OxAlphaMask::Clear()
{
    for (Sector& sector : sectors)
        delete[] sector.values;
    sectors.Clear();
    sectorsPerRow = 0;
    isGlyph = false;
    SetBounds(0, 0);
}

void OxAlphaMask::SetValue(int x, int y, uint8_t value)
{
    Sector& sector = sectors[x / SectorSize + sectorsPerRow * (y / SectorSize)];
    if (sector.values || sector.uniform != value)
        sector.GetWritable()[GetOffset(x, y)] = value;
}

void OxAlphaMask::ToBitmap(OxBitmap& bitmap, OxColor color) const
{
    bitmap.CreateSystemBitmap(GetWidth(), GetHeight(), true);
    for (int y = 0; y < GetHeight(); y++)
        for (int x = 0; x < GetWidth(); x++)
            bitmap.GetRow(y)[x] = color.WithAlpha(GetValue(x, y) * (color.alpha + 1) >> 8);
    bitmap.ReleasePremultipliedCopy();
}
