#pragma once

#include "gui/graphs/Graph.h"

// A row of values as bars, which the left mouse button draws and the right one resets. Derived classes know
// where the values are.
class OxBarGraph : public OxGraph {
public:
    Ranges GetRanges() const override { return {0, 1, minimum, maximum}; }
    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;
    bool ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse) override;

    double minimum = 0, maximum = 1;
    double baseValue = 0; // bars start from it; also what a reset sets

    OxEvent<OxOnItemParams<int>> OnItem; // posted after the user has changed a value

protected:
    virtual int GetCount() const = 0;
    virtual double GetValue(int index) const = 0;
    virtual void SetValue(int index, double value) = 0;

private:
    struct Stroke {
        int index;
        double value;
    };
    void Draw(Stroke from, Stroke to);

    Stroke last{}; // where the mouse was
};
