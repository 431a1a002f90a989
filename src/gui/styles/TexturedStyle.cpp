/*
 * Decides what each control of this style looks like, where its parts lie and how they are
 * painted. The type of a control leads to a frame or an element, which then draws itself for the
 * state held by the drawer. Controls with a caption also need a caption panel: PrepareControl
 * builds it, ReleaseControl removes it, and painting only looks it up. Measuring and painting
 * share helpers such as GetTrackerTextWidth, so that texts, pictures and mouse positions agree.
 * Rectangles include their x2 and y2, hence the many additions and subtractions of 1.
 */
#include "gui/styles/TexturedStyle.h"

#include "graphics/Drawer.h"
#include "gui/controls/Button.h"
#include "gui/styles/CaptionPanel.h"
#include "gui/styles/TexturedStyleConfiguration.h"

#include <cmath>

namespace {
// Clamped because an opacity above 1 would push the alpha past 255.
OxColor Fade(OxColor color, double opacity)
{
    return color.WithAlpha((int)std::clamp(color.alpha * opacity, 0.0, 255.0));
}

// The largest size there with the proportions of a picture, or of a square when there is none.
OxStyle::Point FitInto(OxStyle::Point room, OxStyle::Point picture)
{
    if (picture.x == 0)
        picture = {1, 1};
    // Each side is computed as if the other one filled the room, and the pair that fits is taken.
    // A square picture in a room of 100 x 50 gives width 50 and height 100; 50 is less than 100,
    // so the result is 50 x 50.
    int width = room.y * picture.x / picture.y, height = room.x * picture.y / picture.x;
    return width < room.x ? OxStyle::Point{width, room.y} : OxStyle::Point{room.x, height};
}
} // namespace

// What belongs to which control

const OxTexturedStyle::Frame* OxTexturedStyle::GetFrame(OxControlType type) const
{
    // Several types share one frame, so a change to the frame of Edit also shows in Switcher. Null
    // means that the control has no frame and thus no caption.
    switch (type) {
    case OxControlType::Window:
        return &window;
    case OxControlType::Panel:
        return &panel;
    case OxControlType::Control:
    case OxControlType::ListBox:
    case OxControlType::TreeControl:
        return &control;
    case OxControlType::Edit:
    case OxControlType::Switcher:
        return &edit;
    case OxControlType::Menu:
        return &menu;
    default:
        return nullptr;
    }
}

const OxStyleElement* OxTexturedStyle::GetElement(OxControlType type) const
{
    switch (type) {
    case OxControlType::Button:
        return &button.image;
    case OxControlType::CaptionButton:
        return &captionButton.image;
    case OxControlType::CheckBox:
        return &checkBox.image;
    case OxControlType::Tracker:
        return &tracker.image;
    case OxControlType::Rotator:
        return &rotator.image;
    case OxControlType::Knob:
        return &knob.image;
    case OxControlType::HScrollBar:
        return &hScrollBar.image;
    case OxControlType::VScrollBar:
        return &vScrollBar.image;
    case OxControlType::ProgressBar:
        return &progressBar.image;
    case OxControlType::TabSet:
        return &tabSet.image;
    case OxControlType::MenuBar:
        return &menuBar.image;
    default:
        // Types with a frame are drawn with its image, so borders and offsets can be asked for in
        // the same way for both kinds.
        const Frame* frame = GetFrame(type);
        return frame ? &frame->image : nullptr;
    }
}

const OxTexturedStyle::Caption* OxTexturedStyle::GetCaption(const OxControl& control) const
{
    const Frame* frame = GetFrame(control.controlType);
    if (!frame || control.captionType == OxCaptionType::None)
        return nullptr;
    // The captions start at Small, so the types from there on must follow each other in the order
    // of this array. None has no entry and was sorted out above.
    return &frame->captions[control.captionType - OxCaptionType::Small];
}

// Geometry

int OxTexturedStyle::GetCaptionHeight(const OxControl& control) const
{
    const Caption* caption = GetCaption(control);
    if (!caption)
        return 0;
    return caption->height + (control.Is(OxControlFlag::StyleLook) ? 0 : caption->spaceBelow);
}

OxTexturedStyle::Point OxTexturedStyle::GetTypeBorders(OxControlType type) const
{
    const OxStyleElement* element = GetElement(type);
    return element ? element->border : Point();
}

