/*
 * Converts sizes from markup into pixels, paints backgrounds and stacks items in a container. A
 * size stays a kind and a number until it meets a drawer, so zoom and style are applied at each
 * use. A container asks its items in turn, adding up heights and taking the largest width. Its
 * Layout makes the items store the heights by which Draw later steps down, so Layout has to come
 * first.
 */
#include "gui/richtext/STMLItem.h"

#include "graphics/Drawer.h"

void OxSTMLSizeSpec::Parse(const OxString& text)
{
    constexpr int MaxPixels = 10000, MaxPercent = 100;
    // Whatever does not begin with a digit is taken as the name of a metric, even a number with a
    // minus sign.
    if (!text.IsEmpty() && !(text[0] >= '0' && text[0] <= '9')) {
        kind = Metric;
        value = OxStdMetric::Parse(text);
        return;
    }
    kind = text.Find('%') >= 0 ? Percent : Pixels;
    // The limit depends on the kind, which must be known by now: 150% becomes 100, while 150
    // stays.
    value = (int)std::clamp<int64_t>(text.ToInt64(), 0, kind == Percent ? MaxPercent : MaxPixels);
}

int OxSTMLSizeSpec::GetPixels(OxDrawer& drawer) const
{
    if (kind == Metric)
        return drawer.GetMetric(OxStdMetric(value));
    return axis == Horizontal ? drawer.ScaleX(value) : drawer.ScaleY(value);
}

int OxSTMLSizeSpec::Fit(OxDrawer& drawer, int natural, int available) const
{
    // With a natural size of 30 and 200 available, 50% gives 100 and 10% gives 30. The product
    // needs 64 bits, as Unlimited times 100 does not fit into an int.
    int wanted =
        kind == Percent ? (int)((int64_t)available * value / 100) : std::min(available, GetPixels(drawer));
    return std::max(natural, wanted);
}

// Slightly lighter or darker along the middle
void OxSTMLItem::FillShaded(OxDrawer& drawer, const OxRectangle& rectangle, OxColor color)
{
    constexpr int Distance = 16;
    drawer.FillRectangleGradientMirrored(rectangle, color, color.GetShade(Distance),
                                         OxGradientDirection::Down, OxColorOp::Alphablend);
}

bool OxSTMLItem::DrawBackground(OxDrawer& drawer, OxRectangle rectangle, bool inverted, int border,
                                int borderAlpha) const
{
    OxColor text = drawer.GetColor(OxStdColor::Text);
    if (inverted)
        text = text.GetInverted();
    // The bar has the colour of the text, so what stands on it changes sides: inverted on a normal
    // ground, normal again on an inverted one. No border is drawn in this case.
    if (isInverted) {
        FillShaded(drawer, rectangle, text);
        return !inverted;
    }
    OxColor line = text.GetFaded(borderAlpha);
    for (int i = 0; i < border; i++) {
        drawer.Rectangle(rectangle, line, OxColorOp::Alphablend);
        // Each pass draws a frame one pixel wide and shrinks the rectangle, so the fill below
        // stays inside the border.
        rectangle = rectangle.GetInset(1);
    }
    if (fillAlpha) {
        FillShaded(drawer, rectangle, text.GetFaded(fillAlpha));
        return inverted;
    }
    if (!fill.alpha)
        return inverted;
    FillShaded(drawer, rectangle, inverted ? fill.GetInvertedBrightness() : fill);
    return false;
}

OxSTMLContainer::OxSTMLContainer(const OxSTMLContainer& other) : OxSTMLItem(other)
{
    // Both containers own their items, so each item is cloned instead of sharing its pointer.
    for (const OxSTMLItem* item : other.items)
        items.Add(item->Clone());
}

int OxSTMLContainer::Layout(const OxSTMLLayoutContext& context, int width, int heightLimit)
{
    int64_t total = 0;
    // An item gets what the earlier ones left: with a limit of 100 and 60 used, the next one gets
    // 40. Limit turns a negative rest into 0.
    for (OxSTMLItem* item : items)
        total += item->Layout(context, width, Limit(heightLimit - total));
    return layoutHeight = Limit(std::min<int64_t>(total, heightLimit));
}

void OxSTMLContainer::Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted)
{
    DrawItems(context, rectangle, DrawBackground(context.drawer, rectangle, inverted));
}

void OxSTMLContainer::DrawItems(const OxSTMLLayoutContext& context, const OxRectangle& rectangle,
                                bool inverted)
{
    int y = rectangle.y1;
    for (OxSTMLItem* item : items) {
        // Both edges are inclusive: a height of 20 at y 100 covers 100 to 119, and the next item
        // begins at 120.
        item->Draw(context, {rectangle.x1, y, rectangle.x2, y + item->GetHeight() - 1}, inverted);
        y += item->GetHeight();
    }
}

int OxSTMLContainer::Measure(const OxSTMLLayoutContext& context, int width, int& naturalWidth)
{
    int64_t total = 0;
    naturalWidth = 0;
    for (OxSTMLItem* item : items) {
        int itemWidth = 0;
        total += item->Measure(context, width, itemWidth);
        naturalWidth = std::max(naturalWidth, itemWidth);
    }
    return Limit(total);
}

int OxSTMLContainer::GetMinimalWidth(const OxSTMLLayoutContext& context)
{
    int widest = 0;
    for (OxSTMLItem* item : items)
        widest = std::max(widest, item->GetMinimalWidth(context));
    return widest;
}

int OxSTMLContainer::GetMinimalHeight(const OxSTMLLayoutContext& context)
{
    int64_t total = 0;
    for (OxSTMLItem* item : items)
        total += item->GetMinimalHeight(context);
    return Limit(total);
}

bool OxSTMLContainer::CanWrap() const
{
    for (const OxSTMLItem* item : items)
        if (item->CanWrap())
            return true;
    return false;
}
