#pragma once

#include "core/Object.h"

#include <atomic>

class OxControl;

// Lets any thread, that of the audio included, have a control actualised. However often that is asked for, it
// happens about 20 times a second.
class OxControlInvalidator : public OxObject {
public:
    explicit OxControlInvalidator(OxControl* control);
    OxControlInvalidator(const OxControlInvalidator&) = delete;
    ~OxControlInvalidator() override;

    void InvalidateAll(); // from any thread; never waits

    // For the window system: false when there was nothing, and the next change will wake it up.
    static bool RepaintAll();

private:
    OxControl* const control;
    std::atomic<bool> changed = false;
    OxControlInvalidator* next; // of all that there are
};
