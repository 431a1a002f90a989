/*
 * Lays out a plot with its zoomers, paints the graphs in it and hands them the events. The zoomers
 * hold the visible part of each axis, and scales are calculated from them and from the plot at
 * each call, so ArrangeChildren has to have set the plot first. An event goes to zooming by mouse,
 * then to the graphs, then to zooming by wheel and keys, until one of them uses it. The editor and
 * its overlays share one mouse label, which each empties before its graphs paint and draws after
 * them.
 */
#include "gui/graphs/GraphEditor.h"

#include "core/Rounding.h"
#include "gui/ControlHelp.h"
#include "gui/layouts/LayoutCorner.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double SmallestView = 1e-8;
constexpr OxColorOp Blend = OxColorOp::Alphablend;

// Many desktops keep Alt and the mouse for themselves.
bool IsForZoom(uint8_t modifiers)
{
    // Ctrl or Shift alone isn't enough, so that graphs can give them a meaning of their own.
    constexpr int Both = OxSystemEvent::Ctrl | OxSystemEvent::Shift;
    return modifiers & OxSystemEvent::Alt || (modifiers & Both) == Both;
}

// Ctrl with Alt passes IsForZoom too, because of the Alt. So this is asked after it, to tell
// scrolling from zooming.
bool Scrolls(uint8_t modifiers)
{
    constexpr int Both = OxSystemEvent::Ctrl | OxSystemEvent::Alt;
    return (modifiers & Both) == Both;
}
} // namespace

// Lies over the editor and paints one graph, which so changes without the others.
class OxGraphEditor::Overlay : public OxControl {
public:
    Overlay(OxGraphEditor& editor, OxGraph& graph) : OxControl(&editor), graph(graph), editor(editor)
    {
        using enum OxControlFlag;
        controlType = OxControlType::NoBackground;
        font = editor.font;
        for (OxControlFlag flag : {OxControlFlag::Overlay, Passive, UseParentHelp})
            Set(flag);
        for (OxControlFlag flag : {AcceptsInput, EnableSaveState, InHelp})
            Set(flag, false);
    }

    void Arrange()
    {
        constexpr int Border = 2; // for lines at the edge of the plot
        // The edges of rectangles are inclusive, hence the + 1 in the size. With plot.x1 = 41 and
        // clientRect.x2 = 199, the overlay begins at 39 and is 161 wide, which ends at pixel 199.
        position = {editor.plot.x1 - Border, editor.clientRect.y1};
        SetSize(editor.clientRect.x2 + 1 - position.x, editor.plot.y2 + 1 + Border - position.y);
    }

    void Paint(OxDrawer& drawer) override
    {
        // Graphs work in pixels of the editor, so the drawer is moved back by the place of the
        // overlay.
        OxDrawer moved(&drawer, -position.x, -position.y);
        editor.mouseLabel = OxString();
        if (graph.isVisible && !editor.plot.IsEmpty())
            graph.Paint(editor, moved);
        // Kept for LabelPosition, because the text itself is lost as soon as the next painter
        // empties it.
        hasMouseLabel = !editor.mouseLabel.IsEmpty();
        if (hasMouseLabel)
            editor.DrawMouseLabel(moved, GetRectInParent());
    }

    OxGraph& graph;
    bool hasMouseLabel = false;

private:
    OxGraphEditor& editor;
};

OxGraphEditor::OxGraphEditor(OxControl* parent, const OxString& id) : OxControl(parent, id)
{
    controlType = OxControlType::Control;
    font = OxStdFont::Small;
    auto* frame = new OxLayoutCorner(this);
    auto addZoomer = [&](const char* name, OxOrientation orientation) {
        auto* zoomer = new OxZoomer(this, name, orientation, 0, 1, OxZoomer::AllButtons, SmallestView);
        // OnZoom repaints the editor, so a change of the view has to notify in order to be seen.
        zoomer->OnNotify.AddHandler(this, &OxGraphEditor::OnZoom);
        return zoomer;
    };
    zoomerX = addZoomer("ZoomerX", OxOrientation::Horizontal);
    zoomerY = addZoomer("ZoomerY", OxOrientation::Vertical);
    frame->bottomStrip.Add(zoomerX);
    frame->rightStrip.Add(zoomerY);
}

