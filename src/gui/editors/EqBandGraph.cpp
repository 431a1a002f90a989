/*
 * Draws the bands of an equalizer as numbered points with width bars and lets the mouse edit them.
 * Events go through FindGrip, which names the band and the part under the mouse; a press stores
 * that in dragged, moves act on it until EndDrag clears it. Changes to a band end in Changed,
 * which clamps, updates and repaints. During a drag OnEdit is held back until the end, unless
 * immediateReporting is set.
 */
#include "gui/editors/EqBandGraph.h"

#include "core/Format.h"
#include "gui/ControlHelp.h"
#include "gui/editors/EqShapeGraph.h"
#include "gui/graphs/GraphEditor.h"

#include <algorithm>
#include <cmath>

using BandPoint = OxEqualizerBase::BandPoint;

namespace {
constexpr int Radius = 8;                        // unscaled, as the bars
constexpr int ShortestBar = 10, LongestBar = 50; // beside the point
// With this step 100 pixels move a value by 5% of its range.
constexpr double FineStep = 0.0005;              // of the whole range, a pixel
} // namespace

OxGraph::Ranges OxEqBandGraph::GetRanges() const
{
    return OxEqShapeGraph::EqRanges;
}

OxGraph::Point OxEqBandGraph::GetPlace(const OxGraphEditor& editor, const BandPoint& band) const
{
    return {(int)std::lround(GetScaleX(editor).ToPixel(band.x)),
            (int)std::lround(GetScaleY(editor).ToPixel(band.y))};
}

// Bands that are on lie above the others.
OxEqBandGraph::Grip OxEqBandGraph::FindGrip(const OxGraphEditor& editor, Point mouse) const
{
    Grip disabled, end;
    // The bars can be gripped over their longest extent, whatever is drawn. At a scale of 1 and a
    // q of 0 the bar ends 18 pixels from the centre, yet a mouse 30 pixels to the right still
    // finds the right end.
    int radius = editor.ScaleX(Radius), longest = editor.ScaleX(Radius + LongestBar);
    for (int i = 0; i < OxEqualizerBase::BandCount; i++) {
        const BandPoint& band = equalizer.bands[i];
        Point distance = mouse - GetPlace(editor, band);
        if (std::abs(distance.y) > radius)
            continue;
        // The centre of a band that is on wins at once. One that is off is only remembered, as a
        // later band that is on may lie at the same place.
        if (std::abs(distance.x) <= radius) {
            if (band.enabled)
                return {i};
            disabled = {i};
        } else if (!end && band.enabled && OxEqualizerBase::HasQ(band.type) &&
                   std::abs(distance.x) <= longest) {
            end = {i, distance.x < 0 ? Grip::LeftEnd : Grip::RightEnd};
        }
    }
    // A point that is off goes before the end of a bar, so a long bar cannot keep it from being
    // switched on.
    return disabled ? disabled : end;
}

// Painting

void OxEqBandGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    OxClipRestorer clip(drawer, editor.GetPlot());
    // Painted backwards, so that band 0 ends up on top; FindGrip searches forwards and so takes
    // the same one of two overlapping bands that are on.
    for (int i = OxEqualizerBase::BandCount - 1; i >= 0; i--)
        PaintBand(editor, drawer, i);
    if (!dragged)
        return;
    const BandPoint& band = equalizer.bands[dragged.band];
    // A text from pointText replaces the frequency and gain, but not the label for the width.
    if (dragged.part == Grip::Center && pointText)
        editor.SetMouseLabel(pointText(dragged.band));
    else if (dragged.part == Grip::Center)
        editor.SetMouseLabel(FormatFrequencyLog(band.x) + "\n" +
                             OxFormat("{+0.2} dB").Arg(band.y.Get()).GetString());
    else
        editor.SetMouseLabel("Q\n" + OxEqualizerBase::OxValueQ(equalizer.bands[dragged.band]).FormatValue());
}

