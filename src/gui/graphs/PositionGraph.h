#pragma once

#include "gui/graphs/Graph.h"
#include "values/ValueBinding.h"

#include <cmath>

// Upright line at a value of the horizontal axis, from 0 to 1, which the user can drag.
class OxPositionGraph : public OxGraph {
public:
    explicit OxPositionGraph(const OxValueBinding<double>& position) : position(position) {}

    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;
    bool ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse) override;
    int GetCursor(OxGraphEditor& editor, Point mouse) override;

    bool isHighlighted = false; // has a faint line at each side

    OxOnNotify OnChange; // posted after each move by the user

private:
    double GetPixel(const OxGraphEditor& editor) const;
    bool IsAt(const OxGraphEditor& editor, Point mouse) const;

    OxValueBinding<double> position;
    bool isDragging = false;
};

// The same at a frequency from 20 Hz to 20 kHz; the value is its log10.
class OxLineGraphVerticalLogFrequency : public OxPositionGraph {
public:
    using OxPositionGraph::OxPositionGraph;

    Ranges GetRanges() const override { return {std::log10(20), std::log10(20000), 0, 1}; }
};
