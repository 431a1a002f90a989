/*
 * Adapts the platform's locks to one interface in which 0 means acquired, and keeps the
 * process-wide global lock behind an atomic pointer. Entering, leaving and replacing that lock go
 * through the same pointer, so it may change only while the changing thread holds the lock.
 * OxLocker builds on the interface and turns a failed Lock into an exception.
 */
#include "core/Lock.h"

#include "core/LoadOrder.h"
#include "core/Object.h"

#include <atomic>

int OxLock::Lock(int timeout)
{
    if (timeout == 0)
        return mutex.TryLock() ? 0 : 1;
    mutex.Lock();
    return 0;
}

void OxLock::Unlock()
{
    mutex.Unlock();
}

int OxMutex::Lock(int timeout)
{
    return mutex.Lock(timeout) ? 0 : 1;
}

void OxMutex::Unlock()
{
    mutex.Unlock();
}

int OxSemaphore::Lock(int timeout)
{
    return semaphore.Wait(timeout) ? 0 : 1;
}

void OxSemaphore::Unlock()
{
    semaphore.Post();
}

OxLocker::OxLocker(OxSynchronizer& synchronizer, int timeout) : OxLocker(&synchronizer, timeout) {}

OxLocker::OxLocker(OxSynchronizer* synchronizer, int timeout) : held(synchronizer)
{
    if (synchronizer && synchronizer->Lock(timeout) != 0)
        throw OxException("Could not acquire mutex.");
}

namespace {

OX_BUILT_AT(OxLoadOrder_GlobalLock) OxLock ownGlobalLock;
std::atomic<OxSynchronizer*> globalLock{&ownGlobalLock};

} // namespace

void OxEnterGlobalLock()
{
    for (;;) {
        OxSynchronizer* lock = OxGetGlobalLock();
        lock->Lock(OxSynchronizer::Forever);
        if (lock == OxGetGlobalLock())
            return;
        lock->Unlock(); // it was replaced while this thread waited
    }
}

void OxLeaveGlobalLock()
{
    OxGetGlobalLock()->Unlock();
}

// Nobody holds the old lock when it is replaced, so that everyone leaves the one that he entered.
void OxSetGlobalLock(OxSynchronizer* lock)
{
    OxEnterGlobalLock();
    // The new pointer must be visible before the old lock is released: a waiter that then gets the
    // old one sees the difference in OxEnterGlobalLock and moves on.
    globalLock.exchange(lock)->Unlock();
}

OxSynchronizer* OxGetGlobalLock()
{
    return globalLock.load(std::memory_order_acquire);
}
