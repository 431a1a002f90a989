/*
 * Scales bitmaps with bilinear interpolation. For each direction an Axis maps target pixels to
 * source positions, stretched or repeated, with clipping already worked in; GetTap turns a
 * position into two neighbouring pixels and a weight. DrawStretched mixes the samples in strips
 * and hands finished rows to a kernel that puts them into the target. ScaleFrom adds a second pass
 * over the result, because plain interpolation lets in the colour of transparent pixels.
 */
#include "graphics/raster/PixelKernel.h"
#include "graphics/raster/WideColor.h"

namespace {
// Which source position a column or row of the target shows. Stretched, the first and last pixels of both
// sides fall on each other; repeated, the source begins again at its end.
struct Axis {
    int64_t first = 0, last = -1; // visible pixels of the target
    int64_t origin = 0;           // pixel that shows `start`
    float start = 0, step = 0;
    int period = 0; // when repeated

    float GetPosition(int64_t pixel) const
    {
        // The remainder is taken in integers first, so the position doesn't lose precision however
        // far the pixel is from the origin.
        if (period)
            return start + (float)((pixel - origin) % period);
        return (float)(start + (double)(pixel - origin) * step);
    }
};

// Every value that is kept is a float, and is computed in double precision.
Axis Stretch(int first, int last, double from, double to, int clipFirst, int clipLast, int size)
{
    Axis axis;
    axis.first = first;
    axis.last = last;
    float start = (float)from, end = (float)to;
    // Counted from first to last pixel, so both ends match: target 0..3 over source 0..9 has step
    // 3 and shows 0, 3, 6 and 9. A single pixel shows `from`, and its step of 0 must not be
    // divided by.
    float step = first == last ? 0 : (float)(((double)end - start) / ((double)last - first));
    float inverse = step == 0 ? 0 : (float)(1.0 / step);
    if (axis.first < clipFirst) {
        start = (float)(start + (double)(clipFirst - axis.first) * step);
        axis.first = clipFirst;
    }
    // Target pixels that would show something before the source are dropped: start -2 with step
    // 0.5 (inverse 2) moves `first` on by 4.
    if (start < 0) {
        axis.first -= (int64_t)((double)start * inverse);
        start = 0;
    }
    if (axis.last > clipLast) {
        end = (float)(end - (double)(axis.last - clipLast) * step);
        axis.last = clipLast;
    }
    // `last` is pulled back to where the source ends; with size 10, start 0 and step 0.5 that is
    // 18 pixels after `first`.
    if (end >= (float)size)
        axis.last = std::min(axis.last, axis.first + (int64_t)(((double)size - 1 - start) * inverse));
    axis.origin = axis.first;
    axis.start = start;
    axis.step = step;
    return axis;
}

Axis Repeat(int first, int last, double from, double to, int clipFirst, int clipLast, int size)
{
    Axis axis;
    from = std::max(from, 0.0);
    to = std::min(to, size - 1.0);
    if (to < from)
        return axis;
    axis.first = std::max(first, clipFirst);
    axis.last = std::min(last, clipLast);
    // The unclipped edge, so clipping doesn't shift the repetition. With from 2 and to 5 the
    // period is 4, and the pixels from there show 2, 3, 4, 5 and 2 again.
    axis.origin = first;
    axis.start = (float)(int)from;
    axis.period = (int)to - (int)from + 1;
    return axis;
}

OxSmoothRectangle ToSmooth(const OxRectangle& r)
{
    return {(double)r.x1, (double)r.y1, (double)r.x2, (double)r.y2};
}

// A position between two neighbouring pixels, and the weight of the second one.
struct Tap {
    int index;
    int weight;
};

Tap GetTap(float position, int size, int fullWeight)
{
    if (size == 1)
        return {0, 0};
    position = std::clamp(position, 0.0f, (float)(size - 1));
    // Leaves room for a second pixel: at position 9 of 10 the index is 8 with full weight, not 9
    // with a neighbour outside.
    int index = std::min((int)position, size - 2);
    float fraction = (float)((double)position - index);
    return {index, (int)((double)fraction * fullWeight)};
}

template <int fullWeight>
void SampleRow(const OxBitmap& source, int row, const Tap* columns, int count, uint64_t* samples)
{
    // Callers ask for the row below without a test; in a bitmap one row high that is the same row
    // again.
    const OxColor* pixels = source.GetRow(std::min(row, source.GetHeight() - 1));
    if (source.GetWidth() == 1)
        return (void)std::fill_n(samples, count, OxWidenColor(pixels[0]));
    for (int i = 0; i < count; i++) {
        const OxColor* pair = pixels + columns[i].index;
        samples[i] =
            OxMixWideColors<fullWeight>(OxWidenColor(pair[0]), OxWidenColor(pair[1]), columns[i].weight);
    }
}

// Gives a colour that was interpolated without regard to opacity the mean of what can be seen around the
// position. Transparent pixels have a colour too, mostly black, which must not darken what is beside them.
void CorrectColor(OxColor& result, const OxBitmap& source, Tap column, Tap row)
{
    // The sum when all four pixels are opaque: alpha 255 times weights that add up to 255 each
    // way. The interpolated colour is then right already, and with a sum of 0 nothing is visible
    // to average.
    constexpr uint64_t Opaque = 255 * 255 * 255;
    uint64_t blue = 0, green = 0, red = 0, sum = 0;
    for (int i = 0; i < 4; i++) {
        bool right = i & 1, below = i & 2;
        int x = std::min(column.index + right, source.GetWidth() - 1);
        int y = std::min(row.index + below, source.GetHeight() - 1);
        OxColor color = source.GetRow(y)[x];
        uint64_t weight = (uint64_t)color.alpha * (right ? column.weight : 255 - column.weight) *
                          (below ? row.weight : 255 - row.weight);
        blue += color.blue * weight;
        green += color.green * weight;
        red += color.red * weight;
        sum += weight;
    }
    // Half way between an opaque red pixel and a transparent black one, interpolation gives a dark
    // red; here the black has weight 0 and red stays 255.
    if (sum && sum != Opaque)
        result = {uint8_t(blue / sum), uint8_t(green / sum), uint8_t(red / sum), result.alpha};
}

void DrawStretched(OxBitmap& target, const OxBitmap& source, const Axis& x, const Axis& y, uint8_t alpha,
                   OxColorOp op)
{
    // Strips of this width keep the buffers small enough for the stack, and let each strip reuse
    // its samples from one row to the next.
    constexpr int BlockSize = 128;
    if (target.IsPaletted() || source.IsPaletted() || x.last < x.first || y.last < y.first)
        return;
    OxWithPixelKernel(source, alpha, op, [&](const auto& kernel) {
        constexpr int FullWeight = std::remove_cvref_t<decltype(kernel)>::FullWeight;
        Tap columns[BlockSize];
        uint64_t samples[2][BlockSize], *above = samples[0], *below = samples[1];
        OxColor colors[BlockSize];
        for (int64_t first = x.first; first <= x.last; first += BlockSize) {
            int count = (int)std::min<int64_t>(BlockSize, x.last - first + 1);
            for (int i = 0; i < count; i++)
                columns[i] = GetTap(x.GetPosition(first + i), source.GetWidth(), FullWeight);
            // No row has this index, and the first is at least 2 further, so it samples both its
            // rows.
            Tap mixed = {-2, 0};
            bool isFlat = false; // whatever the weight, the mixture of equal rows is the same
            for (int64_t pixel = y.first; pixel <= y.last; pixel++) {
                Tap row = GetTap(y.GetPosition(pixel), source.GetHeight(), FullWeight);
                int advance = row.index - mixed.index;
                if (advance) {
                    // One row further down, the old lower row is the new upper one and only one
                    // has to be sampled. When enlarging, many rows have no advance at all and at
                    // most mix anew.
                    if (advance == 1)
                        std::swap(above, below);
                    else
                        SampleRow<FullWeight>(source, row.index, columns, count, above);
                    SampleRow<FullWeight>(source, row.index + 1, columns, count, below);
                    isFlat = std::equal(above, above + count, below);
                }
                if (advance || (!isFlat && row.weight != mixed.weight))
                    for (int i = 0; i < count; i++)
                        colors[i] =
                            OxNarrowColor(OxMixWideColors<FullWeight>(above[i], below[i], row.weight));
                mixed = row;
                kernel.PlotRow(target.GetRow((int)pixel) + first, colors, count);
            }
        }
    });
}
} // namespace

