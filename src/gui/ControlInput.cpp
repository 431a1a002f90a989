/*
 * Routes input through the control tree and keeps track of focus, mouse capture and hovering.
 * DispatchEvent offers an event to PreviewEvent, then to a child, then to HandleEvent, which puts
 * BeforeEvent and AfterEvent around ProcessEvent. The links focusChild, captureChild and
 * hoveredChild lead step by step from the window to the control concerned, so a change has to be
 * carried through the parents. Mouse positions stay relative to the window on the whole way down.
 * Without a native window GetSystem gives null, and cursor, capture and timer calls do nothing.
 */
#include "gui/Control.h"

#include "core/StringList.h"
#include "graphics/Cursor.h"
#include "gui/WindowPlace.h"
#include "gui/styles/Style.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

namespace {
// Ties a mouse button to its flag and its events. Pointers to members let the same code serve all
// three buttons.
struct ButtonEvents {
    OxControlFlag flag;
    OxEvent<OxOnClickParams> OxControl::* click;
    OxEvent<OxOnClickParams> OxControl::* doubleClick;
};

// In the order of the event types
constexpr ButtonEvents Buttons[] = {
    {OxControlFlag::LeftDown, &OxControl::OnClick, &OxControl::OnDoubleClick},
    {OxControlFlag::RightDown, &OxControl::OnRightClick, &OxControl::OnRightDoubleClick},
    {OxControlFlag::MiddleDown, &OxControl::OnMiddleClick, &OxControl::OnMiddleDoubleClick},
};

bool IsPress(const OxSystemEvent& event)
{
    // There is no lower bound: this relies on the presses being the first event types.
    return event.type <= OxSystemEvent::MiddleButtonDown;
}

bool IsRelease(const OxSystemEvent& event)
{
    return event.type >= OxSystemEvent::LeftButtonUp && event.type <= OxSystemEvent::MiddleButtonUp;
}

bool IsDoubleClick(const OxSystemEvent& event)
{
    return event.type >= OxSystemEvent::LeftDoubleClick && event.type <= OxSystemEvent::MiddleDoubleClick;
}

const ButtonEvents& GetButton(const OxSystemEvent& event)
{
    // Needs the press, release and double-click types to come in threes, each in the order of
    // Buttons: type 4 gives index 1, the right button. For other types the result means nothing,
    // so callers test the type first.
    return Buttons[event.type % 3];
}

OxWindowSystem* GetSystem(const OxControl& control)
{
    return control.GetTopWindow()->Is(OxControlFlag::NativeWindow) ? &OxWindows::Get()->GetWindowSystem()
                                                                   : nullptr;
}
} // namespace

// The way of an event

