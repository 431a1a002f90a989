/*
 * Arranges controls in a table, each held by the cell where it begins. A pass measures rows, then
 * columns, and last the rows whose height depends on the final widths. Place shares out a given
 * width, while ComputeSize looks for the width that keeps the proportions of the columns. Both
 * write their heights into the rows, so these hold only until the next pass. Filling follows an
 * insert position that moves from cell to cell, and spans are stored in the controls themselves.
 */
#include "gui/layouts/LayoutGrid.h"

#include "core/XMLItem.h"
#include "gui/Control.h"

OxLayoutGrid::OxLayoutGrid(OxControl* control, int columns, int rows)
    : OxLayout(control), columnCount(std::clamp(columns, 1, MaxColumns))
{
    SetRowCount(rows);
}

// A row is added only when a cell in it is passed, so the position may rest behind the last row.
// With 2 columns and one row, 2 cells from the start lead to row 1 without adding it; 3 cells add
// it and end at its column 1.
void OxLayoutGrid::AdvanceCells(int count)
{
    for (int i = 0; i < count; i++) {
        if (insertRow == rows.GetCount())
            AppendRow();
        if (++insertColumn >= columnCount) {
            insertRow++;
            insertColumn = 0;
        }
    }
}

void OxLayoutGrid::AppendRow()
{
    insertRow = rows.GetCount();
    insertColumn = 0;
    rows.Add({});
}

// A cell outside the table is ignored and the control is not added. The span is reset to one cell,
// so it must be set after this call.
void OxLayoutGrid::SetCell(int column, int row, OxControl* control)
{
    if (column < 0 || column >= columnCount || row < 0 || row >= rows.GetCount())
        return;
    EmptyCell(rows[row], column);
    rows[row].cells[column] = control;
    Add(control);
    SetSpan(*control, {1, 1});
}

void OxLayoutGrid::SetSpan(OxControl* control, int columnSpan, bool advance)
{
    SetSpan(*control, {(int16_t)columnSpan, GetSpan(*control).rows});
    // This counts on the insert position being right behind the control's first cell, as
    // AddFromXml leaves it: a span of 3 skips 2 more cells.
    if (advance)
        AdvanceCells(columnSpan - 1);
}

void OxLayoutGrid::SetRowCount(int count)
{
    rows.Resize(std::max(0, count));
    // A position equal to the row count is valid and means that the next control starts a new row;
    // only one beyond that is pulled back.
    if (insertRow > rows.GetCount()) {
        insertRow = rows.GetCount();
        insertColumn = 0;
    }
}

void OxLayoutGrid::SetColumnCount(int count)
{
    count = std::clamp(count, 1, MaxColumns);
    // Cells that fall away are emptied while the old count still holds, since later loops stop at
    // the new count and would not find them. When columns are added, the inner loop does nothing.
    for (Row& row : rows)
        for (int column = count; column < columnCount; column++)
            EmptyCell(row, column);
    columnCount = count;
    if (insertColumn >= columnCount) {
        insertRow++;
        insertColumn = 0;
    }
}

void OxLayoutGrid::LoadFromXml(OxXMLItem& element)
{
    OxLayout::LoadFromXml(element);
    SetColumnCount(element.GetInt32("columns", columnCount));
    SetRowCount(element.GetInt32("rows", rows.GetCount()));
    verticalFill = element.GetInt32("verticalfill", verticalFill);
    columnSpanCount = element.GetInt32("columnspancount", columnSpanCount);
}

// Needs the control to be in its cell already. The column span moves the insert position on, but
// the row span reserves nothing in the rows below.
void OxLayoutGrid::LoadControlAttributes(OxControl& control, OxXMLItem& element)
{
    if (const OxString* text = element.FindAttribute("hspan"))
        SetSpan(&control, text->ToInt32());
    if (const OxString* text = element.FindAttribute("vspan"))
        SetSpan(control, {GetSpan(control).columns, (int16_t)text->ToInt32()});
}

void OxLayoutGrid::Remove(OxControl* control)
{
    OxLayout::Remove(control);
    for (int i = 0; i < rows.GetCount(); i++) {
        OxControl** cells = rows[i].cells;
        OxControl** cell = std::find(cells, cells + columnCount, control);
        if (cell == cells + columnCount)
            continue;
        *cell = nullptr;
        if (std::any_of(cells, cells + columnCount, [](OxControl* other) { return other; }))
            return;
        // A row goes with its last control and those below move up, so the insert position moves
        // with them: from row 3 to row 2 when row 1 goes.
        rows.RemoveAt(i);
        if (insertRow > i)
            insertRow--;
        else if (insertRow == i)
            insertColumn = 0;
        return;
    }
}

