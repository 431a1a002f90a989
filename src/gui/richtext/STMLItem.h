#pragma once

#include "core/List.h"
#include "core/Rectangle.h"
#include "graphics/Color.h"

class OxDrawer;
class OxSTML;

// What the items of a rich text are measured and drawn with.
struct OxSTMLLayoutContext {
    const OxSTML& text; // which has the numbered images
    OxDrawer& drawer;
    int font;      // OxStdFont of runs without one
    OxColor color; // of runs and lines without one
};

// A width or height as markup gives it: "20", "50%" or the name of a size of the style.
class OxSTMLSizeSpec {
public:
    enum Axis : uint8_t { Horizontal, Vertical };
    enum Kind : uint8_t { Pixels, Percent, Metric };

    explicit OxSTMLSizeSpec(Axis axis, Kind kind = Pixels, int value = 0)
        : axis(axis), kind(kind), value(value)
    {
    }
    void Parse(const OxString& text);

    bool IsPercent() const { return kind == Percent; }
    int GetValue() const { return value; }
    int GetPixels(OxDrawer& drawer) const; // zoomed; not for percents
    // Never below the natural size, which is also what an unset size gives.
    int Fit(OxDrawer& drawer, int natural, int available) const;

private:
    Axis axis;
    Kind kind;
    int value; // before zoom; an OxStdMetric for a size of the style
};

// A part of a rich text that fills the width it is given: a paragraph, a table row, a line ...
class OxSTMLItem : public OxObject {
public:
    static constexpr int Unlimited = 1 << 28; // as a width or height; sums of a few stay in range

    virtual OxSTMLItem* Clone() const = 0;

    // Finds the height, which Draw relies on: draw in the width that was laid out last.
    virtual int Layout(const OxSTMLLayoutContext& context, int width, int heightLimit) = 0;
    virtual void Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted) = 0;
    int GetHeight() const { return layoutHeight; }

    // Height at a width, and the width that the text would take without wrapping.
    virtual int Measure(const OxSTMLLayoutContext& context, int width, int& naturalWidth) = 0;
    virtual int GetMinimalWidth(const OxSTMLLayoutContext& context) = 0;
    virtual int GetMinimalHeight(const OxSTMLLayoutContext& context) = 0;
    virtual bool CanWrap() const { return false; } // whether a smaller width may make it higher

    bool isInverted = false;  // stands on a bar of the text colour
    uint8_t fillAlpha = 0;    // strength of a shade of the text colour behind the item
    OxColor fill{0, 0, 0, 0}; // behind the item when there is no shade

protected:
    // Returns whether what stands on the background is to be inverted.
    bool DrawBackground(OxDrawer& drawer, OxRectangle rectangle, bool inverted, int border = 0,
                        int borderAlpha = 255) const;
    static void FillShaded(OxDrawer& drawer, const OxRectangle& rectangle, OxColor color);
    static int Limit(int64_t size) { return (int)(size < 0 ? 0 : size > Unlimited ? Unlimited : size); }

    int layoutHeight = 0;
};

// Items one below the other.
class OxSTMLContainer : public OxSTMLItem {
public:
    OxSTMLContainer() = default;
    OxSTMLContainer(const OxSTMLContainer& other);
    OxSTMLContainer& operator=(const OxSTMLContainer&) = delete;

    OxSTMLItem* Clone() const override { return new OxSTMLContainer(*this); }
    void AddItem(OxSTMLItem* item) { items.Add(item); } // takes it
    bool IsEmpty() const { return items.IsEmpty(); }

    int Layout(const OxSTMLLayoutContext& context, int width, int heightLimit) override;
    void Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted) override;
    int Measure(const OxSTMLLayoutContext& context, int width, int& naturalWidth) override;
    int GetMinimalWidth(const OxSTMLLayoutContext& context) override;
    int GetMinimalHeight(const OxSTMLLayoutContext& context) override;
    bool CanWrap() const override;

protected:
    void DrawItems(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted);

private:
    OxList<OxSTMLItem*> items;
};
