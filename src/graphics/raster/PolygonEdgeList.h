#pragma once

#include "core/List.h"

// Side of a polygon that crosses more than one row, from its upper to its lower end.
struct OxPolygonEdge {
    int x, y; // the point where it crosses the present row
    int x0, y0;
    int x1, y1;
    int direction; // 1 when the outline runs downwards here, else -1
};

class OxPolygonEdgeList : public OxList<OxPolygonEdge> {
public:
    // By row, then by column. Not stable: which of two equal edges comes first decides how a row is filled,
    // so the order of the steps is part of the result.
    void QuickSort(int first, int last);
    void SelectionSort(int first, int last);

    void BubbleSort(); // looks at the column alone; stable, and quick when the order is nearly right
};
