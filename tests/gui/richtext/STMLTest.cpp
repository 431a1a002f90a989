/*
 * Checks how markup is parsed, measured and drawn by turning pictures into text. Page stands in
 * for a real drawer: it gives OxSTML a font of equal widths and one-cell images, catches the calls
 * that would draw, and notes column, style and character by row. Draw() then joins the rows into a
 * string to compare. Measurements are checked in the same cells, so the expected numbers are lines
 * and columns, not pixels.
 */
#include "gui/richtext/STML.h"
#include "graphics/Bitmap.h"
#include "graphics/Drawer.h"
#include "graphics/Font.h"

#include <gtest/gtest.h>

#include <map>

namespace {
// Notes where characters and images are drawn, in cells of a font of equal widths: "0:ab* 3:cd | 0:#" is two
// words and an image below them. Bold text is marked by a star, colours by the first letter of their names.
class Page : public OxDrawer {
public:
    Page()
    {
        // Index 0 is the regular font and 1 the bold one. GetFont and AlphaMaskBlt rely on this
        // order.
        const char* files[] = {"DejaVuSansMono.ttf", "DejaVuSansMono-Bold.ttf"};
        for (int i = 0; i < 2; i++) {
            fonts[i].LoadFromFile(OxString("/usr/share/fonts/truetype/dejavu/") + files[i]);
            fonts[i].SetSize(10);
        }
        // Any character would do, since they are equally wide. The icon gets the size of one cell
        // so that an image takes exactly one column.
        cellWidth = fonts[0].GetGlyph('x')->advance;
        cellHeight = fonts[0].GetLineHeight();
        icon.CreateSystemBitmap(cellWidth, cellHeight);
    }

    int GetCellWidth() const { return cellWidth; }
    int GetCellHeight() const { return cellHeight; }

    OxFont* GetFont(OxStdFont id) override { return &fonts[id == OxStdFont::Bold]; }
    OxBitmap* GetIcon(OxStdIcon) override { return &icon; }
    OxBitmap* GetBitmap(OxStdBitmap) override { return &icon; }
    // The number of the colour is hidden in its channels. AlphaMaskBlt passes red on, and Add
    // finds the name by it.
    OxColor GetColor(OxStdColor id) override { return OxColor::FromRGB(id, id, id); }
    // Metrics are one cell too, so a cell with width=MaxStdIconSizeX has room for one character.
    int GetMetric(OxStdMetric) override { return cellWidth; }
    int GetStateMetric() override { return 255; }
    int ScaleX(int size) override { return size; }
    int ScaleY(int size) override { return size; }

    void AlphaMaskBlt(const OxRectangle& to, const OxAlphaMask& mask, int, int, OxColor color,
                      OxColorOp) override
    {
        // A mask doesn't tell its character, so it is looked up by address among the glyphs of
        // both fonts. This needs GetGlyph to return the same object as it did for the drawing.
        // Taking off the glyph's own offsets gives the start of its cell. Spaces and characters
        // beyond ASCII are not noted; they show as gaps in the columns.
        for (OxFont& font : fonts)
            for (char16_t code = '!'; code < 127; code++)
                if (const OxGlyph* glyph = font.GetGlyph(code); &glyph->mask == &mask)
                    Add(to.x1 - glyph->left, to.y1 - glyph->topOffset, (char)code, &font == &fonts[1],
                        color.red);
    }
    void StretchBlt(const OxRectangle& to, const OxBitmap&, const OxRectangle&, uint8_t, OxColorOp) override
    {
        Add(to.x1, to.y1, '#', false, 0);
    }
    void Rectangle(const OxRectangle&, OxColor, OxColorOp) override {}
    void FillRectangle(const OxRectangle&, OxColor, OxColorOp) override {}
    void FillRectangleGradient(const OxRectangle&, OxColor, OxColor, OxGradientDirection, OxColorOp) override
    {
    }

    std::string Draw(const OxSTML& text, int columns)
    {
        lines.clear();
        OxSTML copy(text);
        // The right edge counts as inside, hence the -1: "ab cd" still fits into five columns.
        copy.DrawInRect(*this, {0, 0, columns * cellWidth - 1, 100 * cellHeight});
        std::string result;
        int row = 0;
        for (auto& [at, line] : lines) {
            // Writes a bar for each row passed, so an empty row shows as two bars in succession,
            // and text that starts in the second row begins with one.
            for (; row < at; row++)
                result += "| ";
            result += line.text + line.style + " ";
        }
        // Takes off the last space. When nothing was drawn the size is 0 and so is what is
        // subtracted.
        return result.substr(0, result.size() - !result.empty());
    }

private:
    struct Line {
        std::string text, style;
        // No column equals -1, so the first character of a line starts a new run.
        int end = -1;
    };

