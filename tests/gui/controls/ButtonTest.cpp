/*
 * Drives buttons and check boxes through a TestWindow and reads the outcome from two places: the
 * variables they are bound to and a log of their notifications. Show attaches the log to a
 * control's OnNotify, which writes "changed", and AddButton also attaches it to the click, which
 * writes "click". The window runs posted events after each mouse or key event, so the log is
 * complete when it is read. Take empties it, so each check sees what happened since the last one.
 */
#include "gui/TestWindow.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/DialogButtons.h"

#include <cstring>

namespace {

struct ButtonTest : testing::Test {
    template <class Control>
    Control& Show(Control* control)
    {
        control->OnNotify.AddHandler(&log, &TestLog::OnNotify);
        control->size = {80, 20};
        return *control;
    }
    OxButton& AddButton(const char* text = "A")
    {
        return Show(new OxButton(&window, text, OxContentDataRef::FromText(text), &log, &TestLog::OnClick));
    }

    // Declared before the window and so destroyed after it: controls that go with the window can
    // still refer to the log.
    TestLog log;
    TestWindow window;
};

} // namespace

TEST_F(ButtonTest, ClicksWhenReleasedOnIt)
{
    OxButton& button = AddButton();
    window.RealizeWindow();
    window.Click(button, {5, 5});
    EXPECT_EQ(log.Take(), "click");
    window.Mouse(OxSystemEvent::LeftButtonDown, button, {5, 5});
    EXPECT_TRUE(button.GetDrawState() & OxControl::StatePressed);
    // A release far below the button must end the pressed state without a click.
    window.Mouse(OxSystemEvent::LeftButtonUp, button, {5, 500});
    EXPECT_FALSE(button.GetDrawState() & OxControl::StatePressed);
    EXPECT_EQ(log.Take(), "");

    window.Mouse(OxSystemEvent::LeftButtonDown, button, {5, 5});
    window.OnCaptureLost(); // the release goes elsewhere
    EXPECT_FALSE(button.GetDrawState() & OxControl::StatePressed);
}

TEST_F(ButtonTest, DisabledControlsInItDoNothing)
{
    OxButton& button = AddButton();
    auto& box = Show(new OxCheckBox(&button, "box", OxContentDataRef()));
    // Show made it 80 by 20, as large as the button; at 20 by 20 it leaves room to press the
    // button itself at x 40.
    box.size = {20, 20};
    box.SetEnabled(false);
    window.RealizeWindow();
    // The disabled box has to swallow the click. If it passed the click on, the button around it
    // would log one.
    window.Click(box, {5, 5});
    EXPECT_EQ(log.Take(), "");
    window.Click(button, {40, 5});
    EXPECT_EQ(log.Take(), "click");
}

TEST_F(ButtonTest, ReturnClicksTheDefaultButton)
{
    AddButton("B");
    OxCheckBox other(&window, "C", OxContentDataRef::FromText("C"));
    auto& panel = Show(new OxControl(&window, "panel"));
    // The default button is neither the first one added nor the one with the focus, which is on
    // the panel.
    AddButton().MakeDefaultButton();
    window.RealizeWindow();
    panel.SetFocus();
    window.Key(OxKey::Return);
    EXPECT_EQ(log.Take(), "click");
}

TEST_F(ButtonTest, SwitchesTheOwnersFlag)
{
    bool flag = false;
    OxButton& button = AddButton();
    button.switchable = true;
    // The button works on the owner's variable: a click writes it, and IsSwitched reads it anew
    // after the owner has changed it.
    button.SetSwitchedState(&flag);
    button.SetSwitchedContent(OxContentDataRef::FromText("on"));
    window.RealizeWindow();
    window.Click(button, {5, 5});
    EXPECT_TRUE(flag);
    EXPECT_EQ(button.GetContent()->GetText(), "on");
    // The notification comes before the click, so a click handler already finds the new state.
    EXPECT_EQ(log.Take(), "changed click");
    flag = false;
    EXPECT_FALSE(button.IsSwitched());
    // An empty reference cuts the tie, so switching the button on afterwards leaves the flag at
    // false.
    button.SetSwitchedState(OxBoolRef());
    button.SetSwitched(true);
    EXPECT_FALSE(flag);
}

