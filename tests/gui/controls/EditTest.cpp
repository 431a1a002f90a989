/*
 * Drives text fields, an on-screen keyboard and a combo box with synthetic events, then compares
 * the text, cursor and selection that result. The shared fixture realizes the window and gives the
 * field the focus before each test body, so that events sent to the window end up in the field.
 * Text typed through it is followed by a run of the event processor, so that queued work is done
 * before the checks. The steps of a test build on each other, since the field keeps its text,
 * cursor and options between them.
 */
#include "gui/TestWindow.h"
#include "gui/controls/Button.h"
#include "gui/controls/ComboEdit.h"
#include "gui/controls/KeyboardControl.h"

#include "core/XMLItem.h"
#include "support/Find.h"

namespace {

// Members are built in the order log, window, edit and destroyed in reverse, so the field never
// outlives its parent window or the log that its handler points to.
struct EditTest : testing::Test {
    EditTest()
    {
        edit.position = {};
        edit.size = {200, 60};
        edit.OnNotify.AddHandler(&log, &TestLog::OnNotify);
        window.RealizeWindow();
        edit.SetFocus();
    }

    // Sends one event per byte, so only ASCII text arrives as it is written. The queue runs once,
    // after the last character.
    void Type(const char* text)
    {
        for (; *text; text++) {
            OxSystemEvent event;
            event.type = OxSystemEvent::Character;
            event.character = *text;
            window.DispatchEvent(event);
        }
        OxGetEventProcessor().Run();
    }
    // Cuts the selected part out of the whole text, so that tests compare words and not positions.
    OxString GetSelected() const
    {
        return edit.GetText().Mid(edit.GetSelectionStart(), edit.GetSelectionLength());
    }

    TestLog log;
    TestWindow window;
    OxEdit edit{&window, "edit"};
};

constexpr uint8_t Shift = OxSystemEvent::Shift, Ctrl = OxSystemEvent::Ctrl;

} // namespace

TEST_F(EditTest, IsEditedWithKeys)
{
    Type("abcd");
    window.Key(OxKey::Left);
    // The cursor goes from 4 to 3 without a selection, then to 2 with one, which covers the c.
    window.Key(OxKey::Left, Shift);
    EXPECT_EQ(GetSelected(), "c");
    window.Key(OxKey::Right); // to the end of what was selected
    EXPECT_EQ(edit.GetCursor(), 3);
    // Back takes the c before position 3 and Delete the d behind it, which leaves two letters.
    window.Key(OxKey::Back);
    window.Key(OxKey::Delete);
    EXPECT_EQ(edit.GetText(), "ab");
    edit.SetText(OxString::FromUTF8("ab\xF0\x9F\x8E\xB5")); // a note, in two units
    window.Key(OxKey::End);
    // End stands at 4. One step must pass both units and reach 2, as 3 would split the pair.
    window.Key(OxKey::Left);
    EXPECT_EQ(edit.GetCursor(), 2);
    window.Key(OxKey::Right);
    // Back has to remove both units as well, or half a character would stay behind.
    window.Key(OxKey::Back);
    EXPECT_EQ(edit.GetText(), "ab");
    window.Key('A', Ctrl);
    Type("x");
    EXPECT_EQ(edit.GetText(), "x");
    // Empties the log of what typing caused, so that the next look shows only what SetText adds.
    log.Take();
    edit.SetText("X"); // by the program
    OxGetEventProcessor().Run();
    EXPECT_EQ(log.Take(), "");
    EXPECT_EQ(edit.GetText(), "X");

    edit.SetText(u"h\u00E9llo w\u00F6rld");
    // The click falls into the first word. Its accented letter must not count as a word boundary,
    // or only a part would be selected.
    window.Mouse(OxSystemEvent::LeftDoubleClick, edit, {12, 30});
    EXPECT_EQ(GetSelected(), OxString(u"h\u00E9llo"));
}

TEST_F(EditTest, TakesWhatItsOptionsAllow)
{
    OxEditOptions options;
    options.maxLength = 5;
    options.filter = &OxCharFilter::IntegerFilter;
    edit.SetOptions(options);
    // The filter drops the a but takes the minus even after digits. What is dropped doesn't count
    // towards the limit, so five characters remain and 567 is refused.
    Type("12a-34567");
    EXPECT_EQ(edit.GetText(), "12-34");
    edit.SelectAll();
    Type("8"); // a full field can be typed over
    EXPECT_EQ(edit.GetText(), "8");
    options.readOnly = true;
    edit.SetOptions(options);
    Type("9");
    window.Key(OxKey::Back);
    EXPECT_EQ(edit.GetText(), "8");

    options.maskCharacter = u'*';
    edit.SetOptions(options);
    OxXMLItem state;
    // The text behind a mask must stay out of the saved state, where it could be read in plain.
    edit.SaveState(state);
    EXPECT_FALSE(state.HasAttribute("text"));
}

