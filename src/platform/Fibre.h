#pragma once

namespace platform {

// Runs functions on stacks of their own, so that one of them can wait in the middle while its caller goes on.
// For the GUI thread.
class Fibre {
public:
    // Runs the function until it returns, which is true, or waits. Nothing may be thrown out of it.
    static bool Run(void (*function)(void* argument), void* argument);
    template <class Function>
    static bool Run(Function function)
    {
        return Run(
            [](void* argument) {
                Function own = *(Function*)argument; // the caller's may be gone after a wait
                own();
            },
            &function);
    }

    static Fibre* GetCurrent(); // null on the thread's own stack
    static void Wait();         // leaves the current one until it is resumed
    void Resume();              // returns when it waits again or its function has returned

    static void ReleaseStacks(); // those kept for the next run

protected:
    Fibre() = default;
    ~Fibre() = default;
};

} // namespace platform
