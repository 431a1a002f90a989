#pragma once

#include "core/List.h"
#include "core/Vector2D.h"
#include "graphics/BaseBitmap.h"
#include "graphics/Color.h"
#include "graphics/SysBitmap.h"
#include "graphics/TextFlags.h"

class OxAlphaMask;
class OxFont;
class OxResourceEntry;
class OxStream;

// Image that everything is drawn into: 32-bit pixels, or 8-bit ones with a palette of 256 colours.
// Rows run from the top down without gaps. Only 32-bit bitmaps can be drawn into.
//
// Bitmaps with direct access are buffers for a window: images with Alphablend are laid over them with
// premultiplied pixels, which leaves what shines through exactly as it was.
//
// `op` says how what is drawn is combined with what lies below it. None draws nothing.
class OxBitmap : public OxBaseBitmap {
public:
    OxBitmap() = default;
    OxBitmap(int width, int height, bool directAccess = false)
    {
        CreateSystemBitmap(width, height, directAccess);
    }
    explicit OxBitmap(const OxSysBitmap& memory, bool isPremultiplied = false); // draws into its pixels
    OxBitmap(const OxBitmap& other) { Assign(other); }
    OxBitmap& operator=(const OxBitmap& other)
    {
        Assign(other);
        return *this;
    }

    // Storage. New pixels are transparent black; those of a bitmap that has the size already stay.
    void CreateSystemBitmap(int width, int height, bool directAccess = false);
    void CreatePalettedSystemBitmap(int width, int height, const OxColor* palette);
    bool LoadFromSystemBitmap(OxSysBitmap source); // copies; one without any opacity becomes opaque
    void Assign(const OxBitmap& other);
    void TakeOver(OxBitmap& other); // leaves the other one empty
    void Free();
    void Resize(int width, int height); // scales the image
    void ScaleFrom(const OxBitmap& source, int width, int height);

    // Image files. The streams must know their size: images that their data can't hold are refused.
    void LoadPNG(OxStream& stream) { ReadPNG(stream, INT32_MAX); } // grey and palette images become paletted
    void SavePNG(OxStream& stream) const;
    void LoadFromFile(const OxString& path, int largest); // PNG, up to so many pixels wide and high
    void SaveToFile(const OxString& path) const;
    void LoadTGA(OxStream& stream, bool newDirectAccess = false);
    void LoadTGAFromResource(OxResourceEntry& entry, bool newDirectAccess = false);

    bool IsPaletted() const { return indices != nullptr; }
    bool HasDirectAccess() const { return directAccess; }
    const OxSysBitmap& GetSystemBitmap() const { return memory; } // 32-bit bitmaps; shares the pixels
    OxColor* GetPixels() { return colors; }
    const OxColor* GetPixels() const { return colors; }
    OxColor* GetRow(int y) { return colors + (ptrdiff_t)y * GetWidth(); }
    const OxColor* GetRow(int y) const { return colors + (ptrdiff_t)y * GetWidth(); }
    OxColor* GetPalette() { return colors; } // paletted bitmaps
    const OxColor* GetPalette() const { return colors; }
    uint8_t* GetIndices() { return indices; }
    const uint8_t* GetIndices() const { return indices; }

    // Copies kept for drawing this bitmap into others. Whoever changes its pixels must release them.
    const OxBitmap& GetTrueColor() const; // itself when it has 32-bit pixels
    const OxBitmap& CreatePremultipliedCopy() const;
    void ReleasePremultipliedCopy();
    bool IsPremultiplied() const { return premultiplied; }

    // The whole image; a paletted one changes its palette.
    void Fill(OxColor color);
    void SetAlpha(uint8_t alpha);
    void ExtractAlphaMask(OxAlphaMask& mask) const;
    void FlipVertical();
    void InvertColors();
    void Blur(float amount); // 0 to 1; 32-bit only
    // Inside the clip rectangle, 32-bit only; 255 and 0 change nothing
    void ChangeContrastBrightness(int contrast, int brightness);
    void ChangeSaturation(int offset, float factor);
    void Colorize(OxColor color);
    void ColorizeWithSaturation(OxColor color);

