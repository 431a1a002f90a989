/*
 * Lets one row of controls fill the rest of a rectangle, side by side or one above the other. The
 * direction chosen at construction is kept as an axis, and the two structs at the end do no more
 * than fix that choice.
 */
#pragma once

#include "gui/layouts/LayoutSideBase.h"

// Fills all that is left with its controls.
class OxLayoutClient : public OxLayoutSideBase {
public:
    enum Direction { Horizontal, Vertical };

    OxLayoutClient(OxControl* control, Direction direction)
        : OxLayoutSideBase(control), along(direction == Vertical ? Y : X)
    {
    }

    OxRectangle Place(OxControl& control, const OxRectangle& rectangle) override;
    void ComputeSize(OxControl& control, OxLayoutSizes& sizes, SizeComputer computer) override;
    int GetAdaptFlags() override;

private:
    Axis along;
};

struct OxLayoutHorizontal : OxLayoutClient {
    explicit OxLayoutHorizontal(OxControl* control) : OxLayoutClient(control, Horizontal) {}
};

struct OxLayoutVertical : OxLayoutClient {
    explicit OxLayoutVertical(OxControl* control) : OxLayoutClient(control, Vertical) {}
};
