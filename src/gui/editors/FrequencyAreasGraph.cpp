/*
 * Paints named frequency ranges as translucent bars in rows. A first pass over the shown areas
 * finds the rows they take up, and a second one places and draws them.
 */
#include "gui/editors/FrequencyAreasGraph.h"

#include "core/Lock.h"
#include "gui/graphs/GraphEditor.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace {
OxColor GetSeen(OxColor color, OxColor ground)
{
    // The usual blend in whole numbers: alpha 0 gives the ground, 255 the colour, and 128 of 255
    // over 0 gives 128.
    auto mix = [&](int above, int below) { return below + (above - below) * color.alpha / 255; };
    return OxColor::FromRGB(mix(color.red, ground.red), mix(color.green, ground.green),
                            mix(color.blue, ground.blue));
}
} // namespace

void OxFrequencyAreasGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    // Held through both passes, so that the second meets the rows that the first has measured.
    OxLocker locker(areas.lock);
    int firstRow = INT_MAX, endRow = 0;
    for (const OxFrequencyArea* area : areas.items) {
        if (!area->shown)
            continue;
        firstRow = std::min(firstRow, area->row);
        endRow = std::max(endRow, area->row + area->height);
    }
    // Also true when no area is shown, and keeps the division below from having 0 rows.
    if (firstRow >= endRow)
        return;
    const OxRectangle& plot = editor.GetPlot();
    OxClipRestorer clip(drawer, plot);
    OxGraphScale scale = GetScaleX(editor);
    OxColor ground = drawer.GetColor(OxStdColor::Text).GetContrastColor(); // nearly that of the plot
    int opacity = (int)(areas.alpha * 255);
    double rowHeight =
        areas.maximizeRows ? double(plot.y2 - plot.y1) / (endRow - firstRow) : drawer.ScaleY(areas.rowHeight);
    auto getY = [&](int row) {
        // Rounds the distance from the edge, not the height of a row, so errors don't add up and
        // neighbours share an edge: at 3.33 per row, the edges are 3, 7 and 10.
        double distance = std::floor(row * rowHeight + 0.5);
        return areas.fromTop ? plot.y1 + (int)distance : plot.y2 - (int)distance;
    };
    for (const OxFrequencyArea* area : areas.items) {
        if (!area->shown)
            continue;
        // Mirrors within the used rows: if these are 2 to 4, endRow is 5 and an area of height 1
        // in row 2 moves to 2 + 5 - 2 - 1 = 4.
        int row = areas.invertRows ? firstRow + endRow - area->row - area->height : area->row;
        if (areas.maximizeRows)
            row -= firstRow;
        // The braces matter: minmax of a list returns values, while that of two arguments would
        // return references to temporaries that are already gone.
        auto [left, right] = std::minmax(
            {(int)scale.ToPixel(area->from.GetNormalized()), (int)scale.ToPixel(area->to.GetNormalized())});
        auto [top, bottom] = std::minmax({getY(row), getY(row + area->height)});
        OxRectangle bar = {left, top, right, bottom};
        uint32_t rgba = area->color;
        // Red is in the highest byte and alpha in the lowest.
        OxColor color = OxColor::FromRGB(rgba >> 24, rgba >> 16, rgba >> 8, rgba).GetFaded(opacity);
        drawer.FillRectangle(bar, color, OxColorOp::Alphablend);
        // The frame and the text are matched to the blended colour, as a faint bar looks more like
        // the ground than like its own colour.
        OxColor seen = GetSeen(color, ground);
        drawer.Rectangle(bar, seen.GetShade(180), OxColorOp::Alphablend);
        drawer.AlignedTextOut(*drawer.GetFont(OxStdFont::Small), bar, area->name,
                              OxTextFlags::Center | OxTextFlags::Middle, seen.GetContrastColor(),
                              OxColorOp::Alphablend);
    }
}
