/*
 * Draws shapes into small bitmaps and compares pixels, first against rows of coverage written out
 * as text, then against the same shape drawn without a clip rectangle. The remaining tests look at
 * what the shapes rest on: cutting lines to a rectangle, coordinates far outside, the pen that
 * joins segments, and the sorting of polygon edges. GetRow and FillWithNoise prepare the two kinds
 * of comparison, one on an empty bitmap and the other on random pixels.
 */
#include "graphics/AlphaMask.h"
#include "graphics/Bitmap.h"
#include "graphics/raster/Lines.h"
#include "graphics/raster/PolygonEdgeList.h"

#include <functional>
#include <gtest/gtest.h>
#include <random>
#include <string>

namespace {
using Point = OxVector2DT<int>;

// Small enough for each pixel to be compared for many combinations, and the clipping test has
// shapes that reach beyond it.
constexpr int Width = 24, Height = 24;

OxColor C(int red, int green, int blue, int alpha = 255)
{
    return OxColor::FromRGB(red, green, blue, alpha);
}

// Draws with Copy and an opaque colour over transparent black: the alpha of each pixel is its coverage,
// and -1 stands for a pixel that wasn't touched.
std::string GetRow(const std::function<void(OxBitmap&)>& draw, int y, int x1, int x2)
{
    // A new bitmap for each call, since the red of untouched pixels has to be 0.
    OxBitmap bitmap(Width, Height);
    draw(bitmap);
    std::string row;
    for (int x = x1; x <= x2; x++) {
        OxColor pixel = bitmap.GetRow(y)[x];
        // Red tells whether a pixel was touched, so a coverage of 0 that was written reads "0" and
        // not "-". This works only for colours that have red in them.
        row += pixel.red ? std::to_string(pixel.alpha) : "-";
        row += x < x2 ? " " : "";
    }
    return row;
}

void FillWithNoise(OxBitmap& bitmap, int seed)
{
    // The seed alone determines the picture, so a failure can be repeated.
    std::mt19937 random(seed);
    for (int i = 0; i < bitmap.GetWidth() * bitmap.GetHeight(); i++) {
        uint32_t bits = random();
        // Fills the four channels at once from 32 random bits.
        std::memcpy((void*)(bitmap.GetPixels() + i), &bits, sizeof bits);
        // About a fifth of the pixels become fully opaque or fully transparent, which would be
        // rare by chance and may take separate paths in a blend.
        if (bits % 5 == 0)
            bitmap.GetPixels()[i].alpha = bits % 2 ? 255 : 0;
    }
}

const OxColor White = C(255, 255, 255);
const OxColorOp Copy = OxColorOp::Copy;
} // namespace

