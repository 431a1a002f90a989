/*
 * Builds and takes apart the tree of controls and sets their captions, look and style. A control
 * enters its parent's list when constructed, and its destructor deletes its children and then
 * unlinks it through LeaveTree. The style, the focused control and the list for unhandled events
 * are kept in the top window, which all controls of a tree share. Some setters lay out or repaint
 * at once; others only store the value, and the caller has to call UpdateLayout or Invalidate.
 */
#include "gui/Control.h"

#include "gui/CaptionButton.h"
#include "gui/WindowPlace.h"
#include "gui/dialogs/ContextHelp.h"
#include "gui/layouts/Layout.h"
#include "gui/styles/Style.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

// Members are initialised in the order of their declaration, so WindowPlace gets this control
// before `parent`, `topWindow` and `id` are set, and its constructor must not read them.
OxControl::OxControl(OxControl* parent, const OxString& givenID)
    : windowPlace(parent ? nullptr : new WindowPlace(*this)), parent(parent),
      topWindow(parent ? parent->topWindow : this), id(givenID)
{
    static int counter = 0; // of the GUI thread
    if (id.IsEmpty())
        id = OxString::FromInt64(counter++);
    if (parent)
        parent->children.Add(this);
}

OxControl::~OxControl()
{
    if (Is(OxControlFlag::NativeWindow))
        OxWindows::Get()->GetWindowSystem().CancelModalRuns(*this);
    // The loop relies on SetOwner(nullptr) to take the window off this list.
    while (!ownedWindows.IsEmpty()) {
        OxControl* owned = ownedWindows.GetLast();
        owned->SetOwner(nullptr);
        owned->CloseWindowTree();
    }
    KillTimer();
    if (Is(OxControlFlag::NativeWindow)) { // untold: handlers may use what a derived class has destroyed
        Set(OxControlFlag::Visible, false);
        OxWindows::Get()->GetWindowSystem().DestroyNativeWindow(*this);
    }
    if (owningLayout)
        owningLayout->Remove(this);
    layouts.Clear();
    ReleaseStyleData();
    captionButtonList.Clear();
    // Each child removes itself from `children` in LeaveTree, so index 0 is the next one every
    // time. This must come while `topWindow` and the lists here still exist, since the children
    // use them.
    while (!children.IsEmpty())
        delete (OxControl*)children[0];
    LeaveTree();
    if (Is(OxControlFlag::NativeWindow)) {
        SetOwner(nullptr);
        OxWindows::Get()->RemoveWindow(this);
    }
}

// Nothing refers to the control afterwards.
void OxControl::LeaveTree()
{
    if (traversalNext && traversalNext != this)
        traversalNext->traversalPrevious = traversalPrevious;
    if (traversalPrevious && traversalPrevious != this)
        traversalPrevious->traversalNext = traversalNext;
    if (!parent)
        return;
    if (parent->captureChild == this)
        ReleaseMouse();
    if (topWindow->focusedControl == this)
        topWindow->focusedControl = nullptr;
    for (OxControl** pointer : {&parent->focusChild, &parent->hoveredChild, &parent->clientControl})
        if (*pointer == this)
            *pointer = nullptr;
    for (OxControl* sibling : parent->children) {
        if (sibling->linkedControl == this)
            sibling->linkedControl = nullptr;
        // Closes the gap in the ring: when B leaves A, B, C, A then leads to C. In a chain, the
        // last control's null is passed on.
        if (sibling->collapseNext == this)
            sibling->collapseNext = collapseNext;
    }
    int index = topWindow->windowEventControls.IndexOf(this);
    if (index >= 0)
        topWindow->windowEventControls.RemoveAt(index);
    parent->children.RemoveAt(parent->children.IndexOf(this));
}

// Walks up to the root and puts each id in front: "main", "list" and "ok" with length 2 give
// "ma_li_ok". A negative length keeps ids whole.
OxString OxControl::GetIDPath(int length) const
{
    OxString path;
    for (const OxControl* control = this; control; control = control->parent) {
        OxString part = length >= 0 ? control->id.Mid(0, length) : control->id;
        if (!part.IsEmpty())
            path = path.IsEmpty() ? part : part + "_" + path;
    }
    return path;
}

void OxControl::SetCaption(const OxString& text, OxCaptionType type)
{
    // Released before the comparison, so that setting the same text again still removes a content
    // shown in its place.
    captionContent.Release();
    if (type == captionType && text == caption)
        return;
    captionType = type;
    caption = text;
    if (Is(OxControlFlag::NativeWindow))
        OxWindows::Get()->GetWindowSystem().SetWindowCaption(*this);
    UpdateLayout();
}

