/*
 * Loads small XML documents into a window of 200x100 and compares where the layouts put the
 * controls, what they leave over and how much room they need at least. A style without borders,
 * with a font of equal widths and gaps of 4, makes each number one that can be worked out by hand.
 * Tables of documents cover the usual cases, and places and sizes are compared as text, so that a
 * failure shows all of them at once. Later tests set up controls directly, for flags, windows,
 * cells, wrapped text and the cells of a grid.
 */
#include "LayoutStyle.h"
#include "gui/ControlContent.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"

#include <gtest/gtest.h>

namespace {
class Window : public OxControl {
public:
    explicit Window(const char* layouts) : OxControl(nullptr, "window")
    {
        SetStyle(&style);
        size = {200, 100};
        OxXMLItem document;
        LoadXml(document, std::string("<window>") + layouts + "</window>");
        LoadFromXml(document);
    }
    // The style is a member and is gone before the base class is destroyed, so the children that
    // use it have to be deleted here.
    ~Window() override { DeleteChildren(); }

    // The places of the children, and what is left of the window: "x,y wxh ... > x,y wxh"
    std::string Place()
    {
        // Measures the children but not the window, which might take on the size of its contents,
        // as a later test shows, and lose its 200x100.
        for (OxControl* child : GetChildren())
            child->DetectMinimalSize();
        ArrangeChildren();
        std::string text;
        for (OxControl* child : GetChildren())
            text += GetPlace(child->position, child->GetCurrentSize()) + " ";
        if (clientRect.IsEmpty())
            return text + "> nothing";
        return text + "> " +
               GetPlace({clientRect.x1, clientRect.y1}, {clientRect.GetWidth(), clientRect.GetHeight()});
    }

    // Sets the size of the window to nothing, so a test that also wants Place needs another
    // window.
    std::string GetMinimalSize()
    {
        size = {0, 0};
        DetectMinimalSize();
        return std::to_string(minimalSize.x) + "x" + std::to_string(minimalSize.y);
    }

private:
    static std::string GetPlace(Point position, Point size)
    {
        return std::to_string(position.x) + "," + std::to_string(position.y) + " " + std::to_string(size.x) +
               "x" + std::to_string(size.y);
    }

    LayoutStyle style;
};

// Returns the message of what is thrown while loading, or an empty text if the document loads.
// Nothing is arranged.
std::string GetError(const char* layouts)
{
    try {
        Window window(layouts);
        return "";
    } catch (const OxException& exception) {
        return exception.message.ToUTF8().GetChars();
    }
}
} // namespace

// A ratio of 0 keeps a control at its own size instead of giving it a share of the room. The space
// at the end lets further attributes follow when the literals are joined.
#define FIXED "layoutratiox='0' layoutratioy='0' "