    void Add(int x, int y, char character, bool bold, int color)
    {
        // The division rounds down, so whatever starts within the height of a row belongs to it.
        Line& line = lines[y / cellHeight];
        std::string style = std::string(bold ? "*" : "") + (color ? OxStdColor::Identifiers[color][0] : ' ');
        // Plain text leaves a single space here. Then nothing is found, npos + 1 is 0, and the
        // whole string is erased.
        style.erase(style.find_last_not_of(' ') + 1);
        // A gap or another style starts a new run, with its column in front; the style of the run
        // before is written first. "<b>a</b>b" becomes "0:a* 1:b".
        if (int column = x / cellWidth; column != line.end || style != line.style) {
            line.text += line.text.empty() ? "" : line.style + " ";
            line.text += std::to_string(column) + ":";
        }
        line.text += character;
        line.style = style;
        line.end = x / cellWidth + 1;
    }

    OxFont fonts[2];
    OxBitmap icon;
    int cellWidth, cellHeight;
    std::map<int, Line> lines;
};

// Parsing happens in the constructor, so creating the text is enough to see it refused.
bool IsRefused(const OxString& markup)
{
    try {
        OxSTML text(markup);
    } catch (const OxException&) {
        return true;
    }
    return false;
}
} // namespace

TEST(STML, DrawsWhatTheMarkupSays)
{
    // In the rows of a table the columns follow from the widths: of 8 columns, width=50% takes 4,
    // and the two cells without a width get 2 each, so they start at 4 and 6.
    struct {
        const char* markup;
        int columns;
        const char* expected;
    } const cases[] = {
        {"ab cd", 5, "0:ab 3:cd"},
        {"<left>ab cd", 4, "0:ab | 0:cd"},
        {"<p singleline=1>ab cd", 4, "0:ab 3:cd"},
        {"ab&#10;&lt;b&gt;", 9, "0:ab | 0:<b>"},
        {"a<p/>b<p>c", 9, "0:a | | 0:b | 0:c"},
        {"<p> a<p>b<b> c", 9, "0:a | 0:b 2:c*"},
        {"<center>a</center>b<right>c", 3, "1:a | 1:b | 2:c"},
        // A closing tag ends the innermost style, whichever it names.
        {"<b>a</i>b</b>c", 9, "0:a* 1:bc"},
        {"<cred>a<cblue>b</cblue>c</cred>d", 9, "0:ar 1:bb 2:cr 3:d"},
        {"<tagset name=\"key\"><b><cred></tagset><key>A</key>b", 9, "0:A*r 1:b"},
        {"a<img icon=ok>b<img>c", 9, "0:a#bc"},
        {"a<img number=7>b<img id=logo>c<img number=8>d", 9, "0:a#b#cd"},
        // Cells without a width share what is left; text between cells is dropped.
        {"<tr>x<td padding=0 width=50%>a</td>y<td padding=0>b<td padding=0>c</tr>d", 8, "0:a 4:b 6:c | 0:d"},
        {"<tr><td padding=0 autosize=1>ab<td padding=0 width=MaxStdIconSizeX>c<td padding=0>d", 9, "0:abcd"},
        {"<tr height=28><td padding=0 valign=bottom>a", 9, "| 0:a"},
        {"<tr><td padding=0>a<tr><td padding=0>b</td></tr></tr>c", 9, "0:a | 0:b | 0:c"},
        // Closing tags without an opening one, and cells without a row
        {"</tr></li></b></ci><td>a</td>b", 9, "0:ab"},
    };
    Page page;
    // In the case with height=28 the text starts at 28 minus one line. That is in the second row
    // if two lines are no higher than 28.
    ASSERT_LE(2 * page.GetCellHeight(), 28);
    for (auto& [markup, columns, expected] : cases) {
        OxSTML text(markup);
        // Images 7 and "logo" are set, the latter under the number made of its four letters.
        // Number 8 is not, so it takes no room: c and d stay together.
        text.SetImage(7, OxStdIcon::OK);
        text.SetImage((int)OxString("logo").ToFourCC(), OxStdBitmap::Yes);
        EXPECT_EQ(page.Draw(text, columns), expected) << markup;
    }
}

