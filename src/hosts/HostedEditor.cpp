#include "hosts/HostedEditor.h"

#include "core/Lock.h"
#include "core/Thread.h"
#include "gui/WindowPlace.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"
#include "hosts/KeyForwarding.h"
#include "platform/Fibre.h"
#include "platform/Thread.h"
#include "plugin/AudioPlugin.h"

#include <atomic>
#include <memory>

static OxMutex windowsLock;
// The thread locks once: to the thread sanitizer, a fibre that locks again is another thread.
static thread_local int accessDepth = 0;
// Not thread_local as well: audio threads ask, and memory for that is taken when a thread first does.
static std::atomic<uint64_t> servingThread = 0; // that has the lock

namespace {
struct Serving {
    explicit Serving(const OxEditorAccess& windows) : isSet(windows), before(servingThread)
    {
        if (isSet)
            servingThread = platform::GetCurrentThreadId();
    }
    ~Serving()
    {
        if (isSet)
            servingThread = before;
    }

    const bool isSet;
    const uint64_t before; // hosts may serve editors while they hear of an edit
};

// Threads of the host serve on when the process ends. What one is doing then is waited for, and is the last.
struct End {
    ~End()
    {
        OxEditorAccess windowsHeld;
        OxLibraryDetaching = true;
    }
};
} // namespace

OxEditorAccess::OxEditorAccess(int patience) : held(accessDepth > 0 || windowsLock.Lock(patience) == 0)
{
    static End end; // goes before what the windows use
    accessDepth += held;
}

OxEditorAccess::~OxEditorAccess()
{
    if (held && --accessDepth == 0)
        windowsLock.Unlock();
}

bool OxHostedEditor::GetSize(Size& size)
{
    OxEditorAccess windowsHeld;
    if (!plugin.PrepareEditor())
        return false;
    size = plugin.GetEditor()->GetCurrentSize();
    return true;
}

bool OxHostedEditor::Open(uintptr_t hostWindow)
{
    OxEditorAccess windowsHeld;
    Close(); // some hosts open it again without that
    if (!hostWindow || !plugin.PrepareEditor())
        return false;
    isOpen = true;
    plugin.GetEditor()->EmbedInHostWindow(hostWindow);
    plugin.SetEditorOpen(true);
    plugin.GetEditor()->Show();
    return true;
}

void OxHostedEditor::Close()
{
    if (!isOpen)
        return;
    OxEditorAccess windowsHeld;
    isOpen = false;
    plugin.SetEditorOpen(false);
    OxControl* editor = plugin.GetEditor();
    if (!editor)
        return;
    OxGuard([editor] { // destructors come here
        editor->Hide();
        editor->EmbedInHostWindow(0);
    });
}

void OxHostedEditor::SetSize(Size size)
{
    OxEditorAccess windowsHeld;
    size = size.GetMax(GetMinimalSize());
    if (OxControl* editor = plugin.GetEditor())
        editor->SetSize(size.x, size.y);
}

// The user may have moved it to a smaller screen.
OxHostedEditor::Size OxHostedEditor::GetMinimalSize()
{
    OxEditorAccess windowsHeld;
    OxControl* editor = plugin.GetEditor();
    if (!editor)
        return {};
    return editor->minimalSize = editor->minimalSize.GetMin(editor->windowPlace->GetRoom());
}

bool OxHostedEditor::ForwardKey(bool down, int virtualKey, char16_t character)
{
    OxEditorAccess windowsHeld;
    if (!isOpen)
        return false;
    Serving serving(windowsHeld);
    auto isUsed = std::make_shared<bool>(true); // also when it waits for a dialog, or the clipboard
    platform::Fibre::Run([=, editor = plugin.GetEditor()] {
        *isUsed = OxGuard(false, [&] { return OxForwardKey(*editor, down, virtualKey, character); });
    });
    return *isUsed;
}

int OxHostedEditor::GetDescriptor()
{
    return OxWindows::Get()->GetWindowSystem().GetDescriptor();
}

void OxHostedEditor::Serve()
{
    OxEditorAccess windowsHeld(0);
    Serving serving(windowsHeld);
    if (OxWindows* windows = windowsHeld && !OxLibraryDetaching ? OxWindows::Get() : nullptr)
        windows->GetWindowSystem().ProcessHostIdle();
}

bool OxHostedEditor::IsDragging()
{
    OxEditorAccess windowsHeld(0);
    OxWindows* windows = windowsHeld ? OxWindows::Get() : nullptr;
    return !windows || windows->GetWindowSystem().IsCaptured();
}

bool OxHostedEditor::IsServing()
{
    return servingThread == platform::GetCurrentThreadId();
}
