/*
 * Runs functions on mapped stacks of their own and switches between them with swapcontext. Run
 * takes an idle stack or creates one, Resume enters it and Wait goes back to whoever resumed it;
 * both go through SwitchTo, which keeps `current` in step. Once the function has returned, its
 * stack joins the idle list for a later Run, until ReleaseStacks unmaps it. `current` and the list
 * are plain globals without a lock, so the calls have to come from one thread.
 */
#include "platform/Fibre.h"

#include <cstring>
#include <cxxabi.h>
#include <new>
#include <sys/mman.h>
#include <ucontext.h>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#endif
#ifdef __SANITIZE_THREAD__
#include <sanitizer/tsan_interface.h>
#endif

namespace platform {

namespace {

// Taken from the low end of the mapping: stacks grow downwards, so an overflow hits inaccessible
// pages. 0x200000 less 0x10000 leaves 0x1F0000 bytes to use.
constexpr size_t GuardSize = 0x10000;
constexpr size_t StackSize = 0x200000; // hosts may lock all memory, so it isn't lavish

// Everything that belongs to a stack and not to the thread.
struct StackState {
    ucontext_t context;
    char exceptions[sizeof(void*) * 2] = {}; // being handled; as the C++ ABI lays them out
#ifdef __SANITIZE_ADDRESS__
    void* fakeStack = nullptr;
    const void* bottom = nullptr;
    size_t size = 0;
#endif
#ifdef __SANITIZE_THREAD__
    void* fibre = nullptr;
#endif
};

struct FibreStack : Fibre, StackState {
    void* memory = nullptr;
    FibreStack* resumer = nullptr; // null: the thread's own stack
    FibreStack* next = nullptr;    // when idle
    void (*function)(void*) = nullptr;
    void* argument = nullptr;
};

FibreStack* current = nullptr;
FibreStack* idle = nullptr;

// SwitchTo fills the context in when it leaves the thread's own stack, so it needs no setup
// before.
StackState& GetThreadStack()
{
    static StackState state;
    return state;
}

#ifdef __SANITIZE_ADDRESS__
StackState* left = nullptr; // by the last switch, which tells its place
#endif

void Arrive([[maybe_unused]] StackState& state)
{
#ifdef __SANITIZE_ADDRESS__
    __sanitizer_finish_switch_fiber(state.fakeStack, &left->bottom, &left->size);
#endif
}

void SwitchTo(FibreStack* target)
{
    StackState& from = current ? *current : GetThreadStack();
    StackState& to = target ? *target : GetThreadStack();
    // The C++ runtime keeps the exceptions being handled per thread. Without this exchange, a
    // function that waits inside a catch block would mix its own with the caller's.
    void* exceptions = abi::__cxa_get_globals();
    std::memcpy(from.exceptions, exceptions, sizeof from.exceptions);
    std::memcpy(exceptions, to.exceptions, sizeof to.exceptions);
    // Has to come before the switch, since a fresh stack starts in Work, which reads it at once.
    current = target;
#ifdef __SANITIZE_ADDRESS__
    left = &from;
    __sanitizer_start_switch_fiber(&from.fakeStack, to.bottom, to.size);
#endif
#ifdef __SANITIZE_THREAD__
    from.fibre = __tsan_get_current_fiber();
    __tsan_switch_to_fiber(to.fibre, 0);
#endif
    // Returns when something switches back to this stack, perhaps much later.
    swapcontext(&from.context, &to.context);
    Arrive(from);
}

void Work() noexcept // for ever, one function after the other
{
    Arrive(*current);
    for (;;) {
        current->function(current->argument);
        // Null is the sign of completion for Resume and Run; a function that merely waits leaves
        // the pointer set.
        current->function = nullptr;
        SwitchTo(current->resumer);
    }
}

FibreStack* Create()
{
    void* memory =
        mmap(nullptr, StackSize, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_STACK, -1, 0);
    if (memory == MAP_FAILED)
        throw std::bad_alloc();
    mprotect(memory, GuardSize, PROT_NONE);
    auto* fibre = new FibreStack;
    fibre->memory = memory;
    getcontext(&fibre->context);
    fibre->context.uc_stack.ss_sp = (char*)memory + GuardSize;
    fibre->context.uc_stack.ss_size = StackSize - GuardSize;
    makecontext(&fibre->context, Work, 0);
#ifdef __SANITIZE_ADDRESS__
    fibre->bottom = fibre->context.uc_stack.ss_sp;
    fibre->size = fibre->context.uc_stack.ss_size;
#endif
#ifdef __SANITIZE_THREAD__
    fibre->fibre = __tsan_create_fiber(0);
#endif
    return fibre;
}

} // namespace

bool Fibre::Run(void (*function)(void*), void* argument)
{
    FibreStack* fibre = idle ? idle : Create();
    // A newly created stack has a null `next`, so the list stays empty in that case.
    idle = fibre->next;
    fibre->function = function;
    fibre->argument = argument;
    fibre->Resume();
    return !fibre->function;
}

Fibre* Fibre::GetCurrent()
{
    return current;
}

void Fibre::Wait()
{
    SwitchTo(current->resumer);
}

void Fibre::Resume()
{
    auto* fibre = static_cast<FibreStack*>(this);
    // Set at each resumption, so that Wait returns to the latest resumer and not to the first
    // caller of Run.
    fibre->resumer = current;
    SwitchTo(fibre);
    if (fibre->function)
        return;
    fibre->next = idle;
    idle = fibre;
}

void Fibre::ReleaseStacks()
{
    // Stacks whose function still waits aren't in this list and stay mapped.
    while (FibreStack* fibre = idle) {
        idle = fibre->next;
#ifdef __SANITIZE_THREAD__
        __tsan_destroy_fiber(fibre->fibre);
#endif
        munmap(fibre->memory, StackSize);
        delete fibre;
    }
}

} // namespace platform