void OxGraphEditor::AddGraph(OxGraph* graph)
{
    // The ranges are read only here. Limits of the axes that were set before the first graph are
    // overwritten, those set later stay, and a graph that changes its ranges afterwards leaves the
    // labels as they are.
    if (graphs.IsEmpty()) {
        OxGraph::Ranges ranges = graph->GetRanges();
        axisX.min = ranges.minX;
        axisX.max = ranges.maxX;
        axisY.min = ranges.minY;
        axisY.max = ranges.maxY;
    }
    graphs.Add(graph);
    // Paint leaves out graphs with this flag, so one that gets it only after this call would be
    // painted by nobody.
    if (graph->isOverlay) {
        overlays.Add(new Overlay(*this, *graph));
        // The new overlay gets its place in ArrangeChildren.
        UpdateLayout();
    }
    Invalidate();
}

void OxGraphEditor::InvalidateGraph(const OxGraph& graph)
{
    OxControl* painter = this;
    for (Overlay* overlay : overlays)
        if (&overlay->graph == &graph)
            painter = overlay;
    painter->Invalidate();
}

void OxGraphEditor::SetZoomable(bool x, bool y)
{
    // Visibility is the only record of whether an axis can be zoomed. The scales read the view of
    // a hidden zoomer as well.
    zoomerX->SetVisible(x);
    zoomerY->SetVisible(y);
}

// Geometry

OxRectangle OxGraphEditor::GetInsets() const
{
    // The result holds four widths, not an area: x1 is left, y1 top, x2 right and y2 bottom.
    // Unscaled and with the initial axes they are 5 + 36 = 41, 5, 5 and 5 + 12 = 17.
    constexpr int Margin = 5, LabelWidth = 36, LabelHeight = 12;
    int x = ScaleX(Margin), y = ScaleY(Margin);
    return {axisY.hasLabels ? x + ScaleX(LabelWidth) : x, y, axisRight.hasLabels ? x + ScaleX(LabelWidth) : x,
            axisX.hasLabels ? y + ScaleY(LabelHeight) : y};
}

void OxGraphEditor::GetContentSize(int& width, int& height)
{
    OxRectangle insets = GetInsets();
    width = ScaleX(axisX.labelDistance) + insets.x1 + insets.x2;
    height = ScaleY(30) + insets.y1 + insets.y2;
}

void OxGraphEditor::GetPreferredSize(int& width, int& height)
{
    GetContentSize(width, height);
    width += ScaleX(96);
    height += ScaleY(96);
}

void OxGraphEditor::ArrangeChildren()
{
    OxControl::ArrangeChildren();
    OxRectangle insets = GetInsets();
    plot = {clientRect.x1 + insets.x1, clientRect.y1 + insets.y1, clientRect.x2 - insets.x2,
            clientRect.y2 - insets.y2};
    // Overlays take their place from the plot, so it has to be set before.
    for (Overlay* overlay : overlays)
        overlay->Arrange();
}

// The range must not be empty, as it is divided by. For 0..100, a view of 0.25..0.75 and a plot
// from pixel 41 to 241, from is 25 and a unit takes 200 / (100 * 0.5) = 4 pixels, so 75 lies at
// 241. At least one pixel is assumed, so that ToValue never divides by 0 in a tiny plot.
OxGraphScale OxGraphEditor::GetScaleX(double min, double max) const
{
    View view = GetViewX();
    return {min + (max - min) * view.start, (double)plot.x1,
            std::max(plot.x2 - plot.x1, 1) / ((max - min) * (view.end - view.start))};
}

// Starts at the bottom and goes up. In a plot from pixel 5 to 105 that shows all of 0..1, a unit
// takes -100 pixels, and 1 lies at 105 - 100 = 5.
OxGraphScale OxGraphEditor::GetScaleY(double min, double max) const
{
    View view = GetViewY();
    return {min + (max - min) * view.start, (double)plot.y2,
            -std::max(plot.y2 - plot.y1, 1) / ((max - min) * (view.end - view.start))};
}

// The range 0..1 makes the result independent of the zoom. It isn't limited: a mouse that is
// dragged out of the plot can give less than 0 or more than 1.
OxGraphEditor::SmoothPoint OxGraphEditor::GetPlace(Point point) const
{
    return {GetScaleX(0, 1).ToValue(point.x), GetScaleY(0, 1).ToValue(point.y)};
}

