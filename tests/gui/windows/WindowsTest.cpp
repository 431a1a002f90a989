/*
 * Tests OxWindows and its platform window system on a virtual display, with the test in the role
 * of the host program. The fixture opens a host window and embeds an editor with one button. A
 * test then moves, clicks and types through the display, lets the system be served with ServeUntil
 * or ServeAll, and reads pixels, sizes or recorded text. Handlers that wait for a dialog or the
 * clipboard do so while the serving goes on, and the string story records how far they have come.
 */
#include "gui/windows/Windows.h"
#include "core/Clipboard.h"
#include "core/Library.h"
#include "graphics/AlphaMask.h"
#include "gui/WindowPlace.h"
#include "gui/styles/TexturedStyle.h"
#include "gui/windows/ControlInvalidator.h"
#include "gui/windows/PlatformWindowSystem.h"
#include "gui/windows/WindowsModule.h"
#include "platform/Fibre.h"
#include "support/Serving.h"
#include "support/Variable.h"

#include <gtest/gtest.h>
#include <string>
#include <thread>

namespace {

// The components are blue, green, red and alpha, while the display reports 0xRRGGBB: Red is read
// back as 0xFF0000 and {3, 2, 1, 255} as 0x010203.
constexpr OxColor Red{0, 0, 255, 255}, Green{0, 255, 0, 255}, Blue{255, 0, 0, 255};

// A part of the editor that shows one colour.
struct Patch : OxControl {
    explicit Patch(OxControl* parent, OxColor color) : OxControl(parent), color(color) {}

    void PaintFrame(OxDrawer& drawer) override
    {
        drawer.FillRectangle({0, 0, size.x - 1, size.y - 1}, color, OxColorOp::Copy);
        paintCount++;
    }
    bool ProcessEvent(const OxSystemEvent& event) override
    {
        if (event.type == OxSystemEvent::Character && event.character >= ' ') {
            typed += (char)event.character;
            usleep(workPerLetter);
        }
        if (event.type == OxSystemEvent::KeyDown && event.Has(OxSystemEvent::Ctrl))
            typed += '^';
        return OxControl::ProcessEvent(event);
    }

    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override
    {
        return pointer = OxControl::GetCursor(x, y, own);
    }

    OxColor color;
    OxStdCursor pointer = OxStdCursor::Arrow; // shown last
    int paintCount = 0;
    std::string typed;
    int workPerLetter = 0; // microseconds
};

struct Dialog : Patch {
    explicit Dialog(OxControl* owner) : Patch(nullptr, Blue)
    {
        // With centring off the window covers 400 to 499 by 300 to 379, clear of the host window,
        // so tests take blue at 410, 310 as the sign that it is shown.
        CreateWindow(owner, "Question", false, {400, 300}, {100, 80});
        Set(OxControlFlag::AutoSaveState, false);
        Set(OxControlFlag::DetectMinimal, false);
        Set(OxControlFlag::MoveToCenter, false);
    }
};

// A host whose window holds the editor, and which serves it when the descriptor tells.
class Windows : public OxEventTarget, public testing::Test {
public:
    Windows() : host(user.OpenWindow(100, 100, 200, 150))
    {
        OxWindows::Set(&windows);
        editor.Set(new Patch(nullptr, Green));
        editor->CreateWindow(nullptr, "Editor", false, {0, 0}, {200, 150});
        for (auto flag :
             {OxControlFlag::AutoSaveState, OxControlFlag::DetectMinimal, OxControlFlag::MoveToCenter})
            editor->Set(flag, false);
        // On the screen it covers 120 to 169 by 130 to 169: the host lies at 100, 100 and the
        // button at 20, 30 within it.
        button = new Patch(editor.Get(), Red);
        button->position = {20, 30};
        button->size = {50, 40};
        button->Set(OxControlFlag::Overlay);
        editor->EmbedInHostWindow(host);
        editor->Show();
    }
    ~Windows() override
    {
        editor.Release();
        user.CloseWindow(host);
        OxWindows::Set(blank);
    }

    void ClickButton() { ClickAt(130, 140); }

