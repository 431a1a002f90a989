/*
 * Checks how a content record is shared, measured, drawn and loaded, and how it sets the size of
 * the control showing it. Measure and Draw get a Recorder, which keeps the last text and image
 * rectangles instead of painting, so that expected values follow from its cell size. Records are
 * read through -> and altered through Change(), which first separates a shared one. The last two
 * tests use real controls and depend on the desktop set up for the whole test program.
 */
#include "graphics/AlphaMask.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/ControlContent.h"
#include "gui/layouts/LayoutSide.h"
#include "layouts/LayoutStyle.h"

#include <gtest/gtest.h>

namespace {
// Notes where texts and images are drawn. Characters are cells of equal size; icons are 16 x 16.
class Recorder : public OxDrawerToOxBitmap {
public:
    Recorder() : OxDrawerToOxBitmap(&target), target(200, 200), icon(16, 16)
    {
        font.LoadFromFile("/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf");
        font.SetSize(10);
        // The font has a fixed width, so a text of n characters measures n times this.
        width = font.GetTextWidth("x");
        height = font.GetLineHeight();
    }

    OxFont* GetFont(OxStdFont) override { return &font; }
    OxBitmap* GetIcon(OxStdIcon) override { return &icon; }
    OxColor GetColor(OxStdColor) override { return {}; }
    // The gap between image and text is 4 and every other metric is 0, so no hidden spacing enters
    // the expected sizes.
    int GetMetric(OxStdMetric id) override { return id == OxStdMetric::XSpaceInContent ? 4 : 0; }
    int GetStateMetric() override { return 255; }
    void AlignedTextOut(OxFont&, const OxRectangle& rectangle, const OxString& text, OxTextFlags,
                        OxColor color, OxColorOp) override
    {
        textRect = rectangle;
        shown = text + " " + OxString::FromInt64(color.alpha);
    }
    void AlignedStretchBlt(const OxRectangle& to, const OxBitmap& image, const OxRectangle&, OxStretchFlags,
                           uint8_t alpha, OxColorOp) override
    {
        imageRect = to;
        // Combines the requested opacity with that of the image's first pixel, so an image drawn
        // from a mask has to have a value at (0, 0) to be noticed.
        imageAlpha = alpha * image.GetPixels()->alpha / 255;
    }

    int width, height; // of a character
    OxRectangle textRect, imageRect;
    OxString shown; // text and its opacity
    int imageAlpha = 0;

private:
    OxBitmap target, icon;
    OxFont font;
};

using Point = OxVector2DT<int>;

Point Measure(Recorder& drawer, const OxContentDataRef& content)
{
    Point size;
    content->Measure(drawer, size.x, size.y);
    return size;
}

struct Box : OxCustomContent {
    // Needed because a record owns its object: separating a shared record gives the copy an object
    // of its own.
    Box* Clone() const override { return new Box(*this); }
    Size Measure(const OxContentData&, OxDrawer&) override { return {20, 10}; }
    void Draw(const OxContentData&, OxDrawer&, const OxRectangle& rectangle) override { place = rectangle; }

    OxRectangle place;
};
} // namespace

TEST(Content, IsSharedUntilItChanges)
{
    OxContentDataRef first = OxContentDataRef::FromText("first"), second = first;
    second.Change().SetText("second");
    EXPECT_EQ(first.GetText(), "first");
    EXPECT_EQ(second.GetText(), "second");

    // What a record owns is copied with it, and shown by the copy.
    auto* picture = new OxBitmap(3, 3);
    first.Change().SetImage(picture);
    // From here on the record owns the picture, so the test doesn't delete it.
    first.Change().ownedBitmap = picture;
    OxContentDataRef copy = first;
    // Which field is set doesn't matter; calling Change() is what makes the copy. Its bitmap must
    // then point to its own picture, as the first one is given up by Reset below.
    copy.Change().textFlags = OxTextFlags::None;
    EXPECT_NE(copy->bitmap, picture);
    EXPECT_EQ(copy->bitmap, copy->ownedBitmap);
    first.Change().Reset();
    EXPECT_TRUE(first.IsEmpty());
    EXPECT_EQ(copy->bitmap->GetWidth(), 3);
}

