/*
 * Takes a top-level control through its life as a native window: creation, showing, hiding,
 * closing and modal runs. Show realizes the window if that is still to be done, which loads its
 * state and settles its sizes before anything is arranged. Owned windows are hidden, shown and
 * closed along with their owner, and the flags ShownAsWindow and Modal record which of them should
 * come back and how. Activation passes through GetActiveModal, so an open modal window gets it in
 * place of the windows below.
 */
#include "gui/Control.h"

#include "gui/WindowPlace.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/styles/Style.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

namespace {
OxWindowSystem& GetSystem()
{
    return OxWindows::Get()->GetWindowSystem();
}
} // namespace

// Life of a window

void OxControl::CreateWindow(OxControl* newOwner, const OxString& title, bool showInTaskbar,
                             Point newPosition, Point newSize)
{
    if (newOwner)
        style = newOwner->topWindow->style;
    if (controlType <= OxControlType::NoBackground || controlType == OxControlType::Control)
        controlType = OxControlType::Window;
    if (captionType == OxCaptionType::None)
        captionType = OxCaptionType::Large;
    caption = title;
    position = newPosition;
    // The size is scaled but the position isn't; a requested size of zero becomes 1.
    size = {std::max(1, ScaleX(newSize.x)), std::max(1, ScaleY(newSize.y))};
    Set(OxControlFlag::TabStop, false);
    GetSystem().CreateNativeWindow(*this, title, showInTaskbar, position, size);
    // Has to be set before SetOwner, which tells the window system of the owner only if this flag
    // is on.
    Set(OxControlFlag::NativeWindow);
    OxWindows::Get()->AddWindow(this);
    SetOwner(newOwner);
    windowEventControls.Add(this);
}

void OxControl::RealizeWindow()
{
    topWindow->Set(OxControlFlag::Realized, false);
    bool loadsState = Is(OxControlFlag::AutoSaveState) && !Is(OxControlFlag::StateLoaded);
    // State comes first because it can collapse the control, which the sizes below depend on.
    // StateLoaded, Adapted and MinimalDetected keep these steps from being repeated when the
    // window is realized again.
    if (loadsState) {
        LoadStateFile();
        Set(OxControlFlag::StateLoaded);
    }
    if (Is(OxControlFlag::Collapsed))
        collapsedSize = GetStyle().GetCaptionExtent(*this);
    topWindow->BuildTraversalOrder();
    if (!Is(OxControlFlag::Adapted)) {
        AdaptSizes();
        Set(OxControlFlag::Adapted);
    }
    if (Is(OxControlFlag::DetectMinimal) && !Is(OxControlFlag::MinimalDetected)) {
        ApplyStyleDefaultSizes();
        DetectMinimalSize();
        Set(OxControlFlag::MinimalDetected);
        uint8_t adapt = GetAdaptFlags();
        Set(OxControlFlag::ResizableX, adapt & AdaptX);
        Set(OxControlFlag::ResizableY, adapt & AdaptY);
    }
    topWindow->Set(OxControlFlag::Realized);
    windowPlace->UpdateShape();
    ArrangeAll();
    // A place restored from the state file wins over centring. The flag is cleared only now, since
    // GetWorkArea reads it to choose the owner's screen while sizes are computed.
    if (Is(OxControlFlag::MoveToCenter)) {
        if (!loadsState || !Is(OxControlFlag::RectRestored))
            windowPlace->CenterOnScreen();
        Set(OxControlFlag::MoveToCenter, false);
    }
    Invalidate();
    UpdateMouseCursor();
}

void OxControl::Show()
{
    Set(OxControlFlag::ShownAsWindow);
    Set(OxControlFlag::Visible);
    {
        // The block ends the pause before the layout is updated or the window realized.
        LayoutPause pause(*this);
        windowPlace->SyncFromNativeWindow(true);
    }
    if (Is(OxControlFlag::Realized))
        UpdateLayout();
    else
        RealizeWindow();
    if (!focusedControl && traversalPrevious)
        traversalPrevious->FocusNext();
    GetSystem().Show(*this);
    // Brings back the owned windows that were merely hidden: Hide leaves their ShownAsWindow set,
    // whereas CloseWindow clears it.
    for (int i = 0; i < ownedWindows.GetCount(); i++)
        if (ownedWindows[i]->Is(OxControlFlag::ShownAsWindow))
            ownedWindows[i]->Show();
}

