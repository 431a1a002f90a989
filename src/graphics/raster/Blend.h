#pragma once

#include "graphics/Color.h"

// Rows of pixels, several at a time. All but the last keep the target's alpha.

// One colour with one weight.
void OxBlendColor(OxColor* to, int count, OxColor color, int weight);
// One colour through the coverage of each pixel, on several rows. Pixels of a glyph that have no coverage
// stay as they are; a few behind the row are read and written back, so that bitmaps and masks end with some
// that aren't used.
constexpr int OxMaskRowLength = 16;
constexpr int OxRowPadding = 8;
void OxBlendMask(OxColor* to, int rowLength, const uint8_t* coverage, int width, int height, OxColor color,
                 bool isGlyph);
// An image with its alpha.
void OxBlendImage(OxColor* to, const OxColor* from, int count, uint8_t opacity);
// An image whose colours are multiplied by its alpha already; what is transparent changes nothing.
void OxBlendPremultiplied(OxColor* to, const OxColor* from, int count, uint8_t opacity);
