#include "platform/Locale.h"

#include <cstdio>
#include <locale.h>

namespace platform {

int FormatWithoutLocale(char* text, size_t size, const char* pattern, va_list arguments)
{
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr); // the system's own, never freed
    locale_t before = uselocale(plain);                                 // of this thread
    int length = std::vsnprintf(text, size, pattern, arguments);
    uselocale(before);
    return length;
}

} // namespace platform
