/*
 * Keeps the points of a curve in order and in range, and loads, saves, copies and selects them.
 * Code that changes Points directly is expected to call ClampPoints afterwards, because
 * FindSegment, the smoothing limits and the computer rely on ascending x. The flags of a point
 * decide whether it may be pushed aside or deleted. Values between the points come from
 * OxEnvelopeComputer, which takes its corner widths from GetSmoothingHandles.
 */
#include "shapes/Envelope.h"

#include "core/Rounding.h"
#include "core/StoreContext.h"
#include "shapes/EnvelopeComputer.h"

#include <algorithm>

namespace {

constexpr double SmallestGap = 1e-10; // between points that are pushed apart
constexpr int FullyFixed = OxEnvelopePoint::EndPoint | OxEnvelopePoint::FixedY;

// Unlike std::clamp this turns NaN into `high`, as the first comparison fails. If the bounds are
// reversed, `low` wins.
double Clamp(double value, double low, double high)
{
    value = value < high ? value : high;
    return value > low ? value : low;
}

// False when the point has no room between its neighbours.
bool Separate(OxList<OxEnvelopePoint>& points, int index, double minX, double maxX)
{
    // The left neighbour goes first: a point at 0.5 behind another at 0.5 moves to 0.5 + 1e-10.
    // Only if that side is free does it give way to the right neighbour, by moving left.
    double& x = points[index].x;
    if (index > 0 && points[index - 1].x >= x) {
        x = points[index - 1].x + SmallestGap;
        return x <= maxX;
    }
    if (index + 1 < points.GetCount() && points[index + 1].x <= x) {
        x = points[index + 1].x - SmallestGap;
        return x >= minX;
    }
    return true;
}

} // namespace

void StorePointList(const OxStoreContext& context, OxList<OxEnvelopePoint>& points, const OxString& name,
                    bool clear)
{
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving()) {
        if (clear)
            item.RemoveSubItems(name);
        for (OxEnvelopePoint& point : points)
            point.Store({true, item.AppendSubItem(name)});
        return;
    }
    if (clear)
        points.Clear();
    // Without `clear` the loaded points are added behind those that are there.
    for (OxXMLItemIterator i(item, name); OxXMLItem* element = i.Next();) {
        OxEnvelopePoint point;
        point.Store({false, *element});
        points.Add(point);
    }
}

void OxEnvelope::Assign(const OxEnvelope& other)
{
    // Resetting the points would otherwise empty the source as well.
    if (this == &other)
        return;
    Points.Reset();
    AppendPoints(other);
    MinX = other.MinX;
    MaxX = other.MaxX;
    MinY = other.MinY;
    MaxY = other.MaxY;
    DrawingMode = other.DrawingMode;
    SnapToGridX = other.SnapToGridX;
    SnapToGridY = other.SnapToGridY;
    OverrideUnitsX = other.OverrideUnitsX;
    OverrideUnitsY = other.OverrideUnitsY;
    StoreRanges = other.StoreRanges;
}

void OxEnvelope::Store(const OxStoreContext& context)
{
    context.Store("DrawingMode", DrawingMode, false);
    context.Store("SnapToGridX", SnapToGridX, false);
    context.Store("SnapToGridY", SnapToGridY, false);
    context.Store("OverrideUnitsX", OverrideUnitsX, 0);
    context.Store("OverrideUnitsY", OverrideUnitsY, 0);
    // StoreRanges isn't stored itself, so the owner has to set it before loading too. The ranges
    // come before ClampPoints, which forces the loaded points into them.
    if (StoreRanges) {
        context.Store("MinX", MinX, 0);
        context.Store("MinY", MinY, 0);
        context.Store("MaxX", MaxX, 1);
        context.Store("MaxY", MaxY, 1);
    }
    StorePointList(context, Points, "Point", true);
    if (!context.IsSaving())
        ClampPoints();
}

void OxEnvelope::AddEndPoints(double yStart, double yEnd)
{
    // The flag keeps ClampPoints from pushing or removing these points, though they are still
    // clamped into the ranges.
    Points.Add({MinX, yStart});
    Points.GetLast().Flags |= OxEnvelopePoint::EndPoint;
    Points.Add({MaxX, yEnd});
    Points.GetLast().Flags |= OxEnvelopePoint::EndPoint;
}

void OxEnvelope::AppendPoints(const OxEnvelope& other)
{
    int count = other.Points.GetCount(); // which may be this envelope
    // Reserved before the loop, so that adding a point of this same envelope doesn't read from a
    // list that is being moved.
    Points.EnsureCapacity(Points.GetCount() + count);
    for (int i = 0; i < count; i++)
        Points.Add(other.Points[i]);
}

void OxEnvelope::ClampPoints()
{
    bool sorted = true;
    double previous = MinX;
    for (OxEnvelopePoint& point : Points) {
        point.x = Clamp(point.x, MinX, MaxX);
        point.y = Clamp(point.y, MinY, MaxY);
        sorted = sorted && point.x >= previous;
        previous = point.x;
    }
    // Points without room are removed, such as a movable one behind another at MaxX. The index
    // then stays, since the next point has taken the place.
    for (int i = 0; i < Points.GetCount();) {
        bool movable = !(Points[i].Flags & (OxEnvelopePoint::EndPoint | OxEnvelopePoint::Locked));
        if (movable && !Separate(Points, i, MinX, MaxX))
            Points.RemoveAt(i);
        else
            i++;
    }
    if (!sorted)
        SortPoints();
}

