#pragma once

#include "core/Event.h"
#include "platform/Thread.h"

#include <atomic>

// A worker. Its body does one pass of work, sleeps in WaitForWakeUp and leaves when a stop is requested.
// Derived classes call Stop in their destructor, before the members that the body uses go.
class OxThread : public OxObject {
public:
    enum Priority { Idle, Lowest, Low, Normal, High, Highest, Critical };

    OxThread() = default;
    ~OxThread() override;

    void Start();
    void SetPriority(int priority); // also before Start
    void RequestStop();
    bool IsStopRequested();
    static bool IsCurrentToStop(); // whether the thread that asks is one, and a stop is requested
    bool WaitFor(int timeout = OxSynchronizer::Forever); // true when it has ended
    void Stop(); // requests it and waits; one that deletes itself is the caller's from then on
    bool IsCurrent() const;

    int GetExitCode() const { return exitCode; } // -2 until the body has returned
    void SetAutoDelete(bool on);                 // it deletes itself after its body; before Start
    void SetEndNotification(OxEventProcessor* processor) { endProcessor = processor; }

    OxEvent<OxOnThreadNotifyParams> OnEnd;

protected:
    virtual int Run() { return 0; }
    virtual void AfterRun() {}
    bool WaitForWakeUp(int interval); // milliseconds; true when woken

private:
    static int ThreadProc(void* thread);
    int Execute();
    void CreateSystemThread();
    void Close();

    platform::Thread* handle = nullptr;
    std::atomic<int> exitCode{-2};
    std::atomic<bool> autoDelete{false};
    std::atomic<bool> stopRequested{false};
    OxSemaphore wakeUp;
    OxMutex startStop;
    OxEventProcessor* endProcessor = nullptr;
};

void OxSleep(int milliseconds);

// Set when the process lets go of the library: threads get a bounded time to end from then on.
extern std::atomic<bool> OxLibraryDetaching;
void OxEndSelfDeletingThreads(); // called while detaching, since nobody else can stop them
