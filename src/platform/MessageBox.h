#pragma once

namespace platform {

void ShowWarning(const char* text); // on standard error: a box would keep the host waiting

} // namespace platform
