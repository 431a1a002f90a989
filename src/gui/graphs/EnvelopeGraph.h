#pragma once

#include "core/OwnedPointer.h"
#include "gui/graphs/AxisRenderer.h"
#include "gui/graphs/EnvelopeHandles.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/graphs/StepSequencerEditor.h"
#include "shapes/EnvelopePresetBase.h"

#include <climits>

// Shows an envelope and lets the user edit it: by its points and handles, or by drawing.
class OxEnvelopeGraph : public OxGraph, public OxEnvelopePresetBase {
public:
    ~OxEnvelopeGraph() override;

    // Null shows an empty one. The lock guards it against other threads. The graph deletes one that it owns.
    void SetEnvelope(OxEnvelope* newEnvelope, OxSynchronizer* newLock = nullptr, bool isOwned = false);

    OxEnvelope& GetEnvelope() override { return *envelope; }
    OxSynchronizer* GetLock() override { return lock; }
    void OnPresetLoaded() override { OnChange.Post({nullptr, this}); }
    bool GetPresetContent(OxXMLItem& preset, OxContentDataRef& content, OxControl* window); // its curve

    Ranges GetRanges() const override
    {
        return {envelope->MinX, envelope->MaxX, envelope->MinY, envelope->MaxY};
    }
    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;
    bool ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse) override;
    int GetCursor(OxGraphEditor& editor, Point mouse) override;
    const OxAxisRenderer* GetGrid(OxOrientation axis) override;
    void BuildHelp(OxXMLItem& item) override;

    // For the menu
    void AddPoint(OxGraphEditor& editor, Point mouse, int direction = 0); // of a stroke: keeps lines simple
    void Changed(OxGraphEditor& editor);                                  // shows and tells it
    void ShowStepSequencer(OxGraphEditor& editor);                        // whose steps become the envelope

    OxOnNotify OnChange; // posted after each change by the user

    bool isLive = true; // else a drag or a stroke is told when it ends
    bool isFilled = true;
    double fillBaseline = 0; // where the filled area begins
    int minPoints = 0;       // double-clicks leave as many
    int maxPoints = INT_MAX;
    OxString (*pointTextCallback)(const OxEnvelopePoint& point) = nullptr; // while it is dragged

private:
    using Handle = OxEnvelopeHandles::Handle;
    using SmoothPoint = OxDrawer::SmoothPoint;

    // Painting
    OxEnvelopeHandles GetHandles(const OxEnvelope& shown, const OxGraphEditor& editor) const;
    void PaintCurve(OxGraphEditor& editor, OxDrawer& drawer);
    void PaintHandles(OxGraphEditor& editor, OxDrawer& drawer);
    void PaintDrag(OxGraphEditor& editor, OxDrawer& drawer);
    bool IsInBand(const OxEnvelopePoint& point) const;

    // Input, with the envelope locked
    bool Press(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse);
    bool Drag(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse);
    bool Release(OxGraphEditor& editor, const OxSystemEvent& event);
    bool DoubleClick(OxGraphEditor& editor, Point mouse);
    bool TurnWheel(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse);
    bool PressKey(OxGraphEditor& editor, const OxSystemEvent& event);
    void MovePoints(OxGraphEditor& editor, bool fine, Point mouse);
    void MoveLine(OxGraphEditor& editor, bool fine, Point mouse);
    void MoveCurvature(OxGraphEditor& editor, Point mouse);
    void MoveSmoothing(OxGraphEditor& editor, Point mouse);
    void Draw(OxGraphEditor& editor, Point mouse);
    void Erase(OxGraphEditor& editor, Point mouse);
    SmoothPoint GetSnapped(OxGraphEditor& editor, Point mouse) const; // on the grid, where that is wanted
    void ClampPoints(int& tracked);                                   // the index follows its point
    void Tell();
    void ShowMenu(OxGraphEditor& editor, Point mouse);

    OxOwnedPointer<OxEnvelope> envelope{new OxEnvelope};
    OxSynchronizer* lock = nullptr;

    OxAxisRendererIntegers gridX{1, 10, 1}, gridY{1, 10, 1}; // that the user has chosen
    OxEnvelope painted;                                      // copy, so that nobody waits for the painting
    OxEnvelopeComputer computer;

    bool isDragging = false;
    bool hasUntold = false; // changes since the button was pressed
    Handle dragged;         // none: a band that selects
    Point lastMouse;
    SmoothPoint bandStart, bandEnd;

    void OnStepSequencerClosed(OxOnNotifyParams*);

    OxOwnedPointer<OxControl> menu;
    OxStepSequencerEditor::Steps steps; // for the next time
    bool hasSteps = false;
    OxOwnedPointer<OxStepSequencerEditor> stepSequencer;
    OxGraphEditor* stepSequencerOwner = nullptr;
};
