#include "platform/DynamicLibrary.h"

#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <dlfcn.h>

namespace platform {

namespace {

// Found while the library is loaded: its name may be relative to a current directory that the host changes.
struct OwnPath {
    char text[PATH_MAX] = "";

    OwnPath()
    {
        Dl_info info;
        if (!dladdr((void*)OpenLibrary, &info) || !info.dli_fname)
            return;
        const char* name = std::strchr(info.dli_fname, '/') ? info.dli_fname : "/proc/self/exe";
        if (!realpath(name, text))
            std::snprintf(text, sizeof text, "%s", name);
    }
} ownPath;

} // namespace

void* OpenLibrary(const char* path)
{
    return dlopen(path, RTLD_NOW | RTLD_LOCAL);
}

void CloseLibrary(void* library)
{
    dlclose(library);
}

void* FindExport(void* library, const char* name)
{
    return dlsym(library, name);
}

const char* GetOwnPath()
{
    return ownPath.text;
}

} // namespace platform
