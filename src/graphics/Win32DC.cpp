/*
 * Copies and blends pixels between device contexts, each of which serves either bitmaps or a
 * window. Drawing into a bitmap goes through Draw, which repeats the operation for each rectangle
 * of the clip region. Only BitBlt can draw into a window: it cuts out the visible parts itself and
 * hands their pixels over. A context has to be created or attached before anything is selected,
 * and a source needs a selected bitmap. Copies of a context share its selection and clip region.
 */
#include "graphics/Win32DC.h"

#include "core/Format.h"
#include "graphics/Bitmap.h"

#include <climits>

namespace {
// The clip region of a new context. Without a rectangle in that list the drawing loops wouldn't
// run at all.
constexpr OxRectangle Everything{INT_MIN, INT_MIN, INT_MAX, INT_MAX};

[[noreturn]] void ThrowDrawingError()
{
    OxThrow(OxException::Drawing, "GDI operation error.");
}

void RequireObject(const OxSysBitmap& bitmap)
{
    if (!bitmap)
        OxThrow(OxException::General, "Not initialized GDI object specified to select.");
}
} // namespace

void OxWin32DC::CreateCompatibleWithDesktop()
{
    // A new record replaces the old one, so copies made before keep their own state.
    record = std::make_shared<OxDeviceContext>();
    record->clip.Add(Everything);
}

void OxWin32DC::CreateCompatible(const OxWin32DC& other)
{
    if (!other)
        OxThrow(OxException::General, "Could not close a device context.");
    // The other context is only checked; nothing is taken over from it.
    CreateCompatibleWithDesktop();
}

void OxWin32DC::AttachToWindow(platform::WindowSurface* window)
{
    if (!window)
        OxThrow(OxException::General, "Could create device context for a window.");
    CreateCompatibleWithDesktop();
    record->window = window;
}

void OxWin32DC::SelectObject(const OxSysBitmap& bitmap)
{
    RequireObject(bitmap);
    // A window takes no bitmap, so GetSelected throws for it, and with it all drawing that needs a
    // bitmap as its target.
    if (!record || record->window)
        ThrowDrawingError();
    // Selections form a stack. The entry shares the bitmap's record and so keeps its pixels alive
    // while it is selected.
    record->selected.Add(bitmap);
}

void OxWin32DC::RestoreObject(const OxSysBitmap& bitmap)
{
    RequireObject(bitmap);
    // Only the latest selection can be undone. After selecting A and then B, restoring A changes
    // nothing, while restoring B makes A current again.
    if (record && !record->selected.IsEmpty() && record->selected.GetLast().IsSame(bitmap))
        record->selected.RemoveAt(record->selected.GetCount() - 1);
}

void OxWin32DC::SelectClipRegion(const OxWin32Region& region)
{
    if (!region)
        OxThrow(OxException::General, "Not initialized clipping region specified to select.");
    if (!record)
        ThrowDrawingError();
    // Replaces the former region instead of narrowing it.
    record->clip = region.GetRectangles();
}

const OxSysBitmap& OxWin32DC::GetSelected() const
{
    if (!record || record->selected.IsEmpty())
        ThrowDrawingError();
    return record->selected.GetLast();
}

// Calls drawImage(target, image) for every rectangle of the clip region.
template <class DrawImage>
void OxWin32DC::Draw(const OxWin32DC& source, DrawImage drawImage)
{
    OxBitmap target(GetSelected());
    OxBitmap image(source.GetSelected(), true);
    // The clip rectangle is set anew each time, so an operation can be given its whole target and
    // still draws just the part inside this area.
    for (const OxRectangle& area : record->clip) {
        target.SetClipRectangle(area);
        drawImage(target, image);
    }
}

void OxWin32DC::BitBlt(int x, int y, int width, int height, const OxWin32DC& source, int sx, int sy)
{
    OxRectangle to{x, y, x + width - 1, y + height - 1};
    // Without a record this way is taken too, and GetSelected throws there.
    if (!record || !record->window)
        return Draw(source,
                    [&](OxBitmap& target, const OxBitmap& image) { target.CopyRows(to, image, sx, sy); });

    const OxSysBitmap& image = source.GetSelected();
    // With x = 100 and sx = 30 the image's left edge falls on 70, and an image 50 wide covers 70
    // to 119.
    int left = x - sx, top = y - sy; // where the image's corner falls
    // Keeps the pointer below within the image, even if the caller asks for more than it has.
    to = to.GetIntersection({left, top, left + image.GetWidth() - 1, top + image.GetHeight() - 1});
    for (const OxRectangle& area : record->clip) {
        OxRectangle part = to.GetIntersection(area);
        if (part.IsEmpty())
            continue;
        // First pixel of the part: down by its distance from top, right by that from left. With
        // left at 70, a part that begins at 105 starts in column 35. The cast comes before the
        // multiplication, so that is done in the width of a pointer.
        const OxColor* pixels =
            image.GetPixels() + (ptrdiff_t)(part.y1 - top) * image.GetWidth() + part.x1 - left;
        // Rows of the part lie a whole image width apart in memory, however narrow the part is.
        if (!record->window->PutPixels(part.x1, part.y1, part.GetWidth(), part.GetHeight(), pixels,
                                       image.GetWidth()))
            ThrowDrawingError();
    }
}

void OxWin32DC::Stretch(StretchImage stretch, const OxRectangle& to, const OxWin32DC& source,
                        const OxRectangle& from, uint8_t alpha, OxColorOp op)
{
    // The methods passed in share one signature, so the ways to stretch differ only in the
    // pointer, the alpha and the operation.
    Draw(source,
         [&](OxBitmap& target, const OxBitmap& image) { (target.*stretch)(to, image, from, alpha, op); });
}

void OxWin32DC::StretchBlt(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from)
{
    Stretch(&OxBitmap::StretchBlt, to, source, from, 255, OxColorOp::Copy);
}

void OxWin32DC::AlphaBlend(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from,
                           uint8_t alpha)
{
    Stretch(&OxBitmap::StretchBlt, to, source, from, alpha, OxColorOp::Alphablend);
}

void OxWin32DC::AlphaBlendRepeatX(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from,
                                  uint8_t alpha)
{
    // The letter in StretchBltV names the direction that is stretched, the X here the one that
    // repeats.
    Stretch(&OxBitmap::StretchBltV, to, source, from, alpha, OxColorOp::Alphablend);
}

void OxWin32DC::AlphaBlendRepeatY(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from,
                                  uint8_t alpha)
{
    Stretch(&OxBitmap::StretchBltH, to, source, from, alpha, OxColorOp::Alphablend);
}

void OxWin32DC::AlphaBlendRepeat(const OxRectangle& to, const OxWin32DC& source, const OxRectangle& from,
                                 uint8_t alpha)
{
    Draw(source, [&](OxBitmap& target, const OxBitmap& image) {
        // The pattern is anchored at the corner of the whole target, not of the clip rectangle, so
        // its pieces fit together across the areas.
        target.PatBlt(to, image, from, alpha, to.x1, to.y1, OxColorOp::Alphablend);
    });
}
