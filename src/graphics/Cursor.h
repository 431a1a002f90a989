#pragma once

#include "core/TagTable.h"
#include "graphics/Bitmap.h"

// Mouse cursor of a style. The window system keeps what it makes of it in the tags.
class OxCursor : public OxObject {
public:
    // A picture in two colours, as every screen can show it: one bit a pixel, the lowest first, rows of whole
    // bytes.
    struct Planes {
        OxList<uint8_t> visible, light;
    };

    void Set(OxBitmap* newImage, int x, int y, int newMinAlpha); // takes the image
    void Clear();

    const OxBitmap* GetImage() const { return image.Get(); } // null when there is none
    int GetHotX() const { return hotX; }
    int GetHotY() const { return hotY; }
    bool IsVisible(int x, int y) const { return image->GetRow(y)[x].alpha >= minAlpha; }
    Planes GetPlanes() const;
    OxTagTable& GetTags() { return tags; }

private:
    OxOwnedPointer<OxBitmap> image; // 32-bit
    int hotX = 0, hotY = 0;
    int minAlpha = 0; // below it a pixel is transparent
    OxTagTable tags;
};
