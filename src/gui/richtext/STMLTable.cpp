/*
 * Divides the width of a table row among its cells, and lays out, measures and draws both. Cells
 * with a width of their own, in pixels or from their content, are served first; the others share
 * the rest by percent. The row stores the resulting column widths in the cells and Draw reads them
 * from there. Measure overwrites them for its own width, so Layout with the final width has to be
 * the last call before Draw.
 */
#include "gui/richtext/STMLTable.h"

#include "graphics/Drawer.h"

int OxSTMLTableCell::Layout(const OxSTMLLayoutContext& context, int newWidth, int heightLimit)
{
    // The frame lies on both sides: padding 2 and border 1 take 6 off a width of 100, and content
    // 20 high makes a cell of 26.
    int frame = 2 * GetFrame();
    return layoutHeight =
               OxSTMLContainer::Layout(context, newWidth - frame, Limit(heightLimit - frame)) + frame;
}

void OxSTMLTableCell::Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted)
{
    inverted = DrawBackground(context.drawer, rectangle, inverted, border, borderAlpha);
    OxRectangle content = rectangle.GetInset(GetFrame());
    // Cells are drawn as high as the row, which may be more than their layout needed. With 50 for
    // a cell of 30, centring moves the content down by 10 and bottom alignment by 20.
    int free = rectangle.GetHeight() - layoutHeight;
    if (free > 0 && verticalAlignment != OxVerticalObjectLayout::Top)
        content.y1 += verticalAlignment == OxVerticalObjectLayout::Center ? free / 2 : free;
    DrawItems(context, content, inverted);
}

int OxSTMLTableCell::Measure(const OxSTMLLayoutContext& context, int newWidth, int& naturalWidth)
{
    int frame = 2 * GetFrame();
    int contentHeight = OxSTMLContainer::Measure(context, newWidth - frame, naturalWidth);
    naturalWidth += frame;
    return contentHeight + frame;
}

int OxSTMLTableCell::GetMinimalWidth(const OxSTMLLayoutContext& context)
{
    int content = OxSTMLContainer::GetMinimalWidth(context);
    // A percentage depends on the row, so it sets no minimum here.
    if (!width.IsPercent())
        content = std::max(content, width.GetPixels(context.drawer));
    return content + 2 * GetFrame();
}

int OxSTMLTableCell::GetMinimalHeight(const OxSTMLLayoutContext& context)
{
    return OxSTMLContainer::GetMinimalHeight(context) + 2 * GetFrame();
}

// With the padding behind the content, which sets such cells apart from the next ones.
int OxSTMLTableCell::GetOwnWidth(const OxSTMLLayoutContext& context)
{
    int own = 0;
    if (autosize)
        Measure(context, Unlimited, own);
    else
        own = width.GetPixels(context.drawer);
    // Measure has already added the frame once. With padding 2 and no border, content 40 wide
    // gives 48, while a fixed width of 40 gives 44.
    return own + 2 * GetFrame();
}

// Before it is known of how much a percentage would be
int OxSTMLTableRow::FitHeight(const OxSTMLLayoutContext& context, int cellHeight) const
{
    return height.Fit(context.drawer, cellHeight + 2 * GetFrame(), height.IsPercent() ? 0 : Unlimited);
}

int OxSTMLTableRow::GetSpace() const
{
    // Three cells have two gaps: spacing 4 and frame 1 give 10. The maximum keeps a row without
    // cells from counting a negative gap.
    return cellSpacing * std::max(cells.GetCount() - 1, 0) + 2 * GetFrame();
}

// What the percents leave is distributed among the cells without any.
void OxSTMLTableRow::AssignWidths(const OxSTMLLayoutContext& context)
{
    int64_t sum = 0;
    int left = 100, freeCount = 0;
    for (OxSTMLTableCell* cell : cells) {
        if (!cell->HasShare()) {
            sum += cell->columnWidth = cell->GetOwnWidth(context);
            continue;
        }
        cell->share = cell->width.GetValue();
        // Percentages above 100 in total leave nothing for the cells without one, rather than a
        // negative share.
        left = std::max(left - cell->share, 0);
        freeCount += !cell->share;
    }
    ownWidths = Limit(sum);
    for (OxSTMLTableCell* cell : cells) {
        if (!cell->HasShare() || cell->width.GetValue())
            continue;
        // Dividing by the number of cells still to come spreads the rounding, so that nothing is
        // lost: three cells share 100 as 33, 33 and 34.
        cell->share = left / freeCount--;
        left -= cell->share;
    }
}

