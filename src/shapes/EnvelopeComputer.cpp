/*
 * Translates an envelope into a list of curves, each valid up to its End, and evaluates them.
 * Build makes one item for each segment and a constant at either side, then fits the smooth
 * segments to their neighbours, and last inserts rounded corners. Reading moves a cursor through
 * the items: Advance only goes forward, so x must ascend from call to call unless Rewind is called
 * first. Render fills a block of evenly spaced values and Map replaces x values by their results.
 */
#include "shapes/EnvelopeComputer.h"

#include "core/Rounding.h"

using namespace OxEnvelopeItems;

namespace {

// End of the last item, which no x of a curve reaches.
constexpr double Endless = 1.7e308;
constexpr double SmallestWidth = 1e-8; // narrower segments are jumps

ItemConstant MakeConstant(double value)
{
    return {0, {value}};
}

// `reach` is how far the tangents may lead within the curve. Those of steps and of the steepest curves are
// endless, and the cubic would follow them.
ItemCubic MakeCubic(double x0, double y0, double slope0, double x1, double y1, double slope1, double reach)
{
    // With y from 0 to 1 the reach is 8, so a segment 0.1 wide allows slopes from -80 to 80. The
    // width must not be 0.
    double steepest = reach / (x1 - x0);
    ItemCubic cubic;
    cubic.SetHermite(x0, y0, std::clamp(slope0, -steepest, steepest), x1, y1,
                     std::clamp(slope1, -steepest, steepest));
    return cubic;
}

double GetReach(const OxEnvelope& envelope)
{
    return 8 * std::abs(envelope.MaxY - envelope.MinY);
}

bool IsJump(const OxEnvelopePoint& from, const OxEnvelopePoint& to)
{
    return std::abs(to.x - from.x) <= SmallestWidth;
}

// Segment i leads from point i - 1 to point i and is Items[i] until corners are inserted. Indices
// outside the curve give false, so callers may ask about a neighbour that doesn't exist.
bool IsSmoothSegment(const OxList<OxEnvelopePoint>& points, int segment)
{
    if (segment < 1 || segment >= points.GetCount() || IsJump(points[segment - 1], points[segment]))
        return false;
    int type = points[segment - 1].Type;
    return type == OxEnvelopePointType::Smooth1 || type == OxEnvelopePointType::Smooth2;
}

// Slope at a point by its neighbours; flat in the lowest points and at the ends.
double GetMeanSlope(const OxEnvelopePoint& left, const OxEnvelopePoint& point, const OxEnvelopePoint& right)
{
    double toLeft = point.x - left.x, toRight = right.x - point.x;
    // At the ends callers pass the point itself as its neighbour, which gives a distance of 0 and
    // so a flat slope.
    if (OxIsZero(toLeft) || OxIsZero(toRight) || point.y <= std::min(left.y, right.y) + 1e-20)
        return 0;
    return ((right.y - point.y) / toRight + (point.y - left.y) / toLeft) / 2;
}

// Step of numeric derivatives, which must not drown in the digits of x.
double GetDifferenceStep(double x)
{
    // At x = 441000 the step is about 4.4e-5; a fixed 1e-10 would be close to the spacing of
    // doubles there.
    return 1e-10 * std::max(1.0, std::abs(x));
}

} // namespace

double OxEnvelopeComputer::Item::Evaluate(double x) const
{
    return std::visit([x](const auto& curve) { return curve.Evaluate(x); }, Curve);
}

double OxEnvelopeComputer::Item::DerivativeLeft(double x) const
{
    return std::visit(
        [x](const auto& curve) {
            if constexpr (requires { curve.GetSlope(x); })
                return curve.GetSlope(x);
            // Looks only to the left, where the item is valid up to its End. Dividing by x -
            // before uses the step that remains after rounding.
            double before = x - GetDifferenceStep(x);
            return (curve.Evaluate(x) - curve.Evaluate(before)) / (x - before);
        },
        Curve);
}

double OxEnvelopeComputer::Item::DerivativeRight(double x) const
{
    return std::visit(
        [x](const auto& curve) {
            if constexpr (requires { curve.GetSlope(x); })
                return curve.GetSlope(x);
            // The mirror image for the start of an item, whose curve is valid to the right.
            double behind = x + GetDifferenceStep(x);
            return (curve.Evaluate(behind) - curve.Evaluate(x)) / (behind - x);
        },
        Curve);
}

void OxEnvelopeComputer::Reserve(int pointCount)
{
    // For n points there are n - 1 segments, two constants outside and at most n corners, 2n in
    // all, with one to spare.
    Items.EnsureCapacity(2 * pointCount + 1);
}

