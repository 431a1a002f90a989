#pragma once

#include "core/Rectangle.h"
#include "graphics/Bitmap.h"

class OxBaseStyle;
class OxDrawer;
class OxXMLItem;

// One thing that a style draws, as it looks in each state of its control: a picture whose corners keep their
// size, over it a filled and over that an outlined rectangle.
class OxStyleElement {
public:
    using Point = OxVector2DT<int>;

    void Load(OxXMLItem& item, OxBaseStyle& style);

    // Into the whole rectangle. States hold bits of OxControl::DrawState.
    void Draw(OxDrawer& drawer, const OxRectangle& rectangle, int state) const;
    void DrawCentered(OxDrawer& drawer, const OxRectangle& rectangle, int state) const; // never enlarged
    void DrawFromTop(OxDrawer& drawer, const OxRectangle& rectangle, int state) const;  // cut, not squeezed

    void DrawOutline(OxDrawer& drawer, const OxRectangle& rectangle, int state) const
    {
        GetLook(state).DrawOutline(drawer, rectangle, GetAlpha(state));
    }

    // Of the normal state
    Point GetSize() const { return looks[0].GetSize(); } // at least this large
    Point GetPictureSize() const;                        // 0 without one

    Point border, contentOffset; // of controls that are drawn with it

private:
    struct PictureRules {
        void Load(OxXMLItem& item, const PictureRules& defaults);

        Point minimalTarget; // smaller rectangles are drawn without it
        Point corner;
        OxBitmapFill fill, horizontalFill, verticalFill; // of the middle and the edges
        int tints[4] = {};                               // strength of each main colour, 0..255
        bool tintsSaturation = true;
    };

    struct Picture : PictureRules {
        void Load(OxXMLItem& item, OxBaseStyle& style, const PictureRules& defaults);
        void Draw(OxDrawer& drawer, const OxRectangle& to, uint8_t alpha, OxColorOp op) const;

        OxBitmap bitmap;

    private:
        const OxBitmap& GetFitted(int width, int height) const;

        mutable OxBitmap fitted[4]; // the last sizes that were drawn
        mutable int nextFitted = 0;
    };

    struct Look {
        void LoadAttributes(OxXMLItem& item, const Look& defaults);
        void Load(OxXMLItem& item, OxBaseStyle& style, const Look& defaults);
        Point GetSize() const;
        const Picture* FindPicture(const OxRectangle& to) const; // null when none fits
        void Draw(OxDrawer& drawer, const OxRectangle& area, uint8_t stateAlpha) const;
        void DrawColors(OxDrawer& drawer, const OxRectangle& to, int shade, uint8_t stateAlpha) const;
        void DrawOutline(OxDrawer& drawer, const OxRectangle& to, uint8_t stateAlpha) const;

        bool isDefined = false; // else another state's look is shown
        Point size;
        bool sizeByCorners = false;
        int radius = 0;
        OxColorOp op = OxColorOp::Alphablend;
        int alpha = 255;
        OxColor fill{0, 0, 0, 0}, outline{0, 0, 0, 0};
        Point inset;               // of fill and outline
        int gradient = 16;         // how much the fill changes its brightness towards the middle
        PictureRules rules;        // for all pictures
        OxList<Picture*> pictures; // the first that fits is drawn
    };

    const Look& GetLook(int state) const;
    uint8_t GetAlpha(int state) const;

    enum { Normal, Focused, Hot, FocusedHot, Pressed, PressedHot, Disabled, Count };
    Look looks[Count];
    int alphas[Count] = {};
};
