/*
 * Builds a pop-up menu for a set of chosen envelope points and carries out its commands on the
 * envelope. The constructor adds the check boxes and buttons that suit the selection, then a
 * curvature panel with a small drawn picture per type and a smoothing panel. Edits to properties
 * of points go through ChangePoints, which applies a function to the chosen points under the
 * graph's lock and then notifies the graph. Inserting and deleting take the lock themselves and
 * close the menu, because they can shift the indices it holds. Envelope-wide settings such as
 * snapping are written directly.
 */
#include "gui/graphs/EnvelopeGraphMenu.h"

#include "core/Format.h"
#include "core/Rounding.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/Selector.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/styles/Style.h"

#include <algorithm>

namespace {
constexpr int IconSize = 32;

// A segment of the type, from the lower left to the upper right.
OxBitmap* DrawType(int type, OxColor color, int size)
{
    constexpr double Curvature = 0.2; // three periods of a pattern
    OxEnvelope segment;
    segment.AddEndPoints(0, 1);
    OxEnvelopePoint& start = segment.Points[0];
    start.Type = type;
    start.c = type < OxEnvelopePointType::Stairs ? 3 * Curvature : Curvature;
    // The opposite signs bend the segment to the upper left. For a handle that lies off the curve,
    // c = 0.6 and cx = -0.6 give x = (1.6 * 0 + 0.4 * 1) / 2 = 0.2 and y = (0.4 * 0 + 1.6 * 1) / 2
    // = 0.8.
    start.cx = -start.c;

    auto* picture = new OxBitmap(size, size, true);
    // The background is transparent but carries the line's colour, so the antialiased edge pixels
    // have no other colour to blend with.
    picture->Fill(color.WithAlpha(0));
    OxDrawerToOxBitmap drawer(picture);
    // A size of 32 gives a border of 2 and a count of 28, so the curve takes columns 2 to 29.
    int border = size / 16, count = size - 2 * border;
    // The y factor is negative because pixel rows grow downwards while values grow upwards.
    OxGraphScale x{0, (double)border, (double)count}, y{1, (double)border, 1.0 - count};
    OxEnvelopeHandles handles(segment, x, y, 1);
    OxList<double> values;
    values.Resize(count);
    // One sample per column: with 28 columns they lie at 0, 1/28 and so on to 27/28, so the end
    // point itself is not among them.
    OxEnvelopeComputer(segment).RenderDouble(&values[0], 0, 1.0 / count, count);
    OxList<OxDrawer::SmoothPoint> line;
    // The clamp keeps a curve that overshoots 0 to 1 inside the border.
    for (int i = 0; i < count; i++)
        line.Add({(double)border + i, y.ToPixel(std::clamp(values[i], 0.0, 1.0))});
    line.Add(handles.GetPoint(1)); // the steepest curves rise in the last column
    drawer.PolyLineAntialiased(line, color, OxColorOp::Overlay);
    if (type < OxEnvelopePointType::Stairs && handles.HasCurvature(0)) {
        OxDrawer::SmoothPoint dot = handles.GetCurvature(0);
        int radius = border; // it still fits on the lowest line
        drawer.FillCircle((int)OxRoundHalfUp(dot.x), (int)OxRoundHalfUp(dot.y), radius, color,
                          OxColorOp::Overlay);
    }
    return picture;
}

bool IsOn(const OxOnNotifyParams* params)
{
    // The cast is unchecked, so a handler that calls this may be attached to check boxes only.
    return static_cast<OxCheckBox*>(params->sender)->GetCheckState();
}
} // namespace

