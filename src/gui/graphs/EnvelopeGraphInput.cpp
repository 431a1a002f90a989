/*
 * Turns mouse and keyboard input into changes of the envelope. ProcessEvent locks the envelope and
 * passes events on: a press either starts a drag of a handle or a selection band, or a stroke that
 * draws or erases, and later moves continue it. `dragged` holds the handle between events and
 * `lastMouse` the previous position, from which strokes and fine movements are measured. Edits end
 * in Changed, which repaints and posts OnChange, at once or when the button is released. The
 * context menu and the step sequencer take the lock themselves, for short sections.
 */
#include "gui/graphs/EnvelopeGraph.h"
#include "gui/graphs/EnvelopeGraphMenu.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double FineStep = 0.0001; // of the range, a pixel
// Points with one of these flags survive strokes and double-clicks.
constexpr int Fixed = OxEnvelopePoint::EndPoint | OxEnvelopePoint::FixedY;

bool IsRemovable(const OxEnvelopePoint& point)
{
    return !(point.Flags & (Fixed | OxEnvelopePoint::Locked));
}

// Leaving or hiding counts as well, so that changes held back are told even when no button release
// arrives.
bool EndsStroke(OxSystemEvent::Type type)
{
    return type == OxSystemEvent::LeftButtonUp || type == OxSystemEvent::MiddleButtonUp ||
           type == OxSystemEvent::RightButtonUp || type == OxSystemEvent::MouseLeave ||
           type == OxSystemEvent::Hidden;
}

// How far points can be moved along an axis together.
struct Room {
    // Narrows the room by one more point. Values of 0.2 and 0.7 within 0 to 1 leave -0.2 to 0.3,
    // so Limit(0.5) gives 0.3 and neither point passes an edge.
    void Keep(double value, double min, double max)
    {
        down = std::max(down, min - value);
        up = std::min(up, max - value);
    }
    // Without a call of Keep the room is infinite and the distance comes back unchanged.
    double Limit(double distance) const { return std::max(down, std::min(distance, up)); }

    double down = -INFINITY, up = INFINITY;
};

// With locked sides the left size counts for both, so callers that change the right side have to
// pass its size as left too.
void SetSmoothing(OxEnvelopePoint& point, double left, double right)
{
    point.SmoothX1 = std::clamp(left, 0.0, 1.0);
    point.SmoothX2 = point.Has(OxEnvelopePoint::LockSides) ? point.SmoothX1 : std::clamp(right, 0.0, 1.0);
}
} // namespace

bool OxEnvelopeGraph::ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    // Changes made while a button was down are told here when isLive is off. This comes before the
    // lock is taken and before the menu can return early.
    if (hasUntold && EndsStroke(event.type))
        Tell();
    // Handled ahead of the locker, because ShowMenu locks for itself and then opens a window. With
    // Ctrl the right button erases, so no menu follows.
    if (event.type == OxSystemEvent::RightButtonUp && !event.Has(OxSystemEvent::Ctrl)) {
        ShowMenu(editor, mouse);
        return true;
    }
    OxLocker locker(lock);
    bool isUsed = false;
    switch (event.type) {
    case OxSystemEvent::LeftDoubleClick:
        if (!envelope->DrawingMode && !event.Has(OxSystemEvent::Ctrl)) {
            isUsed = editor.clientRect.Contains(mouse.x, mouse.y) && DoubleClick(editor, mouse);
            break;
        }
        [[fallthrough]]; // two strokes
    case OxSystemEvent::LeftButtonDown:
    case OxSystemEvent::MiddleButtonDown:
    case OxSystemEvent::RightButtonDown:
        // A stroke begins at the press and not where the mouse was seen last, so Draw gets a
        // direction of 0 and Erase covers just the surroundings of the pointer.
        lastMouse = mouse;
        isUsed = editor.clientRect.Contains(mouse.x, mouse.y) && Press(editor, event, mouse);
        break;
    case OxSystemEvent::MouseMove:
        isUsed = Drag(editor, event, mouse);
        break;
    case OxSystemEvent::LeftButtonUp:
        isUsed = Release(editor, event);
        break;
    case OxSystemEvent::MouseWheel:
        return TurnWheel(editor, event, mouse);
    case OxSystemEvent::KeyDown:
        return PressKey(editor, event);
    default:
        return false;
    }
    // Set after the handlers have run, as they need the former position to know the way the mouse
    // has gone.
    lastMouse = mouse;
    return isUsed;
}

