/*
 * Turns bytes into an image and draws it, so that both the loader and the drawing code run on
 * them.
 */
#pragma once

#include "core/MemoryStream.h"
#include "graphics/AlphaMask.h"
#include "graphics/Bitmap.h"

// Loads an image from the bytes; what loads can be drawn.
template <class Image, class Load>
void LoadAndDraw(const uint8_t* data, size_t size, Load load)
{
    OxMemoryStream stream;
    stream.SetData(data, (int)size);
    Image image;
    try {
        load(image, stream);
    } catch (const OxException&) {
    }
    OxBitmap target(40, 30);
    OxRectangle place = target.GetBounds();
    // A failed load does not end the run: what it left is drawn too. Bitmaps under 20 pixels give
    // negative offsets, a width of 5 giving -15.
    if constexpr (std::is_same_v<Image, OxAlphaMask>)
        target.AlphaMaskBlt(place, image, 0, 0, OxColor(), OxColorOp::Alphablend);
    else if (!image.IsEmpty())
        target.BitBlt(place, image.GetTrueColor(), image.GetWidth() - 20, image.GetHeight() - 20, 255,
                      OxColorOp::Alphablend);
}
