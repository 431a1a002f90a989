/*
 * Opens a plug-in's editor on a virtual display and does to it what hosts and users do: closing,
 * resizing, neglecting it, taking its window away, ending the process. EditorHost ties together an
 * instance, its window and the event loop that is served while the editor paints; its destructor
 * closes what a check or a failed Expect leaves open. RunEditorChecks starts with the check that
 * forks, before it touches the display itself, and skips the others if the editor's width is 0.
 */
#include "host/Checks.h"
#include "host/LockTimer.h"
#include "support/VirtualDisplay.h"

#include <algorithm>
#include <ctime>
#include <malloc.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

// The editor in windows of a host, on a screen of its own.
namespace {

constexpr unsigned Ground = 0x808080; // of the host's windows

struct EditorHost {
    explicit EditorHost(const std::string& plugin) : host(Host::Load(plugin)), size(host->GetEditorSize())
    {
        Expect(size.width > 0 && size.height > 0, "the editor has no size");
        // The callback holds `this`, so an EditorHost must stay where it is; the deleted copy
        // constructor rules out moving as well.
        host->onEditorResized = [this](Host::EditorSize wanted) {
            size = wanted;
            VirtualDisplay::Get().ResizeWindow(window, size.width, size.height);
        };
    }
    EditorHost(const EditorHost&) = delete;
    ~EditorHost() { Close(); }

    void Open(int x = 0, int y = 0)
    {
        window = VirtualDisplay::Get().OpenWindow(x, y, size.width, size.height);
        Expect(host->OpenEditor(window, loop), "the editor doesn't open");
        // The middle of the editor in screen coordinates: 800 x 600 at (0, 600) is looked at in
        // (400, 900). The loop is served between two looks, or the editor might never get to
        // paint.
        int left = x + size.width / 2, top = y + size.height / 2;
        Await([&] { return VirtualDisplay::Get().GetPixel(left, top) != Ground; }, "nothing is painted",
              [&] { loop.Serve(1); });
    }
    void Close()
    {
        // The editor goes before the window it lives in. `window` becomes 0, so that the
        // destructor can call this again without closing a window twice; CloseEditor has to bear
        // being called with nothing open.
        host->CloseEditor();
        if (window)
            VirtualDisplay::Get().CloseWindow(std::exchange(window, 0));
    }