    void AskUser(OxOnClickParams*) // as handlers do: plainly
    {
        story += "asks ";
        // The dialog lives on the handler's stack, and RunModal returns only when it has ended.
        // Meanwhile the pointer tells the test that it is open. The number added to the story is
        // the modal result: 3 for Yes, 2 for Escape, 0 when the system quits.
        Dialog question(editor.Get());
        dialog = &question;
        story += std::to_string(question.RunModal()) + " ";
        dialog = nullptr;
    }

    void Paste(OxOnClickParams*)
    {
        story += "pastes ";
        // Getting the text waits for the program that owns the clipboard. When that wait is broken
        // off, no text is added but the full stop still is.
        OxGuard([&] { story += OxClipboard::GetText().ToUTF8().GetChars(); });
        story += ". ";
    }

    // Read before the constructor installs windows, so that the destructor can put it back. The
    // order of the members counts: system is made before windows takes it, and both exist before
    // the host window opens.
    OxWindows* blank = OxWindows::Get();
    VirtualDisplay& user = VirtualDisplay::Get();
    OxPlatformWindowSystem* system = new OxPlatformWindowSystem;
    OxWindows windows{nullptr, system};
    uintptr_t host;
    OxOwnedPointer<Patch> editor;
    Patch* button;
    OxControl* dialog = nullptr;
    std::string story;
};

} // namespace

TEST_F(Windows, ShowControlsInTheHostsWindow)
{
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; }));
    EXPECT_EQ(user.GetPixel(110, 110), 0x00FF00u);
    EXPECT_EQ(user.GetPixel(169, 169), 0xFF0000u);
    EXPECT_EQ(user.GetPixel(170, 169), 0x00FF00u);

    int before = editor->paintCount;
    button->color = Blue;
    button->Invalidate();
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(130, 140) == 0x0000FF; }));
    EXPECT_EQ(editor->paintCount, before); // only what has changed
}

TEST_F(Windows, HostGoesOnWhileAHandlerWaitsForTheUser)
{
    button->OnClick.AddHandler<Windows>(this, &Windows::AskUser);
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    ClickButton();
    EXPECT_TRUE(ServeUntil([&] { return dialog && user.GetPixel(410, 310) == 0x0000FF; }));
    EXPECT_EQ(story, "asks ");
    EXPECT_EQ(windows.GetWindowSystem().GetForegroundControl(), dialog);

    ClickButton(); // what lies below doesn't take part
    button->color = {3, 2, 1, 255};
    button->Invalidate(); // but is painted
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(130, 140) == 0x010203; }));
    EXPECT_EQ(story, "asks ");

    dialog->EndModal(OxModalValue::Yes);
    EXPECT_TRUE(ServeUntil([&] { return !dialog; }));
    EXPECT_EQ(story, "asks 3 ");

    ClickButton();
    EXPECT_TRUE(ServeUntil([&] { return dialog && user.GetPixel(410, 310) == 0x0000FF; }));
    user.Type(VirtualDisplay::Key::Escape);
    EXPECT_TRUE(ServeUntil([&] { return !dialog; }));
    EXPECT_EQ(story, "asks 3 asks 2 ");

    ClickButton();
    EXPECT_TRUE(ServeUntil([&] { return dialog && user.GetPixel(410, 310) == 0x0000FF; }));
    editor.Release(); // the handler has returned before anything that it uses is gone
    // Read without serving again: Release itself must end the dialog, with 2 as for Escape, and
    // let the handler finish.
    EXPECT_EQ(story, "asks 3 asks 2 asks 2 ");
}

TEST_F(Windows, PasteWhatTheHostHasCopied)
{
    button->OnClick.AddHandler<Windows>(this, &Windows::Paste);
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    // Makes the display the owner of the clipboard, so that the text has to be asked for and comes
    // only with AnswerClipboard.
    user.TakeClipboard();
    ClickButton();
    ClickButton(); // waits for its turn
    EXPECT_TRUE(ServeUntil([&] { return user.AnswerClipboard("one"); }));
    // Just one handler has begun, although both clicks were sent: the second starts when the first
    // has returned.
    EXPECT_EQ(story, "pastes ");
    EXPECT_TRUE(ServeUntil([&] { return user.AnswerClipboard("two"); }));
    EXPECT_TRUE(ServeUntil([&] { return story == "pastes one. pastes two. "; })) << story;

    story = "";
    ClickButton();
    EXPECT_TRUE(ServeUntil([&] { return story == "pastes "; }));
    editor.Release();
    EXPECT_EQ(story, "pastes . ");
}

