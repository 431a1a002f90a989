#include "core/Thread.h"

std::atomic<bool> OxLibraryDetaching{false};

namespace {

constexpr int MaxWaitAtUnload = 5000; // ms; a thread stuck in the system must not hang the host for ever

thread_local OxThread* currentThread = nullptr;
std::atomic<int> selfDeletingThreads{0};

} // namespace

OxThread::~OxThread()
{
    Stop();
    SetAutoDelete(false);
}

void OxThread::SetAutoDelete(bool on)
{
    if (autoDelete.exchange(on) != on)
        selfDeletingThreads += on ? 1 : -1;
}

void OxThread::Start()
{
    OxLocker lock(startStop);
    stopRequested = false;
    CreateSystemThread();
    platform::ResumeThread(handle);
}

void OxThread::SetPriority(int priority)
{
    static constexpr int SystemPriorities[] = {-3, -2, -1, 0, 1, 2, 15};
    OxLocker lock(startStop);
    CreateSystemThread();
    platform::SetThreadPriority(handle, SystemPriorities[priority]);
}

void OxThread::RequestStop()
{
    stopRequested = true;
    wakeUp.Unlock();
}

bool OxThread::IsStopRequested()
{
    return stopRequested || OxLibraryDetaching;
}

bool OxThread::IsCurrentToStop()
{
    return currentThread && currentThread->IsStopRequested();
}

bool OxThread::WaitFor(int timeout)
{
    if (OxLibraryDetaching && timeout < 0)
        timeout = MaxWaitAtUnload;
    if (startStop.Lock(timeout) != 0)
        return false;
    bool ended = !handle || platform::WaitForThread(handle, timeout);
    if (ended)
        Close();
    startStop.Unlock();
    return ended;
}

void OxThread::Stop()
{
    OxLocker lock(startStop); // also for a thread that deletes itself: its starter may still be in Start
    if (!handle)
        return;
    if (IsCurrent()) {
        Close();
        return;
    }
    SetAutoDelete(false); // it can't end while it waits for this lock
    RequestStop();
    platform::ResumeThread(handle); // it may never have been started
    WaitFor();
}

bool OxThread::IsCurrent() const
{
    return currentThread == this;
}

bool OxThread::WaitForWakeUp(int interval)
{
    return wakeUp.Lock(interval) == 0;
}

int OxThread::ThreadProc(void* argument)
{
    auto* thread = (OxThread*)argument;
    currentThread = thread;
    int result = thread->stopRequested ? 0 : OxGuard(-1, [&] { return thread->Execute(); });
    if (thread->autoDelete.exchange(false)) {
        delete thread;
        selfDeletingThreads--;
    }
    return result;
}

int OxThread::Execute()
{
    int result = -1;
    try {
        result = Run();
        exitCode = result;
    } catch (const OxException&) {
    }
    AfterRun();
    if (endProcessor) {
        OxOnThreadNotifyParams params;
        params.sender = this;
        OnEnd.Post(*endProcessor, params);
        endProcessor->AfterPost();
    }
    return result;
}

void OxThread::CreateSystemThread()
{
    if (handle)
        return;
    handle = platform::CreateThread(ThreadProc, this);
    if (!handle)
        throw OxException("Could not create system thread.");
}

void OxThread::Close()
{
    if (!handle)
        return;
    platform::CloseThread(handle);
    handle = nullptr;
    exitCode = -2;
    stopRequested = false;
}

void OxEndSelfDeletingThreads()
{
    for (int waited = 0; selfDeletingThreads > 0 && waited < MaxWaitAtUnload; waited++)
        OxSleep(1);
    platform::JoinClosedThreads();
}

void OxSleep(int milliseconds)
{
    platform::Sleep(milliseconds);
}
