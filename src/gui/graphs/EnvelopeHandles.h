#pragma once

#include "gui/graphs/Graph.h"
#include "shapes/EnvelopeComputer.h"

// Where an editor shows the points of an envelope and the handles of its curve, and what lies under the
// mouse. All in pixels.
class OxEnvelopeHandles {
public:
    using Point = OxDrawer::Point;
    using SmoothPoint = OxDrawer::SmoothPoint;

    enum Kind { None, PointHandle, Curvature, LeftSmoothing, RightSmoothing, Line };
    struct Handle {
        Kind kind = None;
        int index = -1; // of the point, or of that at the beginning of the line
        explicit operator bool() const { return kind != None; }
    };
    struct Span {
        double left, right;
    };

    OxEnvelopeHandles(const OxEnvelope& envelope, OxGraphScale x, OxGraphScale y, double zoom);

    Handle Find(Point mouse, bool onlyMovable); // not of locked points
    SmoothPoint GetPoint(int index) const
    {
        return ToPixel(envelope.Points[index].x, envelope.Points[index].y);
    }
    bool HasCurvature(int index) const; // the line that begins at the point
    SmoothPoint GetCurvature(int index);
    Span GetSmoothing(int index) const; // at least as wide as can be grabbed

private:
    SmoothPoint ToPixel(double unitX, double unitY) const { return {x.ToPixel(unitX), y.ToPixel(unitY)}; }

    const OxEnvelope& envelope;
    OxGraphScale x, y;
    double zoom; // of the distances that count as near
    OxEnvelopeComputer computer;
};
