#include "gui/controls/Button.h"

#include "core/Format.h"
#include "core/StoreContext.h"
#include "graphics/Drawer.h"
#include "gui/richtext/STML.h"

namespace {

constexpr struct {
    const char* text;
    OxStdIcon icon;
    OxModalValue modalValue;
    const char* help;
} Standards[] = {
    {"OK", OxStdIcon::OK, OxModalValue::OK,
     "<name>OK button</name> accepts what is set here and closes the window."},
    {"Cancel", OxStdIcon::Cancel, OxModalValue::Cancel,
     "<name>Cancel button</name> closes the window and takes changes back."},
    {"Close", OxStdIcon::Cancel, OxModalValue::Cancel, "<name>Close button</name> closes the window."},
    {"Yes", OxStdIcon::OK, OxModalValue::Yes, ""},
    {"No", OxStdIcon::Cancel, OxModalValue::No, ""},
    {"Process", OxStdIcon::Process, OxModalValue::None, ""},
};

} // namespace

OxButton::OxButton(OxControl* parent, const OxString& id, const OxContentDataRef& content)
    : OxControlContent(parent, id, content)
{
    Set(OxControlFlag::HotTrack);
    Set(OxControlFlag::Link);
    Set(OxControlFlag::OwnClicks);
    controlType = OxControlType::Button;
    OxButton::OnContentChanged(this->content);
}

OxButton::OxButton(OxControl* parent, const OxString& id, Standard type)
    : OxButton(parent, id,
               OxContentDataRef::FromTextAndIcon(OxTranslate(Standards[type].text), Standards[type].icon))
{
    modalValue = Standards[type].modalValue;
    SetHelp(OxTranslate(Standards[type].help));
    Set(OxControlFlag::InHelp, false);
}

void OxButton::OnContentChanged(OxContentDataRef& changed)
{
    if (changed &&
        changed->alignment == (OxAlignment::Left | OxAlignment::Top)) // nobody has chosen another one
        changed.Change().alignment = OxAlignment::Center;
}

OxContentDataRef OxButton::GetContent()
{
    return switchedContent && switchedState.Get() ? switchedContent : OxControlContent::GetContent();
}

void OxButton::SetSwitchedContent(const OxContentDataRef& newContent)
{
    switchedContent = newContent;
    if (switchedContent)
        OnContentChanged(switchedContent);
    Invalidate();
}

bool OxButton::IsSwitched() const
{
    return groupValue ? *groupValue == switchedValue : switchedState.Get();
}

void OxButton::SetSwitched(bool on)
{
    if (!groupValue) {
        SetSwitchedState(on);
        return;
    }
    if (*groupValue != switchedValue)
        *groupValue = switchedValue;
    else if (unswitchable)
        *groupValue = unswitchedValue;
    else
        return;
    Invalidate();
}

void OxButton::SetSwitchedState(const OxBoolRef& newState)
{
    if (switchedState.Rebind(newState))
        Invalidate();
}

void OxButton::Click(Point position)
{
    if (switchable) {
        SetSwitched(!IsSwitched());
        PostNotify();
    }
    OnClick.Post({{nullptr, this}, {position.x, position.y}});
    if (modalValue != OxModalValue::None)
        topWindow->EndModal(modalValue);
}

void OxButton::Hold(Holder holder, Point position)
{
    if (heldBy & holder) // a key that repeats
        return;
    heldBy |= holder;
    Invalidate();
    OnHeld(position);
}

void OxButton::Release(Holder holder, Point position, bool clicks)
{
    if (!(heldBy & holder))
        return;
    heldBy &= ~holder;
    Invalidate();
    OnReleased(position, clicks);
}

void OxButton::OnReleased(Point position, bool clicks)
{
    if (clicks)
        Click(position);
}

bool OxButton::PreviewEvent(OxControl* child, const OxSystemEvent& event)
{
    if (event.type == OxSystemEvent::LeftButtonDown && child && !child->IsEnabled())
        return true; // a click on what is disabled in the button isn't one on the button
    return OxControlContent::PreviewEvent(child, event);
}

