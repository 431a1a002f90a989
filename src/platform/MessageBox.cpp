/*
 * Writes a warning and a line break to standard error.
 */
#include "platform/MessageBox.h"

#include <cstdio>

namespace platform {

void ShowWarning(const char* text)
{
    std::fprintf(stderr, "%s\n", text);
}

} // namespace platform
