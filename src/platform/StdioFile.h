#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdio>

// What buffered files need beyond the standard library.
namespace platform {

bool SeekFile(std::FILE* file, int64_t offset, int origin); // 0 start, 1 current, 2 end
int64_t TellFile(std::FILE* file);
bool TruncateFile(std::FILE* file); // at its position

// Replaces a file's contents at once: a crash or a full disk in the middle leaves the old file whole.
// A link stays, and the file that it names is replaced; one that leads nowhere is refused.
enum class ReplaceResult { Done, CannotCreate, CannotWrite, LeadsNowhere };
ReplaceResult ReplaceFile(const char* path, const void* data, size_t size);

} // namespace platform
