/*
 * Sizes, places and paints pictures, lines, rectangles and indicators. Draw of the base class
 * takes the natural size from the subclass, enlarges it as width and height demand, aligns the
 * result in the given rectangle and passes it to DrawContent. Images are looked up anew at every
 * use, so one that is replaced under its number shows at the next drawing.
 */
#include "gui/richtext/STMLObject.h"

#include "graphics/Bitmap.h"
#include "graphics/Drawer.h"
#include "gui/richtext/STML.h"

int OxSTMLObject::Layout(const OxSTMLLayoutContext& context, int, int)
{
    int natural = GetNaturalSize(context).height;
    // The height of the surroundings is not known yet, so a percentage is taken of 0 and yields
    // the natural height; it takes effect in Draw. Other heights are not limited by the room.
    return layoutHeight = height.Fit(context.drawer, natural, height.IsPercent() ? 0 : Unlimited);
}

int OxSTMLObject::Measure(const OxSTMLLayoutContext& context, int, int& naturalWidth)
{
    Size size = GetNaturalSize(context);
    naturalWidth = size.width;
    return size.height;
}

// The part of first..last that an object takes there.
static void Place(int& first, int& last, int size, int alignment)
{
    // For 10 to 109 and a size of 40, 60 are free: left gives 10 to 49, centre 40 to 79, otherwise
    // 70 to 109. An object without free room keeps the whole range.
    int free = last - first + 1 - size;
    if (free <= 0)
        return;
    first += alignment == OxHorizontalObjectLayout::Left     ? 0
             : alignment == OxHorizontalObjectLayout::Center ? free / 2
                                                             : free;
    last = first + size - 1;
}

void OxSTMLObject::Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted)
{
    // Place compares both alignments with the horizontal constants, so centre has to be the same
    // number in both.
    static_assert((int)OxHorizontalObjectLayout::Center == (int)OxVerticalObjectLayout::Center);
    Size natural = GetNaturalSize(context);
    OxRectangle r = rectangle;
    Place(r.x1, r.x2, width.Fit(context.drawer, natural.width, r.GetWidth()), horizontalAlignment);
    Place(r.y1, r.y2, height.Fit(context.drawer, natural.height, r.GetHeight()), verticalAlignment);
    DrawContent(context, r, inverted);
}

const OxBitmap* OxSTMLImage::GetImage(const OxSTMLLayoutContext& context) const
{
    switch (source) {
    case Icon:
        return context.drawer.GetIcon(OxStdIcon(index));
    case Bitmap:
        return context.drawer.GetBitmap(OxStdBitmap(index));
    case Numbered:
        return context.text.GetImage(index, context.drawer);
    default:
        return nullptr;
    }
}

OxSTMLObject::Size OxSTMLImage::GetNaturalSize(const OxSTMLLayoutContext& context)
{
    const OxBitmap* image = GetImage(context);
    // An image that cannot be found takes no room.
    return image ? Size{image->GetWidth(), image->GetHeight()} : Size{0, 0};
}

void OxSTMLImage::DrawContent(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool)
{
    if (const OxBitmap* image = GetImage(context))
        context.drawer.StretchBlt(rectangle, *image, image->GetBounds(),
                                  (uint8_t)context.drawer.GetStateMetric(), OxColorOp::Alphablend);
}

void OxSTMLLine::DrawContent(const OxSTMLLayoutContext& context, const OxRectangle& r, bool inverted)
{
    OxColor ink = color < 0 ? context.color : context.drawer.GetColor(OxStdColor(color));
    if (inverted)
        ink = ink.GetInverted();
    // Centred in the height: from 10 to 22 with a thickness of 1 the top is 16, which leaves 6
    // pixels on either side.
    int top = (r.y1 + r.y2 + 1 - thickness) / 2;
    context.drawer.FillRectangle({r.x1 + horizontalSpace, top, r.x2 - horizontalSpace, top + thickness - 1},
                                 ink.GetFaded(alpha), OxColorOp::Alphablend);
}

void OxSTMLRectangle::DrawContent(const OxSTMLLayoutContext& context, const OxRectangle& r, bool)
{
    // Also serves as the inset, so the fill does not cover or tint the frame.
    int border = borderColor.alpha != 0;
    if (border)
        context.drawer.Rectangle(r, borderColor, OxColorOp::Alphablend);
    if (color.alpha)
        context.drawer.FillRectangle(r.GetInset(border), color, OxColorOp::Alphablend);
}

double OxSTMLIndicator::GetPosition(double at) const
{
    double position = (at - minimum) / (maximum - minimum);
    // When minimum and maximum are equal, 0/0 is not a number and fails the comparison, which
    // gives 0.
    return position > 0 ? std::min(position, 1.0) : 0; // also without a range
}

void OxSTMLIndicator::DrawContent(const OxSTMLLayoutContext& context, const OxRectangle& r, bool)
{
    // One less than the number of pixels, so position 1 falls on the last column. From 0 to 100, a
    // middle of 0.5 and a value of 0.25 give a bar from 25 to 50.
    int width = r.x2 - r.x1;
    int middleX = r.x1 + (int)(width * GetPosition(middle));
    int valueX = r.x1 + (int)(width * GetPosition(value));
    if (color.alpha)
        FillShaded(context.drawer, {std::min(middleX, valueX), r.y1 + 1, std::max(middleX, valueX), r.y2 - 1},
                   color);
    if (!borderColor.alpha)
        return;
    // Drawn after the bar, so that frame and mark stay visible on top of it.
    context.drawer.Rectangle(r.GetInset(1), borderColor, OxColorOp::Alphablend);
    context.drawer.FillRectangle({middleX - 1, r.y1 + 2, middleX + 1, r.y2 - 2}, borderColor,
                                 OxColorOp::Alphablend);
}
