/*
 * Fills a sheet with graph editors and meters in four columns. AddColumns hands each fill function
 * a panel of its own, and AddEditor stacks the editors in it. The editors receive addresses of
 * graphs, axis renderers and sample data, which are therefore static, while editors and meters are
 * created with the panel as parent. Some of this data is shared: two lines read the same position,
 * and one set of bars appears in two editors.
 */
#include "Sheets.h"

#include "dsp/audiofiles/AudioSample.h"
#include "gui/Panel.h"
#include "gui/graphs/AudioImageGraph.h"
#include "gui/graphs/BarGraph.h"
#include "gui/graphs/EnvelopeGraph.h"
#include "gui/graphs/PeakMeter.h"
#include "gui/graphs/PositionGraph.h"
#include "gui/layouts/LayoutClient.h"

#include <cmath>

namespace {
// Graphs outlive their editors.
double position = 0.3, frequency = 3;

// SetValue writes into the array that GetValue reads, so an edit stays. An index must lie below
// GetCount(), which follows the size of the array: 8 here.
struct Bars : OxBarGraph {
    int GetCount() const override { return (int)std::size(values); }
    double GetValue(int index) const override { return values[index]; }
    void SetValue(int index, double value) override { values[index] = value; }
    double values[8] = {0.9, 0.5, 0.7, 0.2, 0.4, 0.6, 0.3, 0.8};
};

// The first call for a panel creates the vertical layout, and later calls add to the panel's last
// layout. A fill function that appends another layout in between would send the following editors
// there.
OxGraphEditor& AddEditor(OxPanel& panel, const char* caption) // below the others
{
    if (panel.layouts.IsEmpty())
        new OxLayoutVertical(&panel);
    auto* editor = new OxGraphEditor(&panel, caption);
    editor->SetCaption(caption, OxCaptionType::Small);
    editor->minimalClientSize = {240, 120};
    panel.layouts.GetLast()->Add(editor);
    return *editor;
}

void FillAxes(OxPanel& panel)
{
    AddEditor(panel, "Plain");

    auto& right = AddEditor(panel, "Right axis, zoom to the sides");
    static OxAxisRendererVolumedBValues levels(-24, 24, 12, true);
    right.axisRight.hasLabels = true;
    right.axisRight.renderer = &levels;
    right.axisX.labelDistance = 90;
    right.axisX.parts = 3;
    // Zooming is allowed along x and not along y, and this is settled before the first zoom below.
    right.SetZoomable(true, false);
    right.ZoomInAt({100, 50});

    auto& pointer = AddEditor(panel, "Position at the pointer");
    pointer.axisX.hasLabels = pointer.axisY.hasLabels = false;
    pointer.showsPosition = true;
    // Captures nothing, so the editor may call it long after FillAxes has returned.
    pointer.formatPoint = [](const OxGraphEditor& editor, double x, double y) {
        return OxString("At ") + OxGraphEditor::FormatPointDefault(editor, x, y);
    };
}

void FillLayers(OxPanel& panel)
{
    static Bars bars;
    // Both lines get the address of the same variable, so a new position holds for both of them.
    static OxPositionGraph onTop(&position), overlay(&position);
    static OxLineGraphVerticalLogFrequency line(&frequency);
    // The limits are given as logarithms: about 1.3 for 20 Hz and 4.3 for 20000 Hz, which makes
    // three decades.
    static OxAxisRendererFrequencyLog frequencies(std::log10(20), std::log10(20000));
    // The cast gives the braced list a single element type, without which the loop would not
    // compile.
    for (OxPositionGraph* graph : {&onTop, &overlay, (OxPositionGraph*)&line})
        graph->colorIndex = OxStdColor::Red;

    auto& below = AddEditor(panel, "Line on top, though added last");
    below.AddGraph(&bars);
    below.AddGraph(&onTop);
    onTop.isOnTop = onTop.isHighlighted = true;

    auto& alone = AddEditor(panel, "Line that is painted alone");
    overlay.isOverlay = true;
    alone.AddGraph(&overlay);
    alone.AddGraph(&bars);

    auto& sound = AddEditor(panel, "Line at a frequency");
    sound.AddGraph(&line);
    sound.axisX.renderer = &frequencies;
    sound.axisX.format = GraphAxisFrequencyLogText;
}

void FillEnvelopes(OxPanel& panel)
{
    static OxEnvelopeGraph limited, plain;
    // Each call makes a new envelope, so the two graphs share no points. The point inserted at
    // index 1 lies between the two end points.
    auto makeEnvelope = [] {
        auto* envelope = new OxEnvelope;
        envelope->AddEndPoints(0, 1);
        envelope->Points.Insert(1, {0.3, 0.8});
        return envelope;
    };
    limited.SetEnvelope(makeEnvelope(), nullptr, true);
    // The envelope starts with three points, the least allowed here, so there is room for one
    // more.
    limited.minPoints = 3;
    limited.maxPoints = 4;
    limited.isFilled = limited.isLive = false;
    limited.pointTextCallback = [](const OxEnvelopePoint& point) { return FormatPercent(point.y); };
    AddEditor(panel, "Line of three or four points").AddGraph(&limited);
    plain.SetEnvelope(makeEnvelope(), nullptr, true);
    AddEditor(panel, "Filled").AddGraph(&plain);

    static OxAudioSample sample;
    static OxAudioImageGraph wave;
    static OxBitmap bitmap;
    sample.Prepare(1, 44100, 1000, true);
    // A sine that fades out: one period takes about 126 samples, and the factor falls from 1 at
    // the first sample to 0.001 at sample 999.
    for (int i = 0; i < sample.Length; i++)
        sample.Channels[0][i] = std::sin(i * 0.05f) * (1 - i * 0.001f);
    wave.SetSource(&sample, &bitmap);
    wave.bitmapAlpha = 100;
    AddEditor(panel, "Faint sample").AddGraph(&wave);
}

void FillMeters(OxPanel& panel)
{
    auto* row = new OxLayoutHorizontal(&panel);
    auto* together = new OxPeakMeter(&panel, "together");
    together->CreateAxisdB(false, false);
    together->CreatePeakMeter(OxLevelMeters::Input, "Peak");
    together->CreateGainReductionMeter("Gain", 0, OxStdColor::Red);
    auto* logarithmic = new OxPeakMeter(&panel, "logarithmic");
    // The range of -20 matches the lowest value of the axis below; change both together.
    logarithmic->CreateGainReductionMeter("Gain", -20);
    logarithmic->CreateAxisdBLogarithmic({.lowest = -20, .highest = 0, .hasUnit = false, .atRight = true});
    for (OxPeakMeter* meters : {together, logarithmic}) {
        row->Add(meters);
        // Channels and sample rate are set before the first peak is fed. As an amplitude, 0.5 is
        // about -6 dB, well inside an axis from -20 to 0.
        meters->SetProcessing(2, 44100);
        for (int meter : {OxLevelMeters::Input, OxLevelMeters::GainReduction})
            meters->FeedPeak(meter, 0, 0.5, 64);
    }
}
} // namespace

void FillGraphs(OxPanel& sheet)
{
    AddColumns(
        sheet,
        {{"Axes", FillAxes}, {"Layers", FillLayers}, {"Contents", FillEnvelopes}, {"Meters", FillMeters}});
}
