/*
 * Copies, blends, tiles and masks pixels into a bitmap, and fills rectangles. Blits from a bitmap
 * or mask go through ClipBlit, which cuts the target to the clip rectangle and the source and
 * moves the source position along, so the loops after it need no bounds tests; the pattern and
 * fill methods intersect with the clip rectangle instead. Paletted bitmaps are refused without an
 * error, as rows are handled as OxColor pixels.
 */
#include "graphics/AlphaMask.h"
#include "graphics/raster/Pen.h"
#include "graphics/raster/PixelKernel.h"

#include <cstring>

namespace {
// Copies rows that may belong to the same bitmap.
void CopyPixels(OxColor* to, const OxColor* from, size_t count)
{
    std::memmove((void*)to, from, count * sizeof(OxColor));
}

// The pattern's pixel that falls on a pixel of the target.
int WrapPattern(int first, int length, int64_t distance)
{
    // The remainder takes the sign of the distance, so pixels left of or above the origin need one
    // length more: -1 with length 8 gives -1, then 7, the tile's last pixel.
    int64_t rest = distance % length;
    return first + (int)(rest < 0 ? rest + length : rest);
}

// Paints the part of one square of the mask that lies in `to`, given in the mask's coordinates.
template <OxColorOp op>
void PaintSector(OxColor* pixels, int rowLength, const OxAlphaMask& mask, const OxRectangle& part,
                 bool inverted, const OxCoverageKernel<op>& kernel)
{
    constexpr int Size = OxAlphaMask::SectorSize;
    // FillMask gets no row length for the mask's values, only for the pixels, so the two constants
    // have to agree.
    static_assert(Size == OxMaskRowLength);
    const OxAlphaMask::Sector& sector = mask.GetSectorAt(part.x1, part.y1);
    // Zero coverage in a glyph leaves the target alone, hence the early return; inverted, the same
    // zero becomes 255 and has to be painted.
    bool isGlyph = mask.IsGlyph() && !inverted;
    if (!sector.values) {
        if (isGlyph && !sector.uniform)
            return;
        for (int y = 0; y < part.GetHeight(); y++, pixels += rowLength)
            kernel.Fill(pixels, part.GetWidth(), inverted ? 255 - sector.uniform : sector.uniform);
        return;
    }
    const uint8_t* values = sector.values;
    uint8_t opposite[Size * Size];
    if (inverted) {
        for (int i = 0; i < Size * Size; i++)
            opposite[i] = (uint8_t)(255 - values[i]);
        values = opposite;
    }
    kernel.FillMask(pixels, rowLength, values + OxAlphaMask::GetOffset(part.x1, part.y1), part.GetWidth(),
                    part.GetHeight(), isGlyph);
}
} // namespace

bool OxBitmap::ClipBlit(OxRectangle& to, const OxBaseBitmap& source, int& sx, int& sy) const
{
    const OxRectangle& clip = GetClipRectangle();
    auto cut = [](int& first, int& last, int& start, int clipFirst, int clipLast, int size) {
        // Nothing to cut. As `start` isn't negative by then, size - start can't overflow.
        bool isWhole = first >= clipFirst && last <= clipLast && start >= 0;
        if (isWhole && (int64_t)last - first < size - start)
            return first <= last;
        // Skips what lies before the clip rectangle or before the source, whichever is more.
        // Target -5..10 with start 0, clip 0..7 and size 20 skips 5 and leaves 0..7 with start 5.
        // The sums are 64 bits wide because far-off coordinates would overflow an int.
        int64_t skipped = std::max<int64_t>({0, (int64_t)clipFirst - first, -(int64_t)start});
        int64_t from = first + skipped, offset = start + skipped;
        int64_t to = std::min<int64_t>({last, clipLast, from + size - 1 - offset});
        if (last < first || to < from)
            return false;
        first = (int)from;
        last = (int)to;
        start = (int)offset;
        return true;
    };
    // When the second cut fails, the first may already have changed `to` and `sx`, so a caller
    // must drop them on false.
    return !IsPaletted() && cut(to.x1, to.x2, sx, clip.x1, clip.x2, source.GetWidth()) &&
           cut(to.y1, to.y2, sy, clip.y1, clip.y2, source.GetHeight());
}

void OxBitmap::BitBlt(const OxRectangle& rectangle, const OxBitmap& source, int sx, int sy, uint8_t alpha,
                      OxColorOp op)
{
    // Copy takes no account of `alpha` here; CopyWithAlpha is the variant that does.
    if (op == OxColorOp::Copy)
        return CopyRows(rectangle, source, sx, sy);
    OxRectangle to = rectangle;
    if (source.IsPaletted() || !ClipBlit(to, source, sx, sy))
        return;
    OxWithPixelKernel(source, alpha, op, [&](const auto& kernel) {
        for (int y = to.y1; y <= to.y2; y++)
            kernel.PlotRow(GetRow(y) + to.x1, source.GetRow(sy + y - to.y1) + sx, to.GetWidth());
    });
}

