/*
 * Puts a panel over a control's title that holds its buttons and draws the title beside them.
 * Build lays out the buttons from the right edge inwards and adds up buttonsWidth. GetMinimalWidth
 * and DrawTitle rely on that, so Build has to run before them, and again when the control's size
 * or its buttons change. Buttons are made once and then reused or hidden. One tag leads from the
 * control to its panel, another from a caption button to the button made for it, which is how
 * OnCaptionButtonClick finds the way back.
 */
#include "gui/styles/CaptionPanel.h"

#include "core/Format.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/CaptionButton.h"
#include "gui/WindowPlace.h"
#include "gui/controls/Button.h"
#include "gui/dialogs/ContextHelp.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"

namespace {
const int PanelTag = (int)OxString("CCDE").ToFourCC();  // of a control: its panel
const int ButtonTag = (int)OxString("CSBC").ToFourCC(); // of a caption button: the button made for it
constexpr int Gap = 8;                                  // before a button that stands apart

// In the order of Standard, since NeedsButton, the array buttons and this table share one index.
// The first entry is placed first and so ends up at the far right.
constexpr struct {
    const char* name;
    OxStdIcon::Value icon;
    const char* help;
} StandardButtons[] = {
    {"Close", OxStdIcon::Close, "<name>Close button</name> closes the window."},
    {"Maximize", OxStdIcon::Maximize,
     "<name>Maximize button</name> makes the window as large as the screen, or as it was."},
    {"Minimize", OxStdIcon::Minimize, "<name>Minimize button</name> puts the window away."},
    {"Collapse", OxStdIcon::Collapse,
     "<name>Collapse button</name> hides what is below the title, or shows it again."},
    {"Help", OxStdIcon::Help, "<name>Help button</name> explains what is in this window or panel."}};
} // namespace

OxCaptionPanel::OxCaptionPanel(OxControl& control)
    : OxPanel(&control, "CaptionPanel", false), control(control)
{
    Set(OxControlFlag::EnableSaveState, false);
    Set(OxControlFlag::Overlay);
    Set(OxControlFlag::Keep);
    Set(OxControlFlag::Independent); // a group is switched on here
    Set(OxControlFlag::NoCapture);   // presses between the buttons move the window
    Set(OxControlFlag::InHelp, false);
    OnDoubleClick.AddHandler(this, &OxCaptionPanel::OnTitleDoubleClick);
    // Borrowed, so the tag doesn't own the panel: Remove takes the tag away and deletes the panel
    // itself.
    control.attachments.SetTag(PanelTag, OxObjectRef(OxObjectRef::Borrowed, this));
}

OxCaptionPanel* OxCaptionPanel::Find(const OxControl& control)
{
    return (OxCaptionPanel*)control.attachments.GetTag(PanelTag);
}

OxCaptionPanel& OxCaptionPanel::Get(OxControl& control)
{
    OxCaptionPanel* panel = Find(control);
    return panel ? *panel : *new OxCaptionPanel(control);
}

OxButton* OxCaptionPanel::FindButton(const OxCaptionButton& button)
{
    return (OxButton*)button.tags.GetTag(ButtonTag);
}

// The buttons made for caption buttons belong to those, and may go before the panel.
void OxCaptionPanel::Remove(OxControl& control)
{
    OxCaptionPanel* panel = Find(control);
    if (!panel)
        return;
    // A tag left behind would be found by PlaceCaptionButton of a later panel, which would then
    // reuse a button made for this one.
    for (OxCaptionButton* button : control.captionButtonList)
        button->tags.RemoveTag(ButtonTag);
    control.attachments.RemoveTag(PanelTag);
    delete panel;
}

// Buttons

bool OxCaptionPanel::NeedsButton(Standard button) const
{
    // Close, Maximize and Minimize are for top windows, while Collapse and Help may also stand on
    // a control inside one. windowPlace is read after isWindow has been tested. Note that & binds
    // tighter than && in these conditions.
    bool isWindow = control.GetTopWindow() == &control;
    switch (button) {
    case Close:
        return isWindow && control.captionButtons & CaptionClose;
    case Maximize:
        return isWindow && control.captionButtons & CaptionMaximize &&
               !control.Is(OxControlFlag::Collapsed) && !control.windowPlace->shapeBitmap &&
               control.Is(OxControlFlag::ResizableX) && control.Is(OxControlFlag::ResizableY);
    case Minimize:
        return isWindow && control.captionButtons & CaptionMinimize && control.windowPlace->CanMinimize();
    case Collapse:
        return control.Is(OxControlFlag::Collapsable);
    default:
        return control.captionButtons & CaptionHelp && !control.Is(OxControlFlag::UseParentHelp);
    }
}

