#pragma once

#include "core/List.h"
#include "core/Lock.h"

// A lock whose access is granted by its derived class.
class OxSynchronizationObject : public OxObject {
public:
    enum Mode { Read = 0, Write = 1, NoYield = 0x40000000 };

    int Acquire(int mode, int timeout = OxSynchronizer::Forever); // 0 when granted, 1 after the timeout
    void Release(int mode);

protected:
    // All called with the internal lock held.
    virtual void BeginWait(int mode);
    virtual bool CanAcquire(int mode) = 0;
    virtual void Take(int mode);
    virtual void EndWait(bool granted, int mode);
    virtual bool ReleaseHold(int mode); // true when nobody holds the object any more

private:
    platform::WaitableMutex lock;
    int waiting = 0; // threads that sleep until something changes
};

// Many readers or one writer; a thread may enter again in either mode, also write while it reads. A waiting
// writer keeps new readers out.
class OxERWLock : public OxSynchronizationObject {
protected:
    void BeginWait(int mode) override;
    bool CanAcquire(int mode) override;
    void Take(int mode) override;
    void EndWait(bool granted, int mode) override;
    bool ReleaseHold(int mode) override;

private:
    struct Holds { // what one thread holds
        uint64_t thread = 0;
        int readers = 0, writers = 0;
    };

    Holds GetOwnHolds() const;
    void ChangeOwnHolds(int moreReaders, int moreWriters);

    OxList<Holds> threads; // those that hold something; the places of others (thread 0) are used again
    int readers = 0, writers = 0;
    int waitingWriters = 0;
    int waitingWritersReads = 0; // read holds of the threads that wait to write
};

class OxSyncLocker {
public:
    OxSyncLocker(OxSynchronizationObject* object, int mode, int timeout = OxSynchronizer::Forever);
    OxSyncLocker(const OxSyncLocker&) = delete;
    ~OxSyncLocker()
    {
        if (object)
            object->Release(mode);
    }

private:
    OxSynchronizationObject* object;
    int mode;
};