int OxEnvelopeGraph::GetCursor(OxGraphEditor& editor, Point mouse)
{
    if (envelope->DrawingMode)
        return OxStdCursor::Pen;
    // Indexed by handle.kind, so the entries have to stay in the order of the kinds in
    // OxEnvelopeHandles.
    constexpr OxStdCursor::Value Cursors[] = {OxStdCursor::Arrow,   OxStdCursor::Move,
                                              OxStdCursor::Link,    OxStdCursor::ArrowLR,
                                              OxStdCursor::ArrowLR, OxStdCursor::ArrowUD};
    // During a drag the cursor stays that of the dragged handle, even where the pointer is no
    // longer over it.
    Handle handle = dragged;
    if (!isDragging) {
        OxLocker locker(lock);
        handle = GetHandles(*envelope, editor).Find(mouse, true);
    }
    if (!handle && !isDragging && editor.GetKeyState() & OxSystemEvent::Ctrl)
        return OxStdCursor::Pen;
    return Cursors[handle.kind];
}

bool OxEnvelopeGraph::Press(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    bool hasCtrl = event.Has(OxSystemEvent::Ctrl);
    // Without Ctrl nothing changes yet; the menu opens when the button is released.
    if (event.type == OxSystemEvent::RightButtonDown) {
        if (hasCtrl)
            Erase(editor, mouse);
        return true;
    }
    if (event.type == OxSystemEvent::MiddleButtonDown || hasCtrl || envelope->DrawingMode) {
        Draw(editor, mouse);
        return true;
    }
    isDragging = true;
    dragged = GetHandles(*envelope, editor).Find(mouse, true);
    if (!dragged) {
        // The band is kept in units of the axes and not in pixels, so IsInBand can compare it with
        // points directly.
        bandStart = bandEnd = {GetScaleX(editor).ToValue(mouse.x), GetScaleY(editor).ToValue(mouse.y)};
        // With Shift the former selection stays, and Release adds the points of the band to it.
        if (!event.Has(OxSystemEvent::Shift))
            envelope->DeselectAll();
    }
    editor.Invalidate();
    return true;
}

bool OxEnvelopeGraph::Drag(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    bool isLeftDown = editor.Is(OxControlFlag::LeftDown), hasCtrl = event.Has(OxSystemEvent::Ctrl);
    if (!isDragging) {
        if (editor.Is(OxControlFlag::MiddleDown) || (isLeftDown && (hasCtrl || envelope->DrawingMode)))
            Draw(editor, mouse);
        else if (editor.Is(OxControlFlag::RightDown) && hasCtrl)
            Erase(editor, mouse);
        return false;
    }
    // A line needs the point after its index too: of 4 points the last valid index is 2 for a line
    // and 3 for a point.
    int last = envelope->Points.GetCount() - (dragged.kind > OxEnvelopeHandles::RightSmoothing ? 2 : 1);
    if (!isLeftDown || dragged.index > last) { // the host may have loaded another envelope
        isDragging = false;
        editor.Invalidate();
        return false;
    }
    bool isFine = event.Has(OxSystemEvent::Shift);
    switch (dragged.kind) {
    case OxEnvelopeHandles::None:
        bandEnd = {GetScaleX(editor).ToValue(mouse.x), GetScaleY(editor).ToValue(mouse.y)};
        editor.Invalidate();
        return true;
    case OxEnvelopeHandles::PointHandle:
        MovePoints(editor, isFine, mouse);
        break;
    case OxEnvelopeHandles::Curvature:
        MoveCurvature(editor, mouse);
        break;
    case OxEnvelopeHandles::Line:
        MoveLine(editor, isFine, mouse);
        break;
    default:
        MoveSmoothing(editor, mouse);
    }
    // Moving may have left points out of place, and clamping can shift indices; the drag goes on
    // with the same point.
    ClampPoints(dragged.index);
    Changed(editor);
    return true;
}