TEST_F(Windows, CloseWithThatOfTheHost)
{
    button->OnClick.AddHandler<Windows>(this, &Windows::AskUser);
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    ClickButton();
    EXPECT_TRUE(ServeUntil([&] { return dialog && user.GetPixel(410, 310) == 0x0000FF; }));
    user.CloseWindow(host);
    EXPECT_TRUE(ServeUntil([&] { return story == "asks 2 "; }));
    host = user.OpenWindow(100, 100, 200, 150);
}

TEST_F(Windows, StayModalWhenTheHostOpensTheEditorAgain)
{
    Dialog question(nullptr);
    question.ShowModalAsync(editor.Get());
    editor->Hide();
    editor->Show();
    EXPECT_EQ(editor->GetActiveModal(), &question);
    question.EndModal(OxModalValue::OK);
    EXPECT_EQ(question.modalResult, OxModalValue::OK);
}

// What derives from them is gone by then, and their controls may use it.
TEST_F(Windows, SendNoEventsWhenTheyAreDeleted)
{
    struct Counter : OxControl {
        Counter(OxControl* parent, int& count) : OxControl(parent), count(count) {}
        bool ProcessEvent(const OxSystemEvent&) override { return ++count; }
        int& count;
    };
    int count = 0;
    auto* window = new Dialog(editor.Get());
    new Counter(window, count);
    window->Show();
    window->ActivateWindow();
    // Showing and activating may have sent events of their own; only those from deleting count.
    count = 0;
    delete window;
    EXPECT_EQ(count, 0);
}

TEST_F(Windows, KeysComeWithThoseHeldWhenTheyWerePressed)
{
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    ClickButton();
    user.Type('a');
    // Nothing is served in between, so Control has long been released when b is handled. The state
    // must come from the event itself; the present state of the keyboard would lose the mark.
    user.Hold(VirtualDisplay::Key::Control);
    user.Type('b');
    user.Hold(VirtualDisplay::Key::Control, false);
    user.Type('c');
    EXPECT_TRUE(ServeUntil([&] { return button->typed == "a^c"; })) << button->typed;
}

TEST_F(Windows, HostGoesOnWhileMuchIsToBeDone)
{
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    ClickButton();
    // 30 letters of 10 ms each make 300 ms of work. A single ProcessHostIdle has to return before
    // all of it is done and leave the rest for later, or the host would stand still.
    button->workPerLetter = 10000;
    std::string letters(30, 'a');
    for (char letter : letters)
        user.Type(letter);
    system->GetCursorScreenPos(); // the answer comes after all events until now
    system->ProcessHostIdle();
    EXPECT_LT(button->typed.size(), letters.size());
    EXPECT_TRUE(ServeUntil([&] { return button->typed == letters; }));
}

TEST_F(Windows, PointerTellsWhereTheyAreResized)
{
    ClickButton(); // gives them the keyboard
    // The editor ends at 299, 249. The first point is one pixel inside the corner, the second near
    // the right edge only, the third well inside, beside the button.
    for (auto [x, y, expected] : {std::tuple{298, 248, OxStdCursor::Size},
                                  {298, 170, OxStdCursor::ArrowLR},
                                  {250, 170, OxStdCursor::Arrow}}) {
        user.MoveTo(x, y);
        ServeAll();
        EXPECT_EQ(editor->pointer, expected) << x << ", " << y;
    }
}

TEST_F(Windows, StayLargeEnoughForTheirContents)
{
    user.StartWindowManager();
    {
        Dialog window(nullptr);
        window.minimalSize = {90, 70};
        window.Show();
        ServeUntil([&] { return user.GetPixel(410, 310) == 0x0000FF; });
        user.ResizeWindow(system->GetNativeHandle(window), 10, 10);
        EXPECT_TRUE(ServeUntil([&] { return window.size == window.minimalSize; }));
        EXPECT_EQ(system->GetWindowRect(window), OxRectangle(400, 300, 489, 369));
    }
    user.StopWindowManager();
}

