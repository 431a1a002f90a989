/*
 * Turns the operations of OxDrawer into calls on one target bitmap. The clip rectangle and the
 * pens are kept by that bitmap and not here, so drawers with the same target share them. Questions
 * about style and AlignedStretchBlt are not overridden and stay with the base class.
 */
#pragma once

#include "graphics/Drawer.h"

// Draws into a bitmap. A bare one has no style: only drawers for a control answer its questions.
class OxDrawerToOxBitmap : public OxDrawer {
public:
    // The target may be missing at first, but the drawing methods use the pointer without a test,
    // so SetTarget has to come before them.
    explicit OxDrawerToOxBitmap(OxBitmap* bitmap = nullptr) : bitmap(bitmap) {}

    OxBitmap* GetTarget() const { return bitmap; }
    // Nothing is carried over from the old target: the new one brings its own clip rectangle and
    // pens.
    void SetTarget(OxBitmap* newBitmap) { bitmap = newBitmap; } // before anything is drawn

    // Buffers for windows. After writing to the pixels of an image that was drawn before: UpdateBitmap.
    static void CreateBitmap(OxBitmap& bitmap, int width, int height);
    static void UpdateBitmap(OxBitmap& bitmap);
    // Calling it is optional for drawing, as GetSource asks for the copy too.
    static bool PrepareBitmap(const OxBitmap& bitmap); // false: it can't be drawn

    int GetWidth() override;
    int GetHeight() override;
    OxRectangle GetClipRectangle() override;
    // Stays in force on the bitmap after this drawer has gone; OxClipRestorer puts the former one
    // back.
    void SetClipRectangle(const OxRectangle& rectangle) override;
    void PatBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from, uint8_t alpha,
                OxColorOp op) override;
    void BitBlt(const OxRectangle& to, const OxBitmap& source, int sx, int sy, uint8_t alpha,
                OxColorOp op) override;
    void AlphaMaskBlt(const OxRectangle& to, const OxAlphaMask& mask, int sx, int sy, OxColor color,
                      OxColorOp op) override;
    void StretchBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from, uint8_t alpha,
                    OxColorOp op) override;
    void StretchBltH(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from, uint8_t alpha,
                     OxColorOp op) override;
    void StretchBltV(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from, uint8_t alpha,
                     OxColorOp op) override;
    void AlignedTextOut(OxFont& font, const OxRectangle& rectangle, const OxString& text, OxTextFlags flags,
                        OxColor color, OxColorOp op) override;
    void MoveTo(const Point& point) override;
    void LineTo(const Point& point, OxColor color, OxColorOp op) override;
    void MoveTo(const SmoothPoint& point) override;
    void LineTo(const SmoothPoint& point, OxColor color, OxColorOp op) override;
    void Rectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op) override;
    // May turn blending into copying when the colour is opaque.
    void FillRectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op) override;
    void FillRectangleGradient(const OxRectangle& rectangle, OxColor first, OxColor second,
                               OxGradientDirection direction, OxColorOp op) override;
    void RoundRectangle(const OxRectangle& rectangle, int radius, OxColor color, OxColorOp op) override;
    void FillRoundRectangle(const OxRectangle& rectangle, int radius, OxColor color, OxColorOp op) override;
    void Circle(int x, int y, int radius, OxColor color, OxColorOp op) override;
    void FillCircle(int x, int y, int radius, OxColor color, OxColorOp op) override;
    void PolyLine(const OxList<Point>& points, OxColor color, OxColorOp op) override;
    void FillPolygon(const OxList<Point>& points, OxColor color, OxColorOp op) override;
    // Gives a default colour outside the clip rectangle, even where the bitmap has a pixel.
    OxColor GetPixel(const Point& point) override;
    void SetPixel(const Point& point, OxColor color) override;

protected:
    // Protected because OxDrawerUsingStyle sets it in its constructor, from the style, when the
    // control has a text shadow.
    uint8_t textShadowAlpha = 0; // 0: text has no shadow

private:
    // Every method that draws an OxBitmap passes it through here first.
    const OxBitmap& GetSource(const OxBitmap& source, OxColorOp op) const;

    // Has to outlive its use by the drawer, which neither copies nor deletes the bitmap.
    OxBitmap* bitmap; // not owned
};
