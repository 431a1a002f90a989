#pragma once

#include <cstddef>

namespace platform {

enum class SystemFolder {
    SharedData,
    UserData,
    Home,
    Documents,
    Desktop,
    Programs,
    Menu,
    UserMenu,
    System,
    Fonts,
    Temporary,
};

bool GetSystemFolder(SystemFolder kind, char* path, size_t size); // false when the user has none

} // namespace platform
