#pragma once

#include <cstdint>
#include <pthread.h>
#include <semaphore.h>

// Thin holders of the system's blocking primitives. Timeouts are in milliseconds; below 0 there is none.
// The first two have no destructor and need none: static ones work until the process has ended.
namespace platform {

// Waiters lend their priority to the holder, since the audio thread can be one of them.
class RecursiveMutex {
public:
    RecursiveMutex();
    RecursiveMutex(const RecursiveMutex&) = delete;
    void Lock();
    bool TryLock(int microseconds = 0);
    void Unlock();

private:
    pthread_mutex_t mutex;
};

// Recursive; is acquired as well when its owner ended without unlocking.
class TimedMutex {
public:
    TimedMutex();
    TimedMutex(const TimedMutex&) = delete;
    bool Lock(int timeout);
    void Unlock();

private:
    pthread_mutex_t mutex;
};

class Semaphore {
public:
    Semaphore();
    Semaphore(const Semaphore&) = delete;
    ~Semaphore();
    bool Wait(int timeout);
    void Post();

private:
    sem_t semaphore;
};

// A lock whose holder can wait until another thread signals a change.
class WaitableMutex {
public:
    WaitableMutex();
    WaitableMutex(const WaitableMutex&) = delete;
    ~WaitableMutex();
    void Lock();
    void Unlock();
    bool Wait(int timeout); // gives the lock up meanwhile; false after the timeout
    void WakeAll();

private:
    pthread_mutex_t mutex;
    pthread_cond_t condition;
};

} // namespace platform
