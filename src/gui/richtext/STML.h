#pragma once

#include "gui/richtext/STMLItem.h"
#include "values/Enums.h"

class OxBitmap;

// Rich text of help pages, menu rows and captions: paragraphs of styled text, icons, table rows, lines and
// bars, written in markup such as
//     <p>Drag <control>left</control> ... <tr><td width=20><img icon=ok><td><b>Name</b></tr>
// Fonts, colours and icons are those of the drawer it is measured and drawn with. An OxStdFont of -1 is the
// normal one.
class OxSTML : public OxSTMLContainer {
public:
    OxSTML() = default;
    explicit OxSTML(const OxString& markup, bool isSingleLine = false) : isSingleLine(isSingleLine)
    {
        SetText(markup);
    }

    // For names and other texts of the user that are put into markup.
    static OxString Escape(const OxString& text);
    static OxString MakeIcon(int icon); // an OxStdIcon in the middle of a cell; -1: nothing

    void SetText(const OxString& markup); // adds to what is there; throws when the markup is malformed

    // What <img number=7> shows. <img id=name> means the number OxString("name").ToFourCC().
    void SetImage(int number, const OxBitmap* bitmap) { images.Add({number, bitmap}); } // not taken
    void SetImage(int number, OxStdIcon icon) { images.Add({number, nullptr, icon}); }
    void SetImage(int number, OxStdBitmap bitmap) { images.Add({number, nullptr, OxStdIcon(-1), bitmap}); }
    const OxBitmap* GetImage(int number, OxDrawer& drawer) const; // null when there is none

    // A colour without opacity stands for the drawer's text colour.
    void DrawInRect(OxDrawer& drawer, const OxRectangle& rectangle, bool inverted = false, int font = -1,
                    OxColor color = {0, 0, 0, 0});

    int MeasureHeight(OxDrawer& drawer, int width, int* naturalWidth = nullptr, int font = -1);
    int FindWidthForHeight(OxDrawer& drawer, int heightLimit, int font = -1); // the smallest
    int ComputeMinimalWidth(OxDrawer& drawer, int font = -1);
    int ComputeMinimalHeight(OxDrawer& drawer, int font = -1);

private:
    struct NumberedImage {
        int number;
        const OxBitmap* bitmap;
        OxStdIcon icon{-1};
        OxStdBitmap standardBitmap{-1};
    };

    OxSTMLLayoutContext GetContext(OxDrawer& drawer, int font) const;

    OxList<NumberedImage> images;
    bool isSingleLine = false;
};
