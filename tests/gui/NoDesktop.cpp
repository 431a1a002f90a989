#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

// Stand in for the desktop as long as the library has none; its own definitions take their place.
[[gnu::weak]] OxRectangle OxGetWorkArea(OxControl*)
{
    return {0, 0, 1919, 1079};
}
[[gnu::weak]] void OxWindows::AddWindow(OxControl*) {}
[[gnu::weak]] void OxWindows::RemoveWindow(OxControl*) {}
[[gnu::weak]] void OxWindows::SetCursorOverride(int) {}
