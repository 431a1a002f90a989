#pragma once

#include "graphics/Bitmap.h"
#include "graphics/raster/Kernels.h"

// Calls draw(kernel) with the one that lays the source over a bitmap.
template <class Draw>
void OxWithPixelKernel(const OxBitmap& source, uint8_t opacity, OxColorOp op, Draw&& draw)
{
    if (op == OxColorOp::Alphablend && source.IsPremultiplied())
        return draw(OxPremultipliedKernel{opacity});
    OxWithColorOp(op, [&](auto constant) { draw(OxPixelKernel<constant()>{opacity}); });
}
