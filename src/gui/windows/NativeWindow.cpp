/*
 * Connects a window of the platform with the control that fills it. The platform's callbacks
 * arrive here, are turned into OxSystemEvent or direct calls, and go to the control inside
 * OxGuard. Painting goes the other way: the control draws into picture, and the dirty areas are
 * copied from there to the window. The control owns this object through an attachment, so a
 * handler that deletes the control deletes this object too, and nothing here may be used after
 * that without a check.
 */
#include "gui/windows/NativeWindow.h"

#include "core/StringList.h"
#include "gui/WindowPlace.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"
#include "platform/window/Desktop.h"

namespace {

constexpr int WindowTag = 0x44573357; // "W3WD"

OxSystemEvent::Type GetEventType(const platform::MouseEvent& mouse)
{
    switch (mouse.kind) {
    case platform::MouseEvent::Moved:
        return OxSystemEvent::MouseMove;
    case platform::MouseEvent::WheelTurned:
        return OxSystemEvent::MouseWheel;
    case platform::MouseEvent::Pressed:
        // The button's number is added to the event of the left button, so the event types must
        // list the buttons in the same order as the platform does. The same holds for releases and
        // double clicks.
        return OxSystemEvent::Type(OxSystemEvent::LeftButtonDown + (int)mouse.button);
    case platform::MouseEvent::Released:
        return OxSystemEvent::Type(OxSystemEvent::LeftButtonUp + (int)mouse.button);
    case platform::MouseEvent::DoubleClicked:
        break;
    }
    return OxSystemEvent::Type(OxSystemEvent::LeftDoubleClick + (int)mouse.button);
}

bool Exists(OxControl& window) // handlers may delete it
{
    return OxWindows::Get()->HasWindow(&window);
}

} // namespace

OxNativeWindow::OxNativeWindow(platform::Desktop& desktop, OxControl& control, const platform::Area& area,
                               platform::Window::Kind kind)
    : control(control), window(desktop, *this, area, kind)
{
    // From here on the control's attachments own this object. Find looks it up under the same tag.
    control.attachments.SetTag(WindowTag, OxObjectRef(OxObjectRef::Owned, this));
}

OxNativeWindow* OxNativeWindow::Find(const OxControl& control)
{
    return (OxNativeWindow*)control.GetTopWindow()->attachments.GetTag(WindowTag);
}

void OxNativeWindow::Destroy(OxControl& control)
{
    // Unlike Find, this doesn't go up to the top window, so it needs the very control that the
    // window was made for.
    control.attachments.RemoveTag(WindowTag);
}

OxDrawer& OxNativeWindow::GetDrawer()
{
    picture.ResetClipRectangle();
    return *this;
}

void OxNativeWindow::OnResized(int width, int height)
{
    OxGuard([&] { control.Resize(width, height); });
}

void OxNativeWindow::OnPaint(const platform::DirtyAreas& areas)
{
    OxControl::Point size = control.GetCurrentSize();
    OxRectangle all = control.GetArea();
    // A picture of another size is created anew and has no earlier contents to build on, so the
    // whole area is then passed on for updating. Otherwise PrepareUpdate gets null.
    bool isNew = picture.GetWidth() != size.x || picture.GetHeight() != size.y;
    OxGuard([&] {
        if (isNew) {
            picture.CreateSystemBitmap(size.x, size.y, true);
            SetTarget(&picture);
        }
        control.PrepareUpdate(isNew ? &all : nullptr);
        control.PaintTree();
    });
    for (const platform::Area& area : areas) {
        // The area may reach beyond the picture and is cut to it: with x = 90, a width of 20 and a
        // picture 100 wide, 10 columns are copied. An area that starts outside gives zero or less
        // and is skipped.
        int width = std::min(area.width, picture.GetWidth() - area.x);
        int height = std::min(area.height, picture.GetHeight() - area.y);
        if (width > 0 && height > 0)
            window.PutPixels(area.x, area.y, width, height, picture.GetRow(area.y) + area.x,
                             picture.GetWidth());
    }
    // Repeated after each paint, so that changes to the control's flag and size limits reach the
    // window.
    window.AcceptFiles(control.Is(OxControlFlag::AcceptsDrops));
    OxControl::Point greatest = control.windowPlace->GetTrackSize();
    window.SetLimits({control.minimalSize.x, control.minimalSize.y}, {greatest.x, greatest.y});
}

