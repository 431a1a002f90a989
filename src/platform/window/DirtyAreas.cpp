/*
 * Collects areas to repaint, joining a new one with an old one when sending the extra pixels costs
 * less than beginning another area.
 */
#include "platform/window/DirtyAreas.h"

#include <algorithm>
#include <climits>

namespace platform {

static int CountPixels(const Area& area)
{
    return area.width * area.height;
}

static Area Join(const Area& a, const Area& b)
{
    int left = std::min(a.x, b.x), top = std::min(a.y, b.y);
    return {left, top, std::max(a.x + a.width, b.x + b.width) - left,
            std::max(a.y + a.height, b.y + b.height) - top};
}

void DirtyAreas::Add(Area added)
{
    constexpr int CostOfArea = 2000; // pixels that are sent as fast as another area is begun
    for (;;) {
        int nearest = 0, leastWaste = INT_MAX;
        for (int i = 0; i < count; i++) {
            // 10x10 areas at x 0 and 20 join to 30x10: 300 - 100 - 100 = 100 wasted, so they
            // merge. Overlaps can make it negative.
            int waste = CountPixels(Join(areas[i], added)) - CountPixels(areas[i]) - CountPixels(added);
            if (waste < leastWaste) {
                leastWaste = waste;
                nearest = i;
            }
        }
        // Empty, INT_MAX ends it; full, the cheapest merge is forced.
        if (leastWaste > CostOfArea && count < Most)
            break;
        added = Join(areas[nearest], added); // may now touch others
        areas[nearest] = areas[--count];
    }
    areas[count++] = added;
}

} // namespace platform