OxColor OxBitmap::SampleBilinear(float x, float y) const
{
    // Positions outside the bitmap take the colour of its border, as GetTap clamps them.
    Tap column = GetTap(x, GetWidth(), 255), row = GetTap(y, GetHeight(), 255);
    uint64_t above, below;
    SampleRow<255>(*this, row.index, &column, 1, &above);
    SampleRow<255>(*this, row.index + 1, &column, 1, &below);
    return OxNarrowColor(OxMixWideColors<255>(above, below, row.weight));
}

void OxBitmap::ScaleFrom(const OxBitmap& source, int width, int height)
{
    if (width == GetWidth() && height == GetHeight())
        return Assign(source);
    CreateSystemBitmap(width, height, true);
    const OxBitmap& pixels = source.GetTrueColor();
    StretchBlt(GetBounds(), pixels, pixels.GetBounds(), 255, OxColorOp::Copy);
    // The same ends as in StretchBlt, so each pixel is corrected from the four it was mixed from.
    // The weights below are out of 255, as CorrectColor counts on.
    Axis x = Stretch(0, width - 1, 0, pixels.GetWidth() - 1, 0, width - 1, pixels.GetWidth());
    Axis y = Stretch(0, height - 1, 0, pixels.GetHeight() - 1, 0, height - 1, pixels.GetHeight());
    for (int row = 0; row < height; row++)
        for (int column = 0; column < width; column++)
            CorrectColor(GetRow(row)[column], pixels, GetTap(x.GetPosition(column), pixels.GetWidth(), 255),
                         GetTap(y.GetPosition(row), pixels.GetHeight(), 255));
}