double OxGraphEditor::Grid::Snap(double position) const
{
    if (lines.IsEmpty())
        return position;
    // With lines at 0.25, 0.5 and 0.75, a position of 0.8 goes to 0.75, but 0.9 goes to 1, which
    // is only 0.1 away.
    double nearest = position < 0.5 ? 0 : 1; // the ends of the axis count as well
    for (double line : lines)
        if (std::abs(line - position) < std::abs(nearest - position))
            nearest = line;
    return nearest;
}

// Painting

void OxGraphEditor::Paint(OxDrawer& drawer)
{
    if (plot.IsEmpty())
        return;
    // Goes before the graphs, which lie over the grid. It also renews the lines that SnapX and
    // SnapY use.
    PaintAxes(drawer);

    mouseLabel = OxString();
    // Going backwards puts the first graph above the later ones, and the second round puts those
    // with isOnTop above the rest. Of A, B and C with only B on top, C is painted first, then A,
    // then B. If several set a mouse label, the last one painted wins.
    for (bool isOnTop : {false, true})
        for (int i = graphs.GetCount() - 1; i >= 0; i--)
            if (graphs[i]->isVisible && !graphs[i]->isOverlay && graphs[i]->isOnTop == isOnTop)
                graphs[i]->Paint(*this, drawer);
    // Comes after the graphs, as their labels go before that of the position.
    if (showsPosition)
        LabelPosition(drawer);
    if (!mouseLabel.IsEmpty())
        DrawMouseLabel(drawer, GetArea());

    if (drag == Drag::Zoom) {
        // The drag is kept in places on the whole axes, so the corners are turned back into pixels
        // of the current view.
        OxGraphScale x = GetScaleX(0, 1), y = GetScaleY(0, 1);
        drawer.DrawSelectionRectangle((int)OxRoundHalfUp(x.ToPixel(dragStart.x)),
                                      (int)OxRoundHalfUp(y.ToPixel(dragStart.y)),
                                      (int)OxRoundHalfUp(x.ToPixel(dragEnd.x)),
                                      (int)OxRoundHalfUp(y.ToPixel(dragEnd.y)), OxStdColor::Blue);
    }
}

void OxGraphEditor::LabelPosition(OxDrawer& drawer)
{
    Point mouse = GetMousePositionInControl();
    bool isFree = mouseLabel.IsEmpty() && plot.Contains(mouse.x, mouse.y);
    // Overlays paint separately, so this tells what they had to say when they last did.
    for (const Overlay* overlay : overlays)
        isFree = isFree && !overlay->hasMouseLabel;
    if (isFree)
        SetMouseLabel(formatPoint(*this, GetScaleX(axisX.min, axisX.max).ToValue(mouse.x),
                                  GetScaleY(axisY.min, axisY.max).ToValue(mouse.y)),
                      drawer.GetColor(OxStdColor::Shape));
}

OxString OxGraphEditor::FormatPointDefault(const OxGraphEditor& editor, double x, double y)
{
    return editor.axisX.format(x) + "\n" + editor.axisY.format(y);
}

void OxGraphEditor::DrawMouseLabel(OxDrawer& drawer, const OxRectangle& room)
{
    OxColor color = mouseLabelColor.alpha ? mouseLabelColor : drawer.GetColor(OxStdColor::Text);
    OxContentDataRef content = OxContentDataRef::FromText(mouseLabel);
    content.Change().textColorIndex = OxStdColor(-1); // the one below
    content.Change().textColor = color;
    int width, height;
    content->Measure(drawer, width, height);
    // Two pixels on each side, which the inset below takes off again for the text.
    width += ScaleX(4);
    height += ScaleY(4);
    Point mouse = GetMousePositionInControl();
    int distance = ScaleX(20);
    // Right of the pointer if there is room, else left of it. With the mouse at 180, a width of 50
    // and room up to 199, the right side would need 250, so the box begins at 180 - 20 - 50 = 110.
    int x = mouse.x + distance + width <= room.x2 ? mouse.x + distance : mouse.x - distance - width;
    // The inner maximum keeps the limits of clamp in order when the text is higher than the room.
    // It then begins at the top and is cut off below.
    int y = std::clamp(mouse.y - height / 2, room.y1, std::max(room.y2 + 1 - height, room.y1));
    OxRectangle box{x, y, x + width - 1, y + height - 1};

    drawer.FillRectangle(box, color.GetContrastColor().WithAlpha(200), Blend);
    drawer.Rectangle(box, color.GetFaded(100), Blend);
    content->Draw(drawer, box.GetInset(ScaleX(2)));
}

