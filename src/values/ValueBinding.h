#pragma once

#include <concepts>
#include <utility>

// The variable that a value or a control edits: one of its owner, which must live longer, or one of its own.
template <class T>
class OxValueBinding {
public:
    OxValueBinding() = default; // its own, not set yet
    OxValueBinding(T* variable) : outside(variable), set(true) {}
    template <class U>
    requires(std::convertible_to<U, T> && !std::is_pointer_v<U>) OxValueBinding(const U& value)
        : own((T)value), set(true) // its own
    {
    }

    T& Get() { return outside ? *outside : own; }
    const T& Get() const { return outside ? *outside : own; }
    void Set(const T& value)
    {
        Get() = value;
        set = true;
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
    bool IsOwn() const { return !outside; }
    bool IsSet() const { return set; } // holds a meaningful value

private:
    T own = T();
    T* outside = nullptr;
    bool set = false;
};
