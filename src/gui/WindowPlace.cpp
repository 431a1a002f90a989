#include "gui/WindowPlace.h"

#include "core/XMLItem.h"
#include "graphics/AlphaMask.h"
#include "gui/styles/Style.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

using WindowPlace = OxControl::WindowPlace;

namespace {
OxWindowSystem& GetSystem()
{
    return OxWindows::Get()->GetWindowSystem();
}

// Moves a stretch into the limits, keeping its length as far as it fits.
void PullInside(int& first, int& length, int low, int high)
{
    first = std::max({low, 0, std::min(first, high - length + 1)});
    length = std::min(length, high - low + 1);
}
} // namespace

void WindowPlace::CenterOnScreen()
{
    OxRectangle area = OxGetWorkArea(control.owner);
    Point extent = control.GetCurrentSize();
    SetWindowPosition({std::max(area.x1, (area.x1 + area.x2) / 2 - extent.x / 2),
                       std::max(area.y1, (area.y1 + area.y2) / 2 - extent.y / 2)}); // with its caption
}

void WindowPlace::SetWindowPosition(Point point)
{
    control.position = point;
    GetSystem().SetWindowPosition(control, point);
}

void WindowPlace::SetWindowRect(const OxRectangle& rectangle)
{
    control.position = {rectangle.x1, rectangle.y1};
    GetSystem().SetWindowRect(control, rectangle);
}

void WindowPlace::UpdateShape()
{
    if (shapeBitmap || !control.Is(OxControlFlag::NativeWindow))
        return;
    OxAlphaMask shape;
    control.GetStyle().BuildWindowShape(control, shape);
    bool isShaped = shape.GetWidth() > 0;
    if (std::exchange(shapedByStyle, isShaped) || isShaped)
        GetSystem().SetWindowShape(control, shape);
}

void WindowPlace::SyncFromNativeWindow(bool withSize)
{
    OxRectangle rectangle = GetSystem().GetWindowRect(control);
    control.position = {rectangle.x1, rectangle.y1};
    if (withSize) {
        Point extent{rectangle.GetWidth(), rectangle.GetHeight()};
        if (!control.Is(OxControlFlag::Collapsed))
            control.SetSize(std::max(extent.x, control.minimalSize.x),
                            std::max(extent.y, control.minimalSize.y));
        else if (control.collapsedSize == extent)
            return;
        else
            control.collapsedSize = extent;
    }
    control.UpdateLayout();
}

void WindowPlace::Maximize()
{
    if (!control.Is(OxControlFlag::ResizableX) && !control.Is(OxControlFlag::ResizableY))
        return;
    control.ReleaseCaptureChain();
    GetSystem().Maximize(control);
    StopWindowDrag();
}

void WindowPlace::Restore()
{
    if (!control.Is(OxControlFlag::ResizableX) && !control.Is(OxControlFlag::ResizableY))
        return;
    control.ReleaseCaptureChain();
    GetSystem().Restore(control);
    StopWindowDrag();
}

void WindowPlace::Minimize()
{
    if (!CanMinimize())
        return;
    for (OxControl* window = &control; window;
         window = window->Is(OxControlFlag::Modal) ? window->owner : nullptr) {
        window->ReleaseCaptureChain();
        GetSystem().Minimize(*window);
        window->windowPlace->StopWindowDrag();
    }
}

bool WindowPlace::CanMinimize() const
{
    const OxControl* window = &control;
    while (!window->Is(OxControlFlag::Embedded) && window->Is(OxControlFlag::Modal) && window->owner)
        window = window->owner;
    return !window->Is(OxControlFlag::Embedded);
}

bool WindowPlace::IsWindowMaximized() const
{
    return control.Is(OxControlFlag::NativeWindow) && GetSystem().IsMaximized(control);
}

