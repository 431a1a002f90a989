/*
 * Declares the items that have a natural size and do not wrap. A subclass supplies that size and
 * paints itself in DrawContent, while the base class does layout, measuring and alignment with
 * them. The sizes, alignments and most looks are public fields, since the functions that read
 * attributes write into them directly. Defaults therefore show whenever a tag leaves something
 * out.
 */
#pragma once

#include "gui/richtext/STMLItem.h"

class OxBitmap;

// An item of fixed size, which stands in a line of text or has a line of its own.
class OxSTMLObject : public OxSTMLItem {
public:
    struct Size {
        int width, height;
    };

    // Width and height limit are ignored here: the height follows from the natural size and the
    // height field alone.
    int Layout(const OxSTMLLayoutContext& context, int width, int heightLimit) override;
    void Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted) override;
    int Measure(const OxSTMLLayoutContext& context, int width, int& naturalWidth) override;
    // Nothing can wrap, so the natural size is also the minimal one.
    int GetMinimalWidth(const OxSTMLLayoutContext& context) override { return GetNaturalSize(context).width; }
    int GetMinimalHeight(const OxSTMLLayoutContext& context) override
    {
        return GetNaturalSize(context).height;
    }
    // Kept by rectangles and indicators, which have no content to measure and are a single pixel
    // unless width and height enlarge them.
    virtual Size GetNaturalSize(const OxSTMLLayoutContext&) { return {1, 1}; }

    // Both start as 0 pixels, which Fit raises to the natural size.
    OxSTMLSizeSpec width{OxSTMLSizeSpec::Horizontal}, height{OxSTMLSizeSpec::Vertical};
    int horizontalAlignment = OxHorizontalObjectLayout::Left;
    int verticalAlignment = OxVerticalObjectLayout::Center;

protected:
    virtual void DrawContent(const OxSTMLLayoutContext& context, const OxRectangle& rectangle,
                             bool inverted) = 0;
};

// Holds a reference to a picture and not the picture itself, so a clone refers to the same one.
class OxSTMLImage : public OxSTMLObject {
public:
    enum Source : uint8_t { None, Icon, Bitmap, Numbered };

    OxSTMLItem* Clone() const override { return new OxSTMLImage(*this); }
    Size GetNaturalSize(const OxSTMLLayoutContext& context) override;
    // Sets both at once, since the index means something only together with its source.
    void SetSource(Source newSource, int newIndex)
    {
        source = newSource;
        index = newIndex;
    }

protected:
    void DrawContent(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool) override;

private:
    const OxBitmap* GetImage(const OxSTMLLayoutContext& context) const; // null when there is none

    Source source = None;
    int index = 0; // an OxStdIcon or OxStdBitmap, or the number
};

// Horizontal line
class OxSTMLLine : public OxSTMLObject {
public:
    // Other objects begin at their natural width; a line fills the room it is given unless the
    // markup sets a width.
    OxSTMLLine() { width = OxSTMLSizeSpec(OxSTMLSizeSpec::Horizontal, OxSTMLSizeSpec::Percent, 100); }

    OxSTMLItem* Clone() const override { return new OxSTMLLine(*this); }
    Size GetNaturalSize(const OxSTMLLayoutContext&) override
    {
        // With the defaults 13 by 13: the space on both sides and one pixel of line between.
        return {2 * horizontalSpace + 1, thickness + 2 * verticalSpace};
    }

    int thickness = 1;
    // A negative number stands for the text colour of the context.
    int color = OxStdColor::Shape;
    uint8_t alpha = 200;
    int horizontalSpace = 6, verticalSpace = 6; // on either side

protected:
    void DrawContent(const OxSTMLLayoutContext& context, const OxRectangle& rectangle,
                     bool inverted) override;
};

class OxSTMLRectangle : public OxSTMLObject {
public:
    OxSTMLItem* Clone() const override { return new OxSTMLRectangle(*this); }

    OxColor color = OxColor::FromRGB(255, 0, 0);
    // Without opacity, so no frame is drawn until the markup gives a colour.
    OxColor borderColor{0, 0, 0, 0};

protected:
    void DrawContent(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool) override;
};

// Bar from a middle to a value, with a mark at the middle.
class OxSTMLIndicator : public OxSTMLObject {
public:
    OxSTMLItem* Clone() const override { return new OxSTMLIndicator(*this); }

    OxColor color = OxColor::FromRGB(255, 0, 0);
    OxColor borderColor = OxColor::FromRGB(0, 0, 0);
    // With the default range a value is a plain share: 0.25 fills a quarter, counted from the
    // left.
    double value = 0, minimum = 0, maximum = 1, middle = 0;

protected:
    void DrawContent(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool) override;

private:
    double GetPosition(double at) const; // 0..1
};
