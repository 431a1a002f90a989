/*
 * Builds a small tree of controls and checks which of them a help text is about and what it says.
 * Help is looked for at the control itself, then at its parents, while links and flags redirect
 * it. All steps change the same tree, so each expectation rests on the changes before it.
 */
#include "gui/dialogs/ContextHelp.h"

#include "core/ByteBuffer.h"
#include "gui/CaptionButton.h"
#include "gui/Control.h"
#include "gui/ControlHelp.h"

#include <gtest/gtest.h>

namespace {
// Adds a usage text of its own, which the tests can tell from the meaning set in the help member.
struct Knob : OxControl {
    using OxControl::OxControl;
    void BuildHelp(OxXMLItem& item) override
    {
        OxControl::BuildHelp(item);
        OxDescribeControl(item, "Knob", "Turns.", {"Drag it."});
    }
};

// The help without its tags, and what it is about: "id: text"
std::string GetHelp(OxControl& control)
{
    OxControl* about = &control;
    // The call may make the pointer refer to another control, so the ID is read only afterwards.
    OxString text = OxBuildContextHelp(about);
    std::string result = about->GetID().ToUTF8().GetChars() + std::string(": ");
    bool isTag = false;
    for (int i = 0; i < text.GetLength(); i++) {
        // The flag is set before the character is judged and cleared after it, so both brackets
        // are left out: "<b>Hi</b>" gives "Hi".
        isTag |= text[i] == '<';
        if (!isTag)
            result += (char)text[i];
        isTag &= text[i] != '>';
    }
    // The end phrase is 20 characters long, so the replacement covers it too.
    size_t hint = result.find("Move mouse cursor"), end = result.find("another combination.");
    return hint == std::string::npos ? result : result.replace(hint, end + 20 - hint, "(hint)");
}
} // namespace

TEST(ContextHelp, TellsMeaningContentsAndUse)
{
    OxControl window(nullptr, "window");
    auto* group = new OxControl(&window, "group");
    auto* knob = new Knob(group, "knob");
    auto* plain = new OxControl(group, "plain");
    // Neither the control nor its group has help yet, so the search ends at the window, with no
    // text.
    EXPECT_EQ(GetHelp(*plain), "window: ");
    EXPECT_EQ(GetHelp(*knob), "window: General control usageTurns.Drag it.");
    knob->help = "Cut-off.";
    knob->linkedControl = plain; // its label
    for (OxControl* control : {(OxControl*)knob, plain})
        EXPECT_EQ(GetHelp(*control), "knob: Control meaningCut-off.General control usageTurns.Drag it.");
    knob->linkedControl = nullptr;

    // The overview names what can be seen; a group stands for its contents.
    group->help = "Filter.";
    EXPECT_EQ(GetHelp(*plain), "group: Filter.Cut-off.(hint)"); // of the next that has some
    EXPECT_EQ(GetHelp(window), "window: Filter.(hint)");
    group->Set(OxControlFlag::HelpGroup);
    EXPECT_EQ(GetHelp(window), "window: Cut-off.(hint)");
    new OxCaptionButton(window, "random", OxContentDataRef(), "Surprise.");
    // The group now stands for its contents, so hiding the knob leaves only the caption button to
    // be named.
    knob->Set(OxControlFlag::Visible, false);
    EXPECT_EQ(GetHelp(window), "window: Surprise.(hint)");

    // Shared help is that of the parent.
    knob->Set(OxControlFlag::UseParentHelp);
    // Only the meaning comes from the parent; the usage is still that of the knob, hidden or not.
    EXPECT_EQ(GetHelp(*knob), "group: Control meaningFilter.General control usageTurns.Drag it.");
}