OxEnvelopeGraph::SmoothPoint OxEnvelopeGraph::GetSnapped(OxGraphEditor& editor, Point mouse) const
{
    // The grid works on shares from 0 to 1 of the range. In a range from -1 to 1, 0.3 is a share
    // of 0.65; if the grid moves that to 0.75, the result is 0.5.
    auto snap = [&](double value, double min, double max, double (OxGraphEditor::*toGrid)(double) const) {
        return min + (editor.*toGrid)((value - min) / (max - min)) * (max - min);
    };
    double x = GetScaleX(editor).ToValue(mouse.x), y = GetScaleY(editor).ToValue(mouse.y);
    if (envelope->SnapToGridX)
        x = snap(x, envelope->MinX, envelope->MaxX, &OxGraphEditor::SnapX);
    if (envelope->SnapToGridY)
        y = snap(y, envelope->MinY, envelope->MaxY, &OxGraphEditor::SnapY);
    return {x, y};
}

// One point, or with a selected one all that are selected. They keep their distances, and stop at the edges
// and at other points.
void OxEnvelopeGraph::MovePoints(OxGraphEditor& editor, bool isFine, Point mouse)
{
    OxEnvelopePoint& active = envelope->Points[dragged.index];
    SmoothPoint target = GetSnapped(editor, mouse);
    // Fine movement starts from where the point is now and ignores the grid: 10 pixels are 0.001
    // of the range. The y difference is reversed because pixels count downwards.
    if (isFine)
        target = {active.x + (mouse.x - lastMouse.x) * FineStep * (envelope->MaxX - envelope->MinX),
                  active.y + (lastMouse.y - mouse.y) * FineStep * (envelope->MaxY - envelope->MinY)};
    bool movesSelection = active.Has(OxEnvelopePoint::Selected);
    // Tells whether a point takes part along one axis; `fixed` is the flag that forbids that axis.
    // Locked points stay where they are on both.
    auto moves = [&](const OxEnvelopePoint& point, int fixed) {
        bool isMeant = &point == &active || (movesSelection && point.Has(OxEnvelopePoint::Selected));
        return isMeant && !(point.Flags & (fixed | OxEnvelopePoint::Locked));
    };

    // Keeps x strictly rising, so that a moved point can't reach or pass its neighbour.
    constexpr double Gap = 1e-9;
    OxList<OxEnvelopePoint>& points = envelope->Points;
    Room roomX, roomY;
    for (int i = 0; i < points.GetCount(); i++) {
        if (moves(points[i], OxEnvelopePoint::FixedY))
            roomY.Keep(points[i].y, envelope->MinY, envelope->MaxY);
        if (!moves(points[i], OxEnvelopePoint::EndPoint))
            continue;
        // A neighbour that moves along is no obstacle, as the distance to it stays the same. With
        // points at 0.2 and 0.5 moving and one at 0.8 staying, the room is from -0.2 to just under
        // 0.3.
        bool stopsLeft = i > 0 && !moves(points[i - 1], OxEnvelopePoint::EndPoint);
        bool stopsRight = i + 1 < points.GetCount() && !moves(points[i + 1], OxEnvelopePoint::EndPoint);
        roomX.Keep(points[i].x, stopsLeft ? points[i - 1].x + Gap : envelope->MinX,
                   stopsRight ? points[i + 1].x - Gap : envelope->MaxX);
    }
    // Both distances are settled before a point changes, since the room was measured from the old
    // positions. If the active point can't move along an axis, the selection doesn't either.
    double dx = active.Has(OxEnvelopePoint::EndPoint) ? 0 : roomX.Limit(target.x - active.x);
    double dy = active.Has(OxEnvelopePoint::FixedY) ? 0 : roomY.Limit(target.y - active.y);
    for (OxEnvelopePoint& point : points) {
        if (moves(point, OxEnvelopePoint::EndPoint))
            point.x += dx;
        if (moves(point, OxEnvelopePoint::FixedY))
            point.y += dy;
    }
}

