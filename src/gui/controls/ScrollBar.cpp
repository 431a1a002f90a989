/*
 * Scrolls a page through a range of whole numbers by mouse, wheel and keys. GetTrack turns range,
 * page and position into pixels, for painting, the cursor and presses alike, and DragTo goes the
 * opposite way. Steps, pages and dragging all end in SetPosition, which keeps the page within the
 * range and repaints and notifies only on a real change. SetRange sets the limits anew and
 * disables the bar when the whole range is in view.
 */
#include "gui/controls/ScrollBar.h"

#include "core/Rounding.h"
#include "core/StoreContext.h"
#include "gui/styles/Style.h"

#include <algorithm>

static constexpr int LinesPerNotch = 3; // of the wheel, unless less is in view

// Page and position are stored as given, without the limits that SetRange applies, so they should
// fit the range.
OxScrollBar::OxScrollBar(OxControl* parent, const OxString& id, OxOrientation orientation, int min, int max,
                         int position, int page, int step)
    : OxControl(parent, id), step(step), min(min), max(max), position(position), page(page)
{
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::HotTrack);
    SetOrientation(orientation);
}

void OxScrollBar::SetOrientation(OxOrientation orientation)
{
    bool vertical = orientation == OxOrientation::Vertical;
    // The control type is also the record of the orientation, which IsVertical reads.
    controlType = vertical ? OxControlType::VScrollBar : OxControlType::HScrollBar;
    layoutRatio = vertical ? Point{0, 100} : Point{100, 0};
    SetDefaultSize();
}

void OxScrollBar::SetRange(int newMin, int newMax, int newPosition, int newPage, bool notify)
{
    min = newMin;
    max = newMax;
    // Counted in double, as max - min + 1 may not fit an int. An empty range gives a page of 0.
    page = (int)std::max(std::min<double>(newPage, GetCount()), 0.0);
    position = std::max(std::min(newPosition, max - page + 1), min);
    // With 0 to 99, a page of 99 can still move by one, while a page of 100 shows everything and
    // disables the bar.
    SetEnabled(max - page >= min);
    Invalidate();
    if (notify)
        PostNotify();
}

void OxScrollBar::SetPosition(int newPosition, bool notify)
{
    // The last position is the one that shows the last full page: 90 for 0 to 99 with a page of
    // 10.
    newPosition = std::max(std::min(newPosition, max - page + 1), min);
    if (newPosition == position)
        return;
    position = newPosition;
    Invalidate();
    if (notify)
        PostNotify();
}

void OxScrollBar::Disable(bool notify)
{
    SetRange(0, 100, 0, 100, notify);
    // Needed after SetRange, which enables the bar here: 0 to 100 are 101 numbers, one more than
    // the page.
    SetEnabled(false);
}

void OxScrollBar::Move(int64_t distance, bool notify)
{
    // The sum in 64 bits cannot overflow with a large step or page. SetPosition then narrows the
    // limit from max to the last full page.
    SetPosition((int)std::clamp<int64_t>(position + distance, min, max), notify);
}

OxScrollBar::Track OxScrollBar::GetTrack()
{
    OxStyle::ScrollBarSizes sizes = GetStyle().GetScrollBarSizes(*this);
    int start = sizes.arrow, end = GetAlong(GetCurrentSize()) - 1 - sizes.arrow;
    if (GetCount() <= page)
        return {start, end, start, end};
    double room = end - start;
    // In proportion to the page, but not below the style's minimum nor beyond the track. One is
    // taken off the minimum because both ends of the thumb are included.
    double length = std::min(std::max(room * page / GetCount(), sizes.minimalThumb - 1.0), room);
    // A bar of 133 pixels with arrows of 16 has a track from 16 to 116. For 0 to 99 with a page of
    // 10 the thumb is 10 long, unless the minimum is larger; position 45 puts it at 61 to 71, and
    // position 90 at 106 to 116, the end of the track.
    double thumb = start + (room - length) * (position - min) / (GetCount() - page);
    return {start, end, (int)OxRoundHalfUp(thumb), (int)OxRoundHalfUp(thumb + length)};
}

void OxScrollBar::PaintFrame(OxDrawer& drawer)
{
    Track track = GetTrack();
    GetStyle().DrawScrollBar(*this, drawer, track.thumbStart, track.thumbEnd);
}

void OxScrollBar::Press(int at)
{
    Track track = GetTrack();
    if (at < track.start)
        StepBack(true);
    else if (at > track.end)
        StepForward(true);
    else if (at < track.thumbStart)
        PageBack(true);
    else if (at > track.thumbEnd)
        PageForward(true);
    else
        dragOffset = at - track.thumbStart;
}

