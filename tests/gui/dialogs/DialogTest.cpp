/*
 * Answers dialogs with scripted keys in place of a user and checks results, titles, sizes and the
 * order of callbacks. A DialogUser holds the keys. It has to exist before a call that blocks until
 * the dialog is answered, or before the event processor runs where the dialog was opened without
 * blocking. Wait and progress windows are tested for finished, failed and cancelled jobs.
 */
#include "core/Library.h"
#include "core/Thread.h"
#include "gui/DialogUser.h"
#include "gui/controls/ProgressBar.h"
#include "gui/controls/Static.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/dialogs/NoteWindow.h"
#include "gui/dialogs/ProgressWindow.h"
#include "gui/dialogs/WaitWindow.h"
#include "support/Find.h"

TEST(Dialogs, AreAnsweredWithKeys)
{
    OxLibraryInitializeOnce();
    OxControl editor(nullptr, "editor");
    editor.CreateWindow(nullptr, "Editor");
    {
        // The Return that follows takes the default answer, No.
        DialogUser user{OxKey::Escape, OxKey::Return}; // a question can't be left without an answer
        EXPECT_FALSE(OxShowQuestion("Really?", &editor));
        EXPECT_EQ(user.title, "Question");
    }
    {
        // Left goes from the default to the button that agrees, and Return presses it.
        DialogUser user{OxKey::Left, OxKey::Return};
        EXPECT_TRUE(OxShowQuestion("Really?", &editor, false, "Delete"));
        EXPECT_EQ(user.title, "Delete");
    }
    {
        DialogUser user{OxKey::Escape};
        OxWindows::Get()->SetCursorOverride(OxStdCursor::Wait);
        // The exception is caught and shown, and false tells the caller of it. The cursor override
        // set before must be there again after the dialog.
        EXPECT_FALSE(OxReportErrors(&editor, [] { throw OxException("Disk is full."); }));
        EXPECT_EQ(user.title, "Error");
        EXPECT_EQ(OxWindows::Get()->GetCursorOverride(), OxStdCursor::Wait);
        {
            // When this guard ends it must not bring back the wait cursor, since the override has
            // been changed in its lifetime.
            OxNormalCursor dialog;
            OxWindows::Get()->SetCursorOverride(-1); // the work is done meanwhile
        }
        EXPECT_EQ(OxWindows::Get()->GetCursorOverride(), -1);
    }
    EXPECT_TRUE(editor.QueryClose()); // without a question
    editor.Set(OxControlFlag::AskBeforeClosing);
    {
        // Here the default is to close, so Return alone agrees; the next user has to move to the
        // right to refuse.
        DialogUser user{OxKey::Return};
        EXPECT_TRUE(editor.QueryClose());
    }
    {
        DialogUser user{OxKey::Right, OxKey::Return};
        EXPECT_FALSE(editor.QueryClose());
    }
    OxString name = "Lead";
    {
        // Back changes only the text in the dialog. The variable is written when the dialog is
        // confirmed, so Escape leaves it as it was.
        DialogUser user{OxKey::Back, OxKey::Escape};
        EXPECT_FALSE(OxAskText("Name", name, &editor));
        EXPECT_EQ(name, "Lead");
    }
    {
        DialogUser user{OxKey::Back, OxKey::Return}; // all of it is selected
        EXPECT_TRUE(OxAskText(OxContentDataRef::FromMarkup("<b>Name</b>"), name, &editor));
        EXPECT_EQ(name, "");
    }
    {
        DialogUser user{OxKey::Escape};
        OxNoteWindow note(&editor, "note", OxContentDataRef::FromMarkup("<b>Note</b>"));
        EXPECT_EQ(note.RunModal(), OxModalValue::Cancel);
    }
}

namespace {
// Writes down the calls in the order they come, so that one string shows both what was told and
// when.
struct Asker : OxEventTarget {
    void OnText(OxOnStringParams* params) { log += "told " + params->text; }
    void OnClose(OxOnNotifyParams* params)
    {
        log += "closed ";
        // The sender is the dialog itself, which thus disappears while it is still telling of its
        // end.
        if (deletes)
            delete params->sender;
    }

    OxString log;
    bool deletes = false;
};
} // namespace

TEST(Dialogs, TellTheirTextLater)
{
    OxControl editor(nullptr, "editor");
    editor.CreateWindow(nullptr, "Editor");
    // Closing is logged ahead of the text, and a dialog deleted on closing must not tell its text
    // any more. In the multi-line case the first Return types a line feed in front of the text, so
    // Tab has to leave the field before the second Return can confirm.
    struct {
        decltype(&OxAskTextAsync) ask;
        std::initializer_list<int> keys;
        bool deletes;
        const char* log;
    } const cases[] = {
        {OxAskTextAsync, {OxKey::Return}, false, "closed told Lead"},
        {OxAskTextAsync, {OxKey::Escape}, false, "closed "},
        {OxAskTextAsync, {OxKey::Return}, true, "closed "},
        {OxAskMultiLineTextAsync, {OxKey::Return, OxKey::Tab, OxKey::Return}, false, "closed told \nLead"}};
    for (const auto& [ask, keys, deletes, log] : cases) {
        Asker asker;
        asker.deletes = deletes;
        OxEditTextDialog* dialog =
            ask(OxContentDataRef::FromText("Name"), "Lead", OxOnText::Handler::Make(&asker, &Asker::OnText),
                &editor, "Name", {}, false);
        // Escape closes the dialog even though it has no such button, as the second case shows.
        EXPECT_FALSE(FindIfAny<OxButton>(*dialog, "Cancel"));
        dialog->OnClose.AddHandler(&asker, &Asker::OnClose);
        // The dialog is already open but hasn't blocked, so the keys are in time as long as they
        // are set before the queue runs.
        DialogUser user(keys);
        OxGetEventProcessor().Run();
        EXPECT_EQ(asker.log, log);
        // Otherwise the handler has already deleted it. It has to go before the asker that its
        // handlers point to.
        if (!deletes)
            delete dialog;
    }
}

