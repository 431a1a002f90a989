/*
 * Places the controls of a tree, follows changes of their size and state, and carries repaints
 * down to them. Changes set a flag or size first and then lay out or invalidate, which has no
 * effect until the top window is Realized. Rectangles are relative to their own control, while
 * windowPosition counts from the corner of the window and builds on that of the parent.
 * Invalidating only reports areas; PrepareUpdate turns them into a paintRect for each control, and
 * PaintTree then draws from it.
 */
#include "gui/Control.h"

#include "graphics/DrawerUsingStyle.h"
#include "gui/WindowPlace.h"
#include "gui/layouts/Layout.h"
#include "gui/styles/Style.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

// Where it is

OxControl::Point OxControl::GetCurrentSize()
{
    if (!Is(OxControlFlag::Collapsed))
        return size;
    // A zero side means that collapsing leaves it alone: a size of 200 x 100 with a collapsedSize
    // of {0, 20} gives 200 x 20.
    return {collapsedSize.x ? collapsedSize.x : size.x, collapsedSize.y ? collapsedSize.y : size.y};
}

OxControl::Point OxControl::GetParentPosition()
{
    if (Is(OxControlFlag::Overlay) || (Is(OxControlFlag::FixedPosition) && Is(OxControlFlag::LaidOut)))
        return position;
    Point result = position + contentOffset;
    // Laid-out children skip the client corner. With position {10, 5}, contentOffset {0, -20} and
    // a client corner at {4, 24}, a free child lands at {14, 9}, a laid-out one at {10, -15}.
    if (parent && !Is(OxControlFlag::LaidOut))
        result = result + Point{parent->clientRect.x1, parent->clientRect.y1};
    return result;
}

OxRectangle OxControl::GetArea()
{
    Point extent = GetCurrentSize();
    // Edges are inclusive: a width of 100 runs from 0 to 99. Hence {0, 0, -1, -1} stands for an
    // empty rectangle further down.
    return {0, 0, extent.x - 1, extent.y - 1};
}

OxRectangle OxControl::GetRectInParent()
{
    Point corner = GetParentPosition();
    return GetArea().GetMoved(corner.x, corner.y);
}

void OxControl::UpdateWindowPosition()
{
    // Reads the parent's windowPosition, so that one has to be updated first.
    windowPosition = parent ? parent->windowPosition + GetParentPosition() : Point();
}

bool OxControl::IsShown()
{
    for (OxControl* control = this; control; control = control->parent)
        if (!control->Is(OxControlFlag::Visible))
            return false;
    return HasArea();
}

bool OxControl::HasArea()
{
    Point extent = GetCurrentSize();
    return extent.x > 0 && extent.y > 0;
}

bool OxControl::IsEnabled() const
{
    if (!Is(OxControlFlag::Enabled))
        return false;
    for (const OxControl* control = this; control->parent; control = control->parent) {
        // Independent lifts only the parent's ChildrenEnabled; an ancestor that is disabled itself
        // still disables the control.
        if (!control->Is(OxControlFlag::Independent) && !control->parent->Is(OxControlFlag::ChildrenEnabled))
            return false;
        if (!control->parent->Is(OxControlFlag::Enabled))
            return false;
    }
    return true;
}

OxRectangle OxControl::GetClientRect()
{
    OxRectangle rectangle = contentRect;
    GetStyle().AdjustClientRect(*this, rectangle);
    return rectangle;
}

bool OxControl::HitTest(int x, int y)
{
    return GetStyle().HitTest(*this, x - windowPosition.x, y - windowPosition.y);
}

OxControl* OxControl::ChildAt(int x, int y)
{
    // Where children overlap, the first one in the list that is visible and hit wins.
    for (OxControl* child : children)
        if (child->Is(OxControlFlag::Visible) && child->HitTest(x, y))
            return child;
    return nullptr;
}

OxControl* OxControl::FindControlAt(int x, int y)
{
    OxControl* found = this;
    while (OxControl* child = found->ChildAt(x, y))
        found = child;
    return found;
}