OxTexturedStyle::Point OxTexturedStyle::GetCaptionExtent(const OxControl& control) const
{
    const Caption* caption = GetCaption(control);
    int border = GetTypeBorders(control.controlType).y;
    // A caption takes the place of the upper border, which leaves only the lower one to add.
    // Without a caption both borders count: a border of 4 gives 8.
    return {0, caption ? caption->height + border : 2 * border};
}

OxRectangle OxTexturedStyle::GetContentRect(OxControl& control) const
{
    OxRectangle rectangle = OxBaseStyle::GetContentRect(control);
    if (control.controlType == OxControlType::Rotator)
        rectangle = control.GetArea();
    // The value is written into the text box of the tracker if it has one. The rectangle is empty
    // when the box is hidden, and then the usual content rectangle stays.
    if (control.controlType == OxControlType::Tracker)
        if (OxRectangle text = GetTrackerHandleRect(control); !text.IsEmpty())
            rectangle = text;
    const OxStyleElement* element = GetElement(control.controlType);
    Point offset = element ? element->contentOffset : Point();
    return rectangle.GetMoved(offset.x, offset.y);
}

void OxTexturedStyle::AdjustClientRect(OxControl& control, OxRectangle& rectangle) const
{
    // Shifts the content of a pressed button, which makes it seem to move with the picture. Other
    // controls get a move of 0.
    bool isPressed = control.GetDrawState() & OxControl::StatePressed;
    Point move = !isPressed                                            ? Point()
                 : control.controlType == OxControlType::Button        ? button.contentMove
                 : control.controlType == OxControlType::CaptionButton ? captionButton.contentMove
                                                                       : Point();
    rectangle = rectangle.GetMoved(move.x, move.y);
}

// Captions

OxTexturedStyle::Point OxTexturedStyle::GetMinimalClientSize(OxControl& control) const
{
    Point size = OxBaseStyle::GetMinimalClientSize(control);
    const Caption* caption = GetCaption(control);
    if (!caption)
        return size;
    OxCaptionPanel& panel = OxCaptionPanel::Get(control);
    // The panel has to be built before it can tell its width. That width is for the whole control,
    // so the borders are taken off before it is compared with the client size.
    panel.Build(*caption);
    return {std::max(size.x, SubtractBorders(control, false, panel.GetMinimalWidth(*caption))), size.y};
}

void OxTexturedStyle::PrepareControl(OxControl& control)
{
    OxBaseStyle::PrepareControl(control);
    // Also handles a control that has lost its caption since the last call: its old panel is
    // removed.
    if (const Caption* caption = GetCaption(control))
        OxCaptionPanel::Get(control).Build(*caption);
    else
        OxCaptionPanel::Remove(control);
}

void OxTexturedStyle::ReleaseControl(OxControl& control)
{
    OxCaptionPanel::Remove(control);
}

OxControl* OxTexturedStyle::GetCaptionButtonControl(const OxCaptionButton& button) const
{
    return OxCaptionPanel::FindButton(button);
}

// Frames

void OxTexturedStyle::DrawFrame(const Frame& frame, OxControl& control, OxDrawer& drawer,
                                const OxRectangle& area) const
{
    const Caption* caption = GetCaption(control);
    int state = drawer.GetState();
    if (!caption)
        return frame.image.Draw(drawer, area, state);
    OxRectangle ground = area;
    // The image height is used as a coordinate, so the area has to start at 0. The frame then
    // begins right below the caption image; otherwise it also lies beneath it.
    if (caption->lowersFrame)
        ground.y1 = caption->imageHeight;
    frame.image.Draw(drawer, ground, state);
    caption->DrawFromTop(drawer, {area.x1, area.y1, area.x2, caption->imageHeight - 1}, state);
    // The title goes on top of both images, so it is drawn last.
    if (OxCaptionPanel* panel = OxCaptionPanel::Find(control))
        panel->DrawTitle(drawer, *caption, GetStateOpacity(state));
}

void OxTexturedStyle::PaintControl(OxControl& control, OxDrawer& drawer)
{
    OxRectangle area = control.GetArea();
    if (const Frame* frame = GetFrame(control.controlType))
        DrawFrame(*frame, control, drawer, area);
    else if (const OxStyleElement* element = GetElement(control.controlType))
        element->Draw(drawer, area, drawer.GetState());

    if (control.controlType != OxControlType::Window)
        return;
    if (!control.Is(OxControlFlag::Embedded)) // else it would merge with the window below
        menu.image.DrawOutline(drawer, area, drawer.GetState());
    if (!(control.Is(OxControlFlag::ResizableX) || control.Is(OxControlFlag::ResizableY)))
        return;
    // A small triangle in the lower right corner, two pixels away from the edges. With x2 and y2
    // at 99 its corners are (93, 97), (97, 97) and (97, 93).
    OxList<Point> grip;
    for (Point corner : {Point{6, 2}, Point{2, 2}, Point{2, 6}})
        grip.Add(Point{area.x2, area.y2} - corner);
    drawer.FillPolygon(grip, Fade(drawer.GetColor(OxStdColor::Shape), 0.7), OxColorOp::Alphablend);
}