OxEnvelopeGraphMenu::OxEnvelopeGraphMenu(OxGraphEditor& editor, OxEnvelopeGraph& graph,
                                         const OxList<int>& points, OxDrawer::Point place, bool canInsert)
    : OxWindowMenu("EnvelopeMenu"), editor(editor), graph(graph), place(place)
{
    // The parameter hides the member of the same name. The order is kept as given, and
    // OnDistribute and OnClear rely on it being ascending.
    this->points.Assign(points);
    InheritStyle(&editor);
    const OxEnvelope& envelope = GetEnvelope();
    int count = points.GetCount();
    SetCaption(count == envelope.Points.GetCount() ? OxTranslate("Properties of all points")
               : count == 1                        ? OxTranslate("Point properties")
                            : OxFormat(OxTranslate("Properties of {0} points")).Arg(count).GetString(),
               OxCaptionType::Normal);

    SetHelp(OxTranslate("<name>Properties</name> belong to the points that the title tells."));
    // The Add methods put a control into the last layout of its parent, so this grid has to exist
    // before the first of them is called.
    new OxLayoutGrid(this, 2);
    // The box starts checked only if no chosen point is unlocked; a mixed selection shows it off,
    // and checking it then locks them all.
    bool areLocked = true;
    for (int point : points)
        areLocked = areLocked && envelope.Points[point].Has(OxEnvelopePoint::Locked);
    AddCheckBox(*this, "DrawingMode", "Drawing mode",
                "Drawing mode hides smoothing and curvatures and lets you draw the shape.",
                envelope.DrawingMode, &OxEnvelopeGraphMenu::OnDrawingMode);
    AddCheckBox(*this, "Locked", "Locked", "Only this menu can change or delete locked points.", areLocked,
                &OxEnvelopeGraphMenu::OnLocked);
    if (editor.HasGridX())
        AddSnapping("SnaptogridX", "Snap to grid X", envelope.SnapToGridX, &OxEnvelopeGraphMenu::OnSnapX,
                    &OxEnvelopeGraphMenu::OnGridX);
    if (editor.HasGridY())
        AddSnapping("SnaptogridY", "Snap to grid Y", envelope.SnapToGridY, &OxEnvelopeGraphMenu::OnSnapY,
                    &OxEnvelopeGraphMenu::OnGridY);

    constexpr OxStdIcon Process = OxStdIcon::Process;
    if (canInsert)
        AddButton(*this, "Insert", "Insert point", "Creates a point at mouse position.", OxStdIcon::Pencil,
                  &OxEnvelopeGraphMenu::OnInsert)
            ->SetEnabled(envelope.Points.GetCount() < graph.maxPoints);
    AddButton(*this, "StepSequencer", "Step sequencer", "Generates the envelope from step sequencer.",
              Process, &OxEnvelopeGraphMenu::OnStepSequencer);
    // The first and last chosen points stay where they are, so there must be at least one between
    // them. This also keeps the divisor in OnDistribute above zero.
    if (count > 2)
        AddButton(*this, "Distribute", "Distribute points", "Makes all points equally spaced.", Process,
                  &OxEnvelopeGraphMenu::OnDistribute);
    // Everything below needs a chosen point; the two panels read points[0] for their initial
    // state.
    if (count == 0)
        return;
    AddButton(*this, "Randomize", "Randomize", "Modifies Y coordinates slightly.", Process,
              &OxEnvelopeGraphMenu::OnRandomize);
    AddButton(*this, "Clear", "Clear points", "Deletes all points.", OxStdIcon::Delete,
              &OxEnvelopeGraphMenu::OnClear)
        ->SetEnabled(envelope.Points.GetCount() > graph.minPoints);
    // The panels come last because AddPanel gives the window another layout, and a button added to
    // the window afterwards would no longer go into the grid.
    AddCurvature();
    AddSmoothing();
}

// Contents

OxCheckBox* OxEnvelopeGraphMenu::AddCheckBox(OxControl& parent, const char* id, const char* caption,
                                             const char* info, bool on, Handler onChange)
{
    auto* box = new OxCheckBoxWithInfo(&parent, id, OxTranslate(caption), OxTranslate(info), on);
    box->OnNotify.AddHandler(this, onChange);
    box->layoutRatio.x = 0;
    parent.layouts.GetLast()->AddFromXml(box);
    return box;
}

