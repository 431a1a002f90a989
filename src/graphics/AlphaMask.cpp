/*
 * Keeps coverage in squares that share one value until a pixel in them differs, and turns the
 * result into a bitmap or a window region. SetSize lays out the squares, so it must run before a
 * value is written; Load calls it itself. GetWritable makes a uniform square a detailed one, and a
 * square stays detailed until Clear.
 */
#include "graphics/AlphaMask.h"

#include "core/Format.h"
#include "core/MemoryStream.h"
#include "graphics/Bitmap.h"
#include "graphics/raster/Blend.h"

// Rounds up: 17 pixels need (17 + 15) / 16 = 2 squares. The sum is 64-bit, as a length near
// INT_MAX would overflow.
static int64_t CountSectors(int length)
{
    return (length + (int64_t)OxAlphaMask::SectorSize - 1) / OxAlphaMask::SectorSize;
}

uint8_t* OxAlphaMask::Sector::GetWritable()
{
    if (!values) {
        values = new uint8_t[SectorSize * SectorSize + OxRowPadding]();
        // Pixels of the square that aren't written next must still read as before.
        std::memset(values, uniform, SectorSize * SectorSize);
    }
    return values;
}

void OxAlphaMask::SetSize(int width, int height)
{
    Clear();
    if (width <= 0 || height <= 0)
        return;
    int64_t columns = CountSectors(width), rows = CountSectors(height);
    if (columns * rows >= 1 << 26)
        throw std::bad_alloc();
    sectors.Resize((int)(columns * rows));
    sectorsPerRow = (int)columns;
    SetBounds(width, height);
}

// Squares have no destructor, so their memory is freed here. The glyph flag is reset too, so
// SetGlyph has to follow SetSize or Load.
void OxAlphaMask::Clear()
{
    for (Sector& sector : sectors)
        delete[] sector.values;
    sectors.Clear();
    sectorsPerRow = 0;
    isGlyph = false;
    SetBounds(0, 0);
}

// Size, 12 bytes of other programs, the squares row by row, and "MASK".
void OxAlphaMask::Load(OxStream& stream)
{
    enum State { Uniform, Detailed };
    struct {
        int32_t width, height;
        uint8_t unused[12];
    } header;
    stream.ReadExact(&header, sizeof header);
    constexpr int SmallestSector = 8;
    // A square takes at least 8 bytes, 4 of state and 4 of value. Negative sizes are caught
    // separately, since two of them could multiply to a positive count.
    stream.RequireData(header.width < 0 || header.height < 0
                           ? -1
                           : CountSectors(header.width) * CountSectors(header.height) * SmallestSector);
    SetSize(header.width, header.height);
    for (Sector& sector : sectors) {
        int32_t state;
        stream.ReadExact(&state, sizeof state);
        if (state == Uniform) {
            uint8_t value[4];
            stream.ReadExact(value, sizeof value);
            sector.uniform = value[0];
        } else if (state == Detailed) {
            stream.Read(sector.GetWritable(), SectorSize * SectorSize);
        } else {
            OxThrowInvalidFile("Invalid sector state.");
        }
    }
    char terminator[4];
    stream.ReadExact(terminator, sizeof terminator);
    if (std::memcmp(terminator, "MASK", sizeof terminator) != 0)
        OxThrowInvalidFile("No alpha mask terminator found.");
}

void OxAlphaMask::LoadFromMemory(const void* data, int size)
{
    OxMemoryStream stream;
    stream.SetData(data, size);
    Load(stream);
}

void OxAlphaMask::SetValue(int x, int y, uint8_t value)
{
    Sector& sector = sectors[x / SectorSize + sectorsPerRow * (y / SectorSize)];
    // Writing the value that a uniform square already has allocates nothing.
    if (sector.values || sector.uniform != value)
        sector.GetWritable()[GetOffset(x, y)] = value;
}

void OxAlphaMask::ToBitmap(OxBitmap& bitmap, OxColor color) const
{
    bitmap.CreateSystemBitmap(GetWidth(), GetHeight(), true);
    for (int y = 0; y < GetHeight(); y++)
        for (int x = 0; x < GetWidth(); x++)
            bitmap.GetRow(y)[x] = color.GetFaded(GetValue(x, y));
    bitmap.ReleasePremultipliedCopy();
}

OxWin32Region OxAlphaMask::CreateRegion(int threshold) const
{
    OxWin32Region region(OxRectangle{0, 0, -1, -1});
    for (int y = 0; y < GetHeight(); y++)
        for (int x = 0; x < GetWidth(); x++) {
            // The inner loop stops at a pixel below the threshold, which the outer x++ may then
            // skip. With threshold 5, the values 0 9 9 0 give one stretch from 1 to 2.
            int first = x;
            while (x < GetWidth() && GetValue(x, y) >= threshold)
                x++;
            if (x > first)
                region.AddStretch(first, x - 1, y);
        }
    return region;
}