void OxCaptionPanel::PlaceButton(OxButton& button, Point minimalSize)
{
    button.controlType = OxControlType::CaptionButton;
    button.minimalClientSize = minimalSize;
    button.layoutRatio.x = 0;
    button.Set(OxControlFlag::TabStop, false);
    button.Set(OxControlFlag::HelpOverview, false);
    button.Set(OxControlFlag::Visible);
    // Measured anew, because the content may have changed since the last Build.
    button.size = Point();
    button.DetectMinimalSize();
    // A layout of its own puts the button at the right end of what is left, so a later button
    // stands to the left of it.
    auto* layout = new OxLayoutRight(this);
    layout->Add(&button);
    // Two buttons 20 wide with a spacing of 2 add up to 44; a Gap before one of them makes it 52.
    buttonsWidth += button.size.x + layout->GetSpacing();
}

void OxCaptionPanel::PlaceStandardButtons()
{
    for (int i = 0; i < StandardCount; i++) {
        OxButton*& button = buttons[i];
        bool isNeeded = NeedsButton((Standard)i);
        // Hidden rather than deleted, so that a later Build can show it again, as with Maximize
        // once the window is no longer collapsed.
        if (!isNeeded && button)
            button->Set(OxControlFlag::Visible, false);
        if (!isNeeded)
            continue;
        if (!button) {
            const auto& [name, icon, buttonHelp] = StandardButtons[i];
            button = new OxButton(this, name, OxContentDataRef::FromStdIcon(icon), this,
                                  &OxCaptionPanel::OnStandardClick);
            button->SetHelp(OxTranslate(buttonHelp));
            button->OnRightClick.AddHandler(this, i == Help ? &OxCaptionPanel::OnHelpRightClick
                                                            : &OxCaptionPanel::OnStandardClick);
        }
        PlaceButton(*button, Point());
    }
    // Read again in each Build, as the window may have been maximized by a double click on the
    // title. NeedsButton lets this button be made for a top window only, so windowPlace can be
    // used.
    if (OxButton* maximize = buttons[Maximize]) {
        maximize->switchable = true;
        maximize->SetSwitched(control.windowPlace->IsWindowMaximized());
    }
}

void OxCaptionPanel::PlaceCaptionButton(int index)
{
    OxCaptionButton& source = *control.captionButtonList[index];
    OxButton* button = FindButton(source);
    if (!button) {
        OxString name = "Button" + OxString::FromInt64(index);
        button = new OxButton(this, name, source.content, this, &OxCaptionPanel::OnCaptionButtonClick);
        button->OnRightClick.AddHandler(this, &OxCaptionPanel::OnCaptionButtonClick);
        source.tags.SetTag(ButtonTag, OxObjectRef(OxObjectRef::Owned, button));
    }
    if (!source.visible) {
        button->Set(OxControlFlag::Visible, false);
        return;
    }
    // With nothing placed yet there is no button to stand apart from, so the gap is left out at
    // the right edge.
    if (source.separated && !layouts.IsEmpty()) {
        new OxLayoutOccupyBorder(this, 0, 0, Gap, 0);
        buttonsWidth += Gap;
    }
    // The button outlives a Build, so the caption button's current content and state are copied
    // over each time.
    button->SetContent(source.content);
    button->help = source.helpText;
    button->switchable = source.switchable;
    button->unswitchable = source.unswitchable;
    if (source.switchable) {
        button->SetSwitchedState(source.switchedState.GetVariable());
        button->SetSwitchedContent(source.switchedContent);
    }
    button->Set(OxControlFlag::Enabled, source.enabled);
    PlaceButton(*button, {source.width, source.height});
}

void OxCaptionPanel::Build(const OxTexturedStyle::Caption& caption)
{
    const OxRectangle& borders = caption.textBorders;
    position = {borders.x1, borders.y1};
    size = {control.GetCurrentSize().x - borders.x1 - borders.x2,
            caption.imageHeight - borders.y1 - borders.y2};
    buttonsWidth = 0;
    // Layouts of the last Build would take up room again, and PlaceCaptionButton would take them
    // for buttons already placed.
    ClearLayouts();
    PlaceStandardButtons();
    // Backwards, because placing runs from right to left: the list then reads from left to right
    // on screen, with its last button next to the standard ones.
    for (int i = control.captionButtonList.GetCount() - 1; i >= 0; i--)
        PlaceCaptionButton(i);
    Set(OxControlFlag::Visible);
}