TEST(Shapes, CoverageOfEveryPixel)
{
    struct Case {
        const char* name;
        std::function<void(OxBitmap&)> draw;
        int y, x1, x2;
        const char* expected;
    };
    // These helpers return a function to be called later, so they capture their arguments by
    // value.
    auto circle = [](int x, int y, int radius) {
        return [=](OxBitmap& b) { b.Circle({x, y}, radius, White, Copy); };
    };
    auto disc = [](int x, int y, int radius) {
        return [=](OxBitmap& b) { b.FillCircle({x, y}, radius, White, Copy); };
    };
    auto outline = [](OxRectangle r, int radius) {
        return [=](OxBitmap& b) { b.RoundRectangle(r, radius, White, Copy); };
    };
    auto fill = [](OxRectangle r, int radius) {
        return [=](OxBitmap& b) { b.FillRoundRectangle(r, radius, White, Copy); };
    };
    auto line = [](int x1, int y1, int x2, int y2) {
        return [=](OxBitmap& b) { b.Line(x1, y1, x2, y2, White, Copy); };
    };
    auto smooth = [](double x1, double y1, double x2, double y2) {
        return [=](OxBitmap& b) { b.LineSmooth(x1, y1, x2, y2, White, Copy); };
    };
    // The array behind an initializer list is gone after this call, so the points are copied into
    // a vector that the returned function owns.
    auto polygon = [](std::initializer_list<Point> points) {
        return [list = std::vector<Point>(points)](OxBitmap& b) {
            OxList<Point> corners;
            for (Point point : list)
                corners.Add(point);
            b.FillPolygon(corners, White, Copy);
        };
    };
    // A notch from the top down to {5, 5}. Row 2 meets its sides at 2 and 8, which leaves 3 to 7
    // empty, and row 5 just touches the tip and is filled throughout.
    auto notched = polygon({{0, 0}, {5, 5}, {10, 0}, {10, 10}, {0, 10}});
    // A second gap, between x = 12 and 14, reaches down to row 8, so row 5 has pixel 13 free
    // between two filled stretches.
    auto towers =
        polygon({{0, 0}, {5, 5}, {10, 0}, {12, 0}, {12, 8}, {14, 8}, {14, 0}, {20, 0}, {20, 10}, {0, 10}});
    // A sloping line shares its coverage between two rows: from {0, 0} to {4, 1}, the column at x
    // = 1 has 191 above and 64 below, together 255. The rising line passes x = 3 at y = 1.2, so
    // row 1 gets 0.8 of 255, or 204. A radius that is too large is reduced: 99 in a square of 11
    // pixels gives the same row as a circle of radius 5.
    const Case cases[] = {
        {"circle 5, top", circle(10, 10, 5), 5, 6, 14, "- 0 148 229 255 229 148 0 -"},
        {"circle 5, next", circle(10, 10, 5), 6, 6, 14, "0 255 107 26 - 26 107 255 0"},
        {"circle 2", circle(10, 10, 2), 9, 7, 13, "- 186 69 - 69 186 -"},
        {"circle 3", circle(10, 10, 3), 8, 6, 14, "- 60 195 44 - 44 195 60 -"},
        {"circle 1", circle(10, 10, 1), 9, 8, 12, "- 0 255 0 -"},
        {"disc 5, top", disc(10, 10, 5), 5, 7, 13, "- 156 229 255 229 156 -"},
        {"disc 5, next", disc(10, 10, 5), 6, 5, 15, "- 87 255 255 255 255 255 255 255 87 -"},
        {"disc 1", disc(10, 10, 1), 9, 8, 12, "- 149 255 149 -"},
        {"disc 0", disc(10, 10, 0), 10, 9, 11, "- - -"},
        {"round outline, top", outline({2, 2, 17, 12}, 4), 2, 3, 9, "- 118 222 255 255 255 255"},
        {"round outline, square", outline({0, 0, 10, 10}, 99), 1, 0, 10, "- 0 255 107 26 - 26 107 255 0 -"},
        {"round outline 0", outline({3, 3, 6, 4}, 5), 4, 2, 7, "- 255 255 255 255 -"},
        {"round fill, top", fill({2, 2, 17, 12}, 4), 2, 3, 18,
         "- 134 223 255 255 255 255 255 255 255 255 223 134 - - -"},
        {"round fill, next", fill({2, 2, 17, 12}, 4), 3, 2, 5, "0 255 255 255"},
        {"round fill, small", fill({0, 0, 2, 2}, 1), 2, 0, 3, "149 255 149 -"},
        {"round fill 0", fill({3, 3, 6, 4}, 5), 4, 2, 7, "- 255 255 255 255 -"},
        {"flat line", line(4, 1, 0, 0), 0, 0, 5, "255 191 128 64 - -"},
        {"flat line, below", line(0, 0, 4, 1), 1, 0, 5, "- 64 127 191 255 -"},
        {"rising line", line(0, 3, 5, 0), 1, 0, 5, "- - 51 204 153 -"},
        {"diagonal line", line(0, 0, 3, 3), 2, 0, 4, "- - 255 - -"},
        {"one point", line(2, 2, 2, 2), 2, 1, 3, "- 255 -"},
        {"smooth line on pixels", smooth(10, 5, 14, 5), 5, 9, 15, "- 255 255 255 255 255 -"},
        {"smooth line between", smooth(10, 5.5, 14, 5.5), 6, 9, 15, "- 127 127 127 127 127 -"},
        {"smooth line, part of a pixel", smooth(0, 0, 2.5, 0), 0, 0, 3, "255 255 255 -"},
        {"notched polygon, upper", notched, 2, 0, 11, "255 255 255 - - - - - 255 255 255 -"},
        {"notched polygon, corner", notched, 5, 0, 11, "255 255 255 255 255 255 255 255 255 255 255 -"},
        {"two towers", towers, 5, 10, 16, "255 255 255 - 255 255 255"},
        {"polygon with a corner", polygon({{0, 0}, {10, 0}, {12, 5}, {10, 10}, {0, 10}}), 5, 11, 15,
         "255 255 255 - -"},
        {"polygon with a ledge", polygon({{0, 0}, {10, 0}, {10, 5}, {15, 5}, {15, 10}, {0, 10}}), 5, 9, 16,
         "255 255 - - - - 255 -"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(GetRow(c.draw, c.y, c.x1, c.x2), c.expected) << c.name;
}

// Every shape, clipped in various ways, changes exactly the pixels inside the clip rectangle, as if it
// were drawn as a whole. Only discs have other coverages where they are cut.
TEST(Shapes, ClippingOnlyCuts)
{
    struct Shape {
        const char* name;
        std::function<void(OxBitmap&, OxColor, OxColorOp)> draw;
        // False for a shape whose coverage near the cut may differ. It is then checked only
        // outside the clip rectangle.
        bool isExact = true;
    };
    // Static, so that the functions below can use it without capturing it. The same goes for the
    // two masks.
    static OxBitmap image(9, 7);
    FillWithNoise(image, 5);
    static OxAlphaMask mask, glyph;
    // Both masks have the same values, and only the glyph flag tells them apart.
    image.ExtractAlphaMask(mask);
    image.ExtractAlphaMask(glyph);
    glyph.SetGlyph(true);
    // The corners lie mostly outside the bitmap, so the edges are cut on several sides even
    // without a clip rectangle.
    OxList<Point> points;
    for (Point point : {Point{-9, 4}, {13, -6}, {30, 15}, {11, 12}, {8, 33}})
        points.Add(point);
    // The shapes include awkward arguments on purpose: a rectangle with left and right exchanged,
    // coordinates below 0 or beyond 23, and a source that starts at -4.
    const Shape shapes[] = {
        {"rectangle", [](OxBitmap& b, OxColor c, OxColorOp op) { b.Rectangle({19, 3, 2, 20}, c, op); }},
        {"fill", [](OxBitmap& b, OxColor c, OxColorOp op) { b.FillRectangle({2, 3, 19, 30}, c, op); }},
        {"round", [](OxBitmap& b, OxColor c, OxColorOp op) { b.RoundRectangle({-3, 2, 20, 21}, 8, c, op); }},
        {"round fill",
         [](OxBitmap& b, OxColor c, OxColorOp op) { b.FillRoundRectangle({1, 2, 20, 21}, 8, c, op); }},
        {"circle", [](OxBitmap& b, OxColor c, OxColorOp op) { b.Circle({12, 9}, 11, c, op); }},
        {"disc", [](OxBitmap& b, OxColor c, OxColorOp op) { b.FillCircle({12, 9}, 11, c, op); }, false},
        {"polygon", [&](OxBitmap& b, OxColor c, OxColorOp op) { b.FillPolygon(points, c, op); }},
        {"blit",
         [](OxBitmap& b, OxColor c, OxColorOp op) { b.BitBlt({-2, 5, 30, 30}, image, -4, 1, c.alpha, op); }},
        {"pattern", [](OxBitmap& b, OxColor c,
                       OxColorOp op) { b.PatBlt({2, 1, 21, 20}, image, {1, 1, 5, 4}, c.alpha, 2, 1, op); }},
        {"mask",
         [](OxBitmap& b, OxColor c, OxColorOp op) { b.AlphaMaskBlt({3, 4, 30, 9}, mask, 1, 1, c, op); }},
        {"glyph",
         [](OxBitmap& b, OxColor c, OxColorOp op) { b.AlphaMaskBlt({3, 4, 30, 9}, glyph, 1, 1, c, op); }},
        {"inverted", [](OxBitmap& b, OxColor c,
                        OxColorOp op) { b.AlphaMaskBlt({3, 4, 30, 9}, mask, 1, 1, c, op, true); }},
    };
    for (const Shape& shape : shapes)
        for (OxRectangle clip : {OxRectangle{5, 6, 14, 16}, {0, 9, 23, 9}, {13, 0, 13, 23}, {9, 4, 3, 9}})
            for (int op = 0; op <= 17; op++) {
                // The clip rectangles are a block, a single row, a single column, and one whose
                // right edge is left of its left edge and so contains nothing. The operations run
                // from 0, which is None, to 17, which isn't one.
                OxBitmap whole(Width, Height), before(Width, Height);
                FillWithNoise(before, op);
                // The three bitmaps begin with the same noise. Operations that read the pixel
                // below would otherwise differ for that reason alone.
                whole = before;
                OxBitmap cut = before;
                shape.draw(whole, C(200, 90, 30, 170), OxColorOp(op));
                // Set only on `cut`, and after the copy, so that `whole` is drawn up to the edges
                // of the bitmap.
                cut.SetClipRectangle(clip);
                shape.draw(cut, C(200, 90, 30, 170), OxColorOp(op));
                int changed = 0;
                for (int y = 0; y < Height; y++)
                    for (int x = 0; x < Width; x++) {
                        bool isVisible = clip.Contains(x, y);
                        // Counted for the unclipped drawing, before the shapes that aren't exact
                        // are skipped.
                        changed += whole.GetRow(y)[x] != before.GetRow(y)[x];
                        if (isVisible && !shape.isExact)
                            continue;
                        ASSERT_EQ(cut.GetRow(y)[x], (isVisible ? whole : before).GetRow(y)[x])
                            << shape.name << " op " << op << " at " << x << ", " << y;
                    }
                // Guards against a comparison of two drawings that did nothing: the operations 1
                // to 16 must change some pixel, while 0 and 17 must leave the noise alone.
                EXPECT_EQ(changed > 0, op >= 1 && op <= 16) << shape.name << " op " << op;
            }
}

TEST(Lines, AreCutToRectangles)
{
    struct Case {
        OxRectangle rectangle;
        Point p, q;
        bool visible;
        Point first, last;
    };
    // The ends come back from left to right, even for the first line, which was given the other
    // way round. Fractions are cut off: from {2, -10} to {7, 20}, y = 0 is reached at x = 3.67 and
    // y = 9 at 5.17, which gives 3 and 5. The sixth line passes the corner at x + y = -1 without
    // touching it, and the last rectangle is empty.
    const Case cases[] = {
        {{0, 0, 9, 9}, {12, 3}, {-3, 3}, true, {0, 3}, {9, 3}},
        {{0, 0, 9, 9}, {-4, 0}, {4, 8}, true, {0, 4}, {4, 8}},
        {{0, 0, 9, 9}, {-5, 12}, {12, -5}, true, {0, 7}, {7, 0}},
        {{0, 0, 9, 9}, {2, -10}, {7, 20}, true, {3, 0}, {5, 9}},
        {{4, 4, 4, 4}, {0, 1}, {9, 9}, true, {4, 4}, {4, 4}},
        {{0, 0, 9, 9}, {-5, 4}, {4, -5}, false, {}, {}},
        {{0, 0, 9, 9}, {10, 0}, {20, 5}, false, {}, {}},
        {{5, 5, 4, 9}, {0, 0}, {20, 20}, false, {}, {}},
    };
    // A copy of the case, because the function moves both points in place.
    for (Case c : cases) {
        EXPECT_EQ(OxClipLineToRect(c.rectangle, c.p, c.q), c.visible);
        // For a line that isn't visible nothing is expected of the points.
        if (c.visible) {
            EXPECT_EQ(c.p, c.first);
            EXPECT_EQ(c.q, c.last);
        }
    }
}

// Zoomed graphs ask for points anywhere.
TEST(Lines, SurviveAnyCoordinates)
{
    // The distance between the two extremes doesn't fit into 32 bits, so slopes and lengths can't
    // be computed in that size.
    const int far[] = {INT32_MIN, -1000000, 0, 7, 1000000, INT32_MAX};
    // Most of these are beyond the range of an int. For NAN each comparison with < or > is false,
    // so it can slip through a check of bounds.
    const double odd[] = {-1e300, -1e30, -1e10, 0, 7.3, 1e10, 1e300, INFINITY, NAN};
    OxBitmap bitmap(Width, Height);
    // Nothing is compared in these loops, with 1296 lines and triangles and 6561 smooth lines.
    // They pass by coming to an end without a crash.
    for (int x1 : far)
        for (int y1 : far)
            for (int x2 : far)
                for (int y2 : far) {
                    bitmap.Line(x1, y1, x2, y2, White, Copy);
                    OxList<Point> triangle;
                    for (Point point : {Point{x1, y1}, {x2, y2}, {3, 20}})
                        triangle.Add(point);
                    bitmap.FillPolygon(triangle, White, Copy);
                }
    for (double x1 : odd)
        for (double y1 : odd)
            for (double x2 : odd)
                for (double y2 : odd)
                    bitmap.LineSmooth(x1, y1, x2, y2, White, Copy);
    // Coming through isn't enough: a line across the whole range of int must still fill the
    // visible part.
    EXPECT_EQ(GetRow([](OxBitmap& b) { b.Line(INT32_MIN, 5, INT32_MAX, 5, White, Copy); }, 5, 0, 2),
              "255 255 255");
}

TEST(Lines, LeaveThePenAtTheirEnd)
{
    OxBitmap bitmap(Width, Height);
    // The repeated points make segments without length, at the start and in the middle.
    OxList<Point> points;
    for (Point point : {Point{0, 0}, {0, 0}, {5, 0}, {5, 0}, {5, 5}})
        points.Add(point);
    // With this operation each visit adds 100 to blue, which makes the visits countable. At {5, 0}
    // one segment ends and the next begins, which gives 200, and the repeated point adds nothing.
    bitmap.PolyLine(points, C(0, 0, 100), OxColorOp::AddAndOverflow);
    EXPECT_EQ(bitmap.GetRow(0)[5].blue, 200); // where two segments meet
    // The pen is already at {5, 5} after PolyLine, so nothing is drawn. A white pixel would have a
    // blue of 255 instead of the 100 from the single visit.
    bitmap.LineTo({5, 5}, White, Copy);
    EXPECT_EQ(bitmap.GetRow(5)[5].blue, 100);
    // A line that moves does include its end.
    bitmap.LineTo({8, 5}, White, Copy);
    EXPECT_EQ(bitmap.GetRow(5)[8], White);
}

TEST(PolygonEdges, KeepTheirOrderWhenEqual)
{
    auto sort = [](std::initializer_list<Point> points) {
        OxPolygonEdgeList edges;
        // The last field, `direction`, serves as a label here: it takes the number of edges
        // present before the new one, counting from 0, so the sorted list shows where each edge
        // came from.
        for (Point point : points)
            edges.Add({point.x, point.y, 0, 0, 0, 0, edges.GetCount()});
        // Both bounds are included.
        edges.QuickSort(0, edges.GetCount() - 1);
        std::string order;
        for (const OxPolygonEdge& edge : edges)
            order += std::to_string(edge.direction);
        return order;
    };
    // Four equal edges come out as 1230 and nine in their first order, so the places of equal
    // edges result from the exact steps of the sort. Another algorithm would sort correctly and
    // still fail here.
    EXPECT_EQ(sort({{1, 1}, {1, 1}, {1, 1}, {1, 1}}), "1230");
    EXPECT_EQ(sort({{1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}}), "012345678");
    // By y first, then by x: edges 7 and 3 have y = 0, then 8 and 5 have y = 1. Edges 4 and 1 are
    // both {1, 2}, and the later one comes first.
    EXPECT_EQ(sort({{3, 2}, {1, 2}, {0, 5}, {9, 0}, {1, 2}, {4, 1}, {2, 2}, {7, 0}, {1, 1}}), "738541602");
}
