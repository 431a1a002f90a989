#pragma once

namespace platform {

// Runs functions on stacks of their own, so that one of them can wait in the middle while its caller goes on.
// All on one thread.
class Fibre {
public:
    // Runs the function until it returns or waits; true when it has returned.
    static bool Run(void (*function)(void* argument), void* argument);
    template <class Function>
    static bool Run(Function& function)
    {
        return Run([](void* argument) { (*(Function*)argument)(); }, &function);
    }

    static Fibre* GetCurrent(); // null on the thread's own stack
    static void Wait();         // leaves the current one until it is resumed
    void Resume();              // returns when it waits again or has ended

    static void ReleaseStacks(); // those kept for the next run
};

} // namespace platform