void OxLayoutGrid::AddFromXml(OxControl* control)
{
    // SetCell ignores a row that doesn't exist, so the row must be there first.
    if (insertRow == rows.GetCount())
        AppendRow();
    SetCell(insertColumn, insertRow, control);
    AdvanceCells(1);
}

OxRectangle OxLayoutGrid::Place(OxControl&, const OxRectangle& rectangle)
{
    Column columns[MaxColumns];
    // Heights come before columns because the width of a plastic control is worked out from the
    // height of its row. For the same reason the height is shared out before the columns are
    // measured.
    MeasureRows(CurrentSizeComputer);
    if (verticalFill)
        ShareHeight(rectangle.GetHeight());
    MeasureColumns(columns, CurrentSizeComputer, true);
    WidenSpannedColumns(columns, CurrentSizeComputer, true);
    EqualizeColumns(columns);
    ShareWidth(columns, rectangle.GetWidth());
    MeasurePlasticRows(columns);

    int top = rectangle.y1, spacing = GetSpacing();
    for (int i = 0; i < rows.GetCount(); i++) {
        if (rows[i].height <= 0)
            continue;
        PlaceRow(i, rectangle.x1, top, columns);
        top += rows[i].height + spacing;
    }
    // The rest begins one spacing below the last row: heights of 20 and 30 with a spacing of 4,
    // placed from 0, leave what starts at 58.
    return {rectangle.x1, top, rectangle.x2, rectangle.y2};
}

void OxLayoutGrid::ComputeSize(OxControl&, OxLayoutSizes& sizes, SizeComputer computer)
{
    MeasureRows(computer);
    // Also true for a grid without rows or without visible controls; the sizes then stay as they
    // are.
    if (std::all_of(rows.begin(), rows.end(), [](const Row& row) { return row.plasticOnly; }))
        return; // nothing tells a width
    Column columns[MaxColumns];
    MeasureColumns(columns, computer, false);
    WidenSpannedColumns(columns, computer, false);
    EqualizeColumns(columns);
    ScaleRatioColumns(columns);
    MeasurePlasticRows(columns);

    int spacing = GetSpacing();
    int width = (columnCount - 1) * spacing, height = 0;
    for (int i = 0; i < columnCount; i++)
        width += columns[i].width;
    for (const Row& row : rows)
        if (row.height > 0)
            height += row.height + spacing;
    height = std::max(height, spacing);

    sizes.used.y += height;
    sizes.client.y -= height;
    // The part of the last spacing that the client didn't cover. It must be taken before the
    // client is cut off at 0: with 56 offered, 58 used and a spacing of 4, it is 2.
    sizes.trailingFirst = {0, std::max(0, std::min(-sizes.client.y, spacing))};
    sizes.trailingLast.x = 0;
    sizes.client = {std::max(sizes.client.x, width), std::max(0, sizes.client.y)};
}

int OxLayoutGrid::GetAdaptFlags()
{
    int flags = 0;
    for (const Row& row : rows)
        for (int i = 0; i < columnCount; i++)
            if (row.cells[i] && IsVisible(*row.cells[i]))
                flags |= GetStretchFlags(*row.cells[i]);
    // Without verticalFill the rows keep their measured heights, so more height would not reach
    // the controls.
    return verticalFill ? flags : flags & OxControl::AdaptX;
}

OxLayoutGrid::Span OxLayoutGrid::GetSpan(const OxControl& control)
{
    return {(int16_t)control.layoutSpace, (int16_t)(control.layoutSpace >> 16)};
}

void OxLayoutGrid::SetSpan(OxControl& control, Span span)
{
    // Columns are in the lower 16 bits and rows in the upper: 2 columns and 3 rows give 196610.
    // The unsigned cast keeps a negative column count from spilling into the rows.
    control.layoutSpace = (uint16_t)span.columns | (int)((uint32_t)span.rows << 16);
}

int OxLayoutGrid::GetColumnSpan(const OxControl& control, int column) const
{
    // Loops over spanned columns rely on this limit to stay within the array: a span of 3 at
    // column 2 of 4 counts as 2.
    return std::min<int>(GetSpan(control).columns, columnCount - column);
}

