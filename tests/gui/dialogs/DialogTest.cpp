#include "core/Library.h"
#include "core/Thread.h"
#include "gui/DialogUser.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/dialogs/ProgressWindow.h"
#include "gui/dialogs/WaitWindow.h"

TEST(Dialogs, AreAnsweredWithKeys)
{
    OxLibraryInitializeOnce();
    OxControl editor(nullptr, "editor");
    editor.CreateWindow(nullptr, "Editor");
    {
        DialogUser user{OxKey::Escape, OxKey::Return}; // a question can't be left without an answer
        EXPECT_FALSE(OxShowQuestion("Really?", &editor));
        EXPECT_EQ(user.title, "Question");
    }
    {
        DialogUser user{OxKey::Left, OxKey::Return};
        EXPECT_TRUE(OxShowQuestion("Really?", &editor, false, "Delete"));
        EXPECT_EQ(user.title, "Delete");
    }
    {
        DialogUser user{OxKey::Escape};
        OxWindows::Get()->SetCursorOverride(OxStdCursor::Wait);
        EXPECT_FALSE(OxReportErrors(&editor, [] { throw OxException("Disk is full."); }));
        EXPECT_EQ(user.title, "Error");
        EXPECT_EQ(OxWindows::Get()->GetCursorOverride(), OxStdCursor::Wait);
        {
            OxNormalCursor dialog;
            OxWindows::Get()->SetCursorOverride(-1); // the work is done meanwhile
        }
        EXPECT_EQ(OxWindows::Get()->GetCursorOverride(), -1);
    }
    EXPECT_TRUE(editor.QueryClose()); // without a question
    editor.Set(OxControlFlag::AskBeforeClosing);
    {
        DialogUser user{OxKey::Return};
        EXPECT_TRUE(editor.QueryClose());
    }
    {
        DialogUser user{OxKey::Right, OxKey::Return};
        EXPECT_FALSE(editor.QueryClose());
    }
    OxString name = "Lead";
    {
        DialogUser user{OxKey::Back, OxKey::Escape};
        EXPECT_FALSE(OxAskText("Name", name, &editor));
        EXPECT_EQ(name, "Lead");
    }
    {
        DialogUser user{OxKey::Back, OxKey::Return}; // all of it is selected
        EXPECT_TRUE(OxAskText("Name", name, &editor));
        EXPECT_EQ(name, "");
    }
}

TEST(Dialogs, HaveRoomOnTheScreen)
{
    OxString word = "/", text;
    for (int i = 0; i < 2000; i++) {
        word += "folder";
        text += "Some words. ";
    }
    for (const auto& message : {OxContentDataRef::FromText(word), OxContentDataRef::FromText(text),
                                OxContentDataRef::FromMarkup("<b>" + word + "</b>")}) {
        OxMessageDialogWindow dialog(nullptr, word, message, OxStdBitmap::Exclamation,
                                     {{OxContentDataRef::FromText("Close"), OxModalValue::OK}});
        dialog.DetectMinimalSize();
        EXPECT_LE(dialog.size.x, 1920);
        EXPECT_LT(dialog.GetChildren()[0]->minimalSize.x, 1920 * 2 / 3); // of the text
        EXPECT_LT(dialog.size.y, 1080);
    }
}

TEST(Dialogs, WaitForJobsUntilTheUserCancels)
{
    OxControl editor(nullptr, "editor");
    editor.CreateWindow(nullptr, "Editor");
    bool isDone = false;
    EXPECT_TRUE(OxWaitFor(&editor, "Waiting", [&] { isDone = true; }));
    EXPECT_TRUE(isDone);
    EXPECT_THROW(OxWaitFor(&editor, "Waiting", [] { throw OxException("No answer."); }), OxException);
    EXPECT_THROW(OxWaitFor(&editor, "Waiting", [] { throw std::bad_alloc(); }), std::bad_alloc);
    DialogUser user{OxKey::Escape};
    EXPECT_FALSE(OxWaitFor(&editor, "Waiting", [] {
        while (!OxThread::IsCurrentToStop())
            OxSleep(1);
    }));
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
        DialogUser user(keys);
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
