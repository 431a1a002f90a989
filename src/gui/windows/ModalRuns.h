#pragma once

class OxControl;

namespace platform {
class Fibre;
}

// Handlers that wait until the user has dealt with a window. Each waits on a stack of its own, while the
// thread goes on. Those of one editor continue in the order in which they would return from nested loops: the
// last first.
class OxModalRuns {
public:
    // Returns when End was called for the window. `serve` does what comes up, once, and is called only where
    // there is no other stack to go on with.
    template <class Serve>
    void Wait(OxControl& window, Serve serve)
    {
        Run run(*this, window);
        if (run.Pause())
            return;
        while (!run.ended || IsBelowAnother(run))
            serve();
    }
    void End(OxControl& window);
    bool EndLast();                // that has not ended yet; false when there is none
    void Continue();               // those that can, until they wait again or return
    void Cancel(OxControl& owner); // those of its windows; their handlers have returned then

private:
    struct Run {
        Run(OxModalRuns& runs, OxControl& window);
        ~Run();
        bool Pause(); // false when it runs on the thread's own stack

        OxModalRuns& runs;
        OxControl& window;
        OxControl* root; // the window that all of the editor belong to
        platform::Fibre* fibre;
        bool ended = false;
        Run* below;
    };

    bool IsBelowAnother(const Run& run) const;

    Run* last = nullptr;
};