// Input

bool OxGraphEditor::ProcessEvent(const OxSystemEvent& event)
{
    Point point = ToControl(event);
    if (showsPosition && (event.type == OxSystemEvent::MouseMove || event.type == OxSystemEvent::MouseLeave))
        Invalidate();
    // Zooming by mouse changes both axes at once, so it needs both zoomers. It goes before the
    // graphs, which thus don't see the clicks and moves of such a drag.
    if (IsZoomableX() && IsZoomableY() && ProcessZoom(event, point))
        return true;
    // Graphs are asked in the order in which they were added, and the first that uses the event
    // ends the search.
    if (!plot.IsEmpty())
        for (OxGraph* graph : graphs)
            if (graph->isVisible && graph->isEnabled && graph->ProcessEvent(*this, event, point))
                return true;
    // Comes after the graphs, so that they can use the wheel, arrows and digits themselves. One
    // zoomable axis is enough here.
    if ((IsZoomableX() || IsZoomableY()) && ProcessZoomKey(event))
        return true;
    return OxControl::ProcessEvent(event);
}

bool OxGraphEditor::ProcessZoom(const OxSystemEvent& event, Point point)
{
    // Matters only for a button that goes down and for double-clicks. A drag that has begun goes
    // on without the keys and outside the plot, until the button is released.
    bool isForZoom = IsForZoom(event.modifiers) && plot.Contains(point.x, point.y);
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        if (!isForZoom)
            return false;
        drag = Scrolls(event.modifiers) ? Drag::Scroll : Drag::Zoom;
        dragStart = dragEnd = GetPlace(point);
        return true;
    case OxSystemEvent::MouseMove:
        if (drag == Drag::None)
            return false;
        DragView(point);
        return true;
    case OxSystemEvent::LeftButtonUp:
        // Without a drag the release belongs to the graphs, which may be ending one of their own.
        if (drag == Drag::None)
            return false;
        if (drag == Drag::Zoom)
            ZoomToSelection();
        drag = Drag::None;
        Invalidate();
        return true;
    // Drops the selection without zooming, and lets the graphs have the event too.
    case OxSystemEvent::MouseLeave: // while dragging: another window took the mouse
        drag = Drag::None;
        return false;
    case OxSystemEvent::LeftDoubleClick:
    case OxSystemEvent::RightDoubleClick:
        if (isForZoom)
            ZoomAt(point,
                   event.type == OxSystemEvent::LeftDoubleClick ? &OxZoomer::ZoomOutAt : &OxZoomer::ZoomInAt);
        return isForZoom;
    default:
        return false;
    }
}

void OxGraphEditor::ZoomAt(Point point, void (OxZoomer::*change)(double place, bool notify))
{
    SmoothPoint place = GetPlace(point);
    if (IsZoomableX())
        (zoomerX->*change)(place.x, true);
    // Places count from the bottom, the vertical zoomer from the top: 0.8 here is 0.2 there.
    if (IsZoomableY())
        (zoomerY->*change)(1 - place.y, true);
}

void OxGraphEditor::DragView(Point point)
{
    dragEnd = GetPlace(point);
    if (drag == Drag::Scroll) { // what was grabbed stays under the pointer
        // If 0.5 was grabbed and the pointer is now at 0.55, the view has to begin 0.05 earlier.
        // The signs of y are the other way round, as its zoomer counts from the top.
        zoomerX->SetPosition(zoomerX->GetStart() + dragStart.x - dragEnd.x, true);
        zoomerY->SetPosition(zoomerY->GetStart() - dragStart.y + dragEnd.y, true);
        // Asked again because the view has moved under the pointer. If a zoomer didn't take the
        // whole step, the drag goes on from what lies there now.
        dragStart = GetPlace(point);
    }
    Invalidate();
}

void OxGraphEditor::ZoomToSelection()
{
    double width = std::abs(dragEnd.x - dragStart.x), height = std::abs(dragEnd.y - dragStart.y);
    // A click without a move, or a straight line, would give an empty view, by whose size the
    // scales would divide.
    if (width == 0 || height == 0)
        return;
    zoomerX->SetView(0, 1, std::min(dragStart.x, dragEnd.x), width, true);
    // The zoomer starts at the upper edge. A selection from 0.6 to 0.9 gives a start of 0.1 and a
    // size of 0.3, which GetViewY turns back into 0.6..0.9.
    zoomerY->SetView(0, 1, 1 - std::max(dragStart.y, dragEnd.y), height, true);
}

