#pragma once

#include <algorithm>

// Both corners belong to the rectangle; x2 < x1 or y2 < y1 is empty.
struct OxRectangle {
    int x1 = 0, y1 = 0, x2 = 0, y2 = 0;

    bool operator==(const OxRectangle&) const = default;
    bool IsEmpty() const { return x2 < x1 || y2 < y1; }
    int GetWidth() const { return x2 - x1 + 1; }
    int GetHeight() const { return y2 - y1 + 1; }
    bool Contains(int x, int y) const { return x1 <= x && x <= x2 && y1 <= y && y <= y2; }
    OxRectangle GetInset(int by) const { return {x1 + by, y1 + by, x2 - by, y2 - by}; }
    void Intersect(const OxRectangle& a, const OxRectangle& b)
    {
        *this = {std::max(a.x1, b.x1), std::max(a.y1, b.y1), std::min(a.x2, b.x2), std::min(a.y2, b.y2)};
    }
};
