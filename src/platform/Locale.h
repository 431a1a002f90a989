#pragma once

#include <cstdarg>
#include <cstddef>

namespace platform {

// As vsnprintf does it without a locale, whichever the host has set: numbers have a '.'.
int FormatWithoutLocale(char* text, size_t size, const char* pattern, va_list arguments);

} // namespace platform
