#pragma once

#include "graphics/Bitmap.h"
#include "graphics/raster/Kernels.h"

// One colour and operation on one bitmap: whatever a shape asks of it is cut to the clip rectangle.
template <OxColorOp op>
class OxPen {
public:
    OxPen(OxBitmap& bitmap, OxColor color) : bitmap(bitmap), clip(bitmap.GetClipRectangle()), kernel{color} {}

    const OxRectangle& GetClip() const { return clip; }

    void Plot(int x, int y, int coverage) const
    {
        if (clip.Contains(x, y))
            PlotVisible(x, y, coverage);
    }
    void PlotVisible(int x, int y, int coverage) const { kernel.Plot(bitmap.GetRow(y)[x], coverage); }

    // At full coverage; nothing when the ends are in the wrong order.
    void Row(int x1, int x2, int y) const { Fill({x1, y, x2, y}); }
    void Column(int x, int y1, int y2) const { Fill({x, y1, x, y2}); }
    void Fill(const OxRectangle& rectangle) const
    {
        OxRectangle visible = rectangle.GetIntersection(clip);
        if (visible.x2 < visible.x1)
            return;
        for (int y = visible.y1; y <= visible.y2; y++)
            kernel.Fill(bitmap.GetRow(y) + visible.x1, visible.GetWidth(), 255);
    }

private:
    OxBitmap& bitmap;
    OxRectangle clip;
    OxCoverageKernel<op> kernel;
};

// Calls draw(pen) with the pen of the operation.
template <class Draw>
void OxWithPen(OxBitmap& bitmap, OxColor color, OxColorOp op, Draw&& draw)
{
    if (!bitmap.IsPaletted())
        OxWithColorOp(op, [&](auto constant) { draw(OxPen<constant()>(bitmap, color)); });
}
