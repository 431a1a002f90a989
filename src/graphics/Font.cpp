/*
 * Reads font files with FreeType and turns characters into grey masks with their measures. Once a
 * font is loaded and sized, GetGlyph has each character rendered at its first use and kept in a
 * bucket, and the measuring methods add up the kept advances. A character that the font lacks is
 * drawn by a substitute of the same size from the system's fonts. A change of style or size drops
 * the kept glyphs and the substitute.
 */
#include "graphics/Font.h"

#include "core/ByteBuffer.h"
#include "core/Format.h"
#include "core/Rounding.h"

#include <cmath>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_BITMAP_H

namespace {
FT_Library library = nullptr;

// Made at the first use, so fonts that are static objects don't depend on the order in which files
// are initialised.
FT_Library GetLibrary()
{
    if (!library)
        FT_Init_FreeType(&library);
    return library;
}

// Comes after every font: with a priority, it is called when all static objects have gone, also the host's.
[[gnu::destructor(101)]] void EndLibrary()
{
    if (library)
        FT_Done_FreeType(library);
}

// 1.0 in FreeType's 16.16 fixed point numbers.
constexpr FT_Fixed One = 1 << 16;

// Index 0 takes the first face when the file is a collection. On success the caller has to close
// the face or hand it to Open.
FT_Error OpenFile(const OxString& path, FT_Face& face)
{
    return FT_New_Face(GetLibrary(), path.ToUTF8().GetChars(), 0, &face);
}

void CopyImage(const FT_Bitmap& image, OxAlphaMask& mask)
{
    mask.SetSize((int)image.width, (int)image.rows);
    // Stretches the grey levels to 0..255: with 256 levels values stay as they are, with 2 levels
    // a 1 becomes 255. The max keeps the divisor from being zero.
    int brightest = std::max(image.num_grays - 1, 1);
    for (int y = 0; y < mask.GetHeight(); y++)
        for (int x = 0; x < mask.GetWidth(); x++)
            mask.SetValue(x, y, (uint8_t)(image.buffer[y * image.pitch + x] * 255 / brightest));
    mask.SetGlyph(true);
}

// Fonts made of pixels have images of their own kinds.
void ConvertImage(const FT_Bitmap& image, OxAlphaMask& mask)
{
    FT_Bitmap grey;
    // FT_Bitmap_Convert needs an initialised target, and FT_Bitmap_Done has to run even when the
    // conversion fails.
    FT_Bitmap_Init(&grey);
    if (FT_Bitmap_Convert(GetLibrary(), &image, &grey, 1) == 0)
        CopyImage(grey, mask);
    FT_Bitmap_Done(GetLibrary(), &grey);
}
} // namespace

bool OxFontDescriptor::ReadFile(const OxString& path)
{
    FT_Face face = nullptr;
    if (OpenFile(path, face) != 0)
        return false;
    source = path;
    SetFromFace(*face);
    FT_Done_Face(face);
    return true;
}

bool OxFontDescriptor::HasCharacter(char16_t code)
{
    if (isScalable && characters.IsEmpty())
        ReadCharacters();
    // One bit for each code: 'A' is 65, so word 2, bit 1. Fonts that can't be scaled are said to
    // have no characters.
    return isScalable && (characters[code / 32] >> code % 32 & 1);
}

void OxFontDescriptor::ReadCharacters()
{
    constexpr FT_ULong End = 0x10000;
    // Sized before the file is opened, so that after a failure the list isn't empty and
    // HasCharacter doesn't try the file again.
    characters.Resize(End / 32);
    FT_Face face = nullptr;
    if (OpenFile(source, face) != 0)
        return;
    FT_UInt glyph = 0;
    // Codes come in rising order and glyph 0 marks the end, so the loop can stop at the first code
    // beyond 16 bits.
    for (FT_ULong code = FT_Get_First_Char(face, &glyph); glyph && code < End;
         code = FT_Get_Next_Char(face, code, &glyph))
        characters[int(code / 32)] |= 1u << code % 32;
    FT_Done_Face(face);
}