TEST_F(ButtonTest, OneOfAGroupIsSelected)
{
    int choice = 0;
    OxButton* buttons[3];
    for (int i = 0; i < 3; i++) {
        buttons[i] = &AddButton();
        buttons[i]->position.y = 30 * i;
        buttons[i]->switchable = true;
        buttons[i]->switchedValue = i;
        // All three share one variable, and the button whose switchedValue equals it is the one
        // switched on.
        buttons[i]->SetGroupValue(&choice);
    }
    window.RealizeWindow();
    window.Click(*buttons[1], {5, 5});
    EXPECT_EQ(choice, 1);
    EXPECT_FALSE(buttons[0]->IsSwitched());
    window.Click(*buttons[1], {5, 5});
    EXPECT_EQ(choice, 1);
    // By default a second click on the selected button changes nothing. With unswitchable it
    // clears the selection, which is written as -1.
    buttons[1]->unswitchable = true;
    window.Click(*buttons[1], {5, 5});
    EXPECT_EQ(choice, -1);
}

TEST_F(ButtonTest, CheckBoxes)
{
    uint8_t state = 7;
    auto& box = Show(new OxCheckBox(&window, "box", OxContentDataRef::FromText("box"), &state));
    window.RealizeWindow();
    // 7 is no state of a check box and has been replaced by Grayed in the owner's variable.
    EXPECT_EQ(state, OxCheckBoxState::Grayed);
    OxXMLItem saved;
    box.SaveState(saved);
    window.Click(box, {5, 5});
    EXPECT_EQ(state, OxCheckBoxState::Off);
    // With two states the click led from Grayed to Off. With three, each click goes one further, 0
    // to 1 to 2, and then back to 0.
    box.threeState = true;
    for (int expected : {1, 2, 0}) {
        window.Click(box, {5, 5});
        EXPECT_EQ(state, expected);
    }
    EXPECT_EQ(log.Take(), "changed changed changed changed");
    box.LoadState(saved);
    EXPECT_EQ(state, OxCheckBoxState::Grayed);

    OxBitmap grayed = TestWindow::Draw(box, &OxControl::PaintFrame);
    // Set behind the box's back, the number stays as it is. Drawing treats it as Grayed, so both
    // pictures must agree in all bytes, four for each pixel.
    state = 40; // as a document may say
    OxBitmap shown = TestWindow::Draw(box, &OxControl::PaintFrame);
    EXPECT_EQ(std::memcmp(shown.GetPixels(), grayed.GetPixels(), 4 * box.size.x * box.size.y), 0);

    OxBitmap picture(100, 100, true); // larger than the mark
    picture.FillRectangle(picture.GetBounds(), OxColor::FromRGB(255, 0, 0), OxColorOp::Copy);
    box.SetStateImage(OxCheckBoxState::Grayed, {&picture});
    shown = TestWindow::Draw(box, &OxControl::PaintFrame);
    // The picture has to be fitted into the mark: its middle is red, and the pixel just right of
    // x2, which still belongs to the mark, isn't.
    OxRectangle mark = box.GetStyle().GetCheckMarkRect(box);
    const OxColor* row = shown.GetRow((mark.y1 + mark.y2) / 2);
    EXPECT_GT(row[(mark.x1 + mark.x2) / 2].red, 250);
    EXPECT_EQ(row[mark.x2 + 1].red, 0);
    // Drawing hasn't corrected the variable: state is still 40, and asking for the image of such a
    // state throws.
    EXPECT_THROW(box.GetStateImage(state), OxException);
}

TEST_F(ButtonTest, RadioButtons)
{
    bool states[3] = {false, true, true};
    OxCheckBoxGroup group;
    OxCheckBox* boxes[3];
    for (int i = 0; i < 3; i++) {
        boxes[i] = &Show(new OxCheckBox(&window, "", OxContentDataRef::FromText("box"), &states[i]));
        group.Add(boxes[i]);
    }
    // The second box was already on when the third joined, so the third is switched off.
    EXPECT_FALSE(states[2]);
    boxes[0]->Toggle();
    // The second toggle must not switch the box off again, since one of the group stays on.
    boxes[0]->Toggle();
    // Toggle is called directly and not through the window, so posted notifications have to be run
    // here.
    OxGetEventProcessor().Run();
    EXPECT_TRUE(states[0]);
    EXPECT_FALSE(states[1]);
    // One entry in all: box 1, which lost its mark, adds none of its own.
    EXPECT_EQ(log.Take(), "changed");
}
