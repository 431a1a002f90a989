#include "core/Library.h"

#include "core/Thread.h"

// The package of assets/resources, placed here by the build.
extern "C" const char OxResourcePackage[], OxResourcePackageEnd[];

OxModule* (*OxCreateProductModule)() = nullptr;

namespace {

OxModule* module = nullptr;

OxLock& GetInitializationLock()
{
    static OxLock lock;
    return lock;
}

// Set before static objects go when the library is unloaded, but after them when the process ends.
bool isUnloaded = false;
[[gnu::destructor]] void NoteUnloading()
{
    isUnloaded = true;
}

// Ends what still runs when the process lets go of the library. Made after the first module, it goes before
// all that the module has used. When the process ends the module stays, since hosts may still have plug-ins.
struct Unloader {
    ~Unloader()
    {
        OxLibraryDetaching = true;
        if (isUnloaded)
            OxLibraryDLLDeinitialize();
        OxEndSelfDeletingThreads();
    }
};

void CreateModule()
{
    OxCreateModuleInstance();
    if (module)
        module->Initialize();
    static Unloader unloader;
}

} // namespace

void OxLibraryInitializeOnce()
{
    OxLocker lock(GetInitializationLock());
    if (!module)
        CreateModule();
}

void OxLibraryDLLDeinitialize()
{
    OxLocker lock(GetInitializationLock());
    OxGuard([] { delete std::exchange(module, nullptr); });
}

OxModule* OxGetModule()
{
    return module;
}

void OxCreateModuleInstance()
{
    OxGuard([] { module = OxCreateProductModule ? OxCreateProductModule() : new OxModule; });
}

void OxLoadGlobalResources()
{
    OxGuard([] {
        OxMemoryStream package;
        package.SetData(OxResourcePackage, (int)(OxResourcePackageEnd - OxResourcePackage));
        module->GetResources().LoadPackageFromMemory(package);
    });
}

OxModule* OxLibraryDLLInitialize(const OxLibraryHost* host)
{
    return OxGuard((OxModule*)nullptr, [&] {
        OxGetMemoryFunctions() = *host->memory;
        OxSetGlobalLock(host->globalLock);
        OxLibraryInitializeOnce();
        return module;
    });
}
