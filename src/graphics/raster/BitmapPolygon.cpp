#include "graphics/raster/Pen.h"
#include "graphics/raster/PolygonEdgeList.h"

namespace {
using Points = OxList<OxVector2DT<int>>;

// Rows above the clip rectangle are walked for the order of the edges only, and never more than this.
constexpr int MaxHiddenRows = 1 << 14;

// Keeps the products of the edges within 64 bits.
OxVector2DT<int> LimitPoint(OxVector2DT<int> point)
{
    constexpr int Limit = 1 << 29;
    return {std::clamp(point.x, -Limit, Limit), std::clamp(point.y, -Limit, Limit)};
}

void CollectEdges(const Points& points, OxPolygonEdgeList& edges)
{
    for (int i = 0; i < points.GetCount(); i++) {
        OxVector2DT<int> from = LimitPoint(i ? points[i - 1] : points.GetLast()), to = LimitPoint(points[i]);
        int direction = from.y < to.y ? 1 : -1;
        if (from.y == to.y)
            continue;
        if (direction < 0)
            std::swap(from, to);
        edges.Add({from.x, from.y, from.x, from.y, to.x, to.y, direction});
    }
}

void MoveToRow(OxPolygonEdgeList& edges, int row)
{
    for (int i = 0; i < edges.GetCount();) {
        OxPolygonEdge& edge = edges[i];
        edge.y = row;
        if (row > edge.y1) {
            edges.RemoveAt(i);
            continue;
        }
        edge.x = edge.x0 + (int)((int64_t)(edge.x1 - edge.x0) * (row - edge.y0) / (edge.y1 - edge.y0));
        i++;
    }
}

// The last edge of the span that begins at `first`. Edges of the same direction belong together, as at a
// corner on the outline; two that meet and turn back touch the row and don't end the span.
int FindSpanEnd(const OxPolygonEdgeList& edges, int first)
{
    int count = edges.GetCount(), direction = edges[first].direction, i = first + 1;
    while (i < count - 1) {
        if (i < count - 2 && edges[i].x == edges[i + 1].x && edges[i].direction != edges[i + 1].direction)
            i += 2;
        else if (edges[i].direction == direction)
            i++;
        else
            break;
    }
    if (i < count && edges[i].x != edges[i - 1].x)
        while (i < count - 2 && edges[i + 1].direction != direction)
            i++;
    return std::min(i, count - 1);
}

template <class Pen>
void FillRow(const Pen& pen, const OxPolygonEdgeList& edges, int row)
{
    const OxRectangle& clip = pen.GetClip();
    int next = clip.x1;
    for (int i = 0; i < edges.GetCount(); i++) {
        int start = next = std::max(next, edges[i].x);
        i = FindSpanEnd(edges, i);
        int end = edges[i].x;
        if (start > clip.x2 || end < clip.x1)
            continue;
        end = std::max(start, std::min(end, clip.x2));
        pen.Row(start, end, row);
        next = end + 1;
    }
}

template <class Pen>
void FillEdges(const Pen& pen, OxPolygonEdgeList& edges)
{
    OxPolygonEdgeList active;
    int row = std::max(edges[0].y0, pen.GetClip().y1 - MaxHiddenRows), added = 0;
    auto addEdges = [&] {
        for (; added < edges.GetCount() && edges[added].y0 <= row; added++)
            if (edges[added].y1 >= row)
                active.Add(edges[added]);
    };
    addEdges();
    if (row > edges[0].y0) {
        MoveToRow(active, row);
        active.BubbleSort();
    }
    while (!active.IsEmpty() && row <= pen.GetClip().y2) {
        if (row >= pen.GetClip().y1)
            FillRow(pen, active, row);
        MoveToRow(active, ++row);
        addEdges();
        active.BubbleSort();
    }
}
} // namespace

void OxBitmap::FillPolygon(const Points& points, OxColor color, OxColorOp op)
{
    OxPolygonEdgeList edges;
    CollectEdges(points, edges);
    if (edges.IsEmpty())
        return;
    edges.QuickSort(0, edges.GetCount() - 1);
    OxWithPen(*this, color, op, [&](const auto& pen) { FillEdges(pen, edges); });
}
