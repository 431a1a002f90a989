#pragma once

#include "graphics/SysBitmap.h"
#include "graphics/Win32Region.h"
#include "platform/WindowSurface.h"

class OxBitmap;

struct OxDeviceContext {
    platform::WindowSurface* window = nullptr; // not owned; else a bitmap is drawn into
    OxList<OxSysBitmap> selected;              // the last one
    OxList<OxRectangle> clip{};
};

// Draws from the selected bitmap of one device context into that of another one, or into a window. Whatever
// can't be drawn throws.
class OxWin32DC : public OxGDIObject<OxDeviceContext> {
public:
    void CreateCompatibleWithDesktop(); // serves bitmaps
    void CreateCompatible(const OxWin32DC& other);
    void AttachToWindow(platform::WindowSurface* window);

    void SelectObject(const OxSysBitmap& bitmap);
    void RestoreObject(const OxSysBitmap& bitmap); // back to what its selection replaced
    void SelectClipRegion(const OxWin32Region& region);

    void BitBlt(int x, int y, int width, int height, const OxWin32DC& source, int sx, int sy);

    // Into bitmaps only.
    void StretchBlt(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from);
    // Sources with premultiplied pixels. X repeats to the right and stretches downwards, Y the other way.
    void AlphaBlend(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from, uint8_t alpha);
    void AlphaBlendRepeatX(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from,
                           uint8_t alpha);
    void AlphaBlendRepeatY(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from,
                           uint8_t alpha);
    void AlphaBlendRepeat(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from,
                          uint8_t alpha);

private:
    using StretchImage = void (OxBitmap::*)(const OxRectangle& to, const OxBitmap& source,
                                            const OxRectangle& from, uint8_t alpha, OxColorOp op);

    const OxSysBitmap& GetSelected() const;
    void Stretch(StretchImage stretch, const OxRectangle& to, const OxWin32DC& source,
                 const OxRectangle& from, uint8_t alpha, OxColorOp op);
    template <class DrawImage>
    void Draw(const OxWin32DC& source, DrawImage drawImage);
};
