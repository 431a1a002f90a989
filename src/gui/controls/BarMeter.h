#pragma once

#include "gui/Control.h"

#include <cmath>

// Row of lamps along its longer side, on which coloured ranges show levels.
class OxBarMeter : public OxControl {
public:
    struct Range {
        double from = 0, to = 0;
        OxStdColor color = OxStdColor::Shape;
        OxStdColor highColor = OxStdColor::Red; // from the threshold on
        double threshold = HUGE_VAL;
    };

    OxBarMeter(OxControl* parent, const OxString& id, double min = 0, double max = 1);

    void GetContentSize(int& width, int& height) override { width = height = 10; }
    uint8_t GetAdaptFlags() override { return AdaptBoth; }
    void Paint(OxDrawer& drawer) override;

    OxList<Range> ranges; // drawn one over the other; repaint the meter after changes

private:
    void DrawLamps(OxDrawer& drawer, double from, double to, OxColor color);

    double min, max;
};
