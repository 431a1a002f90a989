#pragma once

#include "core/List.h"

#include <atomic>

class OxAutomationAdapter;

// Lets values that host or editor have changed glide through the next block instead of jumping. Only changes
// that were marked are looked at, so parameters at rest cost nothing.
class OxParameterInterpolation {
public:
    void Rebuild(const OxList<OxAutomationAdapter*>& groups, int parameterCount);
    void MarkChanged(int parameter);     // global index; any thread
    void Restart() { restarted = true; } // settings were loaded: all values hold at once

    // For a block that is cut into sub-blocks: true when values glide through it.
    bool Begin(int frames);
    void Advance(int frames);
    void Finish();

    // What has changed so far holds already. For short blocks, and for what modulation sets within a block.
    void Accept();

private:
    struct Entry {
        OxAutomationAdapter* group = nullptr;
        int index = 0;       // index within the group
        double previous = 0; // value at the end of the last block
        double target = 0, current = 0, step = 0;
        double shown = 0; // by the group after the last step
    };

    void ReadAll();
    bool IsChanged(int position) const; // since TakeChanged
    void Move(int position, double value);
    template <class Visit>
    void TakeChanged(Visit visit);

    OxList<Entry> entries;    // parameters that can glide
    OxList<int> positions;    // index into `entries` by global parameter index; -1 for all others
    OxList<int> gliding;      // positions
    OxList<uint32_t> changed; // a bit for each entry, set from any thread
    std::atomic<bool> anyChanged = false, restarted = true;
};
