#include "hosts/LibraryUse.h"

#include "core/Library.h"
#include "core/Lock.h"
#include "gui/windows/WindowsModule.h"

namespace {

OxLock useLock;
int useCount = 0;

} // namespace

OxLibraryUse::OxLibraryUse()
{
    OxLocker locker(useLock);
    if (!OxCreateProductModule) // a plug-in without names of its own has an editor all the same
        OxCreateProductModule = []() -> OxModule* { return new OxWindowsModule; };
    OxLibraryInitializeOnce();
    useCount++;
}

OxLibraryUse::~OxLibraryUse()
{
    OxLocker locker(useLock);
    if (--useCount == 0)
        OxLibraryDLLDeinitialize();
}