TEST_F(EditTest, WrapsLinesAndMovesBetweenThem)
{
    OxEditOptions options;
    options.multiLine = true;
    edit.SetOptions(options);
    edit.SetText("a line of text that is far too long for the field\nnext\n");
    edit.SetCursor(0);
    // End stops at the end of the wrapped row, not of the whole line. Rows break at spaces, and
    // the next one starts a character later.
    window.Key(OxKey::End);
    int firstEnd = edit.GetCursor();
    EXPECT_EQ(edit.GetText()[firstEnd], ' ');
    window.Key(OxKey::Down);
    window.Key(OxKey::Home);
    EXPECT_EQ(edit.GetCursor(), firstEnd + 1);
    window.Key(OxKey::PageDown);
    window.Key(OxKey::PageDown);
    EXPECT_EQ(edit.GetCursor(), edit.GetText().GetLength()); // the empty line behind the last line feed
    window.Key(OxKey::Up);
    // Up has come to the start of the line, so the selection covers all of it but not its line
    // feed.
    window.Key(OxKey::End, Shift);
    EXPECT_EQ(GetSelected(), "next");
    // Return replaces the selected word with a line feed. With those before and behind it, three
    // stand in a row.
    window.Key(OxKey::Return);
    EXPECT_EQ(edit.GetText(), "a line of text that is far too long for the field\n\n\n");
}

TEST_F(EditTest, HasKeysOnTheScreen)
{
    OxKeyboardControl keyboard(&window, "keyboard", edit);
    OxEdit copy(&window);
    keyboard.receiver = &copy;
    // Walks down the tree by ID, one level per name; an empty name skips a level, for keys that
    // lie directly in their block. The last name must be that of a button, since the cast isn't
    // checked.
    auto press = [&](const char* block, const char* row, const char* key) {
        OxControl* found = &keyboard;
        for (const char* name : {block, row, key}) {
            if (!*name)
                continue;
            OxControl* next = nullptr;
            for (OxControl* child : found->GetChildren())
                if (child->GetID() == name)
                    next = child;
            // A failed assertion leaves only this lambda, before the null pointer is used; the
            // test goes on with its next key.
            ASSERT_TRUE(next) << name;
            found = next;
        }
        static_cast<OxButton*>(found)->Click({});
        OxGetEventProcessor().Run();
    };
    auto letters = [&](const char* row, std::initializer_list<const char*> keys) {
        for (const char* key : keys)
            press("Letters", row, key);
    };
    // The same key first gives a capital and then a small letter. Backspace removes the second
    // one, and after the exclamation mark and the space the next O is a capital again.
    letters("QWERTYUIOP", {"O", "O"});
    press("SpecKeys2", "", "Backspace");
    press("SpecChar", ".,!?:", "!");
    press("Letters", "SpacebarContainer", "Spacebar");
    letters("QWERTYUIOP", {"O", "I"});
    EXPECT_EQ(edit.GetText(), "O! Oi"); // sentences begin with a capital
    EXPECT_EQ(copy.GetText(), "O! Oi");

    OxKeyboardControl keys(&window, "keys", OxEditOptions()); // which know of no sentence
    keys.receiver = &copy;
    copy.SetText("");
    // Each option stays toggled, so the second key press happens with both changed: first a small
    // letter, then a capital.
    for (const char* option : {"AutoCapsLock", "CapsLock"}) {
        Find<OxCheckBox>(keys, option).Toggle();
        Find<OxButton>(keys, "Q").Click({});
        OxGetEventProcessor().Run();
    }
    EXPECT_EQ(copy.GetText(), "qQ");
}

TEST(ComboEdit, TakesAChoiceFromItsList)
{
    TestWindow window;
    OxComboEdit combo(&window, "combo", "Mine");
    combo.size = {200, 20};
    OxStringList proposals;
    for (const char* text : {"One", "Two", "Three"})
        proposals.Add(text);
    combo.SetItems(proposals);
    window.RealizeWindow();
    // The list opens with its first entry chosen, so Return alone takes it.
    window.Click(Find<OxButton>(combo, "Menu"), {5, 5});
    window.Key(OxKey::Return);
    EXPECT_EQ(combo.GetText(), "One");
    combo.SetFocus();
    for (int key : {OxKey::Down, OxKey::Down, OxKey::Return}) // the first one opens it
        window.Key(key);
    EXPECT_EQ(combo.GetText(), "Two");
    // Escape must leave the text alone, whatever Up has done before.
    for (int key : {OxKey::Up, OxKey::Escape})
        window.Key(key);
    EXPECT_EQ(combo.GetText(), "Two");
}
