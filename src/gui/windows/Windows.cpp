/*
 * Sets up the style and window system that all windows share, and keeps the list of windows and
 * the short pause in which clicks don't count. The style is loaded last, when both members are in
 * place.
 */
#include "gui/windows/Windows.h"

#include "gui/styles/TexturedStyle.h"
#include "gui/windows/PlatformWindowSystem.h"
#include "platform/Clock.h"

OxWindows::OxWindows(OxStyle* newStyle, OxWindowSystem* newSystem)
{
    style.Set(newStyle);
    windowSystem.Set(newSystem ? newSystem : new OxPlatformWindowSystem);
    if (!style)
        style.Set(new OxTexturedStyle);
    style->Load(this);
}

OxWindows::~OxWindows() = default;

void OxWindows::ForceExecuteEvents()
{
    // Read once, so that the test and the call use the same object even if another thread changes
    // the instance.
    if (OxWindows* windows = instance)
        windows->windowSystem->PostWakeUp();
}

void OxWindows::ApplyStyle(OxStyle* changed)
{
    if (!changed)
        changed = style.Get();
    for (int i = 0; i < windows.GetCount(); i++)
        if (&windows[i]->GetStyle() == changed)
            windows[i]->ResetMinimalSize();
}

void OxWindows::RemoveWindow(OxControl* window)
{
    int index = windows.IndexOf(window);
    if (index >= 0)
        windows.RemoveAt(index);
}

void OxWindows::SetCursorOverride(int cursor)
{
    cursorOverride = cursor;
    if (OxControl* window = windowSystem->GetForegroundControl())
        window->UpdateMouseCursor();
}

void OxWindows::BlockClicks()
{
    constexpr int Pause = 100; // milliseconds
    // A window hidden at 5000 blocks clicks up to 5099; at 5100 they count again.
    clicksBlockedUntil = platform::GetMilliseconds() + Pause;
}

bool OxWindows::AreClicksBlocked() const
{
    return platform::GetMilliseconds() < clicksBlockedUntil;
}
