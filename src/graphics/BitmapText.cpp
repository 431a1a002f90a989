/*
 * Draws text into a bitmap by letting a layout place the glyphs and drawing the mask of each in
 * the given colour.
 */
#include "graphics/Bitmap.h"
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
        // Offsets count from the top of the line: baseline 20, ascent 15 and offset 3 give 8.
        int y = baseline - font.GetAscent() + glyph.topOffset;
        AlphaMaskBlt({x, y, x + glyph.mask.GetWidth() - 1, y + glyph.mask.GetHeight() - 1}, glyph.mask, 0, 0,
                     color, op);
    });
}
