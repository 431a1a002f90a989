#include "gui/controls/WindowMenu.h"

OxWindowMenu::OxWindowMenu(const OxString& id) : OxControl(nullptr, id)
{
    controlType = OxControlType::Menu;
    captionButtons = CaptionClose;
    Set(OxControlFlag::Popup);
    CreateWindow(nullptr, OxString());
    captionType = OxCaptionType::None;
    Set(OxControlFlag::MoveToCenter, false);
    Set(OxControlFlag::AutoSaveState, false);
    Set(OxControlFlag::CancelOnDeactivate);
    Set(OxControlFlag::InactiveClick);
}
