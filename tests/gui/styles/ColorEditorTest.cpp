/*
 * Picks and types colours in the editor and checks the variable it writes to. The fixture gives
 * editor and variable to a window in which the mouse can be simulated; controls are found by their
 * ids. The last test opens the editor's dialog through a button instead and needs a created window
 * for that.
 */
#include "gui/styles/ColorEditor.h"
#include "core/Library.h"
#include "gui/controls/Edit.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/styles/ColorSelectButton.h"

#include "../DialogUser.h"
#include "../TestWindow.h"

namespace {
struct ColorEditor : testing::Test {
    ColorEditor()
    {
        (new OxLayoutVertical(&window))->Add(editor);
        editor->OnNotify.AddHandler(&log, &TestLog::OnNotify);
        window.DetectMinimalSize();
        window.size = window.minimalSize;
        // The flag is set by hand, so the destructor takes it back before the window itself is
        // destroyed.
        window.Set(OxControlFlag::Realized);
        window.ArrangeAll();
    }
    ~ColorEditor() override { window.Set(OxControlFlag::Realized, false); }

    OxControl* Find(const char* id)
    {
        for (OxControl* child : editor->GetChildren())
            if (child->GetID() == id)
                return child;
        return nullptr;
    }

    // Comes before the editor, which is given its address on construction.
    OxColor color = OxColor::FromText("400000");
    TestWindow window;
    OxColorEditor* editor = new OxColorEditor(&window, "editor", &color);
    TestLog log;
};

TEST_F(ColorEditor, WritesWhatIsPickedInTheField)
{
    editor->SetColor(&color);
    OxControl& field = *Find("field");
    // Saturation grows to the right and value upwards, while the hue stays that of 400000: pure
    // red.
    window.Click(field, {255, 0}); // full saturation and value
    EXPECT_EQ(color, OxColor::FromText("FF0000"));
    window.Mouse(OxSystemEvent::LeftButtonDown, field, {10, 10});
    // The drag began in the field and stays with it, though the mouse is over the strip. The
    // position is limited to the field, which gives its upper right corner again.
    window.Mouse(OxSystemEvent::MouseMove, field, {290, -50}, OxSystemEvent::LeftButton); // over the strip
    EXPECT_EQ(color, OxColor::FromText("FF0000"));
    window.Mouse(OxSystemEvent::LeftButtonUp, field, {290, -50});
    // 255 - 170 is 85, a third of 255 and so a third of the colour circle: from red to green. The
    // hue comes from a pixel, so a little red may be left.
    window.Click(field, {280, 170}); // a third up the strip
    EXPECT_EQ(color.green, 255);
    EXPECT_LT(color.red, 3);
    EXPECT_FALSE(log.text.IsEmpty());
}

// Who darkens a colour until it is black, or takes its saturation, gets it back.
TEST_F(ColorEditor, KeepsTheHueOfGreyAndBlack)
{
    editor->SetColor(OxColor::FromText("004080"));
    auto& field = static_cast<OxColorEditorField&>(*Find("field"));
    int hue = field.hsv[OxColorEditorField::Hue];
    // Red, green and blue are equal in these, so no hue can be computed from them. The field has
    // to keep that of 004080.
    for (const char* text : {"808080", "000000", "FFFFFF"}) {
        editor->SetColor(OxColor::FromText(text));
        EXPECT_EQ(color, OxColor::FromText(text));
        EXPECT_EQ(field.hsv[OxColorEditorField::Hue], hue);
    }
}

TEST_F(ColorEditor, LeavesTheTextThatIsBeingTyped)
{
    auto& hex = static_cast<OxEdit&>(*Find("hex"));
    hex.SelectAll();
    // The first digit replaces the selected text, the others follow it. Events run after each,
    // when the text may be as short as "F"; writing the colour back then would disturb the next
    // digit.
    for (const char* digit : {"F", "F", "8", "0", "0", "0"}) {
        hex.ReplaceSelection(digit);
        OxGetEventProcessor().Run();
    }
    EXPECT_EQ(hex.GetText(), "FF8000");
    EXPECT_EQ(color, OxColor::FromText("FF8000"));
}

TEST(ColorSelectButton, AcceptsItsColorWithReturn)
{
    OxLibraryInitializeOnce();
    OxControl window(nullptr, "window");
    window.CreateWindow(nullptr, "Window");
    OxColor color = OxColor::FromText("400000");
    OxColorSelectButton button(&window, "color", &color);
    TestLog log;
    button.OnNotify.AddHandler(&log, &TestLog::OnNotify);
    // The keys must be waiting before the click is processed, for the dialog opens while events
    // run. Return accepts the colour it opened with.
    DialogUser user{OxKey::Return, OxKey::Escape};
    button.Click({});
    OxGetEventProcessor().Run();
    EXPECT_EQ(log.text, "changed"); // at the end only: no other color was tried
}
} // namespace
