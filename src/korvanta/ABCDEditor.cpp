/*
 * Blends the parameters of four slots by the position of a handle in a square. The constructor
 * reads the corner values once; after that, a mouse drag sets morphX and morphY, and ApplyMorph
 * turns them into parameter values under the state lock, then reports the changes to the host.
 * Edits begun in a drag stay open until the button is let go or the window is destroyed. If other
 * settings are loaded meanwhile, blending stops and the timer closes the window.
 */
#include "korvanta/ABCDEditor.h"

#include "gui/controls/DialogButtons.h"

#include <algorithm>
#include <cmath>

using ABCDEditor = OxKorvantaAudioEffectPlugin::ABCDEditor;

static constexpr int HandleRadius = 8;

ABCDEditor::ABCDEditor(OxKorvantaAudioEffectPlugin& plugin, OxControl* owner)
    : OxWindow(owner, "ABCDEditor", OxTranslate("ABCD morphing")), plugin(plugin)
{
    OxDialogButtons::CreateOkCancel(*this);
    minimalClientSize = {300, 300};
    SetHelp(OxTranslate("<name>ABCD morphing</name> blends the settings in the slots A, B, C and D. Drag the "
                        "circle: the nearer it is to a corner, the more it sounds like that slot."));
    SetTimer(50); // milliseconds
    // Starts the handle at the corner of the present slot: index 2 gives 2 % 2 = 0 and 2 / 2 = 1,
    // the lower left. With a later slot it stays in the middle.
    if (plugin.presetIndex < CornerCount) {
        morphX = plugin.presetIndex % 2;
        morphY = plugin.presetIndex / 2;
    }
    OxXMLItem settings[CornerCount];
    OxXMLItem* corners[CornerCount];
    for (int i = 0; i < CornerCount; i++) {
        OxLocker editorHeld(plugin.editorLock);
        settings[i].CopyFrom(plugin.GetSlot(i));
        corners[i] = &settings[i];
    }
    plugin.ReadParameterValues(corners, CornerCount, cornerValues);
}

OxRectangle ABCDEditor::GetPadRect()
{
    // The handle's centre keeps one radius away from the edges, so that its circle isn't cut off
    // in the corners.
    int x = ScaleX(HandleRadius), y = ScaleY(HandleRadius);
    return {clientRect.x1 + x, clientRect.y1 + y, clientRect.x2 - x, clientRect.y2 - y};
}

OxControl::Point ABCDEditor::GetHandle()
{
    OxRectangle pad = GetPadRect();
    return {pad.x1 + int(pad.GetWidth() * morphX), pad.y1 + int(pad.GetHeight() * morphY)};
}

bool ABCDEditor::IsOnHandle(Point point)
{
    Point distance = point - GetHandle();
    return std::abs(distance.x) <= ScaleX(HandleRadius) && std::abs(distance.y) <= ScaleY(HandleRadius);
}

void ABCDEditor::MoveHandle(Point point)
{
    OxRectangle pad = GetPadRect();
    // With a pad that starts at 8 and is 284 wide, a point at 150 gives 142 / 284 = 0.5. Points
    // outside are clamped, as a drag may leave the pad.
    morphX = std::clamp((point.x - pad.x1) / double(pad.GetWidth()), 0.0, 1.0);
    morphY = std::clamp((point.y - pad.y1) / double(pad.GetHeight()), 0.0, 1.0);
    Invalidate();
    ApplyMorph();
}

// The host or MIDI may load other settings at any time, which aren't the ones to blend.
void ABCDEditor::OnTimer()
{
    if (loadCount != plugin.GetLoadCount())
        EndModal(OxModalValue::Cancel);
}

// The host hears of it afterwards: it may wait for its audio thread, which waits for the lock.
void ABCDEditor::ApplyMorph()
{
    // Mouse events can come before the timer notices a load, so this is checked here as well.
    if (loadCount != plugin.GetLoadCount())
        return;
    constexpr double SmallestChange = 0.00001;
    OxList<int> changed;
    {
        OxLocker locker(plugin.GetStateLock());
        plugin.Modulators.LeaveTargets();
        plugin.IsMorphing = true;
        for (int i = 0; i < cornerValues[0].GetCount(); i++) {
            // Blends along x on the upper and lower edge, then along y between them. With corners
            // 0.2, 0.6, 0.4 and 0.8, morphX 0.5 and morphY 0.25, the edges give 0.4 and 0.6, and
            // the value is 0.45.
            double top = std::lerp(cornerValues[0][i], cornerValues[1][i], morphX);
            double bottom = std::lerp(cornerValues[2][i], cornerValues[3][i], morphX);
            double value = std::lerp(top, bottom, morphY);
            // Leaves parameters that hardly differ out of the list, so the host gets no automation
            // for them.
            if (std::fabs(value - plugin.GetParameter(i)) <= SmallestChange)
                continue;
            plugin.SetParameter(i, value, false);
            changed.Add(i);
        }
        plugin.IsMorphing = false;
        plugin.Modulators.ReturnToTargets();
    }
    for (int parameter : changed) {
        plugin.BeginEdit(parameter);
        plugin.SendAutomation(parameter, plugin.GetParameter(parameter));
    }
}