TEST_F(Windows, EndWhereTheMouseLetsThemGo)
{
    user.StartWindowManager();
    {
        Dialog window(nullptr);
        for (auto flag : {OxControlFlag::Draggable, OxControlFlag::ResizableX, OxControlFlag::ResizableY})
            window.Set(flag);
        window.Set(OxControlFlag::DragAreaOnly, false);
        window.Show();
        ServeUntil([&] { return user.GetPixel(410, 310) == 0x0000FF && !windows.AreClicksBlocked(); });
        // Each drag goes 70 right and 50 down in two steps. The first takes the window from 400,
        // 300 to 470, 350. The second starts there, on the left border: only the left side
        // follows, to 540, while 569 and the height stay. So the order of the cases matters.
        struct {
            OxControl::Point grip;
            OxRectangle expected;
        } cases[] = {{{450, 340}, {470, 350, 569, 429}},  // moved
                     {{470, 390}, {540, 350, 569, 429}}}; // by its left border: the right one stays
        for (const auto& test : cases) {
            user.MoveTo(test.grip.x, test.grip.y);
            user.Press(1);
            ServeAll();
            // While the window manager is halted, requests to move or resize stay unanswered until
            // the button has been released. The window must still end where the mouse let go, not
            // at a position from halfway.
            user.HaltWindowManager(true);
            for (int part : {1, 2}) {
                user.MoveTo(test.grip.x + 35 * part, test.grip.y + 25 * part);
                system->GetCursorScreenPos(); // the answer comes after all events until now
                system->ProcessHostIdle();
            }
            user.Press(1, false);
            system->GetCursorScreenPos();
            system->ProcessHostIdle();
            user.HaltWindowManager(false);
            ServeAll();
            EXPECT_EQ(system->GetWindowRect(window), test.expected);
        }
    }
    user.StopWindowManager();
}

TEST_F(Windows, ShowTheirCaptionsWhenTheyAreLargerThanTheScreen)
{
    Dialog window(nullptr);
    window.Set(OxControlFlag::MoveToCenter);
    window.SetSize(3000, 3000);
    window.Show();
    // Centring 3000 pixels on a smaller screen would give a negative position and put the caption
    // out of reach.
    EXPECT_EQ(window.position, OxControl::Point());
}

TEST_F(Windows, RepaintWhatOtherThreadsChange)
{
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    OxControlInvalidator invalidator(button);
    int before = button->paintCount;
    uint64_t start = platform::GetMilliseconds();
    std::atomic<bool> done = false;
    std::thread audio([&] {
        while (!done) {
            invalidator.InvalidateAll();
            usleep(1000);
        }
    });
    EXPECT_TRUE(ServeUntil([&] { return button->paintCount >= before + 8; }));
    // The thread asks about every millisecond, but the requests are gathered into roughly one
    // painting in 50 ms. After 400 ms, for instance, at most 8 + 2 = 10 are allowed.
    EXPECT_LE(button->paintCount - before, (int)(platform::GetMilliseconds() - start) / 50 + 2);
    // The thread uses the invalidator and must have ended before that is destroyed. The checks
    // above are EXPECT and not ASSERT, as leaving early would destroy a thread that hasn't been
    // joined and end the program.
    done = true;
    audio.join();

    pollfd watched = {system->GetDescriptor(), POLLIN, 0};
    EXPECT_TRUE(ServeUntil([&] { return !poll(&watched, 1, 200); })); // nobody wakes when nothing changes
}

TEST(WindowsWithoutADisplay, AreRefused)
{
    VirtualDisplay::Get();
    Variable display("DISPLAY", ":9876");
    EXPECT_THROW(OxPlatformWindowSystem(), OxException);
}

TEST_F(Windows, KeysFollowEveryClickIntoTheEditor)
{
    user.StartWindowManager(); // which gives them to the host
    uintptr_t managed = user.OpenWindow(500, 300, 200, 150);
    editor->EmbedInHostWindow(managed);
    editor->Show();
    ServeUntil([&] { return editor->GetScreenOrigin().x > 400; });
    OxControl::Point corner = editor->GetScreenOrigin();
    for (std::string typed = "a"; typed.size() < 4; typed += "a") {
        user.MoveTo(corner.x + 30, corner.y + 40);
        for (bool down : {true, false}) {
            user.Press(1, down);
            ServeAll();
        }
        // With the pointer elsewhere, the letter can only reach the button through the keyboard
        // focus.
        user.MoveTo(900, 900);
        user.Type('a');
        EXPECT_TRUE(ServeUntil([&] { return button->typed == typed; })) << typed;
    }
    editor->EmbedInHostWindow(0);
    user.CloseWindow(managed);
    user.StopWindowManager();
}

