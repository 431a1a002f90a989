#pragma once

#include "core/Thread.h"

#include <atomic>

// Loads presets that the audio thread asks for, which can't wait for files.
class OxPresetSwitcher : public OxThread
{
public:
    ~OxPresetSwitcher() override;
    void Request(int offset); // allocates and waits for nothing

    OxCallback<OxOnItemParams<int>> OnRequest; // in the thread, with the sum of the offsets

protected:
    int Run() override;

private:
    std::atomic<int> pendingOffset = 0;
    OxSemaphore requested;
};