void OxControl::Hide()
{
    Set(OxControlFlag::Modal, false);
    // With SaveOnlyOnOK, a result greater than OK leaves the state file as it was.
    bool keepsState = !Is(OxControlFlag::SaveOnlyOnOK) || modalResult <= OxModalValue::OK;
    if (!parent && Is(OxControlFlag::AutoSaveState) && keepsState)
        SaveStateFile();
    for (int i = 0; i < ownedWindows.GetCount(); i++) {
        OxControl& owned = *ownedWindows[i];
        bool isModal = owned.Is(OxControlFlag::Modal);
        owned.Hide();
        owned.Set(OxControlFlag::Modal, isModal); // it comes back with this one
    }
    ReleaseMouse();
    if (Is(OxControlFlag::NativeWindow))
        GetSystem().Hide(*this);
    Set(OxControlFlag::Visible, false);
    NotifyHidden();
}

bool OxControl::QueryClose()
{
    return !Is(OxControlFlag::AskBeforeClosing) ||
           OxShowQuestion(OxTranslate("Are you sure you want to close the application?"), this, true);
}

void OxControl::CloseWindow()
{
    // Closing one window can remove others from the list, so the index is checked again each time.
    // If closing the last of three leaves just one, index 1 is skipped and index 0 is closed next.
    for (int i = ownedWindows.GetCount(); i-- > 0;)
        if (i < ownedWindows.GetCount())
            ownedWindows[i]->CloseWindow();
    // A window already hidden gets no second NotifyClose, though its owned windows have been
    // closed by now.
    if (!Is(OxControlFlag::Visible))
        return;
    Hide();
    Set(OxControlFlag::ShownAsWindow, false);
    if (owner)
        owner->ActivateWindow();
    NotifyClose();
}

void OxControl::CloseWindowTree()
{
    for (int i = ownedWindows.GetCount(); i-- > 0;)
        if (i < ownedWindows.GetCount())
            ownedWindows[i]->CloseWindowTree();
    if (Is(OxControlFlag::Modal))
        EndModal(OxModalValue::Cancel);
    else
        CloseWindow();
}

// Modal runs

void OxControl::PrepareModal(OxControl* newOwner, bool async)
{
    SetOwner(newOwner);
    // Set before ActivateWindow, because GetActiveModal stops climbing at a modal window. Without
    // the flag it would go on to the owners and might choose another window.
    Set(OxControlFlag::Modal);
    Set(OxControlFlag::AsyncModal, async);
    modalResult = OxModalValue::None;
    // Showing it may take the focus away for a moment.
    bool cancels = Is(OxControlFlag::CancelOnDeactivate);
    Set(OxControlFlag::CancelOnDeactivate, false);
    Show();
    ActivateWindow();
    Set(OxControlFlag::CancelOnDeactivate, cancels);
}

int OxControl::RunModal(OxControl* newOwner)
{
    PrepareModal(newOwner, false);
    GetSystem().RunModalLoop(*this);
    int result = modalResult;
    Set(OxControlFlag::ShownAsWindow, false);
    // Hide still reads modalResult to decide on saving. It also has to come before the owner is
    // activated, or FindModalWindow could return this window again.
    Hide();
    if (owner) {
        owner->modalResult = OxModalValue::None;
        owner->ActivateWindow();
    }
    return result;
}

void OxControl::ShowModalAsync(OxControl* newOwner)
{
    PrepareModal(newOwner, true);
}

void OxControl::EndModal(int result)
{
    if (!Is(OxControlFlag::Modal)) {
        CloseWindow();
    } else if (Is(OxControlFlag::AsyncModal)) {
        // Stored before closing, because Hide looks at the result when SaveOnlyOnOK is set.
        modalResult = result;
        CloseWindow();
    } else {
        GetSystem().EndModal(*this, result);
    }
}