bool OxControl::DispatchEvent(const OxSystemEvent& event)
{
    bool handled = false;
    if (event.IsMouse()) {
        OxControl* child = ChildAt(event.x, event.y);
        if (event.type <= OxSystemEvent::MouseWheel)
            UpdateHover(event.x, event.y, child);
        // Runs at each level before the child sees the event, so a parent can take it away from
        // its children.
        if (PreviewEvent(child, event)) {
            handled = true;
        } else if (captureChild) {
            // While the mouse is captured, the event follows the chain wherever the mouse is, and
            // the result goes back without the steps below.
            return captureChild->DispatchEvent(event);
        } else {
            // If the child can't take the event, this control handles it. The same goes for a
            // control that holds the capture itself: it keeps the mouse even above its own
            // children.
            bool passed = child && child->IsEnabled() && child->Is(OxControlFlag::AcceptsInput) &&
                          child->IsShown() && !HoldsCapture();
            if (passed && child->DispatchEvent(event))
                return true;
            // A button pressed elsewhere and released here has no flag set here, so it can't end
            // as a click.
            if (!IsRelease(event) || Is(GetButton(event).flag)) // a release belongs to its press
                handled = HandleEvent(event);
            // Only the control where the way down ends sets the cursor; those that passed the
            // event on leave it alone.
            if (!passed)
                ApplyCursor(event.x - windowPosition.x, event.y - windowPosition.y);
        }
    } else if (event.IsKeyboard()) {
        // Keys follow focusChild down to the control without one, which is the focused control.
        if (PreviewEvent(focusChild, event))
            handled = true;
        else if (topWindow->focusedControl && focusChild)
            handled = focusChild->DispatchEvent(event);
        else
            handled = HandleEvent(event);
    } else {
        handled = HandleEvent(event);
    }

    // Reached on the way back up, so the innermost control tries its shortcuts first, whereas the
    // preview starts at the window.
    if (!handled && event.type == OxSystemEvent::KeyDown)
        handled = FireKeyboardShortcut(*this, false, event);
    if (!handled && event.type == OxSystemEvent::KeyUp)
        handled = OnKeyboardShortcut.Matches(event.key, event.modifiers, false);
    if (!parent) {
        // The first of these controls that handles the event ends the round.
        for (int i = 0; !handled && i < windowEventControls.GetCount(); i++)
            handled = windowEventControls[i]->OnWindowMouseDown(event);
        if (event.type == OxSystemEvent::KeyDown && event.key == OxKey::F1 && Is(OxControlFlag::HelpKey))
            ShowContextHelp(FindControlAt(event.x, event.y), false);
    }
    // A press that nobody uses moves the window only when it comes from a caption.
    return handled ||
           (IsPress(event) && !Is(OxControlFlag::Independent) && topWindow->Is(OxControlFlag::DragAreaOnly));
}

bool OxControl::HandleEvent(const OxSystemEvent& event)
{
    BeforeEvent(event);
    // Only this result counts as handled; the steps before and after run in either case.
    bool handled = ProcessEvent(event);
    AfterEvent(event);
    return handled;
}

void OxControl::BeforeEvent(const OxSystemEvent& event)
{
    bool repaintsForMouse = Is(OxControlFlag::HotTrack) && !Is(OxControlFlag::Passive);
    if (IsPress(event)) {
        SetFocus();
        if (event.type == OxSystemEvent::LeftButtonDown && Is(OxControlFlag::Link) &&
            IsClickable(ToControl(event)))
            OnPress.Post({{nullptr, this}, {event.x, event.y}});
        // NoCapture holds for the left button only; the others capture regardless.
        if (event.type != OxSystemEvent::LeftButtonDown || !Is(OxControlFlag::NoCapture))
            CaptureMouse();
        // Without this flag DispatchEvent would drop the release that follows.
        Set(GetButton(event).flag);
    } else if (IsDoubleClick(event)) {
        // A double click stands in for the second press, so it needs capture and flag as well for
        // its release to arrive.
        CaptureMouse();
        Set(GetButton(event).flag);
    } else if (event.type == OxSystemEvent::FocusGained || event.type == OxSystemEvent::FocusLost) {
        if (!Is(OxControlFlag::Passive))
            Invalidate();
        return;
    } else if (event.type == OxSystemEvent::Activation) {
        Set(OxControlFlag::Active, event.active);
        if (event.active)
            UpdateMouseCursor();
        return;
    } else if (event.type != OxSystemEvent::MouseEnter) {
        return;
    }
    if (repaintsForMouse)
        Invalidate();
}

