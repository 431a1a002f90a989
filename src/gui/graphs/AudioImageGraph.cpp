#include "gui/graphs/AudioImageGraph.h"

#include "dsp/audiofiles/AudioSample.h"
#include "gui/graphs/GraphEditor.h"

#include <algorithm>

void OxAudioImageGraph::SetSource(const OxAudioSample* newSample)
{
    sample = newSample;
    view = {};
}

void OxAudioImageGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    if (!sample || sample->Length == 0)
        return;
    const OxRectangle& plot = editor.GetPlot();
    OxClipRestorer clip(drawer, plot);
    OxGraphScale x = editor.GetScaleX(0, sample->Length - 1), y = GetScaleY(editor);
    View shown = {x.from, 1 / x.pixelsPerUnit, plot.GetWidth()};
    bool isDetailed = shown.framesPerPixel <= 1;
    if (!isDetailed && shown != view) {
        view = shown;
        Measure();
    }
    for (int channel = 0; channel < sample->ChannelCount; channel++) {
        OxColor color = sample->ChannelCount == 1
                            ? GetColor(drawer)
                            : drawer.GetColor(channel % 2 ? OxStdColor::Red : OxStdColor::Blue).GetFaded(150);
        if (isDetailed) {
            PaintFrames(drawer, sample->Channels[channel], x, y, color);
            continue;
        }
        const Span* span = &spans[channel * view.width];
        for (int column = plot.x1; column <= plot.x2; column++, span++)
            drawer.FillRectangle(
                {column, (int)y.ToPixel(span->highest), column, (int)y.ToPixel(span->lowest)}, color,
                OxColorOp::Alphablend);
    }
}

// Each span reaches the one before it, so that the trace has no gaps.
void OxAudioImageGraph::Measure()
{
    spans.Reset();
    for (int channel = 0; channel < sample->ChannelCount; channel++) {
        const float* frames = sample->Channels[channel];
        auto getFrame = [&](int column) {
            return std::clamp((int)(view.first + column * view.framesPerPixel), 0, sample->Length - 1);
        };
        for (int column = 0; column < view.width; column++) {
            int first = getFrame(column), last = getFrame(column + 1);
            auto [lowest, highest] = std::minmax_element(frames + first, frames + last + 1);
            spans.Add({std::clamp(*lowest, -1.0f, 1.0f), std::clamp(*highest, -1.0f, 1.0f)});
        }
    }
}

void OxAudioImageGraph::PaintFrames(OxDrawer& drawer, const float* frames, const OxGraphScale& x,
                                    const OxGraphScale& y, OxColor color) const
{
    OxRectangle area = drawer.GetClipRectangle();
    int first = std::max((int)x.ToValue(area.x1), 0);
    int last = std::min((int)x.ToValue(area.x2) + 1, sample->Length - 1);
    OxList<OxDrawer::SmoothPoint> line;
    for (int i = first; i <= last; i++)
        line.Add({x.ToPixel(i), y.ToPixel(frames[i])});
    drawer.PolyLineAntialiased(line, color, OxColorOp::Alphablend);
}