void OxEnvelopeGraph::MoveLine(OxGraphEditor& editor, bool isFine, Point mouse)
{
    SmoothPoint target = GetSnapped(editor, mouse);
    // Normally the curve is brought to the pointer: the distance is that from its value at the
    // pointer's x. Fine movement counts pixels instead.
    double dy = isFine ? (lastMouse.y - mouse.y) * FineStep * (envelope->MaxY - envelope->MinY)
                       : target.y - envelope->GetValue(target.x);
    // Both ends share one room, so the line keeps its slope: with ends at 0.3 and 0.9, a wish of
    // 0.2 moves both by 0.1. An end with a fixed y stays, and the other one then tilts the line.
    Room room;
    for (int i : {dragged.index, dragged.index + 1})
        if (!envelope->Points[i].Has(OxEnvelopePoint::FixedY))
            room.Keep(envelope->Points[i].y, envelope->MinY, envelope->MaxY);
    for (int i : {dragged.index, dragged.index + 1})
        if (!envelope->Points[i].Has(OxEnvelopePoint::FixedY))
            envelope->Points[i].y += room.Limit(dy);
}

void OxEnvelopeGraph::MoveCurvature(OxGraphEditor& editor, Point mouse)
{
    if (dragged.index + 1 >= envelope->Points.GetCount())
        return;
    OxEnvelopePoint& from = envelope->Points[dragged.index];
    const OxEnvelopePoint& to = envelope->Points[dragged.index + 1];
    int properties = OxEnvelopePoint::GetTypeProperties(from.Type);
    if (properties & OxEnvelopePoint::HandleOnCurve) {
        constexpr double Step = 0.005; // a pixel
        double up = lastMouse.y - mouse.y;
        // The sign follows the direction of the segment: 20 pixels upwards lower c by 0.1 where
        // the line rises, and raise it by 0.1 where it falls or is level.
        from.c = std::clamp(from.c + Step * (to.y > from.y ? -up : up), -1.0, 1.0);
        return;
    }
    auto getShare = [](double value, double start, double end) { // -1..1 on the way
        // Halfway is 0: between 0.2 and 0.6, a value of 0.5 gives 0.5. Equal ends would divide by
        // zero, so they give 0.
        return start == end ? 0 : std::clamp(2 * (value - start) / (end - start) - 1, -1.0, 1.0);
    };
    if (properties & OxEnvelopePoint::UsesCX)
        from.cx = getShare(GetScaleX(editor).ToValue(mouse.x), from.x, to.x);
    if (properties & OxEnvelopePoint::UsesC)
        from.c = getShare(GetScaleY(editor).ToValue(mouse.y), from.y, to.y);
}

void OxEnvelopeGraph::MoveSmoothing(OxGraphEditor& editor, Point mouse)
{
    OxEnvelopePoint& point = envelope->Points[dragged.index];
    double left, right;
    envelope->GetSmoothingLimits(dragged.index, left, right);
    bool isLeft = dragged.kind == OxEnvelopeHandles::LeftSmoothing;
    // Signed, so the same division serves both sides: for a point at 0.5 with a left limit of 0.3,
    // the mouse at 0.4 gives -0.1 / -0.2 = 0.5. Beyond the point the size is negative, and
    // SetSmoothing makes it 0. Without room it is 0 as well.
    double way = (isLeft ? left : right) - point.x;
    double size = way == 0 ? 0 : (GetScaleX(editor).ToValue(mouse.x) - point.x) / way;
    if (point.Has(OxEnvelopePoint::LockSides))
        SetSmoothing(point, size, size);
    else
        SetSmoothing(point, isLeft ? size : point.SmoothX1, isLeft ? point.SmoothX2 : size);
}

bool OxEnvelopeGraph::Release(OxGraphEditor& editor, const OxSystemEvent& event)
{
    if (!isDragging)
        return false;
    // Has to come before isDragging is cleared, because IsInBand finds nothing without a drag.
    if (!dragged) {
        if (!event.Has(OxSystemEvent::Shift))
            envelope->DeselectAll();
        for (OxEnvelopePoint& point : envelope->Points)
            if (IsInBand(point))
                point.SetFlag(OxEnvelopePoint::Selected, true);
    }
    isDragging = false;
    editor.Invalidate();
    return true;
}

