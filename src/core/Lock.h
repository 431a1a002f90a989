#pragma once

#include "platform/Sync.h"

// Something that one thread holds at a time, or that is counted. Lock answers 0 when it is now held.
class OxSynchronizer {
public:
    static constexpr int Forever = -1;

    virtual int Lock(int timeout) = 0; // milliseconds; 0 only tries
    virtual void Unlock() = 0;

protected:
    ~OxSynchronizer() = default;
};

// Re-entrant lock within the process. Cheap when free; waits without limit unless the timeout is 0.
class OxLock final : public OxSynchronizer {
public:
    int Lock(int timeout = Forever) override;
    void Unlock() override;
    bool TryLock(int microseconds = 0) { return mutex.TryLock(microseconds); }

private:
    platform::RecursiveMutex mutex;
};

// Re-entrant lock with time-outs; one whose owner ended without unlocking counts as acquired.
class OxMutex final : public OxSynchronizer {
public:
    int Lock(int timeout = Forever) override;
    void Unlock() override;

private:
    platform::TimedMutex mutex;
};

class OxSemaphore final : public OxSynchronizer {
public:
    int Lock(int timeout = Forever) override; // takes a count
    void Unlock() override;                   // adds one, from any thread

private:
    platform::Semaphore semaphore;
};

// Holds a synchronizer for the length of a block; throws "Could not acquire mutex." when it can't.
class OxLocker {
public:
    explicit OxLocker(OxSynchronizer& synchronizer, int timeout = OxSynchronizer::Forever);
    explicit OxLocker(OxSynchronizer* synchronizer, int timeout = OxSynchronizer::Forever); // null: nothing
    OxLocker(const OxLocker&) = delete;
    ~OxLocker() { Release(); }
    void Release() // before the end of the block
    {
        if (held)
            held->Unlock();
        held = nullptr;
    }

private:
    OxSynchronizer* held;
};

// Holds a lock only if it is free, without an exception: for the audio thread. While rendering that may wait.
class OxTryLocker {
public:
    explicit OxTryLocker(OxLock& lock, bool waits = false)
        : held(lock.Lock(waits ? OxSynchronizer::Forever : 0) == 0 ? &lock : nullptr)
    {
    }
    static OxTryLocker Wait(OxLock& lock, int microseconds) // at most
    {
        return OxTryLocker(lock.TryLock(microseconds) ? &lock : nullptr);
    }
    OxTryLocker(const OxTryLocker&) = delete;
    ~OxTryLocker()
    {
        if (held)
            held->Unlock();
    }
    explicit operator bool() const { return held != nullptr; }

private:
    explicit OxTryLocker(OxLock* held) : held(held) {}

    OxLock* held;
};

// The global lock guards the event system's lists and nothing else. It is the innermost lock and is never
// held while a handler runs.
void OxEnterGlobalLock();
void OxLeaveGlobalLock();
void OxSetGlobalLock(OxSynchronizer* lock); // shared by a module that loads this library
OxSynchronizer* OxGetGlobalLock();

class OxGlobalLocker {
public:
    OxGlobalLocker() { OxEnterGlobalLock(); }
    OxGlobalLocker(const OxGlobalLocker&) = delete;
    ~OxGlobalLocker() { OxLeaveGlobalLock(); }
};