void OxControl::AfterEvent(const OxSystemEvent& event)
{
    bool repaintsForMouse = Is(OxControlFlag::HotTrack) && !Is(OxControlFlag::Passive);
    bool inside = IsClickable(ToControl(event));
    OxOnClickParams params{{nullptr, this}, {event.x, event.y}};
    if (IsRelease(event)) {
        // Flag and capture are given up before the click is posted, so its handlers find the
        // button up and the mouse free.
        Set(GetButton(event).flag, false);
        ReleaseMouse();
        if (repaintsForMouse)
            Invalidate();
        // Dragging off the control before letting go cancels the click.
        if (inside && !(event.type == OxSystemEvent::LeftButtonUp && Is(OxControlFlag::OwnClicks)))
            (this->*GetButton(event).click).Post(params);
    } else if (IsDoubleClick(event) && inside) {
        (this->*GetButton(event).doubleClick).Post(params);
    } else if (event.type == OxSystemEvent::MouseLeave) {
        // Once the mouse has left, a release that comes later finds no flag and makes no click.
        for (const ButtonEvents& button : Buttons)
            Set(button.flag, false);
        if (repaintsForMouse)
            Invalidate();
    }
}

bool OxControl::PreviewEvent(OxControl*, const OxSystemEvent& event)
{
    switch (event.type) {
    case OxSystemEvent::MouseMove:
        // Moving or resizing the window comes before anything its controls would do with the
        // mouse.
        return !parent && windowPlace->ContinueWindowDrag(event.x, event.y);
    case OxSystemEvent::LeftButtonUp:
        return !parent && windowPlace->EndWindowDrag(event.x, event.y);
    case OxSystemEvent::KeyDown:
        UpdateMouseCursor();
        return FireKeyboardShortcut(*this, true, event);
    case OxSystemEvent::KeyUp:
        UpdateMouseCursor();
        return OnKeyboardShortcut.Matches(event.key, event.modifiers, true);
    default:
        return false;
    }
}

bool OxControl::ProcessEvent(const OxSystemEvent& event)
{
    bool isKeyDown = event.type == OxSystemEvent::KeyDown;
    if (isKeyDown || event.type == OxSystemEvent::KeyUp) {
        switch (event.key) {
        case OxKey::Tab:
        case OxKey::Left:
        case OxKey::Up:
        case OxKey::Right:
        case OxKey::Down:
            if (isKeyDown) {
                bool back = event.key == OxKey::Tab ? event.Has(OxSystemEvent::Shift)
                                                    : event.key == OxKey::Left || event.key == OxKey::Up;
                back ? FocusPrevious() : FocusNext();
            }
            // The release is used up too, though only the press moves the focus. Escape does the
            // same below.
            return true;
        case OxKey::Escape:
            if (!topWindow->Is(OxControlFlag::CloseOnEscape))
                return false;
            if (isKeyDown && topWindow->QueryClose())
                topWindow->CloseWindowTree();
            return true;
        }
    } else if (event.type == OxSystemEvent::Activation && !event.active && !parent &&
               Is(OxControlFlag::CancelOnDeactivate) && Is(OxControlFlag::Modal) && !FindModalWindow()) {
        // Happens only when a modal window is deactivated and FindModalWindow finds none, so a
        // further modal window on top doesn't cancel this one.
        EndModal(OxModalValue::Cancel);
    }
    return false;
}

bool OxControl::FireKeyboardShortcut(OxControl& source, bool preview, const OxSystemEvent& event)
{
    return OnKeyboardShortcut.Post(OxGetEventProcessor(), &source, event.key, event.modifiers, event.x,
                                   event.y, preview);
}

bool OxControl::RedirectMouseEvent(OxControl& target, OxSystemEvent event)
{
    if (event.IsMouse()) {
        // Shifts the position from this window to the target's: x = 10 in a window at 300 becomes
        // 60 in one at 250. The event is a copy, so the caller's stays as it was.
        Point offset = topWindow->position - target.topWindow->position;
        event.x += offset.x;
        event.y += offset.y;
    }
    return target.DispatchEvent(event);
}

void OxControl::DropFiles(const OxStringList& files)
{
    if (!HasNoActiveModal())
        return;
    Point mouse = GetMousePosition();
    OxControl* target = FindControlAt(mouse.x, mouse.y);
    // The nearest ancestor that accepts drops gets the files; if there is none, they are ignored.
    while (target && !target->Is(OxControlFlag::AcceptsDrops))
        target = target->parent;
    if (target)
        target->OnDropFiles(files);
}

