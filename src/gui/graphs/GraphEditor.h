#pragma once

#include "gui/controls/Zoomer.h"
#include "gui/graphs/Graph.h"
#include "values/Formatters.h"

struct OxAxisMarks;

// Shows and edits graphs over a grid with labelled axes. Zoomers beside it and the mouse with Alt or the
// wheel choose the part that is seen.
class OxGraphEditor : public OxControl {
public:
    struct Axis {
        double min = 0, max = 1; // what the ends of the whole axis stand for, in its labels
        OxString (*format)(double value) = GraphAxisPercentText;
        const OxAxisRenderer* renderer = nullptr; // not taken; null: labels at equal distances
        bool hasLabels = true;
        int labelDistance = 60; // unscaled pixels, without a renderer
        int parts = 4;          // into which lines divide what lies between labels, unless a renderer does
    };

    OxGraphEditor(OxControl* parent, const OxString& id);

    void AddGraph(OxGraph* graph); // not taken; the first one lies on top, and gives the axes their ranges
    void InvalidateGraph(const OxGraph& graph); // alone when it is an overlay

    void SetZoomable(bool on) { SetZoomable(on, on); } // initially on
    void SetZoomable(bool x, bool y);
    void ZoomInAt(Point point) { ZoomAt(point, &OxZoomer::ZoomInAt); } // which keeps its place
    void ZoomOutAt(Point point) { ZoomAt(point, &OxZoomer::ZoomOutAt); }

    Axis axisX, axisY{.labelDistance = 30};
    Axis axisRight{.hasLabels = false, .labelDistance = 30}; // labels alone, for another range of axisY
    bool hasAxisLines = true;                                // where there are labels
    bool showsPosition = false; // a text at the pointer tells the values of the axes there
    OxString (*formatPoint)(const OxGraphEditor& editor, double x, double y) = FormatPointDefault;
    static OxString FormatPointDefault(const OxGraphEditor& editor, double x, double y); // in two lines

    // For graphs
    const OxRectangle& GetPlot() const { return plot; }
    OxGraphScale GetScaleX(double min, double max) const; // for values that have this range on the whole axis
    OxGraphScale GetScaleY(double min, double max) const;
    // To the grid; positions are 0..1 on the whole axis
    double SnapX(double position) const { return gridX.Snap(position); }
    double SnapY(double position) const { return gridY.Snap(position); }
    bool HasGridX() const { return !gridX.lines.IsEmpty(); }
    bool HasGridY() const { return !gridY.lines.IsEmpty(); }
    // While painting: a text at the pointer. A fully transparent color means the style's.
    void SetMouseLabel(const OxString& text, OxColor color = {0, 0, 0, 0})
    {
        mouseLabel = text;
        mouseLabelColor = color;
    }

    void GetContentSize(int& width, int& height) override;
    void GetPreferredSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override { return AdaptBoth; }
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    void BuildHelp(OxXMLItem& item) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;

private:
    class Overlay;
    struct View { // of an axis; 0..1
        double start, end;
    };
    struct Grid {
        double Snap(double position) const;
        OxList<double> lines; // as last painted; none when the view is too narrow for them
    };
    struct SmoothPoint {
        double x, y;
    };
    enum class Drag { None, Zoom, Scroll };

    View GetViewX() const { return {zoomerX->GetStart(), zoomerX->GetStart() + zoomerX->GetPage()}; }
    View GetViewY() const { return {1 - zoomerY->GetStart() - zoomerY->GetPage(), 1 - zoomerY->GetStart()}; }
    SmoothPoint GetPlace(Point point) const; // 0..1 on the whole axes
    OxRectangle GetInsets() const;           // widths of what lies around the plot
    void PaintAxes(OxDrawer& drawer);
    void PaintAxis(OxDrawer& drawer, OxOrientation orientation);
    void PaintRightLabels(OxDrawer& drawer);
    OxAxisMarks Render(OxDrawer& drawer, const Axis& axis, const OxAxisRenderer* renderer,
                       OxOrientation orientation, const OxRectangle& strip, View view);
    void PaintGrid(OxDrawer& drawer, OxOrientation orientation, const OxAxisMarks& marks,
                   const OxAxisRenderer* renderer);
    void LabelPosition(OxDrawer& drawer);
    void DrawMouseLabel(OxDrawer& drawer, const OxRectangle& room);
    bool IsZoomableX() const { return zoomerX->Is(OxControlFlag::Visible); }
    bool IsZoomableY() const { return zoomerY->Is(OxControlFlag::Visible); }
    bool ProcessZoom(const OxSystemEvent& event, Point point);
    bool ProcessZoomKey(const OxSystemEvent& event);
    void ZoomAt(Point point, void (OxZoomer::*change)(double place, bool notify));
    void DragView(Point point);
    void ZoomToSelection();
    void OnZoom(OxOnNotifyParams*) { Invalidate(); }

    OxList<OxBorrowed<OxGraph>> graphs;
    OxList<OxBorrowed<Overlay>> overlays;
    OxZoomer *zoomerX, *zoomerY;
    OxRectangle plot{0, 0, -1, -1};
    Grid gridX, gridY;
    OxString mouseLabel;
    OxColor mouseLabelColor;
    Drag drag = Drag::None;
    SmoothPoint dragStart, dragEnd;
};
