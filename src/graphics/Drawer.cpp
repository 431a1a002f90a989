/*
 * Implements a drawer that covers part of another one. Most calls add the origin to their
 * coordinates and go to the parent, which does the drawing and also supplies fonts, colours,
 * metrics and state. Clip rectangle and pen position are the parent's as well, so changing them
 * here changes them there. The tiling, fitting and framing methods are built on the basic calls of
 * this same class, so their coordinates are moved just once, at the last step.
 */
#include "graphics/Drawer.h"

#include "graphics/Bitmap.h"

// A width of 0 means up to the parent's far edge, worked out at each call so that it follows the
// parent's size: 300 with an origin of 20 gives 280.
int OxDrawer::GetWidth()
{
    return width ? width : parent->GetWidth() - originX;
}

int OxDrawer::GetHeight()
{
    return height ? height : parent->GetHeight() - originY;
}

OxBitmap* OxDrawer::GetIcon(OxStdIcon id)
{
    return parent->GetIcon(id);
}

OxBitmap* OxDrawer::GetBitmap(OxStdBitmap id)
{
    return parent->GetBitmap(id);
}

OxFont* OxDrawer::GetFont(OxStdFont id)
{
    return parent->GetFont(id);
}

OxColor OxDrawer::GetColor(OxStdColor id)
{
    return parent->GetColor(id);
}

int OxDrawer::GetMetric(OxStdMetric index)
{
    return parent->GetMetric(index);
}

int OxDrawer::GetStateMetric()
{
    return parent->GetStateMetric();
}

int OxDrawer::ScaleX(int size)
{
    return parent->ScaleX(size);
}

int OxDrawer::ScaleY(int size)
{
    return parent->ScaleY(size);
}

int OxDrawer::GetState()
{
    return parent->GetState();
}

// No state is kept here, so this changes what the parent's GetState returns too.
void OxDrawer::SetState(int state)
{
    parent->SetState(state);
}

OxRectangle OxDrawer::GetClipRectangle()
{
    // The reverse of the shift in SetClipRectangle: with an origin of 20, a parent's clip from 30
    // to 79 is 10 to 59 here.
    OxRectangle clip = parent->GetClipRectangle();
    return {clip.x1 - originX, clip.y1 - originY, clip.x2 - originX, clip.y2 - originY};
}

void OxDrawer::SetClipRectangle(const OxRectangle& rectangle)
{
    // Replaces the parent's clip rather than narrowing it. Whoever needs the old one must get it
    // first and set it again.
    parent->SetClipRectangle(Move(rectangle));
}

void OxDrawer::PatBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from, uint8_t alpha,
                      OxColorOp op)
{
    // An empty part would give a step of zero or less, and the loops below would not end.
    if (source.IsEmpty() || from.IsEmpty())
        return;
    // Tiles start at the top left corner and are cut at the right and bottom: 25 pixels with tiles
    // of 10 get tiles at 0, 10 and 20, the last 5 wide.
    for (int y = to.y1; y <= to.y2; y += from.GetHeight())
        for (int x = to.x1; x <= to.x2; x += from.GetWidth())
            BitBlt(
                {x, y, std::min(x + from.GetWidth() - 1, to.x2), std::min(y + from.GetHeight() - 1, to.y2)},
                source, from.x1, from.y1, alpha, op);
}

void OxDrawer::BitBlt(const OxRectangle& to, const OxBitmap& source, int sx, int sy, uint8_t alpha,
                      OxColorOp op)
{
    parent->BitBlt(Move(to), source, sx, sy, alpha, op);
}

void OxDrawer::AlphaMaskBlt(const OxRectangle& to, const OxAlphaMask& mask, int sx, int sy, OxColor color,
                            OxColorOp op)
{
    parent->AlphaMaskBlt(Move(to), mask, sx, sy, color, op);
}

void OxDrawer::StretchBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                          uint8_t alpha, OxColorOp op)
{
    parent->StretchBlt(Move(to), source, from, alpha, op);
}

