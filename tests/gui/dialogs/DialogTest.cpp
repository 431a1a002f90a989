#include "core/Library.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/dialogs/ProgressWindow.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

#include <gtest/gtest.h>

namespace {

// Presses keys in the dialog that opens next.
struct User : OxEventTarget {
    explicit User(std::initializer_list<int> pressed)
    {
        for (int key : pressed)
            keys.Add(key);
        opened.AddHandler(this, &User::Answer);
        opened.Post({});
        OxWindows::ForceExecuteEvents();
    }
    void Answer(OxOnNotifyParams*)
    {
        OxControl* dialog = OxWindows::Get()->GetWindowSystem().GetForegroundControl();
        ASSERT_TRUE(dialog);
        title = dialog->GetCaption();
        for (int key : keys)
            for (auto type : {OxSystemEvent::KeyDown, OxSystemEvent::KeyUp}) {
                OxSystemEvent event;
                event.type = type;
                event.key = key;
                dialog->DispatchEvent(event);
            }
    }

    OxOnNotify opened;
    OxList<int> keys;
    OxString title;
};

} // namespace

TEST(Dialogs, AreAnsweredWithKeys)
{
    OxLibraryInitializeOnce();
    OxControl editor(nullptr, "editor");
    editor.CreateWindow(nullptr, "Editor");
    {
        User user{OxKey::Escape, OxKey::Return}; // a question can't be left without an answer
        EXPECT_FALSE(OxShowQuestion("Really?", &editor));
        EXPECT_EQ(user.title, "Question");
    }
    {
        User user{OxKey::Left, OxKey::Return};
        EXPECT_TRUE(OxShowQuestion("Really?", &editor, false, "Delete"));
        EXPECT_EQ(user.title, "Delete");
    }
    {
        User user{OxKey::Escape};
        OxWindows::Get()->SetCursorOverride(OxStdCursor::Wait);
        EXPECT_FALSE(OxReportErrors(&editor, [] { throw OxException("Disk is full."); }));
        EXPECT_EQ(user.title, "Error");
        EXPECT_EQ(OxWindows::Get()->GetCursorOverride(), OxStdCursor::Wait);
        OxWindows::Get()->SetCursorOverride(-1);
    }
    OxString name = "Lead";
    {
        User user{OxKey::Back, OxKey::Escape};
        EXPECT_FALSE(OxAskText("Name", name, &editor));
        EXPECT_EQ(name, "Lead");
    }
    {
        User user{OxKey::Back, OxKey::Return}; // all of it is selected
        EXPECT_TRUE(OxAskText("Name", name, &editor));
        EXPECT_EQ(name, "");
    }
}

TEST(ProgressWindow, EndsTheJobWhenTheUserCancels)
{
    OxControl editor(nullptr, "editor");
    editor.CreateWindow(nullptr, "Editor");
    OxProgressWindow progress(&editor, "Counting", 0, 10, true, 2);
    progress.Advance(4, 1);
    progress.Advance(20);
    OxControl* cancel = nullptr;
    for (OxControl* child : progress.GetChildren())
        if (child->GetID() == "cancel")
            cancel = child;
    auto press = [&](std::initializer_list<int> keys) {
        static_cast<OxButton*>(cancel)->Click({});
        User user(keys);
        OxGetEventProcessor().Run();
    };
    press({OxKey::Return}); // "No"
    progress.CheckCancelled();
    press({OxKey::Left, OxKey::Return});
    EXPECT_THROW(progress.Advance(), OxException);
}

TEST(ProgressWindow, TellsDurationsByTheirLargestUnits)
{
    EXPECT_EQ(OxFormatDuration(59), "0 min, 59 sec");
    EXPECT_EQ(OxFormatDuration(3725), "1 hours, 2 min");
    EXPECT_EQ(OxFormatDuration(90061), "1 days, 1 hours");
}