OxControl::Point WindowPlace::GetTrackSize() const
{
    return {control.Is(OxControlFlag::ResizableX) ? maximalSize.x : control.minimalSize.x,
            control.Is(OxControlFlag::ResizableY) ? maximalSize.y : control.minimalSize.y};
}

// What an editor needs has to fit on the screen, with the caption of its host's window.
OxControl::Point WindowPlace::GetRoom() const
{
    constexpr int Caption = 37; // the highest usual one
    if (!control.Is(OxControlFlag::EditorRoot))
        return maximalSize;
    OxRectangle screen = control.GetWorkArea();
    return maximalSize.GetMin({screen.GetWidth(), screen.GetHeight() - Caption});
}

// For the user it stays as large as it was. What its contents need at one zoom doesn't widen it at the next.
OxControl::Point WindowPlace::TakeZoom(Point needed)
{
    constexpr int Unit = 1000;
    Point zoom{control.ScaleX(Unit), control.ScaleY(Unit)}, before = std::exchange(sizeZoom, zoom);
    if (zoom == before || !before.x || !before.y || IsWindowMaximized())
        return needed.GetMax(control.size);
    if (control.size != fittedSize)
        chosenSize = control.size;
    chosenSize = {(int)((int64_t)chosenSize.x * zoom.x / before.x),
                  (int)((int64_t)chosenSize.y * zoom.y / before.y)};
    return fittedSize = needed.GetMax(chosenSize.GetMin(GetRoom()));
}

// Moving and resizing with the mouse

int WindowPlace::GetResizeBorders(int x, int y)
{
    bool resizableX = control.Is(OxControlFlag::ResizableX),
         resizableY = control.Is(OxControlFlag::ResizableY);
    if (control.Is(OxControlFlag::Collapsed) || shapeBitmap || (!resizableX && !resizableY) ||
        IsWindowMaximized())
        return 0;
    Point extent = control.GetCurrentSize();
    int corner = 4 * resizeBorderWidth;
    bool inCorner = std::min(x, extent.x - x) <= corner && std::min(y, extent.y - y) <= corner;
    int zone = inCorner ? corner : resizeBorderWidth;
    bool embedded = control.Is(OxControlFlag::Embedded); // the host holds its upper left corner
    int borders = 0;
    if (resizableX)
        borders |= x > extent.x - zone ? BorderRight : x < zone && !embedded ? BorderLeft : 0;
    if (resizableY)
        borders |= y > extent.y - zone ? BorderBottom : y < zone && !embedded ? BorderTop : 0;
    return borders && !control.ChildAt(x, y) ? borders : 0;
}

void WindowPlace::BeginWindowResize(int borders)
{
    if (IsWindowMaximized())
        return;
    SyncFromNativeWindow(false);
    resizeBorders = borders;
    resizedRect = GetSystem().GetWindowRect(control);
    control.Set(OxControlFlag::Tracking);
    control.CaptureMouse();
}

void WindowPlace::BeginWindowDrag(int x, int y)
{
    if (IsWindowMaximized())
        return;
    SyncFromNativeWindow(false);
    grabPoint = {x, y};
    control.Set(OxControlFlag::Moving);
    control.Set(OxControlFlag::Tracking);
    control.CaptureMouse();
}

// The window's place when the dragged borders are at the mouse; the others stay.
OxRectangle WindowPlace::ComputeDraggedRect(Point mouse) const
{
    Point least = control.minimalSize, greatest = GetTrackSize();
    auto stretch = [](int length, int least, int greatest) {
        return std::max(least, std::min(length, greatest));
    };
    OxRectangle next = resizedRect;
    if (resizeBorders & BorderLeft)
        next.x1 = next.x2 + 1 - stretch(next.x2 + 1 - mouse.x, least.x, greatest.x);
    else if (resizeBorders & BorderRight)
        next.x2 = next.x1 - 1 + stretch(mouse.x - next.x1, least.x, greatest.x);
    if (resizeBorders & BorderTop)
        next.y1 = next.y2 + 1 - stretch(next.y2 + 1 - mouse.y, least.y, greatest.y);
    else if (resizeBorders & BorderBottom)
        next.y2 = next.y1 - 1 + stretch(mouse.y - next.y1, least.y, greatest.y);
    return next;
}

