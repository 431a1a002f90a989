/*
 * Paints the envelope with its handles and drag feedback, and draws the small pictures of presets.
 * Paint copies the envelope under the lock into `painted`, and the curve, the handles and the
 * labels are then made from that copy. What is highlighted or labelled during a drag depends on
 * `isDragging`, `dragged` and the band corners, which the mouse input sets. The curve comes from
 * the computer as one value for each pixel column, with sharp corners added between the columns.
 */
#include "gui/graphs/EnvelopeGraph.h"

#include "core/Format.h"
#include "core/Rounding.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/ControlHelp.h"
#include "gui/styles/Style.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr OxColorOp Blend = OxColorOp::Alphablend;
using Point = OxDrawer::Point;
using SmoothPoint = OxDrawer::SmoothPoint;

Point Round(SmoothPoint point)
{
    return {(int)OxRoundHalfUp(point.x), (int)OxRoundHalfUp(point.y)};
}
} // namespace

OxEnvelopeGraph::~OxEnvelopeGraph() = default;

void OxEnvelopeGraph::SetEnvelope(OxEnvelope* newEnvelope, OxSynchronizer* newLock, bool isOwned)
{
    // The menu was made with point indices of the envelope that is about to be replaced, so it
    // goes first.
    menu.Release();
    envelope.Set(newEnvelope ? newEnvelope : new OxEnvelope, isOwned || !newEnvelope);
    lock = newLock;
    // A drag in progress refers to a point index of the former envelope.
    isDragging = false;
}

const OxAxisRenderer* OxEnvelopeGraph::GetGrid(OxOrientation axis)
{
    bool isVertical = axis == OxOrientation::Vertical;
    int lines = isVertical ? envelope->OverrideUnitsY : envelope->OverrideUnitsX;
    // Fewer than 3 or more than 100 lines count as no grid of the envelope's own.
    if (lines < 3 || lines > 100)
        return nullptr;
    OxAxisRendererIntegers& grid = isVertical ? gridY : gridX;
    grid.SetRange(1, lines, 1);
    return &grid;
}

OxEnvelopeHandles OxEnvelopeGraph::GetHandles(const OxEnvelope& shown, const OxGraphEditor& editor) const
{
    // Scaling 100 and dividing keeps fractions of the factor: a result of 150 gives 1.5, which
    // scaling a single pixel would round.
    return {shown, GetScaleX(editor), GetScaleY(editor), editor.ScaleX(100) / 100.0};
}

void OxEnvelopeGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    {
        // The lock is held for the copy alone. Painting code below has to read points from
        // `painted`, since another thread may change the envelope meanwhile.
        OxLocker locker(lock);
        painted = *envelope;
    }
    if (painted.Points.IsEmpty())
        return;
    PaintCurve(editor, drawer);
    if (isEnabled && !painted.DrawingMode)
        PaintHandles(editor, drawer);
    if (isDragging)
        PaintDrag(editor, drawer);
}

void OxEnvelopeGraph::PaintCurve(OxGraphEditor& editor, OxDrawer& drawer)
{
    OxClipRestorer clip(drawer, editor.GetPlot());
    OxRectangle area = drawer.GetClipRectangle();
    if (area.IsEmpty())
        return;
    OxGraphScale x = GetScaleX(editor), y = GetScaleY(editor);
    OxList<double> values;
    values.Resize(area.GetWidth());
    // Columns are sampled at their left coordinate, 1 / pixelsPerUnit apart: at 200 pixels per
    // unit that is 0.005. Just the clip area is computed, so the first column may lie in the
    // middle of the curve.
    double first = x.ToValue(area.x1);
    // Build has to come first, as it gives the computer the points; Rewind then sets it to the
    // first visible column before rendering.
    computer.Build(painted);
    computer.Rewind(first);
    computer.RenderDouble(&values[0], first, 1 / x.pixelsPerUnit, area.GetWidth());

    OxColor color = GetColor(drawer);
    OxList<SmoothPoint> line;
    // Starts with the point behind the segment at the left edge, or with the first point when that
    // edge lies before all segments.
    int next = std::max(painted.FindSegment(first) + 1, 0); // point
    // A baseline outside the range is moved to its edge: 0 in a range from 0.2 to 1 fills from
    // 0.2.
    int base = (int)OxRoundHalfUp(y.ToPixel(std::clamp(fillBaseline, painted.MinY, painted.MaxY)));
    for (int i = 0; i < values.GetCount(); i++) {
        int column = area.x1 + i;
        // Corners lie between columns
        for (; next < painted.Points.GetCount() && x.ToPixel(painted.Points[next].x) < column; next++) {
            // A point at pixel 10.4 is added after column 10 and before column 11, so that a sharp
            // peak isn't cut off. Smoothed corners are left to the sampled values, as the curve is
            // rounded there.
            const OxEnvelopePoint& corner = painted.Points[next];
            if (corner.SmoothX1 == 0 && corner.GetRightSmoothing() == 0)
                line.Add({x.ToPixel(corner.x), y.ToPixel(corner.y)});
        }
        double top = y.ToPixel(std::clamp(values[i], painted.MinY, painted.MaxY));
        line.Add({(double)column, top});
        int end = (int)OxRoundHalfUp(top);
        // min and max allow for a curve on either side of the baseline.
        if (isFilled)
            drawer.FillRectangle({column, std::min(end, base), column, std::max(end, base)},
                                 color.GetFaded(48), Blend);
    }
    drawer.PolyLineAntialiased(line, color.GetFaded(230), Blend);
}