// Check boxes

OxRectangle OxTexturedStyle::GetCheckMarkRect(OxControl& checkBox) const
{
    // As wide as an icon but as high as the control, because DrawCentered puts the mark into the
    // middle of it.
    return {0, 0, GetMetric(OxStdMetric::CheckBoxIconSize) - 1, checkBox.GetCurrentSize().y - 1};
}

void OxTexturedStyle::DrawCheckBox(OxControl& control, OxDrawer& drawer, OxCheckBoxState checkState,
                                   bool isRadioButton, bool hasMark)
{
    const CheckBox& look = isRadioButton ? radioButton : checkBox;
    look.image.Draw(drawer, control.GetArea(), drawer.GetState());
    if (hasMark)
        look.marks[checkState].DrawCentered(drawer, GetCheckMarkRect(control), drawer.GetState());
}

void OxTexturedStyle::DrawCheckIcon(OxControl& /*control*/, OxDrawer& drawer, OxCheckBoxState checkState,
                                    const OxRectangle& rectangle)
{
    const OxBitmap& icon = checkIcons[checkState];
    int alpha = (int)std::min(checkIconAlpha * GetStateOpacity(drawer.GetState()), 255.0);
    drawer.StretchBlt(rectangle, icon, icon.GetBounds(), (uint8_t)alpha, OxColorOp::Alphablend);
}

// Trackers and progress bars

void OxTexturedStyle::DrawSlider(const Slider& slider, OxDrawer& drawer, OxRectangle area, double from,
                                 double to) const
{
    OxClipRestorer clip(drawer);
    // Positions are counted from 0 and not from area.x1, so the area has to start at the left
    // edge. With x2 = 99 and a border of 4 the length is 91; from 0 to 0.5 the selector covers
    // columns 4 to 49.
    int state = drawer.GetState(), length = area.x2 - 2 * slider.borderSize - area.x1;
    int first = slider.borderSize + (int)(length * from), last = slider.borderSize + (int)(length * to);
    // Draws the element over the whole area but shows only the columns from left to right, so the
    // pictures on both sides of a boundary line up. It intersects with the clip rectangle of the
    // restorer, since that of the drawer was already narrowed by the part before.
    auto drawPart = [&](const OxStyleElement& element, int left, int right) {
        OxRectangle part = clip.GetClipRectangle().GetIntersection({left, area.y1, right, area.y2});
        if (part.IsEmpty())
            return;
        drawer.SetClipRectangle(part);
        element.Draw(drawer, area, state);
    };
    // If the background does not belong under the selector, it is left out there; a translucent
    // selector would otherwise let it shine through.
    if (slider.overlaysSelector) {
        drawPart(slider.image, area.x1, area.x2);
    } else {
        drawPart(slider.image, area.x1, first - 1);
        drawPart(slider.image, last + 1, area.x2);
    }
    drawPart(slider.selector, first, last);
}

int OxTexturedStyle::GetTrackerTextWidth(OxControl& control) const
{
    // The box is hidden unless the control is at least 1.3 times as wide, which leaves some room
    // for the slider: a box of 50 needs 65 pixels. A result of 0 stands for no box.
    int width = control.Is(OxControlFlag::ValueBox) ? trackerText.GetSize().x : 0;
    return control.GetCurrentSize().x >= width * 1.3 ? width : 0;
}

void OxTexturedStyle::DrawTracker(OxControl& control, OxDrawer& drawer, double from, double to)
{
    OxRectangle area = control.GetArea();
    if (int width = GetTrackerTextWidth(control)) {
        trackerText.Draw(drawer, {area.x2 - width, area.y1, area.x2, area.y2}, drawer.GetState());
        // The text box takes width + 1 columns because both ends count. With x2 = 199 and a width
        // of 50 it covers 149 to 199, and the slider ends at 148.
        area.x2 -= width + 1;
    }
    DrawSlider(tracker, drawer, area, from, to);
}