// The row stays even when this was its last control, unlike in Remove, so callers can go on using
// it.
void OxLayoutGrid::EmptyCell(Row& row, int column)
{
    if (row.cells[column])
        OxLayout::Remove(std::exchange(row.cells[column], nullptr));
}

void OxLayoutGrid::MeasureRows(SizeComputer computer)
{
    for (Row& row : rows) {
        row.height = row.ratio = 0;
        row.plasticOnly = true;
        for (int i = 0; i < columnCount; i++) {
            OxControl* control = row.cells[i];
            // Controls that span rows don't raise any row. A row with nothing to count keeps
            // height 0 and remains plasticOnly.
            if (!control || !IsVisible(*control) || GetSpan(*control).rows > 1)
                continue;
            row.plasticOnly &= control->Is(OxControlFlag::Plastic);
            row.height = std::max(row.height, computer(*control).y);
            row.ratio = std::max(row.ratio, control->layoutRatio.y);
        }
    }
}

void OxLayoutGrid::ShareHeight(int height)
{
    int ratioSum = 0, spacing = GetSpacing();
    // Each row takes off one spacing, which is one more than there are gaps. For 100 with a
    // spacing of 4, a fixed row of 20 and ratios 1 and 2, 72 is left and becomes 24 and 48.
    height += spacing;
    for (const Row& row : rows) {
        ratioSum += row.ratio;
        if (row.ratio || row.height > 0)
            height -= spacing + (row.ratio ? 0 : row.height);
    }
    for (Row& row : rows) {
        if (!row.ratio)
            continue;
        // Dividing what is left by the ratios that are left gives the rounding to the later rows:
        // 100 among three equal ones is 33, 33 and 34.
        row.height = row.ratio * height / ratioSum;
        height -= row.height;
        ratioSum -= row.ratio;
    }
}

void OxLayoutGrid::MeasureColumns(Column* columns, SizeComputer computer, bool placing) const
{
    for (int i = 0; i < columnCount; i++) {
        Column& column = columns[i];
        // A column with a hidden control doesn't count as empty below, so it won't start to take
        // free room.
        bool isSpanned = false, hasHidden = false;
        for (const Row& row : rows) {
            OxControl* control = row.cells[i];
            hasHidden |= control && !IsVisible(*control);
            if (!control || row.plasticOnly || !IsVisible(*control))
                continue;
            if (GetColumnSpan(*control, i) > 1) {
                isSpanned = true;
                continue;
            }
            if (control->Is(OxControlFlag::Plastic)) {
                column.width = std::max(column.width, GetPlasticLength(*control, X, row.height));
                continue;
            }
            int ratio = control->layoutRatio.x;
            column.ratio = std::max(column.ratio, ratio);
            // When placing, a control with a ratio takes the share of its column; when measuring,
            // its size must count, or the shares could come out too small for it.
            if (!placing || !ratio)
                column.width = std::max(column.width, computer(*control).x);
        }
        // An empty column takes what is free, unless the grid begins with it.
        if (placing && !hasHidden && !column.width && !column.ratio &&
            (isSpanned || (i > 0 && columns[i - 1].width > 0)))
            column.ratio = 100;
    }
}

// Runs after the single cells are measured and adds only what the spanned columns lack. Widths
// grow as it goes, so later controls build on what earlier ones added.
void OxLayoutGrid::WidenSpannedColumns(Column* columns, SizeComputer computer, bool placing) const
{
    for (int i = 0; i < columnCount; i++) {
        for (const Row& row : rows) {
            OxControl* control = row.cells[i];
            int span = control && IsVisible(*control) ? GetColumnSpan(*control, i) : 0;
            if (span < 2 || (placing ? control->layoutRatio.x : row.plasticOnly))
                continue;

            int missing = placing && control->Is(OxControlFlag::Plastic)
                              ? GetPlasticLength(*control, X, row.height)
                              : computer(*control).x;
            int ratioSum = 0, shared = 0; // of the columns with a ratio
            for (Column* column = columns + i; column < columns + i + span; column++) {
                missing -= column->width;
                ratioSum += column->ratio;
                shared += column->ratio ? column->width : 0;
            }
            if (missing <= 0)
                continue;
            // Columns with a ratio take all that is missing. If 100 is needed over a fixed 30 and
            // widths of 10 and 20 with equal ratios, 40 is missing and both become 35. Without
            // ratios, 7 missing over three columns adds 3, 2 and 2.
            for (Column* column = columns + i; column < columns + i + span; column++) {
                if (column->ratio)
                    column->width = std::max(column->width, column->ratio * (missing + shared) / ratioSum);
                else if (!ratioSum) // the first takes what can't be divided
                    column->width += missing / span + (column == columns + i ? missing % span : 0);
            }
        }
    }
}

