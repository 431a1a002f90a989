/*
 * Tests the locks from inside and from other threads. Lock and Acquire return 0 for success and 1
 * when the time is up, while an OxLocker throws instead. As a thread may take a lock again that it
 * already holds, exclusion shows only on a second thread, and Elsewhere runs a probe on one. Each
 * lock must be released as often as it was taken.
 */
#include "core/ERWLock.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

// Runs on another thread, which has ended when this returns.
template <class Body>
auto Elsewhere(Body body)
{
    // The result needs a default constructor, since the thread assigns it later. Joining makes the
    // assigned value visible here.
    decltype(body()) result;
    std::thread([&] { result = body(); }).join();
    return result;
}

} // namespace

TEST(Lock, IsReentrantAndOnlyTriesWithoutTimeout)
{
    OxLock lock;
    OxLocker held(lock);
    OxLocker again(lock, 0);
    EXPECT_EQ(Elsewhere([&] { return lock.Lock(0); }), 1);
    EXPECT_TRUE(Elsewhere([&] {
        try {
            OxLocker locker(lock, 0);
        } catch (const OxException& error) {
            return error.message == "Could not acquire mutex.";
        }
        return false;
    }));
    OxLocker nothing((OxSynchronizer*)nullptr);
    again.Release();
    // Only this second release frees the lock, as the same thread had taken it twice.
    held.Release();
    EXPECT_TRUE(Elsewhere([&] { return (bool)OxTryLocker(lock); }));
}

TEST(Lock, TriesForAWhile)
{
    OxLock lock;
    lock.Lock();
    EXPECT_FALSE(Elsewhere([&] { return (bool)OxTryLocker::Wait(lock, 1000); }));
    // The long limit keeps a slow machine from failing the test. Normally the wait ends soon after
    // the unlock below.
    std::thread patient([&] { EXPECT_TRUE(OxTryLocker::Wait(lock, 60000000)); });
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    lock.Unlock();
    patient.join();
}

TEST(Lock, MutexOfAnEndedThreadIsAcquired)
{
    OxMutex mutex;
    // This thread ends without unlocking. The next caller must still get the mutex, and with the
    // usual result 0.
    EXPECT_EQ(Elsewhere([&] { return mutex.Lock(); }), 0);
    EXPECT_EQ(mutex.Lock(), 0);
    EXPECT_EQ(mutex.Lock(0), 0);
    EXPECT_EQ(Elsewhere([&] { return mutex.Lock(10); }), 1);
    // Two unlocks match the two locks of this thread. The one of the ended thread needs none.
    mutex.Unlock();
    mutex.Unlock();
    EXPECT_EQ(Elsewhere([&] {
                  int result = mutex.Lock(0);
                  mutex.Unlock();
                  return result;
              }),
              0);
}

TEST(Lock, SemaphoreCounts)
{
    OxSemaphore semaphore;
    EXPECT_EQ(semaphore.Lock(0), 1);
    // A semaphore has no owner, so a thread that never locked it can raise its count. The two
    // units then satisfy exactly two of the three calls below.
    std::thread([&] {
        semaphore.Unlock();
        semaphore.Unlock();
    }).join();
    EXPECT_EQ(semaphore.Lock(), 0);
    EXPECT_EQ(semaphore.Lock(20), 0);
    EXPECT_EQ(semaphore.Lock(20), 1);
}

TEST(ERWLock, ReadersShareAndAWriterExcludes)
{
    using Lock = OxERWLock;
    Lock lock;
    auto tryElsewhere = [&](int mode) {
        return Elsewhere([&] {
            int result = lock.Acquire(mode, 0);
            // Gives back what the probe has acquired, so that one probe doesn't influence the
            // next.
            if (result == 0)
                lock.Release(mode);
            return result;
        });
    };
    lock.Acquire(Lock::Read);
    EXPECT_EQ(tryElsewhere(Lock::Read), 0);
    EXPECT_EQ(tryElsewhere(Lock::Write), 1);
    EXPECT_EQ(tryElsewhere(Lock::Read), 0); // the refused writer has left nothing behind
    // The only reader may become the writer without letting go of its read lock, and as the writer
    // it may read again.
    EXPECT_EQ(lock.Acquire(Lock::Write, 0), 0);
    EXPECT_EQ(lock.Acquire(Lock::Read, 0), 0);
    lock.Release(Lock::Read);
    lock.Release(Lock::Read);
    // Both reads are released, but the write lock still keeps other readers out.
    EXPECT_EQ(tryElsewhere(Lock::Read), 1);
    lock.Release(Lock::Write);
    EXPECT_EQ(tryElsewhere(Lock::Write), 0);
    OxSyncLocker nothing(nullptr, Lock::Write);
}

TEST(ERWLock, WaitingWriterKeepsNewReadersOutOnly)
{
    using Lock = OxERWLock;
    Lock lock;
    lock.Acquire(Lock::Read);
    std::thread writer([&] {
        lock.Acquire(Lock::Write);
        lock.Release(Lock::Write);
    });
    // A waiting writer can't be seen directly. A new reader being refused is the sign that it has
    // arrived.
    while (Elsewhere([&] {
        if (lock.Acquire(Lock::Read, 0) != 0)
            return false;
        lock.Release(Lock::Read);
        return true;
    }))
        std::this_thread::yield();
    // A thread that already reads must get in again despite the waiting writer. Otherwise the two
    // would wait for each other for ever.
    EXPECT_EQ(lock.Acquire(Lock::Read, 0), 0);
    lock.Release(Lock::Read);
    lock.Release(Lock::Read);
    writer.join();
}

TEST(ERWLock, ReadersThatWantToWriteDontBlockEachOther)
{
    using Lock = OxERWLock;
    Lock lock;
    int value = 0;
    auto work = [&] {
        for (int i = 0; i < 2000; i++) {
            OxSyncLocker reading(&lock, Lock::Read);
            int before = value;
            OxSyncLocker writing(&lock, Lock::Write);
            // Another thread may have written since this one read, because several hold the read
            // lock while they ask to write. The current value therefore counts, and 3 threads *
            // 2000 rounds give 6000.
            value = std::max(value, before) + 1;
        }
    };
    std::thread a(work), b(work), c(work);
    a.join();
    b.join();
    c.join();
    EXPECT_EQ(value, 6000);
}

TEST(Lock, GlobalLockIsReplacedWhileOthersUseIt)
{
    OxSynchronizer* own = OxGetGlobalLock();
    OxLock shared;
    int inside = 0, most = 0; // plain on purpose: the lock guards them
    auto enter = [&] {
        for (int i = 0; i < 20000; i++) {
            OxGlobalLocker locker;
            // If the two threads ever held different locks at the same time, both could be inside
            // and this would reach 2.
            most = std::max(most, ++inside);
            inside--;
        }
    };
    std::thread first(enter), second(enter);
    for (int i = 0; i < 1000; i++)
        OxSetGlobalLock(i % 2 ? own : &shared);
    first.join();
    second.join();
    EXPECT_EQ(most, 1);
    EXPECT_EQ(OxGetGlobalLock(), own);
    EXPECT_TRUE(Elsewhere([&] {
        // With no time to wait, each locker throws if an exchange has left its lock held.
        OxLocker ownHeld(own, 0), sharedHeld(shared, 0);
        return true;
    }));
}
