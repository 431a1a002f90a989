/*
 * Keeps a state from Off to Grayed, draws its mark and changes it by a click or the Return key.
 * User input goes through Toggle, which leaves the choice to the group if there is one and ends in
 * PostNotify. SetCheckState, which the group and the loading methods use, repaints without
 * notifying. PaintFrame takes an image set for the state or leaves the mark to the style.
 */
#include "gui/controls/CheckBox.h"

#include "core/Format.h"
#include "core/StoreContext.h"
#include "gui/styles/Style.h"

OxCheckBox::OxCheckBox(OxControl* parent, const OxString& id, const OxContentDataRef& content,
                       const OxBoolRef& newState)
    : OxControlContent(parent, id, content), state(newState)
{
    // Limited before it is copied, so that defaultState, from which LoadState starts, is within
    // range too.
    state.Set(std::min<uint8_t>(state.Get(), OxCheckBoxState::Grayed));
    defaultState = state.Get();
    Set(OxControlFlag::HotTrack);
    Set(OxControlFlag::Link);
    controlType = OxControlType::CheckBox;
    layoutRatio.y = 0;
    SetDefaultSize();
}

void OxCheckBox::SetCheckState(const OxBoolRef& newState)
{
    if (state.Rebind(newState))
        Invalidate();
}

void OxCheckBox::Toggle()
{
    // A radio button can't be switched off by the user: toggling the selected one changes nothing
    // and notifies nobody.
    if (group) {
        if (group->GetSelected() == this)
            return;
        group->Select(this);
    } else {
        // With a count of 3, state 2 goes to (2 + 1) % 3 = 0. With two states any nonzero state,
        // Grayed included, goes to 0.
        SetCheckState(threeState ? (GetCheckState() + 1) % OxCheckBoxState::GetCount() : !GetCheckState());
    }
    PostNotify();
}

void OxCheckBox::GetContentSize(int& width, int& height)
{
    OxControlContent::GetContentSize(width, height);
    width += GetStyle().GetCheckMarkRect(*this).GetWidth();
}

void OxCheckBox::AddStateExtent(OxRectangle& content, OxRectangle& client)
{
    // The same width that GetContentSize adds, so the content keeps its own size beside the mark.
    int markWidth = GetStyle().GetCheckMarkRect(*this).GetWidth();
    content.x1 += markWidth;
    client.x1 += markWidth;
}

bool OxCheckBox::ProcessEvent(const OxSystemEvent& event)
{
    if (event.type == OxSystemEvent::LeftButtonDown) {
        if (HitTest(event.x, event.y))
            Toggle();
        // A press that misses the hit area is consumed as well, only without a toggle.
        return true;
    }
    if (event.key == OxKey::Return && event.IsKeyboard()) {
        if (event.type == OxSystemEvent::KeyDown)
            Toggle();
        // The release of Return is consumed too, but only the press toggles; otherwise one stroke
        // would toggle twice.
        return true;
    }
    return OxControlContent::ProcessEvent(event);
}

void OxCheckBox::PaintFrame(OxDrawer& drawer)
{
    // Limits just what is drawn, not the state itself; GetStateImage throws for anything above
    // Grayed.
    OxCheckBoxState shown(std::min<int>(GetCheckState(), OxCheckBoxState::Grayed)); // owners may set any
    const StateImage& image = GetStateImage(shown);
    GetStyle().DrawCheckBox(*this, drawer, shown, IsRadio(), !image.bitmap);
    if (image.bitmap)
        drawer.AlignedStretchBlt(GetStyle().GetCheckMarkRect(*this), *image.bitmap, image.bitmap->GetBounds(),
                                 OxStretchFlags::Center, image.opacity * drawer.GetStateMetric() / 255,
                                 OxColorOp::Alphablend);
}

void OxCheckBox::SetStateImage(OxCheckBoxState checkState, const StateImage& image)
{
    images[checkState] = image;
    Invalidate();
}

const OxCheckBox::StateImage& OxCheckBox::GetStateImage(int checkState) const
{
    if (checkState < OxCheckBoxState::Off || checkState > OxCheckBoxState::Grayed)
        OxThrow(OxException::General, "Invalid checkbox state to get image to.");
    return images[checkState];
}

void OxCheckBox::LoadFromXml(OxXMLItem& element)
{
    OxControlContent::LoadFromXml(element);
    OxStoreContext context(false, element);
    int check = GetCheckState();
    context.StoreAlways("threestate", threeState);
    context.StoreAlways("default", defaultState);
    context.StoreAlways("check", check);
    SetCheckState(check);
}

bool OxCheckBox::SaveState(OxXMLItem& element)
{
    OxControlContent::SaveState(element);
    element.SetAttribute("check", GetCheckState());
    return true;
}

void OxCheckBox::LoadState(OxXMLItem& element)
{
    OxControlContent::LoadState(element);
    // Starts from the default, not from the present state. The clamp below turns a stored 7 into
    // Grayed.
    int check = defaultState;
    OxStoreContext(false, element).StoreAlways("check", check);
    SetCheckState(std::clamp<int>(check, OxCheckBoxState::Off, OxCheckBoxState::Grayed));
}

void OxCheckBoxGroup::Add(OxCheckBox* box)
{
    boxes.Add(box);
    box->group = this;
    // The first box added that is on wins: of A off, B on and C on, B is selected and C is turned
    // off.
    if (selected)
        box->SetCheckState(false);
    else if (box->GetCheckState())
        selected = box;
}

void OxCheckBoxGroup::Select(OxCheckBox* box)
{
    // Posts nothing itself, so after Toggle only the chosen box notifies, not the one that went
    // off. A null box turns all off.
    selected = box;
    for (OxCheckBox* other : boxes)
        other->SetCheckState(other == box);
}

OxCheckBoxWithInfo::OxCheckBoxWithInfo(OxControl* parent, const OxString& id, const OxString& caption,
                                       const OxString& info, const OxBoolRef& state)
    : OxCheckBox(parent, id,
                 OxContentDataRef::FromMarkup(OxFormat("<b>{0}</b><p>{1}").Arg(caption).Arg(info)), state)
{
    content.Change().alignment = OxAlignment::Left;
    SetHelp(OxFormat("<name>{0}</name><p>{1}").Arg(caption).Arg(info));
    Set(OxControlFlag::InHelp, false); // it can be read anyway
}
