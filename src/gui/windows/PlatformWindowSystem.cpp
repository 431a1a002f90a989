/*
 * Turns operations on controls into calls on a platform::Desktop and its windows. A control leads
 * to its window through OxNativeWindow::Find, and a window leads back through its client.
 * Rectangles of the GUI include their last pixel while platform areas have a size, so methods
 * convert between the two. The host or RunMessageLoop calls ProcessHostIdle, which serves messages
 * on fibres through ProcessPendingMessages, so that a handler in a modal loop can wait while
 * others are served. Ending a run, quitting and leftover work wake the desktop, so that a sleeping
 * loop turns again.
 */
#include "gui/windows/PlatformWindowSystem.h"

#include "core/ByteBuffer.h"
#include "graphics/AlphaMask.h"
#include "graphics/Cursor.h"
#include "gui/windows/ControlInvalidator.h"
#include "gui/windows/NativeWindow.h"
#include "gui/windows/Windows.h"
#include "platform/Clock.h"
#include "platform/Fibre.h"

using platform::Area;
using platform::Window;

namespace {

constexpr int CursorTag = 0x44433357; // "W3CD"
constexpr int RepaintPeriod = 50;     // milliseconds

// GetKeyState hands out the desktop's held bits unchanged, so both enums must give the same bit to
// the same button or key.
static_assert((int)platform::Held::LeftButton == OxSystemEvent::LeftButton &&
              (int)platform::Held::MiddleButton == OxSystemEvent::MiddleButton &&
              (int)platform::Held::RightButton == OxSystemEvent::RightButton &&
              (int)platform::Held::Control == OxSystemEvent::Ctrl &&
              (int)platform::Held::Alt == OxSystemEvent::Alt &&
              (int)platform::Held::Shift == OxSystemEvent::Shift);

// What the system has made of a cursor.
struct NativeCursor : OxObject {
    NativeCursor(platform::Desktop& desktop, const OxCursor& cursor)
        : desktop(desktop), screenNumber(desktop.GetScreenNumber())
    {
        const OxBitmap* image = cursor.GetImage();
        if (!image)
            return;
        OxCursor::Planes planes = cursor.GetPlanes();
        shape = desktop.CreatePointerShape(image->GetWidth(), image->GetHeight(),
                                           {cursor.GetHotX(), cursor.GetHotY()}, &planes.visible[0],
                                           &planes.light[0]);
    }
    // Deletes the shape only while the desktop still has the screen number it was made under;
    // after a change the pointer is just dropped. The desktop must outlive this object.
    ~NativeCursor() override
    {
        if (shape && IsValid())
            desktop.DeletePointerShape(shape);
    }

    bool IsValid() const { return screenNumber == desktop.GetScreenNumber(); }

    platform::Desktop& desktop;
    const int screenNumber;
    platform::PointerShape* shape = nullptr;
};

Window* FindWindow(OxControl& control)
{
    OxNativeWindow* native = OxNativeWindow::Find(control);
    return native ? &native->GetWindow() : nullptr;
}

// Checks the screen within the initializer list, so the exception comes before desktop is built
// from a null pointer.
platform::Screen* Require(platform::Screen* screen)
{
    if (!screen)
        throw OxException("There is no display to open a window on.");
    return screen;
}

} // namespace

OxPlatformWindowSystem::OxPlatformWindowSystem(platform::Screen* screen) : desktop(Require(screen)) {}

OxPlatformWindowSystem::~OxPlatformWindowSystem()
{
    platform::Fibre::ReleaseStacks();
}

// Life of a window

void OxPlatformWindowSystem::CreateNativeWindow(OxControl& control, const OxString& caption,
                                                bool showInTaskbar, Point position, Point size)
{
    auto kind = control.Is(OxControlFlag::Popup) ? Window::Kind::Menu
                : showInTaskbar                  ? Window::Kind::Dialog
                                                 : Window::Kind::Tool;
    // The pointer is not kept here: later calls reach the object through Find, and
    // DestroyNativeWindow ends it.
    auto* native = new OxNativeWindow(desktop, control, {position.x, position.y, size.x, size.y}, kind);
    native->GetWindow().SetTitle(caption.ToUTF8().GetChars());
}

void OxPlatformWindowSystem::DestroyNativeWindow(OxControl& control)
{
    OxNativeWindow::Destroy(control);
}

void OxPlatformWindowSystem::SetOwnerWindow(OxControl& control, OxControl* owner)
{
    if (Window* window = FindWindow(control))
        window->SetOwner(owner ? FindWindow(*owner) : nullptr);
}