// Stretches across and repeats downwards, one strip for each height of the source part.
void OxDrawer::StretchBltH(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                           uint8_t alpha, OxColorOp op)
{
    if (source.IsEmpty() || from.IsEmpty())
        return;
    for (int y = to.y1; y <= to.y2; y += from.GetHeight()) {
        // The last strip may be lower. The source is cut to the same height, so the pattern is cut
        // off there and not squeezed.
        int height = std::min(from.GetHeight(), to.y2 - y + 1);
        StretchBlt({to.x1, y, to.x2, y + height - 1}, source,
                   {from.x1, from.y1, from.x2, from.y1 + height - 1}, alpha, op);
    }
}

// The counterpart of StretchBltH: stretches downwards and repeats across, with the last column cut
// in both source and target.
void OxDrawer::StretchBltV(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                           uint8_t alpha, OxColorOp op)
{
    if (source.IsEmpty() || from.IsEmpty())
        return;
    for (int x = to.x1; x <= to.x2; x += from.GetWidth()) {
        int width = std::min(from.GetWidth(), to.x2 - x + 1);
        StretchBlt({x, to.y1, x + width - 1, to.y2}, source, {from.x1, from.y1, from.x1 + width - 1, from.y2},
                   alpha, op);
    }
}

// All sizes here are distances between the corners, one less than the number of pixels.
void OxDrawer::AlignedStretchBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                                 OxStretchFlags alignment, uint8_t alpha, OxColorOp op)
{
    // 64 bits, because widths and heights are multiplied with each other below.
    int64_t sourceWidth = from.x2 - from.x1, sourceHeight = from.y2 - from.y1;
    int64_t width = to.x2 - to.x1, height = to.y2 - to.y1;
    // The source's distances are divisors below, so zero has to end here. A source one pixel wide
    // or high has such a distance.
    if (sourceWidth <= 0 || sourceHeight <= 0 || width <= 0 || height <= 0)
        return;
    int64_t fittedWidth = sourceWidth, fittedHeight = sourceHeight;
    // Only shrinks: an image that fits keeps its size. One of 200 by 100 in a space of 100 by 80
    // compares 16000 with 10000, so the width is the limit and the result is 100 by 50.
    if (width < sourceWidth || height < sourceHeight) {
        // Compares height / sourceHeight with width / sourceWidth, multiplied out so that no
        // division rounds the result.
        bool isHeightTight = height * sourceWidth < sourceHeight * width;
        fittedWidth = isHeightTight ? height * sourceWidth / sourceHeight : width;
        fittedHeight = isHeightTight ? height : sourceHeight * width / sourceWidth;
    }
    // Places one axis. Filling ignores the fitted size on this axis alone, so the proportions may
    // change. The first edge wins over the last, and with neither the image is centred: size 50
    // between 0 and 100 goes from 25 to 75.
    auto place = [](int first, int last, int64_t size, bool fill, bool atFirst, bool atLast) {
        if (fill)
            return std::pair(first, last);
        int start = atFirst ? first : atLast ? last - (int)size : first + (last - first - (int)size) / 2;
        return std::pair(start, start + (int)size);
    };
    auto [x1, x2] = place(to.x1, to.x2, fittedWidth, alignment & OxStretchFlags::FillWidth,
                          alignment & OxStretchFlags::Left, alignment & OxStretchFlags::Right);
    auto [y1, y2] = place(to.y1, to.y2, fittedHeight, alignment & OxStretchFlags::FillHeight,
                          alignment & OxStretchFlags::Top, alignment & OxStretchFlags::Bottom);
    // Nothing to scale, so a plain copy will do.
    if (x2 - x1 == sourceWidth && y2 - y1 == sourceHeight)
        BitBlt({x1, y1, x2, y2}, source, from.x1, from.y1, alpha, op);
    else
        StretchBlt({x1, y1, x2, y2}, source, from, alpha, op);
}

// Text in a sub-drawer is always blended.
void OxDrawer::AlignedTextOut(OxFont& font, const OxRectangle& rectangle, const OxString& text,
                              OxTextFlags flags, OxColor color, OxColorOp)
{
    parent->AlignedTextOut(font, Move(rectangle), text, flags, color, OxColorOp::Alphablend);
}

void OxDrawer::MoveTo(const Point& point)
{
    // The position is kept by the parent. A MoveTo or LineTo made through the parent in between
    // changes where the next line from here starts.
    parent->MoveTo(Point{point.x + originX, point.y + originY});
}