void ABCDEditor::EndEdits()
{
    for (int i = 0; i < cornerValues[0].GetCount(); i++)
        plugin.EndEdit(i);
}

bool ABCDEditor::ProcessEvent(const OxSystemEvent& event)
{
    Point point = ToControl(event);
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        if (!clientRect.Contains(point.x, point.y))
            break;
        // A press beside the handle brings it there first. On the handle, the offset keeps it from
        // jumping: with the centre at 100 and the mouse at 103 it is -3, and a move to 110 puts
        // the centre at 107.
        if (!IsOnHandle(point))
            MoveHandle(point);
        dragOffset = GetHandle() - point;
        isDragging = true;
        return true;
    case OxSystemEvent::MouseMove:
        if (!isDragging)
            break;
        MoveHandle(point + dragOffset);
        return true;
    case OxSystemEvent::LeftButtonUp:
        if (!std::exchange(isDragging, false))
            break;
        EndEdits();
        return true;
    default:
        break;
    }
    return OxControl::ProcessEvent(event);
}

OxStdCursor ABCDEditor::GetCursor(int x, int y, OxCursor*& own)
{
    if (isDragging)
        return OxStdCursor::Hollow;
    return IsOnHandle({x, y}) ? OxStdCursor::Move : OxControl::GetCursor(x, y, own);
}

void ABCDEditor::Paint(OxDrawer& drawer)
{
    const OxRectangle& area = clientRect;
    OxColor color = drawer.GetColor(OxStdColor::Blue);
    // About five sixteenths of the opacity: an alpha of 255 gives 256 * 5 / 16 = 80.
    OxColor pale = color.WithAlpha((color.alpha + 1) * 5 / 16);
    Point center = {(area.x1 + area.x2) / 2, (area.y1 + area.y2) / 2};
    const Point lines[][2] = {{{area.x1, area.y1}, {area.x2, area.y2}},
                              {{area.x2, area.y1}, {area.x1, area.y2}},
                              {{center.x, area.y1}, {center.x, area.y2}},
                              {{area.x1, center.y}, {area.x2, center.y}}};
    for (const auto& [from, to] : lines) {
        drawer.MoveTo(from);
        drawer.LineTo(to, pale, OxColorOp::Alphablend);
    }
    drawer.FillCircle(center.x, center.y, 3, color, OxColorOp::Alphablend);

    int width = ScaleX(2 * HandleRadius), height = ScaleY(2 * HandleRadius);
    for (int corner = 0; corner < CornerCount; corner++) {
        // Odd corners lie at the right, the last two at the bottom. The + 1 makes the square end
        // on the edge itself: with x2 = 299 and a width of 16 it runs from 284 to 299.
        int x = corner % 2 ? area.x2 - width + 1 : area.x1, y = corner / 2 ? area.y2 - height + 1 : area.y1;
        OxRectangle square = {x, y, x + width - 1, y + height - 1};
        drawer.FillRectangle(square, color, OxColorOp::Alphablend);
        drawer.AlignedTextOut(*drawer.GetFont(OxStdFont::Normal), square, SlotNames[corner],
                              OxTextFlags::Center | OxTextFlags::Middle, OxColor(), OxColorOp::Alphablend);
    }

    Point handle = GetHandle();
    int radius = ScaleX(HandleRadius);
    color = drawer.GetColor(OxStdColor::Text); // stands out from the corners
    drawer.FillCircle(handle.x, handle.y, radius, color.GetFaded(60), OxColorOp::Alphablend);
    drawer.Circle(handle.x, handle.y, radius, color, OxColorOp::Alphablend);
    drawer.FillCircle(handle.x, handle.y, 2, color, OxColorOp::Alphablend);
}