// Window managers may be behind, so that only the mouse's place on the screen counts.
bool WindowPlace::ContinueWindowDrag(int x, int y)
{
    if (!control.Is(OxControlFlag::Tracking))
        return false;
    OxRectangle present = GetSystem().GetWindowRect(control);
    Point mouse{present.x1 + x, present.y1 + y};
    if (control.Is(OxControlFlag::Moving)) {
        SetWindowPosition(mouse - grabPoint);
    } else if (control.Is(OxControlFlag::Embedded)) {
        resizedRect = present;
        OxRectangle next = ComputeDraggedRect(mouse);
        control.SetSize(next.GetWidth(), next.GetHeight());
    } else {
        SetWindowRect(ComputeDraggedRect(mouse));
    }
    return true;
}

bool WindowPlace::EndWindowDrag(int x, int y)
{
    if (!ContinueWindowDrag(x, y))
        return false;
    StopWindowDrag();
    control.ReleaseMouse();
    return true;
}

void WindowPlace::StopWindowDrag()
{
    resizeBorders = 0;
    control.Set(OxControlFlag::Moving, false);
    control.Set(OxControlFlag::Tracking, false);
}

// Kept state

// Where a maximized window goes back to is kept, too.
bool WindowPlace::Save(OxXMLItem& element)
{
    bool isMaximized = IsWindowMaximized();
    OxRectangle place =
        isMaximized ? GetSystem().GetRestoredRect(control) : GetSystem().GetWindowRect(control);
    Point extent = isMaximized ? Point{place.GetWidth(), place.GetHeight()} : control.size;
    if (control.Is(OxControlFlag::SaveWindowSize)) {
        element.SetAttribute("windowsizex", extent.x);
        element.SetAttribute("windowsizey", extent.y);
        element.SetAttribute("windowzoomx", sizeZoom.x);
        element.SetAttribute("windowzoomy", sizeZoom.y);
        if (isMaximized)
            element.SetAttribute("maximized", 1);
    }
    if (!control.Is(OxControlFlag::SaveWindowPosition))
        return false;
    element.SetAttribute("windowposx", place.x1);
    element.SetAttribute("windowposy", place.y1);
    return true;
}

void WindowPlace::Load(const OxXMLItem& element)
{
    constexpr int None = 0x7FFFFFFF;
    Point corner{element.GetInt32("windowposx", None), element.GetInt32("windowposy", control.position.y)};
    if (corner.x == None)
        return;
    Restore();
    if (!control.Is(OxControlFlag::MinimalDetected))
        control.DetectMinimalSize();
    control.size = {element.GetInt32("windowsizex", control.size.x),
                    element.GetInt32("windowsizey", control.size.y)};
    sizeZoom = {element.GetInt32("windowzoomx", sizeZoom.x), element.GetInt32("windowzoomy", sizeZoom.y)};
    control.size = TakeZoom(control.minimalSize);
    Point center{corner.x + control.size.x / 2, corner.y + control.size.y / 2};
    OxRectangle area = GetSystem().GetWorkArea(&center);
    PullInside(corner.x, control.size.x, area.x1, area.x2);
    PullInside(corner.y, control.size.y, area.y1, area.y2);
    if (control.Is(OxControlFlag::Collapsed))
        control.collapsedSize = control.GetStyle().GetCaptionExtent(control);
    Point shown = control.GetCurrentSize();
    SetWindowRect({corner.x, corner.y, corner.x + shown.x - 1, corner.y + shown.y - 1});
    if (element.GetInt32("maximized", 0))
        Maximize();
    control.Set(OxControlFlag::RectRestored);
}
