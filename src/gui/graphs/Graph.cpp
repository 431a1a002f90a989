/*
 * Gives graphs their color, with its alpha multiplied by the opacity and held within 0..255, and
 * the scales that the editor makes from the ranges the graph reports at that moment.
 */
#include "gui/graphs/Graph.h"

#include "gui/graphs/GraphEditor.h"

#include <algorithm>

OxColor OxGraph::GetColor(OxDrawer& drawer) const
{
    OxColor color = ownColor.alpha ? ownColor : drawer.GetColor(colorIndex);
    return color.WithAlpha((int)std::clamp(color.alpha * opacity, 0.0, 255.0));
}

OxGraphScale OxGraph::GetScaleX(const OxGraphEditor& editor) const
{
    Ranges ranges = GetRanges();
    return editor.GetScaleX(ranges.minX, ranges.maxX);
}

OxGraphScale OxGraph::GetScaleY(const OxGraphEditor& editor) const
{
    Ranges ranges = GetRanges();
    return editor.GetScaleY(ranges.minY, ranges.maxY);
}