bool OxControl::OnDropFiles(const OxStringList& files)
{
    return parent && parent->OnDropFiles(files);
}

void OxControl::DispatchOwn(OxSystemEvent::Type type)
{
    OxSystemEvent event;
    event.type = type;
    // DispatchEvent looks for the child under the mouse, so such events need a real position.
    if (event.IsMouse()) {
        Point mouse = GetMousePosition();
        event.x = mouse.x;
        event.y = mouse.y;
        event.modifiers = GetKeyState();
    }
    DispatchEvent(event);
}

// Focus

bool OxControl::CanFocus()
{
    return Is(OxControlFlag::TabStop) && Is(OxControlFlag::AcceptsInput) && IsEnabled() &&
           (IsShown() || !IsWindowVisible()); // hidden ones too while the window is being built
}

void OxControl::SetFocus()
{
    // A press on the window activates it even if it can't take the focus.
    if (!parent)
        ActivateWindow();
    OxControl* old = topWindow->focusedControl;
    if (old == this || !CanFocus())
        return;
    topWindow->focusedControl = this;
    // Ends the chain here; the loop then points each parent at the branch that leads to this
    // control.
    focusChild = nullptr;
    for (OxControl* control = this; control->parent; control = control->parent)
        control->parent->focusChild = control;
    // Both events are sent when all links are in place, so HasFocus already answers for the new
    // control.
    if (old)
        old->DispatchOwn(OxSystemEvent::FocusLost);
    DispatchOwn(OxSystemEvent::FocusGained);
}

bool OxControl::HasFocus() const
{
    return topWindow->focusedControl == this;
}

bool OxControl::ContainsFocus() const
{
    if (!topWindow->focusedControl)
        return false;
    // Every link up to the window has to match. Branches that had the focus earlier may keep old
    // links, but these fail where the ways part.
    for (const OxControl* control = this; control->parent; control = control->parent)
        if (control->parent->focusChild != control)
            return false;
    return true;
}

OxControl* OxControl::LinkTraversalOrder(OxControl* previous)
{
    traversalPrevious = previous;
    previous->traversalNext = this;
    OxControl* last = this;
    // Goes depth first and hands the last control of each subtree on to the next sibling. A window
    // W with A, which holds B, and then C gives W, A, B, C.
    for (OxControl* child : children)
        last = child->LinkTraversalOrder(last);
    return last;
}

void OxControl::BuildTraversalOrder()
{
    OxControl* last = LinkTraversalOrder(this);
    // Closes the ring, so that stepping on from the last control starts over at the window. A
    // window without children is linked to itself.
    last->traversalNext = this;
    traversalPrevious = last;
}

OxControl* OxControl::FindFocusable(OxControl* OxControl::* step)
{
    OxControl* found = this->*step;
    // Stops at a null link, after a full turn, or at a control that can take the focus. In the
    // first two cases the starting control is returned.
    while (found && found != this && !found->CanFocus())
        found = found->*step;
    return found ? found : this;
}

void OxControl::FocusNext()
{
    FindFocusable(&OxControl::traversalNext)->SetFocus();
}

void OxControl::FocusPrevious()
{
    FindFocusable(&OxControl::traversalPrevious)->SetFocus();
}

// Capture: each parent knows the child on the way to the control that holds the mouse.

void OxControl::CaptureMouse()
{
    // Marks this control as the end of the chain, which is what HoldsCapture tests.
    captureChild = nullptr;
    if (parent)
        parent->SetCaptureChild(this);
    else if (OxWindowSystem* system = GetSystem(*this))
        system->SetCapture(*this, true);
}

void OxControl::SetCaptureChild(OxControl* child)
{
    captureChild = child;
    // Hovering follows the capture, so a sibling that was hovered gets its leave event now.
    SetHoveredChild(child);
    if (parent)
        parent->SetCaptureChild(this);
    else if (OxWindowSystem* system = GetSystem(*this))
        system->SetCapture(*this, true);
}