TEST(Content, MeasuresTextAndImage)
{
    Recorder drawer;
    int w = drawer.width, h = drawer.height;
    OxContentDataRef text = OxContentDataRef::FromText("a bc def");
    text.Change().SetBorders(3, 2);
    EXPECT_EQ(Measure(drawer, text), (Point{8 * w + 6, h + 4}));
    // The longest word, "def", sets the least width, plus the border of 3 on both sides.
    EXPECT_EQ(text->MinimalWidth(drawer), 3 * w + 6);
    EXPECT_EQ(text->HeightForWidth(drawer, 4 * w + 6), 2 * h + 4);
    EXPECT_EQ(text->WidthForHeight(drawer, 2 * h + 4), 4 * w + 6); // "a bc", "def"
    // The reverse of HeightForWidth: the less height there is, the fewer lines fit, and a single
    // one needs the full width.
    EXPECT_EQ(text->WidthForHeight(drawer, h + 4), 8 * w + 6);
    EXPECT_TRUE(text->CanWrap());
    text.Change().textFlags = OxTextFlags::SingleLine;
    EXPECT_FALSE(text->CanWrap());
    EXPECT_EQ(text->MinimalWidth(drawer), 8 * w + 6);

    OxContentDataRef both = OxContentDataRef::FromTextAndIcon("abc", OxStdIcon::Add);
    EXPECT_EQ(Measure(drawer, both), (Point{16 + 4 + 3 * w, 16}));
    both.Change().arrangement = OxContentData::ImageAbove;
    // A space set on the record replaces the drawer's 4.
    both.Change().imageSpace = 5;
    EXPECT_EQ(Measure(drawer, both), (Point{3 * w, 16 + 5 + h}));
    EXPECT_EQ(both->HeightForWidth(drawer, 100), 16 + 5 + h);

    // An empty text alone keeps the height of a line, so a control doesn't collapse while it has
    // none. Beside an image it takes neither room nor a gap.
    EXPECT_EQ(Measure(drawer, OxContentDataRef::FromText("")), (Point{0, h}));
    EXPECT_EQ(Measure(drawer, OxContentDataRef::FromTextAndIcon("", OxStdIcon::Add)), (Point{16, 16}));
}

TEST(Content, DrawsInItsPlace)
{
    Recorder drawer;
    int w = drawer.width, h = drawer.height;
    OxContentDataRef content = OxContentDataRef::FromTextAndIcon("abc", OxStdIcon::Add);
    content.Change().arrangement = OxContentData::ImageRight;
    content->Draw(drawer, {10, 10, 109, 109});
    // The image takes the last 16 columns, 94 to 109, and the gap 90 to 93, which leaves the text
    // 10 to 89.
    EXPECT_EQ(drawer.textRect, (OxRectangle{10, 10, 89, 109}));
    EXPECT_EQ(drawer.imageRect, (OxRectangle{94, 10, 109, 109}));

    OxContentDataRef text = OxContentDataRef::FromText("abc");
    text.Change().alignment = OxAlignment::Center;
    text->Draw(drawer, {0, 0, 99, 99});
    int x = (100 - 3 * w) / 2, y = (100 - h) / 2;
    EXPECT_EQ(drawer.textRect, (OxRectangle{x, y, x + 3 * w - 1, y + h - 1}));
    // Drawing must leave the clipping as it found it, here the whole 200 x 200 target.
    EXPECT_EQ(drawer.GetClipRectangle(), (OxRectangle{0, 0, 199, 199}));
}

TEST(Content, ShowsWhatProvidersAndMasksGive)
{
    Recorder drawer;
    OxAlphaMask mask;
    mask.SetSize(16, 16);
    mask.SetValue(0, 0, 255);
    OxContentDataRef content = OxContentDataRef::FromTextAndMask("text", &mask);
    // The reference may be kept because no other content shares this record meanwhile; written
    // through while shared, it would alter both.
    OxContentData& data = content.Change();
    data.SetTextProvider([](const OxContentData& asked) { return asked.text + " provided"; });
    data.textAlpha = 128;
    data.imageAlpha = 100;
    // The provider's text is measured instead of the stored one: "text provided" has 13
    // characters.
    EXPECT_EQ(Measure(drawer, content).x, 16 + 4 + 13 * drawer.width);
    content->Draw(drawer, {0, 0, 199, 99});
    EXPECT_EQ(drawer.shown, "text provided 128");
    EXPECT_EQ(drawer.imageAlpha, 100);

    // Static so that the provider below can reach it without a capture, as it does by address.
    static OxBitmap white(30, 5);
    white.Fill(OxColor::FromRGB(255, 255, 255));
    // Setting a plain text ends the use of the provider, and the image provider likewise takes the
    // place of the mask.
    data.SetText("text");
    data.SetImageProvider([](const OxContentData&) -> const OxBitmap* { return &white; });
    EXPECT_EQ(Measure(drawer, content).x, 30 + 4 + 4 * drawer.width);
    content->Draw(drawer, {0, 0, 199, 99});
    EXPECT_EQ(drawer.shown, "text 128");
    EXPECT_EQ(drawer.imageAlpha, 100);
}

