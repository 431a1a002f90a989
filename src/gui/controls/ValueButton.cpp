#include "gui/controls/ValueButton.h"

#include "gui/ControlHelp.h"
#include "gui/controls/ControlValueHelp.h"

OxValueButton::OxValueButton(OxControl* parent, const OxString& id, OxValue* value, bool ownsValue)
    : OxControlValueDrag(parent, id, value, ownsValue)
{
    constexpr int MostInMenu = 19;
    opensMenu = HasDiscreteValues() && value->GetStepCount() <= MostInMenu;
    barAlpha = 50;
    Set(OxControlFlag::HotTrack);
    controlType = OxControlType::Edit;
    layoutRatio.y = 0;
    SetDefaultSize();
}

bool OxValueButton::ProcessEvent(const OxSystemEvent& event)
{
    if (event.type == OxSystemEvent::LeftDoubleClick && entryEnabled && !opensMenu) {
        AskValue();
        return true;
    }
    return OxControlValueDrag::ProcessEvent(event);
}

bool OxValueButton::IsClickArea(Point point, uint8_t modifiers)
{
    return opensMenu || OxControlValueDrag::IsClickArea(point, modifiers);
}

void OxValueButton::OnAreaClick()
{
    if (opensMenu)
        ShowValueMenu();
    else
        AskValue();
}

void OxValueButton::BuildHelp(OxXMLItem& item)
{
    using namespace OxControlValueHelp;
    OxControlValueDrag::BuildHelp(item);
    OxDescribeControl(item, "Value button",
                      opensMenu ? "Value field. A click shows all values."
                                : "Value field. Drag up and down to change it.",
                      {DragUpOrDown, Default, Precise, Limits,
                       entryEnabled ? "<control>Shift + left mouse button</control> or <control>double-click "
                                      "using left mouse button</control> lets you edit the value as text."
                                    : nullptr});
}