void OxControl::ReleaseMouse()
{
    // Takes turns with ReleaseCaptureChain up to the window, clearing the link in each parent; the
    // window then gives the capture back to the system.
    if (parent)
        parent->ReleaseCaptureChain();
    else if (OxWindowSystem* system = GetSystem(*this))
        system->SetCapture(*this, false);
}

void OxControl::ReleaseCaptureChain()
{
    captureChild = nullptr;
    ReleaseMouse();
}

bool OxControl::HoldsCapture() const
{
    return parent && parent->captureChild == this && !captureChild;
}

void OxControl::OnCaptureLost()
{
    if (!parent)
        windowPlace->StopWindowDrag();
    // Goes down the chain before the link is cleared, so the innermost control finishes first.
    if (captureChild)
        captureChild->OnCaptureLost();
    Set(OxControlFlag::Hovered, false);
    captureChild = nullptr;
    for (OxControl* control = this; control;) {
        // Saved first, because the link is cut in the next step.
        OxControl* next = control->hoveredChild;
        control->hoveredChild = nullptr;
        control->Set(OxControlFlag::Hovered, false);
        control = next;
    }
    DispatchOwn(OxSystemEvent::MouseLeave);
    Point mouse = GetMousePosition();
    // Finds out anew what is under the mouse. This needs captureChild to be null by now, or
    // UpdateHover would return at once.
    UpdateHover(mouse.x, mouse.y, nullptr);
}

// Hover

void OxControl::UpdateHover(int x, int y, OxControl* child)
{
    // With the capture held nothing enters or leaves, so dragging out of a pressed control doesn't
    // clear its button flags.
    if (captureChild || topWindow->Is(OxControlFlag::Tracking) || HoldsCapture())
        return;
    SetHoveredChild(child ? child : ChildAt(x, y));
    if (!Is(OxControlFlag::Hovered))
        OnMouseEnter();
}

void OxControl::SetHoveredChild(OxControl* child)
{
    if (child == hoveredChild)
        return;
    // The old child has to leave before the new one is stored, since OnMouseLeave sets the
    // parent's hoveredChild to null and would wipe it out.
    if (hoveredChild)
        hoveredChild->OnMouseLeave();
    hoveredChild = child;
}

void OxControl::OnMouseEnter()
{
    Set(OxControlFlag::Hovered);
    if (parent)
        parent->hoveredChild = this;
    DispatchOwn(OxSystemEvent::MouseEnter);
}

void OxControl::OnMouseLeave()
{
    // Children leave first, so the leave events run from the innermost control outwards.
    SetHoveredChild(nullptr);
    Set(OxControlFlag::Hovered, false);
    captureChild = nullptr;
    if (parent)
        parent->hoveredChild = nullptr;
    DispatchOwn(OxSystemEvent::MouseLeave);
}

// Cursor, mouse and timer

OxStdCursor OxControl::GetCursor(int x, int y, OxCursor*& own)
{
    if (!parent) {
        int borders = windowPlace->GetResizeBorders(x, y);
        // A point on both a side and the top or bottom is a corner and gets the Size cursor.
        bool horizontal = borders & (BorderLeft | BorderRight),
             vertical = borders & (BorderTop | BorderBottom);
        return horizontal && vertical ? OxStdCursor::Size
               : horizontal           ? OxStdCursor::ArrowLR
               : vertical             ? OxStdCursor::ArrowUD
                                      : OxStdCursor::Arrow;
    }
    if (Is(OxControlFlag::Link))
        return OxStdCursor::Link;
    if (!Is(OxControlFlag::Passive))
        return OxStdCursor::Arrow;
    // The parent expects its own coordinates, so the place of this control is added. There is a
    // parent, as a window returned above.
    Point place = GetParentPosition();
    return parent->GetCursor(x + place.x, y + place.y, own);
}

