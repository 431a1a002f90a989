#pragma once

#include "gui/Control.h"
#include "shapes/SignalGenerator.h"

// Shows one period of a generator's wave. With a phase, which the owner gives it, the mouse moves the wave to
// the sides; OnNotify tells of that, and the owner rebuilds the wave.
class OxSignalGeneratorViewer : public OxControl {
public:
    OxSignalGeneratorViewer(OxControl* parent, const OxString& id, const OxSignalGenerator& generator);

    OxRelaxed<double>* phase = nullptr; // -1..1; not owned
    OxOnNotify OnEditBegin, OnEditEnd;  // of a drag

    void GetContentSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override { return AdaptBoth; }
    void Paint(OxDrawer& drawer) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;

private:
    void Drag(Point point);
    void SetPhase(double newPhase);

    const OxSignalGenerator& generator;
    bool isDragging = false;
    Point anchor; // where the mouse is held while it drags
};