void OxFontDescriptor::SetFromFace(const FT_FaceRec_& face)
{
    name = OxString::FromChars(face.family_name ? face.family_name : "");
    OxString style = OxString::FromChars(face.style_name ? face.style_name : "");
    bool isUsual = style.IsEmpty() || style.EqualsNoCase("regular") || style.EqualsNoCase("italic") ||
                   style.EqualsNoCase("bold");
    // The usual styles are left to the flags, so that the faces of a family share one name;
    // others, such as "Condensed", become part of it.
    if (!isUsual)
        name += " " + style;
    isItalic = face.style_flags & FT_STYLE_FLAG_ITALIC;
    isBold = face.style_flags & FT_STYLE_FLAG_BOLD;
    isScalable = FT_IS_SCALABLE(&face);
}

int OxFontDescriptor::Compare(const OxFontDescriptor& other) const
{
    int order = name.CompareNoCase(other.name);
    // Plain counts 0, bold or italic 1, both 2. Bold and italic alone therefore compare as equal.
    return order ? order : isBold + isItalic - other.isBold - other.isItalic;
}

void OxFont::LoadFromFile(const OxString& path)
{
    Close();
    FT_Face newFace = nullptr;
    int error = OpenFile(path, newFace);
    Open(newFace, error);
    // Set last, since Close empties it and Open may throw; a font that failed to load has no
    // source.
    source = path;
}

// FreeType reads from these bytes as long as the face is open, so they must stay until Close.
void OxFont::LoadFromMemory(const void* data, int size)
{
    Close();
    FT_Face newFace = nullptr;
    int error = FT_New_Memory_Face(GetLibrary(), (const FT_Byte*)data, size, 0, &newFace);
    Open(newFace, error);
}

// Takes over the face. On an error it throws with face still null, because both loaders call Close
// first.
void OxFont::Open(FT_Face newFace, int error)
{
    if (error)
        OxThrowInvalidFile(error == FT_Err_Unknown_File_Format ? "Unknown font file format."
                                                               : "Invalid font file format.");
    face = newFace;
    SetFromFace(*face);
}

void OxFont::Close()
{
    ClearGlyphs();
    if (face)
        FT_Done_Face(face);
    face = nullptr;
    source = OxString();
    isWidened = isSlanted = false;
    ascent = descent = lineHeight = 0;
}

void OxFont::SetStyle(bool bold, bool italic)
{
    ClearGlyphs();
    if (!face)
        return;
    // Must come before isBold and isItalic are updated, or the missing style would look as if the
    // file had it.
    isWidened |= bold && !isBold;
    isSlanted |= italic && !isItalic;
    isBold |= bold;
    isItalic |= italic;
    // Widening makes x 1.25 times as large; slanting moves a point to the right by a quarter of
    // its height above the baseline, 2 pixels at height 8.
    FT_Matrix matrix{isWidened ? One * 5 / 4 : One, isSlanted ? One / 4 : 0, 0, One};
    FT_Set_Transform(face, &matrix, nullptr);
}

void OxFont::SetSize(double height, double width)
{
    ClearGlyphs();
    // Sizes go in as 1/64 points, 12.5 as 800, or as whole pixels, -16 as 16. In the pixel branch
    // a positive size becomes 0, which means like the other one.
    auto scale = [](double size, int factor) { return std::max(OxSaturate<int>(size * factor), 0); };
    // Stays in place without a face, so the test below throws before it reaches face->size.
    int error = FT_Err_Invalid_Face_Handle;
    if (face && height >= 0 && width >= 0)
        error = FT_Set_Char_Size(face, scale(width, 64), scale(height, 64), 0, 0);
    else if (face)
        error = FT_Set_Pixel_Sizes(face, scale(width, -1), scale(height, -1));
    if (error || face->size->metrics.height <= 0)
        OxThrow(OxException::General, "Unable to accept required font size.");
    givenHeight = height;
    givenWidth = width;
    const FT_Size_Metrics& metrics = face->size->metrics;
    ascent = (int)(metrics.ascender / 64);
    descent = (int)-(metrics.descender / 64);
    // At least ascent and descent together: a height of 15 with 13 and 3 becomes 16.
    lineHeight = std::max((int)(metrics.height / 64), ascent + descent);
}