void OxDrawer::LineTo(const Point& point, OxColor color, OxColorOp op)
{
    parent->LineTo(Point{point.x + originX, point.y + originY}, color, op);
}

void OxDrawer::MoveTo(const SmoothPoint& point)
{
    parent->MoveTo(SmoothPoint{point.x + originX, point.y + originY});
}

void OxDrawer::LineTo(const SmoothPoint& point, OxColor color, OxColorOp op)
{
    parent->LineTo(SmoothPoint{point.x + originX, point.y + originY}, color, op);
}

void OxDrawer::Rectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op)
{
    parent->Rectangle(Move(rectangle), color, op);
}

void OxDrawer::FillRectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op)
{
    parent->FillRectangle(Move(rectangle), color, op);
}

void OxDrawer::FillRectangleGradient(const OxRectangle& rectangle, OxColor first, OxColor second,
                                     OxGradientDirection direction, OxColorOp op)
{
    parent->FillRectangleGradient(Move(rectangle), first, second, direction, op);
}

void OxDrawer::RoundRectangle(const OxRectangle& rectangle, int radius, OxColor color, OxColorOp op)
{
    parent->RoundRectangle(Move(rectangle), radius, color, op);
}

void OxDrawer::FillRoundRectangle(const OxRectangle& rectangle, int radius, OxColor color, OxColorOp op)
{
    parent->FillRoundRectangle(Move(rectangle), radius, color, op);
}

void OxDrawer::Circle(int x, int y, int radius, OxColor color, OxColorOp op)
{
    parent->Circle(x + originX, y + originY, radius, color, op);
}

void OxDrawer::FillCircle(int x, int y, int radius, OxColor color, OxColorOp op)
{
    parent->FillCircle(x + originX, y + originY, radius, color, op);
}

void OxDrawer::PolyLine(const OxList<Point>& points, OxColor color, OxColorOp op)
{
    parent->PolyLine(Move(points), color, op);
}

void OxDrawer::FillPolygon(const OxList<Point>& points, OxColor color, OxColorOp op)
{
    parent->FillPolygon(Move(points), color, op);
}

OxColor OxDrawer::GetPixel(const Point& point)
{
    return parent->GetPixel({point.x + originX, point.y + originY});
}

void OxDrawer::SetPixel(const Point& point, OxColor color)
{
    parent->SetPixel({point.x + originX, point.y + originY}, color);
}

OxList<OxDrawer::Point> OxDrawer::Move(const OxList<Point>& points) const
{
    // The caller's list is constant, so the shift is done on a copy.
    OxList<Point> moved(points);
    for (Point& point : moved)
        point = {point.x + originX, point.y + originY};
    return moved;
}

// Places a size inside a rectangle, each axis by itself. Without a flag for an axis it is centred
// there.
OxRectangle OxDrawer::AlignRect(int alignment, const OxRectangle& r, Point size)
{
    OxRectangle result = r;
    // Left, and Top below, keep the full extent of r on their axis and don't apply the size.
    // Otherwise, a size of 30 in 0 to 99 gives 70 to 99 for Right and 35 to 64 when centred.
    if (!(alignment & OxAlignment::Left)) {
        result.x1 = alignment & OxAlignment::Right ? r.x2 - size.x + 1 : r.x1 + (r.GetWidth() - size.x) / 2;
        result.x2 = result.x1 + size.x - 1;
    }
    if (!(alignment & OxAlignment::Top)) {
        result.y1 = alignment & OxAlignment::Bottom ? r.y2 - size.y + 1 : r.y1 + (r.GetHeight() - size.y) / 2;
        result.y2 = result.y1 + size.y - 1;
    }
    return result;
}