void OxPlatformWindowSystem::EmbedInHostWindow(OxControl& control, uintptr_t host)
{
    // Handlers that wait above this window must have returned before it leaves the host, so their
    // runs are cancelled before Embed.
    if (!host)
        CancelModalRuns(control);
    if (Window* window = FindWindow(control))
        window->Embed(host);
}

uintptr_t OxPlatformWindowSystem::GetNativeHandle(OxControl& control)
{
    Window* window = FindWindow(control);
    return window ? window->GetNativeWindow() : 0;
}

void OxPlatformWindowSystem::Show(OxControl& control)
{
    if (Window* window = FindWindow(control))
        window->Show();
}

void OxPlatformWindowSystem::Hide(OxControl& control)
{
    if (Window* window = FindWindow(control))
        window->Hide();
    OxWindows::Get()->BlockClicks();
}

void OxPlatformWindowSystem::Activate(OxControl& control)
{
    desktop.SetCapture(nullptr);
    if (Window* window = FindWindow(control))
        window->Activate();
}

OxControl* OxPlatformWindowSystem::GetForegroundControl()
{
    Window* window = desktop.GetFocus();
    return window ? &OxNativeWindow::From(*window).GetControl() : nullptr;
}

// Place and appearance

OxRectangle OxPlatformWindowSystem::GetWorkArea(const Point* nearest)
{
    platform::Point point = nearest ? platform::Point{nearest->x, nearest->y} : platform::Point();
    Area area = desktop.GetWorkArea(nearest ? &point : nullptr);
    return {area.x, area.y, area.x + area.width - 1, area.y + area.height - 1};
}

OxRectangle OxGetWorkArea(OxControl* window)
{
    OxWindowSystem& system = OxWindows::Get()->GetWindowSystem();
    if (!window)
        return system.GetWorkArea();
    // A window from 100 to 499 has its centre at 299. Without a window the rectangle is 0, 0, -1,
    // -1 and the centre becomes 0, 0, since -1 / 2 is 0.
    OxRectangle place = system.GetWindowRect(*window);
    OxWindowSystem::Point point{(place.x1 + place.x2) / 2, (place.y1 + place.y2) / 2};
    if (window->Is(OxControlFlag::EditorRoot) && !window->Is(OxControlFlag::Embedded))
        point = system.GetCursorScreenPos(); // the host will open it where the user has clicked
    return system.GetWorkArea(&point);
}

void OxPlatformWindowSystem::SetWindowCaption(OxControl& control)
{
    if (Window* window = FindWindow(control))
        window->SetTitle(control.GetCaption().ToUTF8().GetChars());
}

void OxPlatformWindowSystem::SetWindowShape(OxControl& control, const OxAlphaMask& mask)
{
    constexpr int Threshold = 100; // from this coverage on a pixel belongs to the window
    OxWin32Region region = mask.CreateRegion(Threshold);
    OxList<Area> parts;
    for (const OxRectangle& part : region.GetRectangles())
        parts.Add({part.x1, part.y1, part.GetWidth(), part.GetHeight()});
    if (Window* window = FindWindow(control))
        window->SetShape(parts.GetData(), parts.GetCount());
}

void OxPlatformWindowSystem::SetWindowPosition(OxControl& control, Point position)
{
    Window* window = FindWindow(control);
    // A window inside a host keeps its place; a free one moves with its size unchanged.
    if (window && !window->GetHost())
        window->SetArea({position.x, position.y, window->GetArea().width, window->GetArea().height});
}

void OxPlatformWindowSystem::SetWindowSize(OxControl& control, Point size)
{
    if (Window* window = FindWindow(control))
        window->SetArea({window->GetArea().x, window->GetArea().y, size.x, size.y});
}

void OxPlatformWindowSystem::SetWindowRect(OxControl& control, const OxRectangle& rectangle)
{
    if (Window* window = FindWindow(control))
        window->SetArea({rectangle.x1, rectangle.y1, rectangle.GetWidth(), rectangle.GetHeight()});
}

OxRectangle OxPlatformWindowSystem::GetWindowRect(OxControl& control)
{
    Window* window = FindWindow(control);
    // An empty rectangle: as the last pixel is included, -1 - 0 + 1 gives a width of 0.
    if (!window)
        return {0, 0, -1, -1};
    platform::Point corner = window->GetScreenPosition();
    const Area& area = window->GetArea();
    return {corner.x, corner.y, corner.x + area.width - 1, corner.y + area.height - 1};
}