    std::unique_ptr<Host> host;
    Host::EditorSize size;
    EventLoop loop;
    uintptr_t window = 0;
};

std::string CheckUnloading(const std::string& plugin)
{
    ExpectNoTrace(plugin, 3, [&] { EditorHost(plugin).Open(); });
    return "";
}

std::string CheckOpening(const std::string& plugin)
{
    auto host = Host::Load(plugin); // else loading counts, too
    // std::clock counts processor time, not time passed, so mere waiting hardly adds to the
    // result.
    clock_t start = std::clock();
    EditorHost editor(plugin);
    editor.Open();
    clock_t opened = std::clock();
    editor.Close();
    clock_t closed = std::clock();
    editor.Open();
    clock_t reopened = std::clock();
    editor.Close();
    // Taken after two rounds, when things made once and kept are already there. The 100000 bytes
    // allowed below for 100 rounds are 1000 for each opening.
    int windows = VirtualDisplay::Get().CountWindows(), files = CountOpenFiles();
    size_t memory = mallinfo2().uordblks;
    for (int i = 0; i < 100; i++) {
        editor.Open();
        editor.Close();
    }
    Await([&] { return VirtualDisplay::Get().CountWindows() <= windows; }, "a window remains");
    Expect(CountOpenFiles() <= files, "a file remains open");
    Expect(mallinfo2().uordblks < memory + 100000, "memory remains"); // caches still grow a little
    constexpr int PerMillisecond = CLOCKS_PER_SEC / 1000;
    return std::to_string(editor.size.width) + " x " + std::to_string(editor.size.height) + " in " +
           std::to_string((opened - start) / PerMillisecond) + " ms, then " +
           std::to_string((reopened - closed) / PerMillisecond);
}

std::string CheckWhilePlaying(const std::string& plugin)
{
    constexpr double Rate = 48000;
    constexpr int Frames = 64;
    EditorHost editor(plugin);
    std::string problem;
    Player player(*editor.host, Rate, Frames);
    // A jthread is stopped and joined even when the loop below throws. It is declared after the
    // Player and `problem`, so both outlive it.
    std::jthread thread([&](const std::stop_token& end) {
        LockTimer::Watch();
        try {
            while (!end.stop_requested())
                player.PlayNoise(Frames);
        } catch (const std::exception& error) {
            problem = error.what();
        }
    });
    std::vector<double> waits;
    for (int i = 0; i < 10; i++) {
        editor.Open();
        for (const Parameter& parameter : editor.host->GetParameters())
            if (parameter.automatable && !parameter.bypass)
                editor.host->SetValue(parameter.id, i / 10.0); // some load presets
        editor.loop.Serve(60);                                 // controls follow
        editor.host->ResizeEditor({editor.size.width + 10 * i, editor.size.height + 10 * i});
        editor.loop.Serve(20);
        editor.Close();
        waits.push_back(LockTimer::TakeLongestHold());
    }
    thread.request_stop();
    thread.join();
    Expect(problem.empty(), problem);
    if (!LockTimer::Works())
        return "";
    std::ranges::sort(waits);
    // The sixth of the ten sorted times has to stay below 64 / 48000 s, or 1.33 ms: the time in
    // which the processing thread must deliver a block.
    double wait = waits[waits.size() / 2]; // a busy machine stretches a few
    std::string remark = "waits " + std::to_string(wait).substr(0, 5) + " ms at most, as a rule";
    Expect(wait < Frames / Rate * 1000, remark);
    return remark;
}

void CheckHostsSizes(EditorHost& editor)
{
    Host::EditorSize larger = {editor.size.width + 100, editor.size.height + 50};
    editor.host->ResizeEditor(larger);
    editor.loop.Serve(50); // nothing takes it back
    Host::EditorSize size = editor.host->GetEditorSize();
    Expect(size.width == larger.width && size.height == larger.height, "it doesn't follow");
    editor.host->ResizeEditor({1, 1});
    editor.loop.Serve(50);
    Expect(editor.host->GetEditorSize().width > 1, "it becomes too small for its contents");
}

std::string CheckResizing(const std::string& plugin)
{
    EditorHost editor(plugin);
    editor.Open();
    if (Host::IsVst3(plugin)) // others can't ask for a size
        CheckHostsSizes(editor);

    Host::EditorSize size = editor.host->GetEditorSize();
    editor.host->onEditorResized = nullptr; // refuses what the user wants
    VirtualDisplay& user = VirtualDisplay::Get();
    // Drags the lower right corner: button 1 goes down 2 pixels inside it, is still down 30 pixels
    // outside and is let go at 60. The window lies at (0, 0), so its size gives the place on the
    // screen.
    for (int distance : {-2, 30, 60}) {
        user.MoveTo(size.width + distance, size.height + distance);
        user.Press(1, distance < 60);
        editor.loop.Serve(50);
    }
    Expect(editor.host->GetEditorSize().width == size.width, "it outgrows the host's window");
    return "";
}

std::string CheckLostWindow(const std::string& plugin)
{
    EditorHost editor(plugin);
    for (int i = 0; i < 3; i++) {
        editor.Open();
        // The window vanishes while the editor is open, and CloseEditor comes only later. The
        // exchange keeps Close from closing the window a second time.
        VirtualDisplay::Get().CloseWindow(std::exchange(editor.window, 0));
        editor.loop.Serve(50);
        editor.Close();
    }
    return "";
}

std::string CheckTwo(const std::string& plugin)
{
    EditorHost first(plugin), second(plugin);
    first.Open(0, 0);
    // Placed below the first, so that neither window covers the pixel that Open looks at in the
    // other.
    second.Open(0, first.size.height);
    first.Close();
    second.loop.Serve(50);
    first.Open(0, 0);
    return "";
}

// The host never serves its windows.
std::string CheckNeglected(const std::string& plugin)
{
    EditorHost editor(plugin);
    Player player(*editor.host, 48000, 512);
    editor.window = VirtualDisplay::Get().OpenWindow(0, 0, editor.size.width, editor.size.height);
    for (int i = 0; i < 3; i++) {
        // Open can't be used here, as it serves the loop while it waits. Each round changes
        // parameters and plays a second of sound with the loop left alone.
        Expect(editor.host->OpenEditor(editor.window, editor.loop), "the editor doesn't open");
        for (const Parameter& parameter : editor.host->GetParameters())
            if (parameter.automatable && !parameter.bypass)
                editor.host->SetValue(parameter.id, i / 2.0);
        player.PlayNoise(48000);
        editor.host->CloseEditor();
    }
    editor.Close();
    editor.Open();
    return "";
}

// Ends while one thread serves the editor, which goes after all static objects of the library.
[[noreturn]] void EndWithEditor(const std::string& plugin) noexcept
{
    // SIGALRM ends a child that hangs, so that the parent's waitpid returns.
    alarm(60);
    VirtualDisplay::Get(); // goes last
    static std::unique_ptr<EditorHost> editor;
    // Static objects are destroyed in reverse order: this thread is stopped and joined first, and
    // only then does the editor close.
    static std::jthread windows;
    editor = std::make_unique<EditorHost>(plugin);
    editor->Open();
    windows = std::jthread([](const std::stop_token& end) {
        while (!end.stop_requested())
            editor->loop.Serve(1);
    });
    usleep(50000);
    std::exit(0);
}

std::string CheckEnd(const std::string& plugin)
{
    for (int i = 0; i < 5; i++) {
        pid_t child = fork();
        if (child == 0)
            EndWithEditor(plugin);
        int status = -1;
        waitpid(child, &status, 0);
        // The raw status is 0 only after exit(0). SIGALRM gives 14, an exit code of 1 gives 256,
        // and -1 remains if fork or waitpid fails.
        Expect(status == 0, "the process ends with status " + std::to_string(status));
    }
    return "";
}

// The plug-in goes while its window is open.
std::string CheckRemoval(const std::string& plugin)
{
    // This instance lives through the end of the other, and its editor must still open and paint
    // afterwards.
    EditorHost other(plugin);
    {
        EditorHost removed(plugin);
        removed.Open();
    }
    other.Open();
    return "";
}

} // namespace

void RunEditorChecks(Report& report, const std::string& plugin)
{
    // Comes before the display is fetched below, so that each child makes its own instead of
    // inheriting this one through fork.
    report.Check("Process ended while a thread serves the editor", [&] { return CheckEnd(plugin); });
    VirtualDisplay::Get();
    if (Host::Load(plugin)->GetEditorSize().width == 0)
        return;
    const struct {
        const char* name;
        std::string (*run)(const std::string&);
    } checks[] = {
        {"Editor opened 100 times without a trace", CheckOpening},
        {"Editor opened while playing", CheckWhilePlaying},
        {"Editor resized by the host", CheckResizing},
        {"Editor outlives the host's window", CheckLostWindow},
        {"Editor that the host never serves", CheckNeglected},
        {"Two editors side by side", CheckTwo},
        {"Plug-in removed with its editor open", CheckRemoval},
        {"Unloaded with its windows", CheckUnloading},
    };
    for (const auto& check : checks)
        report.Check(check.name, [&] { return check.run(plugin); });
}