OxControl* OxControl::FindModalWindow() const
{
    // The flag alone isn't enough: Hide restores Modal on owned windows that it has just hidden.
    for (OxControl* window : ownedWindows)
        if (window->Is(OxControlFlag::Modal) && window->IsShown())
            return window;
    for (OxControl* window : ownedWindows)
        if (OxControl* found = window->FindModalWindow())
            return found;
    return nullptr;
}

OxControl* OxControl::GetActiveModal() const
{
    // Climbs to the nearest modal window or the outermost owner, then descends to the last modal
    // one. If a main window owns modal A and A owns modal B, the main window and A both get B,
    // while B gets null and ActivateWindow falls back to B itself.
    const OxControl* base = topWindow;
    while (!base->Is(OxControlFlag::Modal) && base->owner)
        base = base->owner;
    OxControl* found = nullptr;
    while (OxControl* above = (found ? found : base)->FindModalWindow())
        found = above;
    return found;
}

void OxControl::ActivateWindow()
{
    OxControl* modal = GetActiveModal();
    OxControl* window = modal ? modal : topWindow;
    if (window->Is(OxControlFlag::NativeWindow))
        GetSystem().Activate(*window);
}

void OxControl::SetOwner(OxControl* window)
{
    OxControl* newOwner = window ? window->topWindow : nullptr;
    if (newOwner == owner)
        return;
    if (owner)
        owner->ownedWindows.RemoveAt(owner->ownedWindows.IndexOf(this));
    owner = newOwner;
    if (owner) {
        owner->ownedWindows.Add(this);
        InheritStyle(owner);
    }
    // Before the native window exists, only the lists and the style are changed; CreateWindow sets
    // the flag first for this reason.
    if (!Is(OxControlFlag::NativeWindow))
        return;
    GetSystem().SetOwnerWindow(*this, owner);
    if (Is(OxControlFlag::ChildOfOwner))
        EmbedInHostWindow(owner ? GetSystem().GetNativeHandle(*owner) : 0);
}

// Place on the screen

// A window that has no place yet will lie where its owner does.
OxRectangle OxControl::GetWorkArea() const
{
    return OxGetWorkArea(topWindow->Is(OxControlFlag::MoveToCenter) ? topWindow->owner : topWindow);
}

void OxControl::PlaceOnScreen(Point point)
{
    OxRectangle area = GetSystem().GetWorkArea(&point);
    Point extent = GetCurrentSize();
    // In an area from 0 to 1919, a window 300 wide starts at 1620 at most, so a point at 1800 is
    // moved there. The outer max makes a window larger than the area start at its left or top
    // edge.
    windowPlace->SetWindowPosition({std::max(area.x1, std::min(point.x, area.x2 - extent.x + 1)),
                                    std::max(area.y1, std::min(point.y, area.y2 - extent.y + 1))});
}

bool OxControl::IsWindowVisible() const
{
    return topWindow->Is(OxControlFlag::NativeWindow) && GetSystem().IsWindowVisible(*topWindow);
}

void OxControl::EmbedInHostWindow(uintptr_t hostWindow)
{
    GetSystem().EmbedInHostWindow(*this, hostWindow);
    // A host of 0 clears the flag, which lets OnWindowMouseDown drag the window again.
    Set(OxControlFlag::Embedded, hostWindow != 0);
}

void OxControl::ProcessPendingMessages()
{
    GetSystem().ProcessPendingMessages();
}

bool OxControl::OnWindowMouseDown(const OxSystemEvent& event)
{
    if (parent || event.type != OxSystemEvent::LeftButtonDown)
        return false;
    // Borders are tested before dragging, so a window that can't be dragged may still be resized.
    // Without DragAreaOnly, a press anywhere else in a draggable window moves it; with it, only
    // one in the caption does.
    if (int borders = windowPlace->GetResizeBorders(event.x, event.y)) {
        ReleaseCaptureChain();
        windowPlace->BeginWindowResize(borders);
        return true;
    }
    if (!Is(OxControlFlag::Draggable) || Is(OxControlFlag::Embedded) ||
        (Is(OxControlFlag::DragAreaOnly) && !GetStyle().IsInCaption(*this, event.x, event.y)))
        return false;
    ReleaseCaptureChain();
    windowPlace->BeginWindowDrag(event.x, event.y);
    return true;
}
