/*
 * Carries out a drawer's operations on its target bitmap. Many methods pass their arguments
 * straight on, while those that take a source image first ask GetSource for the form that the
 * operation needs. Gradients are put together from strips one pixel wide, and text from a shadow
 * and the text itself. Single pixels are read and written directly in the bitmap's rows, inside
 * the clip rectangle that the bitmap keeps.
 */
#include "graphics/DrawerToOxBitmap.h"

#include "graphics/Bitmap.h"
#include "graphics/Font.h"

void OxDrawerToOxBitmap::CreateBitmap(OxBitmap& bitmap, int width, int height)
{
    OxGuard([&] { bitmap.CreateSystemBitmap(width, height, true); });
}

// Drops the copy that GetSource blends from, so that the next blend doesn't show the old pixels.
// It makes no new copy itself; that happens when GetSource or PrepareBitmap asks for one.
void OxDrawerToOxBitmap::UpdateBitmap(OxBitmap& bitmap)
{
    bitmap.ReleasePremultipliedCopy();
}

// Makes the premultiplied copy ahead of the first blend. An empty image gives false before any
// copy is tried.
bool OxDrawerToOxBitmap::PrepareBitmap(const OxBitmap& bitmap)
{
    return OxGuard(false, [&] {
        if (bitmap.IsEmpty())
            return false;
        bitmap.CreatePremultipliedCopy();
        return true;
    });
}

int OxDrawerToOxBitmap::GetWidth()
{
    return bitmap->GetWidth();
}

int OxDrawerToOxBitmap::GetHeight()
{
    return bitmap->GetHeight();
}

OxRectangle OxDrawerToOxBitmap::GetClipRectangle()
{
    return bitmap->GetClipRectangle();
}

void OxDrawerToOxBitmap::SetClipRectangle(const OxRectangle& rectangle)
{
    bitmap->SetClipRectangle(rectangle);
}

// The form of an image that suits the target and the operation.
const OxBitmap& OxDrawerToOxBitmap::GetSource(const OxBitmap& source, OxColorOp op) const
{
    // Both conditions are needed for the premultiplied form: another operation, or a target
    // without direct access, gets the true colour form with its colours not multiplied.
    if (op == OxColorOp::Alphablend && bitmap->HasDirectAccess())
        return source.CreatePremultipliedCopy();
    return source.GetTrueColor();
}

void OxDrawerToOxBitmap::PatBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                                uint8_t alpha, OxColorOp op)
{
    OxGuard([&] { bitmap->PatBlt(to, GetSource(source, op), from, alpha, to.x1, to.y1, op); });
}

void OxDrawerToOxBitmap::BitBlt(const OxRectangle& to, const OxBitmap& source, int sx, int sy, uint8_t alpha,
                                OxColorOp op)
{
    OxGuard([&] { bitmap->BitBlt(to, GetSource(source, op), sx, sy, alpha, op); });
}

// A mask brings no colours of its own, so there is no form to choose and GetSource is left out.
void OxDrawerToOxBitmap::AlphaMaskBlt(const OxRectangle& to, const OxAlphaMask& mask, int sx, int sy,
                                      OxColor color, OxColorOp op)
{
    bitmap->AlphaMaskBlt(to, mask, sx, sy, color, op);
}

void OxDrawerToOxBitmap::StretchBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                                    uint8_t alpha, OxColorOp op)
{
    OxGuard([&] { bitmap->StretchBlt(to, GetSource(source, op), from, alpha, op); });
}

void OxDrawerToOxBitmap::StretchBltH(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                                     uint8_t alpha, OxColorOp op)
{
    OxGuard([&] { bitmap->StretchBltH(to, GetSource(source, op), from, alpha, op); });
}

void OxDrawerToOxBitmap::StretchBltV(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                                     uint8_t alpha, OxColorOp op)
{
    OxGuard([&] { bitmap->StretchBltV(to, GetSource(source, op), from, alpha, op); });
}

// Small text would only become blurred by a shadow.
void OxDrawerToOxBitmap::AlignedTextOut(OxFont& font, const OxRectangle& r, const OxString& text,
                                        OxTextFlags flags, OxColor color, OxColorOp op)
{
    // The limit itself still counts as small: a line height of 10 gets no shadow, 11 gets one.
    constexpr int MaxHeightWithoutShadow = 10;
    OxColor shadow = color.GetInverted().GetFaded(textShadowAlpha);
    OxGuard([&] {
        // The shadow goes first, one pixel to the right and down, so that the text covers it where
        // they overlap. The whole rectangle is moved, not made larger, which keeps the alignment
        // the same for both.
        if (shadow.alpha && font.GetLineHeight() > MaxHeightWithoutShadow)
            bitmap->AlignedTextOut({r.x1 + 1, r.y1 + 1, r.x2 + 1, r.y2 + 1}, text, font, flags, shadow, op);
        if (color.alpha)
            bitmap->AlignedTextOut(r, text, font, flags, color, op);
    });
}

