#pragma once

#include "core/Module.h"

class OxSynchronizer;

// The life of the library inside a process. Static objects are built when it is loaded (see LoadOrder.h); the
// module is created with the first plug-in and deleted after the last.
void OxLibraryInitializeOnce();
void OxLibraryDLLDeinitialize();
OxModule* OxGetModule(); // null before and after

// The product sets this while the library is loaded; null for a module without a name.
extern OxModule* (*OxCreateProductModule)();

void OxCreateModuleInstance();
void OxLoadGlobalResources(); // the embedded package, into the module's archive

// What a module hands to a library that it loads, so that both share memory functions and events.
struct OxLibraryHost {
    const OxMemoryFunctions* memory;
    OxSynchronizer* globalLock;
    OxString path; // where the loaded library lies
};

extern "C" __attribute__((visibility("default"))) OxModule* OxLibraryDLLInitialize(const OxLibraryHost* host);
