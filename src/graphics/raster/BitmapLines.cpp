/*
 * Draws antialiased lines in two ways. Integer end points go to WalkLine, which steps along the
 * longer side and splits coverage between two pixels; fractional ones go to DrawSmoothLine, which
 * places points one pixel apart and spreads each over four. Both work on a line cut to the clip
 * rectangle. LineTo and LineToSmooth start where their last line ended, and keep that place apart,
 * in `pen` and `smoothPen`.
 */
#include "core/Rounding.h"
#include "graphics/raster/Lines.h"
#include "graphics/raster/Pen.h"

#include <cmath>

namespace {
// Points of zoomed graphs may lie anywhere; so far out, their exact place doesn't matter.
int LimitCoordinate(int value)
{
    constexpr int Limit = 1 << 29;
    return std::clamp(value, -Limit, Limit);
}

// Walks a clipped line pixel by pixel along its longer side and calls plot(x, y, coverage) for the pixel on
// the line and its neighbour on the side where the ideal line lies. Both ends have full coverage.
template <class Plot>
void WalkLine(const OxRectangle& clip, OxVector2DT<int> p, OxVector2DT<int> q, Plot&& plotAnywhere)
{
    p = {LimitCoordinate(p.x), LimitCoordinate(p.y)};
    q = {LimitCoordinate(q.x), LimitCoordinate(q.y)};
    if (!OxClipLineToRect(clip, p, q))
        return;
    int width = q.x - p.x, height = std::abs(q.y - p.y); // left to right always
    bool flat = width > height;
    int length = flat ? width : height, rise = flat ? height : width;
    int down = q.y < p.y ? -1 : 1;
    int along = flat ? p.x : p.y, across = flat ? p.y : p.x;
    int end = flat ? q.x : q.y, alongStep = flat ? 1 : down, acrossStep = flat ? down : 1;
    // The neighbour of a pixel at the border can lie outside the clip rectangle, so each pixel is
    // tested again.
    auto plot = [&](int a, int b, int coverage) {
        int x = flat ? a : b, y = flat ? b : a;
        if (clip.Contains(x, y))
            plotAnywhere(x, y, coverage);
    };
    // `error` stays from -2 * length up to below 0. For length 4 and rise 1 the steps have
    // distances 0, 64, -128 and -64, so the second gives 191 to its pixel and 64 to the next one
    // across. With length 0 the loop is skipped, and its division with it.
    int64_t error = -(int64_t)length;
    for (; along != end; along += alongStep) {
        int distance = (int)(256 * (error + length) / (2 * (int64_t)length));
        plot(along, across, 255 - std::abs(distance));
        if (distance)
            plot(along, across + (distance > 0 ? acrossStep : -acrossStep), std::abs(distance));
        error += 2 * (int64_t)rise;
        if (error >= 0) {
            error -= 2 * (int64_t)length;
            across += acrossStep;
        }
    }
    plot(along, across, 255);
}

// Spreads points along the line, one pixel apart, over the four pixels around each.
template <class Pen>
void DrawSmoothLine(const Pen& pen, OxVector2DT<double> p, OxVector2DT<double> q)
{
    double dx = q.x - p.x, dy = q.y - p.y;
    double length = std::sqrt(dx * dx + dy * dy);
    // Coinciding ends get a step of one pixel to the right, so that the loop plots the point once
    // and stops.
    double stepX = length == 0 ? 1 : dx / length, stepY = length == 0 ? 0 : dy / length;
    constexpr double Tolerance = 1.2e-38f;
    // Near vertical, x hardly grows and can't end the loop, so y does, which needs p to be the
    // upper end. Otherwise p must be the left one.
    bool upright = std::fabs(stepX) < 0.001;
    if (upright && q.y < p.y) {
        std::swap(p, q);
        stepX = -stepX;
        stepY = -stepY;
    }
    for (; upright ? p.y <= q.y + Tolerance : p.x <= q.x + Tolerance; p.x += stepX, p.y += stepY) {
        int x = (int)p.x, y = (int)p.y;
        // Weights of the right and lower neighbours. For (10.5, 20) they are 127 and 0, which
        // gives column 10 a coverage of 128 and column 11 the other 127.
        int right = (int)((p.x - x) * 255), below = (int)((p.y - y) * 255);
        auto plot = [&](int column, int row, int coverage) {
            if (coverage)
                pen.Plot(column, row, coverage);
        };
        plot(x + 1, y + 1, below * (right + 1) >> 8);
        plot(x + 1, y, (255 - below) * (right + 1) >> 8);
        plot(x, y + 1, (256 - right) * below >> 8);
        plot(x, y, (256 - right) * (255 - below) >> 8);
    }
}
} // namespace

