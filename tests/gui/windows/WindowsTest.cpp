#include "gui/windows/Windows.h"
#include "gui/windows/ControlInvalidator.h"
#include "gui/windows/PlatformWindowSystem.h"
#include "platform/Clock.h"
#include "support/VirtualDisplay.h"

#include <gtest/gtest.h>
#include <poll.h>
#include <string>
#include <thread>

namespace {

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
        if (event.type == OxSystemEvent::Character && event.character >= ' ')
            typed += (char)event.character;
        if (event.type == OxSystemEvent::KeyDown && event.Has(OxSystemEvent::Ctrl))
            typed += '^';
        return OxControl::ProcessEvent(event);
    }

    OxColor color;
    int paintCount = 0;
    std::string typed;
};

struct Dialog : Patch {
    explicit Dialog(OxControl* owner) : Patch(nullptr, Blue)
    {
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

    template <class Condition>
    bool ServeUntil(Condition condition, int patience = 3000)
    {
        for (uint64_t end = platform::GetMilliseconds() + patience; !condition();) {
            pollfd watched = {system->GetDescriptor(), POLLIN, 0};
            poll(&watched, 1, 5);
            if (watched.revents)
                system->ProcessHostIdle();
            if (platform::GetMilliseconds() > end)
                return false;
        }
        return true;
    }
    void ClickButton()
    {
        user.MoveTo(130, 140);
        user.Click();
    }

    void AskUser(OxOnClickParams*) // as handlers do: plainly
    {
        story += "asks ";
        Dialog question(editor.Get());
        dialog = &question;
        story += std::to_string(question.RunModal()) + " ";
        dialog = nullptr;
    }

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

    ServeUntil([] { return false; }, 120); // clicks count again
    ClickButton();
    EXPECT_TRUE(ServeUntil([&] { return dialog && user.GetPixel(410, 310) == 0x0000FF; }));
    user.Type(VirtualDisplay::Key::Escape);
    EXPECT_TRUE(ServeUntil([&] { return !dialog; }));
    EXPECT_EQ(story, "asks 3 asks 2 ");

    ServeUntil([] { return false; }, 120);
    ClickButton();
    EXPECT_TRUE(ServeUntil([&] { return dialog && user.GetPixel(410, 310) == 0x0000FF; }));
    editor.Release(); // the handler has returned before anything that it uses is gone
    EXPECT_EQ(story, "asks 3 asks 2 asks 2 ");
}

TEST_F(Windows, KeysComeWithThoseHeldWhenTheyWerePressed)
{
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    ClickButton();
    ServeUntil([] { return false; }, 100);
    user.Type('a');
    user.Hold(VirtualDisplay::Key::Control);
    user.Type('b');
    user.Hold(VirtualDisplay::Key::Control, false);
    user.Type('c');
    EXPECT_TRUE(ServeUntil([&] { return button->typed == "a^c"; })) << button->typed;
}

TEST_F(Windows, RepaintWhatOtherThreadsChange)
{
    ServeUntil([&] { return user.GetPixel(130, 140) == 0xFF0000; });
    OxControlInvalidator invalidator(button);
    int before = button->paintCount;
    uint64_t start = platform::GetMilliseconds();
    std::atomic<bool> done = false;
    std::thread audio([&] {
        for (int i = 0; i < 400; i++) {
            invalidator.InvalidateAll();
            usleep(1000);
        }
        done = true;
    });
    ServeUntil([&] { return done.load(); });
    audio.join();
    int count = button->paintCount - before;
    EXPECT_GE(count, 4);
    EXPECT_LE(count, (int)(platform::GetMilliseconds() - start) / 50 + 2);

    ServeUntil([] { return false; }, 150);
    pollfd watched = {system->GetDescriptor(), POLLIN, 0};
    EXPECT_EQ(poll(&watched, 1, 200), 0); // nobody wakes when nothing changes
}

TEST(WindowsWithoutADisplay, AreRefused)
{
    VirtualDisplay::Get();
    std::string display = getenv("DISPLAY");
    setenv("DISPLAY", ":9876", 1);
    EXPECT_THROW(OxPlatformWindowSystem(), OxException);
    setenv("DISPLAY", display.c_str(), 1);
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
            ServeUntil([] { return false; }, 100);
        }
        user.MoveTo(900, 900);
        user.Type('a');
        EXPECT_TRUE(ServeUntil([&] { return button->typed == typed; })) << typed;
    }
    editor->EmbedInHostWindow(0);
    user.CloseWindow(managed);
    user.StopWindowManager();
}
