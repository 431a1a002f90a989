#include "core/ERWLock.h"

#include "platform/Clock.h"
#include "platform/Thread.h"

namespace {

int GetAccess(int mode)
{
    return mode & 0x0FFFFFFF;
}

} // namespace

int OxSynchronizationObject::Acquire(int mode, int timeout)
{
    int access = GetAccess(mode);
    uint64_t start = timeout > 0 ? platform::GetMilliseconds() : 0;
    lock.Lock();
    BeginWait(access);
    bool granted = CanAcquire(access);
    if (!granted && waiting > 0)
        lock.WakeAll(); // a reader that now waits to write can let another writer in
    while (!granted) {
        int left = timeout;
        if (timeout != OxSynchronizer::Forever) {
            left = timeout > 0 ? timeout - (int)(platform::GetMilliseconds() - start) : 0;
            if (left <= 0)
                break;
        }
        waiting++;
        lock.Wait(left);
        waiting--;
        granted = CanAcquire(access);
    }
    EndWait(granted, access);
    if (granted)
        Take(access);
    else if (waiting > 0)
        lock.WakeAll(); // a writer that gave up no longer keeps readers out
    lock.Unlock();
    return granted ? 0 : 1;
}

void OxSynchronizationObject::Release(int mode)
{
    lock.Lock();
    bool isFree = ReleaseHold(GetAccess(mode));
    bool isAwaited = waiting > 0;
    if (isAwaited)
        lock.WakeAll();
    lock.Unlock();
    if (isFree && isAwaited && !(mode & NoYield))
        platform::Yield();
}

void OxSynchronizationObject::BeginWait(int) {}

void OxSynchronizationObject::Take(int) {}

void OxSynchronizationObject::EndWait(bool, int) {}

bool OxSynchronizationObject::ReleaseHold(int)
{
    return false;
}

void OxERWLock::BeginWait(int mode)
{
    if (mode == Read)
        return;
    waitingWriters++;
    waitingWritersReads += GetOwnHolds().readers;
}

bool OxERWLock::CanAcquire(int mode)
{
    Holds own = GetOwnHolds();
    if (own.writers > 0)
        return true;
    if (mode == Read)
        return own.readers > 0 || (writers == 0 && waitingWriters == 0);
    return writers == 0 && readers == waitingWritersReads;
}

void OxERWLock::Take(int mode)
{
    if (mode == Read) {
        readers++;
        ChangeOwnHolds(1, 0);
    } else {
        writers++;
        ChangeOwnHolds(0, 1);
    }
}

void OxERWLock::EndWait(bool, int mode)
{
    if (mode == Read)
        return;
    waitingWriters--;
    waitingWritersReads -= GetOwnHolds().readers;
}

bool OxERWLock::ReleaseHold(int mode)
{
    if (mode == Read) {
        readers--;
        ChangeOwnHolds(-1, 0);
    } else {
        writers--;
        ChangeOwnHolds(0, -1);
    }
    return readers == 0 && writers == 0;
}

OxERWLock::Holds OxERWLock::GetOwnHolds() const
{
    uint64_t own = platform::GetCurrentThreadId();
    for (const Holds& holds : threads)
        if (holds.thread == own)
            return holds;
    return Holds();
}

void OxERWLock::ChangeOwnHolds(int moreReaders, int moreWriters)
{
    uint64_t own = platform::GetCurrentThreadId();
    Holds* place = nullptr;
    for (Holds& holds : threads) {
        if (holds.thread == own) {
            place = &holds;
            break;
        }
        if (holds.thread == 0)
            place = &holds;
    }
    if (!place) {
        threads.Add(Holds());
        place = &threads.GetLast();
    }
    place->readers += moreReaders;
    place->writers += moreWriters;
    place->thread = place->readers || place->writers ? own : 0;
}

OxSyncLocker::OxSyncLocker(OxSynchronizationObject* object, int mode, int timeout)
    : object(object), mode(mode)
{
    if (object && object->Acquire(mode, timeout) != 0)
        throw OxException("Could not acquire emulated synchronization object.");
}
