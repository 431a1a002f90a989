#pragma once

// A pointer to an object that somebody else owns, for lists: lists of plain pointers own their objects.
template <class T>
class OxBorrowed {
public:
    OxBorrowed(T* object = nullptr) : object(object) {}

    operator T*() const { return object; }
    T* operator->() const { return object; }

private:
    T* object;
};
