#pragma once

#include <atomic>
#include <cmath>
#include <memory>

// Parameters that changed in a thread from which the host may not be called. It hears of them in the blocks
// that follow, a few in each. Also keeps what the host knows, so that it hears only of news.
class OxPendingValues {
public:
    void SetCount(int newCount)
    {
        if (newCount == count) // others may be adding
            return (void)Clear();
        changed.reset(new std::atomic<bool>[newCount]());
        known.reset(new std::atomic<float>[newCount]());
        count = newCount;
        next = left = 0;
    }
    void Add(int index) // any thread
    {
        if (index >= 0 && index < count && !changed[index].exchange(true))
            left++;
    }
    bool Clear() // false when there were none
    {
        const bool any = left > 0;
        for (int i = 0; i < count; i++)
            Take(i);
        return any;
    }

    void SetKnown(int index, double value) // the host has read it, set it or been told
    {
        if (index >= 0 && index < count)
            known[index] = (float)value;
    }
    bool IsKnown(int index, double value) const
    {
        constexpr double precision = 1e-5; // some hosts keep six digits
        return std::abs(known[index] - value) < precision;
    }

    // Audio thread: `tell` gets an index and answers whether the host has taken its value.
    template <class Tell>
    void Deliver(Tell tell)
    {
        for (int seen = 0, told = 0; seen < count && told < MostAtOnce && left > 0; seen++) {
            const int index = next;
            if (Take(index)) {
                if (!tell(index))
                    return Add(index);
                told++;
            }
            next = next + 1 < count ? next + 1 : 0;
        }
    }

private:
    static constexpr int MostAtOnce = 32;

    bool Take(int index)
    {
        const bool taken = changed[index].exchange(false);
        left -= taken;
        return taken;
    }

    std::unique_ptr<std::atomic<bool>[]> changed;
    std::unique_ptr<std::atomic<float>[]> known;
    int count = 0, next = 0;
    std::atomic<int> left = 0;
};
