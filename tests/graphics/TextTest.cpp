/*
 * Checks how text is broken into lines, how fonts load and measure, and what drawn letters leave
 * in a bitmap. The layout tests replace the font by a source of equal blocks, so every position
 * can be worked out by hand. The font tests need the DejaVu files installed under the path below,
 * and the names and styles they expect are those of these files. The drawing test compares pixels
 * with the glyph masks of the font itself.
 */
#include "core/File.h"
#include "core/StdFileStream.h"
#include "graphics/Bitmap.h"
#include "graphics/DrawerUsingStyle.h"
#include "graphics/TextLayout.h"

#include <gtest/gtest.h>

namespace {
#define FONTS "/usr/share/fonts/truetype/dejavu/"

// Every character is 10 pixels wide and 12 high.
struct BlockSource {
    using Element = OxTextElement;

    bool Read(Element& element)
    {
        // The position stays on the closing zero, so reading again at the end gives false again.
        // Seek can still move back to an earlier character.
        if (!text[position])
            return false;
        element = {(char16_t)text[position++], 10, 12, 12, 9};
        return true;
    }
    void Seek(int index) { position = index; }

    const char* text;
    int position = 0;
};

// What is drawn: the characters, each with its left edge, and "|" between lines.
std::string Lay(const char* text, const OxRectangle& rectangle, OxTextFlags flags, int* firstTop = nullptr)
{
    OxLineLayout<BlockSource> layout({text});
    layout.Begin(rectangle, flags);
    std::string result;
    // INT_MIN marks that nothing has been drawn yet. After that, a changed top edge means a new
    // line, so an empty line leaves no trace in the result. Without any drawn character, firstTop
    // keeps its old value.
    int last = INT_MIN;
    layout.DrawLines([&](const OxTextElement& element, int x, int top, int bottom, int baseline) {
        EXPECT_EQ(bottom, top + 11);
        EXPECT_EQ(baseline, top + 9);
        if (last == INT_MIN && firstTop)
            *firstTop = top;
        if (last != INT_MIN && top != last)
            result += "| ";
        last = top;
        result += (char)element.code + std::to_string(x) + " ";
    });
    return result;
}

std::string GetError(const std::function<void()>& action)
{
    try {
        action();
    } catch (const OxException& exception) {
        return exception.message.ToUTF8().GetChars();
    }
    return "";
}
} // namespace

TEST(TextLayout, BreaksAndPlacesLines)
{
    struct {
        const char* text;
        int width;
        OxTextFlags flags;
        const char* expected;
    } const cases[] = {
        {"", 100, {}, ""},
        {"a b", 29, {}, "a0 | b0 "},
        {"abc", 25, {}, "a0 b10 | c0 "}, // no blank to break at
        {"abc", 9, {}, ""},              // not even one fits
        {"a\n\nb", 99, {}, "a0 | b0 "},
        {"a\001b", 20, {}, "a0 b10 "},
        {"ab", 31, OxTextFlags::Center, "a6 b16 "},
        {"ab", 30, OxTextFlags::Right, "a10 b20 "},
        // The free width of 11 goes behind all six characters used up, its rest to the blank.
        {"ab cd efg", 61, OxTextFlags::Justify,
         "a0 b12 \x20"
         "24 c37 d49 | e0 f10 g20 "},
        {"abc def\nghi", 15, OxTextFlags::SingleLine,
         "a0 b10 c20 \x20"
         "30 d40 e50 f60 "},
        {"abc", 25, OxTextFlags::SingleLine | OxTextFlags::Center, "a-2 b8 c18 "},
        {"ab ", 50, OxTextFlags::SingleLine | OxTextFlags::Right, "a20 b30 "}, // the blank keeps its place
    };
    for (const auto& c : cases)
        EXPECT_EQ(Lay(c.text, {0, 0, c.width - 1, 99}, c.flags), c.expected) << c.text;
}

TEST(TextLayout, PlacesTheBlockOfLines)
{
    int top;
    // The area is 50 high and the two lines take 24, so the middle begins at 50 + (50 - 24) / 2 =
    // 63 and the bottom at 100 - 24 = 76.
    EXPECT_EQ(Lay("a\nb", {0, 50, 99, 99}, OxTextFlags::Middle, &top), "a0 | b0 ");
    EXPECT_EQ(top, 63);
    Lay("a\nb", {0, 50, 99, 99}, OxTextFlags::Bottom, &top);
    EXPECT_EQ(top, 76);
    // Too high: from the top, lines that begin below aren't drawn.
    EXPECT_EQ(Lay("a\nb\nc", {0, 50, 99, 62}, OxTextFlags::Middle, &top), "a0 | b0 ");
    EXPECT_EQ(top, 50);
    // With a single row of room the first line is still drawn, since it begins inside; the second
    // would begin at 62.
    EXPECT_EQ(Lay("a\nb", {0, 50, 99, 50}, OxTextFlags::None, &top), "a0 ");

    // An almost unlimited area serves for measuring and must not overflow. The empty line counts,
    // giving 3 * 12 = 36, and the widest line is "abc d" with its blank.
    OxLineLayout<BlockSource> layout({"abc d\n\ne"});
    layout.Begin({0, 0, INT_MAX - 2, INT_MAX - 2}, OxTextFlags::None);
    EXPECT_EQ(layout.GetLineCount(), 3);
    EXPECT_EQ(layout.GetTotalHeight(), 36);
    EXPECT_EQ(layout.GetMaxWidth(), 50);
}

