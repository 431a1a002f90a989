#include "platform/Thread.h"

#include "platform/Clock.h"
#include "platform/Sync.h"

#include <atomic>
#include <cerrno>
#include <csignal>
#include <ctime>
#include <initializer_list>
#include <sched.h>
#include <sys/resource.h>
#include <unistd.h>

namespace platform {

struct Thread {
    pthread_t id;
    int (*routine)(void*);
    void* argument;
    const pid_t process = getpid();
    Thread* next = nullptr; // in the list of those that closed themselves

    WaitableMutex lock; // of what follows
    bool resumed = false;
    bool ended = false;
    pid_t systemId = 0; // until the thread knows it, the priority waits here
    int priority = 0;
};

namespace {

std::atomic<Thread*> closedThreads{nullptr}; // ending by themselves, still to be joined

// The system's idle class is left alone: its threads may hold a lock for as long as others are busy.
void ApplyPriority(pid_t thread, int priority)
{
    setpriority(PRIO_PROCESS, thread, -5 * priority); // cut to the range by the system
}

void* RunThread(void* argument)
{
    Thread& thread = *(Thread*)argument;
    thread.lock.Lock();
    thread.systemId = gettid();
    if (thread.priority != 0)
        ApplyPriority(thread.systemId, thread.priority);
    while (!thread.resumed)
        thread.lock.Wait(-1);
    thread.lock.Unlock();

    thread.routine(thread.argument);

    thread.lock.Lock();
    thread.ended = true;
    thread.lock.WakeAll();
    thread.lock.Unlock();
    return nullptr;
}

// Processes that the host has forked have a copy of the record, but not the thread.
bool IsElsewhere(const Thread& thread)
{
    return thread.process != getpid();
}

void Join(Thread* thread)
{
    if (IsElsewhere(*thread))
        return;
    pthread_join(thread->id, nullptr);
    delete thread;
}

} // namespace

// The caller may be a real-time thread of the host, or have signals that only its own threads can handle:
// neither is inherited. Faults still reach the host's reporter.
Thread* CreateThread(int (*routine)(void*), void* argument)
{
    JoinClosedThreads();
    Thread* thread = new Thread;
    thread->routine = routine;
    thread->argument = argument;

    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setinheritsched(&attributes, PTHREAD_EXPLICIT_SCHED);
    pthread_attr_setschedpolicy(&attributes, SCHED_OTHER);
    sigset_t signals;
    sigfillset(&signals);
    for (int fault : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT, SIGTRAP})
        sigdelset(&signals, fault);
    pthread_attr_setsigmask_np(&attributes, &signals);
    int error = pthread_create(&thread->id, &attributes, RunThread, thread);
    pthread_attr_destroy(&attributes);
    if (error == 0)
        return thread;
    delete thread;
    return nullptr;
}

void ResumeThread(Thread* thread)
{
    thread->lock.Lock();
    thread->resumed = true;
    thread->lock.WakeAll();
    thread->lock.Unlock();
}

void SetThreadPriority(Thread* thread, int priority)
{
    thread->lock.Lock();
    thread->priority = priority;
    if (thread->systemId && !thread->ended)
        ApplyPriority(thread->systemId, priority);
    thread->lock.Unlock();
}

bool WaitForThread(Thread* thread, int timeout)
{
    if (IsElsewhere(*thread))
        return true;
    uint64_t start = GetMilliseconds();
    thread->lock.Lock();
    while (!thread->ended) {
        int64_t left = timeout < 0 ? -1 : (int64_t)(start + timeout - GetMilliseconds());
        if (timeout >= 0 && left <= 0)
            break;
        thread->lock.Wait((int)left);
    }
    bool ended = thread->ended;
    thread->lock.Unlock();
    return ended;
}

void CloseThread(Thread* thread)
{
    if (!IsCurrentThread(thread)) {
        Join(thread);
        return;
    }
    thread->next = closedThreads;
    while (!closedThreads.compare_exchange_weak(thread->next, thread)) {
    }
}

void JoinClosedThreads()
{
    Thread* thread = closedThreads.exchange(nullptr);
    while (thread) {
        Thread* next = thread->next;
        if (IsCurrentThread(thread))
            CloseThread(thread); // it starts another one before it ends
        else
            Join(thread);
        thread = next;
    }
}

bool IsCurrentThread(const Thread* thread)
{
    return pthread_equal(thread->id, pthread_self());
}

uint64_t GetCurrentThreadId()
{
    return (uint64_t)pthread_self();
}

void Sleep(int milliseconds)
{
    if (milliseconds <= 0)
        return;
    timespec left = {milliseconds / 1000, milliseconds % 1000 * 1000000L};
    while (clock_nanosleep(CLOCK_MONOTONIC, 0, &left, &left) == EINTR) {
    }
}

void Yield()
{
    sched_yield();
}

} // namespace platform