OxButton* OxEnvelopeGraphMenu::AddButton(OxControl& parent, const char* id, const char* caption,
                                         const char* info, OxStdIcon icon, ClickHandler onClick)
{
    auto* button = new OxButtonWithInfo(&parent, id, OxTranslate(caption), OxTranslate(info), icon);
    button->OnClick.AddHandler(this, onClick);
    parent.layouts.GetLast()->AddFromXml(button);
    return button;
}

void OxEnvelopeGraphMenu::AddSnapping(const char* id, const char* caption, bool on, Handler onChange,
                                      ClickHandler onGrid)
{
    OxCheckBox* box =
        AddCheckBox(*this, id, caption, "In snap to grid mode most operations are moved to the nearest grid.",
                    on, onChange);
    // The button is a child of the check box and docked at its right, so both take a single cell
    // of the grid. Its clicks still go to this menu.
    auto* grid = new OxButton(box, "Menu", OxContentDataRef::FromStdIcon(OxStdIcon::Process), this, onGrid);
    grid->SetHelp(OxTranslate("<name><img icon=process> button</name> selects the number of grid lines."));
    (new OxLayoutRight(box))->Add(grid);
}

OxControl& OxEnvelopeGraphMenu::AddPanel(const char* caption)
{
    auto* panel = new OxPanel(this, caption, caption, OxCaptionType::Normal);
    (new OxLayoutTop(this))->Add(panel);
    // Made last, so that AddCheckBox and AddButton find it when they are given the panel as
    // parent. AddCurvature also casts the panel's last layout to this type.
    new OxLayoutGrid(panel, 2);
    return *panel;
}

void OxEnvelopeGraphMenu::AddCurvature()
{
    OxControl& panel = AddPanel("Curvature");
    curvature = new OxSelector(&panel, "Value");
    OxColor color = GetStyle().GetColor(OxStdColor::Shape, this, StateEnabled);
    OxString help;
    // The items must be added in the order of the type numbers without gaps, since the index of an
    // item is used as the type both for the initial selection and in OnCurvature.
    for (int i = 0; i < OxEnvelopePointType::GetCount(); i++) {
        OxContentDataRef content = OxContentDataRef::FromText(OxEnvelopePointType::Identifiers[i],
                                                              OxTextFlags::Center | OxTextFlags::Middle);
        content.Change().TakeImage(DrawType(i, color, ScaleX(IconSize)));
        content.Change().arrangement = OxContentData::ImageAbove;
        curvature->AddItem(content);
        help = help + OxFormat("<p><name>{0}</name> {1}")
                          .Arg(OxEnvelopePointType::Identifiers[i])
                          .Arg(OxTranslate(OxEnvelopePoint::GetTypeHelp(i)))
                          .GetString();
    }
    curvature->SetHelp(help);
    curvature->SetSelected(GetEnvelope().Points[points[0]].Type);
    // Attached after SetSelected, so that showing the type of the first point cannot write it to
    // the other chosen points.
    curvature->OnNotify.AddHandler(this, &OxEnvelopeGraphMenu::OnCurvature);
    auto* grid = static_cast<OxLayoutGrid*>(panel.layouts.GetLast());
    grid->AddFromXml(curvature);
    grid->SetSpan(curvature, 2);
    AddButton(panel, "Clear", "Clear curvature", "Makes the curvature default value, thus straight line.",
              OxStdIcon::Delete, &OxEnvelopeGraphMenu::OnClearCurvature);
}

