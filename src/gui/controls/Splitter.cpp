/*
 * Arranges controls in a grid and lets the user move the bars between columns and rows. Both
 * directions share the code in Lines, which keeps fractions of pixels. SetCell enters layout
 * ratios as sizes and ArrangeChildren has Fit scale them to the room, so the sizes are also the
 * proportions for the next layout. A drag changes two neighbouring lines through MoveBar and then
 * asks for a new layout.
 */
#include "gui/controls/Splitter.h"

#include "core/Format.h"
#include "core/StoreContext.h"
#include "gui/ControlHelp.h"
#include "gui/styles/Style.h"

#include <algorithm>

// Scales the lines to the length without the bars, then raises those below their minimum at the
// cost of the others, beginning with the first. With a bar of 4, a length of 104, sizes 10 and 90
// and minima 30 and 20, the first lacks 20 and the second can spare 70, so they end at 30 and 70.
void OxSplitter::Lines::Fit(int length)
{
    length -= (GetCount() - 1) * barSize;
    double sum = 0;
    // At least 1 for each line, so the sum can't be 0 when there are lines, and a line with a
    // ratio of 0 can still grow.
    for (Line& line : *this)
        sum += line.size = std::max(line.size, 1.0);
    double scale = std::max(length, 0) / sum;
    int missing = 0, surplus = 0;
    for (Line& line : *this) {
        line.size = std::max(line.size * scale, 1.0);
        int more = (int)(line.size - line.minimalSize);
        (more < 0 ? missing : surplus) += std::abs(more);
    }
    if (surplus < missing)
        return; // all stay in proportion
    for (Line& line : *this) {
        int more = (int)(line.size - line.minimalSize);
        if (more < 0) {
            line.size = line.minimalSize;
        } else {
            int given = std::min(more, missing);
            line.size -= given;
            missing -= given;
        }
    }
}

// A line has as many bars before it as its index says. So GetStart(i + 1) is also the first pixel
// behind bar i: with a line of 100 and a bar of 4 it is 104, and GetBarAt finds bar 0 from 100 to
// 103.
double OxSplitter::Lines::GetStart(int index) const
{
    double start = index * barSize;
    for (int i = 0; i < index; i++)
        start += GetItem(i).size;
    return start;
}

int OxSplitter::Lines::GetBarAt(int at) const
{
    for (int i = 0; i + 1 < GetCount(); i++) {
        int end = (int)GetStart(i + 1);
        if (at < end)
            return at >= end - barSize ? i : None;
    }
    return None;
}

// The position is the wanted start of the bar. The two lines keep their sum, so the lines behind
// them stay put. If both minima don't fit, the one before the bar wins, as its limit is applied
// last.
void OxSplitter::Lines::MoveBar(int index, int to)
{
    Line &before = GetItem(index), &behind = GetItem(index + 1);
    double sum = before.size + behind.size;
    before.size =
        std::max<double>(before.minimalSize, std::min(sum - behind.minimalSize, to - GetStart(index)));
    behind.size = sum - before.size;
}

OxSplitter::OxSplitter(OxControl* parent, const OxString& id, bool hasBackground) : OxControl(parent, id)
{
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::HotTrack);
    Set(OxControlFlag::HelpGroup);
    Set(OxControlFlag::FreeChildren, false);
    controlType = hasBackground ? OxControlType::Panel : OxControlType::NoBackground;
    SetDefaultSize();
}

void OxSplitter::SetGrid(int columnCount, int rowCount)
{
    // The index of a cell depends on the column count, so controls kept from an earlier grid would
    // turn up in other cells.
    cells.Clear();
    cells.Resize(columnCount * rowCount);
    columns.Resize(columnCount);
    rows.Resize(rowCount);
    UpdateLayout();
}

void OxSplitter::SetCell(int column, int row, OxControl* control)
{
    GetCell(column, row) = control;
    if (!control)
        return;
    // The control set last decides for its whole column and row.
    columns[column].size = control->layoutRatio.x;
    rows[row].size = control->layoutRatio.y;
}

void OxSplitter::UpdateMinimalSizes()
{
    columns.barSize = GetStyle().GetMetric(OxStdMetric::VSplitterSize);
    rows.barSize = GetStyle().GetMetric(OxStdMetric::HSplitterSize);
    // Starts afresh, because the loop below can raise a minimum but not lower it.
    for (Lines* lines : {&columns, &rows})
        for (Line& line : *lines)
            line.minimalSize = 1;
    for (int row = 0; row < rows.GetCount(); row++)
        for (int column = 0; column < columns.GetCount(); column++)
            if (OxControl* control = GetCell(column, row)) {
                Line &x = columns[column], &y = rows[row];
                x.minimalSize = std::max(x.minimalSize, control->minimalSize.x + 1);
                y.minimalSize = std::max(y.minimalSize, control->minimalSize.y + 1);
            }
}

void OxSplitter::GetContentSize(int& width, int& height)
{
    for (OxControl* control : cells)
        if (control)
            control->DetectMinimalSize();
    UpdateMinimalSizes();
    auto addUp = [](const Lines& lines) {
        int sum = std::max(lines.GetCount() - 1, 0) * lines.barSize;
        for (const Line& line : lines)
            sum += line.minimalSize;
        return sum;
    };
    width = addUp(columns);
    height = addUp(rows);
}

uint8_t OxSplitter::GetAdaptFlags()
{
    int flags = 0;
    for (OxControl* control : cells)
        if (control && control->Is(OxControlFlag::Visible))
            flags |= (control->layoutRatio.x > 0 ? AdaptX : 0) | (control->layoutRatio.y > 0 ? AdaptY : 0);
    return flags;
}

