#pragma once

#include "gui/layouts/LayoutClient.h"

// Frames what it is given: a control in each corner and a strip of controls at each side, as around the
// contents of a scroller.
class OxLayoutCorner : public OxLayout {
public:
    enum Corner { TopLeft, TopRight, BottomLeft, BottomRight, CornerCount };

    explicit OxLayoutCorner(OxControl* control) : OxLayout(control) {}

    void SetCorner(Corner corner, OxControl* control); // takes the place of the one that is there

    void LoadControlAttributes(OxControl& control, OxXMLItem& element) override;
    void Remove(OxControl* control) override;
    void AddFromXml(OxControl* /*control*/) override {} // its attributes tell where it goes
    OxRectangle Place(OxControl& control, const OxRectangle& rectangle) override;
    void ComputeSize(OxControl& control, OxLayoutSizes& sizes, SizeComputer computer) override;
    int GetAdaptFlags() override;

    OxLayoutVertical leftStrip{nullptr}, rightStrip{nullptr};
    OxLayoutHorizontal topStrip{nullptr}, bottomStrip{nullptr};

private:
    struct Margins {
        Point first, last; // thickness at the left and top, and at the right and bottom
        Point inner;       // length that the strips need
    };
    Margins GetMargins(OxControl& control);
    int GetGap(OxControl& control) const; // around what is framed

    OxControl* corners[CornerCount] = {};
};
