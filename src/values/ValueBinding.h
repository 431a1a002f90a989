#pragma once

#include "core/Relaxed.h"

#include <concepts>
#include <type_traits>
#include <utility>

// The variable that a value or a control edits: one of its owner, which must live longer, or one of its own.
// Numbers of an owner are read and written atomically, since the audio thread and the host may do so as well.
template <class T>
class OxValueBinding {
public:
    OxValueBinding() = default; // its own, not set yet
    OxValueBinding(T* variable) : outside(variable), set(true) {}
    OxValueBinding(OxRelaxed<T>* variable) : OxValueBinding(&variable->GetVariable()) {}
    template <class U>
        requires(std::convertible_to<U, T> && !std::is_pointer_v<U>)
    OxValueBinding(const U& value) : own((T)value), set(true) // its own
    {
    }

    T Get() const
    {
        if (!outside)
            return own;
        if constexpr (std::is_arithmetic_v<T>)
            return std::atomic_ref(*outside).load(std::memory_order_relaxed);
        else
            return *outside;
    }
    void Set(const T& value)
    {
        set = true;
        if (!outside)
            own = value;
        else if constexpr (std::is_arithmetic_v<T>)
            std::atomic_ref(*outside).store(value, std::memory_order_relaxed);
        else
            *outside = value;
    }
    // Another variable is edited from now on; a plain value goes to the present one; an empty binding returns
    // to its own. True when anything changed.
    bool Rebind(const OxValueBinding& other)
    {
        if (other.IsOwn() && other.IsSet()) {
            bool changed = !(Get() == other.own);
            Set(other.own);
            return changed;
        }
        set = set || other.set;
        return std::exchange(outside, other.outside) != other.outside;
    }
    T* GetVariable() { return outside ? outside : &own; } // lets others edit the same variable
    bool IsOwn() const { return !outside; }
    bool IsSet() const { return set; } // holds a meaningful value

private:
    T own = T();
    T* outside = nullptr;
    bool set = false;
};
