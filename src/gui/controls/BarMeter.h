#pragma once

#include "gui/Control.h"
#include "gui/layouts/LayoutSide.h"
#include "values/ValueBinding.h"

#include <cmath>

class OxButton;

// Row of lamps along its longer side, on which coloured ranges show levels. A click on its caption notifies.
class OxBarMeter : public OxControl {
public:
    struct Range {
        OxValueBinding<double> from{}, to{}; // variables of the owner's are read at each painting
        OxStdColor color = OxStdColor::Shape;
        OxStdColor highColor = OxStdColor::Red; // from the threshold on
        double threshold = HUGE_VAL;
        OxColor ownColor{0, 0, 0, 0}, ownHighColor{0, 0, 0, 0}; // in place of the style's, unless transparent
        bool enabled = true;
    };

    OxBarMeter(OxControl* parent, const OxString& id, double min = 0, double max = 1);

    // The length is its width, or at the top or bottom its height, unscaled.
    OxButton* AddCaption(OxLayoutSide::Direction side, int length, OxStdFont captionFont = OxStdFont::Normal);

    void GetContentSize(int& width, int& height) override { width = height = 10; }
    uint8_t GetAdaptFlags() override { return AdaptBoth; }
    void Paint(OxDrawer& drawer) override;

    OxList<Range> ranges; // drawn one over the other; repaint the meter after changes
    int pitch = 2;        // a lamp and the gap of a pixel behind it, unscaled; larger ones are shaded

private:
    void DrawLamps(OxDrawer& drawer, double from, double to, OxColor color);
    void DrawLamp(OxDrawer& drawer, const OxRectangle& lamp, OxColor color, bool isHorizontal) const;
    void OnCaptionClick(OxOnClickParams*) { PostNotify(); }

    double min, max;
};
