#include "gui/windows/PlatformWindowSystem.h"
#include "gui/windows/Windows.h"

#include <gtest/gtest.h>

namespace {

// Controls of all tests live on a desktop without a display, whose screen has 1920 x 1080 pixels.
struct BlankDesktop : testing::Environment {
    void SetUp() override
    {
        windows.Set(new OxWindows(nullptr, new OxPlatformWindowSystem(new platform::BlankScreen)));
        OxWindows::Set(windows.Get());
    }
    void TearDown() override
    {
        windows.Release();
        OxWindows::Set(nullptr);
    }

    OxOwnedPointer<OxWindows> windows;
};

[[maybe_unused]] const auto* environment = testing::AddGlobalTestEnvironment(new BlankDesktop);

} // namespace
