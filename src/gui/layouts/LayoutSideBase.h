#pragma once

#include "gui/layouts/Layout.h"

// Controls one behind the other: side by side along X, stacked along Y. Those with a layout ratio share what
// the others leave free.
class OxLayoutSideBase : public OxLayout {
public:
    using OxLayout::OxLayout;
    void LoadControlAttributes(OxControl& control, OxXMLItem& element) override;

protected:
    struct Sum {
        int fixed = 0;   // of controls that keep their length, and a spacing behind each control
        int plastic = 0; // of plastic controls with a ratio
        int ratio = 0;
    };

    int GetThickness(Axis across, SizeComputer computer) const; // 0 when nothing is visible
    // Gives plastic controls the length that they need at the thickness.
    Sum AddUp(Axis along, int thickness, SizeComputer computer) const;
    void PlaceRow(const OxRectangle& rectangle, Axis along, const Sum& sum) const;
    // The length at which every share is large enough.
    int GetMinimalLength(Axis along, int fixed, int ratioSum, SizeComputer computer) const;

private:
    static int GetRatio(const OxControl& control, Axis along);
};
