#include "hosts/HostedEditor.h"

#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"
#include "hosts/KeyForwarding.h"
#include "plugin/AudioPlugin.h"

#include <algorithm>

bool OxHostedEditor::GetSize(Size& size)
{
    if (!plugin.PrepareEditor())
        return false;
    size = plugin.GetEditor()->GetCurrentSize();
    return true;
}

bool OxHostedEditor::Open(uintptr_t hostWindow)
{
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
    isOpen = false;
    plugin.SetEditorOpen(false);
    if (OxControl* editor = plugin.GetEditor()) {
        OxWindows::Get()->GetWindowSystem().CancelModalRuns(*editor);
        editor->Hide();
        editor->EmbedInHostWindow(0);
    }
}

void OxHostedEditor::SetSize(Size size)
{
    const Size least = GetMinimalSize();
    if (OxControl* editor = plugin.GetEditor())
        editor->SetSize(std::max(size.x, least.x), std::max(size.y, least.y));
}

OxHostedEditor::Size OxHostedEditor::GetMinimalSize() const
{
    return plugin.GetEditor() ? plugin.GetEditor()->minimalSize : Size();
}

bool OxHostedEditor::ForwardKey(bool down, int virtualKey, char16_t character)
{
    return isOpen && OxForwardKey(*plugin.GetEditor(), down, virtualKey, character);
}

int OxHostedEditor::GetDescriptor()
{
    return OxWindows::Get()->GetWindowSystem().GetDescriptor();
}

void OxHostedEditor::Serve()
{
    if (OxWindows* windows = OxWindows::Get())
        windows->GetWindowSystem().ProcessHostIdle();
}