// One that keeps its width decides for all like it.
void OxLayoutGrid::EqualizeColumns(Column* columns) const
{
    if (columnSpanCount >= columnCount)
        return;
    for (int first = 0; first < columnSpanCount; first++) {
        int width = 0;
        bool isFixed = false;
        // With columnSpanCount 2 and 4 columns, 0 and 2 form one group, 1 and 3 the other. If 0 is
        // fixed at 40 and 2 has a ratio and width 10, 2 becomes fixed at 40. A group in which all
        // have ratios is left alone.
        for (int i = first; i < columnCount; i += columnSpanCount) {
            width = std::max(width, columns[i].width);
            isFixed |= !columns[i].ratio;
        }
        for (int i = first; isFixed && i < columnCount; i += columnSpanCount)
            if (columns[i].ratio)
                columns[i] = {width, 0};
    }
}

void OxLayoutGrid::ShareWidth(Column* columns, int width) const
{
    int ratioSum = 0;
    width -= (columnCount - 1) * GetSpacing();
    for (int i = 0; i < columnCount; i++) {
        ratioSum += columns[i].ratio;
        width -= columns[i].ratio ? 0 : columns[i].width;
    }
    for (int i = 0; i < columnCount; i++) {
        Column& column = columns[i];
        if (!column.ratio)
            continue;
        // Measured widths are a lower limit here, and a column that needs more leaves less for
        // those behind it: of 100 for two equal ratios, a first one that needs 70 leaves 30.
        column.width = std::max(column.width, column.ratio * width / ratioSum);
        width -= column.width;
        ratioSum -= column.ratio;
    }
}

// Makes the shares large enough for every control and keeps their proportions.
void OxLayoutGrid::ScaleRatioColumns(Column* columns) const
{
    // Widths of 30 and 40 with ratios 1 and 2 ask for totals of 90 and 60; the larger one wins and
    // gives 30 and 60.
    int ratioSum = 0, width = 0;
    for (int i = 0; i < columnCount; i++)
        ratioSum += columns[i].ratio;
    for (int i = 0; i < columnCount; i++)
        if (columns[i].ratio)
            width = std::max(width, columns[i].width * ratioSum / columns[i].ratio);
    for (int i = 0; i < columnCount; i++)
        if (columns[i].ratio)
            columns[i].width = width * columns[i].ratio / ratioSum;
}

void OxLayoutGrid::MeasurePlasticRows(const Column* columns)
{
    for (Row& row : rows) {
        if (!row.plasticOnly)
            continue;
        // Drops the height from MeasureRows or ShareHeight, as only the final column widths tell
        // how high such a row must be.
        row.height = 0;
        for (int i = 0; i < columnCount; i++) {
            OxControl* control = row.cells[i];
            if (control && IsVisible(*control) && GetSpan(*control).rows <= 1)
                row.height = std::max(row.height, GetPlasticLength(*control, Y, columns[i].width));
        }
    }
}

// Hidden controls are given their cell too. Heights of the rows below must be final, since a row
// span reaches into them.
void OxLayoutGrid::PlaceRow(int index, int left, int top, const Column* columns) const
{
    int spacing = GetSpacing();
    for (int i = 0; i < columnCount; i++) {
        if (OxControl* control = rows[index].cells[i]) {
            int right = left + columns[i].width - 1, bottom = top + rows[index].height - 1;
            // Widths of 30 and 40 with a spacing of 4 put the right edge of a control over both at
            // 73, when it starts at 0.
            for (int j = 1; j < GetColumnSpan(*control, i); j++)
                right += spacing + columns[i + j].width;
            int rowSpan = std::min<int>(GetSpan(*control).rows, rows.GetCount() - index);
            // Rows of height 0 add no spacing either, just as Place skips them.
            for (int j = 1; j < rowSpan; j++)
                if (int height = rows[index + j].height)
                    bottom += spacing + height;
            control->PlaceInCell({left, top, right, bottom});
        }
        left += columns[i].width + spacing;
    }
}