void OxSTMLTableRow::ComputeColumnWidths(const OxSTMLLayoutContext& context, int width)
{
    AssignWidths(context);
    // Of a width of 300, spacing 10 and own widths of 90 leave 200, of which a cell with 25
    // percent gets 50. When the own widths need more than there is, the shares become 0.
    int64_t shared = std::max(width - GetSpace() - ownWidths, 0);
    for (OxSTMLTableCell* cell : cells)
        if (cell->HasShare())
            cell->columnWidth = (int)(shared * cell->share / 100);
}

int OxSTMLTableRow::Layout(const OxSTMLLayoutContext& context, int width, int heightLimit)
{
    // The cells' heights depend on their column widths, so these come first.
    ComputeColumnWidths(context, width);
    int tallest = 0;
    for (OxSTMLTableCell* cell : cells)
        tallest = std::max(tallest, cell->Layout(context, cell->columnWidth, heightLimit - 2 * GetFrame()));
    return layoutHeight = height.Fit(context.drawer, tallest + 2 * GetFrame(), heightLimit);
}

void OxSTMLTableRow::Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted)
{
    inverted = DrawBackground(context.drawer, rectangle, inverted, border, borderAlpha);
    OxRectangle content = rectangle.GetInset(GetFrame());
    int x = content.x1;
    for (OxSTMLTableCell* cell : cells) {
        // All cells get the full height of the row, so their backgrounds end level.
        cell->Draw(context, {x, content.y1, x + cell->columnWidth - 1, content.y2}, inverted);
        x += cell->columnWidth + cellSpacing;
    }
}

// Width that all shares need so that one of them gives the cell this width
static int64_t GetSharedWidth(int cellWidth, int share)
{
    // Rounds up to make good the rounding down in ComputeColumnWidths. A cell of 50 with 33
    // percent needs 152, which gives back 50, whereas 151 would give 49. A share of 0 must not
    // reach the division.
    return share ? ((int64_t)cellWidth * 100 + share - 1) / share : 0;
}

int OxSTMLTableRow::Measure(const OxSTMLLayoutContext& context, int width, int& naturalWidth)
{
    ComputeColumnWidths(context, width);
    int tallest = 0;
    int64_t shared = 0;
    for (OxSTMLTableCell* cell : cells) {
        int cellWidth = 0;
        tallest = std::max(tallest, cell->Measure(context, cell->columnWidth, cellWidth));
        // The most demanding cell decides for all: 50 at 25 percent needs 200, 60 at 50 percent
        // just 120, so 200 is taken.
        if (cell->HasShare())
            shared = std::max(shared, GetSharedWidth(cellWidth, cell->share));
    }
    naturalWidth = Limit(shared + ownWidths + GetSpace());
    return FitHeight(context, tallest);
}

int OxSTMLTableRow::GetMinimalWidth(const OxSTMLLayoutContext& context)
{
    // Shares and own widths must be up to date before they are read below. Cells without a share
    // count with their own width, not their minimal one.
    AssignWidths(context);
    int64_t shared = 0;
    for (OxSTMLTableCell* cell : cells)
        if (cell->HasShare())
            shared = std::max(shared, GetSharedWidth(cell->GetMinimalWidth(context), cell->share));
    return Limit(shared + ownWidths + GetSpace());
}

int OxSTMLTableRow::GetMinimalHeight(const OxSTMLLayoutContext& context)
{
    int tallest = 0;
    for (OxSTMLTableCell* cell : cells)
        tallest = std::max(tallest, cell->GetMinimalHeight(context));
    return FitHeight(context, tallest);
}

// One cell that can wrap is enough; a row without cells cannot.
bool OxSTMLTableRow::CanWrap() const
{
    for (const OxSTMLTableCell* cell : cells)
        if (cell->CanWrap())
            return true;
    return false;
}
