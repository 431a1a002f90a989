#pragma once

namespace platform {

enum class ClipboardResult { Done, NoMemory, CannotOpen, Refused, NoData };

// Numbers below 0xC000 are the system's: 13 is UTF-16 text, 1 is 8-bit text. Others stand for a name, and are
// 0 when there can be no more.
int RegisterClipboardFormat(const char* name);

ClipboardResult WriteClipboard(int format, const void* data, int size);  // replaces all that was there
ClipboardResult ReadClipboard(int format, const void*& data, int& size); // valid until the next call

} // namespace platform