// The code is set before rendering because RenderGlyph reads it. The pointer owns the glyph until
// it is in its bucket, so nothing leaks if a step before throws.
const OxGlyph* OxFont::AddGlyph(char16_t code)
{
    OxOwnedPointer<OxGlyph> glyph(new OxGlyph);
    glyph->code = code;
    RenderGlyph(*glyph);
    glyphs[code % Buckets].Add(glyph.Get());
    return glyph.Detach();
}

void OxFont::ClearGlyphs()
{
    for (OxList<OxGlyph*>& bucket : glyphs)
        bucket.Clear();
    // The substitute was made for the old size, so it has to go with the glyphs.
    substitute.Release();
}

// Names that users give may be in any script.
bool OxFont::RenderFromOtherFont(OxGlyph& glyph)
{
    const OxFontDescriptor* found = FindSystemFontWith(glyph.code);
    if (!found)
        return false;
    // The last substitute is used again while the same file serves. A new one replaces it only
    // after loading and sizing succeeded.
    if (!substitute || substitute->source != found->GetSource()) {
        OxOwnedPointer<OxFont> other(new OxFont);
        other->LoadFromFile(found->GetSource());
        other->SetSize(givenHeight, givenWidth);
        substitute.Set(other.Detach());
    }
    substitute->RenderGlyph(glyph);
    // Moves the glyph to this font's baseline: ascent 14, substitute's ascent 12 and an image top
    // of 10 give 2 + 2 = 4, which is 14 - 10.
    glyph.topOffset += ascent - substitute->ascent;
    return true;
}

void OxFont::RenderGlyph(OxGlyph& glyph)
{
    // ASCII never leads to a search. If no other font can help, the font's own sign for a missing
    // character is drawn.
    bool isForeign = face && glyph.code > 0x7F && !FT_Get_Char_Index(face, glyph.code);
    if (isForeign && OxGuard(false, [&] { return RenderFromOtherFont(glyph); }))
        return;
    // A failure leaves an empty mask and advance 0; AddGlyph keeps that too, so it isn't tried
    // again.
    if (!face || FT_Load_Char(face, glyph.code, FT_LOAD_RENDER | FT_LOAD_FORCE_AUTOHINT) != 0)
        return;
    const FT_GlyphSlotRec& slot = *face->glyph;
    (slot.bitmap.pixel_mode == FT_PIXEL_MODE_GRAY ? CopyImage : ConvertImage)(slot.bitmap, glyph.mask);
    glyph.advance = (int)(slot.advance.x / 64);
    // The unrounded advance goes up unless it is at most a tenth above a whole pixel: 3.3 becomes
    // 4, 3.05 stays 3.
    if (glyph.code == ' ') // rounded down, words would run together in small text
        glyph.advance = std::max(glyph.advance, (int)std::ceil(slot.linearHoriAdvance / 65536.0 - 0.1));
    glyph.left = slot.bitmap_left;
    glyph.topOffset = ascent - slot.bitmap_top;
}

int OxFont::GetTextWidth(const OxString& text)
{
    int width = 0;
    for (int i = 0; i < text.GetLength(); i++)
        width += GetGlyph(text[i])->advance + characterSpacing;
    return width;
}

// Stops before a line feed or the first character that is too wide. Other control characters
// except tabs count in the index but take no width.
int OxFont::MeasureText(const OxString& text, int width, int* usedWidth)
{
    int used = 0, index = 0;
    for (; index < text.GetLength() && text[index] != '\n'; index++) {
        if (text[index] < ' ' && text[index] != '\t')
            continue;
        int advance = GetGlyph(text[index])->advance + characterSpacing;
        if (used + advance > width)
            break;
        used += advance;
    }
    if (usedWidth)
        *usedWidth = used;
    return index;
}

int OxFont::FitText(const OxString& text, int width)
{
    int fitting = MeasureText(text, width);
    if (fitting == text.GetLength())
        return fitting;
    // The blank or line feed at the break belongs to this line, so the next one starts after it.
    if (text[fitting] <= ' ')
        return fitting + 1;
    int end = fitting;
    while (end > 0 && text[end - 1] > ' ')
        end--;
    // With "one two" and room for five characters, end goes back to 4, after the blank. A word
    // without a blank before it is cut, and the result is 0 when not even one character fits.
    return end ? end : fitting;
}
