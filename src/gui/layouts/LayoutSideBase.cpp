/*
 * Places visible controls in a row along one axis and works out how much room they need. AddUp
 * splits the lengths into a fixed part, a plastic part and a sum of ratios; PlaceRow deals out the
 * space from such a Sum, and GetMinimalLength finds the length at which the shares suffice. The
 * axis is a parameter, so the same code serves rows and columns.
 */
#include "gui/layouts/LayoutSideBase.h"

#include "core/XMLItem.h"
#include "gui/Control.h"

void OxLayoutSideBase::LoadControlAttributes(OxControl& control, OxXMLItem& element)
{
    control.layoutSpace = element.GetInt32("space", control.layoutSpace);
}

int OxLayoutSideBase::GetThickness(Axis across, SizeComputer computer) const
{
    int thickness = 0;
    for (OxControl* control : GetVisibleControls())
        thickness = std::max(thickness, computer(*control).*across);
    return thickness;
}

OxLayoutSideBase::Sum OxLayoutSideBase::AddUp(Axis along, int thickness, SizeComputer computer) const
{
    Sum sum;
    int spacing = GetSpacing();
    for (OxControl* control : GetVisibleControls()) {
        int ratio = GetRatio(*control, along);
        if (control->Is(OxControlFlag::Plastic)) {
            int length = GetPlasticLength(*control, along, thickness);
            // The length includes the border on both sides, but the control's own size doesn't.
            control->size.*along = length - 2 * control->layoutBorder.*along;
            (ratio ? sum.plastic : sum.fixed) += length;
        } else if (!ratio) {
            sum.fixed += computer(*control).*along;
        }
        sum.ratio += ratio;
        sum.fixed += spacing + control->layoutSpace;
    }
    return sum;
}

void OxLayoutSideBase::PlaceRow(const OxRectangle& rectangle, Axis along, const Sum& sum) const
{
    Point first{rectangle.x1, rectangle.y1}, last{rectangle.x2, rectangle.y2};
    int spacing = GetSpacing();
    // AddUp counts a spacing behind the last control too, so one is given back here.
    int free = std::max(0, last.*along - first.*along + 1 - sum.fixed + spacing);
    int ratioSum = sum.ratio;
    for (OxControl* control : GetVisibleControls()) {
        int length = GetCurrentLength(*control, along);
        if (int ratio = GetRatio(*control, along)) {
            // Divides what is left by the ratios that are left, so rounding loses no pixel: 100
            // among three ratios of 1 gives 33, 33 and 34. The sum must come from the same visible
            // controls and axis.
            length = free * ratio / ratioSum;
            free -= length;
            ratioSum -= ratio;
        }
        last.*along = first.*along + length - 1;
        control->PlaceInCell({first.x, first.y, last.x, last.y});
        first.*along += length + control->layoutSpace + spacing;
    }
}

int OxLayoutSideBase::GetMinimalLength(Axis along, int fixed, int ratioSum, SizeComputer computer) const
{
    int shared = 0;
    for (OxControl* control : GetVisibleControls()) {
        int ratio = GetRatio(*control, along);
        // With ratios 1 and 3 and needs of 30 and 60, the shares ask for 120 and 80 in total; the
        // larger one counts.
        if (ratio && !control->Is(OxControlFlag::Plastic))
            shared = std::max(shared, ratioSum * computer(*control).*along / ratio);
    }
    return std::max(0, fixed + shared - GetSpacing());
}

// Collapsed controls are as high as their caption, whatever there is.
int OxLayoutSideBase::GetRatio(const OxControl& control, Axis along)
{
    return along == Y && control.Is(OxControlFlag::Collapsed) ? 0 : control.layoutRatio.*along;
}