TEST(Content, ShowsObjectsThatDrawThemselves)
{
    Recorder drawer;
    auto* box = new Box;
    OxContentDataRef content;
    // The content takes over the box; the pointer kept here serves to read where it was drawn.
    content.Change().SetCustomContent(box);
    content.Change().SetBorders(3, 2);
    content.Change().alignment = OxAlignment::Center;
    EXPECT_EQ(Measure(drawer, content), (Point{26, 14}));
    content->Draw(drawer, {0, 0, 99, 99});
    // With borders the box takes 26 x 14, which is centred at (37, 43); the borders then move the
    // inside to (40, 45).
    EXPECT_EQ(box->place, (OxRectangle{40, 45, 59, 54}));

    OxContentDataRef copy = content;
    copy.Change().SetBorders(0, 0);
    copy->Draw(drawer, {0, 0, 99, 99});
    EXPECT_EQ(box->place, (OxRectangle{40, 45, 59, 54})); // the copy has a box of its own
}

TEST(Content, LoadsFromDocuments)
{
    OxContentDataRef content;
    OxXMLItem element;
    LoadXml(element, "<static text='Gain' icon='plus' alignment='center,top' borderx='3' font='bold'/>");
    content.LoadFromXml(element);
    EXPECT_EQ(content.GetText(), "Gain");
    // Giving one border is enough for the record to use its own instead of the default ones.
    EXPECT_EQ(content->kinds, OxContentData::Text | OxContentData::Image | OxContentData::OwnBorders);
    EXPECT_EQ(content->standardImage, OxStdIcon::Plus);
    EXPECT_EQ(content->alignment, OxAlignment::Top);
    EXPECT_EQ(content->borderX, 3);
    EXPECT_EQ(content->font, OxStdFont::Bold);

    LoadXml(element, "<static text='Gain' stml='&lt;b&gt;Gain'/>");
    content.LoadFromXml(element);
    // Loading replaces what was there before, so the image and border are gone, and formatted text
    // takes precedence over the plain one.
    EXPECT_EQ(content->kinds, OxContentData::RichText);
}

// A control that shows a text above a strip of others keeps them apart.
TEST(Content, CountsForTheSizeOfItsControl)
{
    // Declared before the control, so that it is destroyed after it.
    LayoutStyle style;
    OxControlContent control(nullptr, "text", OxContentDataRef::FromText("abc"));
    control.SetStyle(&style);
    auto* strip = new OxControl(&control);
    strip->minimalClientSize = {1, 30};
    (new OxLayoutBottom(&control))->Add(strip);
    control.DetectMinimalSize();
    int line = control.GetStyleFont(0).GetLineHeight();
    // The text's line and its 4 pixels of spacing are added to the strip's 30 instead of sharing
    // the same room.
    EXPECT_EQ(control.minimalSize.y, line + 4 + 30);
    control.SetContent(OxContentDataRef());
    // The size isn't looked up afresh by itself here; it is detected again, and without content
    // just the strip counts.
    control.DetectMinimalSize();
    EXPECT_EQ(control.minimalSize.y, 30);
}

// Long messages have about the shape of the screen, here 16:9, instead of one endless line.
TEST(Content, AdaptsToTheShapeOfTheScreen)
{
    LayoutStyle style;
    OxString text;
    for (int i = 0; i < 300; i++)
        text += "word ";
    OxControlContent control(nullptr, "text", OxContentDataRef::FromText(text));
    control.SetStyle(&style);
    // Without this flag the control has no reason to trade width for height.
    control.Set(OxControlFlag::PlasticAdapt);
    control.DetectMinimalSize();
    double ratio = (double)control.minimalSize.x / control.minimalSize.y;
    // The screen's ratio is 1920 / 1080, about 1.78. The bounds are wide because lines break at
    // words and their number is whole.
    EXPECT_GT(ratio, 1.2);
    EXPECT_LT(ratio, 2.5);
    // The height needed at the chosen width must not exceed the chosen height, or the text would
    // be cut off.
    EXPECT_LE(control.ComputePlasticSize(OxControl::GivenWidth, control.minimalSize.x),
              control.minimalSize.y);
}
