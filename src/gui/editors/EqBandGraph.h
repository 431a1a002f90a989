#pragma once

#include "dsp/equalizer/EqualizerBase.h"
#include "gui/graphs/Graph.h"

#include <functional>

// The bands of an equalizer as points that the user drags. The bar at a point is as wide as its band.
class OxEqBandGraph : public OxGraph {
public:
    explicit OxEqBandGraph(OxEqualizerBase& equalizer) : equalizer(equalizer) {}
    ~OxEqBandGraph() override { EndDrag(); }

    Ranges GetRanges() const override;
    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;
    bool ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse) override;
    int GetCursor(OxGraphEditor& editor, Point mouse) override;
    void BuildHelp(OxXMLItem& item) override;

    std::function<OxString(int band)> pointText; // beside a dragged point; none: frequency and gain
    bool immediateReporting = true;              // OnEdit comes with each step of a drag, else at its end

    OxEvent<OxOnItemParams<int>> OnEdit;     // a band was changed
    OxEvent<OxOnItemParams<int>> OnSettings; // the user wants to see those of a band

private:
    static constexpr int None = -1;

    struct Grip { // a part of a band that can be dragged
        enum Part { Center, LeftEnd, RightEnd };

        bool operator==(const Grip&) const = default;
        explicit operator bool() const { return band != None; }

        int band = None;
        Part part = Center;
    };

    Point GetPlace(const OxGraphEditor& editor, const OxEqualizerBase::BandPoint& band) const;
    Grip FindGrip(const OxGraphEditor& editor, Point mouse) const;
    void Drag(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse);
    void EndDrag();
    void Toggle(OxGraphEditor& editor, Point mouse);
    void EnableBandAt(OxGraphEditor& editor, Point mouse);
    void Changed(OxGraphEditor& editor, int band);
    void PaintBand(OxGraphEditor& editor, OxDrawer& drawer, int index);

    OxEqualizerBase& equalizer;
    Grip dragged, pressed; // by the left and the right button
    Point lastMouse;
    bool isEditPending = false; // is told when the drag ends
};