TEST(STML, MeasuresInLinesAndColumns)
{
    struct {
        const char* markup;
        // For "abc de fgh" the longest word needs 3 columns and the whole 10. In 5 columns no two
        // words fit together, which makes 3 lines; with 6, "abc de" fits and 2 are enough.
        int minimalWidth, naturalWidth, heightAt5, widthForTwoLines;
    } const cases[] = {
        {"", 0, 0, 0, 0},
        {"<p>", 0, 0, 1, 0},
        {"abc de fgh", 3, 10, 3, 6},
        {"<p singleline=1>abc de", 6, 6, 1, 6},
        {"a<img icon=ok>b c", 3, 5, 1, 3},
        {"<tr><td padding=0>abc<td padding=0>de f</tr>", 6, 8, 2, 6},
    };
    Page page;
    for (auto& expected : cases) {
        OxSTML text(expected.markup);
        int width = page.GetCellWidth(), height = page.GetCellHeight(), naturalWidth;
        EXPECT_EQ(text.MeasureHeight(page, 5 * width, &naturalWidth), expected.heightAt5 * height)
            << expected.markup;
        // Without a limit nothing wraps, and this call overwrites the width that the first one
        // stored.
        text.MeasureHeight(page, OxSTML::Unlimited, &naturalWidth);
        EXPECT_EQ(naturalWidth, expected.naturalWidth * width) << expected.markup;
        EXPECT_EQ(text.ComputeMinimalWidth(page), expected.minimalWidth * width) << expected.markup;
        // The width found may be some pixels off a full column, so it is rounded to the nearest
        // one.
        EXPECT_EQ((text.FindWidthForHeight(page, 2 * height) + width / 2) / width, expected.widthForTwoLines)
            << expected.markup;
    }
}

TEST(STML, NamesOfUsersStayText)
{
    // The second string ends in the first half of a surrogate pair; halfPair + 1 below is that
    // half alone.
    const char16_t hebrew[] = u"\u05D0\u05D1", halfPair[] = {'a', 0xD83D, 0}, pair[] = u"\U0001F39B";
    OxString longName;
    longName.AppendChars('n', 300);
    Page page;
    for (const OxString& name : {OxString("</td><b>\"&lt;"), longName, OxString(hebrew), OxString(halfPair),
                                 OxString(pair), OxString(halfPair + 1)}) {
        OxSTML text("<tr><td padding=0 width=50%><p singleline=1>" + OxSTML::Escape(name) +
                    "</td><td padding=0>end</td></tr>");
        std::string drawn = page.Draw(text, 1000);
        // Half of 1000 columns is 500. "end" starts there just if the name, even with 300
        // characters, stays within its cell and its "</td>" is not taken for a tag. A star would
        // mean that its "<b>" was.
        EXPECT_TRUE(drawn.ends_with("500:end")) << drawn;
        EXPECT_EQ(drawn.find('*'), std::string::npos) << drawn;
    }
    EXPECT_EQ(page.Draw(OxSTML(OxSTML::Escape("<b>&amp;\"")), 99), "0:<b>&amp;\"");
}

TEST(STML, AbsurdMarkupIsHarmless)
{
    OxString rows;
    // No row is closed, so each one lies in the cell of the one before, a thousand deep.
    for (int i = 0; i < 1000; i++)
        rows += "<tr><td autosize=1>";
    EXPECT_TRUE(IsRefused(rows));
    // The tag is defined by itself, so replacing it would never end.
    EXPECT_TRUE(IsRefused("<tagset name=a><a><a></tagset><a>"));
    EXPECT_TRUE(IsRefused("<b"));

    Page page;
    // Most of these numbers are beyond an int, others are negative or not a number, and the
    // indicator's range is empty. Drawing has to come to an end with them, even in a width of no
    // columns.
    OxSTML text(
        "<indicator min=1 max=1 value=nan width=99999999999 height=99999999999%>"
        "<hline size=-5 hspace=99999999999><tr padding=99999999999 height=99999999999><td width=999%>a"
        "<td padding=-9 width=999%>b</tr>");
    for (int columns : {0, 1, 100})
        page.Draw(text, columns);
    EXPECT_LE(text.ComputeMinimalHeight(page), OxSTML::Unlimited);
}
