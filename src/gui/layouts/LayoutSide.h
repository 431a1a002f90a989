#pragma once

#include "gui/layouts/LayoutSideBase.h"

// Docks a strip of controls to one side of what it is given.
class OxLayoutSide : public OxLayoutSideBase {
public:
    enum Direction { Left, Top, Right, Bottom };

    OxLayoutSide(OxControl* control, Direction direction)
        : OxLayoutSideBase(control), isLast(direction >= Right), across(direction % 2 ? Y : X)
    {
    }

    OxRectangle Place(OxControl& control, const OxRectangle& rectangle) override;
    void ComputeSize(OxControl& control, OxLayoutSizes& sizes, SizeComputer computer) override;
    int GetAdaptFlags() override;

private:
    void FitSinglePlastic(int length);

    bool isLast; // on the right or at the bottom
    Axis across; // from the side inwards
};

struct OxLayoutLeft : OxLayoutSide {
    explicit OxLayoutLeft(OxControl* control) : OxLayoutSide(control, Left) {}
};

struct OxLayoutTop : OxLayoutSide {
    explicit OxLayoutTop(OxControl* control) : OxLayoutSide(control, Top) {}
};

struct OxLayoutRight : OxLayoutSide {
    explicit OxLayoutRight(OxControl* control) : OxLayoutSide(control, Right) {}
};

struct OxLayoutBottom : OxLayoutSide {
    explicit OxLayoutBottom(OxControl* control) : OxLayoutSide(control, Bottom) {}
};
