#include "gui/editors/EqShapeGraph.h"

#include "dsp/FilterResponse.h"
#include "gui/graphs/GraphEditor.h"

#include <algorithm>

void OxEqShapeGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    equalizer.DesignStages(stages);
    OxClipRestorer clip(drawer, editor.GetPlot());
    OxGraphScale scaleX = GetScaleX(editor), scaleY = GetScaleY(editor);
    OxColor color = GetColor(drawer);
    int base = (int)scaleY.ToPixel(0);
    OxList<OxDrawer::SmoothPoint> curve;
    for (int x = editor.GetPlot().x1; x <= editor.GetPlot().x2; x++) {
        OxFilterResponse response(std::pow(10, scaleX.ToValue(x)), equalizer.GetSampleRate());
        response.Add(stages.bands, stages.bandCount);
        response.Add(stages.highPass.filters, stages.highPass.stageCount);
        response.Add(stages.lowPass.filters, stages.lowPass.stageCount);
        double y = scaleY.ToPixel(
            std::clamp(response.GetDecibels(), -OxEqualizerBase::MaxGain, OxEqualizerBase::MaxGain));
        curve.Add({x + 0.5, y + 0.5});
        drawer.FillRectangle({x, std::min(base, (int)y), x, std::max(base, (int)y)}, color.GetFaded(100),
                             OxColorOp::Alphablend);
    }
    drawer.PolyLineAntialiased(curve, color, OxColorOp::Alphablend);
}
