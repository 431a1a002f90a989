#include "gui/controls/Tracker.h"

#include "gui/ControlHelp.h"
#include "gui/controls/ControlValueHelp.h"
#include "gui/styles/Style.h"

OxTracker::OxTracker(OxControl* parent, const OxString& id, OxValue* value, bool ownsValue, OxValue* maximum,
                     bool ownsMaximum)
    : OxControlValueDrag(parent, id, value, ownsValue, maximum, ownsMaximum)
{
    dragFactor = 1;
    wheelFactor = 4;
    idleCursor = OxStdCursor::Arrow;
    Set(OxControlFlag::HotTrack);
    Set(OxControlFlag::ValueBox, !maximum); // the text of a range is too long for it
    controlType = OxControlType::Tracker;
    layoutRatio.y = 0;
    SetDefaultSize();
}

bool OxTracker::ProcessEvent(const OxSystemEvent& event)
{
    bool ctrl = event.Has(OxSystemEvent::Ctrl);
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
    case OxSystemEvent::LeftDoubleClick:
        SetFollowsPointer(!ctrl);
        break;
    case OxSystemEvent::MiddleButtonDown:
        SetFollowsPointer(false);
        break;
    case OxSystemEvent::RightButtonDown:
        if (!ctrl && !GetMaximumValue())
            break;
        SetFollowsPointer(!ctrl);
        if (!IsClickArea(ToControl(event), event.modifiers))
            BeginDrag(event, ctrl ? GetTargetFor(event.modifiers) : Maximum);
        return true;
    default:
        break;
    }
    return OxControlValueDrag::ProcessEvent(event);
}

void OxTracker::PaintFrame(OxDrawer& drawer)
{
    double value = GetValue() ? GetValue()->GetNormalized() : 0;
    if (GetMaximumValue())
        GetStyle().DrawTracker(*this, drawer, value, GetMaximumValue()->GetNormalized());
    else
        GetStyle().DrawTracker(*this, drawer, 0, value);
}

void OxTracker::SetFollowsPointer(bool on)
{
    followsPointer = on;
    dragCursor = on ? OxStdCursor::Arrow : OxStdCursor::Hollow;
}

void OxTracker::DragTo(Point point, uint8_t modifiers)
{
    if (followsPointer)
        SetNormalizedValue(GetStyle().GetTrackerValueAt(*this, point.x), dragTarget);
    else
        OxControlValueDrag::DragTo(point, modifiers);
}

bool OxTracker::IsClickArea(Point point, uint8_t modifiers)
{
    if (!entryEnabled || modifiers & OxSystemEvent::Ctrl)
        return false;
    return modifiers & OxSystemEvent::Shift ||
           GetStyle().GetTrackerHandleRect(*this).Contains(point.x, point.y);
}

void OxTracker::BuildHelp(OxXMLItem& item)
{
    using namespace OxControlValueHelp;
    constexpr const char* Description = "Slider. Drag along its way to change the value.";
    OxControlValueDrag::BuildHelp(item);
    if (!GetMaximumValue()) {
        OxDescribeControl(item, "Tracker", Description,
                          {Drag, Default, Precise, Limits, Original, entryEnabled ? Entry : nullptr});
        return;
    }
    OxDescribeControl(
        item, "Interval tracker", Description,
        {"<control>Click/drag using left mouse button</control> to change the bottom limit.",
         entryEnabled ? "<control>Shift + left mouse button</control> lets you edit the bottom value as text."
                      : nullptr,
         "<control>Click/drag using right mouse button</control> to change the top limit.",
         entryEnabled ? "<control>Shift + right mouse button</control> lets you edit the top value as text."
                      : nullptr,
         "<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using "
         "<control>middle mouse button</control> or using <control>left mouse button while holding "
         "Ctrl</control> change the bottom limit more finely.",
         Original,
         "<control>Home</control> selects the lowest value for the bottom limit, <control>End</control> the "
         "highest. Hold <control>Alt</control> to do the same with the top limit."});
}