bool OxGraphEditor::ProcessZoomKey(const OxSystemEvent& event)
{
    if (event.type == OxSystemEvent::MouseWheel) {
        ZoomAt(ToControl(event), event.GetWheelSteps() < 0 ? &OxZoomer::ZoomOutAt : &OxZoomer::ZoomInAt);
        return true;
    }
    if (event.type == OxSystemEvent::KeyDown || event.type == OxSystemEvent::KeyUp) {
        constexpr double Step = 0.15; // of the view
        // Each is -1, 0 or 1, and 0 for an axis that can't be zoomed. Down counts as positive,
        // since the vertical zoomer begins at the top.
        int x = IsZoomableX() * ((event.key == OxKey::Right) - (event.key == OxKey::Left));
        int y = IsZoomableY() * ((event.key == OxKey::Down) - (event.key == OxKey::Up));
        if (x == 0 && y == 0)
            return false;
        if (event.type == OxSystemEvent::KeyDown) {
            zoomerX->SetPosition(zoomerX->GetStart() + x * Step * zoomerX->GetPage(), true);
            zoomerY->SetPosition(zoomerY->GetStart() + y * Step * zoomerY->GetPage(), true);
        }
        // The release of an arrow key moves nothing, but counts as used like the press.
        return true;
    }
    if (event.type != OxSystemEvent::Character || event.character < '0' || event.character > '9')
        return false;
    // The digits 1 to 9 give levels 0 to 8, and 0 gives 9. A level takes a quarter off the view: 1
    // shows all, 2 shows 0.75, 3 about 0.56 and 0 about 0.075 of it.
    int level = event.character == '0' ? 9 : event.character - '1';
    for (OxZoomer* zoomer : {zoomerX, zoomerY})
        if (zoomer->Is(OxControlFlag::Visible))
            zoomer->SetZoom(std::pow(0.75, level), true);
    return true;
}

OxStdCursor OxGraphEditor::GetCursor(int x, int y, OxCursor*& own)
{
    // A drag keeps its cursor even when the keys that began it are released.
    if (drag != Drag::None)
        return drag == Drag::Zoom ? OxStdCursor::Cross : OxStdCursor::Move;
    bool isPressed = Is(OxControlFlag::LeftDown); // what is dragged keeps its cursor
    if (IsZoomableX() && IsZoomableY() && !isPressed && IsForZoom(GetKeyState()))
        return Scrolls(GetKeyState()) ? OxStdCursor::Move : OxStdCursor::Cross;
    // Asks in the same order as ProcessEvent, so the first graph with a cursor of its own decides.
    for (OxGraph* graph : graphs) {
        int cursor =
            graph->isVisible && graph->isEnabled ? graph->GetCursor(*this, {x, y}) : OxGraph::NoCursor;
        if (cursor != OxGraph::NoCursor)
            return OxStdCursor(cursor);
    }
    return OxControl::GetCursor(x, y, own);
}

void OxGraphEditor::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    constexpr const char* Name = "Graph editor";
    constexpr const char* Description =
        "Graph editor shows one or more graphs, which can be edited where that is of use.";
    OxDescribeControl(item, Name, Description);
    if (IsZoomableX() || IsZoomableY())
        OxDescribeActions(
            item, {"<control>Zoomers</control> below and on the right control zoom and position of the view.",
                   "<control>Mouse wheel</control> zooms in or out. <control>1</control> shows all, "
                   "<control>2</control> to <control>9</control> and <control>0</control> zoom in further."});
    // Needs both axes, as ProcessEvent does for zooming by mouse.
    if (IsZoomableX() && IsZoomableY())
        OxDescribeActions(
            item,
            {"<control>Drag a rectangle while holding Ctrl and Shift</control> to zoom into it. A "
             "<control>double-click</control> with them zooms out. <control>Alt</control> does the same, "
             "unless your desktop uses it to move windows.",
             "<control>Drag while holding Alt and Ctrl</control> to scroll a view that is zoomed in."});
    for (OxGraph* graph : graphs)
        graph->BuildHelp(item);
}