void OxBitmap::StretchBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                          uint8_t alpha, OxColorOp op)
{
    StretchBltSmooth(to, source, ToSmooth(from), Stretched::BothWays, alpha, op);
}

void OxBitmap::StretchBltH(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                           uint8_t alpha, OxColorOp op)
{
    StretchBltSmooth(to, source, ToSmooth(from), Stretched::Horizontally, alpha, op);
}

void OxBitmap::StretchBltV(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                           uint8_t alpha, OxColorOp op)
{
    StretchBltSmooth(to, source, ToSmooth(from), Stretched::Vertically, alpha, op);
}

void OxBitmap::StretchBltSmooth(const OxRectangle& to, const OxBitmap& source, const OxSmoothRectangle& from,
                                Stretched direction, uint8_t alpha, OxColorOp op)
{
    bool hasSource = from.left <= from.right && from.top <= from.bottom; // not when an edge is no number
    if (to.IsEmpty() || !hasSource || source.IsEmpty())
        return;
    const OxRectangle& clip = GetClipRectangle();
    // The direction that isn't stretched repeats the source at its own size.
    Axis x = (direction == Stretched::Vertically ? Repeat : Stretch)(to.x1, to.x2, from.left, from.right,
                                                                     clip.x1, clip.x2, source.GetWidth());
    Axis y = (direction == Stretched::Horizontally ? Repeat : Stretch)(to.y1, to.y2, from.top, from.bottom,
                                                                       clip.y1, clip.y2, source.GetHeight());
    DrawStretched(*this, source, x, y, alpha, op);
}