void OxDrawer::DrawBitmapPart(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                              OxBitmapFill fill, uint8_t alpha, OxColorOp op)
{
    // DrawBitmapFixedCorners relies on this: its middle parts are empty when the corners leave no
    // room.
    if (to.IsEmpty() || from.IsEmpty())
        return;
    switch (fill) {
    case OxBitmapFill::Stretch:
        return StretchBlt(to, source, from, alpha, op);
    // The names cross over: a pattern that repeats horizontally is stretched vertically, which is
    // what StretchBltV does, and the other way round below.
    case OxBitmapFill::HPattern:
        return StretchBltV(to, source, from, alpha, op);
    case OxBitmapFill::VPattern:
        return StretchBltH(to, source, from, alpha, op);
    case OxBitmapFill::Pattern:
        return PatBlt(to, source, from, alpha, op);
    default:
        throw OxException("Invalid bitmap layout flags specified for processing.");
    }
}

void OxDrawer::DrawBitmapFixedCorners(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                                      Point corner, OxBitmapFill middle, OxBitmapFill topAndBottom,
                                      OxBitmapFill leftAndRight, uint8_t alpha, OxColorOp op)
{
    // At equal size the nine parts would add up to a plain copy, so one call is enough.
    if (to.GetWidth() == from.GetWidth() && to.GetHeight() == from.GetHeight())
        return BitBlt(to, source, from.x1, from.y1, alpha, op);
    // Gives one cell of a grid of three by three. With r from 0 to 99 and a corner of 10, xs is 0,
    // 10, 90, 100, and the columns are 0 to 9, 10 to 89 and 90 to 99.
    auto cut = [=](const OxRectangle& r, int column, int row) -> OxRectangle {
        const int xs[] = {r.x1, r.x1 + corner.x, r.x2 - corner.x + 1, r.x2 + 1};
        const int ys[] = {r.y1, r.y1 + corner.y, r.y2 - corner.y + 1, r.y2 + 1};
        return {xs[column], ys[row], xs[column + 1] - 1, ys[row + 1] - 1};
    };
    // Source and target are cut with the same corner size, so corners keep their scale and the
    // edges and middle take up the difference. Corners belong to the outer rows and so use
    // topAndBottom. In a target narrower than two corners, the later column is drawn over the
    // earlier one.
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
            DrawBitmapPart(cut(to, column, row), source, cut(from, column, row),
                           row != 1      ? topAndBottom
                           : column != 1 ? leftAndRight
                                         : middle,
                           alpha, op);
}

void OxDrawer::FillRectangleGradientMirrored(const OxRectangle& r, OxColor first, OxColor second,
                                             OxGradientDirection direction, OxColorOp op)
{
    // Two gradients back to back: the colours are swapped in the second, so second lies in the
    // middle and first at both outer edges.
    OxRectangle start = r, end = r;
    if (direction == OxGradientDirection::Down) {
        // With an odd number of pixels the first half gets the extra one: 0 to 10 splits into 0 to
        // 5 and 6 to 10. Starting one further keeps a row from being blended twice.
        start.y2 = (r.y1 + r.y2) / 2;
        end.y1 = start.y2 + 1;
    } else {
        start.x2 = (r.x1 + r.x2) / 2;
        end.x1 = start.x2 + 1;
    }
    FillRectangleGradient(start, first, second, direction, op);
    FillRectangleGradient(end, second, first, direction, op);
}

void OxDrawer::DrawSelectionRectangle(int x1, int y1, int x2, int y2, OxStdColor colorId)
{
    // The corners may come in any order, for instance when a selection is dragged up or to the
    // left.
    OxRectangle r{std::min(x1, x2), std::min(y1, y2), std::max(x1, x2), std::max(y1, y2)};
    OxColor color = GetColor(colorId);
    // The opacity is multiplied with the colour's own: an opaque colour gets alpha 50, a
    // translucent one less. The frame is opaque in either case.
    FillRectangle(r, color.GetFaded(50), OxColorOp::Alphablend);
    Rectangle(r, color.WithAlpha(255), OxColorOp::Alphablend);
}

void OxDrawer::PolyLineAntialiased(const OxList<SmoothPoint>& points, OxColor color, OxColorOp op)
{
    // A line needs two points, and this also keeps points[0] from being read in an empty list.
    if (points.GetCount() < 2)
        return;
    MoveTo(points[0]);
    // Only the end is passed, as each line starts where the one before it stopped. The list isn't
    // closed: no line leads back to the first point.
    for (int i = 1; i < points.GetCount(); i++)
        LineTo(points[i], color, op);
}
