/*
 * Keeps the handlers that wait for modal windows in a list, the latest first, whose Run entries
 * live on the stacks of those handlers. End and EndLast merely mark runs as ended; Continue later
 * resumes the fibres of those that no other run of their editor stands above. Cancel ends and
 * resumes runs itself until none with a fibre is left for the owner's windows.
 */
#include "gui/windows/ModalRuns.h"

#include "gui/Control.h"
#include "platform/Fibre.h"

namespace {

bool IsOwnedBy(OxControl* window, const OxControl& owner)
{
    while (window && window != &owner)
        window = window->owner;
    return window;
}

OxControl* GetRoot(OxControl* window)
{
    while (window->owner)
        window = window->owner;
    return window;
}

} // namespace

OxModalRuns::Run::Run(OxModalRuns& runs, OxControl& window)
    : runs(runs), window(window), root(GetRoot(&window)), fibre(platform::Fibre::GetCurrent()),
      below(runs.last)
{
    runs.last = this;
}

OxModalRuns::Run::~Run()
{
    // Runs of different editors may return in any order, so this one needn't be the last.
    Run** link = &runs.last;
    while (*link != this)
        link = &(*link)->below;
    *link = below;
}

bool OxModalRuns::Run::Pause()
{
    if (fibre)
        platform::Fibre::Wait();
    return fibre;
}

// A window without an owner may have been opened by any handler.
bool OxModalRuns::IsBelowAnother(const Run& run) const
{
    for (Run* above = last; above != &run; above = above->below)
        if (above->root == run.root || above->root == &above->window || run.root == &run.window)
            return true;
    return false;
}

void OxModalRuns::End(OxControl& window)
{
    for (Run* run = last; run; run = run->below)
        if (&run->window == &window)
            run->ended = true;
}

bool OxModalRuns::EndLast()
{
    for (Run* run = last; run; run = run->below)
        if (!std::exchange(run->ended, true))
            return true;
    return false;
}

void OxModalRuns::Continue()
{
    for (Run* run = last; run;) {
        if (!run->ended || !run->fibre || IsBelowAnother(*run)) {
            run = run->below;
            continue;
        }
        // The handler may return during this call, and its run is then gone, so run must not be
        // used afterwards.
        run->fibre->Resume();
        run = last; // anything may have changed
    }
}

void OxModalRuns::Cancel(OxControl& owner)
{
    for (;;) {
        Run* lowest = nullptr;
        for (Run* run = last; run; run = run->below)
            if (run->fibre && IsOwnedBy(&run->window, owner))
                lowest = run;
        if (!lowest)
            return;
        // Handlers return from the top down, so the highest run of the same root goes first, even
        // if its window isn't the owner's. The search stops at lowest at the latest, which meets
        // both conditions itself.
        Run* highest = last; // its handler may stand in those below
        while (!highest->fibre || highest->root != lowest->root)
            highest = highest->below;
        // A result that was already chosen is kept.
        if (highest->window.modalResult == OxModalValue::None)
            highest->window.modalResult = OxModalValue::Cancel;
        highest->ended = true;
        highest->fibre->Resume();
    }
}
