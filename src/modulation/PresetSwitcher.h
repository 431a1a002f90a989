#pragma once

#include "core/Event.h"

#include <atomic>

// Loads presets that the audio thread asks for, which can't wait for files. One thread of the process looks
// after all plug-ins; waking it would be a system call.
class OxPresetSwitcher {
public:
    OxPresetSwitcher() = default;
    OxPresetSwitcher(const OxPresetSwitcher&) = delete;
    ~OxPresetSwitcher() { Stop(); }

    void Start();
    void Stop();             // waits for a load that is going on
    void Request(int offset) // 0 for another change than that of the preset
    {
        pendingOffset += offset;
        isPending = true;
    }
    int TakeRequest(); // the sum of the offsets; 0 when it has been taken. Waits for a load that is going on.

    OxCallback<OxOnNotifyParams> OnRequest; // called in the thread, until the request is taken

private:
    class Thread;

    std::atomic<int> pendingOffset = 0;
    std::atomic<bool> isPending = false;
};
