#pragma once

#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"
#include "platform/Clock.h"
#include "support/VirtualDisplay.h"

#include <poll.h>

// Tests in place of a host, whose loop serves the windows. However busy the machine is, they end alike.

// Until everything that the user has done has had its effect.
inline void ServeAll()
{
    OxWindowSystem& system = OxWindows::Get()->GetWindowSystem();
    for (int i = 0; i < 5; i++) { // one thing leads to another
        VirtualDisplay::Get().WaitForWindowManager();
        system.GetCursorScreenPos(); // the answer comes after all events until now
        system.ProcessHostIdle();
    }
}

// For what takes its time, or is done by another thread.
template <class Condition>
bool ServeUntil(Condition condition)
{
    constexpr int Patience = 30000; // milliseconds
    OxWindowSystem& system = OxWindows::Get()->GetWindowSystem();
    for (uint64_t end = platform::GetMilliseconds() + Patience; !condition();) {
        if (platform::GetMilliseconds() > end)
            return false;
        pollfd watched = {system.GetDescriptor(), POLLIN, 0};
        poll(&watched, 1, 5);
        system.ProcessHostIdle();
    }
    return true;
}

// The user only clicks on what he sees, and not at once after a window has closed.
inline void ClickAt(int x, int y)
{
    ServeAll();
    ServeUntil([] { return !OxWindows::Get()->AreClicksBlocked(); });
    VirtualDisplay::Get().MoveTo(x, y);
    VirtualDisplay::Get().Click();
    ServeAll();
}