// Title

OxContentDataRef OxCaptionPanel::GetTitle(const OxTexturedStyle::Caption& caption) const
{
    OxContentDataRef title = control.captionContent;
    if (!title)
        title = OxContentDataRef::FromLabel(control.GetCaption());
    OxContentData& data = title.Change();
    data.font = caption.font;
    data.alignment = OxAlignment::Left;
    data.SetBorders(0, 0);
    return title;
}

int OxCaptionPanel::GetMinimalWidth(const OxTexturedStyle::Caption& caption)
{
    OxOwnedPointer drawer(control.CreateDrawer());
    int width, height;
    GetTitle(caption)->Measure(*drawer, width, height);
    // With borders of 6 and 4, a title of 80 and buttons of 44 this is 6 + 80 + 8 + 44 + 4 = 142.
    // buttonsWidth is that of the last Build.
    return caption.textBorders.x1 + width + Gap + buttonsWidth + caption.textBorders.x2;
}

void OxCaptionPanel::DrawTitle(OxDrawer& drawer, const OxTexturedStyle::Caption& caption, double opacity)
{
    OxContentDataRef title = GetTitle(caption);
    title.Change().textColorIndex = OxStdColor(-1); // the one below
    title.Change().textColor = caption.textColor.WithAlpha((int)(caption.textColor.alpha * opacity));

    OxRectangle place = clientRect; // what the buttons left
    if (caption.isCentered) {
        int width, height;
        title->Measure(drawer, width, height);
        // Centres on the whole panel, but moves left where buttons are in the way. With size.x
        // 290, place.x2 245 and width 221 it is min(145, 246 - 111) = 135, so x1 becomes 135 - 110
        // = 25 and the text ends at 245. A title too wide for the room starts at place.x1.
        int middle = std::min(size.x / 2, place.x2 + 1 - (width + 1) / 2); // as far as there is room
        place.x1 = std::max(place.x1, middle - width / 2);
    }
    int y = position.y + caption.textOffset;
    // clientRect is relative to the panel but the drawing is done in the control, so the panel's
    // position is added.
    OxRectangle area{place.x1 + position.x, place.y1 + y, place.x2 + position.x, place.y2 + y};
    // Content set by the control draws itself. A plain caption goes through AlignedTextOut
    // instead, which applies caption.textOp.
    if (control.captionContent)
        return title->Draw(drawer, area);
    OxClipRestorer clip(drawer, area);
    drawer.AlignedTextOut(*drawer.GetFont(caption.font), area, title.GetText(), title->textFlags,
                          title->textColor, caption.textOp);
}

// Clicks

void OxCaptionPanel::ToggleMaximized()
{
    if (control.windowPlace->IsWindowMaximized())
        control.windowPlace->Restore();
    else
        control.windowPlace->Maximize();
}

void OxCaptionPanel::OnStandardClick(OxOnClickParams* params)
{
    if (params->sender == buttons[Close]) {
        if (control.QueryClose())
            control.CloseWindowTree();
    } else if (params->sender == buttons[Maximize]) {
        ToggleMaximized();
    } else if (params->sender == buttons[Minimize]) {
        control.windowPlace->Minimize();
    } else if (params->sender == buttons[Collapse]) {
        control.SetCollapsed(!control.Is(OxControlFlag::Collapsed));
    } else {
        // What remains is a left click on Help; its right click has a handler of its own.
        OxPressHelpButton(control, false);
    }
}

void OxCaptionPanel::OnHelpRightClick(OxOnClickParams*)
{
    OxPressHelpButton(control, true);
}

void OxCaptionPanel::OnCaptionButtonClick(OxOnClickParams* params)
{
    for (OxCaptionButton* button : control.captionButtonList)
        if (FindButton(*button) == params->sender) {
            button->OnItem.Call({{nullptr, &control}, button});
            // Leaves at once, because the handler may have changed captionButtonList, which the
            // loop is walking.
            return;
        }
}

void OxCaptionPanel::OnTitleDoubleClick(OxOnClickParams*)
{
    // Collapsing goes first, so a window that can do both isn't maximized by a double click.
    if (control.Is(OxControlFlag::Collapsable))
        control.SetCollapsed(!control.Is(OxControlFlag::Collapsed));
    else if (control.GetTopWindow() == &control && control.captionButtons & CaptionMaximize)
        ToggleMaximized();
}