// Changes

void OxControl::SetSize(int width, int height)
{
    // The limit is applied before the comparison, so asking again for a size beyond it counts as
    // no change.
    if (!parent) {
        width = std::min(width, windowPlace->maximalSize.x);
        height = std::min(height, windowPlace->maximalSize.y);
    }
    if (size == Point{width, height})
        return;
    size = {width, height};
    if (!parent) {
        if (Is(OxControlFlag::Realized))
            UpdateLayout();
        if (Is(OxControlFlag::NativeWindow)) {
            OxWindows::Get()->GetWindowSystem().SetWindowSize(*this, size);
            OnSizeChanged(size);
        }
    } else if (topWindow->Is(OxControlFlag::Realized)) {
        // The size of a laid-out control can shift its siblings, so the parent arranges all of
        // them; a free one repaints only itself.
        if (Is(OxControlFlag::LaidOut)) {
            parent->ArrangeAll();
            parent->Invalidate();
        } else {
            Invalidate();
        }
    }
}

void OxControl::Resize(int width, int height)
{
    if (size == Point{width, height})
        return;
    // While collapsed, the full size stays untouched for the time it is expanded again. Otherwise
    // the minimum holds for each side: with a minimum of {80, 60}, Resize(50, 100) gives {80,
    // 100}.
    if (!Is(OxControlFlag::Collapsed))
        size = {std::max(width, minimalSize.x), std::max(height, minimalSize.y)};
    if (Is(OxControlFlag::Realized))
        UpdateLayout();
}

void OxControl::SetDefaultSize()
{
    size = GetStyle().GetDefaultSize(*this);
    minimalSize = Point();
}

void OxControl::SetCollapsed(bool on)
{
    if (Is(OxControlFlag::Collapsed) == on)
        return;
    Set(OxControlFlag::Collapsed, on);
    OnCollapseChanged();
    // The group is a chain that may close into a ring, so the walk ends at null or back here.
    // Setting the flag directly keeps the others from starting the same walk.
    for (OxControl* control = collapseNext; control && control != this; control = control->collapseNext)
        control->Set(OxControlFlag::Collapsed, on);
    if (!topWindow->Is(OxControlFlag::Realized))
        return;
    DispatchOwn(OxSystemEvent::CollapseChanged);
    if (parent) {
        parent->ArrangeAll();
        parent->Invalidate();
        return;
    }
    UpdateLayout();
    if (Is(OxControlFlag::NativeWindow)) {
        OxWindows::Get()->GetWindowSystem().SetWindowSize(*this, GetCurrentSize());
        OnSizeChanged(GetCurrentSize());
    }
}

void OxControl::SetVisible(bool on)
{
    if (Is(OxControlFlag::Visible) == on)
        return;
    // Has to be asked before the flag changes: afterwards a control being hidden would deny that
    // it was shown, and NotifyHidden would be skipped.
    bool wasShown = IsShown();
    Set(OxControlFlag::Visible, on);
    if (wasShown)
        NotifyHidden();
    // Two controls may link to each other: the flag is already set, so the call that comes back
    // returns at once.
    if (linkedControl)
        linkedControl->SetVisible(on);
    if (!topWindow->Is(OxControlFlag::Realized))
        return;
    // Comes after the flag is cleared, so that IsShown already says no for this control and its
    // contents while a new focus is sought.
    if (!on && ContainsFocus())
        FocusNext();
    if (!parent) {
        Invalidate();
    } else if (parent->IsShown()) {
        // A laid-out control gives or takes room, so the parent is laid out anew; a free one only
        // uncovers or covers its own rectangle.
        if (Is(OxControlFlag::LaidOut))
            parent->UpdateLayout();
        else
            parent->InvalidateRect(GetRectInParent());
    }
}

void OxControl::SetEnabled(bool on)
{
    if (Is(OxControlFlag::Enabled) == on)
        return;
    Set(OxControlFlag::Enabled, on);
    Invalidate();
    if (linkedControl)
        linkedControl->SetEnabled(on);
    if (!on && ContainsFocus())
        FocusNext();
}

