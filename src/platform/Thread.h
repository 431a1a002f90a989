#pragma once

#include <cstdint>

namespace platform {

// A system thread that waits at a gate until Resume, so that its priority can be set before it runs.
struct Thread;

Thread* CreateThread(int (*routine)(void*), void* argument); // null when the system refuses
void ResumeThread(Thread* thread);
void SetThreadPriority(Thread* thread, int priority); // -15 idle … 15; what the user may not do is ignored
bool WaitForThread(Thread* thread, int timeout);      // milliseconds, below 0 without limit
void CloseThread(Thread* thread);                     // joins; one that closes itself is joined later
void JoinClosedThreads();                             // before the library is unloaded
bool IsCurrentThread(const Thread* thread);
uint64_t GetCurrentThreadId();

void Sleep(int milliseconds);
void Yield();

} // namespace platform
