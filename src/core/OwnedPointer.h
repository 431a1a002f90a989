#pragma once

#include <utility>

// An object that is deleted with its holder only when it is owned.
template <class T>
class OxOwnedPointer {
public:
    OxOwnedPointer() = default;
    explicit OxOwnedPointer(T* object, bool owned = true) : object(object), owned(owned) {}
    OxOwnedPointer(OxOwnedPointer&& other) noexcept
        : object(std::exchange(other.object, nullptr)), owned(other.owned)
    {
    }
    ~OxOwnedPointer() { Release(); }
    OxOwnedPointer& operator=(OxOwnedPointer&& other) noexcept
    {
        std::swap(object, other.object);
        std::swap(owned, other.owned);
        return *this;
    }

    void Set(T* newObject, bool newOwned = true)
    {
        Release();
        object = newObject;
        owned = newOwned;
    }
    void Release() // empty before the object goes: its end may lead back here
    {
        T* old = std::exchange(object, nullptr);
        if (owned)
            delete old;
    }
    T* Detach() { return std::exchange(object, nullptr); } // hands it to the caller
    T* Get() const { return object; }
    T* operator->() const { return object; }
    T& operator*() const { return *object; }
    explicit operator bool() const { return object != nullptr; }

private:
    T* object = nullptr;
    bool owned = true;
};