TEST(Dialogs, HaveRoomOnTheScreen)
{
    // The path grows to 12001 characters without a space to wrap at, the text to 24000 with many.
    // Both have to be broken into lines that fit.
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
        // Two thirds of the width are 1280 pixels.
        EXPECT_LT(dialog.GetChildren()[0]->minimalSize.x, 1920 * 2 / 3); // of the text
        EXPECT_LT(dialog.size.y, 1080);
    }
}

TEST(Dialogs, WaitForJobsUntilTheUserCancels)
{
    OxControl editor(nullptr, "editor");
    editor.CreateWindow(nullptr, "Editor");
    bool isDone = false;
    // The call returns only after the job has ended, so the flag can be read without a lock.
    EXPECT_TRUE(OxWaitFor(&editor, "Waiting", [&] { isDone = true; }));
    EXPECT_TRUE(isDone);
    // What the job throws comes out of the call with its type kept, for the library's exceptions
    // and for others.
    EXPECT_THROW(OxWaitFor(&editor, "Waiting", [] { throw OxException("No answer."); }), OxException);
    EXPECT_THROW(OxWaitFor(&editor, "Waiting", [] { throw std::bad_alloc(); }), std::bad_alloc);
    DialogUser user{OxKey::Escape};
    // This job ends only when it is told to stop, so the test would hang if Escape didn't reach
    // it. A job has to ask for this itself.
    EXPECT_FALSE(OxWaitFor(&editor, "Waiting", [] {
        while (!OxThread::IsCurrentToStop())
            OxSleep(1);
    }));
}

TEST(ProgressWindow, EndsTheJobWhenTheUserCancels)
{
    OxControl editor(nullptr, "editor");
    editor.CreateWindow(nullptr, "Editor");
    OxProgressWindow progress(&editor, "Counting", 0, 10, {.levelCount = 2});
    progress.Advance(4, 1);
    // Goes far beyond the end at 10, which must not fail.
    progress.Advance(20);
    OxControl* cancel = nullptr;
    for (OxControl* child : progress.GetChildren())
        if (child->GetID() == "cancel")
            cancel = child;
    // The click returns before its question is answered, so the user can be set up after it. The
    // question is dealt with while the queue runs.
    auto press = [&](std::initializer_list<int> keys) {
        static_cast<OxButton*>(cancel)->Click({});
        DialogUser user(keys);
        OxGetEventProcessor().Run();
    };
    press({OxKey::Return}); // "No"
    // After a No this has to return; an exception would fail the test.
    progress.CheckCancelled();
    // Agreeing doesn't throw at once. The job learns of it at its next step.
    press({OxKey::Left, OxKey::Return});
    EXPECT_THROW(progress.Advance(), OxException);
}

TEST(ProgressWindow, ShowsPartsOfParts)
{
    OxControl editor(nullptr, "editor");
    editor.CreateWindow(nullptr, "Editor");
    bool isCancelled = false;
    OxProgressWindow progress(
        &editor, "Counting", 0, 10,
        {.levelCount = 2, .position = 5, .cancelFlag = &isCancelled, .throwsWhenCancelled = false});
    auto& bar = Find<OxProgressBar>(progress, "progress");
    EXPECT_EQ(bar.GetFraction(), 0.5);
    // The current step of the outer level now spans 4 units. Half of the inner level adds 2 to the
    // 5 done, so the bar shows (5 + 2) / 10 = 0.7.
    progress.scales[0] = 4;
    progress.SetPosition(5, 1);
    EXPECT_NEAR(bar.GetFraction(), 0.7, 1e-12);
    // Lets a second pass, so that a clock started anew by the next call would show as zero
    // seconds.
    OxSleep(1000);
    progress.SetPosition(0, 1); // the next part, but of the same job
    progress.OnTimer();
    EXPECT_EQ(Find<OxStatic>(progress, "Statistics").GetContent().GetText().Find("Elapsed: 0 min, 0"), -1);

    OxControl::Point before = progress.size;
    progress.SetCustomStatistics("5 of 10");
    EXPECT_GT(progress.size.x, before.x);
    progress.SetLevelCount(1);
    EXPECT_LT(progress.size.y, before.y);
    before = progress.size;
    EXPECT_LT(OxProgressWindow(&editor, "Counting", 0, 10, {.hasStatistics = false}).size.y, before.y);
    // The flag belongs to the caller and counts like a press of the button. As throwing is turned
    // off, the step returns and the state has to be asked for.
    isCancelled = true;
    progress.Advance();
    EXPECT_TRUE(progress.IsCancelled());
}

TEST(ProgressWindow, TellsDurationsByTheirLargestUnits)
{
    // Two units are shown and the rest is dropped, not rounded: 3725 seconds are 1 hour, 2 minutes
    // and 5 seconds. Below an hour, minutes are written even if there are none.
    EXPECT_EQ(OxFormatDuration(59), "0 min, 59 sec");
    EXPECT_EQ(OxFormatDuration(3725), "1 hours, 2 min");
    EXPECT_EQ(OxFormatDuration(90061), "1 days, 1 hours");
}