OxRectangle OxTexturedStyle::GetTrackerHandleRect(OxControl& tracker) const
{
    OxRectangle area = tracker.GetArea();
    int width = GetTrackerTextWidth(tracker);
    if (width == 0)
        return {0, 0, -1, -1};
    return {area.x2 + 1 - width, 0, area.x2, area.y2};
}

double OxTexturedStyle::GetTrackerValueAt(OxControl& control, int x) const
{
    int length = control.GetCurrentSize().x;
    if (int width = GetTrackerTextWidth(control))
        length -= width + 1;
    // Turns a position back into a value, as DrawSlider turns values into positions. In a control
    // of 200 without a box and with a border of 5, x = 100 gives 95 / 190 = 0.5. Positions outside
    // the slider give values below 0 or above 1, and the minimum of 1 prevents a division by zero
    // in very narrow controls.
    return (double)(x - tracker.borderSize) / std::max(length - 2 * tracker.borderSize, 1);
}

void OxTexturedStyle::DrawProgressBar(OxControl& control, OxDrawer& drawer, double value)
{
    DrawSlider(progressBar, drawer, control.GetArea(), 0, value);
}

// Dials. A knob has its dial at the left, in its own size; a rotator is one, above its value.

void OxTexturedStyle::DrawDial(OxControl& control, OxDrawer& drawer, double value)
{
    bool isKnob = control.controlType == OxControlType::Knob;
    const Dial& dial = isKnob ? knob : rotator;
    OxRectangle area = control.GetArea();
    Point room{area.GetWidth(), area.GetHeight()}, size = dial.image.GetPictureSize();
    if (!isKnob) {
        // The value below a rotator needs its height first; the dial gets the largest size that
        // fits into the rest.
        room.y -= dial.text.GetSize().y;
        size = FitInto(room, size);
    }
    Point center{(isKnob ? size.x : room.x) / 2, room.y / 2};
    // The dial lies evenly around a centre pixel and so spans an odd number of them: a size of 41
    // gives a radius of 20.
    Point radius{(size.x - 1) / 2, (size.y - 1) / 2}, from = center - radius, to = center + radius;
    int state = drawer.GetState();
    dial.image.Draw(drawer, {from.x, from.y, to.x, to.y}, state);
    if (isKnob)
        dial.text.Draw(drawer, area, state);
    if (size.x == 0) // a knob without its picture
        return;

    // The gap at the bottom is the same on both sides. With a base angle of a quarter of pi, 0
    // points to the lower left, 0.5 gives pi and thus the top, and 1 points to the lower right.
    double angle = dial.baseAngle + 2 * (M_PI - dial.baseAngle) * value; // from the lowest point, clockwise
    Point selector = dial.selector.GetPictureSize();
    // The sine is subtracted because the angle grows clockwise from the bottom, which leads to the
    // left first. Half the size of the selector is taken off to centre it on its point.
    int x = center.x - (int)std::lround(radius.x * dial.selectorRatio * std::sin(angle)) - selector.x / 2;
    int y = center.y + (int)std::lround(radius.y * dial.selectorRatio * std::cos(angle)) - selector.y / 2;
    dial.selector.Draw(drawer, {x, y, x + selector.x - 1, y + selector.y - 1}, state);
}

// Scroll bars

OxTexturedStyle::ScrollBarSizes OxTexturedStyle::GetScrollBarSizes(OxControl& bar) const
{
    const ScrollBar& look = bar.controlType == OxControlType::HScrollBar ? hScrollBar : vScrollBar;
    return {look.arrowSize, look.thumb.GetSize().y};
}

void OxTexturedStyle::DrawScrollBar(OxControl& control, OxDrawer& drawer, int thumbFrom, int thumbTo)
{
    bool isHorizontal = control.controlType == OxControlType::HScrollBar;
    const ScrollBar& look = isHorizontal ? hScrollBar : vScrollBar;
    // The thumb keeps the full thickness of the bar and is limited only along it.
    OxRectangle area = control.GetArea(), thumb = area;
    (isHorizontal ? thumb.x1 : thumb.y1) = thumbFrom;
    (isHorizontal ? thumb.x2 : thumb.y2) = thumbTo;
    look.image.Draw(drawer, area, drawer.GetState());
    look.thumb.Draw(drawer, thumb, drawer.GetState());
}

// Items

