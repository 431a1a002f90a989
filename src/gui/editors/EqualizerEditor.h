#pragma once

#include "gui/editors/EqBandGraph.h"
#include "gui/editors/EqShapeGraph.h"
#include "gui/editors/FrequencyAreasGraph.h"
#include "gui/graphs/AxisRenderer.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/graphs/PositionGraph.h"

class OxButton;
class OxControlValue;
class OxListBox;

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
    // An owner's controls for one band, which follow it. Each may be missing; all live as long as the editor.
    struct BandControls {
        OxButton* enabled = nullptr; // a switch
        OxButton* gain = nullptr;    // switched while the type of the band has a gain
        OxControlValue* q = nullptr;
        OxListBox* list = nullptr; // whose item with the band's index gets a picture of the type
    };

    OxEqualizerEditor(OxControl* parent, OxEqualizerProcessor& equalizer,
                      int arrangement); // an OxEditorMode, for the windows of bands
    ~OxEqualizerEditor() override { equalizer.Edited.End(); }

    void OpenBandWindow(int band);

    void AddEdges(); // as lines that the user can drag; none for an edge that isn't bound
    void SetBandControls(int band, const BandControls& controls);
    void ConnectValue(OxControlValue& control); // another one that edits the equalizer

    OxEqBandGraph bandGraph;
    OxEqShapeGraph shapeGraph;

private:
    void RefreshBandControl(int index);
    void OnEditBegin(OxOnNotifyParams*) { equalizer.Edited.Begin(); }
    void OnEdit(OxOnNotifyParams*);
    void OnEditEnd(OxOnNotifyParams*) { equalizer.Edited.End(); }
    void OnBandsChanged(OxOnNotifyParams*);
    void OnBandEdit(OxOnItemParams<int>*) { OnBandsChanged(nullptr); }
    void OnBandSettings(OxOnItemParams<int>* params) { OpenBandWindow(params->item); }

    OxEqualizerProcessor& equalizer;
    const int arrangement;
    OxAutoListenGraph listenGraph;
    OxFrequencyAreasGraph areasGraph;
    OxAxisRendererFrequencyLog frequencies;
    OxAxisRendererVolumedBValues gains;
    OxList<OxLineGraphVerticalLogFrequency*> edges;
    OxOwnedPointer<OxControl> bandWindow; // that was opened last
    BandControls bandControls[OxEqualizerBase::BandCount];
    OxControlList values; // of the owner
};