void OxEnvelopeGraphMenu::AddSmoothing()
{
    OxControl& panel = AddPanel("Smoothing");
    // The boxes show the state of the first chosen point even if the others differ; a click then
    // gives all of them the same state.
    const OxEnvelopePoint& first = GetEnvelope().Points[points[0]];
    AddCheckBox(panel, "LockSides", "Lock sides", "If enabled smoothing factor will be equal on both sides.",
                first.Has(OxEnvelopePoint::LockSides), &OxEnvelopeGraphMenu::OnLockSides);
    AddCheckBox(panel, "Proportional", "Proportional",
                "If enabled the smoothing area size will be defined by the smaller side.",
                first.Has(OxEnvelopePoint::Proportional), &OxEnvelopeGraphMenu::OnProportional);
    AddButton(panel, "Clear", "Clear smoothing", "Makes the smoothing length zero, thus disabled.",
              OxStdIcon::Delete, &OxEnvelopeGraphMenu::OnClearSmoothing);
    AddCheckBox(panel, "FasterSmoothness", "Faster smoothing",
                "Enables slightly faster algorithm, which can however often cause unnecessary curving.",
                first.SmoothingType != OxEnvelopeSmoothingType::Mode1,
                &OxEnvelopeGraphMenu::OnFasterSmoothing);
}

// Actions

// The host may have loaded another envelope while the menu is open.
template <class Change>
void OxEnvelopeGraphMenu::ChangePoints(Change change)
{
    {
        // The lock covers all edits and the clamping, so whoever else takes it never sees a
        // half-changed envelope. It is released before graph.Changed is called.
        OxLocker locker(graph.GetLock());
        // Indices past the end are skipped: with points 2 and 5 chosen and four points left, only
        // point 2 changes. The second argument of change is the position in the selection, not the
        // index of the point.
        for (int i = 0; i < points.GetCount(); i++)
            if (points[i] < GetEnvelope().Points.GetCount())
                change(GetEnvelope().Points[points[i]], i);
        GetEnvelope().ClampPoints();
    }
    graph.Changed(editor);
}

void OxEnvelopeGraphMenu::SetFlag(OxEnvelopePoint::Flag flag, OxOnNotifyParams* params)
{
    ChangePoints([&](OxEnvelopePoint& point, int) { point.SetFlag(flag, IsOn(params)); });
}

void OxEnvelopeGraphMenu::OnDrawingMode(OxOnNotifyParams* params)
{
    GetEnvelope().DrawingMode = IsOn(params);
    editor.Invalidate();
}

void OxEnvelopeGraphMenu::OnSnapX(OxOnNotifyParams* params)
{
    GetEnvelope().SnapToGridX = IsOn(params);
}

void OxEnvelopeGraphMenu::OnSnapY(OxOnNotifyParams* params)
{
    GetEnvelope().SnapToGridY = IsOn(params);
}

void OxEnvelopeGraphMenu::ShowGridMenu(int& lines)
{
    constexpr int Fewest = 3, Most = 16;
    // ShowModalAsync returns while the menu is still open, so the target is kept for OnGridMenu.
    // For that reason lines must refer to a field of the envelope and not to a local variable.
    gridLines = &lines;
    gridMenu.Set(new OxMenu(this));
    auto add = [&](const OxString& text, int value) {
        // The id of an item is the number of lines itself, which lets OnGridMenu store it without
        // a table. The current number gets the tick.
        gridMenu->AddItem(
            new OxMenuItem(text, value == lines ? OxStdIcon::CheckBoxOn : OxStdIcon::CheckBoxOff, value));
    };
    add(OxTranslate("Disable"), 0);
    for (int i = Fewest; i <= Most; i++)
        add(OxString::FromInt64(i), i);
    gridMenu->OnClose.AddHandler(this, &OxEnvelopeGraphMenu::OnGridMenu);
    gridMenu->ShowModalAsync(this);
}

void OxEnvelopeGraphMenu::OnGridMenu(OxOnNotifyParams*)
{
    // Zero is a real choice here, "Disable", so closing without a choice has to be told apart by
    // its own id.
    if (gridMenu->chosenId == OxMenu::NothingChosen)
        return;
    *gridLines = gridMenu->chosenId;
    editor.Invalidate();
}

