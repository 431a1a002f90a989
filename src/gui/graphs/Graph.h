#pragma once

#include "core/Event.h"
#include "gui/Control.h"
#include "gui/Orientation.h"

class OxAxisRenderer;
class OxGraphEditor;

// Where values lie along one axis of a plot.
struct OxGraphScale {
    double ToPixel(double value) const { return (value - from) * pixelsPerUnit + start; }
    double ToValue(double pixel) const { return (pixel - start) / pixelsPerUnit + from; }

    double from = 0;          // the value at the beginning of the plot
    double start = 0;         // its pixel
    double pixelsPerUnit = 1; // negative upwards
};

// What an OxGraphEditor shows in its plot, and perhaps edits. Several lie over each other, each with a range
// of values of its own. A graph belongs to who created it and outlives the editor. Pixels and points are
// those of the editor.
class OxGraph : public OxEventTarget {
public:
    using Point = OxControl::Point;
    static constexpr int NoCursor = -1;

    struct Ranges {
        double minX = 0, maxX = 1, minY = 0, maxY = 1;
    };

    virtual Ranges GetRanges() const { return {}; }
    virtual void Paint(OxGraphEditor& editor, OxDrawer& drawer) = 0; // clipped to the plot
    virtual bool ProcessEvent(OxGraphEditor& /*editor*/, const OxSystemEvent& /*event*/, Point /*mouse*/)
    {
        return false; // not used
    }
    virtual int GetCursor(OxGraphEditor& /*editor*/, Point /*mouse*/) { return NoCursor; } // an OxStdCursor
    virtual const OxAxisRenderer* GetGrid(OxOrientation /*axis*/) { return nullptr; } // null: the editor's
    virtual const OxAxisRenderer* GetRightLabels() { return nullptr; }
    virtual void BuildHelp(OxXMLItem& /*item*/) {}

    bool isVisible = true;
    bool isEnabled = true;  // gets events
    bool isOnTop = false;   // seen above those that aren't, but asked in its turn
    bool isOverlay = false; // above all, and repainted without them; to be set before the editor gets it
    OxStdColor colorIndex = OxStdColor::Shape;
    OxColor ownColor{0, 0, 0, 0}; // in place of the style's, unless it is fully transparent
    double opacity = 1;

protected:
    OxColor GetColor(OxDrawer& drawer) const;
    OxGraphScale GetScaleX(const OxGraphEditor& editor) const; // for the ranges
    OxGraphScale GetScaleY(const OxGraphEditor& editor) const;
};
