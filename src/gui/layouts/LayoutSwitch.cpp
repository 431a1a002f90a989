/*
 * Shows one control out of several in the same place. SetActiveControl decides which one by
 * visibility, and Place then works with the first visible control. ComputeSize and GetAdaptFlags
 * go through the hidden controls as well, so the result doesn't depend on which one is shown.
 */
#include "gui/layouts/LayoutSwitch.h"

#include "gui/Control.h"

void OxLayoutSwitch::SetActiveControl(OxControl* active, bool relayout)
{
    if (controls.IsEmpty())
        return;
    // Without an active control the parent comes from the first one, which the check above
    // guarantees to exist.
    OxControl* owner = active ? active->GetParent() : controls[0]->GetParent();
    {
        // The pause covers the whole series of visibility changes and must end before UpdateLayout
        // is called below.
        OxControl::LayoutPause pause(*owner);
        for (OxControl* control : controls)
            control->SetVisible(control == active);
    }
    if (relayout)
        owner->UpdateLayout();
}

OxRectangle OxLayoutSwitch::Place(OxControl&, const OxRectangle& rectangle)
{
    OxList<OxBorrowed<OxControl>> visible = GetVisibleControls();
    if (visible.IsEmpty())
        return rectangle;

    OxControl& control = *visible[0];
    Point first{rectangle.x1, rectangle.y1}, last{rectangle.x2, rectangle.y2}, cellLast = last;
    bool fills = true;
    for (Axis axis : {X, Y}) {
        // Along an axis with a ratio the control takes the whole rectangle; otherwise it keeps its
        // current length, cut off at the edge.
        if (control.layoutRatio.*axis)
            continue;
        fills = false;
        int end = first.*axis + GetCurrentLength(control, axis) - 1;
        cellLast.*axis = std::min(last.*axis, end);
        first.*axis = std::min(last.*axis, end + GetSpacing());
    }
    control.PlaceInCell({rectangle.x1, rectangle.y1, cellLast.x, cellLast.y});
    return fills ? OxRectangle{0, 0, -1, -1} : OxRectangle{first.x, first.y, last.x, last.y};
}

// Has room for each of them, so that switching changes no size.
void OxLayoutSwitch::ComputeSize(OxControl&, OxLayoutSizes& sizes, SizeComputer computer)
{
    int width = 0, height = 0;
    // The height comes first, because the width of plastic controls is computed from it.
    for (OxControl* control : controls)
        height = std::max(height, computer(*control).y);
    for (OxControl* control : controls)
        width = std::max(width, control->Is(OxControlFlag::Plastic) ? GetPlasticLength(*control, X, height)
                                                                    : computer(*control).x);
    sizes.client = {std::max(sizes.client.x, width), std::max(sizes.client.y, height)};
    sizes.trailingFirst = sizes.trailingLast = {};
}

int OxLayoutSwitch::GetAdaptFlags()
{
    int flags = 0;
    for (OxControl* control : controls)
        flags |= control->GetAdaptFlags();
    return flags;
}
