#pragma once

#include <atomic>

// Hands whole values to one reading thread, which never waits. One thread at a time may write.
template <class T>
class OxHandover {
public:
    T& GetSpare() { return values[spare]; } // still holds an old value
    void Publish() { spare = next.exchange(spare | Fresh) & ~Fresh; }

    const T& GetNewest() // valid until the next call
    {
        if (next.load(std::memory_order_relaxed) & Fresh)
            current = next.exchange(current) & ~Fresh;
        return values[current];
    }

private:
    static constexpr int Fresh = 4; // set until the reader has taken it

    T values[3];
    int spare = 0, current = 1;
    std::atomic<int> next = 2;
};
