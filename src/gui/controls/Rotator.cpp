/*
 * Draws a dial from the normalised value and describes its use in the help, while the base class
 * does the dragging.
 */
#include "gui/controls/Rotator.h"

#include "gui/ControlHelp.h"
#include "gui/controls/ControlValueHelp.h"
#include "gui/styles/Style.h"

OxRotator::OxRotator(OxControl* parent, const OxString& id, OxValue* value, bool ownsValue)
    : OxControlValueDrag(parent, id, value, ownsValue)
{
    controlType = OxControlType::Rotator;
    layoutRatio = {0, 0};
    SetDefaultSize();
}

void OxRotator::PaintFrame(OxDrawer& drawer)
{
    // Without a value the dial is drawn at 0.
    GetStyle().DrawDial(*this, drawer, GetValue() ? GetValue()->GetNormalized() : 0);
}

void OxRotator::BuildHelp(OxXMLItem& item)
{
    using namespace OxControlValueHelp;
    OxControlValueDrag::BuildHelp(item);
    // The last entry is null where no entry by typing is enabled.
    OxDescribeControl(item, "Knob", "Knob. Drag up and down to turn it.",
                      {DragUpOrDown, Default, Precise, Limits, Original, entryEnabled ? Entry : nullptr});
}
