#include "gui/Window.h"

OxWindow::OxWindow(OxControl* owner, const OxString& id, const OxString& title, Point size, Kind kind)
    : OxControl(nullptr, id)
{
    Set(OxControlFlag::SaveChildState, false);
    CreateWindow(owner, title, kind == Ordinary, {}, size);
}
