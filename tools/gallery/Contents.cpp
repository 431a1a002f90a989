/*
 * Shows the kinds of content that a control can hold: text with icons or masks, content computed
 * by callbacks, content drawn by code, and rich text. FillContents first draws the shared disc and
 * then passes the four page functions to AddColumns. These build OxContentDataRef objects and
 * mostly hand them to Show, which stacks them from the top in static controls. The disc lives at
 * file level because the contents refer to it by pointer long after the functions have returned.
 */
#include "Sheets.h"

#include "core/Format.h"
#include "graphics/AlphaMask.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/Panel.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/MenuItem.h"
#include "gui/richtext/STML.h"

namespace {
using Data = OxContentData;

void Show(OxPanel& panel, const OxContentDataRef& content, bool stretch = false)
{
    (new OxLayoutTop(&panel))->Add(new OxStatic(&panel, "", content, stretch));
}

OxBitmap disc; // as large as an icon

// The shape of the disc, which hangs on its bitmap
const OxAlphaMask* GetMask()
{
    constexpr int Tag = 1;
    OxTagTable& attachments = disc.attachments;
    // The mask is extracted on the first call and found by its tag afterwards, so the disc must
    // have been drawn before anyone asks for it.
    if (!attachments.HasTag(Tag)) {
        auto* mask = new OxAlphaMask;
        disc.ExtractAlphaMask(*mask);
        // The attachment owns the mask from here on; callers get a plain pointer and must not
        // delete it.
        attachments.SetTag(Tag, OxObjectRef(OxObjectRef::Owned, mask));
    }
    return static_cast<OxAlphaMask*>(attachments.GetTag(Tag));
}

void FillTextAndImage(OxPanel& panel)
{
    Show(panel, OxContentDataRef::FromText("A text"));
    Show(panel, OxContentDataRef::FromStdIcon(OxStdIcon::Load));
    for (int arrangement : {Data::ImageLeft, Data::ImageRight, Data::ImageAbove, Data::ImageBelow}) {
        OxContentDataRef content = OxContentDataRef::FromTextAndIcon("Text and icon", OxStdIcon::Load);
        content.Change().arrangement = arrangement;
        Show(panel, content);
    }
    for (int color : {OxStdColor::Shape, OxStdColor::Red, OxStdColor::Blue})
        Show(panel, OxContentDataRef::FromTextAndMask("A mask in a colour of the style", GetMask(),
                                                      OxStdColor(color)));
}

void FillProvided(OxPanel& panel)
{
    for (int percent : {100, 60, 30}) {
        OxContentDataRef content;
        Data& data = content.Change();
        data.SetTextProvider([](const Data& shown) -> OxString {
            // Adding 127 rounds to the nearest percent and makes up for the truncation below: 30 %
            // is stored as 76, and (7600 + 127) / 255 gives 30 again, where 7600 / 255 would give
            // 29.
            return OxFormat("Text and image at {0} %").Arg((shown.textAlpha * 100 + 127) / 255);
        });
        data.SetImageProvider([](const Data&) -> const OxBitmap* { return &disc; });
        data.textAlpha = data.imageAlpha = (uint8_t)(percent * 255 / 100);
        Show(panel, content);
    }
}

// Squares in rows that are as long as there is room.
class Squares : public OxCustomContent {
public:
    explicit Squares(int count) : count(count) {}

    Squares* Clone() const override { return new Squares(count); }
    void Draw(const Data&, OxDrawer& drawer, const OxRectangle& r) override
    {
        // At least one column, as the loop divides by columns even when the room is narrower than
        // a square. With a width of 100 and a side of 16 there are 6 columns, and square 7 lands
        // in column 1 of row 1.
        int side = GetSide(drawer), columns = std::max(r.GetWidth() / side, 1);
        for (int i = 0; i < count; i++) {
            int x = r.x1 + i % columns * side, y = r.y1 + i / columns * side;
            // The squares are 3 pixels smaller than their cells, which leaves gaps between them.
            drawer.FillRectangle({x, y, x + side - 3, y + side - 3}, OxColor::FromBand(i),
                                 OxColorOp::Alphablend);
        }
    }
    // As many columns as squares: the natural size is a single row.
    Size Measure(const Data&, OxDrawer& drawer) override { return GetSize(drawer, count); }
    bool CanWrap() const override { return true; }
    int MinimalWidth(const Data&, OxDrawer& drawer) override { return GetSide(drawer); }
    Size SizeForWidth(const Data&, OxDrawer& drawer, int width) override
    {
        // More columns than squares would only add empty width. For 24 squares, a width of 100 and
        // a side of 16, this gives 6 columns and a size of 96 by 64.
        return GetSize(drawer, std::clamp(width / GetSide(drawer), 1, count));
    }
    int WidthForHeight(const Data&, OxDrawer& drawer, int height) override
    {
        // Works the other way round: a height of 40 holds 2 rows of 16, so 24 squares need 12
        // columns and a width of 192.
        int rows = std::max(height / GetSide(drawer), 1);
        return GetSize(drawer, (count + rows - 1) / rows).x;
    }

private:
    static int GetSide(OxDrawer& drawer) { return drawer.ScaleX(16); }
    Size GetSize(OxDrawer& drawer, int columns) const
    {
        // The division rounds up so that a last row that is not full still counts: 5 squares in 2
        // columns take 3 rows.
        return {columns * GetSide(drawer), (count + columns - 1) / columns * GetSide(drawer)};
    }

