/*
 * Counts memory and system calls between Start and Stop. Memory calls are seen by replacing the
 * allocation functions, system calls by the kernel's user dispatch, which raises SIGSYS instead of
 * running a call. The switches are kept per thread, while the totals are common to all threads.
 */
#include "host/CallCounter.h"

#include <cerrno>
#include <csignal>
#include <cstddef>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <ucontext.h>

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
#define SANITIZED 1 // memory goes through the sanitizer, which makes system calls of its own
#else
#define SANITIZED 0
#endif

namespace {

thread_local bool counting = false;
thread_local volatile char systemCallsHeld = 0; // read by the kernel: 1 sends SIGSYS
thread_local bool dispatching = false;
int memoryCalls = 0;
int systemCalls = 0;
int lastSystemCall = -1;

// Notes the call, then lets the thread run it again and go on undisturbed.
void OnSystemCall(int, siginfo_t* info, void* context)
{
    // Must come first: otherwise the return from this handler would itself be held. It stays 0
    // until the next Start, so one Start notes at most one system call.
    systemCallsHeld = 0;
    systemCalls++;
    lastSystemCall = info->si_syscall;
    // The x86-64 syscall instruction is two bytes long, and RIP already points behind it. Stepping
    // back makes the thread repeat the call, which now passes.
    constexpr int InstructionSize = 2;
    ((ucontext_t*)context)->uc_mcontext.gregs[REG_RIP] -= InstructionSize;
}

bool DispatchSystemCalls()
{
    constexpr int SetUserDispatch = 59, On = 1;
    struct sigaction action = {};
    action.sa_sigaction = OnSystemCall;
    action.sa_flags = SA_SIGINFO;
    return sigaction(SIGSYS, &action, nullptr) == 0 &&
           prctl(SetUserDispatch, On, 0UL, 0UL, &systemCallsHeld) == 0;
}

} // namespace

void CallCounter::Start()
{
    // Dispatch is set up once per thread and then stays on; later only the held flag changes.
    if (!dispatching && !SANITIZED)
        dispatching = DispatchSystemCalls();
    counting = true;
    // Set last, so that no call made by Start itself is caught.
    systemCallsHeld = dispatching;
}

void CallCounter::Stop()
{
    systemCallsHeld = 0;
    counting = false;
}

void CallCounter::Reset()
{
    memoryCalls = systemCalls = 0;
    lastSystemCall = -1;
}

int CallCounter::GetMemoryCalls()
{
    return memoryCalls;
}
int CallCounter::GetSystemCalls()
{
    return systemCalls;
}
std::string CallCounter::GetSystemCall()
{
    return lastSystemCall < 0 ? "" : std::to_string(lastSystemCall);
}
bool CallCounter::HasOnlyWaited()
{
    return lastSystemCall == SYS_futex && memoryCalls == 0;
}
bool CallCounter::CountsSystemCalls()
{
    return dispatching;
}

bool CallCounter::CountsMemory()
{
    return !SANITIZED;
}

#if !SANITIZED

static void CountMemoryCall()
{
    if (counting)
        memoryCalls++;
}

// The program's own functions go before the system library's, for the plug-in too.
extern "C" {
// Entry points of glibc. Calling malloc here instead would recurse endlessly.
void* __libc_malloc(size_t);
void* __libc_calloc(size_t, size_t);
void* __libc_realloc(void*, size_t);
void* __libc_memalign(size_t, size_t);
void __libc_free(void*);

void* malloc(size_t size)
{
    CountMemoryCall();
    return __libc_malloc(size);
}

void* calloc(size_t count, size_t size)
{
    CountMemoryCall();
    return __libc_calloc(count, size);
}

void* realloc(void* block, size_t size)
{
    CountMemoryCall();
    return __libc_realloc(block, size);
}

void* memalign(size_t alignment, size_t size)
{
    CountMemoryCall();
    return __libc_memalign(alignment, size);
}

void* aligned_alloc(size_t alignment, size_t size)
{
    // Counted once, inside memalign.
    return memalign(alignment, size);
}

int posix_memalign(void** block, size_t alignment, size_t size)
{
    *block = memalign(alignment, size);
    return *block ? 0 : ENOMEM;
}

void free(void* block)
{
    // Freeing null does nothing, so it does not count.
    if (block)
        CountMemoryCall();
    __libc_free(block);
}
}

#endif