// Room is shared by ratio, 100 unless given, once gaps and fixed sizes are taken off. In the first
// strip 100 - 4 = 96 is shared 100 to 50, which gives 64 and 32, and the strip of 20 with its gap
// leaves the window from 24 on. In the second the space of -4 cancels the gap: a third of 200 is
// 66, and the remaining 134 gives 67 twice. In the third the spacing of 6 adds to the gap, so the
// second control begins at 30 + 4 + 6 = 40.
TEST(Layouts, PlaceChildrenAndLeaveTheRest)
{
    // Borders count on both sides of a control: with 3 above and below, the second one begins at 3
    // + 10 + 3 + 4 + 3 = 23. In a grid a column is as wide as its widest control: with columns of
    // 30 and 50 the spanning control gets 30 + 4 + 50 = 84, and one 8 high is centred in a row of
    // 10, at 1. Columns that repeat in groups of two share their widths, so the third is 10 and
    // the fourth 40, like the first and second. A vertical fill gives the rows that aren't fixed
    // (100 - 20 - 8) / 2 = 36 each.
    const struct {
        const char* layouts;
        // In the form that Place returns. A border wider than the window still leaves a strip of
        // 1, as in "150,0 1x100", not a negative width.
        const char* places;
    } cases[] = {
        // Strips: the second control takes what rounding leaves.
        {"<left><control sizex='20'/><control sizex='20' layoutratioy='50'/></left>",
         "0,0 20x64 0,68 20x32 > 24,0 176x100"},
        {"<top layoutspace='-4'><control sizey='9'/><control sizey='5'/><control/></top>",
         "0,0 66x9 66,0 67x9 133,0 67x9 > 0,9 200x91"},
        {"<bottom><control " FIXED "sizex='30' sizey='10' space='6'/><control sizey='20'/></bottom>",
         "0,85 30x10 40,80 160x20 > 0,0 200x76"},
        {"<right><control visible='0' sizex='20'/></right>", "0,0 20x0 > 0,0 200x100"},

        // Borders lie around controls of any kind.
        {"<left deflayoutborderx='2' deflayoutbordery='3'>"
         "<control " FIXED "layoutplacement='left,top' sizex='20' sizey='10'/><control sizex='20'/></left>",
         "2,3 20x10 2,23 20x74 > 28,0 172x100"},

        // What fills leaves nothing to those behind it, not even to the client control.
        {"<horizontal><control/><control layoutratiox='300'/></horizontal><control clientlayout='1'/>",
         "0,0 49x100 53,0 147x100 0,0 0x0 > nothing"},
        {"<occupyborder x1='1' y1='2' x2='3' y2='4'/><control clientlayout='1'/>", "1,2 196x94 > 1,2 196x94"},
        {"<occupyborder x1='150' x2='150'/>", "> 150,0 1x100"},

        // One of several
        {"<overlay><control visible='0'/><control " FIXED "sizex='30' sizey='10'/><control/></overlay>",
         "0,0 0x0 0,0 30x10 0,0 0x0 > 33,13 167x87"},

        // A frame with a corner: the strip beside it keeps clear.
        {"<corner><control target='corner0' minclientsizex='10' minclientsizey='10' " FIXED "/>"
         "<control target='left' minclientsizex='20'/><control target='Bottom' minclientsizey='9'/></corner>",
         "7,0 10x10 0,14 24x73 24,87 176x13 > 28,14 172x69"},

        // Grids
        {"<grid columns='2'><control " FIXED "sizex='30' sizey='10'/><control " FIXED "sizex='50' sizey='8'/>"
         "<control hspan='2' sizey='5'/><control " FIXED "sizex='7' sizey='5'/></grid>",
         "0,0 30x10 34,1 50x8 0,14 84x5 0,23 7x5 > 0,32 200x68"},
        {"<grid columns='2'><control sizey='10'/><control " FIXED "sizex='60' sizey='10'/></grid>",
         "0,0 136x10 140,0 60x10 > 0,14 200x86"},
        {"<grid columns='4' columnspancount='2'>"
         "<control " FIXED "sizex='10' sizey='1'/><control " FIXED "sizex='40' sizey='1'/>"
         "<control " FIXED "sizex='10' sizey='1'/><control sizex='5' sizey='1'/></grid>",
         "0,0 10x1 14,0 40x1 58,0 10x1 72,0 40x1 > 0,5 200x95"},
        {"<grid verticalfill='1'><control " FIXED "sizey='20'/><control/><control/></grid>",
         "0,0 0x20 0,24 200x36 0,64 200x36 > nothing"},
        {"<grid columns='2'><control " FIXED "sizex='100' sizey='1' hspan='2'/>"
         "<control " FIXED "sizex='30' sizey='1'/><control " FIXED "sizex='41' sizey='1'/></grid>",
         "0,0 100x1 0,5 30x1 49,5 41x1 > 0,10 200x90"},
        {"<grid columns='2'><control sizey='9'/><control " FIXED "visible='0' sizex='250' sizey='9'/></grid>",
         "0,0 196x9 200,0 250x9 > 0,13 200x87"},
    };
    for (auto [layouts, places] : cases)
        EXPECT_EQ(Window(layouts).Place(), places) << layouts;
}

