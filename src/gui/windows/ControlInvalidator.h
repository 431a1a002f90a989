#pragma once

#include "core/Event.h"

class OxControl;

// Lets any thread, that of the audio included, have a control repainted. However often that is asked for, it
// happens about 20 times a second.
class OxControlInvalidator : public OxObject {
public:
    explicit OxControlInvalidator(OxControl* control = nullptr);
    OxControlInvalidator(const OxControlInvalidator&) = delete;
    ~OxControlInvalidator() override;

    void SetControl(OxControl* newControl); // null: nothing is repainted
    bool CanInvalidate() const;
    void InvalidateAll(); // from any thread

    static int ProcessAll(); // for the GUI thread; milliseconds until the next time, -1 when nothing waits

private:
    std::atomic<OxControl*> control;
    std::atomic<bool> dirty = false;
};
