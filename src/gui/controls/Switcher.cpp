/*
 * Shows a value and steps it by buttons, arrow keys or mouse wheel. Buttons and arrow keys meet in
 * Step, which reports a change through OnChanged. If the values are discrete, a click on the text
 * or Return opens a menu of them. Events not handled here go on to the base class.
 */
#include "gui/controls/Switcher.h"

#include "gui/ControlHelp.h"
#include "gui/layouts/LayoutSide.h"

OxSwitcher::OxSwitcher(OxControl* parent, const OxString& id, OxValue* value, bool ownsValue)
    : OxControlValue(parent, id, value, ownsValue)
{
    controlType = OxControlType::Switcher;
    layoutRatio.y = 0;
    SetDefaultSize();
    up = AddButton("Up", OxStdIcon::Right, &OxSwitcher::OnUpClick);
    down = AddButton("Down", OxStdIcon::Left, &OxSwitcher::OnDownClick);
}

OxButton* OxSwitcher::AddButton(const char* buttonId, OxStdIcon icon,
                                void (OxSwitcher::*onClick)(OxOnClickParams*))
{
    auto* button = new OxRepeaterButton(this, buttonId, OxContentDataRef::FromStdIcon(icon), this, onClick);
    button->SetButtonLook(false);
    button->Set(OxControlFlag::UseParentHelp);
    // Keeps the Tab key from stopping here; the arrow keys are handled by the switcher itself.
    button->Set(OxControlFlag::TabStop, false);
    (new OxLayoutRight(this))->Add(button);
    return button;
}

void OxSwitcher::SetButtonsVisible(bool on)
{
    up->SetVisible(on);
    down->SetVisible(on);
}

void OxSwitcher::Step(int count)
{
    SetFocus(); // from the buttons, which take no keys
    // Without a value, or when its Step returns false, no change is reported.
    if (GetValue() && GetValue()->Step(count, 0))
        OnChanged();
}

bool OxSwitcher::ProcessEvent(const OxSystemEvent& event)
{
    bool down = event.type == OxSystemEvent::KeyDown;
    if (event.type == OxSystemEvent::MouseWheel) {
        StepValue(event.GetWheelSteps());
        return true;
    }
    if (event.type == OxSystemEvent::LeftButtonUp && HasDiscreteValues()) {
        Point point = ToControl(event);
        // A release outside the text falls through to the base class.
        if (contentRect.Contains(point.x, point.y)) {
            ShowValueMenu();
            return true;
        }
    }
    // The release of a key handled here is swallowed as well, so the base class doesn't get half a
    // key stroke. Return without discrete values does go on to it.
    if (down || event.type == OxSystemEvent::KeyUp) {
        if (event.key == OxKey::Up || event.key == OxKey::Down) {
            if (down)
                Step(event.key == OxKey::Up ? 1 : -1);
            return true;
        }
        if (event.key == OxKey::Return && HasDiscreteValues()) {
            if (down)
                ShowValueMenu();
            return true;
        }
    }
    return OxControlValue::ProcessEvent(event);
}

OxStdCursor OxSwitcher::GetCursor(int x, int y, OxCursor*& own)
{
    return HasDiscreteValues() ? OxStdCursor::Link : OxControlValue::GetCursor(x, y, own);
}

void OxSwitcher::BuildHelp(OxXMLItem& item)
{
    OxControlValue::BuildHelp(item);
    OxDescribeControl(
        item, "Switcher", "Choice among several values.",
        {"<control>Left mouse button</control> shows all values, unless there are too many.",
         "<control>Up</control> and <control>down</control> arrow keys, <control>buttons</control> in the "
         "control and <control>mouse-wheel</control> increase or decrease the value."});
}