TEST_F(Windows, StayMinimizedUntilTheUserClicksOnWhatTheyBlock)
{
    Dialog window(editor.Get()), question(nullptr);
    window.Show();
    question.ShowModalAsync(&window);
    ServeUntil([&] { return user.GetPixel(410, 310) == 0x0000FF; });
    for (OxControl* control : {&question, &window})
        user.Minimize(system->GetNativeHandle(*control));
    EXPECT_TRUE(ServeUntil([&] { return system->IsMinimized(question) && system->IsMinimized(window); }));
    user.TakeFocus(system->GetNativeHandle(*editor)); // as hosts do then
    ServeAll();
    EXPECT_TRUE(system->IsMinimized(question));
    user.Type('a');
    ServeAll();
    EXPECT_EQ(question.typed + editor->typed + button->typed, "");
    // A click on the blocked editor brings both windows back, with the modal one in front. Before
    // it, typing reaches neither the question nor the editor nor its button, and merely receiving
    // the focus restores nothing.
    ClickButton();
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(410, 310) == 0x0000FF; }));
    EXPECT_EQ(system->GetForegroundControl(), &question);
    EXPECT_FALSE(system->IsMinimized(window));
}

TEST_F(Windows, FrozenOnesChangeOnlyWhenTheSystemWantsThemPainted)
{
    struct Counter : OxEventTarget {
        void OnPainted(OxOnNotifyParams* params) { count += params->sender == sender; }
        OxObject* sender;
        int count = 0;
    } counter;
    counter.sender = button;
    button->paintCallbacks.AddHandler(&counter, &Counter::OnPainted);
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    int painted = counter.count;
    EXPECT_GT(painted, 0);
    editor->Set(OxControlFlag::Frozen);
    button->color = Blue;
    // Paints nothing while the editor is frozen, so the new colour stays hidden until the display
    // itself asks for the area that the closed window had covered.
    button->RepaintNow();
    EXPECT_EQ(counter.count, painted);
    user.CloseWindow(user.OpenWindow(120, 130, 20, 20)); // it lay above
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(130, 140) == 0x0000FF; }));
}

TEST_F(Windows, LieInThatOfTheirOwner)
{
    Dialog owner(nullptr), inner(nullptr);
    owner.Show();
    inner.color = Red;
    inner.Set(OxControlFlag::ChildOfOwner);
    // Counts from the owner's corner, so the window would cover 460 to 559 by 350 to 429 and is
    // cut off at the owner's last pixel, 499, 379. Once it has no owner, the same 60, 50 is a
    // place on the screen.
    inner.windowPlace->SetWindowPosition({60, 50});
    inner.SetOwner(&owner);
    inner.Show();
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(499, 379) == 0xFF0000; }));
    EXPECT_NE(user.GetPixel(501, 379), 0xFF0000u); // cut off
    owner.windowPlace->SetWindowPosition({500, 300});
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(599, 379) == 0xFF0000; }));
    inner.SetOwner(nullptr);
    inner.Show();
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(61, 51) == 0xFF0000; }));
}