void OxBitmap::CopyRows(const OxRectangle& rectangle, const OxBitmap& source, int sx, int sy)
{
    OxRectangle to = rectangle;
    if (source.IsPaletted() || !ClipBlit(to, source, sx, sy))
        return;
    // Both bitmaps are covered from edge to edge, so their rows follow each other in memory and
    // one move does it, even when the two are the same bitmap.
    if (to.GetWidth() == GetWidth() && to.GetWidth() == source.GetWidth())
        return CopyPixels(GetRow(to.y1), source.GetRow(sy), (size_t)GetWidth() * to.GetHeight());
    for (int y = to.y1; y <= to.y2; y++)
        CopyPixels(GetRow(y) + to.x1, source.GetRow(sy + y - to.y1) + sx, to.GetWidth());
}

void OxBitmap::CopyWithAlpha(const OxRectangle& rectangle, const OxBitmap& source, int sx, int sy,
                             uint8_t alpha)
{
    OxRectangle to = rectangle;
    if (source.IsPaletted() || !ClipBlit(to, source, sx, sy))
        return;
    OxPixelKernel<OxColorOp::Copy> kernel{alpha};
    for (int y = to.y1; y <= to.y2; y++)
        kernel.PlotRow(GetRow(y) + to.x1, source.GetRow(sy + y - to.y1) + sx, to.GetWidth());
}

void OxBitmap::PatBlt(const OxRectangle& rectangle, const OxBitmap& pattern, const OxRectangle& tile,
                      uint8_t alpha, int originX, int originY, OxColorOp op)
{
    OxRectangle to = rectangle.GetIntersection(GetClipRectangle());
    OxRectangle from = tile.GetIntersection(pattern.GetBounds());
    if (IsPaletted() || pattern.IsPaletted() || to.IsEmpty() || from.IsEmpty())
        return;
    OxWithPixelKernel(pattern, alpha, op, [&](const auto& kernel) {
        // The tile is anchored at the origin and not at the rectangle, so neighbouring fills join
        // without a seam.
        int start = WrapPattern(from.x1, from.GetWidth(), (int64_t)to.x1 - originX);
        for (int y = to.y1; y <= to.y2; y++) {
            const OxColor* row = pattern.GetRow(WrapPattern(from.y1, from.GetHeight(), (int64_t)y - originY));
            int column = start;
            // Only the first run can begin inside the tile. With the tile 0..7, origin 0 and
            // target 10..20, it starts at column 2 and has 6 pixels, and the next starts at column
            // 0 and has 5.
            for (int x = to.x1, length; x <= to.x2; x += length, column = from.x1) {
                length = std::min(to.x2 - x, from.x2 - column) + 1;
                kernel.PlotRow(GetRow(y) + x, row + column, length);
            }
        }
    });
}

void OxBitmap::AlphaMaskBlt(const OxRectangle& rectangle, const OxAlphaMask& mask, int sx, int sy,
                            OxColor color, OxColorOp op, bool inverted)
{
    OxRectangle to = rectangle;
    if (!ClipBlit(to, mask, sx, sy))
        return;
    constexpr int Size = OxAlphaMask::SectorSize;
    int lastColumn = sx + to.GetWidth() - 1, lastRow = sy + to.GetHeight() - 1;
    OxWithColorOp(op, [&](auto constant) {
        OxCoverageKernel<constant()> kernel{color};
        // Goes from square to square of the mask; only the first can begin inside one. If Size
        // were 16, x = 5 would give the part 5..15 and then go on at 16. The `|` for its end needs
        // a Size that is a power of two.
        for (int y = sy; y <= lastRow; y = (y / Size + 1) * Size)
            for (int x = sx; x <= lastColumn; x = (x / Size + 1) * Size) {
                OxRectangle part{x, y, std::min(x | (Size - 1), lastColumn),
                                 std::min(y | (Size - 1), lastRow)};
                PaintSector(GetRow(to.y1 + y - sy) + to.x1 + x - sx, GetWidth(), mask, part, inverted,
                            kernel);
            }
    });
}

// The first row is filled, the others are copies of it.
void OxBitmap::FillRectangleSolid(const OxRectangle& rectangle, OxColor color)
{
    OxRectangle to = rectangle.GetIntersection(GetClipRectangle());
    if (IsPaletted() || to.IsEmpty())
        return;
    OxColor* first = GetRow(to.y1) + to.x1;
    std::fill_n(first, to.GetWidth(), color);
    for (int y = to.y1 + 1; y <= to.y2; y++)
        std::memcpy((void*)(GetRow(y) + to.x1), first, to.GetWidth() * sizeof(OxColor));
}

void OxBitmap::HorizontalLineModulate(int x1, int x2, int y, OxColor color)
{
    FillModulate({std::min(x1, x2), y, std::max(x1, x2), y}, color);
}

void OxBitmap::VerticalLineModulate(int x, int y1, int y2, OxColor color)
{
    FillModulate({x, std::min(y1, y2), x, std::max(y1, y2)}, color);
}

void OxBitmap::FillModulate(const OxRectangle& rectangle, OxColor color)
{
    OxRectangle to = rectangle.GetIntersection(GetClipRectangle());
    if (IsPaletted())
        return;
    OxCoverageKernel<OxColorOp::Modulate> kernel{color};
    for (int y = to.y1; y <= to.y2; y++)
        for (int x = to.x1; x <= to.x2; x++) {
            OxColor& pixel = GetRow(y)[x];
            kernel.Plot(pixel, 255);
            pixel.alpha = color.alpha;
        }
}