void OxDrawerToOxBitmap::MoveTo(const Point& point)
{
    bitmap->MoveTo(point);
}

void OxDrawerToOxBitmap::LineTo(const Point& point, OxColor color, OxColorOp op)
{
    bitmap->LineTo(point, color, op);
}

void OxDrawerToOxBitmap::MoveTo(const SmoothPoint& point)
{
    bitmap->MoveTo(point);
}

// Smooth points go to a bitmap method with a name of its own, unlike the whole points above.
// MoveTo must have been called with a smooth point too, as the two kinds don't share a pen.
void OxDrawerToOxBitmap::LineTo(const SmoothPoint& point, OxColor color, OxColorOp op)
{
    bitmap->LineToSmooth(point, color, op);
}

void OxDrawerToOxBitmap::Rectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op)
{
    bitmap->Rectangle(rectangle, color, op);
}

// Opaque colours are written as they are; blending would make them a little darker.
void OxDrawerToOxBitmap::FillRectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op)
{
    // Only this pair is changed. A translucent colour still has to be blended, and other
    // operations keep their meaning for opaque colours.
    if (op == OxColorOp::Alphablend && color.alpha == 255)
        op = OxColorOp::Copy;
    bitmap->FillRectangle(rectangle, color, op);
}

// Draws one strip for each column or row, each in one colour, through FillRectangle. That call is
// virtual, so a derived class that overrides FillRectangle gets the strips as well.
void OxDrawerToOxBitmap::FillRectangleGradient(const OxRectangle& r, OxColor first, OxColor second,
                                               OxGradientDirection direction, OxColorOp op)
{
    if (r.IsEmpty())
        return;
    bool across = direction == OxGradientDirection::ToRight;
    // Both corners belong to the rectangle: x1 = 10 and x2 = 14 make five strips, the last one at
    // 10 + 4 = 14.
    int length = across ? r.GetWidth() : r.GetHeight();
    for (int i = 0; i < length; i++) {
        // Runs from 0 at the first strip to 255 at the last; with five strips the middle one has
        // 255 * 2 / 4 = 127. A single strip would divide by zero without the max, and takes weight
        // 0. The product is made in 64 bits because 255 * i could overflow an int for very long
        // rectangles.
        int weight = (int)(255 * (int64_t)i / std::max(length - 1, 1));
        auto mix = [weight](int a, int b) { return (uint8_t)(((255 - weight) * a + weight * b) >> 8); };
        // The values are given by position, so their order has to follow the members of OxColor.
        OxColor color{mix(first.blue, second.blue), mix(first.green, second.green),
                      mix(first.red, second.red), mix(first.alpha, second.alpha)};
        if (across)
            FillRectangle({r.x1 + i, r.y1, r.x1 + i, r.y2}, color, op);
        else
            FillRectangle({r.x1, r.y1 + i, r.x2, r.y1 + i}, color, op);
    }
}

void OxDrawerToOxBitmap::RoundRectangle(const OxRectangle& rectangle, int radius, OxColor color, OxColorOp op)
{
    bitmap->RoundRectangle(rectangle, radius, color, op);
}

void OxDrawerToOxBitmap::FillRoundRectangle(const OxRectangle& rectangle, int radius, OxColor color,
                                            OxColorOp op)
{
    bitmap->FillRoundRectangle(rectangle, radius, color, op);
}

void OxDrawerToOxBitmap::Circle(int x, int y, int radius, OxColor color, OxColorOp op)
{
    bitmap->Circle({x, y}, radius, color, op);
}

void OxDrawerToOxBitmap::FillCircle(int x, int y, int radius, OxColor color, OxColorOp op)
{
    bitmap->FillCircle({x, y}, radius, color, op);
}

void OxDrawerToOxBitmap::PolyLine(const OxList<Point>& points, OxColor color, OxColorOp op)
{
    bitmap->PolyLine(points, color, op);
}

void OxDrawerToOxBitmap::FillPolygon(const OxList<Point>& points, OxColor color, OxColorOp op)
{
    OxGuard([&] { bitmap->FillPolygon(points, color, op); });
}

// Outside the clip rectangle the answer is a default OxColor, which a caller can't tell from a
// pixel that has this value. The test must come before GetRow, since the row is indexed without
// another check here.
OxColor OxDrawerToOxBitmap::GetPixel(const Point& point)
{
    if (!bitmap->GetClipRectangle().Contains(point.x, point.y))
        return OxColor();
    return bitmap->GetRow(point.y)[point.x];
}

// Replaces the pixel, alpha included, without blending; a point outside the clip rectangle is
// ignored. If the target has been drawn as an image before, UpdateBitmap has to follow.
void OxDrawerToOxBitmap::SetPixel(const Point& point, OxColor color)
{
    if (bitmap->GetClipRectangle().Contains(point.x, point.y))
        bitmap->GetRow(point.y)[point.x] = color;
}