void OxEqBandGraph::PaintBand(OxGraphEditor& editor, OxDrawer& drawer, int index)
{
    constexpr OxColorOp Blend = OxColorOp::Alphablend;
    const BandPoint& band = equalizer.bands[index];
    Point place = GetPlace(editor, band);
    OxColor color = OxColor::FromBand(index).GetFaded(band.enabled ? 220 : 50);
    int radius = editor.ScaleX(Radius), unit = editor.ScaleX(1);
    if (band.enabled && OxEqualizerBase::HasQ(band.type)) {
        // The bar grows with q: at 0.5 it is 10 + 40 * 0.5 = 30 long, so it ends 38 from the
        // centre before scaling.
        int length = radius + editor.ScaleX(ShortestBar + (int)((LongestBar - ShortestBar) * band.q));
        for (int side : {-1, 1}) {
            int from = place.x + side * (radius + 1), to = place.x + side * length;
            // On the left side from lies to the right of to, hence the min and max.
            drawer.FillRectangle({std::min(from, to), place.y - unit, std::max(from, to), place.y + unit},
                                 color, Blend);
            drawer.FillRectangle({to - unit, place.y - 3 * unit, to + unit, place.y + 3 * unit}, color,
                                 Blend);
        }
    }
    drawer.FillCircle(place.x, place.y, radius, color, Blend);
    drawer.AlignedTextOut(*drawer.GetFont(OxStdFont::Bold),
                          {place.x - radius, place.y - radius, place.x + radius, place.y + radius},
                          OxString::FromInt64(index + 1), OxTextFlags::Center | OxTextFlags::Middle,
                          OxColor::FromRGB(255, 255, 255).GetFaded(band.enabled ? 255 : 100), Blend);
}

// Mouse

bool OxEqBandGraph::ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    bool isInside = editor.GetPlot().Contains(mouse.x, mouse.y);
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        dragged = isInside ? FindGrip(editor, mouse) : Grip();
        lastMouse = mouse;
        // On a miss dragged.band is None, which also clears the band to listen to.
        equalizer.autoListenBand = dragged.band;
        // Matched by the End in EndDrag, which runs only for a drag that has begun.
        if (dragged)
            equalizer.Edited.Begin();
        return (bool)dragged;
    case OxSystemEvent::MouseMove:
        if (!dragged)
            return false;
        Drag(editor, event, mouse);
        return true;
    case OxSystemEvent::LeftButtonUp:
    case OxSystemEvent::MouseLeave: // while dragging: another window took the mouse
    case OxSystemEvent::Hidden:
        if (!dragged)
            return false;
        // Comes before Update, so that the equalizer is updated with autoListenBand already
        // cleared.
        EndDrag();
        equalizer.Update();
        editor.Invalidate();
        return true;
    case OxSystemEvent::RightButtonDown:
        pressed = isInside ? FindGrip(editor, mouse) : Grip();
        return (bool)pressed;
    case OxSystemEvent::RightButtonUp:
        // Press and release must hit the same part of the same band, so moving away before the
        // release calls the action off.
        if (!pressed || FindGrip(editor, mouse) != pressed)
            return false;
        if (pressed.part == Grip::Center) {
            OnSettings.Post({{nullptr, this}, pressed.band});
        } else {
            equalizer.bands[pressed.band].q = OxEqualizerBase::DefaultQ;
            Changed(editor, pressed.band);
        }
        return true;
    // A double-click on an empty place starts a drag in EnableBandAt; the release of the button
    // that follows ends it.
    case OxSystemEvent::LeftDoubleClick:
        if (isInside)
            Toggle(editor, mouse);
        return isInside;
    case OxSystemEvent::MouseWheel: {
        constexpr double Step = 0.025;
        Grip grip = FindGrip(editor, mouse);
        // The wheel acts on the point itself, not on the ends of its bar, and only for types that
        // have a width.
        if (!grip || grip.part != Grip::Center || !OxEqualizerBase::HasQ(equalizer.bands[grip.band].type))
            return false;
        BandPoint& band = equalizer.bands[grip.band];
        band.q = band.q + event.GetWheelSteps() * (event.Has(OxSystemEvent::Ctrl) ? FineStep : Step);
        Changed(editor, grip.band);
        return true;
    }
    default:
        return false;
    }
}

// With Ctrl the point moves more slowly than the mouse; Shift holds the frequency, Alt the gain.
void OxEqBandGraph::Drag(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    BandPoint& band = equalizer.bands[dragged.band];
    Point distance = mouse - lastMouse;
    bool isFine = event.Has(OxSystemEvent::Ctrl);
    if (dragged.part != Grip::Center) {
        constexpr double Step = 0.005;
        // Moving away from the point widens on both sides: the left end dragged 10 pixels to the
        // left gives a distance of -10, outwards 10, and q grows by 0.05.
        int outwards = dragged.part == Grip::RightEnd ? distance.x : -distance.x;
        band.q = band.q + outwards * (isFine ? FineStep : Step);
        // lastMouse is left as it was in this branch, so each distance counts from the place where
        // the mouse is held.
        editor.HoldMouse(mouse, lastMouse);
        return Changed(editor, dragged.band);
    }
    // The distance was taken above, so the next fine step counts from here.
    lastMouse = mouse;
    Ranges ranges = GetRanges();
    // Normally the point goes to the value under the mouse. With Ctrl it moves on from its own
    // value by the distance, since the place of the mouse would undo the slower pace.
    if (!event.Has(OxSystemEvent::Shift))
        band.x = isFine ? band.x + distance.x * FineStep * (ranges.maxX - ranges.minX)
                        : GetScaleX(editor).ToValue(mouse.x);
    // Pixels count downwards and gain upwards, so the fine distance is subtracted.
    if (!event.Has(OxSystemEvent::Alt))
        band.y = isFine ? band.y - distance.y * FineStep * (ranges.maxY - ranges.minY)
                        : GetScaleY(editor).ToValue(mouse.y);
    Changed(editor, dragged.band);
}