void OxControl::SetControlsEnabled(const OxControlList& controls, bool on)
{
    for (OxControl* control : controls)
        control->SetEnabled(on);
}

void OxControl::ActualiseControls(const OxControlList& controls)
{
    for (OxControl* control : controls)
        control->Actualise();
}

void OxControl::NotifyHidden()
{
    OxRenderer::ReleaseBackBuffer(*this);
    DispatchOwn(OxSystemEvent::Hidden);
    // Children with their own Visible flag off are left out, as they weren't shown before either.
    for (OxControl* child : children)
        if (child->Is(OxControlFlag::Visible))
            child->NotifyHidden();
}

// Layout

void OxControl::UpdateLayout()
{
    if (!topWindow->Is(OxControlFlag::Realized))
        return;
    if (!parent) {
        RealizeWindow();
    } else if (Is(OxControlFlag::Visible)) {
        Invalidate();
        ArrangeAll();
    }
}

void OxControl::ArrangeAll()
{
    if (!topWindow->Is(OxControlFlag::Realized))
        return;
    ArrangeChildren();
    // Parents come before their children, because a child's place in the window builds on its
    // parent's.
    for (OxControl* child : children)
        if (child->Is(OxControlFlag::Visible))
            child->ArrangeAll();
    Set(OxControlFlag::Arranged);
}

void OxControl::ComputeRects()
{
    contentRect = clientRect = GetStyle().GetContentRect(*this);
    AddStateExtent(contentRect, clientRect);
    // Kept before the layouts take their share of clientRect.
    childrenRect = clientRect;
}

void OxControl::PlaceChildren()
{
    ComputeRects();
    UpdateWindowPosition();
    // Has to precede the layouts, since GetCurrentSize of a collapsed child reads collapsedSize.
    for (OxControl* child : children)
        if (child->Is(OxControlFlag::Collapsed))
            child->collapsedSize = GetStyle().GetCaptionExtent(*child);
    OxRectangle rest = clientRect;
    // Each layout gets what the earlier ones left over, so their order matters. The last remainder
    // becomes clientRect and goes to clientControl.
    for (OxLayout* layout : layouts)
        rest = layout->Place(*this, rest);
    clientRect = rest;
    contentRect = contentRect.GetIntersection(clientRect);
    if (clientControl)
        clientControl->PlaceInCell(clientRect);
}

uint8_t OxControl::GetAdaptFlags()
{
    uint8_t flags = 0;
    if (clientControl && clientControl->Is(OxControlFlag::Visible))
        flags = clientControl->GetAdaptFlags();
    for (OxLayout* layout : layouts)
        flags |= layout->GetAdaptFlags();
    return flags;
}

void OxControl::ApplyStyleDefaultSizes()
{
    if (Is(OxControlFlag::LaidOut) && Is(OxControlFlag::StyleDefaultSize))
        size = GetStyle().GetDefaultSize(*this);
    for (OxControl* child : children)
        child->ApplyStyleDefaultSizes();
}

void OxControl::ResetMinimalSize()
{
    // The flag belongs to the window, so the whole window is laid out again.
    topWindow->Set(OxControlFlag::MinimalDetected, false);
    topWindow->UpdateLayout();
}

// Painting

void OxControl::InvalidateRect(const OxRectangle& rectangle)
{
    if (!topWindow->Is(OxControlFlag::Realized) || topWindow->Is(OxControlFlag::Frozen) || !IsShown())
        return;
    OxRectangle visible = rectangle.GetIntersection(visibleRect);
    // The system is told only if the renderer returns true, and in window coordinates, hence the
    // move by windowPosition.
    if (!visible.IsEmpty() && OxRenderer::Invalidate(*this, visible) &&
        topWindow->Is(OxControlFlag::NativeWindow))
        OxWindows::Get()->GetWindowSystem().InvalidateRect(
            *topWindow, visible.GetMoved(windowPosition.x, windowPosition.y));
}

