/*
 * Measures lock holding by replacing the pthread mutex functions for the whole process. A thread
 * that called Watch adds each mutex it locks to a shared list. When other threads lock a listed
 * mutex, they note their processor time and on unlocking raise the shared maximum, which
 * TakeLongestHold reads and resets. So the watched thread has to take a lock once before holds of
 * it count. With a sanitizer none of this is compiled in, and Works returns false.
 */
#include "host/LockTimer.h"

#include <algorithm>
#include <atomic>
#include <ctime>
#include <dlfcn.h>
#include <iterator>
#include <pthread.h>

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
#define SANITIZED 1 // locks go through the sanitizer
#else
#define SANITIZED 0
#endif

namespace {

std::atomic<long> longestHold = 0; // nanoseconds
thread_local bool isWatched = false;

} // namespace

void LockTimer::Watch()
{
    isWatched = true;
    longestHold = 0;
}

double LockTimer::TakeLongestHold()
{
    // Reading and resetting in one step, so that no hold that ends in between gets lost; 1e-6
    // turns nanoseconds into milliseconds.
    return longestHold.exchange(0) * 1e-6;
}

bool LockTimer::Works()
{
    return !SANITIZED;
}

#if !SANITIZED

namespace {

std::atomic<pthread_mutex_t*> watchedLocks[64];
std::atomic<int> lockCount = 0;

struct Hold {
    pthread_mutex_t* lock;
    long start;
    int depth;
};
// The locks this thread holds now, in no particular order. Being per thread, they need no
// synchronization.
thread_local Hold holds[16];
thread_local int holdCount = 0;

long GetProcessorTime()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return time.tv_sec * 1000000000 + time.tv_nsec;
}

bool IsWatched(pthread_mutex_t* lock)
{
    // The count goes on rising when the table is full, so it is limited to the table's size.
    for (int i = std::min<int>(lockCount, std::size(watchedLocks)); i-- > 0;)
        if (watchedLocks[i] == lock)
            return true;
    return false;
}

void OnLocked(pthread_mutex_t* lock)
{
    if (isWatched) {
        if (!IsWatched(lock))
            if (int index = lockCount++; index < (int)std::size(watchedLocks))
                watchedLocks[index] = lock;
        return;
    }
    // A recursive mutex may be locked again by its holder. That only raises the depth, and the
    // time runs from the first lock to the last unlock.
    Hold* end = holds + holdCount;
    Hold* hold = std::find_if(holds, end, [lock](const Hold& each) { return each.lock == lock; });
    if (hold != end)
        hold->depth++;
    else if (holdCount < (int)std::size(holds) && IsWatched(lock))
        holds[holdCount++] = {lock, GetProcessorTime(), 1};
}

void OnUnlocking(pthread_mutex_t* lock)
{
    Hold* end = holds + holdCount;
    Hold* hold = std::find_if(holds, end, [lock](const Hold& each) { return each.lock == lock; });
    if (hold == end || --hold->depth > 0)
        return;
    long time = GetProcessorTime() - hold->start;
    // A failed exchange loads the current maximum into longest. With a time of 50 against 30, if
    // another thread stores 70 meanwhile, the loop ends and 70 stays. The last hold then fills the
    // gap of the one that ended.
    for (long longest = longestHold; time > longest && !longestHold.compare_exchange_weak(longest, time);) {
    }
    *hold = holds[--holdCount];
}

template <class Function>
Function* GetSystemFunction(const char* name)
{
    // RTLD_NEXT searches behind the program itself; a plain lookup would find the replacement,
    // which would then call itself without end.
    return (Function*)dlsym(RTLD_NEXT, name);
}

} // namespace

// The program's own functions go before the system library's, for the plug-in too.
extern "C" {
int pthread_mutex_lock(pthread_mutex_t* lock) noexcept
{
    static auto* const call = GetSystemFunction<int(pthread_mutex_t*)>("pthread_mutex_lock");
    int result = call(lock);
    OnLocked(lock);
    return result;
}

int pthread_mutex_trylock(pthread_mutex_t* lock) noexcept
{
    static auto* const call = GetSystemFunction<int(pthread_mutex_t*)>("pthread_mutex_trylock");
    int result = call(lock);
    if (result == 0)
        OnLocked(lock);
    return result;
}

int pthread_mutex_unlock(pthread_mutex_t* lock) noexcept
{
    static auto* const call = GetSystemFunction<int(pthread_mutex_t*)>("pthread_mutex_unlock");
    // Before the real unlock, as the lock still belongs to this thread here and its entry has to
    // be closed while it does.
    OnUnlocking(lock);
    return call(lock);
}
}

#endif
