#include "gui/controls/Vector2DEditor.h"

#include "core/StoreContext.h"
#include "gui/ControlHelp.h"

#include <algorithm>
#include <cmath>

namespace {

using Vector = OxVector2DEditor::Vector;

Vector Normalize(Vector vector)
{
    double length = std::hypot(vector.x, vector.y);
    return length > 0 ? Vector{vector.x / length, vector.y / length} : vector;
}

Vector ParseVector(const OxString& text) // "3,4" or "3;4"
{
    int end = text.Find(text.Find(u',') >= 0 ? u',' : u';');
    if (end < 0)
        return {text.ToDouble(), 0};
    return {text.Mid(0, end).ToDouble(), text.Mid(end + 1).ToDouble()};
}

} // namespace

OxVector2DEditor::OxVector2DEditor(OxControl* parent, const OxString& id, const OxValueBinding<Vector>& value)
    : OxControl(parent, id), value(value)
{
    Set(OxControlFlag::TabStop, false); // no key moves it
    controlType = OxControlType::Control;
    layoutRatio = {0, 0};
}

void OxVector2DEditor::SetValue(const OxValueBinding<Vector>& newValue)
{
    if (!value.Rebind(newValue))
        return;
    value.Set(Normalize(value.Get()));
    Invalidate();
}

void OxVector2DEditor::GetContentSize(int& width, int& height)
{
    width = ScaleX(64);
    height = ScaleY(64);
}

OxControl::Point OxVector2DEditor::GetCenter()
{
    OxRectangle area = GetClientRect();
    return {(area.x1 + area.x2) / 2, (area.y1 + area.y2) / 2};
}

void OxVector2DEditor::Paint(OxDrawer& drawer)
{
    OxRectangle area = GetClientRect();
    Point center = GetCenter();
    int radius = std::min(area.GetWidth(), area.GetHeight()) / 2;
    OxColor color = drawer.GetColor(OxStdColor::Shape), pale = color.GetFaded(120);
    drawer.FillCircle(center.x, center.y, 3, pale, OxColorOp::Alphablend);
    drawer.Circle(center.x, center.y, radius, pale, OxColorOp::Alphablend);
    double y = yUp ? -GetValue().y : GetValue().y;
    drawer.MoveTo(center);
    drawer.LineTo(Point{(int)(center.x + radius * GetValue().x), (int)(center.y + radius * y)}, color,
                  OxColorOp::Alphablend);
}

bool OxVector2DEditor::ProcessEvent(const OxSystemEvent& event)
{
    if (event.type != OxSystemEvent::LeftButtonDown && event.type != OxSystemEvent::MouseMove)
        return OxControl::ProcessEvent(event);
    if (Is(OxControlFlag::LeftDown)) {
        Point way = ToControl(event) - GetCenter();
        SetValue(Vector{(double)way.x, (double)(yUp ? -way.y : way.y)});
        PostNotify();
    }
    return true;
}

void OxVector2DEditor::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    if (const OxString* text = element.FindAttribute("value"))
        SetValue(ParseVector(*text));
}

void OxVector2DEditor::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    OxDescribeControl(item, "Vector editor", "Vector editor is a simple control used to specify a 2D vector.",
                      {"<control>Click/drag using left mouse button</control> to set the vector direction."});
}

bool OxVector2DEditor::SaveState(OxXMLItem& element)
{
    OxControl::SaveState(element);
    element.SetAttribute("x", GetValue().x);
    element.SetAttribute("y", GetValue().y);
    return true;
}

void OxVector2DEditor::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    OxStoreContext context(false, element);
    Vector saved = GetValue();
    context.StoreAlways("x", saved.x);
    context.StoreAlways("y", saved.y);
    SetValue(saved);
}
