#pragma once

#include "gui/Control.h"

class OxAxisRenderer;

// Scale beside a meter or a graph, along its longer side.
class OxStaticAxis : public OxControl {
public:
    OxStaticAxis(OxControl* parent, const OxString& id, const OxAxisRenderer* renderer); // not taken

    void Paint(OxDrawer& drawer) override;

    int labelGap = 10; // least room between labels
    bool hasTicks = true;
    bool ticksAtStart = false; // at the left or top instead of the right or bottom
    int tickLength = 2;

private:
    const OxAxisRenderer* renderer;
};