void OxEnvelopeGraph::PaintHandles(OxGraphEditor& editor, OxDrawer& drawer)
{
    OxEnvelopeHandles handles = GetHandles(painted, editor);
    OxColor color = GetColor(drawer);
    int count = painted.Points.GetCount(), unit = std::max(editor.ScaleX(1), 1), radius = editor.ScaleX(3);
    // A single point has no neighbour to be smoothed towards, so it gets no span.
    for (int i = 0; count > 1 && i < count; i++) { // below the points
        auto span = handles.GetSmoothing(i);
        Point point = Round(handles.GetPoint(i));
        int left = (int)OxRoundHalfUp(span.left), right = (int)OxRoundHalfUp(span.right);
        OxColor faded = color.GetFaded(110);
        drawer.FillRectangle({left, point.y, right, point.y + unit - 1}, faded, Blend);
        for (int end : {left, right})
            drawer.FillRectangle({end, point.y - radius, end + unit - 1, point.y + radius + unit - 1}, faded,
                                 Blend);
    }
    // Circles are painted over the smoothing spans and under the points, so that points stay
    // visible where handles overlap.
    for (int i = 0; i < count; i++) {
        if (!handles.HasCurvature(i))
            continue;
        Point circle = Round(handles.GetCurvature(i));
        drawer.FillCircle(circle.x, circle.y, radius, color.GetContrastColor().WithAlpha(160), Blend);
        drawer.Circle(circle.x, circle.y, radius, color, Blend);
    }
    for (int i = 0; i < count; i++) {
        const OxEnvelopePoint& point = painted.Points[i];
        Point at = Round(handles.GetPoint(i));
        // Selection wins over the locked colour. Points within the band already look selected,
        // although Release sets their flag later.
        OxColor fill = point.Has(OxEnvelopePoint::Selected) || IsInBand(point)
                           ? drawer.GetColor(OxStdColor::Green)
                       : point.Has(OxEnvelopePoint::Locked) ? drawer.GetColor(OxStdColor::Red)
                                                            : color;
        drawer.FillCircle(at.x, at.y, radius, fill.WithAlpha(255), Blend);
        drawer.Circle(at.x, at.y, radius, drawer.GetColor(OxStdColor::Text), Blend);
    }
}

// Tells whether a point lies in the selection band, edges included. The band can be drawn in any
// direction, so its corners are sorted here. Without a drag, or while a handle is dragged, the
// answer is false, which is why Release asks before it ends the drag.
bool OxEnvelopeGraph::IsInBand(const OxEnvelopePoint& point) const
{
    return isDragging && !dragged && std::min(bandStart.x, bandEnd.x) <= point.x &&
           point.x <= std::max(bandStart.x, bandEnd.x) && std::min(bandStart.y, bandEnd.y) <= point.y &&
           point.y <= std::max(bandStart.y, bandEnd.y);
}

// Shows the band with the values of its two corners, or the values of the handle that is dragged.
// The mouse label is set from here, so it follows the painted state.
void OxEnvelopeGraph::PaintDrag(OxGraphEditor& editor, OxDrawer& drawer)
{
    auto getText = [&](const OxEnvelopePoint& point) {
        return pointTextCallback ? pointTextCallback(point) : editor.formatPoint(editor, point.x, point.y);
    };
    // Puts the text of a point on one line, so that a label for two points has a line for each.
    auto getLine = [&](OxString text) {
        text.ReplaceChar('\n', ", ");
        return text;
    };
    if (!dragged) {
        OxGraphScale x = GetScaleX(editor), y = GetScaleY(editor);
        drawer.DrawSelectionRectangle((int)x.ToPixel(bandStart.x), (int)y.ToPixel(bandStart.y),
                                      (int)x.ToPixel(bandEnd.x), (int)y.ToPixel(bandEnd.y),
                                      OxStdColor::Green);
        editor.SetMouseLabel(getLine(editor.formatPoint(editor, bandStart.x, bandStart.y)) + "\n" +
                             getLine(editor.formatPoint(editor, bandEnd.x, bandEnd.y)));
        return;
    }
    // The index was found in the live envelope, while the copy may have fewer points by now.
    if (dragged.index >= painted.Points.GetCount())
        return;
    const OxEnvelopePoint& point = painted.Points[dragged.index];
    switch (dragged.kind) {
    case OxEnvelopeHandles::Curvature:
        editor.SetMouseLabel(point.GetCurvatureText());
        break;
    case OxEnvelopeHandles::LeftSmoothing:
    case OxEnvelopeHandles::RightSmoothing:
        editor.SetMouseLabel(FormatPercent(
            dragged.kind == OxEnvelopeHandles::LeftSmoothing ? point.SmoothX1 : point.GetRightSmoothing()));
        break;
    case OxEnvelopeHandles::Line:
        // A line is known by the index of its left point; B is the point after it.
        if (dragged.index + 1 < painted.Points.GetCount()) {
            const OxEnvelopePoint& end = painted.Points[dragged.index + 1];
            editor.SetMouseLabel(OxFormat("A = {0}\nB = {1}")
                                     .Arg(getLine(getText(point)))
                                     .Arg(getLine(getText(end)))
                                     .GetString());
        }
        break;
    default:
        editor.SetMouseLabel(getText(point));
    }
}

