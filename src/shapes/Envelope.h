#pragma once

#include "core/List.h"
#include "shapes/EnvelopePoint.h"

// Points as elements of a name. `clear` first removes those that are there.
void StorePointList(const OxStoreContext& context, OxList<OxEnvelopePoint>& points, const OxString& name,
                    bool clear);

// A curve through control points over a range of x and y, with the options of the graph that edits it.
// Whoever shows or processes an envelope guards it; OxEnvelopeComputer evaluates it.
class OxEnvelope {
public:
    OxEnvelope() = default;
    OxEnvelope(double minX, double maxX, double minY, double maxY)
        : MinX(minX), MaxX(maxX), MinY(minY), MaxY(maxY)
    {
    }
    OxEnvelope(const OxEnvelope& other) { Assign(other); }
    OxEnvelope& operator=(const OxEnvelope& other)
    {
        Assign(other);
        return *this;
    }

    void Assign(const OxEnvelope& other);      // allocates only to hold more points than ever before
    void Store(const OxStoreContext& context); // uses an element that the owner chooses

    void AddEndPoints(double yStart, double yEnd);
    void AppendPoints(const OxEnvelope& other);
    void ClampPoints(); // into the ranges and into ascending order; ends every change of points
    void SortPoints();
    void RemoveDuplicates();
    void FitY(); // stretches the values behind the first one over the range of y

    double GetValue(double x) const; // meant for single values; see OxEnvelopeComputer
    int FindSegment(double x) const; // -1 before the first point, the count of points behind the last
    void GetSmoothingLimits(int index, double& left, double& right) const;
    void GetSmoothingHandles(int index, double& left, double& right) const;

    int CountSelected() const;
    void SelectAll();
    void DeselectAll();
    void DeleteSelected(); // but fixed points

    OxList<OxEnvelopePoint> Points; // sorted by x
    double MinX = 0, MaxX = 1, MinY = 0, MaxY = 1;
    bool DrawingMode = false;
    bool SnapToGridX = false, SnapToGridY = false;
    int OverrideUnitsX = 0, OverrideUnitsY = 0; // 3..100 grid lines in place of the graph's own grid
    bool StoreRanges = false;                   // the ranges are part of the document
};