void OxBitmap::Line(int x1, int y1, int x2, int y2, OxColor color, OxColorOp op)
{
    OxWithPen(*this, color, op, [&](const auto& pen) {
        WalkLine(pen.GetClip(), {x1, y1}, {x2, y2},
                 [&](int x, int y, int coverage) { pen.PlotVisible(x, y, coverage); });
    });
}

void OxBitmap::LineSmoothAlpha(int x1, int y1, int x2, int y2, OxColor color, uint8_t alpha)
{
    Line(x1, y1, x2, y2, color.WithAlpha(alpha), OxColorOp::Copy);
}

void OxBitmap::DrawDottedLine(int x1, int y1, int x2, int y2, OxColor even, OxColor odd)
{
    if (IsPaletted())
        return;
    OxCheckerKernel kernel{{even, odd}};
    // Coverage is ignored, so wherever the line runs between two pixels both are plotted alike.
    WalkLine(GetClipRectangle(), {x1, y1}, {x2, y2},
             [&](int x, int y, int) { kernel.Plot(GetRow(y)[x], x, y); });
}

void OxBitmap::LineSmooth(double x1, double y1, double x2, double y2, OxColor color, OxColorOp op)
{
    const OxRectangle& clip = GetClipRectangle();
    OxVector2DT<double> p{x1, y1}, q{x2, y2};
    if (!OxClipLineToRect({(double)clip.x1, (double)clip.y1, (double)clip.x2, (double)clip.y2}, p, q))
        return;
    // Fails for what isn't finite, and for points so far out that nothing is left of their precision.
    auto isInside = [&](const OxVector2DT<double>& point) {
        return point.x > clip.x1 - 1 && point.x < clip.x2 + 1 && point.y > clip.y1 - 1 &&
               point.y < clip.y2 + 1;
    };
    if (isInside(p) && isInside(q))
        OxWithPen(*this, color, op, [&](const auto& pen) { DrawSmoothLine(pen, p, q); });
}

void OxBitmap::LineTo(OxVector2DT<int> point, OxColor color, OxColorOp op)
{
    if (point == pen)
        return;
    Line(pen.x, pen.y, point.x, point.y, color, op);
    pen = point;
}

void OxBitmap::LineToSmooth(OxVector2DT<double> point, OxColor color, OxColorOp op)
{
    // Compared with the end of the last line, so steps too small to draw add up until they count.
    if (OxAreEqual(smoothPen.x, point.x) && OxAreEqual(smoothPen.y, point.y))
        return;
    LineSmooth(smoothPen.x, smoothPen.y, point.x, point.y, color, op);
    smoothPen = point;
}

void OxBitmap::LineToSmoothAlpha(OxVector2DT<int> point, OxColor color, uint8_t alpha)
{
    // Goes through LineTo, so this continues from `pen` and not from `smoothPen`.
    LineTo(point, color.WithAlpha(alpha), OxColorOp::Copy);
}

void OxBitmap::PolyLine(const OxList<OxVector2DT<int>>& points, OxColor color, OxColorOp op)
{
    if (points.IsEmpty())
        return;
    // The first LineTo finds the pen at its point and draws nothing, so a single point leaves no
    // mark.
    MoveTo(points[0]);
    for (OxVector2DT<int> point : points)
        LineTo(point, color, op);
}