// Sizes add up along a layout, and the largest counts across it: 30 at the bottom, a gap of 4 and
// 40 at the left need a height of 74, while the width is the larger of 9 and 20.
TEST(Layouts, TellWhatTheyNeed)
{
    // Where room is shared, the neediest share sets the scale. A control that needs 20 and gets
    // one part of four requires 80 in all, and the gap makes it 84. In the grid 30 at a ratio of
    // 50 requires 60 for the column at 100, and with the fixed 10 and two gaps this is 108. In the
    // overlay a hidden control counts as well, since its turn may come: its 50 and the height of
    // 20 of the other give 50x20.
    const struct {
        const char* layouts;
        const char* size;
    } cases[] = {
        {"", "0x0"},
        {"<control posx='100' posy='20' sizex='40' sizey='10'/>", "140x30"},

        // The gap behind docked controls counts only when something follows.
        {"<top><control " FIXED "sizex='9' sizey='30'/></top>", "9x30"},
        {"<top><control " FIXED "sizex='9' sizey='30'/></top><control minclientsizey='50' clientlayout='1'/>",
         "9x84"},
        {"<bottom><control " FIXED "sizex='9' sizey='30'/></bottom><left><control " FIXED
         "sizex='20' sizey='40'/></left>",
         "20x74"},

        // Every share is large enough.
        {"<top><control layoutratiox='300' minclientsizex='10' minclientsizey='1'/>"
         "<control minclientsizex='20'/></top>",
         "84x1"},
        {"<grid columns='3'><control minclientsizex='30' minclientsizey='9' layoutratiox='50'/>"
         "<control minclientsizex='20'/><control " FIXED "sizex='10'/></grid>",
         "108x9"},

        // The largest of those that take turns
        {"<overlay><control visible='0' minclientsizex='50'/><control minclientsizey='20'/></overlay>",
         "50x20"},
        {"<occupyborder x1='8' y1='8' x2='8' y2='8'/><top><control " FIXED "sizex='9' sizey='30'/></top>",
         "25x46"},
        {"<corner><control target='corner3' minclientsizex='10' minclientsizey='10'/></corner>"
         "<control clientlayout='1' minclientsizex='50' minclientsizey='50'/>",
         "64x64"},
    };
    for (auto [layouts, size] : cases)
        EXPECT_EQ(Window(layouts).GetMinimalSize(), size) << layouts;
}

TEST(Layouts, FlagsTellWhatSizesFollowFrom)
{
    using enum OxControlFlag;
    // Against the usual result, 100x80 9x30 100x100, each row shows what its flag changes. Without
    // measuring, or with a fixed least size, the 60x20 set beforehand stays. Without the layouts
    // the contents count for nothing, 0x0. The other two flags pass the measured 9x30 on to the
    // ratio or to the size itself.
    const struct {
        OxControlFlag flag;
        bool on;
        const char* sizes; // its own, the least, and the ratio
    } cases[] = {
        {DetectMinimal, true, "100x80 9x30 100x100"},    {DetectMinimal, false, "100x80 60x20 100x100"},
        {DetectLayouts, false, "100x80 0x0 100x100"},    {FixedMinimalSize, true, "100x80 60x20 100x100"},
        {RatioFromMinimal, true, "100x80 9x30 9x30"},    {ShrinkToMinimal, true, "9x30 9x30 100x100"},
        {StyleDefaultSize, false, "100x80 9x30 100x100"}};
    for (auto [flag, on, sizes] : cases) {
        Window window("<control sizex='100' sizey='80'><top><control " FIXED
                      "sizex='9' sizey='30'/></top></control>");
        OxControl& control = *window.GetChildren()[0];
        // Differs from the 9x30 of the contents, so that a size that was kept can be told from one
        // that was measured.
        control.minimalSize = {60, 20};
        control.Set(flag, on);
        control.DetectMinimalSize();
        std::string text;
        for (OxControl::Point size : {control.size, control.minimalSize, control.layoutRatio})
            text += (text.empty() ? "" : " ") + std::to_string(size.x) + "x" + std::to_string(size.y);
        EXPECT_EQ(text, sizes) << (int)flag;
    }
    // A free window keeps its 200x100, any other takes the size of its contents, 30x20.
    for (bool isFree : {false, true}) {
        Window window("<control sizex='30' sizey='20'/>");
        window.Set(FreeWindowSize, isFree);
        window.DetectMinimalSize();
        EXPECT_EQ(window.size, isFree ? OxControl::Point(200, 100) : OxControl::Point(30, 20));
    }
}

// It opens as large as its contents would like to be, and the user can make it as small as they can be.
TEST(Layouts, WindowsAdaptToTheirContentsOnce)
{
    // The first value goes into the attribute "adaptsize", the second is how far the window then
    // opens beyond its least size, in both directions.
    for (auto [adapts, more] : {std::pair(true, 96), {false, 0}}) { // pixels than the graph needs
        Window window("");
        for (auto flag : {OxControlFlag::AutoSaveState, OxControlFlag::MoveToCenter, OxControlFlag::Adapted})
            window.Set(flag, false);
        auto* graph = new OxGraphEditor(&window, "graph");
        OxXMLItem element("graph");
        element.SetAttribute("adaptsize", adapts);
        graph->LoadFromXml(element);
        window.SetClientControl(graph);
        // Without a size of its own the window has to take one from its contents.
        window.size = {};
        window.RealizeWindow();
        EXPECT_EQ(window.size - window.minimalSize, OxControl::Point(more, more));
        // The additional room is given only on opening. If it were added again here, the window
        // could never reach its least size.
        window.SetSize(window.minimalSize.x, window.minimalSize.y);
        EXPECT_EQ(window.size, window.minimalSize);
    }
}