TEST(Font, LoadsAndSizes)
{
    OxFont font;
    font.LoadFromFile(FONTS "DejaVuSans-Bold.ttf");
    EXPECT_EQ(font.GetName(), OxString("DejaVu Sans"));
    EXPECT_TRUE(font.IsBold() && !font.IsItalic());
    font.SetSize(12);
    const OxGlyph* glyph = font.GetGlyph('A');
    // Asking twice gives the same pointer, so a glyph is kept rather than made again.
    EXPECT_EQ(font.GetGlyph('A'), glyph);
    EXPECT_GT(glyph->mask.GetHeight(), 7);
    EXPECT_EQ(glyph->topOffset + glyph->mask.GetHeight(), font.GetAscent()); // stands on the baseline
    // A blank has nothing to draw but still moves the pen.
    EXPECT_TRUE(font.GetGlyph(' ')->mask.IsEmpty());
    EXPECT_GT(font.GetGlyph(' ')->advance, 0);
    EXPECT_GE(font.GetLineHeight(), font.GetAscent() + font.GetDescent());

    int height = font.GetLineHeight(), width = font.GetTextWidth("Width");
    font.SetSize(-24, -24);
    EXPECT_GT(font.GetLineHeight(), height * 3 / 2);
    EXPECT_GT(font.GetTextWidth("Width"), width * 3 / 2);

    // Neither style is made up twice, and the order of requests doesn't matter.
    font.LoadFromFile(FONTS "DejaVuSans.ttf");
    font.SetSize(20);
    // Measured before a style is set, as the base for the factor below. Widening twice would give
    // about 1.56 times this advance instead of 1.25.
    int plain = font.GetGlyph('H')->advance;
    font.SetStyle(false, true);
    font.SetStyle(true, false);
    font.SetStyle(true, true);
    EXPECT_NEAR(font.GetGlyph('H')->advance, plain * 1.25, 1);
    EXPECT_TRUE(font.IsBold() && font.IsItalic());
}

TEST(Font, LoadsFromMemoryAndRefusesOtherFiles)
{
    OxMemoryStream contents;
    OxStdFileStream(FONTS "DejaVuSans.ttf", OxStdFileStream::ForReading).CopyTo(contents);
    OxFont font;
    font.LoadFromMemory(contents.GetBuffer().GetData(), (int)contents.GetSize());
    EXPECT_EQ(font.GetName(), OxString("DejaVu Sans Book"));
    EXPECT_EQ(GetError([&] { font.LoadFromFile("/etc/passwd"); }),
              "Invalid file contents. Unknown font file format.");
    // The first 7 bytes pass as the start of a font but can't be read as one, hence a different
    // message from that for a file of another kind.
    EXPECT_EQ(GetError([&] { font.LoadFromMemory(contents.GetBuffer().GetData(), 7); }),
              "Invalid file contents. Invalid font file format.");
    // A failed load also drops the font loaded before: nothing has a width, and no size is
    // accepted.
    EXPECT_EQ(font.GetTextWidth("abc"), 0);
    EXPECT_EQ(GetError([&] { font.SetSize(12); }), "Unable to accept required font size.");
}

TEST(Font, FindsSystemFonts)
{
    EXPECT_TRUE(OxFont::FindSystemFont("dejavu serif", true, false, false).IsBold());
    EXPECT_EQ(GetError([] { OxFont::FindSystemFont("Nothing", false, false, true); }),
              "Font Nothing was not found in the system.");
    // The last argument decides whether a family without the exact style will do. With false it is
    // refused; the same request with true below succeeds and reports both styles. This relies on
    // the system having no bold italic face of this family.
    EXPECT_EQ(GetError([] { OxFont::FindSystemFont("DejaVu Serif", true, true, false); }),
              "Font DejaVu Serif was not found in the system with correct styles.");
    OxFont font;
    font.LoadSystemFont("DejaVu Serif", true, true, true);
    EXPECT_TRUE(font.IsBold() && font.IsItalic());
}