void OxTexturedStyle::DrawItemBackground(OxControl& control, OxDrawer& drawer, const OxRectangle& rectangle,
                                         int itemFlags, bool isCurrent)
{
    const ItemBackground& look = control.controlType == OxControlType::Menu ? menuItems : listItems;
    int state = drawer.GetState();
    // The bit is only ever cleared here, so the items of a disabled control stay disabled whatever
    // their own flags say.
    if (!(itemFlags & ItemEnabled))
        state &= ~OxControl::StateEnabled;
    // An item can be both selected and current; the current background is then drawn over the
    // selected one.
    if (itemFlags & ItemSelected)
        look.selected.Draw(drawer, rectangle, state);
    if (isCurrent)
        look.current.Draw(drawer, rectangle, state);
}

void OxTexturedStyle::DrawTabItem(OxControl& /*tabSet*/, OxDrawer& drawer, const OxRectangle& rectangle,
                                  bool isSelected)
{
    (isSelected ? tabSet.selectedItem : tabSet.item).Draw(drawer, rectangle, drawer.GetState());
}

void OxTexturedStyle::DrawMenuBarItem(OxControl& /*menuBar*/, OxDrawer& drawer, const OxRectangle& rectangle,
                                      bool isSelected, bool isEnabled)
{
    int state = drawer.GetState();
    if (!isEnabled)
        state &= ~OxControl::StateEnabled;
    (isSelected ? menuBar.selectedItem : menuBar.item).Draw(drawer, rectangle, state);
}

void OxTexturedStyle::DrawSplitter(OxControl& /*splitter*/, OxDrawer& drawer, const OxRectangle& rectangle,
                                   bool isVertical, bool isPressed)
{
    // The pressed bit in the drawer belongs to the whole control. It is replaced by that of this
    // splitter, so that the others do not look pressed, too.
    int state = drawer.GetState() & ~OxControl::StatePressed;
    if (isPressed)
        state |= OxControl::StatePressed;
    (isVertical ? verticalSplitter : horizontalSplitter).Draw(drawer, rectangle, state);
}

// Trees

void OxTexturedStyle::DrawExpandBox(OxControl& /*tree*/, OxDrawer& drawer, const OxRectangle& rectangle,
                                    Point cross, bool isExpanded)
{
    constexpr OxColorOp Blend = OxColorOp::Alphablend;
    double opacity = GetStateOpacity(drawer.GetState());
    OxColor line = Fade(treeLineColor, opacity);
    // With a width of 9 and an offset of 2, half is 4 and the arm is 3: a line of 7 pixels in a
    // box of 9. Only the width of the rectangle counts, as the box is a square around the cross.
    int half = (rectangle.GetWidth() - 1) / 2, arm = half + 1 - treeCrossOffset;
    OxRectangle box{cross.x - half, cross.y - half, cross.x + half, cross.y + half};
    drawer.FillRoundRectangle(box, 2, Fade(treeFillColor, opacity), Blend);
    drawer.RoundRectangle(box, 2, line, Blend);
    drawer.FillRectangle({cross.x - arm, cross.y, cross.x + arm, cross.y}, line, Blend);
    if (isExpanded)
        return;
    // Drawn in two pieces that leave out the crossing pixel. The horizontal line has already
    // painted it, and a translucent colour would become stronger there.
    drawer.FillRectangle({cross.x, cross.y - arm, cross.x, cross.y - 1}, line, Blend);
    drawer.FillRectangle({cross.x, cross.y + 1, cross.x, cross.y + arm}, line, Blend);
}

// Lines of trees are dotted: every other pixel is fainter.
void OxTexturedStyle::DrawTreeLine(OxControl& /*tree*/, OxDrawer& drawer, Point from, Point to)
{
    OxColor strong = Fade(treeLineColor, GetStateOpacity(drawer.GetState()));
    OxColor faint = strong.WithAlpha((strong.alpha + 1) / 2);
    // Only the visible part is walked through, since each pixel is a drawing call of its own. The
    // points may come in either order.
    OxRectangle visible = drawer.GetClipRectangle().GetIntersection(
        {std::min(from.x, to.x), std::min(from.y, to.y), std::max(from.x, to.x), std::max(from.y, to.y)});
    // The pattern depends on the coordinates and not on the start of the line, so the dots still
    // match when only a part is painted again.
    for (int y = visible.y1; y <= visible.y2; y++)
        for (int x = visible.x1; x <= visible.x2; x++)
            drawer.FillRectangle({x, y, x, y}, (x + y) % 2 ? faint : strong, OxColorOp::Alphablend);
}

// Settings

bool OxTexturedStyle::Configure(OxControl* parent)
{
    // The window lives only for this call, and what Run returns is passed on to the caller.
    return OxTexturedStyleConfiguration(parent, *this).Run();
}
