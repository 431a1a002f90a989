#pragma once

#include "graphics/AlphaMask.h"

struct FT_FaceRec_; // the font engine's face

// Description of a font file.
class OxFontDescriptor : public OxObject {
public:
    OxString GetName() const { return name; }     // "DejaVu Sans", "DejaVu Sans Mono Bold Oblique"
    OxString GetSource() const { return source; } // path, when there is a file
    bool IsBold() const { return isBold; }
    bool IsItalic() const { return isItalic; }

    bool ReadFile(const OxString& path);              // false when it is no font
    bool HasCharacter(char16_t code);                 // reads the file the first time
    int Compare(const OxFontDescriptor& other) const; // sorts by name, then plain styles first

protected:
    void SetFromFace(const FT_FaceRec_& face);

    OxString source, name;
    bool isBold = false, isItalic = false, isScalable = false;

private:
    void ReadCharacters();

    OxList<uint32_t> characters; // a bit each; empty until somebody asks
};

// One drawn character. Measures are pixels.
struct OxGlyph {
    char16_t code = 0;
    int advance = 0;
    int left = 0;      // the image's left edge, counted from the pen
    int topOffset = 0; // the image's top edge, counted from the top of a line
    OxAlphaMask mask;  // empty when there is nothing to draw
};

// A font file at one size. What it lacks of a style is made up by slanting and widening. Characters are
// drawn when they are first asked for, and kept.
class OxFont : public OxFontDescriptor {
public:
    OxFont() = default;
    OxFont(const OxFont&) = delete;
    ~OxFont() override { Close(); }

    void LoadFromFile(const OxString& path);
    void LoadFromMemory(const void* data, int size); // refers to the caller's bytes
    void LoadSystemFont(const OxString& name, bool bold, bool italic, bool acceptOtherStyle);
    void Close();

    // Load, then set the style, then the size.
    void SetStyle(bool bold, bool italic);
    void SetSize(double height, double width = 0); // 0: like the other one; negative: whole pixels

    int GetAscent() const { return ascent; }
    int GetDescent() const { return descent; }
    int GetLineHeight() const { return lineHeight; }
    int GetCharacterSpacing() const { return characterSpacing; } // added after every character
    void SetCharacterSpacing(int newSpacing) { characterSpacing = newSpacing; }

    const OxGlyph* GetGlyph(char16_t code) // never null; valid until the font changes
    {
        for (const OxGlyph* glyph : glyphs[code % Buckets])
            if (glyph->code == code)
                return glyph;
        return AddGlyph(code);
    }
    void ClearGlyphs();

    int GetTextWidth(const OxString& text);
    // How many characters of the first line fit.
    int MeasureText(const OxString& text, int width, int* usedWidth = nullptr);
    int FitText(const OxString& text, int width); // the same, up to a blank, which may hang over

    // Fonts of the system, searched once. Throws when there is none with that name and style.
    static const OxFontDescriptor& FindSystemFont(const OxString& name, bool bold, bool italic,
                                                  bool acceptOtherStyle);
    static const OxFontDescriptor* FindSystemFontWith(char16_t code); // null when none has the character

private:
    static constexpr int Buckets = 64;

    void Open(FT_FaceRec_* newFace, int error);
    const OxGlyph* AddGlyph(char16_t code);
    void RenderGlyph(OxGlyph& glyph);
    bool RenderFromOtherFont(OxGlyph& glyph);

    FT_FaceRec_* face = nullptr;
    bool isWidened = false, isSlanted = false;
    double givenHeight = 0, givenWidth = 0; // of SetSize
    OxOwnedPointer<OxFont> substitute;      // the last one that had what this one lacks
    int ascent = 0, descent = 0, lineHeight = 0, characterSpacing = 0;
    OxList<OxGlyph*> glyphs[Buckets]; // buckets, chosen by the lowest bits of the code
};