void OxEqBandGraph::EndDrag()
{
    // Clears dragged before anything is reported and keeps the band for the post below. Without a
    // drag the band is None and nothing more happens.
    int band = std::exchange(dragged, Grip()).band;
    if (band == None)
        return;
    equalizer.autoListenBand = None;
    equalizer.Edited.End();
    // However many moves a drag had, this posts one OnEdit, and none if nothing was changed.
    if (std::exchange(isEditPending, false))
        OnEdit.Post({{nullptr, this}, band});
}

void OxEqBandGraph::Toggle(OxGraphEditor& editor, Point mouse)
{
    Grip grip = FindGrip(editor, mouse);
    // A double-click that hits nothing places a band there; on a point it switches the band, on
    // the end of a bar it resets q.
    if (!grip)
        return EnableBandAt(editor, mouse);
    BandPoint& band = equalizer.bands[grip.band];
    if (grip.part == Grip::Center)
        band.enabled = !band.enabled;
    else
        band.q = OxEqualizerBase::DefaultQ;
    Changed(editor, grip.band);
}

// The nearest band that is off, which can be dragged on.
void OxEqBandGraph::EnableBandAt(OxGraphEditor& editor, Point mouse)
{
    double x = GetScaleX(editor).ToValue(mouse.x), y = GetScaleY(editor).ToValue(mouse.y);
    int nearest = None;
    double least = HUGE_VAL;
    for (int i = 0; i < OxEqualizerBase::BandCount; i++) {
        const BandPoint& band = equalizer.bands[i];
        // The square of the distance is enough for a comparison. With equal distances the lower
        // index stays, as the test below needs a smaller one.
        double distance = (band.x - x) * (band.x - x) + (band.y - y) * (band.y - y);
        if (band.enabled || distance >= least)
            continue;
        nearest = i;
        least = distance;
    }
    // All bands are on already, so there is none to place.
    if (nearest == None)
        return;
    // The band starts from its defaults, so settings from its earlier use do not come back with
    // it.
    BandPoint& band = equalizer.bands[nearest] = BandPoint();
    band.x = x;
    band.y = y;
    band.enabled = true;
    // Set before Changed, which then treats this as part of a drag and keeps OnEdit for the end.
    dragged = {nearest};
    lastMouse = mouse;
    equalizer.Edited.Begin();
    Changed(editor, nearest);
}

void OxEqBandGraph::Changed(OxGraphEditor& editor, int band)
{
    // Callers may pass any result of a mouse move or wheel step; it is brought into range here,
    // before the equalizer takes it over.
    equalizer.bands[band].Clamp();
    equalizer.Update();
    equalizer.Edited.Call({});
    // Outside a drag, as for the wheel or a reset, nothing comes later that could send a pending
    // report, so it is posted at once.
    if (immediateReporting || !dragged)
        OnEdit.Post({{nullptr, this}, band});
    else
        isEditPending = true;
    editor.Invalidate();
}

int OxEqBandGraph::GetCursor(OxGraphEditor& editor, Point mouse)
{
    // A running drag keeps its cursor even when the mouse has left the point.
    Grip grip = dragged ? dragged : FindGrip(editor, mouse);
    if (!grip)
        return NoCursor;
    if (grip.part == Grip::Center)
        return OxStdCursor::Move;
    return dragged ? OxStdCursor::Hollow : OxStdCursor::ArrowLR;
}

void OxEqBandGraph::BuildHelp(OxXMLItem& item)
{
    OxDescribeActions(
        item,
        {"<control>Left mouse button</control> can be used to drag a <i>point</i> or <i>point width</i>. "
         "Hold <control>Ctrl</control> for more accuracy. Hold <control>Alt</control> after you have grabbed "
         "the point to keep the gain; <control>Shift</control> keeps the frequency.",
         "<control>Left mouse button double-click</control> enables or disables the point.",
         "<control>Mouse wheel</control> modifies a <i>point width</i>. Hold <control>Ctrl</control> for "
         "more accuracy.",
         "<control>Right mouse button</control> on a <i>point</i> opens the settings of the band; on the "
         "mark of its width it resets that."});
}