TEST_F(Windows, HaveTheShapeThatTheirStyleGivesThem)
{
    struct Style : OxTexturedStyle {
        void BuildWindowShape(OxControl& window, OxAlphaMask& shape) override
        {
            // A mask left untouched means a plain rectangle. Otherwise row y is filled from 0 to
            // y, which gives a triangle: 40, 40 belongs to it, 41, 40 doesn't.
            if (!isShaped)
                return;
            shape.SetSize(window.size.x, window.size.y);
            for (int y = 0; y < window.size.y; y++)
                for (int x = 0; x <= y; x++)
                    shape.SetValue(x, y, 255);
        }
        bool isShaped = true;
    } style;
    style.Load(nullptr);
    Dialog triangle(nullptr);
    triangle.color = {3, 2, 1, 255};
    triangle.SetStyle(&style);
    triangle.Show();
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(400, 300) == 0x010203; }));
    EXPECT_EQ(user.GetPixel(440, 340), 0x010203u);
    EXPECT_NE(user.GetPixel(441, 340), 0x010203u);
    style.isShaped = false;
    triangle.UpdateLayout();
    EXPECT_TRUE(ServeUntil([&] { return user.GetPixel(441, 340) == 0x010203; }));

    OxAlphaMask own; // the left half
    own.SetSize(100, 80);
    for (int y = 0; y < 80; y++)
        for (int x = 0; x < 50; x++)
            own.SetValue(x, y, 255);
    // A shape set directly has to outlast UpdateLayout, though the style gives none now. Column 49
    // is the last in it, so 449 shows the window and 450 doesn't.
    system->SetWindowShape(triangle, own);
    triangle.UpdateLayout();
    ServeAll();
    EXPECT_EQ(user.GetPixel(449, 340), 0x010203u);
    EXPECT_NE(user.GetPixel(450, 340), 0x010203u);
}

TEST_F(Windows, HearNothingWhenTheyAreNotToBeUsed)
{
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    ClickButton();
    user.MoveTo(131, 141);
    ServeAll();
    for (bool isUsed : {false, true}) {
        system->SetOptions(isUsed, isUsed);
        user.Type('a');
        // The rows differ so that the pointer really moves in both turns. In the first, the button
        // doesn't hear that it was left and therefore stays hovered; the letter typed then must
        // not turn up later either.
        user.MoveTo(110, isUsed ? 110 : 112); // beside the button
        ServeAll();
        EXPECT_EQ(button->typed, isUsed ? "a" : "");
        EXPECT_EQ(button->Is(OxControlFlag::Hovered), !isUsed);
    }
}

TEST_F(Windows, ProgramsRunInALoopOfTheirOwn)
{
    struct Program : OxEventTarget {
        explicit Program(Windows& windows) : windows(windows)
        {
            start.AddHandler(this, &Program::OnStart);
            end.AddHandler(this, &Program::OnEnd);
        }
        void OnStart(OxOnNotifyParams*)
        {
            // Posted events wait for the loop. This one is handled while the dialog is open, so
            // that Quit ends the dialog with 0; the one below follows when AskUser has returned,
            // and ends the loop.
            end.Post({});
            windows.AskUser(nullptr);
            end.Post({});
        }
        void OnEnd(OxOnNotifyParams*) { windows.system->Quit(); }

        Windows& windows;
        OxOnNotify start, end;
    } program(*this);
    program.start.Post({});
    system->RunMessageLoop();
    EXPECT_EQ(story, "asks 0 "); // the dialog had its end first
}

TEST_F(Windows, QuitTheDialogThatHasNotEndedYet)
{
    auto ask = [this] { AskUser(nullptr); };
    // Run comes back when the handler starts to wait, so two dialogs are open and the pointer
    // leads to the second. That one has already been told to end with 3 when Quit comes, so Quit
    // must pass it over and end the first with 0.
    platform::Fibre::Run(ask);
    platform::Fibre::Run(ask);
    dialog->EndModal(OxModalValue::Yes);
    system->Quit();
    EXPECT_TRUE(ServeUntil([&] { return story == "asks asks 3 0 "; })) << story;
}

TEST(WindowsModule, OffersItsStylesToOtherLibraries)
{
    struct Module : OxWindowsModule {
        int CreateStyle(const OxString& name) override { return name == "Round" ? 7 : -2; }
        void RegisterStyle(bool on) override { isRegistered = on; }
        bool isRegistered = false;
    };
    OxLibraryInitializeOnce();
    OxWindows* blank = OxWindows::Get();
    {
        Module module;
        module.Initialize();
        OxServiceArguments arguments;
        EXPECT_EQ(module.CallService("OxWindowsCreateStyle", arguments), -2);
        arguments.value = (void*)"Round";
        EXPECT_EQ(module.CallService("OxWindowsCreateStyle", arguments), 7);
        EXPECT_EQ(module.CallService("OxWindowsRegisterStyle", arguments), 0);
        EXPECT_TRUE(module.isRegistered);
    }
    OxWindows::Set(blank);
}