void OxScrollBar::DragTo(int at)
{
    Track track = GetTrack();
    double room = track.end - track.start - (track.thumbEnd - track.thumbStart);
    // The thumb fills the track: there is nowhere to drag it, and the division below would fail.
    if (room <= 0)
        return;
    // Reverses GetTrack. On the track from 16 to 116 with a thumb 10 long, held 4 from its start,
    // a pointer at 74 has moved 54 of 90, which is 0.6 and gives position 54.
    double moved = std::clamp((at - dragOffset - track.start) / room, 0.0, 1.0);
    SetPosition(min + (int)OxRoundHalfUp(moved * (GetCount() - page)), true);
}

OxStdCursor OxScrollBar::GetCursor(int x, int y, OxCursor*&)
{
    Track track = GetTrack();
    int at = GetAlong({x, y});
    // During a drag the cursor stays the same even when the pointer leaves the thumb.
    if (dragOffset != NoDrag || (at >= track.thumbStart && at <= track.thumbEnd))
        return OxStdCursor::Move;
    return at < track.start || at > track.end ? OxStdCursor::Link : OxStdCursor::Arrow;
}

bool OxScrollBar::ProcessEvent(const OxSystemEvent& event)
{
    static constexpr struct {
        int key;
        void (OxScrollBar::*action)(bool);
    } Keys[] = {
        {OxKey::PageUp, &OxScrollBar::PageBack},  {OxKey::PageDown, &OxScrollBar::PageForward},
        {OxKey::Home, &OxScrollBar::GoToStart},   {OxKey::End, &OxScrollBar::GoToEnd},
        {OxKey::Up, &OxScrollBar::StepBack},      {OxKey::Right, &OxScrollBar::StepBack},
        {OxKey::Left, &OxScrollBar::StepForward}, {OxKey::Down, &OxScrollBar::StepForward},
    };
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        Press(GetAlong(ToControl(event)));
        return true;
    case OxSystemEvent::MouseMove:
        if (dragOffset == NoDrag)
            break;
        DragTo(GetAlong(ToControl(event)));
        return true;
    case OxSystemEvent::LeftButtonUp:
        dragOffset = NoDrag;
        return true;
    case OxSystemEvent::MouseLeave: // while dragging: another window took the mouse
        dragOffset = NoDrag;
        break;
    case OxSystemEvent::MouseWheel: {
        double notches = std::abs(event.wheelDelta) >= 120 ? event.wheelDelta / 120.0 : event.GetWheelSteps();
        // A notch moves by a page, but at least one step and at most three: with a step of 16, a
        // page of 100 gives 48, one of 30 gives 30 and one of 10 gives 16.
        int64_t distance = OxRoundHalfUp(notches * std::clamp(page, step, LinesPerNotch * step));
        Move(IsVertical() ? -distance : distance, true);
        return true;
    }
    case OxSystemEvent::KeyDown:
    case OxSystemEvent::KeyUp:
        for (auto [key, action] : Keys) {
            if (key != event.key)
                continue;
            // The release of these keys is taken, too, but does nothing.
            if (event.type == OxSystemEvent::KeyDown)
                (this->*action)(true);
            return true;
        }
        break;
    default:
        break;
    }
    return OxControl::ProcessEvent(event);
}

void OxScrollBar::StoreRange(const OxStoreContext& context)
{
    context.StoreAlways("mmin", min);
    context.StoreAlways("mmax", max);
    context.StoreAlways("pagesize", page);
    // Loaded numbers go through SetRange to be limited. The position must have been read before,
    // as both callers do.
    if (!context.IsSaving())
        SetRange(min, max, position, page);
}

void OxScrollBar::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    OxStoreContext context(false, element);
    bool vertical = true;
    context.StoreAlways("vertical", vertical);
    SetOrientation(vertical ? OxOrientation::Vertical : OxOrientation::Horizontal);
    context.StoreAlways("increase", step);
    context.StoreAlways("position", position);
    StoreRange(context);
}

bool OxScrollBar::SaveState(OxXMLItem& element)
{
    OxControl::SaveState(element);
    OxStoreContext context(true, element);
    context.StoreAlways("pos", position);
    StoreRange(context);
    return true;
}

void OxScrollBar::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    OxStoreContext context(false, element);
    context.StoreAlways("pos", position);
    StoreRange(context);
}
