/*
 * Tests controls that choose one of several things, and a splitter that divides its space. Tab
 * sets and selectors are bound to a variable of the test, so a click or key must show up there,
 * and a change made there must reach the control through Actualise. The window has to be realized
 * before the clicks, which are given in the control's own coordinates. The splitter is judged by
 * the widths its panels end up with.
 */
#include "gui/Panel.h"
#include "gui/TestWindow.h"
#include "gui/controls/Selector.h"
#include "gui/controls/Splitter.h"
#include "gui/controls/TabSet.h"
#include "values/ValueEnum.h"

TEST(TabSet, ShowsThePageOfTheSelectedTab)
{
    TestWindow window;
    int selected = 7;
    OxTabSet tabs(&window, "tabs", true);
    OxPanel pages[3] = {{&window, "a"}, {&window, "b"}, {&window, "c"}};
    tabs.size = {300, 20};
    tabs.BindSelected(&selected);
    // Limiting the number at once would lose a choice that was made for tabs still to come.
    EXPECT_EQ(selected, 7); // as long as there is nothing to choose from
    for (OxPanel& page : pages)
        tabs.AddTab(OxContentDataRef::FromText("tab"), &page);
    // With three tabs the largest index is 2, so 7 is brought down to it and the last page is
    // shown.
    tabs.Actualise();
    EXPECT_EQ(selected, 2);
    EXPECT_TRUE(pages[2].Is(OxControlFlag::Visible));

    TestLog log;
    tabs.OnNotify.AddHandler(&log, &TestLog::OnNotify);
    window.RealizeWindow();
    window.Click(tabs, {10, 5});
    EXPECT_EQ(selected, 0);
    EXPECT_TRUE(pages[0].Is(OxControlFlag::Visible));
    EXPECT_FALSE(pages[2].Is(OxControlFlag::Visible));
    window.Key(OxKey::Right);
    EXPECT_EQ(selected, 1);
    // One entry for the click and one for the key; the earlier correction from 7 to 2 came before
    // the handler was attached.
    EXPECT_EQ(log.Take(), "changed changed");
}

TEST(TabSet, TabsShareTheWidth)
{
    TestWindow window;
    OxTabSet tabs(&window, "tabs");
    tabs.AddTab(OxContentDataRef::FromText("of another time"));
    // The cleared tab must not count any more, neither in the widths nor in the indices.
    tabs.ClearTabs();
    for (const char* text : {"A", "a far longer text"})
        tabs.AddTab(OxContentDataRef::FromText(text));
    tabs.size = {300, 20};
    window.RealizeWindow();
    // Unfitted tabs end before x 290, so that click hits none and 0 stays selected. Fitted ones
    // fill the 300 pixels, and 290 is in the second. At 130 it depends on the shares: by text the
    // short first tab has ended, with equal widths it reaches to 150.
    struct {
        bool fits, equal;
        int x, selected;
    } const cases[] = {
        {false, false, 290, 0}, {true, false, 290, 1}, {true, false, 130, 1}, {true, true, 130, 0}};
    int before = 0;
    for (const auto& [fits, equal, x, selected] : cases) {
        tabs.equalWidths = equal;
        tabs.SetFitAllButtons(fits);
        int width, height = 0;
        tabs.GetContentSize(width, height);
        // The cases are ordered so that the width asked for doesn't shrink from one to the next.
        EXPECT_GE(width, before);
        before = width;
        window.Click(tabs, {x, 5});
        EXPECT_EQ(tabs.GetSelected(), selected) << x;
    }
    tabs.size.x = 100; // too narrow for both
    // Goes through the unfitted state first, so that anything it put at the right edge must be
    // gone again when the tabs are fitted.
    for (bool fits : {false, true})
        tabs.SetFitAllButtons(fits);
    window.Click(tabs, {98, 5}); // where there was a button to scroll them
    EXPECT_EQ(tabs.GetSelected(), 1);
}

TEST(Selector, EditsItsValue)
{
    TestWindow window;
    int mode = 2;
    OxValueEnum<OxEditorMode> value(&mode);
    OxSelector selector(&window, "mode", &value);
    selector.size = {100, 20};
    TestLog log;
    selector.OnNotify.AddHandler(&log, &TestLog::OnNotify);
    window.RealizeWindow();
    EXPECT_EQ(selector.GetSelected(), 2);
    window.Click(selector, {10, 5});
    EXPECT_EQ(mode, 0);
    // Three modes share 100 pixels, 33 for each and one left over. The click at x 99 lies on that
    // one, which has to belong to the last mode.
    window.Click(selector, {selector.size.x - 1, 5}); // the last one takes what doesn't divide
    EXPECT_EQ(mode, 2);
    EXPECT_EQ(log.Take(), "changed changed");
    mode = 1;
    // Takes over a change made from outside. Since the user did nothing, no notification may
    // follow.
    selector.Actualise();
    EXPECT_EQ(selector.GetSelected(), 1);
    EXPECT_EQ(log.Take(), "");
}

TEST(Splitter, BarsStopAtTheNeighboursMinimum)
{
    TestWindow window;
    auto* splitter = new OxSplitter(&window, "splitter");
    OxPanel* panels[2];
    splitter->SetGrid(2, 1);
    for (int i = 0; i < 2; i++) {
        panels[i] = new OxPanel(splitter, "");
        panels[i]->minimalClientSize = {40, 20};
        splitter->SetCell(i, 0, panels[i]);
    }
    window.SetClientControl(splitter);
    window.RealizeWindow();
    int width = panels[0]->size.x;
    EXPECT_NEAR(panels[1]->size.x, width, 1);

    OxXMLItem state;
    // Saved before the drag, so that loading it later has something to undo.
    splitter->SaveState(state);
    // Two pixels left of the second panel is the bar between the two. The position is converted
    // from the window's coordinates to the splitter's.
    window.Mouse(OxSystemEvent::LeftButtonDown, *splitter,
                 {panels[1]->GetWindowPosition().x - splitter->GetWindowPosition().x - 2, 50});
    // Far beyond the right edge: the bar stops where the second panel has its minimum, and what
    // that panel lost goes to the first, so the sum stays.
    window.Mouse(OxSystemEvent::MouseMove, *splitter, {1000, 50});
    EXPECT_GE(panels[1]->size.x, panels[1]->minimalSize.x);
    EXPECT_LE(panels[1]->size.x, panels[1]->minimalSize.x + 2);
    EXPECT_NEAR(panels[0]->size.x + panels[1]->size.x, 2 * width, 1);
    splitter->LoadState(state);
    // The panels' widths are read after the layout has been done anew with the loaded state.
    splitter->UpdateLayout();
    EXPECT_EQ(panels[0]->size.x, width);
}
