#pragma once

#include "plugin/AudioPlugin.h"

#include <atomic>
#include <cmath>
#include <memory>

// Parameters that changed in a thread from which the host may not be called. It hears of them in the blocks
// that follow, a few in each. Also keeps what the host knows, so that it hears only of news.
class OxPendingValues {
public:
    enum Change : uint8_t { Changed = 1, Edited = 2 }; // its value; the user moves it, holds it or lets it go

    void SetCount(int newCount)
    {
        if (newCount == count) // others may be adding
            return (void)Clear();
        changes.reset(new std::atomic<uint8_t>[newCount]());
        known.reset(new std::atomic<float>[newCount]());
        moved.reset(new std::atomic<bool>[newCount]());
        count = newCount;
        next = left = 0;
    }
    void Add(int index, uint8_t change = Changed) // any thread
    {
        if (index >= 0 && index < count && !changes[index].fetch_or(change))
            left++;
    }
    bool IsEdited(int index) const // a new value of the user's, of which the host hasn't heard
    {
        constexpr uint8_t Both = Changed | Edited;
        return (changes[index] & Both) == Both;
    }
    bool Clear() // false when there were none
    {
        bool any = left > 0;
        for (int i = 0; i < count; i++)
            Take(i);
        return any;
    }

    void SetKnown(int index, double value) // the host has read it, set it or been told
    {
        if (index < 0 || index >= count)
            return;
        known[index] = (float)value;
        moved[index] = false;
    }
    float GetKnown(int index) const { return known[index]; }
    bool IsKnown(int index, double value) const
    {
        return index < 0 || index >= count || std::abs(known[index] - value) <= OxAudioPlugin::SameValue;
    }

    void SetMoved(int index) // since then, by the plug-in itself; any thread
    {
        if (index >= 0 && index < count)
            moved[index] = true;
    }
    bool IsMoved(int index) const { return moved[index]; }

    // Audio thread: `tell` gets an index and what happened to it. It answers whether the host has taken that.
    template <class Tell>
    void Deliver(Tell tell)
    {
        for (int seen = 0, told = 0; seen < count && told < MostAtOnce && left > 0; seen++) {
            int index = next;
            if (uint8_t change = Take(index)) {
                if (!tell(index, change))
                    return Add(index, change);
                told++;
            }
            next = next + 1 < count ? next + 1 : 0;
        }
    }

private:
    static constexpr int MostAtOnce = 32;

    uint8_t Take(int index)
    {
        uint8_t taken = changes[index].exchange(0);
        left -= taken != 0;
        return taken;
    }

    std::unique_ptr<std::atomic<uint8_t>[]> changes; // of Change
    std::unique_ptr<std::atomic<float>[]> known;
    std::unique_ptr<std::atomic<bool>[]> moved;
    int count = 0, next = 0;
    std::atomic<int> left = 0;
};
