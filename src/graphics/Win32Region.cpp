/*
 * Builds a region as a list of rectangles: the rectangle itself, or its ellipse row by row from
 * the top, where AddStretch lets a row with the same ends as the one above extend that rectangle.
 */
#include "graphics/Win32Region.h"

#include "core/Format.h"

#include <cmath>

OxWin32Region::OxWin32Region(const OxRectangle& rectangle, bool isRectangular)
{
    constexpr int Limit = 0x7FFF; // of the coordinates in windows
    for (int edge : {rectangle.x1, rectangle.y1, rectangle.x2, rectangle.y2})
        if (edge < -Limit || edge > Limit)
            OxThrow(OxException::General, "Could not create rectangular region.");

    record = std::make_shared<OxList<OxRectangle>>();
    if (rectangle.IsEmpty())
        return;
    if (isRectangular) {
        record->Add(rectangle);
        return;
    }
    // Pixels whose centres lie inside.
    double halfWidth = rectangle.GetWidth() / 2.0, halfHeight = rectangle.GetHeight() / 2.0;
    for (int y = rectangle.y1; y <= rectangle.y2; y++) {
        double distance = (y - rectangle.y1 + 0.5) / halfHeight - 1;
        // The inset rounds so that a pixel counts once its centre is inside: for 4 by 4 pixels the
        // first row has distance -0.75 and inset ceil(0.18) = 1, the second -0.25 and 0.
        int inset = (int)std::ceil(halfWidth * (1 - std::sqrt(1 - distance * distance)) - 0.5);
        if (rectangle.x1 + inset <= rectangle.x2 - inset)
            AddStretch(rectangle.x1 + inset, rectangle.x2 - inset, y);
    }
}

void OxWin32Region::AddStretch(int x1, int x2, int y)
{
    for (OxRectangle& r : *record)
        if (r.y2 == y - 1 && r.x1 == x1 && r.x2 == x2) {
            r.y2 = y;
            return;
        }
    record->Add({x1, y, x2, y});
}
