#include "gui/Control.h"

#include "core/File.h"
#include "core/Library.h"
#include "core/Module.h"
#include "core/XMLItem.h"
#include "gui/CaptionButton.h"
#include "gui/styles/Style.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

// Windows remember their place and the state of their controls in a file each.

namespace {
// Moves a stretch into the limits, keeping its length as far as it fits.
void PullInside(int& first, int& length, int low, int high)
{
    first = std::max({low, 0, std::min(first, high - length + 1)});
    length = std::min(length, high - low + 1);
}
} // namespace

OxString OxControl::GetStateFileName() const
{
    OxString name = id;
    name.ReplaceChar(u'/', "_");
    return OxFile::CombinePath(OxGetModule()->GetModuleDataPath(), OxFormat("{0}.winstate").Arg(name));
}

void OxControl::SaveStateFile()
{
    OxGuard([&] {
        OxXMLItem root("ControlState");
        SaveState(root);
        root.SaveToFile(GetStateFileName());
    });
}

void OxControl::LoadStateFile()
{
    OxGuard([&] {
        OxString path = GetStateFileName();
        OxXMLItem root;
        if (OxFile::Exists(path) && root.LoadFromFile(path))
            LoadState(root);
    });
}

bool OxControl::SaveState(OxXMLItem& element)
{
    bool wrote = false;
    if (Is(OxControlFlag::Collapsable)) {
        element.SetAttribute("collapsed", (int)Is(OxControlFlag::Collapsed));
        wrote = true;
    }
    for (OxCaptionButton* button : captionButtonList)
        if (button->switchable)
            element.SetAttribute(button->name, (int)button->switchedState.Get());
    if (!parent)
        wrote |= SaveWindowPlace(element);
    if (Is(OxControlFlag::SaveChildState)) {
        for (OxControl* child : children) {
            if (!child->Is(OxControlFlag::EnableSaveState))
                continue;
            OxXMLItem& item = element.AddSubItem(child->id);
            if (child->SaveState(item))
                wrote = true;
            else
                item.Delete();
        }
    }
    return wrote;
}

// Where a maximized window goes back to is kept, too.
bool OxControl::SaveWindowPlace(OxXMLItem& element)
{
    const bool isMaximized = IsWindowMaximized();
    Point corner = position, extent = size;
    if (isMaximized) {
        const OxRectangle restored = OxWindows::Get()->GetWindowSystem().GetRestoredRect(*this);
        corner = {restored.x1, restored.y1};
        extent = {restored.GetWidth(), restored.GetHeight()};
    }
    if (Is(OxControlFlag::SaveWindowSize)) {
        element.SetAttribute("windowsizex", extent.x);
        element.SetAttribute("windowsizey", extent.y);
        element.SetAttribute("windowzoomx", sizeZoom.x);
        element.SetAttribute("windowzoomy", sizeZoom.y);
        if (isMaximized)
            element.SetAttribute("maximized", 1);
    }
    if (!Is(OxControlFlag::SaveWindowPosition))
        return false;
    element.SetAttribute("windowposx", corner.x);
    element.SetAttribute("windowposy", corner.y);
    return true;
}

void OxControl::LoadState(OxXMLItem& element)
{
    if (Is(OxControlFlag::Collapsable))
        SetCollapsed(element.GetInt32("collapsed", 0));
    if (Is(OxControlFlag::SaveChildState))
        for (OxCaptionButton* button : captionButtonList)
            if (button->switchable)
                button->switchedState.Set(element.GetInt32(button->name, button->switchedState.Get()));
    if (!parent && (Is(OxControlFlag::SaveWindowPosition) || Is(OxControlFlag::SaveWindowSize)))
        LoadWindowPlace(element);
    if (Is(OxControlFlag::SaveChildState))
        for (OxControl* child : children)
            if (child->Is(OxControlFlag::EnableSaveState))
                if (OxXMLItem* item = element.FindSubItem(child->id))
                    child->LoadState(*item);
}

void OxControl::LoadWindowPlace(const OxXMLItem& element)
{
    constexpr int None = 0x7FFFFFFF;
    Point corner{element.GetInt32("windowposx", None), element.GetInt32("windowposy", position.y)};
    if (corner.x == None)
        return;
    Restore();
    if (!Is(OxControlFlag::MinimalDetected))
        DetectMinimalSize();
    size = {element.GetInt32("windowsizex", size.x), element.GetInt32("windowsizey", size.y)};
    sizeZoom = {element.GetInt32("windowzoomx", sizeZoom.x), element.GetInt32("windowzoomy", sizeZoom.y)};
    size = TakeZoom(minimalSize);
    const Point center{corner.x + size.x / 2, corner.y + size.y / 2};
    OxRectangle area = OxWindows::Get()->GetWindowSystem().GetWorkArea(&center);
    PullInside(corner.x, size.x, area.x1, area.x2);
    PullInside(corner.y, size.y, area.y1, area.y2);
    if (Is(OxControlFlag::Collapsed))
        collapsedSize = GetStyle().GetCaptionExtent(*this);
    Point shown = GetCurrentSize();
    SetWindowRect({corner.x, corner.y, corner.x + shown.x - 1, corner.y + shown.y - 1});
    if (element.GetInt32("maximized", 0))
        Maximize();
    Set(OxControlFlag::RectRestored);
}
