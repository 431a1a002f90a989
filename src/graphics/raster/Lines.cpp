/*
 * Cuts a segment to a rectangle by moving its ends along it to the borders they lie beyond, first
 * in x and then in y. The two public functions turn away an empty rectangle and choose the type
 * for the calculation. When the result is false, the points may still have been swapped.
 */
#include "graphics/raster/Lines.h"

#include <cstdint>
#include <utility>

namespace {
enum Side { Left = 1, Right = 2, Above = 4, Below = 8 };

// `Wide` holds the products: 64-bit integers, or doubles.
template <class Wide, class Point>
bool ClipLine(Wide left, Wide top, Wide right, Wide bottom, Point& p, Point& q)
{
    // With p on the left, only p can need the left border and only q the right one. The ends then
    // differ in x, so the divisions below are never by zero.
    if (q.x < p.x)
        std::swap(p, q);
    Wide px = p.x, py = p.y, qx = q.x, qy = q.y;
    auto getSides = [&](Wide x, Wide y) {
        return (x < left ? Left : 0) | (x > right ? Right : 0) | (y < top ? Above : 0) |
               (y > bottom ? Below : 0);
    };
    int sides = getSides(px, py), otherSides = getSides(qx, qy);
    if (sides & otherSides)
        return false;
    if ((sides | otherSides) & Left) {
        py += (qy - py) * (left - px) / (qx - px);
        px = left;
    }
    if ((sides | otherSides) & Right) {
        qy -= (qy - py) * (qx - right) / (qx - px);
        qx = right;
    }
    // Cutting in x can move both ends beyond one side. In a rectangle from 0 to 10, the segment
    // (-8, 4) to (4, -8) now starts at (0, -4), above the top like its other end.
    sides = getSides(px, py);
    otherSides = getSides(qx, qy);
    if (sides & otherSides)
        return false;
    if ((sides | otherSides) & Above) {
        // The ends are ordered by x alone, so either may be the upper one.
        if (py < top) {
            px += (qx - px) * (top - py) / (qy - py);
            py = top;
        } else {
            qx += (top - qy) * (qx - px) / (qy - py);
            qy = top;
        }
    }
    if ((sides | otherSides) & Below) {
        if (py > bottom) {
            px -= (qx - px) * (py - bottom) / (qy - py);
            py = bottom;
        } else {
            qx -= (qx - px) * (qy - bottom) / (qy - py);
            qy = bottom;
        }
    }
    using Number = decltype(p.x);
    p = {(Number)px, (Number)py};
    q = {(Number)qx, (Number)qy};
    return true;
}
} // namespace

bool OxClipLineToRect(const OxRectangle& r, OxVector2DT<int>& p, OxVector2DT<int>& q)
{
    return !r.IsEmpty() && ClipLine<int64_t>(r.x1, r.y1, r.x2, r.y2, p, q);
}

bool OxClipLineToRect(const OxSmoothRectangle& r, OxVector2DT<double>& p, OxVector2DT<double>& q)
{
    // Written as negations so that a NaN border is turned away too.
    if (!(r.left < r.right) || !(r.top < r.bottom))
        return false;
    return ClipLine<double>(r.left, r.top, r.right, r.bottom, p, q);
}
