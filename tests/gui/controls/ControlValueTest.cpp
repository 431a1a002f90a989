/*
 * Tests the controls that edit values: dials, trackers, switchers and a vector editor. A control
 * is given an OxValue that points to a variable of the test, so a gesture is checked by reading
 * the variable. The log shows the gesture as a host would see it: "begin", a "changed" for each
 * change, "end". Show attaches the log, sets the size and realizes the window, so a control can be
 * used as soon as it returns.
 */
#include "gui/TestWindow.h"
#include "gui/controls/Knob.h"
#include "gui/controls/Selector.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/Tracker.h"
#include "gui/controls/ValueButton.h"
#include "gui/controls/Vector2DEditor.h"
#include "values/UnitValues.h"
#include "values/ValueEnum.h"
#include "values/ValueList.h"

namespace {

struct ControlValueTest : testing::Test {
    template <class Control>
    Control& Show(Control* control)
    {
        control->OnNotify.AddHandler(&log, &TestLog::OnNotify);
        control->OnEditBegin.AddHandler(&log, &TestLog::OnBegin);
        control->OnEditEnd.AddHandler(&log, &TestLog::OnEnd);
        control->size = {200, 40};
        window.RealizeWindow();
        return *control;
    }

    // The order of the fields matters: the values point to these two numbers, and the controls use
    // the values and the log. The window comes last and is therefore destroyed first.
    double lower = 0.2, upper = 0.8;
    OxValuePercents value{&lower, 0, 1}, maximum{&upper, 0, 1};
    TestLog log;
    TestWindow window;
};

} // namespace

// Each drag is one gesture for the host, however many changes it makes, and goes by the pointer's way.
TEST_F(ControlValueTest, DraggingADial)
{
    auto& dial = Show(new OxRotator(&window, "dial", &value));
    // Set past the control, after it was made; the drag has to start from the current number and
    // not from 0.2.
    lower = 0.5;
    window.Mouse(OxSystemEvent::LeftButtonDown, dial, {10, 20});
    EXPECT_EQ(log.Take(), "begin");
    window.Mouse(OxSystemEvent::MouseMove, dial, {10, 10});
    double coarse = lower - 0.5;
    EXPECT_GT(coarse, 0);
    window.Mouse(OxSystemEvent::MouseMove, dial, {10, 0}, OxSystemEvent::Ctrl);
    // Ctrl makes the same 10 pixels count for a quarter. Together the two moves are worth 1.25
    // times the first, so the part already dragged isn't scaled again.
    EXPECT_NEAR(lower - 0.5 - coarse, coarse / 4, 1e-9);
    EXPECT_EQ(log.Take(), "changed changed");
    // Escape goes back to the number at the press and counts as a change. The gesture stays open
    // until the button is released, so "end" is logged there.
    window.Key(OxKey::Escape);
    EXPECT_EQ(lower, 0.5);
    EXPECT_EQ(log.Take(), "changed");
    window.Mouse(OxSystemEvent::LeftButtonUp, dial, {10, 0});
    EXPECT_EQ(log.Take(), "end");
    window.Mouse(OxSystemEvent::MouseMove, dial, {10, 20});
    EXPECT_EQ(lower, 0.5);

    // When another window takes the mouse, the host must not wait for the end.
    window.Mouse(OxSystemEvent::LeftButtonDown, dial, {10, 20});
    window.OnCaptureLost();
    // OnCaptureLost was called directly, so what it posted still has to be run.
    OxGetEventProcessor().Run();
    EXPECT_EQ(log.Take(), "begin end");
}

TEST_F(ControlValueTest, KeysAndWheelAreGesturesOfTheirOwn)
{
    auto& tracker = Show(new OxTracker(&window, "tracker", &value));
    tracker.SetFocus();
    struct {
        int key;
        double expected;
    } cases[] = {{OxKey::End, 1}, {OxKey::Home, 0}};
    for (auto [key, expected] : cases) {
        window.Key(key);
        EXPECT_EQ(lower, expected);
        EXPECT_EQ(log.Take(), "begin changed end");
    }
    // A key that can't change the value opens no gesture, so not even "begin" and "end" are
    // logged.
    window.Key(OxKey::Left); // already there
    EXPECT_EQ(log.Take(), "");
    window.Mouse(OxSystemEvent::MouseWheel, tracker, {5, 5}, 0, 120);
    EXPECT_GT(lower, 0);
    EXPECT_EQ(log.Take(), "begin changed end");
}

