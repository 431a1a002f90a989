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
    constexpr int Both = OxSystemEvent::Ctrl | OxSystemEvent::Shift;
    return modifiers & OxSystemEvent::Alt || (modifiers & Both) == Both;
}

bool Scrolls(uint8_t modifiers)
{
    constexpr int Both = OxSystemEvent::Ctrl | OxSystemEvent::Alt;
    return (modifiers & Both) == Both;
}
} // namespace

OxGraphEditor::OxGraphEditor(OxControl* parent, const OxString& id) : OxControl(parent, id)
{
    controlType = OxControlType::Control;
    font = OxStdFont::Small;
    auto* frame = new OxLayoutCorner(this);
    auto addZoomer = [&](const char* name, OxOrientation orientation) {
        auto* zoomer = new OxZoomer(this, name, orientation, 0, 1, OxZoomer::AllButtons, SmallestView);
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
    if (graphs.IsEmpty()) {
        OxGraph::Ranges ranges = graph->GetRanges();
        axisX.min = ranges.minX;
        axisX.max = ranges.maxX;
        axisY.min = ranges.minY;
        axisY.max = ranges.maxY;
    }
    graphs.Add(graph);
    Invalidate();
}

void OxGraphEditor::SetZoomable(bool on)
{
    zoomerX->SetVisible(on);
    zoomerY->SetVisible(on);
}

// Geometry

OxRectangle OxGraphEditor::GetInsets() const
{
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

void OxGraphEditor::ArrangeChildren()
{
    OxControl::ArrangeChildren();
    OxRectangle insets = GetInsets();
    plot = {clientRect.x1 + insets.x1, clientRect.y1 + insets.y1, clientRect.x2 - insets.x2,
            clientRect.y2 - insets.y2};
}

OxGraphScale OxGraphEditor::GetScaleX(double min, double max) const
{
    View view = GetViewX();
    return {min + (max - min) * view.start, (double)plot.x1,
            std::max(plot.x2 - plot.x1, 1) / ((max - min) * (view.end - view.start))};
}

OxGraphScale OxGraphEditor::GetScaleY(double min, double max) const
{
    View view = GetViewY();
    return {min + (max - min) * view.start, (double)plot.y2,
            -std::max(plot.y2 - plot.y1, 1) / ((max - min) * (view.end - view.start))};
}

OxGraphEditor::SmoothPoint OxGraphEditor::GetPlace(Point point) const
{
    return {GetScaleX(0, 1).ToValue(point.x), GetScaleY(0, 1).ToValue(point.y)};
}

double OxGraphEditor::Grid::Snap(double position) const
{
    if (lines.IsEmpty())
        return position;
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
    PaintAxes(drawer);

    mouseLabel = OxString();
    for (int i = graphs.GetCount() - 1; i >= 0; i--)
        if (graphs[i]->isVisible)
            graphs[i]->Paint(*this, drawer);
    if (!mouseLabel.IsEmpty())
        DrawMouseLabel(drawer);

    if (drag == Drag::Zoom) {
        OxGraphScale x = GetScaleX(0, 1), y = GetScaleY(0, 1);
        drawer.DrawSelectionRectangle((int)OxRoundHalfUp(x.ToPixel(dragStart.x)),
                                      (int)OxRoundHalfUp(y.ToPixel(dragStart.y)),
                                      (int)OxRoundHalfUp(x.ToPixel(dragEnd.x)),
                                      (int)OxRoundHalfUp(y.ToPixel(dragEnd.y)), OxStdColor::Blue);
    }
}

void OxGraphEditor::DrawMouseLabel(OxDrawer& drawer)
{
    OxContentDataRef content = OxContentDataRef::FromText(mouseLabel);
    int width, height;
    content->Measure(drawer, width, height);
    width += ScaleX(4);
    height += ScaleY(4);
    Point mouse = GetMousePositionInControl(), extent = GetCurrentSize();
    int distance = ScaleX(20);
    int x = mouse.x + distance + width < extent.x ? mouse.x + distance : mouse.x - distance - width;
    int y = std::clamp(mouse.y - height / 2, 0, std::max(extent.y - height, 0));
    OxRectangle box{x, y, x + width - 1, y + height - 1};

    OxColor color = drawer.GetColor(OxStdColor::Text);
    drawer.FillRectangle(box, color.GetContrastColor().WithAlpha(200), Blend);
    drawer.Rectangle(box, color.GetFaded(100), Blend);
    content->Draw(drawer, box.GetInset(ScaleX(2)));
}

// Input

bool OxGraphEditor::ProcessEvent(const OxSystemEvent& event)
{
    Point point = ToControl(event);
    if (zoomerX->Is(OxControlFlag::Visible) && ProcessZoom(event, point))
        return true;
    if (!plot.IsEmpty())
        for (OxGraph* graph : graphs)
            if (graph->isVisible && graph->isEnabled && graph->ProcessEvent(*this, event, point))
                return true;
    if (zoomerX->Is(OxControlFlag::Visible) && ProcessZoomKey(event))
        return true;
    return OxControl::ProcessEvent(event);
}

bool OxGraphEditor::ProcessZoom(const OxSystemEvent& event, Point point)
{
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
        if (drag == Drag::None)
            return false;
        if (drag == Drag::Zoom)
            ZoomToSelection();
        drag = Drag::None;
        Invalidate();
        return true;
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
    (zoomerX->*change)(place.x, true);
    (zoomerY->*change)(1 - place.y, true);
}

void OxGraphEditor::DragView(Point point)
{
    dragEnd = GetPlace(point);
    if (drag == Drag::Scroll) { // what was grabbed stays under the pointer
        zoomerX->SetPosition(zoomerX->GetStart() + dragStart.x - dragEnd.x, true);
        zoomerY->SetPosition(zoomerY->GetStart() - dragStart.y + dragEnd.y, true);
        dragStart = GetPlace(point);
    }
    Invalidate();
}

void OxGraphEditor::ZoomToSelection()
{
    double width = std::abs(dragEnd.x - dragStart.x), height = std::abs(dragEnd.y - dragStart.y);
    if (width == 0 || height == 0)
        return;
    zoomerX->SetView(0, 1, std::min(dragStart.x, dragEnd.x), width, true);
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
        int x = (event.key == OxKey::Right) - (event.key == OxKey::Left);
        int y = (event.key == OxKey::Down) - (event.key == OxKey::Up);
        if (x == 0 && y == 0)
            return false;
        if (event.type == OxSystemEvent::KeyDown) {
            zoomerX->SetPosition(zoomerX->GetStart() + x * Step * zoomerX->GetPage(), true);
            zoomerY->SetPosition(zoomerY->GetStart() + y * Step * zoomerY->GetPage(), true);
        }
        return true;
    }
    if (event.type != OxSystemEvent::Character || event.character < '0' || event.character > '9')
        return false;
    int level = event.character == '0' ? 9 : event.character - '1';
    zoomerX->SetZoom(std::pow(0.75, level), true);
    zoomerY->SetZoom(std::pow(0.75, level), true);
    return true;
}

OxStdCursor OxGraphEditor::GetCursor(int x, int y, OxCursor*& own)
{
    if (drag != Drag::None)
        return drag == Drag::Zoom ? OxStdCursor::Cross : OxStdCursor::Move;
    bool isPressed = Is(OxControlFlag::LeftDown); // what is dragged keeps its cursor
    if (zoomerX->Is(OxControlFlag::Visible) && !isPressed && IsForZoom(GetKeyState()))
        return Scrolls(GetKeyState()) ? OxStdCursor::Move : OxStdCursor::Cross;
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
    if (zoomerX->Is(OxControlFlag::Visible))
        OxDescribeControl(
            item, Name, Description,
            {"<control>Zoomers</control> below and on the right control zoom and position of the view.",
             "<control>Mouse wheel</control> zooms in or out. <control>1</control> shows all, "
             "<control>2</control> to <control>9</control> and <control>0</control> zoom in further.",
             "<control>Drag a rectangle while holding Ctrl and Shift</control> to zoom into it. A "
             "<control>double-click</control> with them zooms out. <control>Alt</control> does the same, "
             "unless your desktop uses it to move windows.",
             "<control>Drag while holding Alt and Ctrl</control> to scroll a view that is zoomed in."});
    else
        OxDescribeControl(item, Name, Description);
    for (OxGraph* graph : graphs)
        graph->BuildHelp(item);
}