void OxSplitter::ArrangeChildren()
{
    OxControl::ArrangeChildren();
    UpdateMinimalSizes();
    columns.Fit(clientRect.GetWidth());
    rows.Fit(clientRect.GetHeight());
    for (int row = 0; row < rows.GetCount(); row++)
        for (int column = 0; column < columns.GetCount(); column++)
            if (OxControl* control = GetCell(column, row)) {
                double x = columns.GetStart(column), y = rows.GetStart(row);
                // Edges are inclusive and cut to whole pixels from the running position, so the
                // gap is as wide as the bar: a column of 33.5 at 0 with a bar of 4 covers 0 to 32,
                // and the next one starts at 37.
                control->PlaceInCell(
                    {(int)x, (int)y, (int)(x + columns[column].size) - 1, (int)(y + rows[row].size) - 1});
            }
}

OxControl::Point OxSplitter::ToGrid(const OxSystemEvent& event) const
{
    return ToControl(event) - Point{clientRect.x1, clientRect.y1};
}

bool OxSplitter::ProcessEvent(const OxSystemEvent& event)
{
    Point point = ToGrid(event);
    auto press = [](Lines& lines, int at) {
        lines.dragged = lines.GetBarAt(at);
        // Distance of the pointer from the start of the bar, without which the bar would jump on
        // the first move. Pressed at 102 on a bar from 100 to 103, it is 102 - 104 + 4 = 2.
        if (lines.dragged != None)
            lines.grabOffset = at - (int)lines.GetStart(lines.dragged + 1) + lines.barSize;
    };
    auto drag = [](Lines& lines, int at) {
        if (lines.dragged != None)
            lines.MoveBar(lines.dragged, at - lines.grabOffset);
        return lines.dragged != None;
    };
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        // Both directions are tried, so a press on a crossing grabs two bars.
        press(columns, point.x);
        press(rows, point.y);
        Invalidate();
        return true;
    case OxSystemEvent::MouseMove: {
        bool moved = drag(columns, point.x);
        // The call comes first in the condition, or a moved column would cut the evaluation short
        // and leave the row behind.
        if (drag(rows, point.y) || moved)
            UpdateLayout();
        return true;
    }
    case OxSystemEvent::LeftButtonUp:
    case OxSystemEvent::MouseLeave: // while dragging: another window took the mouse
        columns.dragged = rows.dragged = None;
        Invalidate();
        return true;
    default:
        return OxControl::ProcessEvent(event);
    }
}

OxStdCursor OxSplitter::GetCursor(int x, int y, OxCursor*& own)
{
    // The pointer can leave the bar once a line has reached its minimum, so during a drag the
    // grabbed bars count, not the position.
    bool isDragging = columns.dragged != None || rows.dragged != None;
    int column = isDragging ? columns.dragged : columns.GetBarAt(x - clientRect.x1);
    int row = isDragging ? rows.dragged : rows.GetBarAt(y - clientRect.y1);
    if (column != None && row != None)
        return OxStdCursor::Size;
    if (column != None)
        return OxStdCursor::ArrowLR;
    return row != None ? OxStdCursor::ArrowUD : OxControl::GetCursor(x, y, own);
}

void OxSplitter::Paint(OxDrawer& drawer)
{
    for (int i = 0; i + 1 < columns.GetCount(); i++) {
        int end = clientRect.x1 + (int)columns.GetStart(i + 1);
        GetStyle().DrawSplitter(*this, drawer, {end - columns.barSize, clientRect.y1, end - 1, clientRect.y2},
                                true, columns.dragged == i);
    }
    for (int i = 0; i + 1 < rows.GetCount(); i++) {
        int end = clientRect.y1 + (int)rows.GetStart(i + 1);
        GetStyle().DrawSplitter(*this, drawer, {clientRect.x1, end - rows.barSize, clientRect.x2, end - 1},
                                false, rows.dragged == i);
    }
}

void OxSplitter::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    OxDescribeControl(
        item, "Splitter", "Splitter is typically used to subdivide an area between multiple editors. ",
        {"<control>Drag a separator</control> to resize a row or column.",
         "<control>Drag a crossing of two separators</control> to resize all affected rows and columns."});
}

void OxSplitter::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element); // also the children
    OxStoreContext context(false, element);
    int columnCount = columns.GetCount(), rowCount = rows.GetCount();
    context.StoreAlways("columns", columnCount);
    context.StoreAlways("rows", rowCount);
    if (const OxString* text = element.FindAttribute("background"))
        SetControlType(text->ToInt32() ? OxControlType::Control : OxControlType::NoBackground);
    SetGrid(columnCount, rowCount);
    // With 3 columns, child 4 goes to column 1 of row 1. Surplus children get no cell, and with 0
    // columns there are no cells, so the division isn't reached.
    for (int i = 0; i < std::min(cells.GetCount(), GetChildren().GetCount()); i++)
        SetCell(i % columnCount, i / columnCount, GetChildren()[i]);
}

// One method for both directions keeps the names in step; renaming them would lose the sizes in
// states already saved. The grid must be set before loading, as its counts decide which sizes are
// read.
void OxSplitter::StoreSizes(bool saving, OxXMLItem& element)
{
    OxStoreContext context(saving, element);
    for (int i = 0; i < rows.GetCount(); i++)
        context.StoreAlways(OxFormat("row{0}").Arg(i), rows[i].size);
    for (int i = 0; i < columns.GetCount(); i++)
        context.StoreAlways(OxFormat("columns{0}").Arg(i), columns[i].size);
}

bool OxSplitter::SaveState(OxXMLItem& element)
{
    OxControl::SaveState(element);
    StoreSizes(true, element);
    return true;
}

void OxSplitter::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    StoreSizes(false, element);
}