void OxEnvelopeGraphMenu::OnFasterSmoothing(OxOnNotifyParams* params)
{
    ChangePoints([&](OxEnvelopePoint& point, int) {
        point.SmoothingType = IsOn(params) ? OxEnvelopeSmoothingType::Mode2 : OxEnvelopeSmoothingType::Mode1;
    });
}

void OxEnvelopeGraphMenu::OnInsert(OxOnClickParams*)
{
    {
        OxLocker locker(graph.GetLock());
        // Uses the place handed to the constructor, as the mouse is on the button by now.
        graph.AddPoint(editor, place);
    }
    EndModal(OxModalValue::OK);
}

void OxEnvelopeGraphMenu::OnStepSequencer(OxOnClickParams*)
{
    EndModal(OxModalValue::OK);
    graph.ShowStepSequencer(editor);
}

void OxEnvelopeGraphMenu::OnDistribute(OxOnClickParams*)
{
    OxList<OxEnvelopePoint>& all = GetEnvelope().Points;
    int last = points.GetCount() - 1;
    // With ascending indices, checking the largest one is enough for all of them.
    if (points[last] >= all.GetCount())
        return;
    // Both ends are read before ChangePoints begins to overwrite x. Three points at 0.2, 0.3 and
    // 0.8 give 0.2 + 0.6 * 1 / 2 = 0.5 for the middle one, while the outer two keep their places.
    double start = all[points[0]].x, end = all[points[last]].x;
    ChangePoints([&](OxEnvelopePoint& point, int i) { point.x = start + (end - start) * i / last; });
}

void OxEnvelopeGraphMenu::OnRandomize(OxOnClickParams*)
{
    double range = 0.1 * (GetEnvelope().MaxY - GetEnvelope().MinY);
    ChangePoints([&](OxEnvelopePoint& point, int) {
        // The masked number runs from 0 to 32767, so the factor runs from -16383/16384 to 1 and y
        // moves by at most a tenth of the envelope's height. The cast to int allows negative
        // differences, and multiplying by range first avoids an integer division. Repeated clicks
        // add up.
        point.y += range * ((int)(OxGetRandom().Next() & 0x7FFF) - 0x3FFF) / 0x4000;
    });
}

void OxEnvelopeGraphMenu::OnClear(OxOnClickParams*)
{
    {
        OxLocker locker(graph.GetLock());
        OxList<OxEnvelopePoint>& all = GetEnvelope().Points;
        // Goes backwards so that a removal does not shift the indices still to come: for 1 and 3,
        // point 3 goes first. End points and points with a fixed Y stay, whereas locked points are
        // deleted too.
        for (int i = points.GetCount() - 1; i >= 0; i--)
            if (points[i] < all.GetCount() &&
                !(all[points[i]].Flags & (OxEnvelopePoint::EndPoint | OxEnvelopePoint::FixedY)))
                all.RemoveAt(points[i]);
    }
    graph.Changed(editor);
    EndModal(OxModalValue::OK);
}

void OxEnvelopeGraphMenu::OnCurvature(OxOnNotifyParams*)
{
    // The type belongs to the segment that starts at the point, so the curve changes to the right
    // of each chosen point.
    ChangePoints([&](OxEnvelopePoint& point, int) { point.Type = curvature->GetSelected(); });
}

void OxEnvelopeGraphMenu::OnClearCurvature(OxOnClickParams*)
{
    // The type is kept; only the bend is reset.
    ChangePoints([](OxEnvelopePoint& point, int) { point.c = point.cx = 0; });
}

void OxEnvelopeGraphMenu::OnClearSmoothing(OxOnClickParams*)
{
    ChangePoints([](OxEnvelopePoint& point, int) { point.SmoothX1 = point.SmoothX2 = 0; });
}
