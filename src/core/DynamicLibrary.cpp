#include "core/DynamicLibrary.h"

#include "core/Format.h"
#include "core/Module.h"
#include "platform/DynamicLibrary.h"

void OxDynamicLibrary::Load(const OxString& newPath)
{
    Unload();
    handle = platform::OpenLibrary(newPath.ToUTF8().GetChars());
    CheckLoaded();
    path = newPath;
}

void OxDynamicLibrary::Unload()
{
    if (handle)
        platform::CloseLibrary(handle);
    handle = nullptr;
    module = nullptr;
    path.SetEmpty();
}

void OxDynamicLibrary::CheckLoaded() const
{
    if (!handle)
        OxThrow(OxException::General, "Dynamic link library has not been loaded.");
}

void* OxDynamicLibrary::GetFunction(const OxString& name) const
{
    CheckLoaded();
    return platform::FindExport(handle, name.ToNarrow().GetChars());
}

int OxDynamicLibrary::CallService(const OxString& name, OxServiceArguments& arguments) const
{
    CheckLoaded();
    if (!module)
        OxThrow(OxException::General, "The library does not support Korvanta service access.");
    return module->CallService(name, arguments);
}