void OxControl::Invalidate()
{
    InvalidateRect(visibleRect);
}

void OxControl::RepaintNow()
{
    Invalidate();
    UpdateWindow();
}

void OxControl::UpdateWindow()
{
    if (topWindow->Is(OxControlFlag::Realized) && topWindow->Is(OxControlFlag::NativeWindow))
        OxWindows::Get()->GetWindowSystem().UpdateWindow(*topWindow);
}

void OxControl::PrepareUpdate(const OxRectangle* area)
{
    if (topWindow->Is(OxControlFlag::Frozen))
        return;
    // What the parent repaints over this control joins what it invalidated itself; a null area
    // adds nothing.
    paintRect = area ? pendingRect.GetUnion(*area) : pendingRect;
    for (OxControl* child : children) {
        if (!child->Is(OxControlFlag::Visible) || !child->HasArea()) {
            child->pendingRect = {0, 0, -1, -1};
            continue;
        }
        Point place = child->GetParentPosition();
        // Cuts the area to the child and moves it into the child's coordinates. A paintRect of {0,
        // 0, 49, 49} and a 20 x 20 child at {40, 10} give {40, 10, 49, 29}, passed on as {0, 0, 9,
        // 19}.
        OxRectangle part = child->GetRectInParent().GetIntersection(paintRect).GetMoved(-place.x, -place.y);
        child->PrepareUpdate(part.IsEmpty() ? nullptr : &part);
    }
    pendingRect = {0, 0, -1, -1};
}

void OxControl::PaintTree()
{
    if (!Is(OxControlFlag::Visible) || !HasArea())
        return;
    // PrepareUpdate returns early for a frozen window and leaves paintRect as it was, so the whole
    // visible area is taken instead.
    OxRectangle part =
        topWindow->Is(OxControlFlag::Frozen) ? visibleRect : paintRect.GetIntersection(visibleRect);
    if (!part.IsEmpty())
        OxRenderer::RenderControl(*this, part);
    // Children are visited even if this control had nothing to draw. They come after it and so lie
    // on top; the callbacks come last, above both.
    for (OxControl* child : children)
        child->PaintTree();
    paintCallbacks.Call({nullptr, this});
}

uint8_t OxControl::GetDrawState()
{
    uint8_t state = 0;
    if (IsEnabled())
        state |= StateEnabled;
    if (HasFocus())
        state |= StateFocused;
    if (Is(OxControlFlag::HotTrack) && Is(OxControlFlag::Hovered))
        state |= StateHot;
    if (Is(OxControlFlag::ShowPressed) && Is(OxControlFlag::LeftDown))
        state |= StatePressed;
    return state;
}

void OxControl::PaintFrame(OxDrawer& drawer)
{
    // A window with a shape bitmap is copied from it, and the style paints nothing here.
    if (parent || !windowPlace->shapeBitmap)
        GetStyle().PaintControl(*this, drawer);
    else
        drawer.BitBlt(windowPlace->shapeBitmap->GetBounds(), *windowPlace->shapeBitmap, 0, 0, 255,
                      OxColorOp::Copy);
}

OxDrawerToOxBitmap* OxControl::CreateDrawer()
{
    // The caller owns the drawer and has to delete it.
    return new OxDrawerUsingStyle<OxDrawerToOxBitmap>(this, &GetStyle());
}

OxDrawer& OxControl::GetWindowDrawer()
{
    return OxWindows::Get()->GetWindowSystem().GetWindowDrawer(*topWindow);
}

void OxControl::ReleaseStyleData()
{
    if (!Is(OxControlFlag::StylePrepared))
        return;
    // Cleared first, so a second call returns at once.
    Set(OxControlFlag::StylePrepared, false);
    OxRenderer::ReleaseBackBuffer(*this);
    GetStyle().ReleaseControl(*this);
    for (OxControl* child : children)
        child->ReleaseStyleData();
}
