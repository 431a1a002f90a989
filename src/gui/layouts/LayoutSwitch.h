#pragma once

#include "gui/layouts/Layout.h"

// Holds several controls of which one is shown at a time.
class OxLayoutSwitch : public OxLayout {
public:
    using OxLayout::OxLayout;

    void SetActiveControl(OxControl* active, bool relayout = true); // null hides all

    OxRectangle Place(OxControl& control, const OxRectangle& rectangle) override;
    void ComputeSize(OxControl& control, OxLayoutSizes& sizes, SizeComputer computer) override;
    int GetAdaptFlags() override;
};