void OxEnvelopeGraph::BuildHelp(OxXMLItem& item)
{
    OxDescribeActions(
        item,
        {"<control>Left mouse button</control> can be used to select points. If there is a <i>point</i>, you "
         "can move it (or the entire selection) by dragging it. If there is a <i>curvature circle</i>, you "
         "can set the tension by dragging it. If there is a <i>line</i>, you can drag both edge points of "
         "it. If there is a <i>smoothing controller</i>, you can drag its size. Hold "
         "<control>Shift</control> to drag points and lines more accurately. Hold <control>Ctrl</control> to "
         "create a new point and remove any points above or below.",
         "<control>Left mouse button double click</control> can be used to create a new point. If there is a "
         "<i>point</i>, it will be removed instead. If there is a <i>curvature circle</i>, zero tension will "
         "be set. If there is a <i>smoothing controller</i>, zero size will be set.",
         "<control>Right mouse button</control> shows a context menu relevant to object under the cursor or "
         "the entire selection. Hold <control>Ctrl</control> to create or remove any points above or below.",
         "<control>Middle mouse button</control> drag creates a new point and removes any points above or "
         "below. It is equal to holding Ctrl and dragging using left mouse button.",
         "<control>Mouse wheel</control> over a point modifies its smoothing controller. If the point is "
         "selected, the entire selection is modified.",
         "<control>Ctrl+A</control> selects all points. <control>Delete</control> deletes all selected "
         "points."});
}

// Only presets for the same ranges look as they will here.
bool OxEnvelopeGraph::GetPresetContent(OxXMLItem& preset, OxContentDataRef& content, OxControl* window)
{
    // A preset that lacks one of these attributes is accepted; one that has a different limit is
    // refused. The tolerance allows for the conversion to text and back.
    Ranges ranges = GetRanges();
    const struct {
        const char* name;
        double value;
    } limits[] = {{"minx", ranges.minX}, {"maxx", ranges.maxX}, {"miny", ranges.minY}, {"maxy", ranges.maxY}};
    for (const auto& [name, value] : limits)
        if (const OxString* text = preset.FindAttribute(name);
            text && std::abs(text->ToDouble() - value) > 1e-9)
            return false;
    OxEnvelope stored(ranges.minX, ranges.maxX, ranges.minY, ranges.maxY);
    stored.Store({false, preset});

    int width = window->ScaleX(48), height = window->ScaleY(48);
    auto* picture = new OxBitmap(width, height, true);
    content.Change().TakeImage(picture);
    OxColor color = window->GetStyle().GetColor(OxStdColor::Shape, window, OxControl::StateEnabled);
    picture->Fill(color.WithAlpha(0));
    OxDrawerToOxBitmap drawer(picture);
    drawer.Rectangle({0, 0, width - 1, height - 1}, color.GetFaded(32), OxColorOp::Overlay);
    OxList<double> values;
    // The frame takes a column on both sides, so a picture of 48 pixels gets 46 values, at columns
    // 1 to 46.
    values.Resize(width - 2);
    OxEnvelopeComputer(stored).RenderDouble(&values[0], ranges.minX,
                                            (ranges.maxX - ranges.minX) / (width - 2), width - 2);
    // Pixels count downwards, hence maxY - value: in a range from 0 to 1 and a height of 48, a
    // value of 0.75 lies at 46 * 0.25 = 11.5.
    OxList<SmoothPoint> line;
    for (int i = 0; i < values.GetCount(); i++)
        line.Add({i + 1.0, (height - 2) * (ranges.maxY - values[i]) / (ranges.maxY - ranges.minY)});
    drawer.PolyLineAntialiased(line, color, OxColorOp::Overlay);
    return true;
}