TEST_F(ControlValueTest, TrackersFollowThePointer)
{
    auto& tracker = Show(new OxTracker(&window, "tracker", &value));
    OxStyle& style = TestWindow::GetTestStyle();
    // Asks the style for the value at x, as margins and the thumb are its affair. Points beside
    // the track are limited to 0 and 1.
    auto at = [&](int x) { return std::clamp(style.GetTrackerValueAt(tracker, x), 0.0, 1.0); };
    window.Mouse(OxSystemEvent::LeftButtonDown, tracker, {60, 5});
    EXPECT_DOUBLE_EQ(lower, at(60));
    window.Mouse(OxSystemEvent::MouseMove, tracker, {-50, 5});
    EXPECT_EQ(lower, 0);
    window.Mouse(OxSystemEvent::LeftButtonUp, tracker, {-50, 5});
    // After the release the pointer has no more hold on the value, so it stays at 0.
    window.Mouse(OxSystemEvent::MouseMove, tracker, {60, 5});
    EXPECT_EQ(lower, 0);
    EXPECT_EQ(log.Take(), "begin changed changed end");

    // With a single value the right button sets the default; with a range, as in the next test, it
    // takes hold of the upper end.
    window.Mouse(OxSystemEvent::RightButtonDown, tracker, {60, 5});
    EXPECT_EQ(lower, value.defaultValue);
}

// One end that is dragged past the other goes on as the other end.
TEST_F(ControlValueTest, EndsOfARangeCross)
{
    auto& tracker = Show(new OxTracker(&window, "range", &value, false, &maximum));
    window.Mouse(OxSystemEvent::RightButtonDown, tracker, {150, 5});
    double pressed = upper;
    EXPECT_GT(pressed, 0.6);
    EXPECT_EQ(lower, 0.2);
    // x 20 lies below the lower end at 0.2. The upper end stops at that number, and the lower one
    // follows the pointer from there.
    window.Mouse(OxSystemEvent::MouseMove, tracker, {20, 5});
    EXPECT_EQ(upper, 0.2);
    EXPECT_LT(lower, 0.2);
    // Back across 0.2 the roles change again: the lower end returns to where it was, and the upper
    // one is dragged on.
    window.Mouse(OxSystemEvent::MouseMove, tracker, {100, 5});
    EXPECT_EQ(lower, 0.2);
    EXPECT_GT(upper, 0.4);
    EXPECT_EQ(tracker.GetContent()->GetText(), value.GetDisplayText() + " .. " + maximum.GetDisplayText());
}

TEST_F(ControlValueTest, SwitchersStopAtTheEnds)
{
    int index = 1;
    OxValueEnum<OxEditorMode> mode(&index);
    auto& switcher = Show(new OxSwitcher(&window, "mode", &mode));
    switcher.SetFocus();
    window.Key(OxKey::Down);
    EXPECT_EQ(index, 0);
    // The key stops at the first mode and logs nothing, as the single "begin changed end" below
    // shows.
    window.Key(OxKey::Down);
    EXPECT_EQ(index, 0);
    EXPECT_EQ(switcher.GetContent()->GetText(), "Sliders");
    EXPECT_EQ(log.Take(), "begin changed end");
    // StepIndex goes round instead. Each step starts from the last result, over three modes: 0 - 1
    // gives 2, 2 + 1 gives 0, and 0 - 7 gives 2, since -7 + 9 is 2.
    for (auto [steps, expected] : {std::pair(-1, 2), {1, 0}, {-7, 2}}) { // where there are no ends
        switcher.StepIndex(steps);
        EXPECT_EQ(index, expected);
    }
}

