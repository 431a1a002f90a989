#pragma once

#include "gui/graphs/Graph.h"
#include "values/ValueBinding.h"

// Upright line at a value from 0 to 1, which the user can drag.
class OxPositionGraph : public OxGraph {
public:
    explicit OxPositionGraph(const OxValueBinding<double>& position) : position(position) {}

    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;
    bool ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse) override;
    int GetCursor(OxGraphEditor& editor, Point mouse) override;

    OxOnNotify OnChange; // posted after each move by the user

private:
    bool IsAt(const OxGraphEditor& editor, Point mouse) const;

    OxValueBinding<double> position;
    bool isDragging = false;
};