void OxControl::SetCaptionType(OxCaptionType type)
{
    captionType = type;
    UpdateLayout();
}

void OxControl::SetCaptionButtons(int bits)
{
    if (captionButtons == bits)
        return;
    captionButtons = (uint8_t)bits;
    UpdateLayout();
}

// Only stored; call UpdateLayout if the size may differ.
void OxControl::SetCaptionContent(const OxContentDataRef& content)
{
    captionContent = content;
}

void OxControl::AddCaptionButton(OxCaptionButton* button)
{
    captionButtonList.Add(button);
}

void OxControl::InsertCaptionButton(int index, OxCaptionButton* button)
{
    captionButtonList.Insert(index, button);
}

void OxControl::ClearCaptionButtons()
{
    captionButtonList.Clear();
}

void OxControl::SetHelp(const OxString& text)
{
    help = text;
}

void OxControl::SetFont(OxStdFont newFont)
{
    font = newFont;
    Invalidate();
}

void OxControl::SetControlType(OxControlType type)
{
    controlType = type;
    Invalidate();
}

void OxControl::SetButtonLook(bool on)
{
    controlType = on ? OxControlType::Button : OxControlType::NoBackground;
}

// Call it once for a control: LeaveTree takes a single entry off the list.
void OxControl::MakeDefaultButton()
{
    SetFont(OxStdFont::Bold);
    topWindow->windowEventControls.Add(this);
}

OxStyle& OxControl::GetStyle() const
{
    return topWindow->style ? *topWindow->style : OxWindows::Get()->GetStyle();
}

// Changes the style of the whole window, whichever control is asked. The style data are released
// first, while GetStyle still returns the style they belong to.
void OxControl::SetStyle(OxStyle* newStyle)
{
    if (newStyle == topWindow->style)
        return;
    ReleaseStyleData();
    topWindow->style = newStyle;
    ResetMinimalSize();
}

void OxControl::InheritStyle(const OxControl* other)
{
    if (other)
        SetStyle(other->topWindow->style);
}

OxFont& OxControl::GetStyleFont(int drawState) const
{
    return *GetStyle().GetFont(font, this, drawState);
}

int OxControl::ScaleX(int length) const
{
    return GetStyle().ScaleX(length);
}

int OxControl::ScaleY(int length) const
{
    return GetStyle().ScaleY(length);
}

bool OxControl::DeleteChildren(int from)
{
    if (clientControl) {
        clientControl->Set(OxControlFlag::LaidOut);
        clientControl = nullptr;
    }
    layouts.Clear();
    if (from == 0 && Is(OxControlFlag::StylePrepared)) {
        Set(OxControlFlag::StylePrepared, false);
        GetStyle().ReleaseControl(*this);
    }
    bool hadFocus = false;
    // A deleted child leaves the list by itself, so the index advances only past kept ones. From 1
    // in A, B, C, D with C marked Keep, B goes, C moves to 1 and stays, D goes. From 0 the mark is
    // ignored.
    for (int i = from; i < children.GetCount();) {
        OxControl* child = children[i];
        if (from > 0 && child->Is(OxControlFlag::Keep)) {
            i++;
            continue;
        }
        // Asked before the deletion, because LeaveTree clears the window's focused control.
        hadFocus |= child->ContainsFocus();
        delete child;
    }
    contentOffset = Point();
    hoveredChild = captureChild = focusedControl = focusChild = nullptr;
    if (hadFocus)
        topWindow->focusedControl = nullptr;
    return hadFocus;
}

void OxControl::ClearLayouts()
{
    layouts.Clear();
}

void OxControl::SetClientControl(OxControl* control)
{
    if (control == clientControl)
        return;
    for (OxControl* changed : {clientControl, control})
        if (changed)
            changed->Set(OxControlFlag::LaidOut);
    clientControl = control;
}

// Passed on to the top window, so that a window class can replace the way help is shown.
void OxControl::ShowContextHelp(OxControl* control, bool tellsWhenMissing)
{
    if (topWindow != this)
        topWindow->ShowContextHelp(control, tellsWhenMissing);
    else if (control)
        OxShowContextHelp(control, tellsWhenMissing);
}

void OxControl::PostNotify()
{
    OnNotify.Post({nullptr, this});
}

void OxControl::Notify()
{
    OnNotify.Call({nullptr, this});
}

void OxControl::NotifyClose()
{
    OnClose.Call({nullptr, this});
}
