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
        values.reset(new Value[count]);
    }

    void Set(int index, double value) // GUI thread
    {
        Value& own = values[index];
        own.waiting = value;
        if (IsSame(own.brought, value)) // maybe just now
            own.waiting = None;
        if (IsSame(own.begun, value))
            own.begun = None;
    }
    void Bring(int index, double value) // audio thread, either way
    {
        values[index].brought = value;
        values[index].waiting = None;
    }

    // Audio thread: a block begins, and later this parameter of it, with a value. True when that is repeated:
    // the one before began with it, too, and the host hasn't set it again since. Then nothing waits: what the
    // host was told has only come back late.
    void BeginBlock() { block++; }
    bool NoteBeginning(int index, double first)
    {
        Value& own = values[index];
        if (own.begun.exchange(first) != first || own.lastBlock + 1 < block)
            own.firstBlock = block;
        own.lastBlock = block;
        if (own.firstBlock == block)
            return false;
        own.waiting = None;
        return true;
    }

    void Forget(int index) // the plug-in has another value
    {
        values[index].waiting = values[index].brought = None;
    }
    void Clear()
    {
        for (int i = 0; i < count; i++)
            Forget(i);
    }

    double Get(int index, double otherwise) const
    {
        double value = values[index].waiting;
        return std::isnan(value) ? otherwise : value;
    }
    template <class Apply>
    void Finish(Apply apply) // gets index and value
    {
        for (int i = 0; i < count; i++)
            if (double value = values[i].waiting.exchange(None); !std::isnan(value)) {
                apply(i, value);
                values[i].brought = value;
            }
    }

private:
    static constexpr double None = NAN;
    static bool IsSame(double a, double b) // hosts may round to single precision
    {
        return std::abs(a - b) <= OxAudioPlugin::SameValue;
    }

    struct Value {
        std::atomic<double> waiting = None, brought = None, begun = None;
        int64_t firstBlock = 0, lastBlock = 0; // of those in a row that began with it
    };

    std::unique_ptr<Value[]> values;
    int count = 0;
    int64_t block = 0;
};
