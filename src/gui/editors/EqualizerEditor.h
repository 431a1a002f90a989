#pragma once

#include "gui/editors/EqBandGraph.h"
#include "gui/editors/EqShapeGraph.h"
#include "gui/editors/FrequencyAreasGraph.h"
#include "gui/graphs/AxisRenderer.h"
#include "gui/graphs/GraphEditor.h"

// Lets the user hear a narrow band under the mouse: with Shift, or by itself when the equalizer is set so.
class OxAutoListenGraph : public OxGraph {
public:
    explicit OxAutoListenGraph(OxEqualizerBase& equalizer) : equalizer(equalizer) {}

    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;
    bool ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse) override;

private:
    void ListenAt(OxGraphEditor& editor, Point mouse);

    OxEqualizerBase& equalizer;
};

// The bands of an equalizer over its response, with a window for the settings of a band.
class OxEqualizerEditor : public OxGraphEditor {
public:
    OxEqualizerEditor(OxControl* parent, OxEqualizerProcessor& equalizer,
                      int arrangement); // an OxEditorMode, for the windows of bands

private:
    void OnBandsChanged(OxOnNotifyParams*);
    void OnBandEdit(OxOnItemParams<int>*) { OnBandsChanged(nullptr); }
    void OnBandSettings(OxOnItemParams<int>* params);

    OxEqualizerProcessor& equalizer;
    const int arrangement;
    OxEqBandGraph bandGraph;
    OxAutoListenGraph listenGraph;
    OxEqShapeGraph shapeGraph;
    OxFrequencyAreasGraph areasGraph;
    OxAxisRendererFrequencyLog frequencies;
    OxAxisRendererVolumedBValues gains;
    OxOwnedPointer<OxControl> bandWindow; // that was opened last
};