    int count;
};

void DrawFrame(const Data& content, OxDrawer& drawer, const OxRectangle& r)
{
    // Both lines, at the edge and 2 pixels further in, lie within the 4-pixel corners, so they
    // keep their thickness there while the 4 pixels in the middle are stretched.
    OxBitmap frame(12, 12);
    frame.Fill(content.textColor);
    frame.Rectangle(frame.GetBounds(), OxColor::FromRGB(255, 255, 255), OxColorOp::Copy);
    frame.Rectangle(frame.GetBounds().GetInset(2), OxColor::FromRGB(0, 0, 0), OxColorOp::Copy);
    drawer.DrawBitmapFixedCorners(r, frame, frame.GetBounds(), {4, 4}, OxBitmapFill::Stretch,
                                  OxBitmapFill::Stretch, OxBitmapFill::Stretch, 255, OxColorOp::Alphablend);
}

void FillDrawn(OxPanel& panel)
{
    // Static because it is lent with false below: the content does not delete it, and it must
    // outlive the control that shows it.
    static Squares shared(5);
    OxContentDataRef own, borrowed, frame;
    own.Change().SetCustomContent(new Squares(24));
    auto* squares = new OxStatic(&panel, "squares", own, true);
    squares->Set(OxControlFlag::Plastic);
    (new OxLayoutTop(&panel))->Add(squares);
    borrowed.Change().SetCustomContent(&shared, false);
    Show(panel, borrowed);
    frame.Change().draw = DrawFrame;
    frame.Change().textColor = OxColor::FromRGB(60, 90, 140);
    auto* box = new OxStatic(&panel, "frame", frame, true);
    // DrawFrame draws into whatever room it gets and reports no size, so the control needs one of
    // its own.
    box->minimalClientSize = {120, 40};
    (new OxLayoutTop(&panel))->Add(box);
}

void FillRichText(OxPanel& panel)
{
    auto* text =
        new OxSTML("Images by number <img number=1>, by name <img id=disc>, of the style <img number=2>");
    text->SetImage(1, &disc);
    // An image with a name is registered under the four-character code of that name, here "disc",
    // in the same table as the numbers.
    text->SetImage((int)OxString("disc").ToFourCC(), &disc);
    text->SetImage(2, OxStdIcon::OK);
    Show(panel, OxContentDataRef::FromSTML(text));
    // The menu items are temporaries that end with the statement; just their content is passed on.
    Show(panel, OxMenuItem("Menu item with an icon", OxStdIcon::Load, 0).GetContent());
    Show(panel, OxMenuItem("Menu item with a bitmap", &disc, 0).GetContent());
    Show(panel, OxMenuItem("Title", "Description", OxStdIcon::Save, 0).GetContent());
}
} // namespace

void FillContents(OxPanel& sheet)
{
    int size = sheet.ScaleX(14);
    // The disc has to be there before the pages are built, as they take its mask and its address.
    // A size of 14 gives a radius of 6 around (7, 7), which leaves a margin at the edge.
    disc.CreateSystemBitmap(size, size);
    disc.FillCircle({size / 2, size / 2}, size / 2 - 1, OxColor::FromRGB(255, 160, 50), OxColorOp::Copy);
    AddColumns(sheet, {{"Text and image", FillTextAndImage},
                       {"Asked when shown", FillProvided},
                       {"Drawn", FillDrawn},
                       {"Rich text", FillRichText}});
}
