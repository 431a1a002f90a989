/*
 * Turns mouse and key events into changes of a value. A press calls BeginDrag, moves go to DragTo,
 * and a release, or the loss of the mouse, calls EndDrag; the whole drag counts as one edit. Wheel
 * and keys change the value directly, and modifiers choose the end of a range and the speed.
 */
#include "gui/controls/ControlValueDrag.h"

bool OxControlValueDrag::ProcessEvent(const OxSystemEvent& event)
{
    Point point = ToControl(event);
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
    case OxSystemEvent::LeftDoubleClick:
        if (!IsClickArea(point, event.modifiers))
            BeginDrag(event, GetTargetFor(event.modifiers));
        return true;
    case OxSystemEvent::MiddleButtonDown:
        BeginDrag(event, GetTargetFor(event.modifiers));
        return true;
    case OxSystemEvent::RightButtonDown:
        ResetToDefault();
        return true;
    case OxSystemEvent::LeftButtonUp:
    case OxSystemEvent::MiddleButtonUp:
    case OxSystemEvent::RightButtonUp:
        // The release of any button ends a drag, so the click area counts only when none is going
        // on.
        if (dragging)
            EndDrag();
        else if (IsClickArea(point, event.modifiers)) {
            if (event.type == OxSystemEvent::LeftButtonUp)
                OnAreaClick();
            else if (event.type == OxSystemEvent::RightButtonUp)
                AskValue(Maximum);
        }
        return true;
    case OxSystemEvent::MouseMove:
        if (!dragging)
            break;
        DragTo(point, event.modifiers);
        return true;
    case OxSystemEvent::MouseWheel:
        StepValue(event.GetWheelSteps() * wheelFactor, GetTargetFor(event.modifiers));
        return true;
    case OxSystemEvent::MouseLeave: // while dragging: another window took the mouse
    case OxSystemEvent::Hidden:
        // Does nothing without a drag; the base class gets the event in either case.
        EndDrag();
        break;
    case OxSystemEvent::KeyDown:
    case OxSystemEvent::KeyUp:
        if (ProcessKey(event))
            return true;
        break;
    default:
        break;
    }
    return OxControlValue::ProcessEvent(event);
}

bool OxControlValueDrag::ProcessKey(const OxSystemEvent& event)
{
    Target target = GetTargetFor(event.modifiers);
    bool down = event.type == OxSystemEvent::KeyDown;
    switch (event.key) {
    case OxKey::Home:
    case OxKey::End:
        // The comparison gives 1 for End and 0 for Home, the two ends of the normalized range.
        if (down)
            SetNormalizedValue(event.key == OxKey::End, target);
        return true;
    case OxKey::Left:
    case OxKey::Down:
        if (down)
            StepValue(-1, target);
        return true;
    case OxKey::Right:
    case OxKey::Up:
        if (down)
            StepValue(1, target);
        return true;
    case OxKey::Back:
    case OxKey::Escape:
        // Uses the dragged end, not the one the modifiers choose. If 0.2 of a range 0.2 to 0.6 was
        // dragged to 0.8, the ends are now 0.6 and 0.8; setting the upper to 0.2 makes them change
        // places again, back to 0.2 and 0.6.
        if (dragging && down)
            SetNormalizedValue(rememberedPosition, dragTarget);
        // Outside a drag these keys pass on to the base class.
        return dragging;
    default:
        return false;
    }
}

bool OxControlValueDrag::IsClickArea(Point, uint8_t modifiers)
{
    return entryEnabled && modifiers & OxSystemEvent::Shift;
}

OxControlValue::Target OxControlValueDrag::GetTargetFor(uint8_t modifiers) const
{
    return GetMaximumValue() && modifiers & OxSystemEvent::Alt ? Maximum : Value;
}

void OxControlValueDrag::BeginDrag(const OxSystemEvent& event, Target target)
{
    if (!GetValue())
        return;
    // A second button pressed during a drag restarts it from there but must not nest the edit,
    // since EndDrag closes it just once.
    if (!dragging)
        BeginEdit();
    dragging = true;
    anchor = ToControl(event);
    dragTarget = target;
    rememberedPosition = GetTarget(target)->GetNormalized();
    // No distance yet, so no step here; an override may already act on the point.
    DragTo(anchor, event.modifiers);
}

void OxControlValueDrag::DragTo(Point point, uint8_t modifiers)
{
    bool fine = modifiers & OxSystemEvent::Ctrl || Is(OxControlFlag::MiddleDown);
    // Upward is positive: 3 pixels up give 12 small steps with a factor of 4, or 3 when fine. The
    // anchor stays the same, so the pointer has to be put back after each move or the distance
    // would count again.
    StepValue((anchor.y - point.y) * (fine ? 1 : dragFactor), dragTarget);
    HoldMouse(point, anchor);
}

void OxControlValueDrag::EndDrag()
{
    if (!dragging)
        return;
    dragging = false;
    EndEdit();
}

OxStdCursor OxControlValueDrag::GetCursor(int x, int y, OxCursor*&)
{
    if (dragging)
        return dragCursor;
    return IsClickArea({x, y}, GetKeyState()) ? OxStdCursor::Link : idleCursor;
}
