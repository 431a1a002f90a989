/*
 * Loads a shared library for as long as the object lives and looks up its exports. Pointers from
 * Find and Get must not be used after the destructor, which may unload the code.
 */
#include "host/Library.h"

#include <dlfcn.h>
#include <filesystem>
#include <stdexcept>
#include <sys/utsname.h>

Library::Library(const std::string& path)
{
    // With a slash, else the system's folders would be searched.
    handle = dlopen(std::filesystem::absolute(path).c_str(), RTLD_LAZY | RTLD_LOCAL);
    if (!handle)
        throw std::runtime_error(dlerror());
}

Library::~Library()
{
    dlclose(handle);
}

bool Library::IsLoaded(const std::string& path)
{
    // RTLD_NOLOAD gives a handle only if the library is already there, so asking doesn't load it.
    void* loaded = dlopen(std::filesystem::absolute(path).c_str(), RTLD_LAZY | RTLD_NOLOAD);
    if (loaded)
        dlclose(loaded); // the reference that this has added
    return loaded;
}

void* Library::FindSymbol(const char* name) const
{
    return dlsym(handle, name);
}

void* Library::GetSymbol(const char* name) const
{
    void* symbol = FindSymbol(name);
    if (!symbol)
        throw std::runtime_error(std::string("The library does not export ") + name);
    return symbol;
}

std::string Library::GetBundleBinary(const std::string& bundle)
{
    std::filesystem::path folder = std::filesystem::absolute(bundle).lexically_normal();
    if (!folder.has_filename()) // "Name.vst3/"
        folder = folder.parent_path();
    utsname system;
    uname(&system);
    // On a 64-bit PC, "/a/Name.vst3/" becomes "/a/Name.vst3/Contents/x86_64-linux/Name.so". The
    // machine's name comes from the running kernel.
    std::string architecture = std::string(system.machine) + "-linux";
    return folder / "Contents" / architecture / (folder.stem().string() + ".so");
}
