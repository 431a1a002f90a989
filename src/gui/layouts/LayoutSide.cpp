/*
 * Cuts a strip for its controls off one side of a rectangle and returns the rest, or reports how
 * much that strip needs. Both ways first let a lone plastic control set its own thickness, then
 * measure the strip.
 */
#include "gui/layouts/LayoutSide.h"

#include "gui/Control.h"

OxRectangle OxLayoutSide::Place(OxControl&, const OxRectangle& rectangle)
{
    Axis along = GetOther(across);
    Point first{rectangle.x1, rectangle.y1}, last{rectangle.x2, rectangle.y2};
    // Must come before the thickness is measured, since it changes the control's minimalSize.
    FitSinglePlastic(last.*along - first.*along + 1);
    int thickness = GetThickness(across, CurrentSizeComputer);
    if (thickness <= 0)
        return rectangle;

    // On the right of 0 to 99, a thickness of 20 and a spacing of 4 give a strip from 80 to 99 and
    // leave 0 to 75.
    Point stripFirst = first, stripLast = last;
    if (isLast) {
        stripFirst.*across = last.*across - thickness + 1;
        last.*across -= thickness + GetSpacing();
    } else {
        stripLast.*across = first.*across + thickness - 1;
        first.*across += thickness + GetSpacing();
    }
    PlaceRow({stripFirst.x, stripFirst.y, stripLast.x, stripLast.y}, along,
             AddUp(along, thickness, CurrentSizeComputer));
    return {first.x, first.y, last.x, last.y};
}

void OxLayoutSide::ComputeSize(OxControl& control, OxLayoutSizes& sizes, SizeComputer computer)
{
    // No rectangle is known yet, so the minimal client size stands in for the length.
    if (computer == MinimalSizeComputer)
        FitSinglePlastic(across == Y ? control.ScaleX(control.minimalClientSize.x)
                                     : control.ScaleY(control.minimalClientSize.y));
    Axis along = GetOther(across);
    int thickness = GetThickness(across, computer);
    if (thickness <= 0)
        return;
    Sum sum = AddUp(along, thickness, computer);
    int length = GetMinimalLength(along, sum.fixed, sum.ratio, computer);

    int& client = sizes.client.*across;
    int spacing = GetSpacing();
    sizes.used.*across += thickness + spacing;
    client -= thickness + spacing;
    Point& trailing = isLast ? sizes.trailingLast : sizes.trailingFirst;
    // Taken before the client is cut off at 0: it is the part of the spacing that the client could
    // not cover.
    trailing.*across = std::max(0, std::min(-client, spacing));
    sizes.trailingFirst.*along = sizes.trailingLast.*along = 0;
    client = std::max(0, client);
    sizes.client.*along = std::max(sizes.client.*along, length);
}

int OxLayoutSide::GetAdaptFlags()
{
    int flags = 0;
    for (OxControl* control : GetVisibleControls())
        flags |= GetStretchFlags(*control);
    // The thickness follows from the controls, so only more length is of use to them.
    return flags & (across == Y ? OxControl::AdaptX : OxControl::AdaptY);
}

// A plastic control that has the strip to itself makes it as thick as it needs at that length.
void OxLayoutSide::FitSinglePlastic(int length)
{
    if (controls.GetCount() != 1)
        return;
    OxControl& control = *controls[0];
    // The length includes both borders and minimalSize doesn't: 30 with a border of 3 is stored as
    // 24.
    if (IsVisible(control) && control.Is(OxControlFlag::Plastic))
        control.minimalSize.*across =
            GetPlasticLength(control, across, length) - 2 * control.layoutBorder.*across;
}
