/*
 * Draws the total response of an equalizer as a curve, an area filled from a baseline, or both.
 * Each paint designs the filter stages afresh and evaluates them once per pixel column, so the
 * picture follows the equalizer without being told of changes, but needs a repaint to show them.
 */
#include "gui/editors/EqShapeGraph.h"

#include "dsp/FilterResponse.h"
#include "gui/graphs/GraphEditor.h"

#include <algorithm>

OxGraph::Ranges OxEqShapeGraph::GetRanges() const
{
    // Must not be negative, as it also serves as both limits of the clamp in Paint.
    double range = displayRange.Get();
    return {EqRanges.minX, EqRanges.maxX, -range, range};
}

void OxEqShapeGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    equalizer.DesignStages(stages);
    OxClipRestorer clip(drawer, editor.GetPlot());
    OxGraphScale scaleX = GetScaleX(editor), scaleY = GetScaleY(editor);
    OxColor color = GetColor(drawer);
    int base = (int)scaleY.ToPixel(baseline);
    double range = displayRange.Get();
    OxList<OxDrawer::SmoothPoint> curve;
    for (int x = editor.GetPlot().x1; x <= editor.GetPlot().x2; x++) {
        // The axis holds powers of ten, e.g. 2 for 100 Hz. The bands and both edge filters are
        // then added into one response.
        OxFilterResponse response(std::pow(10, scaleX.ToValue(x)), equalizer.GetSampleRate());
        response.Add(stages.bands, stages.bandCount);
        response.Add(stages.highPass.filters, stages.highPass.stageCount);
        response.Add(stages.lowPass.filters, stages.lowPass.stageCount);
        double y = scaleY.ToPixel(std::clamp(response.GetDecibels(), -range, range));
        curve.Add({x + 0.5, y + 0.5});
        // The curve may lie on either side of the baseline, hence the min and max. This is done
        // within the loop, so the area appears even without the line.
        if (fill)
            drawer.FillRectangle({x, std::min(base, (int)y), x, std::max(base, (int)y)},
                                 color.GetFaded(fillAlpha), OxColorOp::Alphablend);
    }
    if (!drawLine)
        return;
    drawer.PolyLineAntialiased(curve, color, OxColorOp::Alphablend);
    if (!bold)
        return;
    // The shifts add up, as the points themselves are moved: the copies lie at (0, 1), (-1, 0) and
    // (1, 0) from the first line.
    for (auto [x, y] : {std::pair{0, 1}, {-1, -1}, {2, 0}}) { // one lower, then one to either side
        for (OxDrawer::SmoothPoint& point : curve) {
            point.x += x;
            point.y += y;
        }
        drawer.PolyLineAntialiased(curve, color, OxColorOp::Alphablend);
    }
}
