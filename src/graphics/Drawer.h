#pragma once

#include "core/List.h"
#include "core/Rectangle.h"
#include "core/Vector2D.h"
#include "graphics/Color.h"
#include "graphics/TextFlags.h"

class OxAlphaMask;
class OxBitmap;
class OxFont;

// Where the first colour of a gradient runs to the second one.
enum class OxGradientDirection { ToRight = 1, Down = 2 };

// Where an image stands in its rectangle; in the middle without flags.
struct OxStretchFlags : OxEnumType<OxStretchFlags> {
    using OxEnumType::OxEnumType;
    enum Value : uint8_t {
        Center = 0,
        Left = 1,
        Right = 2,
        FillWidth = 4,
        Top = 8,
        Bottom = 16,
        FillHeight = 32
    };
    friend constexpr Value operator|(Value a, Value b) { return Value(int(a) | int(b)); }
};

// What every control, graph and style paints through. The class itself is a sub-drawer: it moves
// everything by its origin and hands it to its parent. Both corners belong to a rectangle.
class OxDrawer : public OxObject {
public:
    using Point = OxVector2DT<int>;
    using SmoothPoint = OxVector2DT<double>;

    OxDrawer() = default;
    OxDrawer(OxDrawer* parent, int originX, int originY, int width = 0, int height = 0)
        : parent(parent), originX(originX), originY(originY), width(width), height(height)
    {
    }

    virtual int GetWidth();
    virtual int GetHeight();

    // The style, for the control that is painted.
    virtual OxBitmap* GetIcon(OxStdIcon id);
    virtual OxBitmap* GetBitmap(OxStdBitmap id);
    virtual OxFont* GetFont(OxStdFont id);
    virtual OxColor GetColor(OxStdColor id);
    virtual int GetMetric(OxStdMetric index);
    virtual int GetStateMetric(); // opacity for the control's state
    virtual int ScaleX(int size);
    virtual int ScaleY(int size);
    virtual int GetState(); // bit 0: enabled
    virtual void SetState(int state);

    virtual OxRectangle GetClipRectangle();
    virtual void SetClipRectangle(const OxRectangle& rectangle);

    // Images, with their opacity. PatBlt repeats; H and V stretch one way and repeat the other way.
    virtual void PatBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from, uint8_t alpha,
                        OxColorOp op);
    virtual void BitBlt(const OxRectangle& to, const OxBitmap& source, int sx, int sy, uint8_t alpha,
                        OxColorOp op);
    virtual void AlphaMaskBlt(const OxRectangle& to, const OxAlphaMask& mask, int sx, int sy, OxColor color,
                              OxColorOp op);
    virtual void StretchBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                            uint8_t alpha, OxColorOp op);
    virtual void StretchBltH(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                             uint8_t alpha, OxColorOp op);
    virtual void StretchBltV(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                             uint8_t alpha, OxColorOp op);
    // Never enlarges, and keeps the proportions unless the flags say to fill.
    virtual void AlignedStretchBlt(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                                   OxStretchFlags alignment, uint8_t alpha, OxColorOp op);

    virtual void AlignedTextOut(OxFont& font, const OxRectangle& rectangle, const OxString& text,
                                OxTextFlags flags, OxColor color, OxColorOp op);

    // Lines. Whole and smooth points have a pen each.
    virtual void MoveTo(const Point& point);
    virtual void LineTo(const Point& point, OxColor color, OxColorOp op);
    virtual void MoveTo(const SmoothPoint& point);
    virtual void LineTo(const SmoothPoint& point, OxColor color, OxColorOp op);

    virtual void Rectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op);
    virtual void FillRectangle(const OxRectangle& rectangle, OxColor color, OxColorOp op);
    virtual void FillRectangleGradient(const OxRectangle& rectangle, OxColor first, OxColor second,
                                       OxGradientDirection direction, OxColorOp op);
    virtual void RoundRectangle(const OxRectangle& rectangle, int radius, OxColor color, OxColorOp op);
    virtual void FillRoundRectangle(const OxRectangle& rectangle, int radius, OxColor color, OxColorOp op);
    virtual void Circle(int x, int y, int radius, OxColor color, OxColorOp op);
    virtual void FillCircle(int x, int y, int radius, OxColor color, OxColorOp op);
    virtual void PolyLine(const OxList<Point>& points, OxColor color, OxColorOp op);
    virtual void FillPolygon(const OxList<Point>& points, OxColor color, OxColorOp op);
    virtual OxColor GetPixel(const Point& point);
    virtual void SetPixel(const Point& point, OxColor color);

    // The part of a rectangle that something of a size takes there. Along an axis that is aligned to the left
    // or top the rectangle stays whole.
    static OxRectangle AlignRect(int alignment, const OxRectangle& rectangle, Point size); // OxAlignment

    // Built on the operations above.
    void DrawBitmapPart(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                        OxBitmapFill fill, uint8_t alpha, OxColorOp op);
    // The corners keep their size; the edges between them are filled along their side, the middle both ways.
    void DrawBitmapFixedCorners(const OxRectangle& to, const OxBitmap& source, const OxRectangle& from,
                                Point corner, OxBitmapFill middle, OxBitmapFill topAndBottom,
                                OxBitmapFill leftAndRight, uint8_t alpha, OxColorOp op);
    void FillRectangleGradientMirrored(const OxRectangle& rectangle, OxColor first, OxColor second,
                                       OxGradientDirection direction, OxColorOp op);
    void DrawSelectionRectangle(int x1, int y1, int x2, int y2, OxStdColor colorId);
    void PolyLineAntialiased(const OxList<SmoothPoint>& points, OxColor color, OxColorOp op);

private:
    OxRectangle Move(const OxRectangle& r) const { return r.GetMoved(originX, originY); }
    OxList<Point> Move(const OxList<Point>& points) const;

    OxDrawer* parent = nullptr; // not owned
    int originX = 0, originY = 0;
    int width = 0, height = 0; // 0: what the parent has from the origin on
};

// Puts a drawer's clip rectangle back at the end of a block.
class OxClipRestorer {
public:
    explicit OxClipRestorer(OxDrawer& drawer) : drawer(drawer), clip(drawer.GetClipRectangle()) {}
    OxClipRestorer(OxDrawer& drawer, const OxRectangle& part) : OxClipRestorer(drawer) // narrows it to a part
    {
        OxRectangle visible = clip.GetIntersection(part);
        drawer.SetClipRectangle(visible);
    }
    OxClipRestorer(const OxClipRestorer&) = delete;
    ~OxClipRestorer() { drawer.SetClipRectangle(clip); }

    const OxRectangle& GetClipRectangle() const { return clip; }

private:
    OxDrawer& drawer;
    OxRectangle clip;
};
