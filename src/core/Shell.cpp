/*
 * Prints the text as one line of UTF-8.
 */
#include "core/Shell.h"

#include "core/ByteBuffer.h"

#include <cstdio>

void OxShowSystemWarning(const OxString& text)
{
    std::fprintf(stderr, "%s\n", text.ToUTF8().GetChars());
}