void OxControl::ApplyCursor(int x, int y)
{
    OxWindowSystem* system = GetSystem(*this);
    if (!system)
        return;
    int override = OxWindows::Get()->GetCursorOverride();
    OxCursor* own = nullptr;
    // An override of zero or more wins even in an inactive window; otherwise that one shows the
    // plain arrow.
    OxStdCursor id = override >= 0                          ? (OxStdCursor) override
                     : topWindow->Is(OxControlFlag::Active) ? GetCursor(x, y, own)
                                                            : OxStdCursor::Arrow;
    // A cursor that GetCursor put into own goes before the standard one.
    system->SetCursor(*topWindow, own ? *own : *GetStyle().GetCursor(id, this, GetDrawState()));
}

void OxControl::UpdateMouseCursor()
{
    Point mouse = GetMousePosition();
    // With the mouse outside of this control, the cursor is left to others.
    if (!HitTest(mouse.x, mouse.y))
        return;
    OxControl* target = FindControlAt(mouse.x, mouse.y);
    target->ApplyCursor(mouse.x - target->windowPosition.x, mouse.y - target->windowPosition.y);
}

OxControl::Point OxControl::GetMousePosition() const
{
    OxWindowSystem* system = GetSystem(*this);
    return system ? system->GetCursorPos(*topWindow) : Point();
}

OxControl::Point OxControl::GetMousePositionInControl() const
{
    return GetMousePosition() - windowPosition;
}

OxControl::Point OxControl::GetMouseScreenPosition() const
{
    OxWindowSystem* system = GetSystem(*this);
    return system ? system->GetCursorScreenPos() : Point();
}

// At the mouse. Keys open menus while it rests elsewhere: these appear below the control that has the keys.
OxControl::Point OxControl::GetPopupPosition() const
{
    Point mouse = GetMousePosition();
    const OxControl* opener = topWindow->focusedControl;
    if (!opener || topWindow->HitTest(mouse.x, mouse.y))
        return GetMouseScreenPosition();
    return opener->GetScreenOrigin() + Point{0, opener->size.y};
}

OxControl::Point OxControl::GetScreenOrigin() const
{
    // The mouse is known in screen and window coordinates, and their difference is the window's
    // origin. At 500 on the screen and 120 in the window, a control at 20 starts at 400.
    return GetMouseScreenPosition() + windowPosition - GetMousePosition();
}

bool OxControl::SetMousePosition(int x, int y)
{
    OxWindowSystem* system = GetSystem(*this);
    return system && !OxWindows::Get()->IsTabletMode() &&
           system->SetCursorPos(*topWindow, Point{x, y} + windowPosition);
}

void OxControl::HoldMouse(Point mouse, Point& anchor)
{
    // Puts the mouse back at the anchor, so a drag isn't stopped by the edge of the screen. Where
    // that fails, as in tablet mode, the anchor moves along, and the next step counts from there.
    // Both points are relative to this control.
    if (mouse != anchor && !SetMousePosition(anchor.x, anchor.y))
        anchor = mouse;
}

uint8_t OxControl::GetKeyState() const
{
    OxWindowSystem* system = GetSystem(*this);
    return system ? system->GetKeyState() : 0;
}

void OxControl::SetTimer(int milliseconds)
{
    if (OxWindowSystem* system = GetSystem(*this)) {
        // Set only if there is a system to run the timer, so that KillTimer has nothing to do
        // otherwise.
        Set(OxControlFlag::TimerRunning);
        system->SetTimer(*this, milliseconds);
    }
}

void OxControl::KillTimer()
{
    if (!Is(OxControlFlag::TimerRunning))
        return;
    Set(OxControlFlag::TimerRunning, false);
    // An interval of zero stops the timer.
    if (OxWindowSystem* system = GetSystem(*this))
        system->SetTimer(*this, 0);
}
