/*
 * Collects requests to actualise controls and carries them out when the window system calls
 * RepaintAll. The invalidators form a linked list guarded by registryLock, while InvalidateAll
 * touches just two atomic flags and takes no lock here.
 */
#include "gui/windows/ControlInvalidator.h"

#include "core/LoadOrder.h"
#include "core/Lock.h"
#include "gui/Control.h"
#include "gui/windows/Windows.h"

namespace {
OX_BUILT_AT(OxLoadOrder_ControlInvalidator) OxLock registryLock;
OxControlInvalidator* registry = nullptr;
std::atomic<bool> isWatched = false; // the window system looks again by itself
} // namespace

OxControlInvalidator::OxControlInvalidator(OxControl* control) : control(control)
{
    OxLocker lock(registryLock);
    next = registry;
    registry = this;
}

OxControlInvalidator::~OxControlInvalidator()
{
    OxLocker lock(registryLock);
    OxControlInvalidator** link = &registry;
    while (*link != this)
        link = &(*link)->next;
    *link = next;
}

void OxControlInvalidator::InvalidateAll()
{
    if (!OxWindows::Get())
        return;
    // Must come before isWatched is tested. Otherwise RepaintAll could run in between and find
    // nothing, and the change would be left without a wake-up.
    changed = true;
    if (!isWatched.exchange(true))
        OxWindows::ForceExecuteEvents();
}

bool OxControlInvalidator::RepaintAll()
{
    isWatched = false; // first: what changes from now on isn't overlooked
    bool found = false;
    OxLocker lock(registryLock);
    for (OxControlInvalidator* invalidator = registry; invalidator; invalidator = invalidator->next)
        if (invalidator->changed.exchange(false)) {
            found = true;
            invalidator->control->Actualise();
        }
    // While changes keep coming the window system looks again by itself, so InvalidateAll needn't
    // wake it.
    if (found)
        isWatched = true;
    return found;
}
