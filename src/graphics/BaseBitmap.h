#pragma once

#include "core/Object.h"
#include "core/Rectangle.h"
#include "core/TagTable.h"

// Size and clip rectangle of everything made of pixels. Nothing is drawn outside the clip rectangle.
class OxBaseBitmap : public OxObject {
public:
    int GetWidth() const { return width; }
    int GetHeight() const { return height; }
    bool IsEmpty() const { return width == 0; }
    OxRectangle GetBounds() const { return {0, 0, width - 1, height - 1}; }

    const OxRectangle& GetClipRectangle() const { return clip; }
    void SetClipRectangle(const OxRectangle& rectangle) { clip = rectangle.GetIntersection(GetBounds()); }
    void ResetClipRectangle() { clip = GetBounds(); }

    OxTagTable attachments; // of whoever uses the bitmap; copies have none

protected:
    void SetBounds(int newWidth, int newHeight)
    {
        width = newWidth;
        height = newHeight;
        ResetClipRectangle();
    }

private:
    int width = 0, height = 0;
    OxRectangle clip{0, 0, -1, -1};
};