// Windows have no frame of the system that could do it.
void OxPlatformWindowSystem::Maximize(OxControl& control)
{
    OxNativeWindow* native = OxNativeWindow::Find(control);
    // A second call must stop here, or it would store the maximized area as the one to restore.
    if (!native || native->maximized)
        return;
    // Set before the resize, during which the window draws its button, so that the button already
    // shows the new state.
    native->maximized = true;
    native->restoredArea = native->GetWindow().GetArea();
    SetWindowRect(control, OxGetWorkArea(&control));
}

void OxPlatformWindowSystem::Restore(OxControl& control)
{
    OxNativeWindow* native = OxNativeWindow::Find(control);
    if (!native)
        return;
    Window& window = native->GetWindow();
    // A minimized window only comes back up and keeps its maximized flag, so one that was
    // maximized needs a second call to get its old area. A window in neither state is left alone.
    if (window.IsMinimized())
        window.Show();
    else if (std::exchange(native->maximized, false)) // the window draws its button as it is resized
        window.SetArea(native->restoredArea);
}

void OxPlatformWindowSystem::Minimize(OxControl& control)
{
    if (Window* window = FindWindow(control))
        window->Minimize();
}

OxRectangle OxPlatformWindowSystem::GetRestoredRect(OxControl& control)
{
    // Needs a window. Maximize writes the area and Restore leaves it there, so it counts only
    // while IsMaximized holds.
    const Area& area = OxNativeWindow::Find(control)->restoredArea;
    return {area.x, area.y, area.x + area.width - 1, area.y + area.height - 1};
}

bool OxPlatformWindowSystem::IsMaximized(OxControl& control)
{
    OxNativeWindow* native = OxNativeWindow::Find(control);
    return native && native->maximized;
}

bool OxPlatformWindowSystem::IsMinimized(OxControl& control)
{
    Window* window = FindWindow(control);
    return window && window->IsMinimized();
}

bool OxPlatformWindowSystem::IsWindowVisible(OxControl& control)
{
    Window* window = FindWindow(control);
    return window && window->IsVisible();
}

// Loops

void OxPlatformWindowSystem::ProcessHostIdle()
{
    // Each pass runs on a fibre. When a handler in it stops to wait, Run gives false and another
    // pass starts on what is still pending; the loop ends once a pass gets through. Only then do
    // the modal runs get their turn.
    auto serve = [this] { OxGuard([this] { ProcessPendingMessages(); }); };
    while (!platform::Fibre::Run(serve)) { // a handler waits; others go on
    }
    modalRuns.Continue();
}

// Leaves in time when more comes up than can be dealt with, so that the host's window stays alive.
int OxPlatformWindowSystem::ProcessPendingMessages()
{
    // MaxRepeated bounds the turns in a row without input: each adds one, input sets the number
    // back to 0, and the eleventh in a row ends the loop. A stream of input can go on until the
    // count or the time is used up.
    constexpr int MaxMessages = 1024, MaxRepeated = 10, MaxTime = 50; // milliseconds
    uint64_t end = platform::GetMilliseconds() + MaxTime;
    int count = 0, repeated = 0;
    while (count < MaxMessages && repeated <= MaxRepeated && platform::GetMilliseconds() < end) {
        platform::Desktop::Served served = desktop.ServeNext();
        bool isIdle = served == platform::Desktop::Served::Nothing;
        // Run stands first in the condition so that posted events get their turn every time, not
        // just when the desktop had nothing to serve.
        if (!OxGetEventProcessor().Run() && isIdle)
            return count;
        // Another thread may have changed controls. While repaints is set the timer already sees
        // to them, so a flood of wake-ups does not repaint on every one.
        if (served == platform::Desktop::Served::WakeUp && !repaints)
            RepaintChanged();
        repeated = served == platform::Desktop::Served::Input ? 0 : repeated + 1;
        count++;
    }
    // A limit ended the loop and work may be left, so the desktop is woken to bring the caller
    // back soon.
    desktop.Wake();
    return count;
}

void OxPlatformWindowSystem::RunModalLoop(OxControl& control)
{
    if (control.modalResult != OxModalValue::None)
        return;
    modalRuns.Wait(control, [this] {
        desktop.Wait();
        ProcessHostIdle();
    });
}

