/*
 * Works out where the handles of an envelope lie in pixels and which of them is under the mouse.
 * Find tests points, curvature handles, smoothing spans and finally the line, so the smaller
 * targets win where they overlap. Curve heights come from a shared computer that is rewound before
 * each reading.
 */
#include "gui/graphs/EnvelopeHandles.h"

#include <algorithm>
#include <cmath>

OxEnvelopeHandles::OxEnvelopeHandles(const OxEnvelope& envelope, OxGraphScale x, OxGraphScale y, double zoom)
    : envelope(envelope), x(x), y(y), zoom(zoom), computer(envelope)
{
}

bool OxEnvelopeHandles::HasCurvature(int index) const
{
    // The curvature belongs to the segment from this point to the next, so the last point has
    // none. GetCurvature relies on that next point.
    return index + 1 < envelope.Points.GetCount() &&
           OxEnvelopePoint::GetTypeProperties(envelope.Points[index].Type) &
               (OxEnvelopePoint::UsesC | OxEnvelopePoint::UsesCX);
}

OxEnvelopeHandles::SmoothPoint OxEnvelopeHandles::GetCurvature(int index)
{
    const OxEnvelopePoint &from = envelope.Points[index], &to = envelope.Points[index + 1];
    // c and cx run from -1 at the start of the segment to 1 at its end; 0 is the middle.
    if (!(OxEnvelopePoint::GetTypeProperties(from.Type) & OxEnvelopePoint::HandleOnCurve))
        return ToPixel(((1 - from.cx) * from.x + (1 + from.cx) * to.x) / 2,
                       ((1 - from.c) * from.y + (1 + from.c) * to.y) / 2);
    constexpr double Vertical = 0.00001;
    // An almost vertical segment has no single height at its middle x, so the handle goes halfway
    // up.
    if (to.x - from.x < Vertical)
        return ToPixel(from.x, (from.y + to.y) / 2);
    double middle = (from.x + to.x) / 2;
    computer.Rewind(middle);
    return ToPixel(middle, computer.GetValueSequential(middle));
}

OxEnvelopeHandles::Span OxEnvelopeHandles::GetSmoothing(int index) const
{
    double left, right, middle = GetPoint(index).x, least = 8 * zoom;
    envelope.GetSmoothingHandles(index, left, right);
    // Each side reaches at least 8 * zoom pixels, so that short or zero smoothing can still be
    // grabbed.
    return {std::min(x.ToPixel(left), middle - least), std::max(x.ToPixel(right), middle + least)};
}

OxEnvelopeHandles::Handle OxEnvelopeHandles::Find(Point mouse, bool onlyMovable)
{
    const OxList<OxEnvelopePoint>& points = envelope.Points;
    auto isNear = [&](SmoothPoint point, double distance) {
        return std::abs(point.x - mouse.x) <= distance * zoom &&
               std::abs(point.y - mouse.y) <= distance * zoom;
    };
    auto isFree = [&](int index) { return !onlyMovable || !points[index].Has(OxEnvelopePoint::Locked); };
    int count = points.GetCount();

    // A skipped end point can still be found below by its curvature or smoothing, unless it is
    // locked.
    for (int i = 0; i < count; i++)
        if (isFree(i) && isNear(GetPoint(i), 5) &&
            !(onlyMovable && points[i].Has(OxEnvelopePoint::EndPoint | OxEnvelopePoint::FixedY)))
            return {PointHandle, i};
    for (int i = 0; i < count; i++)
        if (isFree(i) && HasCurvature(i) && isNear(GetCurvature(i), 4))
            return {Curvature, i};
    for (int i = 0; count > 1 && i < count; i++) {
        SmoothPoint point = GetPoint(i);
        Span span = GetSmoothing(i);
        if (isFree(i) && std::abs(point.y - mouse.y) <= 5 * zoom && span.left <= mouse.x &&
            mouse.x <= span.right)
            return {mouse.x < point.x ? LeftSmoothing : RightSmoothing, i};
    }

    double unitX = x.ToValue(mouse.x);
    int line = envelope.FindSegment(unitX);
    // Dragging a line involves both of its ends, so one locked end is enough to rule it out.
    if (line < 0 || line + 1 >= count || !isFree(line) || !isFree(line + 1))
        return {};
    computer.Rewind(unitX);
    return std::abs(y.ToPixel(computer.GetValueSequential(unitX)) - mouse.y) <= 2 * zoom ? Handle{Line, line}
                                                                                         : Handle{};
}
