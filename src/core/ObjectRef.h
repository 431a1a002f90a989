/*
 * Pairs an object with a kind that decides what Release does: only Owned deletes it, and since no
 * destructor does, an owner must call Release itself.
 */
#pragma once

#include "core/Object.h"

// An object that is owned or not.
class OxObjectRef {
public:
    enum Kind { None = 0, Borrowed = 1, Owned = 2 };

    OxObjectRef() = default;
    OxObjectRef(int kind, OxObject* object) : kind(kind), object(object) {}

    int GetKind() const { return kind; }
    OxObject* Get() const { return object; }
    void Release()
    {
        if (kind == Owned)
            delete object;
        kind = None;
        object = nullptr;
    }

private:
    int kind = None;
    OxObject* object = nullptr;
};
