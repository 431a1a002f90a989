#pragma once

#include "plugin/AudioPlugin.h"

#include <atomic>
#include <cmath>
#include <memory>

// Values that the host has set while no block came to bring them, as with a plug-in that is switched off.
// They count wherever the host asks. Hosts also repeat what a block has brought; that never waits.
class OxWaitingValues {
public:
    void SetCount(int newCount)
    {
        count = newCount;
        waiting.reset(new std::atomic<double>[count]);
        brought.reset(new std::atomic<double>[count]);
        begun.reset(new std::atomic<double>[count]);
        Clear();
        for (int i = 0; i < count; i++)
            begun[i] = None;
    }

    void Set(int index, double value) // GUI thread
    {
        waiting[index] = value;
        if (IsSame(brought[index], value)) // maybe just now
            waiting[index] = None;
        if (IsSame(begun[index], value))
            begun[index] = None;
    }
    void Bring(int index, double value) // audio thread, either way
    {
        brought[index] = value;
        waiting[index] = None;
    }
    // Audio thread: a block begins with this value. True when the one before did, and the host hasn't set it
    // again since. Then nothing waits: what it was told has only come back late.
    bool NoteBeginning(int index, double first)
    {
        if (begun[index].exchange(first) != first)
            return false;
        waiting[index] = None;
        return true;
    }
    void Forget(int index) // the plug-in has another value
    {
        waiting[index] = brought[index] = None;
    }
    void Clear()
    {
        for (int i = 0; i < count; i++)
            Forget(i);
    }

    double Get(int index, double otherwise) const
    {
        double value = waiting[index];
        return std::isnan(value) ? otherwise : value;
    }
    template <class Apply>
    void Finish(Apply apply) // gets index and value
    {
        for (int i = 0; i < count; i++)
            if (double value = waiting[i].exchange(None); !std::isnan(value)) {
                apply(i, value);
                brought[i] = value;
            }
    }

private:
    static constexpr double None = NAN;
    static bool IsSame(double a, double b) // hosts may round to single precision
    {
        return std::abs(a - b) <= OxAudioPlugin::SameValue;
    }

    std::unique_ptr<std::atomic<double>[]> waiting, brought, begun;
    int count = 0;
};
