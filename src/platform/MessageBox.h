#pragma once

namespace platform {

void ShowWarning(const char* text); // without any window of ours; returns when the user has closed it

} // namespace platform