// Takes back what is there, or adds a point, which can be dragged at once.
bool OxEnvelopeGraph::DoubleClick(OxGraphEditor& editor, Point mouse)
{
    Handle handle = GetHandles(*envelope, editor).Find(mouse, false);
    // A line counts as free space here, so a double-click on it adds a point.
    if (!handle || handle.kind == OxEnvelopeHandles::Line) {
        envelope->DeselectAll();
        // Set before AddPoint, which chooses the new point as the dragged one, or ends the drag
        // when there are too many points.
        isDragging = true;
        AddPoint(editor, mouse);
        return true;
    }
    OxEnvelopePoint& point = envelope->Points[handle.index];
    if (point.Has(OxEnvelopePoint::Locked))
        return true;
    // A curvature circle loses its tension and a point is removed. A point that has to stay,
    // because of its flags or minPoints, has its smoothing reset instead, as do the smoothing
    // handles.
    if (handle.kind == OxEnvelopeHandles::Curvature)
        point.c = point.cx = 0;
    else if (handle.kind == OxEnvelopeHandles::PointHandle && IsRemovable(point) &&
             envelope->Points.GetCount() > minPoints)
        envelope->Points.RemoveAt(handle.index);
    else
        SetSmoothing(point, 0, 0);
    Changed(editor);
    return true;
}

bool OxEnvelopeGraph::TurnWheel(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    if (envelope->DrawingMode)
        return false;
    Handle handle = GetHandles(*envelope, editor).Find(mouse, false);
    // The wheel works on points and their smoothing handles; elsewhere the event is left unused.
    if (!handle || handle.kind == OxEnvelopeHandles::Curvature || handle.kind == OxEnvelopeHandles::Line)
        return false;
    OxEnvelopePoint& active = envelope->Points[handle.index];
    // Twenty steps lead from no smoothing to full smoothing.
    double change = 0.05 * event.GetWheelSteps();
    // The selection follows when the point under the mouse belongs to it; otherwise that point
    // changes alone. Locked points are skipped.
    for (OxEnvelopePoint& point : envelope->Points)
        if (!point.Has(OxEnvelopePoint::Locked) &&
            (&point == &active ||
             (active.Has(OxEnvelopePoint::Selected) && point.Has(OxEnvelopePoint::Selected))))
            SetSmoothing(point, point.SmoothX1 + change, point.SmoothX2 + change);
    Changed(editor);
    return true;
}

bool OxEnvelopeGraph::PressKey(OxGraphEditor& editor, const OxSystemEvent& event)
{
    // Selecting alters no values, so it repaints without telling a change.
    if (event.key == 'A' && event.Has(OxSystemEvent::Ctrl)) {
        envelope->SelectAll();
        editor.Invalidate();
        return true;
    }
    if (event.key != OxKey::Delete || envelope->CountSelected() == 0)
        return false;
    envelope->DeleteSelected();
    Changed(editor);
    return true;
}

// Drawing

// Replaces what the pointer has passed.
void OxEnvelopeGraph::Draw(OxGraphEditor& editor, Point mouse)
{
    constexpr int Reach = 3;
    const OxRectangle& plot = editor.GetPlot();
    mouse.x = std::clamp(mouse.x, plot.x1, plot.x2);
    // The stretch leaves out the former position, so that the point set there stays. From 100 to
    // 110 it is 101 to 113, from 110 to 100 it is 97 to 109, and without movement it is 3 pixels
    // to both sides.
    int direction = mouse.x - lastMouse.x;
    double left = direction > 0 ? lastMouse.x + 1 : mouse.x - Reach;
    double right = direction < 0 ? lastMouse.x - 1 : mouse.x + Reach;
    OxGraphScale x = GetScaleX(editor);
    // With a grid the stretch runs from grid line to grid line, and the extra pixel catches points
    // that rounding puts slightly beside one.
    if (envelope->SnapToGridX) {
        left = x.ToPixel(GetSnapped(editor, {(int)left, mouse.y}).x) - 1;
        right = x.ToPixel(GetSnapped(editor, {(int)right, mouse.y}).x) + 1;
    }
    double value = GetSnapped(editor, mouse).y;
    bool isHeld = false; // by a point that stays
    for (int i = 0; i < envelope->Points.GetCount(); i++) {
        OxEnvelopePoint& point = envelope->Points[i];
        double pixel = x.ToPixel(point.x);
        if (pixel < left || pixel > right)
            continue;
        // Without a grid, passed points make way for a new one. With a grid they stay in place and
        // take the new value, as do those that can't be removed. The index steps back because the
        // next point has moved into the gap.
        if (IsRemovable(point) && !envelope->SnapToGridX) {
            envelope->Points.RemoveAt(i--);
            continue;
        }
        isHeld = true;
        if (!(point.Flags & (OxEnvelopePoint::FixedY | OxEnvelopePoint::Locked)))
            point.y = value;
    }
    // AddPoint clamps and tells by itself, hence the return.
    if (!isHeld) {
        AddPoint(editor, mouse, direction);
        return;
    }
    envelope->ClampPoints();
    envelope->RemoveDuplicates();
    Changed(editor);
}