TEST_F(ControlValueTest, RangesAreKept)
{
    OxXMLItem state;
    auto& tracker = Show(new OxTracker(&window, "range", &value, false, &maximum));
    EXPECT_TRUE(tracker.SaveState(state));
    // Both numbers are moved away first, so that 0.2 and 0.8 can come from the state alone.
    lower = upper = 0.5;
    tracker.LoadState(state);
    EXPECT_EQ(lower, 0.2);
    EXPECT_EQ(upper, 0.8);

    // Numbers outside the range are limited to the nearest end: -1 becomes 0 and 7 becomes 1.
    state.SetAttribute("value", -1); // in a damaged file
    state.AddSubItem("MaxValue").SetAttribute("value", 7);
    tracker.LoadState(state);
    EXPECT_EQ(lower, 0);
    EXPECT_EQ(upper, 1);
}

// Few values come as a list, many as a table with a column for each kind.
TEST_F(ControlValueTest, MenusOfValues)
{
    // Makes 24 names, "LP 0" to "BP 7". The word before the number is the kind, so the menu gets
    // three columns, while the few modes get one.
    OxStringList names;
    for (const char* kind : {"LP", "HP", "BP"})
        for (int i = 0; i < 8; i++)
            names.Add(OxString(kind) + " " + OxString::FromInt64(i));
    int index = 1;
    OxValueList filters(&index, names);
    OxValueEnum<OxEditorMode> modes(&index);
    for (OxValue* edited : {(OxValue*)&modes, (OxValue*)&filters}) {
        // Both values share the variable, and the round before has left it at 2.
        index = 1;
        auto& switcher = Show(new OxSwitcher(&window, "switcher", edited));
        window.Click(switcher, {20, 10});
        OxControl* menu = window.GetActiveModal();
        ASSERT_TRUE(menu);
        EXPECT_EQ(menu->layouts.GetCount(), edited == &filters ? 3 : 1);
        // The keys go to the open menu. Down leads from the current entry, 1, to 2, and Return
        // takes it and closes the menu.
        for (int key : {OxKey::Down, OxKey::Return})
            window.Key(key);
        EXPECT_EQ(index, 2);
        EXPECT_FALSE(window.GetActiveModal());
        EXPECT_EQ(log.Take(), "begin changed end");
        // Removed so that the click of the next round, at the same point, meets the new switcher.
        delete &switcher;
    }
}

// Its line points to the mouse, whichever way its value counts.
TEST(Vector2DEditor, FollowsADrag)
{
    for (double up : {-1, 1}) {
        TestWindow window;
        OxVector2DEditor::Vector vector;
        OxVector2DEditor editor(&window, "vector", &vector);
        editor.yUp = up > 0;
        // An odd size gives a middle pixel, 50, from which the offsets below are counted.
        editor.size = {101, 101};
        TestLog log;
        editor.OnNotify.AddHandler(&log, &TestLog::OnNotify);
        window.RealizeWindow();
        window.Mouse(OxSystemEvent::LeftButtonDown, editor, {50, 80});
        // The offset of 300 and -400 has the length 500. It is cut to length 1, which gives 0.6
        // and 0.8; the sign of y depends on yUp.
        window.Mouse(OxSystemEvent::MouseMove, editor, {50 + 300, 50 - 400}); // far outside
        window.Mouse(OxSystemEvent::LeftButtonUp, editor, {50 + 300, 50 - 400});
        window.Mouse(OxSystemEvent::MouseMove, editor, {10, 10});
        EXPECT_DOUBLE_EQ(vector.x, 0.6);
        EXPECT_DOUBLE_EQ(vector.y, 0.8 * up);
        EXPECT_EQ(log.Take(), "changed changed");
        OxBitmap picture = TestWindow::Draw(editor);
        constexpr OxColor Nothing{0, 0, 0, 0};
        // 18 to 24 is the same slope as 300 to 400, so this pixel lies on the line. Its mirror
        // image below the middle must be empty, whatever the sign of y.
        EXPECT_NE(picture.GetRow(50 - 24)[50 + 18], Nothing);
        EXPECT_EQ(picture.GetRow(50 + 24)[50 + 18], Nothing);
    }
}
