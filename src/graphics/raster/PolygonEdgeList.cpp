/*
 * Sorts edges in place by swapping them. QuickSort splits a range around a pivot, calls itself for
 * the left part, loops on the right one and leaves fewer than eight edges to SelectionSort; both
 * order by y, then x. BubbleSort orders by x alone and runs until a pass changes nothing.
 */
#include "graphics/raster/PolygonEdgeList.h"

static bool IsBefore(const OxPolygonEdge& a, const OxPolygonEdge& b)
{
    return a.y < b.y || (a.y == b.y && a.x < b.x);
}

void OxPolygonEdgeList::QuickSort(int first, int last)
{
    auto isGreater = [this](int a, int b) { return IsBefore(GetItem(b), GetItem(a)); };
    auto isEqual = [&](int a, int b) { return !isGreater(a, b) && !isGreater(b, a); };
    while (last - first + 1 >= 8) {
        int pivot = (first + last) / 2;
        // Afterwards first, pivot and last are in order among themselves, so the scans can start
        // inside the two ends.
        if (isGreater(first, last))
            Swap(first, last);
        if (isGreater(first, pivot))
            Swap(first, pivot);
        if (isGreater(pivot, last))
            Swap(pivot, last);

        int i = first, j = last;
        while (true) {
            if (pivot > i)
                do
                    i++;
                while (i < pivot && !isGreater(i, pivot));
            if (pivot <= i)
                do
                    i++;
                while (i <= last && !isGreater(i, pivot));
            do
                j--;
            while (j > pivot && isGreater(j, pivot));
            if (j < i)
                break;
            Swap(i, j);
            // The pivot is known by its index, which has to follow when the swap moves it.
            if (pivot == j)
                pivot = i;
        }

        j++;
        // Edges equal to the pivot next to the left part are already in place and are left out of
        // it.
        if (pivot < j)
            do
                j--;
            while (j > pivot && isEqual(j, pivot));
        if (pivot >= j)
            do
                j--;
            while (j > first && isEqual(j, pivot));
        QuickSort(first, j);
        first = i;
    }
    SelectionSort(first, last);
}

void OxPolygonEdgeList::SelectionSort(int first, int last)
{
    for (; last > first; last--) {
        int greatest = first;
        for (int i = first + 1; i <= last; i++)
            if (IsBefore(GetItem(greatest), GetItem(i)))
                greatest = i;
        Swap(greatest, last);
    }
}

void OxPolygonEdgeList::BubbleSort()
{
    auto sortPair = [this](int i) {
        // Equal columns must count as sorted: swapping them would report a change in every pass
        // and the loop would not end.
        if (GetItem(i - 1).x <= GetItem(i).x)
            return false;
        Swap(i - 1, i);
        return true;
    };
    for (bool changed = true; changed;) {
        changed = false;
        for (int i = 1; i < GetCount(); i++)
            changed |= sortPair(i);
        if (!changed)
            return;
        changed = false;
        // The way back carries a small column to the front in one pass: 2 3 4 1 becomes 2 3 1 4
        // going up and 1 2 3 4 going down.
        for (int i = GetCount() - 1; i > 0; i--)
            changed |= sortPair(i);
    }
}