void OxEnvelope::SortPoints()
{
    struct Entry {
        OxEnvelopePoint point;
        int index;
    };
    OxList<Entry> entries;
    entries.EnsureCapacity(Points.GetCount());
    // The original index settles ties, so the result doesn't depend on whether the sort is stable.
    for (const OxEnvelopePoint& point : Points)
        entries.Add({point, entries.GetCount()});

    // At the same x a point that can't move comes first; others keep their order.
    entries.Sort([](const Entry& a, const Entry& b) {
        if (a.point.x != b.point.x)
            return a.point.x < b.point.x ? -1 : 1;
        int order = b.point.Has(FullyFixed) - a.point.Has(FullyFixed);
        return order ? order : a.index - b.index;
    });
    for (int i = 0; i < entries.GetCount(); i++)
        Points[i] = entries[i].point;
}

void OxEnvelope::RemoveDuplicates()
{
    // Compares neighbours only, so the points have to be sorted. Of a run of equal points the
    // first remains, with its type and flags.
    for (int i = 1; i < Points.GetCount();) {
        const OxEnvelopePoint &a = Points[i - 1], &b = Points[i];
        if (OxAreEqual(a.x, b.x) && OxAreEqual(a.y, b.y))
            Points.RemoveAt(i);
        else
            i++;
    }
}

void OxEnvelope::FitY()
{
    if (Points.GetCount() < 2)
        return;
    double low = Points[0].y, high = low;
    for (const OxEnvelopePoint& point : Points) {
        low = std::min(low, point.y);
        high = std::max(high, point.y);
    }
    // A level curve has no height to stretch, and the scale would divide by 0.
    if (!(low < high - 1e-20))
        return;
    double scale = (MaxY - MinY) / (high - low);
    // Values 0.4, 0.2, 0.6 in a range of 0..1 become 0.4, 0, 1. The first counts for low and high
    // but stays, so that a curve joined to it keeps its connection.
    for (int i = 1; i < Points.GetCount(); i++)
        Points[i].y = (Points[i].y - low) * scale + MinY;
}

double OxEnvelope::GetValue(double x) const
{
    return OxEnvelopeComputer(*this).GetValueSequential(x);
}

int OxEnvelope::FindSegment(double x) const
{
    // For points at 0, 0.5 and 1, an x of 0.5 gives 1, while an x of 1 is already behind the last
    // and gives 3.
    for (int i = 0; i < Points.GetCount(); i++)
        if (Points[i].x > x)
            return i - 1;
    return Points.GetCount();
}

void OxEnvelope::GetSmoothingLimits(int index, double& left, double& right) const
{
    double x = Points[index].x;
    bool first = index == 0, last = index == Points.GetCount() - 1;
    // Half the way to each neighbour, so that the corners of two adjacent points can't overlap.
    // With points at 0, 0.4 and 1 the middle one gets 0.2 and 0.7, or 0.2 and 0.6 if proportional.
    double toLeft = first ? 0 : (x - Points[index - 1].x) / 2;
    double toRight = last ? 0 : (Points[index + 1].x - x) / 2;
    // An end borrows the distance of its other side, so its limit lies outside the curve. A single
    // point gets 0 on both sides.
    if (first)
        toLeft = toRight;
    if (last)
        toRight = toLeft;
    if (Points[index].Has(OxEnvelopePoint::Proportional))
        toLeft = toRight = std::min(toLeft, toRight);
    left = x - toLeft;
    right = x + toRight;
}

void OxEnvelope::GetSmoothingHandles(int index, double& left, double& right) const
{
    const OxEnvelopePoint& point = Points[index];
    GetSmoothingLimits(index, left, right);
    // A smoothing of 0 leaves the handle at the point and 1 puts it at the limit.
    left = point.x + (left - point.x) * point.SmoothX1;
    right = point.x + (right - point.x) * point.GetRightSmoothing();
}

int OxEnvelope::CountSelected() const
{
    int count = 0;
    for (const OxEnvelopePoint& point : Points)
        count += point.Has(OxEnvelopePoint::Selected);
    return count;
}

void OxEnvelope::SelectAll()
{
    for (OxEnvelopePoint& point : Points)
        point.SetFlag(OxEnvelopePoint::Selected, true);
}

void OxEnvelope::DeselectAll()
{
    for (OxEnvelopePoint& point : Points)
        point.SetFlag(OxEnvelopePoint::Selected, false);
}

void OxEnvelope::DeleteSelected()
{
    // Backwards, so that a removal doesn't shift points still to be visited. Either of the two
    // flags is enough to keep a point.
    for (int i = Points.GetCount() - 1; i >= 0; i--)
        if (Points[i].Has(OxEnvelopePoint::Selected) && !(Points[i].Flags & FullyFixed))
            Points.RemoveAt(i);
}
