#pragma once

#include <atomic>

// A number that threads read and write at any time without a lock, as hosts and the audio thread do with a
// parameter. It reads like a plain one and costs no more. Nothing tells in which order others see several.
template <class T>
class OxRelaxed {
public:
    constexpr OxRelaxed(T value = T()) : value(value) {}
    OxRelaxed(const OxRelaxed& other) : value(other.Get()) {}

    T Get() const { return std::atomic_ref(value).load(std::memory_order_relaxed); }
    operator T() const { return Get(); }
    T operator=(T newValue)
    {
        std::atomic_ref(value).store(newValue, std::memory_order_relaxed);
        return newValue;
    }
    OxRelaxed& operator=(const OxRelaxed& other)
    {
        *this = other.Get();
        return *this;
    }
    T operator+=(T change) { return *this = T(Get() + change); } // only one thread may add

    T& GetVariable() { return value; } // for what edits plain numbers

private:
    mutable T value; // written by atomic means alone
};