TEST(Font, TakesWhatItLacksFromOtherFonts)
{
    constexpr char16_t Aleph = 0x5D0, Unassigned = 0x378;
    OxFont font;
    font.LoadFromFile(FONTS "DejaVuSansMono.ttf");
    font.SetSize(40);
    int own = font.GetGlyph('a')->advance;
    // In a font of fixed width its own glyphs share one advance, so a different one shows that the
    // letter came from another font. For a code no font has, the font's own substitute is used,
    // with the usual advance.
    EXPECT_NE(font.GetGlyph(Aleph)->advance, own);
    EXPECT_EQ(font.GetGlyph(Unassigned)->advance, own);
}

TEST(Font, MeasuresTexts)
{
    OxFont font;
    font.LoadFromFile(FONTS "DejaVuSansMono.ttf");
    font.SetSize(10);
    font.SetCharacterSpacing(1);
    int width = font.GetTextWidth("a"), used;
    EXPECT_EQ(font.GetTextWidth(""), 0);
    EXPECT_EQ(width, font.GetGlyph('a')->advance + 1);
    // Measuring stops before the line break, so two characters are counted however much room is
    // left.
    EXPECT_EQ(font.MeasureText("ab\ncd", 1000, &used), 2);
    EXPECT_EQ(used, 2 * width);
    EXPECT_EQ(font.MeasureText("ab", width - 1, &used), 0);
    EXPECT_EQ(used, 0);
    // Seven characters would fit, but the break goes back to behind the last blank, which is
    // counted: "ab cd " has 6.
    EXPECT_EQ(font.FitText("ab cd ef", 7 * width), 6);
    EXPECT_EQ(font.FitText("ab cd ef", 5 * width), 6); // the blank needs no room
    EXPECT_EQ(font.FitText("ab cd ef", 8 * width), 8);
    // Without a blank the word is cut where the room ends.
    EXPECT_EQ(font.FitText("abcdef", 4 * width), 4);
    // The line break ends the line and is counted too, so the next one can begin at the result.
    EXPECT_EQ(font.FitText("ab\ncd", 4 * width), 3);
}

namespace {
struct Shadowed : OxDrawerToOxBitmap {
    Shadowed(OxBitmap* bitmap, int alpha) : OxDrawerToOxBitmap(bitmap) { textShadowAlpha = (uint8_t)alpha; }
};
} // namespace

TEST(Drawer, Text)
{
    OxFont font;
    font.LoadFromFile(FONTS "DejaVuSans.ttf");
    font.SetSize(12);
    OxColor ink = OxColor::FromRGB(255, 255, 255);
    OxBitmap plain(40, 20), shadowed(40, 20), nothing(40, 20);
    Shadowed(&plain, 0).AlignedTextOut(font, {2, 1, 39, 19}, "Hi", OxTextFlags::None, ink, OxColorOp::Copy);
    Shadowed(&shadowed, 100)
        .AlignedTextOut(font, {2, 1, 39, 19}, "Hi", OxTextFlags::None, ink, OxColorOp::Copy);
    Shadowed(&nothing, 100)
        .AlignedTextOut(font, {2, 1, 39, 19}, "Hi", OxTextFlags::None, ink.WithAlpha(0), OxColorOp::Copy);
    Shadowed(&nothing, 100)
        .AlignedTextOut(font, {2, 1, 39, 19}, "Hi", OxTextFlags::None, ink, OxColorOp::None);

    const OxGlyph& glyph = *font.GetGlyph('H');
    int drawn = 0;
    for (int y = 0; y < 20; y++)
        for (int x = 0; x < 40; x++) {
            OxColor pixel = plain.GetRow(y)[x];
            // Turns a bitmap pixel into a pixel of the glyph's mask by taking off the rectangle's
            // corner (2, 1) and the glyph's own offsets.
            int mx = x - 2 - glyph.left, my = y - 1 - glyph.topOffset;
            if (mx >= 0 && mx < glyph.mask.GetWidth() && my >= 0 && my < glyph.mask.GetHeight()) {
                EXPECT_EQ(pixel.alpha, glyph.mask.GetValue(mx, my));
            }
            // The shadow is the text moved one pixel right and down, so its strength comes from
            // the upper left neighbour. The first row and column have none.
            OxColor shade = x && y ? plain.GetRow(y - 1)[x - 1] : OxColor{0, 0, 0, 0};
            if (!pixel.alpha) {
                // Full coverage gives 255 * 101 >> 8 = 100, exactly the shadow's opacity. This is
                // compared just where the letter itself is transparent, as elsewhere its ink is
                // mixed in.
                EXPECT_EQ(shadowed.GetRow(y)[x], OxColor::FromRGB(0, 0, 0, shade.alpha * 101 >> 8));
            }
            drawn += pixel.alpha > 0;
            EXPECT_EQ(nothing.GetRow(y)[x], OxColor::FromRGB(0, 0, 0, 0));
        }
    // Guards against a blank picture, for which the shadow comparisons would prove nothing.
    EXPECT_GT(drawn, 30);
}