void OxEnvelopeComputer::Build(const OxEnvelope& envelope)
{
    const OxList<OxEnvelopePoint>& points = envelope.Points;
    int count = points.GetCount();
    Items.Reset();
    Cursor = 0;
    LastX = envelope.MinX;
    Reserve(count);
    // A curve needs two points. A single one gives its value everywhere, none the middle of the
    // range.
    if (count < 2) {
        double value = count ? points[0].y : (envelope.MinY + envelope.MaxY) / 2;
        Items.Add({Endless, MakeConstant(value)});
        return;
    }

    Items.Add({points[0].x, MakeConstant(points[0].y)});
    for (int i = 1; i < count; i++)
        Items.Add(MakeItem(points[i - 1], points[i]));
    Items.Add({Endless, MakeConstant(points[count - 1].y)});

    // Needs all plain items, since slopes are taken from neighbours on both sides. It ascends,
    // because a Smooth1 segment continues the slope of the one before, which has to be final.
    for (int i = 1; i < count; i++)
        if (IsSmoothSegment(points, i))
            ConnectSmoothly(envelope, i);
    for (int i = count - 1; i >= 0; i--)
        SmoothCorner(envelope, i);
}

OxEnvelopeComputer::Item OxEnvelopeComputer::MakeItem(const OxEnvelopePoint& from, const OxEnvelopePoint& to)
{
    using Type = OxEnvelopePointType;
    if (from.Type < 0 || from.Type >= Type::GetCount())
        throw OxException("Invalid control point type.");

    Segment segment = {from.x, from.y, to.x, to.y, from.c};
    // The constant stays for jumps, for stairs of a single step and for level segments. A jump of
    // width 0 is never read, because Advance passes its End together with the one before.
    Item item = {to.x, MakeConstant(from.y)};
    if (IsJump(from, to))
        return item;

    int count = OxEnvelopePoint::StepCount(from.c);
    // These types return before the test for equal heights, which would replace them by a
    // constant.
    switch (from.Type) {
    case Type::Stairs:
        if (count > 1)
            item.Curve = ItemStairs(segment, count);
        return item;
    case Type::Pulses:
        item.Curve = ItemPulses(segment, count);
        return item;
    case Type::Saw:
        item.Curve = ItemSaw(segment, count);
        return item;
    case Type::Triangles:
        item.Curve = ItemTriangles(segment, count);
        return item;
    case Type::Sines:
        item.Curve = ItemSines(segment, count);
        return item;
    }

    if (std::abs(to.y - from.y) < 1e-20)
        return item;
    if (from.IsLinear()) {
        item.Curve = ItemLinear{from.x, {from.y, (to.y - from.y) / (to.x - from.x)}};
        return item;
    }
    // Smooth types have no case here; ConnectSmoothly replaces their curve later.
    switch (from.Type) {
    case Type::Mode1:
        item.Curve.emplace<ItemQuadratic>().SetCurvature(from.x, from.y, to.x, to.y, from.c);
        break;
    case Type::Mode2:
        item.Curve.emplace<ItemFourthOrder>().SetCurvature(from.x, from.y, to.x, to.y, from.c);
        break;
    case Type::Mode3:
        item.Curve = ItemExponencial(segment);
        break;
    case Type::Free1:
        // The control point moves within the box between the two points, with 0 for the middle.
        // From (0, 0) to (1, 1), cx = 0 and c = -0.5 put it at (0.5, 0.25).
        item.Curve.emplace<ItemBezier>().SetCurve(from.x, from.y,
                                                  from.x + (to.x - from.x) * (1 + from.cx) / 2,
                                                  from.y + (to.y - from.y) * (1 + from.c) / 2, to.x, to.y);
        break;
    case Type::Double1:
        item.Curve = ItemDouble(segment);
        break;
    }
    return item;
}

void OxEnvelopeComputer::ConnectSmoothly(const OxEnvelope& envelope, int segment)
{
    const OxList<OxEnvelopePoint>& points = envelope.Points;
    const OxEnvelopePoint &from = points[segment - 1], &to = points[segment];
    double slope0, slope1;
    if (from.Type == OxEnvelopePointType::Smooth1) {
        slope0 = Items[segment - 1].DerivativeLeft(from.x);
        // A smooth segment that follows isn't connected yet, so this one ends flat, and a Smooth1
        // then starts with that slope of 0. Otherwise the next item is final; behind the last
        // point it is the endless constant.
        slope1 = IsSmoothSegment(points, segment + 1) ? 0 : Items[segment + 1].DerivativeRight(to.x);
    } else {
        // Two adjoining segments of this kind compute the same slope at their common point, so
        // they meet without a corner unless the limit of one cuts it.
        slope0 = GetMeanSlope(points[std::max(0, segment - 2)], from, to);
        slope1 = GetMeanSlope(from, to, points[std::min(segment + 1, points.GetCount() - 1)]);
    }
    Items[segment].Curve = MakeCubic(from.x, from.y, slope0, to.x, to.y, slope1, GetReach(envelope));
}

