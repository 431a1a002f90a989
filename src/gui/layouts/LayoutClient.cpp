/*
 * Gives its row of controls the whole rectangle that is left, along one axis, and reports what
 * that row needs. Measuring counts the row's thickness as used and asks for its length as client
 * room.
 */
#include "gui/layouts/LayoutClient.h"

#include "gui/Control.h"

OxRectangle OxLayoutClient::Place(OxControl&, const OxRectangle& rectangle)
{
    int thickness = along == Y ? rectangle.GetWidth() : rectangle.GetHeight();
    PlaceRow(rectangle, along, AddUp(along, thickness, CurrentSizeComputer));
    // Last coordinates are inclusive, so this has zero width and height: layouts behind this one
    // get no room.
    return {0, 0, -1, -1};
}

void OxLayoutClient::ComputeSize(OxControl&, OxLayoutSizes& sizes, SizeComputer computer)
{
    // Without controls the sizes stay untouched; if all are hidden, only the trailing room is
    // cleared.
    if (controls.IsEmpty())
        return;
    Axis across = GetOther(along);
    if (!GetVisibleControls().IsEmpty()) {
        int thickness = GetThickness(across, computer);
        Sum sum = AddUp(along, thickness, computer);
        int length = GetMinimalLength(along, sum.fixed + sum.plastic, sum.ratio, computer);
        thickness += GetSpacing();
        sizes.used.*across += thickness;
        sizes.client.*across = std::max(0, sizes.client.*across - thickness);
        sizes.client.*along = std::max(sizes.client.*along, length);
    }
    sizes.trailingFirst = sizes.trailingLast = {};
}

int OxLayoutClient::GetAdaptFlags()
{
    int flags = 0;
    for (OxControl* control : GetVisibleControls())
        flags |= GetStretchFlags(*control);
    return flags;
}
