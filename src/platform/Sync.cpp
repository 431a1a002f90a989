/*
 * Wraps pthread mutexes, a semaphore and a condition variable in classes whose waits can be
 * limited. GetDeadline turns milliseconds into a point on the monotonic clock, so that changes of
 * the system time don't affect a wait. RecursiveMutex::TryLock differs: it takes microseconds and
 * uses the real-time clock. In the other classes a negative timeout means waiting without limit.
 */
#include "platform/Sync.h"

#include <cerrno>
#include <ctime>

namespace platform {

namespace {

timespec GetDeadline(int timeout)
{
    timespec time;
    clock_gettime(CLOCK_MONOTONIC, &time);
    time.tv_sec += timeout / 1000;
    time.tv_nsec += timeout % 1000 * 1000000L;
    // Both parts are below a second, so one carry is enough: 1500 ms after 700000000 ns gives
    // 1200000000, which becomes 200000000 and one more second.
    if (time.tv_nsec >= 1000000000) {
        time.tv_sec++;
        time.tv_nsec -= 1000000000;
    }
    return time;
}

int LockUntil(pthread_mutex_t* mutex, timespec deadline)
{
#ifdef __SANITIZE_THREAD__ // overlooks the call below
    int result;
    // Only EBUSY leads to another try; results such as EOWNERDEAD go back to TimedMutex::Lock,
    // which handles them.
    while ((result = pthread_mutex_trylock(mutex)) == EBUSY) {
        timespec now = GetDeadline(0);
        if (now.tv_sec > deadline.tv_sec || (now.tv_sec == deadline.tv_sec && now.tv_nsec > deadline.tv_nsec))
            return ETIMEDOUT;
        sched_yield();
    }
    return result;
#else
    return pthread_mutex_clocklock(mutex, CLOCK_MONOTONIC, &deadline);
#endif
}

} // namespace

RecursiveMutex::RecursiveMutex()
{
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE);
    // The holder inherits the priority of a more urgent waiter, so threads of middling priority
    // can't keep it from finishing.
    pthread_mutexattr_setprotocol(&attributes, PTHREAD_PRIO_INHERIT);
    pthread_mutex_init(&mutex, &attributes);
    pthread_mutexattr_destroy(&attributes);
}

void RecursiveMutex::Lock()
{
    pthread_mutex_lock(&mutex);
}

bool RecursiveMutex::TryLock(int microseconds)
{
    // A free lock is taken without reading the clock, and with a timeout of 0 or less this is the
    // only attempt.
    if (pthread_mutex_trylock(&mutex) == 0)
        return true;
    if (microseconds <= 0)
        return false;
    timespec deadline; // by the only clock that every system takes for a lock that lends priority
    clock_gettime(CLOCK_REALTIME, &deadline);
    // With 900000000 ns on the clock and 200000 microseconds to wait, this is 1100000000: one
    // second more and 100000000 ns.
    long nanoseconds = deadline.tv_nsec + microseconds * 1000L;
    deadline.tv_sec += nanoseconds / 1000000000;
    deadline.tv_nsec = nanoseconds % 1000000000;
    return pthread_mutex_timedlock(&mutex, &deadline) == 0;
}

void RecursiveMutex::Unlock()
{
    pthread_mutex_unlock(&mutex);
}

TimedMutex::TimedMutex()
{
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE);
    // If a thread ends while it holds the lock, the next one gets EOWNERDEAD instead of waiting
    // for ever.
    pthread_mutexattr_setrobust(&attributes, PTHREAD_MUTEX_ROBUST);
    pthread_mutex_init(&mutex, &attributes);
    pthread_mutexattr_destroy(&attributes);
}

bool TimedMutex::Lock(int timeout)
{
    int result;
    if (timeout < 0) {
        result = pthread_mutex_lock(&mutex);
    } else if (timeout == 0) {
        result = pthread_mutex_trylock(&mutex);
    } else {
        timespec deadline = GetDeadline(timeout);
        result = LockUntil(&mutex, deadline);
    }
    // The lock is already held here, but it must be marked consistent before it is unlocked, or
    // nobody could lock it again.
    if (result == EOWNERDEAD)
        result = pthread_mutex_consistent(&mutex);
    return result == 0;
}

void TimedMutex::Unlock()
{
    pthread_mutex_unlock(&mutex);
}

Semaphore::Semaphore()
{
    // Shared by the threads of this process only, and starting at 0, so that a Wait blocks until
    // the first Post.
    sem_init(&semaphore, 0, 0);
}

Semaphore::~Semaphore()
{
    sem_destroy(&semaphore);
}

bool Semaphore::Wait(int timeout)
{
    // With a timeout of 0 the deadline has passed at once, yet a count that is available is still
    // taken.
    timespec deadline = GetDeadline(timeout < 0 ? 0 : timeout);
    int result;
    // A signal may interrupt the wait; as the deadline is absolute, trying again doesn't prolong
    // it.
    do {
        result = timeout < 0 ? sem_wait(&semaphore) : sem_clockwait(&semaphore, CLOCK_MONOTONIC, &deadline);
    } while (result != 0 && errno == EINTR);
    return result == 0;
}

void Semaphore::Post()
{
    sem_post(&semaphore);
}

WaitableMutex::WaitableMutex()
{
    pthread_mutex_init(&mutex, nullptr);
    pthread_condattr_t attributes;
    pthread_condattr_init(&attributes);
    // Has to match the clock of GetDeadline; by default a condition goes by the real-time clock.
    pthread_condattr_setclock(&attributes, CLOCK_MONOTONIC);
    pthread_cond_init(&condition, &attributes);
    pthread_condattr_destroy(&attributes);
}

WaitableMutex::~WaitableMutex()
{
    pthread_cond_destroy(&condition);
    pthread_mutex_destroy(&mutex);
}

void WaitableMutex::Lock()
{
    pthread_mutex_lock(&mutex);
}

void WaitableMutex::Unlock()
{
    pthread_mutex_unlock(&mutex);
}

// The caller must hold the lock. It is released during the wait and held again on return, also
// after a timeout. True may come without a WakeAll, so the caller has to check again what it waits
// for.
bool WaitableMutex::Wait(int timeout)
{
    if (timeout < 0)
        return pthread_cond_wait(&condition, &mutex) == 0;
    timespec deadline = GetDeadline(timeout);
    return pthread_cond_timedwait(&condition, &mutex, &deadline) == 0;
}

void WaitableMutex::WakeAll()
{
    // The waiters go on one after the other, as each needs the mutex again before its Wait
    // returns.
    pthread_cond_broadcast(&condition);
}

} // namespace platform