// Runs from the last point to the first, so that items[index] still ends at the point.
void OxEnvelopeComputer::SmoothCorner(const OxEnvelope& envelope, int index)
{
    const OxList<OxEnvelopePoint>& points = envelope.Points;
    const OxEnvelopePoint& point = points[index];
    if (std::abs(point.SmoothX1) < 1e-5 && std::abs(point.SmoothX2) < 1e-5)
        return;
    // A jump stays sharp, and smoothing across it would have no sensible slope.
    if ((index > 0 && IsJump(points[index - 1], point)) ||
        (index + 1 < points.GetCount() && IsJump(point, points[index + 1])))
        return;

    double x0, x1;
    envelope.GetSmoothingHandles(index, x0, x1);
    Item &before = Items[index], &behind = Items[index + 1];
    double y0 = before.Evaluate(x0), y1 = behind.Evaluate(x1);
    // At a peak both handles may have the same height, so the point itself has to lie there too
    // before the corner counts as level.
    if (OxAreEqual(y0, y1) && OxAreEqual(y0, point.y))
        return;

    double slope0 = before.DerivativeLeft(x0), slope1 = behind.DerivativeRight(x1);
    double reach = GetReach(envelope);
    Item corner = {x1, MakeCubic(x0, y0, slope0, x1, y1, slope1, reach)};
    // Parallel tangents never meet, so equal slopes keep the cubic.
    if (point.SmoothingType == OxEnvelopeSmoothingType::Mode1 && !OxAreEqual(slope1, slope0)) {
        // The control point lies where the tangents meet, if that is between the ends.
        double toControl = (y0 - y1 - (x0 - x1) * slope1) / (slope1 - slope0);
        // Tangents with slopes 1 and -1 from (0, 0) and (1, 0) give 0.5 and the control point
        // (0.5, 0.5). Outside the ends the curve would turn back in x, so the cubic stays.
        if (toControl >= 1e-10 && toControl <= x1 - x0 - 1e-10 && std::abs(slope0 * toControl) <= reach)
            corner.Curve.emplace<ItemBezier>().SetCurve(x0, y0, x0 + toControl, y0 + slope0 * toControl, x1,
                                                        y1);
    }
    // An item has no start of its own but begins where the one before ends. Shortening `before` to
    // x0 and ending the corner at x1 therefore also moves the start of `behind`.
    before.End = x0;
    Items.Insert(index + 1, corner);
}

void OxEnvelopeComputer::Rewind(double x)
{
    if (!(LastX > x))
        return;
    // Goes back while the item before still reaches beyond x, so the cursor ends where Advance
    // would have put it.
    while (Cursor > 0 && Items[Cursor - 1].End > x)
        Cursor--;
    LastX = x;
}

void OxEnvelopeComputer::Advance(double x)
{
    // An item covers x up to but not including its End, so a point's own x belongs to what follows
    // it. The last item is never left.
    while (Cursor < Items.GetCount() - 1 && Items[Cursor].End <= x)
        Cursor++;
    LastX = x;
}

double OxEnvelopeComputer::GetValueSequential(double x)
{
    if (Items.IsEmpty())
        return 0;
    Advance(x);
    return Items[Cursor].Evaluate(x);
}

template <class T>
void OxEnvelopeComputer::Render(T* values, double x0, double dx, int count)
{
    if (Items.IsEmpty()) {
        std::fill_n(values, std::max(count, 0), T(0));
        return;
    }
    for (int done = 0; done < count;) {
        // Computed from the index rather than summed up, so rounding errors don't grow along the
        // block.
        double x = x0 + done * dx;
        Advance(x);
        int run = count - done;
        if (Cursor < Items.GetCount() - 1) {
            // Values until the item ends: with x = 0, dx = 1 and an End of 2.5 or 3 there are
            // three. It is compared as a double, since a far End wouldn't fit an int.
            double toEnd = std::ceil((Items[Cursor].End - x) / dx);
            if (toEnd >= 1 && toEnd < run)
                run = (int)toEnd;
        }
        // The kind of curve is resolved once for each run and not for each value.
        std::visit(
            [=](const auto& curve) {
                for (int i = 0; i < run; i++)
                    values[done + i] = (T)curve.Evaluate(x0 + (done + i) * dx);
            },
            Items[Cursor].Curve);
        done += run;
    }
    // The x that follows the block, so the next block can continue without Rewind.
    LastX = x0 + std::max(count, 0) * dx;
}

void OxEnvelopeComputer::Map(float* values, int count)
{
    for (int done = 0; done < count && !Items.IsEmpty();) {
        // The inputs may come in any order, so the cursor may have to go back. Each round handles
        // at least one value.
        Rewind(values[done]);
        Advance(values[done]);
        double start = Cursor ? Items[Cursor - 1].End : -Endless, end = Items[Cursor].End;
        int next = done + 1;
        // Collects the inputs that fall into the same item before any of them is overwritten by
        // its result.
        while (next < count && values[next] >= start && values[next] < end)
            next++;
        std::visit(
            [=](const auto& curve) {
                for (int i = done; i < next; i++)
                    values[i] = (float)curve.Evaluate(values[i]);
            },
            Items[Cursor].Curve);
        done = next;
    }
}

// The template is defined in this source file, so the types that others may call it with are
// instantiated here.
template void OxEnvelopeComputer::Render(float* values, double x0, double dx, int count);
template void OxEnvelopeComputer::Render(double* values, double x0, double dx, int count);
