/*
 * Draws one cycle of the generator's wave as bars with a smooth line on top, one value for each
 * column of pixels. If the owner has set phase, dragging, the wheel and a double click change it
 * through SetPhase, which limits it and notifies. Without a phase the control only displays, and
 * events go to the base class.
 */
#include "gui/editors/SignalGeneratorViewer.h"

#include "core/Rounding.h"
#include "graphics/Drawer.h"

#include <algorithm>

OxSignalGeneratorViewer::OxSignalGeneratorViewer(OxControl* parent, const OxString& id,
                                                 const OxSignalGenerator& generator)
    : OxControl(parent, id), generator(generator)
{
    controlType = OxControlType::NoBackground;
    Set(OxControlFlag::TabStop, false);
}

void OxSignalGeneratorViewer::GetContentSize(int& width, int& height)
{
    width = 1;
    height = ScaleY(92);
}

void OxSignalGeneratorViewer::Paint(OxDrawer& drawer)
{
    constexpr int Margin = 5;
    constexpr OxColorOp Blend = OxColorOp::Alphablend;
    OxRectangle area = GetClientRect();
    int left = area.x1 + Margin, right = area.x2 - Margin, middle = (area.y1 + area.y2) / 2;
    OxColor color = drawer.GetColor(OxStdColor::Shape);
    drawer.MoveTo(OxDrawer::Point{left, middle});
    drawer.LineTo(OxDrawer::Point{right, middle}, color.GetFaded(80), Blend);

    int width = right - left + 1, amplitude = (area.GetHeight() - 2 * Margin) / 2;
    // Too small a control has no room for a column or a level; the middle line is already drawn
    // then.
    if (width <= 0 || amplitude <= 0)
        return;
    OxList<float> values;
    values.Resize(width);
    {
        // The lock is held only while the cycle is copied into values, so the slower drawing
        // doesn't block other users of the generator.
        OxLocker locker(*generator.Lock);
        generator.GetCycle(values.GetData(), width);
    }
    OxList<OxDrawer::SmoothPoint> curve;
    for (int i = 0; i < width; i++) {
        // Rows count downwards, so positive values are subtracted from the middle. With middle 45
        // and amplitude 41, a value of 1 gives row 4 and a value of -1 row 86.
        double y = middle - values[i] * amplitude;
        int top = (int)OxRoundHalfUp(y);
        drawer.FillRectangle({left + i, std::min(top, middle), left + i, std::max(top, middle)},
                             color.GetFaded(100), Blend);
        curve.Add({left + (double)i, y});
    }
    drawer.PolyLineAntialiased(curve, color.GetFaded(200), Blend);
}

bool OxSignalGeneratorViewer::ProcessEvent(const OxSystemEvent& event)
{
    constexpr double WheelStep = 0.01;
    if (!phase)
        return OxControl::ProcessEvent(event);
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        anchor = ToControl(event);
        isDragging = true;
        OnEditBegin.Post({nullptr, this});
        return true;
    case OxSystemEvent::LeftButtonUp:
    case OxSystemEvent::MouseLeave: // while dragging: another window took the mouse
    case OxSystemEvent::Hidden:
        // The exchange clears the flag as it is read, so a drag that ends by the button doesn't
        // post OnEditEnd again when the mouse leaves later.
        if (std::exchange(isDragging, false))
            OnEditEnd.Post({nullptr, this});
        return true;
    case OxSystemEvent::LeftDoubleClick:
        SetPhase(0);
        return true;
    case OxSystemEvent::MouseMove:
        if (!isDragging)
            break;
        Drag(ToControl(event));
        return true;
    case OxSystemEvent::MouseWheel:
        SetPhase(*phase + event.GetWheelSteps() * WheelStep);
        return true;
    default:
        break;
    }
    return OxControl::ProcessEvent(event);
}

void OxSignalGeneratorViewer::Drag(Point point)
{
    // The distance from the anchor counts as a share of the width: 20 pixels in a control 400 wide
    // add 0.05. The anchor stays the same for the whole drag.
    if (point.x != anchor.x)
        SetPhase(*phase + (point.x - anchor.x) / (double)GetCurrentSize().x);
    HoldMouse(point, anchor);
}

void OxSignalGeneratorViewer::SetPhase(double newPhase)
{
    *phase = std::clamp(newPhase, -1.0, 1.0);
    PostNotify();
}

OxStdCursor OxSignalGeneratorViewer::GetCursor(int x, int y, OxCursor*& own)
{
    if (!phase)
        return OxControl::GetCursor(x, y, own);
    return isDragging ? OxStdCursor::Hollow : OxStdCursor::ArrowLR;
}
