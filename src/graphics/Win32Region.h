#pragma once

#include "core/List.h"
#include "core/Rectangle.h"
#include "graphics/GDIObject.h"

// Part of a window or bitmap: rectangles that don't overlap.
class OxWin32Region : public OxGDIObject<OxList<OxRectangle>> {
public:
    OxWin32Region() = default;                                                       // can't be selected
    explicit OxWin32Region(const OxRectangle& rectangle, bool isRectangular = true); // else its ellipse

    const OxList<OxRectangle>& GetRectangles() const { return *record; }
    void AddStretch(int x1, int x2, int y); // the row must lie below all others, or be the last one
};
