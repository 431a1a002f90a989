/*
 * Draws outlines and filled shapes through a pen that OxWithPen picks for the bitmap, colour and
 * operation. Rounded rectangles are put together from straight parts and corners, divided so that
 * no pixel is painted twice, which would show with operations that blend. Outlines split each step
 * of an arc between two pixels (ArcStep), while filled shapes get a width per row (GetHalfWidth)
 * and soften the rim by its distance from the centre (GetDiscCoverage).
 */
#include "graphics/raster/Pen.h"

#include <cmath>

namespace {
template <class Pen>
void DrawRectangle(const Pen& pen, const OxRectangle& r)
{
    // The corners may come in either order. Each pixel is painted once: the columns leave out the
    // top and bottom rows, and a rectangle of one row or column doesn't draw its second side.
    int left = std::min(r.x1, r.x2), right = std::max(r.x1, r.x2);
    int top = std::min(r.y1, r.y2), bottom = std::max(r.y1, r.y2);
    pen.Row(left, right, top);
    if (bottom == top)
        return;
    pen.Row(left, right, bottom);
    pen.Column(left, top + 1, bottom - 1);
    if (right != left)
        pen.Column(right, top + 1, bottom - 1);
}

// Centres of the four corners; a circle has them all in one place.
struct Corners {
    int left, right, top, bottom, radius;

    Corners(OxVector2DT<int> center, int radius)
        : left(center.x), right(center.x), top(center.y), bottom(center.y), radius(radius)
    {
    }
    // The radius is held to half the shorter side so that the corners can't cross: for 0..9 by
    // 0..5, a wanted 4 becomes 2, with left 2, right 7, top 2 and bottom 3.
    Corners(const OxRectangle& r, int wanted)
        : radius((int)std::min<int64_t>({wanted, ((int64_t)r.x2 - r.x1) / 2, ((int64_t)r.y2 - r.y1) / 2}))
    {
        left = r.x1 + radius;
        right = r.x2 - radius;
        top = r.y1 + radius;
        bottom = r.y2 - radius;
    }
};

// Where the arc crosses the column `along` pixels from the centre. Its coverage is split between the pixel
// outside and the one inside.
struct ArcStep {
    int outer;
    int coverage; // of the outer pixel

    ArcStep(int radius, int along)
    {
        // Needs `along` no greater than the radius, or the root is of a negative number. For
        // radius 5, along 1 gives height 4.9, outer 5 and coverage 229; along 3 gives exactly 4,
        // so outer 5 gets 0 and the inner pixel everything.
        float height = (float)std::sqrt((double)((int64_t)radius * radius - (int64_t)along * along));
        outer = (int)(height + 1.0);
        float gap = (float)std::fabs(outer - (double)height);
        coverage = (int)(255 - 255.0 * gap);
    }
};

// Upper and lower arcs, then those to the sides.
template <class Pen>
void PlotUpright(const Pen& pen, const Corners& c, int x, int y, int coverage)
{
    pen.Plot(c.right + x, c.bottom + y, coverage);
    pen.Plot(c.right + x, c.top - y, coverage);
    pen.Plot(c.left - x, c.bottom + y, coverage);
    pen.Plot(c.left - x, c.top - y, coverage);
}

template <class Pen>
void DrawArcs(const Pen& pen, const Corners& c)
{
    // Column 0 belongs to the caller, which draws the four outermost points or the straight sides.
    int along = 1;
    ArcStep step(c.radius, along);
    while (step.outer > along + 1) {
        PlotUpright(pen, c, along, step.outer, step.coverage);
        PlotUpright(pen, c, step.outer, along, step.coverage);
        PlotUpright(pen, c, along, step.outer - 1, 255 - step.coverage);
        PlotUpright(pen, c, step.outer - 1, along, 255 - step.coverage);
        step = ArcStep(c.radius, ++along);
    }
    // On the diagonal some of the mirrored pixels coincide.
    PlotUpright(pen, c, along, step.outer, step.coverage);
    // At outer == along the pixel is its own mirror image; at along + 1 that holds for the inner
    // pixel, which is therefore plotted only once.
    if (step.outer > along) {
        PlotUpright(pen, c, step.outer, along, step.coverage);
        PlotUpright(pen, c, along, step.outer - 1, 255 - step.coverage);
    }
}

// How far a filled row reaches to the side; `bias` rounds.
int GetHalfWidth(int radius, int64_t row, float bias)
{
    // Measures at the edge of the row nearer to the centre, so the outermost row keeps some width.
    // Radius 5 and row 5 give sqrt(25 - 20.25) = 2.18, and with bias 0.5 a half width of 2. The -1
    // gives the callers an empty range.
    float distance = (float)(std::abs((double)row) - 0.5);
    float square = (float)((double)distance * distance);
    float rest = (float)((double)((int64_t)radius * radius) - square);
    return rest < 0 ? -1 : (int)((double)(float)std::sqrt((double)rest) + bias);
}

int GetDiscCoverage(int radius, int64_t x, int64_t y)
{
    // Full up to the radius, then fading to nothing within one pixel: at radius 5, the pixel (2,
    // 5) is 5.39 away and gets 156.
    float distance = (float)std::sqrt((double)(x * x + y * y));
    float inside = (float)((double)(float)radius - distance);
    return (int)(255 * std::clamp(inside + 1.0, 0.0, 1.0));
}

// True when the square around the centre misses the clip rectangle.
bool IsOutside(const OxRectangle& clip, OxVector2DT<int> center, int64_t radius)
{
    return center.x - radius > clip.x2 || center.x + radius < clip.x1 || center.y - radius > clip.y2 ||
           center.y + radius < clip.y1;
}

template <class Pen>
void FillDisc(const Pen& pen, OxVector2DT<int> center, int radius)
{
    const OxRectangle& clip = pen.GetClip();
    int first = (int)std::max<int64_t>(-(int64_t)radius, (int64_t)clip.y1 - center.y);
    int last = (int)std::min<int64_t>(radius, (int64_t)clip.y2 - center.y);
    for (int row = first; row <= last; row++) {
        int halfWidth = GetHalfWidth(radius, row, 0.5f);
        int left = (int)std::max<int64_t>(-halfWidth, (int64_t)clip.x1 - center.x);
        int right = (int)std::min<int64_t>(halfWidth, (int64_t)clip.x2 - center.x);
        auto plot = [&](int x) { pen.Plot(center.x + x, center.y + row, GetDiscCoverage(radius, x, row)); };
        if (left > right)
            continue;
        // In the outermost rows pixels lose coverage along the whole length, not just at the ends:
        // row 5 of radius 5 has 255, 229 and 156 from the middle outwards.
        if (row == last || (row == first && first < 0)) {
            for (int x = left; x <= right; x++)
                plot(x);
            continue;
        }
        plot(left);
        pen.Row(center.x + left + 1, center.x + right - 1, center.y + row);
        if (right > left)
            plot(right);
    }
}

template <class Pen>
void FillCorners(const Pen& pen, const Corners& c)
{
    const OxRectangle& clip = pen.GetClip();
    for (int row = -c.radius; row <= c.radius; row++) {
        // The upper half hangs on the upper centres and the lower half, with row 0, on the lower
        // ones. Left parts end before c.left and right ones begin at c.right, which leaves the
        // columns between to the caller.
        int y = row < 0 ? c.top + row : c.bottom + row;
        if (y < clip.y1 || y > clip.y2)
            continue;
        int halfWidth = GetHalfWidth(c.radius, row, 0.99f);
        auto plotLeft = [&](int x) { pen.Plot(c.left + x, y, GetDiscCoverage(c.radius, x, row)); };
        auto plotRight = [&](int x) { pen.Plot(c.right + x, y, GetDiscCoverage(c.radius, x, row)); };
        if (row == -c.radius || row == c.radius) {
            for (int x = -halfWidth; x < 0; x++)
                plotLeft(x);
            for (int x = 0; x <= halfWidth; x++)
                plotRight(x);
            continue;
        }
        plotLeft(-halfWidth);
        pen.Row(c.left - halfWidth + 1, c.left - 1, y);
        pen.Row(c.right, c.right + halfWidth - 1, y);
        plotRight(halfWidth);
    }
}
} // namespace

