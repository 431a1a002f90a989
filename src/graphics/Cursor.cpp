/*
 * Holds a cursor's image and derives two one-bit planes from it.
 */
#include "graphics/Cursor.h"

void OxCursor::Set(OxBitmap* newImage, int x, int y, int newMinAlpha)
{
    // The tags were made from the old image, so they go with it.
    Clear();
    image.Set(newImage);
    hotX = x;
    hotY = y;
    minAlpha = newMinAlpha;
}

void OxCursor::Clear()
{
    tags.Clear();
    image.Release();
}

// Needs an image. A light bit is set only where the visible bit is.
OxCursor::Planes OxCursor::GetPlanes() const
{
    Planes planes;
    int rowLength = (image->GetWidth() + 7) / 8;
    planes.visible.Resize(rowLength * image->GetHeight());
    planes.light.Resize(rowLength * image->GetHeight());
    for (int y = 0; y < image->GetHeight(); y++)
        for (int x = 0; x < image->GetWidth(); x++) {
            if (!IsVisible(x, y))
                continue;
            // Pixel 10 is in byte 1 of its row, as bit value 4.
            int index = y * rowLength + x / 8, bit = 1 << x % 8;
            planes.visible[index] |= (uint8_t)bit;
            if (image->GetRow(y)[x].IsLight())
                planes.light[index] |= (uint8_t)bit;
        }
    return planes;
}
