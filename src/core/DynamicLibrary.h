#pragma once

#include "core/Object.h"

class OxModule;
struct OxServiceArguments;

// Another dynamic library, released with its holder.
class OxDynamicLibrary {
public:
    OxDynamicLibrary() = default;
    OxDynamicLibrary(const OxDynamicLibrary&) = delete;
    ~OxDynamicLibrary() { Unload(); }

    void Load(const OxString& newPath);
    void Unload();
    bool IsLoaded() const { return handle != nullptr; }
    void CheckLoaded() const; // throws
    OxString GetPath() const { return path; }
    void* GetFunction(const OxString& name) const; // null when it exports none of that name

    // Its module, when it is built on this class library and has been initialised.
    void SetModule(OxModule* newModule) { module = newModule; }
    int CallService(const OxString& name, OxServiceArguments& arguments) const;

private:
    OxString path;
    void* handle = nullptr;
    OxModule* module = nullptr;
};
