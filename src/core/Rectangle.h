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
    OxRectangle GetMoved(int x, int y) const { return {x1 + x, y1 + y, x2 + x, y2 + y}; }
    OxRectangle GetIntersection(const OxRectangle& other) const
    {
        return {std::max(x1, other.x1), std::max(y1, other.y1), std::min(x2, other.x2),
                std::min(y2, other.y2)};
    }
    OxRectangle GetUnion(const OxRectangle& other) const // the smallest around both; empty ones don't count
    {
        if (IsEmpty() || other.IsEmpty())
            return IsEmpty() ? other : *this;
        return {std::min(x1, other.x1), std::min(y1, other.y1), std::max(x2, other.x2),
                std::max(y2, other.y2)};
    }
};

// With edges between pixels
struct OxSmoothRectangle {
    double left, top, right, bottom;
};
