#include "hosts/LibraryUse.h"

#include "core/Library.h"
#include "core/Lock.h"

namespace {

OxLock useLock;
int useCount = 0;

} // namespace

OxLibraryUse::OxLibraryUse()
{
    OxLocker locker(useLock);
    OxLibraryInitializeOnce();
    useCount++;
}

OxLibraryUse::~OxLibraryUse()
{
    OxLocker locker(useLock);
    if (--useCount == 0)
        OxLibraryDLLDeinitialize();
}
