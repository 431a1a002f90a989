#include "core/ConsoleStream.h"

#include <cstring>
#include <initializer_list>

// A line longer than the buffer arrives in pieces, each reported as a line.
int OxConsoleStream::ReadLine(char* buffer, int size)
{
    CheckOpen();
    if (!std::fgets(buffer, size, readFile)) {
        *buffer = 0;
        return NoLine;
    }
    for (char end : {'\r', '\n'})
        if (char* found = std::strrchr(buffer, end))
            *found = 0;
    return LineComplete;
}
