/*
 * Keeps the list of controls that a layout arranges, and measures them for it. Add and Remove
 * change the list together with the control's flag and its owning layout, so these three have to
 * agree. Lengths and sizes include the control's border on both sides.
 */
#include "gui/layouts/Layout.h"

#include "core/XMLItem.h"
#include "gui/Control.h"
#include "gui/styles/Style.h"

OxLayout::Point OxLayout::CurrentSizeComputer(OxControl& control)
{
    Point size = control.Is(OxControlFlag::Plastic) ? control.minimalSize : control.GetCurrentSize();
    return size + control.layoutBorder + control.layoutBorder;
}

OxLayout::Point OxLayout::MinimalSizeComputer(OxControl& control)
{
    // Along an axis without a ratio, a control that isn't plastic keeps at least its current size.
    // With a minimum of 50, a current width of 80 and a border of 4, this gives 88, but 58 if it
    // has a ratio.
    Point size = control.minimalSize;
    if (!control.Is(OxControlFlag::Plastic)) {
        Point current = control.GetCurrentSize();
        if (!control.layoutRatio.x)
            size.x = std::max(size.x, current.x);
        if (!control.layoutRatio.y)
            size.y = std::max(size.y, current.y);
    }
    size = size + control.layoutBorder + control.layoutBorder;
    // Comes after the borders, so that a collapsed control takes no height at all.
    if (control.Is(OxControlFlag::Collapsed))
        size.y = 0;
    return size;
}

OxLayout::OxLayout(OxControl* control)
{
    if (control)
        control->layouts.Add(this);
}

OxLayout::~OxLayout()
{
    // Each removal shortens the list, which ends the loop. The controls live on without a layout.
    while (!controls.IsEmpty())
        OxLayout::Remove(controls[0]);
}

void OxLayout::LoadFromXml(OxXMLItem& element)
{
    // Controls added earlier keep their borders, as Add applies the defaults.
    space = element.GetInt32("layoutspace", space);
    defaultBorder.x = element.GetInt32("deflayoutborderx", defaultBorder.x);
    defaultBorder.y = element.GetInt32("deflayoutbordery", defaultBorder.y);
}

void OxLayout::Add(OxControl* control)
{
    control->Set(OxControlFlag::LaidOut);
    // A negative default leaves the control's own border along that axis.
    for (Axis axis : {X, Y})
        if (defaultBorder.*axis >= 0)
            control->layoutBorder.*axis = defaultBorder.*axis;
    control->owningLayout = this;
    controls.Add(control);
}

void OxLayout::Remove(OxControl* control)
{
    // The control must be in this layout.
    controls.RemoveAt(controls.IndexOf(control));
    control->Set(OxControlFlag::LaidOut, false);
    control->owningLayout = nullptr;
}

void OxLayout::AddFromXml(OxControl* control)
{
    Add(control);
    control->layoutSpace = 0;
}

int OxLayout::GetSpacing() const
{
    // The style comes from the first control, so an empty layout has no spacing.
    if (controls.IsEmpty())
        return 0;
    return controls[0]->GetStyle().GetMetric(OxStdMetric::DefLayoutSpace) + space;
}

bool OxLayout::IsVisible(const OxControl& control)
{
    return control.Is(OxControlFlag::Visible);
}

int OxLayout::GetCurrentLength(OxControl& control, Axis axis)
{
    return control.GetCurrentSize().*axis + 2 * control.layoutBorder.*axis;
}

int OxLayout::GetPlasticLength(OxControl& control, Axis axis, int room)
{
    // The room is across the axis asked for. For a height in a room of 200 with borders of 5, the
    // control is given a width of 190, and 10 is added to the height it answers.
    OxControl::Axis given = axis == Y ? OxControl::GivenWidth : OxControl::GivenHeight;
    room -= 2 * control.layoutBorder.*GetOther(axis);
    return control.ComputePlasticOuterSize(given, room) + 2 * control.layoutBorder.*axis;
}

int OxLayout::GetStretchFlags(OxControl& control)
{
    int ratios = (control.layoutRatio.x > 0 ? OxControl::AdaptX : 0) |
                 (control.layoutRatio.y > 0 ? OxControl::AdaptY : 0);
    // A control adapts just along axes where it has a positive ratio.
    return ratios ? control.GetAdaptFlags() & ratios : 0;
}

OxList<OxBorrowed<OxControl>> OxLayout::GetVisibleControls() const
{
    OxList<OxBorrowed<OxControl>> visible;
    for (OxControl* control : controls)
        if (IsVisible(*control))
            visible.Add(control);
    return visible;
}
