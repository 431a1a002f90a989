#pragma once

#include "platform/Clock.h"
#include "plugin/AudioPlugin.h"

#include <atomic>
#include <cmath>
#include <memory>

// Parameters that changed in a thread from which the host may not be called. It hears of them in the blocks
// that follow, a few in each. Also keeps what the host knows, so that it hears only of news, and what it has
// written over.
class OxPendingValues {
public:
    enum Change : uint8_t { Changed = 1, Edited = 2 }; // its value; the user moves it, holds it or lets it go

    void SetCount(int newCount)
    {
        if (newCount == count) // others may be adding
            return (void)Clear();
        values.reset(new Value[newCount]);
        count = newCount;
        next = left = 0;
    }
    void Add(int index, uint8_t change = Changed) // any thread
    {
        if (index >= 0 && index < count && !values[index].changes.fetch_or(change))
            left++;
    }
    bool IsEdited(int index) const // a new value of the user's, of which the host hasn't heard
    {
        constexpr uint8_t Both = Changed | Edited;
        return (values[index].changes & Both) == Both;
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
        values[index].known = (float)value;
        values[index].isMoved = false;
    }
    float GetKnown(int index) const { return values[index].known; }
    bool IsKnown(int index, double value) const
    {
        return index < 0 || index >= count ||
               std::abs(values[index].known - value) <= OxAudioPlugin::SameValue;
    }

    void SetMoved(int index) // since then, by the plug-in itself; any thread
    {
        if (index >= 0 && index < count)
            values[index].isMoved = true;
    }
    bool IsMoved(int index) const { return values[index].isMoved; }

    // The host sets a parameter, maybe over a click of which the editor tells a moment later.
    void SetByHost(OxAudioPlugin& plugin, int index, double value)
    {
        if (index < 0 || index >= count)
            return;
        Value& own = values[index];
        if (double before = plugin.GetParameter(index); before != own.hosts)
            own.replaced = {(float)before, (uint32_t)platform::GetMilliseconds()};
        plugin.SetParameterIfChanged(index, value, false);
        own.hosts = plugin.GetParameter(index);
    }
    // As the editor tells of an edit: true when it had been written over, and holds again.
    bool RestoreEdit(OxAudioPlugin& plugin, int index)
    {
        constexpr uint32_t Moment = 100; // milliseconds
        if (index < 0 || index >= count)
            return false;
        Value& own = values[index];
        Replaced last = own.replaced.exchange({});
        bool isLost = (uint32_t)platform::GetMilliseconds() - last.time < Moment &&
                      plugin.GetParameter(index) == own.hosts;
        if (isLost)
            plugin.SetParameter(index, last.value, false);
        own.hosts = plugin.GetParameter(index); // it hears of that now
        return isLost;
    }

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

    struct Replaced {
        float value = 0;
        uint32_t time = 0; // milliseconds
    };
    struct Value {
        std::atomic<uint8_t> changes = 0; // of Change
        std::atomic<float> known = 0;
        std::atomic<bool> isMoved = false;
        std::atomic<double> hosts = NAN; // last set by it or told, as the plug-in has it
        std::atomic<Replaced> replaced;  // by the host
    };

    uint8_t Take(int index)
    {
        uint8_t taken = values[index].changes.exchange(0);
        left -= taken != 0;
        return taken;
    }

    std::unique_ptr<Value[]> values;
    int count = 0, next = 0;
    std::atomic<int> left = 0;
};