bool OxButton::ProcessEvent(const OxSystemEvent& event)
{
    Point position{event.x, event.y};
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        Hold(Mouse, position);
        return true;
    case OxSystemEvent::LeftButtonUp:
        Release(Mouse, position, HitTest(event.x, event.y));
        return true;
    case OxSystemEvent::MouseLeave: // while it is held: another window took the mouse
        Release(Mouse, position, false);
        break;
    case OxSystemEvent::FocusLost:
        Release(Key, position, false);
        break;
    default:
        if (ProcessReturnKey(event))
            return true;
    }
    return OxControlContent::ProcessEvent(event);
}

bool OxButton::ProcessReturnKey(const OxSystemEvent& event)
{
    if (event.key != OxKey::Return)
        return false;
    if (event.type == OxSystemEvent::KeyDown)
        Hold(Key, {event.x, event.y});
    else if (event.type == OxSystemEvent::KeyUp)
        Release(Key, {event.x, event.y}, true);
    else
        return false;
    return true;
}

bool OxButton::OnWindowMouseDown(const OxSystemEvent& event)
{
    return ProcessReturnKey(event); // of a default button, wherever the focus is
}

uint8_t OxButton::GetDrawState()
{
    int state = OxControlContent::GetDrawState() & ~StatePressed;
    return state | (heldBy || IsSwitched() ? StatePressed : 0);
}

void OxButton::PaintFrame(OxDrawer& drawer)
{
    if (controlType != OxControlType::NoBackground) {
        OxControlContent::PaintFrame(drawer);
        return;
    }
    int state = GetDrawState();
    OxColor color = drawer.GetColor(overlayColor);
    if (state & StatePressed)
        color = color.GetInverted().GetFaded(230);
    else if (state & (StateHot | StateFocused))
        color = color.GetFaded(30);
    else
        return;
    drawer.FillRectangle(GetArea(), color.GetFaded(drawer.GetStateMetric()), OxColorOp::Alphablend);
}

void OxButton::LoadFromXml(OxXMLItem& element)
{
    OxControlContent::LoadFromXml(element);
    OxStoreContext context(false, element);
    bool switched = IsSwitched();
    context.StoreAlways("switchable", switchable);
    context.StoreAlways("unswitchable", unswitchable);
    context.StoreAlways("switchedvalue", switchedValue);
    context.StoreAlways("unswitchedvalue", unswitchedValue);
    context.StoreAlways("switched", switched);
    SetSwitched(switched);
    if (const OxString* text = element.FindAttribute("showbackground"))
        SetButtonLook(text->ToInt32());
    if (const OxString* text = element.FindAttribute("modalvalue"))
        modalValue = OxModalValue::Parse(*text);
}

bool OxButton::SaveState(OxXMLItem& element)
{
    bool saved = OxControlContent::SaveState(element);
    if (!groupValue && !switchable)
        return saved;
    element.SetAttribute("switched", (int)IsSwitched());
    return true;
}

void OxButton::LoadState(OxXMLItem& element)
{
    OxControlContent::LoadState(element);
    const OxString* text = element.FindAttribute("switched");
    if (!text)
        return;
    bool on = text->ToInt32();
    if (groupValue ? on && !IsSwitched() : switchable)
        SetSwitched(on);
}

void OxRepeaterButton::OnHeld(Point position)
{
    constexpr int FirstPeriod = 200;
    Click(position);
    SetTimer(period = FirstPeriod);
}

void OxRepeaterButton::OnTimer()
{
    constexpr int ShortestPeriod = 40;
    Click(GetMousePosition());
    SetTimer(period = std::max(period * 9 / 10, ShortestPeriod));
}

void OxRepeaterButton::OnReleased(Point, bool)
{
    if (!heldBy)
        KillTimer();
}

OxButtonWithInfo::OxButtonWithInfo(OxControl* parent, const OxString& id, const OxString& caption,
                                   const OxString& info, int icon)
    : OxButton(parent, id, OxContentDataRef())
{
    content = OxContentDataRef::FromMarkup(
        OxFormat("<tr padding=0 cellspaces=0 height=100%><td valign=center width=MaxStdIconSizeX "
                 "padding=3>{0}</td><td valign=center autosize=1><p><b>{1}</b><p>{2}</td></tr>")
            .Arg(OxSTML::MakeIcon(icon))
            .Arg(caption)
            .Arg(info));
    content.Change().alignment = OxAlignment::Left;
    SetHelp(OxFormat("<name>{0}</name><p>{1}").Arg(caption).Arg(info));
    Set(OxControlFlag::InHelp, false); // it can be read anyway
}
