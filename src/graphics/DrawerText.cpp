/*
 * Draws text into a bitmap as coloured glyph masks. The drawer's method calls the bitmap's method
 * up to twice, for a shadow and then for the text over it; the bitmap has the text laid out in
 * lines and blits one mask for each glyph that has an image.
 */
#include "graphics/Bitmap.h"
#include "graphics/DrawerToOxBitmap.h"
#include "graphics/TextLayout.h"

void OxBitmap::AlignedTextOut(const OxRectangle& rectangle, const OxString& text, OxFont& font,
                              OxTextFlags flags, OxColor color, OxColorOp op)
{
    OxTextLayout layout({text, font});
    layout.Begin(rectangle, flags);
    layout.DrawLines([&](const OxTextSource::Element& element, int x, int, int, int baseline) {
        const OxGlyph& glyph = *element.glyph;
        if (glyph.mask.IsEmpty())
            return;
        x += glyph.left;
        // The ascent leads from the baseline up to the line's top, where topOffset starts:
        // baseline 20, ascent 12 and offset 3 give 11.
        int y = baseline - font.GetAscent() + glyph.topOffset;
        AlphaMaskBlt({x, y, x + glyph.mask.GetWidth() - 1, y + glyph.mask.GetHeight() - 1}, glyph.mask, 0, 0,
                     color, op);
    });
}

// Small text would only become blurred by a shadow.
void OxDrawerToOxBitmap::AlignedTextOut(OxFont& font, const OxRectangle& r, const OxString& text,
                                        OxTextFlags flags, OxColor color, OxColorOp op)
{
    constexpr int MaxHeightWithoutShadow = 10;
    // Fades with the text: alpha 127 and textShadowAlpha 128 give 128 * 128 >> 8 = 64.
    OxColor shadow = color.GetInverted().WithAlpha((color.alpha + 1) * textShadowAlpha >> 8);
    OxGuard([&] {
        if (shadow.alpha && font.GetLineHeight() > MaxHeightWithoutShadow)
            bitmap->AlignedTextOut({r.x1 + 1, r.y1 + 1, r.x2 + 1, r.y2 + 1}, text, font, flags, shadow, op);
        if (color.alpha)
            bitmap->AlignedTextOut(r, text, font, flags, color, op);
    });
}