TEST(Layouts, PlaceControlsInTheirCells)
{
    LayoutStyle style;
    OxControl control(nullptr);
    control.SetStyle(&style);
    control.layoutBorder.x = 2;
    const struct {
        // The cell runs from 0 to 99, both included, and the border of 2 leaves 96 of its 100
        // pixels. With a ratio of 0 the control keeps its width of 10 and the placement decides:
        // centred, it begins at 2 + (96 - 10) / 2 = 45. With 100 it takes all 96, and the
        // placement no longer matters.
        int ratio, placement, left, width;
    } cases[] = {{0, OxAlignment::Left, 2, 10},
                 {0, OxAlignment::Right, 87, 10},
                 {0, OxAlignment::Center, 45, 10},
                 {100, OxAlignment::Center, 2, 96}};
    for (auto [ratio, placement, left, width] : cases) {
        // PlaceInCell changes the size, so each case begins with 10 again.
        control.size = {10, 10};
        control.layoutRatio.x = ratio;
        control.layoutPlacement = (uint8_t)placement;
        control.PlaceInCell({0, 0, 99, 9});
        EXPECT_EQ(control.position.x, left);
        EXPECT_EQ(control.size.x, width);
    }
}

// Text that wraps is as high as its width makes it.
TEST(Layouts, WrappedTextTakesTheHeightItNeeds)
{
    Window window("");
    auto* text = new OxControlContent(&window, "text", OxContentDataRef::FromText("three short words"));
    text->Set(OxControlFlag::Plastic);
    text->controlType = OxControlType::Empty;
    (new OxLayoutTop(&window))->Add(text);
    // One letter is enough to measure, since all have the same width in this font.
    int line = window.GetStyleFont(0).GetLineHeight(), advance = window.GetStyleFont(0).GetTextWidth("x");
    // The text has 17 letters and fits 17 columns in one line. At 16 the last word wraps, at 11
    // "three short" just fits, and at 10 each word has a line of its own.
    for (auto [columns, lines] : {std::pair(17, 1), {16, 2}, {11, 2}, {10, 3}}) {
        window.size = {columns * advance, 100};
        // Only the width has changed, and no minimal size is detected in between: arranging alone
        // must find the new height.
        window.ArrangeChildren();
        EXPECT_EQ(text->size.y, lines * line) << columns;
        EXPECT_EQ(window.clientRect.y1, lines * line + 4);
    }
}

TEST(Layouts, GridsFillUpAgain)
{
    Window window("<grid columns='2'><control/><control/><control/></grid>");
    auto& grid = static_cast<OxLayoutGrid&>(*window.layouts[0]);
    EXPECT_EQ(grid.GetRowCount(), 2);
    delete window.GetChildren()[2]; // its row goes as well, and the next control begins it again
    EXPECT_EQ(grid.GetRowCount(), 1);
    // Goes into the first cell of the second row, the one that has just become free.
    grid.AddFromXml(new OxControl(&window));
    EXPECT_EQ(grid.GetRowCount(), 2);
    EXPECT_EQ(grid.GetControls().GetCount(), 3);

    // The control in the second column is dropped from the grid, and the two in the first column
    // remain.
    grid.SetColumnCount(1);
    EXPECT_EQ(grid.GetControls().GetCount(), 2);
    grid.SetRowCount(1);
    // The only row is occupied, so skipping two cells passes over rows two and three, and the next
    // control begins the fourth.
    grid.AdvanceCells(2);
    grid.AddFromXml(new OxControl(&window));
    EXPECT_EQ(grid.GetRowCount(), 4);
    // The window isn't in the grid, and removing what isn't there is an error, not ignored.
    EXPECT_THROW(grid.Remove(&window), OxException);
}

TEST(Layouts, RefuseWhatHasNoPlace)
{
    // An unknown target and a missing one are refused with the same message.
    for (const char* document :
         {"<corner><control target='middle'/></corner>", "<corner><control/></corner>"})
        EXPECT_EQ(GetError(document), "Invalid target for corner layout.");
    EXPECT_EQ(GetError("<occupyborder><control/></occupyborder>"),
              "Service \"add control to occupy-space layout\" is not implemented.");
    // An element that names no known layout raises no error, even with a control inside.
    EXPECT_EQ(GetError("<top><unknown><control/></unknown></top>"), "");
}