void OxBitmap::HorizontalLine(int x1, int y, int x2, OxColor color, OxColorOp op)
{
    OxWithPen(*this, color, op, [=](const auto& pen) { pen.Row(std::min(x1, x2), std::max(x1, x2), y); });
}

void OxBitmap::VerticalLine(int x, int y1, int y2, OxColor color, OxColorOp op)
{
    OxWithPen(*this, color, op, [=](const auto& pen) { pen.Column(x, std::min(y1, y2), std::max(y1, y2)); });
}

void OxBitmap::Rectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op)
{
    OxWithPen(*this, color, op, [&](const auto& pen) { DrawRectangle(pen, rectangle); });
}

void OxBitmap::FillRectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op)
{
    if (op == OxColorOp::Copy)
        return FillRectangleSolid(rectangle, color);
    OxWithPen(*this, color, op, [&](const auto& pen) { pen.Fill(rectangle); });
}

void OxBitmap::RoundRectangle(const OxRectangle& r, int radius, OxColor color, OxColorOp op)
{
    // A negative radius counts as 0, which gives a plain rectangle.
    Corners c(r, std::max(radius, 0));
    if (r.IsEmpty() || c.radius == 0)
        return Rectangle(r, color, op);
    OxWithPen(*this, color, op, [&](const auto& pen) {
        pen.Row(c.left, c.right, r.y1);
        pen.Row(c.left, c.right, r.y2);
        pen.Column(r.x1, c.top, c.bottom);
        pen.Column(r.x2, c.top, c.bottom);
        DrawArcs(pen, c);
    });
}

void OxBitmap::FillRoundRectangle(const OxRectangle& r, int radius, OxColor color, OxColorOp op)
{
    Corners c(r, std::max(radius, 0));
    if (r.IsEmpty() || c.radius == 0)
        return FillRectangle(r, color, op);
    OxWithPen(*this, color, op, [&](const auto& pen) {
        pen.Fill({c.left, r.y1, c.right - 1, c.top - 1});
        pen.Fill({c.left, c.bottom, c.right - 1, r.y2});
        pen.Fill({r.x1, c.top, r.x2, c.bottom - 1});
        FillCorners(pen, c);
    });
}

void OxBitmap::Circle(OxVector2DT<int> center, int radius, OxColor color, OxColorOp op)
{
    if (radius < 0 || IsOutside(GetClipRectangle(), center, radius))
        return;
    OxWithPen(*this, color, op, [&](const auto& pen) {
        pen.Plot(center.x, center.y + radius, 255);
        pen.Plot(center.x, center.y - radius, 255);
        pen.Plot(center.x + radius, center.y, 255);
        pen.Plot(center.x - radius, center.y, 255);
        if (radius > 0)
            DrawArcs(pen, Corners(center, radius));
    });
}

void OxBitmap::FillCircle(OxVector2DT<int> center, int radius, OxColor color, OxColorOp op)
{
    // Radius 0 fills nothing, whereas Circle still plots its centre.
    if (radius > 0 && !IsOutside(GetClipRectangle(), center, radius))
        OxWithPen(*this, color, op, [&](const auto& pen) { FillDisc(pen, center, radius); });
}