void OxPlatformWindowSystem::EndModal(OxControl& control, int result)
{
    if (control.modalResult != OxModalValue::None)
        return;
    // The first result stands, and it is set before the run ends so that it is there for whoever
    // continues.
    control.modalResult = result;
    modalRuns.End(control);
    desktop.Wake();
}

void OxPlatformWindowSystem::CancelModalRuns(OxControl& owner)
{
    desktop.CancelWaiting();
    modalRuns.Cancel(owner);
}

void OxPlatformWindowSystem::RunMessageLoop()
{
    // The flag is cleared as it is read, so the loop can be run again later. A Quit made before
    // the start ends it at once.
    while (!std::exchange(quits, false)) {
        desktop.Wait();
        ProcessHostIdle();
    }
}

void OxPlatformWindowSystem::Quit()
{
    // The loop gets the flag only when there was no modal run to end, and |= keeps one that is
    // already set.
    quits |= !modalRuns.EndLast();
    desktop.Wake();
}

// Painting

void OxPlatformWindowSystem::InvalidateRect(OxControl& control, const OxRectangle& rectangle)
{
    if (Window* window = FindWindow(control))
        window->Invalidate({rectangle.x1, rectangle.y1, rectangle.GetWidth(), rectangle.GetHeight()});
}

void OxPlatformWindowSystem::UpdateWindow(OxControl& control)
{
    if (Window* window = FindWindow(control))
        window->PaintNow();
}

OxDrawer& OxPlatformWindowSystem::GetWindowDrawer(OxControl& control)
{
    return OxNativeWindow::Find(control)->GetDrawer();
}

void OxPlatformWindowSystem::CaptureWindow(OxControl& control, OxBitmap& bitmap)
{
    // Brings the picture up to date before it is taken. As the bitmap is freed next, it stays
    // empty when there is no window.
    control.RepaintNow();
    bitmap.Free();
    if (OxNativeWindow* native = OxNativeWindow::Find(control)) {
        bitmap.Assign(native->GetPicture());
        bitmap.SetAlpha(255);
    }
}

// Mouse, keys and timers

void OxPlatformWindowSystem::SetCapture(OxControl& control, bool on)
{
    desktop.SetCapture(on ? FindWindow(control) : nullptr);
}

void OxPlatformWindowSystem::SetCursor(OxControl& control, OxCursor& cursor)
{
    auto* native = (NativeCursor*)cursor.GetTags().GetTag(CursorTag);
    // The native shape hangs on the cursor as a tag that owns it, so it is made once and used
    // again. A changed screen number makes it useless, and the old tag goes before a new one is
    // set.
    if (!native || !native->IsValid()) {
        cursor.GetTags().RemoveTag(CursorTag);
        native = new NativeCursor(desktop, cursor);
        cursor.GetTags().SetTag(CursorTag, OxObjectRef(OxObjectRef::Owned, native));
    }
    if (Window* window = FindWindow(control))
        desktop.SetPointerShape(*window, native->shape);
}

OxWindowSystem::Point OxPlatformWindowSystem::GetCursorScreenPos()
{
    platform::Point point = desktop.GetPointer();
    return {point.x, point.y};
}

OxWindowSystem::Point OxPlatformWindowSystem::GetCursorPos(OxControl& control)
{
    Window* window = FindWindow(control);
    platform::Point corner = window ? window->GetScreenPosition() : platform::Point();
    // With the pointer at 350, 220 and the window's corner at 300, 200 this gives 50, 20. Without
    // a window the result stays in screen coordinates.
    return GetCursorScreenPos() - Point{corner.x, corner.y};
}

bool OxPlatformWindowSystem::SetCursorPos(OxControl& control, Point position)
{
    Window* window = FindWindow(control);
    platform::Point corner = window ? window->GetScreenPosition() : platform::Point();
    return desktop.SetPointer({corner.x + position.x, corner.y + position.y});
}

void OxPlatformWindowSystem::SetTimer(OxControl& control, int period)
{
    if (OxNativeWindow* native = OxNativeWindow::Find(control))
        desktop.SetTimer(native->GetTimerClient(), &control, period);
}

// Other threads change controls faster than the eye can see.
void OxPlatformWindowSystem::RepaintChanged()
{
    // The timer lasts as long as there are changes: a round that repaints something keeps it at 50
    // ms, and one that finds nothing stops it with 0, after which the next wake-up repaints at
    // once.
    repaints = OxControlInvalidator::RepaintAll();
    desktop.SetTimer(*this, this, repaints ? RepaintPeriod : 0);
}