void OxEnvelopeGraph::Erase(OxGraphEditor& editor, Point mouse)
{
    constexpr int Reach = 3;
    OxGraphScale x = GetScaleX(editor);
    int left = std::min(lastMouse.x, mouse.x) - Reach, right = std::max(lastMouse.x, mouse.x) + Reach;
    // Goes backwards, so that removing a point doesn't shift those still to be looked at.
    for (int i = envelope->Points.GetCount() - 1; i >= 0; i--) {
        double pixel = x.ToPixel(envelope->Points[i].x);
        if (left <= pixel && pixel <= right && IsRemovable(envelope->Points[i]))
            envelope->Points.RemoveAt(i);
    }
    Changed(editor);
}

void OxEnvelopeGraph::AddPoint(OxGraphEditor& editor, Point mouse, int direction)
{
    OxList<OxEnvelopePoint>& points = envelope->Points;
    if (points.GetCount() >= maxPoints) {
        // DoubleClick has already announced a drag, but there is no new point to drag.
        isDragging = false;
        return;
    }
    SmoothPoint place = GetSnapped(editor, mouse);
    int index = 0;
    // Among points with the same x the new one comes last.
    while (index < points.GetCount() && points[index].x <= place.x)
        index++;
    OxEnvelopePoint added(place.x, place.y);
    if (!points.IsEmpty()) {
        constexpr int Inherited = OxEnvelopePoint::LockSides | OxEnvelopePoint::Proportional;
        // The new point continues the look of the one before it, or of the first one when it goes
        // to the front. Being locked, selected or an end point isn't passed on.
        const OxEnvelopePoint& neighbor = points[std::max(index - 1, 0)];
        added.Type = neighbor.Type;
        added.SmoothingType = neighbor.SmoothingType;
        added.Flags = neighbor.Flags & Inherited;
    }
    points.Insert(index, added);
    ClampPoints(index);
    dragged = {OxEnvelopeHandles::PointHandle, index};

    // Of a straight stroke only the ends are kept.
    int step = direction > 0 ? -1 : 1, previous = index + step, first = index + 2 * step;
    if (direction != 0 && index >= 0 && first >= 0 && first < points.GetCount() &&
        IsRemovable(points[previous])) {
        OxEnvelopeHandles handles = GetHandles(*envelope, editor);
        SmoothPoint a = handles.GetPoint(first), b = handles.GetPoint(previous), c = handles.GetPoint(index);
        // Compares the middle point with the straight line between its neighbours, in pixels. With
        // a at (100, 50) and c at (108, 54) the line passes 104 at 52, so a middle point at 52.3
        // is dropped and one at 53 stays.
        if (std::abs(a.y + (c.y - a.y) * (b.x - a.x) / (c.x - a.x) - b.y) < 0.5)
            points.RemoveAt(previous);
    }
    Changed(editor);
}

void OxEnvelopeGraph::ClampPoints(int& tracked)
{
    constexpr uint8_t Mark = 0x80; // no flag of a point
    if (tracked < 0) {
        envelope->ClampPoints();
        return;
    }
    // Clamping may drop points or change their indices, so the point is marked and looked for
    // afterwards. The mark is taken off again before the lock is released; if no point carries it,
    // `tracked` becomes -1.
    envelope->Points[tracked].Flags |= Mark;
    envelope->ClampPoints();
    tracked = -1; // it may have had no room
    for (int i = 0; i < envelope->Points.GetCount(); i++)
        if (envelope->Points[i].Flags & Mark) {
            envelope->Points[i].Flags &= ~Mark;
            tracked = i;
        }
}