// Windows that the user doesn't work with stay as they are until they are clicked; menus need only be
// touched, and so do editors, since nobody sees that the keys still go to the host.
bool OxNativeWindow::AcceptsMouse(const OxSystemEvent& event, bool isPress)
{
    if (!OxWindows::Get()->GetWindowSystem().HearsMouse()) {
        control.UpdateMouseCursor();
        return false;
    }
    if (OxControl* modal = control.GetActiveModal()) {
        control.UpdateMouseCursor();
        if (modal->Is(OxControlFlag::CancelOnDeactivate)) { // a menu goes when one clicks beside it
            if (isPress)
                modal->EndModal(OxModalValue::Cancel);
        } else if (event.type < OxSystemEvent::MouseMove) { // shows what waits for the user
            OxWindowSystem& system = OxWindows::Get()->GetWindowSystem();
            // Goes from the modal window up through its owners, as showing the modal one alone
            // would leave minimized owners hidden.
            for (OxControl* window = modal; window; window = window->owner)
                if (system.IsMinimized(*window)) // those it belongs to went along
                    system.Show(*window);
            modal->ActivateWindow();
        }
        return false;
    }
    if (event.type < OxSystemEvent::MouseMove && control.Is(OxControlFlag::Embedded))
        window.Activate(); // window managers give the keyboard to the host during every click
    if (!control.Is(OxControlFlag::Active)) {
        OxControl* target = control.FindControlAt(event.x, event.y);
        // A control with InactiveClick gets the mouse without its window being activated.
        // Elsewhere a press activates the window, a popup is activated by a mere move, and an
        // embedded window lets moves through while it stays inactive.
        if (!target || !target->Is(OxControlFlag::InactiveClick)) {
            if (!isPress && !control.Is(OxControlFlag::Popup) && !control.Is(OxControlFlag::Embedded)) {
                control.UpdateMouseCursor();
                return false;
            }
            if (isPress || control.Is(OxControlFlag::Popup))
                control.ActivateWindow();
        }
    }
    // Moves get through even while clicks are blocked.
    return event.type == OxSystemEvent::MouseMove || !OxWindows::Get()->AreClicksBlocked();
}

void OxNativeWindow::OnMouse(const platform::MouseEvent& mouse)
{
    OxSystemEvent event;
    event.type = GetEventType(mouse);
    event.x = mouse.position.x;
    event.y = mouse.position.y;
    event.modifiers = mouse.held;
    event.wheelDelta = mouse.wheel;
    bool isDouble = mouse.kind == platform::MouseEvent::DoubleClicked;
    OxGuard([&] {
        OxControl& target = control; // this may be gone after the first event
        if (!AcceptsMouse(event, isDouble || mouse.kind == platform::MouseEvent::Pressed))
            return;
        // The order of these tests matters: the first event may delete the control, so Exists is
        // asked before a second one is sent. A double click that was handled isn't repeated as a
        // press.
        if (target.DispatchEvent(event) || !isDouble || !Exists(target))
            return;
        // Subtracting the left double click leaves the number of the button, which is the press of
        // that button only as long as LeftButtonDown is 0.
        event.type = OxSystemEvent::Type(event.type - OxSystemEvent::LeftDoubleClick); // two clicks, then
        target.DispatchEvent(event);
    });
}

void OxNativeWindow::OnMouseLeft()
{
    if (OxWindows::Get()->GetWindowSystem().HearsMouse())
        OxGuard([&] { control.OnMouseLeave(); });
}

void OxNativeWindow::OnCaptureLost()
{
    OxGuard([&] { control.OnCaptureLost(); });
}

bool OxNativeWindow::OnKey(const platform::KeyEvent& key)
{
    if (!OxWindows::Get()->GetWindowSystem().HearsKeyboard())
        return true;
    // False is the result when a handler throws, too.
    return OxGuard(false, [&] {
        if (!control.HasNoActiveModal()) // it has the keys, unless it is minimized
            return false;
        OxSystemEvent event;
        OxControl::Point mouse = control.GetMousePosition();
        event.type = key.kind == platform::KeyEvent::Typed      ? OxSystemEvent::Character
                     : key.kind == platform::KeyEvent::Released ? OxSystemEvent::KeyUp
                                                                : OxSystemEvent::KeyDown;
        event.x = mouse.x;
        event.y = mouse.y;
        event.modifiers = key.held;
        event.key = key.key;
        event.character = key.character;
        return control.DispatchEvent(event);
    });
}

void OxNativeWindow::OnFocusGained()
{
    OxGuard([&] {
        // Done even when a modal window is active, whereas the activation event below is sent only
        // when none is.
        control.ActivateWindow(); // or the dialog above it
        if (!control.HasNoActiveModal())
            return;
        OxSystemEvent event;
        event.type = OxSystemEvent::Activation;
        event.active = true;
        control.DispatchEvent(event);
    });
}

void OxNativeWindow::OnFocusLost(platform::Window* next)
{
    OxGuard([&] {
        OxSystemEvent event;
        event.type = OxSystemEvent::Activation;
        // next may be null; otherwise From leads from the platform's window to the control that
        // fills it.
        event.other = next ? &From(*next).control : nullptr;
        control.DispatchEvent(event);
    });
}

void OxNativeWindow::OnCloseRequested()
{
    OxGuard([&] {
        if (control.HasNoActiveModal() && control.QueryClose())
            control.CloseWindowTree();
    });
}

// Some hosts tell it later, or never; menus and dialogs must not stay.
void OxNativeWindow::OnHostClosed()
{
    OxGuard([&] {
        // Comes before Hide, so that the waiting handlers are dealt with while the window is still
        // shown.
        OxWindows::Get()->GetWindowSystem().CancelModalRuns(control);
        control.Hide();
    });
}

void OxNativeWindow::OnFilesDropped(const char* const* paths, int count)
{
    OxGuard([&] {
        OxStringList files;
        for (int i = 0; i < count; i++)
            files.Add(OxString::FromUTF8(paths[i]));
        control.DropFiles(files);
    });
}

void OxNativeWindow::OnTimer(void* timedControl)
{
    // The pointer is cast back without a check, so whoever starts a timer must pass an OxControl*
    // that lives as long as the timer runs.
    OxGuard([&] { ((OxControl*)timedControl)->OnTimer(); });
}
