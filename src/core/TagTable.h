#pragma once

#include "core/List.h"
#include "core/ObjectRef.h"

#include <cstdint>

// A few objects or numbers that hang on an object under four-character codes (see OxString::ToFourCC).
class OxTagTable {
public:
    OxTagTable() = default;
    OxTagTable(const OxTagTable&) = delete;
    ~OxTagTable() { Clear(); }

    void SetTag(int key, OxObjectRef object) { tags.Add({key, object}); } // doesn't replace an equal key
    void SetNumber(int key, intptr_t number)
    {
        SetTag(key, OxObjectRef(OxObjectRef::Borrowed, (OxObject*)number));
    }

    bool HasTag(int key) const { return Find(key) < tags.GetCount(); }
    OxObject* GetTag(int key) const // null when there is none
    {
        return HasTag(key) ? tags[Find(key)].object.Get() : nullptr;
    }
    intptr_t GetNumber(int key) const { return (intptr_t)GetTag(key); }

    void RemoveTag(int key)
    {
        if (HasTag(key))
            tags.Detach(Find(key)).object.Release(); // whose end may lead back here
    }

    void Clear()
    {
        while (!tags.IsEmpty())
            tags.Detach(tags.GetCount() - 1).object.Release();
    }

private:
    struct Tag {
        int key;
        OxObjectRef object;
    };

    int Find(int key) const // the count when there is none
    {
        int index = 0;
        while (index < tags.GetCount() && tags[index].key != key)
            index++;
        return index;
    }

    OxList<Tag> tags;
};
