#pragma once

namespace platform {

void* OpenLibrary(const char* path); // null when it can't be loaded
void CloseLibrary(void* library);
void* FindExport(void* library, const char* name);

const char* GetOwnPath(); // full path of the file that holds this code

} // namespace platform