void OxEnvelopeGraph::Changed(OxGraphEditor& editor)
{
    editor.Invalidate();
    hasUntold = true;
    // With isLive off and a button down the change is just noted in hasUntold; ProcessEvent tells
    // it when the stroke ends.
    bool isHeld = editor.Is(OxControlFlag::LeftDown) || editor.Is(OxControlFlag::MiddleDown) ||
                  editor.Is(OxControlFlag::RightDown);
    if (isLive || !isHeld)
        Tell();
}

void OxEnvelopeGraph::Tell()
{
    hasUntold = false;
    // While a post is still waiting no second one is added, so several quick moves can result in
    // one event.
    if (!OnChange.IsPending())
        OnChange.Post({nullptr, this});
}

// Windows

// For what is under the mouse, or for the selection, or for all points when there is none.
void OxEnvelopeGraph::ShowMenu(OxGraphEditor& editor, Point mouse)
{
    OxList<int> points;
    bool isPoint = false;
    {
        OxLocker locker(lock);
        Handle handle = envelope->DrawingMode ? Handle() : GetHandles(*envelope, editor).Find(mouse, false);
        isPoint = handle.kind == OxEnvelopeHandles::PointHandle;
        int selected = envelope->CountSelected();
        // A point in a selection of several stands for the whole selection. Another handle stands
        // for itself, even if other points are selected: with 3 selected, a click on a fourth
        // gives just that one. In drawing mode there is no handle, so the selection or all points
        // are meant.
        if (handle &&
            !(isPoint && selected > 1 && envelope->Points[handle.index].Has(OxEnvelopePoint::Selected))) {
            points.Add(handle.index);
            if (handle.kind == OxEnvelopeHandles::Line)
                points.Add(handle.index + 1);
        } else {
            for (int i = 0; i < envelope->Points.GetCount(); i++)
                if (selected == 0 || envelope->Points[i].Has(OxEnvelopePoint::Selected))
                    points.Add(i);
        }
    }
    // Made after the lock is released, with the indices gathered above.
    menu.Set(new OxEnvelopeGraphMenu(editor, *this, points, mouse, !isPoint));
    menu->RealizeWindow();
    menu->PlaceOnScreen(editor.GetMouseScreenPosition());
    menu->ShowModalAsync(&editor);
}

void OxEnvelopeGraph::ShowStepSequencer(OxGraphEditor& editor)
{
    // The first time the steps start at the baseline; later the steps last accepted are shown
    // again.
    if (!hasSteps)
        std::fill(std::begin(steps.values), std::end(steps.values), (float)fillBaseline);
    hasSteps = true;
    stepSequencer.Set(new OxStepSequencerEditor(&editor, "EnvelopeStepSequencerEditor", steps, envelope->MinY,
                                                envelope->MaxY, fillBaseline));
    // The close handler gets no graph editor, but Changed needs one.
    stepSequencerOwner = &editor;
    stepSequencer->OnClose.AddHandler(this, &OxEnvelopeGraph::OnStepSequencerClosed);
    stepSequencer->ShowModalAsync(&editor);
}

void OxEnvelopeGraph::OnStepSequencerClosed(OxOnNotifyParams*)
{
    // A result other than OK leaves the envelope and the remembered steps as they were.
    if (stepSequencer->modalResult != OxModalValue::OK)
        return;
    steps = stepSequencer->GetSteps();
    {
        OxLocker locker(lock);
        envelope->Points.Reset();
        for (int i = 0; i < steps.count; i++) {
            // Points stand at the start of their steps: 4 steps in a range from 0 to 1 lie at 0,
            // 0.25, 0.5 and 0.75. Stairs as the type makes the curve jump between them instead of
            // sloping.
            OxEnvelopePoint step(envelope->MinX + (envelope->MaxX - envelope->MinX) * i / steps.count,
                                 steps.values[i]);
            step.Type = OxEnvelopePointType::Stairs;
            envelope->Points.Add(step);
        }
        envelope->ClampPoints();
    }
    Changed(*stepSequencerOwner);
}