    // Images. `alpha` is the opacity; parts outside the source aren't drawn.
    void BitBlt(const OxRectangle& to, const OxBitmap& source, int sx, int sy, uint8_t alpha, OxColorOp op);
    void CopyRows(const OxRectangle& to, const OxBitmap& source, int sx, int sy);
    void CopyWithAlpha(const OxRectangle& to, const OxBitmap& source, int sx, int sy, uint8_t alpha);
    void PatBlt(const OxRectangle& to, const OxBitmap& pattern, const OxRectangle& tile, uint8_t alpha,
                int originX, int originY, OxColorOp op); // a tile's corner falls on the origin
    void AlphaMaskBlt(const OxRectangle& to, const OxAlphaMask& mask, int sx, int sy, OxColor color,
                      OxColorOp op, bool inverted = false);
    void AlignedTextOut(const OxRectangle& rectangle, const OxString& text, OxFont& font, OxTextFlags flags,
                        OxColor color, OxColorOp op);
    // The corners of `from` fall on the corners of `to`. H and V stretch one way and repeat the other way.
    void StretchBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from, uint8_t alpha,
                    OxColorOp op);
    void StretchBltH(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from, uint8_t alpha,
                     OxColorOp op);
    void StretchBltV(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from, uint8_t alpha,
                     OxColorOp op);
    // All three with edges between pixels, for images that scroll or zoom by parts of one. What is repeated
    // has whole pixels.
    enum class Stretched { BothWays, Horizontally, Vertically };
    void StretchBltSmooth(const OxRectangle& to, const OxBitmap& source, const OxSmoothRectangle& from,
                          Stretched direction, uint8_t alpha, OxColorOp op);
    OxColor SampleBilinear(float x, float y) const;

    // Lines. The LineTo family draws from the pen to the point and moves the pen there.
    void MoveTo(OxVector2DT<int> point) { pen = point; }
    void MoveTo(OxVector2DT<double> point) { smoothPen = point; }
    void LineTo(OxVector2DT<int> point, OxColor color, OxColorOp op);
    void LineToSmooth(OxVector2DT<double> point, OxColor color, OxColorOp op);
    void LineToSmoothAlpha(OxVector2DT<int> point, OxColor color, uint8_t alpha);
    void PolyLine(const OxList<OxVector2DT<int>>& points, OxColor color, OxColorOp op);
    void Line(int x1, int y1, int x2, int y2, OxColor color, OxColorOp op);
    void LineSmooth(double x1, double y1, double x2, double y2, OxColor color, OxColorOp op);
    void LineSmoothAlpha(int x1, int y1, int x2, int y2, OxColor color, uint8_t alpha); // overwrites
    void DrawDottedLine(int x1, int y1, int x2, int y2, OxColor even, OxColor odd);
    void HorizontalLine(int x1, int y, int x2, OxColor color, OxColorOp op);
    void VerticalLine(int x, int y1, int y2, OxColor color, OxColorOp op);
    void HorizontalLineModulate(int x1, int x2, int y, OxColor color); // takes the colour's alpha as well
    void VerticalLineModulate(int x, int y1, int y2, OxColor color);

    // Shapes
    void Rectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op);
    void FillRectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op);
    void FillRectangleSolid(const OxRectangle& rectangle, OxColor color); // overwrites
    void RoundRectangle(const OxRectangle& rectangle, int radius, OxColor color, OxColorOp op);
    void FillRoundRectangle(const OxRectangle& rectangle, int radius, OxColor color, OxColorOp op);
    void Circle(OxVector2DT<int> center, int radius, OxColor color, OxColorOp op);
    void FillCircle(OxVector2DT<int> center, int radius, OxColor color, OxColorOp op);
    void FillPolygon(const OxList<OxVector2DT<int>>& points, OxColor color, OxColorOp op);

private:
    void Allocate(int width, int height, bool paletted, bool directAccess);
    void ReadPNG(OxStream& stream, int largest);
    template <class Change>
    void ForEachColor(Change change);
    void FillModulate(const OxRectangle& rectangle, OxColor color);
    // Cuts the target to what is visible and moves the source's start along; false when nothing is left.
    bool ClipBlit(OxRectangle& to, const OxBaseBitmap& source, int& sx, int& sy) const;

    OxSysBitmap memory;
    OxColor* colors = nullptr;  // the pixels, or the palette
    uint8_t* indices = nullptr; // lie behind the palette
    bool directAccess = false;
    bool premultiplied = false;
    mutable OxOwnedPointer<OxBitmap> trueColorCopy;
    mutable OxOwnedPointer<OxBitmap> premultipliedCopy;
    OxVector2DT<int> pen;
    OxVector2DT<double> smoothPen;
};
